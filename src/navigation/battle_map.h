#pragma once

#include "navigation/nav_mesh.h"

#include <string>
#include <string_view>
#include <vector>

namespace client {

// Something that stands on a map. Lengths are in thousandths of a world unit.
struct MapShape {
    std::string look; // names what is shown there; may be empty
    bool isRound = false;
    MyInt3 position; // of its middle, on the ground
    MyInt3 forward = MyInt3::forward;
    MyInt3 size; // along its own axes; of a round one, its diameter and height
    int32_t grassId = -1;
};

// A battle's map, made by the build from a text in data/Map.
struct BattleMap {
    std::vector<MapShape> walls;   // stop who walks and what flies
    std::vector<MapShape> terrain; // the same, but a class of its own for what flies
    std::vector<MapShape> water;   // stops only who walks
    std::vector<MapShape> grass;
    std::vector<MapShape> paths; // only for the eye: the build draws them, and the client's file lacks them
    NavMesh mesh;                // as it is before the battle's first cut

    // By the scene's name: "EmberValley". Reads the file for all battles to come.
    static void Keep(const std::string& name);
    static BattleMap Load(const std::string& name); // throws FormatError when none or a damaged one was kept

    static BattleMap FromBytes(std::string_view bytes);
    std::string ToBytes() const;
};

} // namespace client
