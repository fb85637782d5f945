/*
 * Plays effects from table rows on an object with a hand and checks when their nodes appear, hide
 * and go. Each test writes the Effect rows it needs, plays them through an EffectComponent and
 * then looks at the nodes under the hand or at the node handed to the callback. Delays and
 * durations are in milliseconds and are passed by running whole frames. Players and effect nodes
 * are pooled, so some tests also check that nobody touches a node that has passed on to another
 * player.
 */
#include "show/objects/effect_component.h"

#include "core/pooled_tool.h"
#include "engine/assets_fixture.h"
#include "engine/effects/particle_system.h"
#include "show/objects/fx_controller.h"
#include "show/shown_scene.h"
#include "support/table_rows.h"

namespace client {
namespace {

// One object with effects of its own; a frame is a tenth of a second.
class EffectComponentTest : public PackedAssetsTest {
protected:
    EffectComponentTest() {
        AddBundle({{"Effect/Test/Spark.template", "node Spark\n    node Part\n"}});
        // Point 1 leads to the node Hand, under which ActiveCount and the checks of ChildCount
        // look.
        SetTableRows("ModelPoint",
                     {{{"ModelTypeId", "1"}, {"Path", "Hand"}}, {{"ModelTypeId", "2"}, {"Path", ""}}});
        m_Object = Node::Create("Object");
        m_Hand = Node::Create("Hand", m_Object);
        m_Effects = PooledTool::Create<EffectComponent>();
        m_Effects->InitOnCamera(m_Object);
    }
    ~EffectComponentTest() override { PooledTool::Drop(m_Effects); }

    // Fills in what a test leaves out. Cells that the caller has given stay, since insert doesn't
    // overwrite a key: a row with ModelPointID 2 keeps its 2.
    static TableCells Row(int32_t id, TableCells cells) {
        cells.insert(
            {{"EffectID", std::to_string(id)}, {"ABPath", "Effect/Test/Spark"}, {"ModelPointID", "1"}});
        cells.insert({{"MaxOwnNum", "-1"}, {"IsFollowOwner", "1"}});
        return cells;
    }
    // An effect counts only if its node and its first child are both active. It therefore needs a
    // template with a child, such as Spark with its Part; for Dust, which has none, it can't be
    // used.
    int32_t ActiveCount() const {
        int32_t count = 0;
        for (const Node* effect : m_Hand->Children())
            count += effect->IsActive() && effect->Child(0)->IsActive();
        return count;
    }

    Node* m_Object;
    Node* m_Hand;
    EffectComponent* m_Effects;
};

TEST_F(EffectComponentTest, WaitsPlaysForItsTimeAndGoes) {
    SetTableRows("Effect", {Row(7, {{"DelayTime", "250"}, {"Duration", "350"}})});
    m_Effects->PlayEffect(7);
    // At 0.1 s the delay of 250 ms still runs, at 0.4 s the effect shows, and at 0.9 s it is past
    // 250 + 350 = 600 ms and its node has left the hand.
    Engine::RunFrame();
    EXPECT_EQ(ActiveCount(), 0) << "it waits";
    Frames(3);
    EXPECT_EQ(ActiveCount(), 1);
    Frames(5);
    EXPECT_EQ(m_Hand->ChildCount(), 0) << "its time is over";
}

TEST_F(EffectComponentTest, LimitsCountAllLoadsOfALife) {
    SetTableRows("Effect", {Row(7, {{"MaxOwnNum", "1"}}), Row(8, {})});
    int32_t answers = 0;
    const auto count = [&](Node* effect) { answers += effect != nullptr; };
    for (int32_t i = 0; i < 3; ++i) {
        // Stopping an effect doesn't give back its place under MaxOwnNum 1, so the second and
        // third play of 7 are refused. Effect 8 has -1, no limit, and answers three times.
        m_Effects->PlayEffect(7, count);
        m_Effects->StopEffect(7, true);
        m_Effects->PlayEffect(8, count);
    }
    EXPECT_EQ(answers, 1 + 3);
    // Three nodes of effect 8 are alive here, and one call to stop it takes away just one of them.
    m_Effects->StopEffect(8, false);
    EXPECT_EQ(ActiveCount(), 2) << "only the oldest ends";
}

// As the arrow of a tribe that was out of sight.
TEST_F(EffectComponentTest, WhatWasSwitchedOffWithItsOwnerShowsAgain) {
    SetTableRows("Effect", {Row(7, {})});
    Node* arrow = nullptr;
    m_Effects->PlayEffect(7, [&](Node* effect) { arrow = effect; });
    ASSERT_TRUE(arrow);
    // The owner, the node and its controller are switched off and on again in turn; after the
    // second round the child must be active too, or ActiveCount stays at 0.
    for (bool isVisible : {false, true}) {
        m_Effects->SetVisible(isVisible);
        arrow->SetActive(isVisible);
        arrow->GetComponent<FXController>()->SetVisible(isVisible);
        EXPECT_EQ(ActiveCount(), isVisible);
    }
}

// As the air behind a stone, which begins in a hand.
TEST_F(EffectComponentTest, WhatLastsAppearsWithItsOwnerAndAMomentIsMissed) {
    constexpr int32_t STREAK = 7, HASTE = 8, BLOW = 9, LATE = 10;
    SetTableRows("Effect", {Row(STREAK, {}), Row(HASTE, {{"Duration", "4500"}}),
                            Row(BLOW, {{"Duration", "1000"}}), Row(LATE, {{"DelayTime", "250"}})});
    // All four begin out of sight. STREAK, without a duration, and HASTE, with 4.5 s, are there at
    // the first look, while BLOW with its 1 s is missed for good.
    m_Effects->SetVisible(false);
    for (const int32_t effect : {STREAK, HASTE, BLOW, LATE})
        m_Effects->PlayEffect(effect);
    // A round lasts 0.4 s. LATE still waits at the first look, but its 250 ms pass during the
    // first round, which makes three from the second look on.
    for (const int32_t seen : {2, 3, 3}) {
        EXPECT_EQ(ActiveCount(), 0);
        m_Effects->SetVisible(true);
        EXPECT_EQ(ActiveCount(), seen);
        Frames(2);
        m_Effects->SetVisible(false);
        Frames(2);
    }
    // An effect stopped while hidden must not come back with its owner; HASTE and LATE remain.
    m_Effects->StopEffect(STREAK, true);
    m_Effects->SetVisible(true);
    EXPECT_EQ(ActiveCount(), 2) << "one ended out of sight";
}

TEST_F(EffectComponentTest, WhatIsLeftInTheSceneOutlivesItsOwnerAndHarmsNobody) {
    SetTableRows("Effect",
                 {Row(7, {{"ModelPointID", "2"}, {"Duration", "500"}, {"IsSetStartPosWithOwner", "1"}})});
    auto* mine = PooledTool::Create<EffectComponent>();
    mine->InitOnCamera(m_Object);
    m_Object->SetPosition({3, 0, 4});
    Ref<Node> effect;
    mine->PlayEffect(7, [&](Node* node) { effect = node; });
    ASSERT_TRUE(effect);
    ExpectNear(effect->Position(), {3, 0, 4});
    // No frame has run since the effect began, so it is still under way when its player goes back
    // to the pool.
    PooledTool::Drop(mine);
}

// Dust stays where the stone broke, though it flies in the world and at once.
TEST_F(EffectComponentTest, ParticlesSetOutFromWhereTheEffectIs) {
    // A single burst without speed from a point stays where it was born. As the particles live in
    // world space, any sent out before the node had its place would pull the centre of the bounds
    // away from {3, 0, 4}.
    AddBundle({{"Effect/Test/Dust.template", R"(node Dust
    [ParticleSystem]
        m_IsLoop = false
        m_Duration = 0.1
        m_Burst = 1
        m_IsInWorld = true
        m_StartSpeed = 0
        m_Shape = POINT
)"}});
    SetTableRows("Effect", {Row(7, {{"ABPath", "Effect/Test/Dust"}})});
    m_Object->SetPosition({3, 0, 4});
    ParticleSystem* dust = nullptr;
    m_Effects->PlayEffect(7, [&](Node* effect) { dust = effect->GetComponent<ParticleSystem>(); });
    ASSERT_TRUE(dust);
    Frames(3);
    ExpectNear(dust->WorldBounds().center, {3, 0, 4});
}

TEST_F(EffectComponentTest, WhatWasHiddenWithItsParentEndsAllTheSame) {
    SetTableRows("Effect", {Row(7, {{"Duration", "350"}})});
    m_Effects->PlayEffect(7);
    Engine::RunFrame();
    // The parent is off for a whole frame. The effect must show again with it and still keep its
    // end: eight frames in all are well past 350 ms.
    m_Hand->SetActive(false);
    Engine::RunFrame();
    m_Hand->SetActive(true);
    EXPECT_EQ(ActiveCount(), 1);
    Frames(6);
    EXPECT_EQ(m_Hand->ChildCount(), 0);
}

// Whoever was given the pooled node next keeps it.
TEST_F(EffectComponentTest, AnEndedEffectIsNobodysAnyMore) {
    SetTableRows("Effect", {Row(7, {})});
    Node* first = nullptr;
    m_Effects->PlayEffect(7, [&](Node* effect) { first = effect; });
    // The pool hands out the same node again, so a bare pointer couldn't tell the old effect from
    // the new one. The handle must.
    const PlayedEffect mine(first);
    EXPECT_EQ(mine.GetNode(), first);
    mine.Get()->Release(); // past its player
    auto* other = PooledTool::Create<EffectComponent>();
    other->InitOnCamera(m_Object);
    Node* second = nullptr;
    other->PlayEffect(7, [&](Node* effect) { second = effect; });
    EXPECT_EQ(second, first);
    EXPECT_EQ(mine.GetNode(), nullptr);
    // The first player still once played on this node, but stopping all its effects must spare the
    // one that now belongs to the other player.
    m_Effects->StopAllEffect(true);
    EXPECT_EQ(ActiveCount(), 1);
    PooledTool::Drop(other);
}

TEST_F(EffectComponentTest, AMissingRowOrAssetAnswersWithNothing) {
    SetTableRows("Effect", {Row(7, {{"ABPath", "Effect/Test/Nothing"}})});
    int32_t refusals = 0;
    // One id has no row, the other has a row whose asset is in no bundle. Both must still call
    // back, with null, so that a caller isn't left waiting.
    m_Effects->PlayEffect(99, [&](Node* effect) { refusals += effect == nullptr; });
    m_Effects->PlayEffect(7, [&](Node* effect) { refusals += effect == nullptr; });
    EXPECT_EQ(refusals, 2);
}

} // namespace
} // namespace client
