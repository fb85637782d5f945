#pragma once

#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/widget_bounds.h"
#include "ui/widgets/keep_clear.h"

#include <cmath>
#include <optional>
#include <utility>
#include <vector>

namespace client {

// Words over things tell the player what he can do there. They show over the one that he is busy with, else
// over the one nearest to him, and nowhere else.
class WordsRoom {
public:
    // From where the player looks at them; without him there are none.
    void BeginFrame(std::optional<Vector3> player) {
        m_Player = player;
        m_Nearest = std::exchange(m_NextNearest, nullptr);
        m_Distance = 0;
        m_Marks.clear();
        m_Names.clear();
    }

    // Over what lies at the same place as other things, the mark stands above theirs.
    void Lift(Node& mark) {
        constexpr float WIDTH = 60, HEIGHT = 76; // in the interface's units; one of them has words, too
        Vector3 place = mark.LocalPosition();
        for (const Vector3& other : m_Marks) {
            if (std::abs(place.x - other.x) < WIDTH && std::abs(place.y - other.y) < HEIGHT)
                place.y = other.y + HEIGHT;
        }
        mark.SetLocalPosition(place);
        Keep(mark);
    }
    void Keep(const Node& mark) { m_Marks.push_back(mark.LocalPosition()); }

    // Those of bands. Words about a thing below them stand above them.
    void KeepName(const WidgetBounds& name) { m_Names.push_back(name); }
    float WayOverNames(WidgetBounds words) const {
        const float low = words.low.y;
        for (const WidgetBounds& name : m_Names) {
            if (const float way = name.high.y - words.low.y; name.Overlaps(words)) {
                words.low.y += way;
                words.high.y += way;
            }
        }
        return words.low.y - low;
    }

    // Words so high above their mark, aside from what lies at the screen's edges.
    static void KeepAside(UILabel& words, float height) {
        const Vector3 mark = words.GetNode()->Parent()->LocalPosition();
        const Vector2 middle{mark.x, mark.y + height}, half = words.PrintedSize() / 2;
        const Vector2 aside = KeepClear::WayFrom({middle - half, middle + half});
        words.GetNode()->SetLocalPosition({aside.x, height + aside.y, 0});
    }

    void Show(UILabel& words, const Vector3& place, bool isOwn) {
        const float distance = isOwn || !m_Player ? -1 : Distance(*m_Player, place);
        if (m_Player && (m_NextNearest == nullptr || distance < m_Distance)) {
            m_NextNearest = &words;
            m_Distance = distance;
        }
        words.GetNode()->SetActive(m_Player && &words == m_Nearest);
    }

private:
    std::optional<Vector3> m_Player;
    const UILabel* m_Nearest = nullptr;     // in the last frame, once all were known
    const UILabel* m_NextNearest = nullptr; // so far
    float m_Distance = 0;
    std::vector<Vector3> m_Marks;      // of this frame
    std::vector<WidgetBounds> m_Names; // likewise
};

} // namespace client
