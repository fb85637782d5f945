#pragma once

#include "engine/animation/animation_clip.h"
#include "engine/scene/node.h"

namespace client {

// The members below one node that clips move, and what the clips played together make of them.
class ClipBlend {
public:
    // Where each of the clip's tracks goes; -1 for a node that isn't there. A member that isn't there, or of
    // another kind, is logged.
    std::vector<int32_t> Bind(Node* root, const AnimationClip& clip);

    void Begin();
    void Add(const AnimationClip& clip, const std::vector<int32_t>& places, float time, float weight);
    void EndLayer(); // layers that follow fill in what those before have left
    void Apply();

private:
    struct Channel {
        Vector4 sum, layerSum;
        float weight = 0, layerWeight = 0;
        bool isRotation = false;
        const std::string* text = nullptr; // of the clip that counts most
    };
    struct Part {
        Ref<Node> node;
        int32_t position = -1, rotation = -1, scale = -1, active = -1; // channels
    };
    struct Member {
        Ref<Component> component;
        const ComponentField* field;
        int32_t channel;
    };

    int32_t ChannelOf(Node* node, const ClipTrack& track);
    int32_t ChannelOfField(Node* node, const ClipTrack& track);
    const Channel* Result(int32_t channel) const; // none when no clip moves it now
    void Place(const Part& part) const;
    void Write(const Member& member) const;

    std::vector<Channel> m_Channels;
    std::vector<Part> m_Parts;
    std::vector<Member> m_Members;
};

} // namespace client
