#pragma once

#include "battle/objects/obj_character.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "battle/world/collision_logic.h"
#include "battle/world/collision_manager.h"
#include "battle/world/obstacle_manager.h"
#include "config/settings/global_config.h"
#include "core/collision/my_collision_tool.h"
#include "core/pooled_tool.h"
#include "navigation/map_source.h"
#include "support/battle_numbers.h"
#include "support/table_rows.h"

#include <gmock/gmock.h>

namespace client {

// A battle's world without a battle: a map, and objects that only stand where a test puts them.
class WorldTest : public testing::Test {
protected:
    static constexpr uint32_t TURN = 66;

    // An object of any kind that notes what it touches, as "its id>the other's id:the other's type".
    class Thing : public Obj {
    public:
        WorldTest* test = nullptr;
        std::function<void()> onTouch; // also called

    protected:
        void OnMyCollisionEnter(int32_t objId, int32_t type, MyCollisionShape*) override {
            test->m_Touches.push_back(std::to_string(m_ObjID) + ">" + std::to_string(objId) + ":" +
                                      std::to_string(type));
            if (onTouch)
                onTouch();
        }
    };

    // 80 units wide and flat, with what the lines add to it.
    static void LoadMap(const std::string& lines = "") {
        ObstacleManager::Instance().Init(ReadMapSource("size 80 80\n" + lines, "test.map"));
        CollisionManager::Instance().Init();
    }

    WorldTest() {
        // A ball of 0.5 units around the object's place, and a box that reaches 4 units to each side.
        SetTableRows("ModelCollider", {{{"Id", "1"}, {"SizeParam_1", "0.5"}},
                                       {{"Id", "2"},
                                        {"ColliderType", "1"},
                                        {"SizeParam_1", "8"},
                                        {"SizeParam_2", "1"},
                                        {"SizeParam_3", "1"}}});
        SetTableRows("Model", {{{"Id", "1"},
                                {"ModelColliderScale", "1"},
                                {"ModelColliderID_1", "1"},
                                {"ModelForWallColliderID", "1"}},
                               {{"Id", "2"}, {"ModelColliderScale", "1"}, {"ModelColliderID_1", "2"}}});
        GlobalSettings settings;
        settings.TribeModelColliderId = 1;
        GlobalConfig::Use(settings);
        ObjManager::Instance().Init();
        LoadMap();
    }
    ~WorldTest() override {
        for (Thing* thing : m_Things)
            thing->Release();
        ObjManager::Instance().Release();
        CollisionManager::Instance().Release();
        ObstacleManager::Instance().Release();
    }

    // Places are in world units.
    Thing& Add(ObjType type, int32_t objId, float x, float y, float z, int32_t modelId = 1) {
        Thing* thing = PooledTool::Create<Thing>();
        thing->test = this;
        m_Things.push_back(thing);
        Obj_Init_Data data;
        data.ObjType = type;
        if (type == ObjType::OBJ_SCENE_ITEM)
            ObjManager::Instance().AddSceneItemCount(data.BaseAttrID, 1);
        data.ObjID = objId;
        data.ObjModelID = modelId;
        data.PosX = MyFactor(x);
        data.PosZ = MyFactor(z);
        thing->Init(data);
        thing->SetPosition({x, y, z});
        thing->InitCollisionLogic();
        return *thing;
    }

    std::vector<std::string> TouchesOfTurn() {
        m_Touches.clear();
        for (Thing* thing : m_Things)
            if (thing->IsValid())
                thing->TickCollisionLogic(TURN);
        CollisionManager::Instance().Tick(TURN);
        for (Thing* thing : m_Things)
            if (thing->IsValid())
                thing->LateTickOver();
        return m_Touches;
    }

private:
    std::vector<Thing*> m_Things;
    std::vector<std::string> m_Touches;
};

} // namespace client
