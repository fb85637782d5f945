/*
 * Keeps the battle's visuals in one map from object id to ObjBehaviour, for real objects and
 * pre-show ones alike. Both ways of creating end in Register, which takes a root node from the
 * template, clears the id, enters the new visual and only then initialises it. Entries are
 * references that may have become empty, so a lookup can give null even for an id that is still
 * listed.
 */
#include "show/objects/obj_behaviour_manager.h"

#include "battle/objects/obj_character.h"
#include "battle/objects/obj_manager.h"
#include "core/log_util.h"
#include "engine/assets/resource_manager.h"

namespace client {

namespace {

constexpr const char* ROOT_TEMPLATE = "Prefab/Model/ObjRoot";

} // namespace

void ObjBehaviourManager::Init() {
    m_IsEnableShowTribeModel = true;
    m_ObjBehaviourDic.clear();
    // Room for 1024 entries without a rehash while the battle runs.
    m_ObjBehaviourDic.reserve(1024);
}

void ObjBehaviourManager::Release() {
    m_ObjBehaviourDic.clear();
}

ObjBehaviour* ObjBehaviourManager::GetLogicObjBehaviour(int32_t objId) const {
    const auto found = m_ObjBehaviourDic.find(objId);
    return found == m_ObjBehaviourDic.end() ? nullptr : found->second.Get();
}

ObjBehaviour* ObjBehaviourManager::CreateLogicObjBehaviour(int32_t objId, ObjType objType, Vector3 objPos,
                                                           Vector3 objForward) {
    Obj* obj = ObjManager::Instance().FindObjInScene(objId, objType);
    if (!obj)
        return nullptr;
    // The object's own type counts from here on, not the one passed in.
    return Register(objId, ObjBehaviourHelper::GetLogicObjBehaviourName(objId, obj->GetObjType()), obj,
                    {obj->GetObjType(), objPos, objForward});
}

ObjBehaviour* ObjBehaviourManager::CreatePreShowObjBehaviour(int32_t objId, ObjType objType,
                                                             int32_t ownerObjIdofOwner, int32_t baseAttrId,
                                                             int32_t modelId) {
    std::string name = ObjBehaviourHelper::GetPreShowObjBehaviourName(objId, objType);
    // A repeated id is only logged; Register then replaces the older visual.
    if (GetLogicObjBehaviour(objId))
        LogUtil::ErrorLog("enter createObjBehaviour {0} error for the key is repeated", name);
    return Register(objId, std::move(name), nullptr,
                    {objType, {}, {}, ownerObjIdofOwner, baseAttrId, modelId});
}

// What stood under the same id goes.
ObjBehaviour* ObjBehaviourManager::Register(int32_t objId, std::string name, Obj* obj,
                                            const ObjBehaviour::Info& info) {
    // Comes before the old visual is destroyed, so if no root can be made, that one stays in
    // place.
    Node* root = ResourceManager::NewObject(ROOT_TEMPLATE);
    if (!root)
        return nullptr;
    DestroyLogicObjBehaviour(objId);
    auto* behaviour = root->EnsureComponent<ObjBehaviour>();
    root->SetName(std::move(name));
    // Entered before Init, so that what Init sets off can already find the visual by its id.
    m_ObjBehaviourDic[objId] = behaviour;
    behaviour->Init(obj, info);
    return behaviour;
}

void ObjBehaviourManager::DestroyLogicObjBehaviour(int32_t objId) {
    const auto found = m_ObjBehaviourDic.find(objId);
    if (found == m_ObjBehaviourDic.end())
        return;
    // Copied because erase ends the iterator. With the entry gone first, a lookup during
    // SetVisible or Release finds nothing under this id.
    const Ref<ObjBehaviour> behaviour = found->second;
    m_ObjBehaviourDic.erase(found);
    if (behaviour) {
        behaviour->SetVisible(false);
        behaviour->Release();
    }
}

void ObjBehaviourManager::EnableShowTribeModel(bool isEnableShow) {
    m_IsEnableShowTribeModel = isEnableShow;
    // Goes over the visuals of whatever type. Neither call may create or destroy one, as that
    // would change the map under the loop.
    for (auto& [id, behaviour] : m_ObjBehaviourDic) {
        if (behaviour && isEnableShow)
            behaviour->EnableShow();
        else if (behaviour)
            behaviour->DisableShow();
    }
}

namespace ObjBehaviourHelper {

std::string GetLogicObjBehaviourName(int32_t nObjId, ObjType objType) {
    const char* kind = objType == ObjType::OBJ_OTHER_PLAYER  ? "(OtherPlayer)"
                       : objType == ObjType::OBJ_MAIN_PLAYER ? "(MainPlayer)"
                                                             : "";
    return std::to_string(nObjId) + kind;
}

std::string GetPreShowObjBehaviourName(int32_t nObjId, ObjType objType) {
    return "PreShowObj_" + GetLogicObjBehaviourName(nObjId, objType);
}

ObjBehaviour* GetOwnerObjBehaviour(const ObjBehaviour* objBehaviour) {
    if (!objBehaviour)
        return nullptr;
    const int32_t owner = objBehaviour->OwnerObjIdofOwner();
    // The owner must still be a character in the battle; a visual left behind by one that is gone
    // isn't returned.
    return ObjManager::Instance().Find<Obj_Character>(owner)
               ? ObjBehaviourManager::Instance().GetLogicObjBehaviour(owner)
               : nullptr;
}

} // namespace ObjBehaviourHelper

} // namespace client
