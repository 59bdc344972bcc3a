/*
 * Plays state machines on scene objects. StepAll runs once a frame and hands the time passed to
 * Evaluate, which first takes the moves that are open, then lets the clip of each layer go on and
 * call its events, and at last has Pose write the result to the objects. Enter is the way into a
 * state, whether a move, a trigger, Play or the end of a clip leads there. Events and callbacks
 * run in the middle of all this and may switch the animator off or start another clip, so sizes
 * and entry numbers are checked again after them.
 */
#include "engine/motion/Animator.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "engine/motion/DontFireAnimationEvents.h"
#include "engine/motion/MotionKind.h"
#include "engine/scene/NamedCall.h"

#include <algorithm>

namespace engine {

DESCRIBE(Animator, BASE(Component), FIELD(motion), FIELD(speed), FIELD(every), FIELD(realTime), METHOD(SetTrigger),
         METHOD(ResetTrigger), METHOD(Rebind));
DESCRIBE(DontFireAnimationEvents, BASE(Component));

namespace {
std::vector<Animator*> animators;            // those that are on; places may be empty
std::vector<base::Ref<Animator>> newcomers;  // of this frame
bool anyLeft = false;
// Not -1, which in Expected::layer means that the layer is not known yet.
constexpr int AllLayers = -2;
}  // namespace

void Animator::Join() {
    [[maybe_unused]] static const bool isHooked = [] {
        base::Frame::Tweens.Add(&Animator::StepAll);
        // What was switched on and then told how to come is not seen in its first state before.
        base::Frame::LateUpdate.Add([] {
            const auto isTriggered = [](const Parameter& parameter) {
                return parameter.isTrigger && parameter.value != 0;
            };
            // The list is taken out first, so those that join during Evaluate are left for the
            // next frame. Evaluate without time only takes moves and poses.
            for (const auto& one : std::exchange(newcomers, {})) {
                if (one && one->IsActive() && std::ranges::any_of(one->_parameters, isTriggered))
                    base::Guard([&] { one->Evaluate(); });
            }
        });
        return true;
    }();
    newcomers.push_back(this);
    _place = int(animators.size());
    animators.push_back(this);
    CheckMotion(motion, Owner().Path());
    // There are still states if only the component was switched off, or if Play was called
    // meanwhile; then it goes on from them.
    if (_playing.empty()) Begin();
    Pose();
}

void Animator::Leave() {
    // Emptied and not erased: StepAll may be in the middle of its loop, and the others know their
    // places by index.
    animators[size_t(_place)] = nullptr;
    anyLeft = true;
    EndExpected(AllLayers);
    if (!Enabled()) return;  // switched off by itself: it will go on from here
    Release();
    // Without states the next Join begins anew.
    _playing.clear();
    BeginParameters();
}

void Animator::StepAll() {
    // The count is fixed at the start, so whoever joins during the loop is stepped from the next
    // frame on. An index stays good when the list grows.
    for (size_t i = 0, count = animators.size(); i < count; i++) {
        Animator* one = animators[i];
        if (one) base::Guard([&] { one->Evaluate(one->realTime ? base::Clock::RealDelta() : base::Clock::Delta()); });
    }
    if (!std::exchange(anyLeft, false)) return;
    std::erase(animators, nullptr);
    // Closing the gaps shifts the places: with the second of three gone, the third goes from place
    // 2 to 1.
    for (size_t i = 0; i < animators.size(); i++) animators[i]->_place = int(i);
}

// --- Parameters ---

void Animator::Set(const std::string& name, float value, bool isTrigger) {
    auto known = std::ranges::find(_parameters, name, &Parameter::name);
    if (known == _parameters.end()) known = _parameters.insert(known, {name, 0, isTrigger});
    known->value = value;
    // The last call decides: SetBool on the name of a trigger makes it a plain value, which no
    // move sets back to 0.
    known->isTrigger = isTrigger;
}

void Animator::SetTrigger(const std::string& name) { Set(name, 1, true); }

std::vector<std::string> Animator::Parameters() const {
    std::vector<std::string> names;
    for (const auto& parameter : _parameters) names.push_back(parameter.name);
    return names;
}

float Animator::GetFloat(const std::string& name) const {
    const auto known = std::ranges::find(_parameters, name, &Parameter::name);
    if (known != _parameters.end()) return known->value;
    // Not set, and not copied by BeginParameters either: the start value of the motion counts.
    const float* start = motion.Get() ? motion->parameters.Find(name) : nullptr;
    return start ? *start : 0;
}

void Animator::ResetParameters() {
    // The entries stay, since without them GetFloat would fall back to the start values.
    for (auto& parameter : _parameters) parameter.value = 0;
}

void Animator::BeginParameters() {
    _parameters.clear();
    if (!motion.Get()) return;
    for (const auto& [name, value] : motion->parameters) _parameters.push_back({name, value, false});
}

// --- States ---

void Animator::Begin() {
    // What was set before the first start is kept; GetFloat finds the rest in the motion.
    if (!_machine && _parameters.empty()) BeginParameters();
    // Bindings belong to the states of one machine, so another machine needs its own. While Pose
    // goes through them they have to stay.
    if (_machine.get() != motion.Get() && !_isPosing) _bindings.clear();
    _machine = motion.Share();
    _since = 0;
    _playing.assign(_machine ? _machine->LayerCount() : 0, {});
    // Handlers called by Enter may empty the list, so its size is asked each time.
    for (size_t i = 0; i < _playing.size(); i++) {
        const AnimatorLayer& layer = _machine->Layer(i);
        _playing[i].weight = layer.weight;
        if (!layer.states.empty())
            Enter(i, layer.start.empty() ? layer.states.begin()->first : layer.start, 0, 0, Cause::ByItself);
    }
}

// Everything as it is without clips.
void Animator::Release() {
    // Two rounds, because one clip may move x and another y of the same object, and both are
    // written as one part. All must be cleared before the first is written.
    for (auto& binding : _bindings) binding->clip.Clear();
    for (auto& binding : _bindings) binding->clip.Write();
}

void Animator::Rebind() {
    Release();
    if (!_isPosing) {
        // The objects below may be others by now.
        _bindings.clear();
        _fields.clear();
    }
    BeginParameters();
    // Join begins it once it is switched on.
    if (!IsActive()) return _playing.clear();
    Begin();
    Pose();
}

// One binding for each state, made when it is first entered and then kept. They are held by
// pointer, so those in Playing stay good when the list grows.
Animator::Binding& Animator::Bind(const AnimatorState& state) {
    const auto known = std::ranges::find(_bindings, &state, [](auto& binding) { return binding->state; });
    if (known != _bindings.end()) return **known;
    _bindings.push_back(std::make_unique<Binding>(Binding{&state, {state.Played(), Owner(), _fields}}));
    return *_bindings.back();
}

void Animator::Enter(size_t layer, std::string_view name, float from, float blend, Cause cause) {
    const auto found = _machine->Layer(layer).states.find(name);
    if (found == _machine->Layer(layer).states.end()) return;
    Playing& playing = _playing[layer];
    const std::string* left = playing.name;
    const AnimatorState& state = found->second;
    // A state that is entered again shares its binding with itself, so there is nothing to fade
    // from.
    playing.former = blend > 0 && playing.state != &state ? playing.binding : nullptr;
    // The clip that is left stands still at this time while it fades; only the new one goes on.
    playing.formerTime = playing.time;
    playing.blend = blend;
    playing.since = 0;
    playing.state = &state;
    playing.name = &found->first;
    playing.binding = &Bind(state);
    playing.time = from * state.Length();
    // -1 lets an event at time 0 be called. From 0.5 of a clip of 2 seconds, time and seen are
    // both 1, and events up to there are passed over.
    playing.seen = from > 0 ? playing.time : -1;
    playing.rounds = 0;
    playing.isEnded = false;
    // Never set back by Begin, so a loop that remembers its number also notices a restart.
    playing.entry = ++_entries;
    const auto machine = _machine;  // handlers may take it away
    // Those who waited for the clip that is left; the others wait for this one.
    EndExpected(int(layer), cause);
    for (auto& expected : _expected) {
        // At a start no state is left, so they stay open until the next Enter or until Evaluate
        // gives them the first layer.
        if (left && expected.layer < 0) expected.layer = int(layer);
    }
    if (left) Left.Guarded(*left);
    Entered.Guarded(found->first);
}

const AnimatorState* Animator::Find(std::string_view state, size_t* layer) const {
    // Asks the motion and not the machine that runs, so it also answers before the first start.
    const StateMachine* machine = motion.Get();
    for (size_t i = 0; machine && i < machine->LayerCount(); i++) {
        if (layer) *layer = i;
        if (const auto* found = machine->Layer(i).Find(state)) return found;
    }
    return nullptr;
}

bool Animator::Has(std::string_view state) const { return Find(state); }

float Animator::LengthOf(std::string_view state) const {
    const auto* found = Find(state);
    return found ? found->Length() : 0;
}

bool Animator::Play(std::string_view state, float from) {
    size_t layer = 0;
    if (!Find(state, &layer)) return false;
    if (_playing.empty() || _machine.get() != motion.Get()) {
        Release();
        Begin();
    }
    if (layer >= _playing.size()) return false;  // a handler has switched it off
    Enter(layer, state, from, 0, Cause::Asked);
    // Shown at once, without waiting for the next frame. If switched off, the state is kept and
    // Join poses it.
    if (IsActive()) Pose();
    return true;
}

const std::string& Animator::State(size_t layer) const {
    static const std::string none;
    return layer < _playing.size() && _playing[layer].name ? *_playing[layer].name : none;
}

float Animator::Length(size_t layer) const {
    return layer < _playing.size() && _playing[layer].state ? _playing[layer].state->Length() : 0;
}

float Animator::Share(size_t layer) const {
    const float length = Length(layer);
    // In the third round of a clip of 2 seconds, at 0.5, this is 2 + 0.25 = 2.25.
    return length > 0 ? float(_playing[layer].rounds) + _playing[layer].time / length : 1;
}

void Animator::SetWeight(size_t layer, float weight) {
    // Holds until the next start, when Begin takes the weight of the layer again.
    if (layer < _playing.size()) _playing[layer].weight = weight;
}

// --- Each frame ---

void Animator::Evaluate(float seconds) {
    const auto machine = _machine;  // handlers may take it away
    _since += seconds;
    // Counts the time handed in, whatever the speed is; Begin sets it back to 0.
    if (_machine.get() != motion.Get() || (every > 0 && _since >= every)) {
        Release();
        Begin();
    }
    bool anyMoved = false;
    for (size_t layer = 0; layer < _playing.size(); layer++) {
        // A circle of ways that are all open goes round once a frame and no more.
        for (size_t left = _machine->Layer(layer).states.size(); left > 0 && Move(layer); left--) anyMoved = true;
    }
    // What was triggered may have to wait for its moment; if nothing was, the present clip is meant.
    const bool isEnded = _playing.empty() || _playing[0].isEnded;
    // While a trigger that the machine uses is pending, those without a layer keep waiting for the
    // clip it may bring. If the present clip has already ended, its end will not be announced
    // again, so they are let go at once.
    if (!anyMoved && !_expected.empty() && (isEnded || !HasPendingTrigger())) {
        for (auto& expected : _expected) expected.layer = std::max(expected.layer, 0);
        if (isEnded) EndExpected(0);
    }
    for (size_t layer = 0; layer < _playing.size() && seconds > 0; layer++) {
        Advance(layer, seconds);
        if (layer < _playing.size() && _playing[layer].name) Updated.Guarded(*_playing[layer].name);
    }
    Pose();
}

bool Animator::Move(size_t layer) {
    if (layer >= _playing.size()) return false;  // a handler has switched it off
    const Playing& playing = _playing[layer];
    if (!playing.state) return false;
    // The moves of the state itself come before those of the layer, and both before a trigger that
    // bears the name of a state.
    return Take(layer, playing.state->moves) || Take(layer, _machine->Layer(layer).moves) || TakeNamedTrigger(layer);
}

bool Animator::Take(size_t layer, const std::vector<AnimatorMove>& moves) {
    for (const auto& move : moves) {
        if (!Fits(move, _playing[layer])) continue;
        Cause cause = Cause::ByItself;
        for (const auto& test : move.tests) {
            const auto known = std::ranges::find(_parameters, test.parameter, &Parameter::name);
            if (known == _parameters.end() || !known->isTrigger) continue;
            // Triggers are used up only by a move that is really taken; until then they stay
            // pending. One among the tests makes the change an asked one, which drops the methods
            // waiting for the clip that is left.
            known->value = 0;
            cause = Cause::Asked;
        }
        Enter(layer, move.to, 0, move.blend, cause);
        return true;
    }
    return false;
}

bool Animator::Fits(const AnimatorMove& move, const Playing& playing) const {
    const float length = playing.state->Length();
    // The moment is a share of the clip: 0.9 of 2 seconds opens the move at 1.8. After the first
    // round it is open at any time.
    if (playing.rounds == 0 && playing.time < move.after * length) return false;
    if (move.tests.empty() && move.after <= 0) return false;  // it would never stay
    return std::ranges::all_of(move.tests, [this](const auto& test) {
        const float value = GetFloat(test.parameter);
        switch (test.sign) {
        case '<':
            return value < test.value;
        case '>':
            return value > test.value;
        case '=':
            return value == test.value;
        default:
            return value != test.value;
        }
    });
}

// Lets SetTrigger("Hide") lead straight to a state "Hide" when the machine has no use of its own
// for that name. The first layer that has such a state uses the trigger up.
bool Animator::TakeNamedTrigger(size_t layer) {
    for (auto& parameter : _parameters) {
        if (!parameter.isTrigger || parameter.value == 0) continue;
        if (!_machine->Layer(layer).Find(parameter.name) || _machine->Uses(parameter.name)) continue;
        parameter.value = 0;
        const std::string name = parameter.name;  // handlers may add parameters
        Enter(layer, name, 0, 0, Cause::Asked);
        return true;
    }
    return false;
}

bool Animator::HasPendingTrigger() const {
    return std::ranges::any_of(_parameters, [this](const auto& parameter) {
        return parameter.isTrigger && parameter.value != 0 && _machine && _machine->Uses(parameter.name);
    });
}

void Animator::Advance(size_t layer, float seconds) {
    // What handlers do may change the state, or all layers.
    const auto isChanged = [this, layer, before = _playing[layer].entry] {
        return layer >= _playing.size() || _playing[layer].entry != before;
    };
    // A fade counts seconds as they come, without either speed: 0.2 stays 0.2 for a clip at double
    // speed.
    _playing[layer].since += seconds;
    if (!_playing[layer].state) return;
    float left = seconds * speed * _playing[layer].state->speed;
    // Each turn goes at most to the end of the clip. At 0.9 of a repeating 1 second clip with 0.3
    // left, the first turn takes 0.1 and calls the last events, the second goes on to 0.2 from the
    // start.
    while (left >= 0) {
        Playing& playing = _playing[layer];
        const AnimatorState& state = *playing.state;
        const float length = state.Length(), step = std::min(left, length - playing.time);
        playing.time += step;
        left -= step;
        CallEvents(layer);
        if (isChanged()) return;
        if (_playing[layer].time < length) return;
        // Said once for each entry, not with every round.
        if (!std::exchange(_playing[layer].isEnded, true)) {
            EndExpected(int(layer));
            if (isChanged()) return;
        }
        if (!state.then.empty()) {
            // Enter takes one number. Another one afterwards means that a handler has gone
            // elsewhere, or that there is no such state, and the rest of the time is not for it.
            const unsigned next = _entries + 1;
            Enter(layer, state.then, 0, 0, Cause::ByItself);
            if (layer >= _playing.size() || _playing[layer].entry != next) return;
            // The rest of the time goes to the next clip. Its events up to there are called with
            // the next step, as seen is still -1.
            _playing[layer].time = std::min(left, _playing[layer].state->Length());
            return;
        }
        // One that does not repeat stays at its end. One without length would go round for ever.
        if (!state.Loops() || length <= 0) return;
        _playing[layer].time = 0;
        _playing[layer].seen = -1;
        _playing[layer].rounds++;
        // Whole rounds are skipped: of 2.2 seconds left in a clip of 1 second, 0.2 remain, and
        // rounds has grown by one.
        left = std::fmod(left, length);
        if (left == 0) return;
    }
}

void Animator::CallEvents(size_t layer) {
    const Clip& clip = _playing[layer].state->Played();
    const unsigned entry = _playing[layer].entry;
    for (const auto& event : clip.Events()) {
        // Calls what lies behind seen, up to and including the present time: from 0.2 to 0.5 that
        // is 0.3 and 0.5, but not 0.2 again.
        if (event.time <= _playing[layer].seen) continue;
        // Events come by time, so the rest are later still. Those held back by the component are
        // not made up for, because seen moves on all the same.
        if (event.time > _playing[layer].time || GetComponent<DontFireAnimationEvents>()) break;
        // Taken off before the call, so that the end of the clip does not run the method a second
        // time.
        std::erase_if(_expected, [&](const auto& expected) { return expected.method == event.method; });
        RunEvent(event, Owner());
        // By now seen belongs to another state and must not be touched.
        if (layer >= _playing.size() || _playing[layer].entry != entry) return;
    }
    _playing[layer].seen = _playing[layer].time;
}

// Clears what all clips of this frame move, and of those that have just ended, and puts it where they say.
void Animator::Pose() {
    // Switching an object below may lead back here.
    if (std::exchange(_isPosing, true)) return;
    for (Playing& playing : _playing) {
        if (playing.former && playing.since >= playing.blend) playing.former = nullptr;
        for (Binding* binding : {playing.former, playing.binding}) {
            if (binding) binding->plays = binding->moves = true;
        }
    }
    // Also those that played last time and no longer do, so that what they moved goes back.
    for (auto& binding : _bindings) {
        if (binding->moves) binding->clip.Clear();
    }
    // Later layers go over earlier ones, each by its weight.
    for (const Playing& playing : _playing) {
        if (playing.former) playing.former->clip.Apply(playing.formerTime, playing.weight);
        // The old clip is laid down first and the new one over it: 0.1 into a fade of 0.4, the
        // share is 0.25. The blend is above 0 here, as Enter keeps a former clip only then.
        const float share = playing.former ? playing.since / playing.blend : 1;
        if (playing.binding) playing.binding->clip.Apply(playing.time, playing.weight * share);
    }
    // By index, since writing may switch objects, lead to Play and add bindings.
    for (size_t i = 0; i < _bindings.size(); i++) {
        if (!_bindings[i]->moves) continue;
        _bindings[i]->clip.Write();
        // One that has ended by the next time is cleared and written once more.
        _bindings[i]->moves = std::exchange(_bindings[i]->plays, false);
    }
    _isPosing = false;
}

// --- Those who wait ---

void Animator::Expect(const std::string& method) { AddExpected({method, {}}); }

base::Async<> Animator::Done() {
    base::Promise<> done;
    AddExpected({{}, [done] { done.Resolve(); }});
    return done.Future();
}

void Animator::AddExpected(Expected expected) {
    _expected.push_back(std::move(expected));
    // Switched off, no frame would bring the end, so it counts as ended before this returns.
    if (!IsActive()) EndExpected(AllLayers);
}

void Animator::EndExpected(int layer, Cause cause) {
    if (_expected.empty()) return;
    std::vector<Expected> ended;
    std::erase_if(_expected, [&](auto& expected) {
        if (layer != AllLayers && expected.layer != layer) return false;
        // Moved out before anything is called, as a handler may itself add to those who wait.
        ended.push_back(std::move(expected));
        return true;
    });
    for (const auto& expected : ended) {
        // The method is dropped when another clip was asked for; a Done is resolved in either
        // case.
        if (cause == Cause::Asked && !expected.method.empty()) continue;
        base::Guard(
            [&] { expected.method.empty() ? expected.done() : void(NamedCall::Run(Owner(), expected.method)); });
    }
}

}  // namespace engine
