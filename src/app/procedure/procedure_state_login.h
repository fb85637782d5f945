#pragma once

#include "core/value.h"
#include "net/net_host.h"

namespace client {

// The way to the lobby server and back. Main thread only.
class ProcedureState_Login {
public:
    static void
    Execute(Args paramArr); // the login type, and whether to enter the lobby once a social login is done
    static void SetLoginType(LoginType loginType);
    static void DoLogin(); // at the server that the launch found
    static void Connect(); // unless there is a line, or soon will be
};

class ProcedureState_Register {
public:
    static void Execute(Args paramArr); // the name, and whether it is a boy
    static void OnRegister(const std::string& nickName, bool isBoy);
};

class ProcedureState_Logout {
public:
    static void OnLogout(); // to the login panel, or to a new launch
};

class ProcedureState_Quit {
public:
    static void Execute(); // asks first; in a battle, whether to leave that
    static void Ask();
    static bool IsAsked(); // it stays for him to answer, whatever else begins or ends
    static void OnQuit();
};

} // namespace client
