// Where a summoned unit stands beside its owner, and who sees it there.
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/skill/skill_logic_summoned.h"
#include "battle/world/move_trail_logic.h"
#include "battle/world/path_finding_helper.h"
#include "config/tables/tab_obj_sum_base_attr.h"
#include "core/log_util.h"
#include "event/event_define.h"

namespace client {

namespace {

constexpr Color HOSTILE_OUTLINE{1, 0, 0, 1};

// Compares the converted type, so all types that the conversion maps to OBJ_TRIBE count as
// players.
bool IsPlayer(const Obj& obj) {
    return ObjManager::GetConvertObjType(obj.GetObjType()) == ObjType::OBJ_TRIBE;
}

} // namespace

// The tribe fields are taken from the owner's own tribe fields and not from its id, so an owner
// that itself belongs to a tribe passes that tribe on.
void Obj_Summoned::TakeSideOf(const Obj_Character& owner) {
    m_OwnerObjID = owner.ObjID();
    m_OwnerTribeObjID = owner.OwnerTribeObjID();
    m_OwnerTribeGuid = owner.OwnerTribeGuid();
    m_TeamType = owner.GetTeamType();
    m_ForceType = owner.GetForceType();
}

void Obj_Summoned::OnBeSummoned() {
    Obj_Character* owner = GetOwnerObj();
    if (!m_Row || !owner) {
        UpdateBindPosition();
        return;
    }
    TakeSideOf(*owner);
    if (GetSumType() == client::SumType::OBJ_SUMED || GetSumType() == client::SumType::SCENE_THROW) {
        SetIsOnSummoned(true);
        // A dead owner gets nothing added to its list, and the object keeps its collision.
        if (!owner->IsDie()) {
            DisableCollision();
            owner->AddSummonedObj(m_SumSlotType, m_ObjID);
        }
    }

    // With a summon point the object is carried and follows its owner. Otherwise it is put on the
    // ground at its offset once and stays there, as HoldTowards moves only bound objects.
    if (m_Row->IsNeedSumPoint) {
        Carry(*owner);
    } else {
        m_BindOffsetPos = OffsetFrom(*owner, owner->Forward());
        SetPosition(PathFindingHelper::GetGroundPosition(owner->Position() + m_BindOffsetPos));
    }
    SetForward(owner->Forward());
    UpdateBindPosition();
}

bool Obj_Summoned::IsHeldAhead() const {
    return m_Row && (m_Row->ForwardAngel != 0 || m_Row->ForwardOffset != 0);
}

MyInt3 Obj_Summoned::OffsetFrom(const Obj_Character& owner, MyInt3 direction) const {
    MyFactor distance = IsPlayer(owner) ? owner.Radius() : MyFactor::zero;
    distance += MyFactor(m_Row->ForwardOffset);
    if (m_Row->ForwardAngel != 0)
        direction = direction.RotateY(MyFactor(m_Row->ForwardAngel), true);
    return MyInt3::up * MyFactor(m_Row->LogicOffsetY) + direction * distance;
}

void Obj_Summoned::Carry(const Obj_Character& owner) {
    m_IsOnBind = true;
    m_bHasBeenPicked = true;
    // An object held ahead turns with its owner, so HoldTowards works its offset out anew. Any
    // other has a fixed offset straight up, and its model may hang on a point of the owner's
    // model.
    if (IsHeldAhead()) {
        m_BindOffsetTargetPos = OffsetFrom(owner, owner.Forward());
    } else {
        m_BindOffsetTargetPos = {0.0f, m_Row->LogicOffsetY, 0.0f};
        if (m_Row->SumPointId > 0)
            BindTransToTargetObj(owner.ObjID(), m_Row->SumPointId,
                                 {m_Row->ShowOffsetX, m_Row->ShowOffsetY, m_Row->ShowOffsetZ},
                                 {m_Row->ShowRotationX, m_Row->ShowRotationY, m_Row->ShowRotationZ}, 1);
    }
    // A thrown scene object keeps its present distance, so the next line leaves it in place: at 7
    // with the owner at 5 the offset is 2, and 5 + 2 is 7. HoldTowards later uses
    // m_BindOffsetTargetPos instead.
    m_BindOffsetPos =
        GetSumType() == client::SumType::SCENE_THROW ? m_Position - owner.Position() : m_BindOffsetTargetPos;
    SetPosition(owner.Position() + m_BindOffsetPos);
}

void Obj_Summoned::OnBeReadySummoned(int32_t nTargetObjID) {
    // Stored before GetOwnerObj is asked, so that the new owner can be found. An owner who is no
    // player leaves it at this id and the summoned flag.
    m_OwnerObjID = nTargetObjID;
    SetIsOnSummoned(true);
    if (m_SceneEventId != -1)
        CCEventDefine::CombatResetRefreshEventDataCD.Dispatch(m_ObjID, std::nullopt);
    const Obj_Character* owner = GetOwnerObj();
    if (!m_Row || !owner || !IsPlayer(*owner))
        return;
    m_OwnerTribeObjID = owner->OwnerTribeObjID();
    m_OwnerTribeGuid = owner->OwnerTribeGuid();
    if (m_Row->IsNeedSumPoint)
        m_ForceType = owner->GetForceType();
    CCEventDefine::CombatAddGetPropsNum.Dispatch(owner->Guid(), 1);
    OnBeSummoned();
}

void Obj_Summoned::UpdateBindPosition() {
    if (const Obj_Character* owner = GetOwnerObj())
        HoldTowards(owner->Forward());
}

bool Obj_Summoned::IsInHands() const {
    // An object on its trail still counts as held while it has not left the point it is thrown
    // from.
    return m_IsOnBind || (IsOnMoveTrail() && m_Position == m_objMoveTrailLogic->GetStartThrowPos());
}

// Call this while the object is still bound, or HoldTowards leaves it where it is. The flag lasts
// until the next LateTick.
void Obj_Summoned::SetOut(MyInt3 direction) {
    HoldTowards(direction);
    m_IsSettingOut = true;
}

void Obj_Summoned::HoldTowards(MyInt3 direction) {
    const Obj_Character* owner = m_IsOnBind ? GetOwnerObj() : nullptr;
    // A zero direction has no right-hand side to compute and would leave the object without a
    // facing.
    if (!owner || owner->IsDie() || direction == MyInt3::zero)
        return;
    if (IsHeldAhead())
        m_BindOffsetTargetPos = OffsetFrom(*owner, direction);
    // For a direction of (0, 0, 1) this gives (1, 0, 0), so an m_RangeOffsetDis of -2 puts the
    // object 2 to the left.
    const MyInt3 right = MyInt3::Cross(MyInt3::up, direction).Normalize();
    const MyInt3 offset = m_BindOffsetTargetPos + right * m_RangeOffsetDis;
    SetPosition(owner->Position() + offset);
    SetForward(direction);
}

void Obj_Summoned::ReleaseBind(UnsummonType /*uType*/) {
    m_ForceType = ForceType::NEUTRAL;
    m_TeamType = TeamType::INVALID;
    // Runs while the owner's ids are still set, but the side is already neutral by then.
    BreakSkillPrepare();
    SetIsOnSummoned(false);
    m_OwnerObjID = -1;
    m_OwnerTribeGuid = 0;
    m_OwnerTribeObjID = -1;
}

// The distance is kept even while unbound, and HoldTowards applies it later. When bound, the model
// is attached anew so that it shifts along with the logical position.
void Obj_Summoned::SetRangeOffsetDis(MyFactor distance) {
    m_RangeOffsetDis = distance;
    UpdateBindPosition();
    if (m_IsOnBind)
        BindTransToTargetObj(m_OwnerObjID, 0, {distance.single(), m_BindOffsetTargetPos.vec3().y, 0}, {}, 1);
}

void Obj_Summoned::ArrageSummondsShape(MyFactor interval, const std::vector<int32_t>& sumList) {
    const bool isOdd = sumList.size() % 2 == 1;
    int32_t placed = 0;
    for (int32_t id : sumList) {
        Obj_Summoned* summoned = ObjManager::Instance().Find<Obj_Summoned>(id);
        // An id that is not found takes no place, so the next one moves up.
        if (!summoned)
            continue;
        // Outwards from the middle, right and left in turn.
        MyFactor steps(static_cast<float>((placed + (isOdd ? 1 : 2)) / 2));
        // An even count has nobody in the middle, so all move half a step inwards. With interval
        // 2, three objects get 0, -2, 2 and four get 1, -1, 3, -3.
        if (!isOdd)
            steps -= MyFactor::half;
        const int32_t side = placed % 2 == 0 ? 1 : -1;
        summoned->SetRangeOffsetDis(steps * side * interval);
        ++placed;
    }
}

void Obj_Summoned::InitCheckGrass() {
    LateTickGrassView();
}

// A bound object is seen as its owner is: it takes over his grass flags and asks for a new look
// only when the result differs from last turn. An unbound one is shown openly each turn.
void Obj_Summoned::LateTickGrassView() {
    m_bMainPlayerCurCanSee = true;
    const bool isWatched = ObjManager::Instance().MainPlayer() != nullptr;
    if (!m_IsOnBind) {
        if (isWatched)
            SetHide(false);
    } else if (const Obj_Tribe* tribe = GetOwnerTribeObj()) {
        m_bIsHideInGrass = tribe->IsHideInGrass();
        m_bIsImpactEnableVisible = tribe->IsImpactEnableVisible();
        m_bMainPlayerCurCanSee = tribe->MainPlayerCanSeeMe();
        m_bIsCurHide = CheckIsHide();
        if (isWatched && (m_bIsCurHide != m_bIsLastHide || m_bMainPlayerCurCanSee != m_bMainPlayerLastCanSee))
            SetHide(m_bIsCurHide);
    }
    m_bIsLastHide = m_bIsCurHide;
    m_bMainPlayerLastCanSee = m_bMainPlayerCurCanSee;
}

void Obj_Summoned::SetHide(bool bHide) {
    // Hidden and visible can both hold: in grass where the main player can see, the object stays
    // visible but gets a grass material.
    m_bVisible = !bHide || m_bMainPlayerCurCanSee;
    const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    if (m_bVisible && !mainPlayer) {
        LogUtil::ErrorLog("MainPlayer is null");
    } else if (m_bVisible) {
        const bool isHostile = IsHostileTo(*mainPlayer);
        if (bHide && isHostile)
            SetInGrassWithOutlineMaterial(HOSTILE_OUTLINE);
        else if (bHide)
            SetInGrassMaterial();
        else if (isHostile)
            SetOutlineMaterial(HOSTILE_OUTLINE);
        else
            SetNormalMaterial();
    }
    SetVisible(m_bVisible);
}

bool Obj_Summoned::IsHostileTo(const Obj_MainPlayer& mainPlayer) const {
    if (GetSumType() == client::SumType::COIN) // it is anybody's
        return false;
    // In this mode only ownership counts. ReleaseBind sets the guid to 0, so a released object is
    // hostile to a main player whose guid is not 0.
    if (CombatUtil::IsCurrentModePK())
        return m_OwnerTribeGuid != mainPlayer.Guid();
    const ForceType other = mainPlayer.GetForceType();
    switch (m_ForceType) {
    case ForceType::OWN:
    case ForceType::FRIEND:
        return other == ForceType::ENEMY || other == ForceType::NEUTRAL;
    case ForceType::ENEMY:
        // Two ENEMY sides are at peace only within one team.
        return other != ForceType::ENEMY || m_TeamType != mainPlayer.GetTeamType();
    case ForceType::NEUTRAL:
        return true;
    }
    return true;
}

} // namespace client
