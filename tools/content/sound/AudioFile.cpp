/*
 * Builds a whole sound file in memory and then writes it in one go, so an encoder that fails
 * leaves no half file. Wav writes the header and the samples by itself. OggEncoder feeds libvorbis
 * in pieces: samples become blocks, blocks packets and packets pages, which pile up in _bytes. An
 * encoder serves for one sound, as Encode ends the stream and gives the bytes away.
 */
#include "content/sound/AudioFile.h"

#include "base/File.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <stdexcept>

namespace content {
namespace {

constexpr float Quality = 0.5f;

std::string Wav(const Stereo& sound) {
    std::string bytes;
    // Writes the lowest byte first, as WAV wants it, whatever the machine's own order.
    const auto number = [&](uint32_t value, int size) {
        for (int i = 0; i < size; ++i) bytes += char(value >> 8 * i);
    };
    // Two sides of two bytes make 4. For 100 samples a side this is 400, and the size after "RIFF"
    // is 436: the file without its first 8 bytes.
    const auto data = uint32_t(sound.Size() * 4);
    bytes += "RIFF";
    number(36 + data, 4);
    bytes += "WAVEfmt ";
    number(16, 4);
    number(1, 2);  // plain samples
    number(2, 2);
    number(SampleRate, 4);
    number(SampleRate * 4, 4);
    number(4, 2);
    number(16, 2);
    bytes += "data";
    number(data, 4);
    // Without the clamp, 1.1 would become 36044, which reads as a negative number in 16 bits. Of a
    // negative value the low two bytes are kept: -1 gives -32767, written as 01 80.
    const auto sample = [&](float value) { number(uint32_t(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767)), 2); };
    for (size_t i = 0; i < sound.Size(); ++i) {
        sample(sound.left[i]);
        sample(sound.right[i]);
    }
    return bytes;
}

// Feeds the Vorbis encoder and collects the pages of the file.
class OggEncoder {
public:
    OggEncoder() {
        vorbis_info_init(&_info);
        if (vorbis_encode_init_vbr(&_info, 2, SampleRate, Quality) != 0)
            throw std::runtime_error("the Vorbis encoder does not start");
        vorbis_comment_init(&_comment);
        vorbis_analysis_init(&_state, &_info);
        vorbis_block_init(&_state, &_block);
        // The number of the stream goes into every page, so a fixed one keeps the bytes the same
        // from run to run.
        ogg_stream_init(&_stream, 1);
        ogg_packet head, comments, books;
        vorbis_analysis_headerout(&_state, &_comment, &head, &comments, &books);
        // The headers must come first, and the flush closes their last page, so that the sound
        // begins on a new one.
        for (ogg_packet* packet : {&head, &comments, &books}) ogg_stream_packetin(&_stream, packet);
        while (ogg_stream_flush(&_stream, &_page) != 0) TakePage();
    }
    ~OggEncoder() {
        // Goes back through the order of the constructor, with _info last because the state points
        // to it.
        ogg_stream_clear(&_stream);
        vorbis_block_clear(&_block);
        vorbis_dsp_clear(&_state);
        vorbis_comment_clear(&_comment);
        vorbis_info_clear(&_info);
    }
    // The members hold pointers to memory that the destructor frees, so a copy would free it
    // twice.
    OggEncoder(const OggEncoder&) = delete;
    OggEncoder& operator=(const OggEncoder&) = delete;

    std::string Encode(const Stereo& sound) {
        constexpr size_t step = 1024;
        for (size_t at = 0; at < sound.Size(); at += step) {
            const size_t size = std::min(step, sound.Size() - at);
            float** room = vorbis_analysis_buffer(&_state, int(size));
            std::copy_n(sound.left.data() + at, size, room[0]);
            std::copy_n(sound.right.data() + at, size, room[1]);
            Take(size);
        }
        // Drives out what the encoder still holds and marks the end. A sound without samples comes
        // here at once.
        Take(0);
        return std::move(_bytes);
    }

private:
    // No samples mean the end.
    void Take(size_t samples) {
        vorbis_analysis_wrote(&_state, int(samples));
        ogg_packet packet;
        // Each of these loops may give nothing or several results, as the encoder waits until it
        // has enough for a block.
        while (vorbis_analysis_blockout(&_state, &_block) == 1) {
            vorbis_analysis(&_block, nullptr);
            vorbis_bitrate_addblock(&_block);
            while (vorbis_bitrate_flushpacket(&_state, &packet) != 0) {
                ogg_stream_packetin(&_stream, &packet);
                while (ogg_stream_pageout(&_stream, &_page) != 0) TakePage();
            }
        }
    }

    void TakePage() {
        // Copied at once, since the page points into memory that the stream uses again.
        _bytes.append(reinterpret_cast<const char*>(_page.header), size_t(_page.header_len));
        _bytes.append(reinterpret_cast<const char*>(_page.body), size_t(_page.body_len));
    }

    vorbis_info _info;
    vorbis_comment _comment;
    vorbis_dsp_state _state;
    vorbis_block _block;
    ogg_stream_state _stream;
    ogg_page _page;
    std::string _bytes;
};

}  // namespace

void WriteAudioFile(const std::filesystem::path& file, const Stereo& sound) {
    const std::string bytes = file.extension() == ".wav" ? Wav(sound) : OggEncoder().Encode(sound);
    base::WriteFile(file, bytes);
}

}  // namespace content
