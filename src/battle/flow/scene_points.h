#pragma once

#include "battle/flow/combat_manager.h"
#include "config/tables/tab_copy_scene_point.h"
#include "config/tables/table_manager.h"
#include "core/define/point_type.h"

#include <optional>

namespace client {

// The points of the running battle's map, of one type or all, in the table's order:
//
//     for (const Tab_CopyScenePoint* point : ScenePoints(event->ActivatePointType))
class ScenePoints {
    using TableWalk = TableView<Tab_CopyScenePoint>::Iterator;

public:
    explicit ScenePoints(std::optional<int32_t> pointType = {}) : m_PointType(pointType) {}
    explicit ScenePoints(PointType pointType) : m_PointType(static_cast<int32_t>(pointType)) {}

    class Iterator {
    public:
        Iterator(const ScenePoints& points, TableWalk at) : m_Points(points), m_At(at) { SkipOthers(); }
        const Tab_CopyScenePoint* operator*() const { return (*m_At).second[0]; }
        Iterator& operator++() {
            ++m_At;
            SkipOthers();
            return *this;
        }
        bool operator==(std::default_sentinel_t end) const { return m_At == end; }

    private:
        void SkipOthers() {
            while (m_At != std::default_sentinel && !m_Points.Contains(***this))
                ++m_At;
        }
        const ScenePoints& m_Points;
        TableWalk m_At;
    };
    Iterator begin() const { return Iterator(*this, TableManager::GetCopyScenePoint().begin()); }
    std::default_sentinel_t end() const { return {}; }

    static MyInt3 PositionOf(const Tab_CopyScenePoint& point) { return {point.PosX, 0.0f, point.PosZ}; }

private:
    bool Contains(const Tab_CopyScenePoint& point) const {
        return point.CopySceneId == m_CopySceneId && (!m_PointType || point.PointType == *m_PointType);
    }
    int32_t m_CopySceneId = CombatManager::Instance().CurBattleCopySceneId();
    std::optional<int32_t> m_PointType;
};

} // namespace client
