#pragma once

#include "core/define/turn_time.h"
#include "local_server/battles/battle_results.h"
#include "local_server/battles/battle_voices.h"

#include <chrono>
#include <optional>
#include <set>
#include <utility>

namespace client {

// One online battle. It gathers into turns what its players do and hands them to everybody; the clients
// compute the battle and tell its results.
class BattleRoom {
public:
    struct Info {
        int32_t battleId = 0; // a row of CopyScene
        int32_t roomId = 0;
        int32_t seed = 0;
        BattleResults::Rules rules;
        std::vector<CommonMessage::Msg_User> users; // those who aren't bots have keys of their own
        std::chrono::milliseconds turnTime{TURN_TIME};
        uint32_t turnCount = 0;                       // no more than that
        std::chrono::milliseconds longest{3600000};   // of battles; clients end it then
        std::chrono::milliseconds loadingTime{40000}; // whoever needs longer comes later
    };

    BattleRoom(BattlePort& port, Info info);

    // False unless the key belongs to somebody here. His client may be here already: its newer line stays.
    bool Admit(ENetPeer* peer, uint32_t authKey, std::chrono::nanoseconds connectedAt);
    // False when that client isn't here.
    bool Answer(ENetPeer* from, const AnyMessage& message);
    bool AnswerVoice(ENetPeer* from, std::string_view packet); // the same
    void OnLoss(ENetPeer* peer);
    // Gives the client that it leaves behind, if any.
    ENetPeer* ChangeKey(uint64_t guid, uint32_t authKey);
    bool IsFormerKey(uint32_t authKey) const { return m_FormerKeys.contains(authKey); }
    void Run();

    const Info& GetInfo() const { return m_Info; }
    const CommonMessage::Msg_User* Find(uint64_t guid) const; // a person who hasn't left
    std::vector<uint64_t> People() const;                     // who haven't
    std::set<uint64_t> MatesOf(uint64_t guid) const;          // people, also who have
    void Leave(uint64_t guid);                                // he may still look on
    BattleResults& Results() { return m_Results; }
    const BattleResults& Results() const { return m_Results; }
    // How he has done so far, for one who doesn't wait for his result.
    BattleResults::Records StandingOf(uint64_t guid) const;
    // Who has a result and doesn't ask for it: clients only do when they are the last of their team to fall.
    std::vector<uint64_t> Unasked() const;
    void OnSignIn(uint64_t guid); // his client may ask, and first tells his last deeds
    // Who waits for his result, which has become known since the last call.
    std::vector<uint64_t> TakeDecided() { return std::exchange(m_Decided, {}); }
    bool HasFought(uint64_t guid) const; // else he never found his way here
    void OnDoubleExp(uint64_t guid);     // who fight beside him hear it
    bool IsOver() const;                 // nobody will come back
    void SendAllAway();
    uint32_t TurnCount() const { return static_cast<uint32_t>(m_Turns.size()); }

private:
    enum class Step { AWAY, LOADING, LOADED, ENTERED, FOLLOWING };
    struct Person {
        CommonMessage::Msg_User* user = nullptr;
        ENetPeer* peer = nullptr;
        std::chrono::nanoseconds connectedAt{0};
        Step step = Step::AWAY;
        bool hasEntered = false; // on this connection
        int32_t loadingPercent = 0;
        Allowance toAsk{0.5, 20}; // for what is long; clients ask every five seconds at most
        bool hasFought = false;
        uint32_t receivedBytes = 0;                         // as his line counts them, anew each second
        int32_t silentTurns = 0;                            // since the last ones
        uint32_t turnOfLoss = 0;                            // when his line was lost last
        std::optional<std::chrono::nanoseconds> resultTime; // since when he can ask for it, if there is one
        bool hasLeft = false;
        bool isExpDoubled = false;
    };
    enum class Stage { LOADING, ENTERING, FIGHTING };

    Person* At(const ENetPeer* peer);
    bool HasEverybody(Step step) const;
    template <AMessage M>
    void SendAll(const M& message);
    void SendBattleInfo(const Person& person);
    void SendLoadingPercents();
    bool AreMates(const Person& one, const Person& other) const;
    void TellDoubleExp(const Person& person);
    void OnLoaded(Person& person);
    void OnEntered(Person& person);
    void Begin(Person& person);
    void LetFollow(Person& person, size_t firstTurn);
    void TakeTime(Person& person);
    void OnCommand(const Person& person, ClientBattleCSharpMessage::Msg_Client2Battle_SingleLockStepAction);
    void Report(Person& from, const BattleResults::Records& records);
    void StopSilent();
    void EndTurn();
    void SendTurns(const Person& person, size_t first);

    void OnVoiceLeft(const Person& person);

    BattlePort& m_Port;
    BattleVoices m_Voices;
    Info m_Info;
    BattleResults m_Results{m_Info.users, m_Info.rules};
    std::vector<Person> m_People;
    std::set<uint32_t> m_FormerKeys; // of devices that others have taken the place of
    Stage m_Stage = Stage::LOADING;
    std::chrono::nanoseconds m_StageEnd; // which waits for nobody longer
    std::chrono::nanoseconds m_NextTurn{0};
    std::chrono::nanoseconds m_NextPercents{0}; // so that who waits knows for whom
    std::chrono::nanoseconds m_LastSeen;        // anybody
    const std::chrono::nanoseconds m_End;
    std::vector<ClientBattleCSharpMessage::Msg_LockStepActions> m_Turns;
    std::vector<ClientBattleCSharpMessage::Msg_LockStepAction> m_Commands; // of the turn that goes on
    std::vector<uint64_t> m_Decided;
};

} // namespace client
