#pragma once

#include <cmath>
#include <cstddef>
#include <cstdint>
#include <numbers>
#include <vector>

namespace content {

inline constexpr int SampleRate = 44100;
inline constexpr double Turn = 2 * std::numbers::pi;

// Two channels of one length.
struct Stereo {
    explicit Stereo(size_t size = 0) : left(size), right(size) {}
    size_t Size() const { return left.size(); }
    void Resize(size_t size) {
        left.resize(size);
        right.resize(size);
    }

    std::vector<float> left;
    std::vector<float> right;
};

inline size_t Samples(double seconds) { return size_t(std::llround(seconds * SampleRate)); }
inline double Gain(double decibels) { return std::pow(10.0, decibels / 20); }
inline double Decibels(double gain) { return 20 * std::log10(std::max(gain, 1e-9)); }
// The factor a sample that lets a tone fade by 60 dB in so many seconds.
inline double Fade60(double seconds) { return std::pow(10.0, -3 / (std::max(seconds, 1e-4) * SampleRate)); }

// The same numbers on every machine and in every run.
class Random {
public:
    explicit Random(uint32_t seed) : _state(seed * 2654435761u + 88172645u) {}
    // -1 to 1.
    double Next() {
        _state ^= _state << 13;
        _state ^= _state >> 17;
        _state ^= _state << 5;
        return _state / 2147483648.0 - 1;
    }

private:
    uint32_t _state;
};

// A filter whose cutoff may move while it runs.
class Filter {
public:
    enum class Pass { Low, High, Band };

    explicit Filter(Pass pass, double resonance = 0.7) : _pass(pass), _damping(1 / std::max(resonance, 0.1)) {}
    void SetCutoff(double hertz) {
        const double g = std::tan(std::numbers::pi * std::min(std::max(hertz, 10.0), SampleRate * 0.45) / SampleRate);
        _a1 = 1 / (1 + g * (g + _damping));
        _a2 = g * _a1;
        _a3 = g * _a2;
    }
    double Process(double input) {
        const double v3 = input - _ic2;
        const double v1 = _a1 * _ic1 + _a2 * v3;
        const double v2 = _ic2 + _a2 * _ic1 + _a3 * v3;
        _ic1 = 2 * v1 - _ic1;
        _ic2 = 2 * v2 - _ic2;
        if (_pass == Pass::Low) return v2;
        return _pass == Pass::Band ? v1 * _damping : input - _damping * v1 - v2;
    }

private:
    Pass _pass;
    double _damping;
    double _a1 = 0, _a2 = 0, _a3 = 0, _ic1 = 0, _ic2 = 0;
};

}  // namespace content
