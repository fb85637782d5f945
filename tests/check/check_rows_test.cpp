/*
 * Runs check_rows.py on a project where a list of named rows, the tables and the code using the
 * names agree, then breaks one side of that agreement per test. The constructor sets up the
 * agreeing state, so a test rewrites only the files it is about. Expected line numbers count from
 * 1 in the text written here.
 */
#include "check/small_project.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class CheckRowsTest : public SmallProject {
protected:
    CheckRowsTest() {
        // FIRST_DOLL covers rows 3 to 5, so all three must stand in Toy.txt. The script's use of
        // it plus 1 counts as a use of the name.
        Write("src/config/schema/named.rows", "# remark\n"
                                              "Toy as ToyId\n"
                                              "    1     BALL\n"
                                              "    3..5  FIRST_DOLL    of three\n");
        Write("data/Tables/Toy.txt", "Id\tRemark\n\n\n1\t\n3\t\n4\t\n5\t\n# 6\t\n");
        Write("data/Tables/StrDictionary.txt", "Id\tRemark\n\n\n7\t\n");
        Write("src/toy.cpp", "Play(ToyId::BALL);\n");
        Write("data/Lua/Toys.lua", "Play(ToyId.FIRST_DOLL + 1)\n");
    }
    std::vector<std::string> Check() { return MistakesOf("check_rows.py"); }
};

TEST_F(CheckRowsTest, NamesEveryRowThatIsGone) {
    EXPECT_THAT(Check(), ElementsAre());
    Write("data/Tables/Toy.txt", "Id\tRemark\n\n\n3\t\n5\t\n");
    EXPECT_THAT(Check(), ElementsAre("src/config/schema/named.rows:3: Toy has no row 1, which is ToyId.BALL",
                                     HasSubstr("named.rows:4: Toy has no row 4, which is ToyId.FIRST_DOLL")));
}

TEST_F(CheckRowsTest, NamesWhatTemplatesAndScriptsLookForInVain) {
    Write("data/UI/Shop.template", "node Shop\n    [DictionaryText]\n        m_DictionaryId = 7\n"
                                   "    [DictionaryText]\n        m_DictionaryId = 8\n");
    // Row 7 exists, and the template may name it by number, but a bare 7 in a script is a mistake
    // all the same.
    Write("data/Lua/Toys.lua", "Play(ToyId.FIRST_DOLL)\nPlay(ToyId.BEAR)\n"
                               "GetStrDicByID(7)\n");
    EXPECT_THAT(Check(), ElementsAre("data/UI/Shop.template:5: StrDictionary has no row 8",
                                     "data/Lua/Toys.lua:2: src/config/schema/named.rows has no ToyId.BEAR",
                                     HasSubstr("Toys.lua:3: a row needs a name")));
}

TEST_F(CheckRowsTest, NamesWhatNobodyUses) {
    Write("src/toy.cpp", "");
    EXPECT_THAT(Check(), ElementsAre(HasSubstr("named.rows:3: nobody uses ToyId.BALL")));
}

TEST_F(CheckRowsTest, RefusesAListThatSaysTwoThings) {
    // Row numbers must rise, so a second row 1 is refused. The script still uses FIRST_DOLL, which
    // this list lacks, but a list that contradicts itself is the only thing reported.
    Write("src/config/schema/named.rows", "Toy as ToyId\n    1  BALL\n    1  SPHERE\n");
    EXPECT_THAT(Check(), ElementsAre(HasSubstr("named.rows:3: row 1 belongs above line 2")));
    Write("src/config/schema/named.rows", "Toy as ToyId\n    1  BALL\n    3  BALL\n");
    EXPECT_THAT(Check(), ElementsAre(HasSubstr("named.rows:3: ToyId has BALL in line 2, too")));
}

} // namespace
} // namespace client
