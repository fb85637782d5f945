/*
 * Tests how a skill's operations are reached, by scripts and by name, with a skill that writes its
 * arguments into a string. Script calls and PushEvent both end in the same named operations:
 * without a delay they run at once, otherwise OnSkillTick runs them when their time has come.
 * TakeLines hands over what was written since the last look and empties it.
 */
#include "battle/skills/skill/skill_script_action.h"

#include "battle/skills/skill/skill_scripts.h"
#include "core/pooled_tool.h"
#include "support/battle_numbers.h"
#include "support/script_fixture.h"

namespace client {
namespace {

// A skill that writes down what it does.
class Writer final : public SkillAction {
public:
    static void Expose();
    std::string TakeLines() { return std::exchange(m_Lines, {}); }

private:
    std::span<const NamedSkillAction> NamedActions() const override;
    void Write(int32_t whole, bool flag, float number, MyFactor factor) {
        m_Lines += Text::Format("{0} {1} {2} {3}/{4}\n", whole, flag, number, factor.nom, factor.den);
    }
    void Stop() { CleanUp(); }
    std::string m_Lines;
    struct Scripts;
};

void WriteTwice(Writer& action, uint32_t delay, int32_t whole) {
    action.PushEvent(delay, "Write", whole);
    action.PushEvent(delay, "Write", whole + 1);
}

struct Writer::Scripts {
    // One table for both uses: NamedActions takes from it the names events are pushed under,
    // Expose the names scripts call. The extension adds a shorter form of ScriptWrite.
    static constexpr SkillScriptMember MEMBERS[] = {
        SKILL_ACTION(Writer, ScriptWrite, "Write", Write),
        {SCRIPT_EXTENSION(Writer, ScriptWrite, &WriteTwice)},
        SKILL_ACTION(Writer, ScriptStop, "Stop", Stop),
    };
};

std::span<const NamedSkillAction> Writer::NamedActions() const {
    // Static, since the returned span only points at it and is used after the call.
    static constexpr auto actions = NamedActionsOf(Scripts::MEMBERS);
    return actions;
}

void Writer::Expose() {
    static constexpr auto members = ScriptMembersOf(Scripts::MEMBERS);
    client::Expose<Writer, SkillAction>("Test.Writer", members);
}

class SkillScriptActionTest : public ScriptFixture {
protected:
    static void SetUpTestSuite() {
        // Writer is exposed as derived from SkillAction, so the skills' own classes go first.
        ExposeSkills();
        Writer::Expose();
    }
    ~SkillScriptActionTest() override { m_Skill->Release(); }

    Writer* m_Skill = PooledTool::Create<Writer>();
};

TEST_F(SkillScriptActionTest, ScriptsOrderByTheOperationsParameters) {
    EXPECT_EQ(Run("local skill = ... skill:ScriptWrite(0, 7, true, 1.2345, -0.0259)", m_Skill), "");
    // Fractions are cut to thousandths: -0.0259 becomes -25/1000, not -26.
    EXPECT_EQ(m_Skill->TakeLines(), "7 True 1.234 -25/1000\n");
    EXPECT_EQ(Run("local skill = ... skill:ScriptWrite(0, 3)", m_Skill), "");
    // With the whole number alone the extension answers and pushes 3 and 4. The numbers it leaves
    // out arrive as -1 thousandth, the flag as false.
    EXPECT_EQ(m_Skill->TakeLines(), "3 False -0.001 -1/1000\n4 False -0.001 -1/1000\n");
    // A flag without the two numbers after it fits neither form.
    EXPECT_NE(Run("local skill = ... skill:ScriptWrite(0, 7, true)", m_Skill), "");
}

TEST_F(SkillScriptActionTest, WhatIsOrderedForLaterWaitsForTheSkillsTicks) {
    m_Skill->PushEvent(100, "Write", 1);
    m_Skill->PushEvent(60, "Write", 2);
    m_Skill->OnSkillTick(66);
    EXPECT_EQ(m_Skill->TakeLines(), "2 False -0.001 -1/1000\n");
    // Stop runs at once and drops what waits. The tick below brings the time to 132 ms, past the
    // 100 of the first order, which would otherwise be written now.
    m_Skill->PushEvent(0, "Stop");
    m_Skill->OnSkillTick(66);
    EXPECT_EQ(m_Skill->TakeLines(), "");
}

TEST_F(SkillScriptActionTest, AnUnknownNameIsLogged) {
    m_Skill->PushEvent(0, "Sing");
    EXPECT_EQ(m_Errors.Take(), "skill pushEvent failed for not contains key Sing\n");
}

} // namespace
} // namespace client
