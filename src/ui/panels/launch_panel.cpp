/*
 * Drives the launch screen from events: progress moves the bar, while questions and failures go
 * through Ask, which fills one message box and picks its buttons. The answers go back to UIHost,
 * to continue, update or quit. The panel polls UserAccountData::IsLaunch and destroys itself once
 * that is set. SplashPanel and LaunchText are small helpers that don't depend on it.
 */
#include "ui/panels/launch_panel.h"

#include "config/text/text_helper.h"
#include "core/text.h"
#include "event/event_define.h"
#include "lobby/user_account_data.h"
#include "ui/framework/ui_host.h"

namespace client {

CLIENT_COMPONENT_FIELDS(LaunchPanel, m_MessageBoxObj, m_ProgressBar, m_ProgressValueLabel, m_TipsLabel,
                        m_MessageLabel, m_DownloadOKBtn, m_DownloadCancelBtn, m_ForceUpdateOKBtn,
                        m_ForceUpdateCancelBtn, m_LaunchFailedOKBtn, skeletonAnimation, Effect, EffectLoop)
CLIENT_COMPONENT_METHODS(LaunchPanel, OnDownloadOKBtnClick, OnDownloadCancelBtnClick, OnForceUpdateOKBtnClick,
                         OnForceUpdateCancelBtnClick, OnLaunchFailedOKBtnClick)
CLIENT_COMPONENT_FIELDS(SplashPanel, skeletonAnimation, animationName)
CLIENT_COMPONENT_FIELDS(LaunchText, m_TipId)

namespace {

constexpr float REST_DELAY = 3; // seconds
constexpr const char* REST = "DaiJi";

} // namespace

// Hides what events bring up later, before listening starts, so that an event finds the panel in
// its resting state.
void LaunchPanel::Awake() {
    m_MessageBoxObj->SetActive(false);
    m_ProgressBar->GetNode()->SetActive(false);
    for (Node* effect : {Effect.Get(), EffectLoop.Get()}) {
        if (effect)
            effect->SetActive(false);
    }
    using P = LaunchPanel;
    m_Listening.To(CCEventDefine::UI_LaunchProgressUpdate,
                   EventHandler::Of<&P::OnLaunchProgressUpdate>(this));
    m_Listening.To(CCEventDefine::UI_LaunchResUpdateAskIsDownload,
                   EventHandler::Of<&P::OnLaunchResUpdateAskIsDownload>(this));
    m_Listening.To(CCEventDefine::UI_LaunchForceUpdateAskIsDownload,
                   EventHandler::Of<&P::OnLaunchForceUpdateAskIsDownload>(this));
    m_Listening.To(CCEventDefine::UI_LaunchFailed, EventHandler::Of<&P::OnLaunchFailed>(this));
    StartRoutine(Rest());
}

// What follows may have no panel that takes its place.
void LaunchPanel::Update() {
    if (UserAccountData::IsLaunch)
        GetNode()->Destroy();
}

Routine LaunchPanel::Rest() {
    // Counts from Awake and isn't restarted by progress or questions.
    co_await Seconds(REST_DELAY);
    if (skeletonAnimation)
        skeletonAnimation->Play(REST);
}

// ---- what the launch tells

void LaunchPanel::OnLaunchProgressUpdate(Args args) {
    const auto progress = args.Get<float>(0);
    m_ProgressBar->SetValue(progress);
    // The cast cuts off the fraction: 0.456 shows as 45%, and 100% needs a full 1.
    m_ProgressValueLabel->SetText(Text::Format("{0}%", static_cast<int32_t>(progress * 100)));
    m_TipsLabel->SetText(args.Get<std::string>(1));
    // The bar stays hidden until the first progress arrives, and is filled before it shows.
    m_ProgressBar->GetNode()->SetActive(true);
}

void LaunchPanel::OnLaunchResUpdateAskIsDownload(Args args) {
    Ask(args.Get<std::string>(0), {m_DownloadOKBtn, m_DownloadCancelBtn});
}

void LaunchPanel::OnLaunchForceUpdateAskIsDownload(Args args) {
    Ask(args.Get<std::string>(0), {m_ForceUpdateOKBtn, m_ForceUpdateCancelBtn});
}

void LaunchPanel::OnLaunchFailed(Args args) {
    // One button, which quits: a failed launch offers no way on from here.
    Ask(args.Get<std::string>(0), {m_LaunchFailedOKBtn});
    m_TipsLabel->SetText("");
    m_ProgressBar->SetValue(1);
    m_ProgressValueLabel->SetText("100%");
    // A later progress event would show the bar again.
    m_ProgressBar->GetNode()->SetActive(false);
}

void LaunchPanel::Ask(const std::string& text, std::initializer_list<Node*> buttons) {
    m_MessageLabel->SetText(text);
    // Goes through the buttons of every question, so those of an earlier one vanish when a new one
    // takes over the box. Each of the five must be set, as none is checked for null.
    for (Node* button : {m_DownloadOKBtn.Get(), m_DownloadCancelBtn.Get(), m_ForceUpdateOKBtn.Get(),
                         m_ForceUpdateCancelBtn.Get(), m_LaunchFailedOKBtn.Get()})
        button->SetActive(std::ranges::find(buttons, button) != buttons.end());
    m_MessageBoxObj->SetActive(true);
}

// ---- what the player answers

void LaunchPanel::OnDownloadOKBtnClick() {
    // Unlike the forced update, this closes the box first, since the launch goes on and reports by
    // further events.
    m_MessageBoxObj->SetActive(false);
    UIHost::Instance().ContinueLaunch();
}

// The question stays: maybe no shop opened, and nothing else leads on.
void LaunchPanel::OnForceUpdateOKBtnClick() {
    UIHost::Instance().ForceUpdate();
}

// Shared by both cancel buttons and the button of a failed launch.
void LaunchPanel::Quit() {
    m_MessageBoxObj->SetActive(false);
    UIHost::Instance().Quit();
}

// ---- the others

Routine SplashPanel::Launch() {
    co_await Seconds(0);
    if (!skeletonAnimation)
        co_return;
    skeletonAnimation->GetNode()->SetActive(true);
    // The node is switched on first, so the figure can stay hidden until DoLaunch is called.
    skeletonAnimation->Play(animationName);
}

// Set again at each enabling; an id without a text empties the label.
void LaunchText::OnEnable() {
    if (auto label = GetComponent<UILabel>())
        label->SetText(TextHelper::GetLaunchTipByID(m_TipId).value_or(""));
}

} // namespace client
