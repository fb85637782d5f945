/*
 * Keeps a record of how each material under a model's node looked when it was loaded, and lets the
 * battle swap shaders, colours and textures on top of that record. Init collects the renderers and
 * materials, and nearly everything after it loops over that one list, so Init has to run before a
 * look can take effect. A look picks a shader and then writes the properties that go with it,
 * while a fade runs on a repeating call and shares its state with the looks, which stop it first.
 * Release undoes all this from the record and only then gives the node back.
 */
#include "show/objects/model_material.h"

#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "engine/assets/resource_manager.h"
#include "engine/effects/particle_system.h"
#include "show/effects/particle_system_optimizer.h"
#include "show/objects/obj_behaviour.h"
#include "show/scene/shadow_manager.h"
#include "show/side_look.h"

namespace client {

CLIENT_COMPONENT_FIELDS(ModelMaterial)

namespace {

constexpr const char* NORMAL = "Kestlow/Character";
constexpr const char* OUTLINE = "Kestlow/Character_Outline";
constexpr const char* IN_GRASS = "Kestlow/Character_InGrass";
constexpr const char* IN_GRASS_OUTLINE = "Kestlow/Character_InGrassWithOutline";
constexpr const char* INVINCIBLE = "Kestlow/Character_Invincible";
constexpr const char* TRANSPARENT = "Kestlow/Character_Transparent";

// Put into "_Outline" together with the outline shader.
constexpr float OUTLINE_WIDTH = 0.0015f;
constexpr float GRASS_ALPHA = 0.7f, GRASS_BRIGHTNESS = 1.6f, GRASS_SATURATION = 0.9f, GRASS_CONTRAST = 0.4f;
constexpr Color INVINCIBLE_COLOR{1, 0.97f, 0, 1};
constexpr int32_t FADE_STEP = 100; // ms

// Shaders differ in the properties they declare, and the shader may have been swapped since the
// record was made. Asking first leaves out those that the present shader lacks.
void SetColorIfPresent(Material& material, const char* name, Color color) {
    if (material.HasProperty(name))
        material.SetColor(name, color);
}
void SetFloatIfPresent(Material& material, const char* name, float value) {
    if (material.HasProperty(name))
        material.SetFloat(name, value);
}

Color WithAlpha(Color color, float alpha) {
    color.a = alpha;
    return color;
}

} // namespace

// ---- what the asset came with

void ModelMaterial::Awake() {
    // Only a model with particles gets an optimizer. It sits on the node of the particle system
    // that was found, but is told of the model's own node as its root.
    if (const auto* particles = GetNode()->GetComponentBelow<ParticleSystem>()) {
        m_PSOptimizer = particles->GetNode()->AddComponent<ParticleSystemOptimizer>();
        m_PSOptimizer->InitRootTransform(GetNode());
    }
}

void ModelMaterial::Init(ObjBehaviour* objBehaviour) {
    // The owner has to be known before SetSideColors, which looks through it for the companion's
    // tribe.
    m_OwnerObjBehaviour = objBehaviour;
    InitMaterialInfos();
    // A model in pre-show has no object yet, so it gets no side colours and wears the grass look
    // instead.
    if (const Obj* object = objBehaviour->OwnerObj())
        SetSideColors(object->GetForceType());
    if (objBehaviour->IsPreShow())
        SetInGrassMaterial();
}

// Cloth and hair follow from the side alone. The trim may also depend on the tribe, which is found
// only when the owner is a mercenary with a player; otherwise TrimOf gets null for the attributes.
// ObjBehaviour::ShowSide calls this again when a companion changes sides.
void ModelMaterial::SetSideColors(ForceType side) {
    const SideLook& look = SideLook::Of(side);
    const auto* companion =
        m_OwnerObjBehaviour ? ObjCast<Obj_Mercenary>(m_OwnerObjBehaviour->OwnerObj()) : nullptr;
    const Obj_Tribe* tribe = companion ? companion->OwnerPlayer() : nullptr;
    const Color trim = SideLook::TrimOf(side, tribe ? tribe->ObjTribeBaseAttr() : nullptr);
    for (const MaterialData& data : m_InitMaterialDataList) {
        data.Material->SetColor("_ClothColor", look.Cloth);
        data.Material->SetColor("_TrimColor", trim);
        data.Material->SetColor("_HairColor", look.Hair);
    }
}

void ModelMaterial::InitMaterialInfos() {
    // Both lists start empty, because Init runs again for each new user of the model and would
    // otherwise add the same renderers twice.
    m_InitMaterialDataList.clear();
    m_CacheRendererList.clear();
    for (Renderer* renderer : GetNode()->GetComponentsBelow<Renderer>()) {
        // Particle renderers are listed here before they are skipped below. They are thus switched
        // on and off with the model, but their materials are neither recorded nor recoloured.
        m_CacheRendererList.push_back(renderer);
        if (renderer->GetComponent<ParticleSystem>())
            continue;
        for (const MaterialPtr& material : renderer->Materials()) {
            if (!material)
                continue;
            // This must come before anything changes the material, since the values read here are
            // what all later resets go back to.
            m_InitMaterialDataList.push_back(Utils::InitMaterialInfo(renderer->GetNode(), material));
            UpdateShadowParams(*material);
        }
    }
}

void ModelMaterial::UpdateShadowParams(Material& material) {
    // These matrices are copies of what the ShadowManager holds at this moment. They don't follow
    // it by themselves; SetNormalMaterial fetches them anew.
    material.SetMatrix("_World2Ground", ShadowManager::Instance().World2Ground());
    material.SetMatrix("_Ground2World", ShadowManager::Instance().Ground2World());
}

void ModelMaterial::ResetMaterialInfo() {
    for (const MaterialData& data : m_InitMaterialDataList) {
        // A node may have gone since the record was made, and its entry is then passed over.
        if (!data.Transform)
            continue;
        data.Transform->SetActive(data.IsShow);
        Material& material = *data.Material;
        // The shader goes back first, because the HasProperty checks below ask the shader that is
        // set at that time.
        material.SetShader(data.Shader);
        if (material.HasProperty("_MainTex"))
            material.SetTexture("_MainTex", data.Texture);
        SetColorIfPresent(material, "_Color", data.Color);
        SetColorIfPresent(material, "_CampColor", data.CampColor);
        SetColorIfPresent(material, "_OutlineColor", data.OutlineColor);
        SetColorIfPresent(material, "_ShadowColor", data.ShadowColor);
        SetFloatIfPresent(material, "_Brightness", data.Brightness);
        SetFloatIfPresent(material, "_Saturation", data.Saturation);
        SetFloatIfPresent(material, "_Contrast", data.Contrast);
    }
}

void ModelMaterial::Release() {
    // The fade and all waiting calls end before the reset. A fade step or a texture reset that
    // came later would change a model that may already serve another object.
    StopTransparentChange();
    CancelAllCalls();
    ResetMaterialInfo();
    EnableRenderShow(true);
    if (m_PSOptimizer)
        m_PSOptimizer->StopAllPS();
    m_OwnerObjBehaviour = nullptr;
    // Last of all, since the steps above still need the node and its renderers.
    ResourceManager::DestroyResource(GetNode());
}

void ModelMaterial::EnableRenderShow(bool isShown) {
    for (const Ref<Renderer>& renderer : m_CacheRendererList) {
        // The list holds Refs, and one whose renderer is gone is skipped.
        if (renderer)
            renderer->SetEnabled(isShown);
    }
}

// ---- looks

// One that can't be found leaves the present one.
void ModelMaterial::SetShader(const char* shaderName) {
    // Looked up once for all materials. The callers go on to write their properties even when
    // nothing was found.
    const std::shared_ptr<Shader> shader = ResourceManager::GetCacheShader(shaderName);
    for (const MaterialData& data : m_InitMaterialDataList) {
        if (shader)
            data.Material->SetShader(shader);
    }
}

void ModelMaterial::SetNormalMaterial() {
    StopTransparentChange();
    SetShader(NORMAL);
    // The colour returns to the asset's own, which also takes away the lower alpha of the grass
    // look or of a fade.
    for (const MaterialData& data : m_InitMaterialDataList) {
        SetColorIfPresent(*data.Material, "_Color", data.Color);
        UpdateShadowParams(*data.Material);
    }
}

void ModelMaterial::SetOutlineMaterial(Color outline) {
    StopTransparentChange();
    SetShader(OUTLINE);
    for (const MaterialData& data : m_InitMaterialDataList) {
        SetColorIfPresent(*data.Material, "_Color", data.Color);
        SetFloatIfPresent(*data.Material, "_Outline", OUTLINE_WIDTH);
        SetColorIfPresent(*data.Material, "_OutlineColor", outline);
    }
}

// Shared by both grass looks, which differ in shader and outline colour. The alpha replaces that
// of the asset instead of scaling it: a colour with alpha 1 and one with alpha 0.5 both end at
// 0.7.
void ModelMaterial::SetInGrass(const char* shaderName) {
    StopTransparentChange();
    SetShader(shaderName);
    for (const MaterialData& data : m_InitMaterialDataList) {
        SetColorIfPresent(*data.Material, "_Color", WithAlpha(data.Color, GRASS_ALPHA));
        SetFloatIfPresent(*data.Material, "_Brightness", GRASS_BRIGHTNESS);
        SetFloatIfPresent(*data.Material, "_Saturation", GRASS_SATURATION);
        SetFloatIfPresent(*data.Material, "_Contrast", GRASS_CONTRAST);
    }
}

void ModelMaterial::SetInGrassMaterial() {
    SetInGrass(IN_GRASS);
}

void ModelMaterial::SetInGrassWithOutlineMaterial(Color outline) {
    // SetInGrass comes first, because the outline colour can only be set once a shader that has it
    // is in place.
    SetInGrass(IN_GRASS_OUTLINE);
    for (const MaterialData& data : m_InitMaterialDataList)
        SetColorIfPresent(*data.Material, "_OutlineColor", outline);
}

void ModelMaterial::SetInvincibleMaterial() {
    StopTransparentChange();
    SetShader(INVINCIBLE);
    for (const MaterialData& data : m_InitMaterialDataList)
        data.Material->SetColor("_Color", INVINCIBLE_COLOR);
}

// Starts from the colour the material has now, not from the recorded one, so a tint set earlier
// stays. The alpha is taken as it is, whereas a fade multiplies it with the asset's.
void ModelMaterial::OnObjSetTransprentAlpha(float alpha) {
    SetShader(TRANSPARENT);
    for (const MaterialData& data : m_InitMaterialDataList)
        data.Material->SetColor("_Color", WithAlpha(data.Material->GetColor("_Color"), alpha));
}

// ---- fades

void ModelMaterial::PlayTransparentChange(int32_t time, bool isFadeIn, const MyAction<>& onEnd) {
    // An earlier fade ends here without its callback being run.
    StopTransparentChange();
    if (time <= 0)
        return;
    SetShader(TRANSPARENT);
    // The first picture is set at once, so that the model doesn't show at full strength before a
    // fade-in begins.
    ShowTransparentChange(isFadeIn ? 0 : 1);
    m_iTransChangeTimeMax = m_iTransChangeTimeCur = time;
    m_iTransChangeEndFun = onEnd;
    m_bIsPlayTransChange = true;
    m_bIsPlayTransChangeFadeIn = isFadeIn;
    CallRepeating<&ModelMaterial::UpdateTransparentChange>(0, FADE_STEP * 0.001f);
}

void ModelMaterial::StopTransparentChange() {
    if (m_bIsPlayTransChange)
        CancelCalls<&ModelMaterial::UpdateTransparentChange>();
    m_bIsPlayTransChange = false;
    // Dropping the callback also lets go of whatever it holds on to.
    m_iTransChangeEndFun = nullptr;
}

void ModelMaterial::UpdateTransparentChange() {
    // Counts down in steps of 100 ms and stops at 0. With 250 ms the rest is 150, 50 and 0, so a
    // fade-out shows 0.6, 0.2 and 0 of the alpha, and a fade-in 0.4, 0.8 and 1.
    m_iTransChangeTimeCur = std::max(m_iTransChangeTimeCur - FADE_STEP, 0);
    // While effects aren't updated nothing is drawn and the end isn't reached either. The callback
    // then waits for the first step after the owner needs its effects again.
    if (!m_OwnerObjBehaviour || !m_OwnerObjBehaviour->IsCurNeedUpdateEffect())
        return; // the time passes all the same
    const float left = static_cast<float>(m_iTransChangeTimeCur) / static_cast<float>(m_iTransChangeTimeMax);
    ShowTransparentChange(m_bIsPlayTransChangeFadeIn ? 1 - left : left);
    if (m_iTransChangeTimeCur > 0)
        return;
    // After a fade-in the model is opaque again and gets its asset's shader back. After a fade-out
    // the transparent shader stays, with alpha 0, until another look or a reset.
    if (m_bIsPlayTransChangeFadeIn) {
        for (const MaterialData& data : m_InitMaterialDataList) {
            data.Material->SetShader(data.Shader);
            SetColorIfPresent(*data.Material, "_Color", data.Color);
        }
    }
    // Copied because StopTransparentChange clears the member. Stopping comes before the call, so
    // that a callback may start a new fade without having it cancelled here.
    const MyAction<> onEnd = m_iTransChangeEndFun;
    StopTransparentChange();
    onEnd();
}

// Scales the asset's own alpha: a material that came with 0.8 has 0.4 halfway through. Reading the
// recorded colour keeps the steps from multiplying with each other.
void ModelMaterial::ShowTransparentChange(float alpha) {
    for (const MaterialData& data : m_InitMaterialDataList)
        data.Material->SetColor("_Color", WithAlpha(data.Color, data.Color.a * alpha));
}

void ModelMaterial::SetMaterialWhiteTexture(float seconds) {
    // A single white pixel, made on the first flash and shared by all models from then on.
    static const std::shared_ptr<Texture> WHITE = [] {
        Image image(1, 1);
        std::ranges::fill(image.pixels, uint8_t{255});
        return std::make_shared<Texture2D>(std::move(image));
    }();
    for (const MaterialData& data : m_InitMaterialDataList)
        data.Material->SetTexture("_MainTex", WHITE); // over the model's own colours
    // Release cancels this call and puts the texture back itself through ResetMaterialInfo.
    CallLater<&ModelMaterial::ResetMaterialInitTexture>(seconds);
}

void ModelMaterial::ResetMaterialInitTexture() {
    for (const MaterialData& data : m_InitMaterialDataList)
        data.Material->SetTexture("_MainTex", data.Texture);
}

// ---- colours

void ModelMaterial::SetMaterialInitColor() {
    for (const MaterialData& data : m_InitMaterialDataList) {
        SetColorIfPresent(*data.Material, "_Color", data.Color);
        SetColorIfPresent(*data.Material, "_CampColor", data.CampColor);
        SetColorIfPresent(*data.Material, "_OutlineColor", data.OutlineColor);
    }
}

void ModelMaterial::SetMaterialTeamColor(float red, float green, float blue) {
    for (const MaterialData& data : m_InitMaterialDataList)
        SetColorIfPresent(*data.Material, "_CampColor",
                          {red, green, blue, data.Material->GetColor("_CampColor").a});
}

void ModelMaterial::SetMaterialColor(float red, float green, float blue) {
    // The alpha is fixed at 0.5, whatever the material had before.
    for (const MaterialData& data : m_InitMaterialDataList)
        SetColorIfPresent(*data.Material, "_Color", {red, green, blue, 0.5f});
}

} // namespace client
