#pragma once

#include "core/define/point_type.h"
#include "event/event_define.h"
#include "event/listening.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

#include <map>

namespace client {

class Obj_Altar;
class Obj_Openable;
class Obj_TalentCardItem;
class Tweener;
class WordsRoom;

// Over an altar or a weapon that lies there: how far it is opened and by whom. Who comes near reads what it
// gives.
class SceneTipItemInfo : public Component {
    CLIENT_COMPONENT(SceneTipItemInfo, Component)
public:
    // What the tip's details tell; the last four are about an altar.
    struct Details {
        int32_t rowId = -1;
        bool canOpen = false, isHave = false, isOverLimit = false;
        int32_t requireCount = 0;
    };

    Ref<UISprite> m_PercentSprite;
    Ref<Node> m_PercentBase; // shows while somebody opens it
    Ref<UILabel> m_OpenLabel, m_NameLabel, m_DescLabel;
    Ref<UISprite> m_IconSprite; // of what it gives
    Ref<Node> m_TipRoot;        // the details; its tweens show and hide them
    Ref<Node> m_TipRoom;        // above them, moved aside from what lies at the screen's edges

    void Awake() override;
    void OnEnable() override;
    virtual void Init(Obj_Openable& owner);
    void UpdateUI(WordsRoom& room);
    void ShowTip(const Details& details); // once the tip itself shows
    void CloseTip();

protected:
    Obj_Openable* Owner() const;
    virtual int32_t GetOpenTextId() const { return -1; }
    virtual void UpdateOpenText(int32_t textId, InteractiveType openType);
    virtual void FillDetails(const Details& /*details*/) {}

private:
    void OnShowTip(const Details& details);
    Vector2 FindRoom() const;
    void MakeRoom(); // for the details, which glide there
    void ShowOpener(int32_t textId, InteractiveType opener);
    void Slide(bool isIn);

    AnyRef m_Owner;
    std::optional<std::pair<int32_t, InteractiveType>> m_LastText;
    std::optional<Details> m_Waiting;
    std::vector<Ref<Tweener>> m_Tweeners;
    bool m_IsIn = false;
    std::optional<Vector2> m_Room; // where the details are to stand, from the mark
};

class SceneTipAltarInfo final : public SceneTipItemInfo {
    CLIENT_COMPONENT(SceneTipAltarInfo, SceneTipItemInfo)
public:
    Ref<UISprite> m_ResIconSprite; // what it asks for
    Ref<UILabel> m_RequireNumLabel;
    Ref<UILabel> m_TipLabel; // in their place: why it can't be had

protected:
    int32_t GetOpenTextId() const override;
    void UpdateOpenText(int32_t textId, InteractiveType openType) override;
    void FillDetails(const Details& details) override;
};

class SceneTipWeaponInfo final : public SceneTipItemInfo {
    CLIENT_COMPONENT(SceneTipWeaponInfo, SceneTipItemInfo)
public:
    Ref<UILabel> m_LvLabel;
    Ref<UISprite> m_LvTipSprite; // whether it is better than the player's own

    void Init(Obj_Openable& owner) override;

protected:
    int32_t GetOpenTextId() const override;
    void FillDetails(const Details& details) override;
};

// The tips of all altars and weapons; the details of one of them show at a time.
class ObjectTips : public Component {
    CLIENT_COMPONENT(ObjectTips, Component)
public:
    Ref<Node> m_AltarRes, m_TalentCardItemRes; // copied

    void Awake() override;
    void AddPresent(); // those that were there before the panel
    void UpdateForAltar(WordsRoom& room);
    void UpdateTalentCardItem(WordsRoom& room);

private:
    using Tips = std::map<int32_t, Ref<SceneTipItemInfo>>; // by object

    void Listen();
    void OnAddAltarInfo(Ref<Obj_Altar> altar);
    void OnRemoveAltarInfo(int32_t objId) { Remove(m_Altars, objId); }
    void OnAddWeaponInfo(Ref<Obj_TalentCardItem> weapon);
    void OnRemoveWeaponInfo(int32_t objId) { Remove(m_Weapons, objId); }
    void ShowBattleTip(Events::BattleTip tip);
    void CloseBattleTip();

    void Add(Tips& tips, Node* original, Obj_Openable* owner);
    static void Remove(Tips& tips, int32_t objId);
    static void Follow(SceneTipItemInfo& tip, const Obj_Openable* owner, WordsRoom& room);
    SceneTipItemInfo* Find(BattleTipType type, int32_t objId) const;

    Tips m_Altars, m_Weapons;
    Ref<SceneTipItemInfo> m_LastTip; // whose details were asked for last
    Listening m_Listening;
};

} // namespace client
