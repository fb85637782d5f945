#pragma once

#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

// Lets the server's notices run over a bar, each as often as it asks for, and hides when there are none.
class ScrollNoticeUILogic : public Component {
    CLIENT_COMPONENT(ScrollNoticeUILogic, Component)
public:
    Ref<Node> m_PanelObj; // what hides; this component stays
    Ref<UILabel> NoticeContentLable;
    Ref<Node> TipObj;
    Ref<UISprite> BgSprite; // the bar
    float Speed = 10;       // units per second

    void OnAddScrollNotice();

    void Start() override;
    void OnEnable() override;
    void OnDisable() override { m_bIsScrolling = false; } // hiding has ended the routine
    void OnDestroy() override;

private:
    Routine NoticeScrolling();

    bool m_bIsScrolling = false, m_IsStarted = false;
    float m_fShowWidth = 0;
    Vector3 m_LabelStart;
};

} // namespace client
