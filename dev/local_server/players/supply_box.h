#pragma once

#include "local_server/players/player.h"

#include <functional>

namespace client {

struct Tab_Item;
struct Tab_TreasureBox;

// What supply boxes hold for one player, in the parts and with the odds of the table: what he has all of
// comes only when nothing else is left, and becomes shards. The bag tells these odds (Backpack.lua).
class SupplyBox {
public:
    using Random = std::function<int32_t(int32_t)>; // from 0 to below the argument

    explicit SupplyBox(const Player& player);
    bool HasSomethingNew() const;
    // What comes out of that one: the finer the box, the more. Nothing comes twice, and of the part that its
    // row names exactly one thing is among them.
    std::vector<int32_t> Draw(const Tab_Item& box, const Random& random);

private:
    struct Part {
        const Tab_TreasureBox* row;
        std::vector<int32_t> items;
    };
    static Part* DrawPart(std::vector<Part>& parts, int32_t surePart, bool isSure, const Random& random);

    std::vector<Part> m_New, m_Rest;
};

} // namespace client
