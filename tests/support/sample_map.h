#pragma once

#include "navigation/map_source.h"
#include "support/source_data.h"

namespace client {

// A real map, 200 world units wide: passages, a walled camp, hills and grass.
inline BattleMap SampleMap() {
    return ReadMapSource(ReadFile(SourceData() / "Map/EmberValley.map"), "EmberValley.map");
}

} // namespace client
