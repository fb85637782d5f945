#pragma once

#include "engine/scene/component.h"

namespace client {

// Puts a text of the text table, in the player's language, on the label beside it.
class DictionaryText : public Component {
    CLIENT_COMPONENT(DictionaryText, Component)

public:
    void Show();              // once the tables are loaded
    void OnEnable() override; // does so itself when they are
    static void ShowAll();    // anew, when the language has changed

    int32_t m_DictionaryId = 0;
};

} // namespace client
