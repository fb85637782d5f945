#pragma once

#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_layout.h"

namespace client {

// Shows what the servers have to say: a title, a text that may be long, and a date.
class NewsPanel : public Component {
    CLIENT_COMPONENT(NewsPanel, Component)
public:
    Ref<UILabel> m_Title, m_Text, m_Date;
    std::string m_PanelName; // its own, to be closed

    void Start() override;
    void Close();
};

// Shows what the player was given, one batch after the other.
class GainPanel : public Component {
    CLIENT_COMPONENT(GainPanel, Component)
public:
    Ref<Node> m_Row; // copied for each item, with its Icon, its Name and its Count
    Ref<UIGrid> m_Rows;

    void Start() override;
    void Next(); // closes the panel after the last batch

private:
    bool ShowBatch();
};

} // namespace client
