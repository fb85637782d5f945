/*
 * Scrolls queued notices across a bar, one at a time. The manager's callback, Start and OnEnable
 * lead to OnAddScrollNotice, which starts one routine; that takes notices until the queue is empty
 * and then hides the bar.
 */
#include "ui/panels/scroll_notice.h"

#include "engine/animation/tweener.h"
#include "lobby/user_account_data.h"

namespace client {

CLIENT_COMPONENT_FIELDS(ScrollNoticeUILogic, m_PanelObj, NoticeContentLable, TipObj, BgSprite, Speed)

void ScrollNoticeUILogic::Start() {
    if (BgSprite)
        m_fShowWidth = float(BgSprite->Width());
    // Kept because each pass starts from here and returns to it.
    if (NoticeContentLable)
        m_LabelStart = NoticeContentLable->GetNode()->LocalPosition();
    ScrollNoticeManager::Instance().OnAddScrollNotice =
        MyAction<>::Of<&ScrollNoticeUILogic::OnAddScrollNotice>(this);
    m_IsStarted = true;
    // Picks up notices that were queued before this listened.
    OnAddScrollNotice();
}

// What was left when it was hidden; the bar goes when that is nothing.
void ScrollNoticeUILogic::OnEnable() {
    if (m_IsStarted)
        OnAddScrollNotice();
}

void ScrollNoticeUILogic::OnDestroy() {
    MyAction<>& listener = ScrollNoticeManager::Instance().OnAddScrollNotice;
    // Clears the callback just if it is still its own; another bar may have registered since.
    if (listener == MyAction<>::Of<&ScrollNoticeUILogic::OnAddScrollNotice>(this))
        listener = {};
}

void ScrollNoticeUILogic::OnAddScrollNotice() {
    // A running routine will fetch the new notice itself, and a disabled bar waits for OnEnable.
    if (m_bIsScrolling || !IsActiveAndEnabled())
        return;
    if (m_PanelObj)
        m_PanelObj->SetActive(true);
    StartRoutine(NoticeScrolling());
}

Routine ScrollNoticeUILogic::NoticeScrolling() {
    while (const std::optional<ScrollNotice> notice = ScrollNoticeManager::Instance().GetScrollNotice()) {
        m_bIsScrolling = true;
        // Without a label, notices are taken from the queue and dropped.
        if (!NoticeContentLable)
            continue;
        Node* label = NoticeContentLable->GetNode();
        for (int32_t i = 0; i < notice->LoopTimes; ++i) {
            NoticeContentLable->SetText(notice->Notice);
            // Measured after the text is set. A text 400 wide on a bar of 600 travels 1000, which
            // takes 10 seconds at speed 100.
            const float way = NoticeContentLable->PrintedSize().x + m_fShowWidth;
            auto* tween = label->EnsureComponent<TweenPosition>();
            tween->m_From = m_LabelStart;
            tween->m_To = m_LabelStart - Vector3{way, 0, 0};
            // The lower limit of 1 keeps a zero or negative Speed from spoiling the duration.
            tween->m_Duration = way / std::max(Speed, 1.0f);
            tween->Replay();
            co_await Seconds(tween->m_Duration);
            // Switched off before the label goes back, so the tween can't move it again.
            tween->SetEnabled(false);
            label->SetLocalPosition(m_LabelStart);
        }
        co_await NextFrame();
    }
    m_bIsScrolling = false;
    if (m_PanelObj)
        m_PanelObj->SetActive(false);
}

} // namespace client
