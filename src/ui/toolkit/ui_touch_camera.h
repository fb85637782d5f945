#pragma once

#include "engine/input/input.h"
#include "engine/render/camera.h"

#include <functional>
#include <optional>

namespace client {

class BoxCollider;
class TouchReceiver;

// Stands beside the camera that shows the interface, and tells what it shows of the player's touches. Box
// colliders are what can be touched: the one on top takes the finger, and keeps it from those below even when
// nothing hears. Of several such cameras the first one works, and the others wait until it is gone: each
// touch counts once.
class UITouchCamera : public Component {
    CLIENT_COMPONENT(UITouchCamera, Component)
public:
    static Camera* CurrentCamera(); // none while no interface is shown

    // The touch that a widget is being told of, for the time of that call.
    static inline std::optional<Touch> s_CurrentTouch;

    static Node* NodeAt(Vector2 screenPoint); // with the collider on top there; none
    static Node* Selected() { return s_Selected; }
    static void Select(Node* node);
    // All fingers let go of what they press, and for so many seconds new ones press nothing.
    static void Rest(float seconds);
    // The same, but only the second tap of a double one presses nothing.
    static void RestFromDoubleTap(float seconds);
    static bool IsResting(); // from either
    static bool HasJustTapped();

    void OnEnable() override { s_Enabled.push_back(this); }
    void OnDisable() override;
    void Update() override;

private:
    struct Finger {
        int32_t id;
        Ref<Node> pressed;
        Vector2 way; // since it was pressed
        bool isDragging = false;
    };

    void LetGo();
    bool IsSecondTap(Vector2 place) const;
    void Handle(const Touch& touch);
    bool IsTaken(const Node* node) const;
    void Move(Finger& finger, const Touch& touch);
    static void Tell(Node* node, const std::function<void(TouchReceiver&)>& tell);

    static UITouchCamera* Current() { return s_Enabled.empty() ? nullptr : s_Enabled.front(); }
    static inline std::vector<UITouchCamera*> s_Enabled;
    static inline Ref<Node> s_Selected;
    std::vector<Finger> m_Fingers;
    float m_RestEnd = 0, m_DoubleTapEnd = 0; // on the frames' clock, as all times
    Vector2 m_LastTap;                       // where a finger was last lifted
    float m_LastTapTime = -1;
};

} // namespace client
