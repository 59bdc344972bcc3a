/*
 * Runs the life of a promotion's window and pays its reward. Setup binds the promotion, the close
 * button and the child components to one way of closing, then lets the subclass finish in OnSetup;
 * the other methods need the promotion it stores. Taps close through CloseButtonHandler, which
 * notes that the close was intended, while OnUpdate closes an ended window directly. Paying and
 * showing are separate steps: PayForAnswer grants and marks, and ShowReward presents what was
 * granted.
 */
#include "store/promotions/views/PromotionView.h"

#include "core/device/IVibrationsWrapper.h"
#include "core/formats/RewardsUtility.h"
#include "hud/popups/PopupLog.h"
#include "player/IPlayerManager.h"
#include "player/wallet/TransactionTag.h"
#include "store/promotions/PromotionManager.h"
#include "ui/widgets/clocks/UITimerComponent.h"

namespace Zelk {

DESCRIBE(TimerPromotionView, BASE(engine::Component), FIELD(_timer));
DESCRIBE(PromotionComponent, BASE(ContextedUiBehaviour), FIELD(_closeOnInteraction));
DESCRIBE(PromotionRewardConfig, FIELD(Reward), FIELD(RewardHeaderText), FIELD(RewardTitleText));
DESCRIBE(PromotionView, BASE(ContextedUiBehaviour), FIELD(_showMode), FIELD(_closeButton), FIELD(_canBeClosed),
         FIELD(_promotionInteractionParameter), FIELD(_timerPromotionView));

void TimerPromotionView::Setup(const Promotion& promotion) {
    Owner().SetActive(promotion.IsExpirable());
    if (promotion.IsExpirable()) _timer->SetupTime(promotion.SecondsLeft());
}

void PromotionComponent::Setup(base::Delegate<> closeCallback) {
    LazyInit();
    _closeCallback = std::move(closeCallback);
}

void PromotionComponent::CloseIfWanted() const {
    if (_closeOnInteraction) _closeCallback();
}

void PromotionView::InitWithContextInternal(IContext& context) {
    _services = &context;
    _promotions = context.Find<PromotionManager>();
}

bool PromotionView::Setup(std::shared_ptr<Promotion> promotion, base::Delegate<> closeCallback) {
    // Comes first because OnSetup in the subclasses already uses _services and _promotions.
    LazyInit();
    _promotion = std::move(promotion);
    _closeCallback = std::move(closeCallback);
    if (_closeButton) _closeButton->Clicked.Add(this, &PromotionView::CloseButtonHandler);
    for (auto* component : GetComponentsInChildren<PromotionComponent>()) {
        // The components get CloseButtonHandler instead of the bare callback, so a close from them
        // also counts as intended and gives the haptic.
        component->Setup({this, &PromotionView::CloseButtonHandler});
    }
    if (_timerPromotionView) _timerPromotionView->Setup(*_promotion);
    // Taken once; HasEnded compares against this value and does not ask the promotion again.
    _deadline = {_promotion->GetExpirationTime()};
    return OnSetup();
}

void PromotionView::OnUpdate() {
    // The callback is taken out before it is called, so an ended window asks to be closed just
    // once, even if it lives for some more updates.
    if (HasEnded()) std::exchange(_closeCallback, nullptr)();
}

void PromotionView::CloseButtonHandler() {
    if (const auto vibrations = _services->Find<IVibrationsWrapper>())
        vibrations->PlayHaptic(ImpactPreset::LightImpact);
    _closedIntentionally = true;
    _closeCallback();
}

// Logs before closing, because CloseButtonHandler sets _closedIntentionally, which LogTapEvent
// passes on.
void PromotionView::Hide() {
    LogTapEvent();
    CloseButtonHandler();
}

void PromotionView::LogTapEvent() const {
    LogAutoPopupTap(_promotion->AnalyticsFamily, _closedIntentionally, _promotion->AnalyticsItem);
}

void PromotionView::MarkAsInteracted() {
    // Saves only when the mark is new; a repeated call costs no save.
    if (_promotions->MarkAsInteracted(_promotionInteractionParameter)) _services->Resolve<IPlayerManager>()->Save();
}

Granted PromotionView::PayForAnswer(const PromotionRewardConfig& config, std::string family, std::string item) {
    // Set before anything is checked, so a call that pays nothing also uses up this showing's one
    // payment.
    if (std::exchange(_hasPaid, true)) return {};
    const auto amounts = RewardsUtility::RewardStringToDict(config.Reward);
    // Nothing to pay, because the text is empty or malformed. There is no transaction to carry the
    // mark, so it is set and saved by itself.
    if (!amounts || amounts->empty()) {
        MarkAsInteracted();
        return {};
    }
    Transaction reward;
    reward.Earn(*amounts).AddTag(TransactionTag::Promotion);
    reward.SetAnalyticsData("promotions", std::move(family), std::move(item));
    // A link can open any promotion again, so the mark decides. A view without a key has none.
    return _services->Resolve<Rewards>()->Grant(reward, [this] {
        // With a key, the first call sets the mark and the reward is paid; in a later showing the
        // mark is there, both sides are false and nothing is paid. With an empty key the right
        // side is true, so only _hasPaid limits the payment.
        return _promotions->MarkAsInteracted(_promotionInteractionParameter) || _promotionInteractionParameter.empty();
    });
}

base::Async<bool> PromotionView::ShowReward(Granted reward, const PromotionRewardConfig& config, ShowMode mode) const {
    return _services->Resolve<IRewardPresenter>()->Show(
        std::move(reward),
        {.TitleText = config.RewardHeaderText, .SubtitleText = config.RewardTitleText, .Mode = mode});
}

}  // namespace Zelk
