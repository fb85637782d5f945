/*
 * Sizes and places one mark of a skill on the ground. AddStage turns a stage's ranges into a
 * stored size, and must be called in the order of the stages, since Show picks them by index. Show
 * blends two sizes by the aim's progress, moves the node and lets Scale apply the result, either
 * to the node or to its ring mesh.
 */
#include "show/indicators/skill_indicator.h"

#include "battle/skills/skill/skill_define.h"
#include "battle/skills/skill/skill_tool.h"
#include "config/tables/tab_effect.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "engine/effects/particle_scaler.h"
#include "engine/effects/ring_mesh.h"

namespace client {

namespace {

constexpr float RING_WIDTH = 0.2f; // beside the line that it marks
constexpr float RED_HEIGHT = 0.5f;

} // namespace

// A red mark lies at a fixed height, while a blue one keeps the height at which its effect was
// placed.
IndicatorObj::IndicatorObj(Node* object, SkillIndicatorIndex index, SkillIndicatorColor color,
                           bool canSimpleUsed)
    : m_Effect(object), m_RingMesh(object->GetComponent<RingMesh>()),
      m_Scaler(object->GetComponent<ParticleScaler>()), m_Index(index), m_Color(color),
      m_CanSimpleUsed(canSimpleUsed),
      m_Height(color == SkillIndicatorColor::TYPE_RED ? RED_HEIGHT : object->Position().y) {
    // The node may come from the pool with the scale of its former use, which Destroy doesn't
    // reset.
    object->SetLocalScale(ONES);
    if (m_RingMesh) {
        // Scale rebuilds the mesh itself once both radii are set.
        m_RingMesh->m_IsAutoUpdate = false;
        if (object->ChildCount() > 0) {
            m_FirstChild = object->Child(0);
            m_FirstChildScale = m_FirstChild->LocalScale();
        }
    }
}

void IndicatorObj::AddStage(const Tab_SkillTribeStage& stage, const Tab_Effect& effect) {
    const float width = effect.GetStandardSizeParambyIndex(0),
                length = effect.GetStandardSizeParambyIndex(1); // as it was made
    const float depth = stage.MaxDamageRange - stage.MinDamageRange;
    StageSize size;
    size.AimDistance = SkillTool::GetSkillIndicatorAimDistance(&stage).single();
    if (IsMiddle()) {
        // A rectangle made 2 wide and 4 long, with a range from 1 to 9 and a parameter of 3, gets
        // x = 3 / 2 = 1.5 and z = 8 / 4 = 2. For a circle the depth is the diameter, so half of it
        // is compared with the made radius.
        if (stage.SkillRangeType == static_cast<int32_t>(SkillRangeType::TYPE_RECTANGLE_IN_CIRCLE))
            size.Scale = {stage.DamageRangeParam / width, 1, depth / length};
        else if (stage.SkillRangeType == static_cast<int32_t>(SkillRangeType::TYPE_CIRCLE_IN_CIRCLE))
            size.Scale = ONES * (depth * 0.5f / width);
    } else {
        const float radius = IsInside() ? stage.MinDamageRange : stage.MaxDamageRange;
        // A ring keeps the radius itself for its mesh, and only its child is scaled. Without a
        // ring the whole node is: a radius of 6 on an effect made for 4 gives 1.5.
        if (m_RingMesh) {
            size.MaxRadius = size.MinRadius = radius;
            if (m_FirstChild)
                size.Scale = m_FirstChildScale * (radius / width);
        } else {
            size.Scale = ONES * (radius / width);
        }
    }
    m_Stages.push_back(size);
}

void IndicatorObj::Show(const IndicatorAim& aim) {
    const bool isRed = m_Color == SkillIndicatorColor::TYPE_RED;
    Node* object = m_Effect.GetNode();
    // Blue marks show while the aim counts and red ones while it is being cancelled, so the two of
    // a pair don't show together. Without stages there would be nothing for Stage to return.
    if (object == nullptr || m_Stages.empty() || isRed != aim.IsCancel ||
        (aim.OnlySimple && !m_CanSimpleUsed)) {
        Hide();
        return;
    }
    const StageSize &from = Stage(aim.CurStage), &to = Stage(aim.NextStage);
    // From 2 to 4 at a progress of 0.25 this gives 2 * 0.75 + 4 * 0.25 = 2.5.
    const auto between = [&](auto StageSize::* member) {
        return from.*member * (1 - aim.Progress) + to.*member * aim.Progress;
    };
    const StageSize size{between(&StageSize::Scale), between(&StageSize::MaxRadius),
                         between(&StageSize::MinRadius), between(&StageSize::AimDistance)};
    object->SetActive(true);
    Vector3 place = aim.Origin + AXIS_Y * m_Height;
    if (IsMiddle()) {
        place += aim.Direction * size.AimDistance;
        // A zero vector can't be looked along, so the forward direction takes its place.
        object->SetRotation(Quaternion::Looking(aim.Direction == Vector3() ? aim.Forward : aim.Direction));
    }
    object->SetPosition(place);
    Scale(*object, size);
}

void IndicatorObj::Scale(Node& object, const StageSize& size) {
    const float formerScale = object.LocalScale().x;
    if (m_Scaler)
        m_Scaler->m_ParticleScale = IsMiddle() ? formerScale : size.Scale.x * formerScale;
    if (IsMiddle() || !m_RingMesh) {
        object.SetLocalScale(size.Scale);
        return;
    }
    // The band lies inside the near limit and outside the far one: a radius of 5 gives 4.8 to 5
    // for the first and 5 to 5.2 for the second.
    m_RingMesh->m_MinRadius = IsInside() ? size.MinRadius - RING_WIDTH : size.MinRadius;
    m_RingMesh->m_MaxRadius = IsInside() ? size.MaxRadius : size.MaxRadius + RING_WIDTH;
    m_RingMesh->UpdateMesh();
    if (m_FirstChild)
        m_FirstChild->SetLocalScale(size.Scale);
}

void IndicatorObj::Hide() {
    if (Node* object = m_Effect.GetNode())
        object->SetActive(false);
}

void IndicatorObj::Destroy() {
    FXController* effect = m_Effect.Get();
    if (effect == nullptr)
        return; // the tribe's fall ended it, and its node may serve another mark
    // Comes before Release, while the node is still this mark's own; otherwise its next user would
    // start with a child of the wrong size.
    if (m_FirstChild)
        m_FirstChild->SetLocalScale(m_FirstChildScale);
    effect->Release();
}

} // namespace client
