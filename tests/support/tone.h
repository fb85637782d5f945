/*
 * Makes a sine wave in speech frames and measures how much of that same pitch some samples hold,
 * with one helper giving the phase to both.
 */
#pragma once

#include "show/voice/speech.h"

#include <cmath>
#include <numbers>

namespace client {

// What a made-up microphone hears.
struct Tone {
    static constexpr float HERTZ = 500, VOLUME = 0.5f;

    static Speech::Frame At(int64_t firstSample) {
        Speech::Frame frame;
        for (int16_t& sample : frame)
            sample = int16_t(VOLUME * INT16_MAX * std::sin(Angle(firstSample++, Speech::RATE)));
        return frame;
    }
    // How much of it is in there, up to 1.
    template <typename Samples>
    static float Loudness(const Samples& samples, int32_t rate = Speech::RATE, int64_t step = 1) {
        // Sine and cosine together make the result independent of phase, so a delayed tone
        // measures as loud. With step 2, samples 0, 2, 4 count as moments 0, 1, 2. Samples must
        // not be empty, since the sum is divided by their count.
        float sine = 0, cosine = 0;
        int64_t count = 0;
        for (size_t i = 0; i < samples.size(); i += size_t(step), ++count) {
            sine += float(samples[i]) * std::sin(Angle(count, rate));
            cosine += float(samples[i]) * std::cos(Angle(count, rate));
        }
        return 2 * std::hypot(sine, cosine) / (float(count) * INT16_MAX);
    }

private:
    static float Angle(int64_t sample, int32_t rate) {
        return 2 * std::numbers::pi_v<float> * std::fmod(float(sample) * HERTZ / float(rate), 1.0f);
    }
};

} // namespace client
