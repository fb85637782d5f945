#include "core/text.h"
#include "engine/math/vector.h"
#include "navigation/map_source.h"
#include "pack/asset_maker.h"

#include <algorithm>
#include <cmath>
#include <cstdarg>
#include <cstdio>
#include <map>

// A battle's map says what stands where; here it becomes something to look at. All of it is written as
// shapes, in pieces that are skipped where the camera doesn't look: the ground, which throws no shadows, and
// what stands on it.

namespace client {

namespace {

constexpr float PIECE = 40;   // world units along each side
constexpr float BEYOND = 16;  // of ground and forest around the map
constexpr float FACET = 1.7f; // of the ground

// Always the same for the same place, from 0 to 1.
float Chance(float x, float z, uint32_t which) {
    uint32_t n = uint32_t(int32_t(std::lround(x * 64))) * 73856093u ^
                 uint32_t(int32_t(std::lround(z * 64))) * 83492791u ^ which * 2654435761u;
    n = (n ^ n >> 15) * 2246822519u;
    n = (n ^ n >> 13) * 3266489917u;
    return float((n ^ n >> 16) >> 8) / float(1 << 24);
}

// The same, but changing slowly: large soft patches.
float Patches(float x, float z, float size, uint32_t which) {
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

struct Piece {
    std::string ground, things;
};

class Scenery {
public:
    Scenery(const BattleMap& map, std::string name) : m_Map(map), m_Name(std::move(name)) {}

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
    [[gnu::format(printf, 4, 5)]] void Put(float x, float z, const char* line, ...) {
        char text[400];
        va_list values;
        va_start(values, line);
        std::vsnprintf(text, sizeof text, line, values);
        va_end(values);
        PieceAt(x, z).things += std::string(text) + "\n";
    }
    Piece& PieceAt(float x, float z) {
        return m_Pieces[{int32_t(std::floor(x / PIECE)), int32_t(std::floor(z / PIECE))}];
    }

    // ---- the ground

    // How far a place is from the nearest of these; below 0 within one.
    static float DistanceTo(const std::vector<MapShape>& shapes, float x, float z) {
        float nearest = 1e9f;
        for (const MapShape& shape : shapes) {
            const Vector3 middle = shape.position.vec3(), size = shape.size.vec3(),
                          ahead = shape.forward.vec3();
            const float dx = x - middle.x, dz = z - middle.z;
            float distance = std::hypot(dx, dz) - size.x / 2;
            if (!shape.isRound) {
                const float along = std::abs(dx * ahead.x + dz * ahead.z) - size.z / 2;
                const float across = std::abs(dx * ahead.z - dz * ahead.x) - size.x / 2;
                distance = std::hypot(std::max(along, 0.0f), std::max(across, 0.0f)) +
                           std::min(std::max(along, across), 0.0f);
            }
            nearest = std::min(nearest, distance);
        }
        return nearest;
    }

    Color GroundColor(float x, float z) const {
        const float patch = Patches(x, z, 6.5f, 1);
        Color color = patch < 0.5f ? Mix(Rgb(0x4b7047), Rgb(0x54794a), patch * 2)
                                   : Mix(Rgb(0x54794a), Rgb(0x5f824b), patch * 2 - 1);
        const float stray = (Patches(x, z, 3, 2) - 0.5f) * 1.4f;
        if (const float path = DistanceTo(m_Map.paths, x, z) + stray; path < 1.6f)
            color = path < 0 ? Mix(Rgb(0x8a7350), Rgb(0x7d6a4c), Patches(x, z, 4, 3)) : Rgb(0x71794a);
        if (const float shore = DistanceTo(m_Map.water, x, z); shore < 1.1f)
            color = shore < -0.2f  ? Mix(Rgb(0x3f7f9a), Rgb(0x4f92a8), Patches(x, z, 5, 4))
                    : shore < 0.4f ? Rgb(0xb7a97c)
                                   : Rgb(0x7f8550);
        if (DistanceTo(m_Map.terrain, x, z) < 0.8f)
            color = Rgb(0x6f6a5c);
        return color;
    }

    void AddGround() {
        const auto at = [&](int32_t column, int32_t row) {
            const float x = float(column) * FACET, z = float(row) * FACET;
            return Vector2{x + (Chance(x, z, 5) - 0.5f) * FACET * 0.66f,
                           z + (Chance(x, z, 6) - 0.5f) * FACET * 0.66f};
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
        const Vector2 middle = (a + b + c) / 3;
        const Color color = GroundColor(middle.x, middle.y);
        char line[160];
        std::snprintf(line, sizeof line, "flat #%02x%02x%02x corners %.2f %.2f %.2f %.2f %.2f %.2f\n",
                      unsigned(color.r * 255), unsigned(color.g * 255), unsigned(color.b * 255), a.x, a.y,
                      b.x, b.y, c.x, c.y);
        PieceAt(middle.x, middle.y).ground += line;
    }

    // ---- what stands on it

    void AddThing(const MapShape& shape) {
        using Add = void (Scenery::*)(const MapShape&);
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
        const auto count = std::max(int32_t(std::lround(length / step)), 1);
        for (int32_t i = 0; i < count; ++i) {
            const float way = (float(i) + 0.5f) / float(count) * length - length / 2;
            add(middle.x + ahead.x * way, middle.z + ahead.z * way, i, count);
        }
    }
    static float TurnOf(const MapShape& shape) {
        return std::atan2(float(shape.forward.x), float(shape.forward.z)) * DEGREES;
    }

    void AddPalisade(const MapShape& shape) {
        const float turn = TurnOf(shape);
        Along(shape, 0.52f, [&](float x, float z, int32_t i, int32_t count) {
            const bool isPost = i == 0 || i == count - 1;
            const float height = isPost ? 3.1f : 2.1f + Chance(x, z, 11) * 0.5f,
                        radius = isPost ? 0.36f : 0.27f;
            const char* wood = i % 3 == 0 ? "#7a4f2c" : i % 3 == 1 ? "#8a5c34" : "#835530";
            Put(x, z, "tower %s sides 6 profile 0 %.2f %.2f %.2f %.2f 0 at %.2f 0 %.2f turn %.1f %.0f %.1f",
                wood, radius, height, radius * 0.9f, height + 0.5f, x, z, (Chance(x, z, 12) - 0.5f) * 7, turn,
                (Chance(x, z, 13) - 0.5f) * 5);
            Put(x, z, "tower #e2c79a sides 6 profile %.2f %.2f %.2f 0 at %.2f 0 %.2f turn 0 %.0f 0",
                height + 0.12f, radius * 0.72f, height + 0.52f, x, z, turn);
            if (isPost)
                Put(x, z, "tower #c9452f sides 6 profile %.2f %.2f %.2f %.2f at %.2f 0 %.2f turn 0 %.0f 0",
                    height - 0.7f, radius + 0.03f, height - 0.35f, radius + 0.02f, x, z, turn);
        });
        const float length = float(shape.size.z) / 1000;
        const Vector3 middle = shape.position.vec3();
        for (const float height : {0.7f, 1.6f})
            Put(middle.x, middle.z, "box #6b4528 size 0.72 0.16 %.2f at %.2f %.2f %.2f turn 0 %.1f 0", length,
                middle.x, height, middle.z, turn);
    }

    void AddHut(const MapShape& shape) {
        const Vector3 middle = shape.position.vec3();
        const float scale = float(std::max(shape.size.x, shape.size.z)) / 1000 / 2.5f;
        Put(middle.x, middle.z, "use Lobby/%s at %.2f 0 %.2f turn 0 %.0f 0 scale %.2f",
            Chance(middle.x, middle.z, 21) < 0.5f ? "TentRed" : "TentBlue", middle.x, middle.z,
            150 + Chance(middle.x, middle.z, 22) * 60, scale);
    }
    void AddTotem(const MapShape& shape) {
        const Vector3 middle = shape.position.vec3();
        Put(middle.x, middle.z, "use Lobby/Totem at %.2f 0 %.2f turn 0 180 0 scale 1.7", middle.x, middle.z);
    }
    void AddRock(const MapShape& shape) {
        const Vector3 middle = shape.position.vec3();
        const float radius = float(shape.size.x) / 2000;
        Put(middle.x, middle.z, "use Lobby/Rock at %.2f -0.1 %.2f turn 0 %.0f 0 scale %.2f", middle.x,
            middle.z, Chance(middle.x, middle.z, 31) * 360, radius / 0.6f);
        // Smaller ones and bushes lean against it.
        for (uint32_t i = 0; i < 5; ++i) {
            const float angle = Chance(middle.x, middle.z, 32 + i) * 2 * PI;
            const float x = middle.x + std::cos(angle) * radius * 0.95f,
                        z = middle.z + std::sin(angle) * radius * 0.95f;
            if (i < 2)
                Put(x, z, "use Lobby/Rock at %.2f -0.05 %.2f turn 0 %.0f 0 scale %.2f", x, z, angle * DEGREES,
                    radius * 0.5f);
            else
                AddBush(x, z, 0.5f + Chance(x, z, 40) * 0.4f);
        }
    }
    void AddBush(float x, float z, float size) {
        Put(x, z,
            "tower %s sides 7 profile 0 %.2f %.2f %.2f %.2f %.2f at %.2f 0 %.2f rough 0.12 turn 0 %.0f 0",
            Chance(x, z, 41) < 0.5f ? "#3d6a3c" : "#4a7a42", size, size * 0.6f, size * 1.05f, size * 1.3f,
            size * 0.4f, x, z, Chance(x, z, 42) * 360);
    }
    void AddLog(const MapShape& shape) {
        const Vector3 middle = shape.position.vec3(), ahead = shape.forward.vec3();
        const bool isWide = shape.size.x > shape.size.z;
        const Vector3 along = isWide ? Vector3{ahead.z, 0, -ahead.x} : ahead;
        const float half = float(std::max(shape.size.x, shape.size.z)) / 2000;
        const float thick = float(std::min(shape.size.x, shape.size.z)) / 1000;
        const Vector3 from = middle - along * half, to = middle + along * half;
        Put(middle.x, middle.z, "limb #7a5230 from %.2f %.2f %.2f to %.2f %.2f %.2f size %.2f %.2f sides 8",
            from.x, thick / 2, from.z, to.x, thick / 2, to.z, thick * 1.05f, thick * 0.95f);
        Put(middle.x, middle.z, "limb #5f824b from %.2f %.2f %.2f to %.2f %.2f %.2f size %.2f sides 6",
            middle.x, thick * 0.62f, middle.z, to.x, thick * 0.62f, to.z, thick * 0.85f);
    }
    void AddRuin(const MapShape& shape) {
        const float turn = TurnOf(shape), width = float(shape.size.x) / 1000;
        Along(shape, 1.5f, [&](float x, float z, int32_t, int32_t) {
            const float height = 0.8f + Chance(x, z, 51) * 2;
            Put(x, z, "box %s size %.2f %.2f 1.62 taper 0.94 at %.2f %.2f %.2f turn 0 %.1f 0 rough 0.07",
                Chance(x, z, 52) < 0.4f ? "#948c80" : "#a39b90", width, height, x, height / 2, z,
                turn + (Chance(x, z, 53) - 0.5f) * 6);
            if (Chance(x, z, 54) < 0.4f)
                Put(x, z, "box #6d8a52 size %.2f 0.1 1.2 at %.2f %.2f %.2f turn 0 %.1f 0 rough 0.05",
                    width * 0.9f, x, height, z, turn);
        });
    }
    void AddCliff(const MapShape& shape) {
        const float width = float(shape.size.x) / 1000, height = float(shape.size.y) / 1000;
        Along(shape, 3, [&](float x, float z, int32_t, int32_t) {
            const float tall = height * (0.35f + Chance(x, z, 61) * 0.35f);
            Put(x, z,
                "tower %s sides 7 profile 0 %.2f %.2f %.2f %.2f %.2f at %.2f -0.1 %.2f turn 0 %.0f 0 rough "
                "0.22",
                Chance(x, z, 62) < 0.5f ? "#857d72" : "#938b80", width * 0.56f, tall * 0.6f, width * 0.48f,
                tall, width * 0.3f, x, z, Chance(x, z, 63) * 360);
            if (Chance(x, z, 64) < 0.5f)
                Put(x, z, "use Lobby/Pine at %.2f %.2f %.2f scale 1.1", x, tall - 0.3f, z);
        });
    }

    // Blades that reach to a person's shoulders, thick enough to tell where one is hidden.
    void AddGrass(const MapShape& shape) {
        const Vector3 middle = shape.position.vec3(), ahead = shape.forward.vec3();
        const float width = float(shape.size.x) / 1000, length = float(shape.size.z) / 1000;
        constexpr float STEP = 0.62f;
        for (float across = -width / 2; across <= width / 2; across += STEP) {
            for (float along = -length / 2; along <= length / 2; along += STEP) {
                if (shape.isRound && std::hypot(across, along) > width / 2)
                    continue;
                float x = middle.x + ahead.z * across + ahead.x * along,
                      z = middle.z - ahead.x * across + ahead.z * along;
                x += (Chance(x, z, 71) - 0.5f) * STEP;
                z += (Chance(x, z, 72) - 0.5f) * STEP;
                Put(x, z,
                    "tower %s sides 3 profile 0 0.17 %.2f 0.1 %.2f 0 at %.2f 0 %.2f turn %.0f %.0f %.0f",
                    Chance(x, z, 73) < 0.3f   ? "#a8a95a"
                    : Chance(x, z, 73) < 0.6f ? "#8fa552"
                                              : "#7f9a4c",
                    0.7f, 1.1f + Chance(x, z, 74) * 0.45f, x, z, (Chance(x, z, 75) - 0.5f) * 30,
                    Chance(x, z, 76) * 360, (Chance(x, z, 77) - 0.5f) * 30);
            }
        }
    }

    // ---- what fills the valley

    bool IsFree(float x, float z, float distance) const {
        return DistanceTo(m_Map.walls, x, z) > distance && DistanceTo(m_Map.terrain, x, z) > distance &&
               DistanceTo(m_Map.water, x, z) > distance;
    }

    // Nobody comes there, so it may be thick.
    void AddForest() {
        constexpr float STEP = 4.2f;
        for (float x = -m_HalfWidth - BEYOND; x < m_HalfWidth + BEYOND; x += STEP) {
            for (float z = -m_HalfLength - BEYOND; z < m_HalfLength + BEYOND; z += STEP) {
                const float beyond = std::max(std::abs(x) - m_HalfWidth, std::abs(z) - m_HalfLength);
                if (beyond < 0.8f || beyond > BEYOND - 2 || DistanceTo(m_Map.water, x, z) < 1)
                    continue;
                const float tx = x + (Chance(x, z, 81) - 0.5f) * 2, tz = z + (Chance(x, z, 82) - 0.5f) * 2;
                Put(tx, tz, "use Lobby/Pine at %.2f 0 %.2f turn 0 %.0f 0 scale %.2f", tx, tz,
                    Chance(x, z, 83) * 360, 2 + Chance(x, z, 84) * 1.1f);
            }
        }
    }

    // Nothing of it stops anybody: tufts, flowers and pebbles, in groups and off the paths.
    void AddSmallThings() {
        constexpr float STEP = 2.3f;
        for (float gx = -m_HalfWidth; gx < m_HalfWidth; gx += STEP) {
            for (float gz = -m_HalfLength; gz < m_HalfLength; gz += STEP) {
                const float x = gx + Chance(gx, gz, 91) * STEP, z = gz + Chance(gx, gz, 92) * STEP;
                const float group = Patches(x, z, 9, 93), kind = Chance(x, z, 94);
                if (group < 0.45f || kind > 0.55f || !IsFree(x, z, 0.8f) ||
                    DistanceTo(m_Map.paths, x, z) < 0.6f)
                    continue;
                if (kind < 0.3f)
                    Put(x, z,
                        "tower %s sides 3 profile 0 0.07 0.42 0 at %.2f 0 %.2f turn 0 %.0f 0 ring 4 0.12",
                        kind < 0.15f ? "#6f9450" : "#84a058", x, z, Chance(x, z, 95) * 90);
                else if (kind < 0.42f)
                    Put(x, z,
                        "tower #8b867e sides 5 profile 0 0.2 0.16 0.12 at %.2f 0 %.2f turn 0 %.0f 0 rough "
                        "0.03",
                        x, z, Chance(x, z, 95) * 360);
                else
                    Put(x, z, "tower %s sides 5 profile 0.1 0.1 0.2 0.04 at %.2f 0 %.2f",
                        kind < 0.5f ? "#f3ead2" : "#e8c46a", x, z);
            }
        }
    }

    // ---- the files

    std::vector<Source> Finish() const {
        std::vector<Source> made;
        std::string scene = "node " + m_Name + "\n";
        const auto add = [&](const std::string& name, const std::string& shape, const char* material) {
            if (shape.empty())
                return;
            const std::string path = "Model/Map/" + m_Name + "/" + name;
            made.push_back({path + ".shape", shape});
            scene +=
                "    node " + name + "\n        [MeshRenderer]\n            m_Mesh = " + path + ".gltf\n";
            if (material != nullptr)
                scene += std::string("            m_Materials = ") + material + "\n";
        };
        for (const auto& [place, piece] : m_Pieces) {
            const std::string name = std::to_string(place.first) + "_" + std::to_string(place.second);
            add("Ground_" + name, piece.ground, "Model/Lobby/Ground.material");
            add("Things_" + name, piece.things, nullptr);
        }
        made.push_back({"Model/Map/" + m_Name + ".template", scene});
        return made;
    }

    const BattleMap& m_Map;
    const std::string m_Name;
    float m_HalfWidth = 0, m_HalfLength = 0;
    std::map<std::pair<int32_t, int32_t>, Piece> m_Pieces;
};

} // namespace

std::vector<Source> MakeScenery(const Source& map) {
    const size_t folder = map.path.rfind('/') + 1;
    return Scenery(ReadMapSource(map.bytes, map.path), map.path.substr(folder, map.path.rfind('.') - folder))
        .Make();
}

} // namespace client
