/*
 * Takes a rewarded advert from the request to the reward. ShowAd asks the platform for a video and
 * tells the interface by an event whether one is shown. The platform's answer comes to
 * HandleShowResult, which claims the reward for a video that was finished, and HandleGetAdReward
 * passes on what the lobby server decided. A claim made while no message can be sent waits in
 * m_bMsgCache until OnReconnect.
 */
#include "app/platform/ads_manager.h"

#include "config/rows/text_id.h"
#include "core/log_util.h"
#include "engine/scene/coroutine_helper.h"
#include "event/event_define.h"
#include "event/game_event_dispatch.h"
#include "lobby/user_game_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/lobby/lobby_network_system.h"

namespace client {

namespace {

constexpr const char* PLACEMENT = "rewardedVideo";

Routine TellThatOneIsShown() {
    // The wait lets ShowAd return to its caller before the count changes and the listeners hear of
    // it.
    co_await FrameEnd();
    UserGameData::Instance().AddSeeAdCount();
    GameEventDispatch::DispatchEventToL(CLEventDefine::UI_Update_Ad_Button, Value());
}

Routine TellThatThereIsNone() {
    co_await FrameEnd();
    GameEventDispatch::DispatchEventToL(CLEventDefine::UI_Ads_Over, TextId::NO_ADVERT, 0, true);
}

} // namespace

void AdsManager::ShowAd() {
    if (!Platform::Instance().IsAdReady())
        return CoroutineHelper::StartCoroutine(TellThatThereIsNone());
    Platform::Instance().ShowAd(PLACEMENT);
    CoroutineHelper::StartCoroutine(TellThatOneIsShown());
}

void AdsManager::HandleShowResult(AdResult result) {
    if (result != AdResult::FINISHED)
        return LogUtil::DebugLog(result == AdResult::SKIPPED ? "video skipped" : "video failed");
    LogUtil::DebugLog("video complete");
    if (LobbyNetworkSystem::Instance().CanSendMessage())
        Claim();
    else
        m_bMsgCache = true;
}

void AdsManager::OnReconnect() {
    // The flag is cleared as it is read, so a claim that waited goes out once, however often the
    // player reconnects afterwards.
    if (std::exchange(m_bMsgCache, false))
        Claim();
}

void AdsManager::Claim() {
    LogUtil::DebugLog("send get ad reward");
    LobbyMsgSender::SendGetAdReward();
}

void AdsManager::HandleGetAdReward(bool success, int32_t diamond, int32_t todaySeeAdCount) {
    LogUtil::DebugLog("handle get ad reward {0} diamond {1} todaySeeAdCount {2}", success, diamond,
                      todaySeeAdCount);
    // Stored before the event goes out, so that a listener that reads the count finds the
    // server's.
    UserGameData::Instance().TodaySeeAdCount = todaySeeAdCount;
    // A refusal carries 0 diamonds, whatever number came with it.
    GameEventDispatch::DispatchEventToL(CLEventDefine::UI_Ads_Over,
                                        success ? TextId::REWARD_GRANTED : TextId::REWARD_REFUSED,
                                        success ? diamond : 0);
}

} // namespace client
