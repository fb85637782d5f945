/*
 * Checks the debug console without a battle: how it splits a line into words, walks through its
 * history, words its refusals, describes the device and opens. Most tests make a console of their
 * own, feed it lines and look at the last message, which is where a command's reply ends up.
 */
#include "tools/debug_console.h"

#include "battle/flow/combat_manager.h"
#include "config/running_scene.h"
#include "support/error_lines.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Clearing first leaves only messages of this line. If the last one isn't output, the result is
// empty, so an empty text can also mean that the command failed.
std::string Reply(DebugConsole& console, const char* line) {
    console.Clear();
    console.Execute(line);
    return console.Messages().back().type == DebugConsole::MessageType::OUTPUT
               ? console.Messages().back().text
               : "";
}

TEST(DebugConsoleTest, CutsALineIntoTheWordsOfItsCommand) {
    DebugConsole console;
    DebugConsole::Words words;
    // The two keywords are split differently. For Foo the line is put in lower case and cut at
    // spaces, with repeated ones dropped; cmd keeps all that follows it as one word, double space
    // included.
    for (const char* keyword : {"Foo", "CMD"})
        console.RegisterCommand(keyword, [&](const DebugConsole::Words& given) {
            words = given;
            return "one\ntwo\n";
        });
    console.Execute(" FOO a  b ");
    EXPECT_THAT(words, ElementsAre("foo", "a", "b"));
    EXPECT_EQ(console.Messages().back().ToGUIString(), "= one\n= two\n");
    console.Execute("cmd a  b");
    EXPECT_THAT(words, ElementsAre("cmd", "a  b"));
    // A line of a single word reaches the handler as it was typed, yet finds its command in any
    // case.
    console.Execute("FOO");
    EXPECT_THAT(words, ElementsAre("FOO"));
    console.UnRegisterCommand("foo");
    // The refusal names the keyword in lower case, without the words after it.
    EXPECT_EQ(Reply(console, "Foo 1"), "*** Unknown Command: foo ***");
}

TEST(DebugConsoleTest, TheArrowKeysWalkThroughWhatWasEntered) {
    DebugConsole::History history;
    // With nothing entered so far, the typed text comes back unchanged.
    EXPECT_EQ(history.Fetch("typed", true), "typed");
    history.Add("a");
    history.Add("b");
    std::vector<std::string> seen;
    // Each result becomes the text of the next step, as in an input field. Two steps back give b
    // and a, two forward b and "typed", where a third stays. Going back again, the step beyond the
    // oldest entry comes round to "typed".
    for (bool isOlder : {true, true, false, false, false, true, true, true})
        seen.push_back(history.Fetch(seen.empty() ? "typed" : seen.back(), isOlder));
    EXPECT_THAT(seen, ElementsAre("b", "a", "b", "typed", "typed", "b", "a", "typed"));
}

TEST(DebugConsoleTest, CommandsRefuseWhatTheyCannotDo) {
    DebugConsole console;
    ErrorLines errors;
    // Without a battle there is no player and no tribe, so these commands must answer with a text
    // instead of reaching for one. The last line asks for the help of a command.
    for (const auto& [line, reply] : {std::pair("+ 10001", "input error format"),
                                      {"rd CB", "input error format"},
                                      {"-buff", "main player is null"},
                                      {"+buff 1", "tribe is null"},
                                      {"kill 77", "can not find tribe by ObjID 77"},
                                      {"connectbattle 127.0.0.1", "False"},
                                      {"/? kill", "kill tribe\nkills a tribe"}})
        EXPECT_EQ(Reply(console, line), reply) << line;
    // A refusal is only a reply. The "@" line below is the opposite: no output, but an error in
    // the log.
    EXPECT_EQ(errors.Take(), "");
    EXPECT_EQ(Reply(console, "@ ALL 1"), ""); // only "all" is everybody
    EXPECT_THAT(errors.Take(), HasSubstr("console command @"));
}

TEST(DebugConsoleTest, TellsAllAboutTheDevice) {
    DebugConsole console;
    const std::string told = Reply(console, "sys");
    // Each search starts where the last label was found, so the labels must also come in this
    // order. The assertion stops at the first missing one, as the next search would have no place
    // to start.
    size_t place = 0;
    for (const char* label :
         {"Engine Ver: ", "Platform: ", "Screen:(", "Level: ", "Quality: ", "Data Path: ", "Cache Path: ",
          "Persistent Path: ", "Streaming Path: ", "Net Reachability: "}) {
        place = told.find(label, place);
        ASSERT_NE(place, told.npos) << label << told;
    }
}

TEST(DebugConsoleTest, OpensOnlyWithThePassword) {
    DebugConsole console;
    // The first request has no password behind it and is dropped, so the console must be asked
    // again once there is one.
    console.SetOpen(true);
    EXPECT_FALSE(console.IsOpen());
    console.SetGMPassword("word");
    console.SetOpen(true);
    EXPECT_TRUE(console.IsOpen());
}

} // namespace
} // namespace client
