/*
 * Mixes what several clips say about the same members of a node tree and writes the result once.
 * Binding turns each track into the number of a channel, and tracks that move the same member
 * share one. A frame then goes through Begin, Add for the clips of a layer, EndLayer, the same for
 * the layer below, and at last Apply. Numbers gather in a channel as weighted sums, while of texts
 * a single one is chosen.
 */
#include "engine/animation/clip_blend.h"

#include "core/errors.h"
#include "core/log_util.h"
#include "core/text.h"

#include <algorithm>
#include <cmath>

namespace client {

namespace {

Quaternion AsRotation(const Vector4& v) {
    return {v.x, v.y, v.z, v.w};
}

// Numbers that a member is made of; 0 for one that is no such.
int32_t WidthOf(const ComponentFieldKind* kind) {
    if (kind == FieldKindOf<float>() || kind == FieldKindOf<int32_t>())
        return 1;
    if (kind == FieldKindOf<Vector2>())
        return 2;
    if (kind == FieldKindOf<Vector3>())
        return 3;
    return kind == FieldKindOf<Vector4>() || kind == FieldKindOf<Color>() ? 4 : 0;
}

// Whether it can be written as a text: a plain value, an asset or several of them.
bool HasText(const ComponentFieldKind& kind) {
    return kind.read || kind.setAsset || (kind.form == FieldForm::LIST && kind.element->setAsset);
}

void WriteText(const ComponentFieldKind& kind, void* member, std::string_view text) {
    if (kind.form == FieldForm::LIST) {
        std::vector<std::string_view> parts = Text::Split(text, ';');
        // The elements must exist before they are written: "a; b" makes a list of two, the second
        // trimmed to "b".
        kind.resize(member, parts.size());
        for (size_t i = 0; i < parts.size(); ++i)
            WriteText(*kind.element, kind.at(member, i), Text::Trim(parts[i]));
    } else if (kind.setAsset) {
        AssetSource* source = AssetSource::Get();
        // An empty text, or no source to load from, clears the asset.
        kind.setAsset(member, source && !text.empty() ? source->LoadAsset(text) : nullptr);
    } else {
        kind.read(member, text);
    }
}

} // namespace

std::vector<int32_t> ClipBlend::Bind(Node* root, const AnimationClip& clip) {
    std::vector<int32_t> places;
    for (const ClipTrack& track : clip.tracks) {
        Node* node = track.path.empty() ? root : root->Find(track.path);
        int32_t channel = -1;
        // Caught for each track, so that one bad track leaves the others of the clip bound.
        try {
            channel = node ? ChannelOf(node, track) : -1; // clips are shared by characters that lack a part
        } catch (const FormatError& error) {
            LogUtil::ErrorLog("The clip \"{0}\" can't move {1} of \"{2}\": {3}", clip.Name(), track.member,
                              node->Path(), error.what());
        }
        // Failed tracks get their -1 too, since Add pairs places and tracks by index.
        places.push_back(channel);
    }
    return places;
}

int32_t ClipBlend::ChannelOf(Node* node, const ClipTrack& track) {
    if (track.member.starts_with('['))
        return ChannelOfField(node, track);
    auto part = std::ranges::find(m_Parts, node, [](const Part& each) { return each.node.Get(); });
    // Inserting may move the parts, so the iterator is taken anew from it.
    if (part == m_Parts.end())
        part = m_Parts.insert(part, {node});
    struct Kind {
        std::string_view name;
        int32_t Part::* channel;
        int32_t width;
    };
    constexpr Kind KINDS[] = {{"position", &Part::position, 3},
                              {"rotation", &Part::rotation, 4},
                              {"scale", &Part::scale, 3},
                              {"active", &Part::active, 0}};
    auto kind = std::ranges::find(KINDS, track.member, &Kind::name);
    if (kind == std::end(KINDS))
        throw FormatError("a node has no such member");
    // A part added just before this throws stays behind with no channels, and Place then leaves
    // its node alone.
    if (track.width != kind->width)
        throw FormatError(std::to_string(track.width) + " numbers instead of " + std::to_string(kind->width));
    // Refers into m_Parts, so it stays valid while m_Channels grows below.
    int32_t& channel = (*part).*kind->channel;
    if (channel < 0) {
        channel = int32_t(m_Channels.size());
        m_Channels.emplace_back().isRotation = kind->width == 4;
    }
    return channel;
}

int32_t ClipBlend::ChannelOfField(Node* node, const ClipTrack& track) {
    // In "[Light].m_Color" this is 6: five letters from 1 on are the type, and what follows from 8
    // on is the field.
    size_t end = track.member.find("].");
    if (end == std::string::npos)
        throw FormatError("it should be written as in \"[Light].m_Color\"");
    const ComponentType* type = ComponentType::Find(std::string_view(track.member).substr(1, end - 1));
    auto component = std::ranges::find_if(
        node->Components(), [&](const Component* each) { return type && each->GetType().Is(*type); });
    if (component == node->Components().end())
        throw FormatError("the node has no such component");
    const ComponentField* field =
        (*component)->GetType().FindField(std::string_view(track.member).substr(end + 2));
    if (!field || !HasText(*field->kind))
        throw FormatError("the component has no such member");
    // 0 for texts and assets, which is also the width of a track that holds texts.
    int32_t width = WidthOf(field->kind);
    if (track.width != width)
        throw FormatError(std::to_string(track.width) + " numbers instead of " + std::to_string(width));
    for (const Member& member : m_Members) {
        if (member.component == *component && member.field == field)
            return member.channel;
    }
    m_Members.push_back({*component, field, int32_t(m_Channels.size())});
    m_Channels.emplace_back();
    return m_Members.back().channel;
}

// ---- blending

void ClipBlend::Begin() {
    for (Channel& channel : m_Channels) {
        // Set when the channel was bound and not again, so it has to survive the reset.
        bool isRotation = channel.isRotation;
        channel = Channel();
        channel.isRotation = isRotation;
    }
}

// The places must come from Bind for this same clip. Texts are kept as pointers into it, so it has
// to live until Apply.
void ClipBlend::Add(const AnimationClip& clip, const std::vector<int32_t>& places, float time, float weight) {
    for (size_t i = 0; i < places.size(); ++i) {
        if (places[i] < 0)
            continue;
        Channel& channel = m_Channels[size_t(places[i])];
        const ClipTrack& track = clip.tracks[i];
        if (track.width == 0) {
            // Texts can't be mixed, so one is taken whole: with weights of 0.3 and then 0.7 the
            // second clip's replaces the first's. Once a layer above has given the channel weight,
            // its text stays.
            if (weight > channel.layerWeight && channel.weight == 0) {
                // Relies on the texts being in order of time: with beginnings at 0, 1 and 2, a
                // time of 1.5 ends on the second.
                for (const auto& [begin, text] : track.texts)
                    channel.text = begin <= time || !channel.text ? &text : channel.text;
            }
        } else {
            Vector4 value = track.values.At(time);
            // A quaternion and its negative are the same rotation, but added up they would cancel
            // out. The one that points away from the sum so far is therefore subtracted; the first
            // meets a sum of zero and keeps its sign.
            bool isFarSide = channel.isRotation && Dot(AsRotation(value), AsRotation(channel.layerSum)) < 0;
            channel.layerSum = channel.layerSum + value * (isFarSide ? -weight : weight);
        }
        channel.layerWeight += weight;
    }
}

// Gives the layer what those before have left of a total of 1. After a layer of weight 0.25, one
// of weight 1 gets 0.75 and the channel is full. Two clips of weight 1 in one layer count half
// each, as the factor is then 1 / 2.
void ClipBlend::EndLayer() {
    for (Channel& channel : m_Channels) {
        // Also keeps the division below from meeting a zero.
        if (channel.layerWeight <= 0)
            continue;
        float share = std::min(channel.layerWeight, 1.0f) * (1 - channel.weight);
        float factor = share / channel.layerWeight;
        bool isFarSide = channel.isRotation && Dot(AsRotation(channel.layerSum), AsRotation(channel.sum)) < 0;
        channel.sum = channel.sum + channel.layerSum * (isFarSide ? -factor : factor);
        channel.weight += share;
        channel.layerSum = {};
        channel.layerWeight = 0;
    }
}

const ClipBlend::Channel* ClipBlend::Result(int32_t channel) const {
    return channel >= 0 && m_Channels[size_t(channel)].weight > 0 ? &m_Channels[size_t(channel)] : nullptr;
}

void ClipBlend::Apply() {
    for (const Part& part : m_Parts)
        Place(part);
    for (const Member& member : m_Members)
        Write(member);
}

void ClipBlend::Place(const Part& part) const {
    Node* node = part.node;
    if (!node)
        return;
    const Channel *position = Result(part.position), *rotation = Result(part.rotation),
                  *scale = Result(part.scale), *active = Result(part.active);
    auto vector = [](const Channel& channel) {
        // Divides by the weight reached, so a clip alone at 0.3 shows its whole value: 2 is summed
        // as 0.6 and comes out as 2 again.
        Vector4 v = channel.sum * (1 / channel.weight);
        return Vector3{v.x, v.y, v.z};
    };
    // What no clip moves is passed on as it is now.
    if (position || rotation || scale)
        node->SetLocalPlace(position ? vector(*position) : node->LocalPosition(),
                            rotation ? AsRotation(rotation->sum) : node->LocalRotation(),
                            scale ? vector(*scale) : node->LocalScale());
    if (active && (*active->text == "true") != node->IsActiveSelf())
        node->SetActive(*active->text == "true");
}

void ClipBlend::Write(const Member& member) const {
    Component* component = member.component;
    const Channel* channel = Result(member.channel);
    if (!component || !channel)
        return;
    void* target = member.field->In(component);
    const ComponentFieldKind* kind = member.field->kind;
    // Tracks of numbers never set a text, so this tells the two sorts of channel apart.
    if (channel->text) {
        WriteText(*kind, target, *channel->text);
    } else {
        Vector4 value = channel->sum * (1 / channel->weight);
        // Rounded, not cut off, so a blend of 1.6 becomes 2.
        if (kind == FieldKindOf<int32_t>())
            *static_cast<int32_t*>(target) = int32_t(std::lround(value.x));
        else
            std::copy_n(&value.x, WidthOf(kind), static_cast<float*>(target));
    }
    // The member was written directly in memory, so the component has to be told.
    component->OnFieldsChanged();
}

} // namespace client
