/*
 * Declares the application's side of a battle as overrides on top of the online host, so battle
 * code can call time, camera, voice and statistics through the base class.
 */
#pragma once

#include "net/room/online_battle_host.h"

namespace client {

// What a battle asks of the application that shows it.
class ClientBattleHost : public OnlineBattleHost {
public:
    float DeltaTime() const override;
    float RealtimeSinceStartup() const override;

    // 0 when the camera follows no tribe.
    uint64_t FocusPlayerGuid() const override;
    void LookNextTeamMember() override;
    void CountBattleOver(int32_t rank, int32_t battleType, uint32_t battleTime) override;
    void SendRequestBattleSettlement(int32_t battleMode, bool isCombatOver) override;
    void JoinVoiceRoom(const std::string& name) override;
    void SetVoiceMemberGuid(int32_t memberId, uint64_t guid) override;
    bool IsVoiceOn() const override;
    int32_t GetVoiceMember(uint64_t guid) const override;
    // The action is copied, so a temporary will do.
    void CallLater(float seconds, const MyAction<>& action) override;
};

} // namespace client
