#pragma once

#include "navigation/battle_map.h"

#include <vector>

namespace client {

class Picture {
public:
    Picture(int32_t width, int32_t height) : m_Width(width), m_Height(height), m_Pixels(width * height * 3) {}

    int32_t Width() const { return m_Width; }
    int32_t Height() const { return m_Height; }
    void Set(int32_t column, int32_t row, int32_t colour); // ignored beyond the edges
    void Fill(int32_t column, int32_t row, int32_t width, int32_t height, int32_t colour);
    bool Write(const char* file) const; // as PNG

private:
    int32_t m_Width, m_Height;
    std::vector<uint8_t> m_Pixels;
};

// A map from above, north up, at the left upper corner of a picture: what can be walked on, and grass.
class MapPicture {
public:
    MapPicture(const BattleMap& map, int32_t thousandthsPerPixel, int32_t moreWidth = 0);

    client::Picture& Picture() { return m_Picture; }
    int32_t MapWidth() const { return m_Columns; }
    int32_t MapHeight() const { return m_Rows; }
    void DrawMesh(int32_t colour);
    void DrawLine(MyInt2 from, MyInt2 to, int32_t colour);
    void DrawPath(const NavPath& path, int32_t colour);
    void DrawSpot(MyInt2 position, int32_t radius, int32_t colour); // in pixels

private:
    void DrawGround();
    bool IsGrass(MyInt2 position) const;
    MyInt2 PixelOf(MyInt2 position) const;

    const BattleMap& m_Map;
    int32_t m_Scale, m_Columns, m_Rows;
    client::Picture m_Picture;
};

} // namespace client
