/*
 * Ties the battle's show actions to the visuals they change. HandleObjectActions registers the
 * handlers; from then on an object id leads through ObjBehaviourManager to the visual, and from
 * there to the part that does the work. Creating and destroying go to the manager itself. A create
 * action must come before the others for its id, since an action whose visual or part isn't there
 * has no effect.
 */
#include "battle/skills/skill/operate_skill_data.h"
#include "show/objects/anim_component.h"
#include "show/objects/model_component.h"
#include "show/objects/on_object.h"
#include "show/objects/pre_move_trail_component.h"
#include "show/objects/trans_component.h"
#include "show/show_layer.h"

namespace client {

namespace {

void OnCreate(const Show::ObjCreate& create, const ShowActionData& data) {
    ObjBehaviourManager::Instance().CreateLogicObjBehaviour(data.ObjId, data.ObjType, create.Position.vec3(),
                                                            create.Forward.vec3());
}

void OnPreCreate(const Show::ObjPreCreate& create, const ShowActionData& data) {
    ObjBehaviourManager::Instance().CreatePreShowObjBehaviour(data.ObjId, data.ObjType, create.OwnerObjId,
                                                              create.BaseAttrId, create.ModelId);
}

// Only the id counts, so one template serves both destroy actions; real and pre-show visuals lie
// in the same map.
void OnDestroy(const auto&, const ShowActionData& data) {
    ObjBehaviourManager::Instance().DestroyLogicObjBehaviour(data.ObjId);
}

// At a point of the other's model.
void HangOn(TransComponent& trans, const Show::BindTransToTargetObj& bind) {
    const ObjBehaviour* target = ObjBehaviourManager::Instance().GetLogicObjBehaviour(bind.TargetObjId);
    auto* model = target ? target->Get<ModelComponent>() : nullptr;
    // Visual, model and point must all be there, or nothing is bound. One factor scales all three
    // axes.
    if (Node* point = model ? model->GetPointTransform(bind.PointId) : nullptr)
        trans.BindSelfToTargetObj(point, bind.Position, bind.Rotation, ONES * bind.Scale);
}

// What the action does to how the model looks.
template <typename Action, auto Method>
void OnLook() {
    OnObject([](ModelComponent& model, const Action& action) {
        // Members is called on a copy because the action is const. All its values are handed over
        // in order, so they must fit what Method takes, whereas OnObject with a method passes only
        // as many as that method wants.
        std::apply([&](const auto&... value) { model.Look<Method>(value...); }, Action(action).Members());
    });
}

void Carry(TransComponent& trans, const Show::BindTargetToLiftTrans& bind) {
    // The other way round from HangOn: here the action's object carries, and the target's node is
    // hung on it.
    if (ObjBehaviour* target = ObjBehaviourManager::Instance().GetLogicObjBehaviour(bind.TargetObjId))
        trans.BindTargetToLiftTrans(target->GetNode(), bind.Position, bind.Rotation, ONES * bind.Scale);
}

void HandleAnimations() {
    // Not an OnObject, since the choice hangs on data.IsImmediateShow, which OnObject's functions
    // don't get.
    HandleShow<Show::PlayAnim>([](const Show::PlayAnim& play, const ShowActionData& data) {
        const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(data.ObjId);
        if (auto* anim = shown ? shown->Get<AnimComponent>() : nullptr)
            data.IsImmediateShow ? anim->PlayAhead(play.AnimationId) : anim->PlayInTurn(play.AnimationId);
    });
    // Values go to the methods by position. Swapping two members of the same type would still
    // compile and reach the wrong parameters.
    OnObject<Show::SetPreAnimSkillCtrl, &AnimComponent::SetPreAnimSkillCtrl>();
    OnObject<Show::SetAnimSkillCtrl, &AnimComponent::SetAnimSkillCtrl>();
    OnObject<Show::SetAnimImpactCtrl, &AnimComponent::SetAnimImpactCtrl>();
    OnObject<Show::SetAnimAICtrl, &AnimComponent::SetAnimAICtrl>();
    OnObject<Show::ResetAnimBaseIdGroup, &AnimComponent::ResetBaseAnimIdGroup>();
    OnObject<Show::SetAnimBaseIdGroup, &AnimComponent::SetBaseAnimIdGroup>();
    OnObject<Show::SetAnimSpeed, &AnimComponent::SetAnimSpeedWithParam>();
    OnObject<Show::CalAndSetAnimSpeed, &AnimComponent::CalculateAndSetAnimSpeed>();
    OnObject<Show::PauseAnim, &AnimComponent::PauseAnim>();
    OnObject<Show::PlayAnimByResetSpeed, &AnimComponent::PlayAnimByResetSpeed>();
}

void HandleLooks() {
    OnObject(
        [](ModelComponent& model, const Show::ModelReload& reload) { model.ReloadModel(reload.ModelId); });
    // The visual is looked up by the id inside the action, not by data.ObjId, which OnObject would
    // use.
    HandleShow<Show::CloseResAreaModel>([](const Show::CloseResAreaModel& close) {
        const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(close.ObjId);
        if (auto* model = shown ? shown->Get<ModelComponent>() : nullptr)
            model->CloseResAreaModel();
    });
    OnLook<Show::MaterialWhite, &ModelMaterial::SetMaterialWhiteTexture>();
    // Needs a third value that the action doesn't carry, so OnLook doesn't fit; a default-made
    // MyAction takes its place.
    OnObject([](ModelComponent& model, const Show::PlayTransparentChange& change) {
        model.Look<&ModelMaterial::PlayTransparentChange>(change.ChangeTime, change.IsFadeIn, MyAction<>());
    });
    OnLook<Show::SetTransparentAlpha, &ModelMaterial::OnObjSetTransprentAlpha>();
    OnLook<Show::SetInGrassMaterial, &ModelMaterial::SetInGrassMaterial>();
    OnLook<Show::SetInGrassOutlineMaterial, &ModelMaterial::SetInGrassWithOutlineMaterial>();
    OnLook<Show::SetInvincibleMaterial, &ModelMaterial::SetInvincibleMaterial>();
    OnLook<Show::SetNormalMaterial, &ModelMaterial::SetNormalMaterial>();
    OnLook<Show::SetOutlineMaterial, &ModelMaterial::SetOutlineMaterial>();
    OnLook<Show::SetMaterialInitColor, &ModelMaterial::SetMaterialInitColor>();
    OnLook<Show::SetMaterialTeamColor, &ModelMaterial::SetMaterialTeamColor>();
    OnLook<Show::SetMaterialColor, &ModelMaterial::SetMaterialColor>();
}

} // namespace

void ShowLayer::HandleObjectActions() {
    HandleShow<Show::ObjCreate>(OnCreate);
    // The template argument is spelled out because the function's name alone doesn't say which
    // action it is for.
    HandleShow<Show::ObjDestroy>(OnDestroy<Show::ObjDestroy>);
    HandleShow<Show::ObjPreCreate>(OnPreCreate);
    HandleShow<Show::ObjPreDestroy>(OnDestroy<Show::ObjPreDestroy>);

    OnObject<Show::SetBehaviourVisible, &ObjBehaviour::SetVisible>();
    // Takes effect one second after the action, not at once.
    OnObject([](ObjBehaviour& behaviour, const Show::EnableShow&) { behaviour.EnableShowLater(1); });

    HandleAnimations();
    HandleLooks();
    OnObject([](TransComponent& trans, const Show::BindTransToTargetObj& bind) { HangOn(trans, bind); });
    OnObject<Show::UnbindTrans, &TransComponent::UnBindSelfTrans>();
    OnObject<Show::RecycleLiftSubTrans, &TransComponent::RecycleLiftSubTrans>();
    OnObject([](TransComponent& trans, const Show::BindTargetToLiftTrans& bind) { Carry(trans, bind); });

    // The trail starts either from a skill, as here, or from a plain direction, as in the next
    // handler.
    OnObject([](PreMoveTrailComponent& trail, const Show::StartMovePreShowWithSkill<OperateSkillData>& move) {
        trail.StartMoveTrail(move.MoveTrailId, move.Skill);
    });
    OnObject([](PreMoveTrailComponent& trail, const Show::StartMovePreShowWithDir& move) {
        trail.StartMoveTrail(move.MoveTrailId, move.Direction);
    });
    OnObject([](TransComponent& trans, const Show::StartMovePreShow& move) {
        trans.SetPreMovingDir(move.Direction);
    });
    // Stopping goes through the same setter as starting, with a default-made direction.
    OnObject([](TransComponent& trans, const Show::StopMovePreShow&) { trans.SetPreMovingDir({}); });
    OnObject<Show::EnableMovePreShow, &TransComponent::EnablePreMove>();
    OnObject<Show::ForceUpdatePos, &TransComponent::ForceUpdatePos>();
}

} // namespace client
