/*
 * Sets up a tribe that isn't the local player's, and settles after the common setup whether the AI
 * plays it.
 */
#include "battle/objects/tribe/obj_other_player.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_init_data.h"

namespace client {

bool Obj_OtherPlayer::Init(const Obj_Init_Data& initData) {
    Obj_Tribe::Init(initData);
    const bool isGuide = CombatUtil::GetCurBattleType() == BattleType::GUIDE;
    // A revival changes nobody into a bot.
    if (initData.IsAI || (initData.FirstInit && !isGuide && !CombatUtil::IsNeedOnLine()))
        LetAIPlay();
    // A guide battle ends the birth idle here, without waiting for OnBirthOut.
    if (isGuide)
        m_bIsBirthIdle = false;
    return true;
}

} // namespace client
