/*
 * Turns the bytes of lobby clients into messages, runs the answer listed for each and keeps track
 * of who is here. A session cuts frames in OnReceived, decodes them in Take and finds the answer
 * in Handle; replies go through SendMessage into the buffer of TcpClient. Sessions put themselves
 * into m_Sessions of the Lobby and leave it in their destructor, and Find and StateOf rest on that
 * list.
 */
#include "local_server/lobby/lobby.h"

#include "core/clock.h"
#include "core/log_util.h"
#include "local_server/battles/matches.h"
#include "local_server/players/calendar.h"
#include "protocol/lobby_frame.h"
#include "protocol/message_reader.h"
#include "protocol/message_writer.h"
#include "protocol/serialize.h"

#include <algorithm>
#include <map>

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;
using Kestlow::Serialize;

namespace {

using AnswerMap = std::map<const MessageInfo*, Answer>;

// Built at the first call, not at the program's start, because the lists are globals of other
// source files whose order of construction isn't fixed. If two entries name one question, emplace
// keeps the first.
const AnswerMap& Answers() {
    static const AnswerMap s_Answers = [] {
        AnswerMap answers;
        for (const std::vector<Answer>* list :
             {&LOGIN_ANSWERS, &BATTLE_ANSWERS, &PROFILE_ANSWERS, &TRIBE_ANSWERS, &CARD_ANSWERS, &BAG_ANSWERS,
              &BOX_ANSWERS, &GOAL_ANSWERS, &MAIL_ANSWERS, &FRIEND_ANSWERS, &CHAT_ANSWERS, &RANK_ANSWERS,
              &TEAM_ANSWERS, &MASTER_ANSWERS, &ABSENT_ANSWERS})
            for (const Answer& each : *list)
                answers.emplace(each.question, each);
        return answers;
    }();
    return s_Answers;
}

} // namespace

LobbySession::LobbySession(int socket, Lobby& lobby) : TcpClient(socket), m_Lobby(lobby) {
    lobby.m_Sessions.push_back(this);
}

LobbySession::~LobbySession() {
    // Out of the list first, so that StateOf already finds the player away when his friends are
    // told.
    std::erase(m_Lobby.m_Sessions, this);
    if (HasEntered()) {
        m_Lobby.teams.OnLoss(m_Player->guid);
        m_Lobby.TellFriends(*m_Player);
    }
}

// A player is in one place only.
void LobbySession::Enter(Player& player) {
    if (LobbySession* other = m_Lobby.Find(player.guid); other && other != this) {
        other->Send(Msg_Lobby2Client_OtherDeviceLogin());
        other->Close();
        // Otherwise the old session's end would report the player lost though he is here through
        // the new one.
        other->m_Player = nullptr;
    }
    m_Player = &player;
    player.signedInAt = Calendar::UnixMilliseconds();
    for (SaidLine& line : player.saidLines)
        line = {line.to, line.words, true};
    m_Lobby.teams.OnReturn(player.guid);
    m_Lobby.TellFriends(player);
}

void LobbySession::SendMessage(MessageRef message, const MessageInfo& info) {
    // A script message travels inside a native one: Send comes back here with the carrier's own
    // info, and only that second pass counts and sends.
    if (ClientLobbyLuaMessage::ClientLobbyLuaMessageEnum2Type.Query(&info) != 0)
        return Send(Msg_Lobby2Client_LuaMessage{{}, info.id, WriteMessage(message)});
    ++m_SentCount;
    ++m_Lobby.m_SentCount;
    SendBytes(LobbyFrame::Of(info.id, Serialize::Encode(message, info.id)));
}

// Handles whole frames from the front until 50 are done, 5 milliseconds have passed or the client
// is behind, and erases them in one go. Of 120 small messages that wait, with time to spare, three
// calls take 50, 50 and 20; the first two return true, so Receive calls again without reading.
bool LobbySession::OnReceived(std::string& received) {
    constexpr std::chrono::seconds PATIENCE{60}; // clients give a sign of life every ten
    constexpr size_t MOST_PAYLOAD = 16 << 10, MOST_AT_ONCE = 50;
    constexpr int64_t MOST_TIME = 5'000'000; // nanoseconds; battles wait for it, too
    const int64_t end = Clock::MonotonicNanoseconds() + MOST_TIME;
    size_t at = 0, count = 0;
    const auto isLeft = [&] { return received.size() - at >= LobbyFrame::HEADER_SIZE && !IsClosing(); };
    const auto isItsTurn = [&] {
        return count < MOST_AT_ONCE && !IsBehind() && Clock::MonotonicNanoseconds() <= end;
    };
    for (; isLeft() && isItsTurn(); ++count) {
        const std::optional<LobbyFrame> frame = LobbyFrame::ReadHeader(received.data() + at);
        if (!frame || frame->length > MOST_PAYLOAD) { // no client of ours
            Close();
            break;
        }
        const size_t next = at + LobbyFrame::HEADER_SIZE + frame->length;
        if (received.size() < next)
            break;
        Take(std::string_view(received).substr(at + LobbyFrame::HEADER_SIZE, frame->length));
        // Only a whole message buys more time; the bytes of an unfinished one don't.
        StayFor(PATIENCE);
        at = next;
    }
    const bool hasMore = isLeft() && !isItsTurn();
    received.erase(0, at);
    return hasMore;
}

void LobbySession::Take(std::string_view payload) {
    int32_t id;
    const AnyMessage message = Serialize::DecodeClientLobbyCSharpMessage(payload, id);
    const auto* carrier = message.As<Msg_Client2Lobby_LuaMessage>();
    if (!carrier)
        return Handle(message);
    // The scripts' message has its id in front once more, in one byte or two.
    const MessageInfo* info = ClientLobbyLuaMessage::ClientLobbyLuaMessageEnum2Type.Query(carrier->Id);
    const size_t idSize = carrier->Id < 0x80 ? 1 : 2;
    const std::string& body = carrier->Msg;
    if (info && body.size() >= idSize)
        Handle(ReadMessage(*info, std::string_view(body).substr(idSize)));
}

void LobbySession::Handle(const AnyMessage& message) {
    if (!message)
        return;
    const auto found = Answers().find(message.Info());
    if (found == Answers().end()) {
        LogUtil::WarningLog("No answer to {0}", message.Info()->Name());
    } else if (HasEntered() || found->second.isForStrangers) {
        const auto heardByOthers = [&] { return m_Lobby.m_SentCount - m_SentCount; };
        // Counts what went to others. With 100 sent in all and 40 of them from this session it is
        // 60; one reply to the asker and two messages to friends make 103 - 41 = 62, so toBeHeard
        // is asked. If that refuses, the throw ends in Hear, which drops the client.
        const uint64_t before = heardByOthers();
        found->second.run(*this, message);
        if (HasEntered() && heardByOthers() != before && !Me().toBeHeard.Take())
            throw std::runtime_error("others hear of it without end");
        if (!message.As<Msg_Ping>())
            m_Lobby.NoteChange();
    }
}

Lobby::Lobby(int32_t port, std::shared_ptr<PlayersFile> players)
    : m_Players(std::move(players)), m_Matches(std::make_unique<Matches>(*this)),
      m_Server(port, [this](int socket) { return std::make_unique<LobbySession>(socket, *this); }) {
    Calendar::Begin(m_Players.LastSaved());
    // Nobody hears of what could be forgotten.
    m_Server.m_BeforeAnswers = [this] { return m_Players.IsSaved(); };
}

Lobby::~Lobby() = default;

bool Lobby::HasRoomForNewcomer() {
    constexpr int64_t INTERVAL = 10'000'000'000, MOST_AT_ONCE = 25;
    // Each newcomer moves the time 10 seconds on, at most to 250 seconds from now. After a quiet
    // time 25 pass at once and the 26th, at 260, is refused; then one more fits every 10 seconds.
    // A true already uses up the place.
    const int64_t now = Clock::MonotonicNanoseconds(), until = std::max(m_NewcomersUntil, now) + INTERVAL;
    if (until > now + MOST_AT_ONCE * INTERVAL)
        return false;
    m_NewcomersUntil = until;
    return true;
}

LobbySession* Lobby::Find(uint64_t guid) const {
    for (LobbySession* each : m_Sessions)
        if (each->HasEntered() && each->Me().guid == guid)
            return each;
    return nullptr;
}

int32_t Lobby::StateOf(uint64_t guid) {
    enum State : int32_t { AWAY, IN_LOBBY, IN_TEAM, IN_BATTLE };
    if (!Find(guid))
        return AWAY;
    if (m_Matches->Rooms().Of(guid) || m_Players.Find(guid)->isAtBattle) // maybe he reads what it has brought
        return IN_BATTLE;
    // Someone alone in his team counts as in the lobby, unless he waits for a match.
    const Team* team = teams.Of(guid);
    return m_Matches->IsWaiting(guid) || (team && team->members.size() > 1) ? IN_TEAM : IN_LOBBY;
}

void Lobby::TellFriends(const Player& player) {
    const LuaMsg_Lobby2Client_UpdateFriendsState news{{}, {{{}, player.guid, StateOf(player.guid)}}};
    for (const uint64_t guid : player.friends)
        if (LobbySession* session = Find(guid))
            session->Send(news);
}

int32_t Lobby::PlaceOf(const Player& player) const {
    // Only higher scores count, so equals share a place: 50, 40, 40 and 30 give 1, 2, 2 and 4.
    return 1 + static_cast<int32_t>(std::ranges::count_if(
                   m_Players.All(), [&](const auto& each) { return each->score > player.score; }));
}

} // namespace client
