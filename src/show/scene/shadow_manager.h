#pragma once

#include "core/singleton.h"
#include "engine/render/renderer.h"

namespace client {

// The plane that characters throw their shadows on, as their materials want it.
class ShadowManager {
public:
    static ShadowManager& Instance() { return *Singleton<ShadowManager>::GetInstance(); }

    void Init(); // finds the battle scene's plane
    void Release() { m_Renderer = nullptr; }

    // No change of place without a plane.
    Matrix4 World2Ground() const;
    Matrix4 Ground2World() const;

private:
    Ref<Renderer> m_Renderer;
};

} // namespace client
