#pragma once

#include "core/pooled_obj.h"

namespace client {

class ObjBehaviour;

// What an object's visual can consist of, in the order in which it is set up.
enum class ShowPart {
    MOVE,
    MODEL,
    ANIM,
    TRANS,
    EFFECT,
    BUFF_CIRCLE,
    PEDESTAL_LIGHT,
    RANGE_EFFECT,
    APPERCEIVE,
    LIGHT_PROGRESS,
    COUNT
};

// One of these parts. Each class names its place, "static constexpr ShowPart PART = ShowPart::ANIM;", and has
// a line in obj_behaviour.cpp that tells which objects have it. It starts anew in every life:
//
//     class AnimComponent : public Pooled<AnimState, IObjShowComponent>
class IObjShowComponent : public PooledObj {
public:
    virtual void Init(ObjBehaviour* objBehaviour) = 0;
    virtual void Update() {} // in each frame, for the objects that need it
    virtual void SetVisible(bool /*bVisible*/) {}
};

} // namespace client
