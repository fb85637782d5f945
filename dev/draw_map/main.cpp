#include "navigation/map_source.h"

#include "core/text.h"

#include <png.h>

#include <cstdio>
#include <fstream>
#include <iterator>

namespace client {
namespace {

// A map from above, north up: what can be walked on, the triangles of its mesh, grass and a way.
class MapPicture {
public:
    explicit MapPicture(const BattleMap& map)
        : m_Map(map), m_Width(map.mesh.Ground().HalfWidth() * 2 / SCALE + 1),
          m_Height(map.mesh.Ground().HalfLength() * 2 / SCALE + 1), m_Pixels(m_Width * m_Height * 3) {
        DrawGround();
        const Triangulation& triangles = map.mesh.Triangles();
        for (int32_t i = 0; i < static_cast<int32_t>(triangles.Triangles().size()); ++i) {
            for (int32_t edge = 0; edge < 3; ++edge)
                DrawLine(triangles.Corner(i, edge), triangles.Corner(i, Triangulation::NEXT[edge]), 0x707070);
        }
    }

    void DrawPath(const NavPath& path) {
        for (size_t i = 1; i < path.points.size(); ++i)
            DrawLine(path.points[i - 1].xz(), path.points[i].xz(), 0xd02020);
    }

    bool Write(const char* file) const {
        png_image image{};
        image.version = PNG_IMAGE_VERSION;
        image.width = m_Width;
        image.height = m_Height;
        image.format = PNG_FORMAT_RGB;
        return png_image_write_to_file(&image, file, 0, m_Pixels.data(), 0, nullptr) != 0;
    }

private:
    static constexpr int32_t SCALE = 160; // thousandths to a pixel

    void DrawGround() {
        const MapGround& ground = m_Map.mesh.Ground();
        for (int32_t z = -ground.HalfLength(); z <= ground.HalfLength(); z += SCALE) {
            for (int32_t x = -ground.HalfWidth(); x <= ground.HalfWidth(); x += SCALE) {
                int32_t light = std::clamp(200 + ground.Height({x, z}) / 150, 0, 255);
                int32_t colour = light << 16 | light << 8 | (light - 30);
                if (!m_Map.mesh.IsWalkable(m_Map.mesh.GetNearest({x, 0, z})))
                    colour = 0x505868;
                else if (IsGrass({x, z}))
                    colour = 0x80b870;
                Set({x, z}, colour);
            }
        }
    }

    bool IsGrass(MyInt2 position) const {
        return std::ranges::any_of(m_Map.grass, [&](const MapShape& grass) {
            MyInt2 offset = position - grass.position.xz(), ahead = grass.forward.xz();
            if (grass.isRound)
                return offset.magnitude() * 2 <= grass.size.x;
            return std::abs(MyInt2::DotLong(offset, ahead)) <= grass.size.z * int64_t{500} &&
                   std::abs(MyInt2::DotLong(offset, {ahead.y, -ahead.x})) <= grass.size.x * int64_t{500};
        });
    }

    void DrawLine(MyInt2 from, MyInt2 to, int32_t colour) {
        int32_t steps = Distance(from, to) / SCALE + 1;
        for (int32_t i = 0; i <= steps; ++i)
            Set(Between(from, to, i, steps), colour);
    }

    void Set(MyInt2 position, int32_t colour) {
        const MapGround& ground = m_Map.mesh.Ground();
        if (ground.Clamp(position) != position)
            return;
        int32_t column = (position.x + ground.HalfWidth()) / SCALE;
        int32_t row = m_Height - 1 - (position.y + ground.HalfLength()) / SCALE;
        for (int32_t i = 0; i < 3; ++i)
            m_Pixels[(row * m_Width + column) * 3 + i] = static_cast<uint8_t>(colour >> (16 - i * 8));
    }

    const BattleMap& m_Map;
    int32_t m_Width, m_Height;
    std::vector<uint8_t> m_Pixels;
};

int Run(int count, char** arguments) {
    std::ifstream file(arguments[1]);
    std::string text(std::istreambuf_iterator<char>(file), {});
    BattleMap map = ReadMapSource(text, arguments[1]);
    MapPicture picture(map);
    for (int i = 3; i + 3 < count; i += 4) {
        auto at = [&](int index) { return Text::ToInt32(arguments[index]) * 1000; };
        NavPath path;
        map.mesh.FindPath({at(i), 0, at(i + 1)}, {at(i + 2), 0, at(i + 3)}, path);
        picture.DrawPath(path);
    }
    return picture.Write(arguments[2]) ? 0 : 1;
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
