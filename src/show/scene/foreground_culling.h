#pragma once

#include "engine/math/curve.h"
#include "engine/render/renderer.h"

namespace client {

class Collider;

// Lets the player see through what stands between the camera and him. One serves all scenes.
class ForegroundCulling : public Component {
    CLIENT_COMPONENT(ForegroundCulling, Component)

public:
    Curve m_Curve;        // how much of a thing shows, by the seconds for which it has faded
    float m_FadeTime = 2; // seconds until it shows no less
    float m_Range = 2;    // how wide the view is kept

    void Awake() override;
    void LateUpdate() override; // when the camera is in place

private:
    enum class FadeType { FadeIn, FadeOut };
    // Something that hides the player, or did a moment ago.
    struct FadeInfo {
        Ref<Node> Obj;
        float Time = 0; // seconds
        client::ForegroundCulling::FadeType FadeType = FadeType::FadeIn;
        std::vector<std::pair<MaterialPtr, std::shared_ptr<Shader>>> Materials; // with what they had before
    };

    void FindHiding();
    void Begin(Node* object);
    bool Step(FadeInfo& fade); // false once it is over

    std::shared_ptr<Shader> m_CullingShader;
    std::vector<FadeInfo> m_Fades;
};

} // namespace client
