/*
 * Tests object pools, one for each type, that hand released objects out again. A released object
 * goes to the back of its pool's queue, and its next life starts with fresh state at the same
 * address. References must therefore tell lives apart and not just addresses. The pools are shared
 * by the whole process, so the fixture empties them before each test.
 */
#include "core/pooled_tool.h"

#include <gtest/gtest.h>

#include <functional>

namespace client {
namespace {

// Holds the fields that go back to their initial values with each new life.
struct SkillState {
    int32_t m_Charge = 3;
    std::vector<int32_t> m_Targets;
};

struct Skill : Pooled<SkillState> {
    using SkillState::m_Charge;
    using SkillState::m_Targets;
    int32_t releases = 0;
    std::function<void()> onRelease;

protected:
    void OnRelease() override {
        ++releases;
        if (onRelease)
            onRelease();
    }
};

struct Impact : Skill {};

class PooledToolTest : public testing::Test {
protected:
    void SetUp() override { PooledTool::CleanUpAll(); }
};

TEST_F(PooledToolTest, HandsOutTheOldestFreeObject) {
    PooledTool::PreCreate<Skill>(3);
    Skill* skills[4];
    for (int i = 0; i < 4; ++i) {
        skills[i] = PooledTool::Create<Skill>();
        EXPECT_EQ(skills[i]->Id(), i + 1);
    }
    EXPECT_EQ(PooledTool::Create<Impact>()->Id(), 1);
    skills[2]->Release();
    skills[0]->Release();
    skills[0]->Release(); // a second hand-back has no effect
    EXPECT_EQ(PooledTool::Create<Skill>(), skills[2]);
    EXPECT_EQ(PooledTool::Create<Skill>(), skills[0]);
    // Had the double release queued the object twice, it would come out again here. Instead the
    // pool is exhausted and makes its fifth object.
    EXPECT_EQ(PooledTool::Create<Skill>()->Id(), 5);
}

TEST_F(PooledToolTest, HandsBackByTheObjectsOwnType) {
    Impact* impact = PooledTool::Create<Impact>();
    // Released through the base type, the object must still go back to the pool of Impact.
    static_cast<Skill*>(impact)->Release();
    EXPECT_NE(static_cast<Skill*>(impact), PooledTool::Create<Skill>());
    EXPECT_EQ(impact, PooledTool::Create<Impact>());
}

TEST_F(PooledToolTest, AStaleObjectIsNotTakenForANewOne) {
    Skill* stale = PooledTool::Create<Skill>();
    Ref<Skill> ref = stale;
    PooledTool::CleanUpAll();
    EXPECT_EQ(ref.Get(), stale); // it is still its user's
    Skill* fresh = PooledTool::Create<Skill>();
    // Numbering starts again after the clean-up, so the old and the new object both have the
    // number 1. Releasing the old one must not end the new one's life.
    EXPECT_EQ(fresh->Id(), 1);
    stale->Release();
    EXPECT_EQ(ref.Get(), nullptr);
    EXPECT_TRUE(fresh->IsValid());
    EXPECT_EQ(PooledTool::Create<Skill>()->Id(), 2);
}

TEST_F(PooledToolTest, EveryLifeStartsAnew) {
    Skill* skill = PooledTool::Create<Skill>();
    skill->m_Charge = 9;
    skill->m_Targets.assign(100, 1);
    skill->Release();
    EXPECT_EQ(PooledTool::Create<Skill>(), skill);
    EXPECT_EQ(skill->m_Charge, 3);
    EXPECT_TRUE(skill->m_Targets.empty());
    EXPECT_GE(skill->m_Targets.capacity(), 100u); // no allocation when the battle goes on
}

TEST_F(PooledToolTest, EndsALifeOnce) {
    Skill* skill = PooledTool::Create<Skill>();
    skill->onRelease = [skill] {
        // The object is still valid during its callback, so the nested Release has to be stopped
        // by something other than validity.
        EXPECT_TRUE(skill->IsValid());
        skill->Release(); // as a callback may that hears of the end
    };
    skill->Release();
    skill->Release();
    EXPECT_EQ(skill->releases, 1);
    EXPECT_FALSE(skill->IsValid());
}

// A battle's tables hold released objects until their next clean-up, so such references are made.
TEST_F(PooledToolTest, NoReferenceOutlivesALife) {
    Skill* skill = PooledTool::Create<Skill>();
    Ref<Skill> before = skill;
    skill->Release();
    // Made from an object that is already released, this reference must stay empty even when the
    // address comes alive again.
    Ref<Skill> between = skill;
    EXPECT_EQ(PooledTool::Create<Skill>(), skill);
    EXPECT_EQ(before.Get(), nullptr);
    EXPECT_EQ(between.Get(), nullptr);
    EXPECT_EQ(Ref<Skill>(skill).Get(), skill);
}

TEST_F(PooledToolTest, HoldsWhatABattleStillWalksOver) {
    PooledTool::HoldReleased(true);
    Skill* dead = PooledTool::Create<Skill>();
    dead->Release();
    EXPECT_NE(PooledTool::Create<Skill>(), dead);
    // Held objects become available in one go, while holding stays on for later releases.
    PooledTool::ReuseReleased();
    EXPECT_EQ(PooledTool::Create<Skill>(), dead);
    dead->Release();
    // Switching holding off frees what was held and leaves the shared setting off for later tests.
    PooledTool::HoldReleased(false);
    EXPECT_EQ(PooledTool::Create<Skill>(), dead);
}

// Older than the pool, so that it goes after everything that is made later.
struct Manager {
    ~Manager() {
        // The parent process never sets the pointer, and this destructor runs there too.
        if (skill)
            skill->Release();
    }
    Skill* skill = nullptr;
} s_Manager;

TEST_F(PooledToolTest, TakesObjectsBackWhileTheProcessEnds) {
    auto end = [] {
        s_Manager.skill = PooledTool::Create<Skill>();
        s_Manager.skill->onRelease = [] { std::fputs("released", stderr); };
        // Unlike an abrupt end, std::exit runs the destructors of static objects, and the
        // manager's Release is what prints the expected text. It happens in the child process of
        // the death test.
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "released");
}

} // namespace
} // namespace client
