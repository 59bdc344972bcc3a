#pragma once

#include "base/Async.h"
#include "base/Event.h"
#include "engine/motion/Clip.h"
#include "engine/motion/TweenMotion.h"

#include <memory>
#include <vector>

namespace engine {

class Effect;
class Graphic;
class Image;
class SceneObject;
class SpriteRenderer;
struct TweenState;

struct Shaking {
    Vec3 strength{10, 10, 0};  // points, degrees or scale
    int vibrato = 10;          // jerks a second
    float randomness = 90;     // degrees by which a jerk may miss the way straight back; 0 shakes along one line
    bool snapping = false;     // to whole numbers
    bool fadeOut = true;
};

// A change that takes time:
//
//     Tween::MoveLocal(icon, {0, 200}, 0.4f).SetEase(Ease::OutBack).SetDelay(0.1f).OnComplete(this, &Hud::OnLanded);
//     co_await Tween::Fade(panel, 0, 0.2f).Done();
//
// It starts by itself in the next frame, reads where its object stands then, and ends with that object without a word.
// This is only a handle: copy it, keep it or drop it; once the tween has ended it does nothing. What is set on a tween
// counts if it is set before it starts.
class Tween {
public:
    Tween() = default;

    // --- Places: in the world, in the parent's space, from the anchors ---
    static Tween Move(SceneObject& object, Vec3 to, float seconds);
    static Tween MoveLocal(SceneObject& object, Vec3 to, float seconds);
    static Tween MoveLocalX(SceneObject& object, float to, float seconds);
    static Tween MoveLocalY(SceneObject& object, float to, float seconds);
    static Tween MoveAnchored(SceneObject& object, Vec2 to, float seconds);
    static Tween Resize(SceneObject& object, Vec2 sizeDelta, float seconds);
    static Tween Scale(SceneObject& object, float to, float seconds) {
        return Scale(object, Vec3(to, to, to), seconds);
    }
    static Tween Scale(SceneObject& object, Vec3 to, float seconds);
    // By the shorter way; relative ones may turn as often as they like.
    static Tween Rotate(SceneObject& object, float degrees, float seconds) {
        return Rotate(object, Vec3(0, 0, degrees), seconds);
    }
    static Tween Rotate(SceneObject& object, Vec3 degrees, float seconds);

    // From where it stands through all these points, at even speed; as a smooth curve or straight from one to the next.
    enum class Line { Smooth, Straight };
    static Tween Path(SceneObject& object, std::vector<Vec3> points, float seconds, Line line = Line::Smooth);
    static Tween LocalPath(SceneObject& object, std::vector<Vec3> points, float seconds, Line line = Line::Smooth);

    // --- Looks. An object fades as a whole if it has a canvas group, else with its picture or text ---
    static Tween Fade(SceneObject& object, float alpha, float seconds);
    static Tween Tint(SceneObject& object, const Color& to, float seconds);
    static Tween Fade(Graphic& graphic, float alpha, float seconds);
    static Tween Tint(Graphic& graphic, const Color& to, float seconds);
    static Tween Fade(SpriteRenderer& sprite, float alpha, float seconds);
    static Tween Fade(Effect& effect, float alpha, float seconds);
    static Tween Tint(SpriteRenderer& sprite, const Color& to, float seconds);
    static Tween Tint(Effect& effect, const Color& to, float seconds);
    static Tween Fill(Image& image, float amount, float seconds);

    // --- Out of place and back. They end where they began, also when they are killed ---
    static Tween Shake(SceneObject& object, float seconds, const Shaking& shaking = {});
    static Tween ShakeAngles(SceneObject& object, float seconds, const Shaking& shaking = {{0, 0, 10}});
    static Tween ShakeScale(SceneObject& object, float seconds, const Shaking& shaking = {{0.1f, 0.1f, 0}});
    // A push that swings back and forth; elasticity 0 never swings to the other side.
    static Tween Punch(SceneObject& object, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
    static Tween PunchAngles(SceneObject& object, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
    static Tween PunchScale(SceneObject& object, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);

    // --- A clip from content/motion: Tween::Play(button, "pop"). It stays as the clip ends, and goes back if killed
    // ---
    static Tween Play(SceneObject& object, const Asset<Clip>& clip);
    static Tween Play(SceneObject& object, std::string_view clip) { return Play(object, Asset<Clip>(clip)); }

    // --- Anything else: numbers, vectors, colours. It ends with the owner, who may be null ---
    //     Tween::Value(this, [this] { return _shown; }, [this](int coins) { Show(coins); }, 500, 0.5f);
    template <class T, class Get, class Set>
        requires std::is_invocable_v<Get&>
    static Tween Value(const base::Object* owner, Get get, Set set, T to, float seconds) {
        return Make(owner, std::make_unique<ValueMotion<T, Get, Set>>(std::move(get), std::move(set), to), seconds);
    }
    // Sets the first value at once.
    template <class T, class Set>
    static Tween Value(const base::Object* owner, T from, std::type_identity_t<T> to, float seconds, Set set) {
        set(from);
        return Value(owner, [from] { return from; }, std::move(set), to, seconds);
    }
    // Nothing but time, for what comes after it.
    static Tween Wait(float seconds) { return Make(nullptr, nullptr, seconds); }

    // --- How ---
    Tween& SetEase(const Curve& ease);
    Tween& SetEase(Ease ease, float overshoot = DefaultOvershoot) { return SetEase(Curve(ease, overshoot)); }
    Tween& SetDelay(float seconds);
    enum class Loop { Restart, Yoyo };
    // All rounds together; below 0: for ever.
    Tween& SetLoops(int rounds, Loop loop = Loop::Restart);
    Tween& SetRelative();  // the target value is added to where it starts
    Tween& SetRealTime();  // goes on while the game's time stands still
    Tween& SetOwner(const base::Object* owner);
    Tween& SetPaused(bool paused);

    // --- Who wants to know. These add up; each may be given as a method of an object or as a lambda ---
    Tween& OnStart(base::Delegate<> handler);     // after the delay
    Tween& OnStep(base::Delegate<> handler);      // at the end of each round
    Tween& OnComplete(base::Delegate<> handler);  // not if it was killed
    Tween& OnEnd(base::Delegate<> handler);       // completed or killed; after the one above
    Tween& OnPoint(base::Delegate<int> handler);  // at each point of a path, 0 for the first one given
    template <class T, class M>
    Tween& OnComplete(T* target, M method) {
        return OnComplete(base::Delegate<>(target, std::move(method)));
    }
    template <class T, class M>
    Tween& OnEnd(T* target, M method) {
        return OnEnd(base::Delegate<>(target, std::move(method)));
    }
    // Done when it has ended, in whatever way, so that nobody waits for ever.
    base::Async<> Done();

    // --- The rest of its life ---
    bool IsActive() const { return Get(); }  // waiting or running
    bool IsPlaying() const;                  // past its delay, and not paused
    // Completing jumps to the end and calls back within the call. One without end stops at the end of its round.
    void Kill(bool complete = false);

    // All on an object or on one of its components.
    static void KillAll(const base::Object& target, bool complete = false);
    static bool IsTweening(const base::Object& target);
    // For a restart and for tests: forgets them all, without a word.
    static void Reset();

protected:
    static Tween Make(const base::Object* owner, std::unique_ptr<TweenMotion> motion, float seconds);
    TweenState* Get() const;

    TweenState* _state = nullptr;
    unsigned _life = 0;
};

// Tweens one after the other, or side by side:
//
//     Sequence().Append(Tween::Scale(star, 1.2f, 0.1f)).Append(Tween::Scale(star, 1, 0.2f)).Call(this, &Hud::OnStar);
//
// Those that are added belong to it from then on: it says when they run, and they end together with it.
class Sequence : public Tween {
public:
    Sequence();

    Sequence& Append(const Tween& tween);  // after all the others
    Sequence& Join(const Tween& tween);    // together with the one added last
    Sequence& Insert(float at, const Tween& tween);
    Sequence& Wait(float seconds);
    Sequence& Call(base::Delegate<> handler);
    template <class T, class M>
    Sequence& Call(T* target, M method) {
        return Call(base::Delegate<>(target, std::move(method)));
    }
    Sequence& CallAt(float at, base::Delegate<> handler);
    float Duration() const;
};

}  // namespace engine
