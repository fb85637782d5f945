/*
 * Turns the text of a shape into the bytes of a binary glTF model. MakeModel has the text parsed
 * into a tree of lines, and ShapeReader walks it, gathering triangles in the bone they stand below
 * or else in one loose part. A body's line becomes Words, an Add method builds its corners around
 * the body's own origin, and these are then placed, strayed, shaded and perhaps mirrored.
 * GltfWriter makes nodes, meshes and one buffer of the parts. It has to get them in the reader's
 * order, since a parent is known by its index.
 */
#include "core/errors.h"
#include "core/text.h"
#include "engine/math/matrix4.h"
#include "engine/render/color_space.h"
#include "engine/scene/component_field.h"
#include "engine/scene/text_tree.h"
#include "pack/asset_maker.h"

#include <cmath>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>

// A shape is a text of simple bodies with flat sides, one a line, in the client's space (x to the right, y
// up, z ahead):
//
//     wood = #8b5c35                    a name for a colour
//     box wood size 0.8 0.9 0.8 at 0 0.5 0
//     tower #326240 sides 7 profile 0 1 1.1 0    heights and radii, from below
//     field grass size 44 cells 34 profile 0 0 22 5    ground: heights by the distance from its middle
//     bone Chest at 0 0.6 0             moves what stands below it
//         box red size 0.4 0.5 0.3
//     limb wood from 0 0 0 to 0.3 1 0 size 0.1 0.06      a stick, as thick as that at its ends
//     use Tribe/Person                  all of another shape, given by its path below data/Model; one without
//                                       bones may have a place and "scale 2". Colours named before it win.
//     flat green corners 0 0 0 1 1 0    a triangle on the ground, by x and z
//     blade green size 0.1 0.5          a pointed leaf, for materials that show both sides
//
// All may have "at x y z" and "turn x y z" (degrees); a box "taper 0.8" (its upper side's size) and every
// body "rough 0.05", by which its corners stray. "ring 9 0.6" sets that many copies in a circle of that
// radius, "both" another one on the other side of the middle; what "shines" is as light in the dark. A bone
// named again goes on with the first one. The colours @cloth, @trim and @hair are those of the side that
// somebody belongs to.

namespace client {

namespace {

using nlohmann::json;

// The alpha carries a mark: 0 for what shines, 0.25, 0.5 and 0.75 for the colours of a side. It
// has to reach the file unchanged, so shading and the step to linear colours leave it out.
struct Corner {
    Vector3 position;
    Color color;
};
struct Part {
    std::string name;
    // An index in ShapeReader::parts, or -1 for none. A bone is added before the lines below it
    // are read, so a parent's index is smaller than those of its children.
    int32_t parent = -1;
    // Place and turn are relative to the parent, the corners to the part itself.
    Vector3 position;
    Quaternion rotation;
    std::vector<Corner> corners; // three for each triangle
};

// The same for the same place, so that neighbours stay together. From -1 to 1.
float Chance(Vector3 place, int32_t which) {
    // Steps of 1/512 swallow small rounding errors between two ways to the same corner: 0.5 gives
    // 256, and so does 0.5001. Going through int32_t lets negative places wrap around, as a
    // negative float can't be turned into an unsigned number directly.
    auto number = [](float value) { return uint32_t(int32_t(std::lround(value * 512))); };
    uint32_t n = number(place.x) * 73856093u ^ number(place.y) * 19349663u ^ number(place.z) * 83492791u ^
                 uint32_t(which) * 2654435761u;
    n = (n ^ n >> 15) * 2246822519u;
    n = (n ^ n >> 13) * 3266489917u;
    // The upper 24 bits fit a float exactly. Divided by 2^23 they run from 0 to just below 2, so
    // the result can be -1 but stays a little under 1.
    return float(n >> 8) / float(1 << 23) - 1;
}

// A line's words: a kind, a colour or name, then keys, each with its numbers.
struct Words {
    // "box wood size 0.8 0.9 0.8 at 0 0.5 0" gives plain {box, wood} and the keys size and at with
    // three words each. The first two words go to plain whatever they look like, so a colour such
    // as #326240 may stand there.
    explicit Words(std::string_view line) {
        std::string key;
        for (std::string_view word : Text::Split(line, ' ')) {
            if (word.empty())
                continue;
            // The first character decides, so no key may begin with a digit, a dot, a minus or #.
            bool isValue = word.find_first_of("-.0123456789#") == 0;
            if (plain.size() < 2 && values.empty())
                plain.emplace_back(word);
            else if (!isValue && values.contains(std::string(word)))
                throw FormatError("\"" + std::string(word) + "\" stands there twice");
            else if (!isValue)
                values[key = word];
            else if (key.empty())
                throw FormatError("\"" + std::string(word) + "\" belongs to nothing");
            else
                values[key].emplace_back(word);
        }
    }
    // A key that is missing and one without numbers both give the other value.
    float Number(const std::string& key, float otherwise) {
        std::vector<float> numbers = Take(key);
        if (numbers.size() > 1)
            throw FormatError("\"" + key + "\" has one number");
        return numbers.empty() ? otherwise : numbers[0];
    }
    Vector3 Vector(const std::string& key, Vector3 otherwise) {
        std::vector<float> numbers = Take(key);
        if (!numbers.empty() && numbers.size() != 3)
            throw FormatError("\"" + key + "\" has three numbers");
        return numbers.empty() ? otherwise : Vector3{numbers[0], numbers[1], numbers[2]};
    }
    // Takes the key out of the map, so a second call for it finds nothing. What is left in the end
    // is what nobody asked for, and ExpectNoMore complains about that.
    std::vector<float> Take(const std::string& key) {
        std::vector<float> numbers;
        if (auto found = values.extract(key)) {
            for (const std::string& word : found.mapped())
                numbers.push_back(Text::ToFloat(word));
        }
        return numbers;
    }
    // Has to come after the last Take, Number or Vector for the line, or it would refuse keys that
    // are still to be read.
    void ExpectNoMore() const {
        if (!values.empty())
            throw FormatError("\"" + values.begin()->first + "\" means nothing here");
    }

    std::vector<std::string> plain;
    std::map<std::string, std::vector<std::string>> values;
};

// One reader serves a shape and all the shapes it uses: they share the bones, the loose corners
// and the colours. It keeps only a reference to the finder, which has to outlive it.
class ShapeReader {
public:
    ShapeReader(std::string file, const FindSource& find) : m_File(std::move(file)), m_Find(find) {}
    std::vector<Part> parts; // the bones
    Part loose;              // what stands below none

    // Reads the lines of one level into the given part, -1 being none. ReadLine calls it again for
    // what stands below a bone, and Use for a whole other shape.
    void Read(const TextTree& tree, int32_t part) {
        for (const TextTree& line : tree.children) {
            try {
                ReadLine(line, part);
            } catch (const FormatError& error) {
                // An error is given its file and line once, at the innermost line. When a used
                // shape fails, Use doesn't get to put m_File back, so the outer levels still see
                // the inner path here and let the message through as it is.
                if (std::string_view(error.what()).starts_with(m_File))
                    throw;
                throw FormatError(m_File + ":" + std::to_string(line.line) + ": " + error.what());
            }
        }
    }

private:
    void ReadLine(const TextTree& line, int32_t part) {
        if (size_t sign = line.text.find('='); sign != line.text.npos) {
            const std::string value(Text::Trim(line.text.substr(sign + 1)));
            const std::string name(Text::Trim(line.text.substr(0, sign)));
            // Colours stay in the map after a used shape ends, so one named by an earlier "use"
            // also wins over the same name in a later one. In the outermost shape a second naming
            // replaces the first.
            if (m_Depth > 0 && m_Colors.contains(name))
                return; // whoever uses this shape gives it other colours
            Color& color = m_Colors[name];
            if (const auto side = SideColor(value))
                color = *side;
            else
                detail::ReadField(value, color);
            return;
        }
        Words words(line.text);
        if (words.plain.size() < 2)
            throw FormatError("\"" + line.text + "\" should be a body and its colour");
        // These are taken for every kind of line. A bone named again therefore may have them
        // without an error, but keeps its first place and turn.
        Vector3 position = words.Vector("at", {});
        Quaternion rotation = Quaternion::FromEuler(words.Vector("turn", {}));
        if (words.plain[0] == "use") {
            const float scale = words.Number("scale", 1);
            words.ExpectNoMore();
            return Use(words.plain[1], part, Matrix4::From(position, rotation, ONES * scale));
        }
        if (words.plain[0] == "bone") {
            words.ExpectNoMore();
            // Bones are found by name across all shapes read so far, so a shape can hang more on
            // the bones of one it uses. An index is passed on rather than a reference, since bones
            // further down make the vector grow.
            const auto known = std::ranges::find(parts, words.plain[1], &Part::name);
            if (known != parts.end())
                return Read(line, int32_t(known - parts.begin()));
            parts.push_back({words.plain[1], part, position, rotation, {}});
            return Read(line, int32_t(parts.size()) - 1);
        }
        if (!line.children.empty())
            throw FormatError("only bones hold others");
        std::vector<float> ring = words.Take("ring");
        const bool isOnBothSides = words.values.erase("both") > 0;
        m_Rough = words.Number("rough", 0);
        m_Color = ColorOf(words.plain[1]);
        // This replaces the mark of a side, so a shining @cloth no longer counts as cloth.
        if (words.values.erase("shines") > 0)
            m_Color.a = 0;
        // Points into parts, which moves its elements when a bone is added. That can't happen
        // while a body is built, as bodies hold no lines, and each body sets the pointer anew.
        m_Corners = &(part < 0 ? loose : parts[size_t(part)]).corners;
        size_t first = m_Corners->size();
        // Only the body knows its own keys, so the check for leftovers waits until it has taken
        // them.
        AddBody(words);
        words.ExpectNoMore();
        // The body was built at the end of the part's list. It is cut out here to serve as a
        // pattern, and each copy is added again in its place.
        std::vector<Corner> body(m_Corners->begin() + ptrdiff_t(first), m_Corners->end());
        m_Corners->resize(first);
        int32_t copies = ring.empty() ? 1 : std::max(int32_t(ring[0]), 1);
        for (int32_t i = 0; i < copies; ++i) {
            Matrix4 place = Matrix4::From(position, rotation);
            // Read from the right: the body gets its own place, moves ahead by the radius and
            // turns around the middle. "at" thus counts from the spot on the ring, and "ring 9
            // 0.6" sets the copies 40 degrees apart.
            if (ring.size() > 1)
                place = Matrix4::From({}, Quaternion::FromEuler({0, 360.0f * float(i) / float(copies), 0})) *
                        Matrix4::From({0, 0, ring[1]}, {}) * place;
            AddPlaced(body, place);
        }
        // Comes after the copies, so that the whole ring is mirrored, with the same strays and
        // shades on both sides.
        if (isOnBothSides)
            Mirror(first);
    }

    // All of its colours and bones; what follows may add to them.
    void Use(const std::string& name, int32_t part, const Matrix4& place) {
        const Source* other = m_Find("Model/" + name + ".shape");
        if (other == nullptr)
            throw FormatError("there is no shape \"" + name + "\"");
        if (m_File == other->path)
            throw FormatError("\"" + name + "\" uses itself");
        const std::string file = std::exchange(m_File, other->path);
        // Loose corners before this index belong to earlier lines and must not be moved.
        const size_t first = loose.corners.size();
        ++m_Depth;
        Read(TextTree::Parse(other->bytes, other->path), part);
        --m_Depth;
        // Placed only after straying and shading, which depend on where a corner is. A shape used
        // twice thus looks the same in both places.
        for (size_t i = first; i < loose.corners.size(); ++i) {
            Corner& corner = loose.corners[i];
            corner.position = place.Point(corner.position);
        }
        m_File = file;
    }

    void Mirror(size_t first) {
        // A copy, since the loop adds to the list it would otherwise read from.
        const std::vector<Corner> side(m_Corners->begin() + ptrdiff_t(first), m_Corners->end());
        for (size_t i = 0; i < side.size(); i += 3) {
            // Turning x around would make the triangles run the wrong way, so two corners of each
            // change places. For a body below a bone, the middle is that of the bone.
            for (size_t k : {0, 2, 1}) {
                Corner corner = side[i + k];
                corner.position.x = -corner.position.x;
                m_Corners->push_back(corner);
            }
        }
    }

    // A side's colours are white, and marked by their alpha.
    static std::optional<Color> SideColor(std::string_view word) {
        for (const auto& [name, mark] : {std::pair("@cloth", 0.75f), {"@trim", 0.5f}, {"@hair", 0.25f}}) {
            if (word == name)
                return Color{1, 1, 1, mark};
        }
        return std::nullopt;
    }

    // Tries the side's colours first, then the names, then reads the word itself as a colour. A
    // line that names @cloth anew therefore has no effect on bodies.
    Color ColorOf(const std::string& word) const {
        if (const auto side = SideColor(word))
            return *side;
        auto named = m_Colors.find(word);
        Color color;
        if (named == m_Colors.end())
            detail::ReadField(word, color);
        return named == m_Colors.end() ? color : named->second;
    }

    // The Add methods build around the body's own origin and write to m_Corners in m_Color, so
    // ReadLine has to set both before.
    void AddBody(Words& words) {
        if (words.plain[0] == "box")
            AddBox(words);
        else if (words.plain[0] == "tower")
            AddTower(words);
        else if (words.plain[0] == "limb")
            AddLimb(words);
        else if (words.plain[0] == "flat")
            AddFlat(words);
        else if (words.plain[0] == "blade")
            AddBlade(words);
        else if (words.plain[0] == "field")
            AddField(words);
        else
            throw FormatError("there is no body \"" + words.plain[0] + "\"");
    }

    // Corners run clockwise as seen.
    void AddTriangle(Vector3 a, Vector3 b, Vector3 c) {
        for (Vector3 corner : {a, b, c})
            m_Corners->push_back({corner, m_Color});
    }
    // Cut along the line from a to c. The four corners have to go around in order, clockwise like
    // those of a triangle.
    void AddSquare(Vector3 a, Vector3 b, Vector3 c, Vector3 d) {
        AddTriangle(a, b, c);
        AddTriangle(a, c, d);
    }

    // The middle of the box is at its origin, so one that is 0.9 high reaches 0.45 below its
    // place. With "size 0.8 0.9 0.8 taper 0.5" the upper side is 0.4 wide and deep.
    void AddBox(Words& words) {
        Vector3 half = words.Vector("size", ONES) / 2;
        float taper = words.Number("taper", 1);
        auto at = [&](float x, float y, float z) {
            float part = y > 0 ? taper : 1;
            return Vector3{x * half.x * part, y * half.y, z * half.z * part};
        };
        // Each pair is the direction a side faces. For (0, -1) the step to the right is (1, 0), so
        // the corners go from the lower left at x -1 up, over to x 1 and down again.
        for (auto [x, z] : {std::pair(0.0f, -1.0f), {1.0f, 0.0f}, {0.0f, 1.0f}, {-1.0f, 0.0f}}) {
            float sx = -z, sz = x; // to the right, as one looks at that side
            AddSquare(at(x - sx, -1, z - sz), at(x - sx, 1, z - sz), at(x + sx, 1, z + sz),
                      at(x + sx, -1, z + sz));
        }
        AddSquare(at(-1, 1, -1), at(-1, 1, 1), at(1, 1, 1), at(1, 1, -1));
        AddSquare(at(-1, -1, 1), at(-1, -1, -1), at(1, -1, -1), at(1, -1, 1));
    }

    void AddLimb(Words& words) {
        const Vector3 from = words.Vector("from", {}), to = words.Vector("to", AXIS_Y);
        std::vector<float> size = words.Take("size");
        if (size.empty() || size.size() > 2)
            throw FormatError("a limb's size is its thickness, or one for each end");
        // Fewer than three sides would enclose nothing.
        const auto sides = std::max(int32_t(words.Number("sides", 4)), 3);
        const Matrix4 place = Matrix4::From(from, Quaternion::FromTo(AXIS_Y, Normalized(to - from)));
        const auto at = [&](int32_t side, bool isEnd) {
            // Half a step of turn makes a limb with four sides show its flat sides, not its edges,
            // to the axes before it is laid along its direction. The remainder brings the last
            // side back to exactly the first corners, so no gap can open there when corners stray.
            const float angle = 2 * PI * (float(side % sides) + 0.5f) / float(sides);
            // Sizes are measured through the middle from corner to corner, hence the half. One
            // size alone is both the first and the last, which makes both ends equal.
            const float radius = 0.5f * (isEnd ? size.back() : size[0]);
            return place.Point(
                {std::sin(angle) * radius, isEnd ? Distance(from, to) : 0, std::cos(angle) * radius});
        };
        for (int32_t side = 0; side < sides; ++side) {
            AddSquare(at(side + 1, false), at(side + 1, true), at(side, true), at(side, false));
            AddTriangle(from, at(side + 1, false), at(side, false));
            AddTriangle(to, at(side, true), at(side + 1, true));
        }
    }

    void AddFlat(Words& words) {
        const std::vector<float> corners = words.Take("corners");
        if (corners.size() != 6)
            throw FormatError("a triangle has three corners, each with x and z");
        // Faces up if the corners run clockwise as seen from above, like 0 0, 0 1, 1 0. In the
        // other order it faces down.
        AddTriangle({corners[0], 0, corners[1]}, {corners[2], 0, corners[3]}, {corners[4], 0, corners[5]});
    }

    void AddBlade(Words& words) {
        const std::vector<float> size = words.Take("size");
        if (size.size() != 2)
            throw FormatError("a blade's size is its width and its height");
        // Its foot is centred on the origin, and its front looks towards negative z.
        AddTriangle({-size[0] / 2, 0, 0}, {0, size[1], 0}, {size[0] / 2, 0, 0});
    }

    // Each pair is a ring of corners, joined to the next one by a band of sides. Heights have to
    // rise, or the bands would face inward. "sides 7 profile 0 1 1.1 0" is a cone: seven triangles
    // up to the point and seven below.
    void AddTower(Words& words) {
        auto sides = std::max(int32_t(words.Number("sides", 8)), 3);
        std::vector<float> profile = words.Take("profile");
        if (profile.size() < 4 || profile.size() % 2 != 0)
            throw FormatError("a profile is pairs of a height and a radius, two at least");
        auto at = [&](size_t ring, int32_t side) {
            float angle = 2 * PI * float(side % sides) / float(sides);
            float radius = profile[ring * 2 + 1];
            return Vector3{std::sin(angle) * radius, profile[ring * 2], std::cos(angle) * radius};
        };
        size_t last = profile.size() / 2 - 1;
        for (int32_t side = 0; side < sides; ++side) {
            for (size_t ring = 0; ring < last; ++ring) {
                Vector3 a = at(ring, side + 1), b = at(ring + 1, side + 1), c = at(ring + 1, side),
                        d = at(ring, side);
                // Where a ring has radius 0, its corners fall together and one of the two
                // triangles would have no area. The first needs width at the upper ring, the
                // second at the lower.
                if (profile[ring * 2 + 3] > 0)
                    AddTriangle(a, b, c);
                if (profile[ring * 2 + 1] > 0)
                    AddTriangle(a, c, d);
            }
            // The ends are closed by fans around their middle, unless they come to a point.
            if (profile[last * 2 + 1] > 0)
                AddTriangle({0, profile[last * 2], 0}, at(last, side), at(last, side + 1));
            if (profile[1] > 0)
                AddTriangle({0, profile[0], 0}, at(0, side + 1), at(0, side));
        }
    }

    void AddField(Words& words) {
        float size = words.Number("size", 10);
        auto cells = std::max(int32_t(words.Number("cells", 10)), 1);
        std::vector<float> profile = words.Take("profile"), within = words.Take("within");
        if (within.empty())
            within = {0, 1e9f};
        if (within.size() != 2 || profile.size() % 2 != 0)
            throw FormatError("\"within\" has two distances, and a profile pairs of a distance and a height");
        // Eases from one pair to the next, flat at both. With "0 0 22 5", a distance of 11 is half
        // the way and gives 2.5, while 5.5 is a quarter and gives only about 0.78. Beyond the last
        // pair its height goes on, and without a profile the ground is at 0. Distances are
        // expected to rise, starting from 0.
        auto height = [&](float distance) {
            for (size_t i = 2; i < profile.size(); i += 2) {
                if (distance < profile[i]) {
                    float part = (distance - profile[i - 2]) / (profile[i] - profile[i - 2]);
                    return Lerp(profile[i - 1], profile[i + 1], part * part * (3 - 2 * part));
                }
            }
            return profile.empty() ? 0 : profile.back();
        };
        auto at = [&](int32_t x, int32_t z) {
            Vector3 point{(float(x) / float(cells) - 0.5f) * size, 0,
                          (float(z) / float(cells) - 0.5f) * size};
            // Strays by up to 0.3 of a cell, so neighbours in a row stay at least 0.4 apart and
            // don't pass each other. It depends on the grid's numbers alone, so the cells around a
            // corner agree on it.
            point.x += Chance({float(x), 0, float(z)}, 5) * size / float(cells) * 0.3f;
            point.z += Chance({float(x), 0, float(z)}, 6) * size / float(cells) * 0.3f;
            // y is still 0 here, so this is the distance along the ground, after the corner has
            // strayed.
            point.y = height(Length(point));
            return point;
        };
        auto add = [&](Vector3 a, Vector3 b, Vector3 c) {
            // The middle of a triangle decides, with its height left out. As the lower bound
            // counts and the upper doesn't, two fields of equal size and cells, one within 0 10
            // and one within 10 22, meet without sharing or losing a triangle.
            float distance = Length(Scaled((a + b + c) / 3, {1, 0, 1}));
            if (distance >= within[0] && distance < within[1])
                AddTriangle(a, b, c);
        };
        for (int32_t x = 0; x < cells; ++x) {
            for (int32_t z = 0; z < cells; ++z) {
                Vector3 a = at(x, z), b = at(x, z + 1), c = at(x + 1, z + 1), d = at(x + 1, z);
                add(a, b, c);
                add(a, c, d);
            }
        }
    }

    // Flat sides, each a little lighter or darker than its neighbours.
    void AddPlaced(const std::vector<Corner>& body, const Matrix4& place) {
        for (size_t i = 0; i < body.size(); i += 3) {
            Corner corners[3];
            for (size_t k = 0; k < 3; ++k) {
                corners[k] = body[i + k];
                Vector3 point = place.Point(corners[k].position);
                // Chance looks at the placed point, so corners that meet move together and sides
                // stay closed, while copies elsewhere stray differently. With "rough 0.05" a
                // corner moves by at most 0.05 along each axis.
                corners[k].position =
                    point + Vector3{Chance(point, 1), Chance(point, 2), Chance(point, 3)} * m_Rough;
            }
            // One shade for the whole triangle, taken from its middle, at most 3.5 percent up or
            // down.
            float shade =
                1 + 0.035f * Chance((corners[0].position + corners[1].position + corners[2].position) / 3, 4);
            for (Corner& corner : corners) {
                corner.color = {corner.color.r * shade, corner.color.g * shade, corner.color.b * shade,
                                corner.color.a};
                m_Corners->push_back(corner);
            }
        }
    }

    std::string m_File;
    const FindSource& m_Find;
    std::map<std::string, Color> m_Colors;
    Color m_Color;
    float m_Rough = 0;
    int32_t m_Depth = 0; // of shapes that use others
    std::vector<Corner>* m_Corners = nullptr;
};

// A part of a binary glTF file: its length, its kind and what it holds, up to a multiple of four bytes.
std::string Chunk(std::string_view kind, std::string bytes, char filler) {
    // The filler counts in the length: 13 bytes become 16. The format asks for spaces after JSON
    // and zeros after binary data.
    bytes.resize((bytes.size() + 3) / 4 * 4, filler);
    // The number is copied as it lies in memory, which fits the format's byte order on
    // little-endian machines only.
    const auto length = static_cast<uint32_t>(bytes.size());
    return std::string(reinterpret_cast<const char*>(&length), sizeof length) + std::string(kind) + bytes;
}

// In the file's space x runs the other way, and with it the triangles. Sides are flat, so nobody needs
// normals.
class GltfWriter {
public:
    json file = {{"asset", {{"version", "2.0"}}}, {"scene", 0}, {"materials", {{{"name", "Matt"}}}}};

    // The index has to be the node's place in the list, so parts must be added one after another
    // from 0, parents before children.
    void AddPart(const Part& part, size_t index) {
        json node = {{"name", part.name},
                     {"translation", {-part.position.x, part.position.y, part.position.z}},
                     {"rotation", {part.rotation.x, -part.rotation.y, -part.rotation.z, part.rotation.w}}};
        if (!part.corners.empty()) {
            node["mesh"] = m_MeshCount++;
            // Both calls append to the same buffer, the places first. A corner takes 12 bytes
            // there and 8 for its colour, so every block begins at a multiple of four, as the
            // format demands.
            json attributes = {
                {"POSITION", Add(part, 5126, "VEC3",
                                 [](const Corner& corner, std::string& bytes) {
                                     Put(bytes, {-corner.position.x, corner.position.y, corner.position.z});
                                 })},
                {"COLOR_0", Add(part, 5123, "VEC4", [](const Corner& corner, std::string& bytes) {
                     // glTF wants vertex colours linear. The alpha is taken from the corner
                     // itself, so the mark for cloth, 0.75, is written as 49151 of 65535.
                     const Color linear = ToLinear(corner.color);
                     for (float value : {linear.r, linear.g, linear.b, corner.color.a}) {
                         const auto number = static_cast<uint16_t>(std::clamp(value, 0.0f, 1.0f) * 65535);
                         bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
                     }
                 })}};
            file["meshes"].push_back({{"primitives", {{{"attributes", attributes}, {"material", 0}}}}});
        }
        file["nodes"].push_back(node);
        // Taken only after the node has been added, because adding may move the nodes and leave
        // the reference pointing nowhere.
        json& siblings =
            part.parent < 0 ? file["scenes"][0]["nodes"] : file["nodes"][size_t(part.parent)]["children"];
        siblings.push_back(index);
    }

    std::string Finish() {
        // The buffer's length has to be in the JSON before it is written out. Without corners
        // there is neither a buffer nor a binary chunk.
        if (!m_Bytes.empty())
            file["buffers"] = {{{"byteLength", m_Bytes.size()}}};
        std::string chunks = Chunk("JSON", file.dump(), ' ');
        if (!m_Bytes.empty())
            chunks += Chunk({"BIN\0", 4}, m_Bytes, '\0');
        // The 12 bytes are the word "glTF" and these two numbers; the length covers them too.
        const uint32_t head[] = {2, static_cast<uint32_t>(12 + chunks.size())}; // version and length
        return "glTF" + std::string(reinterpret_cast<const char*>(head), sizeof head) + chunks;
    }

private:
    static void Put(std::string& bytes, std::initializer_list<float> numbers) {
        bytes.append(reinterpret_cast<const char*>(numbers.begin()), numbers.size() * sizeof(float));
    }
    template <typename F>
    size_t Add(const Part& part, int32_t type, const char* form, F put) {
        size_t begin = m_Bytes.size();
        for (size_t i = 0; i < part.corners.size(); i += 3) {
            // This order makes the triangles counterclockwise, which is the front in glTF.
            for (size_t k : {0, 2, 1})
                put(part.corners[i + k], m_Bytes);
        }
        // Each call adds one view and one accessor, so the same index is right for both.
        size_t index = file["accessors"].size();
        file["bufferViews"].push_back(
            {{"buffer", 0}, {"byteOffset", begin}, {"byteLength", m_Bytes.size() - begin}});
        file["accessors"].push_back({{"bufferView", index},
                                     {"componentType", type},
                                     {"normalized", type != 5126},
                                     {"count", part.corners.size()},
                                     {"type", form}});
        return index;
    }

    int32_t m_MeshCount = 0;
    std::string m_Bytes;
};

} // namespace

std::string MakeModel(const Source& shape, const FindSource& find) {
    ShapeReader reader(shape.path, find);
    reader.Read(TextTree::Parse(shape.bytes, shape.path), -1);
    GltfWriter writer;
    // Asked before the loose part joins the list, or every shape with a body would seem to have
    // bones.
    if (!reader.parts.empty())
        writer.file["extras"] = {{"hasBones", true}};
    if (!reader.loose.corners.empty()) {
        reader.loose.name = "Body";
        // Put last, so that the indices by which bones name their parents stay right.
        reader.parts.push_back(std::move(reader.loose));
    }
    for (size_t i = 0; i < reader.parts.size(); ++i)
        writer.AddPart(reader.parts[i], i);
    return writer.Finish();
}

} // namespace client
