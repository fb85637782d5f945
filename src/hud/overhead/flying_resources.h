#pragma once

#include "event/event_define.h"
#include "event/listening.h"
#include "ui/toolkit/bezier.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

#include <map>

namespace client {

// A counter that gained things fly to. It tells so itself, and when it goes.
class UIFlyResHandler : public Component {
    CLIENT_COMPONENT(UIFlyResHandler, Component)
public:
    std::vector<int32_t> m_ResTypeList; // resources that it counts
    Ref<Node> m_ResFlyTrans;            // where they land
    Ref<Node> m_AddCountRoot;           // "+3"; its tweens let it fade
    Ref<UILabel> m_AddCountLabel;
    Ref<UISprite> m_AddCountIcon;

    Vector3 ResFlyTransPosition() const { return m_ResFlyTrans ? m_ResFlyTrans->Position() : Vector3(); }
    void AddResCount(int32_t itemId, int32_t value);
    void ShowAnim(); // something landed
    void Announce(); // to who lets things fly

    void Awake() override;
    void OnDestroy() override;

private:
    void Listen();
    bool Counts(int32_t itemId) const;
    void OnMainPlayerAddRes(Events::ResourceChange gain);
    void OnMainPlayerSubRes(Events::ResourceChange loss);
    Listening m_Listening;
};

// What the player gains flies from his tribe to the counter that keeps it, which then counts it in one sum.
class FlyingResources : public Component {
    CLIENT_COMPONENT(FlyingResources, Component)
public:
    Ref<Node> m_FlyItemRes; // copied; flights start where it is
    float m_FlyTime = 1;    // seconds

    void Awake() override;
    void UpdateForFlyElements();

private:
    struct FlyElement {
        bool isBusy = false;
        Ref<Node> icon;
        Bezier path;
        float runTime = 0, delayTime = 0;
        int32_t resType = -1, itemId = -1, count = 0;
    };
    struct Counter {
        Ref<UIFlyResHandler> handler;
        int32_t itemId = -1, total = 0; // landed, and not counted yet
        float countDownTime = 0;
    };

    void Listen();
    void OnMainPlayerAddRes(Events::ResourceChange gain);
    void OnRegistTopResIcon(int32_t resType, Ref<UIFlyResHandler> handler);
    void OnCleanTopResIcon() { m_Counters.clear(); }
    FlyElement& UsableElement();
    void Land(FlyElement& element);

    std::vector<FlyElement> m_FlyElements;
    std::map<int32_t, Counter> m_Counters; // by resource type
    Listening m_Listening;
};

} // namespace client
