#pragma once

#include "engine/draw/Bitmap.h"

#include <memory>
#include <optional>
#include <string>

namespace engine {

// A film or a GIF in memory, decoded bit by bit by FFmpeg's libraries, which are opened when the first one is made.
// Any one thread at a time. The bytes may come from anybody: only MP4, WebM, Ogg, AVI and GIF are read, and they cannot
// name other files. Throws BadData for what is no such film, and Unavailable without the libraries.
class Film {
public:
    static constexpr int LargestSide = 1280;     // larger pictures are scaled down
    static constexpr double LongestSound = 180;  // seconds; after them a film is silent

    struct Frame {
        double time = 0;  // seconds from the start
        Bitmap picture;
    };

    explicit Film(std::string bytes);
    ~Film();

    double Length() const;  // in seconds; 0 if it does not tell
    // Degrees by which its pictures must be turned clockwise to stand upright, as a phone notes it.
    float Rotation() const;
    // The first picture from that time on; the next one costs least. None after the end, or after the place where the
    // file is cut off.
    std::optional<Frame> FrameFrom(double seconds);
    // All of it, as AudioClip::Make takes it. Empty if it has none.
    std::vector<float> Sound() const;

private:
    class Track;
    std::string _bytes;
    std::unique_ptr<Track> _video;
    double _lastTime = -1;  // of the last picture that was decoded
};

}  // namespace engine
