#pragma once

#include "ui/toolkit/ui_label.h"

#include <algorithm>
#include <cmath>

namespace client {

// Keeps the words over neighbouring things readable: of those that would overlap, only the first in a frame
// stay. What the player himself is busy with goes first.
class WordsRoom {
public:
    // They tell the player what he can do; without him there are none.
    void BeginFrame(bool isAnybodyThere = true) {
        m_IsAnybodyThere = isAnybodyThere;
        m_Taken.swap(m_Own);
        m_Own.clear();
    }

    void ShowIfFree(UILabel& words, bool isOwn) {
        const Vector3 middle = words.GetNode()->Position();
        const Place place{{middle.x, middle.y}, words.PrintedSize() + Vector2{GAP, GAP}};
        const auto isOver = [&](const Place& taken) {
            return std::abs(taken.middle.x - place.middle.x) * 2 < taken.size.x + place.size.x &&
                   std::abs(taken.middle.y - place.middle.y) * 2 < taken.size.y + place.size.y;
        };
        const bool isShown = m_IsAnybodyThere && (isOwn || std::ranges::none_of(m_Taken, isOver));
        words.GetNode()->SetActive(isShown);
        if (isShown)
            m_Taken.push_back(place);
        if (isOwn)
            m_Own.push_back(place);
    }

private:
    static constexpr float GAP = 14;
    struct Place {
        Vector2 middle, size; // in the interface's units
    };
    bool m_IsAnybodyThere = true;
    std::vector<Place> m_Taken;
    std::vector<Place> m_Own; // keep their places for the next frame
};

} // namespace client
