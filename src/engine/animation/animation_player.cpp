/*
 * Plays clips on a tree of nodes, with one state per clip that holds its time, weight and layer.
 * CrossFade starts a state and sets the weights its layer should reach; Animate then moves the
 * playing states on, blends them into a pose, stops those that are finished and calls the events
 * that came due. Sample does the blending through m_Blend, from the highest layer down. When a
 * playing clip is faded in again from another time, a copy of its state, marked as former, fades
 * out beside it.
 */
#include "engine/animation/animation_player.h"

#include "core/clock.h"
#include "engine/render/renderer.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(AnimationPlayer, m_Clips, m_DefaultClip, m_PlaysAtOnce, m_Events)

// ---- one clip

void AnimationState::Stop() {
    m_IsPlaying = false;
    m_Weight = m_TargetWeight = 0;
    m_Time = 0;
}

void AnimationState::Advance(float seconds) {
    // Passes leaves out the lower bound, so the first step starts a hair earlier; otherwise an
    // event at the starting time, such as 0, would be missed.
    m_LastTime = m_IsFirstStep ? m_Time - 1e-6f : m_Time;
    m_IsFirstStep = false;
    m_Time += seconds * m_Speed;
    // Remembers where playing got to by itself. If m_Time differs from it later, the time was set
    // from outside, which CrossFade checks.
    m_ReachedTime = m_Time;
    m_Weight = MoveTowards(m_Weight, m_TargetWeight, m_FadeSpeed * seconds);
}

float AnimationState::TimeInClip() const {
    float length = m_Clip->length;
    if (length <= 0)
        return 0;
    // Rounding down keeps the result from going negative when time runs backwards: with length 2,
    // a time of -0.5 gives 1.5.
    float round = m_Time - std::floor(m_Time / length) * length;
    switch (Wrap()) {
    case WrapMode::LOOP:
        return round;
    case WrapMode::PING_PONG:
        // Odd rounds run backwards: with length 2, a time of 2.5 lies in round 1 and gives 2 - 0.5
        // = 1.5.
        return std::fmod(std::floor(std::abs(m_Time) / length), 2.0f) == 0 ? round : length - round;
    default:
        return std::clamp(m_Time, 0.0f, length);
    }
}

// Tells whether the last step went over a moment of the clip, in either direction. The lower end
// is left out and the upper one counts, so a moment on the border of two steps is reported once.
bool AnimationState::Passes(float time) const {
    float low = std::min(m_LastTime, m_Time), high = std::max(m_LastTime, m_Time);
    auto isBetween = [&](float first, float period) {
        // The moment recurs at first plus whole periods, and is passed when the number of these
        // below the time grows. With period 2 and first 0.5, going from 2.4 to 2.6 takes the floor
        // from 0 to 1. Several rounds in one step still count as one pass.
        return std::floor((high - first) / period) > std::floor((low - first) / period);
    };
    float length = m_Clip->length;
    if (length <= 0 || (Wrap() != WrapMode::LOOP && Wrap() != WrapMode::PING_PONG))
        return low < time && time <= high;
    if (Wrap() == WrapMode::LOOP)
        return isBetween(time, length);
    // There and back takes two lengths, and a moment comes up once on either way: with length 2,
    // one at 0.5 is met at 0.5 and 3.5, then at 4.5. At both ends of the clip the two ways meet in
    // one moment.
    return isBetween(time, 2 * length) ||
           (time != 0 && time != length && isBetween(2 * length - time, 2 * length));
}

// ---- the player

void AnimationPlayer::ReadClips() {
    if (m_DefaultClip && std::ranges::find(m_Clips, m_DefaultClip) == m_Clips.end())
        m_Clips.push_back(m_DefaultClip);
    // m_ClipCount is how far the list has been read, so repeated calls add states just for clips
    // appended since. Empty entries are counted but get no state.
    for (; m_ClipCount < m_Clips.size(); ++m_ClipCount) {
        if (!m_Clips[m_ClipCount])
            continue;
        m_States.push_back(std::make_unique<AnimationState>());
        m_States.back()->m_Clip = m_Clips[m_ClipCount];
    }
}

AnimationState* AnimationPlayer::State(std::string_view name) {
    ReadClips();
    // The first match wins. Former copies are appended behind the state they were copied from, so
    // the original is found before them.
    auto state = std::ranges::find_if(m_States, [&](const auto& each) { return each->Name() == name; });
    return state == m_States.end() ? nullptr : state->get();
}

// Another state goes on in its place, to fade away.
void AnimationPlayer::LeaveFormer(AnimationState& state) {
    // Takes up an idle copy of the same clip before making a new one, so repeated fades don't pile
    // up states.
    auto former = std::ranges::find_if(m_States, [&](const auto& each) {
        return each->m_IsFormer && !each->m_IsPlaying && each->m_Clip == state.m_Clip;
    });
    if (former == m_States.end())
        former = m_States.insert(former, std::make_unique<AnimationState>());
    **former = state;
    (*former)->m_IsFormer = true;
    (*former)->m_Time = state.m_ReachedTime;
    // Not Stop(), which would also set m_Time to 0 and lose the time from which the caller wants
    // to go on.
    state.m_IsPlaying = false;
    state.m_Weight = 0;
}

bool AnimationPlayer::CrossFade(std::string_view name, float seconds) {
    AnimationState* state = State(name);
    if (!state)
        return false;
    // The clip's paths are bound to nodes on first use, and the result is kept in the state.
    if (state->m_Places.empty())
        state->m_Places = m_Blend.Bind(GetNode(), *state->m_Clip);
    // The clip is playing but its time was set anew. Without a copy that fades out from the old
    // time, the pose would jump.
    if (state->m_IsPlaying && seconds > 0 && state->m_Time != state->m_ReachedTime)
        LeaveFormer(*state);
    // With nothing else on the layer to fade from, the state gets its full weight at once.
    // LeaveFormer has to run before this: its copy counts as playing here, and without it the fade
    // would be dropped.
    bool isAlone = std::ranges::none_of(m_States, [&](const auto& other) {
        return other->m_IsPlaying && other.get() != state && other->m_Layer == state->m_Layer;
    });
    if (isAlone)
        seconds = 0;
    for (const auto& each : m_States) {
        // Other layers keep their weights, and so do states that aren't playing, except for the
        // one being started.
        if (each->m_Layer != state->m_Layer || (!each->m_IsPlaying && each.get() != state))
            continue;
        each->m_TargetWeight = each.get() == state ? 1 : 0;
        // Weight per second: a fade of 0.25 seconds gives a speed of 4.
        each->m_FadeSpeed = seconds > 0 ? 1 / seconds : 1e9f;
        if (seconds <= 0)
            each->m_Weight = each->m_TargetWeight;
        if (seconds <= 0 && each.get() != state)
            each->Stop();
    }
    // A state that was already playing keeps its step and reached time, so its events aren't
    // raised a second time. A new one starts from whatever m_Time holds.
    if (!std::exchange(state->m_IsPlaying, true)) {
        state->m_IsFirstStep = true;
        state->m_ReachedTime = state->m_Time;
    }
    // Makes the next Animate apply a pose even to a character that is out of sight.
    m_HasPose = false;
    return true;
}

void AnimationPlayer::Play() {
    if (m_DefaultClip)
        Play(m_DefaultClip->Name());
}

void AnimationPlayer::Stop() {
    for (const auto& state : m_States)
        state->Stop();
}

bool AnimationPlayer::IsPlaying() const {
    return std::ranges::any_of(m_States, [](const auto& state) { return state->m_IsPlaying; });
}
bool AnimationPlayer::IsPlaying(std::string_view name) const {
    // Former copies don't count here, though they do in the overload without a name, which has to
    // stay true until they have faded out.
    return std::ranges::any_of(m_States, [&](const auto& state) {
        return state->m_IsPlaying && !state->m_IsFormer && state->Name() == name;
    });
}

void AnimationPlayer::OnEnable() {
    m_HasPose = false;
    if (m_PlaysAtOnce && !IsPlaying())
        Restart();
}

// It may appear after this frame's step.
void AnimationPlayer::Restart() {
    Stop();
    Play();
    Sample();
}

// A character that no camera sees keeps its time, but isn't moved.
bool AnimationPlayer::IsOutOfSight() const {
    auto skin = GetComponent<SkinnedMeshRenderer>();
    // Without a skinned mesh the answer is false. An unseen character still gets its first pose,
    // since m_HasPose must be set before sampling is skipped.
    return skin && m_HasPose && !skin->m_UpdatesWhileUnseen && !skin->IsSeen();
}

void AnimationPlayer::Animate() {
    std::vector<ClipEvent> due;
    bool isPlaying = IsPlaying();
    Advance(Clock::DeltaTime(), due);
    if (isPlaying && !IsOutOfSight())
        Sample();
    // A clip that has ended shows its last moment first.
    for (const auto& state : m_States) {
        // Past the end when playing forwards, before the start when playing backwards. This ends
        // ONCE clips; the other modes go on until they are stopped or have faded out.
        bool isOver = state->m_Time >= state->Length() || state->m_Time < 0;
        if (state->m_IsPlaying && ((state->Wrap() == WrapMode::ONCE && isOver) ||
                                   (state->m_Weight <= 0 && state->m_TargetWeight <= 0)))
            state->Stop();
    }
    // The events in due are copies, and the loops over m_States are done, so a call may start or
    // stop clips.
    for (const ClipEvent& event : due) // last, since they may change what is played
        event.m_Call(event.m_Parameter);
}

void AnimationPlayer::Advance(float seconds, std::vector<ClipEvent>& due) {
    for (const auto& state : m_States) {
        if (!state->m_IsPlaying)
            continue;
        state->Advance(seconds);
        for (const ClipEvent& event : m_Events) {
            // Former copies raise no events, or a restarted clip would raise its own twice while
            // the old one fades.
            if (!state->m_IsFormer && event.m_Clip == state->Name() && state->Passes(event.m_Time))
                due.push_back(event);
        }
    }
}

void AnimationPlayer::Sample() {
    std::vector<AnimationState*>& playing = m_Playing;
    playing.clear();
    for (const auto& state : m_States) {
        // upper_bound with greater sorts by falling layer, and states of the same layer keep their
        // order from m_States.
        if (state->m_IsPlaying && state->m_Weight > 0) // the highest layer first
            playing.insert(
                std::ranges::upper_bound(playing, state->m_Layer, std::greater(), &AnimationState::m_Layer),
                state.get());
    }
    // With nothing to show, the nodes stay as they are.
    if (playing.empty())
        return;
    m_Blend.Begin();
    for (size_t i = 0; i < playing.size(); ++i) {
        const AnimationState& state = *playing[i];
        m_Blend.Add(*state.m_Clip, state.m_Places, state.TimeInClip(), state.m_Weight);
        // Closes a layer after its last state: for layers 1, 1, 0 that is after the second and the
        // third.
        if (i + 1 == playing.size() || playing[i + 1]->m_Layer != state.m_Layer)
            m_Blend.EndLayer();
    }
    m_Blend.Apply();
    m_HasPose = true;
}

} // namespace client
