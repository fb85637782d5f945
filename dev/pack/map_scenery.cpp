/*
 * Writes a map's scenery as text: shape files for the ground and what stands on it, and a template
 * that places them. Scenery goes through the ground, the map's shapes, the forest around it and
 * the small things; what they add gathers in m_Pieces, merged by place, in m_Nodes and in m_Made,
 * until Finish puts them together. Sizes and turns that look random come from Chance, a hash of
 * the place, so the same map gives the same text again. A MapShape's sizes are in thousandths of a
 * world unit.
 */
#include "core/text.h"
#include "engine/math/vector.h"
#include "navigation/map_source.h"
#include "pack/asset_maker.h"

#include <algorithm>
#include <cmath>
#include <cstdarg>
#include <cstdio>
#include <map>

// A battle's map says what stands where; here it becomes something to look at. Ground, water, plants and
// small things are shapes in large pieces, which are skipped where the camera doesn't look. What can hide
// somebody is a node of its own with a collider, so that it can fade, and equal ones are drawn together.

namespace client {

namespace {

constexpr float PIECE = 40;          // world units along each side
constexpr float BEYOND = 22;         // of ground around the map
constexpr float FOREST = 16;         // how deep it stands there
constexpr float FACET = 1.5f;        // of the ground
constexpr float WATERS_EDGE = -0.1f; // from what stops those who walk

// Always the same for the same place, from 0 to 1.
float Chance(float x, float z, uint32_t which) {
    // Places are told apart by steps of 1/64 unit, and another which gives an unrelated number at
    // the same place, so a new use should take a free one. The last step keeps 24 bits, which a
    // float holds exactly; 16777215 / 16777216 is the most, so 1 is never reached.
    uint32_t n = uint32_t(int32_t(std::lround(x * 64))) * 73856093u ^
                 uint32_t(int32_t(std::lround(z * 64))) * 83492791u ^ which * 2654435761u;
    n = (n ^ n >> 15) * 2246822519u;
    n = (n ^ n >> 13) * 3266489917u;
    return float((n ^ n >> 16) >> 8) / float(1 << 24);
}

// The same, but changing slowly: large soft patches.
float Patches(float x, float z, float size, uint32_t which) {
    // Corners of a grid of the given size get a Chance each, and the place mixes its four. soft
    // flattens the way near the corners, so that no grid lines show: x 15.75 with size 7 is 0.25
    // past corner 2, and soft makes 0.16 of it.
    const float column = std::floor(x / size), row = std::floor(z / size);
    const auto soft = [](float part) { return part * part * (3 - 2 * part); };
    const float right = soft(x / size - column), up = soft(z / size - row);
    return std::lerp(std::lerp(Chance(column, row, which), Chance(column + 1, row, which), right),
                     std::lerp(Chance(column, row + 1, which), Chance(column + 1, row + 1, which), right),
                     up);
}

Color Mix(Color from, Color to, float part) {
    return from * (1 - part) + to * part;
}
constexpr Color Rgb(uint32_t hex) {
    return {float(hex >> 16) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255, 1};
}

// Texts of shapes.
struct Piece {
    std::string ground, water, plants, things;
};

std::string Line(const char* format, ...) __attribute__((format(printf, 1, 2)));
std::string Line(const char* format, ...) {
    // Holds 399 characters and cuts off the rest; AddNode appends the mesh's path outside of it.
    char text[400];
    va_list values;
    va_start(values, format);
    std::vsnprintf(text, sizeof text, format, values);
    va_end(values);
    return std::string(text) + "\n";
}

class Scenery {
public:
    Scenery(const BattleMap& map, std::string name) : m_Map(map), m_Name(std::move(name)) {}

    // AddGround and the methods after it need the half sizes. Finish must come last: it moves the
    // made files out, so a Scenery makes its map once.
    std::vector<Source> Make() {
        m_HalfWidth = float(m_Map.mesh.Ground().HalfWidth()) / 1000;
        m_HalfLength = float(m_Map.mesh.Ground().HalfLength()) / 1000;
        AddGround();
        for (const auto* shapes : {&m_Map.walls, &m_Map.terrain, &m_Map.grass})
            for (const MapShape& shape : *shapes)
                AddThing(shape);
        AddForest();
        AddSmallThings();
        return Finish();
    }

private:
    Piece& PieceAt(float x, float z) {
        // floor and not a cast, which would put -10 and 10 into the same piece: -10 / 40 belongs
        // to piece -1. The entry is made at its first use.
        return m_Pieces[{int32_t(std::floor(x / PIECE)), int32_t(std::floor(z / PIECE))}];
    }

    // ---- the ground

    // How far a place is from the nearest of these; below 0 within one.
    static float DistanceTo(const std::vector<MapShape>& shapes, float x, float z) {
        // Without shapes the distance stays at 1e9, so nothing counts as near.
        float nearest = 1e9f;
        for (const MapShape& shape : shapes) {
            const Vector3 middle = shape.position.vec3(), size = shape.size.vec3(),
                          ahead = shape.forward.vec3();
            const float dx = x - middle.x, dz = z - middle.z;
            float distance = std::hypot(dx, dz) - size.x / 2;
            if (!shape.isRound) {
                // The place in the box's own axes, less half its size; forward must have length 1.
                // For a box 2 wide and 4 long, a place 3 aside and 3 ahead gives across 2 and
                // along 1, so 2.24. Its middle gives -1 and -2, and the greater, -1, is the way to
                // the nearest side.
                const float along = std::abs(dx * ahead.x + dz * ahead.z) - size.z / 2;
                const float across = std::abs(dx * ahead.z - dz * ahead.x) - size.x / 2;
                distance = std::hypot(std::max(along, 0.0f), std::max(across, 0.0f)) +
                           std::min(std::max(along, across), 0.0f);
            }
            nearest = std::min(nearest, distance);
        }
        return nearest;
    }

    static Color WaterColor(float x, float z, float depth) {
        const Color deep = Mix(Rgb(0x35708e), Rgb(0x3b7a98), Patches(x, z, 7, 4));
        return Mix(Rgb(0x5c9aa6), deep, std::min(depth / 2.2f, 1.0f));
    }

    Color GroundColor(float x, float z, float shore) const {
        const float patch = Patches(x, z, 6.5f, 1);
        Color color = patch < 0.5f ? Mix(Rgb(0x4b7047), Rgb(0x54794a), patch * 2)
                                   : Mix(Rgb(0x54794a), Rgb(0x5f824b), patch * 2 - 1);
        const float stray = (Patches(x, z, 3, 2) - 0.5f) * 1.4f;
        // Its neighbours' colours lead over to another ground, or its edge would look like a saw.
        const auto border = [&](Color inside, float distance, float width) {
            color = Mix(inside, color, std::clamp(distance / width, 0.0f, 1.0f));
        };
        // Later grounds cover earlier ones: that around terrain lies over the shore, and the shore
        // over paths. With stray 0 a path has its full colour from 0.3 within its edge and is gone
        // 1.7 outside; stray moves that by up to 0.7 either way.
        border(Mix(Rgb(0x8c7450), Rgb(0x7f694a), Patches(x, z, 4, 3)),
               DistanceTo(m_Map.paths, x, z) + stray + 0.3f, 2);
        border(Rgb(0x837f58), shore - 0.2f, 2.2f);
        border(Rgb(0x6a6a56), DistanceTo(m_Map.terrain, x, z), 1.6f);
        return color;
    }

    // Corners near the water's edge lie on it, or the bank would look like a saw.
    Vector2 ToShore(Vector2 place) const {
        constexpr float STEP = 0.05f;
        const float distance = DistanceTo(m_Map.water, place.x, place.y) - WATERS_EDGE;
        if (std::abs(distance) > FACET * 0.42f)
            return place;
        // Two small steps measure how fast the distance grows along x and z, which gives the
        // direction away from the water. Beside a straight bank, a corner 0.5 outside the line
        // goes back by 0.5 and lands on it.
        const Vector2 away{DistanceTo(m_Map.water, place.x + STEP, place.y) - WATERS_EDGE - distance,
                           DistanceTo(m_Map.water, place.x, place.y + STEP) - WATERS_EDGE - distance};
        return place - away * (distance / STEP);
    }

    void AddGround() {
        // A corner is shifted by up to 0.495 along each axis, and the shift depends on its grid
        // place alone. So the facets that share it get the same corner and no gap opens between
        // them.
        const auto at = [&](int32_t column, int32_t row) {
            const float x = float(column) * FACET, z = float(row) * FACET;
            return ToShore(
                {x + (Chance(x, z, 5) - 0.5f) * FACET * 0.66f, z + (Chance(x, z, 6) - 0.5f) * FACET * 0.66f});
        };
        const int32_t columns = int32_t((m_HalfWidth + BEYOND) / FACET),
                      rows = int32_t((m_HalfLength + BEYOND) / FACET);
        for (int32_t column = -columns; column < columns; ++column) {
            for (int32_t row = -rows; row < rows; ++row) {
                const Vector2 a = at(column, row), b = at(column, row + 1), c = at(column + 1, row + 1),
                              d = at(column + 1, row);
                AddFacet(a, b, c);
                AddFacet(a, c, d);
            }
        }
    }

    void AddFacet(Vector2 a, Vector2 b, Vector2 c) {
        // The middle decides for the facet as a whole whether it is water or ground and which
        // piece gets it, so a facet may reach over the border of its piece.
        const Vector2 middle = (a + b + c) / 3;
        const float shore = DistanceTo(m_Map.water, middle.x, middle.y);
        const Color color = shore < WATERS_EDGE ? WaterColor(middle.x, middle.y, -shore)
                                                : GroundColor(middle.x, middle.y, shore);
        Piece& piece = PieceAt(middle.x, middle.y);
        (shore < WATERS_EDGE ? piece.water : piece.ground) +=
            Line("flat #%02x%02x%02x corners %.2f %.2f %.2f %.2f %.2f %.2f", unsigned(color.r * 255),
                 unsigned(color.g * 255), unsigned(color.b * 255), a.x, a.y, b.x, b.y, c.x, c.y);
    }

    // ---- what stands on it

    void AddThing(const MapShape& shape) {
        using Add = void (Scenery::*)(const MapShape&);
        // A look that a map may use needs an entry here; the word in the map picks the method.
        // Others stop the packing with the map's name.
        static const std::map<std::string, Add> ADDERS = {
            {"Palisade", &Scenery::AddPalisade}, {"Hut", &Scenery::AddHut},    {"Totem", &Scenery::AddTotem},
            {"Ruin", &Scenery::AddRuin},         {"Rock", &Scenery::AddRock},  {"Log", &Scenery::AddLog},
            {"Cliff", &Scenery::AddCliff},       {"Tall", &Scenery::AddGrass},
        };
        const auto adder = ADDERS.find(shape.look);
        if (adder == ADDERS.end())
            throw std::runtime_error("Map/" + m_Name + ".map: nobody knows what \"" + shape.look +
                                     "\" looks like");
        (this->*adder->second)(shape);
    }

    // Calls for places along a shape's longer axis, with the part of the way from its middle, in units.
    template <typename F>
    static void Along(const MapShape& shape, float step, F add) {
        const Vector3 middle = shape.position.vec3(), ahead = shape.forward.vec3();
        const float length = float(shape.size.z) / 1000;
        // The shape's size.z, which lies along forward, is cut into equal parts near the step, at
        // least one, and add gets the middle of each. A length of 4 with a step of 1.5 gives 3
        // parts, at -1.33, 0 and 1.33.
        const auto count = std::max(int32_t(std::lround(length / step)), 1);
        for (int32_t i = 0; i < count; ++i) {
            const float way = (float(i) + 0.5f) / float(count) * length - length / 2;
            add(middle.x + ahead.x * way, middle.z + ahead.z * way, i, count);
        }
    }
    static float TurnOf(const MapShape& shape) {
        return std::atan2(float(shape.forward.x), float(shape.forward.z)) * DEGREES;
    }

    // A node of its own, which fades when it hides the player. The size is the collider's, in the node's
    // space.
    void AddNode(const char* name, const std::string& mesh, Vector3 place, float turn, float scale,
                 Vector3 size, const char* material = nullptr) {
        m_Nodes += Line("    node %s\n        position = %.2f %.2f %.2f\n        euler = 0 %.1f 0\n        "
                        "scale = %.2f",
                        name, place.x, place.y, place.z, turn, scale) +
                   "        [MeshRenderer]\n            m_Mesh = " + mesh + ".gltf\n";
        if (material != nullptr)
            m_Nodes += Line("            m_Materials = %s", material);
        // The box is centred at half its height, so that it stands on the node's foot; the node's
        // scale enlarges it too. A height of 0 gives no collider.
        if (size.y > 0)
            m_Nodes += Line(
                "        [BoxCollider]\n            m_Size = %.2f %.2f %.2f\n            m_Center = 0 %.2f 0",
                size.x, size.y, size.z, size.y / 2);
    }
    // The same with a shape of its own, made in the node's space.
    void AddOwn(const char* name, const MapShape& shape, float height, std::string text) {
        // The shape's text is in world units with its length along z, so the scale is 1 and TurnOf
        // brings z to forward. m_Made grows with each shape, which makes the number in the name
        // unique. The node names the .gltf that AssetMaker makes of the .shape.
        const Vector3 size = shape.size.vec3();
        const std::string path = Folder() + name + "_" + std::to_string(m_Made.size());
        m_Made.push_back({path + ".shape", std::move(text)});
        AddNode(name, path, Flat(shape.position.vec3()), TurnOf(shape), 1, {size.x, height, size.z});
    }
    std::string Folder() const { return "Model/Map/" + m_Name + "/"; }
    static Vector3 Flat(Vector3 place) { return {place.x, 0, place.z}; }

    void Use(std::string Piece::* where, const char* shape, float x, float z, float scale) {
        PieceAt(x, z).*where += Line("use Map/%s at %.2f 0 %.2f turn 0 %.0f 0 scale %.2f", shape, x, z,
                                     Chance(x, z, 10) * 360, scale);
    }

    void AddPalisade(const MapShape& shape) {
        std::string text;
        const Vector3 middle = shape.position.vec3(), ahead = shape.forward.vec3();
        Along(shape, 0.5f, [&](float x, float z, int32_t i, int32_t count) {
            // Along gives world places, but the shape wants the way along its own z, so the place
            // is projected back on forward.
            const float way = (x - middle.x) * ahead.x + (z - middle.z) * ahead.z;
            const bool isPost = i == 0 || i == count - 1;
            const float height = isPost ? 2.9f : 1.75f + Chance(x, z, 11) * 0.55f,
                        radius = isPost ? 0.38f : 0.28f;
            const char* wood = i % 3 == 0 ? "#7a4f2c" : i % 3 == 1 ? "#8f6036" : "#835530";
            const float lean = (Chance(x, z, 12) - 0.5f) * 7, tilt = (Chance(x, z, 13) - 0.5f) * 6;
            text += Line("tower %s sides 6 profile -0.2 %.2f %.2f %.2f at 0 0 %.2f turn %.1f 0 %.1f", wood,
                         radius, height, radius * 0.92f, way, lean, tilt);
            text += Line("tower #e6cb9c sides 6 profile %.2f %.2f %.2f 0 at 0 0 %.2f turn %.1f 0 %.1f",
                         height, radius * 0.9f, height + 0.62f, way, lean, tilt);
            if (isPost)
                text += Line("tower #c9452f sides 6 profile %.2f %.2f %.2f %.2f at 0 0 %.2f", height - 0.75f,
                             radius + 0.04f, height - 0.35f, radius + 0.03f, way);
            else if (i % 2 == 0) // tied to the bars
                text += Line("box #e9dcc0 size 0.86 0.2 0.12 at 0 %.2f %.2f turn %.0f 0 0",
                             i % 4 == 0 ? 0.62f : 1.42f, way, lean * 4);
        });
        // The bars are at the heights of the ties, which alternate: logs 4 and 8 are tied at 0.62,
        // logs 6 and 10 at 1.42.
        for (const float height : {0.62f, 1.42f})
            text += Line("box #6b4528 size 0.74 0.17 %.2f at 0 %.2f 0", float(shape.size.z) / 1000, height);
        AddOwn("Palisade", shape, 2.5f, std::move(text));
        Along(shape, 1.3f, [&](float x, float z, int32_t i, int32_t) {
            // Tufts go to either side by turns; (ahead.z, -ahead.x) is at right angles to forward.
            // They belong to the piece and so stay when the palisade fades.
            const float side = i % 2 == 0 ? 0.55f : -0.55f;
            Use(&Piece::plants, "Tuft", x + ahead.z * side, z - ahead.x * side, 1 + Chance(x, z, 14) * 0.6f);
        });
    }

    void AddHut(const MapShape& shape) {
        const Vector3 middle = Flat(shape.position.vec3());
        // The tent's model counts as 2.5 wide: a hut of 5 gets scale 2 and thereby a collider of 4
        // by 4.8 by 4.
        const float scale = float(std::max(shape.size.x, shape.size.z)) / 1000 / 2.5f;
        AddNode("Hut", Chance(middle.x, middle.z, 21) < 0.5f ? "Model/Lobby/TentRed" : "Model/Lobby/TentBlue",
                middle, 150 + Chance(middle.x, middle.z, 22) * 60, scale, {2, 2.4f, 2});
    }
    void AddTotem(const MapShape& shape) {
        AddNode("Totem", "Model/Lobby/Totem", Flat(shape.position.vec3()), 180, 1.7f, {1, 3, 1});
    }
    void AddRock(const MapShape& shape) {
        const Vector3 middle = Flat(shape.position.vec3());
        // The size is a diameter in thousandths, so 3000 gives a radius of 1.5 units, which is
        // also the scale.
        const float radius = float(shape.size.x) / 2000;
        AddNode("Rock", "Model/Map/Boulder", middle, Chance(middle.x, middle.z, 31) * 360, radius,
                {1.6f, 1, 1.6f});
        for (uint32_t i = 0; i < 4; ++i) { // bushes lean against it
            const float angle = Chance(middle.x, middle.z, 32 + i) * 2 * PI;
            const float x = middle.x + std::cos(angle) * radius * 0.95f,
                        z = middle.z + std::sin(angle) * radius * 0.95f;
            if (i < 2)
                Use(&Piece::things, "Bush", x, z, 0.6f + Chance(x, z, 40) * 0.5f);
            else
                Use(&Piece::plants, "Tuft", x, z, 1.6f);
        }
    }
    void AddLog(const MapShape& shape) {
        const Vector3 middle = shape.position.vec3(), ahead = shape.forward.vec3();
        // The log lies along its longer side, whichever that is; when that is x, the direction is
        // at right angles to forward. A size of 1000 by 4000 gives half 2 and thick 1.
        const bool isWide = shape.size.x > shape.size.z;
        const Vector3 along = isWide ? Vector3{ahead.z, 0, -ahead.x} : ahead;
        const float half = float(std::max(shape.size.x, shape.size.z)) / 2000;
        const float thick = float(std::min(shape.size.x, shape.size.z)) / 1000;
        const auto add = [&](const char* color, float from, float to, float height, float first, float last) {
            const Vector3 a = middle + along * (half * from), b = middle + along * (half * to);
            PieceAt(middle.x, middle.z).things +=
                Line("limb %s from %.2f %.2f %.2f to %.2f %.2f %.2f size %.2f %.2f sides 8", color, a.x,
                     height, a.z, b.x, height, b.z, first, last);
        };
        // from and to are parts of the half length. The pale ends are thinner than the bark and
        // reach 1% beyond it, so they show as cut faces. The last limb is a green strip set
        // higher, from the middle to 0.7.
        add("#7a5230", -1, 1, thick / 2, thick * 1.05f, thick * 0.95f);
        add("#e0bd88", -1.01f, -0.9f, thick / 2, thick * 0.9f, thick * 0.9f);
        add("#e0bd88", 0.9f, 1.01f, thick / 2, thick * 0.8f, thick * 0.8f);
        add("#5f824b", 0, 0.7f, thick * 0.62f, thick * 0.85f, thick * 0.6f);
    }
    void AddRuin(const MapShape& shape) {
        std::string text;
        const Vector3 middle = shape.position.vec3(), ahead = shape.forward.vec3();
        const float width = float(shape.size.x) / 1000;
        Along(shape, 1.5f, [&](float x, float z, int32_t, int32_t) {
            const float way = (x - middle.x) * ahead.x + (z - middle.z) * ahead.z;
            // The box is 0.2 taller than the height and set 0.1 lower, so it reaches 0.2 into the
            // ground. A ruin of 6 gets 4 blocks 1.5 apart that are 1.62 long and so overlap. The
            // tallest stays below 2.5, the collider's height.
            const float height = 0.8f + Chance(x, z, 51) * 1.7f;
            text += Line("box %s size %.2f %.2f 1.62 taper 0.93 at 0 %.2f %.2f turn 0 %.1f 0 rough 0.07",
                         Chance(x, z, 52) < 0.4f ? "#948c80" : "#a89f94", width, height + 0.2f,
                         height / 2 - 0.1f, way, (Chance(x, z, 53) - 0.5f) * 8);
            if (Chance(x, z, 54) < 0.45f)
                text += Line("box #6d8a52 size %.2f 0.14 1.3 at 0 %.2f %.2f rough 0.05", width * 0.95f,
                             height, way);
            if (Chance(x, z, 55) < 0.5f)
                Use(&Piece::plants, "Tuft", x + ahead.z * width * 0.6f, z - ahead.x * width * 0.6f, 1.5f);
        });
        AddOwn("Ruin", shape, 2.5f, std::move(text));
    }
    void AddCliff(const MapShape& shape) {
        const float width = float(shape.size.x) / 1000;
        Along(shape, width * 0.55f, [&](float x, float z, int32_t, int32_t) {
            // Crags stand closer than they are wide: with a width of 4 they come about every 2.2,
            // with colliders at least 3.2 wide, so they overlap into one wall.
            const float scale = width * (0.5f + Chance(x, z, 61) * 0.14f);
            AddNode("Crag", "Model/Map/Crag", {x, 0, z}, Chance(x, z, 63) * 360, scale, {1.6f, 1, 1.6f});
            if (Chance(x, z, 64) < 0.6f)
                AddTree({x, scale * 0.9f, z}, 0.55f + Chance(x, z, 65) * 0.2f);
        });
    }
    void AddTree(Vector3 place, float scale) {
        AddNode("Tree", "Model/Map/Fir", place, Chance(place.x, place.z, 83) * 360, scale, {2, 5, 2},
                "Model/Map/Trees.material");
    }

    // Thick enough to tell where one is hidden.
    void AddGrass(const MapShape& shape) {
        const Vector3 middle = shape.position.vec3(), ahead = shape.forward.vec3();
        const float width = float(shape.size.x) / 1000, length = float(shape.size.z) / 1000;
        constexpr float STEP = 0.6f;
        // Tufts stand in a grid of 0.6 turned with the shape, each shifted by up to 0.3 so that
        // the rows don't show. A round patch leaves out the grid's corners. Each tuft goes to the
        // piece of its own place, so a patch may be spread over several.
        for (float across = -width / 2; across <= width / 2; across += STEP) {
            for (float along = -length / 2; along <= length / 2; along += STEP) {
                if (shape.isRound && std::hypot(across, along) > width / 2)
                    continue;
                float x = middle.x + ahead.z * across + ahead.x * along,
                      z = middle.z - ahead.x * across + ahead.z * along;
                x += (Chance(x, z, 71) - 0.5f) * STEP;
                z += (Chance(x, z, 72) - 0.5f) * STEP;
                Use(&Piece::plants, "TallGrass", x, z, 0.85f + Chance(x, z, 74) * 0.4f);
            }
        }
    }

    // ---- what fills the valley

    bool IsFree(float x, float z, float distance) const {
        // Paths and tall grass aren't asked about; AddSmallThings tests the paths itself, with a
        // smaller distance.
        return DistanceTo(m_Map.walls, x, z) > distance && DistanceTo(m_Map.terrain, x, z) > distance &&
               DistanceTo(m_Map.water, x, z) > distance;
    }

    // Nobody comes there, so it may be thick. Equal trees are one draw.
    void AddForest() {
        constexpr float STEP = 4.6f;
        for (float x = -m_HalfWidth - BEYOND; x < m_HalfWidth + BEYOND; x += STEP) {
            for (float z = -m_HalfLength - BEYOND; z < m_HalfLength + BEYOND; z += STEP) {
                // Below 0 within the map, which the loops cross as well. Trees begin at 2.2 and
                // are shifted by up to 1, so none stands nearer than 1.2 to the map; they end at
                // about 16, while the ground goes on to about 22.
                const float beyond = std::max(std::abs(x) - m_HalfWidth, std::abs(z) - m_HalfLength);
                if (beyond < 2.2f || beyond > FOREST || DistanceTo(m_Map.water, x, z) < 1.5f)
                    continue;
                AddTree({x + (Chance(x, z, 81) - 0.5f) * 2, 0, z + (Chance(x, z, 82) - 0.5f) * 2},
                        0.8f + Chance(x, z, 84) * 0.45f);
            }
        }
    }

    // Nothing of it stops anybody: tufts, flowers and pebbles, in groups and off the paths.
    void AddSmallThings() {
        constexpr float STEP = 1.9f;
        for (float gx = -m_HalfWidth; gx < m_HalfWidth; gx += STEP) {
            for (float gz = -m_HalfLength; gz < m_HalfLength; gz += STEP) {
                const float x = gx + Chance(gx, gz, 91) * STEP, z = gz + Chance(gx, gz, 92) * STEP;
                // Where group is below 0.5 the ground stays bare, which makes the groups.
                // Elsewhere, on free places, about 45 in 100 become tufts, 8 flowers, 9 pebbles
                // and 38 nothing.
                const float group = Patches(x, z, 7, 93), kind = Chance(x, z, 94);
                if (group < 0.5f || kind > 0.62f || !IsFree(x, z, 0.8f) ||
                    DistanceTo(m_Map.paths, x, z) < 0.7f)
                    continue;
                const float size = 0.75f + Chance(x, z, 95) * 0.6f;
                if (kind < 0.45f)
                    Use(&Piece::plants, "Tuft", x, z, size);
                else if (kind < 0.53f)
                    Use(&Piece::plants, "Flowers", x, z, size);
                else
                    Use(&Piece::things, "Pebbles", x, z, size);
            }
        }
    }

    // ---- the files

    std::vector<Source> Finish() {
        std::string scene = "node " + m_Name + "\n";
        const auto add = [&](const std::string& name, std::string& shape, const char* material) {
            if (shape.empty())
                return;
            const std::string path = Folder() + name;
            // AssetMaker calls MakeScenery before its makers, so these shapes become the .gltf
            // files that the nodes name.
            m_Made.push_back({path + ".shape", std::move(shape)});
            scene +=
                "    node " + name + "\n        [MeshRenderer]\n            m_Mesh = " + path + ".gltf\n";
            if (material != nullptr)
                scene += std::string("            m_Materials = ") + material + "\n";
        };
        // The map keeps its pieces in order, so the template's lines come out the same each time.
        // Piece (-1, 0), from -40 to 0 along x, gives Ground_-1_0.
        for (auto& [place, piece] : m_Pieces) {
            const std::string name = std::to_string(place.first) + "_" + std::to_string(place.second);
            add("Ground_" + name, piece.ground, "Model/Lobby/Ground.material");
            add("Water_" + name, piece.water, "Model/Map/Water.material");
            add("Plants_" + name, piece.plants, "Model/Map/Plants.material");
            add("Things_" + name, piece.things, nullptr);
        }
        m_Made.push_back({"Model/Map/" + m_Name + ".template", scene + m_Nodes});
        return std::move(m_Made);
    }

    const BattleMap& m_Map;
    const std::string m_Name;
    float m_HalfWidth = 0, m_HalfLength = 0;
    std::map<std::pair<int32_t, int32_t>, Piece> m_Pieces;
    std::string m_Nodes;
    std::vector<Source> m_Made;
};

} // namespace

std::vector<Source> MakeScenery(const Source& map) {
    // Map/Valley.map gives the name Valley. The map that is read is a temporary to which Scenery
    // keeps a reference; it lives until the end of the statement, so Make has to be called within
    // it.
    const size_t folder = map.path.rfind('/') + 1;
    return Scenery(ReadMapSource(map.bytes, map.path), map.path.substr(folder, map.path.rfind('.') - folder))
        .Make();
}

} // namespace client
