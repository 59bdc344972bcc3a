#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {

// Beside a Button that cannot cost anything: one that collects, or goes on with a story. Who taps on through a row of
// such reaches one after the other. It is disabled while the tap would pass up an offer.
class HarmlessButton : public Component {
public:
    DESCRIBED;
};

// Who taps twice means one thing. A tap that follows another on the same spot, within half a second, reaches only what
// that one has reached: if something else lies there by now, it reaches nothing at all. Neither does the back key. A
// pause, another spot or a swipe begins anew. Touches ask this for all fingers.
class LastTap {
public:
    static LastTap& OfFinger();
    static LastTap& OfBackKey();
    // What lies in there means something else from now on: the next page of a window, or another thing in a row. A
    // double tap does not reach that.
    static void Renew(const SceneObject& changed);
    // The same for whatever has just been tapped, which would take back what it has done.
    static void RenewTapped();

    // Whether the next tap may reach this; null is the world behind all canvases. Asking counts as tapping.
    bool Allows(SceneObject* object, Vec2 place = {});
    // A tap there would be the second half of a double one.
    bool IsRepeatedAt(Vec2 place = {}) const;
    void Release();  // the finger has rested on it until now
    void Forget() { *this = {}; }

    SceneObject* Reached() const { return _reached.Get(); }
    Vec2 Place() const { return _place; }

private:
    bool IsNextInRow(const SceneObject* object) const;

    base::Ref<SceneObject> _reached;
    bool _isOnWorld = false, _isOnButton = false, _isRenewed = false;
    Vec2 _place;
    double _time = -1, _served = -1;  // of the last tap, and of the last that has reached something
};

}  // namespace engine
