/*
 * Presses the buttons of the debug pages and updates their components by hand, then looks at what
 * changed in the node tree and in global state. Each test hangs its nodes below one top node,
 * whose destruction clears them away. Time scale, AI log settings and waypoints are shared by the
 * whole program, so several tests also check that they return to normal when a switch goes off or
 * a node goes.
 */
#include "tools/debug_switches.h"

#include "config/running_scene.h"
#include "core/clock.h"
#include "tools/fly_cam.h"
#include "tools/test_automation.h"

#include <gtest/gtest.h>

namespace client {
namespace {

class DebugToolsTest : public testing::Test {
protected:
    // Takes along whatever a test left below it; nodes that a test destroyed itself are already
    // gone from the tree.
    ~DebugToolsTest() override { m_Top->DestroyNow(); }
    template <typename T>
    T* Add(const char* name) {
        // The node tree owns the component, so the pointer is good only until its node is
        // destroyed.
        return Node::Create(name, m_Top)->AddComponent<T>();
    }

    Node* m_Top = Node::Create("Top");
};

TEST_F(DebugToolsTest, WhatWasHiddenIsFoundAgain) {
    auto switches = Add<DebugSwitch>("Switches");
    Node* tips = Node::Create("TipUIRoot", m_Top);
    // The press on "ON" hides the node and the one on "OFF" shows it. The second must find a node
    // that is inactive by then.
    EXPECT_TRUE(switches->Press("Tip UI:ON"));
    EXPECT_FALSE(tips->IsActive());
    EXPECT_TRUE(switches->Press("Tip UI:OFF"));
    EXPECT_TRUE(tips->IsActive());
    EXPECT_TRUE(switches->Press("Yinghuochong:ON")); // no such thing: only the button changes
    EXPECT_TRUE(switches->Press("Yinghuochong:OFF"));
}

TEST_F(DebugToolsTest, FastTimeEndsWithItsPage) {
    auto helper = Add<DebugHelper>("Helper");
    EXPECT_TRUE(helper->Press("TimeScale:Off"));
    EXPECT_EQ(Clock::TimeScale(), DebugHelper::c_fTimeSpeed);
    EXPECT_FALSE(helper->Press("AutoRevive")); // there is nobody to revive
    // The page changed a global value, so its end has to restore it, or the game would go on at
    // the fast rate.
    helper->DestroyNow();
    EXPECT_EQ(Clock::TimeScale(), 1);
}

TEST_F(DebugToolsTest, TheDefaultsOfTheAILogGoWithTheirSwitch) {
    auto settings = Add<DebugAI>("AI");
    // The settings reach LogUtil only in Update, which is why each change below is followed by
    // one.
    settings->m_ObjId = 7;
    settings->m_EnableDefaultSetting = true;
    settings->Update();
    EXPECT_EQ(LogUtil::m_AILogObjId, 7); // nobody else is there to be watched
    EXPECT_EQ(LogUtil::m_AIDebugChange, LOG_TYPE::ERROR_LOG);
    EXPECT_TRUE(LogUtil::DrawAIPath);
    settings->m_EnableDefaultSetting = false;
    settings->Update();
    // Here -1 stands for no watched object. Were the old values kept, logging would go on after
    // the switch is off.
    EXPECT_EQ(LogUtil::m_AILogObjId, -1);
    EXPECT_EQ(LogUtil::m_AIDebugChange, LOG_TYPE::NONE_LOG);
    EXPECT_FALSE(LogUtil::DrawAIPath);
}

TEST_F(DebugToolsTest, ACameraFliesAroundTheWaypointsThatAreLeft) {
    Node* way = Node::Create("Way", m_Top);
    Node* second = Node::Create("Second", way);
    second->SetLocalPosition({20, 0, 0});
    way->AddComponent<WaypointCam>();
    // The component on the parent accounts for two waypoints, the parent and its child.
    ASSERT_EQ(WaypointCam::waypoints.size(), 2u);
    auto camera = Add<FlyCam>("Camera");
    // Without speed the camera stays at the first waypoint, so the index can change only by
    // arriving or by a waypoint's removal.
    camera->moveSpeed = 0;
    camera->Update(); // it stands at the first, and looks nowhere in particular
    EXPECT_EQ(camera->currentWaypoint, 1);
    second->DestroyNow();
    camera->Update();
    // Index 1 lies outside a list of one, so the camera must return to 0 before it reads a
    // waypoint.
    EXPECT_EQ(camera->currentWaypoint, 0);
    way->DestroyNow();
    // With no waypoint left, the update merely has to come through without reading one.
    camera->Update();
}

TEST_F(DebugToolsTest, ADriverIsAnsweredByName) {
    // An empty scene gives the answers that hold outside of a battle, whatever an earlier test
    // left behind.
    RunningScene::Current() = {};
    auto probe = Add<TestAutomation>("Probe");
    for (const auto& [name, answer] : {std::pair("checkIsRoomDisconnected", "false"),
                                       {"checkIsMatchedOK", "false"},
                                       {"checkIsCanClickRevive", "false"},
                                       {"getShowModeTypeInLobby", "-1"},
                                       {"getTargetObjMoveDir", "0,0"},
                                       {"getCanUseSkillIndex", "-1"}}) {
        ASSERT_NE(probe->Find(name), nullptr) << name;
        EXPECT_EQ((*probe->Find(name))("x"), answer) << name;
    }
    // An unknown name yields null rather than a default answer, so a caller must look before
    // calling.
    EXPECT_EQ(probe->Find("checkIsHappy"), nullptr);
}

} // namespace
} // namespace client
