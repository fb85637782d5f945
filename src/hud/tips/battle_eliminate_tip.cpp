/*
 * Plays banners one at a time from a queue of texts. The manager's Update copies the template for
 * the front text, and the banner closes itself after its longest tween and reports back, which
 * frees the place for the next. With no banner and no text left, the panel closes itself.
 */
#include "hud/tips/battle_eliminate_tip.h"

#include "hud/tips/message_tip_queue.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(BattleEliminateTipItemManager, m_NormalLabel, m_LightLabel, m_Tweeners)
CLIENT_COMPONENT_FIELDS(BattleEliminateTipManager, m_MessageItem, m_MsgRoot)

void BattleEliminateTipItemManager::SetInfo(const std::string& msgText, const MyAction<>& callback) {
    m_NormalLabel->SetText(msgText);
    m_LightLabel->SetText(msgText);
    onCloseUI = callback;
    GetNode()->SetActive(true);
    float longest = 0;
    for (Tweener* tween : m_Tweeners) {
        tween->Replay();
        longest = std::max(longest, tween->m_Duration);
    }
    // Without tweens longest stays 0, and the banner closes with no delay.
    CallLater<&BattleEliminateTipItemManager::CloseUI>(longest);
}

void BattleEliminateTipItemManager::CloseUI() {
    GetNode()->SetActive(false);
    // Must come last: the manager's answer destroys the node to which this banner belongs.
    onCloseUI();
}

void BattleEliminateTipManager::Awake() {
    UIControllerBase::Awake();
    m_MessageItem->SetActive(false);
}

void BattleEliminateTipManager::Update() {
    if (!m_CurShowItem && !m_QueueMessage.empty()) {
        m_CurShowItem = Node::Copy(m_MessageItem, m_MsgRoot);
        m_CurShowItem->GetComponent<BattleEliminateTipItemManager>()->SetInfo(
            m_QueueMessage.front(), MyAction<>::Of<&BattleEliminateTipManager::OnBannerClosed>(this));
        // Only after SetInfo, which gets the front text by reference.
        m_QueueMessage.pop_front();
    }
    if (!m_CurShowItem)
        UIManager::CloseUI(UIDefine::BattleEliminateTip);
}

void BattleEliminateTipManager::OnBannerClosed() {
    m_CurShowItem->Destroy();
    // Update waits for this to be empty before it takes the next text.
    m_CurShowItem = nullptr;
}

} // namespace client
