#pragma once

#include "core/enum_members.h"
#include "engine/effects/particle_value.h"
#include "engine/render/renderer.h"

namespace client {

// Where particles begin, and the way in which they set out.
CLIENT_ENUM(ParticleShape, POINT, SPHERE, CONE, BOX, CIRCLE);
// They face the camera, are stretched along their way, or lie flat on the ground.
CLIENT_ENUM(ParticleFacing, BILLBOARD, STRETCHED, HORIZONTAL);

// Many small pictures that come, move and go: fire, smoke, sparks. Times run from 0 to 1, over the system's
// duration for what a particle begins with and over its own life for what becomes of it.
class ParticleSystem : public Renderer {
    CLIENT_COMPONENT(ParticleSystem, Renderer)
public:
    float m_Duration = 5; // seconds for which it sends out particles
    bool m_IsLoop = true;
    bool m_PlaysAtOnce = true;
    bool m_IsInWorld = false; // particles stay behind when the node moves
    int32_t m_MaxParticles = 1000;

    ParticleValue m_Rate{10};    // particles a second
    int32_t m_Burst = 0;         // particles at its beginning, besides
    ParticleValue m_Lifetime{2}; // seconds
    ParticleValue m_StartSpeed{1};
    ParticleValue m_StartSize{1};
    ParticleValue m_StartRotation{0}; // degrees
    ParticleValue m_GravityModifier{0};

    ParticleShape m_Shape = ParticleShape::CONE;
    float m_Radius = 0.5f;
    float m_Angle = 20; // of a cone's side, in degrees; it opens along the node's upward axis
    Vector3 m_BoxSize = ONES;

    Curve m_SizeOverLife{1};
    CurveOf<Vector4> m_ColorOverLife{Vector4{1, 1, 1, 1}};
    ParticleValue m_RotationSpeed{0}; // degrees a second
    Vector3 m_Force;                  // in the world
    float m_Damping = 0;              // part of the speed that is lost in a second
    ParticleFacing m_Facing = ParticleFacing::BILLBOARD;
    float m_Stretch = 0.1f;            // length for each unit of speed
    int32_t m_Columns = 1, m_Rows = 1; // pictures in the texture, which a life runs through
    bool m_IsSorted = false;           // the farthest first; adding colours needs no order

    void Play();  // goes on after a pause, else begins anew
    void Pause(); // everything stands still
    void Stop();  // sends out no more; what there is lives on
    void Clear();
    bool IsPlaying() const { return m_State == State::PLAYING; }
    int32_t ParticleCount() const { return int32_t(m_Particles.size()); }

    // Also between two particles, so that what rests while no camera sees it wakes again.
    const MeshPtr& CurrentMesh() override {
        return m_Particles.empty() && m_State == State::STOPPED ? s_NoMesh : m_Mesh;
    }
    const Matrix4& MeshPlace() const override { return s_World; }
    void FaceCamera(const Node& camera) override;
    void OnEnable() override;
    void OnDisable() override;
    void Animate() override;

protected:
    Bounds FindWorldBounds(const Mesh& mesh) override;

private:
    enum class State : uint8_t { STOPPED, PLAYING, PAUSED };
    struct Particle {
        Vector3 position, speed;
        float age = 0, life = 1; // seconds
        float size = 1, rotation = 0, chance = 0, depth = 0;
    };

    void SendOut(float seconds);
    void Add(float time);
    void Begin(Particle& particle) const; // its place and way, by the shape
    Vector3 SourceExtents() const;        // around the node, where particles begin
    void Move(float seconds);
    struct Axes {
        Vector3 right, up, forward;
    };
    void PutSquare(MeshData& data, size_t first, const Particle& particle, const Axes& axes,
                   float scale) const;

    State m_State = State::STOPPED;
    float m_Time = 0, m_Due = 0; // particles that should be there already
    std::vector<Particle> m_Particles;
    MeshPtr m_Mesh;
    static inline const MeshPtr s_NoMesh;
    static inline const Matrix4 s_World;
};

} // namespace client
