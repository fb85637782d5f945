// Friends talk to each other in a battle: two clients and the server that ./play starts. Their microphone and
// loudspeakers are made up, and keep the real time.

#include "person.h"

#include "app/hosts/client_voice_host.h"
#include "engine/sound/audio_source.h"
#include "show/voice/voice_manager.h"
#include "support/beeps.h"

namespace client {
namespace {

// The test and its friend are two processes that meet at the server and in one folder. An empty
// file there is a sign, and its name says what is wanted. Nothing here takes a sign back, so each
// name serves once.
class VoicesTest : public PlayedTest {
protected:
    std::string Server() const { return "127.0.0.1:" + std::to_string(m_Port); }
    void Sign(const char* name) const { std::ofstream(m_Folder + "/" + name).flush(); }
    bool IsSigned(const char* name) const { return std::filesystem::exists(m_Folder + "/" + name); }

    // Presses the button beside the map whenever he is told to.
    void Beep() const {
        const ClientVoiceHost voice([] { return std::make_unique<BeepingMicrophone>(); });
        Person person("friend", m_Folder, Server());
        person.ComeForTheFirstTime();
        Sign("there");
        person.GoIntoBattle();
        for (const char* sign : {"speak", "be still", "speak again"}) {
            while (!IsSigned(sign))
                Pass(person);
            // The button toggles, so the tap is done when the microphone's state differs from the
            // one before it: open, shut, open.
            const bool wasOpen = VoiceManager::Instance().IsMicOpen();
            person.Tap("Mic", [&] { return VoiceManager::Instance().IsMicOpen() != wasOpen; });
            person.Look(sign);
        }
        // He stays in the battle and keeps sending until the test kills him; only an exception
        // leads out of here.
        for (;;)
            Pass(person);
    }
    static void Pass(Person& person) {
        person.Frames(1);
        usleep(20000);
    }
};

TEST_F(VoicesTest, FriendsHearEachOther) {
    StartServer({"--tribes", "4"});
    // The fork comes after the server's start, so that both know its port, and before any client
    // object exists, so that each process makes its own.
    m_Friend = fork();
    if (m_Friend == 0) {
        try {
            Beep();
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
        }
        // The child is a copy of the whole test program. Returning would let it go on with the
        // tests that follow.
        _exit(0);
    }

    Ear ear;
    // Asking for a microphone throws here, which leads to the message that the tap on "Mic" waits
    // for below.
    const ClientVoiceHost voice([]() -> std::unique_ptr<Microphone> { throw std::runtime_error("none"); });
    Person person("player", m_Folder, Server());
    person.ComeForTheFirstTime();
    AudioListener::SetEffectVolume(0);
    person.WaitFor("the friend", [&] { return IsSigned("there"); });
    person.GoIntoBattle();
    // Nobody walks: the distance at which enemies are heard changes instead, and InitConfig makes
    // the new value count.
    const auto walkTo = [](const char* distance) {
        GlobalConfig::AddOrUpdate("COMMON", "HearEnemyVoiceDistance", distance);
        GlobalConfig::InitConfig();
    };
    const auto hears = [&](bool isWanted) {
        person.WaitFor(isWanted ? "beeps" : "silence", [&] {
            usleep(20000);
            // A tone less than two seconds old counts as beeps, so silence is believed only after
            // two seconds without one.
            return (Beeps::Now() < ear.LastTone() + 2 * Beeps::SECOND) == isWanted;
        });
    };

    Sign("speak");
    walkTo("10000");
    hears(true);
    person.Look("hears");
    person.Tap("Mic", [] { return Person::IsThere("No microphone found: you can listen, but not speak"); });
    EXPECT_FALSE(VoiceManager::Instance().IsMicOpen());
    walkTo("0");
    hears(false);
    walkTo("10000");
    hears(true);
    Sign("be still");
    hears(false);
    Sign("speak again");
    hears(true);
    Kill(m_Friend);
    hears(false);
}

} // namespace
} // namespace client
