/*
 * Declares the one object through which the game reports its analytics events. The overrides are
 * reached through StatisticsHost, so code that knows just that interface can report as well; the
 * other methods need this class itself. Callers get the object from Instance.
 */
#pragma once

#include "app/platform/platform.h"
#include "core/singleton.h"
#include "lobby/statistics_host.h"

namespace client {

// Tells the platform's analytics what players do. No report ever fails its caller. ErrorLog may be called on
// any thread.
class StatisticalManager : public StatisticsHost {
public:
    static StatisticalManager& Instance() { return *Singleton<StatisticalManager>::GetInstance(); }

    // Milestones of a player's first steps.
    enum class StatisticalLevel : int32_t {
        // The numbers simply run on from 1001. The digit in a name is not part of its value:
        // MatchScene5 is 1004 and MatchScene10 is 1005.
        CreateUser = 1001,
        GuideScene = 1002,
        MatchScene1 = 1003,
        MatchScene5 = 1004,
        MatchScene10 = 1005
    };

    void Start();
    // Static, so an error can be reported without asking for the instance first.
    static void ErrorLog(const std::string& msg);
    void ProfileSignIn(const std::string& uid) override;
    void ProfileSignOff();
    void SetUserLevel(int32_t lv) override;

    void StartBattle(int32_t battleId) override;
    void FaildBattle(int32_t battleId);
    void FinishedBattle(int32_t battleId) override;
    void BattleOver(int32_t rank, int32_t battleType, uint32_t battleTime); // milliseconds
    void CompleteMission(int32_t missionId) override;

    void GetNewTribe(int32_t tribeId, bool isBuy, int32_t priceType, int32_t price);
    void BuyTribe(int32_t tribeId, int32_t price);
    void BuyBox(int32_t itemId, int32_t count, int32_t priceType, int32_t price);
    void BuyItem(const std::string& itemId, int32_t count, int32_t price);
    // Takes item ids with their counts, but reports the ids alone, nine at most.
    void OpenBox(const OrderedMap<int32_t, int32_t>& result) override;
    void NewCard(int32_t cardId);
    void MakeCard(int32_t cardId, int32_t count);
    void LevelUpCard(int32_t cardId, int32_t cardLevel);

    void Bonus(int32_t count, int32_t source) override; // diamonds
    void Bonus(const std::string& itemId, int32_t count, int32_t price, int32_t source) override;
    void Use(const std::string& itemId, int32_t count, int32_t price) override;
};

} // namespace client
