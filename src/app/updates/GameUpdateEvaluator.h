#pragma once

#include "config/ConfigDict.h"

namespace Zelk {

struct GameUpdateConfig;

// Whether the installed game is behind what the table of updates names for its platform.
struct GameUpdateEvaluator {
    enum class Update { None, Offered, Forced };

    static GameUpdateEvaluator Evaluate(const ConfigDict<GameUpdateConfig>& rows, std::string_view platform,
                                        std::string_view installedVersion);

    Update update = Update::None;
    std::shared_ptr<const GameUpdateConfig> newest;  // has the texts and the address, whichever row demands the update
};

}  // namespace Zelk
