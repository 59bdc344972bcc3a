#pragma once

#include "config/IConfig.h"
#include "ui/core/ScreenType.h"

#include <string>

namespace Zelk {

// What hides a change of screens, and how. The table of screens names a kind for each one, and the curtains that it may
// use. The plain kind takes any of them. A new kind registers itself beside its code: TRANSITION(EpisodeTransition);
class DefaultTransition : public base::Service {
public:
    std::vector<std::string> Prefabs;  // templates of curtains

    virtual bool AllowShowingProgressBar() const { return true; }
    virtual bool AllowShowingTips() const { return true; }
    virtual double MinimumTime() const { return 0; }  // seconds that it stays at least
    // Called at each change. Empty: the curtain that all others use.
    virtual std::string PickCurtain(const IConfig& config, const std::string& location) const;
};

// Leaves time to read what is on the curtain.
class HintsTransition : public DefaultTransition {
public:
    bool AllowShowingProgressBar() const override { return false; }
    bool AllowShowingTips() const override { return false; }
    double MinimumTime() const override { return 1; }
};

// The curtain of the city where the player is.
class CityTransition : public DefaultTransition {
public:
    bool AllowShowingProgressBar() const override { return false; }
    bool AllowShowingTips() const override { return false; }
    std::string PickCurtain(const IConfig& config, const std::string& location) const override;
};

using MakeTransition = std::shared_ptr<DefaultTransition> (*)();
bool RegisterTransition(const char* name, MakeTransition make);
// Null if there is no such kind. Capitals do not matter.
std::shared_ptr<DefaultTransition> CreateTransition(const std::string& name);

#define TRANSITION(Kind)                                                                                      \
    [[maybe_unused]] static const bool DESCRIBE_JOIN_(transition_, __COUNTER__) = ::Zelk::RegisterTransition( \
        #Kind, []() -> std::shared_ptr<DefaultTransition> { return std::make_shared<Kind>(); })

}  // namespace Zelk
