#pragma once

#include "core/math/my_factor.h"
#include "core/math/my_int3.h"
#include "hud/map/map_view.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_ring.h"

namespace client {

class ParticleRingController;

// The safe area and the sunshine on one of the maps: rings for what is and what comes, the shortest way
// there, and the tip that counts down to it.
class MapAreas : public Component {
    CLIENT_COMPONENT(MapAreas, Component)
public:
    Ref<UIRing> m_SafeCircle, m_TargetSafeCircle, m_UnsafeAreaCircle, m_SunshineCircle,
        m_TargetSunshineCircle;
    Ref<ParticleRingController> m_SafeEdge; // sparks along the safe area's; may be missing
    Ref<UISprite> m_SafeLine, m_SunshineMoveLine, m_SunshinePlayerLine;
    Ref<Node> m_SafeAreaTipPanel;
    Ref<UILabel> m_SafeAreaTipLabel, m_SafeAreaTipName;
    Ref<UISprite> m_SafeAreaTipPercent, m_SafeAreaTipIcon; // the icon turns while the area shrinks
    Ref<UISprite> m_SafeIcon;                              // of the player; may be missing

    void Init(const MapView& map);
    void Update();
    void OnShowSafeAreaTip();

private:
    // The way from the player to a circle; none while he stands in it.
    struct Way {
        bool isInside = false;
        Vector3 from, to;
    };
    static Way WayToCircle(MyInt3 centre, MyFactor radius);

    void UpdateSafeArea();
    void UpdateEdge(float radius) const;
    void UpdateSunshineArea();
    void ShowPlaceWords(bool areShown) const;
    void UpdateClock();
    void TellOfPlace(bool isInside, bool isAnythingSafe);
    void ShowRing(UIRing* ring, MyInt3 centre, float minRadius, float maxRadius) const;
    void ShowLine(UISprite* line, bool isShown, const Vector3& from, const Vector3& to) const;

    const MapView* m_Map = nullptr;
    Vector3 m_TimePlace; // above the words
    int32_t m_ShownSeconds = -1;
    bool m_IsTurning = true;
    int32_t m_NameId = 0; // what it tells of the player's place
};

// What the sun does next, whether it still wakes the dead, and how long the player's ghost has. Looked at
// once a second.
class SunTips : public Component {
    CLIENT_COMPONENT(SunTips, Component)
public:
    Ref<Node> m_LittleRoot, m_BigRoot; // where it stands on each map
    Ref<Node> m_SunTipPanel, m_SunTipTextRoot, m_SunActionTipPanel, m_ActionPanel, m_GhostPanel;
    Ref<UISprite> m_SunTipIcon, m_SunTipTextIcon, m_ActionIcon, m_SunActionTipIcon;
    Ref<UILabel> m_SunTipTimeLabel, m_SunTipTextLabel, m_ActionTimeLabel, m_SunActionTipLabel,
        m_GhostTipLabel, m_ActionCaption;

    void Init();
    void UpdateFrame(const MapView& map); // the next action
    void UpdateSecond();
    void OnCombatEnter();
    void StandOn(bool isBigMap) { GetNode()->SetParent(isBigMap ? m_BigRoot : m_LittleRoot, false); }
    void OpenGhostPanel();
    void OnPlayerRevive() { m_GhostPanel->SetActive(false); }

    // Buttons.
    void SunTipIconClick() { ShowSunTipText(!m_SunTipTextRoot->IsActiveSelf()); }
    void SunActionTipIconClick() { ShowSunActionTipText(!m_SunActionTipPanel->IsActiveSelf()); }

private:
    void UpdateGhost();
    void UpdateSunTip();
    static std::string SunText();
    void ShowSunTipText(bool isVisible);
    void ShowSunActionTipText(bool isVisible);
    void ShowWay(const MapView& map, bool isMove) const;
    void ShowGhostTime();

    bool m_HasSun = false;
    int32_t m_SunSeconds = -1, m_GhostSeconds = 0;
    float m_SunTipCloseTime = 0, m_SunActionTipCloseTime = 0;    // passes until a text closes by itself
    int32_t m_Action = 0, m_ActionSeconds = -1, m_CaptionId = 0; // as shown
};

// How many are left, and how many of them the player beat.
class AliveCounter : public Component {
    CLIENT_COMPONENT(AliveCounter, Component)
public:
    Ref<UILabel> m_AliveNumLabel, m_KillNumLabel;

    void Init();
    void UpdateAliveNum();

private:
    static std::pair<int32_t, int32_t> AliveAndBeaten();

    int32_t m_LastAliveNum = -1, m_LastKillNum = -1;
    bool m_IsFewLeftTold = false; // that arrows now show where the others are
};

} // namespace client
