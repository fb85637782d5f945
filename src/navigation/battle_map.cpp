/*
 * Turns a battle's map into bytes and back. Keep stores a file's bytes under the scene's name, and
 * Load parses them anew for each call, so callers don't share a map. FromBytes and ToBytes pass a
 * Reader or a Writer through the same Transfer functions, which keeps both in the same order of
 * fields. FromBytes also checks that ground and triangles fit together before it builds the mesh.
 */
#include "navigation/battle_map.h"

#include "files/byte_reader.h"
#include "files/file_helper.h"

#include <map>
#include <optional>

namespace client {

namespace {

// An entry without a value stands for a file that Keep couldn't read; Load treats it like a
// missing entry.
std::map<std::string, std::optional<std::string>> s_Kept; // files' bytes by the scene's name

// One description of the file, Transfer, serves both ways.
class Writer {
public:
    void operator()(int32_t number) { AppendInt32(m_Bytes, number); }
    void operator()(bool flag) { AppendInt32(m_Bytes, flag); }
    void operator()(const std::string& text) { AppendText(m_Bytes, text); }
    // Writes just the count and leaves the list as it is; Transfer adds the entries after it.
    template <typename T>
    void Resize(std::vector<T>& list) {
        AppendInt32(m_Bytes, static_cast<int64_t>(list.size()));
    }
    std::string m_Bytes;
};

class Reader {
public:
    explicit Reader(std::string_view bytes) : m_Bytes(bytes) {}

    void operator()(int32_t& number) { number = m_Bytes.Int32(); }
    void operator()(bool& flag) { flag = m_Bytes.Int32() != 0; }
    void operator()(std::string& text) { text = m_Bytes.Text(); }
    template <typename T>
    void Resize(std::vector<T>& list) {
        int32_t size = m_Bytes.Int32();
        // An entry takes at least a byte, so a count above the bytes left can't be true. Refusing
        // it before resize() keeps a damaged count such as 2000000000 from claiming gigabytes.
        if (size < 0 || static_cast<size_t>(size) > m_Bytes.Left())
            throw FormatError("the map's file is cut off");
        list.resize(size);
    }
    ByteReader m_Bytes;
};

void Transfer(auto& file, MyInt2& value) {
    file(value.x);
    file(value.y);
}

void Transfer(auto& file, MyInt3& value) {
    file(value.x);
    file(value.y);
    file(value.z);
}

// Lets the list version below take plain numbers, as the ground's heights are.
void Transfer(auto& file, int32_t& value) {
    file(value);
}

void Transfer(auto& file, MapShape& shape) {
    file(shape.look);
    file(shape.isRound);
    Transfer(file, shape.position);
    Transfer(file, shape.forward);
    Transfer(file, shape.size);
    file(shape.grassId);
}

void Transfer(auto& file, Triangulation::Triangle& triangle) {
    for (int32_t& vertex : triangle.vertices)
        file(vertex);
    for (int32_t& neighbour : triangle.neighbours)
        file(neighbour);
    file(triangle.isBlocked);
}

template <typename T>
void Transfer(auto& file, std::vector<T>& list) {
    file.Resize(list);
    for (T& entry : list)
        Transfer(file, entry);
}

struct MapFile {
    BattleMap map;
    MapGround ground;
    std::vector<MyInt2> vertices;
    std::vector<Triangulation::Triangle> triangles;
};

// This order is the file's format: after a change here, files written before it can't be read. The
// mesh travels as ground, vertices and triangles.
void Transfer(auto& file, MapFile& content) {
    Transfer(file, content.map.walls);
    Transfer(file, content.map.terrain);
    Transfer(file, content.map.water);
    Transfer(file, content.map.grass);
    file(content.ground.cellSize);
    file(content.ground.columns);
    file(content.ground.rows);
    Transfer(file, content.ground.heights);
    Transfer(file, content.vertices);
    Transfer(file, content.triangles);
}

} // namespace

void BattleMap::Keep(const std::string& name) {
    s_Kept[name] = FileHelper::ReadFileBytes(FileHelper::GetFileLoadPath("/Map/" + name + ".bytes"), true);
}

BattleMap BattleMap::Load(const std::string& name) {
    const auto kept = s_Kept.find(name);
    if (kept == s_Kept.end() || !kept->second)
        throw FormatError("there is no map " + name);
    return FromBytes(*kept->second);
}

BattleMap BattleMap::FromBytes(std::string_view bytes) {
    MapFile content;
    Reader reader(bytes);
    Transfer(reader, content);
    const MapGround& ground = content.ground;
    // Heights belong to corners, one more than the cells each way: 2 columns and 3 rows need 3 * 4
    // = 12.
    if (ground.cellSize <= 0 || ground.columns <= 0 || ground.rows <= 0 ||
        ground.heights.size() != (ground.columns + size_t{1}) * (ground.rows + size_t{1}))
        throw FormatError("the map's ground has no such size");
    Triangulation triangles(std::move(content.vertices), std::move(content.triangles));
    MyInt2 corner{ground.HalfWidth() + NavMesh::MARGIN, ground.HalfLength() + NavMesh::MARGIN};
    if (triangles.Vertices()[2].position != corner)
        throw FormatError("the map's ground has another size than its triangles");
    content.map.mesh = NavMesh(ground, std::move(triangles));
    // A member of a local isn't moved by itself; a plain return would copy the map.
    return std::move(content.map);
}

std::string BattleMap::ToBytes() const {
    // Takes the triangles without a battle's cuts. Of a vertex, just the position is stored.
    MapFile content{*this, mesh.Ground(), {}, mesh.UncutTriangles().Triangles()};
    for (const Triangulation::Vertex& vertex : mesh.UncutTriangles().Vertices())
        content.vertices.push_back(vertex.position);
    Writer writer;
    Transfer(writer, content);
    return std::move(writer.m_Bytes);
}

} // namespace client
