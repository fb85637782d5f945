/*
 * Gives tests of impacts a table of impacts, a script that reports their stages and short ways to
 * apply them. SetUp loads the default script, and a test then calls SetImpacts and hands out
 * impacts by their place in that list. What the scripts write is read back as lines.
 */
#pragma once

#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill_fixture.h"

namespace client {

// Tribes under impacts. The script "Buff" writes the stages of an impact with its id.
class ImpactTest : public SkillTest {
protected:
    void SetUp() override {
        SkillTest::SetUp();
        // Tables that these tests don't fill are set to have no rows.
        for (const char* table : {"CampsiteConfig", "CopyScene", "DeathShow", "TalentCard"})
            SetTableRows(table, {});
        LoadScripts(R"(
Buff = {}
for _, what in ipairs({"Start", "Activate", "FadeOut"}) do
    Buff["OnImpact" .. what] = function(impact) Write(what .. " " .. impact:GetImpactInfoId()) end
end
)");
    }

    // Numbered from 1 on. Without other cells an impact succeeds, has no limits and lasts for ever.
    static void SetImpacts(std::vector<TableCells> rows) {
        // Inserting keeps cells that are already there, so a row's own values win over these
        // defaults. A success of 1000 in a thousand is certain.
        for (size_t i = 0; i < rows.size(); ++i)
            rows[i].insert({{"ImpactID", std::to_string(i + 1)},
                            {"FileName", "Buff"},
                            {"ContinueTime", "-1"},
                            {"FadeOutRule", "-1"},
                            {"MutexPriority", "-1"},
                            {"TransferId", "-1"},
                            {"StartSoundId", "-1"},
                            {"SuccessPercent", "1000"}});
        SetTableRows("Impact", rows);
    }

    // A remaining time of 0 leaves the duration to the impact's row.
    static ImpactInfo From(const Obj_Character* exerter, int32_t impactId = 1, int32_t remainTime = 0) {
        return ImpactInfo::Create(impactId, exerter, -1, -1, remainTime, true);
    }
    // Nobody is named as the one who applied it, so rules that depend on the sender need From with
    // a character instead.
    static void Receive(Obj_Character& owner, int32_t impactId = 1, int32_t remainTime = 0) {
        owner.ReceiveImpact(From(nullptr, impactId, remainTime), false);
    }

    static void SetAttr(Obj_Tribe& tribe, AttrType attr, int32_t value) {
        tribe.SetAttrValue(attr, value, AttrDataType::TOTAL, true);
    }
    static int32_t Attr(const Obj_Tribe& tribe, AttrType attr) { return tribe.GetAttrValue(attr).Value(); }
};

} // namespace client
