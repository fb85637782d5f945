/*
 * Binds a card id and level to their table rows and puts the level's skill and impact on a tribe.
 * Create looks the rows up once; Active and UnActive then use them, and either row may be missing.
 */
#include "battle/objects/tribe/talent_card.h"

#include "battle/objects/tribe/obj_tribe.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/tab_talent_card_level.h"
#include "config/tables/table_manager.h"

namespace client {

TalentCard TalentCard::Create(int32_t tabTalentCardId, int32_t talentCardLv) {
    TalentCard card;
    card.m_TabTalentCardId = tabTalentCardId;
    card.m_TalentCardLv = talentCardLv;
    card.m_TabTalentCard = TableManager::GetTalentCardByID(tabTalentCardId, 0);
    // The level row is found through the card row, so without a card it stays null.
    if (card.m_TabTalentCard)
        card.m_TabTalentCardLevel =
            TableManager::GetTalentCardLevelByID(card.m_TabTalentCard->GetLvAttrbyIndex(talentCardLv), 0);
    return card;
}

bool TalentCard::IsMainWeapon() const {
    return m_TabTalentCard && m_TabTalentCard->SkillIndex == static_cast<int32_t>(SkillIndex::SI_MAIN_WEAPON);
}

TalentSlot TalentCard::GetTalentSlot() const {
    return m_TabTalentCard ? static_cast<TalentSlot>(m_TabTalentCard->TalentSlot) : TalentSlot::INVALID;
}

void TalentCard::UpdateSkillData(Obj_Tribe& tribe, int32_t skillId) const {
    if (m_TabTalentCard)
        tribe.UpdateSkillDataBySkillId(static_cast<SkillIndex>(m_TabTalentCard->SkillIndex), skillId,
                                       m_TabTalentCardId);
}

void TalentCard::Active(Obj_Tribe& tribe) const {
    // Without a level row the slot keeps the skill it has.
    if (!m_TabTalentCardLevel)
        return;
    UpdateSkillData(tribe, m_TabTalentCardLevel->SkillId);
    if (m_TabTalentCardLevel->ImpactId > 0)
        tribe.ReceiveOwnImpact(m_TabTalentCardLevel->ImpactId);
}

void TalentCard::UnActive(Obj_Tribe& tribe) const {
    // The skill is cleared even when the level row is missing; the impact needs that row for its
    // id.
    UpdateSkillData(tribe, -1);
    if (m_TabTalentCardLevel && m_TabTalentCardLevel->ImpactId > 0)
        tribe.StopImpactById(m_TabTalentCardLevel->ImpactId);
}

} // namespace client
