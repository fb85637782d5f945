#pragma once

#include "core/define/tip_type.h"
#include "engine/animation/tweener.h"
#include "event/listening.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

struct Tab_CampsiteResConsume;

// Makes camp and breaks it.
class SkillCampsiteBarItem : public Component {
    CLIENT_COMPONENT(SkillCampsiteBarItem, Component)
public:
    Ref<Node> m_CampsiteStartBtn, m_CampsiteCancelBtn;
    Ref<Tweener> m_HpRedBg; // calls for a rest while the band could grow and there is meat for it
    Ref<UILabel> m_TipLabel;
    Ref<Node> m_CdOverEffect; // when the sun gave strength

    void OnEnable() override;
    void OnDisable() override { m_Listening.End(); }
    void Update() override;
    void OnCampsiteStartBtnClick();
    void OnCampsiteEndBtnClick();

private:
    void Listen();
    void ShowCamp(bool isCamping);
    void RefreshHint();
    void PlayEffect();

    float m_PressTime = 0; // when he made or broke camp; 0 once the battle has had time to do so
    Listening m_Listening;
};

// What a camp offers for meat: it takes a moment, and is paid at its end.
class CampsiteResBtn : public Component, public TouchReceiver {
    CLIENT_COMPONENT(CampsiteResBtn, Component)
public:
    CampsiteResBtnType m_Type = CampsiteResBtnType::ADD_HP;
    Ref<UISprite> CDSprite; // fills while it is under way
    Ref<UILabel> ResLabel;
    Ref<Node> m_MaxTip; // in place of the price when there is no more to gain; may be missing, as below
    Ref<Node> CDEndParticle;
    Ref<UIWidget> m_Look; // dim while it can't be bought

    void OnEnable() override;
    void OnDisable() override { m_Listening.End(); }
    void Update() override;
    void OnClick() override;

private:
    void Listen();
    void Refresh();
    void OnMerMaxCountChange(int32_t) { Refresh(); }
    void StopBuying();
    bool IsResEnough() const;
    bool IsMax() const;

    const Tab_CampsiteResConsume* m_TabRes = nullptr;
    float m_Timer = -1; // seconds since the click; below 0 when nothing is under way
    Listening m_Listening;
};

} // namespace client
