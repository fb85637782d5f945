#pragma once

#include "config/tables/tab_new_player_guide.h"
#include "core/pooled_obj.h"
#include "engine/scene/node.h"

#include <map>
#include <string>
#include <string_view>

namespace client {

struct GuideActionState {
    const Tab_NewPlayerGuide* m_TabNewPlayerGuide = nullptr;
    bool m_IsEnableTick = false;
    int32_t m_nInternalTickTime = 0; // milliseconds
    float m_LastTickTime = 0;        // seconds
    std::map<int32_t, Ref<Node>> m_FakeModelObjDic;
};

// The running guide as its script sees it: handed to the script's functions, which call its steps
// (guide_step.h).
class GuideAction final : public Pooled<GuideActionState> {
public:
    void Init(const Tab_NewPlayerGuide& tabGuide); // and starts the script
    void Tick();
    void OnActionFinish();
    void OnActionFailed();

    const Tab_NewPlayerGuide* TabNewPlayerGuide() const { return m_TabNewPlayerGuide; }
    // Of the running guide; empty without one.
    std::string FinishEventName() const;
    std::string FailedEventName() const;

    // Whether the script is called again and again, and how many milliseconds apart.
    void EnableTick(bool isEnabled, int32_t nInternalTickTime);
    // What the guide placed in the scene, by model.
    std::map<int32_t, Ref<Node>>& FakeModels() { return m_FakeModelObjDic; }

protected:
    void OnRelease() override;

private:
    void CallScript(std::string_view function);
};

} // namespace client
