#include "engine/input/composition.h"

#include <utility>

namespace client {

void Composition::End() {
    if (!IsOn())
        return;
    m_Ended = std::exchange(m_Text, {});
    m_IsForgotten = false;
}

Composition::Events Composition::Take(const KeyboardEvent& event) {
    if (event.stroke.kind == StrokeKind::TEXT)
        TakeText(event);
    else if (event.stroke.kind == StrokeKind::COMPOSITION)
        TakeComposition(event);
    else
        (IsOn() ? m_Waiting : m_Counted).push_back(event);
    return std::exchange(m_Counted, {});
}

void Composition::TakeText(const KeyboardEvent& event) {
    const std::string& text = event.stroke.text;
    if (event.isOfKey && text != m_Text) // some systems tell of the method's own keys, too
        return (IsOn() ? m_Waiting : m_Counted).push_back(event);
    if (!IsTaken(text))
        m_Counted.push_back(event);
    m_Text.clear();
    m_IsWritten = true;
}

// Some methods write what was taken from them, a long one in pieces.
bool Composition::IsTaken(const std::string& text) {
    const bool isTaken = m_Ended.starts_with(text);
    m_Ended.erase(0, isTaken ? text.size() : std::string::npos);
    return isTaken;
}

void Composition::TakeComposition(const KeyboardEvent& event) {
    m_Text = event.stroke.text;
    if (IsOn()) {
        m_Ended.clear();
        m_IsWritten = false; // it goes on with the next syllable
    } else {
        m_IsForgotten = true;
        if (m_IsWritten)
            LetGo();
    }
    m_Counted.push_back(event);
}

// A method's words arrive after the keys that followed them. Keys that it had for itself count for nobody
// else; they may still let go of something.
void Composition::LetGo() {
    const bool isForMethod = !std::exchange(m_IsWritten, false);
    for (const KeyboardEvent& event : std::exchange(m_Waiting, {})) {
        const bool isText = event.stroke.kind == StrokeKind::TEXT;
        if (isText && IsOn())
            m_Waiting.push_back(event);
        else if (isText || event.isOver || !isForMethod)
            m_Counted.push_back(event);
    }
}

Composition::Events Composition::EndFrame() {
    LetGo();
    if (std::exchange(m_IsForgotten, false))
        m_Ended.clear();
    return std::exchange(m_Counted, {});
}

Composition::Events Composition::Lose() {
    if (IsOn())
        m_Counted.push_back({{StrokeKind::TEXT, {}, false, m_Text, 0}});
    End();
    LetGo();
    return std::exchange(m_Counted, {});
}

} // namespace client
