#pragma once

#include "core/define/team_type.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

struct PlayerCombatData;

// In battles for shells: who leads and by how much, the player's own place, and how long until somebody has
// held enough of them. Does the player lead, the second stands below him.
class CoinScoreBar : public Component {
    CLIENT_COMPONENT(CoinScoreBar, Component)
public:
    // Rows with "Place", "Crown", "Head", "Bar" and "Count"; in the first also "Goal".
    Ref<Node> m_First, m_Second;
    Ref<Node> m_Winning; // in place of the first: "Head", "Words", "Seconds", "Time", "Ground"
    Ref<UISprite> m_Ground;
    Ref<Node> m_Below; // what moves down while somebody wins
    Ref<Node> m_Alarm; // over the map, likewise; may be missing

    void Update() override;

private:
    // One player, or a team with its richest.
    struct Side {
        const PlayerCombatData* data = nullptr;
        int32_t coins = 0, place = 0;
        bool isOwn = false;
    };
    void Rank();
    void ShowRow(Node& row, const Side& side, int32_t goal);
    void ShowWinning(const Side& side, bool isWinning);
    void ShowHead(Node& row, const PlayerCombatData& data);

    std::vector<Side> m_Sides;                       // as the battle ranks them
    std::vector<std::pair<Node*, uint64_t>> m_Heads; // whose face shows where
};

// The time left of such a battle.
class BattleTimeLeft : public Component {
    CLIENT_COMPONENT(BattleTimeLeft, Component)
public:
    Ref<UILabel> m_Label;

    void Update() override;
};

} // namespace client
