/*
 * Declares a component that keeps a chosen text and opens a temporary list to change it. Clicks
 * toggle the list, and the value changes through SetValue, whether a row or other code asks for
 * it.
 */
#pragma once

#include "engine/scene/callback.h"
#include "ui/toolkit/touch_receiver.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

// Opens a list of choices when it is clicked, and shows the one taken.
class UIPopupList : public Component, public TouchReceiver {
    CLIENT_COMPONENT(UIPopupList, Component)
public:
    std::vector<std::string> m_Items;
    Ref<UILabel> m_Label; // shows the choice; the items look like it
    std::shared_ptr<SpriteAtlas> m_Atlas;
    std::string m_BackgroundSprite, m_HighlightSprite;
    Color m_BackgroundColor{1, 1, 1, 1}, m_HighlightColor{1, 1, 1, 1};
    // The padding applies around the rows and again at both sides of their text.
    int32_t m_ItemHeight = 40, m_Padding = 8;
    // Runs after the label is updated, and only if the value differs from the one before.
    Callbacks m_OnChange;

    const std::string& Value() const { return m_Value; }
    void SetValue(const std::string& value);
    bool IsOpen() const { return bool(m_List); }
    void Open();
    void Close();

    void OnClick() override { IsOpen() ? Close() : Open(); }
    void OnSelect(bool isSelected) override;
    void Start() override;
    void OnDisable() override { Close(); }

private:
    UISprite* AddSprite(Node* parent, const char* name, const std::string& sprite, Color color, int32_t width,
                        int32_t height);
    void AddItem(size_t index, int32_t width);
    void OnItemClicked(Node* item);

    std::string m_Value;
    // Empty while closed; IsOpen, Open and Close all go by it.
    Ref<Node> m_List;
};

} // namespace client
