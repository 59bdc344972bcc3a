#pragma once

#include "engine/scene/SceneObject.h"

#include <deque>

namespace engine {

// When does a tap count? When the finger can have meant what it reaches. People need a quarter of a second to see what
// is there, and another one to decide. So a tap reaches
//
//   - a button that has been there for a quarter of a second, unless one on the same spot was reached just as lately:
//     who taps twice means one thing;
//   - one that `decides` after half a second, if for as long nobody has tapped on that spot, or in vain elsewhere;
//   - a board or a map at once, unless a button on the same spot was reached a quarter of a second ago.
//
// What lies under the finger now is asked, and nothing else need know of this: Touches ask for all fingers, and the
// back key, which is a spot of its own, for itself.
class MeantTaps {
public:
    static MeantTaps& OfFingers();
    static MeantTaps& OfBackKey();

    // Null is the world behind all canvases.
    bool WouldReach(const SceneObject* object, Vec2 place = {}) const;
    // The same, and the tap is noted.
    bool Reach(const SceneObject* object, Vec2 place = {});
    // The finger that has tapped there is lifted only now.
    void Lift(Vec2 place);
    // A swipe begins anew.
    void Forget() { _taps.clear(); }

private:
    struct Tap {
        Vec2 place;
        double time;
        bool hasReachedButton;
    };
    std::deque<Tap> _taps;  // the last few, the newest first
};

}  // namespace engine
