#pragma once

#include "config/tables/tab_tribe_ai_attack_npc.h"
#include "config/tables/tab_tribe_ai_campsite.h"
#include "config/tables/tab_tribe_ai_dodge.h"
#include "config/tables/tab_tribe_ai_escape.h"
#include "config/tables/tab_tribe_ai_heal_friend.h"
#include "config/tables/tab_tribe_ai_move_to_safe.h"
#include "config/tables/tab_tribe_ai_open_altar.h"
#include "config/tables/tab_tribe_ai_open_heap.h"
#include "config/tables/tab_tribe_ai_pick_res.h"
#include "config/tables/tab_tribe_ai_random_move.h"
#include "config/tables/tab_tribe_ai_rule.h"
#include "config/tables/tab_tribe_ai_sunshine.h"
#include "config/tables/tab_tribe_ai_track_target_tribe.h"
#include "config/tables/tab_tribe_ai_use_skill.h"
#include "core/math/my_factor.h"
#include "core/ordered_map.h"

#include <vector>

namespace client {

// All that the tables say of one temper of bots. A row that is missing is told once in the log and reads as
// an empty one, so its activities are never chosen.
struct AITables {
    explicit AITables(int32_t ruleId);

    const Tab_TribeAIRule& Rule;
    const Tab_TribeAIRandomMove& RandomMove;
    const Tab_TribeAIMoveToSafe& MoveToSafe;
    const Tab_TribeAIPickRes& PickRes;
    const Tab_TribeAICampsite& Campsite;
    const Tab_TribeAIDodge& Dodge;
    const Tab_TribeAIHealFriend& HealFriend;
    const Tab_TribeAIOpenHeap& OpenHeap;
    const Tab_TribeAITrackTargetTribe& Track;
    const Tab_TribeAIUseSkill& UseSkill;
    const Tab_TribeAIAttackNPC& AttackNpc;
    const Tab_TribeAIEscape& Escape;
    const Tab_TribeAIOpenAltar& OpenAltar;
    const Tab_TribeAISunshine& Sunshine;

    // By a band's size, from one mercenary on; larger bands read the last.
    std::vector<MyFactor> TrackMerCountModifyList;
    std::vector<MyFactor> UseSkillMerCountModifyList;
    std::vector<MyFactor> AttackNpcMerCountModifyList;
    std::vector<MyFactor> BaseAltarMerRate;
    std::vector<MyFactor> ColorAltarMerRate;
    OrderedMap<int32_t, int32_t> OpenAltarRequire; // items and how many

    // Shared by all bots of the rule, until the battle is over: the tables may be read anew before the next.
    static const AITables& ForRule(int32_t ruleId);
    static void CleanUp();
};

} // namespace client
