/*
 * Keeps a double tap from hitting what has come under the finger since its first half. Allows
 * judges each tap against the last one noted and mostly notes it in turn, so it is asked once per
 * tap. Renew and RenewTapped bar even the same object from the second half. Fingers and the back
 * key have a record each.
 */
#include "engine/ui/LastTap.h"

#include "base/Clock.h"
#include "engine/ui/Button.h"
#include "engine/ui/TapGate.h"

namespace engine {

DESCRIBE(HarmlessButton, BASE(Component));

namespace {
constexpr double longestPause = 0.49;
constexpr float fingerWidth = 80;

bool IsButton(const SceneObject* object) {
    return object && (object->GetComponent<Button>() || object->GetComponent<TapGate>());
}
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
    const bool isSecond = IsRepeatedAt(place) && !IsNextInRow(object);
    // _isOnWorld tells a tap on the world, which is null too, from a _reached that is merely
    // empty.
    const bool isAllowed = !isSecond || (_reached == object && _isOnWorld == !object && !_isRenewed);
    // Who taps on until a button comes gets it once the first tap is half a second old.
    if (!isAllowed && !_isOnButton) return false;
    _place = place;
    _time = base::Clock::RealTime();
    // A refused tap after one on a button moves _time but not _served: with taps every 0.2
    // seconds, a HarmlessButton refused at 0.2 and 0.4 is reached at 0.6.
    if (isAllowed) _served = _time;
    if (isSecond) return isAllowed;
    _reached = object;
    _isOnWorld = !object;
    _isOnButton = IsButton(object);
    _isRenewed = false;
    return true;
}

bool LastTap::IsRepeatedAt(Vec2 place) const {
    const double pause = base::Clock::RealTime() - _time;
    return _time >= 0 && pause >= 0 && pause < longestPause && (place - _place).Length() < fingerWidth;
}

bool LastTap::IsNextInRow(const SceneObject* object) const {
    const auto* harmless = object ? object->GetComponent<HarmlessButton>() : nullptr;
    return harmless && harmless->Enabled() && base::Clock::RealTime() - _served >= longestPause;
}

void LastTap::Release() {
    if (_time >= 0) _time = _served = base::Clock::RealTime();
}

}  // namespace engine
