/*
 * Adds up, for each cause, how often it began, what it changed and whether it worked. Fight runs
 * the turns. During a turn the events for scripts come through the two dispatch methods, which
 * note skills and impacts on the way; after it, LookAround compares the objects that exist with
 * those it knew before. Uses of skills wait in m_Uses for impacts to be credited to them and get
 * their verdict when their time runs out. Everything ends in m_Sums, which Print writes, so Fight
 * has to come first.
 */
#include "count_effects/effect_counter.h"

#include "battle/flow/combat_manager.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/skill/skill_action_npc.h"
#include "battle/skills/skill/skill_action_summoned.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "config/tables/tab_altar_drop_data.h"
#include "config/tables/tab_campsite_res_consume.h"
#include "event/event_define.h"
#include "script/lua_manager.h"

#include <cmath>
#include <cstdio>

namespace client {

namespace {

constexpr uint32_t SECOND = 15; // turns
constexpr int32_t ITEMS = 3;

// Height is left out, and 1000 parts make a unit: points 3000 apart in x and 4000 apart in z are 5
// units apart.
double Distance(MyInt3 a, MyInt3 b) {
    return std::hypot(a.x - b.x, a.z - b.z) / 1000;
}

bool IsShell(const Obj* obj) { // it has the card of who lost it
    const auto* unit = ObjCast<Obj_Summoned>(obj);
    return unit && unit->GetSumType() == SumType::COIN;
}

// From what struck to the nearest of whom it struck.
double DistanceTo(const Obj* striker, const Obj_Character& target) {
    if (!striker)
        return 0;
    double distance = Distance(striker->Position(), target.Position());
    if (const auto* tribe = ObjCast<Obj_Tribe>(&target))
        for (const int32_t id : tribe->MercenaryIDList())
            if (const auto* each = ObjManager::Instance().Find<Obj_Mercenary>(id))
                distance = std::min(distance, Distance(striker->Position(), each->Position()));
    return distance;
}

// The first test that fits wins. A friend takes two tribes of one team outside a melee; in a melee
// the same pair gives "on a foe", and so does a struck tribe when no tribe is behind the impact.
const char* SideOf(const Obj_Character& target, const ImpactAction& impact) {
    const ImpactInfo& info = impact.GetImpactInfo();
    const auto* tribe = ObjCast<Obj_Tribe>(&target);
    const Obj_Tribe* sender = impact.GetExertOwnerTribeObj();
    if (info.ExertObjId == -1)
        return "from nowhere";
    if (target.ObjID() == info.ExertObjId || target.ObjID() == info.ExertObjOwnerId)
        return "on itself";
    if (tribe && sender && !CombatManager::Instance().IsMeleeCombat() &&
        sender->GetTeamType() == tribe->GetTeamType())
        return "on a friend";
    return tribe ? "on a foe" : "on a beast";
}

// Says whether a thing has served by now; LookAtThing asks after each turn and keeps a yes. A
// summoned object gets no yes at the end here, since WatchSkill marks it when it uses a skill.
bool IsUsed(const Obj& obj) {
    if (const auto* item = ObjCast<Obj_SceneItem>(&obj))
        return item->MagnetObjId() != -1 || item->KillerObjId() != -1;
    if (const auto* npc = ObjCast<Obj_Npc>(&obj))
        return npc->CurHp() < npc->MaxHp();
    if (const auto* grave = ObjCast<Obj_Grave>(&obj))
        return grave->CurPercent() >= 1;
    if (const auto* openable = dynamic_cast<const Obj_Openable*>(&obj))
        return openable->GetProgress() > 0.8f;
    return !ObjCast<Obj_Summoned>(&obj); // all others serve by standing there
}

} // namespace

// Events sent before this point go to the scripts uncounted, so the counter has to be there before
// the battle.
EffectCounter::EffectCounter() : m_Scripts(*Singleton<LuaManager>::GetInstance()) {
    GameEventDispatch::SetScripts(this);
    m_Listening.To<&EffectCounter::OnAltar>(CCEventDefine::CombatAddAltarCount, this);
}

EffectCounter::~EffectCounter() {
    GameEventDispatch::SetScripts(&m_Scripts);
}

// The turn is counted before the look, so a skill used while m_Turn is 7 is first looked at when
// it is 8. Uses still open at the end get their verdict from the last call.
void EffectCounter::Fight(LocalBattle& battle) {
    while (!battle.IsOver()) {
        battle.RunTurn();
        ++m_Turn;
        LookAround();
    }
    CloseUses(true);
}

void EffectCounter::Print() const {
    for (const auto& [cause, sums] : m_Sums)
        for (const auto& [what, sum] : sums)
            std::printf("%s\t%d\t%s\t%.3f\n", cause.first.c_str(), cause.second, what.c_str(), sum);
}

// Gives a snapshot by name for AddChange. A beast has only hit points, a tribe all that follows,
// and other objects an empty look, in which no change can be found.
EffectCounter::Look EffectCounter::LookAt(const Obj* obj) {
    Look look;
    if (const auto* npc = ObjCast<Obj_Npc>(obj))
        look["hit points"] = npc->CurHp();
    const auto* tribe = ObjCast<Obj_Tribe>(obj);
    if (!tribe)
        return look;
    look["hit points"] = tribe->ObjAttrLogic()->CurHp();
    look["people"] = tribe->GetAliveMercenryCount();
    look["flights"] = tribe->IsOnMoveTrail();
    for (int32_t item = 1; item <= ITEMS; ++item)
        look["goods " + std::to_string(item)] = tribe->GetSceneItemResNumById(item);
    for (const EnumMember& each : EnumMembers<AttrType>())
        if (each.value > 0 && each.value < static_cast<int32_t>(AttrType::HP))
            look[std::string(each.name)] =
                tribe->GetAttrValue(static_cast<AttrType>(each.value)).FactorValue().single();
    if (const TalentLogic* talents = tribe->ObjTalentLogic())
        for (const auto& [slot, isOpen] : talents->WeaponTalentLockFlagDic())
            look["weapons"] += isOpen;
    return look;
}

// Compares only what both looks hold. Rises and falls go to separate sums and so don't cancel out:
// hit points from 900 to 750 add 150 to "-hit points", and back to 800 they add 50 to "+hit
// points".
bool EffectCounter::AddChange(const Cause& cause, const Look& before, const Look& after) {
    bool isChanged = false;
    for (const auto& [what, value] : after)
        if (const auto old = before.find(what); old != before.end() && old->second != value) {
            Add(cause, (value > old->second ? "+" : "-") + what, std::abs(value - old->second));
            isChanged = true;
        }
    return isChanged;
}

void EffectCounter::AddTrade(const Cause& cause, const Obj_Tribe& tribe, const Look& before) {
    Add(cause, "begun");
    Add(cause, AddChange(cause, before, LookAt(&tribe)) ? "worked" : "in vain");
}

// ---- what scripts are told

void EffectCounter::DispatchEventToL(std::string_view event, Args params) {
    m_Scripts.DispatchEventToL(event, params);
}

void EffectCounter::DispatchEventToLWithLuaTabName(std::string_view table, std::string_view event,
                                                   Args params) {
    const bool hasObject = !params.empty() && params[0].Kind() == ValueKind::OBJECT;
    Referable* who = hasObject ? params[0].Get<AnyRef>().Get() : nullptr;
    if (const auto* skill = dynamic_cast<SkillAction*>(who))
        WatchSkill(*skill, table, event);
    const auto* impact = dynamic_cast<ImpactAction*>(who);
    const Ref<Obj_Character> owner = impact ? impact->Owner() : nullptr;
    if (owner && event == CLEventDefine::Impact_OnImpactStart)
        NoteStart(*impact);
    if (!owner || event != CLEventDefine::Impact_OnImpactActivate) {
        m_Scripts.DispatchEventToLWithLuaTabName(table, event, params);
        return;
    }
    // The cause and the first look are taken before the scripts run, because these may end the
    // impact or remove its owner. That is also why owner and running are asked again afterwards.
    const Cause cause{"Impact", impact->GetImpactInfoId()};
    const Look before = LookAt(owner.Get());
    const AnyRef running(who);
    m_Scripts.DispatchEventToLWithLuaTabName(table, event, params);
    const auto* tribe = ObjCast<Obj_Tribe>(owner.Get());
    const bool hasFallen = !owner || (tribe && tribe->IsDie());
    // A fallen owner counts as a change by itself, and its last losses aren't added to the sums.
    const bool isChanged = hasFallen || AddChange(cause, before, LookAt(owner.Get()));
    // An impact may be activated many times but works once: if the second and third activation
    // change something, the second finds false and adds, and the third finds true.
    if ((isChanged || (running && impact->HasAny())) && !std::exchange(m_HasWorked[impact], true))
        Add(cause, "worked");
}

void EffectCounter::NoteStart(const ImpactAction& impact) {
    const Cause cause{"Impact", impact.GetImpactInfoId()};
    const ImpactInfo& info = impact.GetImpactInfo();
    // Entries are kept by address and aren't erased, so a later impact at the same address has to
    // start from false, or its "worked" would be lost.
    m_HasWorked[&impact] = false;
    Add(cause, "begun");
    NoteTarget(cause, impact);
    std::map<Cause, Use*> latest; // of what the same weapon did
    for (Use& use : m_Uses) {
        // Three ways lead from an impact to a use: the user itself struck with that skill, a user
        // without a tribe owns what struck, or tribe and card are the same. Later uses replace
        // earlier ones of their cause: of two throws at turns 100 and 130 only the second is
        // credited. Different causes with the same card are credited once each.
        const bool isItself = use.user == info.ExertObjId && use.cause.second == info.SkillId;
        const bool isOfBeast = use.user == info.ExertObjOwnerId && use.tribe == -1;
        const bool isOfCard = use.tribe == info.ExertObjOwnerTribeId && use.card > 0 &&
                              use.card == info.TalentCardId && !IsShell(impact.GetExertObj());
        if (info.SkillId > 0 && (isItself || isOfBeast || isOfCard))
            latest[use.cause] = &use;
    }
    for (const auto& [each, use] : latest) {
        use->hasEffect = true;
        NoteTarget(each, impact);
    }
}

void EffectCounter::NoteTarget(const Cause& cause, const ImpactAction& impact) {
    Add(cause, SideOf(*impact.Owner(), impact));
    Add(cause, "reached");
    Add(cause, "units away", DistanceTo(impact.GetExertObj(), *impact.Owner()));
}

void EffectCounter::WatchSkill(const SkillAction& skill, std::string_view table, std::string_view event) {
    if (event != CLEventDefine::Skill_OnSkillActivate)
        return;
    const char* skills = dynamic_cast<const SkillAction_Npc*>(&skill)        ? "SkillNpc"
                         : dynamic_cast<const SkillAction_Summoned*>(&skill) ? "SkillSum"
                                                                             : "SkillTribeBase";
    const Obj_Character* user = skill.Sender();
    const Obj_Tribe* tribe = user->GetOwnerTribeObj();
    const bool isOnlyShown = table == "Say" || table == "Feel" || table == "Taunt";
    const Cause cause{skills, skill.SkillId()};
    Add(cause, "begun");
    m_Uses.push_back({cause, user->ObjID(), tribe ? tribe->ObjID() : -1,
                      IsShell(user) ? -1 : skill.TalentCardId(), m_Turn, isOnlyShown});
    // This may make the entry before LookAtThing has seen the object. The cause is empty until
    // then, which tells LookAround to keep it.
    m_Things[user->ObjID()].isUsed = true;
}

void EffectCounter::CloseUses(bool isAll) {
    std::erase_if(m_Uses, [&](Use& use) {
        // A tribe that is on a move trail right after the use has got its effect. The first look
        // after a use has a difference of 1 and the next one 2, so only the first counts.
        if (const auto* tribe = ObjManager::Instance().Find<Obj_Tribe>(use.user);
            tribe && m_Turn - use.turn < 2)
            use.hasEffect |= tribe->IsOnMoveTrail();
        // That makes 300 turns: a use of turn 100 is still open at turn 400 and gets its one
        // verdict at 401.
        const bool isOver = isAll || m_Turn - use.turn > 20 * SECOND;
        if (isOver)
            Add(use.cause, use.hasEffect ? "worked" : "in vain");
        return isOver;
    });
}

// ---- bargains

void EffectCounter::OnAltar(uint64_t guid) {
    // The look before is the one LookAround kept after the last turn, so whatever else changed the
    // tribe since then is counted with the bargain.
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        for (const Obj_Altar* altar : ObjRange<Obj_Altar>())
            if (tribe->Guid() == guid && altar->OpeningTribeObjId() == tribe->ObjID() && !altar->IsInCD())
                AddTrade({"AltarDropData", altar->DropData()->Id}, *tribe, m_Looks[tribe->ObjID()]);
}

// As players do, since bots buy nothing there: each offer in turn.
void EffectCounter::BuyAtCamp(Obj_Tribe& tribe) {
    // LookAround calls this at multiples of 60 turns, so the kinds go round: turn 60 gives 2, 120
    // gives 3 and 180 gives 1.
    const auto type = static_cast<CampsiteResBtnType>(1 + m_Turn / (4 * SECOND) % 3);
    const Tab_CampsiteResConsume* offer = CampsiteLogic::OfferTo(tribe, type);
    if (!offer || tribe.GetSceneItemResNumById(offer->ResId) < offer->ConsumeCount)
        return;
    const Look before = LookAt(&tribe);
    tribe.CampsiteResConsume(type, offer->Id);
    AddTrade({"CampsiteResConsume", offer->Id}, tribe, before);
}

// ---- what stands and lies there

void EffectCounter::LookAround() {
    CloseUses(false);
    for (auto& [id, thing] : m_Things)
        thing.isSeen = false;
    for (int32_t kind = static_cast<int32_t>(ObjType::OBJ_SUMMONED);
         kind < static_cast<int32_t>(ObjType::MAX); ++kind)
        if (const ObjDic* objects = ObjManager::Instance().GetObjDicByType(static_cast<ObjType>(kind)))
            for (const auto& [id, obj] : *objects)
                if (obj->IsValid())
                    LookAtThing(*obj);
    std::erase_if(m_Things, [&](const auto& each) {
        const Thing& thing = each.second;
        if (thing.isSeen || thing.cause.first.empty())
            return false;
        Add(thing.cause, thing.isUsed ? "worked" : "in vain");
        // Only the first loss of an event is counted. New things are looked at before this, so one
        // that comes in the same turn as that loss still counts as "begun", and later ones as
        // "made again".
        if (thing.event > 0 && m_Emptied.insert(thing.event).second)
            Add({"CopySceneEvent", thing.event}, "lost what it made");
        return true;
    });
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        m_Looks[tribe->ObjID()] = LookAt(tribe);
        if (tribe->IsMainPlayer() && tribe->IsCampsiteIdle() && m_Turn % (4 * SECOND) == 0)
            BuyAtCamp(*tribe);
    }
}

void EffectCounter::LookAtThing(Obj& obj) {
    Thing& thing = m_Things[obj.ObjID()];
    if (thing.cause.first.empty()) {
        thing.cause = {std::string(EnumName(obj.GetObjType())), obj.BaseAttrID()};
        thing.event = obj.SceneEventId();
        Add(thing.cause, "begun");
        if (thing.event > 0)
            Add({"CopySceneEvent", thing.event}, m_Emptied.contains(thing.event) ? "made again" : "begun");
    }
    thing.isSeen = true;
    thing.isUsed |= IsUsed(obj);
}

} // namespace client
