// Weapon cards and the three sets of them, sentences for the battle's wheel, and what a tribe's people are.

#include "config/tables/tab_talent_card.h"
#include "config/tables/tab_talent_card_level.h"
#include "config/tables/table_manager.h"
#include "core/define/obj_type.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/possessions.h"

#include <algorithm>
#include <set>

namespace client {

using namespace ClientLobbyLuaMessage;

namespace {

// Reads and changes the weapon cards, card sets, wheel sentences and identities kept in the
// session's player. CardOf finds a card he owns, or null, and the handlers for levels, shards and
// sets build on it. It points into player.cards, so the pointer mustn't be used after a card is
// added. Requests are checked against the player and, for cards, the tables before anything is
// stored, and each handler answers with the result or with what is held now.
LuaMsg_TalentCardData* CardOf(Player& player, int32_t id) {
    const auto card = std::ranges::find(player.cards, id, &LuaMsg_TalentCardData::CardId);
    return card == player.cards.end() ? nullptr : &*card;
}

void OnGetCards(LobbySession& session, const LuaMsg_Client2Lobby_GetTalentCardList_Request&) {
    session.Send(LuaMsg_Lobby2Client_GetTalentCardList_Response{{}, session.Me().cards});
}

void OnLevelUp(LobbySession& session, const LuaMsg_Client2Lobby_LevelUpCard_Request& request) {
    Player& player = session.Me();
    LuaMsg_Lobby2Client_LevelUpCard_Response result;
    const Tab_TalentCard* row = TableManager::GetTalentCardByID(request.CardId, 0);
    if (LuaMsg_TalentCardData* card = row ? CardOf(player, request.CardId) : nullptr) {
        // The row for the present level holds the price of leaving it. With 5 entries a card can
        // rise from levels 0 to 3, and at level 4 the test 5 < 5 fails, so there is no row to pay
        // by.
        const Tab_TalentCardLevel* level =
            card->CardLevel + 1 < row->GetLvAttrCount()
                ? TableManager::GetTalentCardLevelByID(row->GetLvAttrbyIndex(card->CardLevel), 0)
                : nullptr;
        // Take stands last, so that no shells go for a card that lacks the experience.
        if (level && level->LvUpExp > 0 && card->CardExp >= level->LvUpExp &&
            Take(player, SHELLS, level->LvUpGold)) {
            // What is left over counts towards the next level: 25 with a LvUpExp of 20 leaves 5.
            card->CardExp -= level->LvUpExp;
            ++card->CardLevel;
            result.levelUpResult = true;
            TellPossessions(session);
        }
        // Filled in on refusal as well, so the client sees how the card stands. If he hasn't got
        // the card, the fields keep their defaults.
        result.CardId = card->CardId;
        result.CardLevel = card->CardLevel;
        result.CardExp = card->CardExp;
    }
    session.Send(result);
}

// Shards make a card stronger, or a new one.
void OnSynthesis(LobbySession& session, const LuaMsg_Client2Lobby_SynthesisCard_Request& request) {
    constexpr int32_t NEW_CARD_PRICE = 20;
    Player& player = session.Me();
    LuaMsg_Lobby2Client_SynthesisCard_Response result;
    LuaMsg_TalentCardData* card = CardOf(player, request.CardId);
    // The number is checked against MissingCopies before any shards are taken. If this fails for a
    // card he has, the next branch is closed to him too, as it asks for !card.
    if (card && request.SynNum > 0 && request.SynNum <= MissingCopies(*card) &&
        Take(player, SHARDS, request.SynNum)) {
        card->CardExp += request.SynNum;
        result.SynResult = true;
    } else if (!card && TableManager::GetTalentCardByID(request.CardId, 0) &&
               Take(player, SHARDS, NEW_CARD_PRICE)) {
        // The pointer has to be set anew, since the answer below is read through it. A new card
        // starts at level 0 without experience, and costs NEW_CARD_PRICE whatever SynNum says.
        card = &player.cards.emplace_back(
            LuaMsg_TalentCardData{{}, static_cast<uint64_t>(request.CardId), request.CardId, 0, 0});
        result.SynResult = true;
    }
    if (card) {
        result.CardId = card->CardId;
        result.CardLevel = card->CardLevel;
        result.CardExp = card->CardExp;
    }
    if (result.SynResult)
        TellPossessions(session);
    session.Send(result);
}

void OnGetGroups(LobbySession& session, const LuaMsg_Client2Lobby_GetCardGroup_Request&) {
    const Player& player = session.Me();
    const auto& groups = player.cardGroups;
    // The message has three fixed places, so cardGroups must hold at least three sets.
    session.Send(
        LuaMsg_Lobby2Client_GetCardGroup_Response{{}, player.cardGroup, groups[0], groups[1], groups[2]});
}

bool IsGroup(const Player& player, int32_t index) {
    return index >= 0 && static_cast<size_t>(index) < player.cardGroups.size();
}

void OnChooseGroup(LobbySession& session, const LuaMsg_Client2Lobby_SetCardGroupIndex_Request& request) {
    Player& player = session.Me();
    if (IsGroup(player, request.GroupIndex))
        player.cardGroup = request.GroupIndex;
    // Carries the set that is now in force: the one asked for, or the old one if the index was
    // refused.
    session.Send(LuaMsg_Lobby2Client_SetCardGroupIndex_Response{{}, player.cardGroup});
}

void OnSetGroup(LobbySession& session, const LuaMsg_Client2Lobby_SetCardGroupInfo_Request& request) {
    Player& player = session.Me();
    // Slots filled so far. Cards for slots 1, 2 and 1 are refused at the third, because insert
    // finds that slot taken.
    std::set<int32_t> slots;
    bool isFine = IsGroup(player, request.GroupIndex);
    for (const int32_t id : request.CardGroupList) {
        const Tab_TalentCard* row = TableManager::GetTalentCardByID(id, 0);
        // Once false it stays false, and the tests after it are skipped, so row is read only when
        // it was found.
        isFine = isFine && row && CardOf(player, id) && slots.insert(row->TalentSlot).second;
    }
    isFine = isFine && slots.contains(static_cast<int32_t>(TalentSlot::TS_MAINWEAPON)); // nobody goes unarmed
    // All or nothing: one bad card leaves the stored set as it was.
    if (isFine)
        player.cardGroups[static_cast<size_t>(request.GroupIndex)] = request.CardGroupList;
    session.Send(LuaMsg_Lobby2Client_SetCardGroupInfo_Response{{}, isFine ? DONE : REFUSED});
}

void OnGetNewCards(LobbySession& session, const LuaMsg_Client2Lobby_GetNewCardID_Request&) {
    session.Send(LuaMsg_Lobby2Client_GetNewCardID_Response{{}, session.Me().newCards});
}

// IdList names those that are still new. With 3, 5 and 7 stored, a list of 5 and 9 leaves just 5.
void OnSetNewCards(LobbySession& session, const LuaMsg_Client2Lobby_SetNewCardID_Request& request) {
    // Only fewer: what isn't his can't be new.
    std::erase_if(session.Me().newCards,
                  [&](int32_t id) { return std::ranges::count(request.IdList, id) == 0; });
    session.Send(LuaMsg_Lobby2Client_SetNewCardID_Response());
}

void OnGetSentences(LobbySession& session, const LuaMsg_Client2Lobby_GetCommunicationList_Request&) {
    session.Send(LuaMsg_Lobby2Client_GetCommunicationList_Response{{}, session.Me().sentences});
}

// Onto the wheel; what was at that place goes where this one was.
void OnSetSentence(LobbySession& session, const LuaMsg_Client2Lobby_SetCommunicationList_Request& request) {
    constexpr int32_t PLACES = 4;
    auto& sentences = session.Me().sentences;
    const auto card = std::ranges::find(sentences, request.CardId, &LuaMsg_CommunicationData::CardId);
    const bool isFine = card != sentences.end() && request.CardIndex >= 0 && request.CardIndex < PLACES;
    if (isFine) {
        // A swap, so two sentences don't end up at one place. If A at 0 is wanted at 2, where B
        // is, B gets 0 and then A gets 2. B must be written first, while A still holds its old
        // index. If the sentence is there already, other is the card itself and nothing changes.
        const auto other =
            std::ranges::find(sentences, request.CardIndex, &LuaMsg_CommunicationData::CardIndex);
        if (other != sentences.end())
            other->CardIndex = card->CardIndex;
        card->CardIndex = request.CardIndex;
    }
    session.Send(LuaMsg_Lobby2Client_SetCommunicationList_Response{{}, isFine ? DONE : REFUSED});
}

void OnGetIdentities(LobbySession& session, const LuaMsg_Client2Lobby_GetIdentitySetRequest& request) {
    const auto& all = session.Me().identities;
    // The tribe's id is the key, written as text, just as OnSetIdentities stores it. With find,
    // asking about an unknown tribe doesn't add an entry.
    const auto found = all.find(std::to_string(request.TribeId));
    session.Send(LuaMsg_Lobby2Client_SendIdentitySetResponse{
        {}, found == all.end() ? std::vector<int32_t>() : found->second});
}

void OnSetIdentities(LobbySession& session, const LuaMsg_Client2Lobby_SetIdentitySetRequest& request) {
    constexpr size_t MOST = 32;
    // The tribe must be one of his own, which also keeps the map from growing with made-up ids;
    // MOST limits the length of each list.
    const bool isFine =
        std::ranges::count(session.Me().tribes, request.TribeId) > 0 && request.IdentitySet.size() <= MOST;
    if (isFine)
        session.Me().identities[std::to_string(request.TribeId)] = request.IdentitySet;
    session.Send(LuaMsg_Lobby2Client_SetIdentitySetResponse{{}, isFine});
}

} // namespace

// The handlers are private to this file, so they are reached through this list. A new one has to
// be added here.
const std::vector<Answer> CARD_ANSWERS = {
    Answer::To<&OnGetCards>(),    Answer::To<&OnLevelUp>(),       Answer::To<&OnSynthesis>(),
    Answer::To<&OnGetGroups>(),   Answer::To<&OnChooseGroup>(),   Answer::To<&OnSetGroup>(),
    Answer::To<&OnGetNewCards>(), Answer::To<&OnSetNewCards>(),   Answer::To<&OnGetSentences>(),
    Answer::To<&OnSetSentence>(), Answer::To<&OnGetIdentities>(), Answer::To<&OnSetIdentities>(),
};

} // namespace client
