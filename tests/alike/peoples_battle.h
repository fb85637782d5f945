/*
 * Sets up a battle of ten with fixed choices and a fixed seed, and lets a caller run it turn by
 * turn. The constructor describes the people in a message, hands it to the managers and starts the
 * lockstep, which the destructor stops and releases. The battle itself lives in managers shared by
 * the whole process, so two of these objects must not exist at once, and the static methods need
 * one that does.
 */
#pragma once

#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_range.h"
#include "config/rows/card_id.h"
#include "core/math/seed_random.h"
#include "event/async_show_center.h"
#include "protocol/battle_messages.h"
#include "protocol/common_messages.h"
#include "script/lua_manager.h"

namespace client {

// A battle of ten people without teams, as the client of one of them computes it; 0 for an onlooker's.
class PeoplesBattle {
public:
    explicit PeoplesBattle(int32_t ownId = 0) {
        constexpr int32_t SUN = 14, PEOPLE = 10;
        ClientBattleCSharpMessage::Msg_Battle2Client_RequestBattleInfoResult info;
        info.PlayerId = ownId;
        info.BattleId = SUN;
        for (int32_t id = 1; id <= PEOPLE; ++id) {
            CommonMessage::Msg_User& user = info.Users.emplace_back();
            user.UserId = id;
            user.Guid = 1000 + static_cast<uint64_t>(id);
            user.SkinId = 1;
            user.TeamType = id - 1;
            user.RollId = user.CampId = user.TauntId = -1;
            user.RankScore = {1};
            user.TalentInfo = {{{}, CardId::STONE, 0}, {{}, CardId::HORN, 1}, {{}, CardId::TRAP, 1}};
        }
        LockstepManager::Instance().Init();
        Singleton<LuaManager>::GetInstance()->StartBattle();
        // The seed is set before the people are handed over, so that anything drawn from then on
        // is the same in each run.
        Singleton<SeedRandom>::GetInstance()->SetSeed(7);
        CombatManager::Instance().InitChooseDataByMsg(info);
        LockstepManager::Instance().PreStartLockstep();
        LockstepManager::Instance().StartLockstep();
    }
    ~PeoplesBattle() {
        LockstepManager::Instance().StopLockstep();
        LockstepManager::Instance().Release();
    }

    // Nobody has to look for the others.
    static void Gather() {
        // Lines them up along x, 4000 apart, from where tribe 1 stood. The place is a copy, so
        // moving that tribe doesn't shift the others.
        MyInt3 place = ObjManager::Instance().Find<Obj_Tribe>(1)->Position();
        for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
            tribe->SetPosition(place);
            place.x += 4000;
        }
    }
    // However the fights go, one falls and comes back from the sun.
    static void LetOneReturn(bool isFalling) {
        // Falling and returning can take separate calls: with false nobody is killed, but a tribe
        // that is a ghost by then is still moved.
        Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(2);
        if (isFalling)
            tribe->KillSelf();
        if (tribe->IsGhost())
            tribe->SetPosition(CombatUtil::GetSunshineAreaCenterPosition());
    }
    static void RunTurn() {
        LockstepManager::Instance().RunTurn();
        Singleton<AsyncShowCenter>::GetInstance()->CleanUp();
    }
};

} // namespace client
