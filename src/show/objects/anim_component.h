#pragma once

#include "config/rows/animation_id.h"
#include "engine/animation/animation_player.h"
#include "show/objects/obj_show_component.h"

#include <unordered_map>

namespace client {

class AnimBehaviour;
class Obj;
struct Tab_Animation;

// One that began before the battle's turn for it.
struct AheadClip {
    int32_t AnimationId = -1;
    float Time = 0; // seconds that it has waited
};

struct AnimState {
    Ref<AnimationPlayer> m_Animation; // of the model; may be missing
    Ref<AnimBehaviour> m_AnimBehaviour;
    std::unordered_map<int32_t, std::string> m_AnimationDic; // the clips' whole names by the rows' types
    std::string m_AnimPrefix;                                // of the model
    int32_t m_CurAnimId = -1;
    bool m_IsFirstUpdate = true;
    bool m_IsAnimMoving = false; // as last seen, like the next two
    int32_t m_CurStandAnimId = 0, m_CurRunAnimId = 0;
    uint32_t m_CurAnimCtrl = 0;
    int32_t m_ToStandAnimId = AnimationId::STAND; // from the next update on, like the next two
    int32_t m_ToRunAnimId = AnimationId::RUN;
    uint32_t m_NextAnimCtrl = 0; // who else rules the animation, as bits; 0: movement does
    float m_BaseSpeedParam = 1, m_LastSpeedParam = 1; // the latter from before a pause
    bool m_IsPause = false;
    bool m_bIsVisible = true;
    std::vector<AheadClip> m_AheadClips; // whose turns are still to come, in their order
    int32_t m_PacedAnimId = -1;          // the clip whose speed that changes
    float m_TurnTime = -1;               // seconds since its turn came; below 0 before that
};

// Moves a model: it stands and runs by itself, unless a skill, an impact or a companion's own will rules it.
class AnimComponent final : public Pooled<AnimState, IObjShowComponent> {
public:
    static constexpr ShowPart PART = ShowPart::ANIM;

    void Init(ObjBehaviour* objBehaviour) override;
    void Update() override;
    void SetVisible(bool bVisible) override;

    // What the battle asks for. What was begun before its turn goes on.
    void PlayInTurn(int32_t animationId);
    void PlayAhead(int32_t animationId);     // -1: the turn won't come
    bool IsAhead(int32_t animationId) const; // still
    bool IsBlowAhead() const;
    // Each begins its own rule; the end of any ends all.
    void SetPreAnimSkillCtrl(bool isOn) { SetCtrl(1, isOn); }
    void SetAnimSkillCtrl(bool isOn) { SetCtrl(2, isOn); }
    void SetAnimImpactCtrl(bool isOn) { SetCtrl(4, isOn); }
    void SetAnimAICtrl(bool isOn) { SetCtrl(8, isOn); }

    void ResetBaseAnimIdGroup(); // those of its kind
    void SetBaseAnimIdGroup(int32_t standAnimId, int32_t runAnimId);
    void SetAnimSpeedWithParam(float speedParam);
    void CalculateAndSetAnimSpeed();
    void PauseAnim();
    void PlayAnimByResetSpeed();

private:
    // `updateState`: what moves and rules it now counts as seen.
    void PlayAnimation(int32_t animationId, bool updateState);
    const Obj* OwnerObj() const;
    void SetCtrl(uint32_t bit, bool isOn) { m_NextAnimCtrl = isOn ? m_NextAnimCtrl | bit : 0; }
    bool IsAnimMoving() const;
    void RefreshState();
    bool CanChangeAnim(int32_t animationId) const;
    bool HasClipEnded() const;
    const std::string& AnimName(const Tab_Animation& row);
    void SetAnimSpeed(const Tab_Animation& row);
    void Start(const Tab_Animation& row);
    const Tab_Animation* CurRow() const;
    AnimationState* StateOf(int32_t animationId);
    void UpdateMove();
    void PlayMove();

    void UpdateAhead();
    void PaceAhead();
    void EndAhead();
    void LowerArms();

    ObjBehaviour* m_OwnerObjBehaviour = nullptr;
};

// Remembers how a model's bones stood at first, so that the next one to use it begins like that.
class AnimBehaviour : public Component {
    CLIENT_COMPONENT(AnimBehaviour, Component)
public:
    void Awake() override;
    void OnEnable() override { ResetAnimInfos(); }
    void ResetAnimInfos();

private:
    struct AnimCacheData {
        Ref<Node> Trans;
        Vector3 Position;
        Quaternion Rotation;
    };
    std::vector<AnimCacheData> m_AnimCacheList;
};

} // namespace client
