#pragma once

#include "battle/skills/skill/own_skill_data.h"
#include "ui/toolkit/copy_pool.h"
#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

// What a skill's button shows: the skill, how long until it is ready, and how many uses are left. It counts
// on by itself between the battle's turns, but never runs away from them. Stands beside the button's own
// component.
class SkillButtonFace : public Component {
    CLIENT_COMPONENT(SkillButtonFace, Component)
public:
    Ref<UISprite> m_SkillIconSprite;
    Ref<UISprite> m_AimIconSprite;       // on the knob; may be missing
    Ref<UISprite> m_SkillCDSprite;       // fills the button while it waits
    Ref<UISprite> m_SkillChargeCDSprite; // until the next use is there; may be missing, as all below
    Ref<Node> m_CdOverEffect;            // shown when it is ready
    Ref<Node> m_Empty;                   // darkens it while no use is left
    Ref<Node> ChargeIconPrefab;          // with "EmptyIcon" and "FullIcon"
    Ref<UIGrid> ChargeIconGrid;

    void ShowSkill(const OwnSkillData& skill);
    void ResetUIShow();
    void Paint(Color light); // in a weapon's colour; its ground is darker
    float CDFill() const { return m_SkillCDSprite->FillAmount(); }

    void Update() override;

private:
    void UpdateIcon();
    void UpdateCD();
    void UpdateChargeCD();
    void ShowCharges();
    static void ShowFill(UISprite* sprite, float part); // hidden when there is nothing left

    OwnSkillData m_PreShowSkillData;
    Ref<const OwnSkillData> m_Skill; // as the battle has it
    std::vector<Node*> m_ChargeIcons;
    CopyPool m_ChargeIconPool;
    int32_t m_LastRunCDTime = 0;
};

} // namespace client
