#include "engine/motion/TweenRunner.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "engine/scene/SceneObject.h"

namespace engine {

bool TweenState::IsOf(const base::Object& target) const {
    const base::Object* own = owner.Get();
    if (own == &target || !own) return own;
    const auto* component = dynamic_cast<const Component*>(own);
    return component && &component->Owner() == &target;
}

// Frame times are rounded: three steps of a tenth should end a tween of three tenths.
constexpr double Tolerance = 1e-5;

TweenRunner& TweenRunner::Get() {
    static TweenRunner& runner = []() -> TweenRunner& {
        static TweenRunner made;
        base::Frame::Tweens.Add([] { made.Step(); });
        base::Frame::LateUpdate.Add([] { made.PoseNew(); });
        return made;
    }();
    return runner;
}

TweenState& TweenRunner::Add(const base::Object* owner, std::unique_ptr<TweenMotion> motion, float seconds) {
    if (_free.empty()) {
        _memory.push_back(std::make_unique<TweenState>());
        _free.push_back(_memory.back().get());
    }
    TweenState& state = *_free.back();
    _free.pop_back();
    const unsigned life = state.life + 1;
    state = TweenState();
    state.life = life;
    state.isAlive = true;
    state.owner = owner;
    state.isOwned = owner != nullptr;
    state.motion = std::move(motion);
    state.duration = std::max(seconds, 0.0f);
    state.born = base::Clock::Frame();
    _all.push_back(&state);
    return state;
}

void TweenRunner::Insert(TweenState& sequence, TweenState& part, double at) {
    if (part.parent || &part == &sequence) throw base::BadCall("a tween can be part of only one sequence");
    if (part.loops < 0) {
        base::LogWarning("a tween without end cannot be part of a sequence: it runs once");
        part.loops = 1;
    }
    part.parent = &sequence;
    part.at = at;
    part.previous = sequence.last;
    while (part.previous && part.previous->at > at) part.previous = part.previous->previous;
    part.next = part.previous ? part.previous->next : sequence.first;
    (part.previous ? part.previous->next : sequence.first) = &part;
    (part.next ? part.next->previous : sequence.last) = &part;
    sequence.lastAt = at;
    sequence.duration = std::max(sequence.duration, float(at + part.delay + part.RoundsLength()));
}

// A sequence without end and without an owner has nothing left to do when all that it moved is gone.
static bool IsInVain(const TweenState& sequence) {
    if (sequence.loops >= 0 || sequence.isOwned) return false;
    bool anyGone = false;
    for (const TweenState* part = sequence.first; part; part = part->next) {
        if (part->IsGone()) {
            anyGone = true;
        } else if (part->motion || part->first) {
            return false;
        }
    }
    return anyGone;
}

void TweenRunner::Step() {
    // Those that are made meanwhile have their first turn in the next frame. A handler may also reset them all.
    for (size_t i = 0, count = _all.size(); i < std::min(count, _all.size()); i++) {
        TweenState& state = *_all[i];
        if (!state.isAlive || state.parent || state.born == base::Clock::Frame()) continue;
        if (state.IsGone() || IsInVain(state)) {
            End(state, false);
            continue;
        }
        if (state.paused) continue;
        state.time += state.realTime ? base::Clock::RealDelta() : base::Clock::Delta();
        if (Play(state, state.time) && state.isAlive) End(state, true);
    }
    if (_anyEnded) Sweep();
}

static bool BeginsAtOnce(const TweenState& state) {
    return state.delay == 0 && !state.paused && (!state.parent || (state.at == 0 && BeginsAtOnce(*state.parent)));
}

void TweenRunner::PoseNew() {
    for (size_t i = 0; i < _all.size(); i++) {
        TweenState& state = *_all[i];
        if (state.isAlive && state.born == base::Clock::Frame() && state.motion && state.duration > 0 &&
            !state.hasBegun && !state.IsGone() && BeginsAtOnce(state))
            Play(state, 0);
    }
}

// Brings it to a moment, counted from its making. True once it has come to its end.
bool TweenRunner::Play(TweenState& state, double time) {
    time += Tolerance - state.delay;
    if (time < 0) return false;
    if (!state.hasBegun) {
        state.hasBegun = true;
        state.started.Guarded();
        if (!state.isAlive || state.IsGone()) return true;
        if (state.motion) base::Guard([&] { state.motion->Begin(state.relative); });
    }
    const double length = state.duration;
    const bool isEndless = state.loops < 0 && length > 0;
    const int loops = isEndless ? INT32_MAX : std::max(state.loops, 1);
    const int rounds = length > 0 ? int(std::min(time / length, double(loops))) : loops;
    while (state.rounds < rounds) {
        Reach(state, state.IsOnWayBack() ? 0 : 1);
        if (!state.isAlive) return true;
        state.rounds++;
        state.stepped.Guarded();
        if (!state.isAlive || state.rounds >= loops) return true;
        if (!state.yoyo) ShowParts(state, 0);
    }
    if (state.rounds >= loops) return true;
    const float share = float(std::clamp((time - Tolerance) / length - state.rounds, 0.0, 1.0));
    Reach(state, state.IsOnWayBack() ? 1 - share : share);
    return !state.isAlive;
}

// Puts it where it is at that share of a round.
void TweenRunner::Reach(TweenState& state, float share) {
    const float eased = state.ease.AtShare(share);
    if (state.first) return PlayParts(state, eased * double(state.duration));
    if (!state.motion) return;
    try {
        state.motion->Apply(eased);
    } catch (...) {
        // Or it would fail again in every frame.
        base::LogException(std::current_exception(), "a tween ends");
        return End(state, false);
    }
    const int points = state.motion->PointsReached();
    state.points = std::min(state.points, points);
    while (state.isAlive && state.points < points) state.reached.Guarded(state.points++);
}

void TweenRunner::PlayParts(TweenState& sequence, double to) {
    if (to < sequence.position) return ShowParts(sequence, to);
    sequence.position = to;
    for (TweenState* part = sequence.first; part && part->at <= to + Tolerance; part = part->next) {
        if (part->isOver || !part->isAlive) continue;
        if (!part->IsGone() && !Play(*part, to - part->at)) continue;
        // A handler may have completed the whole sequence, and this part with it.
        if (part->isOver || !part->isAlive) continue;
        part->isOver = true;
        if (!part->IsGone()) part->completed.Guarded();
        if (!sequence.isAlive) return;
    }
}

// Puts the parts where they were at an earlier moment, the latest first, without telling anybody.
void TweenRunner::ShowParts(TweenState& sequence, double to) {
    sequence.position = to;
    for (TweenState* part = sequence.last; part; part = part->previous) {
        if (!part->hasBegun || part->at + part->delay + part->RoundsLength() < to) continue;
        part->isOver = false;
        Show(*part, to - part->at);
    }
}

void TweenRunner::Show(TweenState& state, double time) {
    if (!state.isAlive || state.IsGone()) return;
    const double length = state.duration, into = std::clamp(time - state.delay, 0.0, state.RoundsLength());
    state.rounds = length > 0 ? std::min(int(into / length), std::max(state.loops, 1) - 1) : 0;
    const float share = length > 0 ? float(into / length - state.rounds) : 0;
    if (state.first) return ShowParts(state, (state.IsOnWayBack() ? 1 - share : share) * length);
    Reach(state, state.IsOnWayBack() ? 1 - share : share);
}

void TweenRunner::Kill(TweenState& state, bool complete) {
    if (complete && !state.IsGone()) {
        if (state.loops < 0) state.loops = state.rounds + (state.yoyo && state.rounds % 2 == 0 ? 2 : 1);
        const bool isPart = state.parent;
        if (isPart && state.isOver) return;
        Play(state, state.delay + state.RoundsLength() + 1);
        if (!state.isAlive) return;
        if (isPart) {
            // It stays in its sequence, which may run it again.
            state.isOver = true;
            return state.completed.Guarded();
        }
    }
    End(state, complete && !state.IsGone());
}

void TweenRunner::End(TweenState& state, bool completed) {
    if (!state.isAlive) return;
    // Handles read as ended from here on, so a handler may start the next one, or kill this one again.
    state.isAlive = false;
    state.life++;
    _anyEnded = true;
    if (state.motion && state.hasBegun && !completed && !state.isOver && !state.IsGone()) state.motion->Stop();
    if (state.parent && state.parent->isAlive) {
        // Its own links stay, for whoever is just walking along them.
        (state.previous ? state.previous->next : state.parent->first) = state.next;
        (state.next ? state.next->previous : state.parent->last) = state.previous;
    }
    if (completed) state.completed.Guarded();
    state.ended.Guarded();
    for (TweenState* part = state.first; part; part = part->next) End(*part, false);
}

void TweenRunner::Sweep() {
    _anyEnded = false;
    size_t kept = 0;
    // By index: what goes may take others along, and those may make new ones.
    for (size_t i = 0; i < _all.size(); i++) {
        TweenState* state = _all[i];
        if (state->isAlive) {
            _all[kept++] = state;
            continue;
        }
        const auto motion = std::move(state->motion);
        state->started = state->stepped = state->completed = state->ended = {};
        state->reached = {};
        _free.push_back(state);
    }
    _all.resize(kept);
}

void TweenRunner::Reset() {
    for (TweenState* state : _all) {
        if (state->isAlive) state->life++;
        state->isAlive = false;
    }
    Sweep();
}

}  // namespace engine
