#pragma once

#include "logic/actions/SimpleAction.h"

namespace Zelk {

// Runs what NAMED_ACTION has registered:
//
//     auto running = _actions->ExecuteAction("open_store", {{"category", "Boosts"}});
//     co_await running;
//
// Names are compared exactly. One that is unknown does nothing; what an action throws reaches whoever awaits it.
class SimpleActionController : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    // For the game's own tables, dialogs and messages.
    base::Async<> ExecuteAction(std::string action, ActionParams params = {});
    // For what comes from outside the game. Fails with BadData for an action that links may not run.
    base::Async<> ExecuteActionFromLink(std::string action, ActionParams params = {});

    // For links that open modals: the name of an action that has a CanBeExecuted, or else of a modal. Run it only if
    // it has one that agrees.
    static SimpleAction GetAction(const std::string& action);

private:
    base::Ref<IContext> _context;
};

}  // namespace Zelk
