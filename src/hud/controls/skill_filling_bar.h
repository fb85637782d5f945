#pragma once

#include "engine/animation/animation_player.h"
#include "event/listening.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

// How far a skill is charged, in up to five stages: points with bars between them. What animates or fills it
// writes its three numbers.
class SkillFillingBarController : public Component {
    CLIENT_COMPONENT(SkillFillingBarController, Component)
public:
    Ref<UISprite> bg;
    Ref<Node> root; // of points and bars, which stay in the middle
    std::vector<Ref<UISprite>> points, percents, percentBgs;
    Ref<Node> pointEffectRes, effectRoot; // shown for a moment when a stage is reached
    int32_t maxCount = 1;                 // stages that show
    int32_t usableCount = 1;              // of these, what the player can reach
    float percent = 0;

    void Update() override;

private:
    void ChangeMaxCount();
    void ShowPoints();
    void ShowBars();
    void ShowReached();
    void ShowStage(int32_t stage);

    int32_t m_LastMaxCount = 0, m_LastUsableCount = 0;
    float m_LastPercent = 0;
};

// Covers the skills while something else is to be looked at. At a camp its offers stand in their place.
class SkillMaskUILogic : public Component {
    CLIENT_COMPONENT(SkillMaskUILogic, Component)
public:
    Ref<AnimationPlayer> animation; // may be missing

    void Awake() override;
    void Update() override;

private:
    void Listen();
    void Open();
    void Close();

    Ref<Node> m_ChildGameObj;
    bool m_IsOpen = false;
    Listening m_Listening;
};

} // namespace client
