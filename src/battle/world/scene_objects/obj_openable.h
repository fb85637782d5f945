#pragma once

#include "battle/world/scene_objects/obj_trigger.h"
#include "core/define/point_type.h"

namespace client {

struct OpenableState {
    OrderedMap<int32_t, uint32_t> m_tribeDict; // who stands in the circle, and since when in battle time
    int32_t m_nOpeningTribeObjId = -1;
    int32_t m_nLastOpeningTribeObjId = -1; // when progress was last looked at
    int32_t m_nDelayTime = 0;              // until it can be opened; milliseconds, as are the next two
    int32_t m_nOpenTime = 0;
    int32_t m_nCurOpenTime = 0;
    MyFactor m_fOpenRadius = MyFactor::zero; // world units

    STATE_MEMBERS(m_tribeDict, m_nOpeningTribeObjId, m_nLastOpeningTribeObjId, m_nDelayTime, m_nOpenTime,
                  m_nCurOpenTime, m_fOpenRadius)
};

struct OpenableView {
    InteractiveType m_OpenType = InteractiveType::AT_NONE; // what the opener is to the local player
    float m_fProgressHeight = 0;                           // of the bar that shows it
    bool m_bIsPlayedGroundEffect = false;
};

// What a tribe opens by standing in its circle for some time. Who came first opens; others there can hold the
// progress up.
class Obj_Openable : public Pooled<OpenableView, Pooled<OpenableState, Obj_Trigger>> {
public:
    void ReadState(StateReader& reader) const override;

    int32_t OpeningTribeObjId() const { return m_nOpeningTribeObjId; } // -1 for none
    InteractiveType OpenType() const { return m_OpenType; }
    MyFactor OpenRadius() const { return m_fOpenRadius; }
    float ProgressHeight() const { return m_fProgressHeight; }
    float GetProgress() const; // from 0 to 1
    virtual bool CanShowOpenProgress() const { return m_nDelayTime < 1; }

    void ResetProgress() { m_nCurOpenTime = 0; }
    void StopProgressOf(int32_t tribeObjId) { // it was hit
        if (m_nOpeningTribeObjId == tribeObjId)
            ResetProgress();
    }

    // A tribe in the circle that isn't of this team, or -1; in a battle of each against all, any tribe.
    int32_t GetOtherTeamEnemy(TeamType teamType, int32_t ignoreObjId, bool isOnlySelectRealPlayer) const;

protected:
    virtual bool CheckCanAddTime() const { return IsUndisputed(); }
    virtual void OnOpened(Obj_Tribe& tribe) = 0; // may release the object

    Obj_Tribe* Opener() const; // none once it has fallen, though it is forgotten only by the next search
    bool IsUndisputed() const; // whether there is an opener and nobody in the circle is against it
    void FindTribesInCircle();
    void TickOpenTime(uint32_t uDeltaTimeMS);
    virtual void ShowOpenRange() = 0; // once, when it can be opened

private:
    void TickProgress(uint32_t uDeltaTimeMS);
    void ForgetWhoLeft();

    std::vector<int32_t> m_FrameEnterTribeList; // of the running search, as is the next
    std::vector<int32_t> m_ReadyToRemoveTribeList;
};

} // namespace client
