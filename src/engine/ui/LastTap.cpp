#include "engine/ui/LastTap.h"

#include "base/Clock.h"

namespace engine {

namespace {
constexpr double longestPause = 0.49;
constexpr float fingerWidth = 80;
}  // namespace

LastTap& LastTap::OfFinger() {
    static LastTap tap;
    return tap;
}

LastTap& LastTap::OfBackKey() {
    static LastTap tap;
    return tap;
}

void LastTap::Renew(const SceneObject& changed) {
    for (LastTap* tap : {&OfFinger(), &OfBackKey()}) {
        if (tap->_reached && tap->_reached->IsInside(changed)) tap->_isRenewed = true;
    }
}

void LastTap::RenewTapped() { OfFinger()._isRenewed = OfBackKey()._isRenewed = true; }

bool LastTap::Allows(SceneObject* object, Vec2 place) {
    const bool isSecond = IsRepeatedAt(place);
    _place = place;
    _time = base::Clock::RealTime();
    if (isSecond) return _reached == object && _isOnWorld == !object && !_isRenewed;
    _reached = object;
    _isOnWorld = !object;
    _isRenewed = false;
    return true;
}

bool LastTap::IsRepeatedAt(Vec2 place) const {
    const double pause = base::Clock::RealTime() - _time;
    return _time >= 0 && pause >= 0 && pause < longestPause && (place - _place).Length() < fingerWidth;
}

void LastTap::Release() {
    if (_time >= 0) _time = base::Clock::RealTime();
}

}  // namespace engine
