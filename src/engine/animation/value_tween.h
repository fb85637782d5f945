#pragma once

#include "core/my_action.h"
#include "engine/scene/node.h"

namespace client {

// Leads values of the code's own from one to another, fast at first and slow at the end.
class ValueTween {
public:
    // Calls `set` each frame, at last with `to` itself, and then `finished`. A receiver that is gone hears no
    // more.
    template <typename V>
    static void Start(V from, V to, float seconds, MyAction<V> set, MyAction<> finished = {}) {
        Add(
            seconds, [=](float factor) { set(factor == 1 ? to : V(from * (1 - factor) + to * factor)); },
            finished);
    }
    static void MoveLocal(Node* node, Vector3 to, float seconds);

    static void Clear(); // ends all of them where they are
    static void Step();  // the engine calls it once a frame

private:
    static void Add(float seconds, MyAction<float> step, MyAction<> finished);
};

} // namespace client
