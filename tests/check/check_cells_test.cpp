#include "check/small_project.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// A small project with one table, its schema, an enumeration and an asset.
class CheckCellsTest : public SmallProject {
protected:
    CheckCellsTest() {
        // DOLL has no number of its own and follows BALL as 2, while CAR jumps to 7, so 3 belongs
        // to no kind. The list goes on in a second line, which the script has to follow.
        Write("src/toy.h", "CLIENT_ENUM(ToyKind, BALL = 1, DOLL,\n            CAR = 7);\n");
        // A "!" forbids an empty cell. The block "for Kind CAR" gives Param a meaning for cars
        // alone, so with another kind a Param such as 4 is a mistake while 0 passes.
        Write("src/config/schema/toys.tables", "table Toy\n"
                                               "    Id       int\n"
                                               "    Kind     int : ToyKind\n"
                                               "    Picture  string : sprite!\n"
                                               "    Price    int : 0..9\n"
                                               "    Next     int -> Toy!\n"
                                               "    Param    int\n"
                                               "    for Kind CAR\n"
                                               "        Param  how many wheels\n");
        // An empty file is enough: the picture red exists through its file name in the atlas
        // folder.
        Write("data/Toys.atlas/red.svg", "");
    }
    std::vector<std::string> Check(const std::string& rows) {
        // Remark is in no schema and still brings no mistake, so the column may hold any note.
        Write("data/Tables/Toy.txt", "Id\tRemark\tKind\tPicture\tPrice\tNext\tParam\n\n\n" + rows);
        return MistakesOf("check_cells.py");
    }
};

TEST_F(CheckCellsTest, NamesWhatAColumnCannotHold) {
    // Both limits of 0..9 are allowed, and the line that begins with # is skipped though it has no
    // cells.
    EXPECT_THAT(Check("1\t\t2\tred\t9\t1\t0\n# 5\n2\tcar\t7\tred\t0\t1\t4\n"), ElementsAre());
    EXPECT_THAT(Check("1\t\t3\tblue\t10\t-1\t0\n2\t\t1\t\t1\t1\t4\n"),
                ElementsAre(HasSubstr("data/Tables/Toy.txt:4: column Kind: no ToyKind has the number 3"),
                            HasSubstr(":4: column Picture: no atlas has a picture blue"),
                            HasSubstr(":4: column Price: 10 is outside 0..9"),
                            HasSubstr(":4: column Next: the cell must name something"),
                            HasSubstr(":5: column Picture: the cell must name something"),
                            HasSubstr(":5: column Param: BALL has no use for it")));
}

TEST_F(CheckCellsTest, NamesRowsThatAnotherTableLacks) {
    // "for every Toy" asks for a Box row for each Toy. Toys 1 and 2 exist but Box has only 2, so 1
    // is named, without a line number because there is no line to point at.
    Write("src/config/schema/boxes.tables", "table Box for every Toy\n    Toy  int -> Toy\n");
    Write("data/Tables/Box.txt", "Toy\tRemark\n\n\n2\t\n");
    EXPECT_THAT(Check("1\t\t1\tred\t0\t1\t0\n2\t\t1\tred\t0\t1\t0\n"),
                ElementsAre("data/Tables/Box.txt: Toy 1 has no row here"));
}

TEST_F(CheckCellsTest, NamesRowsThatListsLack) {
    Write("src/drops.h", "CLIENT_ENUM(DropItemType, DIT_RESOURCE = 0, DIT_TECH_CARD = 1);\n");
    Write("src/config/schema/boxes.tables", "table ObjSceneItemBaseAttr\n    Id  int\n\n"
                                            "table Box\n"
                                            "    Id      int\n"
                                            "    Kind    int : ToyKind\n"
                                            "    Toys    string : rows/Toy\n"
                                            "    Counts  string : amounts/Toy\n"
                                            "    Finds   string : drops\n"
                                            "    Param   int\n"
                                            "    for Kind CAR\n"
                                            "        Param  -> Toy it carries\n");
    Write("data/Tables/ObjSceneItemBaseAttr.txt", "Id\tRemark\n\n\n3\t\n");
    // Row 1 is right and shows how the lists are read: in "2:5,1:9" the ids stand before the
    // colons, and the amounts 5 and 9 are looked up nowhere. In "10:0,3,1,9" the kind 0 follows
    // the colon and then the item 3. Row 2 has one unknown id in each column, with Param read as a
    // Toy because kind 7 is CAR. Row 3 drops the kind 1, which is refused although DropItemType
    // has that number.
    Write("data/Tables/Box.txt", "Id\tRemark\tKind\tToys\tCounts\tFinds\tParam\n\n\n"
                                 "1\t\t7\t1,2\t2:5,1:9\t10:0,3,1,9\t2\n"
                                 "2\t\t7\t1,5\t1:9,6:1\t10:0,4,1,1\t7\n"
                                 "3\t\t1\t\t\t1:1,3,1,1\t0\n");
    EXPECT_THAT(Check("1\t\t1\tred\t0\t1\t0\n2\t\t1\tred\t0\t1\t0\n"),
                ElementsAre(HasSubstr("Box.txt:5: column Toys: Toy has no row 5"),
                            HasSubstr(":5: column Counts: Toy has no row 6"),
                            HasSubstr(":5: column Finds: ObjSceneItemBaseAttr has no row 4"),
                            HasSubstr(":5: column Param: Toy has no row 7"),
                            HasSubstr(":6: column Finds: nothing drops the kind 1")));
}

TEST_F(CheckCellsTest, NamesListsThatAreWrittenAnotherWay) {
    constexpr const char* LISTS[][3] = {{"row/Toy", "2", "1,2"},
                                        {"rows/Toy", "1,2", "1;2"},
                                        {"rows/Toy", "\"1,2\"", "1:2"},
                                        {"colons/Toy", "1:2", "1,2"},
                                        {"amounts/Toy", "1:5,2:9", "1:5;2:9"},
                                        {"numbers", "0.5,-1,20", "0.5;1"},
                                        {"pairs", "7:1,8:2", "7:1,8"},
                                        {"drops", "10:0,3,1,1;5:0,3,1,9", "10:0,3,1,1,5:0,3,1,9"}};
    std::string schema = "table ObjSceneItemBaseAttr\n    Id  int\n\ntable List\n    Id  int\n";
    std::string names = "Id\tRemark", right = "1\t", wrong = "2\t";
    std::vector<testing::Matcher<std::string>> mistakes;
    for (const auto& [meaning, good, bad] : LISTS) {
        // The number of mistakes so far also numbers the column, from List0 on, so the name must
        // be made before push_back.
        const std::string name = "List" + std::to_string(mistakes.size());
        schema += "    " + name + "  string : " + meaning + "\n";
        names += "\t" + name;
        right += std::string("\t") + good;
        wrong += std::string("\t") + bad;
        mistakes.push_back(HasSubstr("List.txt:5: column " + name + ": " + bad + " isn't written as"));
    }
    Write("src/drops.h", "CLIENT_ENUM(DropItemType, DIT_RESOURCE = 0);\n");
    Write("src/config/schema/lists.tables", schema);
    // Item 3 is what the fitting drops name, just as the Toys 1 and 2 below are there for the
    // fitting ids; without them row 1 would bring mistakes of its own.
    Write("data/Tables/ObjSceneItemBaseAttr.txt", "Id\tRemark\n\n\n3\t\n");
    Write("data/Tables/List.txt", names + "\n\n\n" + right + "\n" + wrong + "\n");
    EXPECT_THAT(Check("1\t\t1\tred\t0\t1\t0\n2\t\t1\tred\t0\t1\t0\n"), testing::ElementsAreArray(mistakes));
}

TEST_F(CheckCellsTest, NamesCellsThatDoNotFitEachOther) {
    Write("src/config/schema/others.tables",
          "table Event\n    Id  int\n    StartMinTime  int\n    StartMaxTime  int\n\n"
          "table MessageBox\n    Id  int\n    IgnoreTime  float\n\n"
          "table SceneClass\n    Id  int\n    IsShowLittleMap  bool\n    MapTexture  string\n\n"
          "table StrDictionary\n    Id  int\n    StrDictionary  string!\n    EnDictionary  string!\n");
    // Equal times pass; only a minimum above its maximum, 6 against 5, is a mistake.
    Write("data/Tables/Event.txt", "Id\tRemark\tStartMinTime\tStartMaxTime\n\n\n1\t\t5\t5\n2\t\t6\t5\n");
    // Of -1, 0 and 0.5 only the 0 is refused.
    Write("data/Tables/MessageBox.txt", "Id\tRemark\tIgnoreTime\n\n\n1\t\t-1\n2\t\t0\n3\t\t0.5\n");
    Write("data/Tables/SceneClass.txt",
          "Id\tRemark\tIsShowLittleMap\tMapTexture\n\n\n1\t\t0\t\n2\t\t1\tMap/Vale\n3\t\t1\t\n");
    // The placeholders may change their order between the languages, so {0} and {1} against {1}
    // and {0} pass. With {0} against {1} each is missing on one side, and the message names both.
    Write("data/Tables/StrDictionary.txt", "Id\tRemark\tStrDictionary\tEnDictionary\n\n\n"
                                           "1\t\t{0}比{1}\t{1} to {0}\n2\t\t{0}级\tLevel {1}\n3\t\t好\t\n");
    EXPECT_THAT(
        Check("1\t\t1\tred\t0\t1\t0\n"),
        ElementsAre(HasSubstr("Event.txt:5: column StartMinTime: 6 is above StartMaxTime"),
                    HasSubstr("MessageBox.txt:5: column IgnoreTime: it would never show"),
                    HasSubstr("SceneClass.txt:6: column MapTexture: players look at this map"),
                    HasSubstr("StrDictionary.txt:5: column EnDictionary: only one language has {0}, {1}"),
                    HasSubstr("StrDictionary.txt:6: column EnDictionary: the cell must name something")));
}

TEST_F(CheckCellsTest, NamesBeastsThatWouldNeverStrike) {
    Write("src/npc.h", "CLIENT_ENUM(NpcType, AUDIENCE = 0, MONSTER = 2);\n");
    Write("src/config/schema/beasts.tables",
          "table ObjNpcBaseAttr\n    Id  int\n    NpcType  int : NpcType\n    SkillID  int\n"
          "    AppearSkillId  int\n    BeHitSkillId  int\n    DeadSkillId  int\n");
    // Row 2 is an AUDIENCE and may have -1 everywhere. Row 3 is a MONSTER with -1 for its
    // appearing and with the 1 in both SkillID and BeHitSkillId. Both of these columns are named,
    // though the same SkillID passes in row 1, where no other column has it. AppearSkillId is
    // named first, although SkillID stands before it in the table.
    Write("data/Tables/ObjNpcBaseAttr.txt",
          "Id\tRemark\tNpcType\tSkillID\tAppearSkillId\tBeHitSkillId\tDeadSkillId\n\n\n"
          "1\t\t2\t1\t11\t21\t31\n2\t\t0\t-1\t-1\t-1\t-1\n3\t\t2\t1\t-1\t1\t31\n");
    EXPECT_THAT(Check("1\t\t1\tred\t0\t1\t0\n"),
                ElementsAre(HasSubstr("ObjNpcBaseAttr.txt:6: column AppearSkillId: without a number"),
                            HasSubstr("ObjNpcBaseAttr.txt:6: column BeHitSkillId: without a number"),
                            HasSubstr("ObjNpcBaseAttr.txt:6: column SkillID: without a number")));
}

TEST_F(CheckCellsTest, NamesNodesThatTemplatesLack) {
    Write("src/config/schema/puppets.tables", "table Puppet\n    Id     int\n"
                                              "    Point  string : node/Prefab/Puppet\n"
                                              "    Slot   string : slot/Prefab/Puppet\n");
    // Arm lies below Hip and alone has a child Slot; Hip reaches Slot only through Arm.
    Write("data/Prefab/Puppet.template",
          "node Puppet\n    node Hip\n        node Arm\n            node Slot\n"
          "    node Top\n");
    // Point is a path from the top of the template, so Hip/Arm is found and Arm by itself isn't.
    // Slot takes the bare name of a node at any depth that has a Slot directly below it: Arm
    // passes, Hip doesn't. "rm" shows that whole names are compared and not their ends. Empty
    // cells are allowed in both columns.
    Write("data/Tables/Puppet.txt", "Id\tRemark\tPoint\tSlot\n\n\n1\t\tHip/Arm\tArm\n2\t\tTop\t\n"
                                    "3\t\tArm\tHip\n4\t\t\trm\n");
    EXPECT_THAT(
        Check("1\t\t1\tred\t0\t1\t0\n"),
        ElementsAre(HasSubstr("Puppet.txt:6: column Point: data/Prefab/Puppet.template has no node Arm"),
                    HasSubstr("Puppet.txt:6: column Slot: data/Prefab/Puppet.template has no node Hip with"),
                    HasSubstr("Puppet.txt:7: column Slot: data/Prefab/Puppet.template has no node rm with")));
}

TEST_F(CheckCellsTest, NamesMistakesOfTheTextsBeforeTheTables) {
    const std::string tips = "data/Prefab/Tips/LaunchTips.txt";
    Write(tips, "0\t甲{0}\ta {0}\n1\t乙\n2\t\tc\n3\t丁{0}\td {1}\n5\t戊\te\n");
    EXPECT_THAT(Check("1\t\t1\tred\t0\t1\t0\n"),
                ElementsAre(tips + ":2: column English: the text is missing",
                            tips + ":3: column Chinese: the text is missing",
                            tips + ":4: column English: only one language has {0}, {1}",
                            tips + ":5: this isn't number 4 with both languages behind it"));
}

TEST_F(CheckCellsTest, FindsClothesThatPeopleCannotWear) {
    Write("src/config/schema/clothes.tables",
          "table Model\n    Id  int\n    ResPath  string\n\n"
          "table ObjMerBaseAttr\n    Id  int\n    CharModelID  int -> Model\n\n"
          "table ItemShow\n    Id  int\n    Model_Head  int -> Model\n");
    // ObjMerBaseAttr makes model 1, Man, the body that clothes must fit, and ItemShow puts the
    // models 2 and 3, Cap and Tail, on its head.
    Write("data/Tables/Model.txt", "Id\tRemark\tResPath\n\n\n1\t\tMan\n2\t\tCap\n3\t\tTail\n");
    Write("data/Tables/ObjMerBaseAttr.txt", "Id\tRemark\tCharModelID\n\n\n1\t\t1\n");
    Write("data/Tables/ItemShow.txt", "Id\tRemark\tModel_Head\n\n\n1\t\t2\n2\t\t3\n");
    Write("data/Model/Man.shape", "bone Hip\n    bone Head\n");
    Write("data/Model/Cap.shape", "use Man\nbone Head\n");
    Write("data/Model/Tail.shape", "bone Tip\n");
    EXPECT_THAT(
        Check("1\t\t1\tred\t0\t1\t0\n"),
        ElementsAre("data/Tables/ItemShow.txt:5: column Model_Head: people have no bone Tip for Tail"));
}

} // namespace
} // namespace client
