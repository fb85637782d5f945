// What battle objects ask to be shown.
#include "battle/objects/obj.h"
#include "battle/objects/obj_character.h"
#include "battle/skills/skill/operate_skill_data.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_sum_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/id_generator.h"
#include "event/show_actions.h"

namespace client {

// A request without anything to decide.
#define REQUEST(Method, Parameters, ...)                                                                     \
    void Obj::Method Parameters {                                                                            \
        QueueShow(m_ObjID, m_ObjType, Show::__VA_ARGS__);                                                    \
    }

// Each entry expands to the body of an Obj method that queues one record under this object's id
// and type: ReloadObjModel(7) queues Show::ModelReload{7}. The record is the variadic part because
// the preprocessor splits at commas inside braces, and a fixed parameter would break on a record
// with two fields. Show:: is put before its first word only, so an entry has to start with the
// record's name, and a name from Show further inside needs its own prefix.
REQUEST(DestoryShowObj, (), ObjDestroy())
REQUEST(ReloadObjModel, (int32_t modelId), ModelReload{modelId})
REQUEST(UpdateRingMeshScale, (float minRadius, float maxRadius), UpdateRingMeshScale{minRadius, maxRadius})
REQUEST(PlayRingMesh, (), PlayRingMesh())
REQUEST(ShowRingMesh, (), ShowRingMesh())
REQUEST(CloseRingMesh, (), CloseRingMesh())
REQUEST(ShockRingMesh, (), ShockRingMesh())
REQUEST(UnShockRingMesh, (), UnShockRingMesh())
REQUEST(SetArrowFadeIn, (), SetArrowFadeIn())
REQUEST(SetArrowFadeOut, (), SetArrowFadeOut())
REQUEST(SetBehaviourVisible, (bool isVisible), SetBehaviourVisible{isVisible})
REQUEST(SetMaterialWhiteTexture, (float seconds), MaterialWhite{seconds})
REQUEST(PlayTransparentChange, (int32_t changeTime, bool isFadeIn),
        PlayTransparentChange{changeTime, isFadeIn})
REQUEST(SetTransparentAlpha, (float alpha), SetTransparentAlpha{alpha})
REQUEST(SetInGrassMaterial, (), SetInGrassMaterial())
REQUEST(SetInGrassWithOutlineMaterial, (Color color), SetInGrassOutlineMaterial{color})
REQUEST(SetInvincibleMaterial, (), SetInvincibleMaterial())
REQUEST(SetNormalMaterial, (), SetNormalMaterial())
REQUEST(SetOutlineMaterial, (Color color), SetOutlineMaterial{color})
REQUEST(SetMaterialInitColor, (), SetMaterialInitColor())
REQUEST(SetMaterialTeamColor, (float red, float green, float blue), SetMaterialTeamColor{red, green, blue})
REQUEST(SetMaterialColor, (float red, float green, float blue), SetMaterialColor{red, green, blue})

REQUEST(PlayAnimation, (int32_t animationId), PlayAnim{animationId})
REQUEST(SetBaseAnimIDGroup, (int32_t standAnimId, int32_t runAnimId),
        SetAnimBaseIdGroup{standAnimId, runAnimId})
REQUEST(ResetBaseAnimIdGroup, (), ResetAnimBaseIdGroup())
REQUEST(SetAnimSpeedWithParam, (float speedFactor), SetAnimSpeed{speedFactor})
REQUEST(CalculateAndSetAnimSpeed, (), CalAndSetAnimSpeed())
REQUEST(PauseAnim, (), PauseAnim())
REQUEST(PlayAnimByResetSpeed, (), PlayAnimByResetSpeed())
REQUEST(SetAnimSkillCtrl, (bool isControlled), SetAnimSkillCtrl(isControlled))
REQUEST(SetAnimPreSkillCtrl, (bool isControlled), SetPreAnimSkillCtrl(isControlled))
REQUEST(SetAnimImpactCtrl, (bool isControlled), SetAnimImpactCtrl(isControlled))
REQUEST(SetAnimAICtrl, (bool isControlled), SetAnimAICtrl(isControlled))

REQUEST(PlayEffect,
        (int32_t effectId, int32_t sourceObjId, int32_t sourceObjType, int32_t targetObjId,
         int32_t targetObjType),
        PlayEffect{effectId, sourceObjId, sourceObjType, targetObjId, targetObjType})
REQUEST(PlayEffectWithParam,
        (int32_t effectId, const Value& effectCallBack, const Value& param1, const Value& param2,
         const Value& param3),
        PlayEffectWithParam{effectId, effectCallBack, param1, param2, param3})
REQUEST(StopEffect, (int32_t effectId, bool isAll), StopEffect{effectId, isAll})
REQUEST(StopAllEffect, (), StopAllEffect())
REQUEST(InitEffectRingMesh, (), InitEffectRingMesh())
REQUEST(AddBuffEffect, (int32_t effectId, float scale), AddBuffEffect{effectId, scale})
REQUEST(RemoveBuffEffect, (int32_t effectId), RemoveBuffEffect{effectId})
REQUEST(PushDelayEffect, (int32_t effectId, int32_t duration), PushDelayEffect{effectId, duration})
REQUEST(EnableModelShow, (), EnableShow())
REQUEST(PlaySound, (int32_t soundId, bool isDecay), PlaySound{soundId, isDecay})
REQUEST(StopSound, (int32_t soundId), StopSound{soundId})
REQUEST(PlayCommunicationSound, (int32_t soundId), PlayCommunicationSound{soundId})

REQUEST(StartPlayPedestalPercent, (int32_t duration), StartPlayPedestalPercent{duration})
REQUEST(SetPedestalStatus, (bool canPick), SetPedestalStatus{canPick})
REQUEST(InitLightProgress,
        (int32_t baseEffectId, int32_t loopEffectId, int32_t litEffectId, int32_t count, float radius,
         float percent),
        InitLightProgress{baseEffectId, loopEffectId, litEffectId, count, radius, percent})
REQUEST(UpdateLightProgress, (float percent), UpdateLightProgress{percent})
REQUEST(InitRangeScale, (int32_t effectId, float scale, Color color), InitRangeScale{effectId, scale, color})
REQUEST(SetRangeColor, (Color color), SetRangeColor{color})

REQUEST(StartMoveTrailPreShow,
        (int32_t trailId, const OperateSkillData& skillData, bool bIsNeedColliderAlongTerrain),
        StartMovePreShowWithSkill<OperateSkillData>{trailId, skillData, bIsNeedColliderAlongTerrain})
REQUEST(StartMoveTrailPreShow, (int32_t trailId, Vector3 direction),
        StartMovePreShowWithDir{trailId, direction})
REQUEST(StartMovePreShow, (Vector3 direction), StartMovePreShow{static_cast<int32_t>(m_ObjType), direction})
REQUEST(StopPreShowMove, (), StopMovePreShow())
REQUEST(EnablePreShowMove, (bool isEnabled), EnableMovePreShow{isEnabled})
REQUEST(ForceUpdatePos, (), ForceUpdatePos())

#undef REQUEST

void Obj::CreateShowObj() {
    // The record is built from the position and direction held at this moment, so both should be
    // set before the call.
    QueueShow(m_ObjID, m_ObjType, Show::ObjCreate{m_Position, m_Forward});
}

// Asks for this object's model to be attached to a point on another object's model. It touches
// only what is shown; the logical position has to be set separately, as Obj_Summoned::Carry does.
void Obj::BindTransToTargetObj(int32_t targetObjId, int32_t targetModelPointId, Vector3 position,
                               Vector3 rotation, float scale) {
    const Obj_Character* owner = GetOwnerObj();
    // The type sent along is that of the owner and is not looked up from targetObjId, so the two
    // fit together only when the target is the owner. Without an owner the type is -1 and the
    // request is still queued.
    const int32_t ownerType = owner ? static_cast<int32_t>(owner->GetObjType()) : -1;
    QueueShow(
        m_ObjID, m_ObjType,
        Show::BindTransToTargetObj{targetObjId, ownerType, targetModelPointId, position, rotation, scale});
}

void Obj::UnBindTrans() {
    // Objects of other types drop the call silently, although BindTransToTargetObj queues for any
    // type.
    if (m_ObjType == ObjType::OBJ_SUMMONED)
        QueueShow(m_ObjID, m_ObjType, Show::UnbindTrans());
}

void Obj::PlayerTagEffect(int32_t tag, int32_t effectId) {
    // A tag remembers just its newest effect: 20 and then 30 under the same tag leaves 30. The
    // earlier effect gets no stop request here, so a caller who wants it gone has to read
    // GetTagEffectId first.
    m_TagEffectId[tag] = effectId;
    PlayEffect(effectId);
}

// -1 means that nothing has been played under this tag, so test for it before handing the result
// to StopEffect.
int32_t Obj::GetTagEffectId(int32_t tag) const {
    const int32_t* effectId = m_TagEffectId.Find(tag);
    return effectId ? *effectId : -1;
}

void Obj::CreateSkillIndicator() {
    // The indicator belongs to the main player alone. That is why the indicator requests from here
    // on carry no object id or type, and why the same call on another object does nothing.
    if (m_ObjType == ObjType::OBJ_MAIN_PLAYER)
        QueueShow(Show::CreateSkillIndicator());
}

void Obj::ShowSkillIndicator(int32_t skillIndex, MyInt3 offsetPos, bool isOnTouchPos, bool isRefreshPos) {
    if (m_ObjType == ObjType::OBJ_MAIN_PLAYER)
        QueueShow(Show::ShowSkillIndicator{skillIndex, offsetPos, isOnTouchPos, isRefreshPos});
}

void Obj::HideSkillIndicator() {
    if (m_ObjType == ObjType::OBJ_MAIN_PLAYER)
        QueueShow(Show::HideSkillIndicator());
}

void Obj::CleanUpSkillIndicator() {
    if (m_ObjType == ObjType::OBJ_MAIN_PLAYER)
        QueueShow(Show::CleanUpSkillIndicator());
}

void Obj::CleanSkillIndicatorIndexCache() {
    if (m_ObjType == ObjType::OBJ_MAIN_PLAYER)
        QueueShow(Show::CleanSkillIndicatorIndexCache());
}

// Gives this object at most one preview per baseAttrId. A second call with the same id returns
// early, until DestroyPreShowObjBehaviour or ReleasePreShowObjDic has removed the entry.
void Obj::CreateAndBindPreShowObjBehaviour(int32_t baseAttrId) {
    if (m_CreatePreShowObjDic.Contains(baseAttrId))
        return;
    const int32_t preShowId = IDGenerator::GeneratePreShowObjID();
    // The preview gets a generated id of its own, and this entry is what leads back to it: the
    // destroying methods take the id from here.
    m_CreatePreShowObjDic[baseAttrId] = preShowId;
    // The request goes out under the preview's id and as OBJ_SUMMONED, whatever type this object
    // has; m_ObjID travels inside the record to tell whose preview it is.
    if (const Tab_ObjSumBaseAttr* row = TableManager::GetObjSumBaseAttrByID(baseAttrId, 0))
        QueueShow(preShowId, ObjType::OBJ_SUMMONED,
                  Show::ObjPreCreate{m_ObjID, baseAttrId, row->CharModelID});
}

void Obj::DestroyPreShowObjBehaviour(int32_t baseAttrId) {
    const int32_t* preShowId = m_CreatePreShowObjDic.Find(baseAttrId);
    if (!preShowId)
        return;
    // preShowId points into the dictionary, so the request has to be queued before Remove takes
    // the entry away. An id without an entry has already returned above.
    QueueShow(*preShowId, ObjType::OBJ_SUMMONED, Show::ObjPreDestroy());
    m_CreatePreShowObjDic.Remove(baseAttrId);
}

void Obj::ReleasePreShowObjDic() {
    // Queues the same request as DestroyPreShowObjBehaviour for each entry but does not call it,
    // because removing entries while the loop walks the dictionary could upset the iteration.
    // Clear follows once all requests are queued.
    for (const auto& [baseAttrId, preShowId] : m_CreatePreShowObjDic)
        QueueShow(preShowId, ObjType::OBJ_SUMMONED, Show::ObjPreDestroy());
    m_CreatePreShowObjDic.Clear();
}

// The radius is first taken relative to the configured normal scale and then multiplied by the
// circle rate: radius 3, scale 2 and rate 0.5 give 0.75. The scale is a divisor and must not be
// zero.
float Obj::GetFootCircleMinRadius() const {
    return (m_fRadius / MyFactor(GlobalConfig::TribeNormalScale())).single() *
           GlobalConfig::TribeFootCircleRate();
}

// This and the measures below come from the global configuration and are the same for each object
// that uses them; Obj_Npc has versions that read its table row instead.
float Obj::GetFootCircleWidth() const {
    return GlobalConfig::TribeFootCircleWidth();
}

float Obj::GetFootBuffIconLength() const {
    return GlobalConfig::BuffCircleIconLength();
}

float Obj::GetBuffCircleMinLength() const {
    return GlobalConfig::BuffCircleMinRadiusLength();
}

float Obj::GetBuffCircleWidth() const {
    return GlobalConfig::BuffCircleWidth();
}

} // namespace client
