/*
 * Lets a test measure how long sound takes from a microphone to the loudspeakers.
 * BeepingMicrophone delivers tones at fixed moments of the steady clock, and Ear renders the sound
 * device on its own thread and notes when tones come out. Both use Beeps::Now(), so their times
 * can be compared.
 */
#pragma once

#include "engine/sound/microphone.h"
#include "engine/sound/sound_device.h"
#include "support/tone.h"

#include <atomic>
#include <chrono>
#include <thread>
#include <unistd.h>

namespace client {

// A made-up microphone and a made-up ear that keep the real time, also in two processes.
struct Beeps {
    // Nanoseconds. Each second begins with a beep.
    static constexpr int64_t SECOND = 1'000'000'000, LENGTH = 400'000'000;

    static int64_t Now() {
        return std::chrono::nanoseconds(std::chrono::steady_clock::now().time_since_epoch()).count();
    }
};

class BeepingMicrophone : public Microphone {
public:
    bool Read(std::span<int16_t> samples) override {
        // A piece is ready only once its last sample is due. Until then the count stays, so the
        // next call asks for the same piece again.
        if (Beeps::Now() < TimeOf(m_Count + int64_t(samples.size())))
            return false;
        const Speech::Frame tone = Tone::At(m_Count);
        for (size_t i = 0; i < samples.size(); ++i)
            samples[i] = TimeOf(m_Count + int64_t(i)) % Beeps::SECOND < Beeps::LENGTH ? tone[i] : int16_t(0);
        m_Count += int64_t(samples.size());
        return true;
    }

private:
    int64_t TimeOf(int64_t sample) const { return m_Start + sample * Beeps::SECOND / Speech::RATE; }

    int64_t m_Start = Beeps::Now(), m_Count = 0;
};

// Hears what the loudspeakers would play, when they would.
class Ear {
public:
    Ear() : m_Thread([this] { Listen(); }) {}
    ~Ear() {
        m_IsEnding = true;
        m_Thread.join();
    }

    int64_t LastTone() const { return m_LastTone; }
    int64_t LastBeginning() const { return m_LastBeginning; } // of a tone after some silence

private:
    void Listen() {
        constexpr int64_t PIECE = 5'000'000; // nanoseconds
        for (int64_t next = Beeps::Now(); !m_IsEnding; next += PIECE) {
            while (Beeps::Now() < next)
                usleep(1000);
            const auto samples = m_Device.Render(float(PIECE) / float(Beeps::SECOND));
            if (Tone::Loudness(samples, SoundDevice::RATE, 2) < 0.2f)
                continue;
            // Compares with the previous tone, so it must come before that is updated. Gaps up to
            // 200 ms belong to the same beep; the 600 ms between beeps don't.
            if (next > m_LastTone + Beeps::LENGTH / 2)
                m_LastBeginning = next;
            m_LastTone = next;
        }
    }

    SoundDevice m_Device{SoundDevice::Target::MEMORY};
    std::atomic<int64_t> m_LastTone = 0, m_LastBeginning = 0;
    std::atomic<bool> m_IsEnding = false;
    // Declared last, so that the device and the flags exist before the thread uses them.
    std::thread m_Thread;
};

} // namespace client
