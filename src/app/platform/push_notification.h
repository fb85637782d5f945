#pragma once

#include "core/clock.h"

#include <optional>
#include <string>
#include <vector>

namespace client {

// What can remind a player of the game while it rests: rows of a table, and what servers add.
class PushNotification {
public:
    enum class RepeatType : int32_t { ONCE = 0, DAILY = 1, WEEKLY = 2 };

    static void AddPushNotificationInfo(const std::string& news, int32_t date, int32_t repeatType);
    static void CleanUpServerNotification() { s_PushNotificationInfoList.clear(); }

    // When the client rests or ends: each is due from its first time on.
    static void NotificationMessageFromServer();
    static void NotificationMessageFromClient();
    static void CleanUpClientNotification() {} // when it comes back

    // The date holds pairs of digits: MMDDhhmm, hhmm, or the weekday (0 is Sunday) and hhmm. None once it is
    // past, or for another type.
    static std::optional<CalendarTime> FirstTime(int32_t date, int32_t repeatType);

private:
    struct SPushNotificationInfo {
        std::string m_szNews;
        int32_t m_nData;
        int32_t m_nRepeatType;
    };
    static void Schedule(const std::string& news, int32_t date, int32_t repeatType);

    static inline std::vector<SPushNotificationInfo> s_PushNotificationInfoList;
};

} // namespace client
