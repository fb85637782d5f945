/*
 * Moves small pictures on the CPU and writes them as squares into one mesh. In a frame Animate
 * first ages and moves what lives, then sends out new particles; FaceCamera later turns the list
 * into vertices, uvs, colours and indices for the camera it is given. m_State steers this: a
 * stopped system still moves the particles it has left, a paused one moves nothing. Positions and
 * speeds are kept in the world or relative to the node, as m_IsInWorld says, so code that reads
 * them has to branch on that flag, while the vertices end up in the world.
 */
#include "engine/effects/particle_system.h"

#include "core/clock.h"
#include "core/math/general_random.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(ParticleSystem, m_Duration, m_IsLoop, m_PlaysAtOnce, m_IsInWorld, m_MaxParticles,
                        m_Rate, m_Burst, m_Lifetime, m_StartSpeed, m_StartSize, m_StartRotation,
                        m_GravityModifier, m_Shape, m_Radius, m_Angle, m_BoxSize, m_SizeOverLife,
                        m_ColorOverLife, m_RotationSpeed, m_Force, m_Damping, m_Facing, m_Stretch, m_Columns,
                        m_Rows, m_IsSorted)
CLIENT_COMPONENT_METHODS(ParticleSystem, Play, Pause, Stop, Clear)

constexpr float GRAVITY = 9.81f;
constexpr float LONGEST_STEP = 0.1f; // seconds; after a long frame nothing should jump

// "2 ~ 4" gives a low curve of 2 and a high one of 4. Without the sign one curve serves as both,
// so chance makes no difference. The value is replaced only after both parts are parsed, and its
// multiplier is 1 again.
void ReadField(std::string_view text, ParticleValue& value) {
    size_t sign = text.find('~');
    Curve low = Curve::Parse(text.substr(0, sign), 1);
    value = {low, sign == text.npos ? low : Curve::Parse(text.substr(sign + 1), 1)};
}

// ---- playing

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (!m_Mesh) {
        // The mesh is made once and outlives disabling. It has to be there before Play, since
        // Animate edits it, and FaceCamera counts on its one sub-mesh.
        m_Mesh = std::make_shared<Mesh>();
        m_Mesh->isFleeting = true;
        m_Mesh->Edit().subMeshes.resize(1);
    }
    if (m_PlaysAtOnce)
        Play();
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    m_State = State::STOPPED;
    Clear();
}

void ParticleSystem::Play() {
    // Only a stopped system begins anew. After a pause the state changes but m_Time and m_Due
    // stay, so the rate goes on where it was and no second burst comes.
    if (std::exchange(m_State, State::PLAYING) != State::STOPPED)
        return;
    m_Time = m_Due = 0;
    for (int32_t i = 0; i < m_Burst; ++i)
        Add(0);
}
void ParticleSystem::Pause() {
    if (m_State == State::PLAYING)
        m_State = State::PAUSED;
}
void ParticleSystem::Stop() {
    m_State = State::STOPPED;
}
void ParticleSystem::Clear() {
    m_Particles.clear();
}

void ParticleSystem::Animate() {
    if (m_State == State::PAUSED || (m_State == State::STOPPED && m_Particles.empty()))
        return;
    // Of a frame of half a second only 0.1 seconds are played; the rest is dropped, not caught up.
    float seconds = std::min(Clock::DeltaTime(), LONGEST_STEP);
    // Moving comes first, so that new particles show at age 0 where the shape put them, and the
    // room of those that just died counts for m_MaxParticles.
    Move(seconds);
    if (m_State == State::PLAYING)
        SendOut(seconds);
    m_Mesh->Edit(); // so that its bounds are found anew
}

void ParticleSystem::SendOut(float seconds) {
    // The lower limit keeps the divisions by the duration below from dividing by zero.
    float duration = std::max(m_Duration, 1e-3f);
    m_Time += seconds;
    if (m_Time >= duration && !m_IsLoop)
        return Stop();
    if (m_Time >= duration) {
        // What goes beyond the end is carried over: 5.03 seconds of a duration of 5 become 0.03,
        // and the burst comes again with each new round.
        m_Time = std::fmod(m_Time, duration);
        for (int32_t i = 0; i < m_Burst; ++i)
            Add(0);
    }
    // Fractions add up over frames: a rate of 10 at 0.016 seconds gives 0.16 a frame, so the
    // seventh frame reaches 1.12, sends out one and keeps 0.12. Those that Add turns away at the
    // limit are counted off too, so no backlog builds up.
    m_Due += m_Rate.At(m_Time / duration, GeneralRandom::Range(0.0f, 1.0f)) * seconds;
    for (; m_Due >= 1; --m_Due)
        Add(m_Time / duration);
}

// ---- one particle's life

static Vector3 RandomWay() {
    // An even height and an even angle spread the directions evenly over the sphere, as bands of
    // equal height have equal area. The result has length 1.
    float z = GeneralRandom::Range(-1.0f, 1.0f), angle = GeneralRandom::Range(0.0f, 2 * PI);
    float flat = std::sqrt(1 - z * z);
    return {flat * std::cos(angle), z, flat * std::sin(angle)};
}

// Leaves a direction of length 1 in speed, relative to the node; Add multiplies it by the start
// speed and, if need be, turns both place and way into the world.
void ParticleSystem::Begin(Particle& particle) const {
    float angle = GeneralRandom::Range(0.0f, 2 * PI);
    Vector3 out{std::cos(angle), 0, std::sin(angle)}, way = AXIS_Y;
    // By the root of chance, or the middle would be crowded.
    float part = std::sqrt(GeneralRandom::Range(0.0f, 1.0f));
    switch (m_Shape) {
    case ParticleShape::POINT:
        break;
    case ParticleShape::SPHERE:
        way = RandomWay();
        // Volume grows with the cube of the radius, so the cube root spreads them evenly: a draw
        // of 0.125 lands at half the radius.
        particle.position = way * (m_Radius * std::cbrt(GeneralRandom::Range(0.0f, 1.0f)));
        break;
    case ParticleShape::CONE:
        particle.position = out * (m_Radius * part);
        // The lean grows from the middle to the rim. With 20 degrees the rim leans by 20, half way
        // out by about 10, and the middle goes straight up. The limit of 89 keeps the tangent from
        // growing without bounds.
        way = Normalized(AXIS_Y + out * (part * std::tan(std::min(m_Angle, 89.0f) / DEGREES)));
        break;
    case ParticleShape::BOX: {
        auto within = [](float size) { return GeneralRandom::Range(-0.5f, 0.5f) * size; };
        particle.position = {within(m_BoxSize.x), within(m_BoxSize.y), within(m_BoxSize.z)};
        break;
    }
    case ParticleShape::CIRCLE:
        particle.position = out * m_Radius;
        way = out;
        break;
    }
    particle.speed = way;
}

void ParticleSystem::Add(float time) {
    if (int32_t(m_Particles.size()) >= m_MaxParticles)
        return;
    // Each call draws its own chance, so a long life doesn't go together with a high speed or a
    // large size.
    auto value = [&](const ParticleValue& of) { return of.At(time, GeneralRandom::Range(0.0f, 1.0f)); };
    Particle particle;
    Begin(particle);
    particle.speed = particle.speed * value(m_StartSpeed);
    // Move and PutSquare divide by life, so it must stay above zero.
    particle.life = std::max(value(m_Lifetime), 1e-3f);
    particle.size = value(m_StartSize);
    particle.rotation = value(m_StartRotation);
    // Kept for the whole life: gravity and rotation speed are read with it each frame and would
    // jitter between their curves with a new draw.
    particle.chance = GeneralRandom::Range(0.0f, 1.0f);
    if (m_IsInWorld) {
        particle.position = LocalToWorld().Point(particle.position);
        // Speed is only rotated, so the node's scale doesn't change how fast particles fly in the
        // world.
        particle.speed = GetNode()->Rotation() * particle.speed;
    }
    m_Particles.push_back(particle);
}

void ParticleSystem::Move(float seconds) {
    // A damping of 2 over 0.1 seconds keeps 0.8 of the speed. Below zero the factor would turn
    // particles round, hence the limit.
    float keep = std::max(1 - m_Damping * seconds, 0.0f);
    Vector3 force = m_Force;
    if (!m_IsInWorld)
        force = Inverse(GetNode()->Rotation()) * force;
    // Force and gravity are meant in the world; for particles relative to the node they are turned
    // back by its rotation, so that down stays down when it tilts.
    Vector3 down = m_IsInWorld ? -AXIS_Y : Inverse(GetNode()->Rotation()) * -AXIS_Y;
    for (size_t i = 0; i < m_Particles.size();) {
        Particle& particle = m_Particles[i];
        particle.age += seconds;
        if (particle.age >= particle.life) {
            // The last one fills the gap and i stays, because the one moved here hasn't been
            // stepped yet.
            particle = m_Particles.back(); // their order is free
            m_Particles.pop_back();
            continue;
        }
        float time = particle.age / particle.life;
        float gravity = m_GravityModifier.At(time, particle.chance) * GRAVITY;
        // The new speed is used for the place at once, in the line below, so the order of the two
        // matters for the path.
        particle.speed = (particle.speed + (force + down * gravity) * seconds) * keep;
        particle.position += particle.speed * seconds;
        particle.rotation += m_RotationSpeed.At(time, particle.chance) * seconds;
        ++i;
    }
}

// ---- what shows

Vector3 ParticleSystem::SourceExtents() const {
    if (m_Shape == ParticleShape::BOX)
        return m_BoxSize / 2;
    // With the default radius of 0.5, speed 1 and lifetime 2, an empty system reaches 2.5 units
    // each way.
    Vector3 extents = m_Shape == ParticleShape::POINT ? Vector3() : ONES * m_Radius;
    // Before the first has shown the way, they may fly anywhere.
    return m_Particles.empty() ? extents + ONES * (m_StartSpeed.At(0, 1) * m_Lifetime.At(0, 1)) : extents;
}

Bounds ParticleSystem::FindWorldBounds(const Mesh&) {
    // The box starts inside out, so that the first point or the source replaces both ends.
    Vector3 low{1e30f, 1e30f, 1e30f}, high = -low;
    float largest = 0;
    if (m_State != State::STOPPED) { // more will come
        Vector3 extents = SourceExtents(), middle = m_IsInWorld ? GetNode()->Position() : Vector3();
        low = middle - extents;
        high = middle + extents;
        largest = m_StartSize.At(0, 1);
    }
    for (const Particle& particle : m_Particles) {
        const Vector3& p = particle.position;
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
        largest = std::max(largest, particle.size);
    }
    Bounds bounds{(low + high) / 2, (high - low) / 2 + ONES * largest};
    return m_IsInWorld ? bounds : bounds.TransformedBy(LocalToWorld());
}

void ParticleSystem::FaceCamera(const Node& camera) {
    Axes axes{camera.Right(), camera.Up(), camera.Forward()};
    // Lying flat means axes as of a camera that looks straight down, whatever the real one does.
    if (m_Facing == ParticleFacing::HORIZONTAL)
        axes = {AXIS_X, AXIS_Z, -AXIS_Y};
    if (m_IsSorted) {
        Vector3 position = camera.Position();
        for (Particle& particle : m_Particles) {
            Vector3 place = m_IsInWorld ? particle.position : LocalToWorld().Point(particle.position);
            // Depth is measured along the view direction, not as the straight distance. Sorting
            // may reorder the list itself, as Move doesn't rely on its order.
            particle.depth = Dot(place - position, camera.Forward());
        }
        std::ranges::sort(m_Particles, std::greater(), &Particle::depth);
    }
    MeshData& data = m_Mesh->Edit();
    size_t count = m_Particles.size();
    data.vertices.resize(count * 4);
    data.uvs.resize(count * 4);
    data.colors.resize(count * 4);
    std::vector<uint32_t>& corners = data.subMeshes[0];
    // Taken before the resize: the squares that already have indices. Growing from 10 to 12 writes
    // only squares 10 and 11, whose corners start at 40 and 44; shrinking just cuts the end off.
    size_t square = corners.size() / 6;
    corners.resize(count * 6);
    for (; square < count; ++square) { // those before are as they were
        constexpr uint32_t CORNERS[] = {0, 1, 2, 0, 2, 3};
        for (size_t i = 0; i < 6; ++i)
            corners[square * 6 + i] = uint32_t(square * 4) + CORNERS[i];
    }
    // Vertices are in the world, so the size of particles relative to the node must take its scale
    // here, read from its x axis alone.
    float scale = m_IsInWorld ? 1 : Length(LocalToWorld().Column(0));
    for (size_t i = 0; i < count; ++i)
        PutSquare(data, i * 4, m_Particles[i], axes, scale);
}

void ParticleSystem::PutSquare(MeshData& data, size_t first, const Particle& particle, const Axes& axes,
                               float scale) const {
    const auto& [right, up, forward] = axes;
    float time = particle.age / particle.life;
    float half = particle.size * m_SizeOverLife.At(time) * scale / 2;
    Vector3 place = m_IsInWorld ? particle.position : LocalToWorld().Point(particle.position);
    Vector3 x = right * half, y = up * half;
    if (m_Facing == ParticleFacing::STRETCHED) {
        Vector3 speed = m_IsInWorld ? particle.speed : LocalToWorld().Direction(particle.speed);
        // The part of the speed towards the camera is taken out, so the square stays in the view
        // plane. Its length still uses the full speed: size 1, speed 10 and stretch 0.1 make it 2
        // long and 1 wide.
        Vector3 along = Normalized(speed - forward * Dot(speed, forward));
        y = along * (half + Length(speed) * m_Stretch / 2);
        x = Cross(along, forward) * half;
    } else if (particle.rotation != 0) {
        float sine = std::sin(particle.rotation / DEGREES), cosine = std::cos(particle.rotation / DEGREES);
        x = right * (half * cosine) + up * (half * sine);
        y = up * (half * cosine) - right * (half * sine);
    }
    Vector3* corners = &data.vertices[first];
    corners[0] = place - x - y;
    corners[1] = place - x + y;
    corners[2] = place + x + y;
    corners[3] = place + x - y;

    float u = 0, v = 0, width = 1, height = 1;
    if (int32_t count = m_Columns * m_Rows; count > 1) {
        // With 4 columns and 2 rows, 0.6 of a life gives picture 4: first column, second row, so u
        // is 0 and v is 0. The limit holds the last picture to the end.
        int32_t picture = std::min(int32_t(time * float(count)), count - 1);
        width = 1 / float(m_Columns);
        height = 1 / float(m_Rows); // the first is the upper left one
        u = float(picture % m_Columns) * width;
        v = 1 - float(picture / m_Columns + 1) * height;
    }
    Vector2* uvs = &data.uvs[first];
    uvs[0] = {u, v};
    uvs[1] = {u, v + height};
    uvs[2] = {u + width, v + height};
    uvs[3] = {u + width, v};
    Vector4 color = m_ColorOverLife.At(time);
    std::fill_n(&data.colors[first], 4, Color{color.x, color.y, color.z, color.w});
}

} // namespace client
