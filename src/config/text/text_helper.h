#pragma once

#include "core/math/float_types.h"
#include "core/ordered_map.h"
#include "core/value.h"

#include <functional>
#include <optional>

namespace client {

struct MyFactor;
struct Tab_StrDictionary;

// Texts in the player's language, and the small formats and parsers that tables, settings and screens share.
class TextHelper {
public:
    // Languages are the system's numbers: 6, 40 and 41 are Chinese, all others read English texts.
    static int32_t CurLanguage() { return m_CurLanguage; }
    static void SetCurLanguage(int32_t language);
    static const std::string& SpriteSuffix() { return m_SpriteSuffix; } // of pictures made for the language

    static std::string GetLanguageString(const Tab_StrDictionary* row);
    // "#r" in a text is a line break. Without the text: "Invalid dicID 5 ERROR".
    static std::string GetStrDicByID(int32_t dicID);
    static std::string GetStrDicByID(int32_t dicID, Args args); // throws FormatError for a malformed text
    template <typename... T>
        requires(sizeof...(T) > 0 && !(std::is_convertible_v<const T&, Args> || ...))
    static std::string GetStrDicByID(int32_t dicID, const T&... args) {
        const Value values[] = {Value(args)...};
        return GetStrDicByID(dicID, Args(values));
    }

    // The tips shown while the client starts, by their line in the file.
    static std::optional<std::string> GetLaunchTipByID(int32_t id);
    static std::optional<OrderedMap<int32_t, std::string>> InitLaunchTipsData();

    // The first forbidden word in the text, if any; `type` is a StrfilterType.
    static std::optional<std::string> GetStrFilter(std::string_view text, int32_t type);
    static std::string GetFilterString(std::string text); // forbidden words as "***"
    static std::string GetReplaceFilterStr(int32_t count);

    // Names for bots, from a source of chance that is not the battle's.
    static std::string GetRandomName();
    static std::string GetFreeName(const std::function<bool(const std::string& name)>& isTaken);
    static std::string GetName(int32_t index);

    // Text with separators, as in table cells and settings; quotation marks around it don't count. What can't
    // be read is logged and gives -1, "" or 0.
    static int32_t TryGetIntValueByParseStr(std::string_view originStr, char splitChar, int32_t valueIndex);
    static std::string TryGetStrValueByParseStr(std::string_view originStr, char splitChar,
                                                int32_t valueIndex);
    static MyFactor TryGetMyFactorValueByParseStr(std::string_view originStr, char splitChar,
                                                  int32_t valueIndex);
    // Append; `defaultValue` stands in for what can't be read.
    static void LoadIntArrayStr(std::string_view originStr, char splitChar, std::vector<int32_t>& list,
                                int32_t defaultValue);
    static void LoadMyFactorArrayStr(std::string_view originStr, char splitChar, std::vector<MyFactor>& list,
                                     float defaultValue);
    // Refill the map from "1:10,2:20"; the first of equal keys counts.
    static void LoadIntDictStr(std::string_view originStr, char splitChar, char idChar,
                               OrderedMap<int32_t, int32_t>& dict);
    static void LoadStringDictStr(std::string_view originStr, char splitChar, char idChar,
                                  OrderedMap<int32_t, std::string>& dict);
    // One cell for each column; cells past the line's end are none, empty ones "--" unless the type is
    // "string". None for an empty line; throws ArgumentError for one with too many cells.
    static std::optional<ValueList> MySplit(std::string_view line, const std::vector<std::string>& types,
                                            std::string_view separator);
    // Changes nothing unless the address ends in a number, which stands for the picture's size.
    static void GetSizeUrl(std::string_view data, std::string& miniIcon, std::string& bigIcon,
                           int32_t miniSize, int32_t bigSize);

    // Widths: characters above 127 are two wide.
    static int32_t GetStrCharNum(std::string_view text);
    static int32_t GetStrTextNum(std::string_view text); // in wide characters, rounded up
    // Cut to `num` wide characters. A narrow character that would just fill them is cut off, too.
    static std::string GetStrTextWithNum(std::string_view text, int32_t num);

    // "ff0000" or "[ff0000]"; black for another length, FormatError for other letters.
    static Color GetColorByString(std::string_view code);

    static std::string GetFormatTimeHHMMSS(int32_t seconds);
    static std::string GetFromatTimeMMSS(int32_t seconds);
    static std::string GetReleaseTimeLiftHour(int32_t seconds);  // days and hours left
    static std::string GetStrAnsiDateTime(int32_t seconds);      // the local date of a Unix time
    static std::string GetStrWord2Time(int64_t word);            // a date written as YYMMDDhhmm
    static std::string ConvertLargeNumToString(int32_t num);     // from a million on in ten thousands
    static std::string ConvertLargeNumToString_10w(int32_t num); // the same from a hundred thousand on
    static std::string GetFileSizeStr(int64_t num);
    static std::string GetDownloadSpeedStr(float num);

private:
    static int32_t m_CurLanguage;
    static std::string m_SpriteSuffix;
    static std::optional<OrderedMap<int32_t, std::string>> m_dicLaunchTipsData;
    static std::vector<int32_t> m_RandomIndexList; // first names given out lately
};

} // namespace client
