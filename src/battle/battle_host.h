#pragma once

#include "core/my_action.h"

#include <span>
#include <string>

namespace client {

// Everything that a battle asks of the outside: senders to the servers, voice, the camera's player, time.
// What it tells are events. The answers below are those of a battle without a display and a server, which is
// the ordinary case; the client overrides what it has. The newest host counts, until it is destroyed.
//
// Nothing here may change how a battle goes: every client has a host of its own.
class BattleHost {
public:
    BattleHost() : m_Former(s_Current) { s_Current = this; }
    virtual ~BattleHost() { s_Current = m_Former; }
    BattleHost(const BattleHost&) = delete;
    BattleHost& operator=(const BattleHost&) = delete;

    static BattleHost& Instance();

    // The signed-in player.
    struct LocalPlayer {
        uint64_t Guid = 0;
        std::string UserName;
        std::string SocialIconUrl;
        int32_t IconType = 0;
        int32_t IconId = 0;
        int32_t IconBgId = 0;
        int32_t Lv = 0;
        bool IsBoy = false;
    };
    virtual LocalPlayer GetLocalPlayer() const { return {}; }

    // To the battle server.
    virtual void SendSingleLockStepAction(uint32_t /*turnId*/, int32_t /*cmdType*/, int32_t /*objId*/,
                                          std::span<const int32_t> /*params*/) {}
    virtual void SendReconnectLockstep(uint32_t /*curReceiveTurnId*/) {}
    virtual void SendClientData(uint32_t /*turnId*/, int32_t /*totalGold*/) {}
    virtual void SendPlayerCombatEliminated(int32_t /*objId*/, bool /*isTeamAllEliminated*/) {}
    virtual void SendCombatOver(bool /*isRealPlayerWin*/, bool /*isCombatOver*/, int32_t /*battleMode*/) {}
    // To the lobby server.
    virtual void SendRequestBattleSettlement(int32_t /*battleMode*/, bool /*isCombatOver*/) {}
    virtual void SendRequestCombatResult() {}
    // To the analytics; in milliseconds.
    virtual void CountBattleOver(int32_t /*rank*/, int32_t /*battleType*/, uint32_t /*battleTime*/) {}

    virtual uint64_t FocusPlayerGuid() const { return 0; } // whom the camera follows
    virtual void LookNextTeamMember() {}
    virtual void JoinVoiceRoom(const std::string& /*name*/) {}
    virtual void SetVoiceMemberGuid(int32_t /*memberId*/, uint64_t /*guid*/) {}
    virtual bool IsVoiceOn() const { return false; }                       // in a room, with the speaker open
    virtual int32_t GetVoiceMember(uint64_t /*guid*/) const { return -1; } // -1 for one who isn't there
    virtual bool IsOpenPublicChannel() const { return false; }             // the player's preference

    // Of the frame, for the driver of the turns.
    virtual bool IsOnBattleScene() const { return true; }
    virtual float DeltaTime() const { return 0; }                              // seconds since the last frame
    virtual float RealtimeSinceStartup() const { return 0; }                   // seconds
    virtual void CallLater(float /*seconds*/, const MyAction<>& /*action*/) {} // of game time

private:
    static inline BattleHost* s_Current = nullptr;
    BattleHost* m_Former;
};

} // namespace client
