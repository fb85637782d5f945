/*
 * Cuts separated text into numbers, strings, lists and maps. Pieces does the cutting, Piece picks
 * one by index, and TryParse turns a parser's exception into none, so that the loaders can log
 * what is wrong and go on with a default or without the entry. MySplit doesn't use these helpers:
 * it cuts a whole table line and throws when there are too many cells. GetSizeUrl borrows TryParse
 * to test the end of an address.
 */
#include "config/text/text_helper.h"

#include "core/log_util.h"
#include "core/math/my_factor.h"
#include "core/text.h"

#include <algorithm>

namespace client {

namespace {

// The pieces are views into originStr and last no longer than its text. Quotation marks are taken
// off the ends of the whole string, not off each piece.
std::vector<std::string_view> Pieces(std::string_view originStr, char splitChar) {
    return Text::Split(Text::Trim(originStr, "\""), splitChar);
}

std::optional<std::string_view> Piece(std::string_view originStr, char splitChar, int32_t valueIndex) {
    if (valueIndex < 0) {
        LogUtil::ErrorLog("TryGetValueByParseStr originStr: {0} error value index {1} is less than 0",
                          originStr, valueIndex);
        return std::nullopt;
    }
    std::vector<std::string_view> pieces = Pieces(originStr, splitChar);
    if (static_cast<size_t>(valueIndex) < pieces.size())
        return pieces[static_cast<size_t>(valueIndex)];
    LogUtil::ErrorLog(
        "TryGetValueByParseStr originStr: {0} error value index {1} is more than strValueArr.Length {2}",
        originStr, valueIndex, pieces.size());
    return std::nullopt;
}

// Catches std::runtime_error and what derives from it; other exceptions go on to the caller.
template <typename T>
std::optional<T> TryParse(T (*parse)(std::string_view), std::string_view text) {
    try {
        return parse(text);
    } catch (const std::runtime_error&) {
        return std::nullopt;
    }
}

template <typename T>
std::optional<T> ParsePiece(T (*parse)(std::string_view), std::string_view originStr, char splitChar,
                            int32_t valueIndex) {
    std::optional<std::string_view> piece = Piece(originStr, splitChar, valueIndex);
    // Piece has logged a bad index already, so a failure gives one message, not two.
    if (!piece)
        return std::nullopt;
    std::optional<T> value = TryParse(parse, *piece);
    if (!value)
        LogUtil::ErrorLog("TryParse originStr: {0} error value {1} is not right format", originStr, *piece);
    return value;
}

// Hands every entry with a good key to `read`, which gives none when the value is no good.
template <typename T, typename Read>
void LoadDict(std::string_view originStr, char splitChar, char idChar, OrderedMap<int32_t, T>& dict,
              Read read) {
    dict.Clear();
    std::vector<std::string_view> entries = Pieces(originStr, splitChar);
    for (size_t i = 0; i < entries.size(); ++i) {
        std::vector<std::string_view> parts = Text::Split(entries[i], idChar);
        // Entries without exactly one idChar are passed over without a message, so "1:10,,2:20"
        // loads two entries and "1:2:3" none.
        if (parts.size() != 2)
            continue;
        std::optional<int32_t> key = TryParse(Text::ToInt32, parts[0]);
        std::optional<T> value = key ? read(parts[1]) : std::nullopt;
        if (!value)
            LogUtil::ErrorLog("load str {0} index {1} {2} {3}", originStr, i, entries[i],
                              key ? "value error" : "id error");
        else if (!dict.Add(*key, std::move(*value)))
            LogUtil::ErrorLog("load str {0} index {1} add item error ,same key {2}", originStr, i, *key);
    }
}

} // namespace

int32_t TextHelper::TryGetIntValueByParseStr(std::string_view originStr, char splitChar, int32_t valueIndex) {
    // A -1 may also be the value itself; only the log tells it from a failure.
    return ParsePiece(Text::ToInt32, originStr, splitChar, valueIndex).value_or(-1);
}

std::string TextHelper::TryGetStrValueByParseStr(std::string_view originStr, char splitChar,
                                                 int32_t valueIndex) {
    return std::string(Piece(originStr, splitChar, valueIndex).value_or(""));
}

MyFactor TextHelper::TryGetMyFactorValueByParseStr(std::string_view originStr, char splitChar,
                                                   int32_t valueIndex) {
    return MyFactor(ParsePiece(Text::ToFloat, originStr, splitChar, valueIndex).value_or(0.0f));
}

void TextHelper::LoadIntArrayStr(std::string_view originStr, char splitChar, std::vector<int32_t>& list,
                                 int32_t defaultValue) {
    std::vector<std::string_view> pieces = Pieces(originStr, splitChar);
    for (size_t i = 0; i < pieces.size(); ++i) {
        std::optional<int32_t> value = TryParse(Text::ToInt32, pieces[i]);
        if (!value)
            LogUtil::ErrorLog("load str {0} faild change it to int array at index {1}", originStr, i);
        // Each piece adds one element, good or bad, so positions stay in step with the text:
        // "1,x,3" with a default of 0 adds 1, 0, 3.
        list.push_back(value.value_or(defaultValue));
    }
}

void TextHelper::LoadMyFactorArrayStr(std::string_view originStr, char splitChar, std::vector<MyFactor>& list,
                                      float defaultValue) {
    std::vector<std::string_view> pieces = Pieces(originStr, splitChar);
    for (size_t i = 0; i < pieces.size(); ++i) {
        std::optional<float> value = TryParse(Text::ToFloat, pieces[i]);
        if (!value)
            LogUtil::ErrorLog("load str {0} faild change it to float array at index {1}", originStr, i);
        list.push_back(MyFactor(value.value_or(defaultValue)));
    }
}

void TextHelper::LoadIntDictStr(std::string_view originStr, char splitChar, char idChar,
                                OrderedMap<int32_t, int32_t>& dict) {
    LoadDict(originStr, splitChar, idChar, dict,
             [](std::string_view value) { return TryParse(Text::ToInt32, value); });
}

void TextHelper::LoadStringDictStr(std::string_view originStr, char splitChar, char idChar,
                                   OrderedMap<int32_t, std::string>& dict) {
    // No value can fail here, so "value error" is never logged for a map of strings.
    LoadDict(originStr, splitChar, idChar, dict,
             [](std::string_view value) { return std::optional(std::string(value)); });
}

std::optional<ValueList> TextHelper::MySplit(std::string_view line, const std::vector<std::string>& types,
                                             std::string_view separator) {
    if (line.empty())
        return std::nullopt;
    ValueList cells(types.size());
    size_t column = 0;
    // `end` becomes npos at the last cell, which ends the loop; `at` then wraps to 0 but isn't
    // used again. Going on by 1 fits a separator of one character.
    for (size_t at = 0, end = 0; end != line.npos; at = end + 1, ++column) {
        // Checked before the cell is read, so types[column] stays in range. A separator behind the
        // last column counts too: two types and "a,b," cut at commas throw.
        if (column == types.size())
            throw ArgumentError("the line has more than " + std::to_string(types.size()) + " cells");
        end = line.find(separator, at);
        std::string_view cell = line.substr(at, end - at);
        // With the types string, int, string, "a,,c" cut at commas gives a, --, c.
        cells[column] = cell.empty() && !Text::IsSameIgnoringCase(types[column], "string") ? "--" : cell;
    }
    return cells;
}

void TextHelper::GetSizeUrl(std::string_view data, std::string& miniIcon, std::string& bigIcon,
                            int32_t miniSize, int32_t bigSize) {
    size_t slash = data.rfind('/');
    if (slash == data.npos || !TryParse(Text::ToInt32, data.substr(slash + 1)))
        return;
    // Copied before the icons are written, so `data` may view either of them. "a/b/96" with sizes
    // 46 and 132 gives "a/b/46" and "a/b/132".
    std::string prefix(data.substr(0, slash + 1));
    miniIcon = prefix + std::to_string(miniSize);
    bigIcon = prefix + std::to_string(bigSize);
}

} // namespace client
