#pragma once

#include "core/define/obj_type.h"
#include "core/define/tip_type.h"
#include "core/math/my_int3.h"
#include "core/ordered_map.h"
#include "core/tie_members.h"

#include <optional>
#include <string>

// What events carry whose values could be mistaken for one another, so that their senders name them:
//
//     CCEventDefine::CombatCutHp.Dispatch({.NpcObjId = npc, .Damage = 5, .AttackerObjId = attacker});
//
// They travel one by one, in the order of EVENT_VALUES.
namespace client::Events {

#define EVENT_VALUES(...)                                                                                    \
    TIE_MEMBERS(, __VA_ARGS__)                                                                               \
    TIE_MEMBERS(const, __VA_ARGS__)

// Fights. Counts of mercenaries are those before and after.
struct TribeDamage {
    int32_t AttackerObjId = -1, ObjId = -1, Damage = 0;
    int32_t MerCountBefore = 0, MerCountAfter = 0, MerCountMax = 0;
    int32_t Level = 0; // nobody reads it and the next one
    MyFactor Exp = MyFactor::zero;
    bool IsDropCoin = false, IsCutCoin = false, IsReserved = false; // nor the last
    const OrderedMap<int32_t, int32_t>* TransferImpacts = nullptr;  // may be none
    EVENT_VALUES(AttackerObjId, ObjId, Damage, MerCountBefore, MerCountAfter, MerCountMax, Level, Exp,
                 IsDropCoin, IsCutCoin, IsReserved, TransferImpacts)
};
struct NpcDamage {
    int32_t NpcObjId = -1, Damage = 0, AttackerObjId = -1;
    bool IsCrit = false;
    EVENT_VALUES(NpcObjId, Damage, AttackerObjId, IsCrit)
};
struct NpcHealing {
    int32_t NpcObjId = -1, Hp = 0;
    EVENT_VALUES(NpcObjId, Hp)
};
struct NpcDeath {
    int32_t BaseAttrId = -1, NameId = -1, KillerObjId = -1;
    EVENT_VALUES(BaseAttrId, NameId, KillerObjId)
};
struct MerOutOfTeam {
    int32_t AttackerObjId = -1, TribeObjId = -1;
    MyInt3 Position = {};
    int32_t Count = 0;
    EVENT_VALUES(AttackerObjId, TribeObjId, Position, Count)
};
struct Revival {
    int32_t ObjId = -1, PointId = -1;
    std::optional<MyFactor> X = {}, Z = {}; // without them it stands up at a place of its own
    bool IsCleanItems = false, IsResetMerMaxCount = false;
    EVENT_VALUES(ObjId, PointId, X, Z, IsCleanItems, IsResetMerMaxCount)
};

// What the books count, by the player's guid.
struct Counted {
    uint64_t Guid = 0;
    int32_t Id = -1; // what is counted
    int32_t Number = 0;
    EVENT_VALUES(Guid, Id, Number)
};
struct ItemCount {
    uint64_t Guid = 0;
    int32_t ItemId = -1, Number = 0;
    ChangeSceneItemSource Source{};
    int32_t CoinNum = 0; // that he has now
    EVENT_VALUES(Guid, ItemId, Number, Source, CoinNum)
};
struct Healing {
    uint64_t HealerGuid = 0, HealedGuid = 0;
    int32_t Number = 0, ImpactId = -1;
    EVENT_VALUES(HealerGuid, HealedGuid, Number, ImpactId)
};
struct SkillHealing {
    uint64_t HealerGuid = 0, HealedGuid = 0;
    int32_t TalentCardId = -1, Number = 0;
    EVENT_VALUES(HealerGuid, HealedGuid, TalentCardId, Number)
};
struct Help {
    uint64_t HelperGuid = 0, RevivedGuid = 0;
    EVENT_VALUES(HelperGuid, RevivedGuid)
};
struct WeaponSwitch {
    uint64_t Guid = 0;
    TalentSlot From{}, To{};
    EVENT_VALUES(Guid, From, To)
};
struct BuffTime {
    uint64_t Guid = 0;
    int32_t ImpactId = -1, AltarColor = -1;
    uint32_t Time = 0; // milliseconds
    EVENT_VALUES(Guid, ImpactId, AltarColor, Time)
};

struct HeapPoint {
    int32_t AgeId = -1, PointId = -1, OwnerObjId = -1, HeapObjId = -1;
    EVENT_VALUES(AgeId, PointId, OwnerObjId, HeapObjId)
};

// What the battle tells by way of MessageTipLogic.
struct BattleEvent {
    TipIconType Type = TipIconType::TIT_BATTLE;
    std::string Text = {}, Icon = {}; // a sprite, or "null"
    EVENT_VALUES(Type, Text, Icon)
};
struct BattleKill {
    BattleKillTipType Type = BattleKillTipType::None;
    int32_t KillerObjId = -1; // for an NPC the dictionary's row of its name
    int32_t DeadObjId = -1;
    int32_t WeaponId = -1; // the dictionary's row of its name
    bool IsEliminated = false, IsGhost = false;
    bool IsKnown = false; // it was told when he fell; now a refuge has him
    EVENT_VALUES(Type, KillerObjId, DeadObjId, WeaponId, IsEliminated, IsGhost, IsKnown)
};
struct BattleStage {
    BattleStageTipType Type = BattleStageTipType::WORD;
    float Duration = 0; // seconds
    std::string Text = {}, Time = {};
    EVENT_VALUES(Type, Duration, Text, Time)
};
struct CombatOpen {
    std::string Text = {};  // the count
    float CloseTime = 0;    // seconds; 0 while it goes on
    bool IsSpecial = false; // it moves
    EVENT_VALUES(Text, CloseTime, IsSpecial)
};

// What the interface shows.
struct BattleTip {
    BattleTipType Type = BattleTipType::BTT_NONE;
    int32_t ObjId = -1, TextId = -1;
    int32_t Param = -1; // what that type tells of, as are the next
    std::optional<int32_t> More1 = {}, More2 = {}, More3 = {}, More4 = {};
    EVENT_VALUES(Type, ObjId, TextId, Param, More1, More2, More3, More4)
};
struct MerCountChange {
    int32_t ObjId = -1, Difference = 0;
    EVENT_VALUES(ObjId, Difference)
};
struct TeamMessage {
    int32_t ObjId = -1, TextId = -1, Duration = 0; // milliseconds
    EVENT_VALUES(ObjId, TextId, Duration)
};
struct Emotion {
    int32_t ObjId = -1, EmotionId = -1;
    float Duration = 0; // seconds
    EVENT_VALUES(ObjId, EmotionId, Duration)
};
struct BodyTip {
    int32_t ObjId = -1, TextId = -1;
    EVENT_VALUES(ObjId, TextId)
};
struct DoubleExp {
    int32_t ObjId = -1;
    std::string Text;
    int32_t Duration = 0; // milliseconds
    EVENT_VALUES(ObjId, Text, Duration)
};
struct ResourceChange {
    int32_t ObjId = -1, ItemId = -1;
    int32_t Asked = 0, Changed = 0; // more may be offered than there is room for
    ChangeSceneItemSource Source{};
    EVENT_VALUES(ObjId, ItemId, Asked, Changed, Source)
};
struct WeaponLevelUp {
    int32_t From = 0, To = 0; // counted from 1
    EVENT_VALUES(From, To)
};

#undef EVENT_VALUES

} // namespace client::Events
