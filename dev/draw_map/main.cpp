/*
 * Draws a map's text from above with its mesh in grey, lays the ways found between the given
 * places over it in red and writes the picture. It ends with 0 when the picture was written, 1
 * when something failed and 2 when too few arguments were given.
 */
#include "map_picture.h"
#include "navigation/map_source.h"

#include "core/text.h"

#include <cstdio>
#include <fstream>
#include <iterator>

namespace client {
namespace {

int Run(int count, char** arguments) {
    std::ifstream file(arguments[1]);
    std::string text(std::istreambuf_iterator<char>(file), {});
    BattleMap map = ReadMapSource(text, arguments[1]);
    MapPicture picture(map, 160);
    picture.DrawMesh(0x707070);
    // Four numbers make one way: with count 7 the loop runs once, over arguments 3 to 6. A rest of
    // fewer than four is ignored.
    for (int i = 3; i + 3 < count; i += 4) {
        auto at = [&](int index) { return Text::ToInt32(arguments[index]) * 1000; };
        NavPath path;
        map.mesh.FindPath({at(i), 0, at(i + 1)}, {at(i + 2), 0, at(i + 3)}, path);
        picture.DrawPath(path, 0xd02020);
    }
    return picture.Picture().Write(arguments[2]) ? 0 : 1;
}

} // namespace
} // namespace client

// draw_map MAP_TEXT PICTURE [X Z X Z]...: with the ways between such places, in world units.
int main(int count, char** arguments) {
    if (count < 3) {
        std::fprintf(stderr, "usage: draw_map MAP_TEXT PICTURE [X Z X Z]...\n");
        return 2;
    }
    try {
        return client::Run(count, arguments);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
