#pragma once

#include <string>

namespace Zelk {

// Notes the steps of start-up and of screen changes, for the measure of how long loading takes.
class ILoadingProcessTracker {
public:
    virtual ~ILoadingProcessTracker() = default;
    virtual void LogStep(const std::string& commandName) = 0;
};

}  // namespace Zelk
