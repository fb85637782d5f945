#pragma once

#include "core/define/tip_type.h"
#include "ui/framework/ui_controller_base.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

class UILabel;

// Asks the player something, or has him wait. A box takes the place of one that still shows, whose actions
// are dropped then. Texts and titles are rows of the dictionary.
class CMessageBoxLogic : public UIControllerBase<CMessageBoxLogic> {
    CLIENT_COMPONENT(CMessageBoxLogic, UIControllerBase<CMessageBoxLogic>)
public:
    using OnOKClick = MyAction<>;
    using OnCancelClick = MyAction<>;
    using OnWaitTimeOut = MyAction<>;

    static void OpenOKBox(int32_t textDicID, int32_t titleDicID,
                          const OnOKClick& funcOKClicked); // -1: no title
    static void OpenOKCancelBox(int32_t textDicID, int32_t titleDicID, const OnOKClick& funcOKClicked,
                                const OnCancelClick& funcCancelClicked);
    // With texts of the caller's own.
    static void OpenOKBox(const std::string& text, const std::string& title, const OnOKClick& funcOKClicked);
    static void OpenOKCancelBox(const std::string& text, const std::string& title,
                                const OnOKClick& funcOKClicked, const OnCancelClick& funcCancelClicked);
    // Shows after `delay` seconds and closes itself `duration` seconds later.
    static void OpenWaitBox(int32_t textDicID, float duration, float delay, const OnWaitTimeOut& waitTimeOut);
    static void CloseBox();
    static bool IsShown();
    static bool IsShown(int32_t textDicID); // with that text
    static bool IsShown(const std::string& text);
    static bool AnswerNotice(); // as its one button does; false where there is none, or a choice

    Ref<UILabel> m_TitleLabel, m_TextLabel;
    Ref<Node> m_MessageBoxOKBtn, m_MessageBoxCancelBtn;
    Ref<UISprite> m_Bg; // all else stands below it and shows as much as it does
    Vector3 m_BtnLelfPos, m_BtnCenterPos, m_BtnRightPos;

    void OnOkBtnClick() { Answer(m_DeleOK); }
    void OnCancelBtnClick() { Answer(m_DeleCancel); }
    void Update() override;

private:
    struct Request {
        MessageBoxType type = MessageBoxType::TYPE_INVALID;
        std::string title, text;
        MyAction<> onOK, onCancel, onTimeOut;
        float duration = 0, delay = 0;
    };
    static void Open(const Request& request);
    static void OnOpen(bool isOpen, const Value& request);

    void ShowMessageBox(const Request& request);
    void Answer(MyAction<> action);
    void CleanData();
    void ShowBox() { m_Bg->SetColor({1, 1, 1, 1}); }
    void HideBox() { m_Bg->SetColor({1, 1, 1, 0}); }

    MyAction<> m_DeleOK, m_DeleCancel, m_DelWaitTimeOut;
    float m_waitTimer = 0, m_delayTimer = 0; // seconds left; 0 when none is running
};

} // namespace client
