/*
 * Reads an animation clip from its text. TextTree splits the text into lines with children; lines
 * at the top set the clip's length and wrap mode, and those below a node become one track apiece.
 * The first value of a line decides whether its track holds a curve of up to four numbers or a
 * list of timed texts. Euler angles are turned into quaternions while reading, so they leave here
 * as "rotation" tracks. Finally the clip is made long enough for its tracks.
 */
#include "engine/animation/animation_clip.h"

#include "core/errors.h"
#include "core/text.h"
#include "engine/math/quaternion.h"
#include "engine/scene/component_field.h"
#include "engine/scene/text_tree.h"

namespace client {

namespace {

// One "name = value" line, split at the first "=", so the value may contain more of them. Both
// parts are views into the tree's text and must not outlive it.
struct Line {
    explicit Line(const TextTree& tree) {
        std::string_view text = tree.text;
        size_t sign = text.find('=');
        if (sign == text.npos)
            throw FormatError("\"" + tree.text + "\" should have a \"=\"");
        name = Text::Trim(text.substr(0, sign));
        value = Text::Trim(text.substr(sign + 1));
    }
    std::string_view name, value;
};

// The numbers of a value that are written first, or 0 for a text.
int32_t WidthOf(std::string_view value) {
    size_t colon = value.find(':');
    // Looks at what stands between the first colon and the first comma: "0: 0 0 40, 0.6: 1 1 1"
    // has width 3. Without a comma the length wraps to a huge number, and substr stops at the end.
    std::string_view first =
        colon == value.npos ? value : value.substr(colon + 1, value.find(',') - colon - 1);
    int32_t width = 0;
    for (std::string_view word : Text::Split(first, ' ')) {
        if (word.empty())
            continue;
        // A leading "linear" or "step" is no value, so counting starts again behind it. Another
        // word that isn't a number makes the whole value a text.
        if (word.find_first_not_of("+-.0123456789eE") != word.npos)
            return word == "linear" || word == "step" ? WidthOf(value.substr(value.find(word) + word.size()))
                                                      : 0;
        ++width;
    }
    return width;
}

std::vector<std::pair<float, std::string>> ReadTexts(std::string_view value) {
    if (value.starts_with("step "))
        value.remove_prefix(5);
    std::vector<std::pair<float, std::string>> texts;
    for (std::string_view part : Text::Split(value, ',')) {
        // Without a colon the time is 0, and npos + 1 wraps to 0, so the whole part becomes the
        // text. "step 0: Hand, 0.6: Fist" gives Hand from 0 and Fist from 0.6.
        size_t colon = part.find(':');
        float time = colon == part.npos ? 0 : Text::ToFloat(part.substr(0, colon));
        texts.emplace_back(time, Text::Trim(part.substr(colon + 1)));
    }
    return texts;
}

// Angles go through all between them, while quaternions take the shortest way: enough of these follow those.
CurveOf<Vector4> AsRotations(const CurveOf<Vector4>& angles) {
    // Longest gap between keys, in seconds. Going from 0 to 360 degrees ends in the orientation it
    // began with, so with the two outer keys alone nothing would turn.
    constexpr float STEP = 1.0f / 30;
    std::vector<CurveOf<Vector4>::Key> keys;
    auto add = [&](float time) {
        Vector4 angle = angles.At(time);
        Quaternion turn = Quaternion::FromEuler({angle.x, angle.y, angle.z});
        keys.push_back({time, {turn.x, turn.y, turn.z, turn.w}, {}, {}});
    };
    add(angles.Keys().front().time);
    for (size_t i = 1; i < angles.Keys().size(); ++i) {
        float begin = angles.Keys()[i - 1].time, length = angles.Keys()[i].time - begin;
        // A gap of 0.6 seconds is cut into 18 parts, which adds 17 keys between its ends. A
        // stepped curve needs none, as it holds its value until the next key.
        auto count = angles.IsStep() ? 1 : int32_t(std::ceil(length / STEP));
        for (int32_t part = 1; part < count; ++part)
            add(begin + length * float(part) / float(count));
        add(angles.Keys()[i].time);
    }
    return RotationCurve(std::move(keys), angles.IsStep());
}

ClipTrack ReadTrack(std::string_view path, const TextTree& tree) {
    Line line(tree);
    ClipTrack track;
    track.path = path;
    track.member = line.name;
    // "active" is kept as text even when it is written as a number.
    track.width = line.name == "active" ? 0 : WidthOf(line.value);
    // The curve's values are Vector4, which has no room for more.
    if (track.width > 4)
        throw FormatError("a value has at most four numbers");
    if (track.width == 0)
        track.texts = ReadTexts(line.value);
    else
        track.values = CurveOf<Vector4>::Parse(line.value, track.width);
    if (track.member == "euler") {
        // From here on the track is a plain rotation with the four numbers of a quaternion.
        track.member = "rotation";
        track.values = AsRotations(track.values);
        track.width = 4;
    }
    return track;
}

} // namespace

CurveOf<Vector4> RotationCurve(std::vector<CurveOf<Vector4>::Key> keys, bool isStep) {
    for (size_t i = 1; i < keys.size(); ++i) {
        const Vector4 &a = keys[i - 1].value, &b = keys[i].value;
        // A quaternion and its negative are the same rotation, but blending towards one with a
        // negative dot product takes the long way. The flipped key is stored back, so the next one
        // is compared with the sign really used.
        if (a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0)
            keys[i].value = b * -1;
    }
    using Way = CurveOf<Vector4>::Way;
    return CurveOf<Vector4>(std::move(keys), isStep ? Way::STEP : Way::LINEAR);
}

AnimationClip::AnimationClip(std::string_view text, std::string_view file) {
    TextTree tree = TextTree::Parse(text, file);
    // Puts file and line before the message of whatever goes wrong while one line is read.
    auto explain = [&](const TextTree& line, auto read) {
        try {
            read();
        } catch (const std::exception& error) {
            throw FormatError(std::string(file) + ":" + std::to_string(line.line) + ": " + error.what());
        }
    };
    for (const TextTree& part : tree.children) {
        explain(part, [&] {
            // Nodes are passed over here and their members read below, outside this call. An error
            // in a member thus names the member's own line, and gets that prefix once.
            if (part.text == "node" || part.text.starts_with("node "))
                return;
            Line line(part);
            if (line.name == "length")
                length = Text::ToFloat(line.value);
            else if (line.name == "wrap")
                detail::ReadMember<WrapMode>(&wrapMode, line.value);
            else
                throw FormatError("a clip has no \"" + std::string(line.name) + "\"");
        });
        // Cuts off "node". A bare "node" leaves an empty path, which stands for the animated node
        // itself.
        std::string_view path = Text::Trim(std::string_view(part.text).substr(4));
        for (const TextTree& member : part.children)
            explain(member, [&] { tracks.push_back(ReadTrack(path, member)); });
    }
    // The written length is a minimum: with "length = 1" and a last key at 1.2 the clip lasts 1.2
    // seconds. For texts the last one written counts, so they should be in order of time.
    for (const ClipTrack& track : tracks)
        length =
            std::max({length, track.values.Length(), track.texts.empty() ? 0 : track.texts.back().first});
}

} // namespace client
