/*
 * Draws a skill's charge bar from three public numbers, and covers the skill buttons with a mask
 * on request. The bar's Update clamps the numbers and redraws only after a change; the last values
 * are stored after the drawing, because ShowReached compares the new share with the old one. The
 * mask is opened and closed by two events, while its own Update keeps asking whether the player is
 * on a campsite.
 */
#include "hud/controls/skill_filling_bar.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/settings/global_config.h"
#include "engine/effects/particle_scaler.h"
#include "engine/scene/utils_nodes.h"
#include "event/event_define.h"
#include "ui/toolkit/ui_touch_camera.h"
#include "ui/toolkit/utils_widgets.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(SkillFillingBarController, bg, root, points, percents, percentBgs, pointEffectRes,
                        effectRoot, maxCount, usableCount, percent)
CLIENT_COMPONENT_FIELDS(SkillMaskUILogic, animation)

namespace {

constexpr int32_t MOST_STAGES = 5;

// The last stage that a share reaches; the first is there from the start.
int32_t StageOf(float share, int32_t usable) {
    // With 4 usable stages a share of 0.5 gives 1.5, cut down to stage 1; the last stage, 3, needs
    // the full share.
    return share >= 1 ? usable - 1
                      : static_cast<int32_t>(share * static_cast<float>(std::max(usable - 1, 1)));
}

} // namespace

void SkillFillingBarController::Update() {
    maxCount = std::clamp(maxCount, 1, MOST_STAGES);
    usableCount = std::clamp(usableCount, 1, maxCount);
    percent = std::clamp(percent, 0.0f, 1.0f);
    // The stored maxCount starts at 0, which clamping rules out, so the first pass always gets
    // beyond this check.
    if (maxCount == m_LastMaxCount && usableCount == m_LastUsableCount && percent == m_LastPercent)
        return;
    if (UITouchCamera::CurrentCamera() != nullptr)
        ChangeMaxCount();
    m_LastMaxCount = maxCount;
    m_LastUsableCount = usableCount;
    m_LastPercent = percent;
}

void SkillFillingBarController::ChangeMaxCount() {
    const int32_t more = maxCount - 1;
    bg->SetWidth(70 * more + 120);
    // Each further stage widens the ground by 70 and moves the root left by half of that. Five
    // stages give 400 and 0, one gives 120 and 140.
    root->SetLocalPosition({140 - 35 * static_cast<float>(more), 0, 0});
    ShowPoints();
    ShowBars();
    ShowReached();
}

void SkillFillingBarController::ShowPoints() {
    for (int32_t i = 0; i < static_cast<int32_t>(points.size()); ++i) {
        UISprite* point = points[static_cast<size_t>(i)];
        // StageOf gives 0 for an empty bar too, so the share itself must tell whether the first
        // point is lit.
        const bool isReached = percent > 0 && i <= StageOf(percent, usableCount);
        point->GetNode()->SetActive(i < maxCount);
        point->SetSpriteName(i >= usableCount ? "freeskill_stage_unusable"
                             : isReached      ? "freeskill_stage_05"
                                              : "freeskill_stage_disable");
    }
}

void SkillFillingBarController::ShowBars() {
    const int32_t usableBars = usableCount - 1;
    for (int32_t i = 0; i < static_cast<int32_t>(percents.size()); ++i) {
        UISprite *bar = percents[static_cast<size_t>(i)], *back = percentBgs[static_cast<size_t>(i)];
        const bool isUsable = i < usableBars;
        bar->GetNode()->SetActive(i < maxCount - 1);
        back->GetNode()->SetActive(i < maxCount - 1);
        // With one usable stage usableBars is 0 and no bar counts as usable, so ShareOfCell is
        // never asked about 0 bars.
        bar->SetFillAmount(isUsable ? Utils::ShareOfCell(percent, i, usableBars) : 0);
        back->SetSpriteName(isUsable ? "freeskill_charge_bar_disable" : "freeskill_charge_bar_unusable");
    }
}

// The first stage shows only when the bar jumps past it.
void SkillFillingBarController::ShowReached() {
    const int32_t before = StageOf(m_LastPercent, usableCount), now = StageOf(percent, usableCount);
    Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const auto sound = [&](int32_t stage) {
        const int32_t id = GlobalConfig::FillingSoundId(stage);
        if (player != nullptr && id != -1)
            player->PlaySound(id, true);
    };
    // With 4 usable stages, going from 0 to 0.7 shows stages 0, 1 and 2, but going from 0.4 shows
    // only 2. A falling share shows nothing.
    for (int32_t stage = m_LastPercent > 0 ? before + 1 : before; now > before && stage <= now; ++stage) {
        ShowStage(stage);
        sound(stage);
    }
    // A charge that starts within the first stage, such as 0 to 0.2, has the sound alone.
    if (now == before && percent > 0 && m_LastPercent <= 0)
        sound(0);
}

void SkillFillingBarController::ShowStage(int32_t stage) {
    constexpr float SHOWN_TIME = 2; // seconds
    if (!pointEffectRes || static_cast<size_t>(stage) >= points.size())
        return;
    Node* effect = Node::Copy(pointEffectRes, effectRoot);
    effect->SetName(std::to_string(stage + 1));
    if (auto scaler = effect->GetComponent<ParticleScaler>()) {
        scaler->m_AutoUpdateScale = true;
        scaler->m_ParticleRatio = GlobalConfig::FillingEffectRatio();
        scaler->m_ParticleScale = 1 + static_cast<float>(stage) * GlobalConfig::FillingEffectDeltaScale();
    }
    effect->SetPosition(points[static_cast<size_t>(stage)]->GetNode()->Position());
    effect->SetActive(true);
    effect->Destroy(SHOWN_TIME);
}

// ---- the mask

void SkillMaskUILogic::Listen() {
    m_Listening.To<&SkillMaskUILogic::Open>(CCEventDefine::UI_BattleEvent_OpenSkillMark, this);
    m_Listening.To<&SkillMaskUILogic::Close>(CCEventDefine::UI_BattleEvent_CloseSkillMark, this);
}

void SkillMaskUILogic::Awake() {
    m_ChildGameObj = GetNode()->ChildCount() > 0 ? GetNode()->Child(0) : nullptr;
    Utils::SetShown(m_ChildGameObj, false);
    Listen();
}

void SkillMaskUILogic::Open() {
    m_IsOpen = true;
    // The child is switched on before its animation starts; Close starts the fade first and hides
    // afterwards.
    Update();
    if (animation)
        animation->CrossFade("SkillMaskWaitLoopAni");
}

void SkillMaskUILogic::Close() {
    m_IsOpen = false;
    if (animation)
        animation->CrossFade("MaskOpenAni");
    Update();
}

void SkillMaskUILogic::Update() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // The campsite is asked about on every pass, so an open mask gives way when the player arrives
    // there and comes back when he leaves.
    Utils::SetShown(m_ChildGameObj, m_IsOpen && !(player && player->IsOnCampsite()));
}

} // namespace client
