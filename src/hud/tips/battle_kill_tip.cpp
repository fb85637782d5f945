/*
 * Takes in kill records, shows them on a fixed pool of lines and retires the oldest line at a
 * steady pace. Update puts waiting records on free lines, then tells the front line to close; that
 * line calls back, the grid slides, and EndSlide returns the line to the pool. m_tweenLock is set
 * from the request to close until EndSlide, and meanwhile Update neither adds a line nor closes
 * another. OwnFall gives the words of the last record to the result panel.
 */
#include "hud/tips/battle_kill_tip.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/text_id.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "core/text.h"
#include "hud/tips/message_tip_queue.h"
#include "show/side_look.h"
#include "ui/framework/ui_manager.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(BattleKillTipItemManager, m_showTweeners, m_closeTweeners, m_summondNameLabel)
CLIENT_COMPONENT_FIELDS(BattleKillTipManager, m_messageItem, m_grid, m_idleItemPosition, m_tween, m_maxShow,
                        m_lifeTime, m_hurryTime)

namespace {

constexpr float SLIDE_REST = 0.1f; // seconds after the grid's slide

// Empty for a tribe that nobody knows any more.
std::string PlayerText(int32_t objId) {
    const Obj_Tribe* tribe = ObjManager::Instance().FindTribeObjInScene(objId);
    const PlayerCombatData* player =
        tribe ? CombatManager::Instance().PlayerCombatDataContainer().GetTribeCombatData(tribe->Guid())
              : nullptr;
    if (!player)
        return "";
    return "[" + SideLook::ColorCode(player->ForceType, player->TeamType) + "]" +
           Text::Isolate(player->RoleName) + "[-]";
}

// The killer counts only for TribeKill: for NpcKill the same field holds a text id, as TextOf
// shows, and could match some object by chance. A tribe that is no longer in the scene counts as
// not ours.
bool IsAboutUs(const Events::BattleKill& kill) {
    const auto isOurs = [](int32_t objId) {
        const Obj_Tribe* tribe = ObjManager::Instance().FindTribeObjInScene(objId);
        return tribe != nullptr &&
               (tribe->GetForceType() == ForceType::OWN || tribe->GetForceType() == ForceType::FRIEND);
    };
    return isOurs(kill.DeadObjId) || (kill.Type == BattleKillTipType::TribeKill && isOurs(kill.KillerObjId));
}

// Names in the colours of their sides.
std::string TextOf(const Events::BattleKill& kill) {
    const auto text = [](int32_t id) { return TextHelper::GetStrDicByID(id); };
    const bool isOut = kill.IsEliminated || kill.IsGhost;
    switch (kill.Type) {
    case BattleKillTipType::TribeKill:
        return PlayerText(kill.KillerObjId) +
               TextHelper::GetStrDicByID(isOut ? TextId::USED_TO_FINISH : TextId::USED_TO_FELL,
                                         text(kill.WeaponId)) +
               PlayerText(kill.DeadObjId);
    case BattleKillTipType::NpcKill:
        return PlayerText(kill.DeadObjId) +
               TextHelper::GetStrDicByID(isOut ? TextId::FINISHED_BY : TextId::FELLED_BY,
                                         text(kill.KillerObjId));
    case BattleKillTipType::Poison:
        return PlayerText(kill.DeadObjId) +
               text(kill.IsEliminated ? TextId::FINISHED_BY_MIST : TextId::FELL_IN_MIST);
    case BattleKillTipType::Hunger:
        if (kill.IsEliminated)
            return PlayerText(kill.DeadObjId) +
                   text(kill.IsGhost ? TextId::FADED_FOR_GOOD : TextId::WORN_OUT);
        return PlayerText(kill.DeadObjId) +
               text(kill.IsGhost ? TextId::WEARY_TO_GHOST : TextId::FELL_TO_WEARINESS);
    default:
        return "";
    }
}

} // namespace

// ---- a line

void BattleKillTipItemManager::SetInfo(const Events::BattleKill& kill, const MyAction<>& callback) {
    m_summondNameLabel->SetText(TextOf(kill));
    onCloseUI = callback;
    for (Tweener* tween : m_showTweeners)
        tween->Replay();
}

// The first closing tween sets the wait, so one that lasts longer is hidden before its end.
// Without tweens the wait is 0 seconds.
void BattleKillTipItemManager::CloseUI() {
    for (Tweener* tween : m_closeTweeners)
        tween->Replay();
    StartRoutine(Close(m_closeTweeners.empty() ? 0 : m_closeTweeners[0]->m_Duration));
}

Routine BattleKillTipItemManager::Close(float seconds) {
    co_await Seconds(seconds);
    // A copy, because the call can reach EndSlide and its Clear, which empties onCloseUI while the
    // callback still runs.
    const MyAction<> callback = onCloseUI;
    GetNode()->SetActive(false);
    callback();
}

void BattleKillTipItemManager::Clear() {
    m_summondNameLabel->SetText("");
    onCloseUI = {};
}

// ---- the feed

// Without a cause there are no words, and an empty line tells nothing.
void BattleKillTipManager::RequestShowMessage(const Events::BattleKill& kill) {
    // Kept before the filter, so OwnFall also has the words for a record that the feed itself
    // doesn't print.
    m_Last = kill;
    if (kill.Type == BattleKillTipType::None || kill.IsKnown)
        return;
    // With m_maxShow at 3, a record that comes when 3 lines show and 3 wait drops the oldest
    // waiting one that isn't about us. If all that wait are about us, none goes and the queue
    // grows.
    if (int32_t(m_queueMessage.size() + m_queueShowItem.size()) >= 2 * m_maxShow) {
        const auto old = std::ranges::find_if_not(m_queueMessage, IsAboutUs);
        if (old != m_queueMessage.end())
            m_queueMessage.erase(old);
    }
    m_queueMessage.push_back(kill);
}

std::string BattleKillTipManager::OwnFall() {
    const BattleKillTipManager* feed = Instance();
    const Obj_Tribe* player = ObjManager::Instance().MainPlayer();
    return feed && player && feed->m_Last.DeadObjId == player->ObjID() ? TextOf(feed->m_Last) : "";
}

void BattleKillTipManager::Awake() {
    UIControllerBase::Awake();
    m_messageItem->SetActive(false);
    for (int32_t i = 0; i < m_maxShow; ++i)
        m_queueIdleItem.push_back(Node::Copy(m_messageItem, m_idleItemPosition));
}

// A slide that hiding has cut off ends here.
void BattleKillTipManager::OnEnable() {
    // If hiding stopped the routine or the delayed call, nothing else would clear the lock, and
    // Update could neither show nor retire a line again.
    if (m_tweenLock)
        EndSlide();
}

void BattleKillTipManager::Update() {
    // The queue shrinks while the index climbs: of three waiting records two get free lines in
    // this frame and the third in the next.
    for (size_t shown = 0; shown < m_queueMessage.size(); ++shown) {
        if (int32_t(m_queueShowItem.size()) < m_maxShow && !m_tweenLock)
            ShowMessage();
    }
    m_timer += Clock::DeltaTime();
    // A waiting record lowers the limit at once: with 3 seconds on the timer, 5 isn't reached but
    // 1.2 is, and the oldest line leaves.
    if (m_timer >= (m_queueMessage.empty() ? m_lifeTime : m_hurryTime) && !m_tweenLock) {
        m_timer = 0;
        if (!m_queueShowItem.empty()) {
            m_tweenLock = true;
            m_queueShowItem.front()->GetComponent<BattleKillTipItemManager>()->CloseUI();
        }
    }
    // A leaving line stays in m_queueShowItem until EndSlide, so the panel isn't closed in the
    // middle of its slide.
    if (m_queueShowItem.empty() && m_queueMessage.empty())
        UIManager::CloseUI(UIDefine::BattleKillTip);
}

void BattleKillTipManager::ShowMessage() {
    if (!m_grid || m_queueIdleItem.empty())
        return;
    Node* item = m_queueIdleItem.front();
    m_queueIdleItem.pop_front();
    if (m_queueShowItem.empty())
        m_timer = 0; // the first one has its whole time
    m_queueShowItem.push_back(item);
    item->SetParent(m_grid->GetNode());
    item->SetLocalPosition({});
    item->SetActive(true);
    item->GetComponent<BattleKillTipItemManager>()->SetInfo(
        m_queueMessage.front(), MyAction<>::Of<&BattleKillTipManager::OnItemClosed>(this));
    m_queueMessage.pop_front();
    Relay();
}

void BattleKillTipManager::OnItemClosed() {
    if (!m_tween)
        return EndSlide();
    m_tween->Replay();
    CallLater<&BattleKillTipManager::EndSlide>(m_tween->m_Duration + SLIDE_REST);
}

void BattleKillTipManager::EndSlide() {
    // When OnEnable gets here first, the delayed call may still be pending; it would later take
    // away a line that nobody had closed.
    CancelCalls<&BattleKillTipManager::EndSlide>();
    m_tweenLock = false;
    if (m_queueShowItem.empty())
        return;
    Node* item = m_queueShowItem.front();
    m_queueShowItem.pop_front();
    item->GetComponent<BattleKillTipItemManager>()->Clear();
    item->SetActive(false);
    item->SetParent(m_idleItemPosition);
    item->SetLocalPosition({});
    m_queueIdleItem.push_back(item);
    Relay();
}

// The new layout and the grid's return to the start of its slide belong in one step; either alone
// would make the remaining lines jump. m_grid needs no check, since both callers get here only
// after ShowMessage has found it.
void BattleKillTipManager::Relay() {
    m_grid->Reposition();
    if (m_tween)
        m_grid->GetNode()->SetLocalPosition(m_tween->m_From);
}

} // namespace client
