/*
 * Runs AssetMaker over small sources held in memory and checks what it makes of them: models from
 * shapes, pictures and atlases from drawings, sounds from Csound texts. Make rewrites the list of
 * sources in place, so the tests look at the same list afterwards for the finished paths and
 * bytes. Models and pictures are read back with the engine's own loaders, and faulty sources must
 * fail with an error that names them.
 */
#include "pack/asset_maker.h"

#include "engine/render/model_loader.h"
#include "engine/render/shader.h"
#include "engine/render/texture.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;
using testing::ThrowsMessage;

// Models want a shader for their materials.
class OneShader : public AssetSource {
public:
    // Whatever the path, the answer is a shader, so no material lacks one.
    AssetPtr LoadAsset(std::string_view path) override {
        return std::make_shared<Shader>(path, "fragment\nvec4 Fragment() { return vec4(1); }\n");
    }
    bool LoadSceneText(std::string_view, std::string&) override { return false; }
};

class AssetMakerTest : public testing::Test {
protected:
    AssetMakerTest() { AssetSource::Set(&m_Assets); }
    // The source is set for the whole program and m_Assets ends with the test, so the pointer must
    // not stay behind.
    ~AssetMakerTest() override { AssetSource::Set(nullptr); }

    void Make() { AssetMaker(m_Roots.Folder() + "/made").Make(m_Sources); }
    std::vector<std::string> Paths() const {
        std::vector<std::string> paths;
        for (const Source& source : m_Sources)
            paths.push_back(source.path);
        return paths;
    }

    OneShader m_Assets;
    TempRoots m_Roots;
    std::vector<Source> m_Sources;
};

// The left half is red and the right half empty, which gives the tests a coloured and a clear
// pixel.
constexpr const char* DRAWING =
    R"(<svg xmlns="http://www.w3.org/2000/svg" width="6" height="4" data-border="1 1 2 1">)"
    R"(<rect width="3" height="4" fill="#ff0000"/></svg>)";

TEST_F(AssetMakerTest, MakesAModelOfAShape) {
    m_Sources = {{"Model/Hut.shape", "wall = #ff0000\n"
                                     "box wall size 2 4 6 at 1 0 0\n"
                                     "tower #0000ff sides 4 profile 0 1 2 0 ring 3 5\n"}};
    Make();
    ASSERT_THAT(Paths(), ElementsAre("Model/Hut.gltf"));
    ModelPtr model = LoadModel("Hut", m_Sources[0].bytes);
    EXPECT_TRUE(model->parts.empty()); // it has no bones
    const MeshData& data = model->Data();
    ASSERT_EQ(data.subMeshes.size(), 1u);
    const std::vector<uint32_t>& corners = data.subMeshes[0];
    // The box has 12 triangles, each tower four for its sides and four for its floor: 36
    // triangles, so 108 corners.
    EXPECT_EQ(corners.size(), 3u * (12 + 3 * (4 + 4))); // a box, three towers with a floor
    // All sides of the box look outwards.
    for (size_t i = 0; i < 36; i += 3) {
        Vector3 a = data.vertices[corners[i]], b = data.vertices[corners[i + 1]],
                c = data.vertices[corners[i + 2]];
        // From the middle of the box, which stands at 1 0 0, to the middle of the triangle. Both
        // the order of the corners and the stored normal must point the same way; the first 36
        // corners are the box's 12 triangles.
        Vector3 outwards = (a + b + c) / 3 - Vector3{1, 0, 0};
        EXPECT_GT(Dot(Cross(b - a, c - a), outwards), 0);
        EXPECT_GT(Dot(data.normals[corners[i]], outwards), 0);
    }
}

TEST_F(AssetMakerTest, GivesAShapeItsBones) {
    // The indentation makes Arm a child of Hip, which the parent index 0 confirms below.
    m_Sources = {{"Model/Man.shape", "bone Hip at 0 1 0\n"
                                     "    box #808080 size 1 1 1\n"
                                     "    bone Arm at 2 0 0 turn 0 90 0\n"
                                     "        box #808080 size 1 1 1\n"}};
    Make();
    ModelPtr model = LoadModel("Man", m_Sources[0].bytes);
    ASSERT_EQ(model->parts.size(), 2u);
    EXPECT_EQ(model->parts[0].name, "Hip");
    EXPECT_EQ(model->parts[0].parent, -1);
    EXPECT_EQ(model->parts[1].name, "Arm");
    EXPECT_EQ(model->parts[1].parent, 0);
    EXPECT_NEAR(model->parts[1].position.x, 2, 1e-5f);
    // A turn of 90 degrees about the y axis carries the z axis onto the x axis.
    Vector3 ahead = model->parts[1].rotation * AXIS_Z;
    EXPECT_NEAR(ahead.x, 1, 1e-5f);
}

TEST_F(AssetMakerTest, LetsAShapeUseAnotherInItsOwnColours) {
    // Both shapes define glow, and the colour of the shape that uses the other wins: the same box
    // is blue in Lamp and red in RedLamp. Scaled by 2, its side of 1 becomes 2, hence the extent
    // of 1 from the centre.
    m_Sources = {{"Model/Lamp.shape", "glow = #0000ff\nbox glow size 1 1 1 shines\n"},
                 {"Model/RedLamp.shape", "glow = #ff0000\nuse Lamp at 0 5 0 scale 2\n"}};
    Make();
    const ModelPtr lamp = LoadModel("Lamp", m_Sources[0].bytes),
                   red = LoadModel("RedLamp", m_Sources[1].bytes);
    EXPECT_GT(lamp->Data().colors[0].b, 0.9f);
    EXPECT_GT(red->Data().colors[0].r, 0.9f);
    EXPECT_LT(red->Data().colors[0].b, 0.1f);
    EXPECT_EQ(red->Data().colors[0].a, 0); // by which shaders know what shines
    EXPECT_NEAR(red->GetBounds().center.y, 5, 1e-3f);
    EXPECT_NEAR(red->GetBounds().extents.x, 1, 1e-3f);
}

TEST_F(AssetMakerTest, NamesTheLineOfAShapesFault) {
    for (auto [line, fault] : {std::pair("ball #ffffff size 1", "there is no body \"ball\""),
                               {"box #ffffff size 1 2", "\"size\" has three numbers"},
                               {"box #ffffff wide 2", "\"wide\" means nothing here"},
                               {"box", "should be a body and its colour"}}) {
        m_Sources = {{"Model/Hut.shape", std::string("wall = #ff0000\n") + line}};
        EXPECT_THAT([&] { Make(); }, ThrowsMessage<std::runtime_error>(
                                         AllOf(StartsWith("Model/Hut.shape:2: "), HasSubstr(fault))));
    }
}

TEST_F(AssetMakerTest, MakesPicturesAndAtlasesOfDrawings) {
    // A drawing in a folder named .atlas goes into that atlas, which becomes a text and a picture;
    // one elsewhere becomes a picture of its own.
    m_Sources = {{"Atlas/Main.atlas/Row.svg", DRAWING}, {"Effect/Puff.svg", DRAWING}};
    Make();
    ASSERT_THAT(Paths(), ElementsAre("Atlas/Main.atlas", "Atlas/Main.png", "Effect/Puff.png"));
    EXPECT_THAT(m_Sources[0].bytes,
                AllOf(HasSubstr("texture Atlas/Main.png\nscale 2\n"), HasSubstr(" 12 8 border 1 1 2 1\n")));
    Image picture = Image::Decode(m_Sources[2].bytes, "Puff.png");
    // Drawings are made at twice their size: 6 by 4 becomes 12 by 8. The border in the atlas text
    // keeps the numbers of the drawing.
    ASSERT_EQ(picture.width, 12);
    ASSERT_EQ(picture.height, 8);
    EXPECT_THAT(std::vector(picture.Pixel(2, 2), picture.Pixel(2, 2) + 4), ElementsAre(255, 0, 0, 255));
    // Clear, but of the colour beside it.
    EXPECT_THAT(std::vector(picture.Pixel(6, 2), picture.Pixel(6, 2) + 4), ElementsAre(255, 0, 0, 0));

    m_Sources = {{"Effect/Puff.svg", "<svg"}};
    EXPECT_THAT([&] { Make(); }, ThrowsMessage<std::runtime_error>(StartsWith("Effect/Puff.svg: ")));
}

TEST_F(AssetMakerTest, MakesSounds) {
    m_Sources = {{"Sound/Beep.csd",
                  "<CsoundSynthesizer>\n<CsInstruments>\n#include \"Sound/All.orc\"\n</CsInstruments>\n"
                  "<CsScore>\ni1 0 0.1\n</CsScore>\n</CsoundSynthesizer>\n"},
                 {"Sound/All.orc", "sr = 8000\nksmps = 10\nnchnls = 1\n0dbfs = 1\n"
                                   "instr 1\nout oscili(0.5, 440)\nendin\n"}};
    // Make replaces the list, and the sound is needed once more below, then without the file it
    // includes.
    const std::vector<Source> sources = m_Sources;
    Make();
    ASSERT_THAT(Paths(), ElementsAre("Sound/Beep.ogg"));
    EXPECT_THAT(m_Sources[0].bytes, StartsWith("OggS"));
    // These four bytes are the serial number of the first Ogg page.
    EXPECT_EQ(m_Sources[0].bytes.substr(14, 4), std::string(4, '\0')) << "else each build's differ";
    m_Sources = {sources[0]};
    EXPECT_THAT([&] { Make(); },
                ThrowsMessage<std::runtime_error>(HasSubstr("there is no Sound/All.orc to include")));

    m_Sources = {{"Sound/Bad.csd", "<CsoundSynthesizer>\n</CsoundSynthesizer>\n"}};
    EXPECT_THAT([&] { Make(); },
                ThrowsMessage<std::runtime_error>(StartsWith("Sound/Bad.csd can't be made")));
}

TEST_F(AssetMakerTest, TakesTheFinishedFileOverTheText) {
    // The shape's text is no valid shape, so the test would fail if it were read. The finished
    // .gltf stays untouched, the shape leaves the list, and the .glb beside them is kept as well.
    m_Sources = {{"Model/Hut.glb", "other"}, {"Model/Hut.gltf", "{}"}, {"Model/Hut.shape", "no shape"}};
    Make();
    EXPECT_THAT(Paths(), ElementsAre("Model/Hut.glb", "Model/Hut.gltf"));
    EXPECT_EQ(m_Sources[1].bytes, "{}");
}

} // namespace
} // namespace client
