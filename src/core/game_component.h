#pragma once

#include <cstdint>

namespace client {

// The lifecycles of the managers. Nobody walks a list of them: the application object and the battle call
// each manager by its class, and the order of the calls lives there.

// Runs once for each rendered frame.
class IGameFrameComponent {
public:
    virtual void Init() = 0;
    virtual void Update() = 0;
    virtual void Release() = 0;

protected:
    ~IGameFrameComponent() = default;
};

// Runs once for each battle turn, with the turn's battle time in milliseconds.
class IGameLogicComponent {
public:
    virtual void Init() = 0;
    virtual void Tick(uint32_t uDeltaTimeMS) = 0;
    virtual void Release() = 0;

protected:
    ~IGameLogicComponent() = default;
};

// Runs once for each frame, and once more after every other update of the frame.
class IGameShowComponent {
public:
    virtual void Init() = 0;
    virtual void Update() = 0;
    virtual void LateUpdate() = 0;
    virtual void Release() = 0;

protected:
    ~IGameShowComponent() = default;
};

} // namespace client
