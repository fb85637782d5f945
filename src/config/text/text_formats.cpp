/*
 * Measures and cuts text by display width, reads colour codes, and writes numbers, times and sizes
 * as text. The functions keep no state of their own. Wording that depends on the language comes
 * from GetStrDicByID with a TextId, while clock times and sizes have fixed patterns here.
 */
#include "config/text/text_helper.h"

#include "config/rows/text_id.h"
#include "core/text.h"
#include "core/time_util.h"

namespace client {

namespace {

// Counts UTF-16 units, so a character that needs a surrogate pair is four wide.
int32_t Width(char16_t unit) {
    return unit > 127 ? 2 : 1;
}

// Division drops the rest: 1239999 is written with 123. Numbers below `from`, negative ones
// included, are written in full.
std::string LargeNumber(int32_t num, int32_t from) {
    return num < from ? std::to_string(num) : TextHelper::GetStrDicByID(TextId::TEN_THOUSANDS, num / 10000);
}

} // namespace

int32_t TextHelper::GetStrCharNum(std::string_view text) {
    int32_t width = 0;
    for (char16_t unit : Text::ToUtf16(text))
        width += Width(unit);
    return width;
}

int32_t TextHelper::GetStrTextNum(std::string_view text) {
    return (GetStrCharNum(text) + 1) / 2;
}

std::string TextHelper::GetStrTextWithNum(std::string_view text, int32_t num) {
    std::u16string units = Text::ToUtf16(text);
    // 64 bits, as twice a large num overflows an int32_t.
    int64_t width = 0, limit = int64_t{num} * 2;
    for (size_t i = 0; i < units.size(); ++i) {
        width += Width(units[i]);
        // For num 2 the limit is 4: two wide characters stay whole, but "abcd" becomes "abc", even
        // though nothing follows. A num of 0 or less gives an empty text.
        if (width >= limit)
            return Text::Cut(text, 0, width == limit && Width(units[i]) == 2 ? i + 1 : i);
    }
    return std::string(text);
}

Color TextHelper::GetColorByString(std::string_view code) {
    if (code.size() == 8 && code[0] == '[' && code[7] == ']')
        code = code.substr(1, 6);
    if (Text::Length(code) != 6)
        return {0, 0, 0, 1};
    auto channel = [&](size_t at) {
        // "ff8000" gives 1, 128 / 255 and 0.
        return static_cast<float>(Text::ToInt32Hex(code.substr(at, 2))) / 255.0f;
    };
    return {channel(0), channel(2), channel(4), 1};
}

std::string TextHelper::GetFormatTimeHHMMSS(int32_t seconds) {
    seconds = std::max(seconds, 0);
    // Hours aren't wrapped into days: 90061 gives "25:01:01".
    return Text::Format("{0,2:D2}:{1,2:D2}:{2,2:D2}", seconds / 3600, seconds % 3600 / 60, seconds % 60);
}

std::string TextHelper::GetFromatTimeMMSS(int32_t seconds) {
    seconds = std::max(seconds, 0);
    // Minutes run past 59: 3725 gives "62:05".
    return Text::Format("{0,2:D2}:{1,2:D2}", seconds / 60, seconds % 60);
}

std::string TextHelper::GetReleaseTimeLiftHour(int32_t seconds) {
    int32_t days = seconds / 86400;
    // 93600 seconds are 26 hours, so 1 day and 2 hours.
    int32_t hours = seconds / 3600 - days * 24;
    return days == 0 && hours == 0 ? GetStrDicByID(TextId::UNDER_AN_HOUR)
                                   : GetStrDicByID(TextId::DAYS_AND_HOURS, days, hours);
}

std::string TextHelper::GetStrAnsiDateTime(int32_t seconds) {
    return TimeUtil::Format(TimeUtil::GetAnsiDateTime(seconds), GetStrDicByID(TextId::DATE_AND_TIME));
}

std::string TextHelper::GetStrWord2Time(int64_t word) {
    // 2405171230 gives 2024, 5 and 17; the hour and minute are dropped.
    int64_t year = word / 100000000 + 2000, month = word / 1000000 % 100;
    return GetStrDicByID(TextId::DATE, year, month, word / 10000 % 100);
}

std::string TextHelper::ConvertLargeNumToString(int32_t num) {
    return LargeNumber(num, 1000000);
}
std::string TextHelper::ConvertLargeNumToString_10w(int32_t num) {
    return LargeNumber(num, 100000);
}

std::string TextHelper::GetFileSizeStr(int64_t num) {
    if (num >= 1048576)
        return Text::Format("{0:N2}MB", static_cast<float>(num) / 1048576.0f);
    if (num >= 1024)
        return Text::Format("{0:N2}KB", static_cast<float>(num) / 1024.0f);
    return Text::Format("{0}B", num);
}

std::string TextHelper::GetDownloadSpeedStr(float num) {
    if (num >= 1048576)
        return Text::Format("{0:N2}MB/s", num / 1048576);
    if (num >= 1024)
        return Text::Format("{0:N2}KB/s", num / 1024);
    return Text::Format("{0}B/s", num);
}

} // namespace client
