/*
 * Leads one battle through loading, entering and fighting, and while it is fought gathers the
 * players' commands into numbered turns for the clients to run. New lines come in through Admit
 * and messages through Answer; commands wait in m_Commands until Run calls EndTurn, which moves
 * them into m_Turns and sends the new turn to whoever follows. m_Turns is kept whole, so that
 * LetFollow can hand a late or returning client what he lacks. Results come from the clients
 * through Report and wait in m_Decided. Stages and turns go on just when Run is called, so it has
 * to be called often.
 */
#include "local_server/battles/battle_room.h"

#include "core/define/lockstep_cmd_type.h"
#include "core/define/turn_time.h"
#include "core/log_util.h"
#include "local_server/now.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientBattleCSharpMessage;
using CommonMessage::Msg_User;

namespace {

// ENTERING_TIME is how long the loaded wait for others to enter. PATIENCE is how long a room
// without a single connected person is kept for them to come back.
constexpr std::chrono::seconds ENTERING_TIME{10}, PATIENCE{120};
constexpr std::chrono::minutes AFTERWARDS{10}; // for who comes late to his battle's end
constexpr int32_t DOUBLE = 2;                  // of experience
constexpr uint32_t HEARING = 30;               // the turn from which clients show what team mates tell

} // namespace

BattleRoom::BattleRoom(BattlePort& port, Info info)
    : m_Port(port), m_Voices(port), m_Info(std::move(info)), m_StageEnd(Now() + m_Info.loadingTime),
      m_LastSeen(Now()), m_End(Now() + m_Info.longest + AFTERWARDS) {
    // Each Person points into m_Info.users, and m_Results refers to the same vector, so neither
    // that vector nor the room may be moved or resized later. Bots get no Person: nobody waits for
    // them and no key admits them.
    for (Msg_User& user : m_Info.users)
        if (!user.IsAI)
            m_People.emplace_back().user = &user;
}

bool BattleRoom::Admit(ENetPeer* peer, uint32_t authKey, std::chrono::nanoseconds connectedAt) {
    for (Person& person : m_People) {
        if (person.user->AuthKey != authKey)
            continue;
        if (ENetPeer* former = person.peer; former && former != peer) {
            // Of two lines with the same key the one that connected later wins, whatever order
            // their keys arrive in. If the line of second 8 is here already and the key of the
            // line of second 5 comes now, the latter is cut. The answer is still true, since the
            // key belongs here.
            if (connectedAt < person.connectedAt) { // his old line's words come late
                enet_peer_disconnect(peer, 0);
                return true;
            }
            // Has to come before the new peer is set: it finds the person by his old one, stops
            // his tribe and ends his voice. When the old line's loss is reported later, At finds
            // nobody for it, and the new line stays untouched.
            OnLoss(former); // before it was noticed
            enet_peer_disconnect(former, 0);
        }
        person.peer = peer;
        person.connectedAt = connectedAt;
        // A new line means a client that begins anew, so he loads and enters once more even if the
        // others are fighting. Without the reset of hasEntered, OnEntered would ignore him and he
        // would get no turns.
        person.step = Step::LOADING;
        person.loadingPercent = 0;
        person.hasEntered = false;
        return true;
    }
    return false;
}

BattleRoom::Person* BattleRoom::At(const ENetPeer* peer) {
    // The peer may not be null, or it would match the first person who is away. Who has left is
    // still found while his line lasts.
    const auto person = std::ranges::find(m_People, peer, &Person::peer);
    return person == m_People.end() ? nullptr : &*person;
}

void BattleRoom::OnLoss(ENetPeer* peer) {
    if (Person* person = At(peer)) {
        if (m_Voices.OnLoss(peer))
            OnVoiceLeft(*person);
        // He can't steer any more, and what his client said last may be lost with the line.
        if (person->step == Step::FOLLOWING)
            OnCommand(*person, {{}, static_cast<int32_t>(LockstepCmdType::MOVE_STOP), {}});
        // A person has a peer exactly when his step is above AWAY. Code that has checked the step
        // sends to the peer without another look, so both have to change together.
        person->peer = nullptr;
        person->step = Step::AWAY;
        // StandingOf counts his time up to here, not up to the turn the battle has reached since.
        person->turnOfLoss = TurnCount();
    }
}

ENetPeer* BattleRoom::ChangeKey(uint64_t guid, uint32_t authKey) {
    const auto person = std::ranges::find(m_People, guid, [](const Person& each) { return each.user->Guid; });
    if (person == m_People.end())
        return nullptr;
    // The replaced key is remembered, so that a device which still shows it can be told from a
    // stranger. The former line is taken from its person but not cut; that is up to the caller.
    m_FormerKeys.insert(std::exchange(person->user->AuthKey, authKey));
    ENetPeer* const former = person->peer;
    if (former)
        OnLoss(former);
    return former;
}

const Msg_User* BattleRoom::Find(uint64_t guid) const {
    for (const Person& person : m_People)
        if (person.user->Guid == guid && !person.hasLeft)
            return person.user;
    return nullptr;
}

std::vector<uint64_t> BattleRoom::People() const {
    std::vector<uint64_t> guids;
    for (const Person& person : m_People)
        if (!person.hasLeft)
            guids.push_back(person.user->Guid);
    return guids;
}

std::set<uint64_t> BattleRoom::MatesOf(uint64_t guid) const {
    std::set<uint64_t> mates;
    // The guid has to be one of this battle's users, since own is used without a check. Bots of
    // his team aren't among the mates, and without teams the set stays empty.
    const auto own = std::ranges::find(m_Info.users, guid, &Msg_User::Guid);
    for (const Person& person : m_People)
        if (m_Info.rules.isTeamBattle && person.user != &*own && person.user->TeamType == own->TeamType)
            mates.insert(person.user->Guid);
    return mates;
}

void BattleRoom::Leave(uint64_t guid) {
    // Once set, the flag stays. From then on no stage waits for him and Find doesn't give him, but
    // his line goes on getting turns.
    for (Person& person : m_People)
        person.hasLeft |= person.user->Guid == guid;
}

bool BattleRoom::Answer(ENetPeer* from, const AnyMessage& message) {
    // False sends the caller on to the next room. Once the person is found the answer is true,
    // even for a message that none of the branches knows.
    Person* person = At(from);
    if (!person)
        return false;
    if (message.As<Msg_Client2Battle_RequestBattleInfo>()) {
        TakeTime(*person);
        SendBattleInfo(*person);
    } else if (const auto* loading = message.As<Msg_Client2Battle_LoadingPercent>()) {
        const int32_t percent = std::min(loading->LoadingPercent, 100);
        // The percentage never falls, and the others hear of it just when it rises. With 40 known,
        // a 30 leaves 40 and sends nothing; a 55 is stored and sent.
        if (std::exchange(person->loadingPercent, std::max(person->loadingPercent, percent)) < percent)
            SendLoadingPercents();
    } else if (message.As<Msg_Client2Battle_LoadingFinish>()) {
        OnLoaded(*person);
    } else if (message.As<Msg_Client2Battle_ClientEnter>()) {
        OnEntered(*person);
    } else if (const auto* command = message.As<Msg_Client2Battle_SingleLockStepAction>()) {
        OnCommand(*person, *command);
    } else if (const auto* back = message.As<Msg_Client2Battle_ReconnectLockstep>()) {
        // Paid for before anything is sent, as the answer may be the whole battle. Who names turn
        // 57 gets those from 58 on; who names 0 gets all from 0.
        TakeTime(*person);
        // Whoever has only the first turn can't be told from one who has none.
        LetFollow(*person, back->CurReceiveTurnId == 0 ? 0 : size_t{back->CurReceiveTurnId} + 1);
    } else if (const auto* out = message.As<Msg_Client2Battle_CombatEliminated>()) {
        Report(*person, out->PlayerCombatInfoList);
    } else if (const auto* over = message.As<Msg_Client2Battle_CombatOver>()) {
        Report(*person, over->PlayerCombatInfoList);
    }
    return true;
}

bool BattleRoom::AnswerVoice(ENetPeer* from, std::string_view packet) {
    const Person* person = At(from);
    if (!person)
        return false;
    // Without teams everybody has -1 for a team.
    const int32_t team = m_Info.rules.isTeamBattle ? person->user->TeamType : -1;
    if (!m_Voices.Answer(from, {person->user->UserId, team}, packet))
        OnVoiceLeft(*person);
    return true;
}

void BattleRoom::OnVoiceLeft(const Person& person) {
    SendAll(Msg_Battle2Client_QuitVoiceRoomNotify{{},
                                                  Msg_Battle2Client_QuitVoiceRoomNotify::ErrorNoEnum::SUCCESS,
                                                  person.user->UserId,
                                                  person.user->Guid});
}

template <AMessage M>
void BattleRoom::SendAll(const M& message) {
    for (const Person& person : m_People)
        if (person.peer)
            m_Port.Send(person.peer, message);
}

void BattleRoom::SendBattleInfo(const Person& person) {
    using Info = Msg_Battle2Client_RequestBattleInfoResult;
    Info info;
    info.ErrorNo =
        m_Stage == Stage::FIGHTING ? Info::ErrorNoEnum::BATTLE_STARTED : Info::ErrorNoEnum::SUCCESS;
    info.Seed = m_Info.seed;
    info.PlayerId = person.user->UserId;
    info.BattleId = m_Info.battleId;
    info.RoomId = m_Info.roomId;
    // A copy, so that striking out the keys below leaves those in m_Info, by which Admit knows
    // people.
    info.Users = m_Info.users;
    for (Msg_User& user : info.Users)
        user.AuthKey = 0; // each has only his own
    m_Port.Send(person.peer, info);
    // His own need not be offered more, and who comes back has missed the others.
    for (const Person& mate : m_People)
        if (mate.isExpDoubled && (&mate == &person || (TurnCount() >= HEARING && AreMates(mate, person))))
            m_Port.Send(person.peer, Msg_Battle2Client_UseDoubleExp{{}, mate.user->Guid, DOUBLE});
}

// Only who has taken the step that all wait for has 100.
void BattleRoom::SendLoadingPercents() {
    constexpr std::chrono::seconds INTERVAL{2};
    // Also put off when a client's progress has caused the message, so the regular one comes 2 s
    // after the last of either kind.
    m_NextPercents = Now() + INTERVAL;
    // What counts as done changes with the stage. While all load, a client that claims 100 but
    // hasn't said that it is finished shows 99. Once the stage is ENTERING, the loaded show at
    // most 99 until they enter. Who has left shows 100, as nobody waits for him.
    const Step awaited = m_Stage == Stage::LOADING ? Step::LOADED : Step::ENTERED;
    Msg_Battle2Client_AllUsersLoadingPercent all;
    for (const Person& person : m_People)
        all.UserLoadPercent.push_back(
            {{},
             person.user->UserId,
             person.hasLeft || person.step >= awaited ? 100 : std::min(person.loadingPercent, 99),
             person.user->Nickname});
    SendAll(all);
}

void BattleRoom::OnDoubleExp(uint64_t guid) {
    for (Person& person : m_People)
        if (person.user->Guid == guid && !person.hasLeft) {
            // Before turn HEARING it is just remembered, and EndTurn tells it when that turn
            // comes. From then on it is told at once, so that it is neither lost nor told twice at
            // the border.
            person.isExpDoubled = true;
            if (TurnCount() >= HEARING)
                TellDoubleExp(person);
        }
}

bool BattleRoom::AreMates(const Person& one, const Person& other) const {
    return m_Info.rules.isTeamBattle && one.user->TeamType == other.user->TeamType;
}

void BattleRoom::TellDoubleExp(const Person& person) {
    for (const Person& mate : m_People)
        if (mate.peer && (&mate == &person || AreMates(mate, person)))
            m_Port.Send(mate.peer, Msg_Battle2Client_UseDoubleExp{{}, person.user->Guid, DOUBLE});
}

// He may say so anew after a lost connection, or come when the others have long begun.
void BattleRoom::OnLoaded(Person& person) {
    // Steps compare in the order of their enum, so max keeps a client that has entered or follows
    // from falling back. While the stage is LOADING he gets no answer here: Run sends it to all
    // the loaded together.
    person.step = std::max(person.step, Step::LOADED);
    if (m_Stage != Stage::LOADING)
        m_Port.Send(person.peer, Msg_Battle2Client_AllUsersLoadingFinished{{}, person.user->UserId});
}

// Who says so again has all turns, or gets them with the others.
void BattleRoom::OnEntered(Person& person) {
    if (std::exchange(person.hasEntered, true))
        return;
    person.step = Step::ENTERED;
    if (m_Stage == Stage::FIGHTING) {
        // He gets all turns from the first, so this is paid for like a reconnection. In an earlier
        // stage he waits as ENTERED until Run begins for everybody.
        TakeTime(person);
        Begin(person);
    }
}

void BattleRoom::Begin(Person& person) {
    m_Port.Send(person.peer, Msg_Battle2Client_AllUsersEnter{{}, person.user->UserId});
    LetFollow(person, 0);
}

void BattleRoom::LetFollow(Person& person, size_t firstTurn) {
    // Brings him up to the newest turn. From FOLLOWING on, EndTurn sends him just the one that it
    // adds, so a gap left here would stay.
    SendTurns(person, firstTurn);
    person.step = Step::FOLLOWING;
    // Until he can have heard of it he may say nothing.
    person.silentTurns = -static_cast<int32_t>(person.peer->roundTripTime / m_Info.turnTime.count());
    person.hasFought |= m_Stage == Stage::FIGHTING;
}

// While one client gets the whole battle all others wait.
void BattleRoom::TakeTime(Person& person) {
    // The exception ends in BattleRooms::AnswerAll, which logs it and cuts the line.
    if (!person.toAsk.Take())
        throw std::runtime_error("it asks for the battle again and again");
}

bool BattleRoom::HasFought(uint64_t guid) const {
    return std::ranges::any_of(
        m_People, [&](const Person& person) { return person.user->Guid == guid && person.hasFought; });
}

bool BattleRoom::HasEverybody(Step step) const {
    // Who is away counts as not ready and holds the others up until the stage's time is over; who
    // has left doesn't.
    return std::ranges::all_of(m_People,
                               [&](const Person& person) { return person.hasLeft || person.step >= step; });
}

// Of the same kind, only a player's last command in a turn counts, and after all that he said before it: who
// stops, goes and stops again stands still.
void BattleRoom::OnCommand(const Person& person, Msg_Client2Battle_SingleLockStepAction command) {
    if (!IsLockstepCmdType(command.CmdType))
        return LogUtil::WarningLog("No tribe knows the command {0}", command.CmdType);
    const auto type = static_cast<LockstepCmdType>(command.CmdType);
    // Cuts off what is too long and never pads what is short, so whoever reads the parameters has
    // to check their number.
    command.CmdParams.resize(std::min(command.CmdParams.size(), MOST_LOCKSTEP_PARAMS));
    if (type == LockstepCmdType::JOIN_VOICE_ROOM)
        command.CmdParams = {person.user->UserId}; // nobody speaks in another's name
    if (type == LockstepCmdType::SET_VOICE_PUBLIC_CHANNEL)
        m_Voices.SpeakToAll(person.user->UserId, !command.CmdParams.empty() && command.CmdParams[0] == 1);
    // Erased and added at the end rather than overwritten in place: stop, go, stop becomes go,
    // stop, where overwriting would leave stop, go and he would walk on. It also limits a player
    // to one command of each type in a turn.
    std::erase_if(m_Commands, [&](const Msg_LockStepAction& other) {
        return other.ObjId == person.user->UserId && other.CmdType == command.CmdType;
    });
    m_Commands.push_back({{}, person.user->UserId, command.CmdType, std::move(command.CmdParams)});
}

void BattleRoom::Report(Person& from, const BattleResults::Records& records) {
    m_Results.Report(from.user->Guid, records);
    // Clients may report many times, for each fall and for the end. The first report that makes
    // his result complete sets the time, and later ones neither move it nor put him into m_Decided
    // again.
    if (from.resultTime || m_Results.ResultOf(from.user->Guid).empty())
        return;
    from.resultTime = Now();
    if (from.hasFought && !from.hasLeft) // else nobody waits for it
        m_Decided.push_back(from.user->Guid);
}

std::vector<uint64_t> BattleRoom::Unasked() const {
    constexpr std::chrono::seconds PATIENCE{6}; // twice as long as clients need
    std::vector<uint64_t> guids;
    // He is named again at each call until he leaves or OnSignIn sets his time anew.
    for (const Person& person : m_People)
        if (!person.hasLeft && person.resultTime && Now() > *person.resultTime + PATIENCE)
            guids.push_back(person.user->Guid);
    return guids;
}

void BattleRoom::OnSignIn(uint64_t guid) {
    for (Person& person : m_People)
        if (person.user->Guid == guid && person.resultTime)
            person.resultTime = Now();
}

BattleResults::Records BattleRoom::StandingOf(uint64_t guid) const {
    const auto person = std::ranges::find(m_People, guid, [](const Person& each) { return each.user->Guid; });
    // With a line his time runs on with the battle. If it was lost at turn 300 and the battle is
    // at 900, 300 turns count; who never came has 0.
    const uint32_t turns = person->peer ? TurnCount() : person->turnOfLoss;
    return m_Results.StandingOf(guid, turns * TURN_TIME, person->peer != nullptr);
}

// Whoever stays for ever keeps nobody else from what the battle has brought.
bool BattleRoom::IsOver() const {
    // m_LastSeen is renewed by Run while anybody is connected, so the first condition means that
    // all lines have been gone for PATIENCE. Who has left but looks on keeps the room open until
    // m_End at the latest.
    return Now() > m_LastSeen + PATIENCE || Now() > m_End ||
           std::ranges::all_of(m_People, [](const Person& person) { return person.hasLeft && !person.peer; });
}

void BattleRoom::SendAllAway() {
    for (const Person& person : m_People)
        if (person.peer)
            m_Port.LetGo(person.peer);
}

void BattleRoom::Run() {
    const std::chrono::nanoseconds now = Now();
    if (std::ranges::any_of(m_People, [](const Person& person) { return person.peer != nullptr; }))
        m_LastSeen = now;
    const auto isComplete = [&](Step step) {
        // Even after its time a stage doesn't end before one person has done the step. If one of
        // four has loaded when the time is up, he goes on without the others; if none has, the
        // room waits for the first.
        const bool hasAnybody =
            std::ranges::any_of(m_People, [&](const Person& person) { return person.step >= step; });
        return hasAnybody && (now > m_StageEnd || HasEverybody(step));
    };
    if (m_Stage != Stage::FIGHTING && now > m_NextPercents)
        SendLoadingPercents();
    if (m_Stage == Stage::LOADING && isComplete(Step::LOADED)) {
        m_Stage = Stage::ENTERING;
        m_StageEnd = now + ENTERING_TIME;
        for (const Person& person : m_People)
            if (person.step == Step::LOADED)
                m_Port.Send(person.peer, Msg_Battle2Client_AllUsersLoadingFinished{{}, person.user->UserId});
    } else if (m_Stage == Stage::ENTERING && isComplete(Step::ENTERED)) {
        m_Stage = Stage::FIGHTING;
        // The first turn is due at once and ends in this same call, after all who have entered
        // were told to begin.
        m_NextTurn = now;
        for (Person& person : m_People)
            if (person.step == Step::ENTERED)
                Begin(person);
    }
    constexpr std::chrono::seconds MOST_DELAY{1}; // that is made up for
    // After a standstill of 5 s with turns of 50 ms, the next turn is set to 1 s ago and 21 turns
    // end in one go; the other 4 s are dropped, and the battle just lasts longer.
    m_NextTurn = std::max<std::chrono::nanoseconds>(m_NextTurn, now - MOST_DELAY);
    for (; m_Stage == Stage::FIGHTING && now >= m_NextTurn && TurnCount() < m_Info.turnCount;
         m_NextTurn += m_Info.turnTime)
        EndTurn();
}

// Nobody steers over a silent line, whose loss is noticed only after 5 to 30 s. A slow one isn't silent: he
// confirms each turn, only later. Turns are counted, since a server that stood still has heard nobody.
void BattleRoom::StopSilent() {
    constexpr std::chrono::seconds PATIENCE{3};
    for (Person& person : m_People) {
        if (person.step != Step::FOLLOWING)
            continue;
        const uint32_t bytes = person.peer->incomingDataTotal;
        // The count starts anew each second, so a change to 0 is no sign of life: 480 to 0 means
        // nothing heard, 0 to 60 means heard.
        const bool isHeard = std::exchange(person.receivedBytes, bytes) != bytes && bytes != 0;
        ++person.silentTurns;
        // Being heard ends a silence but doesn't use up the head start from LetFollow: 12 becomes
        // 0, while -3 stays -3.
        if (isHeard)
            person.silentTurns = std::min(person.silentTurns, 0);
        else if (person.silentTurns == PATIENCE / m_Info.turnTime)
            OnCommand(person, {{}, static_cast<int32_t>(LockstepCmdType::MOVE_STOP), {}});
    }
}

// Clients run the first turn as soon as they may begin, whether it has come or not. So what they said of
// themselves before is for the second one.
void BattleRoom::EndTurn() {
    // First, so that a stop it gives still belongs to the turn that ends now.
    StopSilent();
    // The number is taken before the turn is added, so it equals the index in m_Turns. SendTurns
    // and reconnecting clients rely on that.
    m_Turns.push_back({{}, TurnCount(), {}});
    if (TurnCount() > 1)
        m_Turns.back().Actions.swap(m_Commands);
    for (const Person& person : m_People)
        if (person.step == Step::FOLLOWING)
            SendTurns(person, m_Turns.size() - 1);
    if (TurnCount() == HEARING)
        for (const Person& person : m_People)
            if (person.isExpDoubled)
                TellDoubleExp(person);
}

void BattleRoom::SendTurns(const Person& person, size_t first) {
    constexpr size_t MOST = 200;
    for (size_t next = first; next < m_Turns.size(); next += MOST) {
        Msg_Battle2Client_LockStepAction message;
        const size_t end = std::min(next + MOST, m_Turns.size());
        message.Locksteps.assign(m_Turns.begin() + static_cast<ptrdiff_t>(next),
                                 m_Turns.begin() + static_cast<ptrdiff_t>(end));
        // Tells whether more follows: the number of the newest turn, or 0 in the last message. 450
        // turns go out as 0 to 199 and 200 to 399, both with 449, then 400 to 449 with 0. If first
        // is past the end, nothing is sent.
        message.TargetId = end < m_Turns.size() ? TurnCount() - 1 : 0;
        m_Port.Send(person.peer, message);
    }
}

} // namespace client
