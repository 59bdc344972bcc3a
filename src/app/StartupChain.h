#pragma once

#include "core/CommandBase.h"

#include <string>
#include <vector>

namespace Zelk {

class AppController;

// One step of the start. Those without a `run` come with their first caller; until then the game passes over them.
struct StartupStep {
    enum class Kind { Single, Batch, Sequence };
    using Run = base::Async<> (AppController::*)();

    std::string name;
    Run run = nullptr;
    float limit = 20;  // seconds; 0: it may take as long as it likes
    Kind kind = Kind::Single;
    std::vector<StartupStep> members = {};

    // Null if there is nothing to do yet.
    std::shared_ptr<CommandBase> MakeCommand(AppController& app) const;
};

// All that happens between the first picture and the first screen, in its order.
const std::vector<StartupStep>& StartupChain();

// The chain and the services as a list for people to read: what stands in brackets is still to come.
std::string DescribeStartup();

}  // namespace Zelk
