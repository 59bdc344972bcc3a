#pragma once

#include "config/IConfig.h"
#include "hud/flow/FlowAction.h"
#include "hud/popups/ModalPriorityHandlerBase.h"

#include <set>

namespace Zelk {

class IModalsManager;
class IScreensManager;
struct AutoPopupPriorityConfig;

// Lets the windows that open by themselves take turns, in the order and within the limit of AutoPopupPriorityConfig.
// But what the player has won comes first, and counts as one window with all that his prize brings.
class AutoPopupManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // Done when the player is at rest after the last pop-up. Stop: he has gone on to something else, something else has
    // come between, or he is called away. What he has had to close since his last level counts towards the limit. Only
    // prizes are for a player who has something else in mind; a window that is still open closes first.
    base::Async<FlowNext> ShowForCurrentScreen(std::function<bool()> isCalledAway = {}, bool onlyPrizes = false);
    // Null if no feature has registered that name.
    std::shared_ptr<ModalPriorityHandlerBase> GetModalPriorityHandlerBaseByName(const std::string& handlerName);

private:
    void InitScreenHandlers();
    std::string PrizeOf(const std::string& handlerName);
    base::Async<FlowNext> ShowPopup(std::string name, bool isPrize);

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<IScreensManager> _screens;
    base::Ref<IModalsManager> _modals;
    int _prizesInARow = 0;                // since the player last played a level
    std::set<std::string> _leftForLater;  // prizes that he knows of, and has not taken; they do not come between again
    base::OrderedMap<int, std::shared_ptr<const AutoPopupPriorityConfig>> _rowByScreenType;
    base::OrderedMap<std::string, std::shared_ptr<ModalPriorityHandlerBase>> _modalHandlerByName;
};

}  // namespace Zelk
