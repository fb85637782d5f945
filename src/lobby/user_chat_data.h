#pragma once

#include "protocol/lobby_messages.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace client {

// What the player writes with friends and reads in the world channel, since he came into the lobby.
class UserChatData {
public:
    // The unread entry and the friend's history share each message, so it is read in both at once.
    struct ChatInfo {
        bool IsOwn = false;
        bool IsRead = false;
        std::string text;
        std::string receieveTime; // local, "yyyyMMddHHmmss"
    };
    using ChatInfoPtr = std::shared_ptr<ChatInfo>;
    using ChatLines = std::vector<ChatInfoPtr>;
    struct FriendInfo {
        uint64_t friendId = 0;
        ChatLines chatInfo;
    };
    using FriendInfoPtr = std::shared_ptr<FriendInfo>; // so that scripts have the record itself
    struct ChatMsgInfo {
        uint64_t UserGuid = 0;
        uint64_t LastChatId = 0; // the message's own
        std::string ChatTxt;
        bool IsMyself = false;
        ClientLobbyCSharpMessage::Msg_UserInfo UserData;
    };
    static constexpr size_t MSG_CAPACITY = 50; // the last ones, of everybody and of each friend

    // Friends.
    void SetChatInfo(const std::vector<CommonMessage::Msg_FriendChatMsg>& messages);
    void SetChatInfo(uint64_t senderGuid, uint64_t receiverGuid, const std::string& text);
    // Scripts may lower it below 0 by reading the same messages in two ways.
    int32_t FriendMsgCount() const { return m_FriendMsgCount; }
    void SetFriendMsgCount(int32_t count);
    void ReadMsgNum(int32_t count);
    std::vector<FriendInfoPtr> UnreadMsgList(); // takes them
    FriendInfoPtr getFrChatInfo(uint64_t friendGuid);
    ChatLines GetUnreadChatInfo(uint64_t friendGuid) const;
    void ReadChatInfo(uint64_t friendGuid);
    std::shared_ptr<ChatLines> GetFriendChatMsgs(uint64_t friendGuid); // none when nothing was said
    bool GetIsHaveNewNews(uint64_t friendGuid) const;
    bool isHaveNewNews() const;

    // What the player says shows at once, though the server may hear it later: it tells the same, or refuses
    // it. 0 is everybody.
    void AddUnderway(uint64_t receiverGuid, const std::string& text);
    std::vector<std::string> GetUnderway(uint64_t receiverGuid) const;
    void OnRefused();

    // The world channel.
    void SetWorldMsg(ClientLobbyCSharpMessage::Msg_Lobby2Client_ResponseWorldChatMsg::ResultType result,
                     std::vector<ClientLobbyCSharpMessage::Msg_UserChatInfo> messages);
    const std::vector<ChatMsgInfo>& WorldMsgs() const { return m_WorldMsgs; } // oldest first
    std::vector<ChatMsgInfo> UnreadWorldMsgs();                               // takes them
    uint64_t LastChatId() const { return m_LastChatId; }                      // the highest that came

protected:
    // When that player comes in. The server tells the world's lines anew, but no friend's: those stay for
    // him.
    void BeginChat(uint64_t guid);
    virtual uint64_t OwnGuid() const { return 0; }
    ~UserChatData() = default;

private:
    FriendInfoPtr FindUnread(uint64_t friendGuid) const;
    ChatLines& LinesWith(uint64_t friendGuid);
    void EndUnderway(uint64_t receiverGuid, const std::string& text);
    void AddFriendMessage(uint64_t friendGuid, const std::string& text);

    // When he comes back the server tells again what he may not have heard, behind the number of lines that
    // he heard before. Gives how many of them are known here.
    size_t CountFrom(uint64_t before, const std::vector<CommonMessage::Msg_FriendChatMsg>& lines);

    uint64_t m_ReaderGuid = 0; // whom the friends wrote to
    uint64_t m_HeardCount = 0; // of their lines, ever
    int32_t m_FriendMsgCount = 0;
    std::vector<FriendInfoPtr> m_UnreadMsgList; // one for each friend, by the first unread message
    std::map<uint64_t, std::shared_ptr<ChatLines>> m_FriendMsgs;
    struct Line {
        uint64_t receiverGuid;
        std::string text;
    };
    std::vector<Line> m_Underway; // oldest first
    uint64_t m_LastChatId = 0;
    std::vector<ChatMsgInfo> m_UnreadWorldMsgs;
    std::vector<ChatMsgInfo> m_WorldMsgs;
};

} // namespace client
