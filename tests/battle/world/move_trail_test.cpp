/*
 * Moves a thing along trails made of timed stages and checks its place after each turn and when
 * the end is told. The constructor writes the rows and gives the thing its trail logic; a test
 * starts a trail and lets PositionAfter tick it, 66 ms a turn. NoteEnd records the trails whose
 * end was told, so a missing or repeated call shows in m_Ends.
 */
#include "battle/world/move_trail_logic.h"

#include "battle/skills/skill/operate_skill_data.h"
#include "battle/world/world_fixture.h"

namespace client {
namespace {

class MoveTrailTest : public WorldTest {
protected:
    static constexpr int32_t FLIGHT = 1, CHASE = 2, NOTHING = 3, SLIDE = 4;

    MoveTrailTest() : m_Thing(Add(ObjType::OBJ_SUMMONED, 1, 0, 0, 0)) {
        // 10 units a second for 100 ms, then 20 for 50 ms, and at a second's end the last is at rest.
        SetTableRows("MoveTrailStage", {{{"Id", "1"},
                                         {"BeginSpeedZ", "10"},
                                         {"BeginSpeedY", "1"},
                                         {"MoveTime", "100"},
                                         {"IsAutoZoom", "1"}},
                                        {{"Id", "2"}, {"BeginSpeedZ", "20"}, {"MoveTime", "50"}},
                                        {{"Id", "3"}, {"BeginSpeedZ", "10"}, {"AccelerationSpeedZ", "10"}}});
        // The types differ in how they move: 0 flies, 1 follows a target and 2 stays on the
        // ground. A stage of -1 is none, and 99 has no row, so NOTHING has no stage to run.
        SetTableRows("MoveTrail", {Trail(FLIGHT, 0, 1, 2), Trail(CHASE, 1, 3, -1), Trail(NOTHING, 0, -1, 99),
                                   Trail(SLIDE, 2, 1, -1)});
        m_Thing.InitMoveTrailLogic();
    }

    static TableCells Trail(int32_t id, int32_t type, int32_t stage1, int32_t stage2) {
        TableCells cells{
            {"Id", std::to_string(id)}, {"TrailType", std::to_string(type)}, {"StandDistance", "5"}};
        for (int i = 1; i <= 15; ++i)
            cells[s_StageColumns[i - 1]] = std::to_string(i == 1 ? stage1 : i == 2 ? stage2 : -1);
        return cells;
    }

    MyInt3 PositionAfter(int turns) {
        for (int i = 0; i < turns; ++i)
            m_Thing.TickMoveTrailLogic(TURN);
        return m_Thing.Position();
    }

    MyAction<int32_t> NoteEnd() {
        return [this](int32_t trailId) { m_Ends.push_back(trailId); };
    }

    static constexpr const char* s_StageColumns[] = {"StageID_1",  "StageID_2",  "StageID_3",  "StageID_4",
                                                     "StageID_5",  "StageID_6",  "StageID_7",  "StageID_8",
                                                     "StageID_9",  "StageID_10", "StageID_11", "StageID_12",
                                                     "StageID_13", "StageID_14", "StageID_15"};

    Thing& m_Thing;
    std::vector<int32_t> m_Ends;
};

TEST_F(MoveTrailTest, StagesHandOnWhatIsLeftOfTheTurn) {
    m_Thing.StartMoveTrail(FLIGHT, MyInt3::forward, NoteEnd());
    EXPECT_EQ(PositionAfter(1), MyInt3(0, 66, 660));
    // After 132 ms the first stage has used its 100 and covered 1000. The 32 ms left over go to
    // the second at 20 units a second, which adds 640.
    EXPECT_EQ(PositionAfter(1), MyInt3(0, 100, 1000 + 32 * 20));
    EXPECT_TRUE(m_Ends.empty());
    // The second stage has 18 ms left, which is 360 more. The rest of the turn is not used.
    EXPECT_EQ(PositionAfter(1), MyInt3(0, 100, 2000));
    EXPECT_EQ(m_Ends, std::vector{FLIGHT});
    EXPECT_FALSE(m_Thing.IsOnMoveTrail());
    EXPECT_EQ(PositionAfter(3), MyInt3(0, 100, 2000));
}

TEST_F(MoveTrailTest, AThrowCoversTheDistanceAimedAt) {
    OperateSkillData aim;
    aim.SkillDir = MyInt3::right;
    aim.SkillDistanceParam = MyFactor(10, 1); // twice what the stage was made for
    m_Thing.StartMoveTrail(FLIGHT, aim, false, nullptr);
    // StandDistance is 5, so an aim of 10 doubles the length of the first stage, which has
    // IsAutoZoom. The second keeps its 1000, and the height stays at 100.
    EXPECT_EQ(PositionAfter(3), MyInt3(2000 + 1000, 100, 0));

    aim.SkillDir = MyInt3::zero; // aims nowhere
    m_Thing.StartMoveTrail(SLIDE, aim, false, NoteEnd());
    // Without a direction the trail is not started at all, so no end is told either.
    EXPECT_FALSE(m_Thing.IsOnMoveTrail());
    EXPECT_TRUE(m_Ends.empty());
}

TEST_F(MoveTrailTest, AChaseEndsAtItsTarget) {
    Obj_Init_Data data;
    data.ObjID = 9;
    data.PosX = MyFactor(2, 1);
    ObjManager::Instance().CreateNewObj(ObjType::OBJ_SCENE_MODEL, data);
    m_Thing.SetPosition({0, 500, 0});
    m_Thing.StartMoveTrailToTarget(CHASE, 9, NoteEnd());
    PositionAfter(1);
    // Has no effect: the end is still told to the first caller, although this call passes none.
    m_Thing.StartMoveTrailToTarget(CHASE, 9, nullptr); // runs already
    // The speed falls from 10 by 10 a second, so three turns cover about 1.78 of the 2 units. A
    // fourth would lead past the target, and the thing is set down on it instead, at its own
    // height.
    EXPECT_EQ(PositionAfter(2).z, 0);
    EXPECT_TRUE(m_Ends.empty());
    EXPECT_EQ(PositionAfter(1), MyInt3(2000, 500, 0));
    EXPECT_EQ(m_Ends, std::vector{CHASE});

    m_Thing.StartMoveTrailToTarget(CHASE, 10, NoteEnd()); // nobody is there
    PositionAfter(1);
    EXPECT_EQ(m_Ends, (std::vector{CHASE, CHASE}));
}

TEST_F(MoveTrailTest, ATrailWithoutStagesEndsAtOnceAndMayStartTheNext) {
    // Called from within StartMoveTrail, before it returns. The trail that ended must be cleared
    // away by then, or the one started here would be lost.
    m_Thing.StartMoveTrail(NOTHING, MyInt3::forward, [this](int32_t trailId) {
        m_Ends.push_back(trailId);
        m_Thing.StartMoveTrail(SLIDE, MyInt3::forward, NoteEnd());
    });
    EXPECT_EQ(m_Ends, std::vector{NOTHING});
    // The stage also has a speed upwards, which this type of trail leaves out.
    EXPECT_EQ(PositionAfter(1), MyInt3(0, 0, 660)); // on the ground
    m_Thing.StopMoveTrail();
    EXPECT_EQ(PositionAfter(5), MyInt3(0, 0, 660));
    // Stopping is not an end: NoteEnd is not called for the trail that was cut off.
    EXPECT_EQ(m_Ends, std::vector{NOTHING});
}

} // namespace
} // namespace client
