/*
 * Publishes the network manager's operations to scripts under one class name. Each table entry
 * pairs a name with a plain function; for nearly all of them OfNetwork builds that function from a
 * member of the manager. IsSignedIn is the exception: it puts the question to the lobby's network
 * system instead.
 */
#include "bridge/bridge.h"
#include "net/lobby/lobby_network_system.h"
#include "net/net_work_manager.h"
#include "script/expose.h"

namespace client {

namespace {

using N = NetWorkManager;

// There is one manager, so scripts call its operations as functions of the class.
template <auto Method, typename R, typename... A>
struct NetworkCall {
    // The instance is fetched anew on each call, so the table holds no pointer to it. Arguments
    // keep the member's own parameter types, references included.
    static R Call(A... arguments) { return (N::Instance().*Method)(std::forward<A>(arguments)...); }
};
template <auto Method, typename M = decltype(Method)>
struct OfNetwork;
template <auto M, typename R, typename... A>
struct OfNetwork<M, R (N::*)(A...)> : NetworkCall<M, R, A...> {};
// A pointer to a const member has a type of its own; without this form it would match only the
// undefined primary template and fail to compile.
template <auto M, typename R, typename... A>
struct OfNetwork<M, R (N::*)(A...) const> : NetworkCall<M, R, A...> {};

bool IsSignedIn() {
    return LobbyNetworkSystem::Instance().IsSignedIn();
}

} // namespace

void ExposeNetwork() {
#define CALL(Name) SCRIPT_CALL(N, #Name, &OfNetwork<&N::Name>::Call)
    static constexpr ScriptMember members[] = {
        CALL(Init),
        CALL(Update),
        CALL(Release),
        CALL(OnApplicationPause),
        CALL(PauseLobbyNetClient),
        CALL(PauseBattleNetClient),
        CALL(ResumeLobbyNetClient),
        CALL(ResumeBattleNetClient),
        CALL(QuitBattleServer),
        CALL(OnPaid),
        CALL(StayForResult),
        CALL(DisconnectLobbyServer),
        CALL(IsCurReconnectLobbyShowType),
        CALL(IsCurReconnectRoomShowType),
        CALL(ChangeReconnectShowType),
        SCRIPT_CALL(N, "IsSignedIn", &IsSignedIn),
        CALL(SendLobbyLuaMessage),
        CALL(TellLobbyLuaMessage),
        CALL(SendBattleLuaMessage),
        CALL(StartConnectLoginServer),
        CALL(StartConnectBattleServer),
        CALL(TryGetActivityNotice),
        CALL(TryCheckRoomInfo),
        CALL(SetLoginType),
        CALL(GetLoginType),
        CALL(WeChatLogin),
        CALL(QQLogin),
        CALL(FacebookLogin),
        CALL(GooglePlusLogin),
    };
#undef CALL
    Expose<N>("Game.NetWork.NetWorkManager", members);
}

} // namespace client
