/*
 * Puts an obstacle on the map along with the barrier and takes the barrier away after a timed
 * fade. StartFadeOut sets the countdown and Tick runs it down and releases the object. The
 * obstacle is removed in OnRelease, so the way stays blocked during the fade.
 */
#include "battle/world/scene_objects/obj_scene_block.h"

#include "battle/objects/obj_init_data.h"
#include "battle/world/obstacle_manager.h"
#include "config/tables/tab_obj_scene_block_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"

namespace client {

bool Obj_SceneBlock::Init(const Obj_Init_Data& initData) {
    Obj_Trigger::Init(initData);
    m_Row = TableManager::GetObjSceneBlockBaseAttrByID(m_BaseAttrID, 0);
    if (!m_Row)
        return true;
    m_nObstacleObjId = ObstacleManager::Instance().AddObstacle(m_Row->ObstacleId, m_Position, initData.Dir);
    if (m_nObstacleObjId == -1)
        LogUtil::ErrorLog("can not create obstracle by tab id {0} on init scene block {1}", m_Row->ObstacleId,
                          m_BaseAttrID);
    return true;
}

void Obj_SceneBlock::OnRelease() {
    ObstacleManager::Instance().RemoveObstacle(m_nObstacleObjId);
    Pooled::OnRelease();
}

void Obj_SceneBlock::ReadState(StateReader& reader) const {
    Obj_Trigger::ReadState(reader);
    reader.Read<SceneBlockState>(*this);
}

std::string_view Obj_SceneBlock::MapIcon() const {
    return m_Row ? std::string_view(m_Row->MapIcon) : std::string_view();
}

void Obj_SceneBlock::StartFadeOut() {
    const int32_t fadeOutTime = m_Row ? m_Row->FadeOutTime : 0;
    PlayTransparentChange(fadeOutTime, false);
    m_bIsFadingOut = true;
    m_nFadeOutRunTime = fadeOutTime;
}

void Obj_SceneBlock::Tick(uint32_t uDeltaTimeMS) {
    if (!m_bIsFadingOut)
        return;
    m_nFadeOutRunTime -= static_cast<int32_t>(uDeltaTimeMS);
    // With a fade of 100 and ticks of 33 the rest goes 67, 34, 1, -32, so the fourth tick
    // releases. Without a row the time is 0 and the next tick does.
    if (m_nFadeOutRunTime < 1)
        Release();
}

} // namespace client
