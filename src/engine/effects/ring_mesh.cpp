/*
 * Keeps the mesh of a ring or sector in step with its radii, height and angle, and moves the radii
 * by a glide or a pulse. LateUpdate leads to UpdateMesh, where the glide goes before the pulse;
 * either writes m_MinRadius and m_MaxRadius, and the creator then rebuilds the mesh if the change
 * is large enough. Both motions count on the one m_Timer and set it back to zero when they end.
 */
#include "engine/effects/ring_mesh.h"

#include "core/clock.h"
#include "engine/effects/effect_focus.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(RingMesh, m_MinRadius, m_MaxRadius, m_Segments, m_RadiusPrecision, m_Height, m_Angle,
                        m_IsAutoUpdate, m_IsUseOptimize)
CLIENT_COMPONENT_METHODS(RingMesh, Shock, UnShock)

namespace {

constexpr float SHOCK_MAX_TIME = 0.333f; // seconds: half a pulse
constexpr float SHOCK_SCALE = 0.15f;     // of the outer radius
constexpr float FIRST_CHECK = 0.5f;      // seconds until a camera must have seen it

} // namespace

// ---- the mesh

bool RingMesh::SectorMeshCreator::CheckDiff(const Form& form, int32_t precision) const {
    // With a precision of 100 a change of 0.004 is passed over and one of 0.02 shows. It is
    // measured against the last form that was built, so slow changes add up until they count.
    auto shows = [&](float value, float last) { return std::abs((value - last) * float(precision)) >= 1; };
    return form.segments != m_Form.segments || shows(form.minRadius, m_Form.minRadius) ||
           shows(form.maxRadius, m_Form.maxRadius) || shows(form.height, m_Form.height) ||
           shows(form.angle, m_Form.angle);
}

void RingMesh::SectorMeshCreator::CreateMesh(const Form& form, int32_t precision) {
    if (!CheckDiff(form, precision))
        return;
    if (!m_Mesh) {
        m_Mesh = std::make_shared<Mesh>();
        m_Mesh->isFleeting = true; // those below a crowd's feet become one draw
    }
    Create(form);
    m_Form = form;
}

void RingMesh::SectorMeshCreator::Create(const Form& form) {
    auto count = size_t(form.segments > 0 ? form.segments : 3);
    MeshData& data = m_Mesh->Edit();
    // Count steps need count + 1 spokes of two vertices. On a full circle the last spoke lies on
    // the first, but has its own because its v is 1 instead of 0.
    data.vertices.resize(2 * count + 2);
    data.normals.resize(2 * count + 2);
    data.uvs.resize(2 * count + 2);
    data.subMeshes.resize(1);
    std::vector<uint32_t>& triangles = data.subMeshes[0];
    // The indices depend on the count alone, so a ring that only changes its radii keeps them.
    if (triangles.size() != 6 * count + 6) {
        triangles.assign(6 * count + 6, 0); // the last two stay empty
        for (uint32_t i = 0; i < count; ++i) {
            const uint32_t corners[] = {2 * i, 2 * i + 1, 2 * i + 2, 2 * i + 2, 2 * i + 1, 2 * i + 3};
            std::ranges::copy(corners, triangles.begin() + ptrdiff_t(i) * 6);
        }
    }
    float whole = form.angle / DEGREES, angle = 0;
    for (size_t i = 0; i <= count; ++i) {
        if (i == count)
            angle = -whole; // where steps that were rounded don't lead
        float x = std::cos(angle), z = std::sin(angle);
        // Three segments get 0, 0.25, 0.5 and 1, so the last one covers twice as much as the
        // others.
        float v = i < count ? float(i) / float(count + 1) : 1;
        data.vertices[2 * i] = {x * form.minRadius, 0, z * form.minRadius};
        data.vertices[2 * i + 1] = {x * form.maxRadius, form.height, z * form.maxRadius};
        data.uvs[2 * i] = {0, v};
        data.uvs[2 * i + 1] = {1, v};
        data.normals[2 * i] = data.normals[2 * i + 1] = {x, 0, z}; // tells shaders the way round
        angle -= whole / float(count);
    }
}

// ---- its frames

void RingMesh::Awake() {
    m_Angle = std::clamp(m_Angle, 0.0f, 360.0f);
    CallLater<&RingMesh::CheckIsInitVisible>(FIRST_CHECK);
}

void RingMesh::CheckIsInitVisible() {
    // m_IsVisible begins as true, so a ring that no camera has seen by now is put to rest here if
    // it is also far off; OnSeen wakes it.
    if (m_IsUseOptimize && !IsSeen() && EffectFocus::Instance().IsFar(GetNode()->Position()))
        m_IsVisible = false;
}

// A camera can only see one that has a mesh.
void RingMesh::LateUpdate() {
    if ((m_IsVisible || !m_IsUseOptimize || !m_Creator.CurrentMesh()) && m_IsAutoUpdate)
        UpdateMesh();
}

void RingMesh::UpdateMesh() {
    if (m_IsSmooth)
        StepSmooth();
    else if (m_IsShock)
        StepShock();
    // Counted after the step, so the first step of a motion is at time zero and starts from the
    // present radii.
    m_Timer += Clock::DeltaTime();
    m_Creator.CreateMesh({m_MinRadius, m_MaxRadius, m_Segments, m_Height, m_Angle}, m_RadiusPrecision);
}

// ---- gliding

void RingMesh::Smooth(float minRadius, float maxRadius, float seconds, float outScale) {
    m_SmoothMinRadiusStart = m_MinRadius;
    m_SmoothMaxRadiusStart = m_MaxRadius;
    m_SmoothMinRadiusEnd = minRadius;
    m_SmoothMaxRadiusEnd = maxRadius;
    m_SmoothMaxTime = seconds;
    m_SmoothOutScale = outScale;
    // Its sine has come back from its top to the end values just then.
    m_SmoothCycleTime = PI * seconds / (PI - std::asin(1 / (1 + outScale)));
    m_IsSmooth = true;
    m_Timer = 0;
    // A pulse that is running out is dropped, while one in full swing waits and goes on after the
    // glide.
    if (m_IsUnShock)
        m_IsShock = m_IsUnShock = false;
}

void RingMesh::StepSmooth() {
    if (m_Timer > m_SmoothMaxTime) {
        m_IsSmooth = false;
        // The exact end values, which also become the middle of a waiting pulse.
        m_ShockMinRadius = m_MinRadius = m_SmoothMinRadiusEnd;
        m_ShockMaxRadius = m_MaxRadius = m_SmoothMaxRadiusEnd;
        m_Timer = 0;
        return;
    }
    float part = m_SmoothCycleTime > 0 ? std::sin(m_Timer * PI / m_SmoothCycleTime) : 0;
    bool isShrinking = m_SmoothMinRadiusStart > m_SmoothMinRadiusEnd;
    // Shrinking overshoots downwards: to reach 6 with an outScale of 0.2 it aims at 5. The inner
    // radius decides the direction for both.
    float beyond = isShrinking ? 1 / (1 + m_SmoothOutScale) : 1 + m_SmoothOutScale;
    m_MinRadius = m_SmoothMinRadiusStart + (m_SmoothMinRadiusEnd * beyond - m_SmoothMinRadiusStart) * part;
    m_MaxRadius = m_SmoothMaxRadiusStart + (m_SmoothMaxRadiusEnd * beyond - m_SmoothMaxRadiusStart) * part;
}

// ---- the pulse

void RingMesh::Shock() {
    // The radii at rest are taken only at the start; taken again in mid-pulse they would make the
    // ring drift.
    if (!m_IsShock) {
        m_ShockMinRadius = m_MinRadius;
        m_ShockMaxRadius = m_MaxRadius;
        m_IsShock = true;
        m_Timer = 0;
    }
    m_IsUnShock = false;
}

void RingMesh::UnShock() {
    if (!m_IsShock || m_IsUnShock)
        return;
    m_IsUnShock = true;
    // Brings the time into one pulse of 0.666 seconds, which then ends at the next zero of the
    // sine, without a jump. From 1.5 seconds 0.168 is left and it ends at 0.333; from 1.1 it is
    // 0.434, and it ends at 0.666.
    m_Timer = std::fmod(m_Timer, 2 * SHOCK_MAX_TIME);
    m_IsHalfShock = m_Timer > SHOCK_MAX_TIME;
}

void RingMesh::StepShock() {
    // Both radii move by the same amount, so the band keeps its width. An outer radius of 30
    // swings by 4.5 each way.
    float way = m_ShockMaxRadius * SHOCK_SCALE * std::sin(m_Timer * PI / SHOCK_MAX_TIME);
    m_MinRadius = m_ShockMinRadius + way;
    m_MaxRadius = m_ShockMaxRadius + way;
    if (m_IsUnShock && m_Timer > SHOCK_MAX_TIME * (m_IsHalfShock ? 2 : 1)) {
        m_IsShock = m_IsUnShock = false;
        m_Timer = 0;
        m_MinRadius = m_ShockMinRadius;
        m_MaxRadius = m_ShockMaxRadius;
    }
}

} // namespace client
