/*
 * Unpacks Ogg Vorbis sounds from memory with the vorbisfile library. SoundReader gives the library
 * callbacks that read and seek in a byte view, then hands out 16-bit samples from the current
 * place on. AudioClip keeps the packed bytes and opens a reader only briefly, to check them and to
 * learn length and channels.
 */
#include "engine/sound/audio_clip.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

namespace client {

SoundReader::SoundReader(std::string_view bytes)
    : m_Source{bytes}, m_File(std::make_unique<OggVorbis_File>()) {
    // The library gets the address of m_Source, so the reader must stay where it was made. No
    // close callback is set, as the bytes belong to somebody else.
    ov_callbacks calls{};
    calls.read_func = [](void* target, size_t size, size_t count, void* source) {
        auto from = static_cast<Source*>(source);
        size_t length = std::min(size * count, from->bytes.size() - from->place);
        std::memcpy(target, from->bytes.data() + from->place, length);
        from->place += length;
        return size == 0 ? 0 : length / size;
    };
    calls.seek_func = [](void* source, ogg_int64_t offset, int whence) {
        auto from = static_cast<Source*>(source);
        auto size = ogg_int64_t(from->bytes.size());
        ogg_int64_t place = offset + (whence == SEEK_CUR   ? ogg_int64_t(from->place)
                                      : whence == SEEK_END ? size
                                                           : 0);
        // The place just behind the last byte is allowed: the library seeks there to learn the
        // size.
        if (place < 0 || place > size)
            return -1;
        from->place = size_t(place);
        return 0;
    };
    calls.tell_func = [](void* source) { return long(static_cast<Source*>(source)->place); };
    if (ov_open_callbacks(&m_Source, m_File.get(), nullptr, 0, calls) != 0)
        throw std::runtime_error("no Ogg Vorbis sound");
    const vorbis_info* info = ov_info(m_File.get(), -1);
    m_ChannelCount = info->channels;
    m_Rate = int32_t(info->rate);
    if (m_ChannelCount < 1 || m_ChannelCount > 2 || m_Rate < 1) {
        // The destructor doesn't run when the constructor throws, so the opened file is cleared
        // here.
        ov_clear(m_File.get());
        throw std::runtime_error("it has neither one nor two channels");
    }
}

SoundReader::~SoundReader() {
    ov_clear(m_File.get());
}

int64_t SoundReader::SampleCount() const {
    // The library answers with a negative error code if it can't tell the total; that becomes 0.
    return std::max<int64_t>(ov_pcm_total(m_File.get(), -1), 0);
}

void SoundReader::Read(std::vector<int16_t>& samples, size_t count) {
    // Counts single values over all channels: 100 samples in stereo are 200 values, or 400 bytes.
    // ov_read may deliver fewer than asked for, hence the loop, and the last resize cuts off what
    // wasn't filled.
    size_t begin = samples.size(), wanted = count * size_t(m_ChannelCount), read = 0;
    samples.resize(begin + wanted);
    while (read < wanted) {
        int stream = 0;
        long bytes = ov_read(m_File.get(), reinterpret_cast<char*>(&samples[begin + read]),
                             int((wanted - read) * sizeof(int16_t)), 0, 2, 1, &stream);
        if (bytes == OV_HOLE)
            continue; // a damaged spot is skipped
        if (bytes <= 0)
            break;
        read += size_t(bytes) / sizeof(int16_t);
    }
    samples.resize(begin + read);
}

void SoundReader::GoTo(float seconds) {
    ov_pcm_seek(m_File.get(), std::min(ogg_int64_t(seconds * float(m_Rate)), ogg_int64_t(SampleCount())));
}

AudioClip::AudioClip(std::string name, std::string_view content) : m_Bytes(content) {
    SetName(std::move(name));
    try {
        SoundReader reader(m_Bytes);
        m_ChannelCount = reader.ChannelCount();
        // Divided as double, since whole numbers would lose the fraction: 66150 samples at a rate
        // of 44100 last 1.5 seconds, not 1.
        m_Length = float(double(reader.SampleCount()) / reader.Rate());
    } catch (const std::exception& error) {
        throw std::runtime_error("Sound " + Name() + ": " + error.what());
    }
}

} // namespace client
