#pragma once

#include "engine/motion/ClipBinding.h"
#include "engine/motion/StateMachine.h"

namespace engine {

// Plays the clips of a state machine on its object and those below:
//
//     _animator->SetTrigger("Hide");
//     _animator->Expect("OnHidden");       // a described method that the clip calls; at its end at the latest
//
// Runs once a frame, in the tweens' turn. When its object is switched off and on again it starts anew.
class Animator : public Component {
public:
    DESCRIBED;

    Asset<StateMachine> motion;
    float speed = 1;
    float every = 0;        // starts anew after so many seconds: something that calls for attention now and then
    bool realTime = false;  // goes on while the game's time stands still

    // --- Parameters. Unknown ones are 0, and setting one that nothing uses does no harm ---
    void SetTrigger(const std::string& name);
    void ResetTrigger(const std::string& name) { Set(name, 0, true); }
    void SetBool(const std::string& name, bool value) { Set(name, value, false); }
    void SetInteger(const std::string& name, int value) { Set(name, float(value), false); }
    void SetFloat(const std::string& name, float value) { Set(name, value, false); }
    float GetFloat(const std::string& name) const;
    int GetInteger(const std::string& name) const { return int(std::lround(GetFloat(name))); }
    bool GetBool(const std::string& name) const { return GetFloat(name) != 0; }
    void ResetParameters();  // all to 0; Rebind brings back those that they began with
    std::vector<std::string> Parameters() const;

    // --- States ---
    bool Has(std::string_view state) const;
    // From a share of its clip, in the first layer that has it. False, and nothing changes, if none has.
    bool Play(std::string_view state, float from = 0);
    const std::string& State(size_t layer = 0) const;  // empty if there is none
    float Share(size_t layer = 0) const;               // how far its clip is, 0 … 1; goes on counting when it repeats
    float Length(size_t layer = 0) const;
    float LengthOf(std::string_view state) const;  // 0 if there is none
    void SetWeight(size_t layer, float weight);
    // Everything as it was without clips, parameters and states at their start.
    void Rebind();
    // Goes on by so much at once, also by nothing: then all is where the present states say.
    void Evaluate(float seconds = 0);

    base::Event<const std::string&> Entered, Left;  // states by their names
    base::Event<const std::string&> Updated;        // each state that plays, whenever time has gone on

    // --- For those who wait for the clip that they have just asked for, or else for the present one. None waits for
    // ever: a clip that is missing or switched off counts as ended ---
    // Calls this method of a component of its object when the clip ends, unless an event of the clip did so before.
    // Whoever asks for another clip meanwhile no longer wants it: a panel that is shown again must not hide.
    void Expect(const std::string& method);
    base::Async<> Done();  // also when the clip is left for another

protected:
    void Join() override;
    void Leave() override;

private:
    struct Binding {
        const AnimatorState* state;
        ClipBinding clip;
        bool plays = false, moves = false;  // in this frame; something, since it last played
    };
    struct Playing {
        const AnimatorState* state = nullptr;
        const std::string* name = nullptr;
        float time = 0, seen = -1;  // events up to there were called
        int rounds = 0;
        bool isEnded = false;  // at least once
        unsigned entry = 0;    // a new number with every state
        float weight = 1;
        Binding* binding = nullptr;
        Binding* former = nullptr;  // while it fades out
        float formerTime = 0, blend = 0, since = 0;
    };
    struct Parameter {
        std::string name;
        float value = 0;
        bool isTrigger = false;
    };
    struct Expected {
        std::string method;
        base::Delegate<> done;
        int layer = -1;  // whose clip it waits for; not known yet
    };

    static void StepAll();
    void Set(const std::string& name, float value, bool isTrigger);
    void Begin();
    void BeginParameters();
    void Release();
    enum class Cause { ByItself, Asked };
    void Enter(size_t layer, std::string_view state, float from, float blend, Cause cause);
    Binding& Bind(const AnimatorState& state);
    bool Move(size_t layer);
    bool Take(size_t layer, const std::vector<AnimatorMove>& moves);
    bool Fits(const AnimatorMove& move, const Playing& playing) const;
    bool TakeNamedTrigger(size_t layer);
    bool HasPendingTrigger() const;
    const AnimatorState* Find(std::string_view state, size_t* layer = nullptr) const;
    void Advance(size_t layer, float seconds);
    void CallEvents(size_t layer);
    void Pose();
    void AddExpected(Expected expected);
    void EndExpected(int layer, Cause cause = Cause::ByItself);

    std::shared_ptr<StateMachine> _machine;
    std::vector<Playing> _playing;  // by layer
    std::vector<std::unique_ptr<Binding>> _bindings;
    std::vector<Parameter> _parameters;
    std::vector<Expected> _expected;
    ClipFields _fields;
    float _since = 0;  // the last start, for `every`
    unsigned _entries = 0;
    bool _isPosing = false;
    int _place = -1;
};

}  // namespace engine
