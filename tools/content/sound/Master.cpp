/*
 * Measures how loud a sound is to the ear and brings it to a wanted loudness. Both start from the
 * filtered energy of each tenth of a second, which is averaged either over the loudest moment or
 * over all moments that pass two gates. `Master` measures first, applies one gain to the whole
 * sound and then has the limiter hold down what sticks out. `TrimEnds` stands apart from this and
 * only cuts and fades the edges.
 */
#include "content/sound/Master.h"

#include <algorithm>
#include <deque>
#include <functional>
#include <numeric>

namespace content {
namespace {

// Leaves room for what the compression adds to peaks.
constexpr double Ceiling = 0.84;
// The windows below are counted in these: two make the loudest moment, four make a gated one.
constexpr size_t Hop = SampleRate / 10;

// The order of the first five fields matters, as the functions below fill them by position. The
// rest is memory, so each side of a sound needs filters of its own.
struct Biquad {
    double b0, b1, b2, a1, a2;
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double Process(double x) {
        const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        // The older values have to move first, or both places would hold the same sample.
        x2 = x1, x1 = x, y2 = y1, y1 = y;
        return y;
    }
};

// The two filters of the standard: what the head adds, and the deafness to low tones.
Biquad HeadShelf() {
    const double k = std::tan(std::numbers::pi * 1681.974450955533 / SampleRate), q = 0.7071752369554196;
    const double high = std::pow(10.0, 3.999843853973347 / 20), band = std::pow(high, 0.4996667741545416);
    const double a0 = 1 + k / q + k * k;
    return {(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / q + k * k) / a0,
            2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

Biquad LowCut() {
    const double k = std::tan(std::numbers::pi * 38.13547087602444 / SampleRate), q = 0.5003270373238773;
    const double a0 = 1 + k / q + k * k;
    // 1, -2 and 1 add up to 0, so a constant offset is not heard at all.
    return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

// The energy of each tenth of a second, both sides together.
std::vector<double> Energy(const Stereo& sound) {
    // The extra entry takes the remainder and makes sure that there is a first one even for an
    // empty sound. It is divided by a full hop too, so a short remainder counts as followed by
    // silence.
    std::vector<double> energy(sound.Size() / Hop + 1);
    for (const auto* side : {&sound.left, &sound.right}) {
        Biquad shelf = HeadShelf(), cut = LowCut();
        for (size_t i = 0; i < side->size(); ++i) {
            const double heard = cut.Process(shelf.Process((*side)[i]));
            energy[i / Hop] += heard * heard / Hop;
        }
    }
    return energy;
}

// The lower bound turns silence into about -120.7 instead of minus infinity.
double ToLufs(double energy) { return -0.691 + 10 * std::log10(std::max(energy, 1e-12)); }

// The mean of those moments of 0.4 s that are louder than a limit.
double GatedMean(const std::vector<double>& moments, double limit) {
    // Energies are averaged, not decibels. If nothing passes, the 0 becomes the lowest loudness
    // there is.
    double sum = 0, count = 0;
    for (double moment : moments)
        if (ToLufs(moment) > limit) sum += moment, ++count;
    return count > 0 ? sum / count : 0;
}

// The lowest value within `reach` places to both sides, then a mean as wide: gain that is down before a peak comes.
std::vector<float> Smooth(const std::vector<float>& gain, size_t reach) {
    // With a reach of 1, the gains 1, 1, 0.5, 1, 1 have the lowest values 1, 0.5, 0.5, 0.5, 1 and
    // become 0.83, 0.67, 0.5, 0.67, 0.83. All values in the mean at a peak are at most that peak's
    // own gain, so the result is too.
    const size_t size = gain.size();
    std::vector<float> lowest(size), smooth(size);
    std::deque<size_t> falling;
    for (size_t i = 0; i < size + reach; ++i) {
        if (i < size) {
            while (!falling.empty() && gain[falling.back()] >= gain[i]) falling.pop_back();
            // The places in `falling` have rising gains, so the front is the lowest in the window.
            // The window for a place is complete only `reach` steps later, hence the extra rounds.
            falling.push_back(i);
        }
        if (i < reach) continue;
        while (falling.front() + 2 * reach < i) falling.pop_front();
        lowest[i - reach] = gain[falling.front()];
    }
    const auto at = [&](ptrdiff_t i) { return lowest[size_t(std::clamp<ptrdiff_t>(i, 0, ptrdiff_t(size) - 1))]; };
    const auto wide = ptrdiff_t(reach);
    double sum = 0;
    for (ptrdiff_t i = -wide; i <= wide; ++i) sum += at(i);
    for (size_t i = 0; i < size; ++i) {
        const auto place = ptrdiff_t(i);
        smooth[i] = float(sum / double(2 * wide + 1));
        sum += at(place + wide + 1) - at(place - wide);
    }
    return smooth;
}

void Limit(Stereo& sound, bool loop) {
    // A loop gets its own end in front and its own start behind, so that the gain runs smoothly
    // across the seam.
    const size_t size = sound.Size(), reach = Samples(0.006), around = loop ? std::min(size, 4 * reach) : 0;
    std::vector<float> gain(size + 2 * around);
    for (size_t i = 0; i < gain.size(); ++i) {
        const size_t place = (i + size - around) % size;
        const double peak = std::max(std::abs(sound.left[place]), std::abs(sound.right[place]));
        gain[i] = float(std::min(1.0, Ceiling / std::max(peak, 1e-6)));
    }
    gain = Smooth(gain, reach);
    for (size_t i = 0; i < size; ++i) {
        // Both sides get the same gain, or the sound would move sideways at each peak.
        sound.left[i] *= gain[i + around];
        sound.right[i] *= gain[i + around];
    }
}

}  // namespace

double Loudness(const Stereo& sound, bool loudestMoment) {
    const std::vector<double> energy = Energy(sound);
    if (loudestMoment) {
        double most = energy[0] / 2;
        for (size_t i = 1; i < energy.size(); ++i) most = std::max(most, (energy[i - 1] + energy[i]) / 2);
        return ToLufs(most);
    }
    std::vector<double> moments;
    for (size_t i = 0; i + 4 <= energy.size(); ++i)
        moments.push_back(std::accumulate(energy.begin() + ptrdiff_t(i), energy.begin() + ptrdiff_t(i) + 4, 0.0) / 4);
    // The first pass leaves out near silence, the second what lies 10 below the mean of the first.
    // A sound too short for one window of four has no moments and comes out at the lowest
    // loudness.
    return ToLufs(GatedMean(moments, ToLufs(GatedMean(moments, -70)) - 10));
}

void Master(Stereo& sound, double loudness, bool loudestMoment, bool loop) {
    double peak = 1e-6;
    for (const auto* side : {&sound.left, &sound.right})
        for (float sample : *side) peak = std::max(peak, double(std::abs(sample)));
    const double wanted = Gain(loudness - Loudness(sound, loudestMoment));
    // Peaks may pass the ceiling by 4 dB at most, which is all the limiter then has to take away.
    // The loudness is not measured again after it.
    const double gain = std::min(wanted, Gain(4) * Ceiling / peak);
    for (auto* side : {&sound.left, &sound.right})
        for (float& sample : *side) sample = float(sample * gain);
    Limit(sound, loop);
}

void TrimEnds(Stereo& sound) {
    float peak = 0;
    for (size_t i = 0; i < sound.Size(); ++i)
        peak = std::max({peak, std::abs(sound.left[i]), std::abs(sound.right[i])});
    // The limit is 0.15 % of the peak. In complete silence nothing is below it, so the length
    // stays.
    size_t end = sound.Size();
    while (end > 1 && std::max(std::abs(sound.left[end - 1]), std::abs(sound.right[end - 1])) < peak * 0.0015f) --end;
    sound.Resize(end);
    // The way in is short to keep the attack. In very short sounds the two fades overlap and
    // multiply.
    const size_t in = std::min(end, Samples(0.001)), out = std::min(end, Samples(0.03));
    for (auto* side : {&sound.left, &sound.right}) {
        for (size_t i = 0; i < in; ++i) (*side)[i] *= float(i) / float(in);
        for (size_t i = 0; i < out; ++i) (*side)[end - 1 - i] *= float(i) / float(out);
    }
}

}  // namespace content
