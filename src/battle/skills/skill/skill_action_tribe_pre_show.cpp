// The preview of the main player's skills.
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/mercenary_walk.h"
#include "battle/skills/skill/skill_action_tribe.h"
#include "battle/skills/skill/skill_script_action.h"
#include "event/event_define.h"
#include "event/pre_show_detector.h"

namespace client {

bool SkillAction_Tribe::IsMainPlayer() const {
    return m_SenderObj->GetObjType() == ObjType::OBJ_MAIN_PLAYER;
}

void SkillAction_Tribe::OnPreShowPrepare(const OperateSkillData& nSkillData) {
    BeginPreShow(nSkillData, CLEventDefine::Skill_OnSkillPreShowPrepare);
}

void SkillAction_Tribe::OnPreShowActivate(const OperateSkillData& nSkillData) {
    BeginPreShow(nSkillData, CLEventDefine::Skill_OnSkillPreShowActivate);
    // Copies the flag instead of setting true, because BeginPreShow returns early for a sender
    // that is not the main player and leaves the flag as it was.
    m_bIsUseOnPreShow = m_bIsOnPreShow;
}

void SkillAction_Tribe::BeginPreShow(const OperateSkillData& nSkillData, std::string_view eventName) {
    if (!IsMainPlayer())
        return;
    // The flag and the data are stored before the script event goes out, so that handlers can use
    // them at once. PreShowStartMoveTrail, for one, reads m_CurPreShowOSData.
    m_bIsOnPreShow = true;
    m_CurPreShowOSData = nSkillData;
    SendToScript(eventName);
}

void SkillAction_Tribe::OnPreShowBreak() {
    if (!IsMainPlayer())
        return;
    // Both flags drop and the pending preview events are cleaned up before scripts hear of the
    // break, so a preview started by a handler is not wiped out by this method.
    m_bIsOnPreShow = m_bIsUseOnPreShow = false;
    ResetMoveAnim();
    PreShowDetector::CleanUpShowEvent();
    SendToScript(CLEventDefine::Skill_OnSkillPreShowBreak);
}

void SkillAction_Tribe::TakeBackPreShow() {
    constexpr int32_t NO_ANIMATION = -1;
    OnPreShowBreak();
    // Goes out with no delay, and also for a sender that is not the main player, for whom
    // OnPreShowBreak has done nothing.
    SkillOperation<&SkillAction_Tribe::PreShowPlayAnim, SkillAction_Tribe>::Preview(*this, 0, NO_ANIMATION);
}

void SkillAction_Tribe::PreShowSkillControlAnim(bool isControl) {
    Tribe().SetAnimPreSkillCtrl(isControl);
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->SetAnimPreSkillCtrl(isControl);
}

void SkillAction_Tribe::PreShowSetAnimSpeed(float speedParam) {
    Tribe().SetAnimSpeedWithParam(speedParam);
}

void SkillAction_Tribe::PreShowStartMoveTrail(int32_t nMoveTrailId) {
    Tribe().StartMoveTrailPreShow(nMoveTrailId, m_CurPreShowOSData, false);
}

void SkillAction_Tribe::PreShowCreateAndBindSumObj(int32_t nBaseAttrId) {
    Tribe().CreateAndBindPreShowObjBehaviour(nBaseAttrId);
}

void SkillAction_Tribe::PreShowDestroySumObj(int32_t nBaseAttrId) {
    Tribe().DestroyPreShowObjBehaviour(nBaseAttrId);
}

void SkillAction_Tribe::PreShowDisableMove(bool isDisabled) {
    // Scripts say whether to disable, the tribe takes whether to enable, hence the negation.
    Tribe().EnablePreShowMove(!isDisabled);
}

} // namespace client
