#pragma once

#include "battle/ai/ai_logic_tribe.h"
#include "core/math/utils_geometry.h"
#include "core/text.h"
#include "support/tribe_battle_fixture.h"

namespace client {

// Bots whose wishes the test writes. They stand where it puts them, since all other wishes are a hundred
// thousand times weaker, until it makes them act.
class BotTest : public TribeBattleFixture, LogHost {
protected:
    BotTest() {
        LogUtil::SetHost(this);
        GlobalSettings settings = GlobalConfig::Values();
        settings.IsOpenAI = true;
        settings.MaxPathFindDistance = 50;
        GlobalConfig::Use(settings);
        SetTableRows("ModelCollider", {{{"Id", "1"}, {"SizeParam_1", "0.5"}}});
        SetTableRows("Model", {{{"Id", "1"}, {"ModelColliderScale", "1"}, {"ModelColliderID_1", "1"}}});
        SetTemper({});
    }
    ~BotTest() override {
        LogUtil::m_AILogObjId = 0;
        LogUtil::SetHost(nullptr);
    }

    // The cells of the tables whose names begin with "TribeAI". Call it before the battle begins.
    void SetTemper(std::map<std::string, TableCells> tables) {
        tables["RandomMove"].insert({{"StandRate", "1000"}});
        tables["Track"].insert(
            {{"CombatRange", "30"}, {"SelectTargetWeight_2", "1"}, {"TrackMerCountModifyList", "1"}});
        tables["UseSkill"].insert({{"UseSkillMerCountModifyList", "1"}});
        tables["AttackNpc"].insert({{"AttackNpcMerCountModifyList", "1"}});
        tables["OpenAltar"].insert({{"BaseAltarMerRateData", "1"}, {"ColorAltarMerRateData", "1"}});
        TableCells rule{{"AutoAimSkillDeltaTime", "1000000"}};
        const struct {
            const char *name, *table, *column;
        } all[] = {{"RandomMove", "TribeAIRandomMove", "AIRandomMoveId"},
                   {"MoveToSafe", "TribeAIMoveToSafe", "AIMoveToSafeId"},
                   {"PickRes", "TribeAIPickRes", "AIPickResId"},
                   {"Campsite", "TribeAICampsite", "AICampsiteId"},
                   {"Dodge", "TribeAIDodge", "AIDodgeId"},
                   {"HealFriend", "TribeAIHealFriend", "AIHealFriendId"},
                   {"OpenHeap", "TribeAIOpenHeap", "AIOpenHeapId"},
                   {"Track", "TribeAITrackTargetTribe", "AITrackTargetTribeId"},
                   {"UseSkill", "TribeAIUseSkill", "AIUseSkillId"},
                   {"AttackNpc", "TribeAIAttackNPC", "AIAttackNpcId"},
                   {"Escape", "TribeAIEscape", "AIEscapeId"},
                   {"OpenAltar", "TribeAIOpenAltar", "AIOpenAltarId"},
                   {"Sunshine", "TribeAISunshine", "AISunReviveId"}};
        for (const auto& [name, table, column] : all) {
            TableCells cells = tables[name];
            cells["Id"] = rule[column] = "1";
            SetTableRows(table, {cells});
        }
        rule["Id"] = "1";
        m_Player.AIRuleId = 1;
        SetTableRows("TribeAIRule", {rule});
    }

    static AILogic_Tribe& Brain(int32_t id) { return static_cast<AILogic_Tribe&>(*Tribe(id).ObjAILogic()); }

    // Places are in world units.
    static void Place(int32_t id, float x, float z) {
        Tribe(id).StopMove();
        Tribe(id).SetPosition({x, 0.0f, z});
    }

    // Lets the bot think, and tells what it would like to do beside standing, as "PICK_RES 0.003".
    std::string Wishes(int32_t id) {
        m_Lines.clear();
        LogUtil::m_AILogObjId = id;
        Brain(id).OnAIFinished();
        Brain(id).Tick(0);
        LogUtil::m_AILogObjId = 0;
        std::string wishes;
        for (std::string_view line : Text::Split(m_Lines, '\n')) {
            const size_t begin = line.find("add ai APSST_");
            if (begin == line.npos || line.find("APSST_STAND") != line.npos)
                continue;
            line.remove_prefix(begin + 13);
            const size_t name = line.find(" rate "), rate = name + 6;
            wishes += wishes.empty() ? "" : ", ";
            wishes.append(line, 0, name).append(" ").append(line, rate, line.find(" /") - rate);
        }
        return wishes;
    }

    // Seconds until the bot does something else, 30 at the most.
    int32_t SecondsBusy(int32_t id, AIPlayerSubStateType activity) {
        int32_t seconds = 0;
        for (; seconds < 30 && Brain(id).CurAIType() == activity; ++seconds)
            RunSeconds(1);
        return seconds;
    }

    // Bot 1 does what the test is about whenever it can; all others stay where they are.
    void Start(BattleType type, std::initializer_list<int32_t> teams,
               std::map<std::string, TableCells> temper, TableCells battle = {}) {
        temper["RandomMove"].insert({{"StandRate", "0.001"}});
        SetTemper(std::move(temper));
        Begin(type, teams, std::move(battle));
        for (size_t id = 2; id <= teams.size(); ++id)
            Tribe(static_cast<int32_t>(id)).EnableAILogic(false);
        Place(1, 0, 0);
    }

    static float DistanceFrom(int32_t id, MyInt3 place) {
        return Utils::GetHorizontalDistance(Tribe(id).Position(), place).single();
    }

private:
    bool IsEnableLogOnConsole() override { return LogUtil::m_AILogObjId != 0; }
    void WriteConsole(LOG_TYPE, const std::string& line) override { m_Lines += line + "\n"; }
    void ReportError(const std::string& text) override { ADD_FAILURE() << text; }

    std::string m_Lines; // of the log
};

} // namespace client
