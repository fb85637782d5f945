#include "show/objects/on_object.h"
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

void OnDestroy(const auto&, const ShowActionData& data) {
    ObjBehaviourManager::Instance().DestroyLogicObjBehaviour(data.ObjId);
}

void Carry(TransComponent& trans, const Show::BindTargetToLiftTrans& bind) {
    if (ObjBehaviour* target = ObjBehaviourManager::Instance().GetLogicObjBehaviour(bind.TargetObjId))
        trans.BindTargetToLiftTrans(target->GetNode(), bind.Position, bind.Rotation, ONES * bind.Scale);
}

} // namespace

void ShowLayer::HandleObjectActions() {
    HandleShow<Show::ObjCreate>(OnCreate);
    HandleShow<Show::ObjDestroy>(OnDestroy<Show::ObjDestroy>);
    HandleShow<Show::ObjPreCreate>(OnPreCreate);
    HandleShow<Show::ObjPreDestroy>(OnDestroy<Show::ObjPreDestroy>);

    OnObject<Show::SetBehaviourVisible, &ObjBehaviour::SetVisible>();
    OnObject([](ObjBehaviour& behaviour, const Show::EnableShow&) { behaviour.EnableShowLater(1); });

    OnObject<Show::UnbindTrans, &TransComponent::UnBindSelfTrans>();
    OnObject<Show::RecycleLiftSubTrans, &TransComponent::RecycleLiftSubTrans>();
    OnObject([](TransComponent& trans, const Show::BindTargetToLiftTrans& bind) { Carry(trans, bind); });

    OnObject([](TransComponent& trans, const Show::StartMovePreShow& move) {
        trans.SetPreMovingDir(move.Direction);
    });
    OnObject([](TransComponent& trans, const Show::StopMovePreShow&) { trans.SetPreMovingDir({}); });
    OnObject<Show::EnableMovePreShow, &TransComponent::EnablePreMove>();
    OnObject<Show::ForceUpdatePos, &TransComponent::ForceUpdatePos>();
}

} // namespace client
