/*
 * Reads a player's choices from before the battle: UserReadyChooseData takes them over from the
 * user message, and TribeChooseData answers questions about the chosen cards by looking up their
 * table rows. Cards without a row are passed over.
 */
#include "battle/books/tribe_choose_data.h"

#include "config/tables/tab_communication_card.h"
#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "core/define/obj_type.h"
#include "core/define/tip_type.h"
#include "core/id_generator.h"
#include "core/math/portable_math.h"
#include "protocol/common_messages.h"

namespace client {

// Returns the first chosen card whose row belongs to the main weapon slot, or -1 if there is none.
int32_t TribeChooseData::GetPlayerMainWeaponTalentId() const {
    for (const auto& [cardId, level] : TalentInfo) {
        const Tab_TalentCard* card = TableManager::GetTalentCardByID(cardId, 0);
        if (card && card->TalentSlot == static_cast<int32_t>(TalentSlot::TS_MAINWEAPON))
            return cardId;
    }
    return -1;
}

// Follows each emotion card to its skill, then to the skill's first stage, whose parameter holds
// the emotion's id. Ids are appended, and one already in the caller's list is not added again.
void TribeChooseData::GetEmotionIdList(std::vector<int32_t>& emotionIds) const {
    constexpr int32_t EMOTION_PARAM = 1;
    for (const auto& [slot, cardId] : CommunicationInfo) {
        const Tab_CommunicationCard* card = TableManager::GetCommunicationCardByID(cardId, 0);
        if (!card || card->Type != static_cast<int32_t>(CommunicationCardType::CCT_EMOTION))
            continue;
        const Tab_SkillTribeBase* skill = TableManager::GetSkillTribeBaseByID(card->SkillID, 0);
        // A missing skill also ends as a null stage, so the one check below covers both lookups.
        const Tab_SkillTribeStage* stage =
            skill ? TableManager::GetSkillTribeStageByID(skill->GetSkillExStagebyIndex(0), 0) : nullptr;
        if (!stage)
            continue;
        const int32_t emotionId = PortableMath::RoundToInt(stage->GetParamValuebyIndex(EMOTION_PARAM));
        if (std::find(emotionIds.begin(), emotionIds.end(), emotionId) == emotionIds.end())
            emotionIds.push_back(emotionId);
    }
}

// Of equal cards and of equal slots the first counts.
void UserReadyChooseData::CopyFrom(const CommonMessage::Msg_User& userInfo, bool bIsMainPlayer) {
    *this = {};
    // A user who comes without a Guid gets a generated one, so two copies of such a message need
    // not share it.
    Guid = userInfo.Guid != 0 ? userInfo.Guid : IDGenerator::GenerateGuid();
    ObjId = userInfo.UserId;
    TribeBaseID = userInfo.SkinId;
    PlayerName = userInfo.Nickname;
    TeamType = static_cast<client::TeamType>(userInfo.TeamType);
    IsMainPlayer = bIsMainPlayer;
    IsAI = userInfo.IsAI;
    // Add keeps an entry that is already there, so the maps have to start out empty or old cards
    // would win over new ones.
    for (const CommonMessage::Msg_TalentInfo& talent : userInfo.TalentInfo)
        TalentInfo.Add(talent.CardId, talent.CardLv);
    // For an AI the clothes stay at their default.
    if (!IsAI)
        Clothes = {userInfo.Head, userInfo.Body, userInfo.Hand, userInfo.Leg};
    DodgeSkillId = userInfo.RollId;
    CampsiteConfigId = userInfo.CampId;
    TauntId = userInfo.TauntId;
    IconType = userInfo.IconType;
    IconId = userInfo.IconId;
    SocialIconUrl = userInfo.SocialIconUrl;
    IconBgId = userInfo.IconBgId;
    Level = userInfo.Level;
    for (const CommonMessage::Msg_CommunicationInfo& card : userInfo.CommunicationInfo)
        CommunicationInfo.Add(card.CardIndex, card.CardId);
}

} // namespace client
