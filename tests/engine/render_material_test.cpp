/*
 * Checks the text formats of shaders and materials and how a material keeps its values. Shaders
 * are made from a few lines of settings, so nothing is drawn and no window is needed. Faulty text
 * has to throw an error whose whole message is compared, with the name and, where one line is at
 * fault, its number.
 */
#include "engine/render/material.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {

// The settings come first, so the line numbers in errors count from their first line.
static std::shared_ptr<Shader> MakeShader(const char* settings) {
    return std::make_shared<Shader>("Test", std::string(settings) +
                                                "\nfragment\nvec4 Fragment() { return vec4(1); }");
}

TEST(MaterialTest, KeepsValuesAcrossShadersButShowsOnlyTheShadersOwn) {
    auto plain = MakeShader("color _Color 1 0.5 0 1\ntexture _MainTex white");
    auto outlined = MakeShader("color _Color 1 1 1 1\nfloat _Outline 0.25\nblend alpha\nqueue 3100");
    Material material(plain);
    EXPECT_EQ(material.GetColor("_Color"), (Color{1, 0.5f, 0, 1}));
    // The value is kept although this shader has no such property. Until a shader has it, the
    // material denies it and reads 0.
    material.SetFloat("_Outline", 2);
    EXPECT_FALSE(material.HasProperty("_Outline"));
    EXPECT_EQ(material.GetFloat("_Outline"), 0);
    EXPECT_EQ(material.RenderQueue(), 2000);

    Material copy(material);
    copy.SetShader(outlined);
    // The copy took the hidden 2 along, and it wins over the new shader's default of 0.25.
    EXPECT_EQ(copy.GetFloat("_Outline"), 2);
    EXPECT_EQ(copy.RenderQueue(), 3100);
    copy.SetColor("_Color", {0, 0, 1, 1});
    // The copy's values are its own, so the original still shows its shader's default.
    EXPECT_EQ(material.GetColor("_Color"), (Color{1, 0.5f, 0, 1}));
    EXPECT_THROW(copy.SetShader(nullptr), std::invalid_argument);
}

TEST(ShaderTest, WrongSettingsNameFileAndLine) {
    for (auto [settings, message] : std::initializer_list<std::pair<const char*, const char*>>{
             {"cull none", "Shader Test, line 1: unknown word \"none\""},
             {"# fine\n\ncolour _Color 1 1 1 1", "Shader Test, line 3: unknown setting \"colour\""},
             {"color _Color 1 1 1", "Shader Test, line 1: too few numbers"},
             {"float _A 1\nfloat _A 2", "Shader Test, line 2: a property needs a name of its own"},
             {"float _A 1 2", "Shader Test, line 1: \"2\" is too much"},
         }) {
        EXPECT_THAT([&] { MakeShader(settings); },
                    testing::ThrowsMessage<std::runtime_error>(testing::StrEq(message)));
    }
}

TEST(MaterialTest, ItsFileSetsWhatTheShaderHas) {
    // Knows a single shader, whose name has a space, so the name must be the whole rest of the
    // line.
    struct OneShader : AssetSource {
        AssetPtr LoadAsset(std::string_view path) override {
            return path == "Shader/Clear Glass.shader" ? MakeShader("color _Color 1 1 1 1\nfloat _Depth 1")
                                                       : nullptr;
        }
        bool LoadSceneText(std::string_view, std::string&) override { return false; }
    } assets;
    AssetSource::Set(&assets);
    // The file's queue goes before the shader's, and the carriage return at the end must not count
    // as a word.
    Material material("Wall", "# fine\nshader Clear Glass\nqueue 2600\n\ncolor _Color 1 0.5 0 1\r\n");
    EXPECT_EQ(material.GetColor("_Color"), (Color{1, 0.5f, 0, 1}));
    EXPECT_EQ(material.RenderQueue(), 2600);
    // A value must match the shader's property in kind as well as in name: _Depth exists, but as a
    // float, so setting it as a color fails.
    for (auto [source, message] : std::initializer_list<std::pair<const char*, const char*>>{
             {"shader Stone", "Material Wall, line 1: there is no shader \"Stone\""},
             {"shader Clear Glass\nqueue late", "Material Wall, line 2: \"late\" is not a whole number"},
             {"shader Clear Glass\ncolour _Color 1 1 1 1",
              "Material Wall, line 2: the shader has no colour \"_Color\""},
             {"shader Clear Glass\ncolor _Depth 1 1 1 1",
              "Material Wall, line 2: the shader has no color \"_Depth\""},
             {"shader Clear Glass\ncolor _Color 1 1 1", "Material Wall, line 2: too few numbers"},
             {"shader Clear Glass\nfloat _Depth 1 2", "Material Wall, line 2: \"2\" is too much"},
             {"queue 3000", "Material Wall names no shader"},
         })
        EXPECT_THAT([&] { Material("Wall", source); },
                    testing::ThrowsMessage<std::runtime_error>(testing::StrEq(message)));
    // The source is a local of this test and must not stay set once it is gone.
    AssetSource::Set(nullptr);
}

} // namespace client
