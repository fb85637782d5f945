#include "ui/toolkit/ui_input.h"

#include "core/clock.h"
#include "ui/toolkit/ui_picture.h"
#include "ui/toolkit/ui_touch_camera.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(UIInput, m_Label, m_DefaultText, m_DefaultColor, m_CharacterLimit, m_IsPassword,
                        m_HasLines, m_OnSubmit, m_OnChange, m_Text)

void UIInput::Start() {
    m_IsStarted = true;
    if (m_Label) {
        m_TextColor = m_Label->GetColor();
        m_Label->SetCodes(false);
    }
    if (m_Characters.empty())
        m_Characters = TextLayout::Characters(m_Text);
    m_Caret = int32_t(m_Characters.size());
    Show();
}

std::string UIInput::Value() const {
    return m_IsStarted ? TextLayout::TextOf(m_Characters) : m_Text;
}

void UIInput::SetValue(std::string_view value) {
    m_Text = value;
    m_IsProposal = false;
    std::u32string characters = TextLayout::Characters(value);
    if (m_CharacterLimit > 0)
        characters.resize(std::min(characters.size(), size_t(m_CharacterLimit)));
    const bool isNew = std::exchange(m_Characters, characters) != characters;
    if (isNew)
        m_Caret = int32_t(m_Characters.size());
    Show(); // an empty one, too: what stands in its place may be new
    if (isNew)
        m_OnChange();
}

void UIInput::Propose(std::string_view value) {
    SetValue(value);
    m_IsProposal = true;
}

// ---- selection

void UIInput::SetSelected(bool isSelected) {
    if (isSelected != m_IsSelected)
        UITouchCamera::Select(isSelected ? GetNode() : nullptr);
    if (!isSelected && m_IsSelected)
        OnSelect(false); // one that is being hidden isn't told
}

void UIInput::OnSelect(bool isSelected) {
    m_IsSelected = isSelected;
    m_BlinkStart = Clock::Time();
    Input::SetTyping(isSelected);
    Show();
}

void UIInput::OnPress(bool isPressed) {
    const Camera* camera = UITouchCamera::CurrentCamera();
    if (!isPressed || !m_Label || !camera || !UITouchCamera::s_CurrentTouch || m_Characters.empty())
        return;
    const Vector2& touch = UITouchCamera::s_CurrentTouch->position;
    Vector3 point = m_Label->GetNode()->WorldToLocal().Point(camera->ScreenToWorld({touch.x, touch.y, 0}));
    m_Caret = m_FirstShown + m_Label->CharacterAt({point.x, point.y});
    Show();
}

void UIInput::OnDisable() {
    SetSelected(false);
}

// ---- keys

// Held keys go on after a while.
bool UIInput::IsPressedOrRepeats(KeyCode key) {
    constexpr float FIRST_DELAY = 0.4f, DELAY = 0.04f;
    if (Input::GetKeyDown(key)) {
        m_RepeatTime = Clock::RealtimeSinceStartup() + FIRST_DELAY;
        return true;
    }
    if (!Input::GetKey(key) || Clock::RealtimeSinceStartup() < m_RepeatTime)
        return false;
    m_RepeatTime = Clock::RealtimeSinceStartup() + DELAY;
    return true;
}

void UIInput::Insert(std::string_view typed) {
    if (!typed.empty() && std::exchange(m_IsProposal, false)) {
        m_Characters.clear();
        m_Caret = 0;
    }
    for (char32_t c : TextLayout::Characters(typed)) {
        if (c < ' ' || (m_CharacterLimit > 0 && int32_t(m_Characters.size()) >= m_CharacterLimit))
            continue;
        m_Characters.insert(size_t(m_Caret++), 1, c);
    }
}

bool UIInput::HandleKeys() {
    auto count = int32_t(m_Characters.size());
    if (IsPressedOrRepeats(KeyCode::LEFT))
        m_Caret = std::max(m_Caret - 1, 0);
    else if (IsPressedOrRepeats(KeyCode::RIGHT))
        m_Caret = std::min(m_Caret + 1, count);
    else if (Input::GetKeyDown(KeyCode::HOME))
        m_Caret = 0;
    else if (Input::GetKeyDown(KeyCode::END))
        m_Caret = count;
    else if (IsPressedOrRepeats(KeyCode::BACKSPACE) && m_Caret > 0)
        m_Characters.erase(size_t(--m_Caret), 1);
    else if (IsPressedOrRepeats(KeyCode::DELETE) && m_Caret < count)
        m_Characters.erase(size_t(m_Caret), 1);
    else
        return false;
    m_IsProposal = false; // he works on it
    return true;
}

void UIInput::Update() {
    if (!m_IsSelected)
        return;
    std::u32string before = m_Characters;
    Insert(Input::TypedText());
    if (HandleKeys() || before != m_Characters) {
        m_BlinkStart = Clock::Time();
        Show();
    }
    if (before != m_Characters)
        m_OnChange();
    if (m_CaretWidget)
        m_CaretWidget->SetAlpha(std::fmod(Clock::Time() - m_BlinkStart, 1.0f) < 0.6f ? 1 : 0);
    if (Input::GetKeyDown(KeyCode::RETURN)) {
        SetSelected(false);
        m_OnSubmit(); // may select it again
    } else if (Input::GetKeyDown(KeyCode::ESCAPE)) {
        Input::KeepKey(KeyCode::ESCAPE); // else it also asks whether to leave
        SetSelected(false);
    }
}

// ---- what shows

// As many characters as there is room for, from that one on. They stand on the label then.
int32_t UIInput::ShowFrom(int32_t first) {
    const std::u32string shown = m_IsPassword ? std::u32string(m_Characters.size(), '*') : m_Characters;
    m_Label->SetText(TextLayout::TextOf(std::u32string_view(shown).substr(size_t(first))));
    std::string line = m_Label->ProcessedText();
    line = line.substr(0, line.find('\n'));
    m_Label->SetText(line);
    return int32_t(TextLayout::Characters(line).size());
}

// The beginning, or while he writes the part around the caret.
void UIInput::ShowPart() {
    if (m_HasLines)
        return m_Label->SetText(TextLayout::TextOf(m_Characters));
    if (!m_IsSelected) {
        m_FirstShown = 0;
        ShowFrom(0);
        return;
    }
    m_FirstShown = std::clamp(m_FirstShown, 0, m_Caret);
    while (m_FirstShown + ShowFrom(m_FirstShown) < m_Caret)
        ++m_FirstShown;
    const auto count = int32_t(m_Characters.size());
    while (m_FirstShown > 0 && m_FirstShown - 1 + ShowFrom(m_FirstShown - 1) == count)
        --m_FirstShown; // there is room again
    ShowFrom(m_FirstShown);
}

void UIInput::Show() {
    if (!m_Label || !m_IsStarted)
        return;
    bool isEmpty = m_Characters.empty() && !m_IsSelected;
    m_Label->SetColor(isEmpty ? m_DefaultColor : m_TextColor);
    m_Label->SetOverflow(UIOverflow::CLAMP_CONTENT);
    if (isEmpty)
        m_Label->SetText(m_DefaultText);
    else
        ShowPart();
    if (m_IsSelected && !m_CaretWidget) {
        m_CaretWidget = Node::Create("Caret", m_Label->GetNode())->AddComponent<UITexture>();
        m_CaretWidget->GetNode()->SetLayer(m_Label->GetNode()->Layer());
        Image white(1, 1);
        std::ranges::fill(white.pixels, 255);
        m_CaretWidget->SetMainTexture(std::make_shared<Texture2D>(std::move(white), false));
        m_CaretWidget->SetDepth(m_Label->Depth() + 1);
        m_CaretWidget->SetColor(m_TextColor);
        m_CaretWidget->SetPivot(UISide::TOP);
    }
    if (!m_CaretWidget)
        return;
    m_CaretWidget->GetNode()->SetActive(m_IsSelected);
    Vector2 place = m_Label->CaretPosition(m_Caret - m_FirstShown);
    m_CaretWidget->GetNode()->SetLocalPosition({place.x, place.y, 0});
    m_CaretWidget->SetWidth(std::max(m_Label->FontSize() / 12, 1));
    m_CaretWidget->SetHeight(int32_t(std::lround(m_Label->LineHeight())));
}

} // namespace client
