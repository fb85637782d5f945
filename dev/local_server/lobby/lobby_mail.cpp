// Letters to a player, and the gifts in them.

#include "local_server/lobby/lobby.h"
#include "local_server/players/possessions.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientLobbyLuaMessage;

namespace {

// The pointer leads into the player's own list, so a change made through it stays. It holds only
// until mails are added or removed.
LuaMsg_UserMailData* Find(Player& player, uint64_t guid) {
    const auto mail = std::ranges::find(player.mails, guid, &LuaMsg_UserMailData::MailGuid);
    return mail == player.mails.end() ? nullptr : &*mail;
}

// A player without any mail counts as having read all, since all_of is true for an empty list.
void OnIsReadAll(LobbySession& session, const LuaMsg_Client2Lobby_RequestIsReadAllMails&) {
    const bool isAll = std::ranges::all_of(session.Me().mails, &LuaMsg_UserMailData::IsRead);
    session.Send(LuaMsg_Lobby2Client_ResponseIsReadAllMails{{}, isAll});
}

// The newest first.
void OnGetMails(LobbySession& session, const LuaMsg_Client2Lobby_RequestUserMailList&) {
    const std::vector<LuaMsg_UserMailData>& mails = session.Me().mails;
    session.Send(LuaMsg_Lobby2Client_ResponseUserMailList{{}, {mails.rbegin(), mails.rend()}});
}

void OnReadMail(LobbySession& session, const LuaMsg_Client2Lobby_RequestReadMail& request) {
    LuaMsg_UserMailData* mail = Find(session.Me(), request.MailGuid);
    // A mail that was read before is answered with true again; only an unknown number gives false.
    // Its gifts stay in it.
    if (mail)
        mail->IsRead = true;
    session.Send(LuaMsg_Lobby2Client_ResponseReadMail{{}, mail != nullptr});
}

// TakeGifts makes both conditions true, so a mail emptied of its gifts goes with the next quick
// deletion.
bool IsDone(const LuaMsg_UserMailData& mail) {
    return mail.IsRead && !mail.IsHaveAttachment;
}

// Never with gifts still in it.
void OnDeleteMail(LobbySession& session, const LuaMsg_Client2Lobby_RequestDeleteMail& request) {
    // Unlike the quick deletion, this takes unread mails, too. An unknown number and a mail that
    // still holds gifts both leave the count at 0 and are answered with false.
    const size_t count = std::erase_if(session.Me().mails, [&](const LuaMsg_UserMailData& mail) {
        return mail.MailGuid == request.MailGuid && !mail.IsHaveAttachment;
    });
    session.Send(LuaMsg_Lobby2Client_ResponseDeleteMail{{}, count > 0});
}

void OnDeleteMails(LobbySession& session, const LuaMsg_Client2Lobby_RequestDeleteMailsQuickly&) {
    std::erase_if(session.Me().mails, &IsDone);
    session.Send(LuaMsg_Lobby2Client_ResponseDeleteMailsQuickly{{}, true});
}

void TakeGifts(LuaMsg_UserMailData& mail, Items& gifts) {
    mail.IsRead = true;
    // The flag falls before anything is handed out, so a second request for the same mail adds
    // nothing. Gifts are appended, which lets OnGetAllGifts gather those of many mails for a
    // single Reward.
    if (!std::exchange(mail.IsHaveAttachment, false))
        return;
    for (const LuaMsg_UserMailAttachData& gift : mail.AttatchItems)
        gifts.push_back(ItemOf(gift.ItemId, gift.ItemNum));
    mail.AttatchItems.clear();
}

void OnGetGifts(LobbySession& session, const LuaMsg_Client2Lobby_RequestGetMailAttachment& request) {
    Items gifts;
    if (LuaMsg_UserMailData* mail = Find(session.Me(), request.MailGuid))
        TakeGifts(*mail, gifts);
    if (!gifts.empty())
        Reward(session, gifts);
    session.Send(LuaMsg_Lobby2Client_ResponseGetMailAttachment{{}, !gifts.empty()});
}

void OnGetAllGifts(LobbySession& session, const LuaMsg_Client2Lobby_RequestGetMailAttachmentsQuickly&) {
    Items gifts;
    // Mails without gifts are passed over, as TakeGifts would mark them as read.
    for (LuaMsg_UserMailData& mail : session.Me().mails)
        if (mail.IsHaveAttachment)
            TakeGifts(mail, gifts);
    if (!gifts.empty())
        Reward(session, gifts);
    session.Send(LuaMsg_Lobby2Client_ResponseGetMailAttachmentsQuickly{{}, !gifts.empty()});
}

} // namespace

const std::vector<Answer> MAIL_ANSWERS = {
    Answer::To<&OnIsReadAll>(),   Answer::To<&OnGetMails>(),    Answer::To<&OnReadMail>(),
    Answer::To<&OnDeleteMail>(),  Answer::To<&OnDeleteMails>(), Answer::To<&OnGetGifts>(),
    Answer::To<&OnGetAllGifts>(),
};

} // namespace client
