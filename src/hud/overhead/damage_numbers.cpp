/*
 * Shows how much damage a blow did, for blows that the main player deals or suffers. Both damage
 * events end in SetHurtItem, which either adds to a number that has only just appeared or takes a
 * copy from one of two pools, critical hits having their own. Update then ages each number, keeps
 * it over the spot where the blow fell and gives its copy back after SHOW_TIME.
 */
#include "hud/overhead/damage_numbers.h"

#include "battle/objects/obj_character.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "core/clock.h"
#include "engine/animation/tweener.h"
#include "event/event_define.h"
#include "event/lockstep_view.h"
#include "hud/shown_place.h"
#include "ui/toolkit/ui_label.h"
#include "ui/widgets/keep_clear.h"

namespace client {

CLIENT_COMPONENT_FIELDS(DamageNumbers, m_HurtItem, m_CritHurtItem)

namespace {

constexpr float SHOW_TIME = 1;       // seconds
constexpr float ONE_BLOW = 0.1f;     // what falls within it adds up
constexpr float WORLD_HEIGHT = 2.5f; // over the ground
constexpr Color DEALT{1, 0.95f, 0.8f, 1}, SUFFERED{1, 0.35f, 0.3f, 1};

// Clear of the counters at the screen's edges, also as it rises.
void Place(Node& number, const Vector3& place) {
    // The box reaches further up than down, which leaves room for the rise. A number at (0, 0)
    // claims (-60, -22) to (60, 78), and the whole of it is pushed aside if that isn't free.
    constexpr float WIDTH = 120, BELOW = 22, ABOVE = 78; // in the interface's units
    PlaceOver(number, place, WORLD_HEIGHT);
    const Vector3 middle = number.LocalPosition();
    const Vector2 aside = KeepClear::WayFrom(
        {{middle.x - WIDTH / 2, middle.y - BELOW}, {middle.x + WIDTH / 2, middle.y + ABOVE}});
    number.SetLocalPosition({middle.x + aside.x, middle.y + aside.y, 0});
}

} // namespace

void DamageNumbers::Awake() {
    m_Hurts = CopyPool(m_HurtItem, GetNode());
    m_CritHurts = CopyPool(m_CritHurtItem, GetNode());
    Listen();
}

void DamageNumbers::Listen() {
    m_Listening.To<&DamageNumbers::OnTribeDamage>(CCEventDefine::CombatDamage, this);
    m_Listening.To<&DamageNumbers::OnNpcDamage>(CCEventDefine::CombatCutHp, this);
}

void DamageNumbers::OnTribeDamage(const Events::TribeDamage& damage) {
    SetHurtItem(damage.AttackerObjId, damage.ObjId, damage.Damage, false);
}

void DamageNumbers::OnNpcDamage(const Events::NpcDamage& damage) {
    SetHurtItem(damage.AttackerObjId, damage.NpcObjId, damage.Damage, damage.IsCrit);
}

// Blows between others, amounts under 1, replays and victims out of view leave no number.
void DamageNumbers::SetHurtItem(int32_t attackerId, int32_t objId, int32_t damage, bool isCrit) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr || damage < 1 || LockstepView::Get().IsOnReplaying() ||
        (attackerId != player->ObjID() && objId != player->ObjID()))
        return;
    const auto* hurt = ObjManager::Instance().Find<Obj_Character>(objId);
    if (hurt == nullptr || !CanViewInScene(*hurt))
        return;
    // The time runs from the first blow and isn't reset by later ones. 30 at 0 s and 20 at 0.05 s
    // show as 50, while a blow at 0.12 s starts a new number.
    const auto same = std::ranges::find_if(m_Shown, [&](const Number& number) {
        return number.objId == objId && number.isCrit == isCrit && number.time < ONE_BLOW;
    });
    const bool isNew = same == m_Shown.end();
    Number& number = isNew ? m_Shown.emplace_back() : *same;
    if (isNew) {
        number = {(isCrit ? m_CritHurts : m_Hurts).Take(), objId, 0, isCrit, ShownPlace(*hurt)};
        Tweener::ReplayAll(*number.item, true); // all may be hidden
        Place(*number.item, number.place);
    }
    number.damage += damage;
    auto* label = number.item->GetComponentBelow<UILabel>(true);
    label->SetText(std::to_string(number.damage));
    Color color = objId == player->ObjID() ? SUFFERED : DEALT;
    // The tween fades the label through its alpha, so a blow that is added keeps the present one;
    // the constants' own alpha of 1 would undo the fade.
    color.a = label->Alpha();
    label->SetColor(color);
}

void DamageNumbers::Update() {
    std::erase_if(m_Shown, [&](Number& number) {
        number.time += Clock::DeltaTime();
        // Placed anew each frame, since the camera may move while the place in the world stays.
        if (number.time < SHOW_TIME) {
            Place(*number.item, number.place);
            return false;
        }
        (number.isCrit ? m_CritHurts : m_Hurts).GiveBack(number.item);
        return true;
    });
}

} // namespace client
