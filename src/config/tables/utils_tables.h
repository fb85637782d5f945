#pragma once

#include <cstdint>
#include <string>

namespace client {

struct Tab_CopyScene;

namespace Utils {

// The first rank in the table whose section holds the score, or -1.
int32_t GetRankByScore(int32_t score);

// Where a player's head comes from. `isLocal` tells whether `url` names a sprite of the client's own or the
// address of a picture. Types: 0 the default icon, 1 the icon of that id, 2 the picture at the social
// address; any other is what `isLocal` says beforehand. An icon that the table lacks leaves the social
// address.
void GetIconData(int32_t iconType, int32_t iconId, const std::string& socialIconUrl, bool squareMode,
                 bool& isLocal, std::string& url);

// How many tribes a battle of teams holds; 0 where everybody fights for himself.
int32_t GetTeamPlaces(const Tab_CopyScene& battle);

} // namespace Utils
} // namespace client
