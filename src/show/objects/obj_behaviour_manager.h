#pragma once

#include "core/game_component.h"
#include "core/singleton.h"
#include "show/objects/obj_behaviour.h"

#include <unordered_map>

namespace client {

// Every visual of the battle by the id of its object. Pre-show visuals have negative ids.
class ObjBehaviourManager {
public:
    static ObjBehaviourManager& Instance() { return *Singleton<ObjBehaviourManager>::GetInstance(); }

    void Init();    // when a battle's scene is set up
    void Release(); // and when it is left; the visuals go with the scene

    // None when the object has left the battle meanwhile. In world units.
    ObjBehaviour* CreateLogicObjBehaviour(int32_t objId, ObjType objType, Vector3 objPos, Vector3 objForward);
    void DestroyLogicObjBehaviour(int32_t objId);
    ObjBehaviour* GetLogicObjBehaviour(int32_t objId) const; // any visual, none for an unknown id
    ObjBehaviour* CreatePreShowObjBehaviour(int32_t objId, ObjType objType, int32_t ownerObjIdofOwner,
                                            int32_t baseAttrId, int32_t modelId);
    void DestroyPreShowObjBehaviour(int32_t objId) { DestroyLogicObjBehaviour(objId); }

    // All at once; a mercenary whose model comes later heeds it, too.
    void EnableShowTribeModel(bool isEnableShow);
    bool IsEnableShowTribeModel() const { return m_IsEnableShowTribeModel; }

private:
    ObjBehaviour* Register(int32_t objId, std::string name, Obj* obj, const ObjBehaviour::Info& info);

    bool m_IsEnableShowTribeModel = true;
    std::unordered_map<int32_t, Ref<ObjBehaviour>> m_ObjBehaviourDic;
};

namespace ObjBehaviourHelper {

std::string GetLogicObjBehaviourName(int32_t nObjId, ObjType objType);   // "1035(MainPlayer)"
std::string GetPreShowObjBehaviourName(int32_t nObjId, ObjType objType); // "PreShowObj_-3"
ObjBehaviour* GetOwnerObjBehaviour(const ObjBehaviour* objBehaviour);    // of the character that owns it

} // namespace ObjBehaviourHelper

} // namespace client
