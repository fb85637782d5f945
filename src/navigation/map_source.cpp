/*
 * Builds a battle's map from text, one thing per line. Read hands each line to ReadLine, which
 * splits it into words and picks a method by the first; that method takes the words it needs
 * through Word and its helpers. The size has to come first, since places are checked against the
 * ground. A shape gets its height when its line is read, so a hill further down no longer lifts
 * it. Outlines of what blocks gather in m_Blocked until the end, when the mesh is made from them
 * and the finished ground.
 */
#include "navigation/map_source.h"

#include "core/errors.h"
#include "core/text.h"

namespace client {

namespace {

constexpr int32_t CELL_SIZE = 4000;
constexpr int32_t MAX_MAP_SIZE = 800000;
constexpr int32_t BODY_RADIUS = 300; // who walks keeps this much away from what stands
// Block's factor of 1.035 belongs to this count: it is about 1 / cos(15 degrees), and 15 is half
// of the 30 degrees between two corners. The count must also divide 360, as the step is a whole
// number of degrees.
constexpr int32_t ROUND_CORNERS = 12;

// A number with up to three decimals, in thousandths. No floating point: every machine must make the same
// map.
int32_t ReadThousandths(std::string_view text) {
    std::string_view digits = text.substr(text.starts_with('-'));
    size_t point = std::min(digits.find('.'), digits.size());
    // Without a point, point + 1 lies behind the end, where substr would throw; min() makes the
    // decimals empty instead.
    std::string_view decimals = digits.substr(std::min(point + 1, digits.size()));
    std::string number = std::string(digits.substr(0, point)) + std::string(decimals);
    // ".5" and an empty text are refused, "5." is taken as 5. Six digits before the point make
    // 999999999 at most, which fits int32_t.
    if (point == 0 || point > 6 || decimals.size() > 3 ||
        number.find_first_not_of("0123456789") != number.npos)
        throw FormatError("\"" + std::string(text) + "\" is no number with up to three decimals");
    // "-0.25" has the digits "025", becomes "0250" and returns as -250.
    number.append(3 - decimals.size(), '0');
    int32_t thousandths = Text::ToInt32(number);
    return text.starts_with('-') ? -thousandths : thousandths;
}

class SourceReader {
public:
    BattleMap Read(std::string_view text, const std::string& fileName) {
        int32_t number = 0;
        for (std::string_view line : Text::Split(text, '\n')) {
            ++number;
            try {
                // Cuts off a comment; without a '#', find() returns npos and the whole line
                // remains.
                ReadLine(line.substr(0, line.find('#')));
            } catch (const std::runtime_error& error) {
                throw FormatError(fileName + ":" + std::to_string(number) + ": " + error.what());
            }
        }
        // Heights are empty until a size line has been read, so they serve as the sign for it here
        // and in ReadLine.
        if (m_Ground.heights.empty())
            throw FormatError(fileName + ": no line tells the map's size");
        m_Map.mesh = NavMesh(m_Ground, m_Blocked);
        return std::move(m_Map);
    }

private:
    void ReadLine(std::string_view line) {
        m_Words.clear();
        for (std::string_view word : Text::Split(line, ' ')) {
            // Commas and tabs go from a word's ends, not from its middle: "1, 2" makes two
            // numbers, while "1,2" stays one word and is refused as a number.
            if (word = Text::Trim(word, ", \t\r"); !word.empty())
                m_Words.push_back(word);
        }
        if (m_Words.empty())
            return;
        m_Next = 0;
        std::string_view kind = Word();
        if (kind == "size")
            ReadSize();
        else if (m_Ground.heights.empty())
            throw FormatError("the map's size must come first");
        else if (kind == "hill")
            ReadHill();
        else if (kind == "wall")
            ReadShapes(m_Map.walls, true);
        else if (kind == "terrain")
            ReadShapes(m_Map.terrain, true);
        else if (kind == "water")
            ReadShapes(m_Map.water, true);
        else if (kind == "grass")
            ReadShapes(m_Map.grass, false);
        else if (kind == "path")
            ReadShapes(m_Map.paths, false);
        else
            throw FormatError("\"" + std::string(kind) + "\" is no thing on a map");
        // A method takes just the words it knows, so a leftover one is a mistake in the line and
        // not silently dropped.
        if (m_Next < m_Words.size())
            throw FormatError("\"" + std::string(m_Words[m_Next]) + "\" is too much");
    }

    void ReadSize() {
        int32_t width = Length(), length = Length();
        if (std::max(width, length) > MAX_MAP_SIZE || width % CELL_SIZE || length % CELL_SIZE)
            throw FormatError("a map's sides are at most 800 long, and multiples of 4");
        m_Ground = {CELL_SIZE, width / CELL_SIZE, length / CELL_SIZE, {}};
        // A corner more than cells each way: a map of 200 by 120 has 50 by 30 cells and 51 * 31 =
        // 1581 heights.
        m_Ground.heights.assign((m_Ground.columns + 1) * (m_Ground.rows + 1), 0);
    }

    void ReadHill() {
        MyInt2 middle = Position();
        Expect("radius");
        int64_t radius = Length();
        Expect("height");
        // Number() and not Length(), so a height below 0 makes a hollow.
        int64_t height = Number();
        size_t index = 0;
        // Has to visit the corners in the order of heights, x fastest and both from the smallest
        // on, because index just counts along.
        for (int32_t z = -m_Ground.HalfLength(); z <= m_Ground.HalfLength(); z += CELL_SIZE) {
            for (int32_t x = -m_Ground.HalfWidth(); x <= m_Ground.HalfWidth(); x += CELL_SIZE, ++index) {
                // height * (1 - (distance / radius)^2)^2, in millionths on the way
                int64_t inside = radius * radius - SquareDistance(middle, {x, z});
                if (inside <= 0)
                    continue;
                // With radius 10000 and a corner 5000 away, inside is 75000000 and part 750000. A
                // height of 2000 then adds 1500 * 0.75 = 1125. Hills that overlap add up.
                int64_t part = inside * 1000 / (radius * radius / 1000);
                m_Ground.heights[index] += static_cast<int32_t>(height * part / 1000000 * part / 1000000);
            }
        }
    }

    void ReadShapes(std::vector<MapShape>& shapes, bool isBlocking) {
        MapShape shape;
        shape.look = Word();
        // Grass is numbered from 1 on, once per line of text, so the boxes of one grass line share
        // their id.
        shape.grassId = &shapes == &m_Map.grass ? ++m_LastGrassId : -1;
        std::string_view form = Word();
        // A line of boxes adds several shapes; from here on they are the new ones that still need
        // their height and outline.
        size_t first = shapes.size();
        if (form == "round") {
            MyInt2 middle = Position();
            Expect("radius");
            int32_t diameter = Length() * 2;
            shape.isRound = true;
            shape.position = {middle.x, 0, middle.y};
            shape.size = {diameter, Height(), diameter};
            shapes.push_back(shape);
        } else if (form == "box") {
            MyInt2 middle = Position();
            shape.position = {middle.x, 0, middle.y};
            Expect("size");
            // The text names the side along x, then the one along z, and the height last.
            shape.size.x = Length();
            shape.size.z = Length();
            shape.size.y = Height();
            if (m_Next < m_Words.size()) {
                Expect("turn");
                // The turn is in degrees: "turn 22.5" arrives as 22500 and becomes the fraction
                // 22500 / 1000.
                shape.forward = MyInt3::forward.RotateY(MyFactor(Number(), 1000), true);
            }
            shapes.push_back(shape);
        } else if (form == "line") {
            ReadLineOfBoxes(shape, shapes);
        } else {
            throw FormatError("\"" + std::string(form) + "\" should be box, round or line");
        }
        for (size_t i = first; i < shapes.size(); ++i) {
            shapes[i].position.y = m_Ground.Height(shapes[i].position.xz());
            if (isBlocking)
                Block(shapes[i]);
        }
    }

    void ReadLineOfBoxes(MapShape shape, std::vector<MapShape>& shapes) {
        std::vector<MyInt2> points;
        // If "width" is missing, this runs to the line's end or stops at a word that is no number;
        // either way an error follows.
        while (m_Next < m_Words.size() && m_Words[m_Next] != "width")
            points.push_back(Position());
        Expect("width");
        int32_t width = Length();
        int32_t height = Height();
        if (points.size() < 2)
            throw FormatError("a line needs two points");
        // Makes one box per pair of neighbouring points. shape is a copy that brings along look
        // and grassId.
        for (size_t i = 1; i < points.size(); ++i) {
            MyInt2 from = points[i - 1], to = points[i];
            MyInt3 ahead = MyInt3(to.x - from.x, 0, to.y - from.y).Normalize();
            // Where two boxes meet, both reach as far as their outer sides need.
            int32_t before = i > 1 ? OverlapAt(points[i - 2], from, to, width) : 0;
            int32_t after = i + 1 < points.size() ? OverlapAt(from, to, points[i + 1], width) : 0;
            // The box grows by before at one end and by after at the other, so its middle moves by
            // half the difference: with 0 and 500, by 250 ahead.
            shape.position = MyInt3(from.x + to.x, 0, from.y + to.y) * MyFactor::half +
                             ahead * MyFactor((after - before) / 2, 1000);
            shape.forward = ahead;
            shape.size = {width, height, Distance(from, to) + before + after};
            shapes.push_back(shape);
        }
    }

    // Half the width times the tangent of half the bend.
    static int32_t OverlapAt(MyInt2 from, MyInt2 joint, MyInt2 to, int32_t width) {
        MyInt2 in = joint - from, out = to - joint;
        int64_t lengths = int64_t{in.magnitude()} * out.magnitude();
        // Dividing both by 1000 leaves their ratio nearly as it is and keeps the product with the
        // width within 64 bits.
        int64_t bend = std::abs(Orientation(from, joint, to)) / 1000;
        // The tangent of half an angle is its sine / (1 + its cosine), here multiplied by both
        // lengths. A line that turns straight back would make this 0, hence the 1.
        int64_t straight = std::max<int64_t>((lengths + MyInt2::DotLong(in, out)) / 1000, 1);
        // At a right angle, bend equals straight, and a width of 1000 gives 500. Sharp bends would
        // reach ever further, so the overlap ends at one width.
        return static_cast<int32_t>(std::min<int64_t>(width / 2 * bend / straight, width));
    }

    void Block(const MapShape& shape) {
        MyInt2 middle = shape.position.xz();
        NavMesh::Outline outline;
        if (shape.isRound) {
            // The corners lie outside, so that the sides don't cut into the circle.
            int32_t radius = (shape.size.x / 2 + BODY_RADIUS) * MyFactor(1035, 1000);
            for (int32_t i = 0; i < ROUND_CORNERS; ++i)
                outline.push_back(
                    Sum(middle, MyInt3(radius, 0, 0).RotateY(-360 / ROUND_CORNERS * i, true).xz()));
        } else {
            int32_t x = shape.size.x / 2 + BODY_RADIUS, z = shape.size.z / 2 + BODY_RADIUS;
            // ahead is 1000 long, which the division by 1000 in Between takes out again. right is
            // ahead turned by a quarter: (0, 1000) gives (1000, 0).
            MyInt2 ahead = shape.forward.xz(), right{ahead.y, -ahead.x};
            for (MyInt2 corner : {MyInt2{-x, -z}, {x, -z}, {x, z}, {-x, z}})
                outline.push_back(
                    Sum(Sum(middle, Between({}, right, corner.x, 1000)), Between({}, ahead, corner.y, 1000)));
        }
        for (MyInt2 corner : outline) {
            // NavMesh triangulates just MARGIN beyond the ground, so an outline may stick out over
            // the edge, but by less than that.
            if (Distance(m_Ground.Clamp(corner), corner) >= NavMesh::MARGIN)
                throw FormatError("that reaches too far beyond the map's edge");
        }
        m_Blocked.push_back(std::move(outline));
    }

    std::string_view Word() {
        // Every read of a word passes here, so a line that ends too early gives this error instead
        // of reading past the list.
        if (m_Next == m_Words.size())
            throw FormatError("something is missing at the end");
        return m_Words[m_Next++];
    }
    void Expect(std::string_view name) {
        std::string_view word = Word();
        if (word != name)
            throw FormatError("\"" + std::string(word) + "\" should be " + std::string(name));
    }
    int32_t Number() { return ReadThousandths(Word()); }
    int32_t Length() {
        int32_t length = Number();
        if (length <= 0)
            throw FormatError("a length must be above 0");
        return length;
    }
    int32_t Height() {
        Expect("height");
        return Length();
    }
    MyInt2 Position() {
        int32_t x = Number(), z = Number();
        // Clamp leaves a point on the map as it is, the edge included, so any change means that it
        // lies outside.
        if (m_Ground.Clamp({x, z}) != MyInt2(x, z))
            throw FormatError("that place lies beside the map");
        return {x, z};
    }

    // These point into the text given to Read, which has to outlive them.
    std::vector<std::string_view> m_Words;
    size_t m_Next = 0;
    BattleMap m_Map;
    MapGround m_Ground;
    std::vector<NavMesh::Outline> m_Blocked;
    int32_t m_LastGrassId = 0;
};

} // namespace

BattleMap ReadMapSource(std::string_view text, const std::string& fileName) {
    // A new reader for each call, so that no ground, outlines or grass ids carry over from another
    // map.
    return SourceReader().Read(text, fileName);
}

} // namespace client
