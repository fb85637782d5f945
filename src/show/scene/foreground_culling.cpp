/*
 * Fades objects between the camera and the followed player, and puts their shaders back
 * afterwards. Each LateUpdate first marks all running fades as ending; FindHiding then marks anew
 * those that a sphere sweep still hits and begins fades for new ones, and Step advances each fade
 * and drops the finished. Between Begin and the last Step, m_Fades holds the record of which
 * shaders to restore.
 */
#include "show/scene/foreground_culling.h"

#include "core/clock.h"
#include "core/define/globe_var.h"
#include "engine/assets/resource_manager.h"
#include "engine/render/camera.h"
#include "engine/scene/collider.h"
#include "engine/scene/layers.h"
#include "show/shown_scene.h"

namespace client {

CLIENT_COMPONENT_FIELDS(ForegroundCulling, m_Curve, m_FadeTime, m_Range)

namespace {

constexpr const char* c_CullingShaderName = "Kestlow/ForegroundCulling";
constexpr std::string_view c_NeedCullingShaders[] = {"Lit/Transparent", "Lit/Texture", "Lit/Swaying",
                                                     "Kestlow/Character"};
constexpr size_t c_MaxCullingCount = 10;
constexpr float HEAD_HEIGHT = 1;

} // namespace

void ForegroundCulling::Awake() {
    GetNode()->SurviveSceneLoads();
}

void ForegroundCulling::LateUpdate() {
    // Begin puts this shader on materials, so FindHiding waits for it; the lookup is repeated each
    // frame until it succeeds.
    if (!m_CullingShader)
        m_CullingShader = ResourceManager::GetCacheShader(c_CullingShaderName);
    for (FadeInfo& fade : m_Fades)
        fade.FadeType = FadeType::FadeOut;
    if (m_CullingShader && ShownScene::Current().IsFocused)
        FindHiding();
    std::erase_if(m_Fades, [this](FadeInfo& fade) { return !Step(fade); });
}

void ForegroundCulling::FindHiding() {
    const Camera* camera = Camera::Main();
    if (!camera)
        return;
    const Vector3 player = ShownScene::Current().FollowedPos + AXIS_Y * HEAD_HEIGHT;
    std::array<Collider*, c_MaxCullingCount> hits;
    const size_t count = Collider::SweepSphere(camera->GetNode()->Position(), player, m_Range,
                                               1u << Layers::Find(GlobeVar::LayerDefault), hits);
    for (const Collider* hit : std::span(hits).first(count)) {
        // This search also keeps a node with two colliders from getting two fades: the second hit
        // finds what the first has added.
        const auto fade =
            std::ranges::find(m_Fades, hit->GetNode(), [](const FadeInfo& f) { return f.Obj.Get(); });
        if (fade != m_Fades.end())
            fade->FadeType = FadeType::FadeIn;
        else
            Begin(hit->GetNode());
    }
}

// An object without a fitting material gets an entry too, with no materials, so its renderers are
// not searched again each frame while it stands in the way.
void ForegroundCulling::Begin(Node* object) {
    FadeInfo& fade = m_Fades.emplace_back();
    fade.Obj = object;
    for (Renderer* renderer : object->GetComponentsBelow<Renderer>()) {
        for (const MaterialPtr& material : renderer->Materials()) {
            if (std::ranges::find(c_NeedCullingShaders, material->GetShader()->Name()) ==
                std::end(c_NeedCullingShaders))
                continue;
            fade.Materials.emplace_back(material, material->GetShader());
            material->SetShader(m_CullingShader);
        }
    }
}

bool ForegroundCulling::Step(FadeInfo& fade) {
    if (!fade.Obj)
        return false; // its scene was left
    const bool isHiding = fade.FadeType == FadeType::FadeIn;
    fade.Time =
        std::clamp(fade.Time + (isHiding ? Clock::DeltaTime() : -Clock::DeltaTime()), 0.0f, m_FadeTime);
    const bool isOver = !isHiding && fade.Time <= 0;
    for (const auto& [material, shader] : fade.Materials) {
        if (isOver)
            material->SetShader(shader);
        else
            material->SetFloat("_Alpha", m_Curve.At(fade.Time));
    }
    return !isOver;
}

} // namespace client
