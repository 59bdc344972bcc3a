#pragma once

#include "config/IConfig.h"
#include "hud/flow/FlowAction.h"
#include "hud/popups/ModalPriorityHandlerBase.h"

namespace Zelk {

class IModalsManager;
class IScreensManager;
class ModalsController;
struct AutoPopupPriorityConfig;

// Lets the windows that open by themselves take turns, in the order and within the limit of AutoPopupPriorityConfig.
class AutoPopupManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // Done when the last pop-up has closed. Stop: something else has come between, or the screen is being left.
    // What the player has had to close already counts towards the limit.
    base::Async<FlowNext> ShowForCurrentScreen(int windowsBefore = 0);
    // How many windows the player has had to close since he came to this screen. What can wait asks in its row's
    // condition that there was none.
    int InARow() const { return _inARow; }
    // Null if no feature has registered that name.
    std::shared_ptr<ModalPriorityHandlerBase> GetModalPriorityHandlerBaseByName(const std::string& handlerName);

private:
    enum class Outcome { NotShown, Closed, Broken };
    void InitScreenHandlers();
    base::Async<Outcome> ShowPopup(std::string name, std::shared_ptr<ModalPriorityHandlerBase> handler);

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<IScreensManager> _screens;
    base::Ref<IModalsManager> _modals;
    int _inARow = 0;
    base::OrderedMap<int, std::shared_ptr<const AutoPopupPriorityConfig>> _rowByScreenType;
    base::OrderedMap<std::string, std::shared_ptr<ModalPriorityHandlerBase>> _modalHandlerByName;
};

}  // namespace Zelk
