#pragma once

#include "engine/animation/animation_player.h"
#include "event/listening.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_progress_bar.h"

namespace client {

// Shows how far the launch is, asks about updates, and says what went wrong. It learns all that from events,
// whose texts are complete, and ends with the launch.
class LaunchPanel : public Component {
    CLIENT_COMPONENT(LaunchPanel, Component)
public:
    Ref<Node> m_MessageBoxObj; // the question box, of whose buttons one group shows
    Ref<UIProgressBar> m_ProgressBar;
    Ref<UILabel> m_ProgressValueLabel, m_TipsLabel, m_MessageLabel;
    Ref<Node> m_DownloadOKBtn, m_DownloadCancelBtn, m_ForceUpdateOKBtn, m_ForceUpdateCancelBtn,
        m_LaunchFailedOKBtn;
    Ref<AnimationPlayer> skeletonAnimation; // a figure that rests after a while
    Ref<Node> Effect, EffectLoop;           // stay hidden

    void OnDownloadOKBtnClick();
    void OnForceUpdateOKBtnClick();
    void OnDownloadCancelBtnClick() { Quit(); }
    void OnForceUpdateCancelBtnClick() { Quit(); }
    void OnLaunchFailedOKBtnClick() { Quit(); }

    void Awake() override;
    void Update() override;

private:
    void OnLaunchProgressUpdate(Args args);
    void OnLaunchResUpdateAskIsDownload(Args args);
    void OnLaunchForceUpdateAskIsDownload(Args args);
    void OnLaunchFailed(Args args);
    void Ask(const std::string& text, std::initializer_list<Node*> buttons);
    void Quit();
    Routine Rest();

    Listening m_Listening;
};

// Plays its animation on demand.
class SplashPanel : public Component {
    CLIENT_COMPONENT(SplashPanel, Component)
public:
    Ref<AnimationPlayer> skeletonAnimation;
    std::string animationName = "animation";

    void DoLaunch() { StartRoutine(Launch()); }

private:
    Routine Launch();
};

// Puts a line of the launch's own texts on the label beside it, which are there before the tables.
class LaunchText : public Component {
    CLIENT_COMPONENT(LaunchText, Component)
public:
    int32_t m_TipId = 0;
    void OnEnable() override;
};

} // namespace client
