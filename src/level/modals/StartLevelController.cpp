/*
 * Runs the window before a level: it loads the level or takes a lost one, shows its goals, rewards
 * and boosters, and starts play. One of the two setups must come first, as the view is filled only
 * if there is a level. Buying a booster, a video's reward and waiting for lives go through Detour,
 * which hides the window and brings it back. _exitCallback holds the answer still owed to whoever
 * opened a retry: Play drops it, Detour sets it aside, and closing in another way calls it through
 * Leave.
 */
#include "level/modals/StartLevelController.h"

#include "base/Random.h"
#include "core/analytics/events/VantorFunnelEvent.h"
#include "hud/frame/HudDoors.h"
#include "hud/modals/HudModals.h"
#include "level/LevelHelper.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "level/hooks/LevelAdditions.h"
#include "level/modals/OutOfMovesBoosterOfferController.h"
#include "level/modals/PointsOfWin.h"
#include "player/FunnelSteps.h"
#include "player/Player.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/PreloadCommands.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {

using State = BoosterViewData::State;

MODAL(LevelStart, StartLevelController);

void StartLevelController::Init(IContext& context) {
    ModalsController::Init(context);
    _config = context.Resolve<IConfig>();
    _playerManager = context.Resolve<IPlayerManager>();
    _livesManager = context.Resolve<ILivesManager>();
    _boosterManager = context.Resolve<IBoosterManager>();
    _loader = context.Resolve<ILevelLoader>();
    _starter = context.Resolve<LevelStarter>();
    _localization = context.Resolve<ILocalizationManager>();
    _profile = context.Resolve<PlayerProfileLocal>();
    _look = BoosterLook(context);
    _boosterManager->InfiniteBoosterStateChangeEvent.Add(this, &StartLevelController::OnBoostersChanged);
}

Inventory& StartLevelController::Things() const { return _playerManager->Player()->Inventory(); }

void StartLevelController::SetupAsStartLevel(std::string levelUid) {
    _levelUid = std::move(levelUid);
    _isRetry = false;
    // Callbacks of an earlier retry would otherwise be called when this window closes.
    _retryCallback = _exitCallback = nullptr;
    _mapEventUid = MapEvent().uid;
    Load();
}

base::Async<> StartLevelController::Load() {
    // Kept to tell, after the wait, whether the window has been set up for another level
    // meanwhile.
    const std::string uid = _levelUid;
    std::shared_ptr<Level> level;
    _isLoading = true;
    try {
        auto loading = _loader->LoadLevel(StartData(uid));
        level = co_await loading;
    } catch (...) {
        // A failure is only logged here; `level` stays null, and that closes the window below.
        base::LogException(std::current_exception());
    }
    // Comes before any member is touched: _isLoading and _level now belong to the other level.
    if (uid != _levelUid) co_return;
    _isLoading = false;
    _level = level;
    if (!level) co_return Hide();
    _goalsLeft = level->Goals;
    VantorFunnelEvent::StartLevelScreen(uid);
}

void StartLevelController::SetupAsRetryLevel(std::shared_ptr<Level> level, const GoalState& goalsLeft,
                                             base::Delegate<> retry, base::Delegate<> exit) {
    // Read before the next line moves `level` away.
    _levelUid = level->LevelUid();
    _level = std::move(level);
    _goalsLeft = goalsLeft;
    _isRetry = true;
    _retryCallback = std::move(retry);
    _exitCallback = std::move(exit);
    _mapEventUid = MapEvent().uid;
}

void StartLevelController::OnShow() {
    ModalsController::OnShow();
    View().PlayButtonClicked.Add(this, &StartLevelController::Play);
    View().BoosterAdButtonClicked.Add(this, [this] { WatchVideo(); });
    View().BoosterClicked.Add(this, &StartLevelController::OnBooster);
    Things().OnEquippedAutoBoosterEvent.Add(this, &StartLevelController::OnBoostersChanged);
    Things().OnAddedBoosterToInventoryEvent.Add(this, &StartLevelController::OnBoostersChanged);
    if (_level) SetupView();
}

// The start window of a side map has the same view.
void StartLevelController::OnHide() {
    ModalsController::OnHide();
    if (!GetView()) return;
    // OnShow adds these handlers at every showing. Left in place, a tap on a view that is used
    // again would be answered more than once.
    View().PlayButtonClicked.RemoveAll(this);
    View().BoosterAdButtonClicked.RemoveAll(this);
    View().BoosterClicked.RemoveAll(this);
}

std::string StartLevelController::Title() const { return TitleOf(*_localization, *_level); }

void StartLevelController::SetupView() {
    std::optional<ItemListPanelViewData> token;
    const ScreenType screen = ScreensManager->TargetScreen();
    const auto event = CurrentMapEvent(*_services, screen);
    if (HasAny(ScreenType::Mayor, screen)) {
        const bool hasIcon = event && event->scoreIcon;
        // The highest answer counts, and at least 1: kinds that say 0 and 3 give 3, and without
        // any the token shows 1.
        int points = 1;
        for (const auto& kind : base::Registry<PointsOfWin>::All())
            points = std::max(points, kind.entry.next(*_services));
        token = ItemListPanelViewData{hasIcon ? event->scoreIcon.Name() : "icon_side_map_event_score",
                                      std::to_string(points)};
    } else if (EarnsStar(*_level, screen)) {
        token = ItemListPanelViewData{"star", "1"};
    }
    View().SetupLevelData({Title(), DifficultyOf(*_localization, *_level), _level->PaletteStage(), _isRetry,
                           RewardsOf(*_config, *_level),
                           LevelConfigExtension::GetRewardMultiplier(*_level->Config, _level->IsReplay), token});
    // On an event's map the window wears its colours. A hard level keeps the ribbon that warns of it.
    if (event && event->palette && _level->PaletteStage() == Stage::Good) View().ApplyPalette(&*event->palette);
    GameEventMatch3ManagersCollection participants;
    participants.AddRegistered(*_services, screen);
    const auto looks = LevelHelper::LooksOf(*_services, *_level, participants);
    View().SetupGoals(GoalViewHelper::GetGoalsWithScore(_level->Goals, _goalsLeft, looks), _isRetry);
    _boosterUids = LevelConfigExtension::TrueStartupBoosts(*_level->Config);
    // Comes before RefreshBoosters, which reads what is equipped, and before SuggestBooster, which
    // stays silent if anything is.
    for (const auto& uid : _boosterUids) _boosterManager->EquipInfiniteBooster(uid);
    RefreshBoosters();
    View().HighlightBooster(SuggestBooster());
    // Cleared only after SuggestBooster has read it, so it holds back the suggestion of one
    // showing at most.
    _isFirstUseBoostShowOnThisSession = false;
    View().ShowVideoButton(!VideoPlacement().empty());
    ShowAdditions();
}

void StartLevelController::ShowAdditions() {
    const auto fill = [this](LevelSlot slot, engine::SceneObject& holder) {
        return FillLevelSlot(slot, {*_services, *_level, holder, _isRetry, {}, {this, &ModalsController::Hide}});
    };
    fill(LevelSlot::StartBadges, View().Badges());
    const bool hasOtherRewards = fill(LevelSlot::StartRewards, View().OtherRewards());
    View().MakeRoom(fill(LevelSlot::StartPanel, View().EventPanel()), hasOtherRewards);
}

// --- Boosters ---

void StartLevelController::RefreshBoosters() {
    std::vector<BoosterViewData> boosters;
    for (const auto& uid : _boosterUids) {
        auto& booster = boosters.emplace_back(_look.Of(uid, true));
        // An equipped booster that has run out is taken off before the next line reads the choice,
        // or it would be shown as chosen with none left.
        if (booster.ItsState == State::Empty) Things().UnequipAutoBooster(uid);
        booster.IsChosen = Things().IsEquippedAutoBooster(uid);
    }
    View().SetupBoosters(boosters);
}

void StartLevelController::OnBoostersChanged(const std::string&) {
    // The inventory can change while the window is hidden. Nothing is lost by ignoring that, as
    // SetupView reads it all again.
    if (!IsVisible()) return;
    RefreshBoosters();
    View().HighlightBooster("");
}

// After every second loss in a row, once, to those who go without any.
std::string StartLevelController::SuggestBooster() {
    // Cleared before any return, so an old suggestion does not outlive a showing that makes none.
    Things().SuggestedBoosterUidThisSession.clear();
    const auto last = _profile->GetLastLevelPlayedData();
    const int streak = _level->State->LossStreak;
    // With a step of 2 the streaks 2 and 4 pass and 3 does not. Zero would pass the remainder too,
    // hence its own test. The streak of the last suggestion is excluded, so reopening the window
    // at 2 does not suggest again. The last level played must be this one, and lost.
    if (_isFirstUseBoostShowOnThisSession || !last.Lose() || last.LevelUid != _levelUid ||
        streak % UseBoostModalShowAfterLosses != 0 || streak == _lastUseBoostLoseStreakShow || streak == 0) {
        return "";
    }
    std::vector<std::string> open;
    for (const auto& uid : _boosterUids) {
        // A single equipped booster is enough to suggest nothing.
        if (Things().IsEquippedAutoBooster(uid)) return "";
        if (_look.Of(uid, true).ItsState != State::Locked) open.push_back(uid);
    }
    if (open.empty()) return "";
    // Noted only when there is something to suggest: a streak with all boosters locked is not used
    // up.
    _lastUseBoostLoseStreakShow = streak;
    return open[size_t(base::Random::Shared().Range(0, int(open.size())))];
}

void StartLevelController::OnBooster(const BoosterViewData& booster) {
    if (booster.ItsState == State::Locked) {
        AudioProxy::PlaySound("GenericLockedButtonTap");
        View().ExplainLock(booster.Uid, _look.LockedText(booster.Uid, _levelUid));
    } else if (booster.ItsState == State::Empty) {
        AudioProxy::PlaySound("EnablingPowerup");
        // The uid is copied because `booster` is only a reference, and the purchase goes on after
        // this handler has returned.
        Detour([this, uid = booster.Uid] { return PurchaseBooster(uid); });
    } else if (booster.ItsState == State::NonEmpty) {
        AudioProxy::PlaySound(booster.IsChosen ? "GenericButtonTap" : "EnablingPowerup");
        booster.IsChosen ? Things().UnequipAutoBooster(booster.Uid) : Things().EquipAutoBooster(booster.Uid);
        RefreshBoosters();
        // Packing the last free booster leaves nothing for a video to give, and unpacking one may
        // bring the button back.
        View().ShowVideoButton(!VideoPlacement().empty());
    }
}

base::Async<> StartLevelController::PurchaseBooster(std::string uid) {
    auto offer = OfferBooster(*_services, {uid, _level->PaletteStage(), "level_start"});
    const bool isBought = co_await offer;
    // Done before Detour reopens the window, so the new booster appears there as chosen.
    if (isBought) Things().EquipAutoBooster(uid);
}

// --- A booster for a video ---

// Empty if none can be had now, or all are packed already.
std::string StartLevelController::VideoPlacement() const {
    const auto isPacked = [this](auto& uid) { return Things().IsEquippedAutoBooster(uid); };
    // all_of is true for an empty list, so without the first test a level that has no boosters
    // would count as fully packed.
    if (!_boosterUids.empty() && std::ranges::all_of(_boosterUids, isPacked)) return "";
    const auto videos = _services->Find<IRewardedVideos>();
    if (!videos || !_services->Find<IStartLevelAdReward>()) return "";
    if (videos->IsAdAvailable("level_booster", false)) return "level_booster";
    return videos->IsAdAvailable("level_booster_alternative") ? "level_booster_alternative" : "";
}

base::Async<> StartLevelController::WatchVideo() {
    const std::string placement = VideoPlacement();
    // The order matters: without a placement the flag is not set, and nothing would clear it. A
    // second tap while a video runs stops here.
    if (placement.empty() || std::exchange(_isWatching, true)) co_return;
    // What is needed after the video is copied now, since the window and its level may have
    // changed by then.
    const base::Ref services = _services;
    const Stage stage = _level->Stage();
    auto video = services->Resolve<IRewardedVideos>()->TryToPlayVideoAd(placement);
    const bool isWatched = co_await video;
    _isWatching = false;
    if (!isWatched || !services) co_return;
    // The film counts, so it also pays if this window has been swept away meanwhile.
    if (!IsVisible()) co_return void(services->Resolve<IStartLevelAdReward>()->ShowAdReward(stage));
    Detour([this] { return ShowAdReward(); });
}

base::Async<> StartLevelController::ShowAdReward() {
    auto reward = _services->Resolve<IStartLevelAdReward>()->ShowAdReward(_level->Stage());
    // Read by Detour when this returns: if true it plays at once instead of showing the window
    // again.
    _playsOnReturn = co_await reward;
}

// --- Leaving it ---

// This window steps back, and comes again when the player returns.
base::Async<> StartLevelController::Detour(std::function<base::Async<>()> way) {
    const bool wasInvited = IsInvitationOpen();
    // Taken out before Hide, because OnPostHide would call it and the opener would think that the
    // player had left.
    const auto exit = std::exchange(_exitCallback, nullptr);  // this is no answer yet
    Hide();
    const ScreenStay stay(*_services);
    auto detour = Follow(std::move(way));
    co_await detour;
    // Reset before the next check, so a wish to play does not linger until a later detour.
    const bool plays = std::exchange(_playsOnReturn, false);
    // If the player has gone elsewhere the window does not return, and the exit set aside is not
    // called.
    if (!stay.IsUndisturbed()) co_return;
    // Back in place before all three ways on: Play may need another detour for lives, Leave calls
    // it, and the reopened window owes it again.
    _exitCallback = exit;
    if (plays) co_return Play();
    // The event that the window invited to has ended or changed meanwhile, so it counts as left
    // and is not shown again.
    if (wasInvited && !IsInvitationOpen()) co_return Leave();
    ModalsBuilder->Open<StartLevelController>({}, {.mode = ShowMode::Delayed, .type = Type()});
}

base::Async<> StartLevelController::WaitForLives() {
    auto visit =
        ShowNoMoreLives(*_services, {.sourceLevelUid = _levelUid, .reopensLevelStart = false, .isImmediate = true});
    co_await visit;
}

void StartLevelController::Play() {
    AudioProxy::PlaySound("LevelGOButtonTap");
    // Comes before the exit is dropped: without lives nothing is answered yet, and Detour must
    // still find the callback.
    if (!_livesManager->CanPlayLevel()) return void(Detour([this] { return WaitForLives(); }));
    _exitCallback = nullptr;  // this is the answer
    // Only a level never played before counts as a step of the funnel; retries and replays do not.
    if (_level && _level->State->Stage < 1 && _level->GetNumPlayed() == 0) {
        LogFunnelStepOnce(*_playerManager->Player(),
                          FunnelEvent::FunnelEventWithLevel(_level->Config->Name, _levelUid));
        VantorFunnelEvent::StartLevelPlayButton(_levelUid);
    }
    Hide();
    _isRetry ? void(TryAgain()) : StartLevel(_levelUid);
}

// The board is there already. But whoever has gone on on another device begins behind a curtain, as from a map.
base::Async<> StartLevelController::TryAgain() {
    // Copied before the wait, during which the window may be set up for another level.
    const auto retry = _retryCallback;
    const std::string levelUid = _levelUid;
    const ScreenStay stay(*_services);
    const auto asking = _services->Resolve<IPlayerUpdater>()->HasNewerPlayer();
    const bool isOutdated = co_await asking;
    // If the player has left the screen while the question was out, neither way to begin is taken.
    if (!stay.Lasts()) co_return;
    isOutdated ? StartLevel(levelUid) : retry();
}

HudMapEvent StartLevelController::MapEvent() const {
    // Without an event this is an empty one, so callers can compare its uid without a test.
    return CurrentMapEvent(*_services, ScreensManager->TargetScreen()).value_or(HudMapEvent());
}

// Another event may have the same map next.
bool StartLevelController::IsInvitationOpen() const {
    const HudMapEvent event = MapEvent();
    return event.takesScore && event.uid == _mapEventUid;
}

void StartLevelController::OnPostHide() {
    InvitingModalsController::OnPostHide();
    // Closing counts as leaving unless Play or Detour has emptied the callback first.
    Leave();
}

void StartLevelController::Leave() {
    // Emptied before the call, so the exit runs once even if it closes or opens this window again.
    if (const auto exit = std::exchange(_exitCallback, nullptr)) exit();
}

}  // namespace Zelk
