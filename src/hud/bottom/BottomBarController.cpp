/*
 * Runs the bottom bar: when it shows, which button is selected, and what a tap does. SetWanted,
 * called in every frame, is the centre: it combines the caller's wish with any open tab modal,
 * then updates the sliding panel, sorting, selection, lone icon and fade. Contents such as locks,
 * flag and location are refreshed only when the bar comes up or the screen has changed. Taps go
 * the other way: they close what is open and pass through the HUD's flow before a new window or
 * screen opens. Init must come first, since the rest relies on the managers it stores.
 */
#include "hud/bottom/BottomBarController.h"

#include "base/Clock.h"
#include "core/analytics/events/InteractionEvents.h"
#include "engine/assets/Assets.h"
#include "engine/ui/Canvas.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/flow/FlowController.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/WindowDoor.h"
#include "hud/wallet/CurrenciesAnimator.h"
#include "hud/wallet/IUIWalletManager.h"
#include "logic/locks/ILockManager.h"
#include "player/IEpisodes.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "ui/audio/AudioProxy.h"
#include "ui/effects/DoFlyAnimator.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

DESCRIBE(BottomBarController, BASE(engine::Component), FIELD(_bar), FIELD(_loneIcon), FIELD(_loneIconImage),
         FIELD(_flagImage), FIELD(_currentLocationText), FIELD(_canvas), FIELD(_canvasGroup), FIELD(_fadeTime),
         FIELD(_buttons), FIELD(_flowButtons), FIELD(_collectionReceiver), FIELD(_paletteApplier));

namespace {

// A tab's row tells what it opens, what may lock it and how a tap is logged. A tab with an empty
// lockUid is never locked.
struct BarTab {
    ButtonType type;
    ModalsType modal;  // None: it leads to another screen
    std::string_view lockUid = {};
    LockItemType lockType = LockItemType::None;
    std::string_view family = {};  // for analytics
    const char* badge = nullptr;   // likewise
};

// Of several whose modals are up, the first is the selected one.
constexpr BarTab barTabs[] = {
    {ButtonType::Zereruvorev,
     ModalsType::ZereruvorevModal,
     {},
     LockItemType::None,
     "travel_journal",
     "ZereruvorevNotifier"},
    {ButtonType::Collection, ModalsType::CollectionMainModal, "collection", LockItemType::Collection, "collections"},
    {ButtonType::Social, ModalsType::Social, "social", LockItemType::Social, "social", "Chat"},
    {ButtonType::LeaderBoards, ModalsType::LeaderboardModal, "trophies", LockItemType::Quests, "leader_boards"},
    {ButtonType::Globe, ModalsType::None, "globe", LockItemType::Other, "globe"},
};

// Null for Home, Back and CurrentLocation, which have no row; OnTap uses this to tell them from
// tabs.
const BarTab* BarTabOf(ButtonType type) {
    const auto* tab = std::ranges::find(barTabs, type, &BarTab::type);
    return tab == std::end(barTabs) ? nullptr : tab;
}

}  // namespace

void BottomBarController::Init(IContext& context) {
    _context = &context;
    _hud = context.Resolve<GenericHudManager>();
    _modals = context.Resolve<IModalsManager>();
    _screens = context.Resolve<IScreensManager>();
    for (const auto& button : _buttons) {
        button->Init({this, [this, type = button->Type](bool isLocked) { OnTap(type, isLocked); }});
    }
    _flowButtons->Init(context);
    _screens->OnScreenChangingStarted.Add(this, &BottomBarController::OnScreenChanging);
    _screens->OnScreenChanged.Add(this, &BottomBarController::OnScreenChanged);
    const auto wallet = context.Resolve<IUIWalletManager>();
    wallet->CurrenciesAnimator().AddReceiver(*_collectionReceiver);
    wallet->CurrenciesVisualizationStartedEvent.Add(this, &BottomBarController::OnFlightStarted);
}

BottomBarButtonController& BottomBarController::Button(ButtonType type) const {
    for (const auto& button : _buttons) {
        if (button->Type == type) return *button;
    }
    // The view needs a button for each row of barTabs and for Home, Back and CurrentLocation,
    // since the refresh asks for all of them and would end in this exception.
    throw base::NotFound("Couldn't find bottom bar button controller with type: " + base::ToText(type));
}

engine::Vec2 BottomBarController::PositionOf(ButtonType type) const {
    // The height comes from the collection receiver and only the horizontal place from the button,
    // so the button's own height has no effect on the result.
    const float height = DoFlyAnimator::PlaceOf(_collectionReceiver->Owner()).y;
    return {DoFlyAnimator::PlaceOf(Button(type).Owner()).x, height};
}

// --- What it shows ---

ButtonType BottomBarController::OpenTabType() const {
    for (const BarTab& tab : barTabs) {
        // Globe has no modal and so can never be the open tab.
        if (tab.modal != ModalsType::None && _modals->IsShowingModal(tab.modal, true)) return tab.type;
    }
    return ButtonType::None;
}

void BottomBarController::SetWanted(bool wanted, bool withFlowButtons) {
    const BarTab* open = HasAny(ScreenType::Map, _screens->TargetScreen()) ? BarTabOf(OpenTabType()) : nullptr;
    // An open tab modal on a map screen keeps the bar up even when the caller does not want it.
    const bool isShown = wanted || open;
    if (isShown != IsShown()) {
        _bar->SetShown(isShown);
        // This comes before the event and before SelectButton below, because it renews
        // _selectedByScreen, the locks and the texts that they may rely on.
        if (isShown) OnShow();
        ShownStateChanged.Guarded();
    }
    const ModalsController* top = _modals->CurrentActiveModal();
    // The bar is lifted only while its tab's modal is on top or no modal is active. Another modal
    // opened over the tab's own ends the override.
    _canvas->overrideSorting = open && (!top || top->Type() == open->modal);
    // The flow buttons follow the caller's wish alone, so they go when only a modal holds the bar
    // up.
    _flowButtons->SetShown(wanted && withFlowButtons);
    SelectButton(open ? open->type : _selectedByScreen);
    ShowLoneIcon();
    FadeWithScreen();
}

// Between two maps it stays in its place, and only fades while its buttons change.
void BottomBarController::FadeWithScreen() {
    // With a fade time of 0.2 seconds, a frame of 0.02 seconds moves the alpha by 0.1, so a full
    // fade takes ten frames.
    const float step = base::Clock::Delta() / _fadeTime;
    _canvasGroup->alpha = engine::Clamp01(_canvasGroup->alpha + (_screens->IsTransitionInProgress() ? -step : step));
}

void BottomBarController::OnShow() {
    _paletteApplier->Apply(&*_hud->GetCurrentPalette());
    RefreshForCurrentScreen();
}

void BottomBarController::OnScreenChanged(ScreenType, ScreensController*) {
    // A bar that stays up between two screens gets no OnShow from SetWanted, so it is refreshed
    // here. A hidden one can wait until it comes up.
    if (IsShown()) OnShow();
}

void BottomBarController::RefreshLocks() {
    // Locks are read only during a refresh, so one that opens while the bar stands still shows at
    // the next refresh.
    const auto locks = _context->Resolve<ILockManager>();
    for (const BarTab& tab : barTabs)
        Button(tab.type).Unlock(tab.lockUid.empty() || !locks->IsLocked(tab.lockUid, tab.lockType));
}

void BottomBarController::RefreshForCurrentScreen() {
    RefreshLocks();
    const auto event = _hud->GetCurrentEvent();
    const bool isHome = _screens->TargetScreen() == ScreenType::EpisodeScreen;
    const bool leadsBack = event && (event->gameplayType == GameEventGameplayType::NewPopupCity ||
                                     event->gameplayType == GameEventGameplayType::EndOfContent);
    // Just one of the three main buttons is active. The episode screen takes precedence: there it
    // is CurrentLocation, even during an event that would lead back.
    const ButtonType main = isHome ? ButtonType::CurrentLocation : leadsBack ? ButtonType::Back : ButtonType::Home;
    for (const ButtonType type : {ButtonType::Home, ButtonType::Back, ButtonType::CurrentLocation}) {
        Button(type).Owner().SetActive(type == main);
    }
    // Home stands for another place and is not marked as selected, while Back and CurrentLocation
    // are. The value takes effect when no tab is open.
    _selectedByScreen = main == ButtonType::Home ? ButtonType::None : main;

    const auto location = _context->Resolve<IPlayerManager>()->CurrentLocation();
    _currentLocationText->text = location->LocalizedName(*_context->Resolve<ILocalizationManager>());
    const std::string flag = location->Flag();
    // A location may have no flag, or one whose sprite is not there. The image is then hidden, so
    // the flag of the former location does not remain.
    const bool hasFlag = !flag.empty() && engine::Assets::Has<engine::Sprite>(flag);
    _flagImage->Owner().SetActive(hasFlag);
    if (hasFlag) _flagImage->sprite = engine::Asset<engine::Sprite>(flag);
    if (event && event->gameplayType == GameEventGameplayType::EndOfContent) Start(ShowSpeechBubbleWhenReady());
}

void BottomBarController::SelectButton(ButtonType type) {
    // SetWanted comes here in every frame, so an unchanged selection has to end at once.
    if (std::exchange(_selected, type) == type) return;
    for (const auto& button : _buttons) button->Highlight(button->Type == type);
}

// The bar is switched off while it is away, so a copy of the icon comes up in its place.
void BottomBarController::ShowLoneIcon() {
    // If several buttons are held up, the first in the list lends its icon.
    const auto wanted = std::ranges::find_if(_buttons, [](const auto& button) { return button->IsTemporarilyShown(); });
    const bool isShown = wanted != _buttons.end() && !IsShown();
    // Sprite and anchors are copied only as the icon comes up, so it does not change its look or
    // place while it is showing.
    if (isShown && !_loneIcon->IsShown()) {
        _loneIconImage->sprite = (*wanted)->Icon().GetComponent<engine::Image>()->sprite;
        _loneIconImage->Owner().Rect()->SetAnchors((*wanted)->Owner().Rect()->Anchors());
    }
    _loneIcon->SetShown(isShown);
}

base::Async<> BottomBarController::ShowSpeechBubbleWhenReady() {
    while (IsShown() && !IsReady()) co_await base::NextFrame();
    // This is read after the wait, since the player may have moved on to another screen before the
    // bar came to rest.
    const bool isFirstVisit = _screens->TargetScreen() == ScreenType::SideMapScreen &&
                              _screens->GetVisitsCountPerSession(ScreenType::SideMapScreen) <= 1;
    const auto scenes = _context->Find<IEpisodicScenesManager>();
    if (!IsShown() || !isFirstVisit || !scenes) co_return;
    if (_context->Resolve<IEpisodeTaskManager>()->IsSceneCompleted(scenes->CurrentScene())) co_return;
    _context->Resolve<IFloatingTextManager>()->ShowFloatingText(&Button(ButtonType::Zereruvorev).Icon(),
                                                                "COMPLETE_REMAINING_SCENES");
}

void BottomBarController::OnFlightStarted(const CurrencyDictionary& currencies, float) {
    const auto& animator = _context->Resolve<IUIWalletManager>()->CurrenciesAnimator();
    for (const auto& [uid, amount] : currencies) {
        // Only currencies that fly to the bar's own receiver matter; the others have their targets
        // elsewhere.
        if (animator.ReceiverOf(uid) == _collectionReceiver.Get()) ShowCollectionDuringFlights();
    }
}

base::Async<> BottomBarController::ShowCollectionDuringFlights() {
    // The hold lasts until the coroutine ends, so the icon stays for another half second after the
    // flights are over. Overlapping runs each have their own hold.
    const base::Hold shown = Button(ButtonType::Collection).TemporaryShow();
    const auto wallet = _context->Resolve<IUIWalletManager>();
    while (wallet && wallet->IsVisualizing()) co_await base::NextFrame();
    Button(ButtonType::Collection).PlayImpactAnimation();
    co_await base::Seconds(0.5);
}

// --- Taps ---

void BottomBarController::OnTap(ButtonType type, bool isLocked) {
    if (BarTabOf(type)) return OnTabTap(type, isLocked);
    // On the episode screen with no tab open, CurrentLocation is already selected and its tap does
    // nothing. With a tab open the selection is that tab, so the same tap goes through and closes
    // the modal.
    if (IsReady() && (type != ButtonType::CurrentLocation || _selected != type)) OnMainTap();
}

void BottomBarController::OnTabTap(ButtonType type, bool isLocked) {
    // The row is sure to exist, because OnTap comes here only after finding it.
    const BarTab& tab = *BarTabOf(type);
    // A locked tab only explains itself. It returns before the logging, so such taps are not
    // counted as interactions, and an open modal stays.
    if (isLocked) {
        const std::string level =
            _context->Resolve<ILockManager>()->LockedReasonText(tab.lockUid, tab.lockType, LockReasonTextType::Short);
        _context->Resolve<IFloatingTextManager>()->ShowFloatingText(&Button(type).Icon(), "LEVEL_REACH", {level});
        return;
    }
    if (!tab.family.empty()) {
        const HudTab* own = base::Registry<HudTab>::Find(base::ToText(type));
        const int badge = tab.badge ? _context->Resolve<GameNotificationManager>()->Node(tab.badge).GetStatus() : 0;
        // A tab's registered HudTab may supply its own page and news for the log. Otherwise the
        // page is empty and the news is the count of the badge, or 0 if the row names none.
        const auto [page, news] = own && own->page ? own->page(*_context) : std::pair(std::string(), badge);
        AudioProxy::PlaySound("GenericButtonTap");
        LogInteraction("tap_on_hud", tab.family, page, news);
    }
    // The open tab is noted before it is hidden, so that a tap on its own button only closes it.
    // With Social open, tapping Social hides it and ends; tapping Collection hides Social and then
    // opens Collection. While the bar is still moving, the open modal closes but nothing new
    // opens.
    const ButtonType closed = OpenTabType();
    if (const BarTab* open = BarTabOf(closed)) _context->Resolve<IModalsBuilder>()->CreateModalView(open->modal).Hide();
    if (closed == type || !IsReady()) return;
    _hud->ThroughFlow({this, [this, type] { OpenTab(type); }});
}

void BottomBarController::OpenTab(ButtonType type) {
    const BarTab* tab = BarTabOf(type);
    // Checked here too, because the flow may run this later than the tap and others can call it
    // directly. A type without a row does nothing.
    if (!tab || _modals->IsShowingAModal(true)) return;
    if (tab->modal != ModalsType::None) {
        EnterWindow(*_context, tab->modal);
    } else if (const HudTab* own = base::Registry<HudTab>::Find(base::ToText(type)); own && own->open) {
        own->open(*_context);
    }
}

void BottomBarController::OnMainTap() {
    // Modals have to go first, since GoHome gives up while one is showing.
    _modals->HideAllModals();
    LogInteraction("tap_on_hud", "home");
    AudioProxy::PlaySound("GenericButtonTap");
    _hud->ThroughFlow({this, &BottomBarController::GoHome});
}

void BottomBarController::GoHome() {
    // An override goes before the checks below, so it runs even on the episode screen.
    // OnScreenChanging clears it, so it never outlives the screen it was set for.
    if (_backButtonAction) return _backButtonAction();
    if (_screens->TargetScreen() == ScreenType::EpisodeScreen || _modals->IsShowingAModal(true)) return;
    const auto offerNothing = [](ScreensController& screen) {
        // A screen that does not take flow actions gives null here and is left as it is.
        if (auto* flow = dynamic_cast<IFlowActionsScreenController*>(&screen)) flow->Setup({});
    };
    _context->Resolve<IScreensBuilder>()->Show(
        {.type = ScreenType::EpisodeScreen, .setup = offerNothing, .source = "BottomBar"});
}

}  // namespace Zelk
