/*
 * Tracks which living tribes are in a circle and lets one of them fill an open time.
 * FindTribesInCircle updates m_tribeDict and settles who the opener is; TickOpenTime waits out the
 * delay, has the range shown once and passes on to TickProgress. Both are there for derived
 * classes to call. Progress belongs to one opener: another one starts from zero, while a dispute
 * only holds it where it is.
 */
#include "battle/world/scene_objects/obj_openable.h"

#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_range.h"
#include "core/math/utils_geometry.h"

#include <algorithm>

namespace client {

namespace {

InteractiveType RelationOf(const Obj_Tribe* opener) {
    // No opener is treated like a neutral one and ends in AT_NONE.
    switch (opener ? opener->GetForceType() : ForceType::NEUTRAL) {
    case ForceType::OWN:
        return InteractiveType::AT_SELF;
    case ForceType::FRIEND:
        return InteractiveType::AT_FRIEND;
    case ForceType::ENEMY:
        return InteractiveType::AT_ENEMY;
    default:
        return InteractiveType::AT_NONE;
    }
}

Obj_Tribe* FindTribe(int32_t objId) {
    return ObjManager::Instance().Find<Obj_Tribe>(objId);
}

} // namespace

void Obj_Openable::ReadState(StateReader& reader) const {
    Obj_Trigger::ReadState(reader);
    reader.Read<OpenableState>(*this);
}

float Obj_Openable::GetProgress() const {
    // Also keeps an open time of zero out of the division. 1500 of 2000 gives 0.75; the last tick
    // may overshoot, so 2030 of 2000 is cut to 1.
    if (m_nOpenTime <= 0 || m_nCurOpenTime <= 0)
        return 0;
    return std::min(static_cast<float>(m_nCurOpenTime) / static_cast<float>(m_nOpenTime), 1.0f);
}

int32_t Obj_Openable::GetOtherTeamEnemy(TeamType teamType, int32_t ignoreObjId,
                                        bool isOnlySelectRealPlayer) const {
    const bool isEachAgainstAll = CombatUtil::IsCurrentModePK();
    // Gives the first match met in the map, not the nearest. Ids that no longer lead to a tribe
    // are passed over.
    for (const auto& [objId, enterTime] : m_tribeDict) {
        const Obj_Tribe* tribe = objId == ignoreObjId ? nullptr : FindTribe(objId);
        if (tribe && (isEachAgainstAll || tribe->GetTeamType() != teamType) &&
            !(isOnlySelectRealPlayer && tribe->IsAI()))
            return objId;
    }
    return -1;
}

Obj_Tribe* Obj_Openable::Opener() const {
    Obj_Tribe* tribe = FindTribe(m_nOpeningTribeObjId);
    return tribe && !tribe->IsDie() ? tribe : nullptr;
}

bool Obj_Openable::IsUndisputed() const {
    const Obj_Tribe* opener = Opener();
    // A single entry is the opener itself. With more, each against all means a dispute at once;
    // otherwise team mates may stand by, and only a tribe of another team disputes it.
    return opener && (m_tribeDict.Size() == 1 ||
                      (!CombatUtil::IsCurrentModePK() &&
                       GetOtherTeamEnemy(opener->GetTeamType(), m_nOpeningTribeObjId, false) == -1));
}

void Obj_Openable::FindTribesInCircle() {
    m_FrameEnterTribeList.clear();
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        // The tribe's own radius widens the circle, so touching its edge is enough. A dead tribe
        // is left out of the list and thereby forgotten below.
        if (tribe->IsDie() ||
            !Utils::CalculateIsTargetInCircle(m_Position, tribe->Position(), m_fOpenRadius + tribe->Radius()))
            continue;
        m_FrameEnterTribeList.push_back(tribe->ObjID());
        // Add comes first in the condition, so that newcomers are entered even when there is an
        // opener. Who was there already keeps the old time, and an opener is not displaced by a
        // later arrival.
        if (m_tribeDict.Add(tribe->ObjID(), CombatManager::Instance().GetOpenAccmulatorTickTime()) &&
            m_nOpeningTribeObjId == -1)
            m_nOpeningTribeObjId = tribe->ObjID();
    }
    ForgetWhoLeft();
}

// Who has stood there longest follows an opener that left; a time of 0 counts as none.
void Obj_Openable::ForgetWhoLeft() {
    m_ReadyToRemoveTribeList.clear();
    int32_t nextObjId = -1;
    uint32_t nextTime = 0;
    for (const auto& [objId, enterTime] : m_tribeDict) {
        if (std::find(m_FrameEnterTribeList.begin(), m_FrameEnterTribeList.end(), objId) ==
            m_FrameEnterTribeList.end()) {
            // Only noted here, so that the map doesn't change while it is walked.
            m_ReadyToRemoveTribeList.push_back(objId);
            if (m_nOpeningTribeObjId == objId)
                m_nOpeningTribeObjId = -1;
        } else if (nextTime == 0 || enterTime < nextTime) {
            // Of the times 500 and 300 the 300 wins; of equal times the one met first stays.
            nextObjId = objId;
            nextTime = enterTime;
        }
    }
    if (m_nOpeningTribeObjId == -1)
        m_nOpeningTribeObjId = nextObjId;
    if (m_FrameEnterTribeList.empty())
        m_tribeDict.Clear(); // which also forgets the places in its order
    for (int32_t objId : m_ReadyToRemoveTribeList)
        m_tribeDict.Remove(objId);
}

void Obj_Openable::TickOpenTime(uint32_t uDeltaTimeMS) {
    // The tick that ends the delay adds no progress, and its surplus is dropped: 30 left and a
    // tick of 50 give -20, and opening begins with the next tick.
    if (m_nDelayTime >= 1) {
        m_nDelayTime -= static_cast<int32_t>(uDeltaTimeMS);
        return;
    }
    if (!std::exchange(m_bIsPlayedGroundEffect, true))
        ShowOpenRange();
    TickProgress(uDeltaTimeMS);
}

void Obj_Openable::TickProgress(uint32_t uDeltaTimeMS) {
    // Also true when the opener has left and nobody follows, so the progress is lost then, too.
    if (m_nOpeningTribeObjId != m_nLastOpeningTribeObjId) {
        m_nCurOpenTime = 0;
        m_OpenType = RelationOf(Opener());
    }
    m_nLastOpeningTribeObjId = m_nOpeningTribeObjId;
    // Once full, the time stays full and OnOpened isn't called again until a reset or another
    // opener. In a dispute 1200 of 3000 stays 1200.
    if (m_nCurOpenTime >= m_nOpenTime || !CheckCanAddTime())
        return;
    m_nCurOpenTime += static_cast<int32_t>(uDeltaTimeMS);
    // Opener is dereferenced unchecked, as IsUndisputed has just required a living one; an
    // override of CheckCanAddTime must require it, too. The call stays last because it may release
    // this object.
    if (m_nCurOpenTime >= m_nOpenTime)
        OnOpened(*Opener());
}

} // namespace client
