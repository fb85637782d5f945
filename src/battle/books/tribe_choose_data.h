#pragma once

#include "core/define/team_type.h"
#include "core/ordered_map.h"
#include "core/ref.h"

#include <string>
#include <vector>

namespace client {

namespace CommonMessage {
struct Msg_User;
}

// What a player brings along, and is known by.
struct PlayerProfile {
    std::vector<int32_t> Clothes; // models of head, body, hands and legs
    int32_t CampsiteConfigId = -1;
    int32_t DodgeSkillId = -1;
    int32_t TauntId = -1;
    int32_t AIRuleId = -1;
    int32_t IconType = 0;
    int32_t IconId = -1;
    std::string SocialIconUrl;
    int32_t IconBgId = 0;
    bool IsExpDoubled = false; // as far as the local player has heard
};

// Who takes part in the battle with one tribe. Ids are -1 for none, and then the roster's preparation
// chooses.
struct TribeChooseData : PlayerProfile, Referable {
    uint64_t Guid = 0; // 0 until the tribe is made, where nobody gave one
    int32_t ObjId = -1;
    int32_t TribeBaseID = -1;
    int32_t ScenePointBornID = -1;
    client::TeamType TeamType = client::TeamType::INVALID;
    client::TeamColor TeamColor = client::TeamColor::MAX;
    std::string PlayerName; // of bots offline, each client chooses it
    int32_t BornMaxMerCount = -1;
    int32_t BornCurMerCount = -1;
    bool IsAI = false;
    OrderedMap<int32_t, int32_t> TalentInfo;        // levels by talent card
    OrderedMap<int32_t, int32_t> CommunicationInfo; // cards by slot
    int32_t Level = 0;
    bool IsMale = true;
    int32_t BornImpactId = -1;
    bool IsInited = false;                                    // prepared
    bool IsAddedEvent = false;                                // the battle's events will make the tribe
    client::ForceType ForceType = client::ForceType::NEUTRAL; // to the local player

    int32_t ForceTypeInt() const { return static_cast<int32_t>(ForceType); }
    int32_t GetPlayerMainWeaponTalentId() const;                   // -1 for none
    void GetEmotionIdList(std::vector<int32_t>& emotionIds) const; // adds each once, to be loaded ahead
};

// One whom the battle server announces.
struct UserReadyChooseData : TribeChooseData {
    bool IsMainPlayer = false;

    void CopyFrom(const CommonMessage::Msg_User& userInfo, bool bIsMainPlayer);
};

} // namespace client
