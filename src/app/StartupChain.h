#pragma once

#include "core/commands/CommandBase.h"
#include "core/device/BuildFlags.h"

#include <string>
#include <vector>

namespace Zelk {

class AppController;

// One entry of the start, or a member of one.
struct StartupStep {
    enum class Kind {
        Single,
        Registered,       // a feature fills it with START_STEP
        Batch,            // side by side
        Sequence,         // one after the other, until one fails
        SequenceToTheEnd  // … whatever happens
    };
    using Run = base::Async<> (AppController::*)();

    std::string name;
    Run run = nullptr;
    float limit = 20;  // seconds; 0: it may take as long as it likes
    Kind kind = Kind::Single;
    std::vector<StartupStep> members = {};
    std::string elsewhere = {};  // who has done it already, so that nothing is left for this step

    std::shared_ptr<CommandBase> MakeCommand(AppController& app) const;
};

// All that happens between the first picture and the first screen, in its order.
std::vector<StartupStep> StartupChain(BuildFlags flags);

// The chain and the services as a list for people to read.
std::string DescribeStartup(BuildFlags flags);

// Throws BadCall if a key is taken twice, if a service or step has no place in the start, or a place has none.
void CheckRegistrations();

}  // namespace Zelk
