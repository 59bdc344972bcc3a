#pragma once

#include "match3/view/M3Settings.h"

#include <functional>

namespace Zelk {

// How one tile moves about the place that it has on the board: it gives way, bounces, swells and goes. Any number of
// the gestures in the settings play at once and add up. Lengths are cells.
class TileAnimator {
public:
    // What it comes to now.
    struct Pose {
        engine::Vec2 offset, scale{1, 1};
        float angle = 0;  // degrees
        float flash = 0;  // how much light is added
        float alpha = 1;
        std::optional<float> heading;  // of a vehicle that is being steered
        bool operator==(const Pose&) const = default;
    };
    struct How {
        engine::Vec2 direction = {};
        float strength = 1;
        float delay = 0;
        float seconds = 0;  // of a round; 0: as the gesture has it
        int rounds = 1;     // below 0: until it is stopped
    };
    // Changes the pose, at a share of its time.
    using Course = std::function<void(float share, Pose& pose)>;

    // Adds a gesture at that time to a pose. What is stretched stays on its ground, so far below its middle.
    static void Apply(const TileGestureSettings& gesture, float time, const How& how, Pose& pose,
                      float toGround = 0.44f);

    // Takes the place of the same gesture.
    void Play(TileGesture gesture, const How& how);
    void Play(TileGesture gesture) { Play(gesture, How()); }
    void Stop(TileGesture gesture);
    bool IsPlaying(TileGesture gesture) const;
    bool IsAnyPlaying() const { return !_gestures.empty() || _travel.course || IsDestroying(); }

    void Fall();
    void Settle(float strength = 1);
    // Away from a blast or a match. A tile that falls or lands takes no notice, and a weaker wave none of a stronger.
    void StartShockwaveEffect(engine::Vec2 away, float strength, float delay);
    void StartSubtleShockwaveEffect(engine::Vec2 away);
    // Leans that way and back, or without a way swells.
    void Hint(engine::Vec2 moveDelta, float hintMoveDistance, int loops);
    void StopHint();
    void Press(bool isPressed);

    // It stands in its cell already, and its picture comes after it. One that has to wait shows as it begins.
    void Travel(float seconds, Course course, float delay = 0);
    void GlideFrom(engine::Vec2 offset, float seconds);
    void FadeInAppear(const BoostersRevealSettings& settings, float delay);
    void FinishTravel();
    bool IsTravelling() const { return bool(_travel.course); }
    // Hops off the board. It stays away, unless it is to come back.
    void AnimateFallGridOnLevelLose(const GridFallAnimSettings& settings, bool returnBack);

    // --- The end; whichever is asked first counts ---
    // Shrinks, and with a way goes there meanwhile.
    void Destroy(const TileDestroySettings& settings, engine::Vec2 way = {});
    void Destroy(TileGesture gesture);
    void Hide() { Destroy(TileGesture::Collect); }
    void Destroy(float seconds, Course course);
    // Whatever it still had to show.
    void Vanish() { _end.length = _end.age; }
    bool IsDestroying() const { return bool(_end.course); }
    bool IsGone() const { return IsDestroying() && _end.age >= _end.length; }
    // It has stayed on the board after all.
    void Revive() { _end = {}; }

    void Update(float seconds);
    const Pose& Now() const { return _pose; }

private:
    struct Playing {
        TileGesture gesture;
        const TileGestureSettings* settings;
        How how;
        float length, age;
    };
    struct Running {
        Course course;
        float length = 0, age = 0;
        bool stays = false;
        void Step(float seconds, Pose& pose);
    };
    // False once it is over.
    bool Step(Playing& playing, float seconds);

    std::vector<Playing> _gestures;
    Running _travel, _end;
    Pose _pose;
};

}  // namespace Zelk
