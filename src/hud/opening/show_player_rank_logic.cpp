/*
 * Plays the ranking before a battle as one timed sequence. The event with the champion's team
 * fills the rows, and PlayList then reveals them, runs the marker over them and lands it on the
 * champion. From the landing, OnTargetOver lifts a copy of that row and starts ShowModels, which
 * loads the people and hands them to FadeIn. These routines run beside PlayList and are tied to it
 * by their waiting times alone, so the times have to be changed together. CloseUI ends it, either
 * after the last wait or from Update when the battle opens.
 */
#include "hud/opening/show_player_rank_logic.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_animation.h"
#include "config/tables/tab_model.h"
#include "config/tables/tab_obj_mer_base_attr.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "engine/animation/animation_player.h"
#include "engine/assets/resource_manager.h"
#include "engine/render/renderer.h"
#include "engine/scene/template.h"
#include "engine/scene/utils_nodes.h"
#include "event/event_define.h"
#include "event/game_event_dispatch.h"
#include "ui/framework/ui_manager.h"
#include "ui/framework/utils_player_icon.h"
#include "ui/toolkit/ui_label.h"

namespace client {

CLIENT_COMPONENT_FIELDS(ShowPlayerRankLogic, m_NameIconPrefab, m_ItemPrefab, m_Grid, m_Bg, m_ChampionRoot,
                        m_ObjRoot, m_TargetTrans, m_MoveObj, m_SelectEffectRoot, m_ContentAlphaTweener,
                        firstRoots, secondRoots, m_AnimId, m_ModelScale, m_ShowType, m_ModelFadeInTime,
                        m_DeltaTime, m_ListDelayTime, m_MoveTime, m_FinalWaitTime, m_FinalTime,
                        m_TitleDelayTime, m_AnimDelay, m_AnimTime)

namespace {

constexpr const char* ROOT_SCRIPT = "UIRootControl";

// With areThoseBelow false, tweens on child nodes are left out, so that moving a parent doesn't
// restart its children's own. The delay replaces whatever the tween had before.
void PlayTweens(Node* node, bool areThoseBelow, float delay = 0) {
    if (node == nullptr)
        return;
    for (Tweener* tween : node->GetComponentsBelow<Tweener>(true)) {
        if (!areThoseBelow && tween->GetNode() != node)
            continue;
        tween->m_Delay = delay;
        tween->Replay();
    }
}

// A material without a colour is as it was painted.
Color ColorOf(const MaterialData& data) {
    // All four parts must be 0 to count as no colour: an opaque black, {0, 0, 0, 1}, is kept.
    return data.Color == Color{0, 0, 0, 0} ? Color{1, 1, 1, 1} : data.Color;
}

// Every other row first, then those between them.
std::vector<int32_t> EvenThenOdd(int32_t count) {
    // For 5 rows this gives 0, 2, 4, 1, 3. No rows give an empty order.
    std::vector<int32_t> order;
    for (const int32_t first : {0, 1}) {
        for (int32_t row = first; row < count; row += 2)
            order.push_back(row);
    }
    return order;
}

} // namespace

void ShowPlayerRankLogic::Awake() {
    for (Node* hidden :
         {m_NameIconPrefab.Get(), m_ItemPrefab.Get(), m_TargetTrans.Get(), m_SelectEffectRoot.Get()})
        Utils::SetShown(hidden, false);
    m_Listening.To<&ShowPlayerRankLogic::OnShowList>(CCEventDefine::UI_ShowPlayerRankList, this);
}

// ---- the list

void ShowPlayerRankLogic::OnShowList(TeamType champion) {
    const std::vector<TeamCombatData*>& teams =
        CombatManager::Instance().PlayerCombatDataContainer().TeamCombatDataList();
    // It stays at -1 if no team matches the champion, and PlayList then leaves out the landing.
    m_TargetIndex = -1;
    if (teams.empty())
        return LogUtil::ErrorLog("init player list error list is null or empty");
    m_Champion = champion;
    // Rows from an earlier list are used again and new ones are copied just for what is lacking.
    // Row i belongs to team i, which is why m_TargetIndex can be used for both.
    for (size_t i = 0; i < teams.size(); ++i) {
        if (i >= m_RankList.size())
            m_RankList.push_back(Node::Copy(m_ItemPrefab, m_Grid->GetNode()));
        if (teams[i]->TeamType == champion)
            m_TargetIndex = static_cast<int32_t>(i);
        m_RankList[i]->SetActive(true);
        SetInfo(teams[i]->TeamType, m_RankList[i]);
    }
    for (size_t i = teams.size(); i < m_RankList.size(); ++i)
        m_RankList[i]->Destroy();
    m_RankList.resize(teams.size());
    // The grid places the rows while they are active. They are hidden afterwards, so that PlayList
    // can reveal them one by one or in pairs.
    m_Grid->Reposition();
    for (Node* row : m_RankList)
        row->SetActive(false);
    UIManager::CloseUI(UIDefine::CombatOpenTip); // the count to the opening goes on afterwards
    // A list that is still playing would otherwise go on moving the marker over the same rows.
    StopAllRoutines();
    m_bIsPlay = true;
    StartRoutine(PlayList());
}

void ShowPlayerRankLogic::SetInfo(TeamType team, Node* row) {
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    Node* place = row->Find("Grid");
    UIGrid* grid = place ? place->GetComponent<UIGrid>() : nullptr;
    if (grid == nullptr)
        return;
    // This counts the players that have a record, not the guids, so a missing record leaves no
    // gap. With 3 entries from before and 2 players now, the third entry is hidden.
    size_t shown = 0;
    for (const uint64_t guid : books.GetTeamAllPlayerGuidList(team)) {
        if (const PlayerCombatData* player = books.GetTribeCombatData(guid)) {
            Node* entry = shown < place->Children().size() ? place->Children()[shown]
                                                           : Node::Copy(m_NameIconPrefab, place);
            entry->SetActive(true);
            SetInfo(*player, entry);
            ++shown;
        }
    }
    for (; shown < place->Children().size(); ++shown)
        place->Children()[shown]->SetActive(false);
    grid->Reposition();
}

// A child that the entry lacks is skipped, but one that is found must have its sprite or label.
void ShowPlayerRankLogic::SetInfo(const PlayerCombatData& player, Node* entry) {
    if (Node* icon = entry->Find("HeadIcon/icon"))
        Utils::ReplacePlayerIconFromUISprite(icon->GetComponent<UISprite>(), player.IconType, player.IconId,
                                             player.SocialIconUrl, player.IconBgId, false, false);
    if (Node* name = entry->Find("Name"))
        name->GetComponent<UILabel>()->SetText(player.RoleName);
    if (Node* level = entry->Find("LvSprite")) {
        level->GetComponent<UISprite>()->SetSpriteName(GlobalConfig::GetBadgeLevelIcon(player.BadgeLevel));
        if (Node* label = level->Find("Label"))
            label->GetComponent<UILabel>()->SetText(std::to_string(player.BadgeLevel));
    }
}

// The battle's opening ends it at any time.
void ShowPlayerRankLogic::Update() {
    if (m_bIsPlay && CombatUtil::IsStatusOpen())
        CloseUI();
}

// One and Two differ in how the rows appear; the marker takes the even rows and then the odd ones
// in both cases.
Routine ShowPlayerRankLogic::PlayList() {
    const auto count = static_cast<int32_t>(m_RankList.size());
    ShowTarget(-1);
    const std::vector<int32_t> order = EvenThenOdd(count);
    for (int32_t i = 0; i < count; ++i) {
        const bool isOne = m_ShowType == RankShowType::One;
        Node* row = m_RankList[static_cast<size_t>(isOne ? order[static_cast<size_t>(i)] : i)];
        row->SetActive(true);
        PlayTweens(row, true);
        // For 5 rows, Two shows 0 with 1, then 2 with 3, then 4 alone. The last test gives an odd
        // row at the end its wait too. One waits after each row.
        if (isOne || i % 2 == 1 || i + 1 == count)
            co_await Seconds(m_DeltaTime);
    }
    co_await Seconds(m_ListDelayTime);
    for (const int32_t row : order) {
        ShowTarget(row);
        co_await Seconds(m_MoveTime);
    }
    ShowTarget(-1);
    co_await Seconds(m_FinalWaitTime);
    // With -1 this hides the marker, and the list still fades and closes after its usual times.
    ShowTarget(m_TargetIndex);
    if (m_TargetIndex >= 0)
        OnTargetOver();
    co_await Seconds(m_FinalTime);
    if (m_ContentAlphaTweener)
        m_ContentAlphaTweener->Replay();
    // ShowModels has been waiting since the landing, this line since m_FinalTime later. With the
    // defaults the models begin to load 1 second after the landing and the whole closes after 5.
    co_await Seconds(m_AnimDelay + m_AnimTime);
    CloseUI();
}

// Any negative row hides the marker; others must be valid in m_RankList.
void ShowPlayerRankLogic::ShowTarget(int32_t row) {
    m_TargetTrans->SetActive(row >= 0);
    if (row >= 0)
        m_TargetTrans->SetPosition(m_RankList[static_cast<size_t>(row)]->Position());
}

// ---- the strongest

void ShowPlayerRankLogic::OnTargetOver() {
    // Needs m_TargetIndex to be a valid row, and the marker to stand on it already, as the places
    // below are taken from the marker.
    Node* row = m_RankList[static_cast<size_t>(m_TargetIndex)];
    PlayTweens(row, true);
    PlayTweens(m_TargetTrans, true);
    Utils::SetShown(m_SelectEffectRoot, true);
    PlayTweens(m_Bg, false, m_TitleDelayTime);
    if (m_MoveObj) {
        // The carrier goes to the marker before anything is hung below it, since moving it later
        // would take the children along. The copy is then put exactly over its row, which itself
        // stays in the grid.
        m_MoveObj->SetPosition(m_TargetTrans->Position());
        Node* copy = Node::Copy(row, m_MoveObj);
        copy->SetPosition(row->Position());
        m_TargetTrans->SetParent(m_MoveObj);
        // The lift has to start from wherever the champion's row is, so its beginning is set here
        // and its end is left as it was.
        if (auto* lift = m_MoveObj->GetComponent<TweenPosition>())
            lift->m_From = m_MoveObj->LocalPosition();
        PlayTweens(m_MoveObj, false, m_TitleDelayTime);
    }
    StartRoutine(ShowModels());
}

Routine ShowPlayerRankLogic::ShowModels() {
    co_await Seconds(m_AnimDelay);
    // Loading may outlast this component, so the callback holds a Ref and tests it before use.
    UIManager::LoadItem(UIDefine::ChampionItem, [self = Ref<ShowPlayerRankLogic>(this)](
                                                    const std::shared_ptr<Template>& loaded, const Value&) {
        if (self && loaded && self->m_ChampionRoot)
            loaded->Instantiate(self->m_ChampionRoot)->SetActive(true);
    });
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    const std::vector<Ref<Node>>* roots[] = {&firstRoots, &secondRoots};
    const std::vector<uint64_t> players = books.GetTeamAllPlayerGuidList(m_Champion);
    // The first player gets firstRoots and the second secondRoots; further players are left out.
    // One without a record leaves his roots empty, and the next doesn't move up.
    for (size_t i = 0; i < std::min(players.size(), std::size(roots)); ++i) {
        if (const PlayerCombatData* player = books.GetTribeCombatData(players[i]))
            LoadModel(*player, *roots[i]);
    }
    StartRoutine(FadeIn());
}

void ShowPlayerRankLogic::LoadModel(const PlayerCombatData& player, const std::vector<Ref<Node>>& roots) {
    // The model is found in three steps, from tribe to person to model. If one of them is missing
    // no copy is made, and the loop ends at its first root.
    const Tab_ObjTribeBaseAttr* tribe = TableManager::GetObjTribeBaseAttrByID(player.TribeBaseId, 0);
    const Tab_ObjMerBaseAttr* person =
        tribe ? TableManager::GetObjMerBaseAttrByID(tribe->GetMerDataIDbyIndex(0), 0) : nullptr;
    const Tab_Model* model = person ? TableManager::GetModelByID(person->CharModelID, 0) : nullptr;
    const Tab_Animation* movement = TableManager::GetAnimationByID(m_AnimId, 0);
    for (Node* root : roots) {
        Node* copy =
            model ? ResourceManager::NewObject(model->ResPath, player.Clothes, AssetType::MODEL, false, false)
                  : nullptr;
        if (copy == nullptr)
            return;
        copy->SetParent(root);
        copy->SetLocalPosition({});
        copy->SetLocalRotation({});
        copy->SetLocalScale(ONES * m_ModelScale);
        // Layer and render queue both follow m_ObjRoot, so that the model is drawn among the
        // widgets at that widget's place.
        copy->SetLayerBelow(m_ObjRoot->GetNode()->Layer());
        for (Renderer* renderer : copy->GetComponentsBelow<Renderer>(true)) {
            renderer->GetNode()->AddComponent<BindRenderQueueToWidget>()->bindTarget = m_ObjRoot;
            // FadeIn restores shader and colour from these records, so they must be taken before
            // it changes the materials.
            for (const MaterialPtr& material : renderer->Materials())
                m_InitMaterialDataList.push_back(Utils::InitMaterialInfo(renderer->GetNode(), material));
        }
        // CrossFadeTime is scaled by a thousandth: 200 in the table gives 0.2 here.
        if (auto* player3d = copy->GetComponentBelow<AnimationPlayer>(); player3d && movement)
            player3d->CrossFade(model->AnimPrefix + movement->AnimationName,
                                static_cast<float>(movement->CrossFadeTime) * 0.001f);
    }
}

// Then each material has its own shader again.
Routine ShowPlayerRankLogic::FadeIn() {
    constexpr int32_t STEPS = 10;
    const std::shared_ptr<Shader> shader = ResourceManager::GetCacheShader("Kestlow/Character_Transparent");
    // The alpha goes from 0.1 to 0.9 in nine steps, each lasting a tenth of m_ModelFadeInTime.
    // Full opacity comes from the restoring below, which also runs when the shader wasn't found.
    for (int32_t step = 1; step < STEPS && shader; ++step) {
        for (const MaterialData& data : m_InitMaterialDataList) {
            data.Material->SetShader(shader);
            Color color = ColorOf(data);
            color.a = static_cast<float>(step) / STEPS;
            data.Material->SetColor("_Color", color);
        }
        co_await Seconds(m_ModelFadeInTime / STEPS);
    }
    for (const MaterialData& data : m_InitMaterialDataList) {
        data.Material->SetShader(data.Shader);
        data.Material->SetColor("_Color", ColorOf(data));
    }
    // The records are used up; kept, they would be faded again with the next list's models.
    m_InitMaterialDataList.clear();
}

void ShowPlayerRankLogic::CloseUI() {
    // Cleared first, so that Update doesn't close it a second time.
    m_bIsPlay = false;
    GameEventDispatch::DispatchEventToLWithLuaTabName(ROOT_SCRIPT, CLEventDefine::UI_Scene_CloseShorRankUI);
    if (!CombatUtil::IsStatusOpen())
        UIManager::ShowUI(UIDefine::ShowMainWeaponRoot);
}

} // namespace client
