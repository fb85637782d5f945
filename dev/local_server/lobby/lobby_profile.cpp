// Who a player is: name, face, words about himself, and what others see of his battles.

#include "config/rows/head_id.h"
#include "config/tables/tab_icon_frame.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/text.h"
#include "local_server/battles/matches.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/player_names.h"
#include "local_server/players/possessions.h"
#include "local_server/players/wardrobe.h"

#include <algorithm>

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;

namespace {

// Asked for by his guid; 0 is oneself.
Player* Find(LobbySession& session, uint64_t guid) {
    // Only a guid other than 0 is looked up, and only then can the result be null; the callers
    // send no answer in that case.
    return guid == 0 ? &session.Me() : session.Home().Players().Find(guid);
}

void OnGetPlayerInfo(LobbySession& session, const LuaMsg_Client2Lobby_GetPlayerInfo_Request& request) {
    const Player* player = Find(session, request.PlayerGuid);
    if (!player)
        return; // a bot, who has no profile
    LuaMsg_Lobby2Client_GetPlayerInfo_Response info;
    info.PlayerGuid = player->guid;
    info.PlayerName = player->name;
    info.PlayerSex = player->look.isBoy;
    info.Lv = player->level;
    info.Exp = player->exp;
    info.SelfIntroduction = player->introduction;
    info.UsedTribeRecord = player->usedTribes;
    info.UsedTalentCardRecord = player->usedCards;
    // Friendship is seen from the side of the one who asks: it counts that he has the other in his
    // list, not the reverse.
    info.IsMyFriend = std::ranges::count(session.Me().friends, player->guid) > 0;
    // The stored best may lag behind the present score: with 1200 stored and a score of 1250, 1250
    // is told.
    info.MaxScore = std::max(player->maxScore, player->score);
    info.SingleRankScore = player->score;
    info.SingleRankCount = player->battleCount;
    info.SingleRank = session.Home().PlaceOf(*player);
    info.BattleRecordUseTalentCard = player->cardGroups[static_cast<size_t>(player->cardGroup)];
    info.TribeSkinIds = WornSkins(*player, player->tribe);
    info.CurrentSeasonData = {player->seasonDeeds};
    info.AllSeasonsData = {player->deeds};
    info.IconType = player->look.iconType;
    info.IconId = player->look.iconId;
    info.SocialIconUrl = player->look.socialIconUrl;
    info.SocialBigIconUrl = player->look.socialBigIconUrl;
    info.IconBgId = player->look.iconBgId;
    info.Likes = player->likes;
    session.Send(info);
}

void OnGetBattleRecords(LobbySession& session,
                        const LuaMsg_Client2Lobby_GetPlayerBattleRecords_Request& request) {
    if (const Player* player = Find(session, request.PlayerGuid)) {
        // A copy, since the guid is filled in for the answer alone and the stored records stay as
        // they are.
        LuaMsg_Lobby2Client_GetPlayerBattleRecords_Response records = player->battles;
        records.PlayerGuid = player->guid;
        session.Send(records);
    }
}

void OnChangeIntroduction(LobbySession& session,
                          const LuaMsg_Client2Lobby_ChangeSlefIntroduction_Request& request) {
    constexpr size_t LONGEST = 200;
    constexpr int32_t TOO_LONG = 1;
    LuaMsg_Lobby2Client_ChangeSlefIntroductio_Response result;
    // The limit includes 200 itself and applies to the text as it was sent, before the filter.
    // What is kept is the filtered text. A longer one changes nothing and is answered with
    // TOO_LONG.
    if (Text::Length(request.ChangeIntro) <= LONGEST)
        session.Me().introduction = TextHelper::GetFilterString(request.ChangeIntro);
    else
        result.ResultCode = TOO_LONG;
    session.Send(result);
}

void OnRename(LobbySession& session, const LuaMsg_Client2Lobby_RequestRename& request) {
    // The plain form is both judged and stored, so what was checked is what others will see.
    // JudgeName also gets the player himself, which OnCreateRole can't give it, as nobody exists
    // there yet.
    const std::string name = PlainName(request.NewName);
    const NameVerdict verdict = JudgeName(session.Home().Players(), name, &session.Me());
    if (verdict == NameVerdict::GOOD)
        session.Me().name = name;
    session.Send(LuaMsg_Lobby2Client_ResponseRename{{}, static_cast<int32_t>(verdict)});
    // This has to follow the change of name, or the teams would be told of a new look while the
    // old name still stands. It is called after a refusal, too.
    session.Home().teams.OnNewLook(session.Me().guid);
}

void OnUpdateIcon(LobbySession& session, const Msg_Client2Lobby_RequestUpdateSocialIcon& request) {
    Player& player = session.Me();
    // Heads below FIRST_TO_EARN are free to all; from that number on he must own the one he asks
    // for. Type, head and pictures change together or not at all.
    if (request.IconId < HeadId::FIRST_TO_EARN || Has(player, HEAD, request.IconId)) {
        player.look.iconType = request.IconType;
        player.look.iconId = request.IconId;
        player.look.SetPictures(request.SocialIconUrl, request.SocialBigIconUrl);
    }
    // There is no code for a refusal. The answer is read from the player after the decision, so a
    // refused client gets back the look that still holds.
    session.Send(Msg_Lobby2Client_ResponseUpdateSocialIcon{{},
                                                           player.look.iconType,
                                                           player.look.iconId,
                                                           player.look.socialIconUrl,
                                                           player.look.socialBigIconUrl});
}

// Starts from every frame in the table and strikes out those that are neither default nor owned.
// The ids come from the table itself, which is why the row is used without a check for null.
std::vector<int32_t> IconFrames(const Player& player) {
    std::vector<int32_t> frames = TableManager::GetIconFrameKeysList();
    std::erase_if(frames, [&](int32_t id) {
        return !TableManager::GetIconFrameByID(id, 0)->Default && !Has(player, FRAME, id);
    });
    return frames;
}

void OnGetIconFrames(LobbySession& session, const LuaMsg_Client2Lobby_GetPlayerIconFrameList_Request&) {
    LuaMsg_Lobby2Client_GetPlayerIconFrameList_Response list;
    // The last value marks the frame he wears now.
    for (const int32_t id : IconFrames(session.Me()))
        list.PlayerIconFrameList.push_back({{}, id, 0, id == session.Me().look.iconBgId});
    session.Send(list);
}

void OnUseIconFrame(LobbySession& session, const LuaMsg_Client2Lobby_UsePlayerIconFrame_Request& request) {
    using Code = LuaMsg_Lobby2Client_UsePlayerIconFrame_Response::ResultCode;
    // Asking the same list that OnGetIconFrames sends keeps the two in step: a frame can be put on
    // exactly when it is offered, and an id that isn't in the table fails like one he doesn't own.
    const bool isThere = std::ranges::count(IconFrames(session.Me()), request.TargetIconFrameId) > 0;
    if (isThere)
        session.Me().look.iconBgId = request.TargetIconFrameId;
    // The frame is read after the change, so on FAIL the client learns which one he still wears.
    session.Send(LuaMsg_Lobby2Client_UsePlayerIconFrame_Response{
        {}, isThere ? Code::SUCCESS : Code::FAIL, session.Me().look.iconBgId});
}

// Nothing here ends by itself.
void OnCheckIconFrames(LobbySession& session, const LuaMsg_Client2Lobby_CheckIconFrameTimeLimit_Request&) {
    session.Send(LuaMsg_Lobby2Client_CheckIconFrameTimeLimit_Response{{}, {}, session.Me().look.iconBgId});
}
void OnCheckTimeLimit(LobbySession& session, const LuaMsg_Client2Lobby_CheckTimeLimit_Request&) {
    session.Send(LuaMsg_Lobby2Client_CheckTimeLimit_Response());
}

// Three can be shown at a time. Those that aren't have no place.
void OnGetTags(LobbySession& session, const LuaMsg_Client2Lobby_GetTagInfo_Request& request) {
    const Player* player = Find(session, request.PlayerGuid);
    if (!player)
        return;
    LuaMsg_Lobby2Client_GetTagInfo_Response list;
    // The shown titles come first, with their places; then the owned ones that aren't among them
    // follow with place -1. If he owns 5, 7 and 9 and shows 7 in place 0, the list is 7 at 0, then
    // 5 and 9 at -1.
    list.TagIdList = player->tags;
    for (const int32_t id : TableManager::GetNameTitleKeysList())
        if (Has(*player, TITLE, id) &&
            std::ranges::find(player->tags, id, &LuaMsg_TagData::TagId) == player->tags.end())
            list.TagIdList.push_back({{}, id, -1, 0, false});
    session.Send(list);
}

void OnSetTag(LobbySession& session, const LuaMsg_Client2Lobby_SetTagInfo_Request& request) {
    constexpr int32_t PLACES = 3;
    const bool isEmptied = request.TagId == 0; // a place without a title
    // Only the upper end is checked, since a negative place is a valid request: it takes the title
    // off. Places to show a title in are 0 to 2.
    const bool isFine = (isEmptied || Has(session.Me(), TITLE, request.TagId)) && request.TagIndex < PLACES;
    std::vector<LuaMsg_TagData>& tags = session.Me().tags;
    if (isFine) {
        // Both the title's former place and the place's former title are cleared, so that no title
        // is shown twice and no place holds two. With 5 in place 0 and 7 in place 1, setting 7 to
        // place 0 removes both entries and adds 7 at 0; place 1 is left empty.
        std::erase_if(tags, [&](const LuaMsg_TagData& tag) {
            return tag.TagId == request.TagId || tag.TagIndex == request.TagIndex;
        });
        if (!isEmptied && request.TagIndex >= 0) // else it is only taken off
            tags.push_back({{}, request.TagId, request.TagIndex, 0, true});
    }
    session.Send(LuaMsg_Lobby2Client_SetTagInfo_Response{{}, isFine ? DONE : REFUSED});
}

// Nothing is added here. The answer only tells whether he owns the title, and the places it may be
// shown in are left to OnSetTag.
void OnAddTag(LobbySession& session, const LuaMsg_Client2Lobby_AddTagInfo_Request& request) {
    const bool isThere = Has(session.Me(), TITLE, request.TagId);
    session.Send(LuaMsg_Lobby2Client_AddTagInfo_Response{{}, isThere ? DONE : REFUSED});
}

// The one who is liked hears by whom.
void OnLike(LobbySession& session, const LuaMsg_Client2Lobby_RequestLikeTeammate& request) {
    const Player& me = session.Me();
    Player* liked = session.Home().Players().Find(request.Guid);
    // TakeLike is asked last, so only for a player who exists, and it decides whether the like
    // counts. The one who likes gets no answer in either case.
    if (!liked || !session.Home().GetMatches().TakeLike(me.guid, request.Guid))
        return;
    ++liked->likes;
    // The like is already counted, so one who is away misses only the message. The friend flag in
    // it is seen from his side: whether he has the sender in his own list.
    if (LobbySession* other = session.Home().Find(liked->guid))
        other->Send(LuaMsg_Lobby2Client_ResponseLikeTeammate{
            {},
            me.guid,
            me.name,
            me.look.isBoy,
            std::ranges::count(liked->friends, me.guid) > 0,
            LuaMsg_HeadIcon{
                {}, me.look.iconType, me.look.iconId, me.look.socialIconUrl, me.look.socialBigIconUrl},
            me.look.iconBgId});
}

} // namespace

// These handlers use session.Me() without asking HasEntered(), so they are listed with To. What
// must work before a role has entered belongs under ToStrangers, as in LOGIN_ANSWERS.
const std::vector<Answer> PROFILE_ANSWERS = {
    Answer::To<&OnGetPlayerInfo>(), Answer::To<&OnGetBattleRecords>(), Answer::To<&OnChangeIntroduction>(),
    Answer::To<&OnRename>(),        Answer::To<&OnUpdateIcon>(),       Answer::To<&OnGetIconFrames>(),
    Answer::To<&OnUseIconFrame>(),  Answer::To<&OnCheckIconFrames>(),  Answer::To<&OnCheckTimeLimit>(),
    Answer::To<&OnGetTags>(),       Answer::To<&OnSetTag>(),           Answer::To<&OnAddTag>(),
    Answer::To<&OnLike>(),
};

} // namespace client
