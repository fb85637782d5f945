#pragma once

#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_progress_bar.h"

namespace client {

// Covers the way from one scene to the next, with a word of advice. Scripts open it, move its bar and close
// it; in the lobby it goes by itself.
class LoadingPanel : public Component {
    CLIENT_COMPONENT(LoadingPanel, Component)
public:
    Ref<UILabel> m_TipLabel;
    Ref<UIProgressBar> m_Bar;
    std::vector<int32_t> m_TipIds; // lines of the launch's texts, of which one shows

    // Of the scene. Who comes into a battle that has begun loads its turns so far, too: each fills half of
    // the bar.
    void ShowProgress(int32_t percent);

    void Start() override;
    void Update() override;
};

} // namespace client
