#pragma once

#include "engine/ui/Touches.h"

#include <deque>

namespace engine {

// When does a finger count? When it can have meant what it reaches. People need a quarter of a second to see what is
// there, and another one to decide. So a tap reaches
//
//   - a button that has been in sight for a quarter of a second, unless one on the same spot was reached as lately:
//     who taps twice means one thing;
//   - one that `decides` after half a second, if for as long nobody has tapped on that spot, or in vain elsewhere;
//   - a board or a map at once, unless a button on the same spot was reached a quarter of a second ago.
//
// A swipe is as hasty as a tap in vain, but not for what it has dragged along: a list goes on at once. It clicks
// nothing if it was refused when it began, and nothing that decides once it has moved on by a finger's width.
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
    // Whether a finger that is still down may click what it has reached.
    static bool StillMeans(const SceneObject* object, const Pointer& pointer);
    // The finger that came down at `start` is lifted only now.
    void Lift(Vec2 start, Vec2 end, bool hasClicked, const SceneObject* dragged);
    // Each frame: what lies under something else where a finger has just been is not in sight.
    void Look();
    void Forget() { *this = {}; }

private:
    struct Tap {
        Vec2 start, end;
        double time;
        bool hasReachedButton;
        base::Ref<const SceneObject> dragged;
    };
    struct Covered {
        base::Ref<const SceneObject> button;
        Vec2 place;
        double time;
    };
    std::deque<Tap> _taps;  // the last few, the newest first
    std::vector<Covered> _covered;
};

}  // namespace engine
