/*
 * Keeps the numbers for lives, coins, stars and an event's score, and handles taps on them. Each
 * Refresh takes the real amount from its manager and subtracts what is still flying, so a number
 * grows when the items land and not when they are granted. With atOnce the value is set directly;
 * otherwise it counts there, with a hit if it grows. Taps are logged, then go through
 * TriggerClickAction, and the callbacks look for an open modal or a current event only when they
 * run.
 */
#include "hud/top/TopBarCounters.h"

#include "base/Clock.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/messages/MessageDispatcher.h"
#include "core/time/TimeText.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/flow/FlowMessages.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/HudDoors.h"
#include "hud/modals/HudModals.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/WalletCurrencies.h"
#include "ui/effects/CurrencyImpactReceiver.h"
#include "ui/effects/DoFlyAnimator.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(LivesTopBarWidget, BASE(TopBarWidget), FIELD(_heart), FIELD(_time), FIELD(_additionalLivesText),
         FIELD(_additionalLivesNotifier));
DESCRIBE(WalletTopBarWidget, BASE(TopBarWidget), FIELD(_coins), FIELD(_plusButton));
DESCRIBE(StarsTopBarWidget, BASE(TopBarWidget), FIELD(_stars), FIELD(_editPlate), FIELD(_editModeX));
DESCRIBE(EventTopBarWidget, BASE(TopBarWidget), FIELD(_score), FIELD(_eventImageBackground));

// 29:59, 1:29:59; it must fit beside the heart in every language.
static std::string ToClock(int64_t seconds) {
    // A time that has already run out reads as zero, not as a negative clock.
    seconds = std::max<int64_t>(seconds, 0);
    // Hours appear from 3600 seconds on: 5399 gives 1 hour, 89 % 60 = 29 minutes and 59 seconds,
    // so 1:29:59.
    return seconds < 3600 ? SecondsToMS(seconds)
                          : base::Format("{0}:{1:00}:{2:00}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

// Negative values are raised to 0, which can occur when more is still flying than the manager
// reports. A falling number counts down without a hit.
static void ShowOnCounter(UICurrencyBaseComponent& counter, int64_t value, bool atOnce) {
    value = std::max<int64_t>(value, 0);
    if (atOnce) return counter.SetValue(value);
    if (value > counter.Value()) counter.Hit();
    counter.CountTo(value);
}

// --- Lives ---

void LivesTopBarWidget::Init(IContext& context) {
    TopBarWidget::Init(context);
    _lives = context.Resolve<ILivesManager>();
    _localization = context.Resolve<ILocalizationManager>();
    OnClicked.Add(this, &LivesTopBarWidget::OnTap);
}

void LivesTopBarWidget::Refresh(bool atOnce) {
    // With 5 lives owned and 2 still flying, the heart shows 3.
    Shown now{.lives = std::max<int64_t>(_lives->NumberOfLives() - _uiWallet->NotYetShown("life"), 0),
              .isInfinite = _lives->IsInfiniteLivesActive()};
    now.seconds = now.isInfinite ? _lives->TimeTillInfiniteLivesEnd() : _lives->TimeTillLifeRefill();
    const Shown before = std::exchange(_shown, now);
    // The seconds belong to the comparison, so the texts are rewritten when the clock moves on and
    // left alone in the frames between.
    if (now == before && !atOnce) return;

    const int64_t max = _lives->MaxLives();
    // The heart stops at the maximum and the rest goes to the notifier: 7 lives of at most 5 read
    // "5" and "+2". During infinite lives the heart has no number.
    _heart->Setup(CurrencyIcon(now.isInfinite ? "life_inf" : "life"),
                  now.isInfinite ? std::string() : std::to_string(std::min(now.lives, max)));
    // A hit marks a gained life or the start of infinite lives, but not a loss or a first display.
    if (!atOnce && (now.lives > before.lives || now.isInfinite > before.isInfinite)) _heart->Hit();
    _additionalLivesNotifier->SetActive(now.lives > max);
    _additionalLivesText->text = now.lives > max ? fmt::format("+{}", now.lives - max) : "";
    // The clock runs to the end of infinite lives or to the next refill; "full" is shown only when
    // neither applies.
    _time->text =
        now.isInfinite || !_lives->HasMaxLives() ? ToClock(now.seconds) : _localization->getLocalizedText("LIVES_FULL");
}

void LivesTopBarWidget::OnTap() {
    LogInteraction("tap_on_hud", "lives");
    TriggerClickAction({this, &LivesTopBarWidget::OpenOffer});
}

void LivesTopBarWidget::OpenOffer() {
    if (_context->Resolve<IModalsManager>()->IsShowingAModal(true)) return;
    // A player who needs no lives is sent to the store instead of the offer for having run out.
    if (_lives->HasMaxLives() || _lives->IsInfiniteLivesActive()) {
        VisitStore(*_context, {.purchasePath = "lives_hud"});
    } else {
        ShowNoMoreLives(*_context, {});
    }
}

// --- Coins ---

void WalletTopBarWidget::Init(IContext& context) {
    TopBarWidget::Init(context);
    _wallet = context.Resolve<IWalletManager>();
    OnClicked.Add(this, &WalletTopBarWidget::OnTap);
}

void WalletTopBarWidget::Refresh(bool atOnce) {
    // The plus is visible only while the button can take touches, so it never invites a tap that
    // does nothing.
    _plusButton->SetActive(_button->GetComponent<engine::CanvasGroup>()->catchesTouches);
    ShowOnCounter(*_coins, _wallet->Balance().GetCurrencyDelta("regular") - _uiWallet->NotYetShown("regular"), atOnce);
}

void WalletTopBarWidget::OnTap() {
    // Read before the store opens, so the log tells what the badge showed at the tap.
    const int news = _context->Resolve<GameNotificationManager>()->GetNotifierByType(NotifierType::Store).GetStatus();
    LogInteraction("tap_on_hud", "plus_button_regular", "", news);
    TriggerClickAction({this, [this] {
                            if (_context->Resolve<IModalsManager>()->IsShowingAModal(true)) return;
                            VisitStore(*_context, {.purchasePath = "wallet_hud", .followBadges = true});
                        }});
}

// --- Stars ---

void StarsTopBarWidget::Init(IContext& context) {
    TopBarWidget::Init(context);
    _playerManager = context.Resolve<IPlayerManager>();
    context.Resolve<MessageDispatcher>()->AddListener(this, &StarsTopBarWidget::OnStarFly);
    OnClicked.Add(this, &StarsTopBarWidget::OnTap);
}

// Freezes the visible count while stars are being spent. Only the first hold takes the count; a
// second one must not reset it, or stars that have already flown would be forgotten.
base::Hold StarsTopBarWidget::HoldCount() {
    if (!_countHolds.Any()) _fakeStarCount = _playerManager->StarCount();
    return _countHolds.Take("building");
}

base::Hold StarsTopBarWidget::ShowWithProgressBar() {
    // Both holds are kept together so that edit mode and the temporary showing end at the same
    // moment.
    auto holds = std::make_shared<std::pair<base::Hold, base::Hold>>();
    holds->first = _editModes.Take("building");
    holds->second = TemporaryShow();
    return base::Hold([holds]() mutable { holds.reset(); });
}

engine::Vec2 StarsTopBarWidget::StarPosition() const { return DoFlyAnimator::PlaceOf(_impactReceiver->Owner()); }

// The edit place is used only if the bar itself does not want the widget. OnUpdate tests the same
// condition for the plate, and the two must stay alike or the plate would appear at the ordinary
// place.
float StarsTopBarWidget::PlaceX() const { return _editModes.Any() && !_isWanted ? _editModeX : TopBarWidget::PlaceX(); }

void StarsTopBarWidget::OnUpdate() {
    TopBarWidget::OnUpdate();
    _editPlate->SetShown(_editModes.Any() && !_isWanted);
}

void StarsTopBarWidget::Refresh(bool atOnce) {
    int64_t stars = _playerManager->StarCount();
    // If 10 stars drop to 8 under a hold, the counter stays at 10 and falls by one with each star
    // that flies off. Taking the larger value keeps it from going below the real count.
    if (_countHolds.Any()) stars = std::max(stars, _fakeStarCount);
    // All four currencies land on this one counter, so each of them is held back while it flies.
    for (const char* currency : {InventoryItems::Star, WalletResources::ClassicCurrency,
                                 WalletResources::MediumCurrency, WalletResources::HardCurrency}) {
        stars -= _uiWallet->NotYetShown(currency);
    }
    ShowOnCounter(*_stars, stars, atOnce);
}

// Also runs without a hold, which does no harm, as the next first hold takes a new count.
void StarsTopBarWidget::OnStarFly(const StarFlyEvent&) { _fakeStarCount--; }

void StarsTopBarWidget::OnTap() {
    LogInteraction("tap_on_hud", "stars");
    TriggerClickAction({this, [this] {
                            if (!_context->Resolve<IModalsManager>()->IsShowingAModal(true)) ShowEarnStars(*_context);
                        }});
}

// --- An event's score ---

void EventTopBarWidget::Init(IContext& context) {
    TopBarWidget::Init(context);
    // Must be kept before the first Refresh, which may replace the sprite with an event's own.
    _defaultBackgroundSprite = _eventImageBackground->sprite;
    _uiWallet->CurrenciesVisualizationStartedEvent.Add(this, &EventTopBarWidget::OnFlightStarted);
    OnClicked.Add(this, &EventTopBarWidget::OnTap);
}

void EventTopBarWidget::Refresh(bool atOnce) {
    // Looks twice a second, or every 0.05 seconds during flights so that landings show promptly.
    // atOnce passes this limit.
    if (!atOnce && base::Clock::Time() < _nextLook) return;
    _nextLook = base::Clock::Time() + (_uiWallet->IsVisualizing() ? 0.05 : 0.5);
    const auto event = _hud->GetCurrentEvent();
    if (!event) return;
    const int64_t flying = _uiWallet->NotYetShown(InventoryItems::GetGameEventScoreUid(event->gameplayType));
    if (atOnce) {
        // The 0 is only a start for the new icon; the last line of this method sets the real score
        // at once.
        _score->Setup(event->scoreIcon ? event->scoreIcon : CurrencyIcon(InventoryItems::WeeklyTournament), int64_t(0));
        _eventImageBackground->sprite = event->scoreBackground ? event->scoreBackground : _defaultBackgroundSprite;
    }
    _button->interactable = !event->isCompetition || event->isReadyToQualify;
    // Both amounts can describe the same gain, so the larger is subtracted and not their sum: a
    // score of 50 with 10 flying and 10 still to show reads 40, not 30.
    ShowOnCounter(*_score, event->score - std::max(flying, event->scoreToShow), atOnce);
}

// From here on the flight itself says how much has not arrived.
void EventTopBarWidget::OnFlightStarted(const CurrencyDictionary& currencies, float) {
    const auto event = _hud->GetCurrentEvent();
    // A flight without this event's score must leave the pending amount alone, or the score would
    // jump before its own flight.
    if (!event || currencies.Amount(InventoryItems::GetGameEventScoreUid(event->gameplayType)) == 0) return;
    _context->Resolve<IHudEvents>()->ClearLastAddedScoreToShow(event->uid);
    // Lets the next Refresh through without waiting out the half second.
    _nextLook = 0;
}

void EventTopBarWidget::OnTap() {
    TriggerClickAction({this, [this] {
                            // The event is looked up again here, so one that has ended since the
                            // tap opens nothing.
                            const auto event = _hud->GetCurrentEvent();
                            if (event && event->isCompetition)
                                _context->Resolve<IHudEvents>()->ShowLeaderboardModal(event->uid);
                        }});
}

}  // namespace Zelk
