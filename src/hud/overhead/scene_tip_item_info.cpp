/*
 * Runs the tip over a thing that can be opened: a sprite filled by progress, the words of who
 * opens it, and details that slide in and out. Init ties it to its owner, UpdateUI then keeps
 * place, progress and words current, and ShowTip and CloseTip move the details. The altar and
 * weapon variants supply the texts through GetOpenTextId, UpdateOpenText and FillDetails. m_IsIn
 * tells which way the details last went, m_Room where they are to stand relative to the tip, and
 * m_Waiting holds details that came while the node was inactive.
 */
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/world/obj_helper.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_altar_drop_data.h"
#include "config/tables/tab_obj_talent_card_item_base_attr.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/tab_talent_card_level.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "core/utils_hex.h"
#include "engine/animation/tweener.h"
#include "hud/overhead/object_tips.h"
#include "hud/overhead/words_room.h"
#include "hud/shown_place.h"
#include "ui/toolkit/ui_root.h"
#include "ui/widgets/keep_clear.h"

#include <limits>
#include <set>

namespace client {

CLIENT_COMPONENT_FIELDS(SceneTipItemInfo, m_PercentSprite, m_PercentBase, m_OpenLabel, m_NameLabel,
                        m_DescLabel, m_IconSprite, m_TipRoot, m_TipRoom)
CLIENT_COMPONENT_FIELDS(SceneTipAltarInfo, m_ResIconSprite, m_RequireNumLabel, m_TipLabel)
CLIENT_COMPONENT_FIELDS(SceneTipWeaponInfo, m_LvLabel, m_LvTipSprite)

namespace {

constexpr Color WHITE{1, 1, 1, 1}, RED{1, 0.54f, 0.45f, 1}, BLACK{0, 0, 0, 1};

// Fading is the tweens' business.
void Tint(UILabel& label, Color color) {
    // The given colour's own alpha is dropped: WHITE on a label at 0.3 becomes {1, 1, 1, 0.3}, so
    // a fade under way doesn't jump.
    color.a = label.Alpha();
    label.SetColor(color);
}

// How much of the second the first one covers.
float Covered(const WidgetBounds& by, const WidgetBounds& area) {
    const float width = std::min(by.high.x, area.high.x) - std::max(by.low.x, area.low.x);
    const float height = std::min(by.high.y, area.high.y) - std::max(by.low.y, area.low.y);
    // Each side is cut off at 0 by itself. Areas apart in both directions, say by -3 and -2, would
    // otherwise multiply to a cover of 6.
    return std::max(width, 0.0f) * std::max(height, 0.0f);
}

// As long as all weapons have the same one, a level tells nothing.
bool HaveWeaponsLevels() {
    std::set<int32_t> levels;
    // The first row stands for each id, so no id may have an empty list.
    for (const auto& [id, rows] : TableManager::GetObjTalentCardItemBaseAttr())
        levels.insert(rows[0]->WeaponLv);
    return levels.size() > 1;
}

// Whoever has it knows what it does. The one in his hand is as new afterwards, and no better than this one.
int32_t WhatItBrings(const Tab_ObjTalentCardItemBaseAttr& item, const Tab_TalentCard& card) {
    const TalentLogic* talents = TalentLogic::OfPlayer();
    if (talents == nullptr || !talents->HasWeapon(card.Id))
        return card.Desc;
    // An own level read as 1 beats an item of level 1, but not one of level 2.
    if (talents->GetTalentCardLv(card.Id) >= item.TalentCardLv) // these count from 1
        return TextId::YOURS_IS_BETTER;
    return talents->GetCurEquipedTalentCardId() == card.Id ? TextId::READIES_YOURS : TextId::NOTHING_NEW;
}

} // namespace

void SceneTipItemInfo::Awake() {
    for (Tweener* tween : m_TipRoot->GetComponentsBelow<Tweener>(true))
        m_Tweeners.push_back(tween);
}

void SceneTipItemInfo::OnEnable() {
    // The tweens go back to their start before waiting details are shown. The other way round,
    // OnShowTip would have set m_IsIn and this reset would be skipped.
    if (!m_IsIn) { // it may have gone out of sight while it was sliding out
        for (Tweener* tween : m_Tweeners) {
            tween->Rest();
            tween->Sample(0, true);
        }
    }
    if (const auto waiting = std::exchange(m_Waiting, std::nullopt))
        OnShowTip(*waiting);
}

void SceneTipItemInfo::Init(Obj_Openable& owner) {
    m_Owner = AnyRef(&owner);
    // Without a last text the next UpdateUI sets sprite and words anew, even if the new owner has
    // the same ones. Details still waiting belonged to the former owner.
    m_LastText.reset();
    m_Waiting.reset();
}

Obj_Openable* SceneTipItemInfo::Owner() const {
    // The cast holds because Init stores an Obj_Openable. UpdateUI checks for null first, and
    // FindRoom, reached through it, relies on that.
    return static_cast<Obj_Openable*>(m_Owner.Get());
}

void SceneTipItemInfo::UpdateUI(WordsRoom& room) {
    const Obj_Openable* owner = Owner();
    if (owner == nullptr)
        return;
    // Placing and lifting come before MakeRoom, since FindRoom measures from the node's position.
    PlaceOver(*GetNode(), ShownPlace(*owner), owner->ProgressHeight());
    room.Lift(*GetNode());
    MakeRoom();
    m_PercentSprite->SetFillAmount(owner->GetProgress());
    const InteractiveType opener = owner->OpenType();
    SetShown(*m_PercentBase, owner->GetProgress() > 0);
    const std::pair text(GetOpenTextId(), opener);
    // An empty m_LastText differs from any text, so the first pass gets through as well. After
    // that, sprite and words are set only when the text or the opener changes.
    if (m_LastText != text)
        ShowOpener(text.first, opener);
    m_LastText = text;
    constexpr float WORDS_HEIGHT = -36; // in the interface's units
    WordsRoom::KeepAside(*m_OpenLabel, WORDS_HEIGHT);
    room.Show(*m_OpenLabel, ShownPlace(*owner), opener == InteractiveType::AT_SELF);
}

// Above, below or beside the thing or the player's band, on the screen and clear of what lies at its edges:
// where the details cover neither the thing's own words nor the band, or as little of them as can be, and
// from there as near as possible. Once they stand somewhere, they stay for a slightly better place.
Vector2 SceneTipItemInfo::FindRoom() const {
    constexpr float TOP = 112, EDGE = 16, GAP = 8;     // in the interface's units, as are the next
    constexpr float WORDS = 112, RING = 28, FOOT = 40; // half as wide, high over its mark, below its middle
    constexpr float STAY = 0.2f;
    const auto* frame = m_TipRoot->GetComponent<UIWidget>();
    const Vector2 size = Vector2{float(frame->Width()), float(frame->Height())} / 2,
                  room = size + Vector2{GAP, GAP};
    // The farthest the middle may go from the screen's middle. With a frame of 300 by 120 on a
    // screen of 1280 by 720 that is 474 and 284. The clamp below lowers the top to 284 + 16 - 112
    // = 188, so the upper edge stays 112 under the screen's. The frame has to fit within these
    // margins, as std::clamp needs its bounds in order.
    const Vector2 half = UIRoot::ActiveSizeOf(GetNode()) / 2 - size - Vector2{EDGE, EDGE};
    const Vector2 mark{GetNode()->LocalPosition().x, GetNode()->LocalPosition().y};
    const Node& panel = *GetNode()->Parent();
    const float foot = panel.WorldToLocal().Point(Utils::WorldPosToUIPos(ShownPlace(*Owner()))).y - FOOT;
    const WidgetBounds thing{{mark.x - WORDS, foot}, {mark.x + WORDS, mark.y + RING}}, band = OwnBand(panel);

    Vector2 best;
    float least = std::numeric_limits<float>::max();
    // Five heights by five columns are tried. As room is half the frame plus GAP, a place above
    // the thing leaves 8 between the two. On equal cost the earlier place wins.
    for (const float y :
         {thing.high.y + room.y, thing.low.y - room.y, mark.y, band.high.y + room.y, band.low.y - room.y}) {
        for (const float x : {mark.x, thing.low.x - room.x, thing.high.x + room.x, band.low.x - room.x,
                              band.high.x + room.x}) {
            Vector2 middle{std::clamp(x, -half.x, half.x), std::clamp(y, -half.y, half.y + EDGE - TOP)};
            // Cost and cover are taken after this push, so they judge the place where the details
            // would really stand.
            middle = middle + KeepClear::WayFrom({middle - size, middle + size});
            const WidgetBounds tip{middle - size, middle + size};
            // Distance is weighed against covered area: 800 square units of the thing cost as much
            // as 100 of distance, the same area of the band only 20. Moving 50 away from the last
            // room adds 10. That is measured relative to the mark, so following a moving thing
            // costs nothing.
            const float cost = Distance(middle, mark) + Covered(tip, thing) / 8 + Covered(tip, band) / 40 +
                               (m_Room ? Distance(middle - mark, *m_Room) * STAY : 0);
            if (cost < least) {
                least = cost;
                best = middle - mark;
            }
        }
    }
    return best;
}

void SceneTipItemInfo::MakeRoom() {
    constexpr float SPEED = 10;
    if (!m_IsIn)
        return;
    const Vector2 room = FindRoom();
    const Vector3 now = m_TipRoom->LocalPosition();
    // The slide ends at the tween's m_To, so its height is taken off here: for a room at 150 and
    // an m_To.y of 90, m_TipRoom goes to 60.
    const Vector3 way{room.x, room.y - m_TipRoot->GetComponent<TweenPosition>()->m_To.y, 0};
    // At 0.02 seconds a frame, a fifth of the remaining way is covered. The cap keeps a long frame
    // from overshooting. Without an earlier room the details go there at once.
    m_TipRoom->SetLocalPosition(m_Room ? Lerp(now, way, std::min(Clock::DeltaTime() * SPEED, 1.0f)) : way);
    // Set last, as both FindRoom and the line above need the former value. It holds the goal, not
    // the place reached so far.
    m_Room = room;
}

void SceneTipItemInfo::ShowOpener(int32_t textId, InteractiveType opener) {
    m_PercentSprite->SetSpriteName(opener == InteractiveType::AT_ENEMY    ? "altar_percent_red"
                                   : opener == InteractiveType::AT_FRIEND ? "altar_percent_blue"
                                   : opener == InteractiveType::AT_SELF   ? "altar_percent"
                                                                          : "");
    UpdateOpenText(textId, opener);
}

void SceneTipItemInfo::UpdateOpenText(int32_t textId, InteractiveType) {
    m_OpenLabel->SetText(TextHelper::GetStrDicByID(textId));
}

void SceneTipItemInfo::ShowTip(const Details& details) {
    // While the node is inactive only the latest details are kept, for OnEnable to show. CloseTip
    // drops them, so a tip closed meanwhile doesn't open later.
    if (GetNode()->IsActive())
        OnShowTip(details);
    else
        m_Waiting = details;
}

void SceneTipItemInfo::CloseTip() {
    m_Waiting.reset();
    Slide(false);
}

void SceneTipItemInfo::OnShowTip(const Details& details) {
    FillDetails(details);
    Slide(true);
}

void SceneTipItemInfo::Slide(bool isIn) {
    // Only the change from out to in forgets the room; new details while they are in keep it. On
    // the way out the exchange isn't reached, hence the assignment below.
    if (isIn && !std::exchange(m_IsIn, isIn))
        m_Room.reset(); // they appear where they are to stand
    m_IsIn = isIn;
    for (Tweener* tween : m_Tweeners)
        tween->Play(isIn);
}

// ---- altars

int32_t SceneTipAltarInfo::GetOpenTextId() const {
    return static_cast<const Obj_Altar*>(Owner())->OpenTextId();
}

// Who can't have it reads why; others read that he can't.
void SceneTipAltarInfo::UpdateOpenText(int32_t textId, InteractiveType openType) {
    Color outline = BLACK;
    // The text id alone marks a refusal. AT_SELF keeps the reason in its own colour, AT_NONE keeps
    // it with the black outline, and any other opener gets the general text instead.
    if (textId == GlobalConfig::AltarCanNotOpenTipId() || textId == GlobalConfig::AltarAlreadyHaveTipId() ||
        textId == GlobalConfig::AltarLimitTipId()) {
        if (openType == InteractiveType::AT_SELF)
            outline = Utils::GetColorForHex(GlobalConfig::SelfAltarCanNotOpenColor());
        else if (openType != InteractiveType::AT_NONE) {
            textId = GlobalConfig::AltarOtherCanNotOpenTipId();
            outline = Utils::GetColorForHex(openType == InteractiveType::AT_ENEMY
                                                ? GlobalConfig::EnemyAltarCanNotOpenColor()
                                                : GlobalConfig::FriendAltarCanNotOpenColor());
        }
    }
    m_OpenLabel->SetEffect(UITextEffect::OUTLINE, outline);
    m_OpenLabel->SetText(TextHelper::GetStrDicByID(textId));
}

void SceneTipAltarInfo::FillDetails(const Details& details) {
    const Tab_AltarDropData* row = TableManager::GetAltarDropDataByID(details.rowId, 0);
    if (row == nullptr)
        return;
    m_IconSprite->SetSpriteName(row->Icon);
    m_NameLabel->SetText(TextHelper::GetStrDicByID(row->TipNameId));
    Tint(*m_NameLabel, row->AltarColor != 0 ? GlobalConfig::GetTalentSlotColor(row->AltarColor)
                                            : GlobalConfig::DefaultAltarColor());
    m_DescLabel->SetText(TextHelper::GetStrDicByID(row->TipTextId));
    // Only having it already or being at the limit counts as a refusal. If it can't be opened for
    // another reason, the price is shown in RED, such as "x30". Where both hold, having it decides
    // the text.
    const bool isRefused = !details.canOpen && (details.isHave || details.isOverLimit);
    SetShown(*m_TipLabel->GetNode(), isRefused);
    SetShown(*m_ResIconSprite->GetNode(), !isRefused);
    if (isRefused) {
        m_TipLabel->SetText(
            TextHelper::GetStrDicByID(details.isHave ? TextId::HAS_BLESSING : TextId::BLESSING_AT_MOST));
        Tint(*m_TipLabel, Utils::GetColorForHex(GlobalConfig::AltarAlreadyHaveColor()));
        m_TipLabel->SetEffect(UITextEffect::OUTLINE,
                              Utils::GetColorForHex(GlobalConfig::AltarAlreadyHaveOutline()));
    } else {
        m_ResIconSprite->SetSpriteName(ObjHelper::GetAltarRequireIcon(row));
        m_RequireNumLabel->SetText("x" + std::to_string(details.requireCount));
        Tint(*m_RequireNumLabel, details.canOpen ? WHITE : RED);
    }
}

// ---- weapons

int32_t SceneTipWeaponInfo::GetOpenTextId() const {
    const auto& weapon = static_cast<const Obj_TalentCardItem&>(*Owner());
    const auto* item = TableManager::GetObjTalentCardItemBaseAttrByID(weapon.BaseAttrID(), 0);
    const TalentLogic* talents = TalentLogic::OfPlayer();
    return item && talents && talents->HasWeapon(item->TalentCardId) ? TextId::HAS_IT_ALREADY
                                                                     : weapon.TipTextId();
}

void SceneTipWeaponInfo::Init(Obj_Openable& owner) {
    // Has to come first, as it sets the owner that the rest of the class casts to
    // Obj_TalentCardItem.
    SceneTipItemInfo::Init(owner);
    const auto& weapon = static_cast<const Obj_TalentCardItem&>(owner);
    const bool isTold = HaveWeaponsLevels();
    SetShown(*m_LvLabel->GetNode(), isTold);
    SetShown(*m_LvTipSprite->GetNode(), isTold);
    m_LvLabel->SetText("Lv" + std::to_string(weapon.WeaponLv()));
    const TalentLogic* talents = TalentLogic::OfPlayer();
    if (talents == nullptr)
        return;
    // The arrow compares with the card in the slot this weapon would go to: 3 against an own 2
    // points up. Without a row for that card the sprite stays as it was.
    const TalentCard own = talents->GetTalentCardBySlot(TalentSlot(weapon.Slot()));
    const auto* row =
        TableManager::GetObjTalentCardItemBaseAttrByID(TalentLogic::GetTalentCardAttrIdByTalentCard(own), 0);
    if (row != nullptr)
        m_LvTipSprite->SetSpriteName(weapon.WeaponLv() > row->WeaponLv   ? "up_arrow_icon"
                                     : weapon.WeaponLv() < row->WeaponLv ? "down_arrow_icon"
                                                                         : "equality_icon");
}

void SceneTipWeaponInfo::FillDetails(const Details& details) {
    const auto* item = TableManager::GetObjTalentCardItemBaseAttrByID(details.rowId, 0);
    const auto* card = item != nullptr ? TableManager::GetTalentCardByID(item->TalentCardId, 0) : nullptr;
    SetShown(*m_TipRoot, card != nullptr);
    // Levels count from 1 and the index from 0, so level 1 reads index 0. A missing item or card
    // also ends in a null level, so the one check below covers all three.
    const auto* level =
        card != nullptr
            ? TableManager::GetTalentCardLevelByID(card->GetLvAttrbyIndex(item->TalentCardLv - 1), 0)
            : nullptr;
    if (level == nullptr)
        return;
    m_NameLabel->SetText(TextHelper::GetStrDicByID(card->Name) +
                         (HaveWeaponsLevels() ? " Lv" + std::to_string(item->WeaponLv) : ""));
    Tint(*m_NameLabel, GlobalConfig::GetTalentSlotColor(card->TalentSlot));
    m_DescLabel->SetText(TextHelper::GetStrDicByID(WhatItBrings(*item, *card)));
    m_IconSprite->SetSpriteName(level->Icon);
}

} // namespace client
