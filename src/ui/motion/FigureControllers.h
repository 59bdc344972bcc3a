#pragma once

#include "engine/motion/Skeleton.h"

namespace Zelk {

struct AnimSoundPair {
    DESCRIBED;
    std::string AnimName, SoundId;
};

// Lets a figure do something, with its sounds, and go back to being idle.
class SkeletonGraphicController : public engine::Component {
public:
    DESCRIBED;

    // Nothing happens while it is locked or not to be seen, or if the figure cannot do that.
    void PlayAnimation(const std::string& animName, bool loop = false);
    void SetCurrentIdleAnimation(std::string name) { _currentIdleAnim = std::move(name); }
    void Lock(bool locked) { _isLocked = locked; }
    void Freeze(bool frozen);
    void Reset();

private:
    engine::Skeleton& Figure() const;

    base::Ref<engine::Skeleton> _skeletonGraphic;  // none: the one beside it
    std::vector<AnimSoundPair> _animSoundMap;
    std::string _currentIdleAnim = "Idle";
    std::optional<float> _speedBeforeFreezing;
    bool _isLocked = false;
};

// Lets the figure beside it do something now and then, over whatever it does on lower tracks: a blink, a yawn.
class OccasionalAnimation : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnEnable() override { Start(Repeat()); }

private:
    base::Async<> Repeat();

    std::string AnimationName;
    int TrackIndex = 1;
    float RandomMin = 2, RandomMax = 10;  // seconds
};

// For a scene that is told as a coroutine: plays it once and waits for its end, or until another takes its track. One
// that the figure lacks is logged, and over at once. What happens on the way is told by Skeleton::Happened.
base::Async<> PlayToEnd(engine::Skeleton& figure, std::string animation, int track = 0);

}  // namespace Zelk
