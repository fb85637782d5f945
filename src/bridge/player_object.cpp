/*
 * Puts the data of the signed-in player before scripts as members of one class. Every wrapper here
 * asks UserGameData for its instance when it is called, so a script needs no player object in
 * hand. Answers from the lobby arrive as encoded text, which Decoded turns into a typed message
 * before the player's data takes it in. The three managers go out as pointers to the objects
 * themselves, and a calendar time is registered as a small read-only class beside the player.
 */
#include "bridge/bridge.h"
#include "bridge/signed_in_player.h"
#include "protocol/message_reader.h"

// The signed-in player himself, as scripts find him; LuaDataUtil has what they usually ask of him.
namespace client {

// These specializations have to stand above the table that uses the managers: a template
// specialized after its first implicit use makes the program ill-formed.
template <>
inline constexpr bool SCRIPT_PERMANENT<BackpackItemManager> = true;
template <>
inline constexpr bool SCRIPT_PERMANENT<MissionManager> = true;
template <>
inline constexpr bool SCRIPT_PERMANENT<AchievementManager> = true;

namespace {

using U = UserGameData;

// Method must be an accessor that returns a reference, since the address of a returned value
// couldn't be taken and wouldn't compile. The script thus works on the player's own manager, not
// on a copy.
template <auto Method>
auto* ManagerOf() {
    return &(U::Instance().*Method)();
}

// Paired with SetFriendMsgCount in the table below, where the two free functions together form one
// property.
int32_t GetFriendMsgCount() {
    return U::Instance().FriendMsgCount();
}
void SetFriendMsgCount(int32_t count) {
    U::Instance().SetFriendMsgCount(count);
}

// The lobby's answers, as scripts encode them.
template <typename M>
M Decoded(const std::string& message) {
    // The type description s_Info decides how the bytes are read, and As gives the result its C++
    // type. The message is returned by value, so callers don't depend on the object that
    // ReadMessage made.
    return *ReadMessage(M::s_Info, message).template As<M>();
}
void InitGameData(const std::string& message) {
    U::Instance().InitGameData(Decoded<ClientLobbyCSharpMessage::Msg_Lobby2Client_RoleEnterResult>(message));
}
void SetWorldMsg(const std::string& message) {
    const auto answer = Decoded<ClientLobbyCSharpMessage::Msg_Lobby2Client_ResponseWorldChatMsg>(message);
    U::Instance().SetWorldMsg(answer.Result, answer.Msgs);
}

void SetChatInfo(uint64_t senderGuid, uint64_t receiverGuid, const std::string& text) {
    U::Instance().SetChatInfo(senderGuid, receiverGuid, text);
}

} // namespace

void ExposePlayerObject() {
// The member's name is written once and serves both as pointer and as script name: VALUE(Gold)
// becomes OfPlayer<&UserGameData::Gold>::Property("Gold").
#define VALUE(Name) OfPlayer<&U::Name>::Property(#Name)
#define READ(Name) OfPlayer<&U::Name>::Getter(#Name)
#define CALL(Name) OfPlayer<&U::Name>::Method(#Name)
    // InitGameData, SetWorldMsg and SetChatInfo are bound through the functions above instead of
    // CALL, the first two because they have to decode their text. FirstChargeAwardState and
    // CompleteFirstCharge appear twice: READ gives the value, and the SetFunction entries at the
    // end add a separate function to change it.
    static constexpr ScriptMember members[] = {
        VALUE(Guid),
        VALUE(Lv),
        VALUE(Exp),
        VALUE(Gold),
        VALUE(Name),
        VALUE(IsMale),
        VALUE(Score),
        VALUE(Diamond),
        VALUE(CardFragment),
        VALUE(HasAvailableQuesiton),
        VALUE(IsReadAllMails),
        VALUE(IsFirstEnterLobbyScene),
        VALUE(CanShowSeasonEnd),
        VALUE(MathcedTime),
        VALUE(WeeklyDoubleExp),
        VALUE(IconType),
        VALUE(IconId),
        VALUE(IconBgId),
        VALUE(BattleCount),
        VALUE(IsFinishedCombatGuide),
        VALUE(IsShowActivity),
        VALUE(IsFirstShowLoginAward),
        VALUE(Coin),
        VALUE(AdRewardDiamond),
        VALUE(SeeAdMaxCount),
        VALUE(TodaySeeAdCount),
        ScriptBinder<&GetFriendMsgCount, U>::Property("FriendMsgCount",
                                                      &ScriptBinder<&SetFriendMsgCount, U>::Call),
        READ(CurrentLoginAwardId),
        READ(CurrentLoginAwardState),
        READ(NoticeTitle),
        READ(NoticeText),
        READ(NoticeDate),
        READ(CompleteFirstCharge),
        READ(FirstChargeAwardState),
        READ(RefreshTime),
        READ(LastChatId),
        READ(WorldMsgs),
        READ(UnreadWorldMsgs),
        READ(UnreadMsgList),
        ScriptBinder<&ManagerOf<&U::BackpackItemMgr>, U>::Property("BackpackItemMgr"),
        ScriptBinder<&ManagerOf<&U::MissionMgr>, U>::Property("MissionMgr"),
        ScriptBinder<&ManagerOf<&U::AchievementMgr>, U>::Property("AchievementMgr"),

        CALL(CleanUp),
        SCRIPT_CALL(U, "InitGameData", &InitGameData),
        SCRIPT_CALL(U, "SetWorldMsg", &SetWorldMsg),
        CALL(SetUseWeeklyDoubleExpSuccessfully),
        CALL(SetGetLoginAwardStateSuccessfully),
        CALL(SetLoginAwardInfo),
        CALL(SetNoticeMessage),
        CALL(SetFinance),
        CALL(GetFinance),
        CALL(IsEnough),
        CALL(ReadMsgNum),
        SCRIPT_CALL(U, "SetChatInfo", &SetChatInfo),
        CALL(getFrChatInfo),
        CALL(GetFriendChatMsgs),
        CALL(GetUnreadChatInfo),
        CALL(ReadChatInfo),
        CALL(GetIsHaveNewNews),
        CALL(isHaveNewNews),
        CALL(AddSeeAdCount),
        OfPlayer<&U::FirstChargeAwardState>::SetFunction("SetFirstChargeAwardState"),
        OfPlayer<&U::CompleteFirstCharge>::SetFunction("SetCompleteFirstCharge"),
    };
#undef CALL
#undef READ
#undef VALUE
    Expose<U>("Game.GlobeData.UserGameData", members);
    using T = CalendarTime;
    // A script can read the parts of a time but can't assign to them, so a date can't be altered
    // piecemeal.
    static constexpr ScriptMember time[] = {
        SCRIPT_READONLY_FIELD(T, year), SCRIPT_READONLY_FIELD(T, month),  SCRIPT_READONLY_FIELD(T, day),
        SCRIPT_READONLY_FIELD(T, hour), SCRIPT_READONLY_FIELD(T, minute), SCRIPT_READONLY_FIELD(T, second)};
    Expose<T>("CalendarTime", time);
}

} // namespace client
