#pragma once

#include "engine/animation/animation_player.h"

#include <optional>

namespace client {

// The camp's people: they sit on their stumps, stand up after a while, dance around the fire and sit down
// again.
class LobbyStage : public Component {
    CLIENT_COMPONENT(LobbyStage, Component)
public:
    std::vector<Ref<AnimationPlayer>> m_Members; // each stands where it sits
    Ref<Node> m_Fire;
    Ref<Node> m_View;                       // where the camera stands
    Ref<Node> m_Newcomers;                  // Man, Woman, and another View
    float m_Radius = 1.7f;                  // of the dance around it
    float m_RestTime = 7, m_DanceTime = 16; // seconds

    void SetDancing(bool isDancing); // until their time is over

    // A man and a woman stand before the tribe; the chosen one greets. To be called without a choice when it
    // is made.
    static void ShowNewcomers(std::optional<bool> isMan);

    // Somebody else takes that seat, one of m_Members; whoever had it goes.
    static void Seat(int32_t number, Node* person);

    void Awake() override { s_Instance = this; }
    void Start() override;
    void Update() override;

private:
    struct Place {
        Vector3 position;
        Quaternion rotation;
        float angle = 0; // in the round before it turns: degrees
        enum { FREE, COMING, DANCING } inRound = FREE;
    };
    void PlanDance();
    void SitDown(int32_t number);
    Routine Live(Ref<AnimationPlayer> member, int32_t number);
    Routine Rise(Ref<AnimationPlayer> member, Vector3 seat, Vector3 front, bool isUp);
    Routine Walk(Ref<AnimationPlayer> member, Vector3 to);
    Routine Dance(Ref<AnimationPlayer> member, int32_t number);
    Vector3 PlaceInDance(int32_t number) const;
    bool IsBeforeSeat() const; // everybody, about
    void HoldCamera() const;

    static inline Ref<LobbyStage> s_Instance;

    std::vector<Place> m_Seats;
    bool m_IsDancing = false;
    float m_TimeLeft = 0, m_Turn = 0; // degrees that the round has turned since all were in it
};

} // namespace client
