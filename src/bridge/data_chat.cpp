/*
 * Links the scripts for chat and player icons to the signed-in player's data and to the lobby
 * message sender. Chat reads come from UserGameData, while sending a chat and requesting world
 * chat go to the sender. The icon functions collect type, id, picture address and frame from the
 * player's data or from their arguments and leave the drawing on the sprite to Utils.
 * ExposeChatData registers the chat records and then the functions.
 */
#include "bridge/bridge.h"
#include "bridge/signed_in_player.h"
#include "config/tables/tab_icon_frame.h"
#include "config/tables/table_manager.h"
#include "core/define/tip_type.h"
#include "event/tell_scripts.h"
#include "lobby/user_account_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "ui/framework/async_image_download.h"
#include "ui/framework/utils_player_icon.h"

#include <algorithm>

// What lobby scripts read and ask of the chat, and how they show players' icons.
namespace client {

namespace {

using U = UserGameData;
using Sender = LobbyMsgSender;
using UserData = ClientLobbyCSharpMessage::Msg_UserInfo;

// Cast once here, because scripts and the Utils calls handle icon types as plain numbers.
constexpr auto SOCIAL_ICON = static_cast<int32_t>(PlayerIconType::Social);

std::string SocialIconUrl() {
    return UserAccountData::SocialIconUrl();
}

// Asks for the download first, and only if there is an address, then sets the sprite in either
// case. The type, id and frame are those stored for the signed-in player, and the square mode is
// fixed to true.
void ReplaceMainPlayerIcon(UISprite* sprite) {
    const U& player = U::Instance();
    const std::string& url = UserAccountData::SocialIconUrl();
    if (!url.empty())
        AsyncImageDownload::LoadMainPlayerIcon(url);
    Utils::ReplacePlayerIconFromUISprite(sprite, player.IconType, player.IconId, url, player.IconBgId, true,
                                         false);
}

// For an icon whose data the script already has: the arguments pass through unchanged, and just
// the last flag is fixed to false.
void ReplacePlayerIcon(UISprite* sprite, int32_t iconType, int32_t iconId, const std::string& socialIconUrl,
                       int32_t iconBgId, bool squareMode) {
    Utils::ReplacePlayerIconFromUISprite(sprite, iconType, iconId, socialIconUrl, iconBgId, squareMode,
                                         false);
}

// The caller knows nothing but the picture's address, so the type is forced to social and -1 goes
// in for both the icon id and the frame. Of the three icon functions this one alone sets the last
// flag.
void ReplacePlayerIconOnlySocialUrl(UISprite* sprite, const std::string& socialIconUrl) {
    Utils::ReplacePlayerIconFromUISprite(sprite, SOCIAL_ICON, -1, socialIconUrl, -1, true, true);
}

void UpdateMainPlayerIconFrame(UISprite* sprite) {
    Utils::UpdatePlayerIconFrame(sprite, U::Instance().IconBgId);
}

// The new id is stored before the scripts are told, so a panel that answers by calling
// UpdateMainPlayerIconFrame already draws the new frame. If the id is the stored one, say 7 again
// after 7, nothing is told. Nothing is sent to the server here.
void TryUpdatePlayerIconFrame(int32_t iconFrameId) {
    if (U::Instance().IconBgId == iconFrameId)
        return;
    U::Instance().IconBgId = iconFrameId;
    TellScripts("UI_MainUIPanel_UpdateIconFrame");
    TellScripts("UI_PlayerInfoPanel_UpdateIconFrame");
}

bool IsSocialIconType(int32_t type) {
    return type == SOCIAL_ICON;
}

// Takes an optional, so a missing address is a valid argument and answers false. The form of the
// address is not checked: any text that is not empty passes.
bool CheckUrlValid(const std::optional<std::string>& url) {
    return url && !url->empty();
}

// Plainer frames first.
std::vector<int32_t> GetIconFrameAllList() {
    // Quality stands first in the pair because pairs are compared by their first member and then
    // by their second. The frames (2, 10), (1, 30) and (1, 20) sort to (1, 20), (1, 30), (2, 10),
    // and the answer is 20, 30, 10.
    std::vector<std::pair<int32_t, int32_t>> frames; // quality and id
    for (const auto& [id, rows] : TableManager::GetIconFrame()) {
        // Row 0 of an id decides for it. Ids without that row, or whose row is not meant for the
        // list, are left out.
        const Tab_IconFrame* row = TableManager::GetIconFrameByID(id, 0);
        if (row && row->CanShowInList)
            frames.emplace_back(row->Quality, id);
    }
    std::ranges::sort(frames);
    std::vector<int32_t> ids;
    for (const auto& [quality, id] : frames)
        ids.push_back(id);
    return ids;
}

// A text that the server may have left out.
template <auto Field>
std::string GetText(const UserData& user) {
    // The return type does the work: the message's own text type is converted to a plain
    // std::string, which scripts can take.
    return user.*Field;
}
template <auto Field>
void SetText(UserData& user, const std::string& text) {
    user.*Field = text;
}
// Builds a property entry from the getter and setter above, so scripts read and write the text
// like a field made with SCRIPT_FIELD. The name has to be given as well, since it cannot be
// derived from Field.
template <auto Field>
constexpr ScriptMember TextField(std::string_view name) {
    return {name, ScriptMemberKind::PROPERTY, &ScriptBinder<&GetText<Field>, UserData>::CallOnReceiver,
            &ScriptBinder<&SetText<Field>, UserData>::CallOnReceiver};
}

// The records belong together: a FriendInfo leads to its chatInfo, and a ChatMsgInfo carries the
// UserData of its sender. UserData is a lobby message type that scripts see under a UserGameData
// name.
void ExposeChatRecords() {
    using I = U::ChatInfo;
    static constexpr ScriptMember info[] = {SCRIPT_FIELD(I, IsOwn), SCRIPT_FIELD(I, IsRead),
                                            SCRIPT_FIELD(I, text), SCRIPT_FIELD(I, receieveTime)};
    Expose<I>("Game.GlobeData.UserGameData.ChatInfo", info);
    using F = U::FriendInfo;
    static constexpr ScriptMember friendInfo[] = {SCRIPT_FIELD(F, friendId), SCRIPT_FIELD(F, chatInfo)};
    Expose<F>("Game.GlobeData.UserGameData.FriendInfo", friendInfo);
    using M = U::ChatMsgInfo;
    static constexpr ScriptMember message[] = {SCRIPT_FIELD(M, UserGuid), SCRIPT_FIELD(M, LastChatId),
                                               SCRIPT_FIELD(M, ChatTxt), SCRIPT_FIELD(M, IsMyself),
                                               SCRIPT_FIELD(M, UserData)};
    Expose<M>("Game.GlobeData.UserGameData.ChatMsgInfo", message);
    using D = UserData;
    // Name and SocialIconUrl go through TextField because they need the conversion to a plain
    // string; the other fields are exposed as they are.
    static constexpr ScriptMember user[] = {
        TextField<&D::Name>("Name"),
        SCRIPT_FIELD(D, Level),
        SCRIPT_FIELD(D, Sex),
        SCRIPT_FIELD(D, Score),
        SCRIPT_FIELD(D, IconType),
        SCRIPT_FIELD(D, IconId),
        TextField<&D::SocialIconUrl>("SocialIconUrl"),
        SCRIPT_FIELD(D, IconBgId),
    };
    Expose<D>("Game.GlobeData.UserGameData.UserData", user);
}

} // namespace

void ExposeChatData() {
    ExposeChatRecords();
    struct C {};
    // Method wraps a method of the player's data, and GetFunction makes a function out of a data
    // field such as IconType. Scripts find entries by the quoted names, so odd spellings such as
    // GetWorlddMsgs have to match what the scripts call.
    static constexpr ScriptMember members[] = {
        SCRIPT_CALL(C, "SendChat", &Sender::SendChatInfoMsg),
        OfPlayer<&U::GetFriendChatMsgs>::Method("GetChatInfo"),
        OfPlayer<&U::GetUnderway>::Method("GetChatUnderway"),
        OfPlayer<&U::GetUnreadChatInfo>::Method("GetUnreadChatInfo"),
        OfPlayer<&U::UnreadMsgList>::Method("GetUnreadMsgs"),
        OfPlayer<&U::isHaveNewNews>::Method("isHaveNews"),
        OfPlayer<&U::GetIsHaveNewNews>::Method("GetFrdisHaveNews"),
        OfPlayer<&U::FriendMsgCount>::Method("GetFriendMsgNum"),
        OfPlayer<&U::ReadMsgNum>::Method("ReadFriendMsg"),
        OfPlayer<&U::ReadChatInfo>::Method("ReadChatInfo"),
        SCRIPT_CALL(C, "RequestWorldChat", &Sender::SendRequestWorldChatMsgs),
        OfPlayer<&U::UnreadWorldMsgs>::Method("GetUnreaWorlddMsgs"),
        OfPlayer<&U::WorldMsgs>::Method("GetWorlddMsgs"),

        OfPlayer<&U::IconType>::GetFunction("GetMainPlayerIconType"),
        OfPlayer<&U::IconId>::GetFunction("GetMainPlayerIconId"),
        SCRIPT_CALL(C, "GetMainPlayerSocialIconUrl", &SocialIconUrl),
        OfPlayer<&U::IconBgId>::GetFunction("GetMainPlayerIconBgId"),
        SCRIPT_CALL(C, "ReplaceMainPlayerIcon", &ReplaceMainPlayerIcon),
        SCRIPT_CALL(C, "ReplacePlayerIcon", &ReplacePlayerIcon),
        SCRIPT_CALL(C, "ReplacePlayerIconOnlySocialUrl", &ReplacePlayerIconOnlySocialUrl),
        SCRIPT_CALL(C, "UpdateMainPlayerIconFrame", &UpdateMainPlayerIconFrame),
        SCRIPT_CALL(C, "UpdatePlayerIconFrame", &Utils::UpdatePlayerIconFrame),
        SCRIPT_CALL(C, "TryUpdatePlayerIconFrame", &TryUpdatePlayerIconFrame),
        SCRIPT_CALL(C, "IsSocialIconType", &IsSocialIconType),
        SCRIPT_CALL(C, "CheckUrlValid", &CheckUrlValid),
        SCRIPT_CALL(C, "GetIconFrameAllList", &GetIconFrameAllList),
    };
    Expose<C>("Game.Lua.LuaDataUtil", members);
}

} // namespace client
