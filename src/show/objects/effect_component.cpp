/*
 * Starts, places and ends the effects of one object or of a camera. Both forms of PlayEffect pass
 * CheckCanPlayEffect and end in LoadEffect, which makes the node, places it, starts its
 * FXController and enters it in m_Playing; SetVisible and the stopping methods work from that
 * list. Effects at the scene's point hang under a node of their own, so they can go on after the
 * owner is released. PushDelayEffect spaces effects out in time, with Update counting down. Init
 * or InitOnCamera has to come before anything is played.
 */
#include "show/objects/effect_component.h"

#include "config/rows/model_point_id.h"
#include "config/tables/tab_effect.h"
#include "config/tables/tab_model_point.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/define/globe_var.h"
#include "core/log_util.h"
#include "core/pooled_tool.h"
#include "core/text.h"
#include "engine/assets/resource_manager.h"
#include "engine/effects/particle_scaler.h"
#include "show/objects/obj_behaviour.h"
#include "show/objects/tribe_rings.h"
#include "show/shown_scene.h"

#include <algorithm>

namespace client {

void EffectComponent::Init(ObjBehaviour* objBehaviour) {
    m_Owner = objBehaviour;
    m_EffectObj = objBehaviour->GetNode();
    m_CommonEffectTransform = m_EffectObj->Find(GlobeVar::EffectPointPath);
    if (objBehaviour->IsTribeType()) {
        m_Rings = PooledTool::Create<TribeRings>();
        m_Rings->Init(this, objBehaviour);
    }
}

// A camera has no owner. So IsNear always holds, PushDelayEffect does nothing, and effects at the
// scene's point aren't marked as the scene's, which means that StopAllEffect ends them in any
// case.
void EffectComponent::InitOnCamera(Node* camera) {
    m_EffectObj = camera;
    m_IsCameraEffect = true;
}

bool EffectComponent::IsNear() const {
    return m_Owner == nullptr || m_Owner->IsCurNeedUpdateEffect();
}

void EffectComponent::OnRelease() {
    // Comes before the rings are dropped, because it still has them forget their effects. Effects
    // of the scene are left to run out.
    StopAllEffect(false);
    PooledTool::Drop(m_Rings);
    Pooled::OnRelease();
}

void EffectComponent::Update() {
    if (m_Rings != nullptr)
        m_Rings->Update();
    UpdateDelayEffect();
}

void EffectComponent::SetVisible(bool isVisible) {
    // Kept for later effects as well, since LoadEffect hands it to each new one at the object.
    // Those in the scene are shown whether or not the owner is.
    m_IsVisible = isVisible;
    for (const Playing& playing : m_Playing)
        if (FXController* effect = playing.IsInScene ? nullptr : playing.Effect.Get())
            effect->ShowWithOwner(isVisible);
    if (m_Rings != nullptr)
        m_Rings->ShowRingMesh();
}

// ---- playing

void EffectComponent::PlayEffect(int32_t effectId, const PlayEffectDelegate& onPlay,
                                 const ObjBehaviour* source, const ObjBehaviour* target) {
    const Tab_Effect* row = TableManager::GetEffectByID(effectId, 0);
    // An effect skipped for distance makes no call to onPlay. A missing row goes on to
    // CheckCanPlayEffect, which reports it.
    if (row != nullptr && row->IsUseOptimize && !IsNear())
        return;
    if (CheckCanPlayEffect(row, effectId, onPlay))
        LoadEffect(*row, nullptr, onPlay, source, target);
}

void EffectComponent::PlayEffect(int32_t effectId, const Vector3& position, const Vector3& rotation,
                                 const PlayEffectDelegate& onPlay) {
    const Tab_Effect* row = TableManager::GetEffectByID(effectId, 0);
    // Here the given position decides what is far, not the owner's.
    if (row != nullptr && row->IsUseOptimize && ShownScene::Current().IsFar(position))
        return;
    const Place place{position, rotation};
    if (CheckCanPlayEffect(row, effectId, onPlay))
        LoadEffect(*row, &place, onPlay, nullptr, nullptr);
}

bool EffectComponent::IsPlaying(int32_t effectId) const {
    return std::ranges::find(m_Playing, effectId, &Playing::EffectId) != m_Playing.end();
}

int32_t EffectComponent::GetEffectCountById(int32_t effectId) const {
    const auto found = m_EffectCounts.find(effectId);
    return found != m_EffectCounts.end() ? found->second : 0;
}

bool EffectComponent::CheckCanPlayEffect(const Tab_Effect* row, int32_t effectId,
                                         const PlayEffectDelegate& onPlay) {
    if (row == nullptr) {
        onPlay(nullptr);
        return false;
    }
    // A negative number sets no limit, and 0 forbids the effect altogether; with 2, a third is
    // refused while the count stands at 2. This refusal is silent, unlike the other two, so a
    // caller can't count on onPlay being called.
    if (row->MaxOwnNum >= 0 && GetEffectCountById(effectId) >= row->MaxOwnNum)
        return false;
    if (!m_EffectObj) {
        LogUtil::WarningLog("effect can not play before init");
        onPlay(nullptr);
        return false;
    }
    return true;
}

Node* EffectComponent::GetBindParentTrans(int32_t modelPointId) {
    // Null counts as unknown, so a point that wasn't found is looked for again at the next call,
    // while a found one is taken from the map.
    if (Node* known = m_BindPoints[modelPointId])
        return known;
    const Tab_ModelPoint* point = TableManager::GetModelPointByID(modelPointId, 0);
    if (point == nullptr)
        return nullptr;
    Node* found = modelPointId == ModelPointId::SCENE ? GetSceneEffectObjTrans()
                  : point->Path.empty()               ? m_EffectObj.Get()
                                                      : m_EffectObj->Find(point->Path);
    m_BindPoints[modelPointId] = found;
    return found;
}

Node* EffectComponent::GetSceneEffectObjTrans() {
    if (!m_SceneEffectGameObj)
        m_SceneEffectGameObj =
            Node::Create("SceneEffect_" + m_EffectObj->Name(), ShownScene::Current().EffectRoot);
    return m_SceneEffectGameObj;
}

void EffectComponent::LoadEffect(const Tab_Effect& row, const Place* place, const PlayEffectDelegate& onPlay,
                                 const ObjBehaviour* source, const ObjBehaviour* target) {
    // With no node to hang it on, nothing is loaded or counted, and onPlay isn't called.
    Node* parent = GetBindParentTrans(row.ModelPointID);
    if (parent == nullptr)
        return;
    Node* effect = ResourceManager::NewObject(row.ABPath, AssetType::EFFECT, true, row.IsAutoDestroy);
    if (effect == nullptr) {
        LogUtil::ErrorLog("add effect error Id {0} Path {1}", row.EffectID, row.ABPath);
        onPlay(nullptr);
        return;
    }
    // Counted only once the node exists, so a failed load doesn't use up any of MaxOwnNum.
    ++m_EffectCounts[row.EffectID];
    effect->SetActive(false);
    PutInPlace(row, effect, parent, place);
    effect->SetActive(true); // only here, since particles set out at once from wherever it is

    auto* controller = effect->EnsureComponent<FXController>();
    const bool isInScene = row.ModelPointID == ModelPointId::SCENE;
    controller->Play(row, this, isInScene || m_IsVisible, source, target);
    m_Playing.push_back({row.EffectID, isInScene && !m_IsCameraEffect, PlayedEffect(controller)});
    // Called last, when the effect is active and entered in m_Playing, so a callback that wants to
    // stop it again can find it.
    onPlay(effect);
}

void EffectComponent::PutInPlace(const Tab_Effect& row, Node* effect, Node* parent,
                                 const Place* place) const {
    // Each step builds on or overrides the one before, so their order matters. Under a scene root
    // at the origin, a row offset of (0, 1, 0) and an owner at (5, 2, 3) give (5, 3, 3);
    // IsAlongTerrain makes that (5, 0, 3). A given place comes last and replaces position and
    // rotation, the height of 0 included.
    effect->SetParent(parent, false);
    effect->SetLocalPosition({row.PosX, row.PosY, row.PosZ});
    effect->SetLocalEuler({row.RotationX, row.RotationY, row.RotationZ});
    if (row.ModelPointID == ModelPointId::SCENE) {
        if (row.IsSetStartPosWithOwner)
            effect->SetPosition(effect->Position() + m_EffectObj->Position());
        if (row.IsSetStartRotationWithOwner)
            effect->SetRotation(m_EffectObj->Rotation());
    }
    if (row.IsAlongTerrain) {
        const Vector3 above = effect->Position();
        effect->SetPosition({above.x, 0, above.z});
    }
    if (place != nullptr) {
        effect->SetPosition(place->Position);
        effect->SetEuler(place->Rotation);
    }
    // Only a scaler in use keeps the scale that the node has; otherwise it is set to one, relative
    // to the parent.
    const auto* scaler = effect->GetComponent<ParticleScaler>();
    if (scaler == nullptr || !scaler->IsUsed())
        effect->SetLocalScale(ONES);
}

// ---- stopping

void EffectComponent::StopEffect(int32_t effectId, bool stopsAll) {
    const auto isOfKind = [&](bool isInScene) {
        return [=](const Playing& playing) {
            return playing.EffectId == effectId && playing.IsInScene == isInScene;
        };
    };
    // Those at the object come first; only where there are none it is about the scene's.
    const bool isInScene = std::ranges::none_of(m_Playing, isOfKind(false));
    // The kind was settled once above, so stopsAll doesn't pass from the object's effects to the
    // scene's. With 7 playing twice at the object and once in the scene, the first call ends the
    // two and only a second call ends the third. The search starts afresh each time because
    // erasing makes the iterator invalid.
    for (auto found = std::ranges::find_if(m_Playing, isOfKind(isInScene)); found != m_Playing.end();
         found = std::ranges::find_if(m_Playing, isOfKind(isInScene))) {
        // Copied, since the entry is gone before the release. In that order, anything that Release
        // sets off no longer finds the effect in the list.
        const PlayedEffect effect = found->Effect;
        m_Playing.erase(found);
        if (FXController* controller = effect.Get())
            controller->Release();
        if (!stopsAll)
            break;
    }
}

void EffectComponent::StopAllEffect(bool stopsSceneEffects) {
    // The list is emptied before the first release, so the loop runs over its own copy whatever a
    // release does to m_Playing. Scene effects passed over here are forgotten as well, and
    // StopEffect can't reach them afterwards.
    for (const Playing& playing : std::exchange(m_Playing, {})) {
        if (playing.IsInScene && !stopsSceneEffects)
            continue; // it ends by itself, and takes the empty node along
        if (FXController* controller = playing.Effect.Get())
            controller->Release();
    }
    if (m_Rings != nullptr)
        m_Rings->Forget();
    if (m_SceneEffectGameObj && m_SceneEffectGameObj->ChildCount() == 0)
        m_SceneEffectGameObj->Destroy();
    m_SceneEffectGameObj = nullptr;
    // The map would otherwise go on handing out the old node. With the entry gone, the next scene
    // effect gets a new one.
    m_BindPoints.erase(ModelPointId::SCENE);
    m_DelayEffects.clear();
    m_DelayCountDown = 0;
}

// ---- those that wait for each other

void EffectComponent::PushDelayEffect(int32_t effectId, int32_t duration) {
    if (m_Owner == nullptr || !m_Owner->IsTribeType())
        return;
    const float seconds = static_cast<float>(duration) * 0.001f;
    // While a countdown runs, newcomers queue in the order of their calls. A duration of 1500 is
    // 1.5 seconds of countdown.
    if (m_DelayCountDown > 0) {
        m_DelayEffects.push_back({effectId, seconds});
        return;
    }
    m_DelayCountDown = seconds;
    // When the owner is far the effect is left out, but its time still runs, so those behind it
    // keep their turns.
    if (IsNear())
        PlayEffect(effectId);
}

void EffectComponent::UpdateDelayEffect() {
    if (m_DelayCountDown <= 0)
        return;
    m_DelayCountDown -= Clock::DeltaTime();
    // With an empty queue the countdown stays at or below zero, and the next PushDelayEffect plays
    // at once.
    if (m_DelayCountDown > 0 || m_DelayEffects.empty())
        return;
    const int32_t effectId = m_DelayEffects.front().EffectId;
    m_DelayEffects.pop_front();
    if (IsNear())
        PlayEffect(effectId);
    if (!m_DelayEffects.empty())
        m_DelayCountDown = m_DelayEffects.front().Duration;
}

} // namespace client
