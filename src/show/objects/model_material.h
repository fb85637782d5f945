#pragma once

#include "core/define/team_type.h"
#include "engine/render/renderer.h"
#include "engine/render/utils_render.h"

namespace client {

class ObjBehaviour;
class ParticleSystemOptimizer;

// How a model looks: its shaders, colours, flashes and fades. What its asset came with is kept, and is put
// back before the model serves the next object.
class ModelMaterial : public Component {
    CLIENT_COMPONENT(ModelMaterial, Component)

public:
    void Awake() override;
    void Init(ObjBehaviour* objBehaviour);
    void Release(); // the model goes back to the pool
    void ResetMaterialInfo();
    void EnableRenderShow(bool isShown);
    // Clothes, trimmings and hair tell a side. All else keeps its colours.
    void SetSideColors(ForceType side);

    // The looks. Each takes the place of the last one and ends a fade.
    void SetNormalMaterial();
    void SetOutlineMaterial(Color outline);
    void SetInGrassMaterial();
    void SetInGrassWithOutlineMaterial(Color outline);
    void SetInvincibleMaterial();

    void OnObjSetTransprentAlpha(float alpha);
    // At the end the callback runs once. In milliseconds.
    void PlayTransparentChange(int32_t time, bool isFadeIn, const MyAction<>& onEnd);
    void SetMaterialWhiteTexture(float seconds);

    void SetMaterialInitColor();
    void SetMaterialTeamColor(float red, float green, float blue);
    void SetMaterialColor(float red, float green, float blue);

private:
    void InitMaterialInfos();
    static void UpdateShadowParams(Material& material);
    void SetShader(const char* shaderName);
    void SetInGrass(const char* shaderName);
    void StopTransparentChange();
    void UpdateTransparentChange();
    void ShowTransparentChange(float alpha);
    void ResetMaterialInitTexture();

    ObjBehaviour* m_OwnerObjBehaviour = nullptr;      // outlives this one's use
    std::vector<MaterialData> m_InitMaterialDataList; // the renderers' own, as their asset has them
    std::vector<Ref<Renderer>> m_CacheRendererList;
    bool m_bIsPlayTransChange = false, m_bIsPlayTransChangeFadeIn = false;
    int32_t m_iTransChangeTimeCur = 0, m_iTransChangeTimeMax = 0; // ms
    MyAction<> m_iTransChangeEndFun;
    Ref<ParticleSystemOptimizer> m_PSOptimizer; // of a model with particles
};

} // namespace client
