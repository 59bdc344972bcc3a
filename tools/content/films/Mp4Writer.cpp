/*
 * Encodes pictures as MPEG-4 video and samples as AAC sound into one MP4 file, using FFmpeg's
 * libraries. The constructor sets up both tracks, opens the file and writes its header. AddPicture
 * and AddSound then fill the frame of their track and pass it to the encoder, whose packets go to
 * the shared file. Finish must come last, since the encoders hold data back and the file is not
 * complete without its trailer.
 */
#include "content/films/Mp4Writer.h"

#include "base/Error.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

#include <algorithm>

namespace content {

namespace {

void NeedEncoded(int result) {
    // FFmpeg reports failure as a negative number, while zero and above mean success.
    if (result < 0) throw base::Unavailable("the film cannot be encoded: error " + std::to_string(result));
}

// The pictures or the sound.
class EncodedTrack {
public:
    // The encoder and frame are open to the caller, who sets size or sample format before Join.
    // Copying is forbidden because the destructor frees the raw pointers.
    explicit EncodedTrack(AVCodecID codec) : encoder(avcodec_alloc_context3(avcodec_find_encoder(codec))) {}
    EncodedTrack(const EncodedTrack&) = delete;
    ~EncodedTrack() {
        av_packet_free(&_packet);
        av_frame_free(&frame);
        avcodec_free_context(&encoder);
    }

    // Once the encoder and the frame are set up.
    void Join(AVFormatContext* file) {
        _file = file;
        // MP4 keeps the codec's setup in the file header instead of in the packets, and the
        // encoder must know this before it is opened.
        encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER | AV_CODEC_FLAG_BITEXACT;
        NeedEncoded(avcodec_open2(encoder, nullptr, nullptr));
        _stream = avformat_new_stream(file, nullptr);
        NeedEncoded(avcodec_parameters_from_context(_stream->codecpar, encoder));
        // The frame size is known only once the encoder is open. It is 0 for pictures, whose
        // buffer follows from width, height and format instead.
        frame->nb_samples = encoder->frame_size;
        frame->pts = 0;
        NeedEncoded(av_frame_get_buffer(frame, 0));
    }

    // Null for what the encoder has held back.
    void Write(const AVFrame* next) {
        NeedEncoded(avcodec_send_frame(encoder, next));
        // One frame may give no packet yet, or several. The loop ends when the encoder wants more
        // input or is drained.
        while (avcodec_receive_packet(encoder, _packet) == 0) {
            // The encoder counts in its own unit, and the header may have given the stream
            // another. Picture 30 in units of 1/20 second must still come at 1.5 seconds.
            av_packet_rescale_ts(_packet, encoder->time_base, _stream->time_base);
            _packet->stream_index = _stream->index;
            // This takes over the packet's data and leaves the packet blank for the next round. It
            // also holds packets back until both tracks can be put in order of time.
            NeedEncoded(av_interleaved_write_frame(_file, _packet));
        }
    }

    AVCodecContext* encoder;
    AVFrame* frame = av_frame_alloc();

private:
    AVFormatContext* _file = nullptr;
    AVStream* _stream = nullptr;
    AVPacket* _packet = av_packet_alloc();
};

}  // namespace

struct Mp4Writer::State {
    AVFormatContext* file = nullptr;
    SwsContext* scaler = nullptr;
    EncodedTrack pictures{AV_CODEC_ID_MPEG4}, sound{AV_CODEC_ID_AAC};

    // The output is closed before the context that points to it is freed. The streams go with the
    // context, and the tracks then free only what is their own.
    ~State() {
        sws_freeContext(scaler);
        if (file) avio_closep(&file->pb);
        avformat_free_context(file);
    }
};

Mp4Writer::Mp4Writer(const std::filesystem::path& file, int width, int height) : _state(std::make_unique<State>()) {
    av_log_set_level(AV_LOG_ERROR);
    NeedEncoded(avformat_alloc_output_context2(&_state->file, nullptr, "mp4", nullptr));
    _state->file->flags |= AVFMT_FLAG_BITEXACT;

    EncodedTrack& pictures = _state->pictures;
    pictures.frame->width = pictures.encoder->width = width;
    pictures.frame->height = pictures.encoder->height = height;
    pictures.frame->format = pictures.encoder->pix_fmt = AV_PIX_FMT_YUV420P;
    pictures.encoder->time_base = {1, PicturesASecond};
    // One full picture a second, so that a player can jump to about any second.
    pictures.encoder->gop_size = PicturesASecond;
    pictures.encoder->qmax = 3;  // drawings have sharp edges
    pictures.encoder->bit_rate = 1'500'000;
    pictures.Join(_state->file);

    EncodedTrack& sound = _state->sound;
    av_channel_layout_default(&sound.encoder->ch_layout, 1);
    av_channel_layout_default(&sound.frame->ch_layout, 1);
    // Floats with a plane for each channel. With one channel, the first plane takes the samples
    // just as AddSound receives them.
    sound.frame->format = sound.encoder->sample_fmt = AV_SAMPLE_FMT_FLTP;
    sound.encoder->sample_rate = SamplesASecond;
    sound.encoder->time_base = {1, SamplesASecond};
    sound.Join(_state->file);

    // Both sizes are the same, so this only converts the colours.
    _state->scaler = sws_getContext(width, height, AV_PIX_FMT_RGBA, width, height, AV_PIX_FMT_YUV420P, SWS_BICUBIC,
                                    nullptr, nullptr, nullptr);
    NeedEncoded(avio_open(&_state->file->pb, file.c_str(), AVIO_FLAG_WRITE));
    // With its index in front, the beginning of the file can be played without the rest.
    AVDictionary* options = nullptr;
    av_dict_set(&options, "movflags", "faststart", 0);
    // To move the index to the front, the muxer opens the finished file again by this name. The
    // context owns the copy and frees it.
    _state->file->url = av_strdup(file.c_str());
    const int result = avformat_write_header(_state->file, &options);
    // Freed before the result is checked, since NeedEncoded may throw.
    av_dict_free(&options);
    NeedEncoded(result);
}

// Defined here because State must be complete where it is destroyed.
Mp4Writer::~Mp4Writer() = default;

void Mp4Writer::AddPicture(const Pixels& picture) {
    AVFrame* frame = _state->pictures.frame;
    // The encoder may still refer to the last picture's buffer. In that case the frame gets a new
    // one, so that the old picture is not painted over.
    NeedEncoded(av_frame_make_writable(frame));
    const uint8_t* const planes[4]{reinterpret_cast<const uint8_t*>(picture.colours.data())};
    const int strides[4]{picture.width * 4};
    sws_scale(_state->scaler, planes, strides, 0, picture.height, frame->data, frame->linesize);
    _state->pictures.Write(frame);
    frame->pts++;
}

void Mp4Writer::AddSound(const std::vector<float>& samples) {
    AVFrame* frame = _state->sound.frame;
    // The time stamp counts samples and so doubles as the position in the input. That is why the
    // whole sound must come in one call.
    for (; frame->pts + frame->nb_samples <= std::ssize(samples); frame->pts += frame->nb_samples) {
        NeedEncoded(av_frame_make_writable(frame));
        std::copy_n(samples.begin() + frame->pts, frame->nb_samples, reinterpret_cast<float*>(frame->data[0]));
        _state->sound.Write(frame);
    }
}

void Mp4Writer::Finish() {
    // Both encoders are drained before the trailer, which writes the index of the packets. Closing
    // here lets a failed last write be reported, and leaves the destructor nothing to close.
    _state->pictures.Write(nullptr);
    _state->sound.Write(nullptr);
    NeedEncoded(av_write_trailer(_state->file));
    NeedEncoded(avio_closep(&_state->file->pb));
}

}  // namespace content
