/*
 * Encodes a sine wave with libvorbis and returns the finished Ogg pages in one string. The headers
 * are written first, then blocks of up to 1024 samples pass through analysis and bitrate
 * management into packets, which the Ogg stream gathers into pages. The encoder's objects build on
 * one another, so they are set up in order and cleared in reverse.
 */
#pragma once

#include <cmath>
#include <numbers>
#include <string>
#include <vorbis/vorbisenc.h>

namespace client {

// A tone at half the full loudness, as the bytes of an Ogg Vorbis file.
inline std::string MakeTone(float seconds, float hertz = 440, int32_t channelCount = 1) {
    constexpr int32_t RATE = 22050;
    vorbis_info info;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, channelCount, RATE, 0.5f);
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);

    std::string bytes;
    auto write = [&](auto nextPage) {
        // The page points into memory of the stream that a later call may reuse, so its bytes are
        // copied out at once.
        for (ogg_page page; nextPage(&stream, &page) != 0;) {
            bytes.append(reinterpret_cast<char*>(page.header), size_t(page.header_len));
            bytes.append(reinterpret_cast<char*>(page.body), size_t(page.body_len));
        }
    };
    ogg_packet headers[3];
    vorbis_analysis_headerout(&state, &comment, &headers[0], &headers[1], &headers[2]);
    for (ogg_packet& header : headers)
        ogg_stream_packetin(&stream, &header);
    // Vorbis wants the sound to begin on a fresh page, so the headers are forced out even if their
    // page isn't full.
    write(ogg_stream_flush);

    auto total = int32_t(seconds * RATE);
    // Half a second is 11025 samples: ten rounds of 1024 and a last one of 785.
    for (int32_t begin = 0; begin <= total; begin += 1024) {
        int32_t count = std::min(total - begin, 1024);
        float** samples = vorbis_analysis_buffer(&state, 1024);
        for (int32_t i = 0; i < count; ++i) {
            for (int32_t channel = 0; channel < channelCount; ++channel)
                samples[channel][i] =
                    0.5f * std::sin(float(begin + i) * hertz * 2 * std::numbers::pi_v<float> / RATE);
        }
        vorbis_analysis_wrote(&state, count);
        if (count == 0 || begin + 1024 > total)
            vorbis_analysis_wrote(&state, 0); // the end
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet) != 0;) {
                ogg_stream_packetin(&stream, &packet);
                write(ogg_stream_pageout);
            }
        }
        if (count < 1024)
            break;
    }
    write(ogg_stream_flush);
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return bytes;
}

} // namespace client
