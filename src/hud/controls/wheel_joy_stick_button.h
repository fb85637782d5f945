#pragma once

#include "engine/assets/ui_path_data.h"
#include "engine/input/input.h"
#include "hud/controls/joy_stick_bar_base.h"
#include "hud/controls/wheel_choice_panel.h"

#include <optional>

namespace client {

// A button that opens a wheel of choices while it is held. Where the finger is lifted, that way lies the
// choice; in the middle there is none. The wheel itself is a panel of its own, which hears where the finger
// points.
class WheelJoyStickButton : public JoyStickBarBase {
    CLIENT_COMPONENT(WheelJoyStickButton, JoyStickBarBase)
public:
    Ref<UISprite> m_SkillCDSprite;                       // fills the button while it waits; may be missing
    std::vector<Ref<UISprite>> m_HoverMoveAreaSpriteArr; // sectors of equal width, from the right on
    bool m_IsCDSpriteFull = false;                       // it covers the button while nothing waits, too
    bool m_IsSubWeaponUnlock = false;                    // whether the button shows that it waits at all

    void Start() override;
    void OnDisable() override { Abandon(); }
    void Update() override;
    void OnPress(bool isPressed) override;
    void OnDrag(Vector2 delta) override;

protected:
    void SendJoyStickDirection(JoyStickMoveStatus status) override;

    virtual const UIPathData* WheelPanel() const { return nullptr; }
    virtual WheelType GetWheelType() const { return WheelType::QuickAction; }
    virtual int32_t WheelData() const { return 0; } // which the panel gets with the choice
    virtual bool CheckCanPress() const { return true; }
    virtual bool CheckHover() const { return false; }   // opens as soon as it may when held before
    virtual float GetCDFillAmount() const { return 0; } // 0 when nothing waits
    virtual void OnDragDirection(JoyStickMoveStatus status);

    bool IsPressed() const { return m_IsPressed; } // it was held when it could be used

private:
    void OnStartPress();
    void OnRelease();
    void Abandon(); // chooses nothing
    void ShowSector();
    void ShowCD();

    bool m_IsPressed = false;
    std::optional<Touch> m_LastTouch;
};

} // namespace client
