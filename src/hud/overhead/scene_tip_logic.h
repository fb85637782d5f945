#pragma once

#include "event/listening.h"
#include "hud/overhead/words_room.h"

namespace client {

class FlyingResources;
class NpcBars;
class ObjectTips;
class ProgressTips;
class TextTips;
class TribeTips;

// The panel of all that floats over a battle's scene. It moves its parts in one order, once the battle runs
// and as long as the frame has time: a tip may be a frame late.
class SceneTipLogic : public Component {
    CLIENT_COMPONENT(SceneTipLogic, Component)
public:
    void Awake() override;
    void Start() override;
    void Update() override;

private:
    void InitSceneTip();

    Ref<NpcBars> m_NpcBars;
    Ref<ProgressTips> m_ProgressTips;
    Ref<ObjectTips> m_ObjectTips;
    Ref<TribeTips> m_TribeTips;
    Ref<FlyingResources> m_FlyingResources;
    WordsRoom m_WordsRoom;
    bool m_IsCombatEntered = false;
    Listening m_Listening;
};

} // namespace client
