// What a server does while its disk takes long, has no room, or another computer goes on with the players
// there.
#include "lobby_fixture.h"

#include "support/error_lines.h"

#include <atomic>
#include <fstream>
#include <sys/syscall.h>

namespace {
enum class Disk { FINE, STUCK, FULL };
std::atomic<Disk> s_Disk{Disk::FINE};
} // namespace

static void WaitForDisk() {
    while (s_Disk == Disk::STUCK)
        usleep(1000);
}

// In place of the system's own.
extern "C" int futimens(int file, const timespec* times) noexcept {
    WaitForDisk();
    return static_cast<int>(syscall(SYS_utimensat, file, nullptr, times, 0));
}
extern "C" int fsync(int file) {
    WaitForDisk();
    if (s_Disk == Disk::FINE)
        return static_cast<int>(syscall(SYS_fsync, file));
    errno = ENOSPC;
    return -1;
}

namespace client {
namespace {

TEST_F(LocalLobbyTest, OnlyAnswersWaitForTheDisk) {
    using std::chrono::steady_clock, std::chrono::milliseconds;
    constexpr milliseconds PAUSE{30};
    const ErrorLines fullDisk;
    TestClient oak(*m_Server);
    oak.Enter("Oak");
    int32_t head = 1;
    for (const Disk disk : {Disk::STUCK, Disk::FULL}) {
        s_Disk = disk;
        oak.Send(Msg_Client2Lobby_RequestUpdateSocialIcon{{}, 0, ++head, 1, "", ""});
        for (int32_t i = 0; i < 20; ++i)
            m_Server->Serve(1); // battles, too
        EXPECT_FALSE(oak.Find<Msg_Lobby2Client_ResponseUpdateSocialIcon>());
        const auto start = steady_clock::now();
        m_Server->Serve(PAUSE.count());
        EXPECT_GE(steady_clock::now() - start, PAUSE) << "it is busy with nothing";
        s_Disk = Disk::FINE;
        m_Clock.nanoseconds += 1'000'000'000; // until it tries again
        oak.Expect<Msg_Lobby2Client_ResponseUpdateSocialIcon>();
    }
}

// It shows time and again that it lives, and is silent once others may think that it doesn't.
TEST_F(LocalLobbyTest, ADiskThatRestsStopsNobody) {
    TestClient oak(*m_Server);
    oak.Enter("Oak");
    for (int32_t head = 2; head < 4; ++head) {
        oak.Ask<Msg_Lobby2Client_ResponseUpdateSocialIcon>(
            Msg_Client2Lobby_RequestUpdateSocialIcon{{}, 0, head, 1, "", ""});
        s_Disk = Disk::STUCK;
        m_Clock.nanoseconds += 20'000'000'000;
        oak.Ask<Msg_Pong>(Msg_Ping());
        m_Clock.nanoseconds += 50'000'000'000;
        oak.Send(Msg_Ping());
        for (int32_t i = 0; i < 20; ++i)
            m_Server->Serve(1); // battles, too
        EXPECT_FALSE(oak.Find<Msg_Pong>());
        s_Disk = Disk::FINE;
        oak.Expect<Msg_Pong>();
    }
}

TEST_F(LocalLobbyTest, NobodyIsPaidWhoPlaysOnElsewhere) {
    TestClient oak(*m_Server), ash(*m_Server);
    for (TestClient* client : {&oak, &ash})
        client->Enter(client == &oak ? "Oak" : "Ash");
    std::ofstream(m_File + ".lock") << "8070 1.0.3 elsewhere cave\n";
    m_Clock.nanoseconds += 3'600'000'000'000; // asleep
    for (TestClient* client : {&oak, &ash})
        client->Send(Msg_Client2Lobby_RequestUpdateSocialIcon{{}, 0, 2, 1, "", ""});
    const auto isTaken = [&] {
        try {
            m_Server->Serve(1);
            return false;
        } catch (const PlayersTaken&) {
            return true;
        }
    };
    EXPECT_TRUE(WaitUntil(isTaken, [] {}));
    m_Server = nullptr; // which ends the lines
    for (TestClient* client : {&oak, &ash})
        EXPECT_FALSE(client->Find<Msg_Lobby2Client_ResponseUpdateSocialIcon>());
}

} // namespace
} // namespace client
