#pragma once

#include "net/room/online_battle_host.h"

namespace client {

// What a battle asks of the application that shows it.
class ClientBattleHost : public OnlineBattleHost {
public:
    float DeltaTime() const override;
    float RealtimeSinceStartup() const override;

    void ShowBattleEventTip(TipIconType type, std::string_view text, std::string_view icon) override;
    void ShowBattleEliminateTip(std::string_view text) override;
    void ShowBattleNoticeTip(int32_t msgTabId, std::span<const Value> args) override;
    void ShowBattleKillTip(BattleKillTipType type, int32_t killerObjId, int32_t deadObjId, int32_t weaponId,
                           bool isEliminated, bool isGhost) override;
    void ShowBattleResultTip(bool showSuccess, bool canRevive) override;
    void CloseBattleResultTip() override;
    void ShowBattleStageTip(float seconds, BattleStageTipType type,
                            std::span<const std::string> message) override;
    void ShowCombatOpenTip(std::string_view tip, float closeTime, bool isSpecialEffect) override;
    void ShowUI(std::string_view panel) override;

    uint64_t FocusPlayerGuid() const override;
    void LookNextTeamMember() override;
    void CountBattleOver(int32_t rank, int32_t battleType, uint32_t battleTime) override;
    void SendRequestBattleSettlement(int32_t battleMode, bool isCombatOver) override;
    void JoinVoiceRoom(const std::string& name) override;
    void SetVoiceMemberGuid(int32_t memberId, uint64_t guid) override;
    bool IsVoiceOn() const override;
    int32_t GetVoiceMember(uint64_t guid) const override;
    void CallLater(float seconds, const MyAction<>& action) override;
};

} // namespace client
