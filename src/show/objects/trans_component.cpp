/*
 * Places an object's visual in each frame. Update follows the battle's position unless the visual
 * is bound or carries something, and SyncUpdateTransform picks the manner: a jump for distant
 * objects, a pause under a blow, a walk to a camp seat, a fixed place beside a leader's visual, or
 * a glide of its own. The player's band gets m_Lead's offset on top, which shows movement before
 * the battle has it. The binding methods switch the following off and on again, and OnRelease
 * undoes both kinds of binding.
 */
#include "show/objects/trans_component.h"

#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obstacle_manager.h"
#include "config/rows/animation_id.h"
#include "config/tables/tab_obj_sum_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/define/globe_var.h"
#include "engine/assets/resource_manager.h"
#include "engine/scene/utils_nodes.h"
#include "event/pre_show_detector.h"
#include "show/objects/anim_component.h"
#include "show/objects/crowd.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/objects/pre_move_trail_component.h"

namespace client {

namespace {

constexpr uint32_t c_NormalPreMovingTime = 150; // ms
// Within this distance a glide ends on the battle's position, and a companion counts as seated.
constexpr float SNAP_DISTANCE = 0.1f;
constexpr float SEAT_SPEED = 2.4f;     // units a second
constexpr float HELD_BY_BLOW = 0.066f; // seconds
constexpr float TURN_RATE = 20;        // shares of the way a second
constexpr float STEP_RATE = 7;         // the same, for steps aside
constexpr float UNKNOWN_SPEED = 100;   // of one that lags behind and never moved

Quaternion LookingAlong(Vector3 forward) {
    // A zero vector has no direction to look along, so it gives the default rotation.
    return Dot(forward, forward) > 0 ? Quaternion::Looking(forward) : Quaternion();
}

// A band's people keep their places around the leader beside walls, too, where half of them would run through
// a rock. They are shown before it, each beside his own place: towards the leader all would meet on one spot.
Vector3 WayOutOfWalls(Vector3 leader, Vector3 place) {
    constexpr float BODY = 0.45f;
    const NavMesh& ground = ObstacleManager::Instance().Mesh();
    NavHit hit;
    if (!ground.Linecast(MyInt3(leader), MyInt3(place), -1, hit))
        return {};
    // The way to the leader, less its part along the wall, points from the wall to the leader's
    // side. This needs a tangent of length 1.
    const Vector3 along = hit.tangent.vec3(), toLeader = leader - hit.point.vec3();
    Vector3 inward = toLeader - along * Dot(toLeader, along);
    inward.y = 0;
    // The place slides along the wall to the point beside it, then comes BODY inwards. With a wall
    // along x at z = 2, the leader at (0, 0, 0) and a place at (3, 0, 4), the hit is at (1.5, 0,
    // 2) and the free spot at (3, 0, 1.55).
    Vector3 free =
        hit.point.vec3() + along * Dot(place - hit.point.vec3(), along) + Normalized(inward) * BODY;
    // Another wall can cut off the spot found along the first one. The hit point itself was
    // reached from the leader, so a step back from it towards him is taken instead.
    if (ground.Linecast(MyInt3(leader), MyInt3(free), -1, hit)) // a corner
        free = MoveTowards(hit.point.vec3(), leader, BODY);
    return {free.x - place.x, 0, free.z - place.z};
}

} // namespace

void TransComponent::Init(ObjBehaviour* objBehaviour) {
    m_ObjBehaviour = objBehaviour;
    Node* root = objBehaviour->GetNode();
    m_ObjTransform = root;
    m_LiftTransform = root->Find(GlobeVar::LiftPointPath);
    // Without an object in the battle there is no position to follow, so such a visual hangs on
    // its owner's lift point instead.
    if (objBehaviour->OwnerObj()) {
        m_OwnerObjRotation = LookingAlong(objBehaviour->StartForward());
        root->SetLocalPlace(objBehaviour->StartPos(), m_OwnerObjRotation, ONES);
    } else {
        root->SetLocalScale(ONES);
        BindToOwner();
    }
}

// Held above the one who is about to use it.
void TransComponent::BindToOwner() {
    const Tab_ObjSumBaseAttr* row = TableManager::GetObjSumBaseAttrByID(m_ObjBehaviour->BaseAttrId(), 0);
    ObjBehaviour* owner = ObjBehaviourHelper::GetOwnerObjBehaviour(m_ObjBehaviour);
    if (auto* trans = owner ? owner->Get<TransComponent>() : nullptr)
        BindSelfToTargetObj(trans->LiftTransform(), {0, row ? row->LogicOffsetY : 0, 0}, {}, ONES);
}

void TransComponent::OnRelease() {
    // What is carried goes first, while this node still has its own place in the scene.
    RecycleLiftSubTrans();
    UnBindSelfTrans();
    m_ObjBehaviour = nullptr;
}

void TransComponent::SetVisible(bool bVisible) {
    // Only the lift point and what hangs on it are switched, not the root.
    if (m_LiftTransform)
        m_LiftTransform->SetActive(bVisible);
}

// ---- following the battle

void TransComponent::Update() {
    const Obj* obj = m_ObjBehaviour->OwnerObj();
    if (m_bIsCanUpdate && obj && m_ObjTransform)
        SyncUpdateTransform(*obj);
}

void TransComponent::ForceUpdatePos() {
    // A lead left standing would be taken off the position in the next frame, though this jump
    // hasn't added it.
    m_Lead.Drop();
    if (const Obj* obj = m_ObjBehaviour->OwnerObj(); obj && m_ObjTransform)
        m_ObjTransform->SetPosition(obj->ShowPos());
}

void TransComponent::SyncUpdateTransform(const Obj& obj) {
    if (!m_ObjBehaviour->IsCurNeedUpdateTrans()) { // far away, and looked at now and then
        // Forgotten here, so that a later glide doesn't go by a speed from before the object was
        // far away.
        m_fLastLerpMoveSpeed = 0;
        ForceUpdatePos();
        return;
    }
    // The blow is asked first, as it has to see the moment in which a throw begins. While either
    // holds, position, lead and rotation below are left alone.
    if (IsHeldByBlow(obj) || WalkToSeat(obj))
        return;
    // The glide runs without the lead, which is added again further down. Left in, it would be
    // counted anew in each frame.
    const Vector3 current = m_ObjTransform->Position() - m_Lead.Offset();
    Vector3 position = obj.ShowPos();
    const Obj* leader = LeaderOf(obj);
    const ObjBehaviour* leaderBehaviour =
        leader ? ObjBehaviourManager::Instance().GetLogicObjBehaviour(leader->ObjID()) : nullptr;
    if (leaderBehaviour) {
        // The leader's visual is taken with the battle's offset between the two: if he is shown at
        // 10 while the battle has him at 12, a companion at 13 is shown at 11.
        position = leaderBehaviour->GetNode()->Position() + (obj.ShowPos() - leader->ShowPos());
        if (obj.GetObjType() == ObjType::OBJ_MERCENARY)
            position += StepAside(leader->ObjID(), leaderBehaviour->GetNode()->Position(), position);
    } else if (const float distance = Distance(position, current); distance > SNAP_DISTANCE) {
        // At 5 units a second a frame of 0.02 s allows 0.1 units, which is a share of 0.2 when 0.5
        // are missing. The clamp below keeps a long frame from overshooting, and the distance is
        // above SNAP_DISTANCE here, so the division holds.
        const float step = GetSyncLerpMoveDistanceMag(obj) / distance;
        position = Lerp(current, position, std::clamp(step, 0.0f, 1.0f));
    }
    if (const auto* player = ObjCast<Obj_MainPlayer>(&obj))
        position += UpdateLead(*player, position);
    if (position != m_ObjTransform->Position())
        m_ObjTransform->SetPosition(position);
    m_OwnerObjRotation = LookingAlong(ShownForward(obj, leaderBehaviour ? leaderBehaviour : m_ObjBehaviour));
    // A share of what is left is turned in each frame, 0.4 of it at 50 frames a second, so the
    // turn is quick at first and then eases out.
    if (const Quaternion rotation = m_ObjTransform->Rotation(); rotation != m_OwnerObjRotation)
        m_ObjTransform->SetRotation(Slerp(rotation, m_OwnerObjRotation, Clock::DeltaTime() * TURN_RATE));
}

Vector3 TransComponent::UpdateLead(const Obj_MainPlayer& player, Vector3 place) {
    const auto* anim = m_ObjBehaviour->Get<AnimComponent>();
    auto* trail = m_ObjBehaviour->Get<PreMoveTrailComponent>();
    const bool isRolling = anim && anim->IsAhead(AnimationId::ROLL) && m_bIsEnablePreMove;
    // The trail is handed over only while a roll is shown ahead and showing ahead is enabled;
    // otherwise the lead gets none.
    m_Lead.Update(player, place, isRolling ? trail : nullptr);
    return m_Lead.Offset();
}

// The player's own people look where he aims or goes before the battle turns them.
Vector3 TransComponent::ShownForward(const Obj& obj, const ObjBehaviour* leader) const {
    const auto* player = ObjCast<Obj_MainPlayer>(leader->OwnerObj());
    const auto* anim = m_ObjBehaviour->Get<AnimComponent>();
    const auto* trans = leader->Get<TransComponent>();
    // A zero vector stands for no way of its own. The aim of a blow shown ahead comes before the
    // way of the lead, and the battle's forward is used when neither gives a direction. Companions
    // get the leader's behaviour here, so they look where he does.
    const Vector3 way = player == nullptr             ? Vector3()
                        : anim && anim->IsBlowAhead() ? player->IndicatorDir().vec3()
                        : trans                       ? trans->m_Lead.Way()
                                                      : Vector3();
    return way != Vector3() ? way : obj.Forward().vec3();
}

// While a camp is made its people walk to their seats. The battle brings them there at its end, at one go.
bool TransComponent::WalkToSeat(const Obj& obj) {
    const auto* companion = ObjCast<Obj_Mercenary>(&obj);
    const Obj_Tribe* tribe = companion ? companion->OwnerPlayer() : nullptr;
    if (tribe == nullptr || companion->IsDie() || !tribe->IsOnCampsite() || tribe->IsCampsiteDestroy())
        return false;
    const Vector3 place = m_ObjTransform->Position(), seat = companion->GetAbsorbedTargetPos().vec3();
    // Once the battle has him at the seat as well, the ordinary following takes over from the same
    // spot.
    if (Distance(companion->ShowPos(), seat) < SNAP_DISTANCE)
        return false;
    const bool isThere = Distance(place, seat) < SNAP_DISTANCE;
    // On the way he looks towards the seat; having arrived, he turns to the leader.
    const Vector3 way = (isThere ? tribe->ShowPos() : seat) - place;
    m_ObjTransform->SetPosition(MoveTowards(place, seat, SEAT_SPEED * Clock::DeltaTime()));
    m_ObjTransform->SetRotation(
        Slerp(m_ObjTransform->Rotation(), LookingAlong(way), Clock::DeltaTime() * TURN_RATE / 2));
    return true;
}

Vector3 TransComponent::StepAside(int32_t tribeId, Vector3 leader, Vector3 place) {
    const Vector3 wanted = Crowd::Instance().StepAside(tribeId, place) + WayOutOfWalls(leader, place);
    // Eased over several frames, as the wanted step can change abruptly when a wall or another
    // band comes near. A frame of 0.02 s takes 0.14 of the difference, and the limit of 1 matters
    // for frames longer than a seventh of a second.
    m_Aside = Lerp(m_Aside, wanted, std::min(Clock::DeltaTime() * STEP_RATE, 1.0f));
    return m_Aside;
}

// A band that a blow throws back stands still for a moment first, so that the blow is felt. Its glide catches
// up.
bool TransComponent::IsHeldByBlow(const Obj& obj) {
    const auto* tribe = ObjCast<Obj_Tribe>(&obj);
    const bool isThrown = tribe && tribe->IsOnMoveTrail() && tribe->ObjSkillLogic() &&
                          !tribe->ObjSkillLogic()->IsOnDodgeIndex();
    // The exchange stores the new state and yields the old one, so the pause starts only in the
    // frame in which the throw begins and isn't renewed while it lasts. At 60 frames a second it
    // holds for four frames.
    if (!std::exchange(m_IsThrown, isThrown) && isThrown)
        m_HoldTime = HELD_BY_BLOW;
    if (m_HoldTime <= 0)
        return false;
    m_HoldTime -= Clock::DeltaTime();
    return true;
}

float TransComponent::GetSyncLerpMoveDistanceMag(const Obj& obj) {
    // The battle may have stopped the object while its visual still lags behind. The last speed
    // above zero then carries it the rest of the way.
    float speed = obj.GetObjMoveSpeed().single();
    if (speed > 0)
        m_fLastLerpMoveSpeed = speed;
    else
        speed = m_fLastLerpMoveSpeed > 0 ? m_fLastLerpMoveSpeed : UNKNOWN_SPEED;
    return speed * Clock::DeltaTime();
}

// Who keeps a place beside another takes over that one's glide, so that the two never shift.
const Obj* TransComponent::LeaderOf(const Obj& obj) const {
    // Only a companion in the absorbed state or a bound summoned object has a leader; with null
    // the caller lets the visual glide by itself.
    if (obj.GetObjType() == ObjType::OBJ_MERCENARY) {
        const auto* mercenary = dynamic_cast<const Obj_Mercenary*>(&obj);
        return mercenary && mercenary->IsOnAbsorbedState() ? mercenary->OwnerPlayer() : nullptr;
    }
    if (obj.GetObjType() == ObjType::OBJ_SUMMONED) {
        const auto* summoned = dynamic_cast<const Obj_Summoned*>(&obj);
        return summoned && summoned->IsOnBind() ? summoned->GetOwnerTribeObj() : nullptr;
    }
    return nullptr;
}

// ---- binding

void TransComponent::BindSelfToTargetObj(Node* point, Vector3 localPosition, Vector3 localRotation,
                                         Vector3 localScale) {
    // Update would otherwise pull the node from its parent's place back to the battle's position
    // in each frame.
    m_bIsCanUpdate = false;
    Utils::BindObjToParent(m_ObjTransform, point, localPosition, localRotation, localScale);
}

void TransComponent::UnBindSelfTrans() {
    m_bIsCanUpdate = true;
    if (m_ObjTransform && m_ObjTransform->Parent())
        Utils::UnBindParentObj(m_ObjTransform);
}

void TransComponent::BindTargetToLiftTrans(Node* target, Vector3 localPosition, Vector3 localRotation,
                                           Vector3 localScale) {
    m_bIsCanUpdate = false;
    Utils::BindObjToParent(target, m_LiftTransform, localPosition, localRotation, localScale);
}

void TransComponent::RecycleLiftSubTrans() {
    m_bIsCanUpdate = true;
    // The loop ends only if each pass takes a child away, so one that RecycleResource refuses has
    // to be detached by hand.
    while (m_LiftTransform && m_LiftTransform->ChildCount() > 0) {
        Node* carried = m_LiftTransform->Child(m_LiftTransform->ChildCount() - 1);
        if (!ResourceManager::RecycleResource(carried))
            carried->SetParent(nullptr); // it goes at the end of the frame
    }
}

// ---- movement shown ahead

void TransComponent::SetPreMovingDir(Vector3 moveDir) {
    // The wish is passed on even if the direction is unchanged, so a direction that is held goes
    // on reaching the lead. While showing ahead is disabled, it is a zero wish.
    m_Lead.Wish(m_bIsEnablePreMove ? moveDir : Vector3());
    if (moveDir == m_PreMovingDir)
        return;
    m_PreMovingDir = moveDir;
    // The event clears the kept direction through ResetPreMovingDir. After that the same direction
    // counts as new and pushes another event.
    PreShowDetector::PushPreShowEvent(c_NormalPreMovingTime,
                                      TimeEventAction<int32_t>::Of<&TransComponent::ResetPreMovingDir>(this));
}

bool TransComponent::IsShownMoving(const Obj& obj) {
    const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(obj.ObjID());
    const auto* trans = shown ? shown->Get<TransComponent>() : nullptr;
    // An object without a visual is judged by the battle alone.
    return obj.IsMoving() || (trans && trans->IsPreMoving());
}

void TransComponent::EnablePreMove(bool isEnablePreMove) {
    m_bIsEnablePreMove = isEnablePreMove;
    // A wish made earlier would otherwise stay in force after the switch.
    if (!isEnablePreMove)
        m_Lead.Wish({});
}

} // namespace client
