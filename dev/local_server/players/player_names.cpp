#include "local_server/players/player_names.h"

#include "config/text/text_helper.h"
#include "core/define/tip_type.h"
#include "core/text.h"
#include "local_server/players/player_store.h"
#include "local_server/players/shown_letters.h"

#include <algorithm>

namespace client {

namespace {

// Controls, blanks other than the common one, and what joins, turns or hides letters.
constexpr std::pair<char16_t, char16_t> UNSEEN[] = {
    {0, 0x1f},        {0x7f, 0xa0},     {0xad, 0xad},
    {0x34f, 0x34f},   {0x61c, 0x61c},   {0x115f, 0x1160},
    {0x1680, 0x1680}, {0x17b4, 0x17b5}, {0x180b, 0x180f},
    {0x2000, 0x200f}, {0x2028, 0x202f}, {0x205f, 0x206f},
    {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
    {0xfe00, 0xfe0f}, {0xfeff, 0xfeff}, {0xffa0, 0xffa0},
    {0xfff0, 0xfffd}, {0xdb40, 0xdb43}}; // the last ones begin marks beyond U+FFFF

bool IsUnseen(char16_t c) {
    return std::ranges::any_of(UNSEEN,
                               [c](const auto& range) { return c >= range.first && c <= range.second; });
}

// "[-]" or "[ff0000]", which colour what follows wherever the name shows.
bool HasColourCode(std::string_view name) {
    for (size_t at = name.find('['); at != name.npos; at = name.find('[', at + 1)) {
        const size_t end = name.find(']', at);
        const std::string_view code = name.substr(at + 1, end == name.npos ? 0 : end - at - 1);
        if (code == "-" ||
            (code.size() == 6 && code.find_first_not_of("0123456789abcdefABCDEF") == code.npos))
            return true;
    }
    return false;
}

} // namespace

std::string PlainName(const std::string& name) {
    return std::string(Text::Trim(name));
}

NameVerdict JudgeName(PlayerStore& players, const std::string& name) {
    constexpr size_t LONGEST = 14;
    if (name.empty() || Text::Length(name) > LONGEST)
        return NameVerdict::WRONG_LENGTH;
    const std::u16string letters = Text::ToUtf16(name);
    if (!Text::IsWellFormed(name) || std::ranges::any_of(letters, IsUnseen) || !AreLettersShown(letters) ||
        HasColourCode(name) || name != PlainName(name) || TextHelper::GetFilterString(name) != name ||
        TextHelper::GetStrFilter(name, static_cast<int32_t>(StrfilterType::STRFILTER_NAME)))
        return NameVerdict::FORBIDDEN;
    return players.FindByName(name) ? NameVerdict::TAKEN : NameVerdict::GOOD;
}

} // namespace client
