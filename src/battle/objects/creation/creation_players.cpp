// Tribes and their mercenaries.
#include "battle/battle_host.h"
#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/creation/creation_frame.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/rows/model_id.h"
#include "config/tables/tab_obj_mer_base_attr.h"
#include "core/log_util.h"

namespace client {

namespace {

// Serves both the first creation and the revival. The guid and object id come from the caller,
// because a revived player keeps the old ones; NewInitData would draw new ones.
Obj_Init_Data GetPlayerObjInitData(const TribeChooseData& tribe, uint64_t guid, int32_t objId,
                                   int32_t sceneEventId, int32_t impactId, bool firstInit) {
    Obj_Init_Data data;
    data.ObjID = objId;
    data.Guid = guid;
    data.BaseAttrID = tribe.TribeBaseID;
    data.ObjModelID = ModelId::TRIBE;
    data.Clothes = tribe.Clothes;
    data.CampsiteConfigId = tribe.CampsiteConfigId;
    data.DodgeSkillId = tribe.DodgeSkillId;
    data.TauntId = tribe.TauntId;
    data.AIRuleId = tribe.AIRuleId;
    data.DataType = ObjInitType::CHAR;
    // A missing birth point is no error here: the record then keeps its default position and
    // direction.
    if (const Tab_CopyScenePoint* point = TableManager::GetCopyScenePointByID(tribe.ScenePointBornID, 0))
        PlaceAt(data, sceneEventId, *point);
    // Set once more outside of PlaceAt, which is skipped when there is no point.
    data.SceneEventId = sceneEventId;
    // The object type follows from the force alone, so exactly the tribes with ForceType::OWN
    // become main players.
    data.ObjType = tribe.ForceType == ForceType::OWN ? ObjType::OBJ_MAIN_PLAYER : ObjType::OBJ_OTHER_PLAYER;
    data.TeamType = tribe.TeamType;
    data.TeamColor = tribe.TeamColor;
    data.ForceType = tribe.ForceType;
    data.StrName = tribe.PlayerName;
    data.ImapctId = impactId;
    data.IsAI = tribe.IsAI;
    data.TalentInfo = tribe.TalentInfo;
    data.CommunicationInfo = tribe.CommunicationInfo;
    data.FirstInit = firstInit;
    // The coins are read from the combat data kept under this guid. Where there is none, the
    // record's default amount stays.
    if (const PlayerCombatData* player =
            CombatManager::Instance().PlayerCombatDataContainer().GetTribeCombatData(guid))
        data.CurCoinNum = player->CoinNum();
    return data;
}

} // namespace

// The guid goes both ways: 0 asks for a new one, which the caller then finds in its variable. The
// result is -1 when the tribe has no row or when the manager does not create the object.
int32_t CombatUtil::CreatePlayer(const TribeChooseData& tribe, uint64_t& guid, int32_t nSceneEventId,
                                 int32_t nImpactId, int32_t forceObjId) {
    // The id is drawn before the row is checked, so a failed call uses one up as well, unless the
    // caller forces an id.
    const int32_t objId = forceObjId == -1 ? IDGenerator::GenerateObjID() : forceObjId;
    if (!TableManager::GetObjTribeBaseAttrByID(tribe.TribeBaseID, 0))
        return -1;
    // Only drawn after the check, so that an unknown tribe leaves the caller's guid at 0.
    if (guid == 0)
        guid = IDGenerator::GenerateGuid();
    const Obj_Init_Data data = GetPlayerObjInitData(tribe, guid, objId, nSceneEventId, nImpactId, true);
    return ObjManager::Instance().CreateNewObj(data.ObjType, data) ? objId : -1;
}

void CombatUtil::RevivePlayer(const TribeChooseData& tribe, uint64_t guid, int32_t objId,
                              int32_t nSceneEventId, int32_t nImpactId, MyFactor posX, MyFactor posZ) {
    if (!TableManager::GetObjTribeBaseAttrByID(tribe.TribeBaseID, 0))
        return;
    LogUtil::TextLog("+++Enter RevivePlayer ObjID:{0} ", objId);
    Obj_Init_Data data = GetPlayerObjInitData(tribe, guid, objId, nSceneEventId, nImpactId, false);
    // These must follow GetPlayerObjInitData, which has put the birth point into the record. The
    // direction is not replaced and remains that of the birth point.
    data.PosX = posX;
    data.PosZ = posZ;
    ObjManager::Instance().RevivePlayer(data);
}

// Failure is reported as 0 here, not as -1 like in the neighbouring creators, so callers have to
// test for that.
int32_t CombatUtil::CreateMercenary(int32_t tabBaseAttrDataID, uint64_t ownerGuid, int32_t ownerObjID,
                                    ForceType forceType, MyFactor fDir, int32_t /*index*/, bool isAddTeam) {
    const Tab_ObjMerBaseAttr* row = TableManager::GetObjMerBaseAttrByID(tabBaseAttrDataID, 0);
    // A missing row leaves the owner null, too, so the one test below covers both and the row may
    // be used after it.
    Obj_Tribe* owner = row ? ObjManager::Instance().Find<Obj_Tribe>(ownerObjID) : nullptr;
    if (!owner || !owner->CanCreateMer())
        return 0;
    // Both calls give an offset from the owner, not a place on the map; the owner's position is
    // added below. The random one gets 5 and 7 as its bounds.
    const MyInt3 offset = isAddTeam
                              ? owner->GetNewBornMerAbsorbedPosition()
                              : owner->GetNewBornMerRandomAbsorbedPosition(MyFactor(5, 1), MyFactor(7, 1));
    Obj_Init_Data data = NewInitData(ObjInitType::CHAR, tabBaseAttrDataID, row->CharModelID);
    data.OwnerObjID = data.OwnerTribeObjID = ownerObjID;
    data.OwnerTribeGuid = ownerGuid;
    data.Clothes = owner->Clothes();
    PlaceAt(data, owner->Position() + offset);
    data.Dir = fDir;
    // The team is the owner's, whereas the force is the one the caller asks for.
    data.TeamType = owner->GetTeamType();
    data.ForceType = forceType;
    data.MoveSpeed = MyFactor(static_cast<float>(row->MoveSpeed));
    return Create(ObjType::OBJ_MERCENARY, data);
}

} // namespace client
