/*
 * Drives a whole launch, from the first scene to the lobby, by running frames by hand, and checks
 * what stands in the node tree afterwards. The scripts used here raise an error in each call they
 * get, so m_Errors becomes the record of what reached them. Tests on saved files write files and a
 * matching list into a temporary folder before the first frame, because the launch compares and
 * loads them once frames run. Script sources, roots and server addresses must likewise be set
 * before that frame.
 */
#include "application_fixture.h"

#include "app/client_data.h"
#include "app/exposed/expose_application.h"
#include "app/game_manager.h"
#include "app/lobby/lobby_stage.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/procedure_state_launch.h"
#include "app/update/update_helper.h"
#include "bridge/bridge.h"
#include "config/text/text_helper.h"
#include "config/version_config.h"
#include "core/build_config.h"
#include "core/clock.h"
#include "core/game_setting.h"
#include "engine/assets/bundled_assets.h"
#include "engine/assets/xml_helper.h"
#include "engine/engine.h"
#include "engine/scene/node_tree.h"
#include "engine/scene/scene_loader.h"
#include "event/event_define.h"
#include "files/asset_bundle_file.h"
#include "files/byte_reader.h"
#include "files/file_helper.h"
#include "files/file_lock.h"
#include "lobby/user_account_data.h"
#include "net/http/http_transfer.h"
#include "script/lua_manager.h"
#include "support/secure_web_server.h"
#include "support/temp_roots.h"
#include "ui/framework/ui_manager.h"
#include "ui/panels/launch_panel.h"

#include <gmock/gmock.h>

#include <optional>
#include <unistd.h>

namespace client {
namespace {

using testing::HasSubstr;

// A root script that tells of its calls by failing in them.
struct TellingScripts : ScriptSource {
    std::vector<std::string> Files() override { return {"LuaRoot.lua"}; }
    std::optional<std::string> Read(const std::string&) override {
        // The error text names the call: tab "Lobby" with func "Show" gives "call Lobby.Show",
        // which tests search for in m_Errors.
        return "LuaRoot = {\n"
               "  OnEventListenByEventName = function(name) error('event ' .. name) end,\n"
               "  OnEventListenByTabAndFunc = function(tab, func) error('call ' .. tab .. '.' .. func) end }";
    }
};

// Gathers console lines in one string, each led by the number of its type, so that order and
// severity can be compared together.
struct ConsoleLines : LogHost {
    std::string lines;
    bool IsEnableLogOnConsole() override { return true; }
    void WriteConsole(LOG_TYPE type, const std::string& line) override {
        lines += std::to_string(static_cast<int32_t>(type)) + line + "\n";
    }
    void ReportError(const std::string&) override {}
};

class LaunchTest : public ApplicationFixture {
protected:
    // Runs before SetUp and the test body, so a test can still put another source in its place
    // before it launches.
    LaunchTest() {
        Singleton<LuaManager>::GetInstance()->SetSource([] { return std::make_shared<TellingScripts>(); });
    }
};

TEST_F(LaunchTest, OneApplicationObjectRunsFromTheFirstSceneToTheEnd) {
    ExposeNodes(); // the lobby's panel is given to its script
    Engine::RunFrame();
    ASSERT_NE(GameManager::gameManager(), nullptr);
    // The launch spreads over many frames, and its result is asked for only once it has stopped
    // running.
    while (ProcedureState_Launch::IsRunning())
        Engine::RunFrame();
    EXPECT_TRUE(ProcedureState_Launch::IsSuccess());
    // The text is added up over all three searches, because one Take may bring several calls at
    // once and a later search must still find them. Their order is therefore not checked.
    std::string called; // each call fails, and so is told
    for (const char* call : {"call LuaRoot.Start", "call LuaRoot.Update", "call Lobby.Show"})
        EXPECT_TRUE(Until([&] { return (called += m_Errors.Take()).find(call) != called.npos; })) << call;
    EXPECT_NE(Node::FindActive("Fight"), nullptr);

    // There may be one GameManager only. A second one takes its own node away within a frame,
    // which empties the Ref, and the first stays the registered one.
    GameManager* first = GameManager::gameManager();
    Ref<Node> second = Node::Create("another");
    second->AddComponent<GameManager>();
    Engine::RunFrame();
    EXPECT_EQ(second.Get(), nullptr);
    EXPECT_EQ(GameManager::gameManager(), first);

    // Drops what the frames before have told, so that the next checks see the calls of pausing
    // alone. Pausing tells the scripts nothing; going on sends them an event.
    m_Errors.Take();
    Engine::SetPaused(true);
    EXPECT_EQ(m_Errors.Take(), "");
    Engine::SetPaused(false);
    EXPECT_THAT(m_Errors.Take(), HasSubstr("event OnApplicationResume"));

    // Clearing the tree ends the GameManager with its node. Errors raised on the way out are
    // dropped, so that the last check concerns Update alone.
    NodeTree::Clear();
    EXPECT_EQ(GameManager::gameManager(), nullptr);
    m_Errors.Take();
    Singleton<LuaManager>::GetInstance()->Update(); // released: nothing is called any more
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(LaunchTest, TheLobbysPeopleStandUpToDance) {
    // One frame runs before the first question, so that a launch that has not begun is not taken
    // for one that is over.
    do
        Engine::RunFrame();
    while (ProcedureState_Launch::IsRunning());
    auto stage = Node::FindActive("Lobby")->GetComponent<LobbyStage>();
    stage->SetDancing(true);
    Engine::RunFrame();
    Engine::RunFrame();
    AnimationPlayer* member = stage->m_Members[0];
    EXPECT_TRUE(member->IsPlaying("StandUp"));
}

TEST_F(LaunchTest, TheLobbysPeopleKeepTheirDistance) {
    ASSERT_TRUE(Launch());
    auto* stage = Node::FindActive("Lobby")->GetComponent<LobbyStage>();
    // Set only after the launch has succeeded, so a failed ASSERT above cannot leave the fixed
    // step behind. 15 * 45 frames of a fifteenth of a second make 45 seconds of game time.
    Clock::SetFixedDelta(1.0f / 15);
    stage->SetDancing(true);
    // Both start on the far side of what is measured. With fewer than two members nearest would
    // stay 9 and pass, but farthest would stay 0 and fail.
    float nearest = 9, farthest = 0;
    for (int32_t frame = 0; frame < 15 * 45; ++frame) { // they are back on their seats by then
        Engine::RunFrame();
        for (const auto& one : stage->m_Members) {
            // Measured from the first member in the same frame. This shows that they really spread
            // out, since people who stay seated would keep their distance too.
            farthest = std::max(
                farthest, Distance(one->GetNode()->Position(), stage->m_Members[0]->GetNode()->Position()));
            for (const auto& other : stage->m_Members)
                if (one != other)
                    nearest =
                        std::min(nearest, Distance(one->GetNode()->Position(), other->GetNode()->Position()));
        }
    }
    Clock::SetFixedDelta(0);
    EXPECT_GT(nearest, 0.9f);
    EXPECT_GT(farthest, 3);
}

TEST_F(LaunchTest, ScriptsKnowWhichSceneRuns) {
    // Answers any event or call with an error that holds what the scene manager said. The lobby is
    // asked with a colon, on the instance, and the battle scene with a dot, without one.
    struct AskingScripts : ScriptSource {
        std::vector<std::string> Files() override { return {"LuaRoot.lua"}; }
        std::optional<std::string> Read(const std::string&) override {
            return "local scenes = Game.Scene.SceneManager.Instance()\n"
                   "local function tell()\n"
                   "  error('lobby ' .. tostring(scenes:IsOnLobbyScene()) .. ' 10 ' .. "
                   "tostring(scenes.IsBattleScene(10)))\n"
                   "end\n"
                   "LuaRoot = {OnEventListenByEventName = tell, OnEventListenByTabAndFunc = tell}";
        }
    };
    // Replaces the source set by the fixture's constructor. This and the exposing come before the
    // launch, because the script's first line already looks up Game.Scene.SceneManager.
    Singleton<LuaManager>::GetInstance()->SetSource([] { return std::make_shared<AskingScripts>(); });
    ExposeApplication();
    ASSERT_TRUE(Launch());
    EXPECT_THAT(m_Errors.Take(), HasSubstr("lobby true 10 true"));
}

TEST_F(LaunchTest, PackedFilesAreExtracted) {
    Engine::RunFrame();
    // The process id keeps test runs that share a temporary folder out of each other's way.
    std::string folder = testing::TempDir() + "extracted" + std::to_string(getpid()), index;
    AppendInt32(index, 1); // one output file
    AppendInt32(index, 0);
    AppendText(index, "out");
    AppendInt32(index, 1); // of one piece
    AppendText(index, "VersionConfig.vc");
    // The piece starts at byte 2 and is 5 bytes long, matching substr(2, 5) below: from a version
    // "1.23.456" the output file would hold "23.45".
    AppendInt32(index, 2);
    AppendInt32(index, 5);
    FileHelper::WriteFileBytes(folder + "/index", index);
    auto process = std::make_shared<AsyncProcessInfo>();
    FileHelper::ExtractPackedFile(folder + "/index", folder, process);
    // The work goes on while frames run. IsDone tells only that it has ended, so success is asked
    // for separately.
    while (!process->IsDone())
        Engine::RunFrame();
    EXPECT_TRUE(process->IsSuccess());
    EXPECT_EQ(FileHelper::GetFileText(folder + "/out", false),
              VersionConfig::GetInnerVersionString().substr(2, 5));
    FileHelper::DeleteFolder(folder, true);
}

// Which updates the files for both, and may ask its player first.
TEST_F(LaunchTest, WaitingForAnotherClientIsTold) {
    // The lock lies beside the save folder, not in it: a root "/x/save" gives "/x/save.lock".
    const std::string lock = FileHelper::SavePathRoot() + ".lock";
    FileHelper::CheckTargetPath(lock);
    // Held in an optional so that reset() can destroy it, and so free the lock, in the middle of
    // the test. It must be owned before the first frame, or the launch would not have to wait.
    std::optional<FileLock> other(lock);
    ASSERT_TRUE(other->TryOwn());
    const auto isTold = [] {
        // Looked up anew each time, since the panel may not exist in the first frames; until then
        // the answer is false.
        const auto panel = UIManager::Instance()->GetNode()->GetComponentBelow<LaunchPanel>();
        return panel && panel->m_TipsLabel->GetText() == TextHelper::GetLaunchTipByID(28);
    };
    Engine::RunFrame();
    EXPECT_TRUE(Until(isTold));
    other.reset();
    EXPECT_TRUE(Until([] { return ProcedureState_Launch::IsSuccess(); }));
}

TEST_F(LaunchTest, TheQuestionForANewerVersionStays) {
    ASSERT_TRUE(Launch());
    UserAccountData::IsLaunch = false;
    UIManager::ShowLaunchPanel();
    Frames(1);
    auto panel = UIManager::Instance()->GetNode()->GetComponentBelow<LaunchPanel>();
    ASSERT_NE(panel, nullptr);
    CCEventDefine::UI_LaunchForceUpdateAskIsDownload.Dispatch("newer");
    // Pressing OK must not close the box: a frame later it still has to be active.
    panel->OnForceUpdateOKBtnClick(); // where no shop opens
    Frames(1);
    EXPECT_TRUE(panel->m_MessageBoxObj->IsActive());
}

TEST_F(LaunchTest, TheEnginesOwnLinesReachTheLogOnce) {
    Engine::RunFrame();
    ConsoleLines console;
    LogUtil::SetHost(&console);
    // The error is passed on within Write, while the warning and the message wait for Dispatch and
    // keep their order. So "e" comes first although "w" was written before it, and Dispatch must
    // not bring it again.
    EngineLog::Write(EngineLogKind::WARNING, "w");
    EngineLog::Write(EngineLogKind::ERROR, "e");
    EngineLog::Write(EngineLogKind::MESSAGE, "m");
    EngineLog::Dispatch();
    EXPECT_EQ(console.lines, "2e\n1w\n0m\n"); // the error at once, and only once
    // The host is a local object, so it is taken out before it goes out of scope.
    LogUtil::SetHost(nullptr);
}

// What a service has brought before this start.
class SavedFilesTest : public LaunchTest {
protected:
    // The roots point to a temporary folder before SetUp runs, so the launch finds there just what
    // a test has saved.
    SavedFilesTest() { ClientData::SetRoots(m_Roots.Folder()); }

    // Writes a file and enters it in the list, which is rewritten in full each time so that it
    // agrees with the disk. Hash and size are taken from the written file and not from bytes,
    // because a container may differ from them on disk.
    void Save(const std::string& path, const std::string& bytes, bool isContainer = false) {
        const std::string file = FileHelper::SavePathRoot() + "/" + path;
        FileHelper::WriteFileBytes(file, bytes, isContainer);
        m_Saved.Add(path, {FileHelper::GetMD5Hash(file), int64_t(std::filesystem::file_size(file)), path});
        XmlHelper::GenerateResFileList(FileHelper::SavePathRoot() + UpdateHelper::LIST_PATH, m_Saved);
    }
    // Gives the saved files the program's own version, so that they do not count as belonging to
    // another one.
    void SaveVersion() { Save("VersionConfig.vc", VersionConfig::GetInnerVersionString()); }
    static LaunchPanel* Panel() { return UIManager::Instance()->GetNode()->GetComponentBelow<LaunchPanel>(); }

    static constexpr const char* CAMP = "Android/scene/lobby.bundle";
    TempRoots m_Roots;
    Md5FileInfos m_Saved;
};

TEST_F(SavedFilesTest, TheCampOfAnUpdateTakesThePackagesPlace) {
    const std::string packaged = FileHelper::GetInnerFileLoadPath(std::string("/") + CAMP, true);
    const AssetBundleFile bundle(FileHelper::ReadFileBytes(packaged, true).value());
    const AssetBundleFile::Entry scene = bundle.Entries()[0];
    // The packaged scene with one more node, whose presence tells which of the two lobbies is
    // loaded.
    const std::string text = std::string(scene.bytes) + "node Banner\n";
    SaveVersion();
    Save(CAMP, AssetBundleFile::Pack({{scene.path, text}}), true);
    // The first frame still shows the package's lobby. The saved one takes its place during the
    // launch.
    Engine::RunFrame();
    EXPECT_NE(Node::FindActive("Lobby"), nullptr);
    EXPECT_EQ(Node::FindActive("Banner"), nullptr);
    ExposeNodes(); // the lobby's panel is given to its script
    ASSERT_TRUE(Launch());
    EXPECT_NE(Node::FindActive("Banner"), nullptr);
    EXPECT_TRUE(Until([&] { return Node::FindActive("Fight") != nullptr; })) << "it must be entered, too";
}

TEST_F(SavedFilesTest, WhereTheirCampCannotBeReadThePackagesGoesOn) {
    SaveVersion();
    // These bytes are no bundle, but the list holds their true hash and size. The trouble
    // therefore shows only when the bundle is read, and the packaged lobby has to stay.
    Save(CAMP, "published like this");
    ASSERT_TRUE(Launch());
    EXPECT_NE(Node::FindActive("Lobby"), nullptr);
}

TEST_F(SavedFilesTest, WhoNeedsANewerProgramReadsThatWhateverTheyHold) {
    // A version far above the program's own, with each packaged Android file covered by one that
    // cannot be read. The question must still appear, so it has to come from the package.
    Save("VersionConfig.vc", "99.0.0.0");
    const std::string assets = FileHelper::StreamingAssetsPath() + "/";
    for (const auto& file : std::filesystem::recursive_directory_iterator(assets + "Android"))
        if (file.is_regular_file())
            Save(file.path().string().substr(assets.size()), "of the next version");
    // The answer uses service inside its own initializer. That works because the function runs
    // only on a request, when the server has been built. Its address is part of the answer, so
    // later requests come here too and get the file list.
    SecureWebServer service(m_Roots.Folder() + "/certificate.pem", [&](const std::string& path) {
        return SecureWebServer::Answer{SecureWebServer::Page(
            path.starts_with("/UpdateServer/") ? "1\n2\n3\n4\na\tb\tc\t" + service.Url() + "\t2\t0\n"
                                               : XmlHelper::ToText(m_Saved))};
    });
    // Certificate and address must both be known before Until runs the first frames, in which the
    // launch turns to the server.
    HttpTransfer::AddCertificates(m_Roots.Folder() + "/certificate.pem");
    BuildConfig::SetServerEntryUrl(service.Url());
    // Failing is the right end here: the launch stops at the question and leaves the lobby
    // standing behind it.
    EXPECT_TRUE(Until([] { return ProcedureState_Launch::IsFailed(); }));
    ASSERT_NE(Panel(), nullptr);
    EXPECT_TRUE(Panel()->m_MessageBoxObj->IsActive());
    EXPECT_EQ(Panel()->m_MessageLabel->GetText(), TextHelper::GetLaunchTipByID(21));
    EXPECT_NE(Node::FindActive("Lobby"), nullptr);
}

} // namespace
} // namespace client
