#pragma once

#include "base/Async.h"
#include "base/Registry.h"
#include "core/context/IContext.h"
#include "player/LastLevelPlayedData.h"
#include "ui/views/ScreenType.h"

#include <functional>

// A step of the flow that runs whenever one of those screens appears, once the last level's reward has been shown:
//
//     static base::Async<FlowNext> PlayTutorial(Flow& flow) {
//         if (!IsTutorialDue(flow.Context)) co_return FlowNext::GoOn;
//         co_await …;
//         co_return FlowNext::Stop;
//     }
//     FLOW_ACTION(PlayTutorial, ScreenType::Map, FlowOrder::Tutorial);
#define FLOW_ACTION(Function, screens, order) REGISTER(::Zelk::FlowAction, #Function, {screens, Function}, order)

namespace Zelk {

// One run. Its steps belong to it, so they end, and let go of what they hold, when the screen is left.
struct Flow : base::Object {
    Flow(IContext& context, ScreenType screen) : Context(context), Screen(screen) {}

    IContext& Context;
    const ScreenType Screen;
    LastLevelPlayedData LastLevel;
    bool IsBackFromLevel = false;  // nobody has dealt with LastLevel yet
    bool SkipAutoPopups = false;
    bool SkipLevelFlow = false;
    // What the player has tapped meanwhile. It takes the place of the steps that still come, from FlowOrder::Tapped on.
    std::function<void()> Tapped;
};

// Stop: the step has put something before the player, and the later steps do not run.
enum class FlowNext { GoOn, Stop };

struct FlowAction {
    ScreenType screens;
    base::Async<FlowNext> (*run)(Flow& flow);
};

namespace FlowOrder {
inline constexpr int Tutorial = 100, Deeplink = 200;
inline constexpr int Location = 300;  // up to 399: a place's introduction, its wonder, its story
inline constexpr int ParamsCallback = 400, Tapped = 500, LevelExit = 600, LevelLose = 700;
inline constexpr int MomentOfRest = 800, AutoPopups = 900, ContinueLevelFlow = 1000;
}  // namespace FlowOrder

// Adds what a level has brought beside its reward, such as points in a race, as a transaction that is only shown and
// has the tag "LevelReward". Right afterwards all of these fly:  REGISTER(LevelRewardExtra, "races", {ShowRacePoints});
struct LevelRewardExtra {
    void (*add)(IContext& context);
};

// Takes a player who asks for a level somewhere else, and says whether it did.
struct LevelStartDetour {
    bool (*take)(IContext& context, const std::string& levelUid);
};

}  // namespace Zelk
