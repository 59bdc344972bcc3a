/*
 * Plays skeleton animations over a resting state and returns to it. The controller starts a
 * one-shot with its sounds and leaves a handler on Completed that puts the idle animation back.
 * The occasional player is a coroutine, begun on enabling, that loops through a random wait,
 * PlayToEnd and clearing its track.
 */
#include "ui/motion/FigureControllers.h"

#include "base/Random.h"
#include "core/log/BDebug.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(AnimSoundPair, FIELD(AnimName), FIELD(SoundId));
DESCRIBE(SkeletonGraphicController, BASE(engine::Component), FIELD(_skeletonGraphic), FIELD(_animSoundMap),
         FIELD(_currentIdleAnim));
DESCRIBE(OccasionalAnimation, BASE(engine::Component), FIELD(AnimationName), FIELD(TrackIndex), FIELD(RandomMin),
         FIELD(RandomMax));

engine::Skeleton& SkeletonGraphicController::Figure() const {
    return _skeletonGraphic ? *_skeletonGraphic : *base::Ref(GetComponent<engine::Skeleton>());
}

void SkeletonGraphicController::PlayAnimation(const std::string& animName, bool loop) {
    engine::Skeleton& figure = Figure();
    if (_isLocked || !figure.IsActive() || !figure.Has(animName)) return;
    // Drops the handler of a one-shot that this call cuts short, so that handlers do not pile up.
    figure.Completed.RemoveAll(this);
    figure.Set(animName, loop);
    for (const AnimSoundPair& pair : _animSoundMap) {
        if (pair.AnimName == animName) AudioProxy::PlaySound(pair.SoundId);
    }
    if (loop) return;
    figure.Completed.Add(this, [this, animName](const std::string& completed) {
        if (completed != animName) return;
        // The idle name is read at the end, so one set during the one-shot counts.
        const bool canIdle = Figure().Has(_currentIdleAnim);
        if (!canIdle) base::LogError("Can not find animation {} in {}", _currentIdleAnim, Figure().Name());
        Figure().Set(canIdle ? _currentIdleAnim : "Idle");
        Figure().Completed.RemoveAll(this);
    });
}

void SkeletonGraphicController::Freeze(bool frozen) {
    // A second freeze is ignored, as it would store 0 as the speed to return to: from 1.5,
    // freezing twice and thawing once gives 1.5.
    if (frozen == _speedBeforeFreezing.has_value()) return;
    if (frozen) {
        _speedBeforeFreezing = std::exchange(Figure().speed, 0.0f);
    } else {
        Figure().speed = *std::exchange(_speedBeforeFreezing, std::nullopt);
    }
}

void SkeletonGraphicController::Reset() {
    Figure().Completed.RemoveAll(this);
    Figure().SetupPose();
    _isLocked = false;
}

base::Async<> OccasionalAnimation::Repeat() {
    const base::Ref figure(GetComponent<engine::Skeleton>());
    for (;;) {
        co_await base::Seconds(base::Random::Shared().Range(RandomMin, RandomMax));
        auto playing = PlayToEnd(*figure, AnimationName, TrackIndex);
        co_await playing;
        // PlayToEnd has logged the lack already; going on would log it after every wait.
        if (!figure->Has(AnimationName)) co_return;
        figure->Clear(TrackIndex);
    }
}

// The name is held by value because the coroutine outlives the call; the figure is a reference and
// must outlast it.
base::Async<> PlayToEnd(engine::Skeleton& figure, std::string animation, int track) {
    if (!figure.Has(animation)) {
        BDebug::LogError(LogCat::Flow, "Animation {} not found in {}", animation, figure.Name());
        co_return;
    }
    figure.Set(animation, false, track);
    while (figure.IsActive() && figure.Playing(track) == animation && figure.Time(track) < figure.Duration(animation)) {
        co_await base::NextFrame();
    }
}

}  // namespace Zelk
