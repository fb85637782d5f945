/*
 * Writes one settings file with a different mistake on nearly every line, runs CheckSettings over
 * its folder and looks for each message by line number. The table checker passed in has checked no
 * folder, so it knows no rows, and the one atlas holds a single picture. Messages are matched by
 * parts and in no order, so further messages don't fail the first loop; the second loop guards two
 * values that must pass.
 */
#include "check/settings_checker.h"
#include "check/table_checker.h"

#include "support/temp_roots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

namespace client {
namespace {

using testing::Contains;
using testing::HasSubstr;

TEST(SettingsCheckerTest, NamesEveryMistakeWithItsLine) {
    TempRoots roots;
    std::filesystem::create_directories(roots.Folder() + "/Config");
    std::filesystem::create_directories(roots.Folder() + "/Toys.atlas");
    // The file stays empty, for its name is enough to make red a known picture. Blue has no file
    // and is reported.
    std::ofstream(roots.Folder() + "/Toys.atlas/red.svg");
    // The numbers at the right are the lines of the written file, which the expected messages
    // repeat. A line put in or taken out shifts all that follow. The stream is a temporary, so the
    // text is flushed and closed before the check reads it.
    std::ofstream(roots.Folder() + "/Config/GlobalConfig.ini") << "\n"                                // 1
                                                                  "[DEBUG]\n"                         //
                                                                  "# remark\n"                        //
                                                                  "isopenai=yes\n"                    // 4
                                                                  "IsOpenAI=True\n"                   //
                                                                  "PoisonFirstCd=3\n"                 // 6
                                                                  "[COMMON]\n"                        //
                                                                  "PoisonFirstCd=3000000000\n"        // 8
                                                                  "TeamBlueColor=1,,0\n"              //
                                                                  "SpeakerMaxVolumePc=\n"             // 10
                                                                  "SafeTextInColor=red\n"             //
                                                                  "SyncLogServerUrl=http://a/?b=c\n"  // 12
                                                                  "BugMsgServerUrl=\n"                //
                                                                  "[TALENT]\n"                        //
                                                                  "TalentSlotNameIds=1:2,3\n"         // 15
                                                                  "TalentSlotColor=1:FFFFFF,x:2\n"    //
                                                                  "[UI]\nDefaultAltarColor=#FFFFFF\n" // 18
                                                                  "PlayerWinTipId=7\nPlayerDeadTipId=-1\n" //
                                                                  "BadgeLevelIcon=red,blue\n" // 21
                                                                  "ViewRatio=0,1\n"           //
                                                                  "[OTHER]\n";
    std::vector<std::string> mistakes = CheckSettings(roots.Folder(), TableChecker());
    for (const char* expected :
         {"Config/GlobalConfig.ini:1: only remarks", ":4: isopenai: \"yes\"", ":5: IsOpenAI stands in line 4",
          ":6: [DEBUG] has no setting PoisonFirstCd", ":8: PoisonFirstCd: \"3000000000\"",
          ":9: TeamBlueColor: \"\"", ":10: HexToInt", ":11: SafeTextInColor: \"red\"", ":12: this is neither",
          ":15: TalentSlotNameIds: an entry is no key", ":16: load str 1:FFFFFF,x:2 index 1 x:2 id error",
          ":18: DefaultAltarColor: \"#FFFFFF\"", ":19: PlayerWinTipId: StrDictionary has no row 7",
          ":21: BadgeLevelIcon: no atlas has a picture blue", ":22: ViewRatio: fractions have a point",
          ":23: there is no section OTHER", "Config/GlobalConfig.ini: [COMMON] lacks SyncLogServerUrl"})
        EXPECT_THAT(mistakes, Contains(HasSubstr(expected)));
    // An empty address and a tip id of -1 are accepted, although the id 7 just before it is
    // reported as a missing row.
    for (const std::string& mistake : mistakes)
        EXPECT_THAT(mistake, testing::Not(testing::ContainsRegex("BugMsgServerUrl|PlayerDeadTipId")));
}

} // namespace
} // namespace client
