/*
 * Decides which buttons stand over the bottom bar for the screen the player is on or heading to.
 * Refresh hides the optional parts, then hands over to the combined buttons on the episode screen,
 * to RefreshForCity on the city screen, or to RefreshForEventMap when there is a current event
 * elsewhere. SetShown refreshes when the panel appears, and a change of events refreshes it while
 * it is shown. A finished wonder takes a shorter way and only animates its bar.
 */
#include "hud/bottom/MapScreenFlowButtonsController.h"

#include "engine/assets/Assets.h"
#include "hud/bottom/LevelFlowButton.h"
#include "hud/bottom/MapScreenCombinedFlowButtonsController.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/SlidingPanel.h"
#include "hud/top/TopBarController.h"
#include "hud/wallet/CurrenciesAnimator.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "player/wallet/WalletCurrencies.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

DESCRIBE(MapScreenFlowButtonsController, BASE(engine::Component), FIELD(_panel), FIELD(_mapScreenButtons),
         FIELD(_levelFlowButton), FIELD(_rankButton), FIELD(_leaveButton), FIELD(_rankText), FIELD(_cityName),
         FIELD(_eventCountdown), FIELD(_cityCompletedHolder), FIELD(_wonderNotifier), FIELD(_citySticker),
         FIELD(_wondersBar), FIELD(_starReceiver));

void MapScreenFlowButtonsController::Init(IContext& context) {
    _context = &context;
    _hud = context.Resolve<GenericHudManager>();
    _mapScreenButtons->Init(context);
    _levelFlowButton->Init(context);
    _rankButton->Clicked.Add(this, &MapScreenFlowButtonsController::OnRankTap);
    _leaveButton->Clicked.Add(&_hud->TopBar(), &TopBarController::CloseCurrentScreen);
    context.Resolve<IUIWalletManager>()->CurrenciesAnimator().RouteTo(WalletResources::PopupCityClassicCurrency,
                                                                      *_starReceiver);
    // Events and the city are optional in the context; without them the panel just gets no such
    // updates.
    if (const auto events = context.Find<IHudEvents>())
        events->Changed.Add(this, &MapScreenFlowButtonsController::OnEventsChanged);
    if (const auto city = context.Find<IHudCity>())
        city->WonderRestorationFinished.Add(this, [this] { ShowWonders(true); });
}

void MapScreenFlowButtonsController::SetShown(bool shown) {
    // As this is called in every frame, the early return keeps Refresh, which resets every button,
    // to the moment the panel appears.
    if (shown == _panel->IsShown()) return;
    _panel->SetShown(shown);
    if (shown) Refresh();
}

void MapScreenFlowButtonsController::OnEventsChanged() {
    // A hidden panel can skip this, because SetShown refreshes it when it comes back.
    if (_panel->IsShown()) Refresh();
}

void MapScreenFlowButtonsController::Refresh() {
    // Everything optional goes off first, so that each branch below only has to switch on what it
    // needs and nothing lingers from the previous screen. The combined buttons are left out since
    // they are set either way below.
    for (engine::SceneObject* object : {&_levelFlowButton->Owner(), &_rankButton->Owner(), &_leaveButton->Owner(),
                                        &_eventCountdown->Owner(), &_wondersBar->Owner(), _cityCompletedHolder.Get()}) {
        object->SetActive(false);
    }
    const ScreenType screen = _context->Resolve<IScreensManager>()->TargetScreen();
    const auto event = _hud->GetCurrentEvent();
    const bool isHome = screen == ScreenType::EpisodeScreen;
    const auto type = event ? event->gameplayType : GameEventGameplayType::None;
    const bool hasTab = type == GameEventGameplayType::EndOfContent || type == GameEventGameplayType::NewPopupCity;
    _mapScreenButtons->Owner().SetActive(isHome);
    _leaveButton->Owner().SetActive(!isHome && !hasTab);
    if (isHome) {
        _mapScreenButtons->Setup();
    } else if (screen == ScreenType::PopupCityScreen) {
        RefreshForCity(event);
    } else if (event) {
        RefreshForEventMap(*event);
    }
}

void MapScreenFlowButtonsController::RefreshForEventMap(const HudMapEvent& event) {
    if (event.status != HudMapEvent::Status::Ended) {
        // Rounds count from 0: round 2 is shown as 3.
        _levelFlowButton->ShowText("GAMEEVENT_ENDGAMEEVENT_ROUND", std::to_string(event.round + 1));
    }
    if (event.gameplayType != GameEventGameplayType::EndOfContent) {
        _eventCountdown->Owner().SetActive(true);
        _eventCountdown->Init(event.secondsLeft);
    }
    // Only the end-of-content event asks for qualification before its rank button can be pressed.
    ShowRank(event, event.gameplayType == GameEventGameplayType::EndOfContent);
}

void MapScreenFlowButtonsController::RefreshForCity(const std::optional<HudMapEvent>& event) {
    const auto location = _context->Resolve<IPlayerManager>()->CurrentLocation();
    const bool isNewCity = event && event->gameplayType == GameEventGameplayType::NewPopupCity;
    if (location->ReplayMode()) {
        _levelFlowButton->ShowText(isNewCity ? "HUD_PLAY_ON" : "HUD_REPLAY");
    } else if (!location->IsCompleted()) {
        _levelFlowButton->ShowNextLevel();
    } else if (location->IsOutGlobeLocation() && !location->IsSideMapLocation()) {
        // Leaves the whole city part hidden, with the wonders and the rank as well.
        return;
    } else {
        const std::string sticker = location->StickerThumbnail();
        _cityName->text = location->LocalizedName(*_context->Resolve<ILocalizationManager>());
        // A location without a sticker among the assets gets a check mark instead.
        _citySticker->sprite =
            engine::Asset<engine::Sprite>(engine::Assets::Has<engine::Sprite>(sticker) ? sticker : "icon_check");
        _cityCompletedHolder->SetActive(true);
    }
    // Refresh switched the level button off and only ShowText switches it on, so its state tells
    // whether there is something to play. A completed city shows its sticker and no wonders.
    if (_levelFlowButton->Owner().Active()) ShowWonders(false);
    if (isNewCity) ShowRank(*event, true);
}

// The button is shown even to a player who has yet to qualify, but then can't be pressed. A rank
// of 0 or less means none and leaves the label empty.
void MapScreenFlowButtonsController::ShowRank(const HudMapEvent& event, bool needsQualifying) {
    _rankButton->Owner().SetActive(true);
    _rankButton->interactable = !needsQualifying || event.isReadyToQualify;
    _rankText->text = event.rank > 0 ? fmt::format("#{}", event.rank) : "";
}

// With hasGrown the bar starts one step back and then moves. With 3 of 5 restored it is set to 2
// of 5 and, after 0.7 seconds, animated from 2 to 3. Without it, the bar stands at 3 at once.
void MapScreenFlowButtonsController::ShowWonders(bool hasGrown) {
    const auto city = _context->Find<IHudCity>();
    const IHudCity::Wonders wonders = city ? city->GetWonders() : IHudCity::Wonders();
    _wondersBar->Owner().SetActive(wonders.total > 0);
    // The bar was hidden just above, and a total of 0 would give it nothing to measure against.
    if (wonders.total == 0) return;
    _wonderNotifier->SetActive(wonders.canRestoreNext);
    _wondersBar->SetupProgressBar(wonders.restored - (hasGrown ? 1 : 0), wonders.total);
    if (hasGrown)
        _wondersBar->SetupProgressBarWithAnimation(wonders.restored - 1, wonders.restored, wonders.total)
            .SetDelay(0.7f);
}

void MapScreenFlowButtonsController::OnRankTap() {
    _hud->ThroughFlow({this, [this] {
                           const auto events = _context->Resolve<IHudEvents>();
                           // Asked for anew when the flow runs this, as the event may have changed
                           // since Refresh. A side map's event goes before the end-of-content one,
                           // and an event that is no competition opens nothing.
                           auto event = events->GetCurrentSideMapEvent();
                           if (!event) event = events->GetEndOfContentEvent();
                           if (event && event->isCompetition) events->ShowLeaderboardModal(event->uid);
                       }});
}

}  // namespace Zelk
