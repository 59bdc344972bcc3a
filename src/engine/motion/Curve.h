#pragma once

#include "base/Type.h"
#include "engine/Math.h"
#include "engine/motion/Ease.h"

#include <memory>
#include <vector>

namespace engine {

struct CurveKey {
    float time = 0, value = 0;
    float in = NAN, out = NAN;  // the slope before and after it; nothing: smooth
};

// A course from one value to others: an ease, or keys that somebody drew. In data "OutBack", "OutBack 2.5" (with its
// overshoot), or the keys as "time:value": "0:0 0.4:1.2 1:1". A key may add its slope, or the two slopes before and
// after it: "0:0:0 1:1:0" is flat at both ends. An ease behind the keys goes from each to the next: "0:0.7 0.3:1
// OutBack".
class Curve {
public:
    Curve(Ease ease = Ease::Default, float overshoot = DefaultOvershoot) : _ease(ease), _overshoot(overshoot) {}
    explicit Curve(std::vector<CurveKey> keys, const Curve& between = Ease::Default);

    // Before the first and after the last key it stays as there.
    float At(float time) const;
    // The time of the last key.
    float Duration() const { return _keys ? _keys->back().time : 1; }
    // The value of the last key, for what can only be one thing or another.
    float StepAt(float time) const;
    // For eases: the whole curve over 0..1.
    float AtShare(float share) const { return _keys ? At(share * Duration()) : Eased(_ease, share, _overshoot); }

    const std::vector<CurveKey>* Keys() const { return _keys.get(); }  // null for an ease
    Ease GetEase() const { return _ease; }
    float Overshoot() const { return _overshoot; }

private:
    std::shared_ptr<const std::vector<CurveKey>> _keys;
    Ease _ease;
    float _overshoot;
};

// Colours over time, in data "0:#ffffff 0.8:#ffcc00 1:#ffcc0000", or a single colour.
class Gradient {
public:
    struct Key {
        float time = 0;
        Color color;
    };

    Gradient(const Color& color = White) : _keys{{0, color}} {}
    explicit Gradient(std::vector<Key> keys);

    Color At(float time) const;
    const std::vector<Key>& Keys() const { return _keys; }

private:
    std::vector<Key> _keys;
};

}  // namespace engine

template <>
struct base::ValueText<engine::Curve> {
    static bool Read(std::string_view text, engine::Curve& curve);
    static std::string Write(const engine::Curve& curve);
};
template <>
struct base::ValueText<engine::Gradient> {
    static bool Read(std::string_view text, engine::Gradient& gradient);
    static std::string Write(const engine::Gradient& gradient);
};
