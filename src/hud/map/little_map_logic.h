#pragma once

#include "event/listening.h"
#include "hud/map/map_view.h"

namespace client {

class AliveCounter;
class MapAreas;
class MapObjects;
class MapTribes;
class SunTips;

// The panel of the maps: the small one in the corner follows the camera's player, the big one shows all. It
// decides when its parts look at the battle, and only ever looks.
class LittleMapLogic : public Component {
    CLIENT_COMPONENT(LittleMapLogic, Component)
public:
    Ref<MapView> m_LittleMap, m_BigMap;
    Ref<Node> m_BigMapClocks, m_EnlargeButton, m_HideButton;

    void Awake() override;
    void Start() override;
    void Update() override;

    static bool IsBigMapOpen(); // and seen

    // Buttons.
    void EnlargeButtonClick() { ShowBigMap(true); }
    void HideButtonClick() { ShowBigMap(false); }

private:
    void Listen();
    void OnCombatEnter();
    void OnShowSafeAreaTip();
    void OnCloseEmotionBtn();
    void OnMainPlayerBecameGhost();
    void OnPlayerRevive();
    void SetLittleMapScale(float zoom, float seconds);

    void ShowBigMap(bool isShown);
    static void ShowEmotionButtons(bool isShown);
    void UpdateFrameMapLogic();
    void FollowPlayer(const Vector3& place);
    void UpdateSecondMapLogic();

    Ref<MapTribes> m_Tribes;
    Ref<MapObjects> m_Objects;
    Ref<MapAreas> m_LittleAreas, m_BigAreas;
    Ref<SunTips> m_SunTips;
    Ref<AliveCounter> m_AliveCounter;
    bool m_IsCombatEntered = false, m_HasScene = false, m_ClosedEmotionBtn = false;
    float m_LastUpdateTime = 0; // of the pass of each second

    // A change of the zoom on its way.
    float m_RateFrom = 1, m_RateTo = 1, m_RateTime = 0, m_RateDuration = 0;
    Listening m_Listening;
};

} // namespace client
