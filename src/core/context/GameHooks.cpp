/*
 * Walks the registry of hooks, to run those of one moment or to list them by moment.
 */
#include "core/context/GameHooks.h"

namespace Zelk {

void RunGameHooks(GameMoment moment, IContext& context) {
    for (const auto& hook : base::Registry<GameHook>::All()) {
        if (hook.entry.moment != moment) continue;
        try {
            hook.entry.run(context);
        } catch (...) {
            // The key holds the moment and the function, so the log names the hook.
            base::LogException(std::current_exception(), hook.key);
        }
    }
}

std::string DescribeGameHooks() {
    std::string text;
    for (const GameMoment moment : base::ValuesOf<GameMoment>()) {
        const std::string name = base::ToText(moment);
        text += fmt::format("\n{}:\n\n", name);
        // A key is the moment, a space and the function: from "CameBack Foo", substr(8 + 1) leaves
        // "Foo".
        for (const auto& [key, place, hook] : base::Registry<GameHook>::All()) {
            if (hook.moment == moment)
                text += fmt::format("    {:<12}{}\n", base::ToText(HookPlace(place)), key.substr(name.size() + 1));
        }
    }
    return text;
}

}  // namespace Zelk
