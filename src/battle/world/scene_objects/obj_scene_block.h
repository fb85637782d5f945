#pragma once

#include "battle/world/scene_objects/obj_trigger.h"

#include <string_view>

namespace client {

struct Tab_ObjSceneBlockBaseAttr;

struct SceneBlockState {
    const Tab_ObjSceneBlockBaseAttr* m_Row = nullptr; // none when the table lacks it
    int32_t m_nObstacleObjId = -1;
    int32_t m_nCreateIndex = -1; // its group
    bool m_bIsFadingOut = false;
    int32_t m_nFadeOutRunTime = 0; // milliseconds that are left

    STATE_MEMBERS(m_Row, m_nObstacleObjId, m_nCreateIndex, m_bIsFadingOut, m_nFadeOutRunTime)
};

// A barrier. The poison doesn't touch it; it goes when the battle lets its group fade.
class Obj_SceneBlock final : public Pooled<SceneBlockState, Obj_Trigger> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    int32_t CreateIndex() const { return m_nCreateIndex; }
    void SetCreateIndex(int32_t index) { m_nCreateIndex = index; }
    std::string_view MapIcon() const;
    void StartFadeOut();

protected:
    void OnRelease() override;
};

} // namespace client
