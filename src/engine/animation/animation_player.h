#pragma once

#include "engine/animation/clip_blend.h"
#include "engine/scene/callback.h"

namespace client {

// How a player plays one of its clips. Valid as long as the player.
class AnimationState {
public:
    const AnimationClipPtr& Clip() const { return m_Clip; }
    const std::string& Name() const { return m_Clip->Name(); }
    bool IsPlaying() const { return m_IsPlaying; }
    float Length() const { return m_Clip->length; }

    float m_Time = 0; // seconds since its beginning, all rounds included
    float m_Speed = 1;
    WrapMode m_WrapMode = WrapMode::DEFAULT;
    int32_t m_Layer = 0; // clips on higher ones cover those below

private:
    friend class AnimationPlayer;

    void Advance(float seconds);
    float TimeInClip() const;
    WrapMode Wrap() const { return m_WrapMode == WrapMode::DEFAULT ? m_Clip->wrapMode : m_WrapMode; }
    bool Passes(float time) const; // whether the last step came by there
    void Stop();

    AnimationClipPtr m_Clip;
    std::vector<int32_t> m_Places; // in the blend
    bool m_IsPlaying = false;
    float m_Weight = 0, m_TargetWeight = 0;
    float m_FadeSpeed = 0; // of the weight, per second
    float m_LastTime = 0;
    float m_ReachedTime = 0; // by playing; another one was set
    bool m_IsFirstStep = false;
    bool m_IsFormer = false; // what the clip was doing before it began anew, while that fades
};

// A call at a certain time of a clip.
struct ClipEvent {
    std::string m_Clip;
    float m_Time = 0;
    Callback m_Call;
    int32_t m_Parameter = 0;
};
CLIENT_RECORD(ClipEvent, m_Clip, m_Time, m_Call, m_Parameter)

// Plays clips on its node and what is below: characters, cameras, lights and panels alike.
class AnimationPlayer : public Component {
    CLIENT_COMPONENT(AnimationPlayer, Component)
public:
    static constexpr float FADE_LENGTH = 0.3f;

    std::vector<AnimationClipPtr> m_Clips;
    AnimationClipPtr m_DefaultClip; // also one of its clips
    bool m_PlaysAtOnce = true;      // the default one, when it is switched on
    std::vector<ClipEvent> m_Events;

    AnimationState* State(std::string_view name); // none when it has no such clip

    // Both answer whether there is such a clip, and go on from the state's time, which is 0 unless it was
    // set. What else plays on its layer ends, at once or while the clip fades in; so does the clip's own
    // former round, when another time was set while it plays.
    bool Play(std::string_view name) { return CrossFade(name, 0); }
    bool CrossFade(std::string_view name, float seconds = FADE_LENGTH);
    void Play();    // the default clip
    void Restart(); // the same, from its first pose on, which shows at once
    void Stop();    // all; the pose stays
    bool IsPlaying() const;
    bool IsPlaying(std::string_view name) const;
    void Sample(); // shows the present times now, not only with the frame

    void OnEnable() override;
    void Animate() override;

private:
    void ReadClips();
    void LeaveFormer(AnimationState& state);
    void Advance(float seconds, std::vector<ClipEvent>& due);
    bool IsOutOfSight() const;

    std::vector<std::unique_ptr<AnimationState>> m_States;
    size_t m_ClipCount = 0; // that the states were made from
    ClipBlend m_Blend;
    std::vector<AnimationState*> m_Playing; // in this frame
    bool m_HasPose = false;
};

} // namespace client
