/*
 * Turns what can be seen of a battle into one aim, one victim and one direction to walk. Think
 * gathers foes and fires, lets Decide choose the aim, and rates the things worth fetching when
 * that aim is GO. Way then makes a step out of this state, and Lead a throw. Watch has to run
 * between the looks, since Lead relies on the place and speed that it keeps. Victims and goals are
 * remembered by id and a victim is looked up again at each use, so one that has gone counts as
 * none.
 */
#include "app/touches/battle_plan.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/pick_item_logic.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/world/obj_helper.h"
#include "battle/world/obj_range.h"
#include "battle/world/obstacle_manager.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"
#include "config/rows/heap_id.h"
#include "config/rows/scene_item_id.h"
#include "config/rows/tip_id.h"
#include "config/rows/unit_id.h"
#include "config/tables/tab_altar_drop_data.h"
#include "config/tables/tab_campsite_res_consume.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "event/event_define.h"
#include "show/scene/scene_show_manager.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace client {

namespace {

constexpr float SPEED = 5; // of a tribe, in world units a second

// Worths are told in pieces of meat, since these buy everything.
constexpr float MEAT = 1, FLINT = 1.5f, SHELL = 0.05f, WINNING_SHELL = 2, HEAP = 9, REMAINS = 12, ALTAR = 7,
                WEAPON = 7;
constexpr float OPENING = 2.5f; // seconds

float WorthOf(const Obj_SceneItem& item, bool isMeatFull) {
    const int32_t id = item.BaseAttrID();
    // With a full bag meat is worth 0, and Consider drops whatever is worth nothing, so he makes
    // no detour for it.
    if (id == CombatManager::Instance().MeatItemId())
        return isMeatFull ? 0 : MEAT;
    if (id == SceneItemId::FLINT)
        return FLINT;
    return CombatUtil::GetCoinCombatLogic() ? WINNING_SHELL : SHELL;
}
float WorthOf(const Obj_Npc& beast) { // the stronger ones carry more
    return beast.MaxHp() > 500 ? 16 : beast.MaxHp() > 250 ? 11 : 7;
}
float WorthOf(const Obj_Altar& altar, const Obj_Tribe& player) {
    const bool takesFlint = altar.DropData()->RequireResType == SceneItemId::FLINT;
    // An altar that doesn't ask for flint has its price taken off 14: one that asks for 5 counts
    // as 9, and from 14 upwards it is not considered at all.
    return takesFlint ? ALTAR : 2 * ALTAR - static_cast<float>(altar.GetRequireCount(&player));
}

float Between(MyInt3 one, MyInt3 other) {
    // Measured on the ground; a difference in height doesn't count.
    Vector3 way = one.vec3() - other.vec3();
    way.y = 0;
    return Length(way);
}

float HpOf(const Obj_Tribe& tribe) {
    return static_cast<float>(tribe.ObjAttrLogic()->CurHp());
}

bool IsFoe(const Obj_Tribe& tribe, const Obj_Tribe& player) {
    return ObjHelper::IsTargetType(&player, TargetType::ENEMY, &tribe);
}

bool IsAmongLast() {
    constexpr int32_t LAST = 3;
    return CombatManager::Instance().PlayerCombatDataContainer().GetUneliminatedPlayerCount() <= LAST;
}

// Whether the screen shows it, or would.
bool IsSeen(const Obj& thing, const Obj_Tribe& player) {
    const Camera* camera = SceneShowManager::Instance().MainCamera();
    // Without a camera a box around the player stands in for the screen: less than 15 to either
    // side, and from -8 to 11 in z.
    if (camera == nullptr) {
        const Vector3 way = thing.Position().vec3() - player.Position().vec3();
        return std::abs(way.x) < 15 && way.z > -8 && way.z < 11;
    }
    const Vector3 point = camera->WorldToScreen(thing.Position().vec3());
    return point.x > 0 && point.y > 0 && point.x < static_cast<float>(Screen::Width()) &&
           point.y < static_cast<float>(Screen::Height());
}

// How far within the area that stays safe; below zero outside. The map shows it.
float Shelter(MyInt3 place) {
    // Without a safe area each place counts as deep inside, so the callers need no case of their
    // own. Otherwise, with a radius of 30, a place 28 from the centre gives 2 and one at 33 gives
    // -3.
    if (!CombatUtil::IsHaveSafeArea())
        return 1000;
    return CombatUtil::GetEndCollapseSafeAreaRadius().single() -
           Between(place, CombatUtil::GetEndCollapseSafeAreaCenterPosition());
}

// Where to go first on the way there.
Vector3 WayTo(const Obj_Tribe& player, MyInt3 goal) {
    NavPath path;
    // No path leaves the straight line, which may lead against a wall; Way turns it aside.
    if (!ObstacleManager::Instance().Mesh().FindPath(player.Position(), goal, path))
        return goal.vec3() - player.Position().vec3();
    for (const MyInt3& point : path.points) {
        const Vector3 way = point.vec3() - player.Position().vec3();
        // Points closer than this are as good as reached and would give hardly any direction. If
        // all of them are, the answer is zero and he stands.
        if (Length(way) > 0.8f)
            return way;
    }
    return {};
}

int32_t PriceOfCompanion(const Obj_Tribe& player) {
    const Tab_CampsiteResConsume* row = CampsiteLogic::OfferTo(player, CampsiteResBtnType::ADD_HPMAX);
    // No offer reads as a price of 1000 meat, so WantsCamp doesn't stop for a companion unless he
    // carries that much.
    return row ? row->ConsumeCount : 1000;
}

} // namespace

BattlePlan::BattlePlan(bool isPeaceful) : m_IsPeaceful(isPeaceful) {
    m_Listening.To<&BattlePlan::OnNotice>(CCEventDefine::ShowBattleNoticeTip, this);
}

void BattlePlan::OnNotice(int32_t messageId, ValueList) {
    // Once the notice has come it holds for as long as the plan lives; later notices don't take it
    // back.
    m_IsWornOut |= messageId == TipId::WORN_OUT;
}

bool BattlePlan::HasToStrike(const Obj_Tribe& player) const {
    constexpr int32_t PATIENCE = 8; // seconds; hit points go after 20
    // Striking from 8 seconds on leaves 12 to find somebody before hit points go. While this
    // holds, Decide ignores the stronger side and the camp, and LastRival is sought even when he
    // is hurt.
    return m_IsWornOut && !m_IsPeaceful && player.PeacefulSeconds() > PATIENCE;
}

float BattlePlan::ReachOf(const Obj_Tribe& player) {
    MyFactor least, most, distance;
    player.CheckCanSkillCoverPos(SkillIndex::SI_MAIN_WEAPON, player.Position(), least, most, distance);
    return most.single();
}

const Obj_Character* BattlePlan::Victim() const {
    // The id may outlive its object, so it is looked up each time, and a dead one counts as none.
    const Obj_Character* victim = ObjManager::Instance().Find<Obj_Character>(m_VictimId);
    return victim && !victim->IsDie() ? victim : nullptr;
}

void BattlePlan::Watch(float seconds, float habit) {
    const Obj_Character* victim = Victim();
    const int32_t victimId = victim ? victim->ObjID() : -1;
    const Vector3 place = victim ? victim->Position().vec3() : Vector3();
    // For a new victim the speed starts at zero, since the jump from the old one's place would
    // read as a huge speed. After that each step moves it by a part of the difference: with a
    // habit of 0.15, a victim that sets off at 4 reads as 0.6 after one step and 1.11 after two,
    // which smooths out jerks.
    if (std::exchange(m_WatchedId, victimId) != victimId)
        m_VictimSpeed = {};
    else if (seconds > 0)
        m_VictimSpeed += ((place - m_VictimPlace) / seconds - m_VictimSpeed) * habit;
    m_VictimPlace = place;
}

// Weapons set out from the hand that holds them. The last one is there, others still fly.
Vector3 BattlePlan::Lead(const Obj_Tribe& player) const {
    constexpr float DRAWING = 0.2f, SPEED = 17; // seconds until it flies, and its way in one
    Vector3 hand = player.Position().vec3();
    for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>()) {
        if (unit->OwnerObjID() == player.ObjID() && unit->SumSlotType() == SummonSlotType::SKILL_MAIN_WEAPON)
            hand = unit->Position().vec3();
    }
    // The flight is reckoned to where the victim is now, not to where it will be. At 8.5 away that
    // is 0.2 + 0.5 = 0.7 seconds, so a victim moving at 2 is led by 1.4.
    const float seconds = DRAWING + Distance(m_VictimPlace, hand) / SPEED;
    return m_VictimPlace + m_VictimSpeed * seconds - hand;
}

void BattlePlan::Think(const Obj_Tribe& player, float time) {
    // The order matters: Decide measures the foes that were just gathered, and clears the victim
    // when he goes, after which SeeThings may name a beast. With another aim the last goal stays
    // as it was.
    SeeFoes(player);
    Decide(player);
    if (m_Aim == Aim::GO)
        SeeThings(player, time);
}

// ---- what there is

void BattlePlan::SeeFoes(const Obj_Tribe& player) {
    m_Foes.clear();
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        if (!tribe->IsDie() && IsFoe(*tribe, player) && tribe->CanSeeMe(&player) && IsSeen(*tribe, player))
            m_Foes.push_back({tribe->ObjID(), tribe->Position(), HpOf(*tribe),
                              Between(tribe->Position(), player.Position())});
    }
    m_Fires.clear();
    // His own fires are left out; Heat would otherwise drive him away from them.
    for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>())
        if (unit->BaseAttrID() == UnitId::BURNING_GROUND && unit->OwnerObjID() != player.ObjID())
            m_Fires.push_back(unit->Position().vec3());
    // Danger, Decide and WantsCamp take the first one as the nearest, and Danger stops at the
    // first that is too far.
    std::ranges::stable_sort(m_Foes, {}, &Foe::distance);
}

float BattlePlan::Heat(Vector3 place) const {
    constexpr float RADIUS = 5;
    float heat = 0;
    // Fires add up. A place 2 from one and 4 from another has a heat of 3 + 1 = 4; from 5 on a
    // fire counts nothing.
    for (const Vector3& fire : m_Fires)
        heat += std::max(RADIUS - Distance(place, fire), 0.0f);
    return heat;
}

// Who has somebody else nearer fights him rather.
float BattlePlan::Danger() const {
    constexpr float NEAR = 13, BUSY = 0.6f;
    float danger = 0;
    for (const Foe& foe : m_Foes) {
        // The nearest foe counts at any distance, the others only within 13. As the list is
        // sorted, nobody after the first one beyond that can count.
        if (foe.distance > NEAR && &foe != &m_Foes.front())
            break;
        // Two foes of 100 hit points who stand closer to each other than to the player make a
        // danger of 60 + 60 = 120 instead of 200.
        bool isBusy = false;
        for (const Foe& other : m_Foes)
            isBusy |= &other != &foe && Between(foe.place, other.place) < foe.distance;
        danger += foe.hp * (isBusy ? BUSY : 1);
    }
    return danger;
}

void BattlePlan::Consider(const Obj_Tribe& player, const Obj& thing, float worth, float seconds, float near) {
    constexpr float FAITHFUL = 1.3f, GUARDED = 9;
    // Dropped outright: what is worth nothing, what he has given up, and what lies outside the
    // safe area or less than 2 within its edge.
    if (worth <= 0 || thing.ObjID() == m_GivenUp || Shelter(thing.Position()) < 2)
        return;
    // Each foe near the thing with more than 0.8 of his hit points cuts the worth to a fifth, so
    // two of them leave 0.04 of it.
    for (const Foe& foe : m_Foes) {
        if (Between(foe.place, thing.Position()) < GUARDED && foe.hp > HpOf(player) * 0.8f)
            worth *= 0.2f;
    }
    const float way = std::max(Between(thing.Position(), player.Position()) - near, 0.0f);
    // Worth for each second, walking included. A heap of 9 at a distance of 10.8 needs 10 / 5 +
    // 2.5 + 0.5 = 5 seconds and rates 1.8. The added half second keeps the divisor above zero for
    // what lies at his feet.
    float rate = worth / (way / SPEED + seconds + 0.5f);
    // The goal he already has gets an advantage, or he would waver between two things of about
    // equal rate.
    if (thing.ObjID() == m_Goal.objId)
        rate *= FAITHFUL;
    if (rate > m_Best.rate)
        m_Best = {thing.ObjID(), thing.Position(), rate, near};
}

// The best of all that is there, for the time it takes.
void BattlePlan::SeeThings(const Obj_Tribe& player, float time) {
    constexpr float PATIENCE = 9, AT_ONCE = 0.8f;
    const PickItemLogic* bag = player.ObjPickItemLogic();
    const bool isMeatFull = bag && bag->IsMeatFull();
    // Has to be emptied first: Consider only replaces what it beats, so an old rate would bar all
    // lesser finds.
    m_Best = {};
    for (const Obj_SceneItem* item : ObjRange<Obj_SceneItem>())
        if (IsSeen(*item, player))
            Consider(player, *item, WorthOf(*item, isMeatFull), 0, 0);
    for (const Obj_ResourceHeap* heap : ObjRange<Obj_ResourceHeap>())
        if (IsSeen(*heap, player))
            Consider(player, *heap, heap->BaseAttrID() == HeapId::HEAP ? HEAP : REMAINS, OPENING, AT_ONCE);
    // Only a weapon whose slot is still locked is worth the way.
    for (const Obj_TalentCardItem* weapon : ObjRange<Obj_TalentCardItem>())
        if (IsSeen(*weapon, player) &&
            !player.ObjTalentLogic()->GetTalentUnLockStatus(static_cast<TalentSlot>(weapon->Slot())))
            Consider(player, *weapon, WEAPON, OPENING, AT_ONCE);
    // The time for a beast is its hit points at 60 a second, so 300 take 5 seconds, and the walk
    // counts only until the weapon reaches. Beasts with 1.2 times his own hit points or more are
    // left alone.
    for (const Obj_Npc* beast : ObjRange<Obj_Npc>()) {
        constexpr float DAMAGE = 60; // in a second
        const auto hp = static_cast<float>(beast->CurHp());
        if (IsSeen(*beast, player) && beast->IsMonster() && beast->IsCanAttack() && !beast->IsDie() &&
            hp < HpOf(player) * 1.2f)
            Consider(player, *beast, WorthOf(*beast), hp / DAMAGE, ReachOf(player) * 0.8f);
    }
    for (const Obj_Altar* altar : ObjRange<Obj_Altar>()) { // the map shows all of them
        bool isHave = false, isOverLimit = false;
        if (altar->CanUse() && altar->CheckCanOpen(&player, isHave, isOverLimit))
            Consider(player, *altar, WorthOf(*altar, player), OPENING, AT_ONCE);
    }
    // Patience runs only while the best thing stays the same and the goal is 3 or more away. After
    // more than 9 seconds of that the thing is remembered as given up and taken out of m_Best, so
    // that he has no goal until the next look, when Consider passes it over. One thing at a time
    // is remembered.
    if (m_Best.objId != m_Goal.objId || Between(player.Position(), m_Goal.place) < 3)
        m_GoalSince = time;
    else if (time - m_GoalSince > PATIENCE)
        m_GivenUp = std::exchange(m_Best.objId, -1);
    m_Goal = m_Best;
    // A beast becomes the victim while he is still on his way, so Watch has learned its speed by
    // the time the weapon reaches.
    if (ObjManager::Instance().Find<Obj_Npc>(m_Goal.objId))
        m_VictimId = m_Goal.objId;
}

// The arrows at his feet show who is left, and where.
const Obj_Tribe* BattlePlan::LastRival(const Obj_Tribe& player) const {
    const Obj_Tribe* nearest = nullptr;
    constexpr float FRESH = 0.95f;
    // He seeks a rival out only when few are left, when he has to strike, or with more than 0.95
    // of his hit points.
    const bool isReady =
        IsAmongLast() || HasToStrike(player) || player.ObjAttrLogic()->CurHpPercent().single() > FRESH;
    if (m_IsPeaceful || !player.IsSensingAll() || !isReady)
        return nullptr;
    for (int32_t objId : player.ApperceiveEnemyList()) {
        const Obj_Tribe* rival = ObjManager::Instance().Find<Obj_Tribe>(objId);
        // A sensed id need not lead to a living tribe, so each is checked before it is measured.
        if (rival && !rival->IsDie() &&
            (!nearest ||
             Between(rival->Position(), player.Position()) < Between(nearest->Position(), player.Position())))
            nearest = rival;
    }
    return nearest;
}

// Now and then another place that is still safe.
MyInt3 BattlePlan::PlaceToSearch(const Obj_Tribe& player, float time) {
    constexpr float STRAY = 14; // seconds
    // A new place is chosen when the time is up, when he has arrived, or when the safe area has
    // shrunk so far that less than 3 is left around the old one.
    if (time > m_SearchUntil || Between(player.Position(), m_Search) < 3 || Shelter(m_Search) < 3) {
        m_SearchUntil = time + STRAY;
        const Vector3 centre = CombatUtil::IsHaveSafeArea()
                                   ? CombatUtil::GetEndCollapseSafeAreaCenterPosition().vec3()
                                   : Vector3();
        const float radius =
            CombatUtil::IsHaveSafeArea() ? CombatUtil::GetEndCollapseSafeAreaRadius().single() * 0.6f : 40;
        const Vector3 own = player.Position().vec3() - centre;
        // Goes on around the centre from where he stands, by about 25 along the circle: a radius
        // of 50 turns him by 0.5 radians. The cap of 1.5 takes hold below a radius of about 17,
        // where the same way would lead him too far round.
        const float angle = std::atan2(own.z, own.x) + std::min(25 / std::max(radius, 1.0f), 1.5f);
        m_Search = MyInt3(centre + Vector3{std::cos(angle), 0, std::sin(angle)} * radius);
    }
    return m_Search;
}

// ---- what to do

bool BattlePlan::WantsCamp(const Obj_Tribe& player) const {
    constexpr float QUIET = 15, QUIET_ENOUGH = 11;
    // To make camp takes more quiet than to stay: a foe at 13 prevents a new camp but doesn't end
    // one. With a single limit, a foe walking along it would make him start and stop by turns.
    const float quiet = player.IsOnCampsite() ? QUIET_ENOUGH : QUIET;
    if ((!player.IsOnCampsite() && !player.IsEnableCampsite()) || Shelter(player.Position()) < 1 ||
        (!m_Foes.empty() && m_Foes.front().distance < quiet))
        return false;
    const int32_t meat = player.GetSceneItemResNumById(CombatManager::Instance().MeatItemId());
    const float health = player.ObjAttrLogic()->CurHpPercent().single();
    // The same gap for healing: it begins below 0.8 and, once in camp, goes on up to 0.99.
    const bool canHeal = meat >= 2 && health < (player.IsOnCampsite() ? 0.99f : 0.8f);
    return canHeal || (!player.IsRedMerMaxCount() && meat >= PriceOfCompanion(player));
}

void BattlePlan::Decide(const Obj_Tribe& player) {
    constexpr float FEAR = 1.5f, HUNT = 1.2f, HIT = 1.1f; // times the weapon's reach
    constexpr float BRAVE = 0.9f, FIRM = 1.25f, LAST = 1.2f;
    // Counted in reaches: with a reach of 8, a foe at 10 is 1.25 away, close enough to flee from
    // but not to fight. Without foes it is 1000, which rules out both aims, so the first foe is
    // asked for below only when there is one.
    const float distance = m_Foes.empty() ? 1000 : m_Foes.front().distance / ReachOf(player);
    // With 100 hit points he takes on a danger of up to 90, or 108 among the last ones, but stays
    // in a fight he has begun up to 112. Without that margin he would change between fighting and
    // fleeing with each blow.
    const float courage = BRAVE * (m_Aim == Aim::FIGHT ? FIRM : IsAmongLast() ? LAST : 1);
    const bool hasToStrike = HasToStrike(player);
    const bool isWeaker = m_IsPeaceful || (HpOf(player) * courage < Danger() && !hasToStrike);
    // Flight is tested first and from further away, so a peaceful plan, which always counts as
    // weaker, never comes to fight.
    if (distance < FEAR && isWeaker)
        m_Aim = Aim::FLEE;
    else if (distance < HUNT)
        m_Aim = Aim::FIGHT;
    else
        m_Aim = !hasToStrike && WantsCamp(player) ? Aim::CAMP : Aim::GO;
    // Even in flight he strikes whoever is within 1.1 reaches, unless he is peaceful.
    const bool isHitting = m_Aim == Aim::FIGHT || (m_Aim == Aim::FLEE && distance < HIT && !m_IsPeaceful);
    m_VictimId = isHitting ? m_Foes.front().objId : -1;
}

// ---- where to go

// Tries the ways around and takes the one that ends best.
Vector3 BattlePlan::BestStep(const Obj_Tribe& player, float length,
                             const std::function<float(Vector3 place)>& score) const {
    constexpr int32_t WAYS = 16;
    const NavMesh& ground = ObstacleManager::Instance().Mesh();
    const Vector3 own = player.Position().vec3();
    Vector3 best;
    float bestScore = -1e9f;
    for (int32_t i = 0; i < WAYS; ++i) {
        const float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / WAYS;
        const Vector3 way = Vector3{std::cos(angle), 0, std::sin(angle)} * length;
        NavHit hit;
        float blocked = 0;
        Vector3 place = own + way;
        // A way that is blocked is judged by the place where it ends, and each unit lost costs 2,
        // so open ground wins over a corner with the same score.
        if (ground.Linecast(player.Position(), MyInt3(place), -1, hit)) {
            blocked = Distance(place, hit.point.vec3());
            place = hit.point.vec3();
        }
        const float value = score(place) - blocked * 2;
        if (value > bestScore) {
            bestScore = value;
            best = way;
        }
    }
    return best;
}

Vector3 BattlePlan::StepAway(const Obj_Tribe& player) const {
    return BestStep(player, 6, [&](Vector3 place) {
        // Shelter counts only up to 3, so beyond that the foes decide and not the way to the
        // centre. A foe at 5 costs 60 / 6 = 10 and one at 11 costs 5, so the nearest weighs by far
        // the most.
        float score = std::min(Shelter(MyInt3(place)), 3.0f) * 3 - Heat(place) * 4;
        for (const Foe& foe : m_Foes)
            score -= 60 / (Distance(place, foe.place.vec3()) + 1);
        return score;
    });
}

// Around the victim, as far away as the weapon reaches, since what flies is aimed at where one was.
Vector3 BattlePlan::StepInFight(const Obj_Tribe& player, float time) {
    const Obj_Character* victim = Victim();
    if (victim == nullptr)
        return {};
    // One side lasts 1.9 seconds and the other 1.3, so he sways but still moves on around the
    // victim.
    if (time > m_NextSide) {
        m_Side = -m_Side;
        m_NextSide = time + (m_Side > 0 ? 1.9f : 1.3f);
    }
    const Vector3 own = player.Position().vec3(), other = victim->Position().vec3();
    // A right angle to the line between the two; m_Side decides which way it points.
    const Vector3 to = Normalized(other - own), aside = Vector3{to.z, 0, -to.x} * m_Side;
    const float wanted = ReachOf(player) * 0.95f;
    return BestStep(player, 2.5f, [&](Vector3 place) {
        // Sideways movement gains, and each unit away from the wanted distance costs 1.5, so he
        // closes in or backs off before he circles. Other foes weigh only within 10.
        float score = Dot(place - own, aside) - std::abs(Distance(place, other) - wanted) * 1.5f;
        score += std::min(Shelter(MyInt3(place)), 2.0f) * 3 - Heat(place) * 3;
        for (const Foe& foe : m_Foes)
            if (foe.objId != m_VictimId)
                score -= std::max(10 - Distance(place, foe.place.vec3()), 0.0f) * 0.5f;
        return score;
    });
}

// Nobody walks into a wall that he sees.
Vector3 BattlePlan::Way(const Obj_Tribe& player, float time) {
    const Vector3 way = WantedWay(player, time);
    // Looks ahead no further than 2 plus his own radius, so a wall behind the next goal doesn't
    // turn him away.
    const float length = std::min(Length(way), 2.0f) + player.Radius().single();
    if (Length(way) < 0.1f)
        return way;
    constexpr float TURN = 0.2f, MOST = 2.6f; // radians
    const NavMesh& ground = ObstacleManager::Instance().Mesh();
    // Turns away step by step, trying at each angle the side taken last time first. This keeps him
    // going along a wall in one direction instead of back and forth. If no angle is free, the
    // wanted way stands.
    for (float turn = 0; turn < MOST; turn += TURN) {
        for (const float side : {m_WallSide, -m_WallSide}) {
            // The sine alone carries the side, since the cosine is the same for both.
            const float sine = std::sin(turn * side), cosine = std::cos(turn);
            const Vector3 turned{way.x * cosine - way.z * sine, 0, way.x * sine + way.z * cosine};
            NavHit hit;
            if (ground.Linecast(player.Position(),
                                MyInt3(player.Position().vec3() + Normalized(turned) * length), -1, hit))
                continue;
            if (turn > 0)
                m_WallSide = side;
            return turned;
        }
    }
    return way;
}

Vector3 BattlePlan::WantedWay(const Obj_Tribe& player, float time) {
    // The order is the ranking: camp, flight and fight come from the aim, then fire drives him on,
    // then the edge of the safe area, and only after these come rivals, things and the search.
    if (m_Aim == Aim::CAMP)
        return {};
    if (m_Aim == Aim::FLEE)
        return StepAway(player);
    if (m_Aim == Aim::FIGHT)
        return StepInFight(player, time);
    if (Heat(player.Position().vec3()) > 0)
        return StepAway(player);
    if (Shelter(player.Position()) < 1)
        return WayTo(player, CombatUtil::GetEndCollapseSafeAreaCenterPosition());
    constexpr float WORTH_A_STOP = 1.5f;
    // A goal that rates 1.5 or more is fetched before a rival is hunted, unless he has to strike.
    const Obj_Tribe* rival = m_Goal.rate < WORTH_A_STOP || HasToStrike(player) ? LastRival(player) : nullptr;
    if (rival)
        return WayTo(player, rival->Position());
    if (m_Goal.objId == -1)
        return WayTo(player, PlaceToSearch(player, time));
    const float distance = Between(player.Position(), m_Goal.place);
    // With this aim the victim can only be a beast that SeeThings chose, so he circles it as he
    // would a foe.
    if (Victim() && distance < ReachOf(player))
        return StepInFight(player, time);
    // Stops at the distance that the thing asks for, and never tries to come closer than 0.2,
    // where he would step to and fro over it.
    return distance > std::max(m_Goal.near, 0.2f) ? WayTo(player, m_Goal.place) : Vector3();
}

} // namespace client
