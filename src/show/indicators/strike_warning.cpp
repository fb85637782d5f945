/*
 * Marks on the ground what a foe's strike or aim would hurt, and fills the mark over a set time.
 * OnEnable only makes it due; the next Update calls Begin, which finds the attacker above this
 * node, works out his reach through Show and lays out lane or circle in Place. One that follows an
 * aim stays due, so it is worked out anew in each frame. The place and rotation are kept in world
 * terms, and LateUpdate puts the area back there, however the nodes above it have moved.
 */
#include "show/indicators/strike_warning.h"

#include "battle/ai/ai_logic_tribe.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_define.h"
#include "battle/skills/skill/skill_logic_npc.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/skills/skill/skill_tool.h"
#include "battle/world/obj_range.h"
#include "config/rows/sound_id.h"
#include "config/tables/tab_skill_npc.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/collision/my_collision_shape.h"
#include "show/objects/obj_behaviour.h"
#include "show/shown_scene.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(StrikeWarning, m_Area, m_Lane, m_Circle, m_FillTime, m_FallTime, m_FollowsAim)

namespace {

constexpr float BAND_RADIUS = 3.5f;        // and a little to spare
constexpr float RIM = 0.1f, SHADE = 0.17f; // beyond the area

// Of what it strikes with, and holds already.
float WidthOf(const Obj_Npc& beast) {
    // The first summoned unit with a shape decides. A radius of 750 gives a width of 1.5; without
    // such a unit the lane has no width, but IsNear still lets it show for the band's own radius.
    for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>())
        if (unit->OwnerObjID() == beast.ObjID() && unit->GetCollisionShape())
            return static_cast<float>(unit->GetCollisionShape()->AvgCollisionRadius()) / 500;
    return 0;
}

} // namespace

StrikeWarning::Reach StrikeWarning::ReachOf(const Obj_Character& attacker) {
    // Distance stays 0 on each early return below, and IsNear then turns the reach down.
    Reach reach{.direction = attacker.Forward().vec3()};
    if (const auto* tribe = ObjCast<Obj_Tribe>(&attacker)) {
        const SkillAction* skill = tribe->ObjSkillLogic()->GetCurUseSkillAction();
        if (skill == nullptr)
            return reach;
        // Once it is used, the tribe's own stage is that of its next one.
        const Tab_SkillTribeStage* stage = skill->IsSkillActivate()
                                               ? SkillTool::GetStage(skill->SkillId(), skill->GetSkillStage())
                                               : tribe->GetCurSkillStageById(skill->SkillId());
        if (stage == nullptr)
            return reach;
        const OperateSkillData use = skill->GetOperateSkillData();
        reach.direction = use.SkillDir.vec3();
        reach.isCircle = stage->SkillRangeType == static_cast<int32_t>(SkillRangeType::TYPE_CIRCLE_IN_CIRCLE);
        // A circle lies where the player aimed, so its distance comes from the use of the skill; a
        // lane has the full length of its stage, however near the aim was.
        reach.distance = reach.isCircle ? use.SkillDistanceParam.single() : stage->MaxDamageRange;
        reach.width = stage->DamageRangeParam;
    } else if (const auto* beast = ObjCast<Obj_Npc>(&attacker)) {
        const SkillAction* skill = beast->ObjSkillLogic()->GetActivateSkillAction();
        const Tab_SkillNpc* row = skill ? TableManager::GetSkillNpcByID(skill->SkillId(), 0) : nullptr;
        reach.distance = row ? row->DamageRange : 0;
        reach.width = WidthOf(*beast);
    }
    return reach;
}

bool StrikeWarning::Reach::IsNear(Vector3 from, Vector3 band) const {
    if (distance <= 0 || direction == Vector3())
        return false;
    const Vector3 ahead = Normalized(direction);
    // The nearest point of the lane's middle line: a band behind the attacker is measured from his
    // feet, one beyond the end from the end. With a lane of 10 by 2 and a band 12 straight ahead,
    // that point is at 10, and the gap of 2 is below 3.5 + 1, so it shows.
    const float along = isCircle ? distance : std::clamp(Dot(band - from, ahead), 0.0f, distance);
    return Distance(band, from + ahead * along) < BAND_RADIUS + (isCircle ? width : width / 2);
}

bool StrikeWarning::IsFoe(const Obj_Character& attacker) {
    return attacker.GetObjType() == ObjType::OBJ_NPC || attacker.GetForceType() == ForceType::ENEMY;
}

// Whose strike it is shows in the next frame.
void StrikeWarning::OnEnable() {
    m_IsDue = true;
    for (const Ref<Node>& form : {m_Lane, m_Circle})
        if (form)
            form->SetActive(false);
}

void StrikeWarning::Begin() {
    const auto* shown = GetNode()->GetComponentAbove<ObjBehaviour>();
    const auto* attacker = shown ? ObjCast<Obj_Character>(shown->OwnerObj()) : nullptr;
    const bool isShown = Show(attacker);
    m_Area->SetActive(isShown);
    m_Time = 0;
    // One that follows an aim comes through here in every frame and would start the sound again
    // each time.
    if (isShown && !m_FollowsAim)
        SoundManager::Instance().PlaySoundEffectAtPos(SoundId::WARNING, m_Place,
                                                      ShownScene::Current().FocusPos);
}

// A bot decides for a direction only when it lets go.
void StrikeWarning::TurnToTarget(const Obj_Character& attacker, Reach& reach) {
    // Without a living target the reach stays as ReachOf found it.
    const auto* bot = dynamic_cast<const AILogic_Tribe*>(attacker.ObjAILogic());
    const Obj_Tribe* target = bot ? bot->AliveTargetTribe() : nullptr;
    if (target == nullptr)
        return;
    reach.direction = target->ShowPos() - attacker.ShowPos();
    // A circle comes down on the target if it is within reach: with a reach of 8 and a target 5
    // away it lies at 5, with one 11 away at 8.
    if (reach.isCircle)
        reach.distance = std::min(reach.distance, Length(reach.direction));
}

bool StrikeWarning::Show(const Obj_Character* attacker) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (attacker == nullptr || player == nullptr || player->IsDie() || !IsFoe(*attacker))
        return false;
    m_Reach = ReachOf(*attacker);
    if (m_FollowsAim)
        TurnToTarget(*attacker, m_Reach);
    const Vector3 place = attacker->ShowPos();
    // This also turns down a zero direction, so the rotation below has something to look along.
    if (!m_Reach.IsNear(place, player->ShowPos()))
        return false;
    m_Place = {place.x, 0, place.z};
    m_Rotation = Quaternion::Looking(m_Reach.direction);
    Place();
    return true;
}

void StrikeWarning::Place() {
    m_Lane->SetActive(!m_Reach.isCircle);
    m_Circle->SetActive(m_Reach.isCircle);
    // The area is turned towards the strike, so its local z runs ahead of the attacker.
    m_Circle->SetLocalPosition({0, 0, m_Reach.distance});
    Resize("Area", 1, 0);
    Resize("Rim", 1, RIM);
    Resize("Shade", 1, SHADE);
}

// To that part of the whole, and as much more on each side.
void StrikeWarning::Resize(const char* name, float part, float more) const {
    Node* node = (m_Reach.isCircle ? m_Circle : m_Lane)->Find(name);
    if (node == nullptr)
        return;
    if (m_Reach.isCircle) {
        const float radius = m_Reach.width * part + more;
        node->SetLocalScale({radius, 1, radius});
        return;
    }
    // Starting that much behind the attacker leaves the same rim at both ends: a lane of 10 with
    // 0.1 more runs from -0.1 to 10.1.
    node->SetLocalPosition({0, node->LocalPosition().y, -more});
    node->SetLocalScale({m_Reach.width + 2 * more, 1, m_Reach.distance * part + 2 * more});
}

// A strike's stays there, whatever its owner does.
void StrikeWarning::LateUpdate() {
    m_Area->SetPosition(m_Place);
    m_Area->SetRotation(m_Rotation);
}

void StrikeWarning::Update() {
    if (CombatUtil::IsStatusEnd()) // nothing hurts any more
        return m_Area->SetActive(false);
    // A strike is due once, an aim for as long as it is followed. Begin also sets the time back,
    // so the filling of an aim never gets beyond its first frame.
    if (std::exchange(m_IsDue, m_FollowsAim))
        Begin();
    m_Time += Clock::DeltaTime();
    // Filled by time alone and held at the whole: a lane with 0.5 seconds is half full after 0.25.
    Resize("Filling", std::min(m_Time / (m_Reach.isCircle ? m_FallTime : m_FillTime), 1.0f), 0);
}

} // namespace client
