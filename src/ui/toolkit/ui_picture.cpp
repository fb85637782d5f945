/*
 * Turns a picture and a widget's corners into textured rectangles or triangles, and steps a sprite
 * through named frames of its atlas. Fill asks the virtual FindSource for texture, texture
 * rectangle, size and borders, then picks one of the Add methods, which append to the shape. Those
 * methods cut the picture in parts from 0 to 1 and turn them into texture coordinates through
 * source.rect, so they need not know about mirroring or where in an atlas the picture lies. The
 * animation stays apart from this: it only changes the name on the sprite beside it and keeps its
 * own running frame number.
 */
#include "ui/toolkit/ui_picture.h"

#include "core/clock.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

namespace client {

CLIENT_COMPONENT_FIELDS(UIPicture, m_Type, m_FillDirection, m_FillAmount, m_IsInverted, m_IsGrey,
                        m_IsMirrored)
CLIENT_COMPONENT_FIELDS(UISprite, m_Atlas, m_SpriteName)
CLIENT_COMPONENT_FIELDS(UISpriteAnimation, m_FramesPerSecond, m_NamePrefix, m_IsLoop)
CLIENT_COMPONENT_METHODS(UISpriteAnimation, Play, Pause, ResetToBeginning)
CLIENT_COMPONENT_FIELDS(UITexture, m_Texture, m_Material, m_Shader, m_Part)

void UIPicture::MakePixelPerfect() {
    // Without a picture the size is zero, and the widget then keeps the size it has.
    Vector2 size = PictureSize();
    if (size.x > 0 && size.y > 0) {
        SetWidth(int32_t(std::lround(size.x)));
        SetHeight(int32_t(std::lround(size.y)));
    }
}

void UIPicture::Fill(WidgetShape& shape, WidgetLook& look, Color color) {
    Source source = FindSource();
    if (!source.texture)
        return;
    look.texture = source.texture;
    look.isGrey = m_IsGrey;
    // A negative width mirrors: x 0.25 with width 0.5 becomes x 0.75 with width -0.5, so part 0
    // reads 0.75 and part 1 reads 0.25. Everything added below inherits this through the
    // rectangle.
    if (m_IsMirrored)
        source.rect = {source.rect.x + source.rect.width, source.rect.y, -source.rect.width,
                       source.rect.height};
    // Each type has a condition under which it falls through to the plain rectangle: no borders to
    // keep, a tile smaller than one unit, or a full amount. The tile check also protects AddTiles,
    // whose loops advance by the tile's size and would not end with zero.
    if (m_Type == UIPictureType::SLICED && !(source.border == Vector4()))
        AddSlices(shape, source, color);
    else if (m_Type == UIPictureType::TILED && source.size.x >= 1 && source.size.y >= 1)
        AddTiles(shape, source, color);
    else if (m_Type == UIPictureType::FILLED && m_FillAmount < 1)
        AddPart(shape, source, color);
    else
        shape.AddRectangle(LowCorner(), HighCorner(), source.rect, color);
}

// A part of a part.
static AtlasRect PartOf(const AtlasRect& rect, Vector2 low, Vector2 high) {
    // The left half's right half, for instance: rect x 0, width 0.5 with low.x 0.5 and high.x 1
    // gives x 0.25, width 0.25.
    return {rect.x + low.x * rect.width, rect.y + low.y * rect.height, (high.x - low.x) * rect.width,
            (high.y - low.y) * rect.height};
}

void UIPicture::AddSlices(WidgetShape& shape, const Source& source, Color color) const {
    Vector2 low = LowCorner(), high = HighCorner();
    const Vector4& border = source.border;
    // Borders that don't fit become smaller in both ways, so that round corners stay round.
    float part = std::min({1.0f, (high.x - low.x) / std::max(border.x + border.z, 1e-3f),
                           (high.y - low.y) / std::max(border.y + border.w, 1e-3f)});
    // Only the places on the widget shrink with part; us and vs below keep the whole border, so a
    // corner is scaled down and not cut off. Borders of 30 and 30 in a width of 40 give a part of
    // about 0.67 and edges of about 20 each, which leaves nothing for the middle column.
    const float xs[] = {low.x, low.x + border.x * part, high.x - border.z * part, high.x};
    const float ys[] = {low.y, low.y + border.y * part, high.y - border.w * part, high.y};
    const float us[] = {0, border.x / source.size.x, 1 - border.z / source.size.x, 1};
    const float vs[] = {0, border.y / source.size.y, 1 - border.w / source.size.y, 1};
    for (int32_t row = 0; row < 3; ++row) {
        for (int32_t column = 0; column < 3; ++column) {
            // Columns and rows without extent are left out, such as those of a border that is
            // zero.
            if (xs[column + 1] <= xs[column] || ys[row + 1] <= ys[row])
                continue;
            shape.AddRectangle({xs[column], ys[row]}, {xs[column + 1], ys[row + 1]},
                               PartOf(source.rect, {us[column], vs[row]}, {us[column + 1], vs[row + 1]}),
                               color);
        }
    }
}

void UIPicture::AddTiles(WidgetShape& shape, const Source& source, Color color) const {
    Vector2 low = LowCorner(), high = HighCorner();
    // Tiles start at the lower left corner. Those at the right and upper edges are cut together
    // with their texture: a width of 250 with tiles of 100 gives 100, 100 and 50, the last with
    // part.x 0.5.
    for (float y = low.y; y < high.y; y += source.size.y) {
        for (float x = low.x; x < high.x; x += source.size.x) {
            Vector2 end{std::min(x + source.size.x, high.x), std::min(y + source.size.y, high.y)};
            Vector2 part{(end.x - x) / source.size.x, (end.y - y) / source.size.y};
            shape.AddRectangle({x, y}, end, PartOf(source.rect, {0, 0}, part), color);
        }
    }
}

void UIPicture::AddPart(WidgetShape& shape, const Source& source, Color color) const {
    float amount = m_FillAmount;
    if (amount <= 0)
        return;
    if (m_FillDirection == UIFillDirection::HORIZONTAL || m_FillDirection == UIFillDirection::VERTICAL) {
        bool isFlat = m_FillDirection == UIFillDirection::HORIZONTAL;
        // An amount of 0.3 covers 0 to 0.3, or inverted 0.7 to 1. Widget and texture are cut by
        // the same parts, so the picture is uncovered and not squeezed.
        float from = m_IsInverted ? 1 - amount : 0, to = m_IsInverted ? 1 : amount;
        Vector2 begin = isFlat ? Vector2{from, 0} : Vector2{0, from},
                end = isFlat ? Vector2{to, 1} : Vector2{1, to};
        Vector2 low = LowCorner();
        auto at = [&](Vector2 part) {
            return low + Vector2{part.x * float(m_Width), part.y * float(m_Height)};
        };
        shape.AddRectangle(at(begin), at(end), PartOf(source.rect, begin, end), color);
        return;
    }
    // Angles clockwise from the top.
    struct Round {
        Vector2 centre;
        float begin, length;
    };
    // Indexed by the distance from RADIAL90, so the rows must keep the order of the radial values
    // in UIFillDirection. Each holds the centre in parts of the widget, then the first angle and
    // the whole length in degrees.
    constexpr Round ROUNDS[] = {{{0, 0}, 0, 90}, {{0.5f, 0}, -90, 180}, {{0.5f, 0.5f}, 0, 360}};
    const Round& round = ROUNDS[int32_t(m_FillDirection) - int32_t(UIFillDirection::RADIAL90)];
    float length = round.length * amount, end = round.begin + round.length;
    // Inverted, the sector is measured back from the end: a quarter of RADIAL90 covers 67.5 to 90
    // instead of 0 to 22.5.
    if (m_IsInverted)
        AddSector(shape, source, color, round.centre, end - length, end);
    else
        AddSector(shape, source, color, round.centre, round.begin, round.begin + length);
}

// The part of the rectangle between two directions from a point of it.
void UIPicture::AddSector(WidgetShape& shape, const Source& source, Color color, Vector2 centre, float from,
                          float to) const {
    // Where a direction leaves the rectangle, in parts of it. Corners lie at whole eighths of the way round a
    // square.
    auto edge = [&](float degrees) {
        // Sine for x and cosine for y put 0 degrees at the top and let angles grow clockwise. The
        // nearer of the two sides met ends the way: 45 degrees from the middle reaches both after
        // 0.707 and gives the corner {1, 1}.
        float angle = degrees / DEGREES;
        Vector2 way{std::sin(angle), std::cos(angle)};
        float reach = 1e9f;
        if (std::abs(way.x) > 1e-6f)
            reach = std::min(reach, ((way.x > 0 ? 1 : 0) - centre.x) / way.x);
        // A direction along a side must skip that axis. At 90 degrees from {0, 0} the cosine is a
        // tiny rounding error, and dividing by it would give a reach of zero and pull the point
        // back to the centre.
        if (std::abs(way.y) > 1e-6f)
            reach = std::min(reach, ((way.y > 0 ? 1 : 0) - centre.y) / way.y);
        return centre + way * reach;
    };
    std::array<Vector2, 12> points; // both ends, eight corners at most, and those two below
    size_t count = 0;
    points[count++] = edge(from);
    // Begins at the first multiple of 45 beyond from: -90 gives -45, and 50 gives 90. Without the
    // corners between them, two neighbouring points would be joined straight across a corner of
    // the widget.
    for (float corner = std::floor(from / 45) * 45 + 45; corner < to; corner += 45)
        points[count++] = edge(corner);
    if (centre == Vector2{0.5f, 0}) { // seen from there the corners lie elsewhere
        // From the lower edge's middle the upper corners lie at about -26.6 and 26.6 degrees,
        // which steps of 45 miss. They are added out of order, hence the sort by angle; the end
        // point follows after it because its angle is the greatest.
        for (Vector2 corner : {Vector2{0, 1}, Vector2{1, 1}}) {
            float angle = std::atan2(corner.x - 0.5f, 1.0f) * DEGREES;
            if (angle > from && angle < to)
                points[count++] = corner;
        }
        std::ranges::sort(std::span(points).first(count), {},
                          [&](Vector2 point) { return std::atan2(point.x - 0.5f, point.y); });
    }
    points[count++] = edge(to);

    Vector2 low = LowCorner();
    auto add = [&](Vector2 part) {
        shape.AddCorner(
            low + Vector2{part.x * float(m_Width), part.y * float(m_Height)},
            {source.rect.x + part.x * source.rect.width, source.rect.y + part.y * source.rect.height}, color);
    };
    for (size_t i = 0; i + 1 < count; ++i) {
        for (Vector2 part : {centre, points[i], points[i + 1], centre}) // its second triangle is empty
            add(part);
    }
}

// ---- where the picture comes from

UIPicture::Source UISprite::FindSource() const {
    // A missing atlas or name gives a Source without a texture, for which Fill adds nothing.
    const SpriteAtlas::Sprite* sprite = m_Atlas ? m_Atlas->Find(m_SpriteName) : nullptr;
    return sprite ? Source{m_Atlas->GetTexture(), sprite->rect, sprite->size, sprite->border} : Source();
}

Vector2 UISprite::PictureSize() const {
    return FindSource().size;
}

UIPicture::Source UITexture::FindSource() const {
    // There are no borders here, so SLICED looks like SIMPLE. The size is that of the whole
    // texture, whatever m_Part selects.
    return {m_Texture, {m_Part.x, m_Part.y, m_Part.z, m_Part.w}, PictureSize(), {}};
}

Vector2 UITexture::PictureSize() const {
    return m_Texture ? Vector2{float(m_Texture->Width()), float(m_Texture->Height())} : Vector2();
}

void UITexture::Fill(WidgetShape& shape, WidgetLook& look, Color color) {
    // Material and shader are set even if the base returned early for want of a texture.
    UIPicture::Fill(shape, look, color);
    look.material = m_Material;
    look.shader = m_Shader;
}

// ---- sprites one after the other

void UISpriteAnimation::ResetToBeginning() {
    m_Frame = 0;
    m_IsPlaying = true;
}

void UISpriteAnimation::Animate() {
    auto sprite = GetComponent<UISprite>();
    if (!m_IsPlaying || !sprite || !sprite->Atlas())
        return;
    // The names are looked up again on each call, so a new prefix or atlas takes effect without a
    // reset.
    std::vector<std::string> names = sprite->Atlas()->NamesFrom(m_NamePrefix);
    if (names.empty())
        return;
    auto count = float(names.size());
    // The current frame is shown before time advances, so the first one gets its turn. The limit
    // matters when the list of names has become shorter, or when Play is called after the end:
    // then the last frame shows again.
    sprite->SetSpriteName(names[size_t(std::min(m_Frame, count - 1))]);
    m_Frame += float(m_FramesPerSecond) * Clock::DeltaTime();
    // The remainder keeps the fraction, so the pace stays even: 4.4 with four frames goes on at
    // 0.4.
    if (m_IsLoop)
        m_Frame = std::fmod(m_Frame, count);
    else if (m_Frame >= count)
        m_IsPlaying = false;
}

} // namespace client
