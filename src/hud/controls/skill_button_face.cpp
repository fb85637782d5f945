/*
 * Draws a skill's icon, cooldown and charges from m_PreShowSkillData, a copy that ShowSkill takes
 * of the battle's data. Each frame Update counts the copy's times down by the frame's length and
 * then holds them near the real ones, so the fills move evenly between the battle's turns without
 * drifting away. The drawing reads the copy; the original is asked only for its two countdowns.
 */
#include "hud/controls/skill_button_face.h"

#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(SkillButtonFace, m_SkillIconSprite, m_AimIconSprite, m_SkillCDSprite,
                        m_SkillChargeCDSprite, m_CdOverEffect, m_Empty, ChargeIconPrefab, ChargeIconGrid)

namespace {

// At most about a turn before or behind the battle, which may stand still.
int32_t Near(int32_t shown, int32_t real) {
    constexpr int32_t TURN = 100; // milliseconds
    // With a real time of 2000, a shown 1850 becomes 1900, while 2050 stays as it is.
    return std::clamp(shown, real - TURN, real + TURN);
}

// How much faster than time the tribe's uses come back.
float ChargeSpeed(const OwnSkillData& data) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const SkillLogic_Tribe* skills = player ? player->ObjSkillLogic() : nullptr;
    if (skills == nullptr)
        return 1;
    // The attribute is found by comparing skill ids with those in the player's slots: the dodge
    // has its own, both weapons share the attack's, and other skills recharge at plain speed.
    AttrType attribute = AttrType::ATTACKCHARGESPEEDUP;
    if (skills->GetSkillIdByIndex(SkillIndex::SI_DODGE) == data.SkillId())
        attribute = AttrType::DODGECHARGESPEEDUP;
    else if (skills->GetSkillIdByIndex(SkillIndex::SI_MAIN_WEAPON) != data.SkillId() &&
             skills->GetSkillIdByIndex(SkillIndex::SI_SUB_WEAPON) != data.SkillId())
        return 1;
    // A factor of 0.5 gives 1.5, so charges come back half as fast again.
    return 1 + player->GetAttrValue(attribute, AttrDataType::TOTAL).FactorValue().single();
}

} // namespace

void SkillButtonFace::ShowSkill(const OwnSkillData& skill) {
    // Only the address is kept, and UpdateCD reads through it each frame. The skill's data must
    // therefore live until another skill is shown or this face is gone.
    m_Skill = &skill;
    m_PreShowSkillData.CopyFrom(&skill, true);
    UpdateIcon();
}

void SkillButtonFace::UpdateIcon() {
    const Tab_SkillTribeBase* skill = TableManager::GetSkillTribeBaseByID(m_PreShowSkillData.SkillId(), 0);
    const auto stageIndex = static_cast<int32_t>(m_PreShowSkillData.CurSkillStage());
    // The icon belongs to the stage, not to the skill, so a skill with several stages shows the
    // current one. If either row is missing, the old icon stays.
    const Tab_SkillTribeStage* stage =
        skill ? TableManager::GetSkillTribeStageByID(skill->GetSkillExStagebyIndex(stageIndex), 0) : nullptr;
    if (stage == nullptr)
        return;
    m_SkillIconSprite->SetSpriteName(stage->SkillIcon);
    if (m_AimIconSprite)
        m_AimIconSprite->SetSpriteName(stage->SkillIcon);
}

void SkillButtonFace::ResetUIShow() {
    ShowFill(m_SkillCDSprite, 0);
    ShowFill(m_SkillChargeCDSprite, 0);
    if (m_CdOverEffect)
        m_CdOverEffect->SetActive(false);
}

// An empty fill also switches the node off, and a later one above zero switches it on again.
void SkillButtonFace::ShowFill(UISprite* sprite, float part) {
    if (sprite == nullptr)
        return;
    sprite->SetFillAmount(part);
    sprite->GetNode()->SetActive(part > 0);
}

void SkillButtonFace::Paint(Color light) {
    // A grey ground would look as if the weapon were out of use.
    const float white = std::min({light.r, light.g, light.b});
    // Weak channels darken more than strong ones, and a whitish light darkens further. For a light
    // of (1, 0.5, 0) white is 0 and the ground becomes about (0.585, 0.18, 0); for pure white each
    // channel is about 0.234.
    const auto shade = [white](float part) {
        return part * (part + 0.3f) * 0.45f * (1 - white * white * 0.6f);
    };
    const Color dark{shade(light.r), shade(light.g), shade(light.b), 1};
    for (UISprite* sprite : GetNode()->GetComponentsBelow<UISprite>(true)) {
        // The parts are found by their nodes' names, so a renamed node in the template would no
        // longer be painted. Sprites with other names keep their colour.
        const std::string_view name = sprite->GetNode()->Name();
        const bool isLight = name == "Rim" || name == "FullIcon";
        if (!isLight && name != "Disc" && name != "Knob")
            continue;
        Color color = isLight ? light : dark;
        color.a = sprite->Alpha(); // it may be hidden while another one aims
        sprite->SetColor(color);
    }
}

void SkillButtonFace::Update() {
    // During a replay neither the countdowns nor the pictures are touched.
    if (Singleton<LockstepManager>::GetInstance()->IsOnReplaying())
        return;
    UpdateCD();
    UpdateChargeCD();
}

void SkillButtonFace::UpdateCD() {
    OwnSkillData& data = m_PreShowSkillData;
    // The cast drops parts of a millisecond, so a frame of 16.7 takes off 16. The clamp below
    // keeps these losses from adding up.
    if (data.CDTime() > 0)
        data.SetCDTime(data.CDTime() - static_cast<int32_t>(Clock::DeltaTime() * 1000));
    // Also how a new cooldown gets in: when the real time jumps from 0 to 5000, the copy is lifted
    // to 4900 at once. If the battle stands still, the copy stops 100 below it.
    if (m_Skill)
        data.SetCDTime(Near(data.CDTime(), m_Skill->CDTime()));
    const int32_t left = data.CDTime();
    // True only on the frame in which the time runs out, because m_LastRunCDTime is above 0 just
    // until then. The global cooldown ends without the effect.
    if (left < 1 && m_LastRunCDTime > 0 && !data.IsGlobalCd() && m_CdOverEffect) {
        m_CdOverEffect->SetActive(false); // it begins anew
        m_CdOverEffect->SetActive(true);
    }
    m_LastRunCDTime = left;
    // The total is checked because it is the divisor below. With 1500 left of 6000 the fill is
    // 0.25, and it shrinks to nothing.
    const bool isWaiting = left >= 1 && data.SkillId() >= 1 && data.CurTotalCDTime() > 0;
    ShowFill(m_SkillCDSprite,
             isWaiting ? static_cast<float>(left) / static_cast<float>(data.CurTotalCDTime()) : 0);
}

void SkillButtonFace::UpdateChargeCD() {
    OwnSkillData& data = m_PreShowSkillData;
    if (data.TabMaxChargeCount() <= 0)
        return;
    // The copy must run at the tribe's recharge speed, or it would lag and be pulled along by the
    // clamp. A frame of 20 milliseconds at speed 1.5 takes off 30.
    if (data.ChargeCDTime() > 0)
        data.SetChargeCDTime(data.ChargeCDTime() -
                             static_cast<int32_t>(Clock::DeltaTime() * 1000 * ChargeSpeed(data)));
    if (m_Skill)
        data.SetChargeCDTime(Near(data.ChargeCDTime(), m_Skill->ChargeCDTime()));
    ShowCharges();
    if (m_Empty)
        m_Empty->SetActive(data.CurChargeCount() <= 0);
    // With all charges there, or no total to divide by, the fill is hidden. Otherwise it grows,
    // unlike the cooldown's: 1500 left of 6000 gives 0.75.
    const bool isFull = data.CurChargeCount() >= data.MaxChargeCount() || data.CurTotalChargeCDTime() <= 0;
    ShowFill(m_SkillChargeCDSprite, isFull ? 0
                                           : 1 - static_cast<float>(data.ChargeCDTime()) /
                                                     static_cast<float>(data.CurTotalChargeCDTime()));
}

void SkillButtonFace::ShowCharges() {
    if (!ChargeIconPrefab || !ChargeIconGrid)
        return;
    // A negative maximum is raised to 0 first, since the cast would turn it into a huge count.
    const auto count = static_cast<size_t>(std::max(m_PreShowSkillData.MaxChargeCount(), 0));
    if (m_ChargeIcons.empty() && count > 0)
        m_ChargeIconPool = CopyPool(ChargeIconPrefab, ChargeIconGrid->GetNode());
    // Compared before the loops below change the list, so the grid is laid out again only when the
    // number of icons differs.
    const bool isOther = count != m_ChargeIcons.size();
    while (m_ChargeIcons.size() < count)
        m_ChargeIcons.push_back(m_ChargeIconPool.Take());
    while (m_ChargeIcons.size() > count) {
        m_ChargeIconPool.GiveBack(m_ChargeIcons.back());
        m_ChargeIcons.pop_back();
    }
    if (isOther)
        ChargeIconGrid->Reposition();
    for (size_t i = 0; i < count; ++i) {
        // With 2 charges of 3, icons 0 and 1 are full and icon 2 is empty. The prefab needs
        // children of both names, as what Find returns is used straight away.
        const bool isThere = static_cast<int32_t>(i) < m_PreShowSkillData.CurChargeCount();
        m_ChargeIcons[i]->Find("FullIcon")->SetActive(isThere);
        m_ChargeIcons[i]->Find("EmptyIcon")->SetActive(!isThere);
    }
}

} // namespace client
