/*
 * Turns a text into two lists, timed finger steps and timed pictures, and replays them as the
 * caller's clock goes on. The constructor refuses malformed lines and times that fall, and Play
 * and TakePictures rely on that order: each keeps its own index, which only goes forward. Play
 * sends the steps that are due, then slides the fingers still down towards their next place.
 */
#include "app/touches/touch_script.h"

#include "engine/platform/screen.h"

#include <algorithm>
#include <fstream>
#include <limits>
#include <sstream>
#include <stdexcept>

namespace client {

namespace {

// In the interface's units: its root shows at least so many from side to side.
float ScreenHeight() {
    // At 1920 x 1080 the width asks for 675, so 720 stays; at 1000 x 1000 it asks for 1200, and
    // that wins. The inner max keeps a width of zero from dividing.
    constexpr float HEIGHT = 720, LEAST_WIDTH = 1200;
    return std::max(HEIGHT, LEAST_WIDTH * float(Screen::Height()) / float(std::max(Screen::Width(), 1)));
}

[[noreturn]] void Refuse(const std::string& name, int32_t line, const std::string& why) {
    throw std::runtime_error(name + ":" + std::to_string(line) + ": " + why);
}

} // namespace

TouchScript TouchScript::Load(const std::string& file) {
    std::ifstream source(file);
    if (!source)
        throw std::runtime_error("can't read " + file);
    return {file, source};
}

TouchScript::TouchScript(const std::string& name, std::istream& source) {
    float last = 0;
    std::string text;
    for (int32_t line = 1; std::getline(source, text); ++line) {
        text = text.substr(0, text.find('#'));
        std::istringstream words(text);
        float time = 0;
        std::string what;
        // Blank lines, and those with nothing but a comment, reach their end while spaces are
        // skipped.
        if (!(words >> std::ws) || words.eof())
            continue;
        if (!(words >> time >> what))
            Refuse(name, line, "a line needs a time and what happens then");
        // Equal times pass and play in the order of their lines; a negative first time is refused,
        // since last begins at 0.
        if (time < last)
            Refuse(name, line, "that was before the line above");
        last = time;
        if (what == "picture") {
            std::string file;
            if (!(words >> file))
                Refuse(name, line, "a picture needs a file");
            m_Pictures.push_back({time, file});
            continue;
        }
        Step step{time, TouchPhase::ENDED, 0, {}};
        if (what == "down")
            step.phase = TouchPhase::BEGAN;
        else if (what == "to")
            step.phase = TouchPhase::MOVED;
        else if (what != "up")
            Refuse(name, line, "a finger can go down, to and up, not \"" + what + "\"");
        if (!(words >> step.finger))
            Refuse(name, line, "which finger?");
        if (step.phase != TouchPhase::ENDED && !(words >> step.place.x >> step.place.y))
            Refuse(name, line, "a finger needs a place, x and y");
        m_Steps.push_back(step);
    }
}

Vector2 TouchScript::ToPixels(Vector2 place) {
    // Pixels per unit: at 1920 x 1080 it is 1.5, so an x of 176 becomes 264 and one of -176
    // becomes 1920 - 264 = 1656.
    const float unit = static_cast<float>(Screen::Height()) / ScreenHeight();
    const auto from = [&](float at, int32_t size) {
        return at * unit + (at < 0 ? static_cast<float>(size) : 0);
    };
    return {from(place.x, Screen::Width()), from(place.y, Screen::Height())};
}

void TouchScript::Play(float time) {
    for (; m_NextStep < m_Steps.size() && m_Steps[m_NextStep].time <= time; ++m_NextStep) {
        const Step& step = m_Steps[m_NextStep];
        Finger& finger = m_Fingers[step.finger];
        // A step that lifts has no place of its own, so the finger leaves from where its last step
        // put it.
        if (step.phase != TouchPhase::ENDED)
            finger.place = ToPixels(step.place);
        finger.time = step.time;
        Input::OnTouch(step.finger, step.phase, finger.place);
        if (step.phase == TouchPhase::ENDED)
            m_Fingers.erase(step.finger);
    }
    // Those on their way to their next place.
    for (const auto& [id, finger] : m_Fingers) {
        const auto next =
            std::find_if(m_Steps.begin() + static_cast<std::ptrdiff_t>(m_NextStep), m_Steps.end(),
                         [id = id](const Step& step) { return step.finger == id; });
        if (next == m_Steps.end() || next->phase != TouchPhase::MOVED)
            continue;
        // The next step isn't due yet, so the divisor stays above zero while time doesn't fall.
        // Down at 1.0 with x 176 and to 240 at 1.3 gives about 208 at 1.15. The finger's own place
        // stays the start until that step is due.
        const float part = (time - finger.time) / (next->time - finger.time);
        Input::OnTouch(id, TouchPhase::MOVED, finger.place + (ToPixels(next->place) - finger.place) * part);
    }
}

float TouchScript::NextPicture() const {
    // Infinity ends the loop in TakePictures once the list is used up.
    return m_NextPicture < m_Pictures.size() ? m_Pictures[m_NextPicture].time
                                             : std::numeric_limits<float>::infinity();
}

std::vector<std::string> TouchScript::TakePictures(float time) {
    std::vector<std::string> files;
    for (; NextPicture() <= time; ++m_NextPicture)
        files.push_back(m_Pictures[m_NextPicture].file);
    return files;
}

} // namespace client
