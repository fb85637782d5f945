/*
 * Appends letters to the end of a player's own mail list, each stamped with the local time to the
 * minute.
 */
#include "local_server/players/letters.h"

#include "local_server/players/calendar.h"

#include <cstdio>

namespace client {

using namespace ClientLobbyLuaMessage;

void SendMail(Player& player, int32_t titleId, int32_t textId,
              const std::vector<ClientLobbyCSharpMessage::Msg_BackpackItem>& gifts) {
    LuaMsg_UserMailData mail;
    // Numbers rise along the list: 1 if it is empty, 8 after 7. This relies on the newest letter
    // standing last.
    mail.MailGuid = player.mails.empty() ? 1 : player.mails.back().MailGuid + 1;
    mail.IsHaveAttachment = !gifts.empty();
    mail.CreateTime = TimeText();
    mail.Title = std::to_string(titleId);
    mail.Info = std::to_string(textId);
    for (const auto& gift : gifts)
        mail.AttatchItems.push_back({{}, gift.ItemId, gift.ItemCount});
    player.mails.push_back(std::move(mail));
}

std::string TimeText() {
    const CalendarTime now = Calendar::LocalTime();
    char text[64];
    // Padded with zeros, so five past nine reads 09:05.
    std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d", now.year, now.month, now.day, now.hour,
                  now.minute);
    return text;
}

} // namespace client
