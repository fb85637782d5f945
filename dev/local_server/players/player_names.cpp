#include "local_server/players/player_names.h"

#include "config/text/text_helper.h"
#include "core/define/tip_type.h"
#include "core/text.h"
#include "local_server/players/player_store.h"
#include "local_server/players/shown_letters.h"

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <utf8proc.h>

namespace client {

namespace {

std::u32string LettersOf(std::string_view name) { // which is well formed
    std::u32string letters;
    for (size_t at = 0; at < name.size();) {
        utf8proc_int32_t letter = 0;
        at += static_cast<size_t>(utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(&name[at]),
                                                   static_cast<utf8proc_ssize_t>(name.size() - at), &letter));
        letters += static_cast<char32_t>(letter);
    }
    return letters;
}

// Blanks other than the common one, what joins, turns or hides letters, what stands for lost ones, and a note
// without a head.
bool IsUnseen(char32_t letter) {
    const utf8proc_property_t& property = *utf8proc_get_property(static_cast<utf8proc_int32_t>(letter));
    switch (property.category) {
    case UTF8PROC_CATEGORY_CC:
    case UTF8PROC_CATEGORY_CF:
    case UTF8PROC_CATEGORY_ZL:
    case UTF8PROC_CATEGORY_ZP:
        return true;
    case UTF8PROC_CATEGORY_ZS:
        return letter != ' ';
    default:
        return property.ignorable || letter == 0xfffc || letter == 0xfffd || letter == 0x1d159;
    }
}

// Persian, Hindi and emoji are written with them: they only say how the letters beside them look.
bool IsShaping(char32_t letter) {
    constexpr char32_t APART = 0x200c, JOINED = 0x200d, IN_COLOUR = 0xfe0f;
    return letter == APART || letter == JOINED || letter == IN_COLOUR;
}

// It would sit on whatever stands before the name.
bool IsMark(char32_t letter) {
    const utf8proc_category_t category = utf8proc_category(static_cast<utf8proc_int32_t>(letter));
    return category == UTF8PROC_CATEGORY_MN || category == UTF8PROC_CATEGORY_MC ||
           category == UTF8PROC_CATEGORY_ME;
}

// "[-]" or "[ff0000]", which colour what follows wherever the name shows, or "#r", which ends the line.
bool HasCode(std::string_view name) {
    for (size_t at = name.find('['); at != name.npos; at = name.find('[', at + 1)) {
        const size_t end = name.find(']', at);
        const std::string_view code = name.substr(at + 1, end == name.npos ? 0 : end - at - 1);
        if (code == "-" ||
            (code.size() == 6 && code.find_first_not_of("0123456789abcdefABCDEF") == code.npos))
            return true;
    }
    return name.find("#r") != name.npos;
}

// Each group's letters have pictures in common, the Arabic ones perhaps only in the middle of a word. The
// first one stands for all.
constexpr std::u32string_view ALIKE = U"~〜\u2053 '‘’‛ʻʼʽ′ \"“”‟ "
                                      U"يىیٮ كک هھہە ةۃ ۀۂ نںࢽ فڡڢڧٯࢻࢼ ػݿ ؼڮݤ ٹڻ ٻې پݒڽ چݘ ڤڨ ڥݡ ڬݢ ڭݣ ݔݧࢩ "
                                      U"-\u2010 /\u2215 :\ua789 —\u2015 ·\u22c5\u2219 ÐĐƉ əǝ õỡ ớờ "
                                      U"І\u04c0\u04cf ѲӨ ѳө க௧ எ௭";

// Malayalam's endings: one letter now, and once two.
constexpr std::string_view ENDINGS[][2] = {{"ൺ", "ണ്"}, {"ൻ", "ന്"}, {"ർ", "ര്"},
                                           {"ൽ", "ല്"}, {"ൾ", "ള്"}, {"ൿ", "ക്"}};

utf8proc_int32_t FirstAlike(utf8proc_int32_t letter, void*) {
    constexpr utf8proc_int32_t ARABIC_ZERO = 0x660, ARABIC_NINE = 0x669, PERSIAN_ZERO = 0x6f0;
    constexpr utf8proc_int32_t THAI_RING = 0xe4d, LAO_RING = 0xecd, RING = 0x30a;
    if (letter == THAI_RING || letter == LAO_RING)
        return RING; // which has one place among other marks, however they were written
    if (letter >= ARABIC_ZERO && letter <= ARABIC_NINE)
        return letter - ARABIC_ZERO + PERSIAN_ZERO;
    const size_t at = letter == ' ' ? ALIKE.npos : ALIKE.find(static_cast<char32_t>(letter));
    return at == ALIKE.npos ? letter : static_cast<utf8proc_int32_t>(ALIKE[ALIKE.rfind(U' ', at) + 1]);
}

std::string Map(const std::string& name, int options, utf8proc_custom_func change) {
    utf8proc_uint8_t* letters = nullptr;
    const utf8proc_ssize_t length = utf8proc_map_custom(
        reinterpret_cast<const utf8proc_uint8_t*>(name.data()), static_cast<utf8proc_ssize_t>(name.size()),
        &letters, static_cast<utf8proc_option_t>(UTF8PROC_STABLE | UTF8PROC_COMPOSE | options), change,
        nullptr);
    const std::unique_ptr<utf8proc_uint8_t, decltype(&std::free)> owner(letters, &std::free);
    return length < 0 ? name
                      : std::string(letters, letters + length); // malformed ones only look like themselves
}

// Letters that are written in several ways become one of them.
std::string Fold(const std::string& name, int options) {
    std::string plain = Map(name, UTF8PROC_COMPAT | UTF8PROC_IGNORE | options, nullptr);
    for (const auto& [letter, before] : ENDINGS)
        for (size_t at; (at = plain.find(letter)) != plain.npos;)
            plain.replace(at, letter.size(), before);
    return Map(plain, 0, &FirstAlike);
}

} // namespace

std::string PlainName(const std::string& name) {
    std::string plain(Text::Trim(name));
    plain.erase(std::ranges::unique(plain, [](char a, char b) { return a == ' ' && b == ' '; }).begin(),
                plain.end());
    return plain;
}

std::string LookOf(const std::string& name) {
    const std::string plain = PlainName(name);
    return std::ranges::all_of(plain, [](char c) { return (c & 0x80) == 0; }) ? plain : Fold(plain, 0);
}

std::string SoughtName(const std::string& name) {
    return Fold(PlainName(name), UTF8PROC_CASEFOLD | UTF8PROC_STRIPMARK);
}

NameVerdict JudgeName(PlayerStore& players, const std::string& name, const Player* owner) {
    constexpr size_t LONGEST = 14;
    if (!Text::IsWellFormed(name))
        return NameVerdict::FORBIDDEN;
    std::u32string letters = LettersOf(name);
    if (letters.empty() || letters.size() > LONGEST)
        return NameVerdict::WRONG_LENGTH;
    const std::string look = LookOf(name);
    if (HasCode(name) || name != PlainName(name) || TextHelper::GetFilterString(look) != look ||
        TextHelper::GetStrFilter(look, static_cast<int32_t>(StrfilterType::STRFILTER_NAME)) ||
        IsUnseen(letters.front()) || IsMark(letters.front()))
        return NameVerdict::FORBIDDEN;
    std::erase_if(letters, &IsShaping);
    if (std::ranges::any_of(letters, &IsUnseen) || !std::ranges::all_of(letters, &IsLetterShown))
        return NameVerdict::FORBIDDEN;
    return players.FindByName(name, owner) ? NameVerdict::TAKEN : NameVerdict::GOOD;
}

} // namespace client
