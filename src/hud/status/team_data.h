#pragma once

#include "core/define/obj_type.h"
#include "event/listening.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

class Obj_Tribe;
struct PlayerCombatData;

// The player or one of his team: how strong the band is, what he says, and for the player the meat that he
// carries. Widgets may be missing.
class TeamDataItem : public Component {
    CLIENT_COMPONENT(TeamDataItem, Component)
public:
    Ref<UISprite> Head;
    Ref<Node> RedIcon, YellowIcon;
    Ref<UISprite> RedHp, YellowHp;
    Ref<UILabel> HpLabel, NameLabel;
    Ref<Node> TalkRoot, TalkExpIcon;
    Ref<UILabel> TalkLabel;
    Ref<Node> DoubleExpIcon; // stays
    Ref<UILabel> m_MeatLabel;
    Ref<UISprite> m_MeatPercent;
    Ref<Node> m_MeatFlicker; // there is little left

    void Awake() override { Listen(); }
    void Update() override;
    void Init(const Obj_Tribe& tribe, const PlayerCombatData& tribeData);
    int32_t TribeObjId() const { return m_TribeObjId; }

private:
    void Listen();
    void UpdateHp(int32_t tribeId);
    void OnMerCountChange(int32_t tribeId, int32_t) { UpdateHp(tribeId); }
    void OnResourceChange();
    void HandleTeamMessage(int32_t tribeId, int32_t textId, int32_t milliseconds);
    void HandleUseDoubleExpMessage(int32_t tribeId, std::string text, int32_t milliseconds);
    void Talk(const std::string& text, int32_t milliseconds);

    int32_t m_TribeObjId = -1;
    float m_AutoCloseTalkTime = 0; // seconds
    float m_LastPercent = -1;      // of the meat that it can carry
    Listening m_Listening;
};

// A companion's entry, which is a bar itself: how strong his band is, how long one can still raise him, and
// his words in place of his name.
class TeamMateRow : public Component {
    CLIENT_COMPONENT(TeamMateRow, Component)
public:
    Ref<TeamDataItem> m_Item;
    Ref<UISprite> m_Ground, m_Bar;
    Ref<UILabel> m_Count;
    Ref<Node> m_Head, m_Skull; // the second while he is down
    Ref<Node> m_Plain;         // gives way to his words

    void LateUpdate() override;

private:
    void Show(float part, int32_t count, Color bar, Color ground);
};

// Builds an entry for each when the battle begins.
class TeamDataLogic : public Component {
    CLIENT_COMPONENT(TeamDataLogic, Component)
public:
    Ref<Node> SelfRoot;
    Ref<UIGrid> TeamGrid;
    Ref<Node> SelfItem, TeamItem; // to copy

    void Awake() override;
    void Start() override;

private:
    void InitTeam();
    void ShowSelf(bool isShown);
    void OnBecameGhost() { ShowSelf(false); } // his time stands there instead
    void OnRevive() { ShowSelf(true); }
    static void SetTeamData(Node* entry, const PlayerCombatData& data);

    bool m_HasTeam = false;
    Listening m_Listening;
};

} // namespace client
