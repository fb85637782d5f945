#pragma once

#include "engine/math/curve.h"
#include "engine/scene/callback.h"
#include "engine/scene/node.h"

namespace client {

CLIENT_ENUM(TweenStyle, ONCE, LOOP, PING_PONG);

// Base of the components that lead something from one value to another. One runs while it is enabled, and
// switches itself off at its end.
class Tweener : public Component {
    CLIENT_COMPONENT(Tweener, Component)
public:
    virtual ~Tweener() = 0;
    float m_Duration = 1; // seconds, without the delay
    float m_Delay = 0;
    int32_t m_TweenGroup = 0; // several on one node are told apart by it
    TweenStyle m_Style = TweenStyle::ONCE;
    Curve m_Curve{{{0, 0, 1, 1}, {1, 1, 1, 1}},
                  Curve::Way::AS_GIVEN}; // from 0, the first value, to 1, the last
    Callbacks m_OnFinished;              // at either end

    void Play(bool isForward); // from where it stands
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Toggle() { Play(m_Factor == 0 || !m_IsForward); } // the other way
    // Shows the value from which it sets out in its present direction, and waits for its delay anew.
    void ResetToBeginning();
    void Replay();                                                    // forwards from its first value on
    static void ReplayAll(const Node& node, bool withHidden = false); // all in the node and below it
    void Rest();                                                      // on the value from which it sets out
    float Factor() const { return m_Factor; }                         // of the way, from 0 to 1
    void Sample(float factor, bool isFinished);

    void Animate() override;

protected:
    virtual void OnStep(float factor, bool isFinished) = 0; // 0 is the first value, and 1 the last

private:
    void Advance(float part);

    float m_Factor = 0;
    bool m_IsForward = true;
    float m_Waited = 0; // seconds of the delay
};

class TweenPosition : public Tweener {
    CLIENT_COMPONENT(TweenPosition, Tweener)
public:
    Vector3 m_From, m_To; // relative to the parent
    bool m_IsInWorld = false;

protected:
    void OnStep(float factor, bool isFinished) override;
};

class TweenRotation : public Tweener {
    CLIENT_COMPONENT(TweenRotation, Tweener)
public:
    Vector3 m_From, m_To; // degrees; more than one turn is possible

protected:
    void OnStep(float factor, bool isFinished) override;
};

class TweenScale : public Tweener {
    CLIENT_COMPONENT(TweenScale, Tweener)
public:
    Vector3 m_From = ONES, m_To = ONES;

protected:
    void OnStep(float factor, bool isFinished) override;
};

// Of what shows on the node: a widget, a panel, a text, or a renderer with a material of its own.
class TweenColor : public Tweener {
    CLIENT_COMPONENT(TweenColor, Tweener)
public:
    Color m_From{1, 1, 1, 1}, m_To{1, 1, 1, 1};

protected:
    void OnStep(float factor, bool isFinished) override;
};

class TweenAlpha : public Tweener {
    CLIENT_COMPONENT(TweenAlpha, Tweener)
public:
    float m_From = 1, m_To = 1;

protected:
    void OnStep(float factor, bool isFinished) override;
};

// Plays the tweens of another node together, for instance on a click.
class PlayTween : public Component {
    CLIENT_COMPONENT(PlayTween, Component)
public:
    Ref<Node> m_Target; // none: its own node
    int32_t m_TweenGroup = 0;
    bool m_WithChildren = false;
    bool m_IsReset = false; // they begin anew each time
    Callbacks m_OnFinished; // once all have ended

    void Play(bool isForward);
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }

    void LateUpdate() override;

private:
    std::vector<Ref<Tweener>> m_Running;
};

} // namespace client
