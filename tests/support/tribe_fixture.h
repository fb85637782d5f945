/*
 * Lets tests make single tribes and look at their mercenaries without running a battle. SetUp
 * writes the few table rows that a tribe needs, then the settings and the random seed, and only
 * then starts the object manager. MakeTribe creates a tribe through that manager and finds it
 * again by its id, and Mer does the same for a mercenary. TearDown releases all of it, since
 * managers and settings are shared by the whole program.
 */
#pragma once

#include "battle/battle_host.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/settings/global_config.h"
#include "core/id_generator.h"
#include "core/math/seed_random.h"
#include "event/event_define.h"
#include "support/battle_numbers.h"
#include "support/error_lines.h"
#include "support/table_rows.h"

namespace client {

// Tribes of one kind outside of a battle: 100 hit points for each mercenary, who stand half a unit around.
class TribeFixture : public testing::Test {
protected:
    static constexpr int32_t MER_HP = 100;

    void SetUp() override {
        std::vector<TableCells> attrs;
        for (const EnumMember& attr : EnumMembers<AttrType>())
            attrs.push_back({{"Id", std::to_string(attr.value)}, {"Max", "-1"}, {"IsOpen", "1"}});
        SetTableRows("Attr", attrs);
        SetTableRows("ObjTribeBaseAttr",
                     {{{"Id", "1"}, {"MerRadius", "0.5"}, {"AttrLv1", "1"}, {"MerDataID01", "11"}}});
        // Attr18 carries the hit points, so tests can count in MER_HP instead of repeating the
        // number.
        SetTableRows("ObjTribeLvAttr", {{{"Id", "1"}, {"Attr18", std::to_string(MER_HP)}}});
        SetTableRows("ObjMerBaseAttr", {{{"Id", "11"}}});
        GlobalSettings settings;
        settings.SpeedRate = {1.0f};
        settings.TribeMemberChargeCorrect = MyFactor::zero;
        settings.MerStayPutDuration = 10000;
        GlobalConfig::Use(settings);
        // A fixed seed gives each test the same random numbers, whatever ran before it.
        Singleton<SeedRandom>::GetInstance()->SetSeed(1);
        ObjManager::Instance().Init();
    }
    void TearDown() override {
        ObjManager::Instance().Release();
        Singleton<GameEventManager>::GetInstance()->Release();
        GlobalConfig::Use({});
    }

    // With room for `maxMerCount` mercenaries, of whom it has `merCount`.
    Obj_Tribe& MakeTribe(int32_t maxMerCount = 0, int32_t merCount = 0, TeamType team = TeamType::INVALID,
                         ForceType force = ForceType::ENEMY) {
        // Fresh ids keep several tribes in one test apart. BaseAttrID must stay the id of the
        // ObjTribeBaseAttr row from SetUp.
        Obj_Init_Data data;
        data.ObjID = IDGenerator::GenerateObjID();
        data.Guid = IDGenerator::GenerateGuid();
        data.BaseAttrID = 1;
        data.CampsiteConfigId = 1;
        data.ObjType = ObjType::OBJ_OTHER_PLAYER;
        data.ForceType = force;
        data.TeamType = team;
        data.FirstInit = true;
        ObjManager::Instance().CreateNewObj(data.ObjType, data);
        Obj_Tribe& tribe = *ObjManager::Instance().Find<Obj_Tribe>(data.ObjID);
        // Without room the tribe stays as it was created, and merCount is ignored: MakeTribe(0, 3)
        // adds nobody.
        if (maxMerCount > 0)
            tribe.UpdateTribeAttr(false, false, maxMerCount, merCount, false);
        return tribe;
    }

    // A place beyond the list throws out_of_range; an id in the list must still have its object.
    static Obj_Mercenary& Mer(const Obj_Tribe& tribe, size_t place) {
        return *ObjManager::Instance().Find<Obj_Mercenary>(tribe.MercenaryIDList().at(place));
    }

    ErrorLines m_Errors;
};

} // namespace client
