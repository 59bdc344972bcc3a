/*
 * Turns the texts of a clip into tracks and events that can be played. Prepare reads each text,
 * logs and leaves out those that make no sense, then settles the length and puts the events in
 * order of time. That order matters to whoever plays the clip, as it stops at the first event that
 * is still to come.
 */
#include "engine/motion/Clip.h"

#include "engine/assets/Assets.h"
#include "engine/motion/MotionKind.h"
#include "engine/motion/Words.h"

#include <algorithm>

namespace engine {

DESCRIBE(Clip, FIELD(length), FIELD(loop), FIELD(tracks), FIELD(events));

namespace {

float EndOf(const ClipTrack& track) {
    if (track.isCurve) return track.curve.Keys() ? track.curve.Duration() : 0;
    if (track.isGradient) return track.colors.Keys().back().time;
    return track.steps.empty() ? 0 : track.steps.back().first;
}

}  // namespace

// To be called once, as what is read is added to the lists.
void Clip::Prepare(const std::string& name) {
    for (const auto& [key, text] : tracks) {
        if (!ReadTrack(key, text)) base::LogError("{}: '{}' is no course for {}", name, text, key);
    }
    for (const auto& text : events) {
        if (!ReadEvent(text)) base::LogError("{}: '{}' is no event: it needs a time and a method", name, text);
    }
    if (length <= 0) {
        for (const auto& track : _tracks) length = std::max(length, EndOf(track));
        // An event at "end" is at infinity until the length is known, so it has no say in it.
        for (const auto& event : _events) length = std::max(length, std::isinf(event.time) ? 0 : event.time);
    }
    // With a length of 0.35, "end" becomes 0.35, and so does an event at 0.5. Those at the same
    // time keep the order in which they were written.
    for (auto& event : _events) event.time = std::clamp(event.time, 0.0f, length);
    std::stable_sort(_events.begin(), _events.end(), [](auto& a, auto& b) { return a.time < b.time; });
}

bool Clip::ReadTrack(const std::string& key, const std::string& text) {
    const size_t colon = key.find(':');
    ClipTrack track;
    if (colon != key.npos) track.path = key.substr(0, colon);
    track.target = key.substr(colon == key.npos ? 0 : colon + 1);
    track.isCurve = base::ValueText<Curve>::Read(text, track.curve) && track.curve.Keys();
    track.isGradient = !track.isCurve && base::ValueText<Gradient>::Read(text, track.colors);
    // Whether a text such as "0:1" is a number, a colour or the name of a sprite is for what it changes to say.
    std::string_view rest = text, word;
    bool isSteps = true;
    // Each word is a time and what holds from then on: "0:1" gives the step "1" at 0, even if the
    // text is a curve too.
    while (TakeWord(rest, word)) {
        float time = 0;
        isSteps = isSteps && TakeNumber(word, time) && !word.empty();
        if (isSteps) track.steps.emplace_back(time, word);
    }
    if (!track.isCurve && !track.isGradient && (!isSteps || track.steps.empty())) return false;
    _tracks.push_back(std::move(track));
    return true;
}

// "0.3 OnShown", "end Sparkles:Play", "0 PlaySound ButtonClick"
bool Clip::ReadEvent(std::string_view text) {
    std::string_view time, method;
    ClipEvent event;
    if (!TakeWord(text, time) || !TakeWord(text, method)) return false;
    if (time == "end") {
        event.time = INFINITY;
    } else if (!IsNumber(time, event.time)) {
        return false;
    }
    const size_t colon = method.find(':');
    if (colon != method.npos) event.path = method.substr(0, colon);
    event.method = method.substr(colon == method.npos ? 0 : colon + 1);
    // If nothing follows the method, the position found is npos; the smaller of the two then
    // empties the text.
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    event.argument = text;
    _events.push_back(std::move(event));
    return true;
}

}  // namespace engine

DEFINE_ASSET_KIND(engine::Clip, engine::MotionKind<engine::Clip>({"tracks", "events", "length"}))
