/*
 * Ties the show layer's effect actions to the components of an object, mostly with one call each.
 * Plain ones go through OnObject, while ring actions go through OnRings, which serves both the
 * rings of a tribe's leader and those of the model. Where an action's values don't fit a method as
 * they are, a small lambda first looks up objects, wraps a callback or converts a time.
 */
#include "show/objects/buff_circle.h"
#include "show/objects/effect_component.h"
#include "show/objects/light_progress.h"
#include "show/objects/model_component.h"
#include "show/objects/on_object.h"
#include "show/objects/pedestal_light.h"
#include "show/objects/range_effect.h"
#include "show/objects/tribe_rings.h"
#include "show/show_layer.h"

namespace client {

namespace {

// What the action does to the rings of a tribe's leader, and to those of the model, where it has any.
template <typename Action, auto Method, auto ModelMethod = nullptr>
void OnRings() {
    // The action's members become the method's arguments in their order, so the two lists must
    // match. A target that isn't there is skipped, so an object may have both kinds of rings, one
    // or none.
    OnObject([](ObjBehaviour& behaviour, const Action& action) {
        const auto call = [&](auto* target, auto method) {
            if (target != nullptr)
                std::apply([&](const auto&... value) { (target->*method)(value...); },
                           Action(action).Members());
        };
        const auto* effects = behaviour.Get<EffectComponent>();
        call(effects ? effects->Rings() : nullptr, Method);
        // Without a ModelMethod this call isn't compiled at all, as there would be nothing to
        // call.
        if constexpr (!std::is_null_pointer_v<decltype(ModelMethod)>)
            call(behaviour.Get<ModelComponent>(), ModelMethod);
    });
}

void Play(EffectComponent& effects, const Show::PlayEffect& play) {
    const ObjBehaviourManager& visuals = ObjBehaviourManager::Instance();
    // Nobody waits for the node here, hence the empty callback.
    effects.PlayEffect(play.EffectId, {}, visuals.GetLogicObjBehaviour(play.SourceObjId),
                       visuals.GetLogicObjBehaviour(play.TargetObjId));
}

// The callback of a script or of the interface gets the effect's node and the three values.
void PlayWithParam(EffectComponent& effects, const Show::PlayEffectWithParam& play) {
    const auto callBack =
        play.CallBack.Is<MyAction<Args>>() ? play.CallBack.Get<MyAction<Args>>() : MyAction<Args>();
    // Captures copies, so that the lambda doesn't depend on this function's locals. The node may
    // be null where the effect can't be played, and the callback still runs then.
    effects.PlayEffect(play.EffectId, [=](Node* effect) {
        if (callBack) {
            const Value values[] = {Value(AnyRef(effect)), play.Param1, play.Param2, play.Param3};
            callBack(Args(values));
        }
    });
}

} // namespace

void ShowLayer::HandleEffectActions() {
    OnObject([](EffectComponent& effects, const Show::PlayEffect& play) { Play(effects, play); });
    OnObject([](EffectComponent& effects, const Show::PlayEffectWithParam& play) {
        PlayWithParam(effects, play);
    });
    // True ends the effects of this id together, not just the oldest.
    OnObject([](EffectComponent& effects, const Show::StopEffect& stop) {
        effects.StopEffect(stop.EffectId, true);
    });
    // True takes along those that were left in the scene.
    OnObject([](EffectComponent& effects, const Show::StopAllEffect&) { effects.StopAllEffect(true); });
    OnObject<Show::PushDelayEffect, &EffectComponent::PushDelayEffect>();

    OnObject<Show::PlayRingMesh, &ObjBehaviour::PlayTribeEffect>();
    // The model has no counterpart for this action, nor for the two arrow fades below.
    OnRings<Show::InitEffectRingMesh, &TribeRings::InitRingMesh>();
    OnRings<Show::UpdateRingMeshScale, &TribeRings::UpdateRingMeshScale,
            &ModelComponent::UpdateRingMeshScale>();
    OnRings<Show::ShowRingMesh, &TribeRings::ShowRingMesh, &ModelComponent::ShowRingMesh>();
    OnRings<Show::CloseRingMesh, &TribeRings::CloseRingMesh, &ModelComponent::CloseRingMesh>();
    OnRings<Show::ShockRingMesh, &TribeRings::ShockRingMesh, &ModelComponent::ShockRingMesh>();
    OnRings<Show::UnShockRingMesh, &TribeRings::UnShockRingMesh, &ModelComponent::UnShockRingMesh>();
    OnRings<Show::SetArrowFadeIn, &TribeRings::SetArrowFadeIn>();
    OnRings<Show::SetArrowFadeOut, &TribeRings::SetArrowFadeOut>();

    OnObject<Show::AddBuffEffect, &BuffCircle::AddBuff>();
    OnObject<Show::RemoveBuffEffect, &BuffCircle::RemoveBuff>();
    OnObject([](PedestalLight& light, const Show::StartPlayPedestalPercent& wait) {
        // A Duration of 2500 arrives as 2.5.
        light.StartPlayPercent(static_cast<float>(wait.Duration) * 0.001f);
    });
    OnObject<Show::SetPedestalStatus, &PedestalLight::SetPedestalCanPick>();
    OnObject<Show::InitLightProgress, &LightProgress::InitProgress>();
    OnObject<Show::UpdateLightProgress, &LightProgress::UpdateProgress>();
    OnObject<Show::InitRangeScale, &RangeEffect::InitScale>();
    OnObject<Show::SetRangeColor, &RangeEffect::ChangeColor>();
}

} // namespace client
