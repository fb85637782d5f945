/*
 * Builds the battle info that both online test files need: the lockstep test takes only its user
 * list, while the scene tests send the whole message to the client.
 */
#pragma once

#include "protocol/battle_messages.h"

namespace client {

// What a battle server tells of a battle of one team whose first players are human.
inline ClientBattleCSharpMessage::Msg_Battle2Client_RequestBattleInfoResult
OnlineBattleInfo(int32_t copySceneId, int32_t playerId, int32_t playerCount, int32_t humanCount,
                 bool isStarted) {
    using Info = ClientBattleCSharpMessage::Msg_Battle2Client_RequestBattleInfoResult;
    Info info;
    info.ErrorNo = isStarted ? Info::ErrorNoEnum::BATTLE_STARTED : Info::ErrorNoEnum::SUCCESS;
    info.Seed = 7;
    info.PlayerId = playerId;
    info.BattleId = copySceneId;
    for (int32_t i = 1; i <= playerCount; ++i) {
        CommonMessage::Msg_User& user = info.Users.emplace_back();
        user.Guid = 1000 + static_cast<uint64_t>(i);
        user.UserId = i;
        user.IsAI = i > humanCount;
        // Users count from 1, so with 12 players of whom 3 are human, users 1 to 3 wear skins 1 to
        // 3 and users 4 to 12 are AI with skin -1.
        user.SkinId = user.IsAI ? -1 : i;
        user.RollId = user.CampId = user.TauntId = -1;
        user.TeamType = 2;
        user.RankScore = {1000};
        user.Level = 1;
        if (!user.IsAI)
            user.TalentInfo.push_back({{}, 1, 1});
    }
    return info;
}

} // namespace client
