/*
 * Shows who leads a coin battle, how the player's side stands against that, and how long the
 * battle lasts. Every frame Rank gathers the sides afresh from the battle's books, and Update
 * picks two of them for the rows. While someone is winning, ShowWinning puts a countdown in the
 * place of the first row. Only the heads are remembered between frames, so that pictures aren't
 * replaced needlessly. The clock is a component of its own and shares just a colour with the rest.
 */
#include "hud/status/coin_score_bar.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/modes/combat_logic_coin.h"
#include "config/rows/text_id.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/text.h"
#include "engine/scene/utils_nodes.h"
#include "show/side_look.h"
#include "ui/framework/utils_player_icon.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(CoinScoreBar, m_First, m_Second, m_Winning, m_Ground, m_Below, m_Alarm)
CLIENT_COMPONENT_FIELDS(BattleTimeLeft, m_Label)

namespace {

constexpr Color OWN{1, 0.816f, 0.439f, 1};

// The child and its label must exist. "Goal", which a row may lack, is therefore looked up
// separately in ShowRow.
UILabel& Label(const Node& row, const char* name) {
    return *row.Find(name)->GetComponent<UILabel>();
}

// In English every number has an ending of its own.
std::string PlaceText(int32_t place) {
    const int32_t last = place % 10;
    // The tens decide before the last digit does: 22 takes the ending for second, but 12 and 112
    // take the plain one.
    const bool isPlain = last == 0 || last > 3 || (place % 100) / 10 == 1;
    return TextHelper::GetStrDicByID(isPlain     ? TextId::PLACE_OTHER
                                     : last == 1 ? TextId::PLACE_FIRST
                                     : last == 2 ? TextId::PLACE_SECOND
                                                 : TextId::PLACE_THIRD,
                                     place);
}

} // namespace

void CoinScoreBar::Rank() {
    const CombatManager& battle = CombatManager::Instance();
    const CombatDataContainer& books = battle.PlayerCombatDataContainer();
    const PlayerCombatData* own = books.GetMainPlayerData();
    const bool areTeams = !battle.IsMeleeCombat();
    m_Sides.clear();
    for (const PlayerCombatData* player : books.PlayerCombatDataList()) {
        // Without teams this never matches, so each player becomes a side of his own.
        const auto team = std::ranges::find_if(
            m_Sides, [&](const Side& side) { return areTeams && side.data->TeamType == player->TeamType; });
        if (team == m_Sides.end())
            m_Sides.push_back({player, areTeams ? books.GetTeamCoinNum(player->TeamType) : player->CoinNum(),
                               books.GetPlayerRank(player->Guid),
                               own && (areTeams ? own->TeamType == player->TeamType : own == player)});
        else if (team->data->CoinNum() < player->CoinNum())
            team->data = player;
    }
    // Update relies on this order: the leader has to be at index 0.
    std::ranges::sort(m_Sides, {}, &Side::place);
}

void CoinScoreBar::Update() {
    const CombatLogic_Coin* battle = CombatUtil::GetCoinCombatLogic();
    if (battle == nullptr)
        return;
    Rank();
    // Both rows need a side; with fewer, they stay as they were.
    if (m_Sides.size() < 2)
        return;
    const Side& first = m_Sides[0];
    const auto own = std::ranges::find_if(m_Sides, &Side::isOwn);
    // The second row is the player's side, wherever it stands: if it is fifth, the rows show first
    // and fifth. If it leads or there is none, the runner-up takes the row.
    const Side& second = own == m_Sides.end() || own == m_Sides.begin() ? m_Sides[1] : *own;
    const int32_t goal = battle->CombatEndCoinNum();
    ShowRow(*m_First, first, goal);
    ShowRow(*m_Second, second, goal);
    ShowWinning(first, battle->IsBeingWon());
}

void CoinScoreBar::ShowRow(Node& row, const Side& side, int32_t goal) {
    // The player's own colour is for battles of each against all; in teams his side gets that of
    // friends.
    const bool isMine = side.isOwn && CombatManager::Instance().IsMeleeCombat();
    const Color color = SideLook::ColorOf(isMine       ? ForceType::OWN
                                          : side.isOwn ? ForceType::FRIEND
                                                       : ForceType::ENEMY,
                                          side.data->TeamType);
    Utils::SetShown(row.Find("Crown"), side.place == 1);
    Utils::SetShown(row.Find("Place"), side.place != 1);
    Label(row, "Place").SetText(PlaceText(side.place));
    Label(row, "Place").SetColor(color);
    Label(row, "Count").SetText(std::to_string(side.coins));
    Label(row, "Count").SetColor(color);
    if (const Node* words = row.Find("Goal"))
        words->GetComponent<UILabel>()->SetText("/" + std::to_string(goal));
    auto* bar = row.Find("Bar/Fill")->GetComponent<UISprite>();
    // A goal of zero leaves the bar empty instead of dividing by it.
    bar->SetFillAmount(goal > 0 ? static_cast<float>(side.coins) / static_cast<float>(goal) : 0);
    bar->SetColor(color);
    ShowHead(row, *side.data);
}

void CoinScoreBar::ShowWinning(const Side& side, bool isWinning) {
    constexpr int32_t HEIGHT = 82, WINNING_HEIGHT = 104;
    Utils::SetShown(m_First, !isWinning);
    Utils::SetShown(m_Winning, isWinning);
    Utils::SetShown(m_Alarm, isWinning && !side.isOwn);
    m_Ground->SetHeight(isWinning ? WINNING_HEIGHT : HEIGHT);
    // The ground grows by 22 for the countdown, so what lies below moves down by as much.
    m_Below->SetLocalPosition({0, isWinning ? static_cast<float>(HEIGHT - WINNING_HEIGHT) : 0, 0});
    if (!isWinning)
        return;
    // Update has already tested this for null before it comes here.
    const CombatLogic_Coin& battle = *CombatUtil::GetCoinCombatLogic();
    constexpr int32_t LOOK = 1000; // the battle looks once a second, and ends a look after the time is full
    // The added second makes up for the late end: of 10000 to wait, 4000 passed leave 7000 and
    // 10000 passed leave 1000. At the start the limit holds it at 10000.
    int32_t left = std::clamp(battle.WinWaitTime() - battle.WinTickTime() + LOOK, 0, battle.WinWaitTime());
    // If the battle itself ends sooner, that time counts.
    if (const int32_t untilEnd = CombatUtil::GetCombatEndCDTime(); untilEnd > 0) // by the clock
        left = std::min(left, untilEnd);
    m_Winning->Find("Ground")->GetComponent<UISprite>()->SetColor(
        side.isOwn ? Color{0.541f, 0.353f, 0.063f, 1} : Color{0.722f, 0.204f, 0.118f, 1});
    Label(*m_Winning, "Words")
        .SetText(TextHelper::GetStrDicByID(side.isOwn ? TextId::I_WIN_IN : TextId::WINS_IN));
    // Rounded up, so 6001 shows as 7 and 6000 as 6, and 0 appears only when no time is left.
    Label(*m_Winning, "Seconds").SetText(std::to_string((left + 999) / 1000));
    auto* time = m_Winning->Find("Time")->GetComponent<UISprite>();
    time->SetFillAmount(
        battle.WinWaitTime() > 0 ? static_cast<float>(left) / static_cast<float>(battle.WinWaitTime()) : 0);
    time->SetColor(side.isOwn ? OWN : Color{1, 0.93f, 0.88f, 1});
    ShowHead(*m_Winning, *side.data);
}

void CoinScoreBar::ShowHead(Node& row, const PlayerCombatData& data) {
    // Each row node has its own entry with the Guid that it shows. It is added at first use, with
    // 0 for nobody yet.
    auto shown = std::ranges::find(m_Heads, &row, &std::pair<Node*, uint64_t>::first);
    if (shown == m_Heads.end())
        shown = m_Heads.insert(shown, {&row, 0});
    if (std::exchange(shown->second, data.Guid) != data.Guid)
        Utils::ReplacePlayerIconFromUISprite(row.Find("Head")->GetComponent<UISprite>(), data.IconType,
                                             data.IconId, data.SocialIconUrl, data.IconBgId, false, false);
}

// ---- the time

void BattleTimeLeft::Update() {
    constexpr int32_t LAST_MINUTE = 60;
    const Tab_CopyScene* row =
        TableManager::GetCopySceneByID(CombatManager::Instance().CurBattleCopySceneId(), 0);
    const bool hasBegun = CombatUtil::IsStatusOpen() || CombatUtil::IsStatusEnd();
    // Until the battle has begun, the full time from the scene's row stands there; without a row
    // the countdown is used.
    const int32_t time = hasBegun || row == nullptr ? CombatUtil::GetCombatEndCDTime() : row->ExistTime;
    // Milliseconds become whole seconds, rounded down, and a time below zero shows as zero.
    const int32_t seconds = std::max(time / 1000, 0);
    m_Label->SetText(TextHelper::GetFromatTimeMMSS(seconds));
    m_Label->SetColor(seconds <= LAST_MINUTE ? OWN : Color{0.953f, 0.918f, 0.824f, 1});
}

} // namespace client
