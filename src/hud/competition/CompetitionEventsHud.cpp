/*
 * Drives the league competition's icon from a snapshot, _gameEvent, which ShouldBeShown and
 * ButtonAction take anew and the painting methods only read. Wallet events move points through
 * three steps: the announcement brings the icon up, the start of the flight sets the flag's text
 * and holds the flow, and the landing slides the flag out. EndHighlight closes that sequence and
 * releases both holds, whether the points landed, failed to come or were interrupted.
 */
#include "hud/competition/CompetitionEventsHud.h"

#include "config/tables/Hud.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/competition/GameEventDebugPanel.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/CurrenciesAnimator.h"
#include "hud/wallet/IUIWalletManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/effects/CurrencyImpactReceiver.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/effects/TransformDrivenPaths.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

DESCRIBE(LeagueColorScheme, FIELD(League), FIELD(BgColor), FIELD(MultiplierColor), FIELD(Icon), FIELD(Title));
DESCRIBE(CompetitionEventsHud, BASE(HudIcon), FIELD(_colorSchemes), FIELD(_eventImageBg), FIELD(_multiplierImageBg),
         FIELD(_ribbonImage), FIELD(_ribbonColorCookingFair), FIELD(_ribbonColorRuveduOscars), FIELD(_deltaText),
         FIELD(_previousMultiplierValue), FIELD(_multiplierValue), FIELD(_badgeValue), FIELD(_actualRank), FIELD(_rank),
         FIELD(_upArrow), FIELD(_downArrow), FIELD(_fireFx), FIELD(_scoreMultiplierHolder), FIELD(_fxAnimator),
         FIELD(_flagHighlightTime), FIELD(_scoreMultiplierAnimationDelay), FIELD(_gameEventDebugPanel));

static constexpr const char* Points = InventoryItems::CompetitionGameEventScore;

// None without the service. It asks for TargetScreen, which ShouldBeShown tests as well, so both
// judge by the same screen.
static std::optional<HudCompetition> CurrentCompetition(IContext& context) {
    const auto events = context.Find<IHudCompetition>();
    if (!events) return std::nullopt;
    return events->GetCompetition(context.Resolve<IScreensManager>()->TargetScreen());
}

static std::string CompetitionView(IContext& context, const HudAssetReferenceConfig& row) {
    return IsOnFullHudScreen(context) && CurrentCompetition(context) ? row.Uid : "";
}
HUD_ELEMENT("UnifiedCompetitionEventHudAssetReference", CompetitionView);

void CompetitionEventsHud::Init(IContext& context) {
    HudIcon::Init(context);
    const auto wallet = context.Resolve<IUIWalletManager>();
    wallet->CurrenciesScheduledToVisualizeEvent.Add(this, &CompetitionEventsHud::OnPointsAnnounced);
    wallet->CurrenciesVisualizationStartedEvent.Add(this, &CompetitionEventsHud::AnimateDelta);
    wallet->CurrencyVisualizationFinishedEvent.Add(this, &CompetitionEventsHud::OnPointsLanded);
    // An active highlight means that the points have landed and the flag is out; its own tween
    // ends it, and ending it here would cut it short.
    wallet->CurrenciesVisualizationEndedEvent.Add(this, [this] {
        if (!_highlight.IsActive()) EndHighlight();  // points that were announced, and never came
    });
    wallet->CurrenciesAnimator().RouteTo(Points, *GetComponentInChildren<CurrencyImpactReceiver>(true));
    GetComponentInChildren<TransformDrivenPathHolder>(true)->Init([this] { return ShouldBlockCurrencies(); });
    _gameEventDebugPanel->Init(context);
    context.Resolve<IHudCompetition>()->CompetitionChanged.Add(this, &CompetitionEventsHud::OnCompetitionChanged);
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(this, &CompetitionEventsHud::OnScreenChanged);
    context.Resolve<MessageDispatcher>()->AddListener(this, &CompetitionEventsHud::OnInterruption);
}

// --- What it shows ---

bool CompetitionEventsHud::ShouldBeShown() {
    constexpr ScreenType itsScreens = ScreenType::EpisodeScreen | ScreenType::SideMapScreen | ScreenType::MayorScreen;
    // Renews the snapshot as well as answering, so callers can read _gameEvent right afterwards.
    _gameEvent = CurrentCompetition(*_context);
    // A competition that has ended stays visible with 0 seconds left; one that has not ended is
    // hidden at 0.
    return _gameEvent && (_gameEvent->hasEnded || _gameEvent->secondsLeft() > 0) &&
           HasAny(itsScreens, _context->Resolve<IScreensManager>()->TargetScreen());
}

void CompetitionEventsHud::OnCompetitionChanged() {
    if (!ShouldBeShown()) {
        // Comes before RefreshVisibility, so that the hold in _staysShown is gone when visibility
        // is judged.
        EndHighlight();
    } else if (IsShown()) {
        OnShow();
    }
    RefreshVisibility();
}

// Reads _gameEvent unchecked, so ShouldBeShown must have returned true before.
void CompetitionEventsHud::OnShow() {
    _gameEvent->isRunInDanger ? SetCaption("COMPETITION_SUBMIT") : SetCountdown(_gameEvent->secondsLeft);
    if (_gameEvent->notifier) SetBadge(*_gameEvent->notifier);
    _previousMultiplierValue->text = fmt::format("{}x", _gameEvent->previousMultiplier);
    _multiplierValue->text = _badgeValue->text = fmt::format("{}x", _gameEvent->multiplier);
    _gameEventDebugPanel->Refresh(_gameEvent->uid);
    ShowLeague();
    ShowRank();
}

void CompetitionEventsHud::OnHide() {
    // A wait that is still pending would switch the holder on again after the icon was hidden.
    _badgeDelay.Kill();
    _scoreMultiplierHolder->SetActive(false);
}

void CompetitionEventsHud::ShowLeague() {
    for (const LeagueColorScheme& scheme : _colorSchemes) {
        scheme.Title->SetActive(scheme.League == _gameEvent->league);
        if (scheme.League != _gameEvent->league) continue;
        SetIcon(_gameEvent->leagueIcon ? _gameEvent->leagueIcon : scheme.Icon);
        _eventImageBg->color = scheme.BgColor;
        _multiplierImageBg->color = scheme.MultiplierColor;
    }
    // Any uid but this one gets the Cooking Fair colour.
    _ribbonImage->color = _gameEvent->uid == "ruveduoscars" ? _ribbonColorRuveduOscars : _ribbonColorCookingFair;
    _fireFx->SetActive(_gameEvent->league == League::Fire);
}

void CompetitionEventsHud::ShowRank() {
    const HudCompetition& event = *_gameEvent;
    const bool isRanked = event.isQualifiedToJoin && event.introductionAlreadyShown && event.place;
    _rank->SetActive(isRanked);
    if (!isRanked) return;
    _actualRank->text = std::to_string(*event.place);
    // Lower is better: after rank 5, place 3 shows the up arrow and place 8 the down arrow. The
    // same place, or a last rank of 0, shows neither.
    _upArrow->SetActive(event.lastRankShown > 0 && *event.place < event.lastRankShown);
    _downArrow->SetActive(event.lastRankShown > 0 && *event.place > event.lastRankShown);
}

void CompetitionEventsHud::ButtonAction() {
    _gameEvent = CurrentCompetition(*_context);
    const int badge = _gameEvent && _gameEvent->notifier ? _gameEvent->notifier->GetStatus() : 0;
    LogInteraction("tap_on_hud", "event", _gameEvent ? _gameEvent->uid : "", badge);
    AudioProxy::PlaySound("GameEventHudButton");
    if (!_gameEvent) {
        BDebug::LogError(LogCat::General,
                         "Something went wrong, the game event hud icon is not supposed to be visible now. Game Object "
                         "name: {}, Slot Uid: {}",
                         Name(), SlotUid);
        // Finds no competition either, and so ends the highlight and refreshes the visibility.
        OnCompetitionChanged();
    } else if (Connectivity::Reachable || !(_gameEvent->isQualifiedToJoin || _gameEvent->isReadyToQualify)) {
        // Offline, only a competition that the player is neither qualified to join nor ready to
        // qualify for gets here. The uid is copied because the call takes a reference, and a
        // CompetitionChanged raised meanwhile would replace _gameEvent.
        _context->Resolve<IHudCompetition>()->ShowCompetition(std::string(_gameEvent->uid));
    } else {
        _context->Resolve<IFloatingTextManager>()->ShowFloatingText(&Owner(), "OFFLINE_CONNECTION_PROBLEM");
    }
}

// --- Points that fly to it ---

bool CompetitionEventsHud::ShouldBlockCurrencies() const {
    // Asks afresh, not through the snapshot. Having no competition blocks nothing; having one that
    // is not ready to qualify does.
    const auto event = CurrentCompetition(*_context);
    return event && !event->isReadyToQualify;
}

void CompetitionEventsHud::OnPointsAnnounced(const CurrencyDictionary& currencies) {
    // ShouldBeShown must come before TakesPoints, which reads the snapshot that it renews.
    if (currencies.Amount(Points) <= 0 || !ShouldBeShown() || !TakesPoints()) return;
    _canceled = false;
    _staysShown = ForceShow();
    IsShown() ? OnShow() : TryToShow();
}

void CompetitionEventsHud::AnimateDelta(const CurrencyDictionary& currencies, float) {
    if (currencies.Amount(Points) <= 0 || !TakesPoints() || !IsShown()) return;
    // Drops the highlight of earlier points, whose end would let go of the holds taken just below.
    _highlight.Kill();
    _staysShown = ForceShow();
    _flowWaits = _hud->BlockBy(_gameEvent->uid);
    _deltaText->text = fmt::format("+{}", currencies.Amount(Points));
    // Only the last score append brings the multiplier's holder back, after a delay; for the
    // others the flag just gets its "+" text.
    if (!_gameEvent->isLastScoreAppend) return;
    _scoreMultiplierHolder->SetActive(false);
    _badgeDelay = engine::Tween::Wait(_scoreMultiplierAnimationDelay).SetOwner(this).OnComplete(this, [this] {
        _scoreMultiplierHolder->SetActive(true);
    });
}

void CompetitionEventsHud::OnPointsLanded(const std::string& currencyUid) {
    if (currencyUid != Points) return;
    // Without _flowWaits, AnimateDelta did not prepare a flag for these points. TakesPoints also
    // guards the reads below, as _gameEvent may have been emptied while the points flew.
    if (_canceled || !TakesPoints() || !_flowWaits) return EndHighlight();
    // From 2x to 2x the flag slides in without the multiplier; from 2x to 3x, with it.
    _fxAnimator->SetTrigger(_gameEvent->previousMultiplier == _gameEvent->multiplier ? "SlideInNoMultiplier"
                                                                                     : "SlideIn");
    _highlight =
        engine::Tween::Wait(_flagHighlightTime).SetOwner(this).OnComplete(this, &CompetitionEventsHud::EndHighlight);
}

void CompetitionEventsHud::OnInterruption(const LevelRewardInterruptionEvent&) {
    _badgeDelay.Kill(true);
    // Set before the highlight is killed, so that an EndHighlight run by that kill clears it
    // again. With no highlight running it stays set, and the landing then skips the flag.
    _canceled = true;
    _highlight.Kill(true);
}

void CompetitionEventsHud::EndHighlight() {
    _highlight.Kill();
    _canceled = false;
    // Also reached from OnDisable and screen changes, when the animator may be missing or
    // inactive.
    if (_fxAnimator && _fxAnimator->IsActive()) _fxAnimator->Play("Idle");
    _flowWaits.LetGo();
    _staysShown.LetGo();
}

}  // namespace Zelk
