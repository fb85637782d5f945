#pragma once

#include "core/host.h"
#include "core/my_action.h"

#include <cstdint>
#include <string>

namespace client {

// How the player signs in. Servers and the device's preferences know the numbers.
enum class LoginType : int32_t {
    DIRECT = 0,
    SDK = 1,
    WE_CHAT = 2,
    QQ = 3,
    TEST = 4,
    FACEBOOK = 5,
    GOOGLEPLUS = 6
};

// What the connections and the tutorial ask of the application. The answers below are those of a client
// without panels, scenes and platform services.
class NetHost : public Host<NetHost> {
public:
    virtual ~NetHost() = default;

    // What the player is told. Texts and titles are rows of the dictionary.
    virtual void ShowTips(const std::string& /*text*/) {} // of a connection, until it is closed
    virtual void CloseTips() {}
    virtual void OpenOKBox(int32_t /*text*/, int32_t /*title*/, const MyAction<>& /*onOK*/) {}
    virtual void OpenOKCancelBox(int32_t /*text*/, int32_t /*title*/, const MyAction<>& /*onOK*/) {}
    virtual void CloseBox() {}
    virtual bool IsBoxShown() const { return true; } // any

    virtual bool IsOnLobbyScene() const { return false; }
    virtual bool IsOnBattleScene() const { return false; }
    virtual void EnableNextSceneActivation() {}        // the battle's scene may begin
    virtual bool IsResultDue() const { return false; } // whoever leaves wants to see what the battle brought
    virtual void ChangeScene(int32_t /*sceneId*/) {}
    virtual void ChangeToLobbyScene() {}
    virtual void Logout() {}

    virtual std::string GetUniqueAccount(LoginType) const { return ""; }
    virtual std::string GetDeviceUDID() const { return ""; }
    virtual std::string GetDeviceType() const { return ""; }
    virtual std::string GetIp() const { return ""; }
    virtual std::string GetGameVersionString() const { return ""; }
    virtual uint32_t GetGameVersionNum() const { return 0; }
    virtual std::string GetActivityInfoUrl() const { return ""; }
    // Asks the platform to sign the player in, and then enters the lobby if that is wanted.
    virtual void Authorize(LoginType, bool /*autoEnterLobby*/) {}

    virtual void QuitVoiceRoom() {}
    virtual void RemoveVoiceMemberGuid(int32_t /*memberId*/, uint64_t /*guid*/) {}

    // Of adverts that are rewarded.
    virtual void OnAdsReconnect() {}
    virtual void HandleGetAdReward(bool /*isSuccess*/, int32_t /*diamonds*/, int32_t /*todaySeeAdCount*/) {}
};

} // namespace client
