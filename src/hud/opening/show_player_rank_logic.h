#pragma once

#include "engine/animation/tweener.h"
#include "engine/render/utils_render.h"
#include "event/listening.h"
#include "ui/toolkit/ui_layout.h"

namespace client {

class Template;
enum class TeamType : int32_t;
struct PlayerCombatData;

CLIENT_ENUM(RankShowType, One, Two); // rows at a time

// Before some battles open: the teams appear, a marker runs over them and stops at the strongest, whose first
// two players then stand beside the list.
class ShowPlayerRankLogic : public Component {
    CLIENT_COMPONENT(ShowPlayerRankLogic, Component)
public:
    Ref<Node> m_NameIconPrefab; // a player: "HeadIcon/icon", "Name", "LvSprite/Label"
    Ref<Node> m_ItemPrefab;     // a team, with its players' "Grid"
    Ref<UIGrid> m_Grid;
    Ref<Node> m_Bg;           // whose tweens play when the strongest team is lifted
    Ref<Node> m_ChampionRoot; // gets the champion's mark
    Ref<UIWidget> m_ObjRoot;  // the people are drawn in its place
    Ref<Node> m_TargetTrans;  // the marker
    Ref<Node> m_MoveObj;      // carries the team's row and the marker up
    Ref<Node> m_SelectEffectRoot;
    Ref<TweenAlpha> m_ContentAlphaTweener; // of the list, once all have seen who it is
    std::vector<Ref<Node>> firstRoots, secondRoots;
    int32_t m_AnimId = 1; // of the table of animations
    float m_ModelScale = 50;
    RankShowType m_ShowType = RankShowType::One;
    // Seconds.
    float m_ModelFadeInTime = 1;
    float m_DeltaTime = 0.3f;   // between rows
    float m_ListDelayTime = 1;  // before the marker sets out
    float m_MoveTime = 0.1f;    // from row to row
    float m_FinalWaitTime = 1;  // without the marker
    float m_FinalTime = 1;      // from its landing to the list's fading
    float m_TitleDelayTime = 1; // from its landing, as is the next
    float m_AnimDelay = 1;
    float m_AnimTime = 3; // that the people are seen

    void Awake() override;
    void Update() override;

private:
    void OnShowList(TeamType champion);
    void SetInfo(TeamType team, Node* row);
    static void SetInfo(const PlayerCombatData& player, Node* entry);
    Routine PlayList();
    Routine ShowModels();
    void OnTargetOver();
    void ShowTarget(int32_t row);
    void LoadModel(const PlayerCombatData& player, const std::vector<Ref<Node>>& roots);
    Routine FadeIn();
    void CloseUI();

    std::vector<Ref<Node>> m_RankList; // the rows, in the grid's order
    int32_t m_TargetIndex = -1;        // the strongest team's row
    TeamType m_Champion{};
    bool m_bIsPlay = false;
    std::vector<MaterialData> m_InitMaterialDataList; // of the people
    Listening m_Listening;
};

} // namespace client
