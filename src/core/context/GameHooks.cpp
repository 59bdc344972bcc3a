#include "core/context/GameHooks.h"

namespace Zelk {

void RunGameHooks(GameMoment moment, IContext& context) {
    for (const auto& hook : base::Registry<GameHook>::All()) {
        if (hook.entry.moment != moment) continue;
        try {
            hook.entry.run(context);
        } catch (...) {
            base::LogException(std::current_exception(), hook.key);
        }
    }
}

}  // namespace Zelk
