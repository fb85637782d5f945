#pragma once

#include "event/listening.h"
#include "hud/map/map_view.h"
#include "ui/toolkit/copy_pool.h"

namespace client {

class Obj_Npc;

// The way that a wandering beast takes: dots on the small map that come one after the other and go as it
// passes them.
class MapPath : public Component {
    CLIENT_COMPONENT(MapPath, Component)
public:
    // A dot, and how its beast came nearer.
    struct Dot {
        Vector3 place, lastNpcPlace;
        bool isNear = false;
        float lastDistance = 0;

        bool IsPassed(const Vector3& npcPlace, float spacing);
    };

    Ref<MapView> m_Map;
    Ref<Node> m_PathPoint;  // copied
    float m_PathDelta = 20; // between the dots, in the world's units

    void Awake() override;
    void Start() override;
    void Update() override;

    // Evenly along a way, from its beginning.
    static std::vector<Vector3> Spread(const std::vector<Vector3>& path, float spacing);

private:
    struct ShownDot : Dot {
        int32_t npcId = -1;
        Ref<Node> item;
    };

    void Listen();
    void CheckNpcPath(Ref<Obj_Npc> npc);
    void BuildMapPath(const Obj_Npc& npc, const std::vector<Vector3>& path);

    CopyPool m_Pool;
    std::vector<ShownDot> m_Dots;
    Listening m_Listening;
};

} // namespace client
