/*
 * Checks curves, the clips made of them, and the player that writes their values to nodes and
 * components. A test builds clips from text, gives them to a player on the node "Figure", and then
 * either runs frames of 0.1 seconds or sets a state's time and calls Sample. Positions of the
 * child "Arm" show which clips count and how strongly. Components are reached by name through
 * their described members and methods, which events and templates use too.
 */
#include "engine/animation/animation_player.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/template.h"
#include "engine/scene_fixture.h"

namespace client {

TEST(CurveTest, RunsThroughItsKeysAsItsTextSays) {
    struct Case {
        const char* text;
        float atQuarter, atHalf, atEnd;
    };
    // Without a leading word a curve is smooth. A quarter of the way from 0 to 4 it gives 4 * (3 *
    // 0.25² - 2 * 0.25³) = 0.625, where a linear one gives 1. A step keeps each value until the
    // next key's time, and the time 7 shows that the last value holds after the end.
    for (const Case& c : std::initializer_list<Case>{{"3", 3, 3, 3},
                                                     {"linear 0: 0, 1: 4", 1, 2, 4},
                                                     {"step 0: 0, 0.5: 2, 1: 4", 0, 2, 4},
                                                     {"0: 0, 1: 4", 0.625f, 2, 4},       // level at its ends
                                                     {"0: 0, 0.5: 4, 1: 0", 2, 4, 0}}) { // and where it turns
        Curve curve = Curve::Parse(c.text, 1);
        EXPECT_FLOAT_EQ(curve.At(0.25f), c.atQuarter) << c.text;
        EXPECT_FLOAT_EQ(curve.At(0.5f), c.atHalf) << c.text;
        EXPECT_FLOAT_EQ(curve.At(7), c.atEnd) << c.text;
    }
    // In turn: no key at all, a missing colon, two numbers for a curve of one, a time that doesn't
    // grow, and a value that is no number.
    for (const char* text : {"", "1 2", "0: 1, 2", "0: 1, 0: 2", "0: x"})
        EXPECT_THROW(Curve::Parse(text, 1), FormatError) << text;
}

namespace {

// The target of clips, events and callbacks. Its methods write to the fixture's log, and it counts
// the notices of changed fields, so tests can see both from outside.
class Puppet : public Component {
    CLIENT_COMPONENT(Puppet, Component)
public:
    void OnStep() { SceneTest::Log("step"); }
    void OnShout(int32_t loudness) { SceneTest::Log("shout" + std::to_string(loudness)); }
    void OnFieldsChanged() override { ++m_Changes; }

    std::string m_Mood;
    Color m_Paint;
    int32_t m_Changes = 0;
    Callbacks m_OnTouched;
};
// Clip and template texts find members and methods by these names; the counter stays out of the
// list, as it only serves the tests.
CLIENT_COMPONENT_FIELDS(Puppet, m_Mood, m_Paint, m_OnTouched)
CLIENT_COMPONENT_METHODS(Puppet, OnStep, OnShout)

class AnimationTest : public SceneTest {
protected:
    static AnimationClipPtr Clip(const char* name, const char* text) {
        auto clip = std::make_shared<AnimationClip>(text, "Move/Test.anim");
        clip->SetName(name);
        return clip;
    }
    // With a child "Arm".
    static AnimationPlayer* MakePlayer(std::vector<AnimationClipPtr> clips) {
        Node* node = Node::Create("Figure");
        Node::Create("Arm", node)->AddComponent<Light>();
        node->AddComponent<Puppet>();
        auto player = node->AddComponent<AnimationPlayer>();
        // Nothing may move before a test calls Play, or the frames counted there would start from
        // another time.
        player->m_PlaysAtOnce = false;
        player->m_Clips = std::move(clips);
        return player;
    }
    // Relies on "Arm" being the first child that MakePlayer creates.
    static Vector3 ArmOf(AnimationPlayer* player) { return player->GetNode()->Child(0)->LocalPosition(); }
};

TEST_F(AnimationTest, ClipsMoveNodesAndEveryDescribedMember) {
    AnimationPlayer* player = MakePlayer({Clip("Wave", R"(
length = 1
wrap = LOOP
node
    [Puppet].m_Mood = step 0: calm, 0.5: wild
    [Puppet].m_Paint = linear 0: 0 0 0 1, 1: 1 0 0 1
node Arm
    position = linear 0: 0 0 0, 1: 10 0 0
    euler = linear 0: 0 0 0, 1: 0 720 0
    [Light].m_Intensity = linear 0: 0, 1: 5
)")});
    EXPECT_FALSE(player->Play("Walk"));
    EXPECT_TRUE(player->Play("Wave"));
    // Six frames lead to 0.6: the arm is at 10 * 0.6 = 6, the light at 5 * 0.6 = 3, and the mood
    // has passed its step at 0.5.
    Frames(6); // the first ends the time at 0.1
    auto puppet = player->GetComponent<Puppet>();
    ExpectNear(ArmOf(player), {6, 0, 0});
    ExpectNear(player->GetNode()->Child(0)->LocalEuler(),
               {0, 72, 0}); // 432 degrees, all of which were passed
    EXPECT_FLOAT_EQ(player->GetNode()->Child(0)->GetComponent<Light>()->m_Intensity, 3);
    EXPECT_EQ(puppet->m_Mood, "wild");
    EXPECT_FLOAT_EQ(puppet->m_Paint.r, 0.6f);
    // Two members of the puppet are moved in each of six frames, and each move is announced.
    EXPECT_EQ(puppet->m_Changes, 12);
    EXPECT_EQ(m_Errors.Take(), "");
    Frames(6);
    ExpectNear(ArmOf(player), {2, 0, 0}); // in its second round
}

TEST_F(AnimationTest, AFadeLeadsFromOneClipToTheNext) {
    AnimationPlayer* player =
        MakePlayer({Clip("Low", "wrap = LOOP\nlength = 9\nnode Arm\n    position = 0 0 0"),
                    Clip("High", "wrap = LOOP\nlength = 9\nnode Arm\n    position = 0 8 0"),
                    Clip("Nod", "length = 0.2\nnode Arm\n    position = 0 0 5")});
    player->Play("Low");
    Frames();
    // One frame is a quarter of the 0.4 seconds, so the arm has gone a quarter of the way from 0
    // to 8. Four more frames end the fade, and only then does the old clip stop.
    player->CrossFade("High", 0.4f);
    Frames();
    ExpectNear(ArmOf(player), {0, 2, 0});
    EXPECT_TRUE(player->IsPlaying("Low"));
    Frames(4);
    ExpectNear(ArmOf(player), {0, 8, 0});
    EXPECT_FALSE(player->IsPlaying("Low"));

    // The higher layer wins outright instead of being mixed in: the arm's y drops from 8 to 0
    // while "High" keeps playing underneath.
    player->State("Nod")->m_Layer = 1; // over what goes on below
    player->Play("Nod");
    Frames();
    ExpectNear(ArmOf(player), {0, 0, 5});
    EXPECT_TRUE(player->IsPlaying("High"));
    Frames(2); // it ends by itself
    EXPECT_FALSE(player->IsPlaying("Nod"));
    // Once "Nod" has ended, the layer below shows again.
    Frames();
    ExpectNear(ArmOf(player), {0, 8, 0});
    player->Stop();
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(AnimationTest, AClipFadesIntoItsOwnBeginning) {
    AnimationPlayer* player =
        MakePlayer({Clip("Hit", "node Arm\n    position = linear 0: 0 0 0, 1: 10 0 0")});
    player->Play("Hit");
    Frames(6);
    for (int32_t hit = 0; hit < 3; ++hit) {
        float before = ArmOf(player).x;
        // Setting the time back doesn't cut off the old motion, which goes on fading out from
        // where it was. With 6 before, the next frame has it at 7 and the new start at 1; halfway
        // through the fade of 0.2 that makes 4.
        player->State("Hit")->m_Time = 0;
        player->CrossFade("Hit", 0.2f);
        Frames();
        EXPECT_NEAR(ArmOf(player).x, (before + 1 + 1) / 2, 0.01f) << hit;
        // Six frames after the restart the fade is over and the arm is at 6 again, so each round
        // begins alike.
        Frames(5);
        EXPECT_NEAR(ArmOf(player).x, 6, 0.01f);
    }
    Frames(6);
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(AnimationTest, StepsOfAnglesHaveNothingBetweenThem) {
    AnimationPlayer* player =
        MakePlayer({Clip("Turn", "node Arm\n    euler = step 0: 0 0 0, 0.5: 0 90 0, 0.9: 0 0 0")});
    AnimationState* state = player->State("Turn");
    player->Play("Turn");
    // Times just beside the steps would show any turning between the keys. Sample applies the
    // state's time at once, without a frame that would move it on.
    for (auto [time, angle] : {std::pair(0.49f, 0.0f), std::pair(0.51f, 90.0f), std::pair(0.89f, 90.0f)}) {
        state->m_Time = time;
        player->Sample();
        ExpectNear(player->GetNode()->Child(0)->LocalEuler(), {0, angle, 0});
    }
}

TEST_F(AnimationTest, AClipChangesMaterials) {
    // Makes one material per path and keeps it, so that the same path gives the same pointer; the
    // comparisons below depend on that.
    struct : AssetSource {
        AssetPtr LoadAsset(std::string_view path) override {
            if (!m_Materials.contains(path))
                m_Materials.emplace(path, std::make_shared<Material>(m_Shader));
            return m_Materials.find(path)->second;
        }
        bool LoadSceneText(std::string_view, std::string&) override { return false; }
        std::shared_ptr<Shader> m_Shader = std::make_shared<Shader>(
            "Red", "color _Color 1 0 0 1\nfragment\nvec4 Fragment() { return _Color; }");
        std::map<std::string, MaterialPtr, std::less<>> m_Materials;
    } assets;
    AssetSource::Set(&assets);
    // Commas part the keys and semicolons the materials of one key, so the renderer has one
    // material at first and two from 0.3 on.
    AnimationPlayer* player = MakePlayer({Clip("Glow", R"(
node
    [MeshRenderer].m_Materials = 0: Smoke, 0.3: Glow; Smoke
)")});
    auto renderer = player->GetNode()->AddComponent<MeshRenderer>();
    player->Play("Glow");
    Frames();
    ASSERT_EQ(renderer->SharedMaterials().size(), 1u);
    // Materials gives the renderer copies of its own, while SharedMaterials shows the common ones.
    // The next key must replace the coloured copy with the common "Glow".
    renderer->Materials()[0]->SetColor("_Color", {0, 0, 0, 1}); // its own, which the next ones aren't
    player->State("Glow")->m_Time = 0.3f;
    player->Sample();
    ASSERT_EQ(renderer->SharedMaterials().size(), 2u);
    EXPECT_EQ(renderer->SharedMaterials()[0], assets.LoadAsset("Glow"));
    EXPECT_NE(renderer->Materials()[0], assets.LoadAsset("Glow"));
    EXPECT_EQ(m_Errors.Take(), "");
    // The source is a local object, so it must be unset before it goes out of scope; the nodes
    // that use its materials go first.
    NodeTree::Clear();
    AssetSource::Set(nullptr);
}

TEST_F(AnimationTest, SpeedTimeAndWrapModeBelongToTheState) {
    AnimationPlayer* player = MakePlayer({Clip("Go", "node Arm\n    position = linear 0: 0 0 0, 1: 10 0 0")});
    AnimationState* state = player->State("Go");
    struct Case {
        WrapMode wrapMode;
        float speed, start;
        int32_t frames;
        float x;
        bool isPlaying;
    };
    // Started at 0.5, nine frames would lead to 1.4, past the end at 1: ONCE stops there,
    // CLAMP_FOREVER holds the end and still counts as playing. PING_PONG reaches 1.3 and is on its
    // way back at 0.7. With speed 0 the time stays at 0.5.
    for (const Case& c : std::initializer_list<Case>{{WrapMode::ONCE, 2, 0, 3, 6, true},
                                                     {WrapMode::ONCE, 1, 0.5f, 9, 10, false},
                                                     {WrapMode::CLAMP_FOREVER, 1, 0.5f, 9, 10, true},
                                                     {WrapMode::PING_PONG, 1, 0.5f, 8, 7, true},
                                                     {WrapMode::LOOP, 0, 0.5f, 8, 5, true}}) {
        player->Stop();
        state->m_WrapMode = c.wrapMode;
        state->m_Speed = c.speed;
        // Set after Stop and before Play, which goes on from this time rather than from 0.
        state->m_Time = c.start;
        player->Play("Go");
        Frames(c.frames);
        EXPECT_NEAR(ArmOf(player).x, c.x, 1e-3f);
        EXPECT_EQ(player->IsPlaying("Go"), c.isPlaying);
    }
}

TEST_F(AnimationTest, EventsCallNamedMethods) {
    // The length is no multiple of a frame, so the fifth frame goes from 0.4 over the end to 0.05
    // and must still find the event at time 0.
    AnimationPlayer* player = MakePlayer({Clip("Walk", "length = 0.45\nwrap = LOOP")});
    auto puppet = player->GetComponent<Puppet>();
    const ComponentType& type = puppet->GetType();
    for (auto [time, method] : {std::pair(0.0f, "OnStep"), std::pair(0.2f, "OnShout")}) {
        // The 7 is the argument for the method; OnShout receives it, and OnStep, which takes none,
        // is called without it.
        ClipEvent event{"Walk", time, {}, 7};
        event.m_Call.component = puppet;
        event.m_Call.method = type.FindMethod(method);
        player->m_Events.push_back(event);
    }
    player->Play("Walk");
    EXPECT_EQ(Frames(), "step");
    EXPECT_EQ(Frames(3), "shout7");
    EXPECT_EQ(Frames(), "step");
}

TEST_F(AnimationTest, TemplatesNameMethodsAndWrongNamesFailAtOnce) {
    auto parse = [](const char* call) {
        return Template::Parse(std::string("node Top\n    [Puppet]\n    node Button\n        [Puppet]\n"
                                           "            m_OnTouched = ") +
                                   call,
                               "A.template");
    };
    // The path ".." leads from the button to the node above, and a call without a path stays on
    // the button itself. Both must point into the copy, so destroying the upper puppet there
    // silences just that one call.
    Node* copy = parse(".. Puppet.OnShout, Puppet.OnStep")->Instantiate();
    copy->Child(0)->GetComponent<Puppet>()->m_OnTouched(3);
    EXPECT_EQ(Take(), "shout3 step");
    copy->GetComponent<Puppet>()->DestroyNow(); // the copy's own, not the template's
    copy->Child(0)->GetComponent<Puppet>()->m_OnTouched(3);
    EXPECT_EQ(Take(), "step");
    // Names are checked while the text is parsed, not when the callback runs, and the message
    // gives the file, the line and the member.
    for (auto [call, fault] : {std::pair("Puppet.OnFall", "Puppet has no method \"OnFall\" for templates"),
                               std::pair("Light.OnStep", "\"Top/Button\" has no component \"Light\""),
                               std::pair("../Door Puppet.OnStep", "there is no node \"../Door\""),
                               std::pair("OnStep", "\"OnStep\" should end with a component and its method")})
        EXPECT_THAT([&] { parse(call); },
                    testing::ThrowsMessage<TemplateError>(testing::HasSubstr(
                        std::string("A.template:5: Top/Button [Puppet].m_OnTouched: ") + fault)));
}

TEST_F(AnimationTest, ClipsThatDoNotFitAreLogged) {
    // Each curve that doesn't fit is logged by itself when the clip is played. The node "Tail"
    // doesn't exist either, but that is passed over without a message.
    AnimationPlayer* player = MakePlayer({Clip(
        "Odd", "node Tail\n    position = 1 2 3\nnode Arm\n    scale = 1 2\n    [Light].m_Glow = 1\n    "
               "[Light].m_Intensity = 1 1 1")});
    player->Play("Odd");
    EXPECT_EQ(m_Errors.Take(),
              "The clip \"Odd\" can't move scale of \"Figure/Arm\": 2 numbers instead of 3\n"
              "The clip \"Odd\" can't move [Light].m_Glow of \"Figure/Arm\": the component has no "
              "such member\n"
              "The clip \"Odd\" can't move [Light].m_Intensity of \"Figure/Arm\": 3 numbers instead "
              "of 1\n");
    EXPECT_THAT(
        [] { AnimationClip("length = 2\nnode A\n    position = 1: 0 0 0, 1: 0 0 0", "X.anim"); },
        testing::ThrowsMessage<FormatError>(testing::HasSubstr("X.anim:3: a curve's times must grow")));
}

} // namespace
} // namespace client
