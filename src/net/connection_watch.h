#pragma once

#include <cstdint>

namespace client {

// Tells by the handshake and by whatever comes whether a server is still there, and by the pings how fast it
// answers. Times are milliseconds of TimeUtility.
class ConnectionWatch {
public:
    struct Limits {
        int64_t pingInterval;
        int64_t silence = INT64_MAX;
        int64_t shakeHandTimeout = INT64_MAX;
    };
    constexpr explicit ConnectionWatch(Limits limits) : m_Limits(limits) {}

    void OnConnected(int64_t now);
    void OnShakeHandsRet() { m_WaitShakeHands = false; }
    void OnSignOfLife(int64_t now) { m_LastSignOfLife = now; }
    bool IsTimedOut(int64_t now) const;

    bool IsPingDue(int64_t now) const {
        return m_LastPingTime == 0 || now - m_LastPingTime >= m_Limits.pingInterval;
    }
    void OnPing(int64_t now) { m_LastPingTime = now; }
    void OnPong(int64_t time, int64_t sendPingTime);

    int64_t AverageRoundtripTime() const { return m_AverageRoundtripTime; } // 0 before the first pong
    void ForgetRoundtripTime() { m_AverageRoundtripTime = 0; }

private:
    Limits m_Limits;
    bool m_WaitShakeHands = false;
    int64_t m_LastShakeHandsTime = 0;
    int64_t m_LastPingTime = 0; // 0 before the first
    int64_t m_LastSignOfLife = 0;
    int64_t m_AverageRoundtripTime = 0;
};

} // namespace client
