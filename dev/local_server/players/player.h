#pragma once

#include "local_server/allowance.h"
#include "protocol/common_messages.h"
#include "protocol/lobby_messages.h"
#include "protocol/lobby_script_messages.h"

#include <array>
#include <map>
#include <string>
#include <vector>

namespace client {

// What a player has said to somebody, or to everybody (0).
struct SaidLine {
    uint64_t to;
    std::string words;
    bool isOfLastConnection = false; // else of this one
    int32_t pingCount = 0;           // since then
};

// What a player is told once, and may not have heard.
struct ToldNews {
    std::vector<int32_t> seasonEnd; // as in Player
    int32_t newTimeBox = -1;
    int32_t pingCount = 0; // since then
};

// What others see beside his name.
struct PlayerLook {
    bool isBoy = false;
    int32_t iconType = 1, iconId = 0, iconBgId = 1;
    std::string socialIconUrl, socialBigIconUrl;
    void SetPictures(const std::string& small, const std::string& big) { // others hear them again and again
        constexpr size_t LONGEST = 1000;
        socialIconUrl = small.size() <= LONGEST ? small : "";
        socialBigIconUrl = big.size() <= LONGEST ? big : "";
    }
};

// What there is to do, and what he has had for it.
struct PlayerGoals {
    int32_t day = 0; // since 1970, for which all below holds
    std::vector<ClientLobbyCSharpMessage::Msg_MissionInfo> missions;
    bool canReplaceMission = true;
    int32_t dailyActivity = 0, weeklyActivity = 0;
    std::vector<int32_t> takenActivityAwards;
    int32_t loginAward = 0; // a row of its table
    bool hasLoginAward = false;
    std::vector<ClientLobbyCSharpMessage::Msg_Achievement> achievements;
    std::vector<int32_t> takenStarBonuses;
};

// All that the server remembers of a player, as far as possible in the records that clients are told. What is
// added here is also named in players_text.cpp, or it is forgotten with the next start.
struct Player {
    uint64_t guid = 0;
    std::string account;
    uint32_t authKey = 0;   // of the client that signed in last, which may come back by itself
    int64_t signedInAt = 0; // last, in milliseconds since 1970
    std::string name, introduction;
    PlayerLook look;
    bool isGuideFinished = false;
    std::vector<ClientLobbyLuaMessage::LuaMsg_TagData> tags; // those he shows

    int32_t level = 1, exp = 0;
    int32_t awardedLevel = 1; // whose gift he has taken, and those of all before it
    int32_t gold = 0, diamond = 0, cardFragment = 0;
    std::vector<ClientLobbyCSharpMessage::Msg_BackpackItem> items;    // without the purse and the cards
    std::vector<ClientLobbyLuaMessage::LuaMsg_TimeBoxData> timeBoxes; // OpenTime in seconds since 1970
    int32_t newTimeBox = -1; // its place until he has heard of it, or -2: there was none for it

    // What he goes into battle with.
    int32_t tribe = 1; // a row of ObjTribeBaseAttr
    std::vector<int32_t> tribes;
    std::vector<ClientLobbyLuaMessage::LuaMsg_TribeSkinData> skins;
    std::vector<ClientLobbyLuaMessage::LuaMsg_TalentCardData> cards;
    int32_t cardGroup = 0;                                                  // the one in use
    std::array<std::vector<int32_t>, 3> cardGroups;                         // cards of different slots
    std::vector<ClientLobbyLuaMessage::LuaMsg_CommunicationData> sentences; // those not on the wheel at -1
    std::vector<int32_t> newCards;                                          // not looked at yet
    std::map<std::string, std::vector<int32_t>> identities;                 // by tribe

    // His battles.
    int32_t score = 0, maxScore = 0; // of the rank
    int32_t season = 0;              // that he fought in last, until it is over
    std::vector<int32_t> seasonEnd;  // the scores before and after, until he has heard of them
    int32_t battleCount = 0, winCount = 0;
    int32_t likes = 0;
    ClientLobbyLuaMessage::LuaMsg_PlayerData deeds, seasonDeeds; // of all battles, and of this season's
    ClientLobbyLuaMessage::LuaMsg_Lobby2Client_GetPlayerBattleRecords_Response battles;
    std::vector<ClientLobbyLuaMessage::LuaMsg_PlayerUsedTribeRecord> usedTribes;
    std::vector<ClientLobbyLuaMessage::LuaMsg_PlayerUsedTalentCardRecord> usedCards;
    std::vector<CommonMessage::Msg_PlayerCombatData>
        standing; // in the battle that runs, if any: how he did so far
    int32_t standingBattle = 0;
    std::string beaten;  // in it: names, as he tells them
    std::string paidSum; // of the last record that he was paid for
    // What that brought him, until his next battle begins: he may not have read it yet.
    ClientLobbyLuaMessage::LuaMsg_Lobby2Client_ResponseBattleSettlement settlement;

    PlayerGoals goals;
    int32_t weeklyDoubleExp = 0;
    bool isDoubleExpOn = false; // for the next battle

    // Others.
    std::vector<ClientLobbyLuaMessage::LuaMsg_UserMailData> mails;
    std::vector<uint64_t> friends;
    std::vector<ClientLobbyLuaMessage::LuaMsg_FriendInfo> friendRequests; // guid, words and time only
    std::vector<CommonMessage::Msg_FriendChatMsg> unheardLines; // he may know them, but hasn't told so yet
    uint64_t heardLineCount = 0;                                // before those

    std::string others; // what the file has for a newer server, as JSON

    // Not kept in the file.
    bool isAtBattle = false; // until he is back in the lobby
    std::string different;   // whose games differed from his in the last battle, until he has heard of it
    uint64_t ownLogin = 0;   // the number of the last one by which he signed in himself
    // His next connection finds what the last one has left.
    size_t askedLineCount = 0;       // of unheardLines: told before his last ping
    std::vector<SaidLine> saidLines; // he may not know yet that they have arrived
    ToldNews toldNews;
    Allowance toSay{1, 50};      // lines of the chat: what he wrote without a network comes at once
    Allowance toBeHeard{5, 100}; // of what one does
};

} // namespace client
