#pragma once

#include "engine/input/input.h"

namespace client {

struct KeyboardEvent {
    Stroke stroke;
    bool isOver = false;  // a key is let go, or the whole keyboard is somebody else's now
    bool isOfKey = false; // text that a key has written, and no input method
};

// What an input method makes of the keys until it writes it. Meanwhile these are the method's own. The system
// tells of all that out of order: here each event goes in as it comes, and out goes what counts, in the order
// in which the player meant it.
class Composition {
public:
    using Events = std::vector<KeyboardEvent>;

    bool IsOn() const { return !m_Text.empty(); }
    void End(); // whoever was shown it keeps it, and the method is to forget it

    Events Take(const KeyboardEvent& event);
    Events EndFrame();
    Events Lose(); // with the keyboard: it is written as it stands

private:
    void TakeText(const KeyboardEvent& event);
    void TakeComposition(const KeyboardEvent& event);
    void LetGo();
    bool IsTaken(const std::string& text);

    std::string m_Text;
    std::string m_Ended;        // the last one, if it was taken from the method
    bool m_IsForgotten = false; // by the method, which writes it in the same frame if at all
    bool m_IsWritten = false;   // by the method; what waits follows behind it
    Events m_Waiting;           // keys pressed while it is on, and their text
    Events m_Counted;
};

} // namespace client
