#pragma once

#include "core/enum_members.h"
#include "engine/scene/node.h"
#include "show/objects/fx_controller.h"

#include <string>
#include <vector>

namespace client {

class ParticleScaler;
class RingMesh;
enum class SkillIndex : int32_t;
struct Tab_Effect;
struct Tab_SkillTribeStage;

// The places of a row of the indicators' table: the near limit, where the skill lands, and the far limit,
// each for an aim that counts (blue) and one that is about to be cancelled (red).
CLIENT_ENUM(SkillIndicatorIndex, INSIDE_BLUE = 0, INSIDE_RED = 1, MIDDLE_BLUE = 2, MIDDLE_RED = 3,
            OUTSIDE_BLUE = 4, OUTSIDE_RED = 5);
CLIENT_ENUM(SkillIndicatorColor, TYPE_BLUE = 0, TYPE_RED = 1);

// What an aim shows at a moment.
struct IndicatorAim {
    Vector3 Origin;    // the tribe's shown place
    Vector3 Direction; // none: ahead
    Vector3 Forward;
    size_t CurStage = 0, NextStage = 0;
    float Progress = 0; // from one to the next
    bool IsCancel = false;
    bool OnlySimple = false; // those marked for simple control
};

// One mark on the ground. It grows from stage to stage while the skill is charged.
class IndicatorObj {
public:
    IndicatorObj(Node* object, SkillIndicatorIndex index, SkillIndicatorColor color, bool canSimpleUsed);

    void AddStage(const Tab_SkillTribeStage& stage, const Tab_Effect& effect);
    void Show(const IndicatorAim& aim);
    void Hide();
    void Destroy(); // back to the pool, as it came

private:
    struct StageSize {
        Vector3 Scale = ONES;
        float MaxRadius = 0, MinRadius = 0, AimDistance = 0;
    };
    const StageSize& Stage(size_t stage) const { return m_Stages[stage < m_Stages.size() ? stage : 0]; }
    bool IsMiddle() const {
        return m_Index == SkillIndicatorIndex::MIDDLE_BLUE || m_Index == SkillIndicatorIndex::MIDDLE_RED;
    }
    bool IsInside() const {
        return m_Index == SkillIndicatorIndex::INSIDE_BLUE || m_Index == SkillIndicatorIndex::INSIDE_RED;
    }
    void Scale(Node& object, const StageSize& size);

    PlayedEffect m_Effect;  // all that follows is of its node
    Ref<Node> m_FirstChild; // what a ring carries, scaled apart from it
    Vector3 m_FirstChildScale = ONES;
    Ref<RingMesh> m_RingMesh;
    Ref<ParticleScaler> m_Scaler;
    SkillIndicatorIndex m_Index;
    SkillIndicatorColor m_Color;
    bool m_CanSimpleUsed;
    float m_Height; // above the ground
    std::vector<StageSize> m_Stages;
};

// All marks of one skill.
struct SkillIndicatorData {
    int32_t SkillIndicatorId;
    SkillIndex Slot;
    std::vector<IndicatorObj> Objects;
};

} // namespace client
