#pragma once

#include "event/listening.h"
#include "show/scene/camp_dusk.h"

#include <optional>
#include <vector>

namespace client {

class ObjBehaviour;
class Obj_Tribe;

// Who has won sees night fall, and his band gather round a fire and dance. In the battle all stay where they
// are: nothing moves but what this screen shows. It stands in the scene, with what comes along below it.
class VictoryFeast : public Component {
    CLIENT_COMPONENT(VictoryFeast, Component)
public:
    Ref<CampDusk> m_Dusk;
    Ref<Node> m_Fire, m_Feathers, m_Drum; // each begins when it is shown

    void Awake() override;
    void Update() override;
    void OnDestroy() override;

private:
    struct Dancer {
        int32_t objId;
        Ref<Node> seat; // what is shown of him hangs on it
        float angle;    // in radians from behind the fire on
        float radius;   // of his ring
        float speed;    // on his way there, in units a second
    };
    void OnResult(bool isWon, bool canRevive);
    static Obj_Tribe* Winner();

    void Begin(Obj_Tribe& tribe);
    static std::vector<int32_t> Guests(const Obj_Tribe& host);
    void Gather(const std::vector<int32_t>& people, Vector3 from);
    Node* Hang(const ObjBehaviour& shown, const char* name);
    void LookAt();
    void Dance();
    void ClearGround() const;
    Vector3 PlaceOf(const Dancer& dancer) const;

    bool m_IsDue = false;
    float m_Time = -1; // seconds since it began
    float m_Radius = 0, m_Turn = 0;
    std::optional<bool> m_IsBeside; // what the camera sees, the result
    Ref<Node> m_Chief;              // on his way to the fire, which the camera follows
    std::vector<Dancer> m_Dancers;
    Listening m_Listening;
};

} // namespace client
