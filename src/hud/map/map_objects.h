#pragma once

#include "hud/map/map_view.h"
#include "ui/toolkit/ui_layout.h"

namespace client {

class Obj_EnergyPoint;

// The map's things worth a way: heaps, fallen friends, beasts, altars, refuges, energy points and the like.
// Looked through once a second.
class MapObjects : public Component {
    CLIENT_COMPONENT(MapObjects, Component)
public:
    Ref<Node> m_HeapPoint, m_HelpPoint, m_NpcPoint, m_AltarPoint, m_RefugePoint, m_SumPoint, m_BlockPoint,
        m_EnergyPoint;                                // copied for each
    Ref<Node> m_HelpArrowPoint;                       // on the rim, for each fallen friend out there
    Ref<UISprite> m_HeapArrowPoint, m_BossArrowPoint; // to the nearest while none is in sight
    Ref<UIGrid> m_Legend;                             // of the big map

    void Start() override;
    void UpdateObjects(const MapView& littleMap, const MapView& bigMap);

private:
    // The nearest one beyond the rim; none as soon as one is seen.
    struct Nearest {
        Vector3 place;
        std::string_view icon;
        float percent = 0, distance = -1;
        bool isOneInside = false;
        void Consider(const Nearest& other);
    };

    void UpdateResHeap(const MapView& littleMap, const MapView& bigMap);
    void UpdateHelp(const MapView& littleMap, const MapView& bigMap);
    void UpdateEnergyPoint(const MapView& littleMap, const MapView& bigMap);
    static void SetEnergyPointIcon(UISprite& marker, const Obj_EnergyPoint& point);
    void PointAt(const MapView& map, UISprite* arrow, const Nearest& target) const;
    void Turn(const MapView& map, UISprite& arrow, const Vector3& target) const;
    void UpdateLegend() const;

    MapMarkers m_Heaps, m_Helps, m_HelpArrows, m_Npcs, m_Altars, m_Refuges, m_Summoned, m_Blocks, m_Buildings,
        m_Pedestals, m_Energy;
    bool m_HasFocus = false;
    Vector3 m_Focus; // the player whom the camera follows
};

} // namespace client
