/*
 * Handles through which tweens are set up, asked and ended, while the states themselves belong to
 * the TweenRunner. Make adds a state and notes its life number; the methods reach it through Get,
 * which gives null once that tween has ended, so late calls do nothing. A Sequence is itself a
 * tween without a motion, and the runner puts other tweens into it at given times.
 */
#include "engine/motion/TweenRunner.h"

namespace engine {

// The motion may be null: Wait and Sequence need only the time.
Tween Tween::Make(const base::Object* owner, std::unique_ptr<TweenMotion> motion, float seconds) {
    Tween tween;
    tween._state = &TweenRunner::Get().Add(owner, std::move(motion), seconds);
    tween._life = tween._state->life;
    return tween;
}

// A handle may outlast its tween, so the state must stay readable after the end. The life number
// tells a state that now serves another tween from the one meant here.
TweenState* Tween::Get() const { return _state && _state->life == _life && _state->isAlive ? _state : nullptr; }

Tween& Tween::SetEase(const Curve& ease) {
    if (auto* state = Get()) state->ease = ease;
    return *this;
}

Tween& Tween::SetDelay(float seconds) {
    if (auto* state = Get()) state->delay = std::max(seconds, 0.0f);
    return *this;
}

Tween& Tween::SetLoops(int rounds, Loop loop) {
    if (auto* state = Get()) {
        state->loops = rounds;
        state->yoyo = loop == Loop::Yoyo;
    }
    return *this;
}

Tween& Tween::SetRelative() {
    if (auto* state = Get()) state->relative = true;
    return *this;
}

Tween& Tween::SetRealTime() {
    if (auto* state = Get()) state->realTime = true;
    return *this;
}

Tween& Tween::SetOwner(const base::Object* owner) {
    if (auto* state = Get()) {
        state->owner = owner;
        // Set together with the owner, so that null also frees the tween from a former one.
        state->isOwned = owner != nullptr;
    }
    return *this;
}

Tween& Tween::SetPaused(bool paused) {
    if (auto* state = Get()) state->paused = paused;
    return *this;
}

Tween& Tween::OnStart(base::Delegate<> handler) {
    if (auto* state = Get()) state->started.Add(std::move(handler));
    return *this;
}

Tween& Tween::OnStep(base::Delegate<> handler) {
    if (auto* state = Get()) state->stepped.Add(std::move(handler));
    return *this;
}

Tween& Tween::OnComplete(base::Delegate<> handler) {
    if (auto* state = Get()) state->completed.Add(std::move(handler));
    return *this;
}

Tween& Tween::OnEnd(base::Delegate<> handler) {
    if (auto* state = Get()) state->ended.Add(std::move(handler));
    return *this;
}

Tween& Tween::OnPoint(base::Delegate<int> handler) {
    if (auto* state = Get()) state->reached.Add(std::move(handler));
    return *this;
}

base::Async<> Tween::Done() {
    base::Promise<> done;
    // A handler given to an ended tween is dropped, so without this branch the caller would wait
    // for ever.
    if (IsActive()) {
        OnEnd([done] { done.Resolve(); });
    } else {
        done.Resolve();
    }
    return done.Future();
}

bool Tween::IsPlaying() const {
    const auto* state = Get();
    // Being over is asked separately from being alive, so a tween can be active and yet not
    // playing.
    return state && state->hasBegun && !state->paused && !state->isOver;
}

void Tween::Kill(bool complete) {
    if (auto* state = Get()) TweenRunner::Get().Kill(*state, complete);
}

void Tween::KillAll(const base::Object& target, bool complete) {
    auto& runner = TweenRunner::Get();
    // Kills while Each is still going through the states, so Each must bear their ending, and with
    // complete also what their handlers do.
    runner.Each([&](TweenState& state) {
        if (state.IsOf(target)) runner.Kill(state, complete);
    });
}

bool Tween::IsTweening(const base::Object& target) {
    bool any = false;
    TweenRunner::Get().Each([&](TweenState& state) { any = any || (state.IsOf(target) && !state.isOver); });
    return any;
}

void Tween::Reset() { TweenRunner::Get().Reset(); }

// Linear, so that time within it runs evenly and its parts keep their own pace.
Sequence::Sequence() : Tween(Make(nullptr, nullptr, 0)) { SetEase(Ease::Linear); }

Sequence& Sequence::Insert(float at, const Tween& tween) {
    auto* state = Get();
    // Get is protected, and Sequence may call it only through a Sequence; without the cast this
    // does not compile.
    auto* part = static_cast<const Sequence&>(tween).Get();
    if (state && part) TweenRunner::Get().Insert(*state, *part, at);
    return *this;
}

Sequence& Sequence::Append(const Tween& tween) { return Insert(Duration(), tween); }

Sequence& Sequence::Join(const Tween& tween) {
    auto* state = Get();
    // Starts where the last part started. A Wait in between changes nothing here, as it leaves
    // lastAt alone.
    return Insert(state ? float(state->lastAt) : 0, tween);
}

Sequence& Sequence::Wait(float seconds) {
    // Adds no part but moves the end: on an empty sequence, Wait(0.5) makes the next Append start
    // at 0.5.
    if (auto* state = Get()) state->duration += seconds;
    return *this;
}

Sequence& Sequence::CallAt(float at, base::Delegate<> handler) {
    // A tween of no length whose completion makes the call. It needs Tween:: because Sequence has
    // a Wait of its own.
    return Insert(at, Tween::Wait(0).OnComplete(std::move(handler)));
}

Sequence& Sequence::Call(base::Delegate<> handler) { return CallAt(Duration(), std::move(handler)); }

float Sequence::Duration() const {
    const auto* state = Get();
    return state ? state->duration : 0;
}

}  // namespace engine
