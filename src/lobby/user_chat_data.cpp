/*
 * Sorts incoming chat into friend histories, unread entries and the world channel, and tells the
 * scripts when something new waits. A friend's line passes from SetChatInfo to AddFriendMessage,
 * which puts one shared record into both the unread entry and the history. The player's own lines
 * skip the unread lists and take the matching text off m_Underway. m_HeardCount and m_LastChatId
 * serve to recognise lines that the server tells again. BeginChat comes first, as it decides what
 * survives from the previous sign-in.
 */
#include "lobby/user_chat_data.h"

#include "core/log_util.h"
#include "core/time_util.h"
#include "event/event_define.h"
#include "event/tell_scripts.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientLobbyCSharpMessage;

namespace {

UserChatData::ChatInfoPtr CreateChatInfo(bool isOwn, const std::string& text) {
    // isOwn fills both IsOwn and IsRead, so the player's own lines never count as news. The time
    // is that of arrival here, not of sending.
    return std::make_shared<UserChatData::ChatInfo>(
        UserChatData::ChatInfo{isOwn, isOwn, text, TimeUtil::Format(Clock::LocalTime(), "yyyyMMddHHmmss")});
}

// Whether an older one has made room for it.
bool AddLast(UserChatData::ChatLines& lines, const UserChatData::ChatInfoPtr& info) {
    const bool isFull = lines.size() == UserChatData::MSG_CAPACITY;
    if (isFull)
        lines.erase(lines.begin());
    lines.push_back(info);
    return isFull;
}

} // namespace

// Starts from an empty object and carries over friend chat and lines underway only when the same
// player returns. World lines and m_LastChatId start afresh in either case; with the old id kept,
// SetWorldMsg would drop the lines that the server tells anew.
void UserChatData::BeginChat(uint64_t guid) {
    UserChatData begun;
    begun.m_ReaderGuid = guid;
    if (guid == m_ReaderGuid) {
        begun.m_HeardCount = m_HeardCount;
        begun.m_FriendMsgCount = m_FriendMsgCount;
        begun.m_UnreadMsgList = std::move(m_UnreadMsgList);
        begun.m_FriendMsgs = std::move(m_FriendMsgs);
        begun.m_Underway = std::move(m_Underway);
    }
    *this = std::move(begun);
}

void UserChatData::SetFriendMsgCount(int32_t count) {
    m_FriendMsgCount = count;
    TellScripts(CLEventDefine::GlobalControl_SetFriendMsgNum);
}

void UserChatData::ReadMsgNum(int32_t count) {
    SetFriendMsgCount(std::max(m_FriendMsgCount - count, 0));
}

std::vector<UserChatData::FriendInfoPtr> UserChatData::UnreadMsgList() {
    return std::exchange(m_UnreadMsgList, {});
}

UserChatData::FriendInfoPtr UserChatData::FindUnread(uint64_t friendGuid) const {
    const auto found = std::ranges::find(m_UnreadMsgList, friendGuid, &FriendInfo::friendId);
    return found == m_UnreadMsgList.end() ? nullptr : *found;
}

size_t UserChatData::CountFrom(uint64_t before, const std::vector<CommonMessage::Msg_FriendChatMsg>& lines) {
    size_t count = 0;
    for (const CommonMessage::Msg_FriendChatMsg& each : lines)
        count += each.ChatInfo.size();
    const uint64_t heard = std::exchange(m_HeardCount, before);
    // With 12 heard here, before at 10 and 5 lines in the batch, 12 - 10 = 2 lines are known. With
    // 9 heard here the difference has no meaning, so 0 is given and the friends' lines are taken
    // as new. The first test also keeps the unsigned subtraction from wrapping.
    const bool isCountedAlike =
        heard >= before && heard - before <= count; // not since another device heard some
    return isCountedAlike ? static_cast<size_t>(heard - before) : 0;
}

void UserChatData::SetChatInfo(const std::vector<CommonMessage::Msg_FriendChatMsg>& messages) {
    LogUtil::DebugLog("SetChatInfo id {0}", messages.size());
    size_t knownCount = 0; // of the next lines
    for (const CommonMessage::Msg_FriendChatMsg& message : messages) {
        // A message without sender and text is no chat line; its ReceiverGuid carries the count of
        // lines heard before.
        if (message.SenderGuid == 0 && message.ChatInfo.empty())
            knownCount = CountFrom(message.ReceiverGuid, messages);
        for (const std::string& text : message.ChatInfo) {
            const bool isOwn = message.SenderGuid == OwnGuid();
            // Known lines count as well: from 10, five friend lines lead to 15 even if two are
            // skipped. Own lines neither count nor use up knownCount.
            m_HeardCount += !isOwn;
            if (isOwn || knownCount == 0)
                SetChatInfo(message.SenderGuid, message.ReceiverGuid, text);
            else
                --knownCount;
        }
    }
    if (!m_UnreadMsgList.empty())
        TellScripts(CLEventDefine::UI_FriendChannelMsgItem_GetNewMsgs);
}

void UserChatData::SetChatInfo(uint64_t senderGuid, uint64_t receiverGuid, const std::string& text) {
    if (senderGuid == OwnGuid()) {
        AddLast(LinesWith(receiverGuid), CreateChatInfo(true, text));
        EndUnderway(receiverGuid, text);
    } else {
        AddFriendMessage(senderGuid, text);
    }
    if (isHaveNewNews())
        TellScripts(CLEventDefine::UI_MainUIPanel_FriendRepoint);
}

UserChatData::ChatLines& UserChatData::LinesWith(uint64_t friendGuid) {
    std::shared_ptr<ChatLines>& lines = m_FriendMsgs[friendGuid];
    if (!lines)
        lines = std::make_shared<ChatLines>();
    return *lines;
}

void UserChatData::AddFriendMessage(uint64_t friendGuid, const std::string& text) {
    const ChatInfoPtr info = CreateChatInfo(false, text);
    FriendInfoPtr unread = FindUnread(friendGuid);
    if (!unread)
        unread = m_UnreadMsgList.emplace_back(std::make_shared<FriendInfo>(FriendInfo{friendGuid, {}}));
    // With 50 unread lines the 51st pushes out the oldest, so the total stays the same.
    const bool isFull = AddLast(unread->chatInfo, info);
    AddLast(LinesWith(friendGuid), info);
    SetFriendMsgCount(m_FriendMsgCount + (isFull ? 0 : 1));
}

void UserChatData::AddUnderway(uint64_t receiverGuid, const std::string& text) {
    m_Underway.push_back({receiverGuid, text});
}

std::vector<std::string> UserChatData::GetUnderway(uint64_t receiverGuid) const {
    std::vector<std::string> texts;
    for (const Line& line : m_Underway)
        if (line.receiverGuid == receiverGuid)
            texts.push_back(line.text);
    return texts;
}

// Ends the oldest match only: if the same text was sent twice, each echo ends one.
void UserChatData::EndUnderway(uint64_t receiverGuid, const std::string& text) {
    const auto found = std::ranges::find_if(
        m_Underway, [&](const Line& line) { return line.receiverGuid == receiverGuid && line.text == text; });
    if (found != m_Underway.end())
        m_Underway.erase(found);
}

void UserChatData::OnRefused() {
    // A refusal names no line here, so the oldest is dropped, whoever it was for.
    if (!m_Underway.empty())
        m_Underway.erase(m_Underway.begin());
}

// Marks the lines read but leaves the entry and the count alone; ReadChatInfo takes out the entry
// and lowers the count.
UserChatData::FriendInfoPtr UserChatData::getFrChatInfo(uint64_t friendGuid) {
    const FriendInfoPtr unread = FindUnread(friendGuid);
    if (unread)
        for (const ChatInfoPtr& info : unread->chatInfo)
            info->IsRead = true;
    return unread;
}

UserChatData::ChatLines UserChatData::GetUnreadChatInfo(uint64_t friendGuid) const {
    const FriendInfoPtr unread = FindUnread(friendGuid);
    return unread ? unread->chatInfo : ChatLines();
}

void UserChatData::ReadChatInfo(uint64_t friendGuid) {
    const FriendInfoPtr unread = FindUnread(friendGuid);
    if (!unread)
        return;
    // The local pointer keeps the record alive after the erase, so its size can still be
    // subtracted.
    std::erase(m_UnreadMsgList, unread);
    SetFriendMsgCount(m_FriendMsgCount - static_cast<int32_t>(unread->chatInfo.size()));
}

std::shared_ptr<UserChatData::ChatLines> UserChatData::GetFriendChatMsgs(uint64_t friendGuid) {
    const auto found = m_FriendMsgs.find(friendGuid);
    if (found == m_FriendMsgs.end())
        return nullptr;
    // The unread entry shares these records, so they turn read there too, while the entry and the
    // count stay.
    for (const ChatInfoPtr& info : *found->second)
        info->IsRead = true;
    return found->second;
}

bool UserChatData::GetIsHaveNewNews(uint64_t friendGuid) const {
    const FriendInfoPtr unread = FindUnread(friendGuid);
    return unread && std::ranges::any_of(unread->chatInfo, [](const auto& info) { return !info->IsRead; });
}

bool UserChatData::isHaveNewNews() const {
    return std::ranges::any_of(m_UnreadMsgList,
                               [this](const auto& unread) { return GetIsHaveNewNews(unread->friendId); });
}

void UserChatData::SetWorldMsg(Msg_Lobby2Client_ResponseWorldChatMsg::ResultType result,
                               std::vector<Msg_UserChatInfo> messages) {
    if (result != Msg_Lobby2Client_ResponseWorldChatMsg::ResultType::SUCCESS)
        return;
    // Oldest first, or the test below would lose lines: after 7, a batch of 9, 8, 7 is taken as 7,
    // 8, 9, where 7 is skipped and 8 and 9 are added. In the order received, 9 would shut out 8.
    std::ranges::stable_sort(messages, {}, &Msg_UserChatInfo::LatestChatId);
    for (const Msg_UserChatInfo& message : messages) {
        if (message.LatestChatId <= m_LastChatId)
            continue; // who asks twice is told twice
        const ChatMsgInfo info{message.Guid, message.LatestChatId, message.ChatTxt, message.Guid == OwnGuid(),
                               message.User.value_or(decltype(message.User)::value_type())};
        if (info.IsMyself)
            EndUnderway(0, info.ChatTxt);
        else
            m_UnreadWorldMsgs.push_back(info);
        if (m_WorldMsgs.size() == MSG_CAPACITY)
            m_WorldMsgs.erase(m_WorldMsgs.begin());
        m_WorldMsgs.push_back(info);
        m_LastChatId = info.LastChatId;
    }
    if (!m_UnreadWorldMsgs.empty())
        TellScripts(CLEventDefine::UI_WorldChannelMsgItem_GetNewMsgs);
}

std::vector<UserChatData::ChatMsgInfo> UserChatData::UnreadWorldMsgs() {
    return std::exchange(m_UnreadWorldMsgs, {});
}

} // namespace client
