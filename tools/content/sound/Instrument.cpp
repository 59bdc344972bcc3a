#include "content/sound/Instrument.h"

#include "content/sound/Master.h"
#include "content/sound/Score.h"

namespace content {
namespace {

// The loudest moment of a note at `mf`, in LUFS. Every instrument has the same, so that parts are easy to balance.
constexpr double NoteLoudness = -14;

}  // namespace

Instrument::Instrument(const std::filesystem::path& file) {
    const Node recipe = Node::Load(file);
    for (const Node& layer : recipe.Get("layers").Items()) _layers.emplace_back(layer);
    if (const Node* pitch = recipe.Find("pitch")) _pitch = ReadPitch(pitch->AsText(), *pitch);
    _wet = recipe.Number("wet", 0.15);
    recipe.RefuseUnknown();

    Tone tone;
    tone.hertz = 440 * std::exp2((_pitch - 69) / 12);
    Stereo note;
    note.left = note.right = Play(tone);
    _level = NoteLoudness - Loudness(note, true);
}

std::vector<float> Instrument::Play(const Tone& written) const {
    Tone tone = written;
    tone.gain = Gain(_level);
    std::vector<float> sound;
    for (const Layer& layer : _layers) layer.Play(tone, sound);
    return sound;
}

}  // namespace content
