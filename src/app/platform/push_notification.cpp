/*
 * Turns reminders into local notifications: each news text comes with a packed date and a repeat
 * type, from the config table or from a list that servers fill. Both sources end in Schedule,
 * which asks FirstTime for the next due moment and hands it to the platform, or drops the reminder
 * if there is none.
 */
#include "app/platform/push_notification.h"

#include "app/platform/platform.h"
#include "config/tables/tab_push_notification.h"
#include "config/tables/table_manager.h"

#include <ctime>

namespace client {

namespace {

std::tm LocalNow() {
    const time_t now = static_cast<time_t>(Clock::UnixMilliseconds() / 1000);
    std::tm local{};
    localtime_r(&now, &local);
    return local;
}

} // namespace

void PushNotification::AddPushNotificationInfo(const std::string& news, int32_t date, int32_t repeatType) {
    s_PushNotificationInfoList.push_back({news, date, repeatType});
}

void PushNotification::NotificationMessageFromServer() {
    for (const SPushNotificationInfo& info : s_PushNotificationInfoList)
        Schedule(info.m_szNews, info.m_nData, info.m_nRepeatType);
}

void PushNotification::NotificationMessageFromClient() {
    for (const auto& [id, rows] : TableManager::GetPushNotification())
        Schedule(rows[0]->News, rows[0]->Date, rows[0]->Repeat);
}

std::optional<CalendarTime> PushNotification::FirstTime(int32_t date, int32_t repeatType) {
    const int64_t now = Clock::UnixMilliseconds() / 1000;
    std::tm time = LocalNow();
    time.tm_min = date % 100;
    time.tm_hour = date / 100 % 100;
    time.tm_sec = 0;
    // Minus one lets mktime decide whether summer time holds on the target day, which may differ
    // from today.
    time.tm_isdst = -1;
    const auto type = static_cast<RepeatType>(repeatType);
    if (type == RepeatType::ONCE) {
        // 12241830 gives month 11 (counted from 0), day 24, 18:30; the year stays the current one.
        time.tm_mon = date / 1000000 - 1;
        time.tm_mday = date / 10000 % 100;
    } else if (type == RepeatType::WEEKLY) {
        // For 31930 on a Friday, (3 - 5 + 7) % 7 is 5 days ahead, the next Wednesday. On the day
        // itself it adds 0, and the check below moves a past hour on by a week.
        time.tm_mday += (date / 10000 % 100 - time.tm_wday + 7) % 7;
    } else if (type != RepeatType::DAILY) {
        return std::nullopt;
    }
    int64_t first = mktime(&time);
    if (first <= now) {
        if (type == RepeatType::ONCE)
            return std::nullopt;
        time.tm_mday += type == RepeatType::DAILY ? 1 : 7;
        // The first mktime has filled this in, so it must be undecided again for the new day.
        time.tm_isdst = -1;
        first = mktime(&time);
    }
    return Clock::ToLocalTime(first * 1000);
}

void PushNotification::Schedule(const std::string& news, int32_t date, int32_t repeatType) {
    if (const std::optional<CalendarTime> first = FirstTime(date, repeatType))
        Platform::Instance().ScheduleNotification(news, *first);
}

} // namespace client
