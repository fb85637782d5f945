/*
 * Draws a frame camera by camera from the lists that Add() fills. For each camera the renderers in
 * view are found, their nodes are told, and their sub-meshes become a sorted list of draw items,
 * drawn straight to the target or by way of a picture that the camera's effects work on. Without a
 * device, and for cameras that later ones hide, it stops after the telling, so that nodes still
 * learn what is seen. The steps share static lists without locks, so they belong on one thread,
 * and one camera's draw items last only until the next camera's.
 */
#include "engine/render/scene_renderer.h"

#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "engine/render/camera_effect.h"
#include "engine/render/color_space.h"
#include "engine/render/font.h"
#include "engine/render/light.h"

#include <algorithm>
#include <ranges>
#include <tuple>

namespace client {

// Queues above this one hold what lets through what lies behind it, and is drawn from the farthest on.
static constexpr int32_t LAST_OPAQUE_QUEUE = 2500;

// One pass of one sub-mesh, with what decides its turn.
struct SceneRenderer::Item {
    DrawItem draw;
    int32_t order, queue;
    float distance;
    int32_t id;
    size_t look; // the material's

    bool IsTransparent() const { return queue > LAST_OPAQUE_QUEUE; }

    // Opaque items come first, which Collect() relies on to split the list by a mere count. Then
    // the sorting order outweighs the queue: order 0 with queue 2400 is drawn before order 1 with
    // queue 2000.
    bool operator<(const Item& other) const {
        if (IsTransparent() != other.IsTransparent())
            return other.IsTransparent();
        if (std::tie(order, queue) != std::tie(other.order, other.queue))
            return std::tie(order, queue) < std::tie(other.order, other.queue);
        // Negated, so that the farther goes first: 12 away becomes -12 and comes before -5. The id
        // settles equal distances, or such things could swap places from frame to frame and
        // flicker.
        if (IsTransparent())
            return std::tuple(-distance, id, draw.subMesh, draw.pass) <
                   std::tuple(-other.distance, other.id, other.draw.subMesh, other.draw.pass);
        // What is alike stands together, so that it is drawn at one go.
        return std::tuple(draw.pass, look, draw.mesh, draw.subMesh, id) <
               std::tuple(other.draw.pass, other.look, other.draw.mesh, other.draw.subMesh, other.id);
    }
};

// None of these lists owns what it points to: whatever is added has to be removed before it is
// destroyed.
static std::vector<Renderer*> s_Renderers;
static std::vector<Camera*> s_Cameras;
static std::vector<Light*> s_Lights;
static std::vector<DaylightCircle*> s_DaylightCircles;
static std::vector<Environment*> s_Environments;
static std::vector<const ScreenCover*> s_Covers;
static std::vector<Ref<Node>> s_Vanished;            // their renderers were switched off while they were seen
static std::vector<Renderer*>* s_Notified = nullptr; // the list being walked over
// Lists that a frame needs are static throughout, so that it finds their memory as the last one left it.

void SceneRenderer::Add(Renderer* renderer) {
    s_Renderers.push_back(renderer);
}
void SceneRenderer::Add(Camera* camera) {
    s_Cameras.push_back(camera);
}
void SceneRenderer::Remove(Camera* camera) {
    std::erase(s_Cameras, camera);
}
void SceneRenderer::Add(Light* light) {
    s_Lights.push_back(light);
}
void SceneRenderer::Remove(Light* light) {
    std::erase(s_Lights, light);
}
void SceneRenderer::Add(DaylightCircle* circle) {
    s_DaylightCircles.push_back(circle);
}
void SceneRenderer::Remove(DaylightCircle* circle) {
    std::erase(s_DaylightCircles, circle);
}
void SceneRenderer::Add(Environment* environment) {
    s_Environments.push_back(environment);
}
void SceneRenderer::Remove(Environment* environment) {
    std::erase(s_Environments, environment);
}

void SceneRenderer::Add(const ScreenCover* cover) {
    s_Covers.push_back(cover);
}
void SceneRenderer::Remove(const ScreenCover* cover) {
    std::erase(s_Covers, cover);
}

void SceneRenderer::Remove(Renderer* renderer) {
    std::erase(s_Renderers, renderer);
    // The entry is blanked, not erased, so that the indices of the loop that is calling back stay
    // right.
    if (s_Notified)
        std::ranges::replace(*s_Notified, renderer, nullptr);
    // The node hears of it at the start of the next frame, not in the midst of being switched off.
    // One that wasn't seen has nothing to be told.
    if (std::exchange(renderer->m_IsSeen, false))
        s_Vanished.push_back(renderer->GetNode());
    renderer->m_IsSeenNow = false;
}

// The one added last wins; when it is removed, the one added before it takes over again.
Environment* SceneRenderer::ActiveEnvironment() {
    return s_Environments.empty() ? nullptr : s_Environments.back();
}

const std::vector<Camera*>& SceneRenderer::Cameras() {
    // Textures first, since cameras of the screen may show them.
    auto place = [](const Camera* camera) {
        // False sorts before true, so cameras with a target lead; the id keeps those of equal
        // depth in a steady order.
        return std::tuple(!camera->m_Target, camera->m_Depth, camera->Id());
    };
    // Sorted at each call, since a camera's target and depth may have changed since the last one.
    std::ranges::sort(s_Cameras, {}, place);
    return s_Cameras;
}

// ---- what is seen

// False when the box lies wholly outside one of the picture's six sides, or at no place that is a number:
// such ones can't be sorted.
static bool CanSee(const Matrix4& viewProjection, const Bounds& bounds) {
    const float* m = viewProjection.m;
    for (int32_t row = 0; row < 3; ++row) {
        for (float side : {1.0f, -1.0f}) {
            // Adds a row of the matrix to its last row, or takes it away, which gives one side's
            // plane, positive inside. With an identity matrix, row 0 and side 1 give x = 1 and w =
            // 1: a box centred at x = -3 with extent 1 comes to -3 + 1 + 1 = -1 and is out, while
            // extent 2.5 gives 0.5 and passes this side.
            float x = m[3] + side * m[row], y = m[7] + side * m[4 + row], z = m[11] + side * m[8 + row];
            float w = m[15] + side * m[12 + row];
            float reach = std::abs(x) * bounds.extents.x + std::abs(y) * bounds.extents.y +
                          std::abs(z) * bounds.extents.z;
            // Written as a negated >= because a comparison with NaN is false, so that a box at no
            // real place counts as outside.
            if (!(x * bounds.center.x + y * bounds.center.y + z * bounds.center.z + w + reach >= 0))
                return false;
        }
    }
    return true;
}

void SceneRenderer::FindSeen(const Camera& camera, const Matrix4& viewProjection,
                             std::vector<Renderer*>& seen) {
    seen.clear();
    for (Renderer* renderer : s_Renderers) {
        // The shift goes before the &: a mask of 8 shows layer 3, as 8 >> 3 & 1 is 1.
        bool isShown = camera.m_CullingMask >> renderer->GetNode()->Layer() & 1;
        // WorldBounds() also refreshes m_Bounds, from which Collect() later takes the distance.
        if (isShown && renderer->CurrentMesh() && CanSee(viewProjection, renderer->WorldBounds()))
            seen.push_back(renderer);
    }
}

void SceneRenderer::Notify(std::vector<Renderer*>& seen) {
    s_Notified = &seen; // a callback may switch renderers off
    for (size_t i = 0; i < seen.size(); ++i) {
        if (!seen[i])
            continue;
        // Marks it for ForgetUnseen(), which would otherwise tell the node at the end of the frame
        // that it is out of sight.
        seen[i]->m_IsSeenNow = true;
        // The flag is set before the call, so that a renderer switched off within it is still
        // noted by Remove() and its node gets the matching false. Further cameras that see it
        // don't tell the node again.
        if (!std::exchange(seen[i]->m_IsSeen, true))
            seen[i]->GetNode()->NotifySeen(true);
        // Looked up again, since the call above may have blanked this entry.
        if (seen[i])
            seen[i]->GetNode()->NotifyWillDraw();
    }
    s_Notified = nullptr;
    // The steps after this one use the pointers unchecked.
    std::erase(seen, nullptr);
}

void SceneRenderer::ForgetUnseen() {
    static std::vector<Renderer*> s_Unseen;
    s_Unseen.clear();
    for (Renderer* renderer : s_Renderers) {
        // The exchange stands first so that the mark is cleared on each renderer, ready for the
        // next frame. Nodes are told in a second loop, because a callback may change s_Renderers
        // while it is walked.
        if (!std::exchange(renderer->m_IsSeenNow, false) && renderer->m_IsSeen)
            s_Unseen.push_back(renderer);
    }
    s_Notified = &s_Unseen;
    for (size_t i = 0; i < s_Unseen.size(); ++i) {
        if (s_Unseen[i]) {
            // Cleared before the call, or a renderer switched off within it would land in
            // s_Vanished and its node would be told twice.
            s_Unseen[i]->m_IsSeen = false;
            s_Unseen[i]->GetNode()->NotifySeen(false);
        }
    }
    s_Notified = nullptr;
}

// ---- drawing

static Vector4 PositionOf(const Light& light) {
    if (light.m_Type == LightType::DIRECTIONAL) {
        Vector3 way = -light.GetNode()->Forward();
        // The fourth number tells the kinds apart: 0 for a direction towards the light, otherwise
        // one over the range, so 0.05 for a range of 20. The lower bound on the range keeps the
        // division from zero.
        return {way.x, way.y, way.z, 0};
    }
    Vector3 place = light.GetNode()->Position();
    return {place.x, place.y, place.z, 1 / std::max(light.m_Range, 1e-3f)};
}

// The first light from afar, or the nearest fire in view that throws shadows itself.
static Vector4 FindShadowLight(const CameraPass& pass) {
    const Light* found = nullptr;
    float nearest = 1e30f;
    for (const Light* light : s_Lights) {
        bool isFar = light->m_Type == LightType::DIRECTIONAL;
        Vector3 place = light->GetNode()->Position();
        // Just under the starting 1e30, so a light from afar is taken when nothing else is, and
        // any fire at a real distance beats it. Since the comparison is strict, a second light
        // from afar doesn't replace the first.
        float distance = isFar ? 1e29f : Distance(place, pass.position);
        bool throws = isFar || (light->m_ShadowHeight > 0 &&
                                CanSee(pass.viewProjection, {place, ONES * light->m_Range}));
        if (throws && distance < nearest) {
            found = light;
            nearest = distance;
        }
    }
    if (!found)
        return {};
    Vector4 position = PositionOf(*found);
    // Shadows fall from a point above the fire: at y = 1 with a shadow height of 3, from y = 4.
    if (found->m_Type == LightType::POINT)
        position.y += found->m_ShadowHeight;
    return position;
}

// The nearest ones, up to the next call.
static std::span<const LightSource> LightsFor(const Vector3& position) {
    struct Candidate {
        float distance; // to where its light ends; those from afar come first
        int32_t id;
        LightSource source;
    };
    static std::vector<Candidate> s_Candidates;
    static std::vector<LightSource> s_Near;
    s_Candidates.clear();
    s_Near.clear();
    for (const Light* light : s_Lights) {
        Color color = ToLinear(light->m_Color) * light->m_Intensity;
        // A light 10 away with range 8 counts as 2 and goes before one 5 away with range 1, which
        // counts as 4. Inside its range a light counts below zero, yet still after those from
        // afar.
        float distance = light->m_Type == LightType::DIRECTIONAL
                             ? -1e30f
                             : Distance(light->GetNode()->Position(), position) - light->m_Range;
        s_Candidates.push_back({distance, light->Id(), {PositionOf(*light), color}});
    }
    std::ranges::sort(s_Candidates, {},
                      [](const Candidate& each) { return std::pair(each.distance, each.id); });
    for (size_t i = 0; i < s_Candidates.size() && i < GraphicsDevice::MAX_LIGHTS; ++i)
        s_Near.push_back(s_Candidates[i].source);
    return s_Near;
}

static LitCircle LitCircleFor(const Camera& camera) {
    // Of the circles on layers that this camera shows, the one added last counts.
    for (const DaylightCircle* circle : std::views::reverse(s_DaylightCircles)) {
        if (camera.m_CullingMask >> circle->GetNode()->Layer() & 1)
            return {circle->GetNode()->Position(), circle->m_Radius, circle->m_Edge,
                    ToLinear(circle->m_Beyond)};
    }
    return {};
}

// Edges are rounded, not sizes: neighbouring viewports leave no gap.
PixelRect SceneRenderer::ViewportOf(const Camera& camera) {
    const Camera::Area area = camera.PixelArea();
    // For areas from 0 to 100.5 and from 100.5 to 201, the shared edge becomes 101 in both: the
    // widths are 101 and 100, where rounding each size would give 101 twice and an overlap.
    const auto x = int32_t(std::lround(area.x)), y = int32_t(std::lround(area.y));
    return {x, y, int32_t(std::lround(area.x + area.width)) - x,
            int32_t(std::lround(area.y + area.height)) - y};
}

// The lights in the pass are a view of a static list, so a pass is good only until the next one is
// made.
CameraPass SceneRenderer::PassOf(const Camera& camera) {
    static const Environment s_Default;
    const Environment& environment = ActiveEnvironment() ? *ActiveEnvironment() : s_Default;
    CameraPass pass;
    // Null stands for the screen; DrawCamera() puts the screen's texture in its place.
    pass.target = camera.m_Target.get();
    pass.viewport = ViewportOf(camera);
    pass.clearsColor = camera.m_ClearMode == ClearMode::COLOR;
    pass.clearsDepth = camera.m_ClearMode != ClearMode::NOTHING;
    pass.background = camera.m_Background;
    pass.viewProjection = camera.Projection() * camera.View();
    pass.position = camera.GetNode()->Position();
    pass.forward = camera.GetNode()->Forward();
    pass.fog = {environment.m_HasFog, environment.m_FogColor, environment.m_FogStart, environment.m_FogEnd};
    pass.skyLight = ToLinear(environment.m_SkyLight);
    pass.groundLight = ToLinear(environment.m_GroundLight);
    pass.lights = LightsFor(pass.position);
    // Has to follow the lines that set viewProjection and position.
    pass.shadowLight = FindShadowLight(pass);
    pass.litCircle = LitCircleFor(camera);
    pass.corners = camera.m_Corners;
    return pass;
}

// The items point into meshes, materials and renderers, so they have to be drawn before any of
// those change.
static std::vector<DrawItem> s_DrawItems;
static size_t s_OpaqueCount = 0; // they come first

void SceneRenderer::Collect(const Camera& camera, const std::vector<Renderer*>& seen) {
    static std::vector<Item> s_Items;
    s_Items.clear();
    Vector3 position = camera.GetNode()->Position(), forward = camera.GetNode()->Forward();
    for (Renderer* renderer : seen) {
        const MeshPtr& mesh = renderer->CurrentMesh();
        // Looked at again because a callback since FindSeen() may have taken the mesh away.
        if (!mesh)
            continue;
        const std::vector<MaterialPtr>& materials = renderer->SharedMaterials();
        const std::vector<Matrix4>* bones = renderer->BonePlaces();
        // Measured along the view, not straight to the camera, so things side by side in one plane
        // count as equally far. A centre 10 ahead with a fudge of 5 sorts as 15 and, if
        // transparent, is drawn sooner.
        float distance = Dot(renderer->m_Bounds.center - position, forward) + renderer->m_SortingFudge;
        // Sub-meshes without a material, and materials without a sub-mesh, are left out.
        size_t count = std::min(materials.size(), mesh->Data().subMeshes.size());
        for (size_t i = 0; i < count; ++i) {
            const Material* material = materials[i].get();
            if (!material)
                continue;
            const std::vector<ShaderPass>& passes = material->GetShader()->Passes();
            for (size_t pass = 0; pass < passes.size(); ++pass) {
                // Only passes after the first can leave the material's queue, so one material may
                // have opaque and transparent items at once.
                bool hasOwnQueue = pass != 0 && passes[pass].renderQueue >= 0;
                s_Items.push_back(
                    {{mesh.get(), int32_t(i), material, &renderer->MeshPlace(), bones, int32_t(pass)},
                     renderer->SortingOrder(),
                     hasOwnQueue ? passes[pass].renderQueue : material->RenderQueue(),
                     distance,
                     renderer->Id(),
                     material->LookNumber()});
            }
        }
    }
    std::ranges::sort(s_Items, std::less<Item>());
    s_DrawItems.clear();
    for (const Item& item : s_Items)
        s_DrawItems.push_back(item.draw);
    s_OpaqueCount =
        size_t(std::ranges::count_if(s_Items, [](const Item& each) { return !each.IsTransparent(); }));
}

static void Prepare(const Camera& camera, const std::vector<Renderer*>& seen) {
    Vector3 position = camera.GetNode()->Position(), forward = camera.GetNode()->Forward();
    // m[5] is the projection's upright scale: with 2 and a picture 1000 high, a unit at distance 1
    // covers 1000 pixels.
    float pixels = camera.Projection().m[5] * camera.PixelArea().height / 2; // for a unit right ahead
    for (Renderer* renderer : seen) {
        renderer->FaceCamera(*camera.GetNode());
        const Matrix4& place = renderer->LocalToWorld();
        // The near distance as a lower bound avoids dividing by zero, or by a negative number for
        // places behind the camera.
        float distance = std::max(Dot(place.Position() - position, forward), camera.m_NearDistance);
        // Column 1 is the node's up axis, whose length is its scale. Going on with 1000 pixels, a
        // scale of 2 at distance 10 gives 200. An orthographic picture doesn't shrink with
        // distance, hence the 1.
        renderer->SetPixelsPerUnit(Length(place.Column(1)) * pixels /
                                   (camera.m_IsOrthographic ? 1 : distance));
    }
}

void SceneRenderer::DrawCamera(Camera& camera, GraphicsDevice* device, RenderTexture* screen, bool isLast) {
    // Such a camera also sees nothing: what only it has in view gets no notice.
    if (camera.PixelArea().width < 1 || camera.PixelArea().height < 1)
        return;
    CameraPass pass = PassOf(camera);
    if (!pass.target)
        pass.target = screen;
    pass.isLast = isLast;
    static std::vector<Renderer*> s_Seen;
    FindSeen(camera, pass.viewProjection, s_Seen);
    Notify(s_Seen);
    if (!device)
        return;
    // Goes before Collect(), so that the meshes asked for there suit this camera.
    Prepare(camera, s_Seen);
    // Texts made before a font's atlas started anew have to be made again.
    for (int32_t atlases = -1, tries = 0; atlases != Font::AtlasCountOfAll() && tries < 4; ++tries) {
        atlases = Font::AtlasCountOfAll();
        Collect(camera, s_Seen);
    }
    // This pointer keeps the texture held until the drawing is done, since the pass has only a
    // bare one.
    RenderTexturePtr depth = camera.m_HasDepthTexture ? DrawDepth(*device, pass) : nullptr;
    pass.depth = depth.get();
    DrawWithEffects(camera, *device, pass);
}

// The pass is taken by value, so the caller's target and viewport stay as they were.
RenderTexturePtr SceneRenderer::DrawDepth(GraphicsDevice& device, CameraPass pass) {
    RenderTexturePtr depth =
        ScreenPasses::Take(pass.viewport.width, pass.viewport.height, true, PixelFormat::DEPTH);
    pass.target = depth.get();
    pass.viewport = {0, 0, depth->Width(), depth->Height()};
    pass.clearsDepth = true;
    // Transparent things leave no depth here, so whoever reads it finds what lies behind them.
    device.Draw(pass, std::span(s_DrawItems).first(s_OpaqueCount));
    return depth;
}

void SceneRenderer::DrawWithEffects(const Camera& camera, GraphicsDevice& device, CameraPass& pass) {
    static std::vector<CameraEffect*> s_Effects;
    s_Effects.clear();
    for (Component* component : camera.GetNode()->Components()) {
        auto effect = component->IsActiveAndEnabled() ? dynamic_cast<CameraEffect*>(component) : nullptr;
        if (effect)
            s_Effects.push_back(effect);
    }
    // Only such a camera is drawn at the reduced size; one that draws over others, or to a
    // texture, keeps its full size.
    const bool isWorld =
        !camera.m_IsOrthographic && !camera.m_Target && camera.m_ClearMode == ClearMode::COLOR;
    const float part = isWorld ? s_WorldPart : 1;
    if (s_Effects.empty() && part == 1)
        return device.Draw(pass, s_DrawItems);
    // Kept now because the pass is turned to the picture below, while Show() needs the real place
    // at the end.
    RenderTexture* target = pass.target;
    PixelRect area = pass.viewport;
    // With a part of 0.5, an area of 1920 by 1080 gives a picture of 960 by 540.
    RenderTexturePtr picture =
        ScreenPasses::Take(int32_t(float(area.width) * part), int32_t(float(area.height) * part), false);
    pass.target = picture.get();
    pass.viewport = {0, 0, picture->Width(), picture->Height()};
    // No other camera draws on this picture, so it starts empty and is finished after this one
    // pass.
    pass.clearsColor = pass.clearsDepth = pass.isLast = true;
    device.Draw(pass, s_DrawItems);
    ScreenPasses passes(device, pass.depth);
    // Each effect gets what the one before it gave, in the order of the node's components.
    for (CameraEffect* effect : s_Effects)
        picture = effect->Apply(passes, picture);
    passes.Show(picture, target, area);
}

// On the whole screen.
bool SceneRenderer::BeginsAnew(const Camera& camera) {
    const PixelRect area = ViewportOf(camera);
    return !camera.m_Target && camera.m_ClearMode == ClearMode::COLOR && area.x <= 0 && area.y <= 0 &&
           area.x + area.width >= Screen::Width() && area.y + area.height >= Screen::Height();
}

bool SceneRenderer::HidesFormer(const Camera& camera) {
    return BeginsAnew(camera) ||
           (!camera.m_Target && std::ranges::any_of(s_Covers, [&](const ScreenCover* cover) {
               // A cover can hide the cameras before this one even where this one clears nothing
               // itself.
               return cover->HidesAllBefore(camera);
           }));
}

// Among all cameras: what those before it draw on the screen doesn't show.
size_t SceneRenderer::FindFirstShown() {
    const std::vector<Camera*>& cameras = Cameras();
    for (size_t i = cameras.size(); i-- > 0;) {
        if (HidesFormer(*cameras[i]))
            return i;
    }
    return 0;
}

// Black wherever no camera begins anew, or the frames before would pile up there.
void SceneRenderer::ClearScreen(GraphicsDevice& device, RenderTexture* screen, size_t firstShown) {
    // Relies on the order that Cameras() last gave, which is also what firstShown counts in;
    // FindFirstShown() has to run before this.
    const auto first = std::find_if(s_Cameras.begin() + ptrdiff_t(firstShown), s_Cameras.end(),
                                    [](const Camera* camera) { return !camera->m_Target; });
    if (first != s_Cameras.end() && BeginsAnew(**first))
        return;
    CameraPass pass;
    pass.target = screen;
    pass.viewport = {0, 0, Screen::Width(), Screen::Height()};
    pass.background = {0, 0, 0, 1};
    device.Draw(pass, {});
}

// Later ones may need what it leaves, and so may the next frame's first one where that doesn't clear.
static bool IsLast(const std::vector<Ref<Camera>>& cameras, size_t place) {
    const auto draws = [&](const Ref<Camera>& camera) {
        return camera && camera->IsActiveAndEnabled() && camera->m_Target == cameras[place]->m_Target;
    };
    // The camera at this place has to be alive and enabled itself, as DrawFrame() checks; then the
    // search surely finds one.
    const Camera* first = std::ranges::find_if(cameras, draws)->Get();
    // Of two cameras on one texture the first is never last, and the second is only if the first
    // clears the whole texture, since otherwise the next frame builds on what is left.
    return std::none_of(cameras.begin() + ptrdiff_t(place) + 1, cameras.end(), draws) &&
           (!first->m_Target ||
            (first->m_ClearMode == ClearMode::COLOR && first->m_Viewport == Vector4{0, 0, 1, 1}));
}

void SceneRenderer::DrawFrame(GraphicsDevice* device, RenderTexture* screen) {
    static std::vector<Ref<Node>> s_Gone;
    // Swapped out first, so that renderers switched off by these callbacks gather in s_Vanished
    // for the next frame and don't disturb this loop. Being told before any camera draws, a node
    // switched off and on again hears false, then true.
    s_Gone.swap(s_Vanished);
    for (const Ref<Node>& node : s_Gone) {
        if (node)
            node->NotifySeen(false);
    }
    s_Gone.clear();
    static std::vector<Ref<Camera>> s_Drawing;
    // A copy of references, since callbacks while drawing may switch cameras on or off, or destroy
    // them. One added meanwhile waits for the next frame.
    s_Drawing.assign(Cameras().begin(), Cameras().end());
    const size_t firstShown = FindFirstShown();
    if (device) {
        s_IsPreparing = false;
        ClearScreen(*device, screen, firstShown);
    }
    for (size_t i = 0; i < s_Drawing.size(); ++i) {
        if (!s_Drawing[i] || !s_Drawing[i]->IsActiveAndEnabled())
            continue;
        // A camera with a texture is drawn even when it comes before the first shown, as others
        // may show its texture.
        const bool isHidden = i < firstShown && !s_Drawing[i]->m_Target;
        DrawCamera(*s_Drawing[i], isHidden ? nullptr : device, screen, IsLast(s_Drawing, i));
    }
    s_Drawing.clear();
    // Only after the last camera is it known what none of them saw.
    ForgetUnseen();
}

} // namespace client
