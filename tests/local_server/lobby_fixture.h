/*
 * Gives lobby tests a server inside the test process and clients that speak to it over real
 * loopback sockets. The test's own thread drives the server: waiting for an answer means calling
 * Serve between looks at the socket. Send encodes and frames a message, Take collects bytes and
 * cuts off one message at a time, and Find, Expect and Ask build on Take. LocalLobbyTest owns the
 * fake clock, the temporary folder and the server, which Restart replaces while the players' file
 * stays.
 */
#pragma once

#include "config/version_config.h"
#include "local_server/battles/matches.h"
#include "local_server/local_server.h"
#include "protocol/lobby_frame.h"
#include "protocol/message_reader.h"
#include "protocol/message_writer.h"
#include "protocol/serialize.h"
#include "support/fake_clock.h"
#include "support/temp_roots.h"
#include "support/wait_until.h"

#include <arpa/inet.h>
#include <array>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <unistd.h>

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;

// A client without a game: sends messages and looks for the answers.
class TestClient {
public:
    explicit TestClient(LocalServer& server) : m_Server(server), m_Socket(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(static_cast<uint16_t>(server.GetLobby().Server().Port()));
        if (connect(m_Socket, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
            throw std::runtime_error("the lobby refuses connections");
        // The socket stops blocking only after it is connected; Take reads until nothing is left
        // and would otherwise hang in recv.
        fcntl(m_Socket, F_SETFL, O_NONBLOCK);
    }
    ~TestClient() { close(m_Socket); }

    template <AMessage M>
    void Send(const M& message) {
        // A Lua message travels inside a Msg_Client2Lobby_LuaMessage, which the inner Send frames
        // like the others, so this goes one step deep.
        if (ClientLobbyLuaMessageEnum2Type.Query(&M::s_Info) != 0) {
            const auto id = static_cast<ClientLobbyLuaMessageEnum>(M::s_Info.id);
            return Send(Msg_Client2Lobby_LuaMessage{
                {},
                M::s_Info.id,
                Kestlow::Serialize::EncodeClientLobbyLuaMessage(WriteMessage(message), id)});
        }
        const std::string frame =
            LobbyFrame::Of(M::s_Info.id, Kestlow::Serialize::Encode(message, M::s_Info.id));
        EXPECT_EQ(send(m_Socket, frame.data(), frame.size(), MSG_NOSIGNAL), ssize_t(frame.size()));
    }
    // Bytes go out as they are, so a test can send what is no proper frame; the result isn't
    // checked.
    void SendBytes(const std::string& bytes) { send(m_Socket, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    // Once the server has ended the connection.
    bool IsLetGo() {
        // Take is called for its effect on m_IsLetGo; messages that come meanwhile are dropped.
        return WaitUntil([&] { return Take(), m_IsLetGo; }, [&] { m_Server.Serve(1); });
    }
    // The next M that has come; what came before it is dropped.
    template <AMessage M>
    std::optional<M> Find() {
        while (const AnyMessage message = Take())
            if (const M* found = message.As<M>())
                return *found;
        return std::nullopt;
    }
    // The same, once it has come.
    template <AMessage M>
    M Expect() {
        std::optional<M> found;
        EXPECT_TRUE(WaitUntil([&] { return (found = Find<M>()).has_value(); }, [&] { m_Server.Serve(1); }))
            << "no " << M::s_Info.fullName;
        // After a failed wait the test goes on with an empty M, so later checks may fail as a
        // consequence.
        return std::move(found).value_or(M{});
    }
    template <AMessage Answer, AMessage M>
    Answer Ask(const M& message) {
        Send(message);
        return Expect<Answer>();
    }
    int32_t ShakeHands(const std::string& version, uint32_t authKey = 0) {
        return Ask<Msg_ShakeHandsRet>(Msg_ShakeHands{{}, authKey, version}).Result;
    }
    // With the key of his last connection he comes back, without one he signs in himself.
    Msg_Lobby2Client_RoleEnterResult Enter(const std::string& account, uint32_t authKey = 0) {
        return Ask<Msg_Lobby2Client_RoleEnterResult>(Knock(account, authKey));
    }
    // All but the last step.
    Msg_Client2Lobby_RoleEnter Knock(const std::string& account, uint32_t authKey) {
        EXPECT_EQ(ShakeHands(VersionConfig::GetGameVersionString(false), authKey), 0);
        const auto login = Ask<Msg_Lobby2Client_RequestLoginResult>(
            Msg_Client2Lobby_DirectLogin{{}, 0, "", "", account, 0, ""});
        // A new account has no role yet and gets one named like itself; an old one uses its first.
        const uint64_t guid = login.Roles.empty()
                                  ? Ask<Msg_Lobby2Client_CreateRoleResult>(
                                        Msg_Client2Lobby_CreateRole{{}, account, true, 1, 1, "", ""})
                                        .Guid
                                  : login.Roles[0].Guid;
        return {{}, guid, "", ""};
    }

    // The next message of any kind; none when all that has come is taken.
    AnyMessage Take() {
        char bytes[4096];
        ssize_t count;
        while ((count = recv(m_Socket, bytes, sizeof bytes, 0)) > 0)
            m_Received.append(bytes, static_cast<size_t>(count));
        // recv gives 0 once the other side has closed and -1 when nothing waits; the flag, once
        // set, stays.
        m_IsLetGo |= count == 0;
        if (m_Received.size() < LobbyFrame::HEADER_SIZE)
            return {};
        const size_t end = LobbyFrame::HEADER_SIZE + LobbyFrame::ReadHeader(m_Received.data()).value().length;
        // A message that has come only in part stays in m_Received for a later call.
        if (m_Received.size() < end)
            return {};
        int32_t id;
        // The view points into m_Received, so decoding has to come before the erase.
        const AnyMessage message = Kestlow::Serialize::DecodeClientLobbyCSharpMessage(
            std::string_view(m_Received).substr(LobbyFrame::HEADER_SIZE, end - LobbyFrame::HEADER_SIZE), id);
        m_Received.erase(0, end);
        // The opposite of Send's wrapping: whoever looks for a Lua message gets it unpacked.
        if (const auto* carrier = message.As<Msg_Lobby2Client_LuaMessage>())
            return ReadMessage(*ClientLobbyLuaMessageEnum2Type.Query(carrier->Id), carrier->Msg);
        return message;
    }

private:
    // The client is bound to the server it was made with; after a Restart a new client is needed.
    LocalServer& m_Server;
    int m_Socket;
    std::string m_Received;
    bool m_IsLetGo = false;
};

class LocalLobbyTest : public testing::Test {
protected:
    LocalLobbyTest() {
        m_Clock.nanoseconds = 3'600'000'000'000;      // since the machine started
        m_Clock.milliseconds = 20'000 * 86'400'000LL; // 4 October 2024
        FileRoots roots = FileHelper::Roots();
        // The game's data come from the device, while the other roots stay as they were.
        roots.dataPath = FileRoots::OfThisDevice().dataPath;
        FileHelper::SetRoots(roots);
        LocalServer::LoadData();
        Restart();
    }
    void Restart() {
        // The old server must be gone before the next one is given the same file.
        m_Server.reset();
        m_Server = std::make_unique<LocalServer>(0, std::make_shared<PlayersFile>(m_File));
    }
    // After some time without a server.
    void RestartAfter(int64_t milliseconds) {
        m_Server.reset();
        m_Clock.milliseconds += milliseconds;
        Restart();
    }

    // Lets them all fight in one battle, whose clients the test speaks for: they are the first m_Games.
    BattleRoom& Fight(const std::vector<uint64_t>& guids, int32_t battleId) {
        Matches& matches = m_Server->GetLobby().GetMatches();
        matches.m_CallTime = {};
        matches.m_TurnTime = std::chrono::milliseconds(1);
        for (const uint64_t guid : guids)
            EXPECT_TRUE(matches.Join(guid, battleId));
        while (!matches.Rooms().Of(guids[0]))
            matches.Run();
        auto& room = const_cast<BattleRoom&>(*matches.Rooms().Of(guids[0]));
        // at() allows as many fighters as m_Games has places. Each is admitted with his own key
        // before his game reports that it has loaded.
        for (size_t i = 0; i < guids.size(); ++i) {
            EXPECT_TRUE(room.Admit(&m_Games.at(i), room.Find(guids[i])->AuthKey, {}));
            room.Answer(&m_Games[i], ClientBattleCSharpMessage::Msg_Client2Battle_LoadingFinish());
            room.Answer(&m_Games[i], ClientBattleCSharpMessage::Msg_Client2Battle_ClientEnter());
        }
        while (room.TurnCount() == 0)
            matches.Run();
        return room;
    }

    std::array<ENetPeer, 2> m_Games{};
    FakeClock m_Clock; // or a slow machine's clients would be let go for their silence
    TempRoots m_Roots;
    std::string m_File = m_Roots.Folder() + "/players.json";
    // Declared last, hence destroyed first, while the clock, the folder and the m_Games whose
    // addresses the rooms were given still exist.
    std::unique_ptr<LocalServer> m_Server;
};

} // namespace client
