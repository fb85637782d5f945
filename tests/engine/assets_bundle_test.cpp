/*
 * Checks how assets are found in bundles, loaded at once or by routines, and let go again. Each
 * test packs small bundles below temporary roots, loads through BundleManager and compares the
 * answers and the logged errors. Bundles that others depend on come through the manifest, which
 * has to be loaded first. Whether a bundle is kept shows in whether its asset stays loaded once
 * nobody holds it.
 */
#include "engine/animation/animation_clip.h"
#include "engine/assets/data_asset.h"
#include "engine/assets_fixture.h"
#include "engine/make_sound.h"
#include "engine/render/texture.h"
#include "engine/scene/scene_loader.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_clip.h"
#include "support/whole_frames.h"

namespace client {

// The fixture's header only declares this component; its empty field list is defined here, outside
// the unnamed namespace, since the class belongs to client itself.
CLIENT_COMPONENT_FIELDS(RoutineHost)

namespace {

using testing::HasSubstr;

// Lets a template or scene refer to an asset in another bundle, which makes that bundle a
// dependency.
class AssetHolder : public Component {
    CLIENT_COMPONENT(AssetHolder, Component)
public:
    std::shared_ptr<DataAsset> m_Light;
};
CLIENT_COMPONENT_FIELDS(AssetHolder, m_Light)

class BundleTest : public PackedAssetsTest {
protected:
    // Turns an asset into a text that can be compared. Null and kinds not named here both end as
    // "none", because the casts of either give null.
    static std::string TextOf(const AssetPtr& asset) {
        if (std::dynamic_pointer_cast<AnimationClip>(asset))
            return "a clip";
        if (std::dynamic_pointer_cast<AudioClip>(asset))
            return "a sound";
        auto data = std::dynamic_pointer_cast<DataAsset>(asset);
        return data ? data->bytes : "none";
    }
};

TEST_F(BundleTest, EachKindOfAssetHasItsFolder) {
    // Each file contains its own path, so the loaded text tells which folder was searched.
    for (const char* path :
         {"Any/A.dat", "Model/M.dat", "UI/Texture/T.dat", "UI/Model/U.dat", "UI/Texture/Skin/S.dat"})
        AddBundle({{path, path}});
    std::string tone = MakeTone(0.1f);
    AddBundle({{"Sound/Click.ogg", tone}});
    AddBundle({{"Move/Walk.anim", "length = 1"}});
    struct Case {
        const char* name;
        AssetType type;
        const char* found;
        bool isKept;
    };
    const Case cases[] = {{"Any/A", AssetType::DEFAULT, "Any/A.dat", false},
                          {"any/a", AssetType::EFFECT, "Any/A.dat", false},
                          {"M", AssetType::MODEL, "Model/M.dat", false},
                          {"U", AssetType::UIMODEL, "UI/Model/U.dat", false},
                          {"Sound/Click", AssetType::SOUND, "a sound", true},
                          {"Move/Walk", AssetType::ANIM, "a clip", true},
                          {"T", AssetType::TEXTURE, "none", true}, // it is no texture
                          {"S", AssetType::TEXTURE2D, "none", true},
                          {"A", AssetType::ANIM, "none", false},
                          {"A", static_cast<AssetType>(8), "none", false}};
    // Every case is loaded twice, first by a direct call and then by a routine, and both must find
    // the same. The routine also hands the name on to its callback.
    for (const Case& c : cases) {
        EXPECT_EQ(TextOf(BundleManager::SyncLoadAsset(c.name, c.name, c.type)), c.found);
        BundleManager::ReleaseLogicBundle();
        std::string answer;
        auto finish = [&](const AssetPtr& asset, const Value& name, const Value&, const Value&) {
            answer = TextOf(asset) + " " + name.Get<std::string>();
        };
        Run(BundleManager::AsyncLoadAsset(c.name, c.name, c.type, finish));
        EXPECT_EQ(answer, std::string(c.found) + " " + c.name);
        if (std::string_view(c.found).ends_with(".dat")) {
            EXPECT_EQ(AssetBundle::FindLoaded(c.found) != nullptr, c.isKept) << c.found;
        }
    }
    // Drops the messages of the failed cases above, so that the comparison sees those of the next
    // call alone.
    m_Errors.Take();
    BundleManager::SyncLoadAsset("A", "A", static_cast<AssetType>(8));
    EXPECT_EQ(m_Errors.Take(), "BundleManager::LoadAsset failed. AssetBundle path is \n");
}

TEST_F(BundleTest, PanelsBringWhatTheyNeed) {
    // The panel and its light lie in separate bundles, so the light can only appear if the
    // dependency is loaded too.
    AddBundle({{"UI/Prefab/Login/LoginPanel.template",
                "node LoginPanel\n    [AssetHolder]\n        m_Light = Atlas/Login.dat\n"}});
    AddBundle({{"Atlas/Login.dat", "light"}});

    std::string answer;
    UIPathData panel{"Prefab/Login/LoginPanel", UITYPE::TYPE_LOGIN};
    auto finish = [&](const AssetPtr& asset, const Value& uiData, const Value& a, const Value& b) {
        auto loaded = std::dynamic_pointer_cast<Template>(asset);
        AssetHolder* lamp = loaded ? loaded->Root()->GetComponent<AssetHolder>() : nullptr;
        answer = uiData.Get<UIPathData>().path + " " + TextOf(lamp ? lamp->m_Light : nullptr) + a.ToText() +
                 b.ToText();
    };
    // No manifest is loaded yet. The callback still comes, but without the light; "12" is the text
    // of the two extra arguments, 1 and 2.
    BundleManager::LoadUI(finish, panel, 1, 2, false);
    EXPECT_EQ(answer, "Prefab/Login/LoginPanel none12");
    EXPECT_EQ(m_Errors.Take(), "load assetbundle none : Prefab/Login/LoginPanel\n");

    AssetBundleManifest manifest;
    // Bundle names are in lower case here, unlike the asset paths they are made from.
    manifest.AddDependency("ui/prefab/login/loginpanel.bundle", "atlas/login.bundle");
    AddManifest(manifest.ToText());
    Run(BundleManager::AsyncLoadRootBundleMainfest(std::make_shared<AsyncProcessInfo>(), 1));

    struct Case {
        UITYPE type;
        bool isAsync;
        AtlasType keeper; // AT_ALL: the atlas stays for the whole process
    };
    // The last case must stay last: its atlas is never released again, and any later case that
    // expects a release would fail.
    const Case cases[] = {{UITYPE::TYPE_LOADING, false, AtlasType::AT_Loading},
                          {UITYPE::TYPE_LOADING, true, AtlasType::AT_Loading},
                          {UITYPE::TYPE_BASE, false, AtlasType::AT_Misc},
                          {UITYPE::TYPE_NEVERDESTROY, true, AtlasType::AT_Misc},
                          {UITYPE::TYPE_NEVERDESTROY, false, AtlasType::AT_ALL}};
    for (const Case& c : cases) {
        panel.uiType = c.type;
        // Must come before the load, since a synchronous one fills the answer before LoadUI
        // returns.
        answer.clear();
        BundleManager::LoadUI(finish, panel, 1, 2, c.isAsync);
        RunUntil([&] { return !answer.empty(); });
        EXPECT_EQ(answer, "Prefab/Login/LoginPanel light12");
        EXPECT_TRUE(IsBundleKept("Atlas/Login.dat"));
        // Releasing another group first must not touch the atlas. For TYPE_LOADING that is
        // AT_Misc, and only the release of AT_Loading below lets it go.
        BundleManager::ReleaseUIAtlasBundle(c.keeper == AtlasType::AT_Misc ? AtlasType::AT_Loading
                                                                           : AtlasType::AT_Misc);
        EXPECT_TRUE(IsBundleKept("Atlas/Login.dat"));
        BundleManager::ReleaseUIAtlasBundle(c.keeper);
        Frames(); // the template's nodes end with the frame
        EXPECT_EQ(IsBundleKept("Atlas/Login.dat"), c.keeper == AtlasType::AT_ALL);
    }
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(BundleTest, ScenesComeWithTheirBundles) {
    AddBundle({{"Scene/Hall.scene", "node Stage\n    [AssetHolder]\n        m_Light = Atlas/Hall.dat\n"}});
    AddBundle({{"Atlas/Hall.dat", "light"}});
    auto process = std::make_shared<AsyncProcessInfo>();
    // Without a manifest the process ends as failed, rather than leaving its caller to wait for
    // it.
    Run(BundleManager::AsyncLoadScene("Hall", process, 0.1f));
    EXPECT_TRUE(process->IsDone() && !process->IsSuccess());
    EXPECT_EQ(m_Errors.Take(), "load assetbundle none root bundle manifest is null\n");

    AssetBundleManifest manifest;
    manifest.AddDependency("scene/hall.bundle", "atlas/hall.bundle");
    AddManifest(manifest.ToText());
    process = std::make_shared<AsyncProcessInfo>();
    Run(BundleManager::AsyncLoadRootBundleMainfest(process, 1));
    Run(BundleManager::AsyncLoadScene("Hall", process, 0.1f));
    // The routine only brings the bundles, so its stage is done but the whole process isn't. The
    // progress is the 0.1 given here, although the manifest's stage had been given 1.
    EXPECT_TRUE(process->IsStageDone() && !process->IsDone());
    EXPECT_FLOAT_EQ(process->Progress(), 0.1f);
    EXPECT_TRUE(IsBundleKept("Atlas/Hall.dat"));

    // The order counts: the bundles first, then the scene itself, which needs them, and
    // LoadSceneFinish once its nodes exist.
    auto load = SceneLoader::LoadInBackground("Hall");
    RunUntil([&] { return load->IsDone(); });
    EXPECT_EQ(SceneLoader::ActiveScene(), "Hall");
    ASSERT_TRUE(Node::FindActive("Stage"));
    BundleManager::LoadSceneFinish();
    EXPECT_EQ(TextOf(Node::FindActive("Stage")->GetComponent<AssetHolder>()->m_Light), "light");
    // After LoadSceneFinish the light stays loaded only because the component holds it, so it goes
    // with the scene's nodes below.
    EXPECT_TRUE(AssetBundle::FindLoaded("Atlas/Hall.dat"));
    NodeTree::DestroyScene();
    Frames();
    EXPECT_FALSE(AssetBundle::FindLoaded("Atlas/Hall.dat"));
    SceneLoader::Clear();
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(BundleTest, TheCommonBaseSkipsWhatIsMissing) {
    AddManifest("");
    // Just two of the common bundles exist. The missing font is logged, but the routine must go on
    // to its full progress of 0.9.
    const char* paths[] = {"Shader/Any.dat", "Atlas/Parts.dat"};
    for (const char* path : paths)
        AddBundle({{path, path}});
    auto process = std::make_shared<AsyncProcessInfo>();
    Run(BundleManager::AsyncLoadCommonBaseBundle(process, 0.9f));
    EXPECT_FLOAT_EQ(process->Progress(), 0.9f);
    EXPECT_THAT(m_Errors.Take(), HasSubstr("font/main.bundle"));
    // Unloading what is unused must spare the common bundles, though no asset of theirs is held.
    BundleManager::DoUnloadUnuseBundle();
    for (const char* path : paths)
        EXPECT_TRUE(IsBundleKept(path)) << path;
}

TEST_F(BundleTest, BrokenAssetsAreNamed) {
    // A template that contains itself would never end, so loading has to notice the circle and
    // name it.
    AddBundle({{"Any/Circle.template", "node A = Any/Circle\n"}});
    AddBundle({{"Any/Picture.png", "no picture"}});
    // The length is given because the text contains zero bytes, at the first of which a plain
    // literal would end. Four bytes are too few for a bundle.
    FileHelper::WriteFileBytes(BundleManager::GetBundlePath("", "any/cut.bundle"), std::string("\5\0\0\0", 4),
                               true);
    EXPECT_FALSE(BundleManager::SyncLoadAsset("Any/Circle", "Circle", AssetType::DEFAULT));
    EXPECT_THAT(m_Errors.Take(), HasSubstr("Any/Circle.template names itself"));
    EXPECT_FALSE(BundleManager::SyncLoadAsset("Any/Picture", "Picture", AssetType::DEFAULT));
    EXPECT_THAT(m_Errors.Take(), HasSubstr("Any/Picture.png"));
    EXPECT_FALSE(BundleManager::SyncLoadBundleByName("Any/Cut", true));
    EXPECT_THAT(m_Errors.Take(), testing::AllOf(testing::StartsWith("LoadBundleByPath "),
                                                HasSubstr("any/cut.bundle error, exception: ")));
    // The same broken file by the other way: the routine must also end, and its message starts
    // differently.
    Run(BundleManager::AsyncLoadBundleByName("Any/Cut", true, {}));
    EXPECT_THAT(m_Errors.Take(), testing::StartsWith("AsyncLoadBundleByPath "));

    // The bundle itself is well formed here; it is the manifest's text inside that can't be read.
    AddManifest("no bundle");
    Run(BundleManager::AsyncLoadRootBundleMainfest(std::make_shared<AsyncProcessInfo>(), 1));
    EXPECT_THAT(m_Errors.Take(), HasSubstr("/Android/Android can't be read: "));
}

TEST_F(BundleTest, PicturesAreDecodedWhileFramesGoOn) {
    Image picture(2, 2);
    // PNG loses nothing, so the decoded pixels must equal these exactly.
    std::ranges::fill(picture.pixels, 200);
    std::string png = picture.EncodePng();
    AddBundle({{"UI/Texture/Map.png", png}, {"UI/Texture/Map.jpg", "no picture"}});
    AssetPtr asset;
    auto finish = [&](const AssetPtr& loaded, const Value&, const Value&, const Value&) { asset = loaded; };
    CoroutineHelper::StartCoroutine(BundleManager::AsyncLoadAsset("Map", "Map", AssetType::TEXTURE, finish));
    RunUntil([&] { return asset != nullptr; });
    auto texture = std::dynamic_pointer_cast<Texture2D>(asset);
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->Pixels().pixels, picture.pixels);
    // LoadAssetAt throws to its caller, whereas SyncLoadAsset logs the fault and returns null.
    EXPECT_THROW(BundleManager::LoadAssetAt("UI/Texture/Map.jpg"), std::runtime_error);
}

// Neither a quick disk nor a busy machine changes what such frames show.
TEST_F(BundleTest, WholeFramesHaveABundleInTheNextOne) {
    constexpr int64_t PATIENCE_NS = 100'000'000'000;
    const WholeFrames wholeFrames;
    for (const bool isSlow : {false, true}) {
        // The quick job is waited for and has finished, the slow one is not waited for. Both must
        // still read as not done before the frame and as done right after it, so the frame has to
        // wait for the slow one. A null result counts as done too.
        const AssetBundleRequest request([isSlow] {
            std::this_thread::sleep_for(std::chrono::milliseconds(isSlow ? 30 : 0));
            return nullptr;
        });
        EXPECT_TRUE(isSlow || request.WaitFor(PATIENCE_NS));
        EXPECT_FALSE(request.IsDone());
        Engine::RunFrame();
        EXPECT_TRUE(request.IsDone());
    }
}

} // namespace
} // namespace client
