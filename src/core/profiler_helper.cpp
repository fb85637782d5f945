#include "core/profiler_helper.h"

#include "core/clock.h"
#include "core/game_setting.h"
#include "core/log_util.h"

#include <unordered_map>

namespace client {

namespace {

struct ProfileData {
    float BeginTime = Clock::RealtimeSinceStartup();
    int32_t FrameCount = Clock::FrameCount();
};

float m_StartWatchTime = 0; // the start of the process

std::unordered_map<std::string, ProfileData>& OpenLines() {
    static std::unordered_map<std::string, ProfileData> m_ProfileDataDic;
    return m_ProfileDataDic;
}

} // namespace

void ProfilerHelper::StartWatch() {
    m_StartWatchTime = Clock::RealtimeSinceStartup();
}

bool ProfilerHelper::IsElapsedTimeOverLimit() {
    return c_OpenElapsedTimeLimit &&
           Clock::RealtimeSinceStartup() - m_StartWatchTime >= GameSetting::ElapsedLimitTime;
}

void ProfilerHelper::BeginLine(const std::string& strName, const std::string& info) {
    ProfileData data;
    OpenLines()[strName] = data;
    LogUtil::DebugLog("BeginLogProfiler 【{0}】 CurTime:{1} CurFrameCount:{2} Info:{3}", strName,
                      data.BeginTime, data.FrameCount, info);
}

void ProfilerHelper::EndLine(const std::string& strName, const std::string& info) {
    auto line = OpenLines().find(strName);
    if (line == OpenLines().end()) {
        LogUtil::DebugLog("EndLogProfiler 【{0}】 Invalid For Not BeginLogProfiler Before!", strName);
        return;
    }
    ProfileData now;
    LogUtil::DebugLog("EndLogProfiler 【{0}】 CostTime:{1} CostFrameCount:{2} Info:{3}", strName,
                      now.BeginTime - line->second.BeginTime, now.FrameCount - line->second.FrameCount, info);
    OpenLines().erase(line);
}

} // namespace client
