#pragma once

#include "core/log_util.h"
#include "engine/scene/node.h"

namespace client {

// Base of what drives one panel and is reached from anywhere without a reference:
//
//     class CMessageBoxLogic : public UIControllerBase<CMessageBoxLogic> { ... };
//
// The current one is that whose panel was made last. One that is only hidden stays current.
template <typename T>
class UIControllerBase : public Component {
    CLIENT_COMPONENT(UIControllerBase, Component)
public:
    static T* Instance() { return s_Instance; } // none while the panel isn't loaded
    static void SetInstance(T* instance) { s_Instance = instance; }

    std::vector<Ref<Node>> childWindows; // of which one shows

    void SwitchWindow(int32_t index) {
        if (childWindows.empty())
            return LogUtil::WarningLog("child window is not set");
        const auto count = static_cast<int32_t>(childWindows.size());
        if (index >= count)
            return LogUtil::WarningLog("child window index out range :{0} {1}", index, count);
        for (int32_t i = 0; i < count; ++i)
            childWindows[size_t(i)]->SetActive(i == index);
    }

    void Awake() override { s_Instance = static_cast<T*>(this); }
    void OnDestroy() override { Release(); }
    void Release() {
        if (s_Instance == this) // else a newer panel has taken over
            s_Instance = nullptr;
    }

private:
    static inline Ref<T> s_Instance;
};

template <typename T>
CLIENT_COMPONENT_TYPE(UIControllerBase<T>, "UIControllerBase", childWindows)

} // namespace client
