// What a server does while its disk takes long, or has no room.
#include "lobby_fixture.h"

#include "support/error_lines.h"

#include <atomic>
#include <sys/syscall.h>

namespace {
enum class Disk { FINE, STUCK, FULL };
std::atomic<Disk> s_Disk{Disk::FINE};
} // namespace

// In place of the system's own.
extern "C" int fsync(int file) {
    while (s_Disk == Disk::STUCK)
        usleep(1000);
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
        oak.Expect<Msg_Lobby2Client_ResponseUpdateSocialIcon>();
    }
}

} // namespace
} // namespace client
