#pragma once

#include "hud/map/map_view.h"

namespace client {

class Obj_Tribe;

// The tribes on both maps, with what the own side sees around itself. In a coin battle everybody shows, and
// who leads wears a crown.
class MapTribes : public Component {
    CLIENT_COMPONENT(MapTribes, Component)
public:
    Ref<Node> m_PlayerPoint, m_FriendArrowPoint, m_RadarPoint; // copied for each
    Ref<UISprite> m_ExcMarkPoint;                              // at a leader who nears his goal
    Ref<Node> m_WarningLight;                                  // then, too

    void Start() override;
    void UpdatePlayer(const MapView& littleMap, const MapView& bigMap);

private:
    void UpdatePlayerCommonLogic(const MapView& littleMap, const MapView& bigMap);
    void MarkTribe(const MapView& map, const Obj_Tribe& tribe, const Obj_Tribe* focusPlayer,
                   bool hasRimArrow);
    void MarkRange(const MapView& map, const Vector3& place, int32_t range);
    void UpdatePlayerCoinLogic(const MapView& map);
    void ShowLeader(const MapView& map, const UISprite* leader) const;
    UISprite& AddMarker(const MapView& map, const Obj_Tribe& tribe, const Vector3& place);
    static void SetTribeIcon(const MapView& map, const UISprite& marker, const Obj_Tribe& tribe);
    static void SetRankSprite(const MapView& map, const UISprite& marker, int32_t rank,
                              const Obj_Tribe& tribe);
    static bool CheckCanTipMark(const Obj_Tribe& tribe);

    bool m_IsCoinLogic = false;
    MapMarkers m_Players, m_Own, m_RimArrows, m_Radars;
};

} // namespace client
