// Summoned units, and coins, which are some too.
#include "battle/objects/creation/creation.h"
#include "battle/objects/creation/creation_frame.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_character.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_sum_base_attr.h"
#include "config/tables/tab_point_create_sum.h"
#include "config/text/text_helper.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"

namespace client {

namespace {

// Fills in what the caller adds; -1 when there is no such unit.
template <typename Fill>
int32_t CreateSummoned(int32_t sumItemAttrId, const ObjOwner& owner, SummonSlotType slotType,
                       const Fill& fill) {
    // An unknown unit returns before ids are drawn and before the caller's function runs.
    const Tab_ObjSumBaseAttr* row = TableManager::GetObjSumBaseAttrByID(sumItemAttrId, 0);
    if (!row)
        return -1;
    Obj_Init_Data data = NewInitData(ObjInitType::SUMMONED, sumItemAttrId, row->CharModelID);
    data.IsSummoned = true;
    data.SlotType = slotType;
    SetOwner(data, owner);
    // Runs after the common fields are set, so a caller can also replace them, as
    // CreatePointSummoned does with IsSummoned. It must stay ahead of Create, which hands the
    // record on.
    fill(data);
    return Create(ObjType::OBJ_SUMMONED, data);
}

// Calls the function once for each coin: small ones first, then middle and big ones.
template <typename CreateCoin>
void ForEachCoin(int32_t total, const MixCoins& coins, const CreateCoin& create) {
    // Only the counts are computed here; the split itself is left to GetMixCoinNum. A kind with a
    // count of 0 leads to no call.
    int32_t small = 0, middle = 0, big = 0;
    CombatUtil::GetMixCoinNum(total, coins, small, middle, big);
    for (const auto& [id, count] :
         {std::pair{coins.SmallId, small}, {coins.MiddleId, middle}, {coins.BigId, big}})
        for (int32_t i = 0; i < count; ++i)
            create(id);
}

} // namespace

// For a unit that belongs to a tribe, the tribe fields name that tribe and not the unit. The
// killer is left at its default.
ObjOwner ObjOwner::Of(const Obj_Character& character) {
    return {.ObjId = character.ObjID(),
            .TribeObjId = character.OwnerTribeObjID(),
            .TribeGuid = character.OwnerTribeGuid(),
            .ForceType = character.GetForceType(),
            .TeamType = character.GetTeamType()};
}

// Converts thousandths to units, so a height of 2500 becomes 2.5, and turns the vector into an
// angle.
ObjPlace ObjPlace::At(MyInt3 position, MyInt3 forward) {
    return {MyFactor(position.x, 1000), MyFactor(position.y, 1000), MyFactor(position.z, 1000),
            Utils::CalculateHorizontalDegAngle(MyInt3::forward, forward)};
}

// The position is a copy, so clearing its height does not touch the caller's value.
ObjPlace ObjPlace::OnGround(MyInt3 position, MyInt3 forward) {
    position.y = 0;
    return At(position, forward);
}

// The values are assigned by position: the ids from small to big, then the worths in the same
// order. Reordering the fields of MixCoins would mix them up.
MixCoins MixCoins::FromSettings() {
    return {GlobalConfig::SmallCoinId(), GlobalConfig::MiddleCoinId(), GlobalConfig::BigCoinId(),
            GlobalConfig::SmallValue(),  GlobalConfig::MiddleValue(),  GlobalConfig::BigValue()};
}

// Sets no place, so position and direction stay at the record's defaults.
int32_t CombatUtil::CreateBindSummoned(int32_t sumItemAttrId, const ObjOwner& owner,
                                       SummonSlotType slotType) {
    return CreateSummoned(sumItemAttrId, owner, slotType, [](Obj_Init_Data&) {});
}

int32_t CombatUtil::CreateBindSummoned(int32_t sumItemAttrId, const ObjOwner& owner, const ObjPlace& place,
                                       SummonSlotType slotType) {
    return CreateSummoned(sumItemAttrId, owner, slotType, [&](Obj_Init_Data& data) { PlaceAt(data, place); });
}

// Differs from CreateBindSummoned with a place only by IsCustomizePos, which marks the position as
// chosen by the caller.
int32_t CombatUtil::CreateSummonedOnPosition(int32_t sumItemAttrId, const ObjOwner& owner,
                                             const ObjPlace& place, SummonSlotType slotType) {
    return CreateSummoned(sumItemAttrId, owner, slotType, [&](Obj_Init_Data& data) {
        PlaceAt(data, place);
        data.IsCustomizePos = true;
    });
}

void CombatUtil::createSummonInRamge(const Obj_Character& objChar, int32_t nSummonedId, MyFactor fMinRange,
                                     MyFactor fMaxRange, SummonSlotType sumSlotType) {
    SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
    // The distance is drawn before the angle. Swapping the two would give other positions for the
    // same seed.
    const MyFactor distance = random.Range(fMinRange, fMaxRange);
    const MyFactor angle = random.Range(MyFactor::zero, MyFactor::one * 360);
    const MyInt3 position = objChar.Position() + objChar.Forward().RotateY(angle, true) * distance;
    // Only the object id is given as the owner; tribe, force and team keep the defaults of
    // ObjOwner.
    CreateSummonedOnPosition(nSummonedId, {.ObjId = objChar.ObjID()}, ObjPlace::OnGround(position),
                             sumSlotType);
}

// The point's DataID names a row of weighted choices, not a unit. A missing point or row gives -1
// before a random number is drawn.
int32_t CombatUtil::CreatePointSummoned(int32_t nSceneEventId, int32_t nScenePointId, int32_t stage) {
    const Tab_CopyScenePoint* point = TableManager::GetCopyScenePointByID(nScenePointId, 0);
    const Tab_PointCreateSum* choice =
        point ? TableManager::GetPointCreateSumByID(point->DataID, 0) : nullptr;
    if (!choice)
        return -1;
    int32_t total = 0;
    for (int32_t i = 0; i < choice->GetWeightCount(); ++i)
        total += choice->GetWeightbyIndex(i);
    const int32_t draw = Singleton<SeedRandom>::GetInstance()->Range(0, total);
    int32_t chosen = 0;
    // Walks on until the running sum reaches the draw. With weights 10, 30 and 60, a draw of 10
    // stays at the first entry, 11 takes the second and 75 the third. The bound on the index keeps
    // the walk from reading past the last weight.
    for (int32_t sum = choice->GetWeightbyIndex(0); sum < draw && chosen + 1 < choice->GetWeightCount();
         sum += choice->GetWeightbyIndex(chosen))
        ++chosen;
    // An entry holds several ids separated by commas, and the stage selects one of them. An id
    // without a row ends as -1 in CreateSummoned.
    const int32_t sumId =
        TextHelper::TryGetIntValueByParseStr(choice->GetSumAttrIDbyIndex(chosen), ',', stage);
    return CreateSummoned(sumId, {}, SummonSlotType::DEFAULT, [&](Obj_Init_Data& data) {
        // Takes back the true that CreateSummoned has set just before: a unit placed by the map
        // does not count as summoned.
        data.IsSummoned = false;
        PlaceAt(data, nSceneEventId, *point);
    });
}

// One coin fewer than would fit is taken of the big and middle kinds, so that smaller ones remain.
// With values of 40, 10 and 1, a total of 100 gives 1 big coin, leaving 60, then 5 middle ones,
// leaving 10, and 10 small ones.
void CombatUtil::GetMixCoinNum(int32_t nTotal, const MixCoins& coins, int32_t& nSmallCount,
                               int32_t& nMiddleCount, int32_t& nBigCount) {
    constexpr int32_t COINS_FOR_BIG = 40, COINS_FOR_MIDDLE = 10;
    // Below 80 the result is 0: a total of 79 gives 1 - 1, and one of 30 would give -1 without the
    // max.
    nBigCount = std::max(0, nTotal / COINS_FOR_BIG - 1);
    int32_t rest = nTotal - nBigCount * coins.BigValue;
    nMiddleCount = std::max(0, rest / COINS_FOR_MIDDLE - 1);
    rest -= nMiddleCount * coins.MiddleValue;
    // The max prevents a division by zero when the small value is 0. What is less than one small
    // coin is dropped: a rest of 7 at a value of 2 gives 3.
    nSmallCount = rest / std::max(1, coins.SmallValue);
}

void CombatUtil::CreateMixCoin(const Obj_Character& objChar, int32_t nCount, const MixCoins& coins,
                               SummonSlotType sumSlotType, int32_t nKillerObjId) {
    // The tribe fields are filled only if the character is a tribe itself. ObjOwner::Of would also
    // enter the tribe that another character belongs to, so it is not used here.
    const bool isTribe = ObjCast<Obj_Tribe>(&objChar) != nullptr;
    const ObjOwner owner{.ObjId = objChar.ObjID(),
                         .TribeObjId = isTribe ? objChar.ObjID() : -1,
                         .TribeGuid = isTribe ? objChar.OwnerTribeGuid() : 0,
                         .ForceType = objChar.GetForceType(),
                         .TeamType = objChar.GetTeamType(),
                         .KillerTribeObjId = nKillerObjId};
    // The coins share one spot, the character's position at height 0.
    ForEachCoin(nCount, coins, [&](int32_t id) {
        CreateBindSummoned(id, owner, ObjPlace::OnGround(objChar.Position()), sumSlotType);
    });
}

// Each coin draws its own distance and angle, so they scatter around the character. They carry
// only its object id as the owner, and no killer, unlike the coins of CreateMixCoin.
void CombatUtil::CreateMixCoinInRange(const Obj_Character& objChar, int32_t nCount, const MixCoins& coins,
                                      MyFactor fMinRange, MyFactor fMaxRange, SummonSlotType sumSlotType) {
    ForEachCoin(nCount, coins,
                [&](int32_t id) { createSummonInRamge(objChar, id, fMinRange, fMaxRange, sumSlotType); });
}

} // namespace client
