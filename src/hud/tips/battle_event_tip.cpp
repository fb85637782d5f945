/*
 * Shows battle events as lines that rise by one row whenever a new one enters from below. The
 * panel builds its lines once and reuses them: each is either free in m_ItemList or in m_ShowList,
 * the oldest in front. ShowMessage first pushes the shown lines up, then takes a free one and lets
 * it rise into the lowest row. Each line counts its own time, and the panel's Update returns the
 * finished ones to the free list.
 */
#include "hud/tips/battle_event_tip.h"

#include "config/settings/global_config.h"
#include "core/clock.h"
#include "hud/tips/message_tip_queue.h"
#include "ui/toolkit/utils_widgets.h"

namespace client {

CLIENT_COMPONENT_FIELDS(BattleEventTipManager, m_Item, m_Root)

namespace {

constexpr float ICON_GAP = 5;

template <typename T>
T* ComponentOfChild(const Node* node, const char* name) {
    // A missing child gives null. Show copes with that for the icons, but the label has to be
    // there.
    const Node* child = node->Find(name);
    return child ? child->GetComponent<T>() : nullptr;
}

} // namespace

// ---- a line

BattleEventTipItem::BattleEventTipItem(Node* obj)
    : m_Obj(obj), m_MessageLabel(ComponentOfChild<UILabel>(obj, "Label")),
      m_BattleIcon(ComponentOfChild<UISprite>(obj, "BattleIcon")),
      m_SkillIcon(ComponentOfChild<UISprite>(obj, "SkillIcon")),
      m_TweenAlpha(obj->GetComponent<TweenAlpha>()), m_TweenPos(obj->GetComponent<TweenPosition>()) {}

void BattleEventTipItem::Show(int32_t index, const Events::BattleEvent& event, float duration,
                              const Vector3& pos) {
    const bool isBattle = event.Type == TipIconType::TIT_BATTLE;
    UISprite* icon = isBattle ? m_BattleIcon : m_SkillIcon;
    if (UISprite* other = isBattle ? m_SkillIcon : m_BattleIcon)
        other->GetNode()->SetActive(false);
    // The event's text "null" counts as no icon, like an empty one.
    const bool hasIcon = icon && !event.Icon.empty() && event.Icon != "null";
    if (icon)
        icon->GetNode()->SetActive(hasIcon);
    if (hasIcon)
        icon->SetSpriteName(event.Icon);
    m_MessageLabel->SetText(event.Text);
    // Makes room for the icon: one 40 wide moves the label by 20 + 5 = 25, none leaves it in the
    // middle. The width is read after the sprite is set.
    m_MessageLabel->GetNode()->SetLocalPosition(
        {hasIcon ? float(icon->Width()) * 0.5f + ICON_GAP : 0.0f, 0, 0});

    m_fDuration = duration;
    m_fFadeOutTime = GlobalConfig::TipFadeOutTime();
    m_fRunTime = 0;
    m_bFinished = false;
    m_nIndex = index;
    m_Pos = pos;
    // A reused line may still have its last move running, which would pull it away from the new
    // place.
    m_TweenPos->SetEnabled(false);
    m_Obj->SetLocalPosition(pos);
    // The fade waits until the duration is over, the same moment from which Update counts
    // m_fFadeOutTime.
    m_TweenAlpha->m_Delay = duration;
    m_TweenAlpha->m_Duration = m_fFadeOutTime;
    m_TweenAlpha->Replay();
}

void BattleEventTipItem::PopUp(float deltaY, bool remove, bool destroyImmediate) {
    if (m_bFinished)
        return;
    if (destroyImmediate)
        return Finish();
    --m_nIndex;
    // Starts from the last target, not from where the line has got to, so that quick messages
    // don't make the rows drift apart.
    m_TweenPos->m_From = m_Pos;
    m_Pos = {0, m_Pos.y + deltaY, 0};
    m_TweenPos->m_To = m_Pos;
    m_TweenPos->m_Duration = GlobalConfig::TipMoveAnimTime();
    m_TweenPos->Replay();
    if (remove) { // it is gone when it has moved
        // Jumps to the end of the duration and makes the rest as long as the move, so Update
        // finishes the line when it has arrived.
        m_fRunTime = m_fDuration;
        m_fFadeOutTime = GlobalConfig::TipMoveAnimTime();
    }
}

void BattleEventTipItem::Update(float deltaTime) {
    m_fRunTime += deltaTime;
    if (m_fRunTime >= m_fDuration + m_fFadeOutTime)
        Finish();
}

void BattleEventTipItem::Finish() {
    // The line stays in m_ShowList until the panel's Update sees this flag, or ShowMessage reuses
    // it.
    m_bFinished = true;
    SetVisible(false);
}

// ---- the panel

void BattleEventTipManager::Awake() {
    UIControllerBase::Awake();
    m_Item->SetActive(false);
    // One more than the rows, so that the topmost can still move out while a new line comes in.
    const int32_t count = std::max(GlobalConfig::TipMaxCount(), 0) + 1;
    for (int32_t i = 0; i < count; ++i)
        m_Items.emplace_back(Utils::BindObjToParent(m_Item, m_Root));
    // The pointers are taken only once m_Items has stopped growing, which could otherwise move the
    // lines.
    for (BattleEventTipItem& item : m_Items)
        m_ItemList.push_back(&item);
}

void BattleEventTipManager::ShowMessage(const Events::BattleEvent& event) {
    const float deltaY = GlobalConfig::TipDeltaY();
    const auto rows = int32_t(m_Items.size()) - 1;
    const bool isFull = int32_t(m_ShowList.size()) > rows;
    // With 3 rows a line enters with index 3, drops to 2 at once, then to 1 and 0 with the next
    // two messages; the third finds it below 1 and sends it out. If all 4 lines are in use, the
    // front one ends immediately.
    for (size_t i = 0; i < m_ShowList.size(); ++i)
        m_ShowList[i]->PopUp(deltaY, m_ShowList[i]->Index() < 1, i == 0 && isFull);

    // No free line means that the front one was just finished above, so it can be taken at once.
    std::deque<BattleEventTipItem*>& source = m_ItemList.empty() ? m_ShowList : m_ItemList;
    BattleEventTipItem* item = source.front();
    source.pop_front();
    m_ShowList.push_back(item);
    item->SetVisible(true);
    item->Show(rows, event, GlobalConfig::TipDuration(), {0, -deltaY, 0});
    item->PopUp(deltaY, false, false); // into the lowest row
}

void BattleEventTipManager::Update() {
    for (BattleEventTipItem* item : m_ShowList)
        item->Update(Clock::DeltaTime());
    // Looking at the front is enough while the oldest lines end first.
    while (!m_ShowList.empty() && m_ShowList.front()->Finished()) {
        m_ItemList.push_back(m_ShowList.front());
        m_ShowList.pop_front();
    }
}

} // namespace client
