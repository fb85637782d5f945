/*
 * Checks that Lua scripts can use what the bridge exposes: messages as tables, nodes and
 * components, panels, preferences, web requests, the player's data and pooled objects. Some tests
 * pass a snippet to Run; the snippet asserts on its own side, and empty text back means that it
 * held. Others fill m_Files, load them and send events through GameEventDispatch to a root script.
 * Errors raised there gather in m_Errors until Take empties it, so a test takes them before the
 * next step whose errors it wants to see alone. Some scripts raise an error on purpose, as their
 * way to hand a result back to C++.
 */
#include "bridge/bridge.h"

#include "battle/script_access.h"
#include "bridge/lua_behaviour.h"

#include "engine/assets/bundled_assets.h"
#include "engine/engine.h"
#include "engine/platform/screen.h"
#include "engine/scene/coroutine_helper.h"
#include "engine/scene/node.h"
#include "engine/scene/node_tree.h"
#include "event/game_event_dispatch.h"
#include "files/asset_bundle_file.h"
#include "files/preferences.h"
#include "lobby/statistics_host.h"
#include "lobby/user_game_data.h"
#include "protocol/lobby_script_messages.h"
#include "protocol/message_reader.h"
#include "protocol/message_writer.h"
#include "script/byte_buffer.h"
#include "script/expose.h"
#include "support/script_fixture.h"
#include "support/script_names.h"
#include "support/source_data.h"
#include "support/temp_roots.h"
#include "support/wait_until.h"
#include "support/web_server.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_event_listener.h"

#include <limits>

namespace client {
namespace {

// A component for these tests only, with a number, a reference to a node and a list, so that each
// kind of field is read from Lua. It also serves as the host for coroutines where a test needs
// some component for that.
class BridgeLamp : public Component {
    CLIENT_COMPONENT(BridgeLamp, Component)

public:
    float m_Power = 1;
    Ref<Node> m_Target;
    std::vector<int32_t> m_Steps{1, 2};
};
CLIENT_COMPONENT_FIELDS(BridgeLamp, m_Power, m_Target, m_Steps)

class BridgeTest : public ScriptFixture {
protected:
    // Runs once before the first test of the suite, so the exposed types are shared by its tests
    // and not set up anew for each.
    static void SetUpTestSuite() {
        ExposeBattle();
        ExposeBridge();
        Expose<BridgeLamp, Component>("Game.UI.BridgeLamp", {});
        ExposeFields<BridgeLamp>(BridgeLamp::Type().fields, true);
    }

    // The shipped scripts, with one more.
    void LoadShipped(const std::string& extra) {
        // Files are keyed by their path relative to the Lua folder. What a test put into m_Files
        // beforehand stays, unless a shipped file has the same path; Extra.lua is set last and so
        // wins. The ASSERT leaves only this method when it fails, and the calling test goes on.
        std::filesystem::path folder = SourceData() / "Lua";
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            if (entry.is_regular_file())
                m_Files[std::filesystem::relative(entry.path(), folder)] = ReadFile(entry.path());
        }
        m_Files["Extra.lua"] = extra;
        ASSERT_TRUE(m_Manager.LoadFile());
    }
};

TEST_F(BridgeTest, MessagesAreTablesForScripts) {
    // UserGuid is text because 2^64 - 1 is beyond Lua's signed integers. A field that was set to
    // "" comes back as "", one that was not set as nil. An enum may be given by its name,
    // "Exception", but is decoded as its number, 1. Fails searches for plain text, so the dots in
    // the field names are no patterns; for a nested message the error names the outer field and
    // then the inner one.
    EXPECT_EQ(Run(R"(
        local bytes, id = pb.Encode("LuaMsg_UserInfo", {UserGuid = "18446744073709551615", UserName = "",
            UserTalentInfo = {{CardId = 3}, {CardId = 4, CardLv = 5}}, IsAI = true, Level = -1})
        assert(id == 26 and pb.LobbyMessageName(26) == "ClientLobbyLuaMessage.LuaMsg_UserInfo")
        assert(pb.LobbyMessageName(900) == nil)
        local m = pb.Decode("LuaMsg_UserInfo", bytes)
        assert(m.UserGuid == "18446744073709551615" and m.UserName == "" and m.SocialIconUrl == nil)
        assert(#m.UserTalentInfo == 2 and m.UserTalentInfo[2].CardLv == 5 and m.IsAI and m.Level == -1)
        bytes = pb.Encode("LuaMsg_Lobby2Client_RequestMatchResult", {BattleId = 2, MatchResultCode = "Exception"})
        assert(bytes == "\8\2\16\1" and pb.Decode("LuaMsg_Lobby2Client_RequestMatchResult", bytes).MatchResultCode == 1)
        local function Fails(text, ...)
            local isDone, message = pcall(...)
            assert(not isDone and message:find(text, 1, true), message)
        end
        Fails("there is no message Nothing", pb.Encode, "Nothing", {})
        Fails("LuaMsg_UserInfo has no field Leve", pb.Encode, "LuaMsg_UserInfo", {Leve = 1})
        Fails("LuaMsg_UserInfo.Level: ", pb.Encode, "LuaMsg_UserInfo", {Level = "x"})
        Fails("LuaMsg_UserInfo.Level: the number is too large", pb.Encode, "LuaMsg_UserInfo", {Level = 2^40})
        Fails("UserTalentInfo: LuaMsg_TalentInfo.CardId", pb.Encode, "LuaMsg_UserInfo", {UserTalentInfo = {{CardId = {}}}})
        Fails("Decode", pb.Decode, "LuaMsg_UserInfo", "\8")
    )"),
              "");
}

TEST_F(BridgeTest, NodesAndComponents) {
    Node* node = Node::Create("Top");
    Node::Create("Panel", node);
    // LocalPosition gives a copy: place.x is still 1 after the panel has moved to 4. Lists count
    // from 0 as in C++, so m_Steps[1] is the second step, 2. Nodes and components fetched again
    // compare equal to those fetched before.
    EXPECT_EQ(Run(R"(
        local top = ...
        local panel = top:Find("Panel")
        assert(panel.Name == "Panel" and panel.Parent == top and top:Child(0) == panel)
        panel.LocalPosition = Vector3(1, 2, 3)
        local place = panel.LocalPosition
        panel.LocalPosition = Vector3(4, 5, 6)
        assert(place.x == 1 and panel.LocalPosition.z == 6)
        assert(panel:GetComponent("BridgeLamp") == nil and not pcall(panel.AddComponent, panel, "None"))
        local lamp = panel:AddComponent("BridgeLamp")
        lamp.m_Power = 0.5
        lamp.m_Target = top
        assert(lamp.m_Power == 0.5 and lamp.m_Target == top and lamp.m_Steps[1] == 2 and lamp.IsEnabled)
        assert(panel:GetComponent("BridgeLamp") == lamp and lamp:GetNode() == panel)
    )",
                  node),
              "");
    node->DestroyNow();
}

TEST_F(BridgeTest, ScriptsFindEveryName) {
    ASSERT_TRUE(Load("")); // exposes the lower layers
    EXPECT_EQ(Run(LookForScriptNames("bridge/script_names.txt")), "");
}

TEST_F(BridgeTest, PanelsTellTheirScripts) {
    // Bind, Unbind and Tell are orders from the test; other calls are noted in the order they
    // come, such as "Shop.Awake ". A button takes one click handler from a panel, and a second
    // AddClick must raise an error. After RemoveClick the handler goes to the other button, which
    // is found by its path because both have the same name.
    m_Files["LuaRoot.lua"] = R"(
        local calls, clicks = "", 0
        LuaRoot = {OnEventListenByEventName = function() end}
        function LuaRoot.OnEventListenByTabAndFunc(tab, func, panel)
            if func == "Bind" then
                local button = panel:GetNode():Find("Button")
                panel:AddClick(button, function(go) assert(go == button) clicks = clicks + 1 end)
                assert(not pcall(panel.AddClick, panel, button, function() end))
            elseif func == "Unbind" then
                panel:RemoveClick(panel:GetNode():Find("Button"))
                panel:AddClick(panel:GetNode():Find("Row/Button"), function() clicks = clicks + 10 end)
            elseif func == "Tell" then
                error(calls .. clicks)
            else
                calls = calls .. tab .. "." .. func .. " "
            end
        end)";
    ASSERT_TRUE(m_Manager.LoadFile());
    Node* node = Node::Create("Panel");
    Node* button = Node::Create("Button", node);
    Node::Create("Button", Node::Create("Row", node)); // another of that name
    // Inactive while the component is added, so that Awake waits until m_luaFileName is set; the
    // calls could not be noted under "Shop" otherwise.
    node->SetActive(false);
    auto* panel = node->AddComponent<UILuaBehaviour>();
    panel->m_luaFileName = "Shop";
    node->SetActive(true);
    GameEventDispatch::DispatchEventToLWithLuaTabName("Test", "Bind", panel);
    UIEventListener::Get(button)->OnClick();
    GameEventDispatch::DispatchEventToLWithLuaTabName("Test", "Unbind", panel);
    // Its handler is gone by now, so clicks stays at the 1 of the first click.
    UIEventListener::Get(button)->OnClick();
    panel->OnClickEvent(button);
    EXPECT_EQ(m_Errors.Take(), "");
    node->DestroyNow();
    // Asked only after the node is destroyed, so that OnDisable and OnDestroy are in the text too.
    GameEventDispatch::DispatchEventToLWithLuaTabName("Test", "Tell", 0);
    const std::string told = m_Errors.Take();
    EXPECT_NE(told.find("Shop.Awake Shop.OnEnable Shop.OnClick Shop.OnDisable Shop.OnDestroy 1"),
              std::string::npos)
        << told;
}

// What an author begins with: something to remember, something to see, and the screen that shows it.
TEST_F(BridgeTest, AScriptRemembersShowsAndMeasures) {
    TempRoots roots;
    Screen::SetSize(1280, 720);
    Node* node = Node::Create("Fire");
    // The first run finds no value and stores 0 + 1 = 1; the second reads that and stores 2. The
    // second also finds the particle system that the first one added, and must be able to set it
    // up again. The rate "2 ~ 4" taken at 0.5 is halfway, 3.
    for (int32_t run = 1; run < 3; ++run) {
        EXPECT_EQ(Run(R"(
            local node, run = ...
            local starts = Preferences.GetInt("starts", 0) + 1
            Preferences.SetInt("starts", starts)
            assert(Preferences.Save() and starts == run)

            local sparks = node:GetComponent("ParticleSystem") or node:AddComponent("ParticleSystem")
            sparks.m_Burst = 7
            sparks.m_Rate = ParticleValue("2 ~ 4")
            sparks:Stop()
            sparks:Clear()
            assert(not sparks.IsPlaying and sparks.m_Rate:At(0, 0.5) == 3)
            sparks:Play()
            assert(sparks.IsPlaying and sparks.m_Burst == 7)

            local half = Vector3(Screen.Width / 2, Screen.Height / 2, 0)
            assert(half.x == 640 and half.y == 360)
            assert(Preferences.GetString("keyAccount", "none") == "none") -- the player's account is not theirs
        )",
                      node, run),
                  "");
    }
    // Scripts have preferences of their own: they stored 2 under this name, and C++ still sees
    // nothing there.
    EXPECT_EQ(Preferences::GetInt("starts"), 0);
    node->DestroyNow();
}

// And never a file by it.
TEST_F(BridgeTest, ScriptsAskTheNet) {
    // Answers with the method, which is the text up to the first space, and the body, which is
    // what follows the last line break. A GET without a body gives "GET", the POST gives
    // "POSTwords".
    WebServer server([](const std::string& request) {
        return WebServer::Page(200, request.substr(0, request.find(' ')) +
                                        request.substr(request.rfind('\n') + 1));
    });
    NodeTree::Clear();
    CoroutineHelper::SetHost(Node::Create("host")->AddComponent<BridgeLamp>());
    // Hear joins status, body and a "!" if there was an error, so the refused file address becomes
    // "0!". A line break in the content type must raise an error at the call itself and so adds no
    // answer. The answers are sorted because they may arrive in any order, and Tell stays silent
    // until all three are there.
    m_Files["LuaRoot.lua"] = R"(
        LuaRoot = {OnEventListenByEventName = function() end}
        local answers = {}
        local function Hear(status, body, error) answers[#answers + 1] = status .. body .. (error == "" and "" or "!") end
        function LuaRoot.OnEventListenByTabAndFunc(_, func, url)
            if func == "Ask" then
                WebRequest.Get(url, Hear)
                WebRequest.Post(url, "words", "text/plain", Hear)
                WebRequest.Get("file:///etc/passwd", Hear)
                assert(not pcall(WebRequest.Post, url, "", "a\r\nCookie: b", Hear))
            elseif func == "Tell" and #answers == 3 then
                table.sort(answers)
                error(table.concat(answers, " "))
            end
        end)";
    ASSERT_TRUE(m_Manager.LoadFile());
    GameEventDispatch::DispatchEventToLWithLuaTabName("Test", "Ask", server.Url("/x"));
    // If an assert in Ask failed, its text is already here; the wait then ends at once and the
    // check below prints it.
    std::string told = m_Errors.Take();
    // Frames have to run while waiting, since the answers reach the script through them. Each
    // round asks again whether the script has something to tell.
    WaitUntil([&] { return !told.empty(); },
              [&] {
                  Engine::RunFrame();
                  GameEventDispatch::DispatchEventToLWithLuaTabName("Test", "Tell", 0);
                  told = m_Errors.Take();
              });
    EXPECT_NE(told.find("0! 200GET 200POSTwords"), std::string::npos) << told;
    NodeTree::Clear();
}

TEST_F(BridgeTest, WhoStopsListeningHearsNothing) {
    // Each pair holds a way to add Hear and the way to remove it. The same function value goes to
    // both, as that is what tells the remover whom to take out. heard is not set back between the
    // rounds.
    m_Files["LuaRoot.lua"] = R"(
        LuaRoot = {OnEventListenByEventName = function() end}
        local UITools = Game.UI.UITools
        local heard = 0
        local function Hear() heard = heard + 1 end
        local both = {
            {UITools.AddListenClickEvent, UITools.RemoveListenClickEvent},
            {UITools.AddListenPressEvent, UITools.RemoveListenPressEvent},
            {UITools.AddListenDragEndEvent, UITools.RemoveListenDragEndEvent},
            {function(node) node:GetComponent("UIButton").m_OnClick:Add(Hear) end,
             function(node) node:GetComponent("UIButton").m_OnClick:Remove(Hear) end},
            {function(node) node:GetComponent("UIToggle").m_OnChange:Add(Hear) end,
             function(node) node:GetComponent("UIToggle").m_OnChange:Remove(Hear) end},
        }
        function LuaRoot.OnEventListenByTabAndFunc(_, func, node, count)
            if func == "Expect" then assert(heard == count, heard) end
            for _, pair in ipairs(both) do
                if func == "Add" then pair[1](node, Hear) elseif func == "Remove" then pair[2](node, Hear) end
            end
        end)";
    ASSERT_TRUE(m_Manager.LoadFile());
    Node* node = Node::Create("Button");
    auto* button = node->AddComponent<UIButton>();
    auto* toggle = node->AddComponent<UIToggle>();
    // Add and Remove ignore the count; only Expect compares it. Errors are taken after every call,
    // so a failure is shown with the order that caused it.
    const auto call = [&](std::string_view func, int32_t count) {
        const Value values[] = {Value(node), Value(count)};
        GameEventDispatch::DispatchEventToLWithLuaTabName("Test", func, Args(values));
        EXPECT_EQ(m_Errors.Take(), "") << func;
    };
    // In the first round five events reach Hear once each, which makes 5. In the second the same
    // five are fired after the removal, so the total must still be 5.
    for (const char* change : {"Add", "Remove"}) {
        call(change, 0);
        UIEventListener* listener = UIEventListener::Get(node);
        listener->OnClick();
        listener->OnPress(true);
        listener->OnDragEnd();
        button->m_OnClick();
        toggle->m_OnChange();
        call("Expect", 5);
    }
    node->DestroyNow();
}

TEST_F(BridgeTest, ScriptsReadAndChangeThePlayer) {
    UserGameData& player = UserGameData::Instance();
    // The player is one shared object, so it is cleared here and again at the end, or values would
    // pass from one test to another.
    player.CleanUp();
    // The largest id there is: it reaches Lua as text, with all its digits.
    player.Guid = std::numeric_limits<uint64_t>::max();
    player.Diamond = 100;
    player.IconBgId = 4;
    // The level of the account, not of the figure in a battle: with no main player there,
    // GetMainPlayerLv gives 0 and not 3.
    player.Lv = 3;
    player.BackpackItemMgr().SetBackpackItems({{{}, 7, 2, 1}, {{}, 9, 5, 0}}, true, 0);
    player.SetChatInfo(5, player.Guid, "hello");
    // Adds up what it is told as diamonds * 10 + source. The test hands it to nobody, so being
    // made is enough for it to hear of bonuses.
    struct Bonuses : StatisticsHost {
        void Bonus(int32_t diamonds, int32_t source) override { told += diamonds * 10 + source; }
        int32_t told = 0;
    } bonuses;
    // Lists from C++ are live and count from 0: told grows to 2 when "again" arrives, without
    // being fetched anew. Fetching a chat marks it as read, which ends isHaveNews. GetUnreadMsgs
    // hands its messages over once, so the second call in the same assert finds none. Scripts may
    // read the list of world messages but not add to it.
    EXPECT_EQ(Run(R"(
        local Data = Game.Lua.LuaDataUtil
        assert(Data.GetPlayerGuid() == "18446744073709551615" and Data.GetPlayerDiamond() == "100")
        Data.RefreshCurrencyData(120, 50, 7, 1)
        Data.RefreshCurrencyData(150, 50, 7, 3)
        Data.RefreshCurrencyData(80, 50, 7, 1)
        assert(Data.GetPlayerGold() == "50" and Data.GetPlayerCardFragment() == "7")
        assert(Data.GetActivityTitle() == nil and Data.GetNoticeText() == "")
        assert(Data.GetActivityLeftTime("0") == 0 and not pcall(Data.GetActivityLeftTime, "20260231"))

        assert(Data.GetBackpackItemCountByID(9) == 5 and Data.GetBackpackItemCountByID(1) == 0)
        assert(#Data.GetBackpackItems() == 2 and Data.GetPlayerDoubleExpItem() == nil)
        assert(Data.GetGainedItems() == nil and #Data.GetMissions() == 0 and #Data.GetAchievements() == 0)

        assert(Data.isHaveNews() and Data.GetFriendMsgNum() == 1 and Data.GetChatInfo("6") == nil)
        local told = Data.GetChatInfo("5")
        assert(told[0].text == "hello" and not Data.isHaveNews())
        Game.GlobeData.UserGameData.SetChatInfo("5", Data.GetPlayerGuid(), "again")
        assert(#told == 2 and not pcall(function() Data.GetWorlddMsgs():Add(1) end))
        Data.GetChatInfo("5")
        Data.ReadFriendMsg(1)
        assert(#Data.GetUnreadMsgs() == 1 and #Data.GetUnreadMsgs() == 0)
        Data.ReadFriendMsg(5)
        assert(Data.GetFriendMsgNum() == 0)
        Data.TryUpdatePlayerIconFrame(6)
        assert(Data.GetMainPlayerIconBgId() == 6 and Data.IsSocialIconType(2) and not Data.CheckUrlValid(nil))

        assert(Data.GetMainPlayer() == nil and Data.GetMainPlayerLv() == 0 and Data.GetTalentCardLv(5) == 1)
        assert(#Data.GetMainPlayerTalentCardList() == 0 and Data.GetBattleResourceList() == nil)
        assert(Data.GetPlayerCombatDataContainer():GetTribeCount() == 0 and Data.GetCombatEndCDTime() == 0)
        assert(#Data.GetTribeChooseDataContainer().TribeChooseDataList == 0)
    )"),
              "");
    // Only the first change is told: from 100 to 120 with source 1 gives 20 * 10 + 1 = 201. The
    // gain of 30 with source 3 and the fall to 80 add nothing.
    EXPECT_EQ(bonuses.told, 201);
    player.CleanUp();
}

TEST_F(BridgeTest, OneUtilsHoldsThoseOfAllLayers) {
    Node* node = Node::Create("Top");
    // In the middle of a list "..." gives just one value, so top is the node. BindObjToParent
    // depends on its arguments: with three vectors it places the object itself, with a name or nil
    // and a number it returns a copy. A nil node must end in a Lua error that pcall can catch.
    EXPECT_EQ(Run(R"(
        local top, Utils = ..., Game.Utils
        local made = Utils.CreateObjToParent(top, "Made")
        Utils.BindObjToParent(made, top, Vector3(1, 2, 3), Vector3(0, 0, 0), Vector3(1, 1, 1))
        assert(made.LocalPosition.y == 2)
        Utils.SetTransformLayer(made, 5)
        assert(made.Layer == 5 and not pcall(Utils.SetTransformLayer, nil, 5) and not pcall(Node.Copy, nil, top))
        assert(Utils.BindObjToParent(made, top, nil, 0).Name:find("Clone"))
        assert(Utils.BindObjToParent(made, top, "Copy", 3).Name == "Copy")
        assert(Utils.GetIntForHex("1A") == 26 and Utils.VerifyNickname("a_b") and Utils.IsNullOrWhiteSpace(nil))
        local isLocal, url = Utils.GetIconData(2, 1, "http", true, true, "")
        assert(not isLocal and url == "http")
    )",
                  node),
              "");
    node->DestroyNow();
}

TEST_F(BridgeTest, ThePoolGivesObjectsToScripts) {
    TempRoots roots;
    BundledAssets assets;
    // The template is packed with its ending, while scripts ask for "Effect/Fire" without it.
    FileHelper::WriteFileBytes(FileHelper::SavePathRoot() + "/Android/effect/fire.bundle",
                               AssetBundleFile::Pack({{"Effect/Fire.template", "node Fire"}}), true);
    // A recycled object is given out again by the next NewObject; while it is in use, another
    // request makes a new one, so the order within that assert matters. The prefab itself can't
    // become a parent. The preload passes its object to OnMade, and InstantiateResource then
    // returns that same object. After Reset the Lua variable still holds something, but IsNil
    // tells that the object is gone.
    EXPECT_EQ(Run(R"lua(
        local Pool, path, EFFECT = Game.ResourceManager, "Effect/Fire", 2
        local fire = Pool.NewObject(path)
        assert(fire.Name == "Fire(Clone)" and Pool.RecycleResource(fire))
        assert(Pool.NewObject(path, EFFECT) == fire and Pool.NewObject(path, EFFECT, true, true) ~= fire)
        local prefab = Pool.LoadResource(path, 0, EFFECT, true)
        assert(not pcall(fire.SetParent, fire, prefab, true))
        assert(prefab.Name == "Fire" and Pool.InstantiateResource(prefab, false, true, true).IsActive)
        local made
        local function OnMade(object, kind, bundle) made = object assert(kind == EFFECT and bundle == path) end
        Pool.SyncPreloadResource(path, path, 1, EFFECT, false, true, true, false, Pool.InstanceObjFinish(OnMade))
        assert(Pool.InstantiateResource(path, true) == made)
        Pool.Reset()
        assert(IsNil(made))
    )lua"),
              "");
}

TEST_F(BridgeTest, TheRootScriptFindsScriptsAndListeners) {
    // The listeners of "E" are an error, one that removes itself while the event is being sent,
    // and Extra.Add. Together they show that neither a failing nor a leaving listener keeps the
    // later ones from being called.
    LoadShipped(R"(
        local Routines = require("Routines")
        local Extra = {}
        local steps = ""
        function Extra.Add(text) steps = steps .. text end
        function Extra.Wait()
            Routines.Start(function() Extra.Add("a") Routines.Wait(2) Extra.Add("b") error("end") end)
        end
        function Extra.Check(text) assert(steps == text, steps) end
        LuaRoot.AddListener("E", function() error("first") end)
        local function Once(n) Extra.Add(n) LuaRoot.RemoveListener("E", Once) end
        LuaRoot.AddListener("E", Once)
        LuaRoot.AddListener("E", Extra.Add)
        require("LuaNetwork").Listen("LuaMsg_Lobby2Client_MatchResult", function(m) Extra.Add(m.Ip .. m.Port) end)
        return Extra
    )");
    auto call = [](std::string_view func, const Value& value) {
        GameEventDispatch::DispatchEventToLWithLuaTabName("Extra", func, value);
    };
    // A missing script and a missing function are both passed over without an error.
    GameEventDispatch::DispatchEventToLWithLuaTabName("Missing", "Add", 1);
    call("Nothing", 1);
    call("Add", "x");
    EXPECT_EQ(m_Errors.Take(), "");
    GameEventDispatch::DispatchEventToL("E", 1);
    EXPECT_NE(m_Errors.Take().find("first"), std::string::npos);
    GameEventDispatch::DispatchEventToL("E", 2);
    // The first listener fails at this event too; its error is dropped here, or it would turn up
    // in a later check.
    m_Errors.Take();
    // "x" comes from the direct call. Event 1 adds "1" by Once and "1" by Extra.Add; Once has then
    // left, so event 2 adds a single "2".
    call("Check", "x112");

    ClientLobbyLuaMessage::LuaMsg_Lobby2Client_MatchResult result;
    result.Ip = "host";
    result.Port = 80;
    // The message goes in as its number and its bytes, as from the lobby, and LuaNetwork decodes
    // it for whoever listens by name.
    GameEventDispatch::DispatchEventToLWithLuaTabName("LuaNetwork", "ReceiveLobbyMessage", 27,
                                                      ByteBuffer(WriteMessage(result)));
    call("Check", "x112host80");
    EXPECT_EQ(m_Errors.Take(), "");

    call("Wait", 0);
    auto frame = [](float time) {
        GameEventDispatch::DispatchEventToLWithLuaTabName("LuaRoot", "Update", time);
    };
    // The wait of 2 counts from the first frame at 10, so it is not over at 11 and ends at 12.
    frame(10);
    frame(11);
    call("Check", "x112host80a");
    EXPECT_EQ(m_Errors.Take(), "");
    frame(12);
    call("Check", "x112host80ab");
    const std::string errors = m_Errors.Take();
    EXPECT_TRUE(errors.starts_with("Extra.lua:7: end\nstack traceback:")) << errors;
    // A routine that ended in an error must not be run again and fail a second time.
    frame(19);
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(BridgeTest, BattleScriptsStartAnewWithEachBattle) {
    // Counts once in a global and once in a local of the file, since a battle could leave either
    // behind. The script is found as "Pebble", without its folder.
    m_Files["Battle/Pebble.lua"] =
        "hits = 0 local uses = 0 return {Hit = function(n) hits = hits + 1 uses = uses + 1 "
        "assert(hits == n and uses == n) end}";
    LoadShipped("return {}");
    for (int battle = 0; battle < 2; ++battle) {
        m_Manager.StartBattle();
        // Each battle hits with 1 and 2. If a count had lived on from the first battle, the second
        // one would begin at 3 instead of 1 and the assert would fail.
        for (int hit = 1; hit < 3; ++hit)
            GameEventDispatch::DispatchEventToLWithLuaTabName("Pebble", "Hit", hit);
    }
    EXPECT_EQ(m_Errors.Take(), "");
}

} // namespace
} // namespace client
