/*
 * Compares the times the caller passes in with those of the last events, and smooths the round
 * trip over the pongs.
 */
#include "net/connection_watch.h"

#include "core/ombrevin/log_system.h"

namespace client {

void ConnectionWatch::OnConnected(int64_t now) {
    m_WaitShakeHands = true;
    m_LastShakeHandsTime = now;
    // Makes a ping due at once on the new connection.
    m_LastPingTime = 0;
    m_LastSignOfLife = now;
}

bool ConnectionWatch::IsTimedOut(int64_t now) const {
    return (m_WaitShakeHands && now - m_LastShakeHandsTime >= m_Limits.shakeHandTimeout) ||
           now - m_LastSignOfLife > m_Limits.silence;
}

void ConnectionWatch::OnPong(int64_t time, int64_t sendPingTime) {
    if (time < sendPingTime)
        return;
    const int64_t sample = time - sendPingTime;
    // The first sample is taken whole. After that an average of 100 and a sample of 200 give 60 +
    // 70 = 130.
    if (m_AverageRoundtripTime == 0)
        m_AverageRoundtripTime = sample;
    else
        m_AverageRoundtripTime = static_cast<int64_t>(static_cast<float>(sample) * 0.3f +
                                                      static_cast<float>(m_AverageRoundtripTime) * 0.7f);
    Ombrevin::LogSystem::Info("RoundtripTime:{0} AverageRoundtripTime:{1}", sample, m_AverageRoundtripTime);
}

} // namespace client
