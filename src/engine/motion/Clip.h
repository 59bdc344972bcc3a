#pragma once

#include "base/Describe.h"
#include "engine/assets/Asset.h"
#include "engine/motion/Curve.h"

namespace engine {

// One thing that a clip changes.
struct ClipTrack {
    std::string path;                                  // of the object below the clip's own; empty: that itself
    std::string target;                                // "scale", "Image.sprite" …
    Curve curve;                                       // for numbers
    Gradient colors;                                   // for colours
    std::vector<std::pair<float, std::string>> steps;  // for everything else
    bool isCurve = false, isGradient = false;
};

struct ClipEvent {
    float time = 0;
    std::string path, method, argument;
};

// A motion that somebody drew: what changes, and how, as curves over time. docs/motion.md tells what can change.
//
//     {"tracks": {"scale": "0:0 0.2:1.12 0.35:1", "Star:angle": "0:-30 0.35:0 OutBack"}, "events": ["0.2 OnShown"]}
//
// Places, angles, sizes and opacity count from those that the object has without it.
class Clip {
public:
    DESCRIBED;
    float length = 0;  // in seconds; 0: until its last key or event
    bool loop = false;
    base::OrderedMap<std::string, std::string> tracks;  // "Panel/Title:scale": its curve
    std::vector<std::string> events;                    // time or "end", method, argument

    // To be called once the fields are there; logs what is wrong with them.
    void Prepare(const std::string& name);
    const std::vector<ClipTrack>& Tracks() const { return _tracks; }
    const std::vector<ClipEvent>& Events() const { return _events; }  // by time; none behind the end

private:
    bool ReadTrack(const std::string& key, const std::string& text);
    bool ReadEvent(std::string_view text);

    std::vector<ClipTrack> _tracks;
    std::vector<ClipEvent> _events;
};

}  // namespace engine

ASSET_KIND(engine::Clip);
