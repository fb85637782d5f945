#pragma once

#include "app/platform/platform.h"
#include "core/singleton.h"

namespace client {

// Shows adverts that are rewarded, and claims the reward of those that were watched to their end. Main thread
// only.
class AdsManager {
public:
    static AdsManager& Instance() { return *Singleton<AdsManager>::GetInstance(); }

    void Init() { m_bMsgCache = false; }
    void ShowAd();
    void HandleShowResult(AdResult result); // the platform's answer
    void OnReconnect();                     // the player is in the lobby again
    void HandleGetAdReward(bool success, int32_t diamond, int32_t todaySeeAdCount);

private:
    static void Claim();

    bool m_bMsgCache = false; // a claim waits for the connection
};

} // namespace client
