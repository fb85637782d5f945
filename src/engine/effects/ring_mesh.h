#pragma once

#include "engine/render/renderer.h"

namespace client {

// A flat ring around its node, or a sector of one: marks at people's feet, aims, circles on the ground and on
// maps. Its radii glide to new values, and it can pulse.
class RingMesh : public Renderer {
    CLIENT_COMPONENT(RingMesh, Renderer)
public:
    float m_MinRadius = 10, m_MaxRadius = 30;
    int32_t m_Segments = 10;         // along the arc; 0: three
    int32_t m_RadiusPrecision = 100; // parts of a unit; smaller changes don't show
    float m_Height = 0;              // of the outer edge above the inner one
    float m_Angle = 360;             // degrees, clockwise from the node's x axis as seen from above
    bool m_IsAutoUpdate = true;      // else it changes only with UpdateMesh

    // Moves on by a frame.
    void UpdateMesh();
    // To other radii in so many seconds, first beyond them by that share.
    void Smooth(float minRadius, float maxRadius, float seconds, float outScale);
    void Shock(); // pulses until UnShock, which lets the pulse run out
    void UnShock();
    bool IsShocking() const { return m_IsShock; }
    // Whether it rests while no camera sees it.
    void SetIsUseOptimize(bool isOn) { m_IsUseOptimize = isOn; }

    const MeshPtr& CurrentMesh() override { return m_Creator.CurrentMesh(); }
    void Awake() override;
    void LateUpdate() override;
    void OnSeen() override { m_IsVisible = true; }
    void OnUnseen() override { m_IsVisible = false; }

private:
    // Makes the mesh anew when a difference would show.
    class SectorMeshCreator {
    public:
        struct Form {
            float minRadius = 0, maxRadius = 0;
            int32_t segments = 0;
            float height = 0, angle = 0;
        };
        void CreateMesh(const Form& form, int32_t precision);
        const MeshPtr& CurrentMesh() const { return m_Mesh; }

    private:
        bool CheckDiff(const Form& form, int32_t precision) const;
        void Create(const Form& form);

        Form m_Form; // of the last mesh
        MeshPtr m_Mesh;
    };

    void CheckIsInitVisible();
    void StepSmooth();
    void StepShock();

    SectorMeshCreator m_Creator;

    bool m_IsSmooth = false;
    float m_SmoothMaxTime = 1, m_SmoothOutScale = 0.2f, m_SmoothCycleTime = 1;
    float m_SmoothMinRadiusStart = 0, m_SmoothMaxRadiusStart = 0;
    float m_SmoothMinRadiusEnd = 0, m_SmoothMaxRadiusEnd = 0;

    bool m_IsShock = false, m_IsUnShock = false; // it pulses; it is running out
    bool m_IsHalfShock = false;                  // which began in the second half of a pulse
    float m_ShockMinRadius = 10, m_ShockMaxRadius = 30;

    float m_Timer = 0; // seconds into the gliding or the pulse
    bool m_IsUseOptimize = true, m_IsVisible = true;
};

} // namespace client
