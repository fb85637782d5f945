/*
 * Chooses, starts and paces the clips of a battle object's model, once Init has found its
 * animation player. The wanted pair of stand and run clips is set apart from the current one;
 * Update compares the two, takes over what changed and plays the fitting clip. Skill clips come
 * through PlayInTurn, or earlier through PlayAhead, which lists them until their turn confirms
 * them or patience runs out. Clips are started through PlayAnimation, except that LowerArms runs
 * the drawing clip backwards by itself. A second component keeps a model's first pose and can
 * restore it.
 */
#include "show/objects/anim_component.h"

#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/rows/animation_id.h"
#include "config/tables/tab_animation.h"
#include "config/tables/tab_model.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "show/objects/model_component.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/objects/trans_component.h"

#include <algorithm>
#include <random>

namespace client {

CLIENT_COMPONENT_FIELDS(AnimBehaviour)

namespace {

// Striking, throwing, flinching and drawing back: the legs go on with what they do.
constexpr int32_t STRIKE_TYPE = 3, THROW_TYPE = 4, FLINCH_TYPE = 5;
constexpr int32_t UPPER_BODY_TYPES[] = {STRIKE_TYPE, THROW_TYPE, FLINCH_TYPE, 8};
constexpr float THROWN = 0.13f, STRUCK = 0.26f; // seconds into the clip
constexpr float DRAWN = 0.34f;

// Before its turn a clip is slower, and comes ever nearer to where it waits: a blow where it is drawn back
// the farthest, all else shortly before its end.
constexpr float AHEAD_SPEED = 0.45f;
constexpr float DRAWN_BACK = 0.65f;   // of the time until it leaves the hand
constexpr float NEARLY_OVER = 0.8f;   // of the clip
constexpr float DRAWING_TIME = 0.12f; // seconds

bool IsOfUpperBody(const Tab_Animation& row) {
    return std::ranges::count(UPPER_BODY_TYPES, row.AnimationType) > 0;
}

// When the weapon leaves the hand; 0 for what is no blow.
float BlowTime(const Tab_Animation* row) {
    if (row == nullptr)
        return 0;
    return row->AnimationType == THROW_TYPE ? THROWN : row->AnimationType == STRIKE_TYPE ? STRUCK : 0;
}

// For the eye alone: people of a band don't move in step.
float RandomBetween(float least, float most) {
    // The least value must not be above the most, as the distribution requires.
    static std::minstd_rand s_Random;
    return std::uniform_real_distribution<float>(least, most)(s_Random);
}

} // namespace

void AnimComponent::Init(ObjBehaviour* objBehaviour) {
    m_OwnerObjBehaviour = objBehaviour;
    const ModelComponent* shown = objBehaviour->Get<ModelComponent>();
    Node* model = shown ? shown->ModelTransform() : nullptr;
    if (model == nullptr)
        return;
    m_Animation = model->GetComponent<AnimationPlayer>();
    const ObjType type = objBehaviour->GetObjType();
    if (type == ObjType::OBJ_MERCENARY || type == ObjType::OBJ_SUMMONED || type == ObjType::OBJ_SCENE_ITEM)
        m_AnimBehaviour = model->EnsureComponent<AnimBehaviour>();
    // AnimName keeps each name once it is built, so the prefix has to be there before the first
    // clip plays.
    if (const Tab_Model* row = TableManager::GetModelByID(shown->ShowModelId(), 0))
        m_AnimPrefix = row->AnimPrefix;
    ResetBaseAnimIdGroup();
    m_CurStandAnimId = m_ToStandAnimId;
    m_CurRunAnimId = m_ToRunAnimId;
    if (objBehaviour->IsPreShow())
        PlayAnimation(AnimationId::SUMMONED_STAND, true);
}

const Obj* AnimComponent::OwnerObj() const {
    return m_OwnerObjBehaviour ? m_OwnerObjBehaviour->OwnerObj() : nullptr;
}

// Sets only the wanted pair; it counts from the next RefreshState on, which Update calls when it
// sees the difference.
void AnimComponent::ResetBaseAnimIdGroup() {
    const auto* mercenary = ObjCast<Obj_Mercenary>(OwnerObj());
    const bool isCarrying = mercenary && mercenary->IsOnSummoned();
    if (m_OwnerObjBehaviour->GetObjType() == ObjType::OBJ_SUMMONED)
        SetBaseAnimIdGroup(AnimationId::SUMMONED_STAND, AnimationId::SUMMONED_RUN);
    else if (isCarrying && mercenary->IsOnValidTribeCtrledState())
        SetBaseAnimIdGroup(AnimationId::CARRYING_STAND, AnimationId::CARRYING_RUN);
    else if (!isCarrying || !mercenary->IsOnValidSkillState()) // a skill keeps the pair that it found
        SetBaseAnimIdGroup(AnimationId::STAND, AnimationId::RUN);
}

void AnimComponent::SetBaseAnimIdGroup(int32_t standAnimId, int32_t runAnimId) {
    m_ToStandAnimId = standAnimId;
    m_ToRunAnimId = runAnimId;
}

// ---- each frame

bool AnimComponent::IsAnimMoving() const {
    // A summoned unit goes by its owner, so that what is carried and who carries it change between
    // standing and running together. Without an owner it goes by itself.
    const Obj* object = OwnerObj();
    if (const auto* summoned = ObjCast<Obj_Summoned>(object)) {
        if (const Obj_Character* owner = summoned->GetOwnerObj())
            object = owner; // who carries it
    }
    const auto* mercenary = ObjCast<Obj_Mercenary>(object);
    const Obj_Tribe* tribe =
        mercenary && mercenary->IsOnValidTribeCtrledState() ? mercenary->OwnerPlayer() : nullptr;
    const bool isOwn = tribe && tribe->GetObjType() == ObjType::OBJ_MAIN_PLAYER; // and may set out ahead
    return object != nullptr && (object->IsMoving() || (isOwn && TransComponent::IsShownMoving(*tribe)));
}

// Takes over all that is wanted as current, after which UpdateMove sees no change until one of
// these differs again.
void AnimComponent::RefreshState() {
    m_IsAnimMoving = IsAnimMoving();
    m_CurRunAnimId = m_ToRunAnimId;
    m_CurStandAnimId = m_ToStandAnimId;
    m_CurAnimCtrl = m_NextAnimCtrl;
}

void AnimComponent::Update() {
    if (!m_bIsVisible || OwnerObj() == nullptr)
        return;
    UpdateMove();
    UpdateAhead(); // which sets its clip's speed last
}

void AnimComponent::UpdateMove() {
    // The exchange stands first so that the flag is used up whatever the rest says. The last
    // condition brings the body back to standing or running after a clip that plays once, unless
    // something else has control of the clips.
    const bool isChanged = std::exchange(m_IsFirstUpdate, false) || IsAnimMoving() != m_IsAnimMoving ||
                           m_CurRunAnimId != m_ToRunAnimId || m_CurStandAnimId != m_ToStandAnimId ||
                           m_CurAnimCtrl != m_NextAnimCtrl || (m_CurAnimCtrl == 0 && HasClipEnded());
    if (!isChanged)
        return;
    // To be read before RefreshState overwrites the pair.
    const bool wasCarrying = m_CurStandAnimId == AnimationId::CARRYING_STAND;
    RefreshState();
    const AnimationState* drawn = wasCarrying ? StateOf(AnimationId::DRAW) : nullptr;
    if (drawn && drawn->IsPlaying() && m_CurStandAnimId != AnimationId::CARRYING_STAND)
        LowerArms(); // what he was about to throw is gone
    // A clip of the whole body that was begun ahead must not be replaced by standing or running.
    // The new state is taken over already, so EndAhead can still play the right one later.
    const bool isWholeBodyAhead = std::ranges::any_of(m_AheadClips, [](const AheadClip& clip) {
        const Tab_Animation* row = TableManager::GetAnimationByID(clip.AnimationId, 0);
        return row && !IsOfUpperBody(*row);
    });
    if (m_CurAnimCtrl == 0 && !isWholeBodyAhead)
        PlayMove();
}

void AnimComponent::PlayMove() {
    PlayAnimation(m_IsAnimMoving ? m_CurRunAnimId : m_CurStandAnimId, false);
}

void AnimComponent::SetVisible(bool bVisible) {
    // A model shown in advance goes back to its first pose when hidden, so that it doesn't come
    // back in the middle of a movement.
    if (!bVisible && m_OwnerObjBehaviour && m_OwnerObjBehaviour->IsPreShow() && m_AnimBehaviour)
        m_AnimBehaviour->ResetAnimInfos();
    m_bIsVisible = bVisible;
}

// ---- clips

const Tab_Animation* AnimComponent::CurRow() const {
    return TableManager::GetAnimationByID(m_CurAnimId, 0);
}

// Nothing lies below it that would go on.
bool AnimComponent::HasClipEnded() const {
    const Tab_Animation* row = CurRow();
    return row && row->WrapMode == static_cast<int32_t>(WrapMode::ONCE) && m_Animation &&
           !m_Animation->IsPlaying();
}

void AnimComponent::PlayAnimation(int32_t animationId, bool updateState) {
    if (m_IsPause)
        return;
    // A factor from SetAnimSpeedWithParam holds only until the next clip is asked for.
    m_BaseSpeedParam = 1;
    if (updateState)
        RefreshState();
    const auto* summoned = ObjCast<Obj_Summoned>(OwnerObj());
    // A bound unit stands or runs, whatever clip was asked for, as long as nothing else has
    // control.
    if (summoned && summoned->IsOnBind() && m_CurAnimCtrl == 0)
        animationId = m_IsAnimMoving ? m_ToRunAnimId : m_ToStandAnimId;
    // The clip that has played so far gets its plain speed back, even if the new one is refused
    // below.
    CalculateAndSetAnimSpeed();
    if (!CanChangeAnim(animationId))
        return;
    m_CurAnimId = animationId;
    if (const Tab_Animation* row = CurRow()) {
        SetAnimSpeed(*row);
        Start(*row);
    }
}

bool AnimComponent::CanChangeAnim(int32_t animationId) const {
    const Tab_Animation* next = TableManager::GetAnimationByID(animationId, 0);
    const Tab_Animation* current = CurRow();
    if (next == nullptr || m_IsPause)
        return false;
    // Asks by the name under which the current clip was started; a type that has no name yet has
    // never played.
    const auto known = current ? m_AnimationDic.find(current->AnimationType) : m_AnimationDic.end();
    const bool isPlaying =
        !m_Animation || (known != m_AnimationDic.end() && m_Animation->IsPlaying(known->second));
    // A blow starts anew, also while the last one still shows.
    return current == nullptr || !isPlaying || current->Id != next->Id ||
           next->WrapMode == static_cast<int32_t>(WrapMode::ONCE);
}

const std::string& AnimComponent::AnimName(const Tab_Animation& row) {
    // Kept by type, not by row: rows of the same type share the name that was built for the first
    // of them.
    const auto [name, isNew] = m_AnimationDic.try_emplace(row.AnimationType);
    if (isNew)
        name->second = m_AnimPrefix + row.AnimationName;
    return name->second;
}

void AnimComponent::Start(const Tab_Animation& row) {
    AnimationState* state = m_Animation && m_bIsVisible ? m_Animation->State(AnimName(row)) : nullptr;
    if (state == nullptr)
        return;
    state->m_WrapMode = static_cast<WrapMode>(row.WrapMode);
    // The upper body's clips lie on a layer of their own, so the stand or run clip goes on below
    // them.
    state->m_Layer = IsOfUpperBody(row) ? 1 : 0;
    state->m_Time = row.IsRandomOffset ? RandomBetween(row.RandomMinValue, row.RandomMaxValue) : 0;
    if (row.AnimationType == FLINCH_TYPE)
        m_OwnerObjBehaviour->ShowStruck();
    // The table's 200 becomes a fade of 0.2.
    m_Animation->CrossFade(AnimName(row), static_cast<float>(row.CrossFadeTime) * 0.001f);
}

AnimationState* AnimComponent::StateOf(int32_t animationId) {
    const Tab_Animation* row = TableManager::GetAnimationByID(animationId, 0);
    return row && m_Animation ? m_Animation->State(AnimName(*row)) : nullptr;
}

// ---- before the turn

void AnimComponent::PlayInTurn(int32_t animationId) {
    const auto ahead = std::ranges::find(m_AheadClips, animationId, &AheadClip::AnimationId);
    const bool isBegun = ahead != m_AheadClips.end();
    // The model is already showing a later clip. With a draw and a throw ahead, the draw's turn
    // only takes the draw off the list, and the throw goes on undisturbed.
    if (isBegun && ahead + 1 != m_AheadClips.end()) { // and more than that
        m_AheadClips.erase(m_AheadClips.begin(), ahead + 1);
        return;
    }
    if (animationId == AnimationId::DRAW && IsBlowAhead()) // drawn farther, while the player has let go
        return;
    m_AheadClips.clear();
    // The iterator is no longer valid after the clearing, hence the flag.
    const AnimationState* begun = isBegun ? StateOf(animationId) : nullptr;
    if (begun && begun->IsPlaying()) {
        RefreshState();
        // The clip goes on from where it waits instead of starting again; a time of 0 tells
        // PaceAhead that its turn has come.
        m_TurnTime = 0;
    } else {
        // Without this, PaceAhead would go on setting the speed of the clip that was begun before.
        m_PacedAnimId = -1;
        PlayAnimation(animationId, true);
    }
    // Counted from the turn, not from the clip's start. PaceAhead brings a clip that was begun
    // ahead to the same moment in the same time, so hand and weapon agree.
    if (const float seconds = BlowTime(TableManager::GetAnimationByID(animationId, 0)); seconds > 0)
        m_OwnerObjBehaviour->LetFly(seconds);
}

void AnimComponent::PlayAhead(int32_t animationId) {
    if (animationId < 0)
        return EndAhead();
    if (IsAhead(animationId)) // a second tap
        return;
    PlayAnimation(animationId, true);
    m_AheadClips.push_back({animationId});
    // Only the latest clip is paced, though several may still wait for their turn. The time below
    // 0 means that its own hasn't come.
    m_PacedAnimId = animationId;
    m_TurnTime = -1;
}

bool AnimComponent::IsAhead(int32_t animationId) const {
    return std::ranges::count(m_AheadClips, animationId, &AheadClip::AnimationId) > 0;
}

bool AnimComponent::IsBlowAhead() const {
    return std::ranges::any_of(m_AheadClips, [](const AheadClip& clip) {
        return BlowTime(TableManager::GetAnimationByID(clip.AnimationId, 0)) > 0;
    });
}

void AnimComponent::UpdateAhead() {
    for (AheadClip& clip : m_AheadClips)
        clip.Time += Clock::DeltaTime();
    // New clips are added at the end, so the first has waited the longest. If its turn hasn't come
    // by now, those after it are given up as well.
    if (!m_AheadClips.empty() && m_AheadClips.front().Time > BandLead::PATIENCE)
        EndAhead();
    if (m_PacedAnimId >= 0 && !m_IsPause)
        PaceAhead();
}

// From its turn on it catches up: a blow until the weapon leaves the hand, all else until its end.
void AnimComponent::PaceAhead() {
    const Tab_Animation* row = TableManager::GetAnimationByID(m_PacedAnimId, 0);
    AnimationState* state = StateOf(m_PacedAnimId);
    // A row is sure to exist once there is a state, as StateOf needs it to find one. Clips that
    // repeat have no end to wait for, and drawing back runs at its own speed.
    if (state == nullptr || !state->IsPlaying() || row->WrapMode != static_cast<int32_t>(WrapMode::ONCE) ||
        m_PacedAnimId == AnimationId::DRAW) {
        m_PacedAnimId = -1;
        return;
    }
    const float blowTime = BlowTime(row);
    if (m_TurnTime < 0) {
        // A throw waits at 0.13 * 0.65, about 0.085 seconds into its clip; a whole-body clip of 1
        // second waits at 0.8.
        const float wait = blowTime > 0 ? blowTime * DRAWN_BACK : state->Length() * NEARLY_OVER;
        // The way that is left, spread over the drawing time, so the clip slows down as it comes
        // nearer. The throw sets out at about 0.7 and has almost stopped when it gets there; past
        // that point it stands still rather than running back.
        const float speed = std::max(wait - state->m_Time, 0.0f) / DRAWING_TIME;
        state->m_Speed = blowTime > 0 ? speed : std::min(speed, AHEAD_SPEED);
        return;
    }
    const float end = blowTime > 0 ? blowTime : state->Length();
    // Time left on the clock, while the clip itself may be well ahead of it. A clip of 1 second
    // that waited at 0.8 has a whole second for its last 0.2 and runs at a speed of 0.2.
    const float left = end - m_TurnTime, seconds = Clock::DeltaTime();
    m_TurnTime += seconds;
    // The last frame is left out, which also keeps the division below away from 0.
    if (left > seconds) {
        // The share rises from 0 to 1, and the ease with it: 0.5 gives 0.67. Half of the time then
        // covers about a quarter of the way instead of half, and as each frame reckons anew with
        // what is left, the blow still arrives on time.
        const float share = m_TurnTime / end,
                    ease = blowTime > 0 ? 2 * share / (1 + share) : 1; // out of the pause
        state->m_Speed = (end - state->m_Time) / left * ease;
    } else {
        // From here the clip follows through at the table's speed.
        state->m_Speed = row->BaseSpeed;
        m_PacedAnimId = -1;
    }
}

void AnimComponent::EndAhead() {
    if (m_AheadClips.empty())
        return;
    // To be read before the list is cleared. The last clip is the one that shows, so it decides
    // how the body comes back.
    const Tab_Animation* row = TableManager::GetAnimationByID(m_AheadClips.back().AnimationId, 0);
    m_AheadClips.clear();
    m_PacedAnimId = -1;
    if (row && IsOfUpperBody(*row))
        LowerArms();
    else
        PlayMove();
}

// The way they were drawn back.
void AnimComponent::LowerArms() {
    constexpr float LOWERING_TIME = 0.2f, FADING_TIME = 0.06f;
    AnimationState* drawn = StateOf(AnimationId::DRAW);
    if (drawn == nullptr)
        return;
    // From the full draw, or from as far as he had got. At a speed of -0.34 / 0.2 = -1.7 a full
    // draw is lowered in 0.2 seconds, half a draw in 0.1.
    drawn->m_Time = drawn->IsPlaying() ? std::min(drawn->m_Time, DRAWN) : DRAWN;
    drawn->m_Speed = -DRAWN / LOWERING_TIME;
    m_Animation->CrossFade(drawn->Name(), FADING_TIME);
    // PlayAnimation first resets the speed of the current clip. If that were still the drawing
    // clip, it would run forwards again, so the one for the legs is named instead.
    m_CurAnimId = m_IsAnimMoving ? m_CurRunAnimId : m_CurStandAnimId;
}

// ---- speed

void AnimComponent::SetAnimSpeed(const Tab_Animation& row) {
    float speed = row.BaseSpeed * m_BaseSpeedParam;
    const auto* mercenary = ObjCast<Obj_Mercenary>(OwnerObj());
    // Legs keep step with the ground: with a base of 4 and a present speed of 6 the clip runs 1.5
    // times as fast. Only rows that ask for it are scaled, and only for a living tribe.
    const Obj_Tribe* tribe = mercenary && row.IsSpeedScale ? mercenary->OwnerPlayer() : nullptr;
    if (tribe != nullptr && !tribe->IsDie()) {
        const MyFactor base = tribe->GetAttrValue(AttrType::SPEEDBASE, AttrDataType::BASE).FactorValue();
        if (base > MyFactor::zero)
            speed *= (tribe->GetAttrMoveSpeed() / base).single();
        else
            LogUtil::ErrorLog(
                "TribeChangeAnimSpeed error, tribe {0} SPEEDBASE Attr {1} is invalid   is die {2}",
                tribe->ObjID(), base.single(), tribe->IsDie());
    }
    if (AnimationState* state = m_Animation ? m_Animation->State(AnimName(row)) : nullptr)
        state->m_Speed = speed;
}

void AnimComponent::CalculateAndSetAnimSpeed() {
    if (const Tab_Animation* row = CurRow())
        SetAnimSpeed(*row);
}

void AnimComponent::SetAnimSpeedWithParam(float speedParam) {
    // A factor of 0 means paused, and a new one must not set the clip going again before
    // PlayAnimByResetSpeed does.
    if (CurRow() == nullptr || m_BaseSpeedParam <= 0)
        return;
    m_BaseSpeedParam = speedParam;
    CalculateAndSetAnimSpeed();
}

void AnimComponent::PauseAnim() {
    // A second pause would otherwise keep 0 as the factor to return to, and the clip would never
    // go on.
    if (CurRow() == nullptr || m_BaseSpeedParam <= 0)
        return;
    m_IsPause = true;
    m_LastSpeedParam = std::exchange(m_BaseSpeedParam, 0);
    CalculateAndSetAnimSpeed();
}

void AnimComponent::PlayAnimByResetSpeed() {
    if (CurRow() == nullptr)
        return;
    m_IsPause = false;
    // The kept factor is used once and leaves 1 behind, so resuming twice gives the plain speed.
    m_BaseSpeedParam = std::exchange(m_LastSpeedParam, 1);
    CalculateAndSetAnimSpeed();
}

// ---- the first pose

void AnimBehaviour::Awake() {
    // The function is handed to itself because a lambda has no name to call itself by. It keeps
    // everything below the node, at any depth, but not the node itself.
    const auto keep = [this](const auto& self, Node* node) -> void {
        for (Node* child : node->Children()) {
            m_AnimCacheList.push_back({child, child->LocalPosition(), child->LocalRotation()});
            self(self, child);
        }
    };
    keep(keep, GetNode());
}

void AnimBehaviour::ResetAnimInfos() {
    for (const AnimCacheData& data : m_AnimCacheList) {
        // Parts that have gone since are left out. Scale isn't kept, so the present one stays.
        if (data.Trans)
            data.Trans->SetLocalPlace(data.Position, data.Rotation, data.Trans->LocalScale());
    }
}

} // namespace client
