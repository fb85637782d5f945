#pragma once

#include "lobby/backpack_item_manager.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_layout.h"

#include <map>

namespace client {

// Shows what the servers have to say: a title, a text that may be long, and a date.
class NewsPanel : public Component {
    CLIENT_COMPONENT(NewsPanel, Component)
public:
    Ref<UILabel> m_Title, m_Text, m_Date;
    std::string m_PanelName;   // its own, to be closed
    bool m_IsOfLaunch = false; // what the launch has heard, else what the lobby server tells

    void Start() override;
    void Close();
};

// Shows what the player was given, also what comes while he reads.
class GainPanel : public Component {
    CLIENT_COMPONENT(GainPanel, Component)
public:
    Ref<Node> m_Row; // copied for each item, with its Icon, its Name and its Count
    Ref<UIGrid> m_Rows;

    void Start() override;
    void Update() override;
    void Close();

private:
    struct Gain {
        Ref<Node> row;
        int64_t count = 0;
    };
    void Add(const BackpackItem& item);

    std::map<int32_t, Gain> m_Gains; // by item
};

} // namespace client
