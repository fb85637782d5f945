/*
 * Registers the scene's component types, together with the value types their members deal in,
 * under the names that scripts use. Each Expose function describes a type in a static constexpr
 * table of members and hands it on with the C++ type, its base where it has one, and its script
 * name. ExposeSceneParts is the way in and runs the groups one after another. Bases are registered
 * before the types that name them, so the order of the calls there matters as much as the order
 * within a group.
 */
#include "bridge/bridge.h"
#include "engine/effects/particle_system.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/scene/collider.h"
#include "engine/sound/audio_clip.h"
#include "engine/sound/audio_source.h"
#include "script/expose.h"

// What scripts reach of the scene's own components. Those members that templates set need no line here.
namespace client {

namespace {

// Joins two sources of members: the list written here, and the fields that C::Type() describes for
// templates. A component registered through plain Expose gets the list alone, as Renderer does, so
// the choice between the two decides whether its template fields are added here.
template <typename C, typename Base>
void ExposePart(std::string_view name, std::span<const ScriptMember> members) {
    Expose<C, Base>(name, members);
    ExposeFields<C>(C::Type().fields, true);
}

// As templates write them: "2 ~ 4", or "0: 1, 1: 0".
template <typename T>
T FromText(const std::string& text) {
    // T needs a default constructor and a ReadField overload that fills it from text. The template
    // serves ParticleValue and both curve types, each of which registers its own instantiation as
    // New.
    T value;
    ReadField(text, value);
    return value;
}

void ExposeEffects() {
    using V = ParticleValue;
    // A script can make a ParticleValue from a plain number through the constructor, or from text
    // such as "2 ~ 4" through New. The curves below have New only.
    static constexpr ScriptMember value[] = {SCRIPT_CONSTRUCTOR(V, float),
                                             SCRIPT_CALL(V, "New", &FromText<V>), SCRIPT_METHOD(V, At),
                                             SCRIPT_METHOD(V, Multiply)};
    Expose<V>("ParticleValue", value);
    using L = CurveOf<float>;
    static constexpr ScriptMember curve[] = {SCRIPT_CALL(L, "New", &FromText<L>), SCRIPT_METHOD(L, At),
                                             SCRIPT_GETTER(L, Length)};
    Expose<L>("Curve", curve);
    using R = CurveOf<Vector4>;
    static constexpr ScriptMember colors[] = {SCRIPT_CALL(R, "New", &FromText<R>), SCRIPT_METHOD(R, At),
                                              SCRIPT_GETTER(R, Length)};
    Expose<R>("ColorCurve", colors);
    using P = ParticleSystem;
    static constexpr ScriptMember particles[] = {
        SCRIPT_METHOD(P, Play),  SCRIPT_METHOD(P, Pause),     SCRIPT_METHOD(P, Stop),
        SCRIPT_METHOD(P, Clear), SCRIPT_GETTER(P, IsPlaying), SCRIPT_GETTER(P, ParticleCount)};
    // Renderer is the base here, not Component, so members such as SortingOrder belong to a
    // particle system too. This is why ExposeRenderers runs before ExposeEffects.
    ExposePart<P, Renderer>("ParticleSystem", particles);
}

void ExposeSounds() {
    using L = AudioListener;
    static constexpr ScriptMember listener[] = {SCRIPT_PROPERTY(L, Volume, SetVolume),
                                                SCRIPT_PROPERTY(L, EffectVolume, SetEffectVolume)};
    ExposePart<L, Component>("AudioListener", listener);
    using S = AudioSource;
    static constexpr ScriptMember source[] = {SCRIPT_FIELD(S, m_Clip),       SCRIPT_METHOD(S, Play),
                                              SCRIPT_METHOD(S, PlayDelayed), SCRIPT_METHOD(S, Pause),
                                              SCRIPT_METHOD(S, Resume),      SCRIPT_METHOD(S, Stop),
                                              SCRIPT_GETTER(S, IsPlaying)};
    ExposePart<S, Component>("AudioSource", source);
}

void ExposeRenderers() {
    using R = Renderer;
    static constexpr ScriptMember renderer[] = {
        SCRIPT_METHOD(R, SharedMaterials), SCRIPT_METHOD(R, SetSharedMaterials), SCRIPT_METHOD(R, Materials),
        SCRIPT_PROPERTY(R, SortingOrder, SetSortingOrder), SCRIPT_GETTER(R, IsSeen)};
    Expose<R, Component>("Renderer", renderer);
    // The empty list still ties the type's name to its base, so a MeshRenderer offers what
    // Renderer lists and nothing more.
    Expose<MeshRenderer, R>("MeshRenderer", {});
    static constexpr ScriptMember skinned[] = {SCRIPT_FIELD(SkinnedMeshRenderer, m_UpdatesWhileUnseen)};
    Expose<SkinnedMeshRenderer, R>("SkinnedMeshRenderer", skinned);
}

void ExposeViews() {
    using A = Camera::Area;
    // The dotted script name follows the C++ nesting, Camera::Area.
    static constexpr ScriptMember area[] = {SCRIPT_FIELD(A, x), SCRIPT_FIELD(A, y), SCRIPT_FIELD(A, width),
                                            SCRIPT_FIELD(A, height)};
    Expose<A>("Camera.Area", area);
    static constexpr ScriptMember ray[] = {SCRIPT_FIELD(Ray, origin), SCRIPT_FIELD(Ray, direction)};
    Expose<Ray>("Ray", ray);
    using C = Camera;
    static constexpr ScriptMember camera[] = {SCRIPT_METHOD(C, Main),
                                              SCRIPT_FIELD(C, m_Target),
                                              SCRIPT_METHOD(C, PixelArea),
                                              SCRIPT_GETTER(C, Aspect),
                                              SCRIPT_METHOD(C, WorldToScreen),
                                              SCRIPT_METHOD(C, ScreenToWorld),
                                              SCRIPT_METHOD(C, ScreenToRay),
                                              SCRIPT_METHOD(C, WorldToViewport),
                                              SCRIPT_METHOD(C, ViewportToWorld),
                                              SCRIPT_METHOD(C, ScreenToViewport)};
    ExposePart<C, Component>("Camera", camera);
    // No members are listed by hand for this and the next type; what they add comes from the
    // fields of their Type().
    ExposePart<Light, Component>("Light", {});
    ExposePart<DaylightCircle, Component>("DaylightCircle", {});
    static constexpr ScriptMember environment[] = {SCRIPT_METHOD(Environment, Active)};
    ExposePart<Environment, Component>("Environment", environment);
}

void ExposeColliders() {
    static constexpr ScriptMember collider[] = {SCRIPT_METHOD(Collider, DistanceTo),
                                                SCRIPT_GETTER(Collider, Reach)};
    ExposePart<Collider, Component>("Collider", collider);
    // The three shapes add their template fields only. DistanceTo and Reach are listed once, on
    // Collider, which therefore is registered first.
    ExposePart<BoxCollider, Collider>("BoxCollider", {});
    ExposePart<SphereCollider, Collider>("SphereCollider", {});
    ExposePart<CapsuleCollider, Collider>("CapsuleCollider", {});
}

} // namespace

void ExposeSceneParts() {
    using V = Vector4;
    static constexpr ScriptMember vector[] = {SCRIPT_FIELD(V, x), SCRIPT_FIELD(V, y), SCRIPT_FIELD(V, z),
                                              SCRIPT_FIELD(V, w),
                                              SCRIPT_CONSTRUCTOR(V, float, float, float, float)};
    // Vector4 goes first because ExposeEffects registers a curve whose values are Vector4.
    Expose<V>("Vector4", vector);
    ExposeRenderers();
    ExposeEffects();
    ExposeSounds();
    ExposeViews();
    ExposeColliders();
}

} // namespace client
