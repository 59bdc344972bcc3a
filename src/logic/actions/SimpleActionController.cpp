/*
 * Finds actions by name in the registry and runs them, with a stricter path for names that come
 * from links.
 */
#include "logic/actions/SimpleActionController.h"

#include "core/context/Services.h"

namespace Zelk {

SERVICE(SimpleActionController);

base::Async<> SimpleActionController::ExecuteAction(std::string action, ActionParams params) {
    const SimpleAction* found = base::Registry<SimpleAction>::Find(action);
    if (!found) co_return;
    const auto running = found->Execute(*_context, std::move(params));
    co_await running;
}

base::Async<> SimpleActionController::ExecuteActionFromLink(std::string action, ActionParams params) {
    const SimpleAction* found = base::Registry<SimpleAction>::Find(action);
    // Tested before ExecuteAction, which knows no such limit; an unknown name passes here and does
    // nothing there.
    if (found && found->NeverFromLinks) throw base::BadData("a link may not run the action " + action);
    const auto running = ExecuteAction(std::move(action), std::move(params));
    co_await running;
}

SimpleAction SimpleActionController::GetAction(const std::string& action) {
    const SimpleAction* found = base::Registry<SimpleAction>::Find(action);
    if (found && found->NeverFromLinks) return {};
    // An action without CanBeExecuted is treated like an unknown name and goes to the first
    // fallback; with no fallback the result is empty.
    if (found && found->CanBeExecuted) return *found;
    const auto& fallbacks = base::Registry<FallbackAction>::All();
    return fallbacks.empty() ? SimpleAction() : fallbacks.front().entry.make(action);
}

}  // namespace Zelk
