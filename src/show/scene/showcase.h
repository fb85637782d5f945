#pragma once

#include "engine/render/camera.h"
#include "ui/toolkit/touch_receiver.h"

// The parts of the small stage that shows a model within a panel. SceneShowManager has the stage itself.
namespace client {

// Keeps the camera below its node within a rectangle of the interface, two of whose corners are nodes there.
class CameraFakeObject : public Component {
    CLIENT_COMPONENT(CameraFakeObject, Component)
public:
    Ref<Node> m_TopLeft, m_BottomRight;

    void Init();
    void Start() override { Init(); }
    void LateUpdate() override { Init(); } // panels move, and screens turn
};

// Turns what stands below its node before the camera, slowly by itself or by the player's finger, and puts it
// on its own layer, so that no other camera sees it.
class ShowcaseMount : public Component {
    CLIENT_COMPONENT(ShowcaseMount, Component)
public:
    float m_TurnSpeed = 24; // degrees a second
    float m_RestTime = 3;   // seconds without turning, at first and after the player has turned it

    void TurnBy(float degrees);
    void Reset(); // faces the camera
    void LateUpdate() override;

private:
    float m_Turn = 0; // since it faced the camera
    float m_Rest = 0;
};

// Lies over the model in a panel, and passes the finger's way on to it.
class ShowcaseHandle : public Component, public TouchReceiver {
    CLIENT_COMPONENT(ShowcaseHandle, Component)
public:
    float m_DegreesPerPixel = 0.5f;

    void OnDrag(Vector2 delta) override;
};

} // namespace client
