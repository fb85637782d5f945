/*
 * Declares the application's answers to NetHost, so that a caller needs to know that interface
 * alone to reach boxes, scenes, accounts, voice and ads. The class has no fields; its calls look
 * up their targets when they are made.
 */
#pragma once

#include "net/net_host.h"

namespace client {

// What the connections ask of the application.
class ClientNetHost : public NetHost {
public:
    void ShowTips(const std::string& text) override;
    void CloseTips() override;
    void OpenOKBox(int32_t text, int32_t title, const MyAction<>& onOK) override;
    void OpenOKCancelBox(int32_t text, int32_t title, const MyAction<>& onOK) override;
    // Leaves the box open while the player is being asked whether to quit, so IsBoxShown() may
    // still be true afterwards.
    void CloseBox() override;
    bool IsBoxShown() const override;
    bool IsOnLobbyScene() const override;
    bool IsOnBattleScene() const override;
    void EnableNextSceneActivation() override;
    bool IsResultDue() const override;
    void ChangeScene(int32_t sceneId) override;
    void ChangeToLobbyScene() override;
    void Logout() override;

    std::string GetUniqueAccount(LoginType loginType) const override;
    std::string GetDeviceUDID() const override;
    std::string GetIp() const override;
    std::string GetGameVersionString() const override;
    uint32_t GetGameVersionNum() const override;
    std::string GetActivityInfoUrl() const override;
    void Authorize(LoginType loginType, bool autoEnterLobby) override;

    void QuitVoiceRoom() override;
    void RemoveVoiceMemberGuid(int32_t memberId, uint64_t guid) override;

    void OnAdsReconnect() override;
    void HandleGetAdReward(bool isSuccess, int32_t diamonds, int32_t todaySeeAdCount) override;
};

} // namespace client
