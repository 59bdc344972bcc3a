/*
 * Changes a stereo sound in place and keeps its length, so whatever rings on past the end is cut
 * off. Reverb gives back the room alone, Echo adds to the sound, and the others put a changed
 * sample in the place of each. Delays and filters live only as long as the call, so nothing passes
 * from one sound to the next.
 */
#include "content/sound/Effects.h"

#include <algorithm>
#include <array>

namespace content {
namespace {

// A delay that lets all tones through and blurs their times.
class Blur {
public:
    explicit Blur(size_t length) : _line(length) {}
    double Process(double input) {
        double& place = _line[_at];
        // The place still holds what was put there one round ago. A single 1 comes out as -0.6 at
        // once, as 0.64 after one round and as 0.384 after two.
        const double output = place - 0.6 * input;
        place = input + 0.6 * output;
        _at = (_at + 1) % _line.size();
        return output;
    }

private:
    std::vector<double> _line;
    size_t _at = 0;
};

// One way through the room: its length sets how often the sound comes by, `fade` how much is left each time.
struct Path {
    // Raises the factor for one sample to the length, so that long ways and short ones die away
    // equally fast.
    Path(size_t length, double seconds) : line(length), fade(std::pow(Fade60(seconds), double(length))) {}
    std::vector<double> line;
    double fade;
    double soft = 0;
    size_t at = 0;
};

}  // namespace

void Reverb(Stereo& sound, double seconds) {
    // All are primes, so the rounds of two ways seldom end together. Nothing is heard before the
    // shortest is through, after 1187 samples.
    constexpr std::array<size_t, 8> lengths = {1187, 1429, 1601, 1867, 2053, 2251, 2399, 2617};
    std::vector<Path> paths;
    for (size_t length : lengths) paths.emplace_back(length, seconds);
    std::array<std::vector<Blur>, 2> blurs;
    // Each delay of the right side is 23 longer, 165 beside 142, so the two sides blur
    // differently.
    for (size_t side = 0; side < 2; ++side)
        for (size_t length : {142, 107, 379, 277}) blurs[side].emplace_back(length + 23 * side);
    // Low tones would only make the room muddy.
    std::array<Filter, 2> cuts = {Filter(Filter::Pass::High), Filter(Filter::Pass::High)};
    for (Filter& cut : cuts) cut.SetCutoff(220);

    for (size_t i = 0; i < sound.Size(); ++i) {
        std::array<double, 2> in = {cuts[0].Process(sound.left[i]), cuts[1].Process(sound.right[i])};
        for (size_t side = 0; side < 2; ++side)
            for (Blur& blur : blurs[side]) in[side] = blur.Process(in[side]);

        double sum = 0;
        std::array<double, 8> heard;
        for (size_t n = 0; n < 8; ++n) {
            Path& path = paths[n];
            // Goes only 0.55 of the way to the new value, which takes more from high tones in each
            // round.
            path.soft += 0.55 * (path.line[path.at] - path.soft);
            heard[n] = path.soft * path.fade;
            sum += heard[n];
        }
        std::array<double, 2> out = {0, 0};
        for (size_t n = 0; n < 8; ++n) {
            Path& path = paths[n];
            // Each way gets back its own sound less a quarter of the sum of all. This mixes the
            // eight without making them louder: a lone 1 becomes 0.75 and seven times -0.25, whose
            // squares add up to 1. The sum must be complete first, hence the second loop.
            path.line[path.at] = in[n % 2] + heard[n] - sum / 4;
            path.at = (path.at + 1) % path.line.size();
            out[n % 2] += n % 4 < 2 ? heard[n] : -heard[n];
        }
        // The dry sound is overwritten here; whoever wants both must keep a copy.
        sound.left[i] = float(0.5 * out[0]);
        sound.right[i] = float(0.5 * out[1]);
    }
}

void Echo(Stereo& sound, double seconds, double feedback, double level) {
    // At least 1, as the remainder below cannot be taken by 0.
    const size_t length = std::max<size_t>(1, Samples(seconds));
    std::vector<double> left(length), right(length);
    double softLeft = 0, softRight = 0;
    for (size_t i = 0; i < sound.Size(); ++i) {
        double& placeLeft = left[i % length];
        double& placeRight = right[i % length];
        softLeft += 0.35 * (placeLeft - softLeft);
        softRight += 0.35 * (placeRight - softRight);
        const double in = 0.5 * (sound.left[i] + sound.right[i]);
        // Both sides enter the left line as one, and each line feeds the other, so the echoes fall
        // left, right, left. They die away only while feedback is below 1.
        placeLeft = in + feedback * softRight;
        placeRight = feedback * softLeft;
        sound.left[i] += float(level * softLeft);
        sound.right[i] += float(level * softRight);
    }
}

void Chorus(Stereo& sound, double depth, size_t first, size_t cycle) {
    // A whole number of sways brings the end of the cycle back to the delay of its beginning, so
    // it can repeat without a jump. Ten seconds have 7, and a very short cycle still has 1.
    const double turns = std::max(1.0, std::round(0.7 * double(cycle) / SampleRate));
    // Each sample looks back at earlier ones, which the loop has changed by then.
    const Stereo dry = sound;
    const auto read = [](const std::vector<float>& line, double at) {
        if (at < 0) return 0.0;
        const auto whole = size_t(at);
        const double part = at - double(whole);
        return whole + 1 < line.size() ? (1 - part) * line[whole] + part * line[whole + 1] : 0.0;
    };
    for (size_t i = 0; i < sound.Size(); ++i) {
        const double at = double(i);
        const double turn = Turn * turns * (at - double(first)) / double(cycle);
        const double left = read(dry.left, at - SampleRate * (0.011 + 0.0018 * std::sin(turn)));
        const double right = read(dry.right, at - SampleRate * (0.013 + 0.0018 * std::cos(turn)));
        // At depth 0 the sound stays as it was; at 1 the dry and the delayed part count 0.7 each.
        sound.left[i] = float((1 - 0.3 * depth) * dry.left[i] + 0.7 * depth * left);
        sound.right[i] = float((1 - 0.3 * depth) * dry.right[i] + 0.7 * depth * right);
    }
}

void Drive(Stereo& sound, double decibels) {
    // Starts above 0, so that silence does not lead to a division by 0.
    float peak = 1e-6f;
    for (const auto* side : {&sound.left, &sound.right})
        for (float sample : *side) peak = std::max(peak, std::abs(sample));
    // One peak for both sides keeps their balance. Since tanh stays within 1, no sample passes the
    // old peak, while quiet ones grow by nearly the whole gain.
    const double gain = Gain(decibels) / peak;
    for (auto* side : {&sound.left, &sound.right})
        for (float& sample : *side) sample = float(std::tanh(gain * sample) * peak);
}

void PassFilter(Stereo& sound, Filter::Pass pass, double hertz) {
    for (auto* side : {&sound.left, &sound.right}) {
        // A filter carries its past from sample to sample, so each side starts with a new one.
        Filter filter(pass);
        filter.SetCutoff(hertz);
        for (float& sample : *side) sample = float(filter.Process(sample));
    }
}

}  // namespace content
