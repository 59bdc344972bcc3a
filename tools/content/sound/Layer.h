#pragma once

#include "content/sound/Node.h"
#include "content/sound/Signal.h"

#include <optional>
#include <vector>

namespace content {

// One note for an instrument: what the score and the part ask for, in seconds and hertz.
struct Tone {
    double hertz = 261.6;
    double length = 0.5;  // until the key is let go
    double level = 0;     // decibels from the middle loudness
    double gain = 1;      // without any change of colour
    double stretch = 1;   // how much longer it rings
    double bright = 0;    // octaves by which filters open
    double slide = 0;     // semitones that the pitch moves over the length
    uint32_t seed = 1;
};

// One of the voices that make up an instrument: a source, its envelope and its filters. See docs/sound.md.
class Layer {
public:
    explicit Layer(const Node& recipe);

    // Adds the note to `out`, which grows as needed.
    void Play(const Tone& tone, std::vector<float>& out) const;

private:
    enum class Source { Bar, String, Fm, Sine, Triangle, Saw, Square, White, Pink };
    struct Partial {
        double ratio, gain, seconds;
    };
    // A cutoff that moves; below 40 it means so many times the note's frequency.
    struct Cutoff {
        Filter::Pass pass;
        double from, to, seconds, resonance;
    };

    void ReadSource(const Node& recipe);
    double Seconds(const Tone& tone) const;
    double PitchAt(const Tone& tone, double seconds) const;
    double RingAt(const Tone& tone, double seconds) const;
    double EnvelopeAt(const Tone& tone, double seconds) const;

    double WaveAt(double phase, double step) const;
    void PlayBar(const Tone& tone, std::vector<float>& buffer) const;
    void PlayString(const Tone& tone, std::vector<float>& buffer) const;
    void PlayWave(const Tone& tone, std::vector<float>& buffer) const;
    void PlayNoise(const Tone& tone, std::vector<float>& buffer) const;
    void Shape(const Tone& tone, std::vector<float>& buffer) const;
    void PassFilter(const Cutoff& cutoff, const Tone& tone, std::vector<float>& buffer) const;

    Source _source = Source::Sine;
    std::vector<Partial> _partials;
    std::vector<Cutoff> _cutoffs;
    std::vector<double> _bend, _vibrato, _fm, _voices;
    std::optional<double> _fixedHertz;
    double _volume, _tune, _delay, _attack, _decay, _sustain, _release, _swell, _track, _touch;
    double _ring = 1, _damp = 0.3, _pick = 0.2;
};

}  // namespace content
