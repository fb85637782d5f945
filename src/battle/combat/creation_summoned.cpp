// Summoned units, and coins, which are some too.
#include "battle/combat/combat_util_creation.h"
#include "battle/combat/creation_frame.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_character.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_sum_base_attr.h"
#include "config/tables/tab_point_create_sum.h"
#include "config/text/text_helper.h"
#include "core/math/seed_random.h"
#include "core/singleton.h"

namespace client {

namespace {

// Fills in what the caller adds; -1 when there is no such unit.
template <typename Fill>
int32_t CreateSummoned(int32_t sumItemAttrId, const Fill& fill) {
    const Tab_ObjSumBaseAttr* row = TableManager::GetObjSumBaseAttrByID(sumItemAttrId, 0);
    if (!row)
        return -1;
    Obj_Init_Data data = NewInitData(ObjInitType::SUMMONED, sumItemAttrId, row->CharModelID);
    data.IsSummoned = true;
    // Runs last, so a caller may overwrite what stands above; CreatePointSummoned relies on that
    // to take IsSummoned back.
    fill(data);
    return Create(ObjType::OBJ_SUMMONED, data);
}

// Calls the function once for each coin: small ones first, then middle and big ones.
template <typename CreateCoin>
void ForEachCoin(int32_t total, int32_t smallId, int32_t middleId, int32_t bigId, int32_t smallValue,
                 int32_t middleValue, int32_t bigValue, const CreateCoin& create) {
    int32_t small = 0, middle = 0, big = 0;
    CombatUtil::GetMixCoinNum(total, smallValue, middleValue, bigValue, small, middle, big);
    for (const auto& [id, count] : {std::pair{smallId, small}, {middleId, middle}, {bigId, big}})
        for (int32_t i = 0; i < count; ++i)
            create(id);
}

} // namespace

// Gives no position and leaves IsCustomizePos as NewInitData set it, unlike the next one, which
// names a place but no tribe, force or team.
int32_t CombatUtil::CreateBindSummoned(int32_t sumItemAttrId, int32_t ownerObjId, int32_t ownerTribeObjId,
                                       uint64_t ownerTribeGuid, ForceType forceType, TeamType teamType,
                                       SummonSlotType slotType) {
    return CreateSummoned(sumItemAttrId, [&](Obj_Init_Data& data) {
        data.OwnerObjID = ownerObjId;
        data.OwnerTribeObjID = ownerTribeObjId;
        data.OwnerTribeGuid = ownerTribeGuid;
        data.ForceType = forceType;
        data.TeamType = teamType;
        data.SlotType = slotType;
    });
}

int32_t CombatUtil::CreateBindSummoned(int32_t sumItemAttrId, int32_t ownerObjId, MyFactor posX,
                                       MyFactor posZ, SummonSlotType slotType) {
    return CreateSummoned(sumItemAttrId, [&](Obj_Init_Data& data) {
        data.OwnerObjID = ownerObjId;
        data.PosX = posX;
        data.PosZ = posZ;
        data.SlotType = slotType;
        data.IsCustomizePos = true;
    });
}

// Carries both public forms below, which differ in isCustomizePos alone. The ids of owner, owning
// tribe and killer are plain numbers, so the compiler doesn't notice when two are exchanged; the
// public forms also have slotType in different places.
static int32_t CreateSummonedAt(bool isCustomizePos, int32_t sumItemAttrId, MyFactor fPosX, MyFactor fPosY,
                                MyFactor fPosZ, MyFactor fDir, ForceType nForceType, TeamType nTeamType,
                                SummonSlotType slotType, int32_t ownerObjId, int32_t ownerTribeObjId,
                                uint64_t ownerTribeGuid, int32_t nKillerTribeObjId) {
    return CreateSummoned(sumItemAttrId, [&](Obj_Init_Data& data) {
        data.PosX = fPosX;
        data.PosY = fPosY;
        data.PosZ = fPosZ;
        data.Dir = fDir;
        data.ForceType = nForceType;
        data.TeamType = nTeamType;
        data.SlotType = slotType;
        data.OwnerObjID = ownerObjId;
        data.OwnerTribeObjID = ownerTribeObjId;
        data.OwnerTribeGuid = ownerTribeGuid;
        data.KillerTribeObjId = nKillerTribeObjId;
        data.IsCustomizePos = isCustomizePos;
    });
}

int32_t CombatUtil::CreateBindSummoned(int32_t sumItemAttrId, MyFactor fPosX, MyFactor fPosY, MyFactor fPosZ,
                                       MyFactor fDir, ForceType nForceType, TeamType nTeamType,
                                       SummonSlotType slotType, int32_t ownerObjId, int32_t ownerTribeObjId,
                                       uint64_t ownerTribeGuid, int32_t nKillerTribeObjId) {
    return CreateSummonedAt(false, sumItemAttrId, fPosX, fPosY, fPosZ, fDir, nForceType, nTeamType, slotType,
                            ownerObjId, ownerTribeObjId, ownerTribeGuid, nKillerTribeObjId);
}

int32_t CombatUtil::CreateSummonedOnPosition(int32_t sumItemAttrId, MyFactor fPosX, MyFactor fPosY,
                                             MyFactor fPosZ, MyFactor fDir, ForceType nForceType,
                                             TeamType nTeamType, int32_t ownerObjId, int32_t ownerTribeObjId,
                                             uint64_t ownerTribeGuid, SummonSlotType slotType,
                                             int32_t nKillerTribeObjId) {
    return CreateSummonedAt(true, sumItemAttrId, fPosX, fPosY, fPosZ, fDir, nForceType, nTeamType, slotType,
                            ownerObjId, ownerTribeObjId, ownerTribeGuid, nKillerTribeObjId);
}

// Picks a place in the ring around the character: its forward direction turned by up to 360
// degrees, times a distance between the two ranges. The height is not handed on, and the form
// called here sets the character as owner but no tribe.
void CombatUtil::createSummonInRamge(const Obj_Character& objChar, int32_t nSummonedId, MyFactor fMinRange,
                                     MyFactor fMaxRange, SummonSlotType sumSlotType) {
    SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
    // Two statements, distance before angle: as arguments of one call the draws could come in
    // either order, and the same seed could give another place.
    const MyFactor distance = random.Range(fMinRange, fMaxRange);
    const MyFactor angle = random.Range(MyFactor::zero, MyFactor::one * 360);
    const MyInt3 position = objChar.Position() + objChar.Forward().RotateY(angle, true) * distance;
    // Positions count in thousandths, so an x of 2500 is handed on as 2.5.
    CreateBindSummoned(nSummonedId, objChar.ObjID(), MyFactor(position.x, 1000), MyFactor(position.z, 1000),
                       sumSlotType);
}

// Chooses one of the point's weighted entries, then the unit for this stage from the entry's list.
// Gives -1 without the point, its row of choices or the unit.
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
    // With weights 20, 30 and 50 a draw of 50 passes the first sum of 20, moves on to the second
    // entry and stops there, since the sum of 50 is no longer below the draw. A draw up to 20
    // stays with the first, one above 50 takes the third. The second condition keeps the index
    // from running past the last entry.
    for (int32_t sum = choice->GetWeightbyIndex(0); sum < draw && chosen + 1 < choice->GetWeightCount();
         sum += choice->GetWeightbyIndex(chosen))
        ++chosen;
    const int32_t sumId =
        TextHelper::TryGetIntValueByParseStr(choice->GetSumAttrIDbyIndex(chosen), ',', stage);
    return CreateSummoned(sumId, [&](Obj_Init_Data& data) {
        data.IsSummoned = false;
        PlaceAt(data, nSceneEventId, *point);
    });
}

// Splits a total from the largest coin down, holding one share back each time so that smaller
// coins are left over too. With values of 1, 5 and 20 a total of 100 gives 100 / 40 - 1 = 1 big
// coin, leaving 80; 80 / 10 - 1 = 7 middle ones, leaving 45; and 45 small ones. The first big coin
// comes at a total of 80.
void CombatUtil::GetMixCoinNum(int32_t nTotal, int32_t nSmallValue, int32_t nMiddleValue, int32_t nBigValue,
                               int32_t& nSmallCount, int32_t& nMiddleCount, int32_t& nBigCount) {
    constexpr int32_t COINS_FOR_BIG = 40, COINS_FOR_MIDDLE = 10;
    // The shares of 40 and 10 don't depend on the coins' values. While a big coin is worth at most
    // 40 and a middle one at most 10, the rest can't fall below 0 for a total of 0 or more.
    nBigCount = std::max(0, nTotal / COINS_FOR_BIG - 1);
    int32_t rest = nTotal - nBigCount * nBigValue;
    nMiddleCount = std::max(0, rest / COINS_FOR_MIDDLE - 1);
    rest -= nMiddleCount * nMiddleValue;
    // Rounds down: a rest of 45 with small coins of 2 gives 22, and the last 1 is not paid out. A
    // value of 0 counts as 1, so there is no division by zero. A negative total ends in a count of
    // 0 or less, for which ForEachCoin makes nothing.
    nSmallCount = rest / std::max(1, nSmallValue);
}

void CombatUtil::CreateMixCoin(const Obj_Character& objChar, int32_t nCount, int32_t nKillerObjId,
                               SummonSlotType sumSlotType) {
    CreateMixCoin(objChar, nCount, GlobalConfig::SmallCoinId(), GlobalConfig::MiddleCoinId(),
                  GlobalConfig::BigCoinId(), GlobalConfig::SmallValue(), GlobalConfig::MiddleValue(),
                  GlobalConfig::BigValue(), sumSlotType, nKillerObjId);
}

void CombatUtil::CreateMixCoin(const Obj_Character& objChar, int32_t nCount, int32_t nSmallId,
                               int32_t nMiddleId, int32_t nBigId, int32_t nSmallValue, int32_t nMiddleValue,
                               int32_t nBigValue, SummonSlotType sumSlotType, int32_t nKillerObjId) {
    // Only a tribe is entered as the owning tribe too; for other characters the id is -1 and the
    // Guid 0.
    const bool isTribe = ObjCast<Obj_Tribe>(&objChar) != nullptr;
    ForEachCoin(nCount, nSmallId, nMiddleId, nBigId, nSmallValue, nMiddleValue, nBigValue, [&](int32_t id) {
        // All coins get the same place, the character's own, at height 0 and with IsCustomizePos
        // false; CreateMixCoinInRange scatters them instead.
        const MyInt3 position = objChar.Position();
        CreateBindSummoned(id, MyFactor(position.x, 1000), MyFactor::zero, MyFactor(position.z, 1000),
                           MyFactor::zero, objChar.GetForceType(), objChar.GetTeamType(), sumSlotType,
                           objChar.ObjID(), isTribe ? objChar.ObjID() : -1,
                           isTribe ? objChar.OwnerTribeGuid() : 0, nKillerObjId);
    });
}

void CombatUtil::CreateMixCoinToTarget(const Obj_Character& objChar, int32_t nCount,
                                       const Obj_Character* objKiller) {
    CreateMixCoin(objChar, nCount, objKiller ? objKiller->ObjID() : -1);
}

void CombatUtil::CreateMixCoinInRange(const Obj_Character& objChar, int32_t nCount, MyFactor fMinRange,
                                      MyFactor fMaxRange, SummonSlotType sumSlotType) {
    CreateMixCoinInRange(objChar, nCount, GlobalConfig::SmallCoinId(), GlobalConfig::MiddleCoinId(),
                         GlobalConfig::BigCoinId(), GlobalConfig::SmallValue(), GlobalConfig::MiddleValue(),
                         GlobalConfig::BigValue(), fMinRange, fMaxRange, sumSlotType);
}

void CombatUtil::CreateMixCoinInRange(const Obj_Character& objChar, int32_t nCount, int32_t nSmallId,
                                      int32_t nMiddleId, int32_t nBigId, int32_t nSmallValue,
                                      int32_t nMiddleValue, int32_t nBigValue, MyFactor fMinRange,
                                      MyFactor fMaxRange, SummonSlotType sumSlotType) {
    // Each coin draws its own distance and angle, so 10 coins make 20 draws. No killer is handed
    // on in this form.
    ForEachCoin(nCount, nSmallId, nMiddleId, nBigId, nSmallValue, nMiddleValue, nBigValue,
                [&](int32_t id) { createSummonInRamge(objChar, id, fMinRange, fMaxRange, sumSlotType); });
}

} // namespace client
