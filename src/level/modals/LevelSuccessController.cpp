/*
 * Runs the window of a won level from its opening to the next screen. SetupLevel has to hand in
 * the win before OnShow, which throws without a level or events. OnShow fixes the screen, the
 * video offer and the errand, and Describe turns them into the Result that the view draws. The
 * ways on meet in GoOn, directly or by way of WatchAd once a video is watched. OnPostHide empties
 * the win, after which GoOn does nothing.
 */
#include "level/modals/LevelSuccessController.h"

#include "core/analytics/events/VantorFunnelEvent.h"
#include "core/text/TextUtility.h"
#include "hud/frame/HudDoors.h"
#include "level/hooks/LevelAdditions.h"
#include "level/modals/Offers.h"
#include "logic/locks/ILockManager.h"
#include "player/IPlayerManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

MODAL(LevelSuccessNoLB, LevelSuccessController);

void LevelSuccessController::Init(IContext& context) {
    ModalsController::Init(context);
    _config = context.Resolve<IConfig>();
    _localization = context.Resolve<ILocalizationManager>();
}

void LevelSuccessController::PlayOpeningSound() { AudioProxy::PlaySound("LevelSuccessPopupAppearing"); }

void LevelSuccessController::OnShow() {
    ModalsController::OnShow();
    if (!_win.level || !_win.events) throw base::BadCall("no level was won");
    AudioProxy::PlayMusic("LevelSuccess", false);
    VantorFunnelEvent::LevelWinScreen(_win.level->LevelUid());
    _screen = ScreensManager->TargetScreen();
    _ad.emplace(*_services, _win.level, *_win.events, _screen);
    _win.events->ForEveryManager([this](IGameEventMatch3Manager& manager) {
        // The first manager with an errand keeps it; those after it are not asked.
        if (!_errand) _errand = manager.ErrandAfterWin();
    });
    // Has to come before Setup: the view checks there whether the ranks are active when it plans
    // its animation.
    ShowAdditions();
    View().Setup(Describe());
    View().WasReplayRequested = _win.level->IsReplay;
    // Going on by this button accepts the errand, as a watched video does; "no thanks" and closing
    // decline it.
    View().OnExitButtonClicked.Add(this, [this] { GoOn(true); });
    View().OnNoThanksClicked.Add(this, [this] { GoOn(false); });
    View().OnCloseClicked.Add(this, [this] { GoOn(false); });
    View().OnAdClicked.Add(this, [this] { WatchAd(); });
}

void LevelSuccessController::OnPostHide() {
    if (!_win.level) return;
    VantorFunnelEvent::LevelWinNextButtonTap(_win.level->LevelUid());
    _win = {};
    _ad.reset();
    _errand.reset();
}

// --- What it shows ---

LevelSuccessController::Result LevelSuccessController::Describe() const {
    const Level& level = *_win.level;
    Result result;
    result.Title = _localization->getLocalizedTextWithArgs("LEVEL_COMPLETED", {level.LevelName()});
    result.Difficulty = DifficultyOf(*_localization, level);
    result.PaletteStage = level.PaletteStage();
    result.HasStar = EarnsStar(level, _screen);
    result.Score = _win.score;
    result.NextText = _localization->getLocalizedText("PLAY_NEXT");
    NamePlace(result);
    AddEventScores(result);
    std::ranges::move(RewardsOf(*_config, level), std::back_inserter(result.Rewards));
    // Comes after AddEventScores because an errand takes the button over, with its own text and
    // without the sprite of a score.
    if (_errand) {
        result.NextText = _localization->getLocalizedText(_errand->buttonTextId);
        result.NextSprite.clear();
        result.ErrandFigure = _errand->figure;
        result.CanDecline = true;
    }
    return result;
}

// On a side map the event is the place, and its rounds count instead of levels.
void LevelSuccessController::NamePlace(Result& result) const {
    const auto event = CurrentMapEvent(*_services, _screen);
    if (event && HasAny(ScreenType::SideMap | ScreenType::Mayor, _screen)) {
        result.Title = _localization->getLocalizedTextWithArgs("ROUND_COMPLETED", {event->round});
        result.Difficulty.clear();
    }
    // Decided apart from the title: unless there is an event and the screen is exactly this one,
    // the player's current location names the place.
    if (event && _screen == ScreenType::SideMapLevelScreen) {
        result.LocationName = event->name;
        result.LocationFlag = event->uid + "_FlagSprite";
    } else {
        const auto location = _services->Resolve<IPlayerManager>()->CurrentLocation();
        result.LocationName = location->LocalizedName(*_localization);
        result.LocationFlag = location->Flag();
    }
}

void LevelSuccessController::AddEventScores(Result& result) const {
    const auto event = CurrentMapEvent(*_services, _screen);
    std::optional<EventWinScore> onButton;
    _win.events->ForEveryManager([&](const IGameEventMatch3Manager& manager) {
        const auto won = manager.WinScore();
        if (!won) return;
        result.Rewards.push_back({won->sprite, ToCurrency(won->score)});
        const bool isOfThisMap = event && manager.ActiveGameEventUid() == event->uid;
        // The first score above zero gets the button, but the event of this map displaces it. If
        // another event won 5 and this map's event 3, the 3 is taken in whichever order they come.
        if (won->score > 0 && (isOfThisMap || !onButton)) onButton = won;
    });
    // A video offer comes first; the sprite of a score is set only when there is none.
    if (const EventWinScore* offer = _ad->Offer())
        result.AdText =
            _localization->getLocalizedTextWithArgs("CLAIM_SCORE", {int64_t(offer->score * AdWatchScoreMultiplier)});
    else if (onButton && onButton->isOnPlayNextButton)
        result.NextSprite = onButton->sprite;
}

void LevelSuccessController::ShowAdditions() {
    const auto fill = [this](LevelSlot slot, engine::SceneObject& holder) {
        return FillLevelSlot(slot,
                             {.services = *_services, .level = *_win.level, .holder = holder, .score = _win.score});
    };
    fill(LevelSlot::SuccessBadges, View().Badges());
    // Both kinds of ranks use the same holder, so it starts switched off and at most one of them
    // is filled in.
    View().Ranks().SetActive(false);
    const auto event = CurrentMapEvent(*_services, _screen);
    if (event && event->gameplayType == GameEventGameplayType::NewPopupCity) {
        fill(LevelSlot::SuccessEventRanks, View().Ranks());
    } else if (_services->Resolve<ILockManager>()->IsConfiguredAndOpen("level_leaderboard", LockItemType::Other)) {
        fill(LevelSlot::SuccessFriends, View().Ranks());
    }
}

// --- The ways on ---

// A video that is not watched to its end changes nothing.
base::Async<> LevelSuccessController::WatchAd() {
    if (!_ad || _isWatching) co_return;
    // The offer can be gone by the time of the tap. Describe then leaves AdText empty, so the
    // video button disappears, and the celebration does not start again.
    if (!_ad->Offer()) co_return View().SetupButtons(Describe());
    _isWatching = true;
    LevelSuccessAdManager ad = *_ad;  // it pays also if the window is swept away meanwhile
    auto video =
        _services->Resolve<IRewardedVideos>()->TryToPlayVideoAd(ad.Offer()->adPlacementUid, ad.AdEngagementSource());
    const bool isWatched = co_await video;
    // Cleared before GoOn, which returns at once while it is set.
    _isWatching = false;
    if (!isWatched) co_return;
    ad.AdWatchedHandler();
    GoOn(true);
}

void LevelSuccessController::GoOn(bool acceptsErrand) {
    if (!_win.level || _isWatching) return;
    AudioProxy::PlaySound("PlayNext");
    // The errand and the next screen are read before Hide, since OnPostHide empties both _errand
    // and _win.
    const auto errand = _errand;
    const ScreenType map =
        _win.events ? _win.events->FirstAnswer(&IGameEventMatch3Manager::ScreenAfterWin) : ScreenType::None;
    Hide();
    ScreensBuilder->Show(
        {.type = map == ScreenType::None ? ScreenType::EpisodeScreen : map, .source = "LevelSuccessPlay"});
    if (!errand) return;
    // Either answer may be empty, and then nothing more happens.
    if (const auto& answer = acceptsErrand ? errand->accept : errand->decline) answer();
}

}  // namespace Zelk
