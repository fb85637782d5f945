#pragma once

#include "battle/skills/impact/impact_info.h"
#include "core/define/attr_type.h"
#include "core/my_action.h"
#include "core/pooled_obj.h"
#include "event/game_event_dispatch.h"
#include "event/time_event_pool.h"

#include <string>

namespace client {

struct Tab_Impact;

CLIENT_ENUM(ImpactStage, STAGE_START = 0, STAGE_ACTIVATE = 1, STAGE_FADEOUT = 2);

// Why an impact ends before its time. A column of its table.
CLIENT_ENUM(ImpactFadeRule, NATURAL = -1, SENDER_DEAD = 1, OUT = 2);

// Whose event it must be. Scripts know the numbers.
CLIENT_ENUM(ImpactEventTargetType, INVALID = -1, OWNER_OBJ = 1, EXERT_OBJ = 2, EXERT_OWNER_OBJ = 3);

// What an impact does to its owner as long as it runs. Any one impact is enough.
enum class ImpactFlag {
    IMMUNE,
    MAGNET,
    DISABLE_MOVE,
    DISABLE_USE_SKILL,
    DISABLE_USE_SKILL_EXCEPT_ATK,
    DISABLE_CHANGE_TALENT_CARD,
    DISABLE_CAMPSITE,
    DISABLE_SUM_ACTIVE,
    INVISIBLE,
    DISABLE_STOP_ANIM,
    MAX
};

// A script's wish to hear of an event of the battle.
struct ImpactEventData {
    ImpactAction* m_Impact = nullptr; // whose state this is part of
    std::string m_Name;
    bool m_Valid = false;
    ImpactEventTargetType m_Type = ImpactEventTargetType::INVALID;

    STATE_MEMBERS_BUT_SOME(m_Name, m_Valid, m_Type)

    void OnEventCallBack(Args paramArr);
};

struct ImpactActionState {
    Ref<Obj_Character> m_OwnerObj;
    ImpactInfo m_ImpactInfo;
    const Tab_Impact* m_PImpact = nullptr;
    std::string m_strLuaScriptName; // the script's table
    ImpactStage m_ImapctStage = ImpactStage::STAGE_FADEOUT;
    int32_t m_nIntervalCDTime = 0;       // milliseconds, as are the next
    int32_t m_nActivateDelayTime = 0;    // before it works
    int32_t m_nActivateContinueTime = 0; // after that; below 0 without end
    uint32_t m_uAccumulatorTickTime = 0; // since its start
    MyInt3 m_ExertOwnerTribeObjPos;      // when the impact was applied
    int32_t m_nMoveCount = 0;            // pulls towards the exerter
    MyFactor m_MagnetRange = MyFactor::zero;
    int32_t m_nHitEnemyCount = 0;
    int32_t m_nHitedByEnemyCount = 0;
    uint32_t m_Flags = 0;       // a bit for each ImpactFlag
    int32_t m_nTransferId = -1; // the impact that the owner's killer gets, -1 for none
    OrderedMap<std::string, ImpactEventData> m_EventDict;
    OrderedMap<int32_t, std::string> m_DicDelayInvoke; // script functions that are due later
    std::vector<std::string> m_CancelDelayInvoke;      // whose next call is left out
    int32_t m_DamageDepth = 0;                         // damage that is being dealt
    bool m_IsOwnerGone = false;                        // of it
    bool m_IsIconHidden = false;                       // from the player; no part of the battle

    STATE_MEMBERS_BUT_SOME(m_OwnerObj, m_ImpactInfo, m_PImpact, m_strLuaScriptName, m_ImapctStage,
                           m_nIntervalCDTime, m_nActivateDelayTime, m_nActivateContinueTime,
                           m_uAccumulatorTickTime, m_ExertOwnerTribeObjPos, m_nMoveCount, m_MagnetRange,
                           m_nHitEnemyCount, m_nHitedByEnemyCount, m_Flags, m_nTransferId, m_EventDict,
                           m_DicDelayInvoke, m_CancelDelayInvoke, m_DamageDepth, m_IsOwnerGone)
};

// One running impact on a character: a buff, a disease, a blow. Its row gives the times, and the row's script
// what it does: the script hears the events and acts through what the impact offers it.
class ImpactAction final : public Pooled<ImpactActionState> {
public:
    using ImpactActionState::m_ImapctStage; // these are for scripts
    using ImpactActionState::m_PImpact;
    using ImpactActionState::m_strLuaScriptName;

    void Init(Obj_Character* objChar, const ImpactInfo& impactInfo);
    void UpdateImpactInfo(const ImpactInfo& impactInfo) { m_ImpactInfo = impactInfo; }
    void ReadState(StateReader& reader) const;
    static void Expose();

    void OnImpactStart();
    void OnImpactActivate(); // again at each interval
    void OnImpactTick(uint32_t uDeltaTimeMS);
    void OnImpactFadeOut(); // the container drops it in its next tick
    // Who dies loses his impacts. One that kills him lives until all have heard of it.
    void ReleaseAfterDamage();

    const ImpactInfo& GetImpactInfo() const { return m_ImpactInfo; }
    int32_t GetImpactInfoId() const { return m_ImpactInfo.ImpactId; }
    const Tab_Impact* Row() const { return m_PImpact; }
    ImpactStage Stage() const { return m_ImapctStage; }
    int32_t TransferId() const { return m_nTransferId; }
    void SetTransferId(int32_t impactId) { m_nTransferId = impactId; }
    bool IsCanTransfer() const { return m_nTransferId != -1; }
    std::string_view BuffIcon() const;
    bool IsIconHidden() const { return m_IsIconHidden; }
    void SetIsIconHidden(bool isHidden) { m_IsIconHidden = isHidden; }
    int32_t NameId() const;
    int32_t DescId() const;

    Obj_Character* Owner() const;
    Obj_Tribe* OwnerTribe() const;      // the owner, when it is a tribe
    Obj_Tribe* AliveOwnerTribe() const; // the same, when it lives
    Obj* GetExertObj() const;
    Obj_Tribe* GetExertOwnerTribeObj() const;
    Obj_Tribe* AliveExertOwnerTribe() const;
    Obj_Npc* GetExertOwnerNpcObj() const;

    template <ImpactFlag FLAG>
    bool Is() const {
        return Has(FLAG);
    }
    template <ImpactFlag FLAG>
    void SetIs(bool isSet) {
        Set(FLAG, isSet);
    }
    bool Has(ImpactFlag flag) const { return (m_Flags >> static_cast<int>(flag) & 1) != 0; }
    bool HasAny() const { return m_Flags != 0; }
    void Set(ImpactFlag flag, bool isSet); // the owner follows at once
    void SetMagnet(bool isMagnet, float range);
    MyFactor MagnetRange() const { return m_MagnetRange; }

    // Times, for the interface and the scripts. Fractions go from 0 to 1.
    bool IsImpactFadeOut() const { return m_ImapctStage == ImpactStage::STAGE_FADEOUT; }
    bool IsForever() const;
    int32_t GetRemainTime() const; // 0 unless it is active
    int32_t GetMaxTime() const { return m_nActivateContinueTime; }
    void AddTime(int32_t nTime); // to an active one
    float GetPercent() const;    // of the delay, then of the interval
    float GetRemainTimePercent() const;
    float GetRemainSceneItemPercent() const { return 1.0f; }
    float GetBuffIconPercent() const;

    // What the script is told of its owner.
    void OnImpactKillMercenary();
    void OnImpactInGrass();
    void OnImpactOutGrass();
    void OnImpactInPoison();
    void OnImpactOutPoison();
    void OnImpactInResArea(int32_t nResAreaType);
    void OnImpactOutResArea(int32_t nResAreaType);
    void OnImpactMoveStart();
    void OnImpactMoveStop();
    void OnImpactKillTribe();
    void OnImpactDamage(int32_t merNum);
    void OnImpactAttrChange(AttrType attrId, int32_t changeValue);
    void OnImpactHitEnemy(int32_t hitCount); // the script gets the sum, as in the next
    void OnImpactHitedByEnemy(int32_t hitedCount);
    void OnImpactHitEachEnemy(int32_t tribeId);
    void OnCurImpactGetDamageByEnemy(int32_t merNum);

    // Events of the battle that the script asked for.
    void RegisterEvent(const std::string& eventName);
    void RemoveEvent(const std::string& eventName);
    void ClearAllEvent();
    void SetEventTargetType(const std::string& eventName, ImpactEventTargetType type);
    void SetEventValid(const std::string& eventName, bool bValid);
    int32_t GetEventTargetObjId(const std::string& eventName) const; // -1 for none
    void SendEventTolua(std::string_view name, const std::string& eventName, Args paramArr);

    void ClearHitEnemyCount() { m_nHitEnemyCount = 0; }
    void ClearHitedByEnemyCount() { m_nHitedByEnemyCount = 0; }
    // Calls a function of the script after `delay` milliseconds, unless the impact has gone by then. A
    // cancellation is for the next call of that name.
    void DelayInvoke(uint32_t delay, const std::string& name);
    void CancelDelayInvoke(const std::string& name);

    // Pulls the owner at the speed, which ends the impact once it is near enough; distances are world units.
    void MoveToSender(int32_t speed, int32_t type, int32_t distance);

    // Damage to the owner, counted from its attributes and the exerter's.
    void HandleNormalDamage(MyFactor rate);
    void HandleEnchantDamage(int32_t damageHp);  // the exerter's tribe gains what the owner loses
    void HandleLeaveMerDamage(int32_t damageHp); // the mercenaries stay behind
    void UpdateDamageForHp(Obj_Tribe& sub, int32_t damage, int32_t shieldDamage, bool isEnchantedDamage,
                           bool isLeave);

protected:
    void OnRelease() override;

private:
    template <typename... P>
    void Tell(std::string_view event, const P&... params) {
        GameEventDispatch::DispatchEventToLWithLuaTabName(m_strLuaScriptName, event, this, params...);
    }
    class DealingDamage;
    void TickActive(uint32_t uDeltaTimeMS);
    bool IsOwnerInExertRange() const;
    void CheckRemoveImpactOnUI();
    void DelayInvokeHandle(std::span<const int32_t, TIME_EVENT_PARAMS> paramArr);

    void HandleNpcDamage(MyFactor rate);
    void HandleTribeDamage(MyFactor rate);
    void HandleTribeDamageTribe(Obj_Tribe& attacker, Obj_Tribe& defender, MyFactor rate);
    void HandleNpcDamageTribe(const Obj_Npc& attacker, Obj_Tribe& defender);
    int32_t ModifyDamage(const Obj_Tribe& attacker, const Obj_Tribe& defender, int32_t damage) const;
    bool IsNoHurt(Obj_Tribe& sub);
    bool IsMelee() const { return m_ImpactInfo.DamageType == ImpactDamageType::MELEE_DAMAGE; }
    int32_t CalculationMeleeDamage(const Obj_Tribe& owner, const Obj_Tribe& sub) const;
    int32_t CalculationRemotelyDamage(const Obj_Tribe& owner, const Obj_Tribe& sub, MyFactor rate) const;
    void HandleForDie(Obj_Tribe& sub, bool isEnchantedDamage);
};

} // namespace client
