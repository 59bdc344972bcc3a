/*
 * Decodes films from memory with FFmpeg, whose functions are looked up in shared libraries through
 * the AV macro. A Track owns a demuxer and a decoder for either the pictures or the sound, and
 * reads through FilmBytes, which only views the string in Film. FrameFrom keeps one picture track
 * and its position in _lastTime; it goes forwards on that track and begins a new one to go back.
 * Sound uses a track of its own and so leaves that position alone.
 */
#include "engine/film/Film.h"

#include "base/SharedLibrary.h"
#include "engine/audio/AudioClip.h"
#include "engine/draw/PictureFile.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/display.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {

namespace {

struct FFmpeg {
    // The major version comes from the headers this was compiled with, because the code reaches
    // into FFmpeg's structs, whose layout may change between major versions.
    base::SharedLibrary util{"libavutil.so." AV_STRINGIFY(LIBAVUTIL_VERSION_MAJOR)};
    base::SharedLibrary codec{"libavcodec.so." AV_STRINGIFY(LIBAVCODEC_VERSION_MAJOR)};
    base::SharedLibrary format{"libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR)};
    base::SharedLibrary scale{"libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR)};
    base::SharedLibrary resample{"libswresample.so." AV_STRINGIFY(LIBSWRESAMPLE_VERSION_MAJOR)};

    FFmpeg() { FUNCTION_OF(util, av_log_set_level)(AV_LOG_QUIET); }
    static const FFmpeg& Get() {
        static const FFmpeg libraries;
        return libraries;
    }
};
// decltype takes the signature from FFmpeg's header, so a call through the macro is type-checked
// like a direct one.
#define AV(library, name) FFmpeg::Get().library.Get<decltype(name)>(#name)

// For all that FFmpeg frees by the address of its pointer.
template <class T>
class FFmpegObject {
public:
    FFmpegObject(T* object, void (*release)(T**)) : _object(object), _release(release) {}
    FFmpegObject(const FFmpegObject&) = delete;
    ~FFmpegObject() { _release(&_object); }

    T* Get() const { return _object; }
    T* operator->() const { return _object; }
    // For functions that fill in or replace the pointer. The destructor then releases whatever
    // stands there at the end, which may be null.
    T** Address() { return &_object; }

private:
    T* _object;
    void (*_release)(T**);
};

// Lets FFmpeg read from memory.
struct FilmBytes {
    std::string_view bytes;
    int64_t place = 0;

    AVIOContext* MakeReader() {
        constexpr int bufferSize = 1 << 14;
        auto* buffer = static_cast<uint8_t*>(AV(util, av_malloc)(bufferSize));
        return AV(format, avio_alloc_context)(buffer, bufferSize, 0, this, Read, nullptr, Seek);
    }
    static void FreeReader(AVIOContext** reader) {
        // FFmpeg may have replaced the buffer from MakeReader, so the current one is freed, and
        // before the context, which does not free it.
        AV(util, av_freep)(&(*reader)->buffer);
        AV(format, avio_context_free)(reader);
    }
    static int Read(void* opaque, uint8_t* to, int wanted) {
        auto& self = *static_cast<FilmBytes*>(opaque);
        // Zero or negative once the place is at or beyond the end, where Seek may put it; that
        // reads as the end of the file.
        const int64_t count = std::min<int64_t>(wanted, std::ssize(self.bytes) - self.place);
        if (count <= 0) return AVERROR_EOF;
        std::memcpy(to, self.bytes.data() + self.place, size_t(count));
        self.place += count;
        return int(count);
    }
    static int64_t Seek(void* opaque, int64_t offset, int whence) {
        auto& self = *static_cast<FilmBytes*>(opaque);
        // FFmpeg asks for the size this way; the place must not move.
        if (whence & AVSEEK_SIZE) return std::ssize(self.bytes);
        if (whence != SEEK_SET || offset < 0) return -1;
        return self.place = offset;
    }
};

}  // namespace

// The pictures or the sound of a film, in their order.
class Film::Track {
public:
    Track(std::string_view bytes, AVMediaType type) : _bytes{bytes} {
        OpenFile();
        const AVCodec* codec = nullptr;
        _index = AV(format, av_find_best_stream)(_file.Get(), type, -1, -1, &codec, 0);
        // Without such a stream the index stays negative, which Exists() reports. The methods that
        // use Stream() or the decoder need it to be true.
        if (_index < 0) return;
        *_decoder.Address() = AV(codec, avcodec_alloc_context3)(codec);
        AV(codec, avcodec_parameters_to_context)(_decoder.Get(), Stream().codecpar);
        _decoder->max_pixels = MostPixels;
        if (AV(codec, avcodec_open2)(_decoder.Get(), codec, nullptr) < 0) _index = -1;
    }
    ~Track() { AV(scale, sws_freeContext)(_scaler); }

    bool Exists() const { return _index >= 0; }
    // An unknown duration is a huge negative number in FFmpeg, which becomes 0 here.
    double Length() const { return std::max(0.0, double(_file->duration) / AV_TIME_BASE); }

    float Rotation() const {
        size_t size = 0;
        const uint8_t* matrix = AV(format, av_stream_get_side_data)(&Stream(), AV_PKT_DATA_DISPLAYMATRIX, &size);
        if (!matrix || size < 9 * sizeof(int32_t)) return 0;
        const double leftwards = AV(util, av_display_rotation_get)(reinterpret_cast<const int32_t*>(matrix));
        // FFmpeg counts anticlockwise from -180 to 180, and gives NaN for a matrix without a
        // rotation. So -90 becomes 450 and then 90 clockwise, and 90 becomes 270.
        return std::isnan(leftwards) ? 0 : float(std::fmod(360 - leftwards, 360));
    }

    // Null at the end. It is valid until the next call.
    AVFrame* Next() {
        // Asks the decoder first and feeds it a packet only when it wants more, since one packet
        // may yield no picture or several. At the end of the file a null packet makes it hand out
        // what it still holds back; if it refuses that, there is nothing left to wait for.
        for (;;) {
            const int result = AV(codec, avcodec_receive_frame)(_decoder.Get(), _frame.Get());
            if (result != AVERROR(EAGAIN)) return result == 0 ? _frame.Get() : nullptr;
            const bool isOver = AV(format, av_read_frame)(_file.Get(), _packet.Get()) < 0;
            // A damaged packet is passed over, and the next key picture mends it.
            if (isOver || _packet->stream_index == _index) {
                const int sent = AV(codec, avcodec_send_packet)(_decoder.Get(), isOver ? nullptr : _packet.Get());
                if (isOver && sent < 0) return nullptr;
            }
            // Also drops packets of the other streams, and must come before the packet is read
            // into again.
            AV(codec, av_packet_unref)(_packet.Get());
        }
    }

    double TimeOf(const AVFrame& frame) const {
        if (frame.best_effort_timestamp == AV_NOPTS_VALUE) return 0;
        // Stamps count in the stream's time base from its own start: with a base of 1/1000 and a
        // start of 500, stamp 2500 is 2 seconds.
        return std::max(0.0, (double(frame.best_effort_timestamp) - Start()) * av_q2d(Stream().time_base));
    }

    // To the last key picture before that time.
    void GoBefore(double seconds) {
        // The reverse of TimeOf: with the same base and start, 2 seconds give 500 + 2000 = 2500.
        const auto stamp = int64_t(Start() + seconds / av_q2d(Stream().time_base));
        AV(format, av_seek_frame)(_file.Get(), _index, stamp, AVSEEK_FLAG_BACKWARD);
        // The decoder still holds pictures from the old place, and after the end it would take no
        // more packets without this.
        AV(codec, avcodec_flush_buffers)(_decoder.Get());
    }

    Bitmap PictureOf(const AVFrame& frame) {
        // Shrinks by the longer side and never enlarges: 2560 by 1440 has a share of 0.5 and
        // becomes 1280 by 720. A very thin picture keeps at least one pixel each way.
        const double share = std::min(1.0, double(LargestSide) / std::max({frame.width, frame.height, 1}));
        Bitmap picture(std::max(1, int(frame.width * share)), std::max(1, int(frame.height * share)));
        // Reuses the scaler while sizes and format stay the same; otherwise it frees the old one,
        // so the result must replace _scaler.
        _scaler = AV(scale, sws_getCachedContext)(_scaler, frame.width, frame.height, AVPixelFormat(frame.format),
                                                  picture.width, picture.height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr,
                                                  nullptr, nullptr);
        if (!_scaler) throw base::BadData("the film's pictures are of an unknown kind");
        // The scaler may write beyond the end of a row.
        const size_t row = size_t(picture.width) * 4, paddedRow = (row + 127) / 64 * 64;
        std::vector<uint8_t> padded(paddedRow * size_t(picture.height));
        uint8_t* const planes[4]{padded.data()};
        const int strides[4]{int(paddedRow)};
        AV(scale, sws_scale)(_scaler, frame.data, frame.linesize, 0, frame.height, planes, strides);
        for (size_t y = 0; y < size_t(picture.height); y++) {
            // FFmpeg's first row is the top one, a Bitmap's the lowest: of 720 rows, row 0 goes to
            // 719.
            std::memcpy(&picture.pixels[row * (size_t(picture.height) - 1 - y)], &padded[paddedRow * y], row);
        }
        Premultiply(picture);
        return picture;
    }

private:
    // Limits the area and not the sides, in the probing as well as in the decoder.
    static constexpr int64_t MostPixels = 4096 * 4096;

    void OpenFile() {
        _file->pb = _reader.Get();
        FFmpegObject<AVDictionary> options(nullptr, AV(util, av_dict_free));
        AV(util, av_dict_set)(options.Address(), "format_whitelist", "mov,matroska,ogg,avi,gif", 0);
        AV(util, av_dict_set)(options.Address(), "protocol_whitelist", "none", 0);
        if (AV(format, avformat_open_input)(_file.Address(), "", nullptr, options.Address()) < 0 || !LookIntoStreams())
            throw base::BadData("not a readable film");
    }
    // That already decodes pictures, which may be larger than the file says at first.
    bool LookIntoStreams() {
        // FFmpeg expects one dictionary for each stream and leaves in them the options it did not
        // use, so they are freed whatever the result.
        std::vector<AVDictionary*> limits(_file->nb_streams);
        for (AVDictionary*& limit : limits) AV(util, av_dict_set_int)(&limit, "max_pixels", MostPixels, 0);
        const int result = AV(format, avformat_find_stream_info)(_file.Get(), limits.data());
        for (AVDictionary*& limit : limits) AV(util, av_dict_free)(&limit);
        return result >= 0;
    }
    const AVStream& Stream() const { return *_file->streams[_index]; }
    double Start() const { return Stream().start_time == AV_NOPTS_VALUE ? 0 : double(Stream().start_time); }

    FilmBytes _bytes;
    // The reader keeps the address of _bytes, so a track must stay where it was made. Members go
    // in reverse order, which closes the file before its reader.
    FFmpegObject<AVIOContext> _reader{_bytes.MakeReader(), FilmBytes::FreeReader};
    FFmpegObject<AVFormatContext> _file{AV(format, avformat_alloc_context)(), AV(format, avformat_close_input)};
    FFmpegObject<AVCodecContext> _decoder{nullptr, AV(codec, avcodec_free_context)};
    FFmpegObject<AVPacket> _packet{AV(codec, av_packet_alloc)(), AV(codec, av_packet_free)};
    FFmpegObject<AVFrame> _frame{AV(util, av_frame_alloc)(), AV(util, av_frame_free)};
    SwsContext* _scaler = nullptr;
    int _index = -1;
};

Film::Film(std::string bytes) : _bytes(std::move(bytes)), _video(std::make_unique<Track>(_bytes, AVMEDIA_TYPE_VIDEO)) {
    if (!_video->Exists()) throw base::BadData("the film has no pictures");
}

Film::~Film() = default;

double Film::Length() const { return _video->Length(); }
float Film::Rotation() const { return _video->Rotation(); }

std::optional<Film::Frame> Film::FrameFrom(double seconds) {
    // In seconds. Shorter ways are decoded through, longer ones go by way of a key picture: from
    // 5, a request for 6 reads on and one for 8 jumps.
    constexpr double worthAJump = 2;
    // Not every kind of file can be wound back, but each can be begun anew.
    const bool isBehind = seconds <= _lastTime;
    // The same time again counts as behind, too, because the track has already passed that
    // picture.
    if (isBehind) _video = std::make_unique<Track>(_bytes, AVMEDIA_TYPE_VIDEO);
    if (isBehind) _lastTime = -1;
    if (seconds > std::max(_lastTime, 0.0) + worthAJump) _video->GoBefore(seconds);

    while (const AVFrame* frame = _video->Next()) {
        _lastTime = _video->TimeOf(*frame);
        // Earlier pictures have to be decoded, as later ones build on them, but only the one
        // wanted is scaled and copied.
        if (_lastTime >= seconds) return Frame{_lastTime, _video->PictureOf(*frame)};
    }
    // The track has run out, so a request for this time or an earlier one must begin anew, even if
    // no picture was decoded on the way.
    _lastTime = std::max(_lastTime, seconds);
    return std::nullopt;
}

std::vector<float> Film::Sound() const {
    Track track(_bytes, AVMEDIA_TYPE_AUDIO);
    if (!track.Exists()) return {};
    FFmpegObject<SwrContext> resampler(AV(resample, swr_alloc)(), AV(resample, swr_free));
    FFmpegObject<AVFrame> converted(AV(util, av_frame_alloc)(), AV(util, av_frame_free));
    std::vector<float> samples;
    while (const AVFrame* frame = track.Next()) {
        // Set for each frame, because av_frame_unref below clears them. The resampler sets itself
        // up from the first pair of frames; if a later one differs in kind, the conversion fails
        // and the sound so far is kept.
        AV(util, av_channel_layout_default)(&converted->ch_layout, 2);
        converted->sample_rate = AudioClip::Rate;
        converted->format = AV_SAMPLE_FMT_FLT;
        if (AV(resample, swr_convert_frame)(resampler.Get(), converted.Get(), frame) < 0) break;
        const auto* both = reinterpret_cast<const float*>(converted->data[0]);
        samples.insert(samples.end(), both, both + converted->nb_samples * 2);
        AV(util, av_frame_unref)(converted.Get());
        // Left and right count separately, hence the 2. The last frame is kept whole, so the
        // result may run slightly over.
        if (double(samples.size()) > LongestSound * AudioClip::Rate * 2) break;
    }
    return samples;
}

#undef AV

}  // namespace engine
