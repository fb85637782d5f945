#include "ui/toolkit/ui_input.h"

#include "core/clock.h"
#include "engine/render/text_shaper.h"
#include "ui/toolkit/ui_picture.h"
#include "ui/toolkit/ui_touch_camera.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(UIInput, m_Label, m_DefaultText, m_DefaultColor, m_CharacterLimit, m_IsPassword,
                        m_HasLines, m_OnSubmit, m_OnChange, m_OnLeave, m_Text)

// To so many characters, and never within what one sees as a letter.
static void Cut(std::u32string& text, int32_t limit) {
    if (int32_t(text.size()) <= limit)
        return;
    const std::vector<size_t> bounds = ShapedLine::LetterBounds(text);
    text.resize(*std::prev(std::ranges::upper_bound(bounds, size_t(std::max(limit, 0)))));
}

// The next place between two letters, forward or back.
static int32_t NextBound(std::u32string_view text, int32_t from, bool isForward) {
    const std::vector<size_t> bounds = ShapedLine::LetterBounds(text);
    const auto place = size_t(from);
    if (isForward)
        return int32_t(place < bounds.back() ? *std::ranges::upper_bound(bounds, place) : place);
    return int32_t(place > 0 ? *std::prev(std::ranges::lower_bound(bounds, place)) : place);
}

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
        Cut(characters, m_CharacterLimit);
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
    KeepComposition(); // he may have pressed the button that sends it
    const bool wasSelected = std::exchange(m_IsSelected, isSelected);
    m_BlinkStart = Clock::Time();
    Input::SetTyping(isSelected);
    Show();
    if (IsActiveAndEnabled())
        TellChange();
    if (wasSelected && !isSelected)
        m_OnLeave();
}

void UIInput::OnPress(bool isPressed) {
    const Camera* camera = UITouchCamera::CurrentCamera();
    if (!isPressed || !m_Label || !camera || !UITouchCamera::s_CurrentTouch)
        return;
    Input::SetTyping(true); // he may just have closed the keyboard
    KeepComposition();
    if (m_Characters.empty())
        return;
    const Vector2& touch = UITouchCamera::s_CurrentTouch->position;
    Vector3 point = m_Label->GetNode()->WorldToLocal().Point(camera->ScreenToWorld({touch.x, touch.y, 0}));
    m_Caret = std::min(m_FirstShown + m_Label->CharacterAt({point.x, point.y}), int32_t(m_Characters.size()));
    Show();
}

void UIInput::OnDisable() {
    SetSelected(false);
}

// He may never come back: phones end what rests in the background.
void UIInput::OnPause(bool isPaused) {
    if (isPaused)
        SetSelected(false);
}

// ---- keys

void UIInput::Erase(int32_t begin, int32_t end) {
    m_Characters.erase(size_t(begin), size_t(end - begin));
    m_Caret = begin;
    m_IsChanged |= end > begin;
}

void UIInput::Insert(std::u32string typed) {
    std::erase_if(typed, [](char32_t c) { return c < ' '; });
    if (m_CharacterLimit > 0)
        Cut(typed, m_CharacterLimit - int32_t(m_Characters.size()));
    m_Characters.insert(size_t(m_Caret), typed);
    m_Caret += int32_t(typed.size());
    m_IsChanged |= !typed.empty();
}

// As it stands, in place of what the input method would have made of it.
void UIInput::KeepComposition() {
    if (m_Composition.empty())
        return;
    m_CompositionCaret = 0;
    Insert(std::exchange(m_Composition, {}));
    Input::EndComposition();
}

void UIInput::HandleKey(const Stroke& stroke) {
    if (stroke.isRepeated && (stroke.key == KeyCode::RETURN || stroke.key == KeyCode::ESCAPE))
        return; // it may be held since before
    const auto isFromRight = [this] {
        return ShapedLine::IsNeededFor(m_Characters) && TextLevels(m_Characters).IsFromRight();
    };
    switch (stroke.key) {
    case KeyCode::LEFT:
    case KeyCode::RIGHT:
        m_Caret = NextBound(m_Characters, m_Caret, (stroke.key == KeyCode::RIGHT) != isFromRight());
        break;
    case KeyCode::HOME:
        m_Caret = 0;
        break;
    case KeyCode::END:
        m_Caret = int32_t(m_Characters.size());
        break;
    case KeyCode::BACKSPACE: // phones press it once for each character of what they replace
        Erase(std::max(m_Caret - 1, 0), m_Caret);
        break;
    case KeyCode::DELETE:
        Erase(m_Caret, NextBound(m_Characters, m_Caret, true));
        break;
    case KeyCode::RETURN:
        SetSelected(false);
        return m_OnSubmit(); // may select it again
    case KeyCode::ESCAPE:
        Input::KeepKey(KeyCode::ESCAPE); // else it also asks whether to leave
        return SetSelected(false);
    default:
        return;
    }
    m_IsProposal = false; // he works on it
}

void UIInput::Handle(const Stroke& stroke) {
    if (stroke.kind == StrokeKind::KEY)
        return HandleKey(stroke);
    const std::u32string text = TextLayout::Characters(stroke.text);
    if (!text.empty() && std::exchange(m_IsProposal, false))
        Erase(0, int32_t(m_Characters.size()));
    const bool isComposition = stroke.kind == StrokeKind::COMPOSITION;
    m_Composition = isComposition ? text : U"";
    m_CompositionCaret = std::min(stroke.caret, int32_t(m_Composition.size()));
    if (!isComposition)
        Insert(text);
}

void UIInput::TellChange() {
    if (std::exchange(m_IsChanged, false))
        m_OnChange();
}

void UIInput::OnType() {
    bool isWriting = false;
    for (std::optional<Stroke> stroke; m_IsSelected && (stroke = Input::TakeStroke()); isWriting = true)
        Handle(*stroke);
    if (!m_IsSelected || !isWriting)
        return;
    m_BlinkStart = Clock::Time();
    Show();
}

void UIInput::Update() {
    if (m_IsSelected && !Input::IsTyping())
        SetSelected(false); // so that the next touch brings the keyboard again
    if (!m_IsSelected)
        return;
    ShowBars(); // the field may have moved, or the screen has another size
    TellChange();
    if (m_CaretBar)
        m_CaretBar->SetAlpha(std::fmod(Clock::Time() - m_BlinkStart, 1.0f) < 0.6f ? 1 : 0);
}

// ---- what shows

// As many characters as there is room for, from that one on. They stand on the label then.
int32_t UIInput::ShowFrom(std::u32string_view shown, int32_t first) {
    m_Label->SetText(TextLayout::TextOf(shown.substr(size_t(first))));
    std::string line = m_Label->ProcessedText();
    line = line.substr(0, line.find('\n'));
    m_Label->SetText(line);
    return int32_t(TextLayout::Characters(line).size());
}

// The beginning, or while he writes the part around the caret.
void UIInput::ShowPart() {
    std::u32string shown = m_Characters;
    shown.insert(size_t(m_Caret), m_Composition);
    if (m_HasLines)
        return m_Label->SetText(TextLayout::TextOf(shown));
    if (m_IsPassword)
        std::ranges::fill(shown, '*');
    if (!m_IsSelected) {
        m_FirstShown = 0;
        ShowFrom(shown, 0);
        return;
    }
    const auto count = int32_t(shown.size()), caret = m_Caret + m_CompositionCaret;
    m_FirstShown = std::clamp(m_FirstShown, 0, caret);
    while (m_FirstShown + ShowFrom(shown, m_FirstShown) < caret)
        m_FirstShown = NextBound(shown, m_FirstShown, true);
    for (int32_t before; m_FirstShown > 0; m_FirstShown = before) { // as long as there is room again
        before = NextBound(shown, m_FirstShown, false);
        if (before + ShowFrom(shown, before) < count)
            break;
    }
    ShowFrom(shown, m_FirstShown);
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
    ShowBars();
}

Ref<UITexture> UIInput::AddBar(UISide pivot) const {
    const Ref<UITexture> bar = Node::Create("Bar", m_Label->GetNode())->AddComponent<UITexture>();
    bar->GetNode()->SetLayer(m_Label->GetNode()->Layer());
    Image white(1, 1);
    std::ranges::fill(white.pixels, 255);
    bar->SetMainTexture(std::make_shared<Texture2D>(std::move(white), false));
    bar->SetDepth(m_Label->Depth() + 1);
    bar->SetColor(m_TextColor);
    bar->SetPivot(pivot);
    return bar;
}

static void PutBar(UITexture& bar, Vector2 place, int32_t width, int32_t height) {
    const Vector3 position{place.x, place.y, 0};
    if (bar.GetNode()->LocalPosition() != position) // else its panel would be drawn anew
        bar.GetNode()->SetLocalPosition(position);
    bar.SetWidth(width);
    bar.SetHeight(height);
}

// On the label. Before a sign that belongs to the letter just written, such as an invisible one, it stands
// behind both.
int32_t UIInput::ShownCaret() const {
    const std::u32string shown = TextLayout::Characters(m_Label->GetText());
    const int32_t caret = m_Caret + m_CompositionCaret - m_FirstShown;
    return caret > 0 ? NextBound(shown, caret - 1, true) : caret;
}

// The caret, and lines under what is being composed.
void UIInput::ShowBars() {
    const int32_t thickness = std::max(m_Label->FontSize() / 12, 1);
    if (m_IsSelected && !m_CaretBar)
        m_CaretBar = AddBar(UISide::TOP);
    if (m_CaretBar) {
        m_CaretBar->GetNode()->SetActive(m_IsSelected);
        PutBar(*m_CaretBar, m_Label->CaretPosition(ShownCaret()), thickness,
               int32_t(std::lround(m_Label->LineHeight())));
    }
    const int32_t begin = m_Caret - m_FirstShown;
    const std::vector<UILabel::Line> lines =
        m_Label->LinesUnder(begin, begin + int32_t(m_Composition.size()));
    while (m_CompositionBars.size() < lines.size())
        m_CompositionBars.push_back(AddBar(UISide::BOTTOM_LEFT));
    for (size_t i = 0; i < m_CompositionBars.size(); ++i) {
        m_CompositionBars[i]->GetNode()->SetActive(i < lines.size());
        if (i < lines.size()) // a little higher than the input method's choice
            PutBar(*m_CompositionBars[i], lines[i].start + Vector2{0, float(thickness)},
                   int32_t(std::lround(lines[i].length)), thickness);
    }
    if (m_IsSelected)
        TellPlace();
}

// Where the composition begins or will begin: an input method shows its choice there.
void UIInput::TellPlace() const {
    const Camera* camera = UITouchCamera::CurrentCamera();
    if (!m_Label || !camera)
        return;
    const Vector2 top = m_Label->CaretPosition(std::max(m_Caret - m_FirstShown, 0));
    const auto onScreen = [&](float y) {
        return camera->WorldToScreen(m_Label->GetNode()->LocalToWorld().Point({top.x, y, 0}));
    };
    const Vector3 high = onScreen(top.y), low = onScreen(top.y - m_Label->LineHeight());
    Input::SetTextPlace({low.x, low.y, 1, high.y - low.y});
}

} // namespace client
