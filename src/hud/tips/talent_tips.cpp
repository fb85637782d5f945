/*
 * Runs two tips about talent cards. The unlock tip hangs its behaviour on the inherited message
 * queue: Awake gives the queue its actions and tweens, the queue calls Refresh for a message, and
 * Refresh starts a routine that plays the effect after the opening. The quick change tip has no
 * queue; it holds one card at a time, and a press hides its content, plays the flying effect and
 * closes the panel after a delay.
 */
#include "hud/tips/talent_tips.h"

#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "engine/effects/particle_system.h"
#include "event/event_define.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(TalentUnlockTipManager, m_uiContainer, m_icon, m_background, m_name, m_Effect,
                        openTime, closeTime)
CLIENT_COMPONENT_FIELDS(TalentQuickChangeTipManager, m_icon, m_name, m_button, m_bornEffect, m_container,
                        m_flyEffect, m_delyTime)

namespace {

constexpr int32_t OPEN_GROUP = 1, CLOSE_GROUP = 2;

// A node that isn't set is passed over, so callers need no check of their own.
void SetShown(Node* node, bool isShown) {
    if (node)
        node->SetActive(isShown);
}

} // namespace

// ---- unlocked

void TalentUnlockTipManager::Awake() {
    UIControllerBase::Awake();
    m_Queue.ShowMessageAction = [this](const MessageTipQueue::MessageBox& message) {
        if (!message.objects.empty())
            Refresh(message.objects[0].Get<int32_t>());
    };
    m_Queue.CloseMessageAction = [] { UIManager::CloseUI(UIDefine::TalentUnLockTip); };
    m_Queue.EachMessageEndAction = [] {
        GameEventDispatch::DispatchEventToL(CLEventDefine::UI_BattleEvent_AddOneForTalentUnlockTip, Args());
    };
    // Tweens of other groups, and components that are no tweens, go into neither list, so the
    // queue doesn't play them.
    for (Component* component : m_uiContainer->Components()) {
        auto tween = dynamic_cast<Tweener*>(component);
        if (tween && tween->m_TweenGroup == OPEN_GROUP)
            m_Queue.openTweeners.push_back(tween);
        else if (tween && tween->m_TweenGroup == CLOSE_GROUP)
            m_Queue.closeTweeners.push_back(tween);
    }
    // Taken over once, so a later change of openTime moves the wait in PlayEffect but not the
    // queue's opening phase.
    m_Queue.openTweenerTime = openTime;
    m_Queue.closeTweenerTime = closeTime;
}

void TalentUnlockTipManager::OnEnable() {
    UIMessageTipBase::OnEnable();
    SetShown(m_Effect, false);
    m_Listening.To(CCEventDefine::UI_ClearUnlockNewTalentCardTip,
                   EventHandler::Of<&TalentUnlockTipManager::OnClear>(this));
}

void TalentUnlockTipManager::Refresh(int32_t cardId) {
    const Tab_TalentCard* card = TableManager::GetTalentCardByID(cardId, 0);
    if (card && m_background && m_name)
        m_name->SetText(TextHelper::GetStrDicByID(card->Name));
    // The routine of the message before may still be waiting; left alone, it would start the
    // effect too early for this one.
    StopAllRoutines();
    StartRoutine(PlayEffect());
}

Routine TalentUnlockTipManager::PlayEffect() {
    // The same time that the queue gives the opening tweens, so the effect starts when they are
    // due to end.
    co_await Seconds(openTime);
    if (!m_Effect)
        co_return;
    m_Effect->SetActive(true);
    for (ParticleSystem* particles : m_Effect->GetComponentsBelow<ParticleSystem>(true))
        particles->Play();
}

// ---- to be taken

void TalentQuickChangeTipManager::OnEnable() {
    if (m_button)
        m_button->m_OnClick.Set(MyAction<>::Of<&TalentQuickChangeTipManager::OnPress>(this));
    if (m_flyEffect) {
        m_flyEffect->ResetToBeginning();
        m_flyEffect->GetNode()->SetActive(false);
    }
    // A press hid the container, so a tip that opens again must bring it back.
    SetShown(m_container, true);
    SetShown(m_bornEffect, false);
    // Enabling forgets the card, so RequestShowMessage has to come after it.
    m_curCard = nullptr;
    m_Listening.To<&TalentQuickChangeTipManager::Close>(CCEventDefine::UI_MainPlayerDie, this);
    m_Listening.To<&TalentQuickChangeTipManager::Close>(CCEventDefine::UI_CombatOver, this);
}

void TalentQuickChangeTipManager::OnDisable() {
    // A Close that still waits from CloseMessage could otherwise hit a tip that was opened again
    // meanwhile.
    CancelAllCalls();
    m_Listening.End();
}

void TalentQuickChangeTipManager::RequestShowMessage(int32_t talentCardId) {
    const Tab_TalentCard* card = TableManager::GetTalentCardByID(talentCardId, 0);
    // An unknown id leaves the card and the name as they were.
    if (!card)
        return;
    m_curCard = card;
    if (m_name)
        m_name->SetText(TextHelper::GetStrDicByID(card->Name));
    // Switched off first, because switching on a node that is already on would not start its
    // effect again.
    SetShown(m_bornEffect, false);
    SetShown(m_bornEffect, true);
}

void TalentQuickChangeTipManager::OnPress() {
    if (m_flyEffect) {
        m_flyEffect->GetNode()->SetActive(true);
        m_flyEffect->Replay();
    }
    // Only the content goes at once; the panel stays for m_delyTime, so that the flying effect can
    // be seen.
    SetShown(m_container, false);
    CloseMessage();
}

void TalentQuickChangeTipManager::CloseMessage() {
    CallLater<&TalentQuickChangeTipManager::Close>(m_delyTime);
}

void TalentQuickChangeTipManager::Close() {
    UIManager::CloseUI(UIDefine::TalentQuickChangeTip);
}

} // namespace client
