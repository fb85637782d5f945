/*
 * Fills the team's display in battle. TeamDataLogic copies a hidden template for the player and
 * for each friend in the combat data, once per component, and hands each copy its tribe through
 * Init. From then on a TeamDataItem lives on events: it keeps the tribe's object id and drops
 * messages meant for others. TeamMateRow has no events of its own; it asks its item for the id and
 * whether words are showing, and redraws the row every frame from the tribe or its grave.
 */
#include "hud/status/team_data.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/pick_item_logic.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "config/settings/global_config.h"
#include "config/settings/utils_settings.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "core/utils_hex.h"
#include "engine/scene/utils_nodes.h"
#include "event/event_define.h"
#include "ui/framework/utils_player_icon.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(TeamDataItem, Head, RedIcon, YellowIcon, RedHp, YellowHp, HpLabel, NameLabel,
                        TalkRoot, TalkExpIcon, TalkLabel, DoubleExpIcon, m_MeatLabel, m_MeatPercent,
                        m_MeatFlicker)
CLIENT_COMPONENT_FIELDS(TeamMateRow, m_Item, m_Ground, m_Bar, m_Count, m_Head, m_Skull, m_Plain)
CLIENT_COMPONENT_FIELDS(TeamDataLogic, SelfRoot, TeamGrid, SelfItem, TeamItem)

namespace {

// The whole must not be 0; UpdateHp returns early in that case.
void Fill(UISprite* bar, int32_t part, int32_t whole) {
    if (bar != nullptr)
        bar->SetFillAmount(static_cast<float>(part) / static_cast<float>(whole));
}

} // namespace

// ---- all of them

void TeamDataLogic::Awake() {
    // The colours are kept in Utils, shared by whoever uses them, in the order least, middle,
    // most.
    Utils::s_HungerColors = {Utils::GetColorForHex(GlobalConfig::HungerMinColor()),
                             Utils::GetColorForHex(GlobalConfig::HungerMiddleColor()),
                             Utils::GetColorForHex(GlobalConfig::HungerMaxColor())};
    // The templates stay hidden; only their copies are switched on, in SetTeamData.
    Utils::SetShown(SelfItem, false);
    Utils::SetShown(TeamItem, false);
    m_Listening.To<&TeamDataLogic::InitTeam>(CCEventDefine::UI_CombatEnter, this);
    m_Listening.To<&TeamDataLogic::OnBecameGhost>(CCEventDefine::UI_MainPlayerBecameGhost, this);
    m_Listening.To<&TeamDataLogic::OnRevive>(CCEventDefine::UI_MainPlayerRevive, this);
}

// It may have loaded only after the battle began.
void TeamDataLogic::Start() {
    // InitTeam may thus be called from here and from the event; m_HasTeam lets only one of the
    // calls build.
    if (CombatUtil::IsStatusEnter() || CombatUtil::IsStatusOpen())
        InitTeam();
}

void TeamDataLogic::InitTeam() {
    // The exchange stands last on purpose: if the grid or the template is missing, the flag stays
    // false and a later call can still build the team.
    if (!TeamGrid || !TeamItem || std::exchange(m_HasTeam, true))
        return;
    bool hasSelf = false;
    for (const PlayerCombatData* player :
         CombatManager::Instance().PlayerCombatDataContainer().PlayerCombatDataList()) {
        // Only the first entry marked OWN becomes the player's. A second one would fail the test
        // for FRIEND as well and gets no entry.
        if (player->ForceType == ForceType::OWN && !std::exchange(hasSelf, true))
            SetTeamData(Node::Copy(SelfItem, SelfRoot), *player);
        else if (player->ForceType == ForceType::FRIEND)
            SetTeamData(Node::Copy(TeamItem, TeamGrid->GetNode()), *player);
    }
    // After the loop, so that the grid lays out the copies together.
    TeamGrid->Reposition();
}

void TeamDataLogic::ShowSelf(bool isShown) {
    for (Node* entry : SelfRoot->Children()) {
        // The templates may hang under the same root and carry the same component; without this
        // test a revival would show them too.
        if (entry != SelfItem && entry != TeamItem && entry->GetComponent<TeamDataItem>())
            Utils::SetShown(entry, isShown);
    }
}

void TeamDataLogic::SetTeamData(Node* entry, const PlayerCombatData& data) {
    entry->SetActive(true);
    auto item = entry->GetComponent<TeamDataItem>();
    // Init needs the tribe in the scene, as the strength of the band is read from it and not from
    // the combat data.
    const Obj_Tribe* tribe = ObjManager::Instance().FindTribeObjInScene(data.ObjId);
    if (item != nullptr && tribe != nullptr)
        item->Init(*tribe, data);
}

// ---- each

void TeamDataItem::Listen() {
    using Item = TeamDataItem;
    m_Listening.To<&Item::OnMerCountChange>(CCEventDefine::UI_TribeMerCountChange, this);
    m_Listening.To<&Item::UpdateHp>(CCEventDefine::UI_TribeMerMaxCountChange, this);
    m_Listening.To<&Item::HandleTeamMessage>(CCEventDefine::UI_TeamMessage, this);
    m_Listening.To<&Item::HandleUseDoubleExpMessage>(CCEventDefine::UI_UseDoubleExp, this);
    m_Listening.To<&Item::OnResourceChange>(CCEventDefine::UI_BattleEvent_ResourceChange, this);
    m_Listening.To<&Item::OnResourceChange>(CCEventDefine::UI_MainPlayerMeatLimitChange, this);
}

void TeamDataItem::Init(const Obj_Tribe& tribe, const PlayerCombatData& tribeData) {
    // Must come first: UpdateHp ignores every id but this one.
    m_TribeObjId = tribe.ObjID();
    if (Head)
        Utils::ReplacePlayerIconFromUISprite(Head, tribeData.IconType, tribeData.IconId,
                                             tribeData.SocialIconUrl, tribeData.IconBgId, false, false);
    UpdateHp(m_TribeObjId);
    if (NameLabel)
        NameLabel->SetText(tribeData.RoleName);
    Utils::SetShown(TalkRoot, false);
    Utils::SetShown(DoubleExpIcon, tribeData.IsExpDoubled);
    m_AutoCloseTalkTime = 0;
    // Fills in the meat at once; otherwise it would wait for the next change.
    OnResourceChange();
}

void TeamDataItem::UpdateHp(int32_t tribeId) {
    const Obj_Tribe* tribe =
        tribeId == m_TribeObjId ? ObjManager::Instance().FindTribeObjInScene(tribeId) : nullptr;
    if (tribe == nullptr)
        return;
    // The band's health is one pool: one is what a single member holds, and room counts the yellow
    // and the red places together.
    const int32_t one = tribe->ObjAttrLogic()->MerHp(),
                  yellow = tribe->GetAttrValue(AttrType::MERCOUNTMAX).Value(),
                  red = tribe->GetAttrValue(AttrType::REDMERCOUNT).Value(), room = yellow + red;
    if (one < 1 || room < 1)
        return;
    const int32_t hp = tribe->ObjAttrLogic()->CurHp();
    // Division rounded up. With 100 for each, 101 health makes 100 / 100 + 1 = 2 members, 100
    // makes 1, and 0 or less makes none.
    const int32_t count = hp > 0 ? (hp - 1) / one + 1 : 0; // whoever is hurt still stands there
    Utils::SetShown(YellowIcon, yellow >= 1);
    Utils::SetShown(RedIcon, true);
    if (HpLabel)
        HpLabel->SetText(std::to_string(count) + " /" + std::to_string(room));
    // Both bars are measured against the whole room. With 3 yellow and 2 red places and 4 members
    // left, yellow fills 4/5 and red 2/5; with 1 left both fill 1/5. Without yellow places the red
    // bar alone shows the count.
    Fill(YellowHp, yellow >= 1 ? count : 0, room);
    Fill(RedHp, yellow >= 1 ? std::min(count, red) : count, room);
}

void TeamDataItem::OnResourceChange() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // The label marks the entry that shows meat; without it the percent bar and the flicker are
    // left alone too.
    if (!m_MeatLabel || player == nullptr)
        return;
    const int32_t count = player->GetSceneItemResNumById(CombatManager::Instance().MeatItemId());
    const int32_t limit = player->ObjAttrLogic()->MeatLimit();
    // A fall takes the larder's gifts, but no meat: of what is left above the limit only the number counts.
    m_MeatLabel->SetText(limit <= 0 || count > limit ? "x " + std::to_string(count)
                                                     : std::to_string(count) + " /" + std::to_string(limit));
    const float percent = limit < 1 ? 0 : player->ObjPickItemLogic()->GetHungerPercent();
    if (m_MeatPercent) {
        m_MeatPercent->SetFillAmount(percent);
        m_MeatPercent->SetColor(Utils::GetHungerColor(percent));
    }
    // The flicker changes only when the share crosses the threshold. At 0.3, say, a fall from 0.5
    // to 0.2 starts it, 0.2 to 0.1 changes nothing, and a rise to 0.4 stops it. The first share is
    // compared with the header's -1, which counts as low already.
    const float least = GlobalConfig::HungerFlickPercent();
    if (limit < 1 || (percent >= least && m_LastPercent < least))
        Utils::SetShown(m_MeatFlicker, false);
    else if (percent < least && m_LastPercent >= least) // who begins with little isn't warned
        Utils::SetShown(m_MeatFlicker, true);
    // Kept last, since the crossing above compares with the value from the previous call.
    m_LastPercent = percent;
}

void TeamDataItem::HandleTeamMessage(int32_t tribeId, int32_t textId, int32_t milliseconds) {
    if (tribeId != m_TribeObjId)
        return;
    Utils::SetShown(TalkExpIcon, false);
    Talk(TextHelper::GetStrDicByID(textId), milliseconds);
}

void TeamDataItem::HandleUseDoubleExpMessage(int32_t tribeId, std::string text, int32_t milliseconds) {
    if (tribeId != m_TribeObjId)
        return;
    // Both icons come on, but only the one beside the words goes again, with the next plain
    // message.
    Utils::SetShown(TalkExpIcon, true);
    Utils::SetShown(DoubleExpIcon, true);
    Talk(text, milliseconds);
}

void TeamDataItem::Talk(const std::string& text, int32_t milliseconds) {
    Utils::SetShown(TalkRoot, true);
    if (TalkLabel)
        TalkLabel->SetText(text);
    // New words replace the old ones and start the time afresh. With 0 or less nothing counts
    // down, and the words stay until others follow.
    m_AutoCloseTalkTime = static_cast<float>(milliseconds) * 0.001f;
}

void TeamDataItem::Update() {
    // Past this point the words are showing and timed, so they are hidden just once, in the frame
    // where the time runs out.
    if (m_AutoCloseTalkTime <= 0)
        return;
    m_AutoCloseTalkTime -= Clock::DeltaTime();
    if (m_AutoCloseTalkTime <= 0)
        Utils::SetShown(TalkRoot, false);
}

// ---- a companion's row

void TeamMateRow::Show(float part, int32_t count, Color bar, Color ground) {
    m_Bar->SetFillAmount(part);
    m_Bar->SetColor(bar);
    m_Ground->SetColor(ground);
    m_Count->SetText(std::to_string(count));
}

// The cases are tried in order and the first that fits draws the row: words, a living band, a
// grave, and last a player who is out. A tribe that can't be found counts as down and, having no
// id to match a grave, ends as out.
void TeamMateRow::LateUpdate() {
    constexpr Color DARK{0.11f, 0.078f, 0.063f, 0.85f}, BLUE{0.227f, 0.49f, 0.722f, 1},
        RED{0.761f, 0.227f, 0.141f, 1}, DARK_RED{0.478f, 0.122f, 0.071f, 1}, GREEN{0.298f, 0.541f, 0.204f, 1},
        CREAM{0.953f, 0.918f, 0.824f, 1};
    const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(m_Item->TribeObjId());
    const bool isDown = tribe == nullptr || tribe->IsDie();
    Utils::SetShown(m_Skull, isDown);
    Utils::SetShown(m_Head, !isDown);
    const bool isTalking = m_Item->TalkRoot && m_Item->TalkRoot->IsActiveSelf();
    Utils::SetShown(m_Plain, !isTalking);
    // Bar and ground take the same colour, so the row becomes one plain field behind the words.
    if (isTalking)
        return Show(0, 0, CREAM, CREAM);
    if (!isDown) {
        // At least 1, so that a band without room doesn't divide by zero.
        const int32_t room = std::max(tribe->GetMaxMercenryCount(), 1),
                      count = tribe->GetAliveMercenryCount();
        // The last member turns the row red: 1 of 5 gives a fifth of the bar in RED on DARK_RED.
        const bool isLast = count <= 1;
        return Show(static_cast<float>(count) / static_cast<float>(room), count, isLast ? RED : BLUE,
                    isLast ? DARK_RED : DARK);
    }
    for (const Obj_Grave* grave : ObjRange<Obj_Grave>()) {
        // For the fallen the number means seconds left to raise him, no longer members.
        if (tribe != nullptr && grave->OwnerObjID() == tribe->ObjID())
            return Show(grave->CurPercent(), grave->SecondsLeft(), GREEN, DARK);
    }
    Show(0, 0, GREEN, DARK); // he is out
}

} // namespace client
