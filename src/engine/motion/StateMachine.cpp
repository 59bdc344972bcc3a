/*
 * Checks a machine's states and turns the text of its conditions into tests, so that nothing has
 * to be parsed while it plays. Prepare handles the machine itself as the first layer and then the
 * others, each with its states, their moves and the moves of the layer. Mistakes are logged and do
 * not stop the rest. Uses searches the finished tests, so it finds nothing before Prepare has run.
 */
#include "engine/motion/StateMachine.h"

#include "engine/motion/MotionKind.h"
#include "engine/motion/Words.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace engine {

DESCRIBE(AnimatorMove, FIELD(to), FIELD(when), FIELD(after), FIELD(blend));
DESCRIBE(AnimatorState, BASE(Clip), FIELD(motion), FIELD(speed), FIELD(then), FIELD(moves));
DESCRIBE(AnimatorLayer, FIELD(name), FIELD(weight), FIELD(start), FIELD(states), FIELD(moves));
DESCRIBE(StateMachine, BASE(AnimatorLayer), FIELD(parameters), FIELD(layers));

namespace {

// "speed > 0.5", "open", "!busy"
bool ReadTest(std::string_view text, AnimatorMove::Test& test) {
    std::string_view name, sign, value;
    if (!TakeWord(text, name)) return false;
    if (!TakeWord(text, sign)) {
        test.sign = name[0] == '!' ? '=' : '#';
        if (name[0] == '!') name.remove_prefix(1);
        test.parameter = name;
        return !name.empty();
    }
    const std::string_view signs[] = {"<", ">", "==", "!="};
    const auto known = std::ranges::find(signs, sign);
    if (known == std::end(signs) || !TakeWord(text, value) || !IsNumber(value, test.value)) return false;
    test.parameter = name;
    // Both lists must keep the same order: "!=" is the fourth sign and gives '#'.
    test.sign = "<>=#"[known - signs];
    // Anything after the number makes it fail, such as a next condition without its comma.
    return !TakeWord(text, value);
}

void Prepare(const AnimatorLayer& layer, std::vector<AnimatorMove>& moves, const std::string& name) {
    for (auto& move : moves) {
        if (!layer.Find(move.to)) base::LogError("{}: there is no state '{}' to go to", name, move.to);
        for (std::string_view rest = move.when; !rest.empty();) {
            const auto part = rest.substr(0, rest.find(','));
            // Takes the comma along: of "speed > 0.5, open" the first part has 11 characters and
            // 12 go. The last part has no comma, hence the limit.
            rest.remove_prefix(std::min(part.size() + 1, rest.size()));
            if (!ReadTest(part, move.tests.emplace_back())) {
                base::LogError("{}: '{}' is no condition", name, part);
                // The test was added before it was read and may be half filled. Only this one
                // goes; the move keeps its others.
                move.tests.pop_back();
            }
        }
    }
}

// Targets are looked up in the same layer only, so a state of another layer does not count.
void Prepare(AnimatorLayer& layer, const std::string& name) {
    for (auto& [key, state] : layer.states) {
        state.Prepare(name + "." + key);
        Prepare(layer, state.moves, name + "." + key);
        if (!state.then.empty() && !layer.Find(state.then)) {
            base::LogError("{}.{}: there is no state '{}' to go to", name, key, state.then);
        }
    }
    Prepare(layer, layer.moves, name);
}

bool Uses(const std::vector<AnimatorMove>& moves, const std::string& parameter) {
    return std::ranges::any_of(moves, [&](const auto& move) {
        return std::ranges::any_of(move.tests, [&](const auto& test) { return test.parameter == parameter; });
    });
}

// A clip on its own is a machine that plays it.
void WrapClip(base::Json& json, const std::string& name) {
    // The whole content is replaced: a plain clip named "pop" becomes {"states": {"Main":
    // {"motion": "pop"}}}, and the state refers to the clip by name.
    if (!json.contains("states") && !json.contains("layers")) json = {{"states", {{"Main", {{"motion", name}}}}}};
}

}  // namespace

const AnimatorState* AnimatorLayer::Find(std::string_view state) const { return states.Find(state); }

void StateMachine::Prepare(const std::string& name) {
    // Needs the namespace, because within the class Prepare means the member.
    engine::Prepare(static_cast<AnimatorLayer&>(*this), name);
    for (auto& layer : layers) engine::Prepare(layer, name);
}

// Looks at conditions alone: a parameter that is merely listed, or a name that is only a state's,
// gives false.
bool StateMachine::Uses(const std::string& parameter) const {
    for (size_t i = 0; i < LayerCount(); i++) {
        if (engine::Uses(Layer(i).moves, parameter)) return true;
        for (const auto& [name, state] : Layer(i).states) {
            if (engine::Uses(state.moves, parameter)) return true;
        }
    }
    return false;
}

}  // namespace engine

DEFINE_ASSET_KIND(engine::StateMachine,
                  engine::MotionKind<engine::StateMachine>({"states", "layers", "tracks", "events", "length"},
                                                           engine::WrapClip))
