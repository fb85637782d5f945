#pragma once

#include "engine/animation/animation_player.h"
#include "engine/animation/tweener.h"
#include "engine/effects/particle_scaler.h"
#include "engine/render/renderer.h"

// What templates put on their nodes to make them move a little. Times are seconds.
namespace client {

// Fades "_Color" and "_ShadowColor" of all that shows below its node, once.
class MaterialColorTween : public Component {
    CLIENT_COMPONENT(MaterialColorTween, Component)
public:
    float m_InitColorAlphaValue = 1, m_FinalColorAlphaValue = 0;
    float m_DelayTime = 1, m_TweenTime = 1;

    void Start() override;
    void Update() override;

private:
    struct MaterialColorData {
        MaterialPtr material;
        Color initColor, initShadowColor;
    };
    void Apply(float alpha);

    std::vector<MaterialColorData> m_MaterialColorList;
    float m_AccuTime = 0;
    bool m_IsOver = false;
};

// Scales particles like a tween.
class ParticleTweenScale : public TweenScale {
    CLIENT_COMPONENT(ParticleTweenScale, TweenScale)
public:
    void OnEnable() override;

protected:
    void OnStep(float factor, bool isFinished) override;

private:
    Ref<ParticleScaler> particleScaler;
};

// Fades the renderer beside it in steps, each with its begin and its length.
class DelayTweenAlpla : public Component {
    CLIENT_COMPONENT(DelayTweenAlpla, Component)
public:
    std::vector<float> m_FromValueArr, m_ToValueArr, m_DelayTimeArr, m_ContinueTimeArr;

    void OnEnable() override;
    void Update() override;

private:
    float m_fEnableTime = 0;
    MaterialPtr m_Material;
};

// Gives the texture beside it the shader of ordinary pictures and the mask's picture.
class ChangeMaskShader : public Component {
    CLIENT_COMPONENT(ChangeMaskShader, Component)
public:
    void OnEnable() override;
};

// Holds all clips below its node back.
class AnimatorDelay : public Component {
    CLIENT_COMPONENT(AnimatorDelay, Component)
public:
    float m_DelayTime = 1;

    void Start() override;

private:
    void Release();
    std::vector<Ref<AnimationPlayer>> m_Players;
};

// Starts its clip somewhere within the first seconds, so that many of a kind don't move alike.
class AniTalentObj : public Component {
    CLIENT_COMPONENT(AniTalentObj, Component)
public:
    int32_t RandomMinValue = 0, RandomMaxValue = 2; // the second is never reached
    std::string animName = "Take 001";

    void Start() override;
};

// Hides its node for a while.
class Delay : public Component {
    CLIENT_COMPONENT(Delay, Component)
public:
    float delayTime = 1;

    void Start() override;
    void DelayFunc();
};

// Lets the texture of the renderer beside it glide.
class Scroll_UV : public Component {
    CLIENT_COMPONENT(Scroll_UV, Component)
public:
    float scrollSpeed_X = 0.5f, scrollSpeed_Y = 0.5f; // of the texture's size, each second

    void Update() override;
};

// Marks a volume for whoever makes the scene.
class MoodBox : public Component {
    CLIENT_COMPONENT(MoodBox, Component)
};

// Tells which grass a thing of the scene belongs to.
class GrassInfo : public Component {
    CLIENT_COMPONENT(GrassInfo, Component)
public:
    int32_t m_GrassId = -1;
};

} // namespace client
