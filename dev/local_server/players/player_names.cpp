#include "local_server/players/player_names.h"

#include "config/text/text_helper.h"
#include "core/define/tip_type.h"
#include "core/text.h"
#include "local_server/players/player_store.h"

namespace client {

NameVerdict JudgeName(PlayerStore& players, const std::string& name) {
    constexpr size_t LONGEST = 14;
    if (name.find_first_not_of(' ') == name.npos || Text::Length(name) > LONGEST)
        return NameVerdict::WRONG_LENGTH;
    const bool hasControls = std::any_of(name.begin(), name.end(), [](char c) { return c >= 0 && c < ' '; });
    if (hasControls || TextHelper::GetFilterString(name) != name ||
        TextHelper::GetStrFilter(name, static_cast<int32_t>(StrfilterType::STRFILTER_NAME)))
        return NameVerdict::FORBIDDEN;
    return players.FindByName(name) ? NameVerdict::TAKEN : NameVerdict::GOOD;
}

} // namespace client
