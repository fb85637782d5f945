/*
 * Packs a small source tree that each test writes into a temporary folder, then reads the result
 * back through the load paths. Add writes sources under m_Data, Pack runs a new DataPacker over
 * them, and Read and Contents look at single files and at the entries of bundles. As every Pack
 * starts with a new packer, what a second run knows of the first does not come from the packer
 * object.
 */
#include "pack/data_packer.h"

#include "files/file_helper.h"
#include "navigation/battle_map.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {
namespace {

using testing::ElementsAre;

class DataPackerTest : public testing::Test {
protected:
    void Add(const std::string& path, const std::string& bytes) {
        FileHelper::WriteFileBytes(m_Data + "/" + path, bytes);
    }

    // How many files were written.
    int Pack() {
        DataPacker packer;
        packer.Pack(m_Data, FileHelper::StreamingAssetsPath() + m_OutputEnding);
        return packer.WrittenCount();
    }

    static std::optional<std::string> Read(const std::string& localPath) {
        return FileHelper::ReadFileBytes(FileHelper::GetFileLoadPath(localPath), true);
    }

    static std::vector<std::string> Contents(const std::string& bundle) {
        AssetBundleFile file(Read(bundle).value_or(std::string(4, '\0')));
        std::vector<std::string> contents;
        for (const AssetBundleFile::Entry& entry : file.Entries())
            contents.push_back(std::string(entry.path) + "=" + std::string(entry.bytes));
        return contents;
    }

    TempRoots m_Roots;
    // Built from m_Roots, so it must stay declared after it: members are initialised in the order
    // of their declaration.
    std::string m_Data = m_Roots.Folder() + "/data";
    std::string m_OutputEnding;
};

TEST_F(DataPackerTest, GivesEachFolderItsForm) {
    Add("VersionConfig.vc", "1.0.0.0");
    Add("Tables/Rank.txt", "rank");
    Add("Config/GlobalConfig.ini", "[COMMON]");
    Add("Map/Meadow.map", "size 40 40");
    Add("Lua/LuaRoot.lua", "a");
    Add("Lua/Guide/First.lua", "b");
    Add("Shader/Kestlow/Character.shader", "c");
    Add("Prefab/Logic/UI Root.template", "d");
    Add("UI/Prefab/Login/LoginPanel.template", "e");
    Add("Model/Hero.png", "f");
    Add("Model/Hero.gltf", "g");
    Add("Atlas/CommonAtlas.bundle/Button.png", "h");
    Add("Atlas/CommonAtlas.bundle/In/Frame.png", "i");
    Add("Model/.hidden", "j");
    Add("Prefab/Tips/LaunchTips.txt", "k\nl\n");
    // Three plain files, one map and seven bundles come from the sources; the manifest and the two
    // lists make 14. Model/.hidden yields nothing, and Hero.png and Hero.gltf share one bundle.
    EXPECT_EQ(Pack(), 14); // with the two lists of what updates replace

    EXPECT_EQ(Read("/Tables/Rank.txt"), "rank");
    EXPECT_EQ(Read("/Config/GlobalConfig.ini"), "[COMMON]");
    EXPECT_EQ(FileHelper::GetFileText(FileHelper::GetFileLoadPath("/VersionConfig.vc"), false), "1.0.0.0");
    BattleMap::Keep("Meadow");
    // The 40 of the size line is the full width. Half of it is 20, held in thousandths: 20 * 1000
    // = 20000.
    EXPECT_EQ(BattleMap::Load("Meadow").mesh.Ground().HalfWidth(), 20000);
    // Entries are sorted by path, not kept in the order of Add: Guide comes before LuaRoot.
    EXPECT_THAT(Contents("/Android/lua.bundle"), ElementsAre("Lua/Guide/First.lua=b", "Lua/LuaRoot.lua=a"));
    EXPECT_THAT(Contents("/Android/shader/commonshader.bundle"),
                ElementsAre("Shader/Kestlow/Character.shader=c"));
    EXPECT_THAT(Contents("/Resources/prefab/logic/ui root.bundle"),
                ElementsAre("Prefab/Logic/UI Root.template=d"));
    // The line break at the very end of the tips is dropped, the one between the lines stays.
    EXPECT_THAT(Contents("/Resources/prefab/tips/launchtips.bundle"),
                ElementsAre("Prefab/Tips/LaunchTips.txt=k\nl"));
    EXPECT_THAT(Contents("/Android/ui/prefab/login/loginpanel.bundle"),
                ElementsAre("UI/Prefab/Login/LoginPanel.template=e"));
    EXPECT_THAT(Contents("/Android/model/hero.bundle"), ElementsAre("Model/Hero.gltf=g", "Model/Hero.png=f"));
    EXPECT_THAT(
        Contents("/Android/atlas/commonatlas.bundle"),
        ElementsAre("Atlas/CommonAtlas.bundle/Button.png=h", "Atlas/CommonAtlas.bundle/In/Frame.png=i"));
}

TEST_F(DataPackerTest, FollowsChangesOnly) {
    Add("Tables/A.txt", "a");
    Add("Tables/B.txt", "b");
    EXPECT_EQ(Pack(), 5);
    EXPECT_EQ(Pack(), 0);
    m_OutputEnding = "/"; // as a shell completes it
    EXPECT_EQ(Pack(), 0);
    EXPECT_EQ(Pack(), 0); // nothing was lost
    Add("Tables/A.txt", "c");
    std::filesystem::remove(m_Data + "/Tables/B.txt");
    // Only the changed A and the two lists are written. No bundle changed, so the manifest is not
    // among them.
    EXPECT_EQ(Pack(), 3); // with the lists
    EXPECT_EQ(Read("/Tables/A.txt"), "c");
    EXPECT_FALSE(std::filesystem::exists(FileHelper::StreamingAssetsPath() + "/Tables/B.bytes"));
    // Now two sources differ only in their ending, and Pack refuses them.
    Add("Tables/A.bytes", "d");
    EXPECT_THROW(Pack(), std::runtime_error);
}

TEST_F(DataPackerTest, EmptiesNoFolderOfOthers) {
    std::string letter = FileHelper::StreamingAssetsPath() + "/letter.txt";
    FileHelper::WriteFileBytes(letter, "dear");
    Add("Tables/A.txt", "a");
    // The output folder holds a file that no earlier Pack wrote, so the run must stop and leave it
    // there.
    EXPECT_THROW(Pack(), std::runtime_error);
    EXPECT_TRUE(std::filesystem::exists(letter));
}

TEST_F(DataPackerTest, TellsWhatABundleNeeds) {
    Add("Scene/Lobby.scene", "ground = Model/Hall.template\nlight = 1/2\n");
    Add("Model/Hall.template",
        "material=\"Material/Wall.material\"; sky = Texture/Blue Sky.png\nself Model/Hall");
    Add("Material/Wall.material", "texture _MainTex Texture/Wall.jpg\ncircle Scene/Lobby.scene");
    Add("Texture/Wall.jpg", std::string("\0 Model/Hall.template", 19));
    Add("Texture/Blue Sky.png", "");
    Add("Texture/Wall.jpg.png", "");
    Pack();
    AssetBundleFile file(*Read("/Android/Android"));
    AssetBundleManifest manifest(file.Find(AssetBundleManifest::ASSET_PATH)->bytes);
    // What is needed comes before what needs it: the scene names the hall, the hall names the wall
    // material and the sky, and the material names the wall texture. The material also points back
    // to the scene, yet the walk ends and the scene is not listed as its own dependency.
    // Wall.jpg.png stays out, although its path begins with that of Wall.jpg.
    EXPECT_THAT(manifest.GetAllDependencies("scene/lobby.bundle"),
                ElementsAre("texture/wall.bundle", "material/wall.bundle", "texture/blue sky.bundle",
                            "model/hall.bundle"));
    EXPECT_THAT(manifest.GetAllDependencies("texture/wall.bundle"), ElementsAre());
}

} // namespace
} // namespace client
