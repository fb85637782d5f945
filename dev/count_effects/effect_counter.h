#pragma once

#include "battle/objects/obj.h"
#include "battle/skills/impact/impact_action.h"
#include "event/event_records.h"
#include "event/listening.h"

#include <list>
#include <map>
#include <set>
#include <string>

namespace client {

class LocalBattle;
class LuaManager;
class Obj_Tribe;
class SkillAction;

// Counts what every cause in a battle of bots does: each use of a skill, each impact, each thing that comes,
// each bargain at an altar or a camp. It stands between the battle and its scripts and so sees whom they work
// on, before and after; all else it sees by looking at the objects after each turn.
class EffectCounter final : ScriptEventReceiver {
public:
    EffectCounter();
    ~EffectCounter() override;

    void Fight(LocalBattle& battle); // to its end
    void Print() const;              // a sum a line: table, row, what, how much

private:
    using Cause = std::pair<std::string, int32_t>; // a table, or a kind of object, and the row's number
    using Look = std::map<std::string, double>;    // what there is to see of somebody
    struct Use {                                   // of a skill, as long as it can still have an effect
        Cause cause;
        int32_t user, tribe, card;
        uint32_t turn;
        bool hasEffect;
    };
    struct Thing {
        Cause cause;
        int32_t event = -1; // that made it
        bool isUsed = false, isSeen = false;
    };

    void DispatchEventToL(std::string_view event, Args params) override;
    void DispatchEventToLWithLuaTabName(std::string_view table, std::string_view event, Args params) override;
    void WatchSkill(const SkillAction& skill, std::string_view table, std::string_view event);
    void NoteStart(const ImpactAction& impact);
    void NoteTarget(const Cause& cause, const ImpactAction& impact);
    void OnAltar(uint64_t guid);
    void BuyAtCamp(Obj_Tribe& tribe);
    void LookAround();
    void LookAtThing(Obj& obj);
    void CloseUses(bool isAll);

    static Look LookAt(const Obj* obj);
    void AddTrade(const Cause& cause, const Obj_Tribe& tribe, const Look& before);
    bool AddChange(const Cause& cause, const Look& before, const Look& after);
    void Add(const Cause& cause, const std::string& what, double amount = 1) {
        m_Sums[cause][what] += amount;
    }

    LuaManager& m_Scripts;
    Listening m_Listening;
    uint32_t m_Turn = 0;
    std::map<Cause, std::map<std::string, double>> m_Sums;
    std::list<Use> m_Uses;
    std::map<int32_t, Thing> m_Things; // by object, as is the next
    std::map<int32_t, Look> m_Looks;
    std::map<const ImpactAction*, bool> m_HasWorked;
    std::set<int32_t> m_Emptied; // events of which something has gone again
};

} // namespace client
