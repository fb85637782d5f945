#pragma once

#include "core/math/my_factor.h"

namespace client {

// A rectangle on the ground plane in world units: X is the world's x and Y the world's z. Without any value
// yet, its numbers are 0/0 and it contains nothing.
class MyBounds2D {
public:
    MyBounds2D() = default;
    MyBounds2D(MyFactor minX, MyFactor minY, MyFactor maxX, MyFactor maxY) { Update(minX, minY, maxX, maxY); }

    // Takes the corners as they are: not reduced, and the minimum may lie above the maximum.
    void Update(MyFactor minX, MyFactor minY, MyFactor maxX, MyFactor maxY) {
        m_MinX = minX;
        m_MinY = minY;
        m_MaxX = maxX;
        m_MaxY = maxY;
    }

    MyFactor MinX() const { return m_MinX; }
    MyFactor MinY() const { return m_MinY; }
    MyFactor MaxX() const { return m_MaxX; }
    MyFactor MaxY() const { return m_MaxY; }
    MyFactor Height() const { return m_MaxY - m_MinY; }
    MyFactor Width() const { return m_MaxX - m_MinX; }

    // Strictly: what touches an edge lies outside.
    bool Contains(MyFactor x, MyFactor y) const {
        return m_MinX < x && x < m_MaxX && m_MinY < y && y < m_MaxY;
    }
    bool Contains(const MyBounds2D& other) const {
        return Contains(other.m_MinX, other.m_MinY) && Contains(other.m_MaxX, other.m_MaxY);
    }

private:
    MyFactor m_MinX, m_MinY, m_MaxX, m_MaxY;
};

} // namespace client
