/*
 * Builds a list of rows under the widget's own node when opened, and tears it down again when a
 * row is taken, something else is selected or the component is disabled. Open creates a panel with
 * a background and calls AddItem for each entry; a row's click leads to OnItemClicked, which
 * closes the list and passes the text to SetValue. The list node in m_List doubles as the open
 * state.
 */
#include "ui/toolkit/ui_popup_list.h"

#include "engine/scene/collider.h"
#include "ui/toolkit/ui_event_listener.h"
#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UIPopupList, m_Items, m_Label, m_Atlas, m_BackgroundSprite, m_HighlightSprite,
                        m_BackgroundColor, m_HighlightColor, m_ItemHeight, m_Padding, m_OnChange, m_Value)

constexpr int32_t LIST_DEPTH = 480; // of its panel, over all ordinary ones

void UIPopupList::Start() {
    // Taking the first item as the default is no change by the player, so m_OnChange stays silent.
    if (m_Value.empty() && !m_Items.empty())
        m_Value = m_Items[0];
    if (m_Label)
        m_Label->SetText(m_Value);
}

void UIPopupList::SetValue(const std::string& value) {
    // The new value is stored and compared with the old one in one step. Setting the same value
    // again neither touches the label nor runs the callbacks.
    if (std::exchange(m_Value, value) == value)
        return;
    if (m_Label)
        m_Label->SetText(value);
    m_OnChange();
}

// It closes when something else is pressed.
void UIPopupList::OnSelect(bool isSelected) {
    // Pressing a row also takes the selection away from this node. Closing then would destroy the
    // row before its click arrives, so a selection inside the list is let through.
    Node* selected = UITouchCamera::Selected();
    if (!isSelected && m_List && !(selected && selected->IsBelow(m_List)))
        Close();
}

UISprite* UIPopupList::AddSprite(Node* parent, const char* name, const std::string& sprite, Color color,
                                 int32_t width, int32_t height) {
    auto widget = Node::Create(name, parent)->AddComponent<UISprite>();
    widget->GetNode()->SetLayer(GetNode()->Layer());
    widget->SetAtlas(m_Atlas);
    widget->SetSpriteName(sprite);
    widget->SetPictureType(UIPictureType::SLICED);
    widget->SetColor(color);
    widget->SetWidth(width);
    widget->SetHeight(height);
    // With the pivot at the top, a sprite hangs down from its node; the positions in Open and
    // AddItem count on that.
    widget->SetPivot(UISide::TOP);
    return widget;
}

void UIPopupList::Open() {
    auto own = GetComponent<UIWidget>();
    if (m_List || m_Items.empty() || !own)
        return;
    // Five items of 40 with a padding of 8 make a height of 216.
    int32_t width = own->Width(), height = int32_t(m_Items.size()) * m_ItemHeight + 2 * m_Padding;
    m_List = Node::Create("Popup", GetNode());
    m_List->SetLayer(GetNode()->Layer());
    m_List->AddComponent<UIPanel>()->SetDepth(LIST_DEPTH);
    // Below the widget, or above it where there is no room.
    Vector2 size = own->Panel() ? own->Panel()->ViewSize() : Vector2();
    float below = own->LowCorner().y - float(height);
    const Node* top = own->Panel() ? own->Panel()->GetNode() : GetNode();
    // The list's lower edge is taken into the panel's space and compared with the view's lower
    // edge. In a view 750 high that is -375, so a list reaching down to -416 goes above the
    // widget. Without a known view size it opens below.
    bool hasRoom = size.y == 0 ||
                   top->WorldToLocal().Point(GetNode()->LocalToWorld().Point({0, below, 0})).y > -size.y / 2;
    m_List->SetLocalPosition({(own->LowCorner().x + own->HighCorner().x) / 2,
                              hasRoom ? own->LowCorner().y : own->HighCorner().y + float(height), 0});
    AddSprite(m_List, "Background", m_BackgroundSprite, m_BackgroundColor, width, height);
    for (size_t i = 0; i < m_Items.size(); ++i)
        AddItem(i, width - 2 * m_Padding);
}

void UIPopupList::AddItem(size_t index, int32_t width) {
    bool isChosen = m_Items[index] == m_Value;
    UISprite* row =
        AddSprite(m_List, "Item", isChosen ? m_HighlightSprite : "", m_HighlightColor, width, m_ItemHeight);
    Node* node = row->GetNode();
    // The name carries the index to OnItemClicked, which parses it back; another name here would
    // break the choice.
    node->SetName(std::to_string(index));
    // Row 2 begins at -(8 + 2 * 40) = -88, measured from the list's top.
    node->SetLocalPosition({0, -float(m_Padding + int32_t(index) * m_ItemHeight), 0});
    row->SetDepth(1);
    auto collider = node->AddComponent<BoxCollider>();
    // The node sits at the row's upper edge, so the collider's middle lies half a row lower.
    collider->m_Center = {0, -float(m_ItemHeight) / 2, 0};
    collider->m_Size = {float(width), float(m_ItemHeight), 0};
    UIEventListener::Get(node)->m_OnClick.Set(MyAction<Node*>::Of<&UIPopupList::OnItemClicked>(this));

    auto label = Node::Create("Text", node)->AddComponent<UILabel>();
    label->GetNode()->SetLayer(node->Layer());
    label->GetNode()->SetLocalPosition({0, -float(m_ItemHeight) / 2, 0});
    if (m_Label)
        label->CopyLook(*m_Label);
    label->SetText(m_Items[index]);
    label->SetDepth(2);
    label->SetWidth(width - 2 * m_Padding);
    label->SetHeight(m_ItemHeight);
}

void UIPopupList::OnItemClicked(Node* item) {
    // The text is copied first, so callbacks may change m_Items while SetValue still uses it.
    // Closing before SetValue lets them find the list closed. An index beyond a list shortened
    // meanwhile makes at() throw.
    std::string value = m_Items.at(size_t(std::stoi(item->Name())));
    Close();
    SetValue(value);
}

void UIPopupList::Close() {
    // m_List is emptied before the node is destroyed, so a repeated call does nothing.
    if (Node* list = std::exchange(m_List, nullptr))
        list->Destroy();
}

} // namespace client
