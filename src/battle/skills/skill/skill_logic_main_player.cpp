/*
 * Adds to a tribe's skills what the local player sees: events queued for the interface, and
 * previews shown ahead of the turn. A preview runs on the same action as the real use, with data
 * built from the slot and direction. Aiming, and use without aiming, must pass CanPreShow, while
 * the use of an aimed skill has checks of its own. Previews that are still on can be taken back
 * for one slot or for the whole list.
 */
#include "battle/skills/skill/skill_logic_main_player.h"

#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/skill/skill_action_tribe.h"
#include "battle/skills/skill/skill_tool.h"
#include "event/event_define.h"

namespace client {

void SkillLogic_MainPlayer::UpdateSkillShowData(SkillIndex skillIndex, OwnSkillData& skillData) {
    CCEventDefine::UI_UpdateSkillShowData.Enqueue(skillIndex, &skillData);
}

void SkillLogic_MainPlayer::BreakSkillUIAndIndicator(int32_t skillId) {
    CCEventDefine::UI_SkillBreak.Enqueue(skillId);
    if (!IsAlreadyPrepareSkill()) // else the next one is aimed already
        static_cast<Obj_MainPlayer&>(Tribe()).EndAim();
}

bool SkillLogic_MainPlayer::CanPreShow(const SkillAction_Tribe& skillAction) const {
    return !skillAction.IsOnPreShow() && !IsAlreadyPrepareSkill() &&
           CheckCanBreakCurActivateSkill(SkillBreakType::TYPE_SKILL, skillAction.SkillId());
}

void SkillLogic_MainPlayer::PreShowAimSkillTargetStart(SkillIndex skillIndex, MyInt3 skillDir) {
    SkillAction_Tribe* action = GetTribeActionByIndex(skillIndex);
    if (action && CanPreShow(*action))
        action->OnPreShowPrepare(SkillTool::CreateOperateSkillData(Tribe(), skillIndex, skillDir));
}

void SkillLogic_MainPlayer::PreShowUseSkill(SkillIndex skillIndex, MyInt3 skillDir) {
    SkillAction_Tribe* action = GetTribeActionByIndex(skillIndex);
    if (!action || action->IsUseOnPreShow()) // tapped again, before the battle could answer
        return;
    // A preview of the aim has to end first, because CanPreShow refuses an action that is still on
    // preview.
    action->OnPreShowBreak();
    if (CanPreShow(*action) && CheckCanUseSkill(action->SkillId(), false))
        action->OnPreShowActivate(SkillTool::CreateOperateSkillData(Tribe(), skillIndex, skillDir));
}

// CanPreShow is of no use here, since it refuses whenever a skill is prepared, and this one must
// be. Passing true makes CheckCanUseSkill insist that the prepared skill is this one.
void SkillLogic_MainPlayer::PreShowAimedSkill(SkillIndex skillIndex, MyInt3 skillDir) {
    SkillAction_Tribe* action = GetTribeActionByIndex(skillIndex);
    if (action && !action->IsUseOnPreShow() && action->IsSkillPrepare() &&
        CheckCanUseSkill(action->SkillId(), true))
        action->OnPreShowActivate(SkillTool::CreateOperateSkillData(Tribe(), skillIndex, skillDir));
}

void SkillLogic_MainPlayer::TakeBackPreShow(SkillIndex skillIndex) {
    // IsOnPreShow is false for a slot without an action, so the second lookup can't give null.
    if (IsOnPreShow(skillIndex))
        GetTribeActionByIndex(skillIndex)->TakeBackPreShow();
}

void SkillLogic_MainPlayer::TakeBackPreShows() {
    for (SkillAction* action : m_SkillActionList)
        if (static_cast<SkillAction_Tribe*>(action)->IsOnPreShow())
            static_cast<SkillAction_Tribe*>(action)->TakeBackPreShow();
}

bool SkillLogic_MainPlayer::IsOnPreShow(SkillIndex skillIndex) const {
    const SkillAction_Tribe* action = GetTribeActionByIndex(skillIndex);
    return action && action->IsOnPreShow();
}

} // namespace client
