#pragma once

#include "core/commands/CommandBase.h"
#include "ui/views/ScreenType.h"

#include <functional>

namespace Zelk {

class ScreensController;

// What somebody wants to see next.
struct ScreenRequest {
    ScreenType type = ScreenType::None;
    std::shared_ptr<CommandBase> transitionCommands = nullptr;  // run behind the curtain, before the screen is made
    ScreenType fallbackScreen = ScreenType::None;               // if it fails
    std::function<void(ScreensController&)> setup = nullptr;    // once the controller is ready, before it is shown
    base::Delegate<ScreenType> onScreenChange = nullptr;        // once the new screen is there
    std::string source = {};                                    // who asks, for the loading times
};

// Changes the screen:  _screens->ShowScreen(ScreenType::WorldCityScreen);
// While one change is under way, others are refused.
class IScreensBuilder {
public:
    virtual ~IScreensBuilder() = default;

    virtual void Show(ScreenRequest request) = 0;

    void ShowScreen(ScreenType type, base::Delegate<ScreenType> onScreenChange = nullptr) {
        Show({.type = type, .onScreenChange = std::move(onScreenChange)});
    }
    void ShowScreen(ScreenType type, std::shared_ptr<CommandBase> transitionCommands,
                    ScreenType fallbackScreen = ScreenType::None) {
        Show({.type = type, .transitionCommands = std::move(transitionCommands), .fallbackScreen = fallbackScreen});
    }
    // Calls TController::Setup(params) once it is ready.
    template <class TController, class TParams>
    void ShowScreen(ScreenType type, TParams params, std::shared_ptr<CommandBase> transitionCommands = nullptr) {
        Show({.type = type, .transitionCommands = std::move(transitionCommands), .setup = [params](auto& controller) {
                  dynamic_cast<TController&>(controller).Setup(params);
              }});
    }

    // Back to the one that was left. False if there is none.
    virtual bool ShowPreviousScreen() = 0;
    virtual void ShowPreviousIfAnyOf(std::function<void()> otherwise, const std::vector<ScreenType>& types) = 0;
    virtual void ReloadScreen(base::Delegate<ScreenType> onReloadComplete = nullptr) = 0;
};

}  // namespace Zelk
