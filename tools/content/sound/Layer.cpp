/*
 * Reads one layer of an instrument from its recipe and renders single notes of it. The constructor
 * takes in all settings and refuses a recipe with a field that it did not look up. `Play` then
 * settles the pitch, works out from it how long the note lasts, has one generator fill a fresh
 * buffer, filters and shapes that, and mixes it into the output. Pitch, cutoffs and envelope are
 * worked out once per block of samples, not for each one. Playing changes nothing in the layer:
 * what differs between notes comes in with the tone.
 */
#include "content/sound/Layer.h"

#include "content/sound/Score.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

namespace content {
namespace {

constexpr double MiddleC = 261.63;
// How many samples share one pitch and one cutoff.
constexpr size_t Block = 32;

// Takes the corners out of a saw or a square, which would ring as false tones.
double Corner(double phase, double step) {
    // The jump lies at phase 0, and the value is bent over one step on either side of it. A saw is
    // -1 at phase 0 and has -1 subtracted, which gives 0; just below phase 1 it is 1 and has 1
    // subtracted, which gives 0 as well. The phase must lie in [0, 1).
    if (phase < step) return -(1 - phase / step) * (1 - phase / step);
    if (phase > 1 - step) return (1 + (phase - 1) / step) * (1 + (phase - 1) / step);
    return 0;
}

}  // namespace

Layer::Layer(const Node& recipe)
    : _volume(recipe.Number("volume", 0)),
      _tune(recipe.Number("tune", 0)),
      _delay(recipe.Number("delay", 0)),
      _attack(recipe.Number("attack", 0.002)),
      _decay(recipe.Number("decay", 0)),
      _sustain(recipe.Number("sustain", 0)),
      _release(recipe.Number("release", 0.15)),
      _swell(recipe.Number("swell", 0)),
      _track(recipe.Number("track", 0.5)),
      _touch(recipe.Number("touch", 1)) {
    ReadSource(recipe);
    const double resonance = recipe.Number("resonance", 0.7);
    // A lone number is a cutoff that stays, with `from` equal to `to`. The filters run in the
    // order low, high, band, whatever the order in the recipe.
    for (const auto& [field, pass] : {std::pair("low", Filter::Pass::Low), std::pair("high", Filter::Pass::High),
                                      std::pair("band", Filter::Pass::Band)}) {
        const std::vector<double> way = recipe.Numbers(field, {});
        if (way.empty()) continue;
        if (way.size() == 2) recipe.Get(field).Fail("a moving cutoff is [from, to, seconds]");
        _cutoffs.push_back({pass, way[0], way.size() > 2 ? way[1] : way[0], way.size() > 2 ? way[2] : 1, resonance});
    }
    // `Numbers` returns at least as many values as the default has, so the code below indexes
    // these lists without a check.
    _bend = recipe.Numbers("bend", {0, 0.05});
    _vibrato = recipe.Numbers("vibrato", {0, 5, 0});
    _voices = recipe.Numbers("voices", {1, 8});
    if (const Node* pitch = recipe.Find("pitch"))
        _fixedHertz = 440 * std::exp2((ReadPitch(pitch->AsText(), *pitch) - 69) / 12);
    // Must stay behind all the reads above, because a field counts as known only once it has been
    // looked up.
    recipe.RefuseUnknown();
}

// The first source found wins and the others are not looked up, so a recipe with both "bar" and
// "wave" is refused at the end of the constructor. So is "damp" or "pick" without a string.
void Layer::ReadSource(const Node& recipe) {
    static const std::map<std::string, Source> waves = {{"sine", Source::Sine},   {"triangle", Source::Triangle},
                                                        {"saw", Source::Saw},     {"square", Source::Square},
                                                        {"white", Source::White}, {"pink", Source::Pink}};
    if (const Node* bar = recipe.Find("bar")) {
        _source = Source::Bar;
        for (const Node& partial : bar->Items()) {
            if (partial.Items().size() != 3) partial.Fail("a partial is [times the pitch, decibels, seconds]");
            _partials.push_back(
                {partial.Items()[0].AsNumber(), Gain(partial.Items()[1].AsNumber()), partial.Items()[2].AsNumber()});
        }
    } else if (recipe.Find("string")) {
        _source = Source::String;
        _ring = recipe.Number("string", 1);
        _damp = recipe.Number("damp", 0.3);
        _pick = recipe.Number("pick", 0.2);
    } else if (recipe.Find("fm")) {
        _source = Source::Fm;
        _fm = recipe.Numbers("fm", {1, 1, 0.5});
    } else {
        const Node& wave = recipe.Get("wave");
        const auto found = waves.find(wave.AsText());
        if (found == waves.end()) wave.Fail(fmt::format("\"{}\" is no wave that is known", wave.AsText()));
        _source = found->second;
    }
}

void Layer::Play(const Tone& given, std::vector<float>& out) const {
    Tone tone = given;
    if (_fixedHertz) tone.hertz = *_fixedHertz;
    // The tuning moves a fixed pitch too. This comes before `Seconds`, since the ring depends on
    // the pitch, and the lower bound keeps the later divisions by hertz finite.
    tone.hertz = std::clamp(tone.hertz * std::exp2(_tune / 12), 10.0, 15000.0);
    std::vector<float> buffer(Samples(Seconds(tone)));
    if (_source == Source::Bar)
        PlayBar(tone, buffer);
    else if (_source == Source::String)
        PlayString(tone, buffer);
    else if (_source == Source::White || _source == Source::Pink)
        PlayNoise(tone, buffer);
    else
        PlayWave(tone, buffer);
    // The filters come before the envelope, so that what they let ring on is faded with the note.
    for (const Cutoff& cutoff : _cutoffs) PassFilter(cutoff, tone, buffer);
    Shape(tone, buffer);

    const size_t start = Samples(_delay);
    // Other layers may already be in `out`, so it is only lengthened and added to.
    if (out.size() < start + buffer.size()) out.resize(start + buffer.size());
    for (size_t i = 0; i < buffer.size(); ++i) out[start + i] += buffer[i];
}

// Low bars and strings ring longer than high ones.
double Layer::RingAt(const Tone& tone, double seconds) const {
    // With a track of 0.5, a note two octaves above middle C rings half as long: (1/4)^0.5 = 0.5.
    // A track of 0 makes all pitches ring alike.
    return seconds * tone.stretch * std::pow(MiddleC / tone.hertz, _track);
}

// Has to agree with `EnvelopeAt`: swelling notes end with the key, sustained ones a release later,
// and the others ring out however long the key is held. A decay above 0 replaces the bar's or
// string's own ring here.
double Layer::Seconds(const Tone& tone) const {
    if (_swell > 0) return tone.length;
    if (_sustain > 0) return tone.length + _release;
    double ring = _decay * tone.stretch;
    if (_source == Source::Bar && _decay == 0)
        for (const Partial& partial : _partials) ring = std::max(ring, RingAt(tone, partial.seconds));
    if (_source == Source::String && _decay == 0) ring = RingAt(tone, _ring);
    return _attack + std::max(ring, 0.01);
}

double Layer::PitchAt(const Tone& tone, double seconds) const {
    // The slide is a straight line over the length and then stays where it arrived. The 1e-3
    // guards against a length of zero.
    double semitones = tone.slide * std::min(seconds / std::max(tone.length, 1e-3), 1.0);
    // A bend of 12 starts an octave up; after `_bend[1]` seconds e^-4, about 2 %, of it is left.
    if (_bend[0] != 0) semitones += _bend[0] * std::exp(-4 * seconds / _bend[1]);
    if (_vibrato[0] != 0) {
        const double depth = _vibrato[2] > 0 ? std::min(seconds / _vibrato[2], 1.0) : 1;
        semitones += _vibrato[0] * depth * std::sin(Turn * _vibrato[1] * seconds);
    }
    return semitones == 0 ? tone.hertz : tone.hertz * std::exp2(semitones / 12);
}

double Layer::EnvelopeAt(const Tone& tone, double seconds) const {
    if (_swell > 0) {
        const double at = seconds / tone.length;
        // The 0.99 keeps the divisor above zero when the swell takes the whole length. With a
        // swell of 0.5 and a length of 2 s, 0.5 s gives a turn of 0.5 and a level of 0.5, and the
        // top comes at 1 s.
        const double turn = at < _swell ? at / _swell : (1 - at) / (1 - std::min(_swell, 0.99));
        const double rise = std::sin(std::numbers::pi / 2 * std::clamp(turn, 0.0, 1.0));
        return rise * rise;
    }
    // Without a decay the level stays at 1 after the attack, whatever the sustain. With one, the
    // distance to the sustain shrinks to a thousandth in `_decay` seconds, times the stretch.
    double level = 1;
    if (seconds < _attack)
        level = 0.5 - 0.5 * std::cos(std::numbers::pi * seconds / _attack);
    else if (_decay > 0)
        level = _sustain + (1 - _sustain) * std::pow(10.0, -3 * (seconds - _attack) / (_decay * tone.stretch));
    if (_sustain > 0 && seconds > tone.length) {
        // The square makes the release drop fast at first: halfway through, a quarter is left.
        const double left = std::max(0.0, 1 - (seconds - tone.length) / _release);
        level *= left * left;
    }
    return level;
}

void Layer::PlayBar(const Tone& tone, std::vector<float>& buffer) const {
    for (const Partial& partial : _partials) {
        // Partials this close to half the sample rate are left out, since beyond that half they
        // would fold back as false tones.
        if (partial.ratio * tone.hertz > SampleRate * 0.42) continue;
        // A harder stroke and a brighter tone bring out what lies above the first partial.
        const double colour = std::log2(partial.ratio) * (tone.level / 3 * _touch + 3 * tone.bright);
        const double gain = partial.gain * Gain(partial.ratio > 1 ? colour : 0);
        const double fade = Fade60(RingAt(tone, partial.seconds));
        // Each partial is a pair that is turned by a small angle for each sample, which saves a
        // sine per sample. `fade` is part of the turn, so the pair shrinks as it goes round. A new
        // angle for each block changes the pitch without a break in the wave.
        double sine = 0, cosine = gain, turnSine = 0, turnCosine = 0;
        for (size_t i = 0; i < buffer.size(); ++i) {
            if (i % Block == 0) {
                const double step = Turn * partial.ratio * PitchAt(tone, double(i) / SampleRate) / SampleRate;
                turnSine = std::sin(step) * fade;
                turnCosine = std::cos(step) * fade;
            }
            buffer[i] += float(sine);
            // The old sine is still needed for the cosine, hence the detour through `next`.
            const double next = sine * turnCosine + cosine * turnSine;
            cosine = cosine * turnCosine - sine * turnSine;
            sine = next;
        }
    }
}

// A burst of noise runs round a loop as long as one wave and loses its high tones on the way.
void Layer::PlayString(const Tone& tone, std::vector<float>& buffer) const {
    const double damp = std::clamp(_damp - 0.12 * tone.bright - 0.01 * tone.level * _touch, 0.02, 0.5);
    // Mixing in the sample before delays low tones by about `damp` samples, so the loop is made
    // shorter by that to stay in tune.
    const double period = SampleRate / tone.hertz - damp;
    // The loop holds whole samples and the allpass delays by the rest, which lies between 0.2 and
    // 1.2. A period of 100.1 gives 99 and 1.1.
    const auto whole = size_t(period - 0.2);
    const double rest = period - double(whole);
    const double allpass = (1 - rest) / (1 + rest);
    // The loss for one round: at 440 Hz and a ring of 2 s, 880 rounds bring the level down to a
    // thousandth.
    const double loss = std::pow(10.0, -3 / (tone.hertz * RingAt(tone, _ring)));

    std::vector<double> loop(whole);
    Random random(tone.seed);
    double soft = 0, sum = 0;
    for (double& sample : loop) sum += sample = soft += 0.45 * (random.Next() - soft);
    // The damping does not touch a constant offset, which would go round for as long as the string
    // rings.
    for (double& sample : loop) sample -= sum / double(whole);
    // Where the string is plucked, the tones that rest there stay silent.
    const std::vector<double> burst = loop;
    const auto pick = size_t(_pick * double(whole));
    // Adding `whole` first keeps the unsigned index from wrapping. A pick of 0.2 silences every
    // fifth harmonic.
    for (size_t i = 0; i < whole; ++i) loop[i] = 1.6 * (burst[i] - burst[(i + whole - pick) % whole]);

    double last = 0, passIn = 0, passOut = 0;
    for (size_t i = 0; i < buffer.size(); ++i) {
        double& place = loop[i % whole];
        buffer[i] += float(place);
        const double damped = loss * ((1 - damp) * place + damp * last);
        // `last` takes the value from before the damping, and `place` is overwritten only after it
        // was played and read.
        last = place;
        passOut = allpass * (damped - passOut) + passIn;
        passIn = damped;
        place = passOut;
    }
}

double Layer::WaveAt(double phase, double step) const {
    if (_source == Source::Triangle) return 1 - 4 * std::abs(std::fmod(phase + 0.25, 1) - 0.5);
    if (_source == Source::Saw) return 2 * phase - 1 - Corner(phase, step);
    // A square jumps twice, up at phase 0 and down at 0.5, so the second corner is the first one
    // moved by half a wave.
    if (_source == Source::Square)
        return (phase < 0.5 ? 1 : -1) + Corner(phase, step) - Corner(std::fmod(phase + 0.5, 1), step);
    return std::sin(Turn * phase);
}

void Layer::PlayWave(const Tone& tone, std::vector<float>& buffer) const {
    const int voices = std::max(1, int(_voices[0]));
    Random random(tone.seed);
    for (int voice = 0; voice < voices; ++voice) {
        // Spreads the voices evenly from -1 to 1: three voices with 8 play at -8, 0 and 8 cents.
        const double place = voices > 1 ? 2.0 * voice / (voices - 1) - 1 : 0;
        const double detune = std::exp2(place * _voices[1] / 1200);
        // Several voices start at scattered phases so that they do not add up to one peak; a
        // single one starts at 0.
        double phase = voices > 1 ? 0.5 + 0.5 * random.Next() : 0;
        double other = 0, step = 0, depth = 0;
        for (size_t i = 0; i < buffer.size(); ++i) {
            if (i % Block == 0) {
                const double seconds = double(i) / SampleRate;
                step = detune * PitchAt(tone, seconds) / SampleRate;
                if (_source == Source::Fm)
                    depth =
                        _fm[1] * std::exp2(tone.bright + tone.level / 12 * _touch) * std::exp(-7 * seconds / _fm[2]);
            }
            const double sample =
                _source == Source::Fm ? std::sin(Turn * phase + depth * std::sin(Turn * other)) : WaveAt(phase, step);
            // Voices out of step add up by their power, so the square root keeps the loudness
            // about the same for any number of them.
            buffer[i] += float(sample / std::sqrt(voices));
            phase += step;
            phase -= std::floor(phase);
            if (_source == Source::Fm) other = std::fmod(other + step * _fm[0], 1);
        }
    }
}

void Layer::PlayNoise(const Tone& tone, std::vector<float>& buffer) const {
    Random random(tone.seed);
    double slow = 0, middle = 0, fast = 0;
    for (float& sample : buffer) {
        const double white = random.Next();
        if (_source == Source::White) {
            sample = float(white);
            continue;
        }
        // Three running sums with long, middling and short memory add ever more weight towards the
        // low tones, which turns white noise into pink.
        slow = 0.99765 * slow + white * 0.0990460;
        middle = 0.96300 * middle + white * 0.2965164;
        fast = 0.57000 * fast + white * 1.0526913;
        sample = float(0.25 * (slow + middle + fast + white * 0.1848));
    }
}

void Layer::PassFilter(const Cutoff& cutoff, const Tone& tone, std::vector<float>& buffer) const {
    Filter filter(cutoff.pass, cutoff.resonance);
    // A high pass keeps its place, because opening it further would take low tones away instead of
    // adding high ones.
    const double open = cutoff.pass == Filter::Pass::High ? 1 : std::exp2(tone.bright + tone.level / 12 * _touch);
    for (size_t i = 0; i < buffer.size(); ++i) {
        if (i % Block == 0) {
            const double seconds = double(i) / SampleRate;
            const double way = std::min(seconds / cutoff.seconds, 1.0);
            // Moves by equal ratios, as the ear hears it: from 200 to 800 it is at 400 halfway.
            const double place = cutoff.from * std::pow(cutoff.to / cutoff.from, way);
            filter.SetCutoff(open * (place < 40 ? place * PitchAt(tone, seconds) : place));
        }
        buffer[i] = float(filter.Process(buffer[i]));
    }
}

// The tone's level always changes the loudness here; `_touch` only decides how much it changes the
// colour elsewhere.
void Layer::Shape(const Tone& tone, std::vector<float>& buffer) const {
    const double gain = tone.gain * Gain(_volume + tone.level);
    const size_t fade = std::min(buffer.size(), Samples(0.004));
    double from = 0, to = EnvelopeAt(tone, 0);
    for (size_t i = 0; i < buffer.size(); ++i) {
        if (i % Block == 0) {
            // The envelope is read at block ends and drawn as straight lines between them, so each
            // block starts exactly where the one before ended.
            from = to;
            to = EnvelopeAt(tone, double(i + Block) / SampleRate);
        }
        double level = gain * (from + (to - from) * double(i % Block) / Block);
        // Ends without a click even where the envelope is still up, as with a wave that has
        // neither decay nor sustain.
        if (const size_t left = buffer.size() - i; left <= fade) level *= double(left) / double(fade);
        buffer[i] = float(buffer[i] * level);
    }
}

}  // namespace content
