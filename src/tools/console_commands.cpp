/*
 * Holds the text commands of the debug console in one table and registers its rows with
 * DebugConsole. A typed line reaches Run as words, the keyword first. Run writes the log line,
 * checks the row's demands on the battle, the player and the number of words, and only then calls
 * the row's function. That function acts through the game's singletons and returns the reply as
 * text. Commands that need the lobby server's consent send the console's password along.
 */
#include "tools/console_commands.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/impact/impact_info.h"
#include "config/rows/text_id.h"
#include "config/running_scene.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "core/math/general_random.h"
#include "core/text.h"
#include "engine/engine.h"
#include "engine/platform/device_info.h"
#include "engine/platform/screen.h"
#include "engine/scene/scene_loader.h"
#include "event/event_define.h"
#include "files/file_helper.h"
#include "lobby/statistics_host.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/net_host.h"
#include "net/net_work_manager.h"
#include "net/room/room_network_system.h"
#include "show/voice/voice_manager.h"
#include "tools/debug_console.h"

#include <limits>

namespace client {

namespace {

using Words = DebugConsole::Words;

// Run replies with this when the number of words does not fit, and ReloadChallenge when its second
// word is not the expected one.
constexpr const char* WRONG_FORMAT = "input error format";
constexpr const char* NO_PLAYER = "main player is null";
// As maxWords it switches the upper check off, since no number of words can exceed the largest
// size_t.
constexpr size_t ANY = std::numeric_limits<size_t>::max();

// What a command needs, besides its words.
enum class Need {
    // Run asks neither about the battle nor about the player, so such a command also runs during a
    // shared battle.
    NOTHING,
    // Run refuses these in a shared battle but does not look for a player or a target. Their
    // functions have to deal with a null tribe or a missing table themselves.
    OWN_BATTLE,
    // Adds to OWN_BATTLE that the main player must exist. Functions that call Player() rely on it.
    OWN_PLAYER
}; // a battle that runs on this client alone; its player, too

// A row is written as a brace list in the order of these members, so a new member in the middle
// would shift the values of the rows. The log stands last because it has a default and many rows
// leave it out.
struct ConsoleCommand {
    const char* keyword;
    const char* arguments;
    const char* help;
    // Both bounds are inclusive. "+ item count" is three words, so its row says 3 and 3.
    size_t minWords, maxWords; // the keyword included
    Need need;
    // A plain function pointer, so a lambda in the table can capture nothing and has to work from
    // the words and the singletons.
    std::string (*run)(const Words&);
    // Null means that Run writes no such line.
    const char* log = nullptr; // begins the line of the log that has the number of words
};

// The index counts the keyword as 0, so the first argument is 1. For a word that was not typed,
// at() throws std::out_of_range instead of reading past the end.
int32_t Number(const Words& words, size_t index) {
    return Text::ToInt32(words.at(index));
}
// Asked of the console at each use and not kept here, so a message carries the password the
// console holds at that moment.
const std::string& Password() {
    return DebugConsole::Instance().GMPassword();
}
// Dereferences without a test. Call it only from rows with Need::OWN_PLAYER, for which Run has
// just found the player to be there.
Obj_MainPlayer& Player() {
    return *ObjManager::Instance().MainPlayer();
}

// ---- the console and the device

std::string ListCommands(const Words&) {
    std::string list = ":: Command List ::\n";
    // The keywords are asked of the console and not read from COMMANDS, which is defined further
    // down.
    for (const std::string& keyword : DebugConsole::Instance().Keywords())
        list += keyword + "\n";
    return list + " ";
}

// The number last given to "vsync". It is kept only to be told back; what takes effect is the
// target frame rate.
int32_t s_VSyncCount = 1;
const char* QualityName() {
    return UserPreferenceData::IsOpenFantasticQuality() ? "Fantastic" : "Simple";
}

// The place of the scene is the number of scene ids below the current one, each comparison adding
// 1 or 0. With the ids 3, 7 and 9 and the current scene 7 it tells "1 of 3", so places count from
// zero. The order in which the table is walked does not matter.
std::string TellScene() {
    const auto& scenes = TableManager::GetSceneClass();
    int32_t index = 0;
    for (const auto& [id, rows] : scenes)
        index += id < RunningScene::Current().SceneId;
    return Text::Format("Level: {0} ({1} of {2})\n", SceneLoader::ActiveScene(), index, scenes.Size());
}

std::string TellDevice(const Words&) {
    const DeviceInfo device = DeviceInfo::Read();
    // Indexed with the value of device.network, so the names must keep the order of that
    // enumeration, and a new enumerator needs a name here.
    static constexpr const char* NETWORKS[] = {"NotReachable", "ReachableViaCarrierDataNetwork",
                                               "ReachableViaLocalAreaNetwork"};
    std::string text = Text::Format("Engine Ver: {0}\n", NetHost::Instance().GetGameVersionString());
    // The platform is a fixed word; only the language is read from the device.
    text += Text::Format("Platform: {0} Language: {1}\n", "Linux", device.systemLanguage);
    text += Text::Format("Screen:({0},{1}) DPI:{2} Target:{3}fps\n", Screen::Width(), Screen::Height(),
                         Screen::Dpi(), Engine::TargetFrameRate());
    text += TellScene() + Text::Format("Quality: {0}\n\n", QualityName());
    const FileRoots& roots = FileHelper::Roots();
    text += Text::Format("Data Path: {0}\nCache Path: {1}\nPersistent Path: {2}\nStreaming Path: {3}\n\n",
                         roots.dataPath, roots.temporaryCachePath, roots.persistentDataPath,
                         FileHelper::StreamingAssetsPath());
    text += Text::Format("Net Reachability: {0}\nMultitouch: True\n\n",
                         NETWORKS[static_cast<int32_t>(device.network)]);
    // Without a camera the heading is left out as well.
    if (!device.cameras.empty())
        text += "Cameras: \n";
    for (const DeviceInfo::DeviceCamera& camera : device.cameras)
        text += Text::Format("  {0} front:{1}\n", camera.name, camera.isFront);
    return text;
}

// Changes the option only when exactly one argument was typed; otherwise it just tells. Any number
// above 0 switches the better quality on, 0 or less switches it off. The reply reads the option
// again after the change.
std::string ChangeQuality(const Words& words) {
    if (words.size() == 2)
        UserPreferenceData::SetIsOpenFantasticQuality(Number(words, 1) > 0);
    return Text::Format("{0}({1})", QualityName(), UserPreferenceData::IsOpenFantasticQuality() ? 1 : 0);
}

std::string ChangeFrameRate(const Words& words) {
    if (words.size() == 2) {
        s_VSyncCount = Number(words, 1);
        // Only the number 2 gives 30 frames; 0, 1 or 3 all give 60.
        Engine::SetTargetFrameRate(s_VSyncCount == 2 ? 30 : 60);
    }
    return Text::Format("frame rate:{0} vsync count:{1}", Engine::TargetFrameRate(), s_VSyncCount);
}

// ---- the connections

void LeaveForLobby() {
    // A function of its own because KickOut needs an address to make the action of the message box
    // from.
    NetHost::Instance().ChangeToLobbyScene();
}

// Leaves the battle server first and then opens the box. The change to the lobby scene is not made
// here but by the action handed to the box.
std::string KickOut(const Words&) {
    NetWorkManager::Instance().QuitBattleServer();
    NetHost::Instance().CloseTips();
    NetHost::Instance().OpenOKBox(TextId::BATTLE_LOST, TextId::NOTICE, MyAction<>::Of<&LeaveForLobby>());
    return "True";
}

std::string ConnectBattle(const Words& words) {
    // The table lets any number of words through for this command, so a missing address or port is
    // answered here, before words[1] and words[2] are read.
    if (words.size() < 3)
        return "False";
    // Without a fourth word the key is 0. The number is read with 64 bits and cut to its lower 32,
    // so 4294967297 would become 1.
    const auto key = words.size() > 3 ? static_cast<uint32_t>(Text::ToUInt64(words[3])) : 0;
    RoomNetworkSystem::Instance().Start(words[1], Number(words, 2), key);
    // Tells that the start was asked for, not that a connection stands.
    return "True";
}

// Pauses both connections before it resumes either, so for a moment neither runs. The battle comes
// before the lobby in both halves.
std::string ChangeNetwork(const Words&) {
    NetWorkManager& net = NetWorkManager::Instance();
    net.PauseBattleNetClient();
    net.PauseLobbyNetClient();
    net.ResumeBattleNetClient();
    net.ResumeLobbyNetClient();
    return "True";
}

// ---- what the lobby server does for those who know the password

std::string SendMail(const Words& words) {
    std::vector<uint64_t> users; // none: everybody
    // "all" leaves the list empty, which addresses everybody. "5,8" gives the two users 5 and 8.
    if (words[1] != "all") {
        for (std::string_view user : Text::Split(words[1], ','))
            users.push_back(Text::ToUInt64(user));
    }
    LobbyMsgSender::SendAddMailMessage(users, Number(words, 2), Password());
    // The reply follows at once and says nothing about what the server made of the message.
    return "send mail";
}

// The row admits exactly two words, so words[1] exists. It is compared with regard to case: "CB"
// gets the same answer as a wrong number of words.
std::string ReloadChallenge(const Words& words) {
    if (words[1] != "cb")
        return WRONG_FORMAT;
    LobbyMsgSender::SendReloadChallengeBattle(Password());
    return "Reload Challenge Battle";
}

std::string ChangeIcon(const Words& words) {
    // Only the type is new. The icon's id and both addresses are sent as they stand, because the
    // message takes all four together.
    LobbyMsgSender::SetPlayerIcon(Number(words, 1), UserGameData::Instance().IconId,
                                  UserAccountData::SocialIconUrl(), UserAccountData::SocialBigIconUrl());
    return "ChangeIconType";
}

// Writes the same level into the user data and the statistics, so that the two agree.
std::string ChangeLevel(const Words&) {
    constexpr int32_t LEVEL = 4;
    UserGameData::Instance().Lv = LEVEL;
    StatisticsHost::Instance().SetUserLevel(LEVEL);
    return "upgrade to level 4";
}

// ---- the battle

std::string AddImpact(const Words& words) {
    ObjManager& objects = ObjManager::Instance();
    // The player's tribe is the default; a third word replaces it by the tribe with that id.
    // "+buff 5" goes to the player, "+buff 5 12" to tribe 12. Either way may yield null, since Run
    // does not check the player for this row, hence the test below.
    Obj_Tribe* tribe = objects.MainPlayer();
    if (words.size() > 2)
        tribe = objects.FindTribeObjInScene(Number(words, 2));
    if (!tribe)
        return "tribe is null";
    tribe->ReceiveImpact(ImpactInfo::Create(Number(words, 1), nullptr, -1, -1, 0, true), true);
    return "Add Buff";
}

// Collects the tribes before anyone acts on them. The list holds bare pointers it does not own, so
// use it at once and do not keep it.
std::vector<Obj_Tribe*> Tribes() {
    std::vector<Obj_Tribe*> tribes; // killing one may change the table
    // A missing table gives an empty list. KillAll and KillOthers then kill nobody but reply as
    // usual.
    if (const ObjDic* table = ObjManager::Instance().GetObjDicByType(ObjType::OBJ_TRIBE)) {
        for (const auto& [id, obj] : *table) {
            // The cast below is unchecked and relies on the table for OBJ_TRIBE holding nothing
            // but tribes.
            if (obj->IsValid())
                tribes.push_back(static_cast<Obj_Tribe*>(obj));
        }
    }
    return tribes;
}

std::string Kill(const Words& words) {
    Obj_Tribe* tribe = ObjManager::Instance().FindTribeObjInScene(Number(words, 1));
    // An id that no tribe in the scene has ends here, and the reply repeats the word as it was
    // typed.
    if (!tribe)
        return "can not find tribe by ObjID " + words[1];
    tribe->KillSelf();
    return "Kill Player ";
}
std::string KillAll(const Words&) {
    for (Obj_Tribe* tribe : Tribes())
        tribe->KillSelf();
    return "Kill All Players";
}
std::string KillOthers(const Words&) {
    for (Obj_Tribe* tribe : Tribes()) {
        // Compares the force, not the object, so any tribe whose force is OWN is spared, not just
        // the player's.
        if (tribe->GetForceType() != ForceType::OWN)
            tribe->KillSelf();
    }
    return "Kill Other Players";
}

std::string ChangeResource(const Words& words) {
    const int32_t id = Number(words, 1), change = Number(words, 2);
    Player().ChangeSceneItemResNum(id, change, ChangeSceneItemSource::GMCommand);
    return Text::Format("Add Scene Item {0} count {1}", id, change);
}

// Puts the card at the player's x and z; the height is not passed. The player's force, team and
// ids go with it.
std::string CreateCard(const Words& words) {
    const Obj_MainPlayer& player = Player();
    CombatUtil::CreateTalentCardItem(Number(words, 1), MyFactor(player.Position().x, 1000),
                                     MyFactor(player.Position().z, 1000), player.GetForceType(),
                                     player.GetTeamType(), player.ObjID(), player.ObjID(), player.Guid());
    return "Create weapon";
}

std::string CountObjects(const Words&) {
    // A missing table is taken to mean that there is no battle. As the result is a number, that is
    // told by an exception, which ends the whole reply and passes through Run to whoever called
    // the command.
    auto count = [](ObjType type) {
        const ObjDic* table = ObjManager::Instance().GetObjDicByType(type);
        if (!table)
            throw std::runtime_error("there is no battle");
        return static_cast<int32_t>(table->Size());
    };
    // The coins are a fixed 0, for which no table is asked.
    return Text::Format("MercenaryCount = {0}\nSummonCount = {1}\nCoinCount = {2}\n SceneItemCount = {3}\n"
                        "ResHeapCount = {4}",
                        count(ObjType::OBJ_MERCENARY), count(ObjType::OBJ_SUMMONED), 0,
                        count(ObjType::OBJ_SCENE_ITEM), count(ObjType::OBJ_RES_HEAP));
}

// Goes through the players' combat data and looks up the tribe of each. A player without a tribe
// in the scene gets no line. A tribe 12 with 30 of 50 mercenaries reads "Player 12 30/50".
std::string TellStates(const Words&) {
    std::string states;
    for (const PlayerCombatData* data :
         CombatManager::Instance().PlayerCombatDataContainer().PlayerCombatDataList()) {
        if (const Obj_Tribe* tribe = ObjManager::Instance().FindTribeObjInScene(data->ObjId))
            states += Text::Format("Player {0} {1}/{2}\n", tribe->ObjID(), tribe->GetCurHpMerCount(),
                                   tribe->GetMaxMercenryCount());
    }
    // The log gets the same lines as the reply, without its heading.
    LogUtil::DebugLog("{0}", states);
    return "Show All Player states\n" + states;
}

std::string ShowTips(const Words&) {
    // Only the length matters here; the loop below overwrites the blanks with letters, 0 giving
    // 'a' and 25 giving 'z'.
    std::string word(static_cast<size_t>(GeneralRandom::Range(10, 20)), ' ');
    for (char& letter : word)
        letter = static_cast<char>('a' + GeneralRandom::Range(0, 26));
    // How many tips there are is drawn once, before the first. They all show the same word.
    for (int32_t count = GeneralRandom::Range(1, 3); count > 0; --count)
        CCEventDefine::ShowBattleEventTip.Dispatch(
            {.Type = TipIconType::TIT_SKILL, .Text = word, .Icon = "Bucket03"});
    return "Show Battle Event Message";
}

// Neither id is checked here. The reply repeats the numbers that were sent, whether or not
// anything appears.
std::string ShowBodyTip(const Words& words) {
    const int32_t object = Number(words, 1), text = Number(words, 2);
    CCEventDefine::UI_BodyTip.Enqueue({.ObjId = object, .TextId = text});
    return Text::Format("Show Body Tip ObjId {0} textId {1}", object, text);
}

std::string Mute(const Words& words) {
    const int32_t member = Number(words, 1);
    const bool isMuted = Text::ToBool(words[2]);
    VoiceManager::Instance().ForbidMemberVoice(member, isMuted);
    // "enable" speaks of the muting, not of the voice: after "mute 3 true" the flag told is the
    // one that forbids the voice.
    return Text::Format("Mute Member {0} enable {1}", member, isMuted);
}

// Does it and tells the same each time.
#define DO(Reply, ...)                                                                                       \
    [](const Words& words) -> std::string {                                                                  \
        (void)words;                                                                                         \
        __VA_ARGS__;                                                                                         \
        return Reply;                                                                                        \
    }

// Declared ahead because the table needs its address, while its body walks the table and so has to
// come after it.
std::string Explain(const Words& words);

// "/?" lists them in this order.
const ConsoleCommand COMMANDS[] = {
    {"close", "", "closes the console", 1, ANY, Need::NOTHING,
     DO("closed", DebugConsole::Instance().SetOpen(false))},
    {"clear", "", "empties the log", 1, ANY, Need::NOTHING, DO("clear", DebugConsole::Instance().Clear())},
    {"sys", "", "tells about the device", 1, ANY, Need::NOTHING, TellDevice},
    {"level", "[0|1]", "tells or changes the quality", 1, ANY, Need::NOTHING, ChangeQuality},
    {"vsync", "[count]", "tells or changes the frame rate: 30 for 2, else 60", 1, ANY, Need::NOTHING,
     ChangeFrameRate},
    {"/?", "[command]", "lists the commands, or explains one", 1, ANY, Need::NOTHING, Explain},
    {"disconnectbattle", "", "has the battle's connection time out", 1, ANY, Need::NOTHING,
     DO("True", RoomNetworkSystem::Instance().OnPong(1, 1))},
    {"disconnectlobby", "", "ends the lobby's connection", 1, ANY, Need::NOTHING,
     DO("True", NetWorkManager::Instance().DisconnectLobbyServer())},
    {"quitbattle", "", "asks the lobby to leave the battle", 1, ANY, Need::NOTHING,
     DO("True", LobbyMsgSender::SendRequestQuitBattle())},
    {"simulatekick", "", "as if the server had thrown the player out", 1, ANY, Need::NOTHING, KickOut},
    {"pass", "", "shows the player at level 4", 1, ANY, Need::NOTHING, ChangeLevel, "args "},
    {"+", "item count", "adds items to the backpack", 3, 3, Need::NOTHING,
     DO("Add item", LobbyMsgSender::SendAddItemMessage(Number(words, 1), Number(words, 2), Password())),
     "CMDAddItem args: "},
    {"@", "all|player,player... mail", "sends a mail", 3, 3, Need::NOTHING, SendMail, "CMDSendMail args: "},
    {"+buff", "impact [tribe]", "gives an impact to the player or a tribe", 2, ANY, Need::OWN_BATTLE,
     AddImpact, "CMDAddBuff args: "},
    {"-buff", "impact", "ends an impact on the player", 2, 2, Need::OWN_PLAYER,
     DO("Remove Buff", Player().StopImpactById(Number(words, 1))), "CMDRemoveBuff args: "},
    {"killme", "", "kills the player's tribe", 1, ANY, Need::OWN_PLAYER, DO("Kill Self", Player().KillSelf()),
     "CMDKillSelf args: "},
    {"kill", "tribe", "kills a tribe", 2, ANY, Need::OWN_BATTLE, Kill, "CMDKillPlayer args: "},
    {"killall", "", "kills all tribes", 1, ANY, Need::OWN_BATTLE, KillAll, "CMDKillAll args: "},
    {"killother", "", "kills all tribes but the player's", 1, ANY, Need::OWN_BATTLE, KillOthers,
     "CMDKillOther args: "},
    {"connectbattle", "address port [key]", "connects to a battle server", 1, ANY, Need::NOTHING,
     ConnectBattle},
    {"showentityinfo", "", "counts the battle's objects", 1, ANY, Need::NOTHING, CountObjects},
    {"showmessagecount", "", "logs how many messages the battle sent and got", 1, ANY, Need::NOTHING,
     DO("True", RoomNetworkSystem::Instance().LogMessageCount())},
    {"simulatepause", "[resume]", "pauses or resumes the battle's connection", 1, ANY, Need::NOTHING,
     DO("True", NetWorkManager::Instance().OnApplicationPause(words.size() < 2))},
    {"simulatereset", "", "starts both connections anew", 1, ANY, Need::NOTHING, ChangeNetwork},
    {"notice", "text times", "scrolls a notice for everybody", 3, 3, Need::NOTHING,
     DO("send scrollNotice", LobbyMsgSender::SendScrollNoticeMsg(words[1], Number(words, 2), Password())),
     "CMDAddScrollNotice args: "},
    {"reset", "", "switches the newcomers' guide off", 1, 1, Need::NOTHING,
     DO("RestNewPlayerGuid", UserPreferenceData::SetIsOpenNewPlayerGuide(false)),
     "CMDAddRestNewPlayerGuid args: "},
    {"asi", "resource change", "changes what the player has gathered", 3, 3, Need::OWN_PLAYER, ChangeResource,
     "CMDAddItemToMainPlayer args: "},
    {"mute", "member true|false", "forbids a team member's voice", 3, 3, Need::NOTHING, Mute,
     "CMDMuteMemberVoice args:"},
    {"clearguideflag", "", "has the battle's guide begin again", 1, ANY, Need::NOTHING,
     DO("ClearGuideFlag",
        UserPreferenceData::SetNewPlayerGuideFinishFlag("GuideStartEvent_OpenCombatGuide", false))},
    {"showmessage", "", "shows tips with made-up words", 1, ANY, Need::NOTHING, ShowTips},
    {"showbodytip", "tribe text", "shows a text over a tribe", 3, 3, Need::NOTHING, ShowBodyTip,
     "CMDShowBodyTip args: "},
    {"states", "", "tells how many mercenaries each player has", 1, ANY, Need::NOTHING, TellStates},
    {"reviveme", "", "revives the player's ghost", 1, ANY, Need::OWN_PLAYER,
     DO("Revive Self", Player().ReviveMe()), "CMDReviveSelf args: "},
    {"cw", "card", "drops a talent card at the player", 1, ANY, Need::OWN_PLAYER, CreateCard,
     "CMDCreateWeapon args: "},
    {"removeiconframe", "frame", "takes an icon's frame away", 2, 2, Need::NOTHING,
     DO("Remove Icon Frame", LobbyMsgSender::SendRemoveIconFrameMessage(Number(words, 1), Password())),
     "CMDRemoveIconFrame args: "},
    {"flyeffect", "", "has the weapon's effect fly", 1, 1, Need::NOTHING,
     DO("New Fly Effect", CCEventDefine::GM_CreatFlyEffect.Enqueue()), "CMDFlyEffect args: "},
    {"rd", "cb", "has the server load the challenge battle again", 2, 2, Need::NOTHING, ReloadChallenge,
     "CMDReloadChallengeBattle args: "},
    {"icontype", "type", "changes the kind of the player's icon", 2, 2, Need::NOTHING, ChangeIcon,
     "CMDChangeIconType args: "},
};
#undef DO

// "/?" alone lists the commands. With a second word it searches the table from the top, ignoring
// case, so "/? KILL" explains "kill". Further words are ignored.
std::string Explain(const Words& words) {
    if (words.size() < 2)
        return ListCommands(words);
    for (const ConsoleCommand& command : COMMANDS) {
        if (Text::IsSameIgnoringCase(command.keyword, words[1]))
            return Text::Format("{0} {1}\n{2}", command.keyword, command.arguments, command.help);
    }
    return Text::Format("*** Unknown Command: {0} ***", words[1]);
}

// All rows go through here. The order of the checks decides which answer is given when several
// fail: the shared battle comes first, then the missing player, then the number of words.
std::string Run(const ConsoleCommand& command, const Words& words) {
    // Stands before the checks, so refused commands are logged too. "kill 7" logs "CMDKillPlayer
    // args: 2", as the keyword is counted.
    if (command.log)
        LogUtil::DebugLog("{0}{1}", command.log, words.size());
    // Covers OWN_BATTLE and OWN_PLAYER alike.
    if (command.need != Need::NOTHING && DebugConsole::IsInSharedBattle())
        return DebugConsole::ONLINE;
    // Looked up anew for each command, just before the function uses Player(), because the player
    // may be gone since the last one.
    if (command.need == Need::OWN_PLAYER && !ObjManager::Instance().MainPlayer())
        return NO_PLAYER;
    // Lets the functions index the words up to minWords without a test of their own. "kill"
    // without a tribe is one word where two are needed, so Kill never sees it.
    if (words.size() < command.minWords || words.size() > command.maxWords)
        return WRONG_FORMAT;
    return command.run(words);
}

} // namespace

void RegisterConsoleCommands(DebugConsole& console) {
    // The reference captured is to an element of COMMANDS, which lasts as long as the program, so
    // the callbacks stay valid after this function returns. With a copy as the loop variable they
    // would refer to something gone.
    for (const ConsoleCommand& command : COMMANDS)
        console.RegisterCommand(command.keyword, [&](const Words& words) { return Run(command, words); });
}

} // namespace client
