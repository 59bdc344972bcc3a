/*
 * Brings two waits together: a link that waits for its turn, and a screen that is free to give it
 * one. Turn notes the kind in _scheduled and offers it to the current screen frame by frame, until
 * Execute, the step of the flow, clears it and so lets Turn end. Holds from ShowLoading make that
 * same step open a waiting window first. _scheduled and _loading are all that the two sides share.
 */
#include "extras/links/DeeplinkExecutionManager.h"

#include "base/Clock.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "extras/gifts/Gifts.h"
#include "hud/flow/FlowController.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(DeeplinkExecutionManager);

static void InitLinkExecution(IContext& context) { context.Resolve<DeeplinkExecutionManager>()->Init(context); }
GAME_HOOK(PlayerReady, Features, InitLinkExecution);

static base::Async<FlowNext> ExecuteDeeplink(Flow& flow) {
    return flow.Context.Resolve<DeeplinkExecutionManager>()->Execute(flow);
}
FLOW_ACTION(ExecuteDeeplink, ScreenType::Map, FlowOrder::Deeplink);

// "One moment": it closes by itself when the answer is there or the time is up.
class DeepLinkValidationModalController : public BaseModalsController<>, public ITickable {
public:
    void WaitWhile(std::function<bool()> isLoading) { _isLoading = std::move(isLoading); }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void OnContextInitialized() override { _tickables = {base::Ref<ITickable>(this)}; }
    void OnShow() override {
        ModalsController::OnShow();
        _shownAt = base::Clock::RealTime();
    }
    void Tick() override {
        constexpr double shortest = 0.6;  // less would be a flicker
        const double seconds = base::Clock::RealTime() - _shownAt;
        // An answer after 0.2 seconds still leaves the window up until 0.6, one after 2 seconds
        // closes it at the next tick, and without one it goes at 5. With no function set, it
        // counts as not loading.
        const bool isLoading = _isLoading && _isLoading();
        if (seconds >= (isLoading ? DeeplinkExecutionManager::TimeOutLimit : shortest)) Hide();
    }

private:
    std::function<bool()> _isLoading;
    double _shownAt = 0;
};
MODAL(DeepLinkValidation, DeepLinkValidationModalController);

base::Hold DeeplinkExecutionManager::ShowLoading() {
    base::Hold hold = _loading.Take("link");
    OfferToScreen();
    return hold;
}

base::Async<> DeeplinkExecutionManager::Turn(Kind kind) {
    _scheduled = kind;
    // A single offer may meet a busy screen and be lost, so it is repeated each frame until
    // Execute has emptied _scheduled.
    while (_scheduled && _context) {
        OfferToScreen();
        co_await base::NextFrame();
    }
    // The loop also ends when the context is gone. The caller must not take that for its turn,
    // hence the exception.
    if (!_context) throw base::Cancelled();
}

// A screen that is busy does nothing about it.
void DeeplinkExecutionManager::OfferToScreen() {
    if (_context->Resolve<IScreensManager>()->IsTransitionInProgress()) return;
    if (auto* screen = IFlowActionsScreenController::Current(*_context)) screen->TryToExecuteDeeplink();
}

base::Async<FlowNext> DeeplinkExecutionManager::Execute(Flow& step) {
    // The flow may end while the window is open, so it is looked at again after the wait.
    const base::Ref flow = &step;
    if (_loading.Any()) {
        const auto window = _context->Resolve<IModalsBuilder>()->Open<DeepLinkValidationModalController>(
            [this](auto& modal) { modal.WaitWhile([self = base::Ref(this)] { return self && self->_loading.Any(); }); },
            {.mode = ShowMode::Delayed});
        co_await window;
        if (!flow) co_return FlowNext::Stop;
        // The window has closed with the check still running, so the time was up. The flow goes on
        // without the link.
        if (_loading.Any()) co_return FlowNext::GoOn;
    }
    // With nothing scheduled, the operators' gifts get their chance too. If they act, a waiting
    // modal stays in _scheduled and is offered again; a Gift or BuddyGift goes ahead of them.
    if (_scheduled.value_or(Kind::Modal) == Kind::Modal && TryAwardAdminGifts(*_context)) co_return FlowNext::Stop;
    // Reading and clearing are one step: it releases Turn, and Stop keeps the flow from doing
    // something else at the same moment.
    co_return std::exchange(_scheduled, std::nullopt) ? FlowNext::Stop : FlowNext::GoOn;
}

}  // namespace Zelk
