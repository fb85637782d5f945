/*
 * Runs scenes of real nodes and components through Engine::RunFrame, and beside each a loop over
 * plain arrays. Swing and ParentOf feed both versions of the characters, so a change to the keys
 * or the skeleton reaches both. CountingDriver tells whether anything was drawn, as the time of a
 * scene that draws nothing would mean little. CountedFrames is declared first, so it outlives
 * whatever the benchmark sets up after it.
 */
#include "core/clock.h"
#include "engine/animation/animation_player.h"
#include "engine/counted_frames.h"
#include "engine/effects/particle_system.h"
#include "engine/render/camera.h"

#include <benchmark/benchmark.h>

using namespace client;

// What a frame of moving characters and of particles takes on the processor, without what the graphics driver
// does with it. Each against the same arithmetic in plain arrays.

static constexpr int32_t CHARACTERS = 200, BONES = 30, PARTICLES = 5000;
// Seconds per frame, for the scenes as well as for the arrays.
static constexpr float STEP = 1 / 30.0f;

// Also fixes the clock, so that each frame advances by the same step however long it takes. It has
// to be called before the first frame.
static Node* AddCamera() {
    Node* eye = Node::Create("Eye");
    eye->SetPosition({0, 0, -60});
    eye->AddComponent<Camera>();
    Clock::SetFixedDelta(STEP);
    return eye;
}

// Five keys from 0 to 1 second, a quarter apart. Key 3 of bone 7 turns by 21 about x and 10 about
// z. The quaternion is stored as four plain numbers, so whoever blends two keys has to normalize
// the result.
static std::vector<CurveOf<Vector4>::Key> Swing(int32_t bone) {
    std::vector<CurveOf<Vector4>::Key> keys;
    for (int32_t i = 0; i < 5; ++i) {
        Quaternion turn = Quaternion::FromEuler({float(i * bone % 40), 0, 10.0f * float(i % 2)});
        keys.push_back({float(i) * 0.25f, {turn.x, turn.y, turn.z, turn.w}});
    }
    return keys;
}

// Five limbs of six bones.
static int32_t ParentOf(int32_t bone) {
    // Bones 0, 6, 12, 18 and 24 begin a limb and have no parent. A parent always has the lower
    // index, so one pass in order finds it finished.
    return bone % 6 == 0 ? -1 : bone - 1;
}

static void AnimatedCharacters(benchmark::State& state) {
    CountedFrames frames;
    AddCamera();
    MeshData data;
    // A single triangle, so the bones and not the vertices make up the work.
    data.vertices = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
    data.subMeshes = {{0, 1, 2}};
    data.boneWeights.assign(3, {{0}, {1}});
    // As many as the bones that each renderer gets below.
    data.bindPoses.resize(BONES);
    auto mesh = std::make_shared<Mesh>(data);
    auto material = std::make_shared<Material>(Shader::Find("Kestlow/Character"));
    auto clip = std::make_shared<AnimationClip>();
    clip->length = 1;
    clip->wrapMode = WrapMode::LOOP;
    for (int32_t c = 0; c < CHARACTERS; ++c) {
        Node* character = Node::Create("Character");
        // Twenty to a row in ten rows, around the origin in front of the camera.
        character->SetPosition({float(c % 20) - 10, float(c / 20) - 5, 0});
        auto renderer = character->AddComponent<SkinnedMeshRenderer>();
        renderer->m_Mesh = mesh;
        renderer->SetSharedMaterials({material});
        std::vector<std::string> paths;
        for (int32_t i = 0; i < BONES; ++i) {
            int32_t parent = ParentOf(i);
            Node* bone = Node::Create("Bone" + std::to_string(i),
                                      parent < 0 ? character : renderer->m_Bones[size_t(parent)].Get());
            bone->SetLocalPosition({0, 0.1f, 0});
            renderer->m_Bones.push_back(bone);
            // The path from the character down, such as Bone6/Bone7/Bone8. Each character has the
            // same names, so one clip fits all of them.
            paths.push_back((parent < 0 ? "" : paths[size_t(parent)] + "/") + bone->Name());
            // The clip is shared, so only the first character adds tracks; otherwise each would
            // appear 200 times.
            if (c == 0)
                clip->tracks.push_back({paths.back(), "rotation", 4, RotationCurve(Swing(i)), {}});
        }
        auto player = character->AddComponent<AnimationPlayer>();
        player->m_DefaultClip = clip;
        player->Play();
    }
    for (auto _ : state)
        Engine::RunFrame();
    if (CountingDriver::s_Draws == 0)
        state.SkipWithError("nothing was drawn");
}
BENCHMARK(AnimatedCharacters)->Unit(benchmark::kMillisecond);

// Sampled, turned into matrices down the limbs and written for the graphics driver.
static void CharactersInArrays(benchmark::State& state) {
    std::vector<std::vector<CurveOf<Vector4>::Key>> curves;
    for (int32_t i = 0; i < BONES; ++i)
        curves.push_back(Swing(i));
    std::vector<Matrix4> bindPoses(BONES), places(BONES), out(CHARACTERS * BONES);
    float time = 0;
    for (auto _ : state) {
        // Stays below 1, so the key below is at most 3 and key + 1 is still one of the five.
        time = std::fmod(time + STEP, 1.0f);
        for (size_t c = 0; c < CHARACTERS; ++c) {
            for (int32_t i = 0; i < BONES; ++i) {
                // At time 0.6 this gives 2.4: key 2, blended 0.4 of the way to key 3.
                auto key = size_t(time * 4);
                const Vector4 &a = curves[size_t(i)][key].value, &b = curves[size_t(i)][key + 1].value;
                Vector4 v = a + (b - a) * (time * 4 - float(key));
                Matrix4 local = Matrix4::From({0, 0.1f, 0}, Normalized(Quaternion{v.x, v.y, v.z, v.w}));
                int32_t parent = ParentOf(i);
                // The parent's place was worked out earlier in this same pass, as its index is
                // lower.
                places[size_t(i)] = parent < 0 ? local : places[size_t(parent)] * local;
                out[c * BONES + size_t(i)] = places[size_t(i)] * bindPoses[size_t(i)];
            }
        }
        benchmark::DoNotOptimize(out.data());
    }
}
BENCHMARK(CharactersInArrays)->Unit(benchmark::kMillisecond);

static void Particles(benchmark::State& state) {
    CountedFrames frames;
    AddCamera();
    auto material = std::make_shared<Material>(Shader::Find("Particles/Additive"));
    for (int32_t i = 0; i < 10; ++i) {
        auto system = Node::Create("Fire")->AddComponent<ParticleSystem>();
        system->SetSharedMaterials({material});
        system->m_MaxParticles = PARTICLES / 10;
        // 500 particles that live two seconds need 250 new ones each second to keep the number
        // steady.
        system->m_Rate = ParticleValue{PARTICLES / 10 / 2.0f}; // each lives for two seconds
        system->m_RotationSpeed = ParticleValue{30};
        system->m_SizeOverLife = Curve({{0, 1}, {1, 0}});
    }
    // 70 frames are about 2.3 seconds, longer than one life, so births and deaths balance from
    // here on.
    for (int32_t i = 0; i < 70; ++i) // until all are there
        Engine::RunFrame();
    // Forgets the draws of the warm-up, so that the check below speaks for the measured frames
    // only.
    CountingDriver::Reset();
    for (auto _ : state)
        Engine::RunFrame();
    if (CountingDriver::s_Draws == 0)
        state.SkipWithError("nothing was drawn");
}
BENCHMARK(Particles)->Unit(benchmark::kMillisecond);

// Moved, and written as squares that turn.
static void ParticlesInArrays(benchmark::State& state) {
    struct Particle {
        Vector3 position, speed{0.1f, 1, 0.1f};
        float age = 0, rotation = 0;
    };
    struct Corner {
        Vector3 position;
        Vector2 uv;
        uint32_t color;
    };
    std::vector<Particle> particles(PARTICLES);
    std::vector<Corner> corners(PARTICLES * 4);
    for (auto _ : state) {
        for (size_t i = 0; i < PARTICLES; ++i) {
            Particle& particle = particles[i];
            // The age starts over after two seconds, which stands for a death and a birth, so the
            // number stays constant.
            particle.age = std::fmod(particle.age + STEP, 2.0f);
            particle.position += particle.speed * STEP;
            particle.rotation += STEP;
            // Half the side of the square, shrinking as the age grows: 0.5 at age 0, 0.25 at age
            // 1.
            float half = 0.5f - particle.age / 4;
            float sine = std::sin(particle.rotation) * half, cosine = std::cos(particle.rotation) * half;
            // The two half axes of the turned square, at right angles; the corners are the
            // position plus or minus each.
            Vector3 x{cosine, sine, 0}, y{-sine, cosine, 0};
            // The age stays below 2, so the product stays below 254 and fits one byte, which the
            // factor repeats in all four: age 1 gives 0x7F7F7F7F.
            uint32_t color = uint32_t(particle.age * 127) * 0x01010101u;
            corners[i * 4] = {particle.position - x - y, {0, 0}, color};
            corners[i * 4 + 1] = {particle.position - x + y, {0, 1}, color};
            corners[i * 4 + 2] = {particle.position + x + y, {1, 1}, color};
            corners[i * 4 + 3] = {particle.position + x - y, {1, 0}, color};
        }
        benchmark::DoNotOptimize(corners.data());
    }
}
BENCHMARK(ParticlesInArrays)->Unit(benchmark::kMillisecond);
