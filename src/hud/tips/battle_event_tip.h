#pragma once

#include "engine/animation/tweener.h"
#include "event/event_records.h"
#include "ui/framework/ui_controller_base.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

#include <deque>

namespace client {

// A line that tells of one gain: it stands for a while, fades out, and moves up when others follow.
class BattleEventTipItem {
public:
    explicit BattleEventTipItem(Node* obj);

    void SetVisible(bool bVisible) { m_Obj->SetActive(bVisible); }
    void Show(int32_t index, const Events::BattleEvent& event, float duration, const Vector3& pos);
    // One row up. A line that is to leave does so with that.
    void PopUp(float deltaY, bool remove, bool destroyImmediate);
    void Update(float deltaTime);

    bool Finished() const { return m_bFinished; }
    int32_t Index() const { return m_nIndex; } // rows that are left above it

private:
    void Finish();

    Ref<Node> m_Obj;
    Ref<UILabel> m_MessageLabel;
    Ref<UISprite> m_BattleIcon, m_SkillIcon;
    Ref<TweenAlpha> m_TweenAlpha;
    Ref<TweenPosition> m_TweenPos;
    bool m_bFinished = true;
    Vector3 m_Pos; // where it goes
    float m_fDuration = 0, m_fRunTime = 0, m_fFadeOutTime = 1;
    int32_t m_nIndex = 0;
};

// What the player gained just now, the newest line lowest. The settings tell how many lines and how long.
class BattleEventTipManager : public UIControllerBase<BattleEventTipManager> {
    CLIENT_COMPONENT(BattleEventTipManager, UIControllerBase<BattleEventTipManager>)
public:
    Ref<Node> m_Item, m_Root; // copies of the first stand below the second

    void ShowMessage(const Events::BattleEvent& event);

    void Awake() override;
    void Update() override;

private:
    std::vector<BattleEventTipItem> m_Items;                // one more than there are rows
    std::deque<BattleEventTipItem*> m_ItemList, m_ShowList; // free ones; those in use, the oldest first
};

} // namespace client
