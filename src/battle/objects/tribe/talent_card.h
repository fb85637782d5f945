#pragma once

#include "battle/battle_types.h"
#include "battle/state.h"
#include "core/define/obj_type.h"

namespace client {

struct Tab_TalentCard;
struct Tab_TalentCardLevel;

// A weapon in a tribe's hands, or that it could take. An empty one stands for an empty slot.
class TalentCard {
public:
    TalentCard() = default;
    static TalentCard Create(int32_t tabTalentCardId, int32_t talentCardLv);

    bool IsValid() const { return m_TabTalentCardId > 0; }
    bool IsMainWeapon() const;
    int32_t TabTalentCardId() const { return m_TabTalentCardId; }
    const Tab_TalentCard* TabTalentCard() const { return m_TabTalentCard; } // may be none, as may the level's
    int32_t TalentCardLv() const { return m_TalentCardLv; }                 // from 0
    TalentSlot GetTalentSlot() const;                                       // INVALID without a row

    // The level's skill and impact on the tribe that holds the card.
    void Active(Obj_Tribe& tribe) const;
    void UnActive(Obj_Tribe& tribe) const;

    STATE_MEMBERS_BUT_SOME(m_TabTalentCardId, m_TalentCardLv)

private:
    void UpdateSkillData(Obj_Tribe& tribe, int32_t skillId) const;

    int32_t m_TabTalentCardId = 0;
    int32_t m_TalentCardLv = 0;
    const Tab_TalentCard* m_TabTalentCard = nullptr;
    const Tab_TalentCardLevel* m_TabTalentCardLevel = nullptr;
};

} // namespace client
