#pragma once

#include "base/Registry.h"
#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "ui/views/ScreenType.h"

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
    virtual bool HasCurtain() const { return true; }
    // Called at each change. Empty: the curtain that all others use. Before the login the context has no player.
    virtual std::string PickCurtain(const IContext& context) const;
};

// The screens change in plain sight.
class NoTransition : public DefaultTransition {
public:
    bool HasCurtain() const override { return false; }
};

// For curtains that have something to show themselves: no bar and no tips.
class PictureTransition : public DefaultTransition {
public:
    bool AllowShowingProgressBar() const override { return false; }
    bool AllowShowingTips() const override { return false; }
};

// Leaves time to read what is on the curtain.
class HintsTransition : public PictureTransition {
public:
    double MinimumTime() const override { return 1; }
};

// The curtain of the city where the player is.
class CityTransition : public PictureTransition {
public:
    std::string PickCurtain(const IContext& context) const override;
};

// The first of its curtains; the second on the way to a scene where the player has never been.
class EpisodeTransition : public PictureTransition {
public:
    std::string PickCurtain(const IContext& context) const override;
};

// The curtain of the side map that the player is on, if that has one.
class EventTransition : public PictureTransition {
public:
    std::string PickCurtain(const IContext& context) const override;
};

struct TransitionMaker {
    std::shared_ptr<DefaultTransition> (*make)();
};

// Null if there is no such kind. Capitals do not matter.
std::shared_ptr<DefaultTransition> CreateTransition(const std::string& name);

#define TRANSITION(Kind) REGISTER(::Zelk::TransitionMaker, #Kind, {::base::MakeShared<::Zelk::DefaultTransition, Kind>})

}  // namespace Zelk
