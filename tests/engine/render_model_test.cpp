/*
 * Builds binary glTF files in memory and checks what LoadModel makes of them: places, normals,
 * materials, bones and clips. MakeModel wraps JSON and numbers into a file, Bytes turns numbers
 * into raw data, and Triangle gives a small model that can be damaged through its parameters. The
 * files' x axis is turned round on loading, so expected places have the opposite x. The offsets
 * and lengths in the JSON must fit the data put together beside it.
 */
#include "engine/animation/animation_player.h"
#include "engine/render/model_loader.h"
#include "engine/render/renderer.h"
#include "engine/render_fixture.h"
#include "engine/scene/node_tree.h"
#include "engine/scene/template.h"

namespace client {

// A model file with these numbers as its data.
static std::string MakeModel(const std::string& json, const std::string& data) {
    // A chunk is its length, its kind and its content, filled up to a multiple of four: 42 bytes
    // become 44. The length is taken after filling, so that the next chunk starts where it says.
    auto chunk = [](const char* kind, std::string content, char filling) {
        content.resize((content.size() + 3) / 4 * 4, filling);
        auto size = uint32_t(content.size());
        return std::string(reinterpret_cast<const char*>(&size), 4) + std::string(kind, 4) + content;
    };
    std::string chunks = chunk("JSON", json, ' ') + chunk("BIN\0", data, '\0');
    // The version, then the length of the whole file, with the 12 bytes of "glTF" and these two
    // numbers.
    const uint32_t header[] = {2, uint32_t(12 + chunks.size())};
    return "glTF" + std::string(reinterpret_cast<const char*>(header), 8) + chunks;
}

template <typename T>
static std::string Bytes(std::initializer_list<T> numbers) {
    return std::string(reinterpret_cast<const char*>(numbers.begin()), numbers.size() * sizeof(T));
}

class ModelTest : public testing::Test {
protected:
    // Must be set while a test loads models, and unset before the fixture, which owns it, goes
    // away.
    SourceAssets assets;
    void SetUp() override { AssetSource::Set(&assets); }
    void TearDown() override { AssetSource::Set(nullptr); }

    // One triangle at (1, 0, 0), (2, 0, 0), (1, 1, 0), facing +z as its file counts.
    static std::string Triangle(uint16_t lastCorner = 2, const char* place = R"("translation":[0,0,5])",
                                int32_t count = 3) {
        // Nine floats and three indices, 36 + 6 = 42 bytes. The views in the JSON count on this
        // order.
        std::string data = Bytes<float>({1, 0, 0, 2, 0, 0, 1, 1, 0}) + Bytes<uint16_t>({0, 1, lastCorner});
        std::string json = R"({"asset":{"version":"2.0"},"scene":0,"scenes":[{"nodes":[0]}],
            "nodes":[{"mesh":0,)" +
                           std::string(place) + R"(}],
            "meshes":[{"primitives":[{"attributes":{"POSITION":0},"indices":1,"material":0}]}],
            "materials":[{"pbrMetallicRoughness":{"baseColorFactor":[0.2140411,1,0,1]}}],
            "buffers":[{"byteLength":42}],
            "bufferViews":[{"buffer":0,"byteLength":36},{"buffer":0,"byteOffset":36,"byteLength":6}],
            "accessors":[{"bufferView":0,"componentType":5126,"count":)" +
                           std::to_string(count) + R"(,"type":"VEC3"},
                         {"bufferView":1,"componentType":5123,"count":3,"type":"SCALAR"}]})";
        return MakeModel(json, data);
    }
};

TEST_F(ModelTest, StandsInTheClientsSpaceWithItsFrontOutside) {
    for (const char* place : {R"("translation":[0,0,5])", R"("translation":[0,0,5],"scale":[1,1,-1])"}) {
        MeshPtr mesh = LoadModel("Model/Test.glb", Triangle(2, place));
        const MeshData& data = mesh->Data();
        // The file's corner (2, 0, 0) moved by 5 along z, with x turned round. The mirrored case
        // gives the same place, since all corners have z 0.
        EXPECT_EQ(data.vertices[1], (Vector3{-2, 0, 5}));
        // Its sides run so that the front faces the way it did: +z, or -z once mirrored.
        float front = std::string_view(place).find("scale") == std::string_view::npos ? 1.0f : -1.0f;
        EXPECT_EQ(data.normals[0], (Vector3{0, 0, front}));
        ASSERT_EQ(mesh->materials.size(), 1u);
        // The file gives colours as linear light: 0.2140411 is 0.5 in sRGB.
        EXPECT_NEAR(mesh->materials[0]->GetColor("_Color").r, 0.5f, 0.001f);
    }
}

// An arm that turns on a body, and a flag whose corners hang on both.
TEST_F(ModelTest, MovingModelsBringTheirNodesAndClips) {
    // Five parts of 36, 8, 32, 12 and 48 bytes, 136 in all: corners, key times, turns as x, y, z,
    // w, bone numbers and weights. Both meshes use the same corners. The flag's first corner hangs
    // on joint 0, the body, and the other two on joint 1, the arm, each with its full weight.
    std::string data = Bytes<float>({1, 0, 0, 2, 0, 0, 1, 1, 0}) + Bytes<float>({0, 1}) +
                       Bytes<float>({0, 0, 0, 1, 0, 0.70710678f, 0, 0.70710678f}) +
                       Bytes<uint8_t>({0, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0}) +
                       Bytes<float>({1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0});
    std::string json = R"({"asset":{"version":"2.0"},"scene":0,"scenes":[{"nodes":[0]}],
        "nodes":[{"name":"Body","translation":[3,0,0],"children":[1,2]},
                 {"name":"Arm","translation":[0,2,0],"mesh":0},{"mesh":1,"skin":0}],
        "meshes":[{"primitives":[{"attributes":{"POSITION":0}}]},
                  {"primitives":[{"attributes":{"POSITION":0,"JOINTS_0":3,"WEIGHTS_0":4}}]}],
        "skins":[{"joints":[0,1]}],
        "animations":[{"name":"Wave","extras":{"wrap":"CLAMP_FOREVER"},
            "samplers":[{"input":1,"output":2}],
            "channels":[{"sampler":0,"target":{"node":1,"path":"rotation"}}]}],
        "buffers":[{"byteLength":136}],
        "bufferViews":[{"buffer":0,"byteLength":36},{"buffer":0,"byteOffset":36,"byteLength":8},
                       {"buffer":0,"byteOffset":44,"byteLength":32},{"buffer":0,"byteOffset":76,"byteLength":12},
                       {"buffer":0,"byteOffset":88,"byteLength":48}],
        "accessors":[{"bufferView":0,"componentType":5126,"count":3,"type":"VEC3"},
                     {"bufferView":1,"componentType":5126,"count":2,"type":"SCALAR"},
                     {"bufferView":2,"componentType":5126,"count":2,"type":"VEC4"},
                     {"bufferView":3,"componentType":5121,"count":3,"type":"VEC4"},
                     {"bufferView":4,"componentType":5126,"count":3,"type":"VEC4"}]})";
    ModelPtr model = LoadModel("Model/Man.glb", MakeModel(json, data));
    auto made = Template::From(model);
    Node* man = made->Instantiate();
    auto skin = man->GetComponent<SkinnedMeshRenderer>();
    auto shownAt = [&](size_t vertex) { // where the bones bring it
        const BoneWeight& weight = model->Data().boneWeights[vertex];
        // The first bone is enough, because no corner here is shared between bones.
        return (*skin->BonePlaces())[size_t(weight.bones[0])].Point(model->Data().vertices[vertex]);
    };
    auto expectAt = [&](size_t vertex, Vector3 place) { EXPECT_LT(Distance(shownAt(vertex), place), 1e-4f); };
    // Corners 0 to 2 are the arm's and 3 to 5 the flag's. For the first, 1 + 3 from the body gives
    // x 4, turned to -4, and the arm adds 2 to y.
    expectAt(0, {-4, 2, 0}); // as the file has it, with x the other way round
    expectAt(3, {-4, 0, 0});
    expectAt(4, {-5, 2, 0});

    auto player = man->GetComponent<AnimationPlayer>();
    // The clip plays from the start, without a call to begin it.
    EXPECT_TRUE(player->IsPlaying("Wave"));
    // Far past the last key at 1. The clip holds its end there; a repeating one would be back at
    // its beginning.
    player->State("Wave")->m_Time = 5;
    // Brings the new time to the nodes, which the bones' places follow.
    player->Sample();
    expectAt(0, {-3, 2, -1}); // a quarter turn about the upright axis
    expectAt(3, {-4, 0, 0});
    // The corner (2, 0, 0) turns to (0, 0, -2) about the arm, which stands at (3, 2, 0) in the
    // file. The flag's first corner above hangs on the body and stays.
    expectAt(4, {-3, 2, -2});
    // The fixture's TearDown leaves the nodes alone, so the test clears them.
    NodeTree::Clear();
}

TEST_F(ModelTest, DamagedModelsNameTheFileAndTheFault) {
    std::string whole = Triangle();
    // The triangle has corners 0 to 2, so 3 is missing. Two billion corners of 12 bytes are 24
    // billion, more than 32 bits can count. A node that is its own child makes the ring.
    for (auto [bytes, fault] : std::initializer_list<std::pair<std::string, const char*>>{
             {Triangle(3), "a triangle names a missing vertex"},
             {Triangle(2, R"("translation":[0,0,5])", 2000000000), "its numbers lie outside its data"},
             {Triangle(2, R"("children":[0])"), "its nodes form a ring"},
             {whole.substr(0, whole.size() - 20), ""},
             {"{}", ""},
         })
        EXPECT_THAT([&] { LoadModel("Model/Bad.glb", bytes); },
                    testing::ThrowsMessage<std::runtime_error>(testing::AllOf(
                        testing::StartsWith("Model Model/Bad.glb: "), testing::HasSubstr(fault))));
}

} // namespace client
