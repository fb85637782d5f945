#pragma once

#include <memory>

namespace client {

// Process-wide managers, one slot for each type. Main thread only.
template <typename T>
class Singleton {
public:
    static T* GetInstance() {
        CreateInstance();
        return Slot().get();
    }

    static void CreateInstance() {
        if (!Slot())
            Slot() = std::make_unique<T>();
    }

    // The object is not told: its owner releases it first where that is needed.
    static void DestroyInstance() { Slot().reset(); }

private:
    static std::unique_ptr<T>& Slot() {
        static std::unique_ptr<T> s_Instance;
        return s_Instance;
    }
};

} // namespace client
