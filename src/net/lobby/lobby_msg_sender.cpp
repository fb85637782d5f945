/*
 * Builds the client's messages to the lobby and hands them to LobbyNetworkSystem, keeping no state
 * of its own. There are two ways out: Send for requests, and Tell for what the player himself has
 * said or chosen. A sign-in runs through a login, then for a newcomer the nicknames and the new
 * role, then the role's entry and the configuration, and the handlers of the answers take most of
 * these steps. Nothing is returned, so callers learn the outcome only from the lobby's answer.
 */
#include "net/lobby/lobby_msg_sender.h"

#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "lobby/user_game_data.h"
#include "net/lobby/lobby_network_system.h"
#include "net/net_host.h"

namespace client {

using namespace ClientLobbyCSharpMessage;

namespace {

template <AMessage M>
void Send(const M& message) {
    // Nothing comes back from here, so a caller can't tell whether the message went out.
    LobbyNetworkSystem::Instance().Send(message);
}

// What the player has said or chosen.
template <AMessage M>
void Tell(const M& message) {
    LobbyNetworkSystem::Instance().Tell(message);
}

// For messages with a single field to fill: the member pointer alone gives both the message and
// the field's type, and the value is converted to that. The field has to be the message's own; one
// of a base would make M the base.
template <AMessage M, typename T>
void Send(T M::* field, const std::type_identity_t<T>& value) {
    M message;
    message.*field = value;
    Send(message);
}

// The two logins are different types with these six fields in common, so they are filled by name
// for either.
template <AMessage M>
void Fill(M& message, const std::string& account, uint32_t gameVersion, const std::string& deviceId,
          const std::string& deviceType, int32_t mediaChannel, const std::string& ip) {
    message.Account = account;
    message.GameVersion = gameVersion;
    message.DeviceId = deviceId;
    message.DeviceType = deviceType;
    message.MediaChannel = mediaChannel;
    message.Ip = ip;
}

} // namespace

// RequestLogin takes this way for every login type but SDK; it carries no proof of the account.
void LobbyMsgSender::SendUserDirectLogin(const std::string& account, uint32_t gameVersion,
                                         const std::string& deviceId, const std::string& deviceType,
                                         int32_t mediaChannel, const std::string& ip) {
    Msg_Client2Lobby_DirectLogin message;
    Fill(message, account, gameVersion, deviceId, deviceType, mediaChannel, ip);
    Send(message);
}

void LobbyMsgSender::SendUserLogin(const std::string& account, const std::string& validateInfo,
                                   uint32_t gameVersion, const std::string& deviceId,
                                   const std::string& deviceType, const std::string& channelId,
                                   int32_t mediaChannel, const std::string& ip) {
    Msg_Client2Lobby_RequestLogin message;
    Fill(message, account, gameVersion, deviceId, deviceType, mediaChannel, ip);
    // These two are what this login has beyond the direct one; the rest comes from Fill.
    message.ValidateInfo = validateInfo;
    message.ChannelId = channelId;
    Send(message);
}

// Asked when a login brings no role; the answer opens the registration in OnProvidedNickNames.
void LobbyMsgSender::SendProvidedNickNames() {
    Send(Msg_Client2Lobby_RequestProvidedNickNames());
}

void LobbyMsgSender::SendCreateUser(const std::string& roleName, bool isBoy, int32_t iconType, int32_t iconId,
                                    const std::string& socialMiniIconUrl,
                                    const std::string& socialBigIconUrl) {
    // Told and not just sent, so that a newcomer's choice goes out again over a new line. The
    // first braces are for the message's base; the rest follows the order of its fields, so moving
    // a field there shifts the values here.
    Tell(Msg_Client2Lobby_CreateRole{
        {}, roleName, isBoy, iconType, iconId, socialMiniIconUrl, socialBigIconUrl});
}

// The icon addresses go along at each entry, also after a reconnection. OnRoleEnterResult takes
// the answer.
void LobbyMsgSender::SendRoleEnter(uint64_t guid, const std::string& socialIconUrl,
                                   const std::string& socialBigIconUrl) {
    LogUtil::DebugLog("request role enter guid = {0}", guid);
    Send(Msg_Client2Lobby_RoleEnter{{}, guid, socialIconUrl, socialBigIconUrl});
}

// The last request of signing in: OnResponseConfig marks the player as logged in.
void LobbyMsgSender::SendRequsetConfigInfo() {
    Send(Msg_Client2Lobby_RequestConfig());
}

// What the answer leads to depends on the scene at its arrival, not on who asked: see
// OnResponseRoomInfo.
void LobbyMsgSender::SendRequsetRoomInfo() {
    Send(Msg_Client2Lobby_RequestRoomInfo());
}

void LobbyMsgSender::SendRequestNoticeMessage() {
    Send(Msg_Client2Lobby_RequestNoticeMessage());
}

void LobbyMsgSender::SendRequestQuitBattle() {
    // The voice room is left at once, without waiting for the lobby to confirm the end of the
    // battle.
    NetHost::Instance().QuitVoiceRoom();
    Send(Msg_Client2Lobby_RequestQuitBattle());
}

void LobbyMsgSender::SendItemBeLookOveredMessage() {
    Msg_Client2Lobby_NotifyItemBeLookOvered message;
    // The backpack's manager writes the items straight into the message, so this has to come
    // before it is told.
    UserGameData::Instance().BackpackItemMgr().SetUpdateItemsMsg(message.BackpackItems);
    Tell(message);
}

void LobbyMsgSender::SendRequestUseItemMessage(int32_t itemId, int32_t itemCount) {
    LogUtil::DebugLog("SendRequestUseItemMessage itemId: {0},itemCount:{1}", itemId, itemCount);
    // Neither the item nor the count is checked here; they go out as the caller gives them.
    Send(Msg_Client2Lobby_RequestUseItem{{}, itemId, itemCount});
}

void LobbyMsgSender::SendRequestSellItemMessage(int32_t itemId, int32_t itemCount) {
    LogUtil::DebugLog("SendRequestSellItemMessage itemId: {0},itemCount:{1}", itemId, itemCount);
    Send(Msg_Client2Lobby_RequestSellItem{{}, itemId, itemCount});
}

void LobbyMsgSender::SendRequestOpenSupplyBoxMessage(int32_t supplyBoxID, int32_t TimeBoxKey) {
    // The last field is always 1; callers have no say in it.
    Send(Msg_Client2Lobby_RequestOpenSupplyBox{{}, supplyBoxID, TimeBoxKey, 1});
}

void LobbyMsgSender::SendRefeshDailyMissionMessage(int32_t missionId) {
    // Naming the field is enough to choose the message, here and in the requests for awards below.
    Send(&Msg_Client2Lobby_RequestRefeshDailyMission::MissionId, missionId);
}

void LobbyMsgSender::SendRequestGetMissionAwardMessage(int32_t missionId) {
    Send(&Msg_Client2Lobby_RequestGetMissionAward::MissionId, missionId);
}

void LobbyMsgSender::SendRequestGetActivityAwardMessage(int32_t id) {
    Send(&Msg_Client2Lobby_RequestGetActivityAward::ActivityAwardId, id);
}

void LobbyMsgSender::SendRequestGetAchievementAwardMessage(int32_t id) {
    Send(&Msg_Client2Lobby_RequestGetAchivementAward::Id, id);
}

void LobbyMsgSender::SendRequestGetStarBonus(int32_t id) {
    Send(&Msg_Client2Lobby_RequestGetStarBonus::StarBonusId, id);
}

void LobbyMsgSender::SendRequestGetLoginAward() {
    Send(Msg_Client2Lobby_RequestGetLoginAward());
}

void LobbyMsgSender::SendGetAdReward() {
    Send(Msg_Client2Lobby_GetAdReward());
}

void LobbyMsgSender::SendUseWeeklyDoubleExp(bool isWeeklyDoubleExp) {
    using M = Msg_Client2Lobby_RequestUseWeeklyDoubleExp;
    // There are just two kinds: true asks for WEEKLY, false for PERMANENT.
    Send(&M::ExpType, isWeeklyDoubleExp ? M::DoubleExpType::WEEKLY : M::DoubleExpType::PERMANENT);
}

void LobbyMsgSender::SendChatInfoMsg(int32_t channel, uint64_t receiverGuid, const std::string& msgTxt) {
    UserGameData& player = UserGameData::Instance();
    // Filtered once, before both uses, so the words kept as underway are the very ones the lobby
    // gets.
    const std::string words = TextHelper::GetFilterString(msgTxt);
    // Noted before it is told, so it is already there when OnChatMsg reports a refusal.
    player.AddUnderway(receiverGuid, words);
    Tell(Msg_Client2Lobby_SendChatMsg{{}, player.Guid, receiverGuid, words, channel});
}

void LobbyMsgSender::SendRequestWorldChatMsgs() {
    // The lobby is told the last chat this client has; OnWorldChatMsg takes the answer.
    Send(&Msg_Client2Lobby_RequestWorldChatMsg::LatestChatId, UserGameData::Instance().LastChatId());
}

void LobbyMsgSender::SetPlayerIcon(int32_t iconType, int32_t iconId, const std::string& socialIconUrl,
                                   const std::string& socialBigIconUrl) {
    // Nothing is changed locally: the new icon is stored only when the answer reaches
    // OnUpdateSocialIcon.
    Tell(Msg_Client2Lobby_RequestUpdateSocialIcon{{}, 0, iconType, iconId, socialIconUrl, socialBigIconUrl});
}

void LobbyMsgSender::SendFinishedCombatGuide() {
    // Plain Send will do, because HasHadLesson tells it again at a later sign-in if the lobby
    // still doesn't know.
    Send(Msg_Client2Lobby_RequestFinishedCombatGuide());
}

void LobbyMsgSender::SendShareSuccess(int32_t shareType) {
    Send(&Msg_Client2Lobby_ShareSuccess::ShareType, shareType);
}

void LobbyMsgSender::SendAddItemMessage(int32_t itemId, int32_t itemCount, const std::string& pwd) {
    // The message takes a list, so the single item is wrapped in one. As with the other GM
    // messages below, the password goes along for the lobby to judge; nothing is checked here.
    Send(Msg_GM_Client2Lobby_AddBackpackItems{{}, {Msg_BackpackItem{{}, itemId, itemCount, 0}}, pwd});
}

void LobbyMsgSender::SendAddMailMessage(const std::vector<uint64_t>& users, int32_t mailId,
                                        const std::string& pwd) {
    // One message serves all the users given; an empty list isn't held back.
    Send(Msg_GM_Client2Lobby_SendUserMail{{}, users, mailId, pwd});
}

void LobbyMsgSender::SendScrollNoticeMsg(const std::string& notice, int32_t loopTimes,
                                         const std::string& pwd) {
    Send(Msg_GM_Client2Lobby_SendScrollNoticeMsg{{}, notice, loopTimes, pwd});
}

void LobbyMsgSender::SendRemoveIconFrameMessage(int32_t iconFrameId, const std::string& pwd) {
    // The inner braces make a list of this one frame.
    Send(Msg_GM_Client2Lobby_RemoveIconFrame{{}, {iconFrameId}, pwd});
}

void LobbyMsgSender::SendReloadChallengeBattle(const std::string& pwd) {
    // The password is the only field to fill, so the short form of Send is enough.
    Send(&Msg_GM_Client2Lobby_ReLoadChallengeBattle::PassWord, pwd);
}

} // namespace client
