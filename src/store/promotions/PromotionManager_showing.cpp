/*
 * Shows promotions: by themselves on a screen or over a window, by a tap on an icon or a banner,
 * or by the action "show_promotion". The first ways set the purchase path and log, then go through
 * ExecuteActions, which records the showing, runs the actions in turn and refreshes the manager.
 * The named action opens the promotion's window directly through ShowPromotionModal, which counts
 * no showing itself. Since the player or the context may change while an action or window is
 * awaited, the context is checked again after such waits.
 */
#include "base/Trimmed.h"
#include "core/device/Connectivity.h"
#include "core/device/Unasked.h"
#include "core/log/BDebug.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "hud/popups/PopupLog.h"
#include "logic/actions/SimpleActionController.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "store/promotions/PromotionManager.h"
#include "store/promotions/views/GenericPromoModal.h"
#include "store/purchases/PurchasePath.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// --- By itself ---

std::shared_ptr<Promotion>
PromotionManager::FirstToAutoShow(const std::function<bool(const Promotion&)>& belongsHere) const {
    // Without a connection nothing shows by itself; taps do not pass through here.
    if (!Connectivity::Reachable) return nullptr;
    // The active list is in the order of starts, so of several that fit, the one that started
    // first is chosen.
    for (const auto& promotion : _active) {
        if (belongsHere(*promotion) && promotion->CanAutoShow()) return promotion;
    }
    return nullptr;
}

std::shared_ptr<Promotion> PromotionManager::FirstToAutoShow(ScreenType screen,
                                                             PromotionAutoShowPriority priority) const {
    return FirstToAutoShow([&](const Promotion& promotion) {
        return promotion.AutoShowPriority == priority && std::ranges::count(promotion.ActiveScreens, screen) > 0;
    });
}

bool PromotionManager::ShouldAutoShow(ScreenType screen, PromotionAutoShowPriority priority) const {
    return FirstToAutoShow(screen, priority) != nullptr;
}

void PromotionManager::AutoShow(ScreenType screen, PromotionAutoShowPriority priority) {
    if (const auto promotion = FirstToAutoShow(screen, priority)) InvokeAutoShowActions(promotion);
}

void PromotionManager::ModalShownHandler(ModalsController& modal) {
    // This way does not pass through the popup handlers below, so it asks here whether popups may
    // come unasked.
    if (!Unasked::Of(*_context).popups) return;
    // Chosen by the type of the window alone; the auto-show priority plays no part here.
    const auto promotion = FirstToAutoShow(
        [&](const Promotion& candidate) { return std::ranges::count(candidate.ActiveModals, modal.Type()) > 0; });
    if (promotion) InvokeAutoShowActions(promotion);
}

void PromotionManager::InvokeAutoShowActions(const std::shared_ptr<Promotion>& promotion) {
    StartPurchasePath({"auto_popup", promotion->AnalyticsItem});
    LogAutoPopup(promotion->AnalyticsFamily, promotion->AnalyticsItem);
    ExecuteActions(promotion->Uid(), promotion->AutoShowActions);
}

template <PromotionAutoShowPriority priority>
class PromotionPriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _promotions = context.Resolve<PromotionManager>(); }
    bool ShouldShow(ScreenType currentScreen) override {
        // Show is given no screen, so the one asked about is kept for it. ShouldShow must
        // therefore be called first, or Show would look for promotions on ScreenType::None.
        _currentScreen = currentScreen;
        return _promotions->ShouldAutoShow(currentScreen, priority);
    }
    base::Async<bool> Show() override {
        // Asked again because the promotion may have ended, or the connection gone, since
        // ShouldShow. False then tells the caller that nothing was shown.
        const bool isDue = _promotions->ShouldAutoShow(_currentScreen, priority);
        if (isDue) _promotions->AutoShow(_currentScreen, priority);
        co_return isDue;
    }

private:
    base::Ref<PromotionManager> _promotions;
    ScreenType _currentScreen = ScreenType::None;
};
using PromotionPriorityHandlerHigh = PromotionPriorityHandler<PromotionAutoShowPriority::High>;
using PromotionPriorityHandlerLow = PromotionPriorityHandler<PromotionAutoShowPriority::Low>;
POPUP_HANDLER(PromotionPriorityHandlerHigh);
POPUP_HANDLER(PromotionPriorityHandlerLow);

// --- By a tap ---

base::Async<> PromotionManager::InvokeHudActions(std::shared_ptr<Promotion> promotion) {
    StartPurchasePath({"hud", promotion->AnalyticsItem});
    // The last value is 1 for the first showing in this session and 0 after that. It must be
    // worked out before ExecuteActions, which raises the count.
    LogInteraction("tap_on_hud", promotion->AnalyticsFamily, promotion->AnalyticsItem,
                   IsPromotionNotShownThisSession(promotion->Uid()) ? 1 : 0);
    return ExecuteActions(promotion->Uid(), promotion->HudActions);
}

base::Async<> PromotionManager::InvokeBannerActions(std::shared_ptr<Promotion> promotion, std::string placementName) {
    StartPurchasePath({"banner", placementName, promotion->AnalyticsItem});
    LogInteraction("tap_on_hud", promotion->AnalyticsFamily, promotion->AnalyticsItem);
    return ExecuteActions(promotion->Uid(), promotion->BannerActions);
}

void PromotionManager::StartPurchasePath(const std::vector<std::string>& steps) const {
    const auto path = _context->Resolve<PurchasePath>();
    // Needs at least one step: the first starts the path and the rest are appended, so {"hud",
    // item} gives Start("hud") and Append(item).
    path->Start(steps.front());
    for (size_t i = 1; i < steps.size(); i++) path->Append(steps[i]);
}

// The uid and the actions are taken by value, since a new table may drop the promotion while its
// actions are still running.
base::Async<> PromotionManager::ExecuteActions(std::string uid, Promotion::Actions actions) {
    const auto players = _context->Resolve<IPlayerManager>();
    // Recorded and saved before the first action, so conditions asked during the actions already
    // count this showing, and it is kept if the game closes midway.
    _promotionsShowedThisSession[uid]++;
    Data().PromotionsDisplayCount[uid]++;
    Data().PromotionsLastShownSessionNumber[uid] = players->GetSessionNumber();
    CurrentPlayer().UpdateLastInteractionTimestamp(uid, PromotionSchedule::Now());
    players->Save();

    for (const FBConfig::ActionItem& action : actions) {
        if (!_context) co_return;
        auto running = _context->Resolve<SimpleActionController>()->ExecuteAction(action.Action, action.Params);
        // Each action ends before the next begins, and the context may be released meanwhile,
        // hence the test at the top of the loop.
        co_await running;
    }
    Refresh();
}

std::function<bool()> PromotionManager::WhileItRuns(std::string promotionUid) const {
    // Holds its own copy of the uid and a reference that can turn empty, so it may be called after
    // the manager is gone and then gives false.
    return [self = base::Ref(this), uid = std::move(promotionUid)] { return self && self->IsActive(uid); };
}

// --- Its window ---

base::Async<> PromotionManager::ShowPromotionModal(std::string promotionUid, bool showInactive) {
    std::shared_ptr<Promotion> promotion = FindActive(promotionUid);
    if (const auto* inactive = _promotionsByUid.Find(promotionUid); !promotion && showInactive && inactive) {
        promotion = *inactive;
        // Refresh loads the views of active promotions, so one that is not active may have none
        // yet and must wait for them here.
        co_await promotion->PreloadBundles();
    }
    if (!promotion || !_context) co_return;
    CurrentlyShownPromotion = promotionUid;
    auto window = OpenPromotionModal(*_context, promotion);
    co_await window;
}

static base::Async<> ShowPromotionAction(IContext& context, ActionParams params) {
    const std::string* uid = params.Find("promotion_uid");
    if (!uid) {
        co_return BDebug::LogError(
            LogCat::SimpleAction,
            "Couldn't open promotions modal because promotion_uid wasn't specified in simple action");
    }
    // " True " counts as true; a missing value or any other word means false.
    const bool showInactive = base::Trimmed(InLowerCase(params.Or("show_inactive"))) == "true";
    auto showing = context.Resolve<PromotionManager>()->ShowPromotionModal(*uid, showInactive);
    co_await showing;
}
NAMED_ACTION("show_promotion", ShowPromotionAction);

}  // namespace Zelk
