/*
 * Gives each tribe its own set of floating widgets, kept in m_Tips by object id, and moves that
 * set every frame to where the tribe is seen. UpdateForPlayer drives it: it has TipsOf build a
 * missing set, places its root, lets texts and emotions run out, and refreshes the rest only for
 * tribes in view. The event handlers merely add to sets that exist already, so an event for a
 * tribe without one is dropped. Start has to run before the first UpdateForPlayer, because the
 * kind of battle decides what goes into a set when it is built.
 */
#include "hud/overhead/tribe_tips.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_range.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_emotion.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "engine/assets/resource_manager.h"
#include "event/event_define.h"
#include "hud/overhead/words_room.h"
#include "hud/shown_place.h"
#include "show/side_look.h"
#include "ui/toolkit/ui_layout.h"
#include "ui/widgets/keep_clear.h"

namespace client {

CLIENT_COMPONENT_FIELDS(TribeTips, m_BodyItemTipItem, m_EmotionItem, m_VoiceNode, m_CoinScoreItem,
                        m_CampsiteItem, m_HpItemRes, m_ExpItemRes)

void TribeTips::Awake() {
    // The originals serve only to be copied, so they stay hidden, and whoever copies one switches
    // the copy on when it should show.
    for (Node* original :
         {m_BodyItemTipItem.Get(), m_EmotionItem.Get(), m_VoiceNode.Get(), m_CoinScoreItem.Get(),
          m_CampsiteItem.Get(), m_HpItemRes.Get(), m_ExpItemRes.Get()})
        original->SetActive(false);
    Listen();
}

void TribeTips::Start() {
    m_IsCoinMode = CombatUtil::GetCoinCombatLogic() != nullptr;
}

void TribeTips::Listen() {
    m_Listening.To<&TribeTips::OnShowBodyTip>(CCEventDefine::UI_BodyTip, this);
    m_Listening.To<&TribeTips::OnShowEmotion>(CCEventDefine::UI_Emotion, this);
}

// Builds the set at the first call for a tribe and returns the same one from then on; root tells
// whether that has happened. The reference stays valid while sets for other tribes are added,
// since a map doesn't move its entries.
TribeTips::Tips& TribeTips::TipsOf(const Obj_Tribe& tribe) {
    Tips& tips = m_Tips[tribe.ObjID()];
    if (tips.root)
        return tips;
    tips.root = Node::Create("Tribe", GetNode());
    tips.root->SetLayer(GetNode()->Layer());
    // Tribes of the AI get neither emotion nor voice, so both pointers have to be tested before
    // use.
    if (!tribe.IsAI()) {
        tips.emotion = Node::Copy(m_EmotionItem.Get(), tips.root);
        tips.voice.item = Node::Copy(m_VoiceNode.Get(), tips.root);
    }
    if (m_IsCoinMode)
        AddCoinScore(tribe, tips.coinScore, tips.root);
    return tips;
}

void TribeTips::UpdateForPlayer(WordsRoom& room) {
    // The names of the last pass are forgotten except the player's own, so that tribes handled
    // before his already keep clear of it.
    m_Names.assign(1, m_OwnName);
    for (const Obj_Tribe* each : ObjRange<Obj_Tribe>()) {
        const Obj_Tribe& tribe = *each;
        Tips& tips = TipsOf(tribe);
        const bool isSeen = CanViewInScene(tribe) && tribe.Visible();
        SetShown(*tips.root, isSeen);
        if (isSeen)
            PlaceOver(*tips.root, ShownPlace(tribe), 0);
        // Texts and emotions grow older out of sight, too, so that none waits to be played when
        // the tribe comes back into view.
        UpdateBodyTips(tips.bodyTips);
        // The time is only lowered while above zero, so the emotion is switched off once, in the
        // frame that crosses zero.
        if (tips.emotion && tips.emotionTime > 0 && (tips.emotionTime -= Clock::DeltaTime()) <= 0)
            tips.emotion->SetActive(false);
        // A tribe out of view doesn't reach MakeRoom, so its name pushes no other aside.
        if (!isSeen)
            continue;
        if (tips.coinScore.item)
            UpdateCoinScore(tribe, tips.coinScore, room);
        else
            UpdateCampsite(tribe, tips);
        // This comes after the coin score, since the voice stands relative to the name that
        // MakeRoom has just moved.
        if (tips.voice.item)
            UpdateVoice(tips, tribe.IsSpeaking() && !tribe.IsDie());
    }
}

// ---- short texts

void TribeTips::OnShowBodyTip(Events::BodyTip event) {
    const Obj_Tribe* tribe = ObjManager::Instance().FindTribeObjInScene(event.ObjId);
    const auto found = m_Tips.find(event.ObjId);
    if (tribe == nullptr || found == m_Tips.end() || !CanViewInScene(*tribe) || !tribe->Visible())
        return;
    std::deque<BodyTip>& tips = found->second.bodyTips;
    // Each older text aims one step higher, and the new one takes the first step. With a step of
    // 30, three texts end at 90, 60 and 30, oldest first.
    for (BodyTip& tip : tips)
        tip.height += GlobalConfig::BodyTipDeltaY();
    const float fade = GlobalConfig::BodyTipAlphaTime();
    const auto most = size_t(std::max(GlobalConfig::BodyTipMaxCount(), 1));
    // With a maximum of 3, a fourth text makes the oldest fade, so four exist for a while. If a
    // fifth comes before that is over, the oldest is destroyed here at once and the next one
    // starts to fade. There are never more than the maximum and one.
    if (tips.size() > most) { // so fast that the oldest hasn't faded yet
        tips.front().item->Destroy();
        tips.pop_front();
    }
    if (tips.size() >= most) // the oldest makes room
        tips.front().life = std::min(tips.front().life, tips.front().age + fade);
    BodyTip& tip = tips.emplace_back();
    tip.item = Node::Copy(m_BodyItemTipItem.Get(), found->second.root);
    tip.item->SetActive(true);
    tip.item->GetComponentBelow<UILabel>(true)->SetText(TextHelper::GetStrDicByID(event.TextId));
    tip.height = GlobalConfig::BodyTipDeltaY();
    // The fade is the last part of the life: with 0.5 to move, 1 to stay and 0.5 to fade, the text
    // is opaque until 1.5 and gone at 2.
    tip.life = GlobalConfig::BodyTipMoveTime() + GlobalConfig::BodyTipDuration() + fade;
}

void TribeTips::UpdateBodyTips(std::deque<BodyTip>& tips) {
    // The lower bounds here and for the speed keep settings of zero from dividing by zero.
    const float delta = Clock::DeltaTime(), fade = std::max(GlobalConfig::BodyTipAlphaTime(), 0.01f);
    const float speed = GlobalConfig::BodyTipDeltaY() / std::max(GlobalConfig::BodyTipMoveTime(), 0.01f);
    for (BodyTip& tip : tips) {
        tip.age += delta;
        // A text stops at its height and climbs on when a newer one raises that.
        const float height = std::min(tip.item->LocalPosition().y + speed * delta, tip.height);
        tip.item->SetLocalPosition({0, height, 0});
        tip.item->GetComponentBelow<UILabel>(true)->SetAlpha(
            std::clamp((tip.life - tip.age) / fade, 0.0f, 1.0f));
    }
    // Looking at the front is enough, as texts are appended in order of age and only the front
    // one's life is ever cut. Removal waits until the loop above is done, because it would upset
    // that loop's iterators.
    while (!tips.empty() && tips.front().age >= tips.front().life) {
        tips.front().item->Destroy();
        tips.pop_front();
    }
}

// ---- feelings and voices

void TribeTips::OnShowEmotion(Events::Emotion event) {
    const Obj_Tribe* tribe = ObjManager::Instance().FindTribeObjInScene(event.ObjId);
    const auto found = m_Tips.find(event.ObjId);
    // Unlike with texts, Visible isn't asked: the emotion of a hidden tribe runs its time under
    // the hidden root and shows if the tribe appears before the end.
    if (tribe == nullptr || found == m_Tips.end() || !found->second.emotion || !CanViewInScene(*tribe))
        return;
    Tips& tips = found->second;
    // A new event restarts the time, it doesn't add to what is left.
    tips.emotionTime = event.Duration;
    // The picture is loaded only when the emotion differs from the last one shown here. Without a
    // table row, or if the asset is no texture, null is set.
    if (std::exchange(tips.emotionId, event.EmotionId) != event.EmotionId) {
        const Tab_Emotion* row = TableManager::GetEmotionByID(event.EmotionId, 0);
        const AssetPtr picture =
            row != nullptr ? ResourceManager::LoadResource(row->ABPath, AssetClass::ANY, AssetType::TEXTURE)
                           : nullptr;
        tips.emotion->GetComponentBelow<UITexture>(true)->SetMainTexture(
            std::dynamic_pointer_cast<Texture>(picture));
    }
    tips.emotion->SetActive(true);
}

// One dot more each second, up to three. Where his name shows, it stands above that.
void TribeTips::UpdateVoice(Tips& tips, bool isSpeaking) {
    constexpr Vector3 ABOVE{0, 64, 0};
    Voice& voice = tips.voice;
    const Node* name = tips.coinScore.item;
    voice.item->SetLocalPosition(name && name->IsActiveSelf() ? name->LocalPosition() + ABOVE : Vector3());
    // Whoever starts to speak begins a fresh count, so the first dot is due a whole second later.
    if (isSpeaking && !voice.item->IsActiveSelf()) {
        voice.time = 1;
        voice.dots = 0;
    }
    SetShown(*voice.item, isSpeaking);
    voice.time -= Clock::DeltaTime();
    if (!isSpeaking || voice.time > 0)
        return;
    voice.time = 1;
    // The count runs 1, 2, 3, 0, so a second without dots follows the third.
    voice.dots = (voice.dots + 1) % 4;
    voice.item->GetComponentBelow<UILabel>()->SetText(std::string(size_t(voice.dots), '.'));
}

// ---- camps

void TribeTips::UpdateCampsite(const Obj_Tribe& tribe, Tips& tips) const {
    const CampsiteLogic* logic = tribe.ObjCampsiteLogic();
    const bool isShown = logic != nullptr && !tribe.IsDie() && logic->IsOnCampsite() && logic->IsIdle();
    Campsite& camp = tips.campsite;
    // The copy is made when the tribe first rests at a camp, and its parts are looked up and
    // coloured only then. Later frames just show or hide it.
    if (isShown && !camp.item) {
        camp.item = Node::Copy(m_CampsiteItem.Get(), tips.root);
        camp.hpLabel = camp.item->Find("HpSp/HpLbl")->GetComponent<UILabel>();
        camp.percent = camp.item->Find("Tip");
        camp.secondLabel = camp.item->Find("Tip/Second")->GetComponent<UILabel>();
        camp.percentSprite = camp.item->Find("Tip/Percent")->GetComponent<UISprite>();
        camp.percentSprite->SetColor(SideLook::ColorOf(tribe.GetForceType(), tribe.GetTeamType()));
    }
    if (camp.item)
        SetShown(*camp.item, isShown);
    if (!isShown)
        return;
    const AttrValue count = tribe.GetAttrValue(AttrType::MERCOUNT);
    camp.hpLabel->SetText(std::to_string(count.Value()) + "/" + std::to_string(count.Max()));
    const bool isHealing = !tribe.ObjAttrLogic()->IsFullBlood() && logic->GetLastTime() > 0; // it eats
    SetShown(*camp.percent, isHealing);
    if (!isHealing)
        return;
    camp.percentSprite->SetFillAmount(logic->GetRecoverProgress());
    // Rounding to whole tenths first keeps both digits consistent: 3.26 gives 33 and so "3.3", and
    // 2.97 gives 30 and "3.0".
    const auto tenths = int32_t(std::lround(std::max(logic->GetLastTime().single(), 0.0f) * 10));
    camp.secondLabel->SetText(std::to_string(tenths / 10) + "." + std::to_string(tenths % 10));
}

// ---- coin battles

std::vector<Ref<UISprite>> TribeTips::FillRow(UIGrid& grid, Node* cell, int32_t count,
                                              std::string_view part) {
    std::vector<Ref<UISprite>> sprites;
    const int32_t width = GlobalConfig::GetTribeHpWidth(count);
    // Cells overlap by 2 and their fill is 4 narrower than they are: a width of 20 puts them 18
    // apart with fills of 16.
    grid.m_CellWidth = float(width - 2);
    for (int32_t i = 0; i < count; ++i) {
        Node* copy = Node::Copy(cell, grid.GetNode());
        copy->SetActive(true);
        if (auto* widget = copy->GetComponent<UIWidget>())
            widget->SetWidth(width);
        sprites.push_back(copy->Find(part)->GetComponent<UISprite>());
        sprites.back()->SetWidth(width - 4);
    }
    grid.Reposition();
    return sprites;
}

void TribeTips::AddCoinScore(const Obj_Tribe& tribe, CoinScore& score, Node* root) const {
    score.item = Node::Copy(m_CoinScoreItem.Get(), root);
    // At least one cell is made. The count is kept in room, by which UpdateCoinScore notices that
    // the rows no longer fit.
    const int32_t count = std::max(tribe.GetMaxMercenryCount(), 1);
    score.room = count;
    auto& hpGrid = *score.item->Find("Info/HpGrid")->GetComponent<UIGrid>();
    score.hp = FillRow(hpGrid, m_HpItemRes, count, "Hp");
    score.exp =
        FillRow(*score.item->Find("Info/ExpGrid")->GetComponent<UIGrid>(), m_ExpItemRes, count, "Exp");
    const Color color = SideLook::ColorOf(tribe.GetForceType(), tribe.GetTeamType());
    // For three cells hp holds them as 1, 2, 3 and shield as 3, 2, 1, so Spread can fill both rows
    // with the same sum.
    for (UISprite* sprite : score.hp) {
        sprite->SetColor(color);
        // The shield takes the row's end, from the last cell on.
        score.shield.insert(score.shield.begin(),
                            sprite->GetNode()->Parent()->Find("Shield")->GetComponent<UISprite>());
    }
}

// Shares a part of the whole row among its cells: 0.625 of four cells is 2.5, which fills them
// with 1, 1, 0.5 and 0.
static void Spread(const std::vector<Ref<UISprite>>& row, float part) {
    const auto count = float(row.size());
    for (size_t i = 0; i < row.size(); ++i)
        row[i]->SetFillAmount(std::clamp(part * count - float(i), 0.0f, 1.0f));
}

// Names glide aside from what lies at the screen's edges and from each other, the player's own first of all.
// Where one would stand too far from its tribe, it fades.
WidgetBounds TribeTips::MakeRoom(Node& name, bool isOwn) {
    constexpr float SPEED = 10, FAR = 150, FADE = 50;
    const auto& frame = *name.GetComponentBelow<UISprite>(true);
    const Vector2 size = Vector2{float(frame.Width()), float(frame.Height())} / 2;
    const Vector3 above = name.Find("Info")->LocalPosition() + frame.GetNode()->LocalPosition();
    // This is where the middle of the frame would be without any shift. The shift wanted is way,
    // the one reached so far is now.
    const Vector3 place = name.Parent()->LocalPosition() + above;
    const Vector3 now = name.LocalPosition(); // once above another or below it, it stays there
    const Vector2 aside =
        KeepClear::WayFrom({{place.x - size.x, place.y - size.y}, {place.x + size.x, place.y + size.y}});
    Vector3 way{aside.x, aside.y, 0};
    for (const Vector3& other : m_Names) {
        const Vector3 apart = place + way - other;
        // Moves the name exactly one frame height away from the other. With a height of 40 and the
        // name 10 above, it goes up by 30; if it was already shifted down, it goes down by 50
        // instead, so it doesn't jump from side to side.
        if (!isOwn && std::abs(apart.x) < size.x * 2 && std::abs(apart.y) < size.y * 2)
            way.y += std::copysign(size.y * 2, std::abs(now.y) > 1 ? now.y : apart.y) - apart.y;
    }
    if (isOwn)
        m_OwnName = place + way;
    // What counts for the others is where the name is going, not where it is on its way there.
    m_Names.push_back(place + way);
    // In a frame of 0.02 seconds it covers a fifth of the remaining way; the limit of 1 keeps a
    // long frame from overshooting.
    name.SetLocalPosition(Lerp(now, way, std::min(Clock::DeltaTime() * SPEED, 1.0f)));
    // Only the sideways shift fades it: opaque up to 150, half at 175, gone from 200 on.
    name.GetComponent<UIWidget>()->SetAlpha(std::clamp((FAR + FADE - std::abs(way.x)) / FADE, 0.0f, 1.0f));
    const Vector3 middle = place + name.LocalPosition();
    return {{middle.x - size.x, middle.y - size.y}, {middle.x + size.x, middle.y + size.y}};
}

void TribeTips::UpdateCoinScore(const Obj_Tribe& tribe, CoinScore& score, WordsRoom& room) {
    if (score.room != std::max(tribe.GetMaxMercenryCount(), 1)) { // there is room for more of them
        score.item->Destroy();
        Node* root = score.item->Parent();
        // AddCoinScore inserts into the shield row without clearing it, so the old sprites have to
        // go first.
        score = {};
        AddCoinScore(tribe, score, root);
    }
    SetShown(*score.item,
             !tribe.IsDie() && CombatUtil::IsStatusOpen()); // before, the count stands there
    // The name's present bounds go to the room, where WayOverNames lifts words above them.
    room.KeepName(MakeRoom(*score.item, tribe.GetForceType() == ForceType::OWN));
    const float hp = tribe.ObjAttrLogic()->CurHpPercent().single();
    // A shield shows only at full health and then takes its share from the health row. At 0.25 of
    // four cells, health fills the first three and the shield the last.
    const float shield = hp >= 1 ? tribe.ObjAttrLogic()->CurShieldPercent().single() : 0;
    Spread(score.hp, hp - shield);
    Spread(score.shield, shield);
    // The last cell shows the progress, those before it are full.
    for (UISprite* sprite : score.exp)
        sprite->SetFillAmount(sprite == score.exp.back() ? tribe.CurExpPercent().single() : 1);
    score.item->Find("Info/Name")->GetComponent<UILabel>()->SetText(tribe.GetBaseAttr().m_CharName);
    score.item->Find("Info/Money")->GetComponent<UILabel>()->SetText(std::to_string(tribe.CurCoinNum()));
    const int32_t rank = CombatManager::Instance().PlayerCombatDataContainer().GetPlayerRank(tribe.Guid());
    Node* crown = score.item->Find("Info/Crown");
    SetShown(*crown, rank >= 1 && rank <= 3);
    if (crown->IsActiveSelf())
        crown->GetComponent<UISprite>()->SetSpriteName("crown_" + std::to_string(rank));
}

} // namespace client
