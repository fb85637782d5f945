#pragma once

#include "engine/animation/tweener.h"
#include "event/listening.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

// The buttons of the right thumb: shows those that the player can use now, and marks what is forbidden to
// him.
class SkillBarLogic : public Component {
    CLIENT_COMPONENT(SkillBarLogic, Component)
public:
    static inline float s_LastValidInputTime = 0; // of the last use of a skill, in the engine's seconds

    std::vector<Ref<Node>> m_SkillDisableIcon;
    Ref<Node> m_CampsiteDisableIcon, m_ChangeTalentCardDisableIcon; // may be missing
    Ref<Node> m_RightButtonRoot, m_CampsiteBtn, m_ChangeWeaponBtn;
    Ref<Node> m_CampsiteRoot; // takes the buttons' place while the tribe camps
    Ref<Node> m_ReviveRoot, m_ReviveTipRoot;

    void Awake() override;
    void OnClickInteraction(); // picks up what stands there to be taken

private:
    void Listen();
    void ShowButtons(bool isShown);
    void OnRevive();
    void OnDie();
    void OnPreEnter() { GetNode()->SetActive(true); }
    void OnOver() { GetNode()->SetActive(false); }
    void OnSkillDisable(bool isDisabled);
    void OnCampsiteDisable(bool isDisabled);
    void OnChangeDisable(bool isDisabled);
    void OnStartCampsite(int32_t milliseconds);
    void OnEndCampsite();
    void OnBecameGhost();
    void OnRevivePercent(float percent);

    bool m_CanRevive = false;
    Listening m_Listening;
};

// A ghost's button: it fills in the sun, and then wakes the tribe.
class GhostReviveBarItem : public Component {
    CLIENT_COMPONENT(GhostReviveBarItem, Component)
public:
    Ref<UISprite> m_PercentSprite; // may be missing
    Ref<UISprite> m_ReviveIcon;
    Ref<UILabel> m_ReviveLabel, m_EffectLabel;
    Ref<UILabel> m_WayLabel; // where to go, or to stay

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void OnBtnClick();

private:
    void OnRevivePercent(float percent);
    void OnChangeCanRevive(bool canRevive);

    bool m_CanRevive = false;
    Listening m_Listening;
};

} // namespace client
