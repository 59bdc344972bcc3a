#pragma once

#include "engine/motion/Clip.h"

namespace engine {

// A way from one state to another.
struct AnimatorMove {
    DESCRIBED;
    struct Test {
        std::string parameter;
        char sign = '!';  // '>', '<', '=', '#' for not equal
        float value = 0;
    };

    std::string to;
    std::string when;  // "speed > 0.5, open, !busy"; each is a parameter
    float after = 0;   // not before this share of the clip has played
    float blend = 0;   // seconds in which the former clip fades out

    std::vector<Test> tests;
};

// A clip, with what comes after it.
struct AnimatorState : Clip {
    DESCRIBED;
    Asset<Clip> motion;  // plays that clip instead of one of its own
    float speed = 1;
    std::string then;  // the state after its end
    std::vector<AnimatorMove> moves;

    const Clip& Played() const { return motion.Get() ? *motion : static_cast<const Clip&>(*this); }
    float Length() const { return Played().length; }
    bool Loops() const { return loop || Played().loop; }
};

struct AnimatorLayer {
    DESCRIBED;
    std::string name;
    float weight = 1;
    std::string start;  // none: the first one
    base::OrderedMap<std::string, AnimatorState> states;
    std::vector<AnimatorMove> moves;  // from every state

    const AnimatorState* Find(std::string_view state) const;
};

// What an Animator plays: states with clips, and when it goes from one to another. A trigger with the name of a state
// leads there from everywhere, so a panel needs no more than this:
//
//     {"states": {"Idle": {}, "Show": {"motion": "pop", "then": "Idle"}, "Hide": {"motion": "shrink"}}}
//
// A file with only a clip is a machine with one state, "Main".
struct StateMachine : AnimatorLayer {
    DESCRIBED;
    base::OrderedMap<std::string, float> parameters;  // where they begin; those that begin at 0 need not be named
    std::vector<AnimatorLayer> layers;                // over the first one, which is the machine itself

    size_t LayerCount() const { return layers.size() + 1; }
    const AnimatorLayer& Layer(size_t index) const { return index == 0 ? *this : layers[index - 1]; }
    void Prepare(const std::string& name);
    // Whether any way needs that parameter.
    bool Uses(const std::string& parameter) const;
};

}  // namespace engine

ASSET_KIND(engine::StateMachine);
