/*
 * Lets an impact's script read and steer its own impact, and finds the objects that script orders
 * work on. Expose joins five tables of script members into one list and registers it for
 * ImpactAction. The lookups turn stored ids into objects afresh on each call and return a static
 * list, which holds until the same function runs again. A delayed call goes from DelayInvoke
 * through the scene's time events to DelayInvokeHandle, which tells the script unless
 * CancelDelayInvoke has left a mark for that name.
 */
#include "battle/skills/impact/impact_orders.h"

#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/obj_character.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/tables/tab_impact.h"
#include "event/event_define.h"

namespace client {

namespace {

using C = ImpactAction;

// Makes one script property from a flag: reading goes through Is<FLAG>, writing through
// SetIs<FLAG>. As the flag is a template argument, each gets its own functions and the table can
// be built at compile time.
template <ImpactFlag FLAG>
constexpr ScriptMember FlagOf(std::string_view name) {
    return ScriptBinder<&C::Is<FLAG>, C>::Property(name, &ScriptBinder<&C::SetIs<FLAG>, C>::Call);
}

// Sets the flag, and tells the player's interface.
template <ImpactFlag FLAG, const Event<void(bool)>& SHOWN>
void SetShown(C& impact, bool isSet) {
    // The flag is set for every owner, before the owner is looked at. Only the event is kept to
    // the main player, so other characters' impacts do not change the player's interface.
    impact.Set(FLAG, isSet);
    if (impact.Owner() && impact.Owner()->GetObjType() == ObjType::OBJ_MAIN_PLAYER)
        SHOWN.Enqueue(isSet);
}

// Besides the flag on the impact, the setting goes to the mercenaries that the hit touched, not to
// the owner's own. They are looked up at each call, so one that has gone since the flag was set is
// passed over.
void SetDisableStopAnim(C& impact, bool isSet) {
    impact.Set(ImpactFlag::DISABLE_STOP_ANIM, isSet);
    for (Obj_Mercenary* mercenary : ImpactOrders::HitMercenaries(impact))
        mercenary->SetAnimImpactCtrl(isSet);
}

// The target lists are static and used again, so the old content must go first. Ids without an
// object of type T are left out: the result can be shorter than ids, holds no null, and keeps
// their order.
template <typename T>
void FindAll(const std::vector<int32_t>& ids, std::vector<T*>& found) {
    found.clear();
    for (int32_t id : ids)
        if (T* obj = ObjManager::Instance().Find<T>(id))
            found.push_back(obj);
}

} // namespace

// Each of these functions has a list of its own, so a result of Band outlives a call of Followers
// but not a second call of Band, even for another tribe. Do not call it again while looping over
// its result.
const std::vector<Obj_Mercenary*>& ImpactOrders::Band(const Obj_Tribe& tribe) {
    static std::vector<Obj_Mercenary*> s_List;
    FindAll(tribe.MercenaryIDList(), s_List);
    return s_List;
}

// Starts from the same ids as Band and then drops those that are not in a state where the tribe
// controls them.
const std::vector<Obj_Mercenary*>& ImpactOrders::Followers(const Obj_Tribe& tribe) {
    static std::vector<Obj_Mercenary*> s_List;
    FindAll(tribe.MercenaryIDList(), s_List);
    std::erase_if(s_List, [](const Obj_Mercenary* each) { return !each->IsOnValidTribeCtrledState(); });
    return s_List;
}

const std::vector<Obj_Mercenary*>& ImpactOrders::HitMercenaries(const C& impact) {
    static std::vector<Obj_Mercenary*> s_List;
    FindAll(impact.GetImpactInfo().MercenryIdList(), s_List);
    return s_List;
}

const std::vector<Obj_Npc*>& ImpactOrders::HitNpcs(const C& impact) {
    static std::vector<Obj_Npc*> s_List;
    FindAll(impact.GetImpactInfo().NpcIdList(), s_List);
    return s_List;
}

// Only the first id counts. If that mercenary is gone the answer is null, even when later ids
// still lead to living ones. It is also null when nobody was hit, or when the tribe is missing or
// dead.
Obj_Tribe* ImpactOrders::HitTribe(const C& impact) {
    const std::vector<int32_t>& ids = impact.GetImpactInfo().MercenryIdList();
    const Obj_Mercenary* first =
        ids.empty() ? nullptr : ObjManager::Instance().Find<Obj_Mercenary>(ids.front());
    Obj_Tribe* tribe = first ? first->OwnerPlayer() : nullptr;
    return tribe && !tribe->IsDie() ? tribe : nullptr;
}

void ImpactAction::DelayInvoke(uint32_t delay, const std::string& name) {
    // The size is only a first guess for a free key, as entries leave in any order. With keys 0, 1
    // and 2, once 0 has run the size is 2; key 2 is taken, so the new entry gets 3. Without the
    // loop two pending calls could share a key.
    int32_t key = static_cast<int32_t>(m_DicDelayInvoke.Size());
    while (m_DicDelayInvoke.Contains(key))
        ++key;
    m_DicDelayInvoke.Add(key, name);
    // The event carries only the key. The name waits in m_DicDelayInvoke, where DelayInvokeHandle
    // looks it up when the time has come.
    SceneLogicManager::Instance().PushEvent(
        delay, 1, -1, TimeEventAction<int32_t>::Of<&ImpactAction::DelayInvokeHandle>(this), key);
}

void ImpactAction::DelayInvokeHandle(std::span<const int32_t, TIME_EVENT_PARAMS> paramArr) {
    const std::string* pending = m_DicDelayInvoke.Find(paramArr[0]);
    if (!pending)
        return;
    // The name is copied because Remove destroys the string that pending points to. The entry goes
    // before the script is told, so a script that asks for another delay from there finds the
    // finished call already gone.
    const std::string name = *pending;
    m_DicDelayInvoke.Remove(paramArr[0]);
    // One mark stops one call and is then used up. If a name is pending twice and was cancelled
    // once, the call that comes due first is dropped and the second one runs.
    const auto cancelled = std::find(m_CancelDelayInvoke.begin(), m_CancelDelayInvoke.end(), name);
    if (cancelled == m_CancelDelayInvoke.end())
        Tell(name);
    else
        m_CancelDelayInvoke.erase(cancelled);
}

// Leaves the pending entry and its time event alone and only adds a mark, which DelayInvokeHandle
// checks later. Without a pending call of that name no mark is made, so cancelling too early does
// not swallow a call that is asked for afterwards.
void ImpactAction::CancelDelayInvoke(const std::string& name) {
    for (const auto& [key, pending] : m_DicDelayInvoke) {
        if (pending == name) {
            m_CancelDelayInvoke.push_back(name);
            return;
        }
    }
}

std::span<const ScriptMember> ImpactOrders::Events() {
    // The array is static, so the span returned from here stays valid. Several flags can be set in
    // two ways: the property writes through SetIs, while script methods such as
    // ScriptIsDisableSkill and ScriptIsDisableStopAnim go through SetShown or SetDisableStopAnim
    // and so reach the interface or the mercenaries too. Functions with a comma in their template
    // arguments stand in parentheses, or the macro would split them.
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(C, Alloc),
        SCRIPT_METHOD(C, Release),
        SCRIPT_METHOD(C, Init),
        SCRIPT_METHOD(C, UpdateImpactInfo),
        SCRIPT_METHOD(C, GetImpactInfoId),
        SCRIPT_METHOD(C, OnImpactStart),
        SCRIPT_METHOD(C, OnImpactActivate),
        SCRIPT_METHOD(C, OnImpactTick),
        SCRIPT_METHOD(C, OnImpactFadeOut),
        SCRIPT_METHOD(C, OnImpactKillMercenary),
        SCRIPT_METHOD(C, OnImpactInGrass),
        SCRIPT_METHOD(C, OnImpactOutGrass),
        SCRIPT_METHOD(C, OnImpactInPoison),
        SCRIPT_METHOD(C, OnImpactOutPoison),
        SCRIPT_METHOD(C, OnImpactInResArea),
        SCRIPT_METHOD(C, OnImpactOutResArea),
        SCRIPT_METHOD(C, OnImpactMoveStart),
        SCRIPT_METHOD(C, OnImpactMoveStop),
        SCRIPT_METHOD(C, OnImpactKillTribe),
        SCRIPT_METHOD(C, OnImpactDamage),
        SCRIPT_METHOD(C, OnImpactAttrChange),
        SCRIPT_METHOD(C, OnImpactHitEnemy),
        SCRIPT_METHOD(C, OnImpactHitedByEnemy),
        SCRIPT_METHOD(C, OnImpactHitEachEnemy),

        SCRIPT_METHOD(C, IsImpactFadeOut),
        SCRIPT_METHOD(C, IsForever),
        SCRIPT_METHOD(C, GetRemainTime),
        SCRIPT_METHOD(C, GetMaxTime),
        SCRIPT_METHOD(C, AddTime),
        SCRIPT_METHOD(C, GetPercent),
        SCRIPT_METHOD(C, GetRemainTimePercent),
        SCRIPT_METHOD(C, GetRemainSceneItemPercent),
        SCRIPT_METHOD(C, GetBuffIconPercent),
        SCRIPT_FIELD(C, m_PImpact),
        SCRIPT_FIELD(C, m_strLuaScriptName),
        SCRIPT_FIELD(C, m_ImapctStage),
        SCRIPT_PROPERTY(C, TransferId, SetTransferId),
        SCRIPT_GETTER(C, IsCanTransfer),
        SCRIPT_GETTER(C, MagnetRange),
        SCRIPT_GETTER(C, BuffIcon),
        SCRIPT_GETTER(C, NameId),
        SCRIPT_GETTER(C, DescId),

        FlagOf<ImpactFlag::IMMUNE>("IsImmune"),
        FlagOf<ImpactFlag::MAGNET>("IsMagnet"),
        FlagOf<ImpactFlag::DISABLE_MOVE>("IsDisableMove"),
        FlagOf<ImpactFlag::DISABLE_USE_SKILL>("IsDisableUseSkill"),
        FlagOf<ImpactFlag::DISABLE_USE_SKILL_EXCEPT_ATK>("IsDisableUseSkillExceptAtk"),
        FlagOf<ImpactFlag::DISABLE_CHANGE_TALENT_CARD>("IsDisableChangeTalentCard"),
        FlagOf<ImpactFlag::DISABLE_CAMPSITE>("IsDisableCampsite"),
        FlagOf<ImpactFlag::DISABLE_SUM_ACTIVE>("IsDisableSumActive"),
        FlagOf<ImpactFlag::INVISIBLE>("IsInvisible"),
        FlagOf<ImpactFlag::DISABLE_STOP_ANIM>("IsDisableStopAnim"),
        ScriptBinder<&C::SetIs<ImpactFlag::IMMUNE>, C>::Method("ScriptIsImmune"),
        ScriptBinder<&C::SetMagnet, C>::Method("ScriptIsMagnet"),
        ScriptBinder<&C::SetIs<ImpactFlag::DISABLE_MOVE>, C>::Method("ScriptIsDisableMove"),
        ScriptBinder<&C::SetIs<ImpactFlag::DISABLE_USE_SKILL_EXCEPT_ATK>, C>::Method("ScriptIsSilence"),
        ScriptBinder<&C::SetIs<ImpactFlag::DISABLE_SUM_ACTIVE>, C>::Method("ScriptIsDisableSumActive"),
        ScriptBinder<&C::SetIs<ImpactFlag::INVISIBLE>, C>::Method("ScriptIsInvisible"),
        SCRIPT_EXTENSION(C, ScriptIsDisableSkill,
                         (&SetShown<ImpactFlag::DISABLE_USE_SKILL, CCEventDefine::UI_Impact_SkillDisable>)),
        SCRIPT_EXTENSION(C, ScriptIsDisableChangeTalentCard,
                         (&SetShown<ImpactFlag::DISABLE_CHANGE_TALENT_CARD,
                                    CCEventDefine::UI_Impact_ChangeTalentCardDisable>)),
        SCRIPT_EXTENSION(C, ScriptIsDisableCampsite,
                         (&SetShown<ImpactFlag::DISABLE_CAMPSITE, CCEventDefine::UI_Impact_CampsiteDisable>)),
        SCRIPT_EXTENSION(C, ScriptIsDisableStopAnim, &SetDisableStopAnim),

        ScriptBinder<&C::RegisterEvent, C>::Method("ScriptRegisterEvent"),
        ScriptBinder<&C::RemoveEvent, C>::Method("ScriptRemoveEvent"),
        ScriptBinder<&C::ClearAllEvent, C>::Method("ScriptClearAllEvent"),
        ScriptBinder<&C::SetEventTargetType, C>::Method("ScriptSetTargetType"),
        ScriptBinder<&C::SetEventValid, C>::Method("ScriptSetEventValid"),
        ScriptBinder<&C::DelayInvoke, C>::Method("ScriptDelayInvoke"),
        ScriptBinder<&C::CancelDelayInvoke, C>::Method("ScriptCancelDelayInvoke"),
        ScriptBinder<&C::ClearHitEnemyCount, C>::Method("ScriptClearHitEnemyCount"),
        ScriptBinder<&C::ClearHitedByEnemyCount, C>::Method("ScriptClearHitedByEnemyCount"),
    };
    return members;
}

void ImpactAction::Expose() {
    // Filled on the first call only; later calls find it full and do not add the members twice.
    // Each subject is called once for begin and once for end, which works because both spans lie
    // over the same static array.
    static std::vector<ScriptMember> s_Members;
    if (s_Members.empty())
        for (auto subject : {&ImpactOrders::Events, &ImpactOrders::Impacts, &ImpactOrders::Tribe,
                             &ImpactOrders::Movement, &ImpactOrders::Looks})
            s_Members.insert(s_Members.end(), subject().begin(), subject().end());
    // The namespace must be written out, as the member function Expose hides the free one of the
    // same name.
    client::Expose<ImpactAction, PooledObj>("Game.Logic.Impact.ImpactAction", s_Members);
}

} // namespace client
