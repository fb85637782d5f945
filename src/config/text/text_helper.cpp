/*
 * Finds the player's texts in the dictionary table and the launch tips file, masks forbidden words
 * and puts names together from their parts. SetCurLanguage decides which column or name list is
 * read, and it drops the launch tips, which are loaded again when next asked for. Dictionary texts
 * are looked up at each call, so they follow a change of language at once. The language, the tips
 * and the lately used name indices are static, so all callers share them.
 */
#include "config/text/text_helper.h"

#include "config/rows/name_part_id.h"
#include "config/tables/tab_name_filter.h"
#include "config/tables/tab_player_name.h"
#include "config/tables/tab_str_dictionary.h"
#include "config/tables/tab_str_filter.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "core/math/general_random.h"
#include "core/text.h"
#include "files/asset_bundle_file.h"
#include "files/file_helper.h"

#include <algorithm>

namespace client {

int32_t TextHelper::m_CurLanguage = 0;
std::string TextHelper::m_SpriteSuffix;
std::optional<OrderedMap<int32_t, std::string>> TextHelper::m_dicLaunchTipsData;
// Indices into the list of first parts, not names; GetRandomName fills and clears it.
std::vector<int32_t> TextHelper::m_RandomIndexList;

namespace {

bool IsChinese(int32_t language) {
    return language == 6 || language == 40 || language == 41;
}

// Goes on behind what it put in, so a `by` that holds `what` isn't replaced again. `what` must not
// be empty: it would be found at every place and the loop would not end.
void Replace(std::string& text, std::string_view what, std::string_view by) {
    for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + by.size()))
        text.replace(at, what.size(), by);
}

std::string MissingText(int32_t dicID) {
    return Text::Format("Invalid dicID {0} ERROR", dicID);
}

constexpr std::string_view LAUNCH_TIPS = "Prefab/Tips/LaunchTips.txt";

// Both parts of player names in the player's language.
struct NameParts {
    RowList<Tab_PlayerName> first, second;
    const char* between = "";
};

// Languages other than Chinese fall back to FIRST and SECOND when the table lacks ENGLISH_FIRST;
// those parts are joined without a space.
NameParts NamePartsIn(int32_t language) {
    if (!IsChinese(language))
        if (const auto first = TableManager::GetPlayerNameByID(NamePartId::ENGLISH_FIRST))
            return {first, TableManager::GetPlayerNameByID(NamePartId::ENGLISH_SECOND), " "};
    return {TableManager::GetPlayerNameByID(NamePartId::FIRST),
            TableManager::GetPlayerNameByID(NamePartId::SECOND)};
}

// An index outside the list takes the nearest end. The check for an empty list comes first, since
// clamp needs an upper bound, here Size() - 1, that isn't below 0.
std::string NameOf(RowList<Tab_PlayerName> parts, int32_t index) {
    return parts ? parts[static_cast<size_t>(std::clamp<int64_t>(index, 0, parts.Size() - 1))]->FirstName
                 : "";
}

} // namespace

void TextHelper::SetCurLanguage(int32_t language) {
    m_CurLanguage = language;
    m_SpriteSuffix = IsChinese(language) ? "" : "_en";
    m_dicLaunchTipsData.reset(); // to be read in the new language
}

std::string TextHelper::GetLanguageString(const Tab_StrDictionary* row) {
    if (row)
        return IsChinese(m_CurLanguage) ? row->StrDictionary : row->EnDictionary;
    LogUtil::ErrorLog("load language string error!");
    return "";
}

std::string TextHelper::GetStrDicByID(int32_t dicID) {
    const Tab_StrDictionary* row = TableManager::GetStrDictionaryByID(dicID, 0);
    if (!row)
        return MissingText(dicID);
    // The text isn't formatted here, so braces in it stay as they stand.
    std::string text = GetLanguageString(row);
    Replace(text, "#r", "\n");
    return text;
}

// Names may run the other way than the sentence that they stand in.
std::string TextHelper::GetStrDicByID(int32_t dicID, Args args) {
    const Tab_StrDictionary* row = TableManager::GetStrDictionaryByID(dicID, 0);
    if (!row)
        return MissingText(dicID);
    ValueList isolated(args.begin(), args.end());
    for (Value& value : isolated)
        if (value.Is<std::string>())
            value = Text::Isolate(value.Get<std::string>());
    std::string text = Text::FormatArgs(GetLanguageString(row), isolated);
    // Done after formatting, so a "#r" inside an argument becomes a line break too.
    Replace(text, "#r", "\n");
    return text;
}

std::optional<std::string> TextHelper::GetLaunchTipByID(int32_t id) {
    // A failed load leaves the data unset, so the next call tries again.
    if (!m_dicLaunchTipsData)
        m_dicLaunchTipsData = InitLaunchTipsData();
    const std::string* tip = m_dicLaunchTipsData ? m_dicLaunchTipsData->Find(id) : nullptr;
    return tip ? std::optional(*tip) : std::nullopt;
}

std::optional<OrderedMap<int32_t, std::string>> TextHelper::InitLaunchTipsData() {
    // They show before anything is unpacked or updated, so they are built in.
    std::string path = std::string(BUILT_IN_FOLDER) + "/" + BundleNameOf(LAUNCH_TIPS);
    std::optional<std::string> bytes =
        FileHelper::ReadFileBytes(FileHelper::GetInnerFileLoadPath(path, true), true);
    if (!bytes) {
        LogUtil::ErrorLog("update tip load error");
        return std::nullopt;
    }
    AssetBundleFile bundle(std::move(*bytes));
    const AssetBundleFile::Entry* file = bundle.Find(LAUNCH_TIPS);
    OrderedMap<int32_t, std::string> tips;
    // Cell 1 holds the Chinese tip and cell 2 the English one.
    size_t column = IsChinese(m_CurLanguage) ? 1 : 2;
    int32_t id = 0;
    for (std::string_view line : Text::Split(file ? file->bytes : "", '\n')) {
        std::vector<std::string_view> cells = Text::Split(line, '\t');
        if (column < cells.size())
            tips.Add(id, std::string(cells[column]));
        else
            LogUtil::ErrorLog("update tip error: row data format error");
        // Counted for bad lines too, so that an id stays the line's number from 0.
        ++id;
    }
    return tips;
}

std::optional<std::string> TextHelper::GetStrFilter(std::string_view text, int32_t type) {
    if (type != 0 && type != 1)
        return std::nullopt;
    for (auto [id, rows] : TableManager::GetStrFilter()) {
        const std::string& word = rows[0]->SzString;
        if (!word.empty() && text.find(word) != text.npos && rows[0]->GetTypebyIndex(type))
            return word;
    }
    return std::nullopt;
}

std::string TextHelper::GetFilterString(std::string text) {
    for (auto [id, rows] : TableManager::GetNameFilter()) {
        const std::string& word = rows[0]->Name;
        // Later words search the text as already masked: with "bad" before "badword" in the table,
        // "badword" becomes "***word".
        if (!word.empty() && text.find(word) != text.npos)
            Replace(text, word, GetReplaceFilterStr(static_cast<int32_t>(Text::Length(word))));
    }
    return text;
}

std::string TextHelper::GetReplaceFilterStr(int32_t count) {
    return std::string(static_cast<size_t>(std::max(count, 0)), '*');
}

std::string TextHelper::GetRandomName() {
    constexpr size_t REMEMBERED = 9;
    const auto [first, second, between] = NamePartsIn(m_CurLanguage);
    std::vector<int32_t>& used = m_RandomIndexList;
    // Leaves a first part unused, so that the loop below can end: with 4 parts the list is cleared
    // at 4 indices, with 50 at 9. Without parts it is cleared each time and the loop runs once.
    if (used.size() >= std::min(REMEMBERED, first.Size()))
        used.clear();
    int32_t index = 0;
    do {
        index = GeneralRandom::Range(0, static_cast<int32_t>(first.Size()));
    } while (std::find(used.begin(), used.end(), index) != used.end());
    used.push_back(index);
    return NameOf(first, index) + between +
           NameOf(second, GeneralRandom::Range(0, static_cast<int32_t>(second.Size())));
}

std::string TextHelper::GetFreeName(const std::function<bool(const std::string&)>& isTaken) {
    constexpr int32_t TRIES = 100; // there may be more bots than names
    std::string name = GetRandomName();
    // The first name and up to 100 more are drawn; the last of these isn't checked, so it may be
    // taken.
    for (int32_t i = 0; i < TRIES && isTaken(name); ++i)
        name = GetRandomName();
    return name;
}

std::string TextHelper::GetName(int32_t index) {
    const auto [first, second, between] = NamePartsIn(m_CurLanguage);
    // One index serves both lists, each clamped on its own: index 4 with 5 first and 3 second
    // parts takes first[4] and second[2].
    return NameOf(first, index) + between + NameOf(second, index);
}

} // namespace client
