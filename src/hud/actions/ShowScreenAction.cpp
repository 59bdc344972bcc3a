/*
 * Lets an action or a link change the screen by name. The name becomes a ScreenType through a
 * fixed table, is checked against the registered screen makers, and goes to the builder. The
 * coroutine then waits frame by frame until no transition is in progress.
 */
#include "hud/actions/ShowScreenAction.h"

#include "logic/actions/SimpleAction.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ScreensController.h"

#include <cctype>

namespace Zelk {

ScreenType GetScreenByString(std::string screenName) {
    static const base::OrderedMap<std::string, ScreenType> screens = {
        {"city", ScreenType::WorldCityScreen},        {"cityscreen", ScreenType::WorldCityScreen},
        {"worldcity", ScreenType::WorldCityScreen},   {"worldcityscreen", ScreenType::WorldCityScreen},
        {"match", ScreenType::LevelScreen},           {"match3", ScreenType::LevelScreen},
        {"match3screen", ScreenType::LevelScreen},    {"sidemap", ScreenType::SideMapScreen},
        {"sidemapscreen", ScreenType::SideMapScreen}, {"mayor", ScreenType::MayorScreen},
        {"mayorscreen", ScreenType::MayorScreen},     {"popupcity", ScreenType::PopupCityScreen},
        {"episodescreen", ScreenType::EpisodeScreen}};
    // The keys are in lower case, so "WorldCity" becomes "worldcity" and finds WorldCityScreen.
    // The cast keeps bytes above 127 from reaching tolower as negative numbers, for which its
    // behaviour is undefined.
    for (char& sign : screenName) sign = char(std::tolower(uint8_t(sign)));
    const ScreenType* found = screens.Find(screenName);
    return found ? *found : ScreenType::None;
}

// Over when the change of screens is, whether it came about, failed, or was refused for another.
static base::Async<> ShowScreenAction(IContext& context, ActionParams params) {
    const ScreenType target = GetScreenByString(params.Or("screen"));
    if (!base::Registry<ScreenMaker>::Find(base::ToText(target))) co_return;  // an old link may name one that is gone
    const auto builder = context.Resolve<IScreensBuilder>();
    const auto screens = context.Resolve<IScreensManager>();
    // Asking for the screen that is already the target starts nothing, but still waits for the
    // transition to it. Only the presence of "force" matters, not its value.
    if (params.contains("force") || target != screens->TargetScreen()) builder->ShowScreen(target);
    while (screens->IsTransitionInProgress()) co_await base::NextFrame();
}
NAMED_ACTION("ShowScreen", ShowScreenAction);

}  // namespace Zelk
