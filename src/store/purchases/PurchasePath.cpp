/*
 * Collects the steps that led to a purchase, in order, and drops them when the screen changes, so
 * that a path stays within one screen.
 */
#include "store/purchases/PurchasePath.h"

#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "ui/screens/IScreensManager.h"

#include <fmt/ranges.h>

namespace Zelk {

SERVICE(PurchasePath).After("VideoAdManager");

void PurchasePath::InitializeByContext(IContext& context) {
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(this,
                                                            [this](ScreenType, ScreensController*) { _steps.clear(); });
}

void PurchasePath::Append(std::string step) {
    // No error: a player who follows the same link twice does this.
    if (std::ranges::count(_steps, step) > 0) BDebug::LogWarning(LogCat::Iap, "Added {} second time", step);
    // A repeated step is kept all the same: hud twice gives [hud,hud].
    _steps.push_back(std::move(step));
}

std::string PurchasePath::GetPath() const { return fmt::format("[{}]", fmt::join(_steps, ",")); }

}  // namespace Zelk
