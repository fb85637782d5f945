/*
 * Makes up what each tribe asks for, by a fixed timetable, and hands it to the lockstep manager.
 * Give finds the wishes that are due, Add turns each into an action with an angle to the nearest
 * living tribe, and Repeat sends the stored actions of a turn. Give itself ends in Repeat, so a
 * battle that is run again gets its commands by the same path as the first time. Repeat finds a
 * turn by its place in the list, so Give has to be called for every turn, in order, beginning with
 * 0.
 */
#pragma once

#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/skill/skill_define.h"
#include "battle/world/obj_range.h"
#include "config/rows/sentence_id.h"
#include "core/define/tip_type.h"
#include "core/math/utils_geometry.h"
#include "protocol/battle_messages.h"

#include <algorithm>
#include <span>
#include <vector>

namespace client {

// What the players of a battle ask of their tribes, turn by turn, as the server keeps it: each goes for his
// nearest foe and strikes him, and asks for whatever else people can ask for.
class Commands {
public:
    // What they ask now, and into the battle that runs.
    void Give(uint32_t turnId) {
        // A turn gets its entry even if nobody asks for anything, or the places in the list would
        // no longer match the turn numbers.
        m_Turns.push_back({{}, turnId, {}});
        for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
            // Shifts the timetable by 7 turns for each id, so that tribes don't all act at once.
            // In turn 10 the tribe with id 1 is at step 17, while id 10 is at (10 + 70) % 80 = 0
            // and starts to move.
            const uint32_t step = (turnId + static_cast<uint32_t>(tribe->ObjID()) * 7) % ROUND;
            for (const Wish& wish : Wishes())
                if (wish.step == step)
                    Add(*tribe, wish);
        }
        Repeat(turnId);
    }
    // What they asked then.
    void Repeat(uint32_t turnId) const {
        for (const auto& action : m_Turns[turnId].Actions) {
            LockstepCmd command{static_cast<LockstepCmdType>(action.CmdType), turnId, action.ObjId, {}};
            std::ranges::copy(action.CmdParams, command.params.begin());
            LockstepManager::Instance().ReceiveLockstepCmd(command);
        }
    }
    const std::vector<ClientBattleCSharpMessage::Msg_LockStepActions>& Turns() const { return m_Turns; }

private:
    using enum LockstepCmdType;
    struct Wish {
        uint32_t step; // of a round
        LockstepCmdType type;
        int32_t params[2] = {};
    };
    static constexpr uint32_t ROUND = 80; // turns
    static constexpr int32_t MAIN = static_cast<int32_t>(SkillIndex::SI_MAIN_WEAPON);
    static constexpr int32_t SECOND = static_cast<int32_t>(SkillIndex::SI_SUB_WEAPON);
    static constexpr int32_t ROLL = static_cast<int32_t>(SkillIndex::SI_DODGE);
    static constexpr int32_t MEAL = static_cast<int32_t>(CampsiteResBtnType::ADD_HP);
    static std::span<const Wish> Wishes() {
        // A step must be below ROUND, or it never comes up. MOVE_START is asked for a second time
        // so that the way is taken anew from where the nearest tribe stands by then.
        static constexpr Wish WISHES[] = {
            {0, MOVE_START},
            {10, SKILL_AIM_START, {MAIN}},
            {12, SKILL_ACTIVATE, {MAIN}},
            {14, REVIVE},
            {16, USE_SOCIAL_SKILL, {321, SentenceId::FIRST_SENTENCE}},
            {20, MOVE_START},
            {22, SKILL_ACTIVATE, {ROLL}},
            {30, SKILL_AIM_START, {MAIN}},
            {32, SKILL_ACTIVATE, {MAIN}},
            {36, TALENT_CARD_SELECTED, {static_cast<int32_t>(TalentSlot::TS_SUBWEAPON_WHTITE)}},
            {40, SKILL_AIM_START, {SECOND}},
            {42, SKILL_AIM_CANCEL, {SECOND}},
            {44, SKILL_AIM_START, {SECOND}},
            {46, SKILL_ACTIVATE, {SECOND}},
            {50, USE_TAUNT_SKILL},
            {55, MOVE_STOP},
            {56, CAMPSITE_BEGIN},
            {70, CAMPSITE_RESCONSUME, {MEAL, 1}},
            {79, CAMPSITE_END},
        };
        return WISHES;
    }

    void Add(const Obj_Tribe& tribe, const Wish& wish) {
        std::vector<int32_t> params(std::begin(wish.params), std::end(wish.params));
        params.resize(MOST_LOCKSTEP_PARAMS);
        // Clients send ways in thousandths of a radian, half a turn on, and aims in ten-thousandths.
        const MyFactor angle = AngleToNearest(tribe);
        // The remainder keeps the way below 6283: an angle of 3.5 gives 3500 + 3142 = 6642, which
        // becomes 359. An aim goes into the second place instead, because the first holds the
        // skill's index.
        if (wish.type == MOVE_START)
            params[0] = ((angle * 1000).roundInt() + 3142) % 6283;
        else if (wish.type == SKILL_AIM_START || wish.type == SKILL_AIM_CANCEL || wish.type == SKILL_ACTIVATE)
            params[1] = (angle * 10000).roundInt();
        m_Turns.back().Actions.push_back(
            {{}, tribe.ObjID(), static_cast<int32_t>(wish.type), std::move(params)});
    }
    // From x toward z, up to a full turn.
    static MyFactor AngleToNearest(const Obj_Tribe& tribe) {
        const Obj_Tribe* nearest = nullptr;
        const auto distance = [&](const Obj_Tribe& other) {
            return Utils::GetHorizontalDistance(tribe.Position(), other.Position());
        };
        // At equal distance the tribe that comes first in the range stays the nearest.
        for (const Obj_Tribe* other : ObjRange<Obj_Tribe>())
            if (other != &tribe && !other->IsDie() && (!nearest || distance(*other) < distance(*nearest)))
                nearest = other;
        if (!nearest)
            return MyFactor::zero;
        MyInt3 way = nearest->Position() - tribe.Position();
        way.y = 0;
        const MyFactor angle = MyInt3::AngleInt(MyInt3::right, way);
        // The angle between two directions is the same on either side of the x axis, so for a
        // negative z it is taken from a full turn: 1.5708 becomes 4.7124.
        return way.z < 0 ? MyFactor(62832, 10000) - angle : angle;
    }

    std::vector<ClientBattleCSharpMessage::Msg_LockStepActions> m_Turns;
};

} // namespace client
