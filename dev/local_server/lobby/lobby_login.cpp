// From the handshake to the lobby: account, role, and all that the client must know of its player.

#include "config/rows/head_id.h"
#include "config/text/text_helper.h"
#include "config/version_config.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "core/text.h"
#include "local_server/battles/matches.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/goals.h"
#include "local_server/players/newcomer.h"
#include "local_server/players/player_names.h"
#include "local_server/players/possessions.h"
#include "local_server/players/seasons.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientLobbyCSharpMessage;
using ClientLobbyLuaMessage::LuaMsg_UserMailData;

namespace {

// Only equal clients compute equal battles. Who he is nobody knows yet, so a battle that waits for him goes
// on without him, and pays him for what he has done like anybody who doesn't come back.
void OnShakeHands(LobbySession& session, const Msg_ShakeHands& client) {
    constexpr int32_t FITS = 0, VERSION_NOT_FIT = 2;
    session.authKey = client.AuthKey;
    const std::string version = VersionConfig::GetGameVersionString(false);
    if (client.Version == version)
        return session.Send(Msg_ShakeHandsRet{{}, FITS});
    LogUtil::WarningLog("A client of version {0} is refused: this is {1}", client.Version, version);
    session.Send(Msg_ShakeHandsRet{{}, VERSION_NOT_FIT});
}

void NoteHeardLines(LobbySession& session) {
    Player& me = session.Me();
    const size_t count = std::exchange(me.askedLineCount, 0);
    me.unheardLines.erase(me.unheardLines.begin(), me.unheardLines.begin() + static_cast<ptrdiff_t>(count));
    me.heardLineCount += count;
    me.askedLineCount = me.unheardLines.size();
    if (count > 0)
        session.Home().NoteChange();
}

// A client asks whenever it has heard a friend, and after each word of its own once the last answer is there:
// two pings later it knows what has arrived.
void OnPing(LobbySession& session, const Msg_Ping& ping) {
    if (session.HasEntered()) {
        NoteHeardLines(session);
        std::erase_if(session.Me().saidLines, [](SaidLine& line) { return ++line.pingCount == 2; });
        if (++session.Me().toldNews.pingCount == 2)
            session.Me().toldNews = {};
    }
    session.Send(Msg_Pong{{}, ping.SendPingTime, Clock::MonotonicNanoseconds() / 1000000});
}

// A visitor's account is all that he is known by.
void OnDirectLogin(LobbySession& session, const Msg_Client2Lobby_DirectLogin& login) {
    Msg_Lobby2Client_RequestLoginResult result;
    result.Account = login.Account;
    constexpr size_t LONGEST = 1000;
    if (const std::string& name = login.Account;
        name.empty() || name.size() > LONGEST || !Text::IsWellFormed(name)) { // as the file can keep it
        constexpr int32_t NO_ACCOUNT = 1;
        result.ResultCode = NO_ACCOUNT;
        return session.Send(result);
    }
    session.account = login.Account;
    session.loginNumber = session.Home().NextLogin();
    if (const Player* player = session.Home().Players().FindByAccount(session.account))
        result.Roles.push_back({{}, player->guid, player->name});
    session.Send(result);
}

// Nobody here can tell whether another company's account is real.
void OnRequestLogin(LobbySession& session, const Msg_Client2Lobby_RequestLogin& login) {
    constexpr int32_t NOT_VALIDATED = 2;
    session.Send(Msg_Lobby2Client_RequestLoginResult{{}, NOT_VALIDATED, 0, login.Account, {}});
}

// In both languages, since nobody here knows the player's. His client chooses.
void OnRequestNickNames(LobbySession& session, const Msg_Client2Lobby_RequestProvidedNickNames&) {
    constexpr size_t COUNT = 8; // of each
    constexpr int32_t ENGLISH = 10, CHINESE = 40;
    Msg_Lobby2Client_ResponseProvidedNickNames names;
    const int32_t own = TextHelper::CurLanguage();
    for (const int32_t language : {ENGLISH, CHINESE}) {
        TextHelper::SetCurLanguage(language);
        const size_t enough = names.NickNames.size() + COUNT;
        for (size_t tries = 0; tries < 10 * COUNT && names.NickNames.size() < enough; ++tries)
            if (std::string name = TextHelper::GetRandomName(); !session.Home().Players().FindByName(name))
                names.NickNames.push_back(std::move(name));
    }
    TextHelper::SetCurLanguage(own);
    session.Send(names);
}

// Who says so again may not have heard the answer, and is who he has become. He may have thought about
// it for long, while his other device signed in.
void OnCreateRole(LobbySession& session, const Msg_Client2Lobby_CreateRole& role) {
    session.loginNumber = session.Home().NextLogin();
    PlayerStore& players = session.Home().Players();
    if (const Player* me = players.FindByAccount(session.account); me && !session.account.empty())
        return session.Send(Msg_Lobby2Client_CreateRoleResult{{}, 0, me->name, me->look.isBoy, me->guid});
    const std::string name = PlainName(role.RoleName);
    Msg_Lobby2Client_CreateRoleResult result{{}, 0, name, role.IsBoy, 0};
    constexpr int32_t REFUSED = 4;
    if (session.account.empty())
        result.ResultCode = REFUSED;
    else
        result.ResultCode = static_cast<int32_t>(JudgeName(players, name));
    if (result.ResultCode == 0 && !session.Home().HasRoomForNewcomer())
        result.ResultCode = REFUSED;
    if (result.ResultCode == 0) {
        Player player;
        player.account = session.account;
        player.name = name;
        player.look.isBoy = role.IsBoy;
        player.look.iconType = role.IconType;
        if (role.IconId < HeadId::FIRST_TO_EARN)
            player.look.iconId = role.IconId;
        player.look.SetPictures(role.SocialIconUrl, role.SocialBigIconUrl);
        result.Guid = players.Add(std::move(player)).guid;
    }
    session.Send(result);
}

Msg_Lobby2Client_RoleEnterResult Describe(const Player& player) {
    Msg_Lobby2Client_RoleEnterResult role;
    role.Guid = player.guid;
    role.RoleName = player.name;
    role.Exp = player.exp;
    role.BattleCount = player.battleCount;
    role.Level = player.level;
    role.IsBoy = player.look.isBoy;
    role.Gold = player.gold;
    role.Diamond = player.diamond;
    role.Score = player.score;
    role.CardFragment = player.cardFragment;
    role.WeeklyDoubleExp = player.weeklyDoubleExp;
    role.IsReadAllMails = std::ranges::all_of(player.mails, &LuaMsg_UserMailData::IsRead);
    role.BackpackItems = player.items;
    role.Missions = player.goals.missions;
    role.TargetActivity = Goals::TargetActivity();
    role.CanRefresh = player.goals.canReplaceMission;
    role.CurrentDailyActivity = player.goals.dailyActivity;
    role.CurrentWeeklyActivity = player.goals.weeklyActivity;
    role.DailyActivityAwards = Goals::ActivityAwards(player, false);
    role.WeeklyActivityAwards = Goals::ActivityAwards(player, true);
    role.CanGetAward = Goals::CanGetAward(player);
    role.LoginAwadInfo = Msg_LoginAward{{}, player.goals.loginAward, player.goals.hasLoginAward};
    role.IsCompleteNewPlayerGuide = player.isGuideFinished;
    role.Achievements = player.goals.achievements;
    role.StarBonusInfo = Goals::Stars(player);
    role.IconType = player.look.iconType;
    role.IconId = player.look.iconId;
    role.IconBgId = player.look.iconBgId;
    role.CanShowSeasonEnd = !player.seasonEnd.empty();
    role.RefreshTime = "0000";
    return role;
}

void TellRole(LobbySession& session) {
    const Player& player = session.Me();
    Msg_Lobby2Client_RoleEnterResult role = Describe(player);
    role.AuthKey = player.authKey;
    session.Send(role);
    session.toldDay = player.goals.day;
    session.toldWorldLine = 0; // his client begins its chat anew
    session.toldItems.clear();
    for (const Msg_BackpackItem& item : player.items)
        session.toldItems.insert(item.ItemId);
}

// Of his last connection, unless he has heard it or there is later news.
void TellNewsAgain(Player& player) {
    const ToldNews news = std::exchange(player.toldNews, {});
    if (player.seasonEnd.empty())
        player.seasonEnd = news.seasonEnd;
    if (player.newTimeBox == -1)
        player.newTimeBox = news.newTimeBox;
}

// Who signs in himself takes the account over from any other device. A client that comes back by itself shows
// the key it was given, which holds as long as nobody has done so since. Who did it last is told by the
// logins: this step may wait in the network until its client has long been in over another line.
bool MayEnter(LobbySession& session, Player& player) {
    if (session.authKey == 0) {
        if (session.loginNumber < player.ownLogin)
            return false;
        player.ownLogin = session.loginNumber;
        player.authKey = static_cast<uint32_t>(1 + session.Home().Random(INT32_MAX));
        session.Home().GetMatches().Rooms().ChangeKey(player.guid);
        return true;
    }
    if (player.authKey == 0) // an older file has none
        player.authKey = session.authKey;
    const LobbySession* other = session.Home().Find(player.guid);
    return session.authKey == player.authKey && (!other || session.loginNumber >= other->loginNumber);
}

// His client may have heard some of them over its last connection. It knows how many it has heard in all, so
// the first entry tells how many came before these: in the place of a receiver, without a sender or words.
void TellUnheardLines(LobbySession& session) {
    Player& me = session.Me();
    me.askedLineCount = 0;
    if (me.heardLineCount == 0 && me.unheardLines.empty())
        return; // nobody has ever written to him
    Msg_Lobby2Client_ReceiveChatMsg message{{}, true, {{{}, 0, me.heardLineCount, {}}}};
    message.FriendMsgs.insert(message.FriendMsgs.end(), me.unheardLines.begin(), me.unheardLines.end());
    session.Send(message);
}

void OnRoleEnter(LobbySession& session, const Msg_Client2Lobby_RoleEnter& request) {
    Player* player = session.Home().Players().Find(request.Guid);
    if (!player || player->account != session.account) {
        Msg_Lobby2Client_RoleEnterResult refusal;
        constexpr int32_t NOT_YOURS = 1;
        refusal.ResultCode = NOT_YOURS;
        return session.Send(refusal);
    }
    if (!MayEnter(session, *player))
        return session.Send(Msg_Lobby2Client_OtherDeviceLogin());
    if (player->cards.empty())
        Equip(*player);
    KeepFinery(*player);
    Goals::Renew(*player);
    session.Enter(*player);
    TellNewsAgain(*player);
    TellRole(session);
    session.Home().GetMatches().OnSignIn(player->guid);
    TellUnheardLines(session);
}

void OnRequestConfig(LobbySession& session, const Msg_Client2Lobby_RequestConfig&) {
    session.Send(Msg_Lobby2Client_ResponseConfig());
}

void OnFinishedCombatGuide(LobbySession& session, const Msg_Client2Lobby_RequestFinishedCombatGuide&) {
    session.Me().isGuideFinished = true;
}

} // namespace

// No smaller message has the day's gift. The client stays where it is, as after a lost connection.
void Lobby::BeginDay() {
    if (const int32_t season = CurrentSeason(); std::exchange(m_Season, season) != season) {
        for (const auto& player : m_Players.All()) // also who stays away: he would lead the new one, too
            RenewSeason(*player);
        NoteChange();
    }
    for (LobbySession* session : m_Sessions) {
        if (!session->HasEntered())
            continue;
        Goals::Renew(session->Me());
        if (session->Me().goals.day == session->toldDay)
            continue;
        NoteChange();
        TellRole(*session);
        Goals::TellActivity(*session);
    }
}

const std::vector<Answer> LOGIN_ANSWERS = {
    Answer::ToStrangers<&OnShakeHands>(),       Answer::ToStrangers<&OnPing>(),
    Answer::ToStrangers<&OnDirectLogin>(),      Answer::ToStrangers<&OnRequestLogin>(),
    Answer::ToStrangers<&OnRequestNickNames>(), Answer::ToStrangers<&OnCreateRole>(),
    Answer::ToStrangers<&OnRoleEnter>(),        Answer::To<&OnRequestConfig>(),
    Answer::To<&OnFinishedCombatGuide>(),
};

} // namespace client
