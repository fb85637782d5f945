/*
 * Turns the bytes of a glTF file, text or binary, into a Model. LoadModel lets tinygltf parse
 * them, with callbacks here for pictures and for files beside the model; then ModelReader walks
 * the scene's nodes and gathers their primitives into one vertex list, with a list of triangles
 * for each material. Places, turns, bind poses and curves are mirrored along x on the way. Skinned
 * primitives wait until the walk is over, because their joints must have part numbers first.
 * Errors leave LoadModel as std::runtime_error with the model's name.
 */
#include "engine/render/model_loader.h"

#include "engine/render/color_space.h"
#include "engine/scene/component_field.h"

#include <fstream>
#include <stdexcept>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wall"
#pragma GCC diagnostic ignored "-Wextra"
#define TINYGLTF_IMPLEMENTATION
#define TINYGLTF_NO_STB_IMAGE
#define TINYGLTF_NO_STB_IMAGE_WRITE
#define TINYGLTF_NO_FS
#include <tiny_gltf.h>
#pragma GCC diagnostic pop

namespace client {

namespace {

// Seen along z, the files count x to the left and the client to the right.
constexpr Vector3 TurnX(Vector3 v) {
    return {-v.x, v.y, v.z};
}
// A mirror keeps turns around its own axis and reverses the others: 90 degrees around x stay, 90
// around y become -90.
constexpr Quaternion TurnX(Quaternion q) {
    return {q.x, -q.y, -q.z, q.w};
}
// The mirror applied on both sides. m[0] would change sign twice and so stays, and m[3] is 0 in
// matrices that only move, turn and scale.
Matrix4 TurnX(Matrix4 matrix) {
    for (int32_t i : {1, 2, 4, 8, 12}) // x among the rows or the columns, but not both
        matrix.m[i] = -matrix.m[i];
    return matrix;
}

// Indices come straight from the file, and tinygltf uses -1 for one that isn't given, so both ends
// are checked. The result points into the list.
template <typename T>
const T& Entry(const std::vector<T>& list, int32_t index, const char* what) {
    if (index < 0 || size_t(index) >= list.size())
        throw std::runtime_error(std::string("it names a missing ") + what);
    return list[size_t(index)];
}

// The numbers behind one accessor, whatever form the file gives them.
class NumberReader {
public:
    // Checks the whole range once, so that the reads below needn't. It keeps a reference to the
    // accessor and a pointer into the buffer: the model has to outlive the reader.
    NumberReader(const tinygltf::Model& model, int32_t accessorIndex)
        : m_Accessor(Entry(model.accessors, accessorIndex, "accessor")) {
        const tinygltf::BufferView& view = Entry(model.bufferViews, m_Accessor.bufferView, "buffer view");
        const tinygltf::Buffer& buffer = Entry(model.buffers, view.buffer, "buffer");
        int32_t size = tinygltf::GetComponentSizeInBytes(uint32_t(m_Accessor.componentType));
        width = tinygltf::GetNumComponentsInType(uint32_t(m_Accessor.type));
        int32_t stride = m_Accessor.ByteStride(view);
        if (size <= 0 || width <= 0 || stride <= 0)
            throw std::runtime_error("it holds numbers of an unknown kind");
        m_Stride = size_t(stride);
        count = m_Accessor.count;
        size_t bytes = buffer.data.size();
        m_RowSize = size_t(size) * size_t(width);
        size_t begin = view.byteOffset + m_Accessor.byteOffset;
        // Written with subtractions and a division because a product of numbers from the file
        // could overflow. The last row needs only its own bytes, not a full stride: with rows of
        // 12 bytes, a stride of 16 and 44 bytes, (44 - 12) / 16 = 2, so three rows fit.
        if (view.byteOffset > bytes || m_Accessor.byteOffset > bytes || begin > bytes ||
            (count != 0 &&
             (m_RowSize > bytes - begin || (count - 1) > (bytes - begin - m_RowSize) / m_Stride)))
            throw std::runtime_error("its numbers lie outside its data");
        m_Data = buffer.data.data() + begin;
    }

    // Neither row nor column is checked here: callers stay below count and width.
    double operator()(size_t row, int32_t column) const {
        const unsigned char* data = m_Data + row * m_Stride;
        switch (m_Accessor.componentType) {
        case TINYGLTF_COMPONENT_TYPE_BYTE:
            return Scaled<int8_t>(data, column);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
            return Scaled<uint8_t>(data, column);
        case TINYGLTF_COMPONENT_TYPE_SHORT:
            return Scaled<int16_t>(data, column);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
            return Scaled<uint16_t>(data, column);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
            return Scaled<uint32_t>(data, column);
        default:
            return Scaled<float>(data, column);
        }
    }

    // The first three of a row. Nearly all files hold floats, and whole scenes have a million of them.
    Vector3 Vector(size_t row) const {
        // Reads three columns in any case, so width must be at least 3; callers see to that
        // through ReadAttribute.
        if (m_Accessor.componentType != TINYGLTF_COMPONENT_TYPE_FLOAT)
            return {float((*this)(row, 0)), float((*this)(row, 1)), float((*this)(row, 2))};
        float values[3];
        std::memcpy(values, m_Data + row * m_Stride, sizeof values);
        return {values[0], values[1], values[2]};
    }
    // Neighbours mostly share their colour.
    bool IsLikeLast(size_t row) const {
        const unsigned char* data = m_Data + row * m_Stride;
        // Compares the numbers' bytes only, not the padding between rows. The first row has
        // nothing before it and is never alike.
        return row > 0 && std::memcmp(data, data - m_Stride, m_RowSize) == 0;
    }

    size_t count = 0;
    int32_t width = 0;

private:
    template <typename T>
    double Scaled(const unsigned char* data, int32_t column) const {
        T value;
        // Copied, since numbers in a file's buffer needn't be aligned for their type.
        std::memcpy(&value, data + sizeof(T) * size_t(column), sizeof value);
        if constexpr (std::is_integral_v<T>) {
            // Normalized whole numbers stand for fractions: a byte of 51 becomes 51 / 255 = 0.2.
            if (m_Accessor.normalized)
                return double(value) / std::numeric_limits<T>::max();
        }
        return double(value);
    }

    const tinygltf::Accessor& m_Accessor;
    const unsigned char* m_Data = nullptr;
    size_t m_Stride = 0, m_RowSize = 0; // bytes
};

// Good for one Read, which moves the gathered lists into the mesh. It refers to the parsed model
// and the name, which must live as long as it does.
class ModelReader {
public:
    ModelReader(const tinygltf::Model& model, const std::string& name) : m_Model(model), m_Name(name) {}

    ModelPtr Read() {
        m_Mesh = std::make_shared<Model>();
        m_Mesh->SetName(m_Name);
        // Without any of these nothing can move, so the nodes' places are worked into the vertices
        // and the model gets no parts. Files can ask for parts with "hasBones" in their extras.
        m_HasBones = !m_Model.skins.empty() || !m_Model.animations.empty() || m_Model.extras.Has("hasBones");
        // -1 marks nodes that the scene's walk hasn't reached.
        m_Parts.assign(m_Model.nodes.size(), -1);
        // At least one list, for primitives of a file without materials.
        m_Data.subMeshes.resize(std::max<size_t>(m_Model.materials.size(), 1));
        MakeRoom();
        // A file that names no default scene has -1 here and shows its first.
        int32_t scene = std::max(m_Model.defaultScene, 0);
        for (int32_t node : Entry(m_Model.scenes, scene, "scene").nodes)
            AddNode(node, Matrix4(), -1, 0);
        for (const Skinned& skinned : m_Skinned) // which may name parts that come later
            AddSkinned(skinned);
        for (const tinygltf::Animation& animation : m_Model.animations)
            m_Mesh->clips.push_back(ReadClip(animation));
        // The list itself can't tell, because AddPrimitive fills gaps with empty normals. If a
        // single primitive lacks them, those of the whole mesh are calculated anew.
        bool hasAllNormals = m_NormalCount == m_Data.vertices.size();
        // Bones and bind poses must be complete by now: BoneOf looks them up in m_Data, which is
        // given away here.
        m_Mesh->Edit() = std::move(m_Data);
        if (!hasAllNormals)
            m_Mesh->RecalculateNormals();
        m_Mesh->Check();
        for (const tinygltf::Material& material : m_Model.materials)
            m_Mesh->materials.push_back(ReadMaterial(material));
        // Matches the one list of triangles made above for files without materials.
        if (m_Mesh->materials.empty())
            m_Mesh->materials.push_back(ReadMaterial({}));
        return m_Mesh;
    }

private:
    // A primitive put off until all nodes have their parts. The pointer leads into the parsed
    // model.
    struct Skinned {
        const tinygltf::Primitive* primitive;
        int32_t skin;
    };

    // For all vertices at once: a whole scene's lists would be copied again and again while they grow.
    void MakeRoom() {
        size_t count = 0;
        bool hasColors = false;
        // A mesh that two nodes show is counted twice, as its vertices are added once for each.
        // Nodes outside the scene count as well, which only reserves more than is needed.
        for (const tinygltf::Node& node : m_Model.nodes) {
            if (node.mesh < 0)
                continue;
            for (const tinygltf::Primitive& primitive : Entry(m_Model.meshes, node.mesh, "mesh").primitives) {
                auto positions = primitive.attributes.find("POSITION");
                if (positions != primitive.attributes.end())
                    count += NumberReader(m_Model, positions->second).count;
                hasColors = hasColors || primitive.attributes.contains("COLOR_0");
            }
        }
        m_Data.vertices.reserve(count);
        m_Data.normals.reserve(count);
        m_Data.uvs.reserve(count);
        if (hasColors)
            m_Data.colors.reserve(count);
    }

    static Model::Part ReadPart(const tinygltf::Node& node, int32_t index) {
        Model::Part part;
        // Clips find their nodes by a path of names, so a nameless one gets a name from its index,
        // such as "Node7".
        part.name = node.name.empty() ? "Node" + std::to_string(index) : node.name;
        if (node.matrix.size() == 16) {
            Matrix4 matrix;
            std::ranges::transform(node.matrix, matrix.m, [](double value) { return float(value); });
            Vector3 x = matrix.Column(0), y = matrix.Column(1), z = matrix.Column(2);
            // A negative triple product means that the axes are mirrored. No rotation can express
            // that, so the sign goes into the scale of x, the axis that the rotation isn't built
            // from.
            float side = Dot(Cross(x, y), z) < 0 ? -1.0f : 1.0f;
            part.position = matrix.Position();
            part.rotation = Quaternion::Looking(z, y);
            part.scale = {Length(x) * side, Length(y), Length(z)};
            return part;
        }
        // tinygltf leaves the list empty where the file gives no value.
        auto read = [](const std::vector<double>& from, Vector3 otherwise) {
            return from.size() >= 3 ? Vector3{float(from[0]), float(from[1]), float(from[2])} : otherwise;
        };
        part.position = read(node.translation, {});
        part.scale = read(node.scale, ONES);
        if (node.rotation.size() == 4)
            part.rotation = {float(node.rotation[0]), float(node.rotation[1]), float(node.rotation[2]),
                             float(node.rotation[3])};
        return part;
    }

    void AddNode(int32_t index, const Matrix4& parentPlace, int32_t parent, int32_t depth) {
        // Nodes that name each other as children would otherwise never end.
        if (depth > 100)
            throw std::runtime_error("its nodes form a ring");
        const tinygltf::Node& node = Entry(m_Model.nodes, index, "node");
        Model::Part part = ReadPart(node, index);
        // Stays in the file's space, as the children multiply it further; AddPrimitive mirrors the
        // finished vertices.
        Matrix4 place = parentPlace * Matrix4::From(part.position, part.rotation, part.scale);
        if (m_HasBones) {
            // The scale needs no mirroring, since it has no direction. A part gets its number
            // before its children are visited, which is why parents stand earlier in the list.
            part.parent = parent;
            part.position = TurnX(part.position);
            part.rotation = TurnX(part.rotation);
            parent = m_Parts[size_t(index)] = int32_t(m_Mesh->parts.size());
            m_Mesh->parts.push_back(std::move(part));
        }
        if (node.mesh >= 0) {
            for (const tinygltf::Primitive& primitive : Entry(m_Model.meshes, node.mesh, "mesh").primitives) {
                // Its joints may be nodes that the walk hasn't reached yet.
                if (node.skin >= 0)
                    m_Skinned.push_back({&primitive, node.skin});
                else
                    AddPrimitive(primitive, place, parent);
            }
        }
        for (int32_t child : node.children)
            AddNode(child, place, parent, depth + 1);
    }

    // The number of a bone that holds vertices in that way.
    int32_t BoneOf(int32_t part, const Matrix4& bindPose) {
        // A joint's node that the walk never reached still has -1 in m_Parts.
        if (part < 0)
            throw std::runtime_error("a skin names a node outside its scene");
        // Primitives that hang on the same part with the same pose share a bone. Entry i of the
        // model's bones and entry i of the bind poses belong together, so both lists grow as one.
        for (size_t i = 0; i < m_Mesh->bones.size(); ++i) {
            if (m_Mesh->bones[i] == part && m_Data.bindPoses[i] == bindPose)
                return int32_t(i);
        }
        m_Mesh->bones.push_back(part);
        m_Data.bindPoses.push_back(bindPose);
        return int32_t(m_Mesh->bones.size()) - 1;
    }

    // The skin counts its joints from 0, the mesh counts the bones of all skins together. The
    // local list translates: if joint 2 of this skin became bone 17, bones[2] is 17.
    void AddSkinned(const Skinned& skinned) {
        const tinygltf::Skin& skin = Entry(m_Model.skins, skinned.skin, "skin");
        std::vector<int32_t> bones;
        for (size_t i = 0; i < skin.joints.size(); ++i) {
            // Without bind matrices in the file the default matrix stands.
            Matrix4 pose;
            if (skin.inverseBindMatrices >= 0) {
                NumberReader numbers(m_Model, skin.inverseBindMatrices);
                if (numbers.width != 16 || i >= numbers.count)
                    throw std::runtime_error("a skin has too few bind matrices");
                for (int32_t column = 0; column < 16; ++column)
                    pose.m[column] = float(numbers(i, column));
            }
            Entry(m_Model.nodes, skin.joints[i], "node");
            bones.push_back(BoneOf(m_Parts[size_t(skin.joints[i])], TurnX(pose)));
        }
        size_t first = m_Data.vertices.size();
        // The joints alone place a skinned mesh, so its node's own place is left out. Part -1
        // keeps AddPrimitive from tying the vertices to a single bone.
        AddPrimitive(*skinned.primitive, Matrix4(), -1);
        m_Data.boneWeights.resize(m_Data.vertices.size());
        auto readRows = [&](const char* attribute, auto set) {
            size_t row = first;
            ReadAttribute(*skinned.primitive, attribute, 4, [&](const NumberReader& numbers, size_t i) {
                // Surplus rows are passed over, and so are all rows of a primitive that
                // AddPrimitive skipped and that has no vertices here.
                for (int32_t column = 0; column < 4 && row < m_Data.boneWeights.size(); ++column)
                    set(m_Data.boneWeights[row], column, numbers(i, column));
                ++row;
            });
        };
        readRows("JOINTS_0", [&](BoneWeight& weight, int32_t column, double joint) {
            // The joint must exist even where its weight is 0.
            weight.bones[column] = Entry(bones, int32_t(joint), "joint");
        });
        readRows("WEIGHTS_0", [](BoneWeight& weight, int32_t column, double value) {
            weight.weights[column] = float(value);
        });
    }

    // Calls `add` with a reader and a row for each vertex, if the primitive has that attribute.
    template <typename F>
    size_t ReadAttribute(const tinygltf::Primitive& primitive, const char* attribute, int32_t width, F add) {
        auto found = primitive.attributes.find(attribute);
        if (found == primitive.attributes.end())
            return 0;
        // The width asked for is a minimum: colours of four columns pass where three are wanted.
        NumberReader numbers(m_Model, found->second);
        if (numbers.width < width)
            throw std::runtime_error(std::string("its ") + attribute + " has too few columns");
        for (size_t i = 0; i < numbers.count; ++i)
            add(numbers, i);
        return numbers.count;
    }

    // A part moves all its vertices alike.
    void AddPrimitive(const tinygltf::Primitive& primitive, const Matrix4& place, int32_t part) {
        if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != -1)
            return; // lines and points don't show
        size_t first = m_Data.vertices.size();
        ReadAttribute(primitive, "POSITION", 3, [&](const NumberReader& numbers, size_t row) {
            m_Data.vertices.push_back(TurnX(place.Point(numbers.Vector(row))));
        });
        size_t end = m_Data.vertices.size();

        Vector3 x = place.Column(0), y = place.Column(1), z = place.Column(2);
        // Negative when the place mirrors what it holds. That turns the cross products below
        // around, and also the triangles' corners.
        float side = Dot(Cross(x, y), z) < 0 ? -1.0f : 1.0f;
        m_NormalCount += ReadAttribute(primitive, "NORMAL", 3, [&](const NumberReader& numbers, size_t row) {
            Vector3 n = numbers.Vector(row); // by the cofactors, as uneven scales need
            // With x scaled by 2 the normal (1, 1, 0) becomes (1, 2, 0) before its length is set
            // to 1, and stays upright on the stretched surface. Multiplying by the place itself
            // would give (2, 1, 0).
            m_Data.normals.push_back(
                TurnX(Normalized((Cross(y, z) * n.x + Cross(z, x) * n.y + Cross(x, y) * n.z) * side)));
        });
        ReadAttribute(primitive, "TEXCOORD_0", 2, [&](const NumberReader& numbers, size_t row) {
            // The file counts v from the top and the client from the bottom: 0.25 becomes 0.75.
            m_Data.uvs.push_back({float(numbers(row, 0)), 1 - float(numbers(row, 1))});
        });
        Color color;
        size_t colors = ReadAttribute(primitive, "COLOR_0", 3, [&](const NumberReader& numbers, size_t row) {
            // The first primitive with colours makes the earlier vertices white; for later rows
            // the list is long enough and this does nothing.
            m_Data.colors.resize(std::max(m_Data.colors.size(), first), {1, 1, 1, 1});
            // Row 0 is never like the last, so the colour is set before its first use. The others
            // save three conversions from linear light. Alpha isn't light and stays as it is.
            if (!numbers.IsLikeLast(row)) {
                const Vector3 linear = numbers.Vector(row);
                color = {ToSrgb(linear.x), ToSrgb(linear.y), ToSrgb(linear.z),
                         numbers.width > 3 ? float(numbers(row, 3)) : 1};
            }
            m_Data.colors.push_back(color);
        });
        // Fills what the primitive lacks and cuts what it has too much, so that the next one's
        // rows start at the same index in every list.
        m_Data.normals.resize(end);
        m_Data.uvs.resize(end);
        if (colors != 0 || !m_Data.colors.empty())
            m_Data.colors.resize(end, {1, 1, 1, 1});
        if (m_HasBones && part >= 0) {
            // The inverse of the part's place at rest undoes what was worked into the vertices
            // above: at rest the two cancel out, and when the part moves the vertices follow it.
            int32_t bone = BoneOf(part, Inverse(TurnX(place)));
            // One bone with the whole weight; the other three slots stay 0.
            m_Data.boneWeights.resize(end, {{bone}, {1}});
        }
        AddTriangles(primitive, uint32_t(first), uint32_t(end), side < 0);
    }

    void AddTriangles(const tinygltf::Primitive& primitive, uint32_t first, uint32_t end, bool isMirrored) {
        // Primitives without a material have -1 and go to the first list. A number beyond the
        // materials makes at() throw.
        std::vector<uint32_t>& triangles = m_Data.subMeshes.at(size_t(std::max(primitive.material, 0)));
        size_t begin = triangles.size();
        if (primitive.indices >= 0) {
            NumberReader numbers(m_Model, primitive.indices);
            for (size_t i = 0; i < numbers.count; ++i) {
                double index = numbers(i, 0);
                // The file counts from the primitive's own first vertex, so 4 is missing where
                // there are four. Turned around with "!", the test also refuses a number that is
                // NaN.
                if (!(index >= 0 && index < end - first))
                    throw std::runtime_error("a triangle names a missing vertex");
                triangles.push_back(first + uint32_t(index));
            }
        } else {
            for (uint32_t i = first; i < end; ++i)
                triangles.push_back(i);
        }
        // Drops the corners of an unfinished triangle: of 7 new indices 6 stay. Every call thus
        // leaves whole triangles, and the next one may begin at the list's end.
        triangles.resize(triangles.size() - (triangles.size() - begin) % 3);
        // There the corners run counter-clockwise around what is seen, here clockwise.
        for (size_t i = begin; !isMirrored && i < triangles.size(); i += 3)
            std::swap(triangles[i], triangles[i + 1]);
    }

    AnimationClipPtr ReadClip(const tinygltf::Animation& animation) {
        auto clip = std::make_shared<AnimationClip>();
        clip->SetName(animation.name);
        clip->wrapMode = WrapMode::LOOP;
        // Clips go round and round unless the file's extras name another mode.
        if (animation.extras.Has("wrap"))
            detail::ReadMember<WrapMode>(&clip->wrapMode, animation.extras.Get("wrap").Get<std::string>());
        for (const tinygltf::AnimationChannel& channel : animation.channels) {
            constexpr std::pair<const char*, const char*> MEMBERS[] = {
                {"translation", "position"}, {"rotation", "rotation"}, {"scale", "scale"}};
            auto member =
                std::ranges::find(MEMBERS, channel.target_path, &std::pair<const char*, const char*>::first);
            if (member == std::end(MEMBERS) || channel.target_node < 0)
                continue; // shapes that melt into each other have no counterpart
            Entry(m_Model.nodes, channel.target_node, "node");
            ClipTrack track;
            track.member = member->second;
            track.width = track.member == "rotation" ? 4 : 3;
            // Climbs from the moved node to the top and puts each parent's name in front: "Head",
            // then "Spine/Head", then "Hips/Spine/Head".
            for (int32_t part = m_Parts[size_t(channel.target_node)]; part >= 0;
                 part = m_Mesh->parts[size_t(part)].parent) {
                const std::string& name = m_Mesh->parts[size_t(part)].name;
                track.path = track.path.empty() ? name : name + "/" + track.path;
            }
            track.values = ReadCurve(Entry(animation.samplers, channel.sampler, "sampler"), track.member);
            // The clip lasts as long as its longest track.
            clip->length = std::max(clip->length, track.values.Length());
            clip->tracks.push_back(std::move(track));
        }
        return clip;
    }

    CurveOf<Vector4> ReadCurve(const tinygltf::AnimationSampler& sampler, const std::string& member) {
        NumberReader times(m_Model, sampler.input), values(m_Model, sampler.output);
        bool isCubic = sampler.interpolation == "CUBICSPLINE";
        // A cubic curve has three rows for each key: the slope coming in, the value, the slope
        // going out. Checked once, so that reading the rows below stays within the values.
        if (values.count < times.count * (isCubic ? 3 : 1) || values.width < 3)
            throw std::runtime_error("an animation has too few values");
        auto read = [&](size_t row) {
            // Mirrored as TurnX does it. Slopes pass through here too, which is right because a
            // change of sign applies to them just as to the values. Scales stay as they are.
            Vector4 v{float(values(row, 0)), float(values(row, 1)), float(values(row, 2)),
                      values.width > 3 ? float(values(row, 3)) : 0};
            if (member == "rotation")
                return Vector4{v.x, -v.y, -v.z, v.w};
            return member == "position" ? Vector4{-v.x, v.y, v.z, 0} : v;
        };
        std::vector<CurveOf<Vector4>::Key> keys;
        for (size_t i = 0; i < times.count; ++i) {
            auto time = float(times(i, 0));
            if (isCubic)
                keys.push_back({time, read(i * 3 + 1), read(i * 3), read(i * 3 + 2)});
            else
                keys.push_back({time, read(i), {}, {}});
        }
        using Way = CurveOf<Vector4>::Way;
        // Only turns between plain keys go this way; stepped and cubic ones keep the way the file
        // names.
        if (member == "rotation" && sampler.interpolation == "LINEAR")
            return RotationCurve(std::move(keys));
        return CurveOf<Vector4>(std::move(keys), isCubic                           ? Way::AS_GIVEN
                                                 : sampler.interpolation == "STEP" ? Way::STEP
                                                                                   : Way::LINEAR);
    }

    MaterialPtr ReadMaterial(const tinygltf::Material& source) {
        // Of the file's alpha modes only BLEND gets the transparent shader; all others share the
        // second one.
        const char* name = source.alphaMode == "BLEND" ? "Lit/Transparent" : "Kestlow/Character";
        std::shared_ptr<Shader> shader = Shader::Find(name);
        if (!shader)
            throw std::runtime_error(std::string("there is no shader \"") + name + "\"");
        auto material = std::make_shared<Material>(shader);
        material->SetName(source.name);
        const tinygltf::PbrMetallicRoughness& surface = source.pbrMetallicRoughness;
        if (surface.baseColorFactor.size() == 4) {
            const std::vector<double>& color = surface.baseColorFactor;
            // The file's factors are linear light, while materials hold colours as the eye sees
            // them. Alpha is no light and isn't converted.
            material->SetColor("_Color", {ToSrgb(float(color[0])), ToSrgb(float(color[1])),
                                          ToSrgb(float(color[2])), float(color[3])});
        }
        if (surface.baseColorTexture.index >= 0)
            material->SetTexture("_MainTex", ReadTexture(surface.baseColorTexture.index));
        return material;
    }

    std::shared_ptr<Texture> ReadTexture(int32_t index) {
        int32_t source = Entry(m_Model.textures, index, "texture").source;
        const tinygltf::Image& image = Entry(m_Model.images, source, "picture");
        // Sized by pictures, not textures: two textures with the same picture share one. After the
        // first call this changes nothing, so textures already made are kept.
        m_Textures.resize(m_Model.images.size());
        std::shared_ptr<Texture>& texture = m_Textures[size_t(source)];
        if (!texture) {
            Image picture(image.width, image.height);
            // DecodePicture delivers four bytes for each pixel; any other amount means that the
            // picture wasn't decoded.
            if (picture.pixels.size() != image.image.size())
                throw std::runtime_error("a picture is missing");
            picture.pixels = image.image;
            texture = std::make_shared<Texture2D>(std::move(picture));
            texture->SetName(m_Name);
        }
        return texture;
    }

    const tinygltf::Model& m_Model;
    const std::string& m_Name;
    ModelPtr m_Mesh;
    bool m_HasBones = false;
    // The number of the part made from it, or -1.
    std::vector<int32_t> m_Parts; // by the file's node
    std::vector<Skinned> m_Skinned;
    MeshData m_Data;
    // Only normals that the file gave, without those filled in.
    size_t m_NormalCount = 0;
    std::vector<std::shared_ptr<Texture>> m_Textures;
};

// Hands each picture over as four channels of 8 bits, whatever the file holds, which ReadTexture
// relies on. Failures are returned as text and false, the way the library reports them.
bool DecodePicture(tinygltf::Image* image, int, std::string* error, std::string*, int, int,
                   const unsigned char* bytes, int size, void*) {
    try {
        Image picture = Image::Decode({reinterpret_cast<const char*>(bytes), size_t(size)}, image->name);
        image->width = picture.width;
        image->height = picture.height;
        image->component = 4;
        image->bits = 8;
        image->pixel_type = TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE;
        image->image = std::move(picture.pixels);
        return true;
    } catch (const std::exception& exception) {
        *error += exception.what();
        return false;
    }
}

bool ReadBeside(std::vector<unsigned char>* bytes, std::string* error, const std::string& name,
                void* reader) {
    try {
        // The pointer is the one that ReadWith put into user_data, so the types in both places
        // must agree.
        std::string file = (*static_cast<const FileReader*>(reader))(name);
        bytes->assign(file.begin(), file.end());
        return true;
    } catch (const std::exception& exception) {
        *error += exception.what();
        return false;
    }
}

// The library wants all of its callbacks, and newer versions ask for a file's size first.
template <typename Callbacks = tinygltf::FsCallbacks>
Callbacks ReadWith(FileReader& reader) {
    // The type is a template parameter so that the question below about a member is allowed to
    // fail; with a fixed type a version without it wouldn't compile.
    Callbacks files{};
    // Says yes to everything: a missing file shows when the reader throws.
    files.FileExists = [](const std::string&, void*) { return true; };
    files.ExpandFilePath = [](const std::string& path, void*) { return path; };
    files.ReadWholeFile = ReadBeside;
    files.WriteWholeFile = [](std::string*, const std::string&, const std::vector<unsigned char>&, void*) {
        return false;
    };
    if constexpr (requires { files.GetFileSizeInBytes; })
        files.GetFileSizeInBytes = [](size_t* size, std::string*, const std::string&, void*) {
            *size = 0; // never too large
            return true;
        };
    // Only the address is kept, so the reader must live until loading is done.
    files.user_data = &reader;
    return files;
}

} // namespace

ModelPtr LoadModel(const std::string& name, std::string_view bytes, const FileReader& readFile) {
    tinygltf::TinyGLTF loader;
    loader.SetImageLoader(DecodePicture, nullptr);
    // Without a reader, models that hold all their data still load, and others fail with the name
    // of the file they need.
    FileReader reader = readFile ? readFile : [](const std::string& file) -> std::string {
        throw std::runtime_error("it needs the file " + file);
    };
    loader.SetFsCallbacks(ReadWith(reader));
    tinygltf::Model model;
    std::string error, warning;
    auto size = unsigned(bytes.size());
    try {
        // Binary files begin with these four letters; everything else is taken for JSON.
        bool isRead =
            bytes.starts_with("glTF")
                ? loader.LoadBinaryFromMemory(&model, &error, &warning,
                                              reinterpret_cast<const unsigned char*>(bytes.data()), size)
                : loader.LoadASCIIFromString(&model, &error, &warning, bytes.data(), size, "");
        if (!isRead)
            throw std::runtime_error(error);
        // Still inside the try, so that errors in the content get the model's name like those from
        // parsing. The result keeps nothing of the parsed model, which ends with this call.
        return ModelReader(model, name).Read();
    } catch (const std::exception& exception) {
        throw std::runtime_error("Model " + name + ": " + exception.what());
    }
}

} // namespace client
