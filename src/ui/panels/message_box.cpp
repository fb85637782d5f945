/*
 * Packs each kind of box into a Request, which Open sends through the UI manager to the new panel,
 * where OnOpen hands it to ShowMessageBox. From there the box ends by a button, by Update's timer
 * or by CloseBox. The instance holds one set of actions and timers, and CleanData empties them
 * whenever a box closes or a new one is filled in.
 */
#include "ui/panels/message_box.h"

#include "config/text/text_helper.h"
#include "core/clock.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_label.h"

namespace client {

CLIENT_COMPONENT_FIELDS(CMessageBoxLogic, m_TitleLabel, m_TextLabel, m_MessageBoxOKBtn, m_MessageBoxCancelBtn,
                        m_Bg, m_BtnLelfPos, m_BtnCenterPos, m_BtnRightPos)
CLIENT_COMPONENT_METHODS(CMessageBoxLogic, OnOkBtnClick, OnCancelBtnClick)

// ---- asking

void CMessageBoxLogic::OpenOKBox(int32_t textDicID, int32_t titleDicID, const OnOKClick& funcOKClicked) {
    OpenOKBox(TextHelper::GetStrDicByID(textDicID),
              titleDicID == -1 ? std::string() : TextHelper::GetStrDicByID(titleDicID), funcOKClicked);
}

void CMessageBoxLogic::OpenOKBox(const std::string& text, const std::string& title,
                                 const OnOKClick& funcOKClicked) {
    Request request;
    request.type = MessageBoxType::TYPE_OK;
    request.text = text;
    request.title = title;
    request.onOK = funcOKClicked;
    Open(request);
}

void CMessageBoxLogic::OpenOKCancelBox(int32_t textDicID, int32_t titleDicID, const OnOKClick& funcOKClicked,
                                       const OnCancelClick& funcCancelClicked) {
    // No -1 case here, unlike the OK box: both ids are looked up.
    OpenOKCancelBox(TextHelper::GetStrDicByID(textDicID), TextHelper::GetStrDicByID(titleDicID),
                    funcOKClicked, funcCancelClicked);
}

void CMessageBoxLogic::OpenOKCancelBox(const std::string& text, const std::string& title,
                                       const OnOKClick& funcOKClicked,
                                       const OnCancelClick& funcCancelClicked) {
    Request request;
    request.type = MessageBoxType::TYPE_OKCANCEL;
    request.text = text;
    request.title = title;
    request.onOK = funcOKClicked;
    request.onCancel = funcCancelClicked;
    Open(request);
}

// Has no buttons, so it ends by its timer or by CloseBox. With a duration of 0 the timer never
// starts, and the box stays until something closes it.
void CMessageBoxLogic::OpenWaitBox(int32_t textDicID, float duration, float delay,
                                   const OnWaitTimeOut& waitTimeOut) {
    Request request;
    request.type = MessageBoxType::TYPE_WAIT;
    request.text = TextHelper::GetStrDicByID(textDicID);
    request.duration = duration;
    request.delay = delay;
    request.onTimeOut = waitTimeOut;
    Open(request);
}

// In a panel of its own, so that a finger which presses the last one's button doesn't answer this one.
void CMessageBoxLogic::Open(const Request& request) {
    CloseBox();
    ShowNow(Show::UiShow{UIDefine::MessageBox.name, Show::UiShow::OnOpenUIDelegate::Of<&OnOpen>(), request});
}

bool CMessageBoxLogic::IsShown() {
    // A box still in its delay counts as shown: HideBox changes the colour and leaves the node
    // active.
    return Instance() && Instance()->GetNode()->IsActiveSelf();
}

bool CMessageBoxLogic::IsShown(int32_t textDicID) {
    return IsShown(TextHelper::GetStrDicByID(textDicID));
}

bool CMessageBoxLogic::IsShown(const std::string& text) {
    // Compares the printed text, so a box opened by another id with the same words matches too.
    return IsShown() && Instance()->m_TextLabel->GetText() == text;
}

bool CMessageBoxLogic::AnswerNotice() {
    // Needs an OK button without a cancel button: a wait box has neither, and a question has both.
    if (!IsShown() || !Instance()->m_MessageBoxOKBtn->IsActiveSelf() ||
        Instance()->m_MessageBoxCancelBtn->IsActiveSelf())
        return false;
    Instance()->OnOkBtnClick();
    return true;
}

void CMessageBoxLogic::CloseBox() {
    // Drops actions and timers first, so that nothing of this box can still fire while the panel
    // closes.
    if (Instance())
        Instance()->CleanData();
    ShowNow(Show::UiClose{UIDefine::MessageBox.name});
}

// ---- the panel

void CMessageBoxLogic::OnOpen(bool isOpen, const Value& request) {
    if (isOpen && request.Is<Request>() && Instance())
        Instance()->ShowMessageBox(request.Get<Request>());
}

void CMessageBoxLogic::CleanData() {
    m_delayTimer = m_waitTimer = 0;
    m_DeleOK = m_DeleCancel = m_DelWaitTimeOut = {};
    // Undoes the hiding of a box that closes within its delay.
    ShowBox();
}

void CMessageBoxLogic::ShowMessageBox(const Request& request) {
    // Has to come first, since it clears the fields set below.
    CleanData();
    m_DeleOK = request.onOK;
    m_DeleCancel = request.onCancel;
    m_DelWaitTimeOut = request.onTimeOut;
    m_waitTimer = request.duration;
    m_delayTimer = request.delay;
    // Hidden by its colour rather than switched off, so that Update goes on counting the delay.
    if (m_delayTimer > 0)
        HideBox();

    m_TitleLabel->SetText(request.title);
    m_TextLabel->SetText(request.text);
    const bool canCancel = request.type == MessageBoxType::TYPE_OKCANCEL;
    m_MessageBoxOKBtn->SetActive(request.type != MessageBoxType::TYPE_WAIT);
    m_MessageBoxCancelBtn->SetActive(canCancel);
    // OK stands in the middle when alone and moves right to make room for cancel.
    m_MessageBoxOKBtn->SetLocalPosition(canCancel ? m_BtnRightPos : m_BtnCenterPos);
    m_MessageBoxCancelBtn->SetLocalPosition(m_BtnLelfPos);
}

void CMessageBoxLogic::Update() {
    const float seconds = Clock::DeltaTime();
    // The timers run one after the other: with delay 0.5 and duration 10, the time-out comes about
    // 10.5 seconds after opening.
    if (m_delayTimer > 0) {
        m_delayTimer -= seconds;
        if (m_delayTimer <= 0)
            ShowBox();
    } else if (m_waitTimer > 0) {
        m_waitTimer -= seconds;
        if (m_waitTimer <= 0)
            Answer(m_DelWaitTimeOut);
    }
}

// The box closes before the action runs, which may open another one.
void CMessageBoxLogic::Answer(MyAction<> action) {
    // The action is passed by value because CloseBox empties the member it came from; a reference
    // would be empty by the next line.
    CloseBox();
    action();
}

} // namespace client
