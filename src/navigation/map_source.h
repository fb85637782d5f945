#pragma once

#include "navigation/battle_map.h"

#include <string>
#include <string_view>

namespace client {

// Makes a battle's map from its text in data/Map, as docs/maps.md describes it. Throws FormatError with the
// file's name and the line of a mistake.
BattleMap ReadMapSource(std::string_view text, const std::string& fileName);

} // namespace client
