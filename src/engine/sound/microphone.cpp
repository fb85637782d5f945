/*
 * Records 16-bit mono sound through an OpenAL capture device that runs from construction on,
 * handing out whole blocks without making the caller wait and throwing once the device is
 * disconnected.
 */
#include "engine/sound/microphone.h"

#include <AL/alc.h>
#include <AL/alext.h>
#include <stdexcept>

namespace client {

namespace {

class DeviceMicrophone : public Microphone {
public:
    explicit DeviceMicrophone(int32_t rate)
        : m_Device(alcCaptureOpenDevice(nullptr, ALCuint(rate), AL_FORMAT_MONO16, rate / KEPT)) {
        if (!m_Device)
            throw std::runtime_error("there is no microphone");
        alcCaptureStart(m_Device);
    }
    ~DeviceMicrophone() override { alcCaptureCloseDevice(m_Device); }
    DeviceMicrophone(const DeviceMicrophone&) = delete;

    bool Read(std::span<int16_t> samples) override {
        if (Get(ALC_CONNECTED) == ALC_FALSE)
            throw std::runtime_error("the microphone is gone");
        const auto count = ALCsizei(samples.size());
        ALCint waiting = Get(ALC_CAPTURE_SAMPLES);
        if (waiting < count)
            return false;
        // Whoever reads was held up: what was said long ago would delay all that comes.
        for (; waiting > MOST_WAITING * count; waiting -= count)
            alcCaptureSamples(m_Device, samples.data(), count);
        alcCaptureSamples(m_Device, samples.data(), count);
        return true;
    }

private:
    // The device is asked to buffer 1 / KEPT of a second: 4000 samples at a rate of 16000.
    static constexpr int32_t KEPT = 4; // of a second
    // Blocks that may wait before the oldest are overwritten unread. With blocks of 320 and 2500
    // samples waiting, two are dropped (2180, then 1860), one is returned, and 1540 stay.
    static constexpr ALCint MOST_WAITING = 6;

    ALCint Get(ALCenum what) const {
        ALCint value = 0;
        alcGetIntegerv(m_Device, what, 1, &value);
        return value;
    }

    ALCdevice* m_Device;
};

} // namespace

std::unique_ptr<Microphone> Microphone::Open(int32_t rate) {
    return std::make_unique<DeviceMicrophone>(rate);
}

} // namespace client
