/*
 * Turns positions on a map into pixels. The constructor paints the ground, and lines and paths
 * drawn later cover what is below them. All of it passes through DrawSpot, which drops positions
 * off the ground, then PixelOf and at last Picture::Set, which drops pixels beyond the edges.
 */
#include "map_picture.h"

#include <png.h>

#include <algorithm>

namespace client {

void Picture::Set(int32_t column, int32_t row, int32_t colour) {
    if (column < 0 || column >= m_Width || row < 0 || row >= m_Height)
        return;
    // Colours are 0xRRGGBB: the shifts 16, 8 and 0 bring red, green and blue down to the low byte,
    // which the cast keeps.
    for (int32_t i = 0; i < 3; ++i)
        m_Pixels[(row * m_Width + column) * 3 + i] = static_cast<uint8_t>(colour >> (16 - i * 8));
}

void Picture::Fill(int32_t column, int32_t row, int32_t width, int32_t height, int32_t colour) {
    for (int32_t y = row; y < row + height; ++y)
        for (int32_t x = column; x < column + width; ++x)
            Set(x, y, colour);
}

bool Picture::Write(const char* file) const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = m_Width;
    image.height = m_Height;
    image.format = PNG_FORMAT_RGB;
    return png_image_write_to_file(&image, file, 0, m_Pixels.data(), 0, nullptr) != 0;
}

// The map is held by reference and has to outlive this. One column more counts both edges: a half
// width of 8000 at 160 a pixel gives 16000 / 160 + 1 = 101.
MapPicture::MapPicture(const BattleMap& map, int32_t thousandthsPerPixel, int32_t moreWidth)
    : m_Map(map), m_Scale(thousandthsPerPixel), m_Columns(map.mesh.Ground().HalfWidth() * 2 / m_Scale + 1),
      m_Rows(map.mesh.Ground().HalfLength() * 2 / m_Scale + 1), m_Picture(m_Columns + moreWidth, m_Rows) {
    DrawGround();
}

void MapPicture::DrawGround() {
    const MapGround& ground = m_Map.mesh.Ground();
    for (int32_t z = -ground.HalfLength(); z <= ground.HalfLength(); z += m_Scale) {
        for (int32_t x = -ground.HalfWidth(); x <= ground.HalfWidth(); x += m_Scale) {
            // Height 0 gives 200 and each 150 more one step of light, so 3000 gives 220.
            const int32_t light = std::clamp(200 + ground.Height({x, z}) / 150, 0, 255);
            int32_t colour = light << 16 | light << 8 | (light - 30);
            if (!m_Map.mesh.IsWalkable(m_Map.mesh.GetNearest({x, 0, z})))
                colour = 0x505868;
            else if (IsGrass({x, z}))
                colour = 0x80b870;
            DrawSpot({x, z}, 0, colour);
        }
    }
}

bool MapPicture::IsGrass(MyInt2 position) const {
    return std::ranges::any_of(m_Map.grass, [&](const MapShape& grass) {
        const MyInt2 offset = position - grass.position.xz(), ahead = grass.forward.xz();
        if (grass.isRound)
            return offset.magnitude() * 2 <= grass.size.x;
        // The offset is measured along forward and then across it. 500 is half of a forward 1000
        // long: with size.z 4000, a place 2000 ahead gives 2000000, just on the edge.
        return std::abs(MyInt2::DotLong(offset, ahead)) <= grass.size.z * int64_t{500} &&
               std::abs(MyInt2::DotLong(offset, {ahead.y, -ahead.x})) <= grass.size.x * int64_t{500};
    });
}

void MapPicture::DrawMesh(int32_t colour) {
    const Triangulation& triangles = m_Map.mesh.Triangles();
    for (int32_t i = 0; i < static_cast<int32_t>(triangles.Triangles().size()); ++i)
        for (int32_t edge = 0; edge < 3; ++edge)
            DrawLine(triangles.Corner(i, edge), triangles.Corner(i, Corners::NEXT[edge]), colour);
}

void MapPicture::DrawPath(const NavPath& path, int32_t colour) {
    for (size_t i = 1; i < path.points.size(); ++i)
        DrawLine(path.points[i - 1].xz(), path.points[i].xz(), colour);
}

void MapPicture::DrawLine(MyInt2 from, MyInt2 to, int32_t colour) {
    // Steps are shorter than a pixel, so the line has no gaps, and there is at least one even if
    // both ends are the same.
    const int32_t steps = Distance(from, to) / m_Scale + 1;
    for (int32_t i = 0; i <= steps; ++i)
        DrawSpot(Between(from, to, i, steps), 0, colour);
}

void MapPicture::DrawSpot(MyInt2 position, int32_t radius, int32_t colour) {
    // A position that Clamp has to move lies off the ground; drawing it would spill into the room
    // beside the map.
    if (m_Map.mesh.Ground().Clamp(position) != position)
        return;
    const MyInt2 pixel = PixelOf(position);
    m_Picture.Fill(pixel.x - radius, pixel.y - radius, 2 * radius + 1, 2 * radius + 1, colour);
}

MyInt2 MapPicture::PixelOf(MyInt2 position) const {
    const MapGround& ground = m_Map.mesh.Ground();
    // Rows count downwards while z grows to the north, hence the subtraction: the southern edge
    // lands in row m_Rows - 1.
    return {(position.x + ground.HalfWidth()) / m_Scale,
            m_Rows - 1 - (position.y + ground.HalfLength()) / m_Scale};
}

} // namespace client
