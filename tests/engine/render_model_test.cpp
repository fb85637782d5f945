#include "engine/render/model_loader.h"
#include "engine/render_fixture.h"

namespace client {

// A model file with these numbers as its data.
static std::string MakeModel(const std::string& json, const std::string& data) {
    auto chunk = [](const char* kind, std::string content, char filling) {
        content.resize((content.size() + 3) / 4 * 4, filling);
        auto size = uint32_t(content.size());
        return std::string(reinterpret_cast<const char*>(&size), 4) + std::string(kind, 4) + content;
    };
    std::string chunks = chunk("JSON", json, ' ') + chunk("BIN\0", data, '\0');
    const uint32_t header[] = {2, uint32_t(12 + chunks.size())};
    return "glTF" + std::string(reinterpret_cast<const char*>(header), 8) + chunks;
}

template <typename T>
static std::string Bytes(std::initializer_list<T> numbers) {
    return std::string(reinterpret_cast<const char*>(numbers.begin()), numbers.size() * sizeof(T));
}

class ModelTest : public testing::Test {
protected:
    SourceAssets assets;
    void SetUp() override { AssetSource::Set(&assets); }
    void TearDown() override { AssetSource::Set(nullptr); }

    // One triangle at (1, 0, 0), (2, 0, 0), (1, 1, 0), facing +z as its file counts.
    static std::string Triangle(uint16_t lastCorner = 2, const char* place = R"("translation":[0,0,5])",
                                int32_t count = 3) {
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
        EXPECT_EQ(data.vertices[1], (Vector3{-2, 0, 5}));
        // Its sides run so that the front faces the way it did: +z, or -z once mirrored.
        float front = std::string_view(place).find("scale") == std::string_view::npos ? 1.0f : -1.0f;
        EXPECT_EQ(data.normals[0], (Vector3{0, 0, front}));
        ASSERT_EQ(mesh->materials.size(), 1u);
        EXPECT_NEAR(mesh->materials[0]->GetColor("_Color").r, 0.5f, 0.001f);
    }
}

TEST_F(ModelTest, DamagedModelsNameTheFileAndTheFault) {
    std::string whole = Triangle();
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
