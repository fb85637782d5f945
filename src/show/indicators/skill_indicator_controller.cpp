/*
 * Keeps marks on the ground for the main player's skill slots and moves them while a skill is
 * aimed. News of a slot's skill makes and removes its marks, whose effects arrive through a
 * callback. ShowSkillIndicator and HideSkillIndicator set the state of the aim, and LateUpdate
 * acts on it: it moves the charge on in the aim's own copy of the skill data, then shows the marks
 * that fit and hides the others.
 */
#include "show/indicators/skill_indicator_controller.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/skills/skill/skill_tool.h"
#include "config/tables/tab_effect.h"
#include "config/tables/tab_skill_indicator.h"
#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "event/event_define.h"
#include "lobby/user_preference_data.h"
#include "show/objects/effect_component.h"
#include "show/objects/obj_behaviour.h"
#include "show/objects/obj_behaviour_manager.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(SkillIndicatorController)

namespace {

// As the preferences have it.
constexpr int32_t DODGE_IS_AIMED = 1, SIMPLE_CONTROL = 2;

} // namespace

void SkillIndicatorController::Awake() {
    m_Listening.To<&SkillIndicatorController::OnUpdateSkillShowData>(CCEventDefine::UI_UpdateSkillShowData,
                                                                     this);
}

// ---- the marks of each slot

void SkillIndicatorController::OnUpdateSkillShowData(SkillIndex skillIndex, Ref<OwnSkillData> skillData) {
    if (!skillData)
        return;
    const int32_t skillId = skillData->SkillId();
    // The aim works on a copy, so news about the skill being aimed has to be carried over to it.
    if (m_CurPreShowSkillData && m_CurPreShowSkillData->SkillId() == skillId)
        m_CurPreShowSkillData->CopyFrom(skillData, true);
    // try_emplace leaves an id that is already there untouched. News of the same skill therefore
    // ends here, while a slot that goes from skill 7 to 9 has its marks made anew.
    const auto [known, isNew] = m_SkillIndexIds.try_emplace(skillIndex, skillId);
    if (!isNew && known->second == skillId)
        return;
    known->second = skillId;
    RemoveSkillIndicator(skillIndex);
    CreateSkillIndicator(skillIndex, skillId);
}

// The player's current stage of the skill names the indicator; a negative id means that the skill
// has no marks.
void SkillIndicatorController::CreateSkillIndicator(SkillIndex skillIndex, int32_t skillId) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const Tab_SkillTribeStage* stage = player ? player->GetCurSkillStageById(skillId) : nullptr;
    if (stage == nullptr || stage->SkillIndicatorID < 0)
        return;
    // Added before the effects are asked for, because OnLoadIndicator looks this entry up and
    // makes no mark without it. If the row or the player's visual is missing, the entry stays
    // empty, which ShowSkillIndicator takes as a reason to try again.
    m_SkillIndicators.push_back({stage->SkillIndicatorID, skillIndex, {}});
    const Tab_SkillIndicator* row = TableManager::GetSkillIndicatorByID(stage->SkillIndicatorID, 0);
    const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(player->ObjID());
    EffectComponent* effects = shown ? shown->Get<EffectComponent>() : nullptr;
    if (row == nullptr || effects == nullptr)
        return;
    for (int32_t place = 0; place < row->GetIndicatorEffectIDCount(); ++place) {
        // An id of 0 or less leaves this place without a mark.
        if (row->GetIndicatorEffectIDbyIndex(place) <= 0)
            continue;
        // Captures ids and no pointer to the entry, since the list may have changed by the time
        // the callback runs.
        effects->PlayEffect(row->GetIndicatorEffectIDbyIndex(place), [=, this, id = row->Id](Node* object) {
            OnLoadIndicator(skillId, id, skillIndex, place, object);
        });
    }
}

void SkillIndicatorController::OnLoadIndicator(int32_t skillId, int32_t indicatorId, SkillIndex skillIndex,
                                               int32_t place, Node* object) {
    const Tab_SkillTribeBase* skill = TableManager::GetSkillTribeBaseByID(skillId, 0);
    const Tab_SkillIndicator* row = TableManager::GetSkillIndicatorByID(indicatorId, 0);
    // The slot may have got another skill while the effect was loading, so both the slot and the
    // indicator must still match.
    const auto data = std::ranges::find_if(m_SkillIndicators, [&](const SkillIndicatorData& known) {
        return known.Slot == skillIndex && known.SkillIndicatorId == indicatorId;
    });
    if (object == nullptr || skill == nullptr || row == nullptr || data == m_SkillIndicators.end())
        return;
    const Tab_Effect* effect = TableManager::GetEffectByID(row->GetIndicatorEffectIDbyIndex(place), 0);
    if (effect == nullptr)
        return;
    // The place in the row becomes the SkillIndicatorIndex, so the row's order has to agree with
    // that enum.
    IndicatorObj& mark =
        data->Objects.emplace_back(object, static_cast<SkillIndicatorIndex>(place),
                                   static_cast<SkillIndicatorColor>(row->GetColorTypebyIndex(place)),
                                   row->GetCanSimpleUsedbyIndex(place));
    // Added from stage 0 upwards, since a mark picks its size by the number of the stage.
    for (int32_t stage = 0; stage < skill->GetSkillExStageCount(); ++stage)
        if (const Tab_SkillTribeStage* stageRow = SkillTool::GetStage(skillId, stage))
            mark.AddStage(*stageRow, *effect);
    // Stays hidden until LateUpdate finds that it fits the aim.
    mark.Hide();
}

void SkillIndicatorController::RemoveSkillIndicator(SkillIndex skillIndex) {
    std::erase_if(m_SkillIndicators, [&](SkillIndicatorData& data) {
        if (data.Slot != skillIndex)
            return false;
        // The effects are given back here, before the entry goes, because IndicatorObj leaves that
        // to Destroy.
        std::ranges::for_each(data.Objects, &IndicatorObj::Destroy);
        return true;
    });
}

void SkillIndicatorController::CleanUpSkillIndicator() {
    // The list is emptied first, so nothing that Destroy sets off can find a mark that is on its
    // way out. The ids in m_SkillIndexIds stay, so news of the same skill makes no new marks; the
    // next ShowSkillIndicator does.
    for (SkillIndicatorData& data : std::exchange(m_SkillIndicators, {}))
        std::ranges::for_each(data.Objects, &IndicatorObj::Destroy);
}

// ---- the aim

void SkillIndicatorController::ShowSkillIndicator(const Show::ShowSkillIndicator& aim) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const auto slot = static_cast<SkillIndex>(aim.SkillIndex);
    // A dodge is aimed only under the control type that asks for it; otherwise the former aim
    // stays as it was.
    if (player == nullptr ||
        (slot == SkillIndex::SI_DODGE && UserPreferenceData::SkillControlType() != DODGE_IS_AIMED))
        return;
    // The direction comes from the action's offset if it brings a new one, and else from where the
    // player's indicator already points.
    m_IndicatorSkillData = SkillTool::CreateOperateSkillData(
        *player, slot, aim.IsRefreshIndicatorPos ? aim.OffsetPos : player->IndicatorDir());
    // While the same skill is aimed the copy is kept, so that repeated calls don't throw away the
    // charge gathered in LateUpdate.
    if (!m_CurPreShowSkillData || m_CurPreShowSkillData->SkillId() != m_IndicatorSkillData.SkillId) {
        m_CurPreShowSkillData.emplace();
        if (const OwnSkillData* data = player->ObjSkillLogic()->GetSkillDataByIndex(slot))
            m_CurPreShowSkillData->CopyFrom(data, true);
    }
    // CANCEL makes CurAim ask for the red marks, SHOW for the blue ones.
    m_Status = aim.IsOnTouchPos ? Status::CANCEL : Status::SHOW;
    // The first news of a slot may come before the player's visual does.
    const auto hasMarks = [slot](const SkillIndicatorData& data) {
        return data.Slot == slot && !data.Objects.empty();
    };
    if (std::ranges::none_of(m_SkillIndicators, hasMarks)) {
        // Clears away an entry without marks, so that the slot doesn't end up with two.
        RemoveSkillIndicator(slot);
        CreateSkillIndicator(slot, m_IndicatorSkillData.SkillId);
    }
}

// The marks themselves disappear in the next LateUpdate, which sees the new state.
void SkillIndicatorController::HideSkillIndicator() {
    m_CurPreShowSkillData.reset();
    m_Status = Status::HIDE;
}

void SkillIndicatorController::LateUpdate() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // If the player goes away during an aim, the copy is dropped while the state stays at SHOW or
    // CANCEL. The missing copy then keeps the marks hidden until ShowSkillIndicator makes another.
    if (m_Status == Status::HIDE || player == nullptr || !m_CurPreShowSkillData) {
        HideAllSkillIndicator();
        return;
    }
    // The charge moves on first, so that the marks are drawn with this frame's stage and progress.
    PreUpdateSkillFillingTime(*player);
    UpdateSkillIndicator(*player);
}

void SkillIndicatorController::PreUpdateSkillFillingTime(const Obj_MainPlayer& player) {
    if (!player.ObjSkillLogic()->IsAlreadyPrepareSkill()) // the aim is shown before its turn
        return;
    // The attribute speeds the charge up: with 0.5 and a frame of 20 ms, (1 + 0.5) * 20 = 30 ms
    // are added.
    const MyFactor rate =
        MyFactor::one + player.GetAttrValue(AttrType::CHARGECORRECT, AttrDataType::TOTAL).FactorValue();
    // Cut to whole milliseconds, as the product is once more below.
    const auto passed = static_cast<int32_t>(Clock::DeltaTime() * 1000);
    m_CurPreShowSkillData->SetCurFillingTime(m_CurPreShowSkillData->CurFillingTime() +
                                             (rate * passed).floorInt());
}

std::optional<IndicatorAim> SkillIndicatorController::CurAim(const Obj_MainPlayer& player) const {
    const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(player.ObjID());
    // Without a visual there is no place to draw at, and the empty result makes
    // UpdateSkillIndicator hide the marks.
    if (shown == nullptr)
        return std::nullopt;
    const bool isSimpleControl = UserPreferenceData::SkillControlType() == SIMPLE_CONTROL;
    const bool isCancel = m_Status == Status::CANCEL;
    // Place and forward direction come from the shown node, so the marks stay with what is drawn.
    // Simple control limits the marks to the simple ones at any time, automatic filling only while
    // the aim isn't being cancelled.
    return IndicatorAim{.Origin = shown->GetNode()->Position(),
                        .Direction = m_IndicatorSkillData.SkillDir.vec3(),
                        .Forward = shown->GetNode()->Forward(),
                        .CurStage = static_cast<size_t>(m_CurPreShowSkillData->CurSkillStage()),
                        .NextStage = static_cast<size_t>(m_CurPreShowSkillData->NextSkillStage()),
                        .Progress = m_CurPreShowSkillData->GetCurSkillFillingProgress().single(),
                        .IsCancel = isCancel,
                        .OnlySimple = isSimpleControl || (!isCancel && UserPreferenceData::IsAutoFilling())};
}

void SkillIndicatorController::UpdateSkillIndicator(const Obj_MainPlayer& player) {
    // The stage is looked up each frame because charging may lead to one with another indicator.
    const Tab_SkillTribeStage* stage = SkillTool::GetStage(
        m_IndicatorSkillData.SkillId, static_cast<int32_t>(m_CurPreShowSkillData->CurSkillStage()));
    const auto aim = CurAim(player);
    for (SkillIndicatorData& data : m_SkillIndicators) {
        // The stage and the aim are tested first, since the comparison reads the one and Show the
        // other. Marks of other slots fail the test and are hidden, so a change of slot needs no
        // clearing up.
        const bool isAimed = stage && aim && data.Slot == m_IndicatorSkillData.OpSkillIndex &&
                             data.SkillIndicatorId == stage->SkillIndicatorID;
        for (IndicatorObj& object : data.Objects)
            isAimed ? object.Show(*aim) : object.Hide();
    }
}

void SkillIndicatorController::HideAllSkillIndicator() {
    // Without the copy the next aim starts from the player's own data and not from an old charge.
    m_CurPreShowSkillData.reset();
    for (SkillIndicatorData& data : m_SkillIndicators)
        std::ranges::for_each(data.Objects, &IndicatorObj::Hide);
}

} // namespace client
