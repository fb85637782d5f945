/*
 * Lets a range-based for loop walk the table of map points and see just those that fit. The range
 * object holds the filter, and its iterator steps over rows that Contains rejects, without copying
 * them into a list. Iterators refer back to the range object, so it must outlive them; a temporary
 * written directly in the loop header does.
 */
#pragma once

#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "config/tables/tab_copy_scene_point.h"
#include "config/tables/table_manager.h"
#include "core/define/point_type.h"

namespace client {

// The points of the running battle's map in the table's order: all, those of a type, or those of a sub type.
//
//     for (const Tab_CopyScenePoint* point : ScenePoints(event->ActivatePointType, event->PointSubType))
class ScenePoints {
    using TableWalk = TableView<Tab_CopyScenePoint>::Iterator;

public:
    static constexpr int32_t ANY = -1; // sub type

    // A flag marks "all types", since -1 is an ordinary value for the type: ScenePoints(-1) finds
    // rows whose type is -1, while a sub type of -1 switches that test off.
    ScenePoints() : m_IsOfAnyType(true) {}
    explicit ScenePoints(int32_t pointType, int32_t subType = ANY)
        : m_PointType(pointType), m_SubType(subType) {}
    explicit ScenePoints(PointType pointType) : ScenePoints(static_cast<int32_t>(pointType)) {}

    class Iterator {
    public:
        // Skips at once, as the table's first row may belong to another map. After this the
        // iterator stands on a fitting row or at the end.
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
            // The end is tested first because the table's end must not be dereferenced. The three
            // stars go from this to the iterator, to the row pointer and to the row.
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
        // The sub type is checked last, so CheckPointSubType is asked just about points of the
        // right map and type.
        return point.CopySceneId == m_CopySceneId && (m_IsOfAnyType || point.PointType == m_PointType) &&
               (m_SubType == ANY || CombatUtil::CheckPointSubType(m_SubType, &point));
    }
    // Read when the range is made, so a loop keeps to one map.
    int32_t m_CopySceneId = CombatManager::Instance().CurBattleCopySceneId();
    bool m_IsOfAnyType = false;
    int32_t m_PointType = -1;
    int32_t m_SubType = ANY;
};

} // namespace client
