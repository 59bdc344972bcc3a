/*
 * Works out the pose of one tile from three sources: gestures, of which many can run together, one
 * travel and one ending. Play, Travel and Destroy just store what is to run. Update starts from a
 * neutral pose, moves the sources on by the time that has passed, and lets them change the pose in
 * that order. Offsets, angles and light add up, while scale and alpha multiply, so sources can
 * overlap without knowing of each other.
 */
#include "match3/view/TileAnimator.h"

#include "base/Random.h"

#include <algorithm>
#include <cmath>

namespace Zelk {

using engine::Vec2;

void TileAnimator::Apply(const TileGestureSettings& gesture, float time, const How& how, Pose& pose, float toGround) {
    // How far a curve is from its rest, times the strength; a missing curve counts as 0. A scale
    // curve at 1.2 with strength 0.5 gives 0.1, and so a factor of 1.1.
    const auto amount = [&](const std::optional<engine::Curve>& curve, float atRest = 0) {
        return curve ? (curve->At(time) - atRest) * how.strength : 0;
    };
    // What gets lower gets wider, and stays on its ground.
    constexpr float widening = 0.8f;
    // At -0.25 the tile is 1.2 wide and 0.75 high. Its middle sinks by 0.25 * 0.44 = 0.11 while
    // its lower half shrinks from 0.44 to 0.33, so its foot stays where it was.
    const float stretch = amount(gesture.Stretch);
    pose.scale = pose.scale * Vec2{1 - stretch * widening, 1 + stretch} * std::max(1 + amount(gesture.Scale, 1), 0.0f);
    pose.offset += how.direction * amount(gesture.Along) + Vec2{0, amount(gesture.Lift) + stretch * toGround};
    pose.angle += amount(gesture.Angle);
    pose.flash += amount(gesture.Flash);
    pose.alpha *= engine::Clamp01(1 + amount(gesture.Alpha, 1));
}

// --- Gestures ---

void TileAnimator::Play(TileGesture gesture, const How& how) {
    // Keeps at most one entry for a gesture, so playing it again starts it afresh.
    Stop(gesture);
    const TileGestureSettings& settings = M3Settings::Get().GetGesture(gesture);
    const float length = how.seconds > 0 ? how.seconds : settings.Duration();
    // A delay is a negative age. A length of 0 is left out because Step divides by it. The
    // settings are held by pointer and must outlive the gesture.
    if (length > 0) _gestures.push_back({gesture, &settings, how, length, -how.delay});
}

void TileAnimator::Stop(TileGesture gesture) {
    std::erase_if(_gestures, [gesture](const Playing& playing) { return playing.gesture == gesture; });
}

bool TileAnimator::IsPlaying(TileGesture gesture) const {
    return std::any_of(_gestures.begin(), _gestures.end(),
                       [gesture](const Playing& playing) { return playing.gesture == gesture; });
}

void TileAnimator::Fall() {
    // A fall that is running goes on, so repeated calls do not restart it.
    if (!IsPlaying(TileGesture::Fall)) Play(TileGesture::Fall);
}

void TileAnimator::Settle(float strength) {
    Stop(TileGesture::Fall);
    Play(TileGesture::Settle, {.strength = strength});
}

void TileAnimator::StartShockwaveEffect(Vec2 away, float strength, float delay) {
    if (IsPlaying(TileGesture::Fall) || IsPlaying(TileGesture::Settle) || IsPlaying(TileGesture::Shockwave)) return;
    Play(TileGesture::Shockwave, {.direction = away, .strength = strength, .delay = delay});
}

void TileAnimator::StartSubtleShockwaveEffect(Vec2 away) {
    for (const TileGesture stronger :
         {TileGesture::Fall, TileGesture::Settle, TileGesture::Shockwave, TileGesture::SubtleShockwave})
        if (IsPlaying(stronger)) return;
    Play(TileGesture::SubtleShockwave, {.direction = away});
}

void TileAnimator::Hint(Vec2 moveDelta, float hintMoveDistance, int loops) {
    Play(moveDelta == Vec2() ? TileGesture::Hint : TileGesture::HintMove,
         {.direction = moveDelta * hintMoveDistance, .rounds = loops});
}

void TileAnimator::StopHint() {
    Stop(TileGesture::Hint);
    Stop(TileGesture::HintMove);
}

void TileAnimator::Press(bool isPressed) {
    if (isPressed) return Play(TileGesture::Press);
    // Asked before the stop below, so a release without a press before it shows nothing.
    if (IsPlaying(TileGesture::Press)) Play(TileGesture::Release);
    Stop(TileGesture::Press);
}

// --- On the way ---

void TileAnimator::Travel(float seconds, Course course, float delay) { _travel = {std::move(course), seconds, -delay}; }

void TileAnimator::GlideFrom(Vec2 offset, float seconds) {
    // The tile already belongs to its new place; the offset starts in full and shrinks to nothing.
    Travel(seconds, [offset](float share, Pose& pose) {
        pose.offset += offset * (1 - engine::Eased(engine::Ease::OutCubic, share));
    });
}

void TileAnimator::FadeInAppear(const BoostersRevealSettings& settings, float delay) {
    const auto course = [&settings](float share, Pose& pose) {
        pose.scale *= engine::Lerp(settings.StartScale, 1.0f, settings.ScaleCurve.AtShare(share));
        // The share is turned back into seconds: with a flight of 0.8 and a fade of 0.2, alpha is
        // full at a share of 0.25.
        pose.alpha *= engine::InverseLerp(0, settings.AlphaFadeInTime, share * settings.BoosterFlightTime);
    };
    Travel(settings.BoosterFlightTime, course, delay);
}

void TileAnimator::FinishTravel() { _travel = {}; }

void TileAnimator::AnimateFallGridOnLevelLose(const GridFallAnimSettings& settings, bool returnBack) {
    base::Random& random = base::Random::Shared();
    // Drawn once here and not in the course, which runs each frame and would make the tile jitter.
    const float x = random.Range(settings.MinX, settings.MaxX);
    const float overshoot = random.Range(settings.OvershootYMin, settings.OvershootYMax);
    const float angle = random.Range(settings.RotationMin, settings.RotationMax);
    const auto course = [&settings, x, overshoot, angle](float share, Pose& pose) {
        pose.offset += Vec2{x * engine::Eased(settings.EaseX, share),
                            settings.EndY * engine::Eased(settings.EaseY, share, overshoot)};
        pose.angle += angle * share;
        if (share == 1) pose.alpha = 0;
    };
    Travel(settings.Duration, course, settings.StartDelay + random.Range(0.0f, settings.MaxDelay));
    // Must follow Travel, which replaces the whole entry and with it this flag. A travel that
    // stays is held at share 1, where alpha is 0; otherwise it is dropped and the tile shows in
    // its cell again.
    _travel.stays = !returnBack;
}

// --- The end ---

void TileAnimator::Destroy(float seconds, Course course) {
    if (IsDestroying()) return;
    Stop(TileGesture::Shaking);
    // The last value keeps the course after its time is up. IsDestroying and IsGone rely on that
    // until Revive clears it.
    _end = {std::move(course), seconds, 0, true};
}

void TileAnimator::Destroy(const TileDestroySettings& settings, Vec2 way) {
    Destroy(settings.Duration, [&settings, way](float share, Pose& pose) {
        pose.scale *= std::max(engine::Lerp(1.0f, settings.TargetScale, settings.ScaleCurve.AtShare(share)), 0.0f);
        pose.offset += way * settings.MergeCurve.AtShare(share);
        // Grows to 0.7, reached at a share of 0.4375, and stays there.
        pose.flash += std::min(1.6f * share, 0.7f);
        if (share == 1) pose.alpha = 0;
    });
}

void TileAnimator::Destroy(TileGesture gesture) {
    const TileGestureSettings& settings = M3Settings::Get().GetGesture(gesture);
    Destroy(settings.Duration(), [&settings](float share, Pose& pose) {
        // The gesture's curves run in seconds, so the share is scaled back to its duration.
        Apply(settings, share * settings.Duration(), {}, pose);
        if (share == 1) pose.alpha = 0;
    });
}

// --- Each frame ---

void TileAnimator::Running::Step(float seconds, Pose& pose) {
    if (!course) return;
    age += seconds;
    // In the frame in which it ends, a travel no longer touches the pose, so the tile is at rest.
    // One that stays gets exactly 1, on which the checks for share == 1 depend.
    if (age >= length && !stays)
        course = nullptr;
    else
        course(age >= length ? 1 : engine::InverseLerp(0, length, age), pose);
}

bool TileAnimator::Step(Playing& playing, float seconds) {
    playing.age += seconds;
    // Still waiting: it is kept but does not show.
    if (playing.age < 0) return true;
    // With a length of 0.4, an age of 1.0 gives 2.5, the middle of the third round. Three rounds
    // are over at 1.2.
    const float rounds = playing.age / playing.length;
    const bool isOver = playing.how.rounds >= 0 && rounds >= static_cast<float>(playing.how.rounds);
    // A gesture that holds remains at its last moment until it is stopped.
    if (isOver && !playing.settings->Holds) return false;
    const float share = isOver ? 1 : rounds - std::floor(rounds);
    // Another length changes the pace, not the curve: a gesture of 0.4 seconds played over 0.8 is
    // at its 0.1 after 0.2.
    Apply(*playing.settings, share * playing.settings->Duration(), playing.how, _pose);
    return true;
}

void TileAnimator::Update(float seconds) {
    _pose = {};
    // The index stays put after an erase, as the next gesture has moved into its place.
    for (size_t i = 0; i < _gestures.size();) {
        if (Step(_gestures[i], seconds))
            i++;
        else
            _gestures.erase(_gestures.begin() + static_cast<ptrdiff_t>(i));
    }
    _travel.Step(seconds, _pose);
    _end.Step(seconds, _pose);
}

}  // namespace Zelk
