/*
 * Runs scripts against the game's own exposed classes: tables, settings, text helpers, the log,
 * events, geometry and byte buffers. The tests prepare data in C++, let a script assert what it
 * sees and expect no error text back. Where data flows the other way, from scripts to C++, the C++
 * side records or rebuilds it and compares.
 */
#include "config/settings/global_config.h"
#include "event/game_event_manager.h"
#include "script/byte_buffer.h"
#include "support/script_fixture.h"
#include "support/table_named.h"
#include "support/temp_roots.h"

namespace client {
namespace {

class ExposedTest : public ScriptFixture {
protected:
    // Runs the text and expects no complaint.
    template <typename... V>
    void Check(const std::string& body, const V&... values) {
        // Run gives back the errors that were collected, so an assert that fails in the script
        // shows up here together with its text.
        EXPECT_EQ(Run(body, values...), "") << body;
    }
    TempRoots m_Roots;
};

TEST_F(ExposedTest, TablesAndTheirRows) {
    Table& rank = TableNamed("Rank");
    std::string types, row;
    // Builds one row from the table's own columns, so the test holds for whatever columns there
    // are: Icon is "gold", Reward2 is 12 and the others are 7, the key among them.
    for (const TableColumn& column : rank.Info().columns) {
        types += column.type == CellType::STRING ? "string\t" : "int\t";
        row += column.name == "Icon" ? "gold\t" : column.name == "Reward2" ? "12\t" : "7\t";
    }
    // Drops the tab behind the last cell, which would otherwise start one more column.
    types.pop_back(), row.pop_back();
    // The same row is written twice, giving key 7 two rows: index 1 finds the second and index 2
    // finds nothing.
    ASSERT_TRUE(FileHelper::WriteFileBytes(FileHelper::SavePathRoot() + "/Tables/Rank.txt",
                                           "\n" + types + "\n\n" + row + "\n" + row + "\n", true));
    rank.Load();
    // Reward indexes start at 0, so index 1 reads Reward2 and 3 is past the end, which gives -1.
    // Rows and lists refuse changes. The reader's callback gets the cells of a row and its key, so
    // cells ends up as the number of columns plus 7.
    Check("local T = Game.Table.TableManager "
          "local row = T.GetRankByID(7, 1) "
          "assert(row.Icon == 'gold' and row.LowSection == 7 and row:GetRewardCount() == 3) "
          "assert(row:GetRewardbyIndex(1) == 12 and row:GetRewardbyIndex(3) == -1) "
          "assert(T.GetRankByID(7, 2) == nil and T.GetRankByID(8, 0) == nil) "
          "assert(T.GetRankKeysList().Count == 1 and T.GetRankKeysList()[0] == 7) "
          "assert(T.GetRank().Count == 1 and T.GetRank()[7].Count == 2 and T.GetRank()[7][0].Icon == 'gold') "
          "for key, rows in T.GetRank():Each() do assert(key == 7 and rows[1].Icon == 'gold') end "
          "assert(not pcall(function() row.Icon = 'x' end)) "
          "assert(not pcall(function() T.GetRank():Clear() end)) "
          "local cells "
          "T.ReaderPList(Game.Table.Tab_Rank.GetInstanceFile(), "
          "function(values, key) cells = values.Count + key end) "
          "assert(cells == " +
          std::to_string(rank.Info().columns.size() + 7) + ")");
}

TEST_F(ExposedTest, SettingsTextsAndLog) {
    // 3661 seconds are one hour, one minute and one second. The index into '4|5' starts at 0, so 1
    // picks the 5.
    Check("local C = Game.GlobalConfig assert(C.IsOpenAI == false and C.IsReconnectEnterCombat == true) "
          "assert(C.GetSpeedRate(1) == 0 and not pcall(function() C.IsOpenAI = true end)) "
          "local T = Game.TextHelper assert(T.GetFormatTimeHHMMSS(3661) == '01:01:01') "
          "assert(T.TryGetIntValueByParseStr('4|5', '|', 1) == 5 and T.GetColorByString('ff0000').r == 1) "
          "T.CurLanguage = 10 assert(T.CurLanguage == 10) "
          "Game.LogUtil.m_AILogObjId = 4 assert(Game.LogUtil.m_AILogObjId == 4) "
          "Game.LogUtil.onOutputLog = Game.LogUtil.OnOutputLog(function() end) "
          "assert(Game.LogUtil.onOutputLog ~= nil) Game.LogUtil.onOutputLog = nil");
    // Without arguments the text is logged as it stands, placeholder included.
    EXPECT_EQ(Run("Game.LogUtil.ErrorLog('{0} of {1}', 1, 'x') Game.LogUtil.ErrorLog('{0}')"),
              "1 of x\n{0}\n");
}

TEST_F(ExposedTest, EventsFromScripts) {
    std::string seen;
    // Ends each value with ';' and each event with '|', so an event without values leaves a lone
    // '|'.
    EventHandler handler = [&](Args args) {
        for (const Value& value : args)
            seen += value.ToText() + ";";
        seen += "|";
    };
    GameEventManager& events = *Singleton<GameEventManager>::GetInstance();
    events.RegisterEventHandler("OverTryTribe", handler);
    Check("local D = Game.Events.GameEventDispatch D.DispatchEventToC('OverTryTribe', 5) "
          "D.DispatchEventToC('OverTryTribe', nil) D.DispatchEventToC('OverTryTribe', {1, 'a'}) "
          "D.DispatchEventToCGuide('OverTryTribe', nil)");
    // Four events: the value 5, nothing for nil, the table spread into two values, and the guide
    // variant, which passes the event's name as the value.
    EXPECT_EQ(seen, "5;||1;a;|OverTryTribe;|");
    // The manager is a singleton and its handler refers to the local variable seen, so it is
    // released before this test ends.
    events.Release();
    // Returns at once when run with an argument, so the call with eight values, one too many, is
    // made only by the run without one.
    const std::string errors = Run("local f = Game.Events.GameEventDispatch.DispatchEventToL "
                                   "if ... then return end f('E', 1, 2, 3, 4, 5, 6, 7, 8)");
    EXPECT_NE(errors.find("no more than 7 values"), std::string::npos) << errors;
}

TEST_F(ExposedTest, Geometry) {
    // The height of 9 doesn't count. MyInt3 holds thousandths, so 3000 and 4000 give a distance of
    // 5, just as 3 and 4 do with Vector3.
    Check("local U, P = Game.Utils, Game.MyInt3 "
          "assert(U.GetHorizontalDistance(P(0, 9, 0), P(3000, 0, 4000)):roundInt() == 5) "
          "assert(U.GetHorizontalDistance(Vector3(0, 9, 0), Vector3(3, 0, 4)) == 5) "
          "assert(U.GetVec3ByAngle(0).x == 1000 and tostring(Game.MyFactor(1, 2):single()) == '0.5')");
}

TEST_F(ExposedTest, ByteBuffers) {
    ByteBuffer buffer;
    buffer.WriteInt(-2);
    buffer.WriteLong(1ll << 62);
    buffer.WriteString("né");
    // Numbers have their low byte first: four bytes for the int and eight for the long. The string
    // has two bytes of length, which count the 3 bytes of its UTF-8 form and not its 2 characters.
    // That makes 4 + 8 + 2 + 3 = 17.
    EXPECT_EQ(buffer.ToBytes(), std::string("\xfe\xff\xff\xff\0\0\0\0\0\0\0\x40\x03\0n\xc3\xa9", 17));
    // The long is read as text because it is beyond what a double keeps exactly. At the end
    // ReadBytes gives an empty string, while ReadByte raises an error. What WriteBytes wrote comes
    // back through ReadBuffer with its zero byte intact.
    Check("local b = ... assert(b:ReadInt() == -2 and b:ReadLong() == '4611686018427387904') "
          "assert(b:ReadString() == 'n\\195\\169' and b:ReadBytes() == '' and not pcall(b.ReadByte, b)) "
          "local w = Game.NetWork.ByteBuffer() w:WriteByte(7) w:WriteDouble(0.5) w:WriteBytes('a\\0b') "
          "local r = Game.NetWork.ByteBuffer(w:ToBytes()) "
          "assert(r:ReadByte() == 7 and r:ReadDouble() == 0.5 and r:ReadBuffer() == 'a\\0b')",
          ByteBuffer(buffer.ToBytes()));
}

} // namespace
} // namespace client
