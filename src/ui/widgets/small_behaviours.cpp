/*
 * Small independent components that fade, scale, delay or scroll what their nodes show. Most do
 * their work in Start or OnEnable, some with a delayed call that finishes it; the fades and the
 * scrolling texture compute their state from the time in Update. They look for renderers, players
 * or scalers on or below their node, and those that find none leave things as they are.
 */
#include "ui/widgets/small_behaviours.h"

#include "core/clock.h"
#include "engine/assets/resource_manager.h"
#include "ui/toolkit/ui_picture.h"

#include <algorithm>
#include <cstdlib>

namespace client {

CLIENT_COMPONENT_FIELDS(MaterialColorTween, m_InitColorAlphaValue, m_FinalColorAlphaValue, m_DelayTime,
                        m_TweenTime)
CLIENT_COMPONENT_FIELDS(ParticleTweenScale)
CLIENT_COMPONENT_FIELDS(DelayTweenAlpla, m_FromValueArr, m_ToValueArr, m_DelayTimeArr, m_ContinueTimeArr)
CLIENT_COMPONENT_FIELDS(ChangeMaskShader)
CLIENT_COMPONENT_FIELDS(AnimatorDelay, m_DelayTime)
CLIENT_COMPONENT_FIELDS(AniTalentObj, RandomMinValue, RandomMaxValue, animName)
CLIENT_COMPONENT_FIELDS(Delay, delayTime)
CLIENT_COMPONENT_FIELDS(Scroll_UV, scrollSpeed_X, scrollSpeed_Y)
CLIENT_COMPONENT_FIELDS(MoodBox)
CLIENT_COMPONENT_FIELDS(GrassInfo, m_GrassId)

namespace {

Color WithAlpha(Color color, float alpha) {
    return {color.r, color.g, color.b, alpha};
}

} // namespace

// ---- MaterialColorTween

void MaterialColorTween::Start() {
    for (Renderer* renderer : GetNode()->GetComponentsBelow<Renderer>()) {
        for (const MaterialPtr& material : renderer->Materials()) {
            if (material)
                m_MaterialColorList.push_back(
                    {material, material->GetColor("_Color"), material->GetColor("_ShadowColor")});
        }
    }
    // Shows the first alpha during the delay too, and not just when the fade begins.
    Apply(m_InitColorAlphaValue);
}

void MaterialColorTween::Update() {
    m_AccuTime += Clock::DeltaTime();
    if (m_IsOver || m_AccuTime < m_DelayTime)
        return;
    // Without a length the fade goes straight to its end. With a delay of 1 and a length of 2,
    // part is 0.5 after 2 seconds, so a fade from 1 to 0 stands at 0.5.
    const float part = m_TweenTime > 0 ? std::min((m_AccuTime - m_DelayTime) / m_TweenTime, 1.0f) : 1;
    m_IsOver = part == 1;
    // The last step takes the final value itself, free of rounding, and m_IsOver then ends the
    // work for good.
    Apply(m_IsOver ? m_FinalColorAlphaValue
                   : m_InitColorAlphaValue + (m_FinalColorAlphaValue - m_InitColorAlphaValue) * part);
}

void MaterialColorTween::Apply(float alpha) {
    for (const MaterialColorData& data : m_MaterialColorList) {
        // Built from the colour stored at Start, so only the alpha differs from the original.
        data.material->SetColor("_Color", WithAlpha(data.initColor, alpha));
        data.material->SetColor("_ShadowColor", WithAlpha(data.initShadowColor, alpha));
    }
}

// ---- ParticleTweenScale

void ParticleTweenScale::OnEnable() {
    TweenScale::OnEnable();
    particleScaler = GetNode()->GetComponentBelow<ParticleScaler>();
}

void ParticleTweenScale::OnStep(float factor, bool) {
    if (!particleScaler)
        return;
    const Vector3 scale = m_From * (1 - factor) + m_To * factor;
    // The node itself is scaled only when the scaler asks for it; the particles follow in either
    // case.
    if (particleScaler->m_AlsoScaleObject)
        GetNode()->SetLocalScale(scale);
    // Particles have a single ratio, so x speaks for all three axes.
    particleScaler->m_ParticleRatio = scale.x;
    particleScaler->CheckAndApplyScale();
}

// ---- DelayTweenAlpla

void DelayTweenAlpla::OnEnable() {
    // Steps are timed from here, so enabling the component again plays them from the start.
    m_fEnableTime = Clock::Time();
    auto renderer = GetComponent<Renderer>();
    m_Material = renderer && !renderer->Materials().empty() ? renderer->Materials()[0] : nullptr;
}

void DelayTweenAlpla::Update() {
    if (!m_Material)
        return;
    // A step needs an entry in all four lists; the shortest list sets how many are played.
    const size_t count = std::min(
        {m_FromValueArr.size(), m_ToValueArr.size(), m_DelayTimeArr.size(), m_ContinueTimeArr.size()});
    const float time = Clock::Time() - m_fEnableTime;
    // Steps are applied in order, so where two overlap the later entry has the last word.
    for (size_t i = 0; i < count; ++i) {
        const float passed = time - m_DelayTimeArr[i];
        // With a length of 1 and frames of 0.02, a step is still applied at 1.01. Its part is then
        // held at 1, so the fade doesn't stop just short of its target.
        if (passed < 0 || passed > m_ContinueTimeArr[i] + Clock::DeltaTime())
            continue; // the frame after a step still shows its end
        const float part = m_ContinueTimeArr[i] > 0 ? std::min(passed / m_ContinueTimeArr[i], 1.0f) : 0;
        // Reads the present colour back, so that changes others make to red, green and blue
        // survive.
        m_Material->SetColor("_Color",
                             WithAlpha(m_Material->GetColor("_Color"),
                                       m_FromValueArr[i] + (m_ToValueArr[i] - m_FromValueArr[i]) * part));
    }
}

// ---- the others

void ChangeMaskShader::OnEnable() {
    auto texture = GetComponent<UITexture>();
    if (!texture)
        return;
    texture->SetShader(ResourceManager::GetCacheShader("Unlit/Transparent Colored"));
    texture->SetMainTexture(std::dynamic_pointer_cast<Texture>(
        ResourceManager::LoadResource("MaskBg", AssetClass::ANY, AssetType::TEXTURE)));
}

void AnimatorDelay::Start() {
    for (AnimationPlayer* player : GetNode()->GetComponentsBelow<AnimationPlayer>(true)) {
        // Remembers the players it stops, so that Release starts these and no others that have
        // joined since.
        m_Players.push_back(player);
        player->SetEnabled(false);
    }
    CallLater<&AnimatorDelay::Release>(m_DelayTime);
}

void AnimatorDelay::Release() {
    for (AnimationPlayer* player : m_Players) {
        // A player may have gone during the wait.
        if (player)
            player->SetEnabled(true);
    }
    SetEnabled(false);
}

void AniTalentObj::Start() {
    auto player = GetComponent<AnimationPlayer>();
    AnimationState* state = player ? player->State(animName) : nullptr;
    if (!state)
        return;
    // At least 1, since a remainder by 0 is undefined. From 0 to 2 the clip starts at 0 or 1, in
    // whole numbers; equal limits give the lower one.
    const int32_t range = std::max(RandomMaxValue - RandomMinValue, 1);
    state->m_Time = float(RandomMinValue + std::rand() % range);
    player->CrossFade(animName);
}

void Delay::Start() {
    GetNode()->SetActive(false);
    // The call falls due while the node is hidden, so the node's return depends on calls that go
    // on waiting on an inactive node.
    CallLater<&Delay::DelayFunc>(delayTime);
}

void Delay::DelayFunc() {
    GetNode()->SetActive(true);
}

void Scroll_UV::Update() {
    auto renderer = GetComponent<Renderer>();
    if (!renderer || renderer->Materials().empty() || !renderer->Materials()[0])
        return;
    const float time = Clock::Time();
    // Reads the vector first to keep x and y, the tiling; z and w are the offset.
    Vector4 place = renderer->Materials()[0]->GetVector("_MainTex_ST");
    // Taken from the clock and not added up, so the pace doesn't depend on the frame rate: at 0.5
    // the offset is 5 after 10 seconds.
    place.z = time * scrollSpeed_X;
    place.w = time * scrollSpeed_Y;
    renderer->Materials()[0]->SetVector("_MainTex_ST", place);
}

} // namespace client
