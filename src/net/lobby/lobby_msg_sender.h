#pragma once

#include "protocol/lobby_messages.h"

#include <string>
#include <vector>

namespace client {

// What the client asks of the lobby server; the answers go to the handlers. Scripts send their own requests
// too.
class LobbyMsgSender {
public:
    // Signing in.
    static void SendUserDirectLogin(const std::string& account, uint32_t gameVersion,
                                    const std::string& deviceId, const std::string& deviceType,
                                    int32_t mediaChannel, const std::string& ip);
    static void SendUserLogin(const std::string& account, const std::string& validateInfo,
                              uint32_t gameVersion, const std::string& deviceId,
                              const std::string& deviceType, const std::string& channelId,
                              int32_t mediaChannel, const std::string& ip);
    static void SendProvidedNickNames();
    static void SendCreateUser(const std::string& roleName, bool isBoy, int32_t iconType, int32_t iconId,
                               const std::string& socialMiniIconUrl, const std::string& socialBigIconUrl);
    static void SendRoleEnter(uint64_t guid, const std::string& socialIconUrl,
                              const std::string& socialBigIconUrl);
    static void SendRequsetConfigInfo();
    static void SendRequsetRoomInfo();
    static void SendRequestNoticeMessage();

    // The end of a battle. The requests go out every 3 seconds until StopBattleEndRequests; after 6 of them
    // the battle is left, or after half a minute without a line.
    static void SendRequestBattleSettlement(); // of one without a battle server
    static void SendRequestCombatResult();
    static void StopBattleEndRequests();
    static void EndBattleEndRequests(); // and the player waits no longer
    static bool IsBattleEndRequested(); // and not answered yet
    static void SendRequestQuitBattle();

    // Items, missions and rewards.
    static void SendItemBeLookOveredMessage();
    static void SendRequestUseItemMessage(int32_t itemId, int32_t itemCount);
    static void SendRequestSellItemMessage(int32_t itemId, int32_t itemCount);
    static void SendRequestOpenSupplyBoxMessage(int32_t supplyBoxID, int32_t TimeBoxKey);
    static void SendRefeshDailyMissionMessage(int32_t missionId);
    static void SendRequestGetMissionAwardMessage(int32_t missionId);
    static void SendRequestGetActivityAwardMessage(int32_t id);
    static void SendRequestGetAchievementAwardMessage(int32_t id);
    static void SendRequestGetStarBonus(int32_t id);
    static void SendRequestGetLoginAward();
    static void SendGetAdReward();
    static void SendUseWeeklyDoubleExp(bool isWeeklyDoubleExp); // or one that lasts

    // Chat and the rest.
    static void SendChatInfoMsg(int32_t channel, uint64_t receiverGuid, const std::string& msgTxt);
    static void SendRequestWorldChatMsgs();
    static void SetPlayerIcon(int32_t iconType, int32_t iconId, const std::string& socialIconUrl,
                              const std::string& socialBigIconUrl);
    static void SendFinishedCombatGuide();
    static void SendShareSuccess(int32_t shareType);

    // Of the game's masters, with their password.
    static void SendAddItemMessage(int32_t itemId, int32_t itemCount, const std::string& pwd);
    static void SendAddMailMessage(const std::vector<uint64_t>& users, int32_t mailId,
                                   const std::string& pwd);
    static void SendScrollNoticeMsg(const std::string& notice, int32_t loopTimes, const std::string& pwd);
    static void SendRemoveIconFrameMessage(int32_t iconFrameId, const std::string& pwd);
    static void SendReloadChallengeBattle(const std::string& pwd);
};

} // namespace client
