#pragma once

#include "core/define/obj_type.h"
#include "core/define/team_type.h"
#include "core/math/my_factor.h"
#include "core/my_action.h"
#include "core/ordered_map.h"

#include <string>
#include <vector>

namespace client {

CLIENT_ENUM(ObjInitType, BASE = 0, CHAR = 1, SUMMONED = 2, BLOODPACK = 3, TOTEM = 4, PEDESTAL = 5,
            RES_BUILDING = 6, RES_HEAP = 7, SCENE_BLOCK = 8, SCENE_MODEL = 9, GRAVE = 10, GRASS = 11,
            ALTAR = 12, REFUGE = 13, TALENT_CARD_ITEM = 14, ENERGY_POINT = 15);

// What a battle object is made from. The creator draws the ids and writes the kind; each class reads what
// concerns it.
struct Obj_Init_Data {
    int32_t ObjID = -1;
    uint64_t Guid = 0;
    int32_t OwnerObjID = -1;
    int32_t OwnerTribeObjID = -1;
    uint64_t OwnerTribeGuid = 0;
    int32_t BaseAttrID = -1;
    int32_t ObjModelID = -1;
    std::vector<int32_t> Clothes;
    int32_t CampsiteConfigId = -1;
    int32_t DodgeSkillId = -1;
    int32_t TauntId = -1;
    int32_t AIRuleId = -1;
    ObjInitType DataType = ObjInitType::BASE;
    int32_t SceneEventId = -1;
    MyFactor PosX = MyFactor::zero; // world units, as are the next two
    MyFactor PosY = MyFactor::zero;
    MyFactor PosZ = MyFactor::zero;
    MyFactor Dir = MyFactor::zero; // degrees about the vertical axis
    client::ObjType ObjType = client::ObjType::INVALID;
    client::TeamType TeamType = client::TeamType::INVALID;
    client::TeamColor TeamColor = client::TeamColor::MAX;
    client::ForceType ForceType = client::ForceType::NEUTRAL;
    SummonSlotType SlotType = SummonSlotType::DEFAULT;
    std::string StrName;
    int32_t ImapctId = -1; // received by a new tribe
    int32_t Level = 0;
    bool IsDie = false;
    MyFactor MoveSpeed = MyFactor::zero;
    bool IsSummoned = false;
    bool IsCustomizePos = false;
    int32_t AIFirstPointId = -1;
    int32_t CurCoinNum = 0;
    bool IsAddTeam = true; // a new mercenary joins its tribe's band
    MyAction<int32_t> DeadCallback;
    int32_t KillerTribeObjId = -1;
    bool IsAI = false;
    int32_t GroupId = -1;
    OrderedMap<int32_t, int32_t> TalentInfo;
    int32_t PointId = -1;
    bool CreatResByDropList = true;
    MyFactor DropMinDistance = MyFactor::zero;
    MyFactor DropMaxDistance = MyFactor::zero;
    OrderedMap<int32_t, int32_t> CommunicationInfo;
    bool FirstInit = false; // made for the first time, not revived

    void CleanUp() { *this = Obj_Init_Data(); }
};

} // namespace client
