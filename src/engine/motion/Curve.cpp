/*
 * Evaluates curves and gradients over time and converts both from and to text. A curve without
 * keys hands its input to Eased; one with keys finds the span around the time and blends across
 * it, by slopes for the default ease and by the ease itself otherwise. The lookups rely on the
 * constructors having sorted the keys. The readers change their target only once the whole text is
 * valid.
 */
#include "engine/motion/Curve.h"

#include "engine/motion/Words.h"

#include <fmt/format.h>

namespace engine {

namespace {

// Calls for each word; false as soon as one is wrong.
template <class F>
bool EachWord(std::string_view text, F read) {
    std::string_view word;
    bool any = false;
    while (TakeWord(text, word)) {
        if (!read(word)) return false;
        any = true;
    }
    return any;
}

// Takes time:value and up to two slopes; a single slope serves both sides. Slopes left out stay
// NAN, which tells the Curve constructor to work them out.
bool ReadKey(std::string_view word, CurveKey& key) {
    if (!TakeNumber(word, key.time) || word.empty() || !TakeNumber(word, key.value)) return false;
    if (word.empty()) return true;
    if (!TakeNumber(word, key.in)) return false;
    key.out = key.in;
    return word.empty() || (TakeNumber(word, key.out) && word.empty());
}

float SlopeTo(const CurveKey& from, const CurveKey& to) {
    return to.time > from.time ? (to.value - from.value) / (to.time - from.time) : 0;
}

}  // namespace

// Only the ease and overshoot of `between` are used, not its keys. Without keys, _keys stays null
// and the curve is a plain ease.
Curve::Curve(std::vector<CurveKey> keys, const Curve& between) : Curve(between._ease, between._overshoot) {
    if (keys.empty()) return;
    // Stable, so keys at the same time keep their order and make a jump.
    std::stable_sort(keys.begin(), keys.end(), [](auto& a, auto& b) { return a.time < b.time; });
    for (size_t i = 0; i < keys.size(); i++) {
        CurveKey& key = keys[i];
        // An end key stands in for its missing neighbour. For "0:0 0.4:1.2 1:1" the slopes become
        // 1.2 / 0.4 = 3, then 0 at the peak, then -0.2 / 0.6, about -0.33.
        const CurveKey &before = keys[i ? i - 1 : 0], &after = keys[std::min(i + 1, keys.size() - 1)];
        // Flat at a peak, so that a drawn curve never swings past its keys.
        const bool isPeak = (key.value - before.value) * (after.value - key.value) < 0;
        const float smooth = isPeak ? 0 : SlopeTo(before, after);
        if (std::isnan(key.in)) key.in = smooth;
        if (std::isnan(key.out)) key.out = smooth;
    }
    _keys = std::make_shared<const std::vector<CurveKey>>(std::move(keys));
}

float Curve::At(float time) const {
    if (!_keys) return Eased(_ease, time, _overshoot);
    const auto& keys = *_keys;
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    // The checks above leave a time between the ends, so next has a key before it, and a.time <=
    // time < b.time keeps width above 0.
    const auto next =
        std::upper_bound(keys.begin(), keys.end(), time, [](float time, auto& key) { return time < key.time; });
    const CurveKey &a = next[-1], &b = *next;
    const float width = b.time - a.time, t = (time - a.time) / width, u = 1 - t;
    if (_ease != Ease::Default) return Lerp(a.value, b.value, Eased(_ease, t, _overshoot));
    // The slopes' part of a cubic Hermite span; it is 0 at both keys, so their values are met.
    // With flat slopes, a quarter of the way from 0 to 1 gives 0.0625 * 2.5 = 0.15625.
    const float swing = width * t * u * (u * a.out - t * b.in);
    return a.value + (b.value - a.value) * t * t * (3 - 2 * t) + swing;
}

float Curve::StepAt(float time) const {
    if (!_keys) return At(time);
    float value = _keys->front().value;
    // The keys are sorted, so the last match is the latest key reached; before the first key, its
    // value holds.
    for (const auto& key : *_keys) {
        if (key.time <= time) value = key.value;
    }
    return value;
}

Gradient::Gradient(std::vector<Key> keys) : _keys(std::move(keys)) {
    // At reads the front key unchecked, so there has to be one.
    if (_keys.empty()) _keys.push_back({0, White});
    std::stable_sort(_keys.begin(), _keys.end(), [](auto& a, auto& b) { return a.time < b.time; });
}

Color Gradient::At(float time) const {
    size_t next = 0;
    while (next < _keys.size() && _keys[next].time <= time) next++;
    if (next == 0) return _keys.front().color;
    if (next == _keys.size()) return _keys.back().color;
    const Key &a = _keys[next - 1], &b = _keys[next];
    return Lerp(a.color, b.color, (time - a.time) / (b.time - a.time));
}

}  // namespace engine

using engine::Curve;
using engine::Gradient;

bool base::ValueText<Curve>::Read(std::string_view text, Curve& curve) {
    std::vector<engine::CurveKey> keys;
    std::optional<engine::Ease> ease;
    std::optional<float> overshoot;
    const auto read = [&](std::string_view word) {
        if (ease) {
            // Only one number may follow.
            const bool isFirst = !overshoot;
            return isFirst && engine::TakeNumber(word, overshoot.emplace()) && word.empty();
        }
        // An ease ends the keys: after it only an overshoot is accepted.
        ease = Parse<engine::Ease>(word);
        return ease || engine::ReadKey(word, keys.emplace_back());
    };
    if (!engine::EachWord(text, read)) return false;
    const Curve eased(ease.value_or(engine::Ease::Default), overshoot.value_or(engine::DefaultOvershoot));
    curve = keys.empty() ? eased : Curve(std::move(keys), eased);
    return true;
}

std::string base::ValueText<Curve>::Write(const Curve& curve) {
    std::string text;
    const bool isSmooth = curve.GetEase() == engine::Ease::Default;
    if (curve.Keys()) {
        for (const auto& key : *curve.Keys()) {
            text += fmt::format("{}:{}", key.time, key.value);
            // The constructor has replaced NAN slopes, so these are numbers. With another ease At
            // ignores slopes, so they are left out and the ease's name follows the keys.
            text += isSmooth ? fmt::format(":{}:{} ", key.in, key.out) : " ";
        }
        if (isSmooth) text.pop_back();
        if (isSmooth) return text;
    }
    text += ToText(curve.GetEase());
    if (curve.Overshoot() != engine::DefaultOvershoot) text += fmt::format(" {}", curve.Overshoot());
    return text;
}

bool base::ValueText<Gradient>::Read(std::string_view text, Gradient& gradient) {
    // A lone colour becomes one key at time 0, which Write gives back in the keyed form.
    if (const auto color = engine::Color::Parse(text)) {
        gradient = Gradient(*color);
        return true;
    }
    std::vector<Gradient::Key> keys;
    const auto read = [&](std::string_view word) {
        Gradient::Key key;
        if (!engine::TakeNumber(word, key.time)) return false;
        const auto color = engine::Color::Parse(word);
        if (color) keys.push_back({key.time, *color});
        return color.has_value();
    };
    if (!engine::EachWord(text, read)) return false;
    gradient = Gradient(std::move(keys));
    return true;
}

std::string base::ValueText<Gradient>::Write(const Gradient& gradient) {
    std::string text;
    for (const auto& key : gradient.Keys()) {
        text += fmt::format("{}{}:{}", text.empty() ? "" : " ", key.time, ValueText<engine::Color>::Write(key.color));
    }
    return text;
}
