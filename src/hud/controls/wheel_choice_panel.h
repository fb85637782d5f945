#pragma once

#include "core/enum_members.h"
#include "event/listening.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

struct Tab_CommunicationCard;

// Which buttons a wheel answers.
CLIENT_ENUM(WheelType, WeaponChange = 0, QuickAction = 1);

struct WheelChoiceItemInitData {
    std::string icon;
    bool isActive = false;
    int32_t cardId = -1; // of a weapon
    const Tab_CommunicationCard* CommunicationCard = nullptr;
};

// One choice of a wheel.
class WheelChoiceItem : public Component {
    CLIENT_COMPONENT(WheelChoiceItem, Component)
public:
    Ref<UISprite> m_Icon;
    Ref<UISprite> m_HoverMoveAreaFg; // shown while the finger points here

    virtual void Init(const WheelChoiceItemInitData& initData);
    virtual void Select() { m_HoverMoveAreaFg->GetNode()->SetActive(true); }
    virtual void HideBg() { m_HoverMoveAreaFg->GetNode()->SetActive(false); }
    virtual void UpdateActiveStatus(bool isActive); // one that isn't can't be taken
    bool IsActive() const { return m_IsActive; }

private:
    bool m_IsActive = false;
};

// The wheel that a button opens. Choices lie around it, the first to the right, the others counterclockwise;
// those that can't be taken leave their room to their neighbours.
class WheelChoicePanel : public Component {
    CLIENT_COMPONENT(WheelChoicePanel, Component)
public:
    std::vector<Ref<WheelChoiceItem>> m_ChoiceItemArr;
    Ref<Node> m_ArrowObj;
    Ref<UISprite> m_CloseSpriteFg; // shown while nothing is chosen
    float m_ArrowRadius = 0;
    WheelType m_Type = WheelType::QuickAction;

    void OnEnable() override;
    void OnDisable() override;

    // Angles in radians, from the right on counterclockwise.
    int32_t GetSelectItemIndexFromArea(float angle) const; // -1 when nothing can be taken

protected:
    virtual void OnShow() {} // fills the choices in
    virtual void OnClosed() {}
    virtual void OnSelectItem(int32_t /*showIndex*/, int32_t /*data*/) {} // taken
    virtual void OnChooseItem(int32_t /*index*/) {}                       // pointed at
    virtual void UnChooseItem() {}

    void CalculateSelectAreaList(); // whenever other choices can be taken
    WheelChoiceItem* GetItemByIndex(int32_t index) const;

    Listening m_Listening; // while it shows

private:
    struct WheelSelectArea {
        float BeginAngle = 0, EndAngle = 0; // wraps when it ends before it begins
        int32_t SelectIndex = -1;
    };
    void OnArrowChange(float y, float x, bool isEnd, int32_t data, WheelType type);
    void HideAllAreaSprite();

    std::vector<WheelSelectArea> m_CurWeaponSelectAreaList;
};

} // namespace client
