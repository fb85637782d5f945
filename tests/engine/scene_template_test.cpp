/*
 * Checks how indented texts become templates, how templates become nodes, and how one scene
 * replaces another. TextSource registers itself as the source of assets, so nested templates, item
 * fields and scenes are found by name among the texts a test has put in. Everything holds one
 * field for each kind of value the texts can set. The loader tests build on the same source and
 * read the order of a change of scene from the record of the Recorder components.
 */
#include "engine/scene/collider.h"
#include "engine/scene/scene_loader.h"
#include "engine/scene/template.h"
#include "engine/scene_fixture.h"

#include <map>

namespace client {

namespace {

// The texts use these names as they stand, and the message for an unknown one lists them.
CLIENT_ENUM(WRAP, ONCE, LOOP);

// An element written as a bare "-" keeps these defaults: 0, no colors and no target.
struct Segment {
    float from = 0;
    std::vector<Color> colors;
    Ref<Node> target;
};
// The names listed here are the ones an element's lines are matched with, so "to = 1" is an error.
CLIENT_RECORD(Segment, from, colors, target)

class Everything : public Component {
    CLIENT_COMPONENT(Everything, Component)
public:
    // Sixteen bits end at 32767, which is why 40000 is out of range in the error cases.
    int16_t m_Count = 7;
    bool m_IsOn = false;
    WRAP m_Wrap = WRAP::ONCE;
    std::string m_Text;
    Vector3 m_Place;
    Color m_Color;
    std::vector<float> m_Times;
    std::vector<std::string> m_Names;
    std::vector<Segment> m_Segments;
    Ref<Node> m_Node;
    Ref<Collider> m_Collider;
    std::shared_ptr<Template> m_Item;
};
// A line such as "m_Count = -3" finds its member through this list, so a new member has to be
// added here before a text can set it.
CLIENT_COMPONENT_FIELDS(Everything, m_Count, m_IsOn, m_Wrap, m_Text, m_Place, m_Color, m_Times, m_Names,
                        m_Segments, m_Node, m_Collider, m_Item)

// Templates and scenes by name, from texts.
class TextSource : public AssetSource {
public:
    // The source is registered globally, and the destructor resets it to null whatever was set
    // before, so two of these must not overlap.
    TextSource() { AssetSource::Set(this); }
    ~TextSource() override { AssetSource::Set(nullptr); }

    AssetPtr LoadAsset(std::string_view path) override {
        auto found = texts.find(path);
        // Each call parses the text anew, and parsing asks this source again for nested templates.
        // The path becomes the name that error messages start with, as in "Broken:2:". An unknown
        // path gives null, which the parser reports as a missing asset or template.
        return found == texts.end() ? nullptr : Template::Parse(found->second, path);
    }
    // For an unknown name the result is false and the text stays untouched.
    bool LoadSceneText(std::string_view name, std::string& text) override {
        auto found = texts.find(name);
        if (found != texts.end())
            text = found->second;
        return found != texts.end();
    }

    // With std::less<> the lookup takes a string_view directly, without building a string first.
    std::map<std::string, std::string, std::less<>> texts;
};

class SceneTemplateTest : public SceneTest {
protected:
    // As a member of the derived fixture it is gone before the base destructor clears the nodes,
    // so nodes that a test leaves behind are destroyed while no source is set.
    TextSource m_Source;
};

// Indentation decides what belongs to what. The fields refer to Bulb before its node appears, so
// references can be resolved only after the nodes are read. A leading "/" starts at the top node,
// and "Bulb:2" is the second component of Bulb. Inline lists split at commas, while a list of "-"
// lines keeps them. This is a raw string, so the parser itself has to turn the "\n" in m_Text into
// a line break, and the quotes keep the blank at the end.
constexpr const char* LAMP = R"(
# A lamp with all kinds of fields.
node Lamp
    position = 1 2 3
    euler = 0 90 0
    scale = 2
    layer = 5
    tag = light
    [Everything]
        m_Count = -3
        m_IsOn = true
        m_Wrap = LOOP
        m_Text = "two\nlines "
        m_Place = 1, 0.5, -2
        m_Color = #ff000080
        m_Times = 1, 0.25
        m_Names =
            - one, with a comma
            - 二
        m_Segments =
            -
                from = 0.5
                colors = #ffffff, 0 0 1
                target = Bulb
            -
        m_Node = /Bulb/Wire
        m_Collider = Bulb:2
        m_Item = Item
    node Bulb
        active = false
        [BoxCollider]
            m_Center = 0 1 0
        [SphereCollider]
            enabled = false
        node Wire
)";

TEST_F(SceneTemplateTest, ReadsEveryKindOfField) {
    m_Source.texts["Item"] = "node Item";
    std::shared_ptr<Template> lamp = Template::Parse(LAMP, "Lamp");
    EXPECT_EQ(Frames(), ""); // a template isn't part of the world
    EXPECT_EQ(NodeTree::SceneNodes().size(), 0u);

    Node* copy = lamp->Instantiate();
    EXPECT_EQ(copy->Name(), "Lamp(Clone)");
    EXPECT_EQ(copy->LocalPosition(), (Vector3{1, 2, 3}));
    EXPECT_EQ(copy->LocalScale(), (Vector3{2, 2, 2}));
    // The yaw of 90 degrees turns ahead from z to x.
    EXPECT_NEAR(copy->Forward().x, 1, 1e-5);
    EXPECT_EQ(copy->Layer(), 5);
    EXPECT_EQ(copy->Tag(), "light");

    Node* bulb = copy->Find("Bulb");
    EXPECT_FALSE(bulb->IsActiveSelf());
    Everything* all = copy->GetComponent<Everything>();
    EXPECT_EQ(all->m_Count, -3);
    EXPECT_TRUE(all->m_IsOn);
    EXPECT_EQ(all->m_Wrap, WRAP::LOOP);
    EXPECT_EQ(all->m_Text, "two\nlines ");
    EXPECT_EQ(all->m_Place, (Vector3{1, 0.5f, -2}));
    // The last two hex digits are the alpha: 80 is 128 of 255.
    EXPECT_EQ(all->m_Color, (Color{1, 0, 0, 128 / 255.0f}));
    EXPECT_THAT(all->m_Times, testing::ElementsAre(1, 0.25f));
    EXPECT_THAT(all->m_Names, testing::ElementsAre("one, with a comma", "二"));
    ASSERT_EQ(all->m_Segments.size(), 2u);
    // A color given as three numbers gets an alpha of 1.
    EXPECT_EQ(all->m_Segments[0].colors.at(1), (Color{0, 0, 1, 1}));
    // References lead into the copy, not into the template.
    EXPECT_EQ(all->m_Segments[0].target, bulb);
    EXPECT_EQ(all->m_Segments[1].target, nullptr);
    EXPECT_EQ(all->m_Node, bulb->Find("Wire"));
    // The field takes any Collider, so the number decides between Bulb's two: the box is the
    // first, the sphere the second.
    EXPECT_EQ(all->m_Collider, bulb->GetComponent<SphereCollider>());
    EXPECT_FALSE(all->m_Collider->IsEnabled());
    EXPECT_EQ(all->m_Item->Root()->Name(), "Item");

    // A copy's references out of it stay as they are.
    all->m_Node = copy;
    // Bulb is copied alone below the same parent, and its components come along with their values.
    Node* bulbCopy = Node::Copy(bulb, copy);
    EXPECT_EQ(bulbCopy->Parent(), copy);
    EXPECT_EQ(bulbCopy->GetComponent<BoxCollider>()->m_Center, (Vector3{0, 1, 0}));
    // Copying the whole lamp leads its inner references over to the new nodes: the target's parent
    // is the new top node, whose name has a second "(Clone)", and not the one copied from.
    EXPECT_EQ(Node::Copy(copy)->GetComponent<Everything>()->m_Segments[0].target->Parent()->Name(),
              "Lamp(Clone)(Clone)");
}

TEST_F(SceneTemplateTest, NestsOthersAndChangesTheirParts) {
    m_Source.texts["Parts/Door"] = R"(
node Door
    [BoxCollider]
        m_Center = 1 1 1
        m_Size = 2 2 2
    node Handle
)";
    // Front starts as a copy of Parts/Door. What stands below it changes the parts that Door
    // brought, found by component type or node name, and adds the rest.
    std::shared_ptr<Template> house = Template::Parse(R"(
node House
    node Front = Parts/Door
        position = 0 0 5
        [BoxCollider]
            m_Size = 4
        node Handle
            active = false
            layer = Default
        node Bell
        node Bell
        [SphereCollider]
        [SphereCollider]
)",
                                                      "House");
    Node* front = house->Root()->Find("Front");
    EXPECT_EQ(front->LocalPosition(), (Vector3{0, 0, 5}));
    // The box is Door's own with a new size, and the two spheres are added, which makes three. Its
    // center isn't mentioned in House and stays at 1 1 1.
    ASSERT_EQ(front->Components().size(), 3u);
    EXPECT_EQ(front->GetComponent<BoxCollider>()->m_Center, (Vector3{1, 1, 1}));
    EXPECT_EQ(front->GetComponent<BoxCollider>()->m_Size, (Vector3{4, 4, 4}));
    // Handle is Door's child, changed in place. Bell isn't part of Door, so writing it twice makes
    // two nodes: 1 + 2 = 3.
    ASSERT_EQ(front->ChildCount(), 3);
    EXPECT_FALSE(front->Child(0)->IsActiveSelf());
    EXPECT_EQ(front->Child(1)->Name(), "Bell");
}

TEST_F(SceneTemplateTest, ErrorsNameFileLineAndPlace) {
    m_Source.texts["Item"] = "node Item";
    m_Source.texts["Nest"] = "node Nest\n  node Egg";
    // Loading this text asks for the same text again, so without a limit parsing would never end.
    m_Source.texts["Endless"] = "node A\n  node B = Endless";
    // A message gives the source and line, then the node path with component and field where there
    // is one. A value set twice is reported at its second line. Nest already brings an Egg, which
    // may be changed but not made again from another template. A second top node has no line of
    // its own in the message, and the endless case names the nested text instead of A.node.
    const std::pair<const char*, const char*> cases[] = {
        {"node A\n  [Lamp]", "A.node:2: there is no component \"Lamp\""},
        {"node A\n  [Everything]\n    m_Size = 1",
         "A.node:3: A [Everything]: there is no field for \"m_Size = 1\""},
        {"node A\n  [Everything]\n    m_Wrap = TWICE",
         "A.node:3: A [Everything].m_Wrap: \"TWICE\" is none of ONCE, LOOP"},
        {"node A\n  [Everything]\n    m_Count = 40000",
         "A.node:3: A [Everything].m_Count: \"40000\" is out of range"},
        {"node A\n  [Everything]\n    m_Segments =\n      -\n        to = 1",
         "A.node:5: A [Everything].m_Segments: there is no field for \"to = 1\""},
        {"node A\n  [Everything]\n    m_Count = 1\n    m_Count = 2",
         "A.node:4: A [Everything].m_Count: this is set already"},
        {"node A\n  [Everything]\n    m_Segments =\n      -\n        from = 1\n        from = 2",
         "A.node:6: A [Everything].m_Segments: this is set already"},
        {"node A\n  node B\n    [Everything]\n      m_Node = C",
         "A.node:4: A/B [Everything].m_Node: there is no node \"C\""},
        {"node A\n  [Everything]\n    m_Collider = .",
         "A.node:3: A [Everything].m_Collider: \".\" has no such component"},
        {"node A\n  [Everything]\n    m_Item = Thing",
         "A.node:3: A [Everything].m_Item: there is no asset \"Thing\""},
        {"node A\n  size = 1", "A.node:2: \"size = 1\" sets nothing that a node has"},
        {"node A\n  layer = 32", "A.node:2: \"32\" is out of range"},
        {"node A\n  node B = C", "A.node:2: there is no template \"C\""},
        {"node A\n  node B = Nest\n    node Egg = Item", "A.node:3: there is a node \"Egg\" already"},
        {"node A\n    node B\n  node C", "A.node:3: this line stands between two levels"},
        {"node A\n\tnode B", "A.node:2: indent with blanks, not with tabs"},
        {"node A\nnode B", "A.node: a template has one top node"},
        {"node A\n  node B = Endless", "Endless: this template seems to contain itself"},
    };
    for (const auto& [text, message] : cases) {
        try {
            Template::Parse(text, "A.node");
            // This is reached when Parse accepts a text it should refuse, and printing the text
            // tells which case it was.
            ADD_FAILURE() << text;
        } catch (const FormatError& error) {
            // The whole message is compared, so a change of wording, line or path in the parser
            // has to be made here as well.
            EXPECT_STREQ(error.what(), message);
        }
    }
}

class SceneLoaderTest : public SceneTemplateTest {
protected:
    // The loader's state is static and would carry over from the test before. Lobby has two top
    // nodes, which a scene may have though a template may not. Broken has an unknown component in
    // its second line.
    SceneLoaderTest() {
        SceneLoader::Clear();
        m_Source.texts["Lobby"] = "node lobby\n  [Recorder]\nnode stage";
        m_Source.texts["Battle"] = "node battle\n  [Recorder]";
        m_Source.texts["Broken"] = "node broken\n  [Nothing]";
    }
    // This runs before m_Source is destroyed, so the loader is cleared while its source is still
    // set.
    ~SceneLoaderTest() override { SceneLoader::Clear(); }
};

TEST_F(SceneLoaderTest, TheOldSceneEndsBeforeTheNewOneStarts) {
    // Load only notes the request; the nodes come at the start of the next frame, and their first
    // update still falls into that frame.
    SceneLoader::Load("Lobby");
    EXPECT_EQ(Frames(), "lobby.awake lobby.enable lobby.start lobby.update lobby.late");
    EXPECT_EQ(SceneLoader::ActiveScene(), "Lobby");
    // A Ref turns false once its node is destroyed, so after the change of scene it can be asked
    // safely where a plain pointer would dangle.
    Ref<Node> stage = Node::FindActive("stage");
    Ref<Node> lasting = Node::Create("lasting");
    lasting->SurviveSceneLoads();

    SceneLoader::Load("Battle");
    EXPECT_EQ(SceneLoader::ActiveScene(), "Lobby"); // until the next frame
    // The old scene is disabled and destroyed before the first awake of the new one, all in one
    // frame, so the two never run side by side.
    EXPECT_EQ(Frames(), "lobby.disable lobby.destroy battle.awake battle.enable battle.start battle.update "
                        "battle.late");
    EXPECT_EQ(SceneLoader::ActiveScene(), "Battle");
    EXPECT_FALSE(stage);
    EXPECT_TRUE(lasting);

    SceneLoader::Load("Broken");
    SceneLoader::Load("Missing");
    EXPECT_EQ(Frames(), "battle.update battle.late");
    // Two loads were asked for before the frame, and the later one replaces the earlier: Broken
    // leaves no error. The failed load also leaves Battle running.
    EXPECT_EQ(m_Errors.Take(), "The scene \"Missing\" can't be loaded: there is no scene \"Missing\"\n");
}

TEST_F(SceneLoaderTest, ABackgroundLoadWaitsForItsRelease) {
    SceneLoader::Load("Lobby");
    Frames();
    // With true the load holds back when it is ready, until AllowActivation(true).
    std::shared_ptr<SceneLoad> load = SceneLoader::LoadInBackground("Battle", true);
    EXPECT_EQ(load->Progress(), 0);
    EXPECT_EQ(Frames(3), "lobby.update lobby.late lobby.update lobby.late lobby.update lobby.late");
    // A load that is ready but held back stays at 0.9, so code that waits for 1 before it allows
    // the activation would wait forever.
    EXPECT_EQ(load->Progress(), 0.9f);
    EXPECT_FALSE(load->IsDone());
    load->AllowActivation(true);
    // Battle's remaining calls follow in the same frame, so the beginning is enough to show the
    // order.
    EXPECT_THAT(Frames(), testing::StartsWith("lobby.disable lobby.destroy battle.awake"));
    EXPECT_TRUE(load->IsDone());
    EXPECT_EQ(load->Progress(), 1);

    // Without the second argument nothing holds the load back, and it fails within one frame.
    load = SceneLoader::LoadInBackground("Broken");
    Frames();
    EXPECT_TRUE(load->HasFailed());
    EXPECT_EQ(SceneLoader::ActiveScene(), "Battle");
    // The loader puts the scene's name in front of the parser's own message, which adds the line.
    EXPECT_EQ(m_Errors.Take(),
              "The scene \"Broken\" can't be loaded: Broken:2: there is no component \"Nothing\"\n");
}

} // namespace

} // namespace client
