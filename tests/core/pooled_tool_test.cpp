#include "core/pooled_tool.h"

#include <gtest/gtest.h>

namespace client {
namespace {

struct Skill : PooledObj {
    int allocs = 0;
    void Alloc() override {
        PooledObj::Alloc();
        ++allocs;
    }
    void Release() override {
        PooledObj::Release();
        PooledTool::Release(this);
    }
};
struct Impact : Skill {};

class ObjectPoolTest : public testing::Test {
protected:
    void SetUp() override { PooledTool::CleanUpAll(); }
};

TEST_F(ObjectPoolTest, HandsOutTheOldestFreeObject) {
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
    EXPECT_EQ(PooledTool::Create<Skill>()->Id(), 5);
}

TEST_F(ObjectPoolTest, HandsBackByTheObjectsOwnType) {
    Impact* impact = PooledTool::Create<Impact>();
    static_cast<Skill*>(impact)->Release();
    EXPECT_NE(static_cast<Skill*>(impact), PooledTool::Create<Skill>());
    EXPECT_EQ(impact, PooledTool::Create<Impact>());
}

TEST_F(ObjectPoolTest, AStaleObjectIsNotTakenForANewOne) {
    Skill* stale = PooledTool::Create<Skill>();
    Ref<Skill> ref = stale;
    PooledTool::CleanUpAll();
    EXPECT_EQ(ref.Get(), stale); // it is still its user's
    Skill* fresh = PooledTool::Create<Skill>();
    EXPECT_EQ(fresh->Id(), 1);
    stale->Release();
    EXPECT_EQ(ref.Get(), nullptr);
    EXPECT_TRUE(fresh->IsValid());
    EXPECT_EQ(PooledTool::Create<Skill>()->Id(), 2);
}

TEST_F(ObjectPoolTest, ReferencesNoticeARelease) {
    Skill* skill = PooledTool::Create<Skill>();
    Ref<Skill> ref = skill;
    skill->Release();
    EXPECT_EQ(PooledTool::Create<Skill>(), skill);
    EXPECT_EQ(ref.Get(), nullptr);
}

} // namespace
} // namespace client
