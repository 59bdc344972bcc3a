/*
 * Decides in each late update whether the frame around the maps is shown. MustHide gathers what
 * speaks against it and CanHudBeShown asks about modals; OnLateUpdate weighs both against a drag
 * and passes the outcome through SetVisible to PlaceBars, which sets the two bars. Other code
 * takes part by keeping a hold: its reason counts while the hold lives, and the next updates find
 * the new state by themselves. The remaining methods mostly pass requests on to the bars.
 */
#include "hud/frame/GenericHudManager.h"

#include "base/Clock.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/context/Services.h"
#include "core/device/GameFacts.h"
#include "engine/scene/Template.h"
#include "engine/ui/Keyboard.h"
#include "hud/bottom/BottomBarController.h"
#include "hud/elements/EventHudManager.h"
#include "hud/flow/FlowController.h"
#include "hud/top/TopBarController.h"
#include "hud/wallet/IUIWalletManager.h"
#include "logic/locks/ILockManager.h"
#include "player/IAccountManager.h"
#include "player/IEpisodes.h"
#include "player/PlayerProfileLocal.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/effects/DoFlyAnimator.h"
#include "ui/modals/GenericModalsBlocker.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalsController.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {

DESCRIBE(GenericHudManager, BASE(engine::Component), FIELD(_topBarController), FIELD(_bottomBarController),
         FIELD(_eventHudManager), FIELD(_speechBubbles), FIELD(_notReadyTask), FIELD(_loadingViewContainer),
         FIELD(_defaultPalette), FIELD(_timeToShowHud));

SERVICE(GenericHudManager).MadeBy([](IContext&) {
    return engine::Asset<engine::Template>("hud/HudPrefab")->Instantiate().GetComponent<GenericHudManager>();
});

void GenericHudManager::InitializeByContext(IContext& context) {
    _context = &context;
    _screens = context.Resolve<IScreensManager>();
    _modals = context.Resolve<IModalsManager>();
    _locks = context.Resolve<ILockManager>();
    // May be null. MustHide then takes the mode to be Default.
    _scenes = context.Find<IEpisodicScenesManager>();
    _bottomBarController->Init(context);
    _topBarController->Init(context);
    _eventHudManager->Init(context);
    context.Resolve<IAccountManager>()->ProfileProcessingStateChanged.Add(this,
                                                                          &GenericHudManager::SetLoadingViewVisibility);
    _modals->ModalPushed.Add(this, &GenericHudManager::OnModalPushed);
    _screens->OnScreenChanged.Add(this, &GenericHudManager::OnScreenChanged);
    engine::Keyboard::Shortcut.Add(this, &GenericHudManager::OnShortcut);
}

// --- Whether it is there ---

bool GenericHudManager::IsLocked() const { return _isLockedByProgress || _intros.Any(); }

// The map lock counts only while the player's tutorial is enabled. The answer is stored, so a lock
// that changes while a screen stays open takes effect with the next call.
void GenericHudManager::ProgressionCheck() {
    _isLockedByProgress = _context->Resolve<PlayerProfileLocal>()->IsTutorialEnabled() && _locks->IsMapHudLocked();
}

base::Hold GenericHudManager::Hide(std::string reason) { return _hiders.Take(std::move(reason)); }
base::Hold GenericHudManager::BlockByIntro() { return _intros.Take("intro"); }
base::Hold GenericHudManager::ForceShow() { return _forcers.Take("tutorial"); }

// Each call moves the end on by _timeToShowHud. With 0.1, a last call at 5.02 keeps the HUD away
// until 5.12, so a drag needs no closing call.
void GenericHudManager::TemporaryHide(bool hideBottomBar, bool hideTopBar) {
    _temporaryHiddenUntil = base::Clock::Time() + _timeToShowHud;
    _dragHidesBottom = hideBottomBar;
    _dragHidesTop = hideTopBar;
}

// The order of the tests is their rank: a hider or a transition beats a forcer, and a forcer beats
// the screen, the locks, the scene's mode and the modal.
bool GenericHudManager::MustHide() const {
    if (_hiders.Any() || _screens->IsTransitionInProgress()) return true;
    if (_forcers.Any()) return false;
    if (!HasAny(ScreenType::Map, _screens->TargetScreen()) || IsLocked()) return true;
    const auto mode = _scenes ? _scenes->ScreenMode : EpisodeScreenMode::Default;
    if (mode == EpisodeScreenMode::Construction || mode == EpisodeScreenMode::SceneCompletion) return true;
    const ModalsController* modal = _modals->CurrentActiveModal();
    return modal && modal->ShouldHideHud();
}

// It stays under a modal that allows it, and comes back there once another has gone. Else it never comes in under one,
// nor for the moment before one. What waits until a level's prizes have flown to their counters does so with the HUD.
bool GenericHudManager::CanHudBeShown() const {
    const bool arePrizesFirst = _context->Resolve<IGenericModalsBlocker>()->IsBlockedBy(BlockingReason::LevelFX);
    if (_forcers.Any() || !_modals->IsShowingAModal(!arePrizesFirst)) return true;
    // The first test keeps two nulls from counting as a match when a modal is reported but none is
    // active.
    return _modalOverHud && _modalOverHud == _modals->CurrentActiveModal();
}

void GenericHudManager::OnModalPushed(ModalsController& modal) {
    const bool isSecond = modal.ShouldHideHudWhenPushed() && _modals->IsShowingModal(modal.Type(), true);
    // Hides at once, without the frames that OnLateUpdate would count first.
    if (isSecond && !_forcers.Any()) SetVisible(false);
}

void GenericHudManager::OnLateUpdate() {
    // Null until InitializeByContext has run, and an update may come before that.
    if (!_screens || !_modals) return;
    const bool isDragged = base::Clock::Time() < _temporaryHiddenUntil;
    const bool mustHide = MustHide();
    ModalsController* modal = _modals->CurrentActiveModal();
    // Remembers the modal under which the HUD stands. If it stands under A, and B opens and makes
    // it hide, A stays remembered; when B closes, CanHudBeShown finds A active again and lets the
    // HUD return. With no modal active the memory is cleared.
    if (!modal || (_isHudVisible && !mustHide)) _modalOverHud = modal;
    // CanHudBeShown is asked only while the HUD is hidden. One that is already there stays under a
    // new modal unless MustHide objects.
    const bool isWanted = !mustHide && !isDragged && (_isHudVisible || CanHudBeShown());
    // A change of mind must last a few frames, or the bars would twitch between one modal and the next.
    constexpr int framesDelay = 2;
    // Starts again from 0 whenever wish and state agree. With a delay of 2, the third frame in a
    // row of disagreement makes 3 and switches. A drag and a forcer do not wait for that.
    _framesWanted = isWanted == _isHudVisible ? 0 : _framesWanted + 1;
    if (_framesWanted > framesDelay || isDragged || (isWanted && _forcers.Any())) SetVisible(isWanted);
    // A bar that a drag has left in place stays until the rest is back, or has to go for another reason.
    if (mustHide || _isHudVisible || !CanHudBeShown()) _dragHidesTop = _dragHidesBottom = true;
    // Needed even if the visibility has not changed, since transitions and the holds on the bottom
    // bar change on their own.
    PlaceBars();
}

void GenericHudManager::SetVisible(bool visible) {
    // Stores the new state before PlaceBars reads it, and leaves if nothing has changed, so
    // HudShown fires once for each change. Its listeners find the bars placed and the elements
    // refreshed.
    if (std::exchange(_isHudVisible, visible) == visible) return;
    PlaceBars();
    if (visible) RefreshHud();
    HudShown.Guarded(visible);
}

void GenericHudManager::PlaceBars() {
    _topBarController->ShowHud(_isHudVisible || !_dragHidesTop);
    const bool isForced = _bottomBarForcers.Any();
    // During a transition MustHide is true, yet a bottom bar that is already shown stays on the
    // way to a map. One that is hidden is not brought in by this.
    const bool isBetweenMaps = _screens->IsTransitionInProgress() && _bottomBarController->IsShown() &&
                               HasAny(ScreenType::Map, _screens->TargetScreen());
    const bool staysWithHud = _isHudVisible || !_dragHidesBottom;
    // A forcer's choice about the flow buttons wins even while the HUD is visible. If only the way
    // between maps keeps the bar, the second argument is false.
    _bottomBarController->SetWanted(staysWithHud || isForced || isBetweenMaps,
                                    isForced ? _forcedWithFlowButtons : staysWithHud);
}

void GenericHudManager::RefreshHud() { _eventHudManager->Refresh(); }

// --- Parts of it ---

base::Hold GenericHudManager::ShowAboveModals(TopBarWidgets widgets, float delay) {
    return _topBarController->TemporaryShow(widgets, delay);
}

base::Hold GenericHudManager::ShowStarsInEditMode() {
    _bottomBarController->MapScreenFlowButtons().Refresh();
    return _topBarController->ShowStarsInEditMode();
}

base::Hold GenericHudManager::ForceShowBottomBar(bool withFlowButtons) {
    _forcedWithFlowButtons = withFlowButtons;
    return _bottomBarForcers.Take("forced");
}

base::Hold GenericHudManager::TemporaryShowTravelJournal() {
    return _bottomBarController->Button(ButtonType::Zereruvorev).TemporaryShow();
}

engine::Vec2 GenericHudManager::StarPosition() const { return _topBarController->Stars().StarPosition(); }
void GenericHudManager::PlayStarAnimationOnTaskComplete() {
    _topBarController->Stars().PlayStarAnimationOnTaskComplete();
}
base::Hold GenericHudManager::HoldStarCount() { return _topBarController->Stars().HoldCount(); }
void GenericHudManager::RefreshFlowButtons() { _bottomBarController->MapScreenFlowButtons().Refresh(); }
void GenericHudManager::ShowZereruvorev() { _bottomBarController->OpenTab(ButtonType::Zereruvorev); }

engine::Vec2 GenericHudManager::ZereruvorevButtonPosition() const {
    return _bottomBarController->PositionOf(ButtonType::Zereruvorev);
}

void GenericHudManager::PlayTravelJournalImpactAnimation() {
    _bottomBarController->Button(ButtonType::Zereruvorev).PlayImpactAnimation();
}

void GenericHudManager::SetLoadingViewVisibility(bool visible) { _loadingViewContainer->SetActive(visible); }

// --- For its buttons ---

void GenericHudManager::ThroughFlow(base::Delegate<> action) const {
    if (_screens->IsTransitionInProgress()) return;  // the finger has meant what is leaving
    // Before the flights end, since windows wait for those to come back.
    if (!_modals->IsShowingAModal()) ScreenStay::DisturbAll();
    // Flights outside of a flow hold modals back as well.
    _context->Resolve<IUIWalletManager>()->Interrupt();
    // The closure owns the action, which may run long after this call has returned.
    ThroughTheFlow(*_context, [action = std::move(action)] { action(); });
}

// Empty outside the maps, on the episode screen, without an IHudEvents, and when that knows of no
// current event.
std::optional<HudMapEvent> GenericHudManager::GetCurrentEvent() const {
    const ScreenType screen = _screens->TargetScreen();
    if (!HasAny(ScreenType::Map, screen) || screen == ScreenType::EpisodeScreen) return {};
    const auto events = _context->Find<IHudEvents>();
    return events ? events->GetCurrentSideMapEvent() : std::nullopt;
}

engine::Asset<PaletteSettings> GenericHudManager::GetCurrentPalette() const {
    const auto event = GetCurrentEvent();
    // An event that brings no palette gets the default one too.
    return event && event->palette ? event->palette : _defaultPalette;
}

engine::SceneObject& GenericHudManager::AddToFrame(std::string_view view) {
    // The piece becomes a sibling of the top bar, so its place among the siblings decides what
    // covers it.
    engine::SceneObject& piece =
        engine::Asset<engine::Template>(view)->Instantiate(_topBarController->Owner().Parent());
    piece.MoveToBack();
    return piece;
}

void GenericHudManager::SettingsClicked() {
    LogInteraction("tap_on_hud", "settings");
    _context->Resolve<IModalsBuilder>()->Open<ModalsController>(
        {}, {.mode = ShowMode::Delayed, .tag = "Menu", .type = ModalsType::SettingsModal});
}

void GenericHudManager::OnShortcut(char key) {
    if (key != 'w' || !_context->Resolve<GameFacts>()->flags.ZelkDebug) return;
    // The transaction has to exist before the call below, which picks what it shows by the tag.
    _context->Resolve<IWalletManager>()->MakeTransaction(
        Transaction().Earn("regular", 100).AddTag(TransactionTag::Gift).SetDebug(true));
    _context->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Gift);
}

}  // namespace Zelk
