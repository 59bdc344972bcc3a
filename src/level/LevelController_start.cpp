/*
 * Takes a level from the closed curtain to its first moves. OnShow finds the current level, builds
 * a context of services for it, hooks the handlers and prepares the board; once the transition is
 * over, RunGame reveals that board, plays the scenes and settles the boosters. PrepareLevel must
 * come before RunGame, which shows the extra moves handed to the game there. Entering costs no
 * life: that waits for OnFirstMove. RunGame and SettleBoosters remember their attempt's number and
 * ask after their waits whether it still holds, as the player may have left or started again
 * meanwhile.
 */
#include "config/tables/Map.h"
#include "core/analytics/CrashLoggerService.h"
#include "hud/dialogs/LevelNarrativeController.h"
#include "level/LevelController.h"
#include "level/Match3SpecialVoiceoversPlayer.h"
#include "level/SimulationSettingsTables.h"
#include "level/UnfinishedAttempt.h"
#include "level/reports/LevelAnalyticsReporter.h"
#include "match3/view/M3Settings.h"
#include "player/IEpisodes.h"
#include "player/InventoryIds.h"
#include "player/Player.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/FrameRateAdjuster.h"

// From the closed curtain to the first move.
namespace Zelk {

SCREEN(LevelScreen, LevelController);

void LevelController::OnContextInitialized() {
    _playerManager = Context->Resolve<IPlayerManager>();
    _livesManager = Context->Resolve<ILivesManager>();
    _boosterManager = Context->Resolve<IBoosterManager>();
    _walletManager = Context->Resolve<IWalletManager>();
    _profile = Context->Resolve<PlayerProfileLocal>();
    _loader = Context->Resolve<ILevelLoader>();
    _config = Context->Resolve<IConfig>();
    _messages = Context->Resolve<MessageDispatcher>();
    // One that is given during the attempt must not take the place of the player's own.
    _livesManager->LifeCountChangeEvent.Add(this, [this](bool isHidden) {
        // Hidden changes leave the flag alone. PrepareLevel clears it with the rest of _attempt,
        // and OnFirstMove sets it anew from the life count when a life is spent.
        if (!isHidden) _attempt.mayHaveMoreThanMaxLives = true;
    });
}

Inventory& LevelController::Things() const { return _playerManager->Player()->Inventory(); }

// --- The level's services ---

void LevelController::InitializeContext() {
    auto holder = std::make_shared<LevelHolder>();
    holder->level = _level;
    auto events = std::make_shared<GameEventMatch3ManagersCollection>();
    events->AddRegistered(*Context, ScreensManager->TargetScreen());

    // Services are added first, then registered together, and only then resolved. A new one
    // belongs above Register.
    _levelContext = std::make_unique<Match3LevelContext>(*Context);
    Match3LevelContext& context = *_levelContext;
    context.AddServiceToRegister<LevelHolder>(holder);
    context.Make<ILevelAnalyticsReporter, LevelAnalyticsReporter>();
    context.AddServiceToRegister<GameEventMatch3ManagersCollection>(events);
    View().AddServices(context);
    context.Make<ExtraBoostersHelper>();
    context.Make<SuperBoostSystem>();
    context.Make<Match3SpecialVoiceoversPlayer>();
    RegisterSpecificServices(context);
    context.Register();

    _reporter = context.Resolve<ILevelAnalyticsReporter>();
    _events = context.Resolve<GameEventMatch3ManagersCollection>();
    _extraBoosters = context.Resolve<ExtraBoostersHelper>();
    // The event managers get the context only now, when the services of the level can be resolved
    // from it. The message to the rest of the game follows once they are ready.
    _events->Tell(&IGameEventMatch3Manager::Init, context);
    _messages->TriggerEvent(LevelContextInitialized{&context});
}

void LevelController::ReleaseContext() {
    // Moving the pointer out leaves _levelContext null before the release begins, so a second
    // call, as from OnHide and then DisposeContext, does nothing.
    if (const auto context = std::move(_levelContext)) context->ReleaseContext();
}

void LevelController::DisposeContext() {
    ReleaseContext();
    ScreensController::DisposeContext();
}

// --- Coming and going ---

void LevelController::OnShow() {
    ScreensController::OnShow();
    // The cast gives null both when no level is set and when it is of another type. Either way the
    // throw comes before any handler is hooked.
    _level = std::dynamic_pointer_cast<Level>(_playerManager->CurrentLevel());
    if (!_level) throw base::BadCall("there is no level to play");
    ReleaseContext();
    InitializeContext();
    Game().Started.Add(this, &LevelController::OnFirstMove);
    Game().TurnPlayed.Add(this, &LevelController::OnTurnPlayed);
    Game().ResultPredicted.Add(this, &LevelController::OnResultKnown);
    Game().Ended.Add(this, &LevelController::OnLevelEnded);
    Game().Player().Events.Stuck.Add(this, &LevelController::OnStuck);
    View().MenuClicked.Add(this, &LevelController::OnControlMenuClicked);
    View().ExitMenu().LeaveClicked.Add(this, &LevelController::OnLeave);
    View().ExitMenu().CostOfLeaving = [self = base::Ref(this)] { return self->CostOfLeaving(); };
    View().SetMenuButtonInteractable(_level->LevelUid() != "special0");  // the very first one cannot be left
    _messages->AddListener(this, &LevelController::MoreMovesAddedHandler);
    _messages->AddListener(this, &LevelController::AutoBoostEquippedHandler);
    FrameRateAdjuster::AdjustFrameRateInMatch3();
    // Comes last, so that whatever the run raises finds its handlers in place.
    PrepareLevel(false);
}

// Another kind of level may have the same view next.
void LevelController::OnHide() {
    // There may be no context here, as when OnShow threw for want of a level. Then nothing was
    // hooked to the game or the view.
    if (_levelContext && GetView()) {
        // Closing the game before the first move is as free as leaving.
        if (!Game().IsStarted() && !_attempt.isLevelEnded)
            HandleInventoryOnLevelEnded(LevelOutcome::ExitWithoutPlaying);
        // Must stay below the check above, which still asks the game whether it was started.
        Game().Clear();
        Game().Started.RemoveAll(this);
        Game().TurnPlayed.RemoveAll(this);
        Game().ResultPredicted.RemoveAll(this);
        Game().Ended.RemoveAll(this);
        Game().Player().Events.Stuck.RemoveAll(this);
        View().MenuClicked.RemoveAll(this);
        View().ExitMenu().LeaveClicked.RemoveAll(this);
    }
    // From here on AutoBoostEquippedHandler ignores a booster that is applied late.
    _attempt.isLevelEnded = true;
    _messages->Unsubscribe(this);
    ReleaseContext();
    // Another level may have been chosen already, and that choice must not be wiped.
    if (_playerManager->CurrentLevel() == _level) _playerManager->SetCurrentLevel(nullptr);
    FrameRateAdjuster::AdjustFrameRateInGame();
    ScreensController::OnHide();
}

void LevelController::OnTransitionCompleted() {
    const auto location = _config->Get<LocationConfig>(_playerManager->CurrentLocationUid());
    const auto scenes = Context->Resolve<IEpisodicScenesManager>();
    // The location's own music goes first, then that of the current scene, then the common track.
    // An unknown location counts as one without music.
    std::string music = location ? location->LevelMusicId : "";
    if (music.empty()) music = scenes->ConfigOf(scenes->CurrentScene())->LevelMusicId;
    AudioProxy::PlayMusic(music.empty() ? "Match3Music" : music);
    RunGame(false);
}

// --- An attempt ---

static AssistedPlayer Assisted(const IPlayerManager& players) {
    const auto& record = players.Player()->PlayerDO();
    return {players.GetOnAimToWinSkillModifier(), players.GetOnAimToLoseSkillModifier(), record.AssistUidAfterIapLevels,
            record.WinRateAfterIapLevels, record.WinAfterIapLevels};
}

// Serves both the first try and a retry, so everything that belongs to one attempt has to be reset
// in here.
void LevelController::PrepareLevel(bool isRetry) {
    CrashLoggerService::Log(fmt::format("{} Level: {} config:{}", isRetry ? "Re-starting" : "Starting",
                                        _level->LevelUid(), _config->GetHash<ProgressionLevelConfig>()));
    _attempt = {};
    // All that the player owns are used up at once: with 3 in the inventory, 3 are spent and 3 are
    // handed to Run. They are taken before the first move.
    const int extraMoves = Things().GetItemCount(InventoryItems::ExtraMoveBooster);
    if (extraMoves > 0) Things().SpendItem(InventoryItems::ExtraMoveBooster, extraMoves);
    _extraBoosters->ResetOnRetry();
    Game().Run(*_level, _loader->Settings(), AttemptAssist(*_config, *_level, Assisted(*_playerManager)), extraMoves,
               [this](BoardSetup& board) {
                   // Set before the managers get the board, so their Setup sees the multiplier and
                   // has the last word on the parameters.
                   board.params.StageScoreMultiplier = GetScoreStageMult(*_config, _level->Stage());
                   _events->Tell(&IGameEventMatch3Manager::Setup, board);
               });
    _levelContext->Resolve<SuperBoostSystem>()->ResetOnRetry();
    _levelContext->Resolve<Match3SpecialVoiceoversPlayer>()->ResetOnRetry();
    View().Setup(*_level, *_levelContext, isRetry);
}

// The board is open as soon as all stands in its place.
base::Async<> LevelController::RunGame(bool isRetry) {
    // Kept from before the first wait, to be compared after each one.
    const int attempt = Game().AttemptNumber();
    _messages->TriggerEvent(LevelStarted{_level->LevelUid(), _level->State->Stage});
    _reporter->LevelStarted(*_level, _events->GetFirstActiveGameEventUid());
    _messages->TriggerEvent(BoardRevealStarted{});
    View().ShowTitle(_events->FirstAnswer(&IGameEventMatch3Manager::Title));
    co_await View().Reveal();
    // The story is told only before a first try at a level whose saved stage is 0. The saved stage
    // can differ from the one in play, which LevelHelper::PlayOnlyStage may dictate.
    if (IsStill(attempt) && !isRetry && _level->State->Stage == 0) {
        const auto narrative = Context->Resolve<LevelNarrativeController>();
        const auto story = narrative->Tell(_level->LevelUid(), NarrativeDialogsPlaces::LevelStartMatch3);
        co_await story;
    }
    // Catches an attempt that ended during the reveal as well as one that ended during the story.
    if (!IsStill(attempt)) co_return;
    auto scenes = _events->InTurn([isRetry](auto& manager) { return manager.BeforePlay(isRetry); });
    co_await scenes;
    if (!IsStill(attempt)) co_return;
    if (Game().ExtraMovesAdded() > 0) {
        AudioProxy::PlaySound("Match4");
        View().AnimateNewMoves(Game().ExtraMovesAdded());
    }
    std::vector<std::string> gifts;
    _events->ForEveryManager(
        [&](auto& manager) { std::ranges::move(manager.GiftBoosters(), std::back_inserter(gifts)); });
    // The player's own boosters are looked up only now, after the scenes, so the list is as fresh
    // as it can be.
    SettleBoosters(EquippedBoosters(), gifts);
}

// True while a turn is being played or at least one tile is travelling. SettleBoosters asks this
// each frame before it opens the board.
bool LevelController::IsBoosterInTheAir() const {
    const auto& tiles = Game().GetComponent<GridController>()->Tiles().GetAllTileViews();
    return Game().Player().IsPlaying() ||
           std::ranges::any_of(tiles, [](const TileView* tile) { return tile->Animator.IsTravelling(); });
}

// Gifts are settled before the player's own boosters. With both lists empty the initial delay is
// skipped, but the wait for a quiet board remains.
base::Async<> LevelController::SettleBoosters(std::vector<std::string> own, std::vector<std::string> gifts) {
    const int attempt = Game().AttemptNumber();
    Game().LockInput(true);
    if (!own.empty() || !gifts.empty()) co_await base::Seconds(M3Settings::Get().initialBoosterSpawnDelay);
    if (IsStill(attempt)) co_await _extraBoosters->SettleExtraBoosters(gifts, false);
    if (IsStill(attempt)) co_await _extraBoosters->SettleExtraBoosters(own, true);
    while (IsStill(attempt) && IsBoosterInTheAir()) co_await base::NextFrame();
    // A game that ended while the boosters settled stays locked. If the attempt is no longer the
    // current one, the lock is left as it is, since it now concerns another attempt.
    if (IsStill(attempt)) Game().LockInput(Game().GameEnded());
}

// One may still be marked from a level in which the game was closed, though it is spent.
std::vector<std::string> LevelController::EquippedBoosters() const {
    auto boosters = Things().EquippedAutoBoosters();
    // An endless booster stays in the list even if the inventory holds none of it.
    std::erase_if(boosters, [this](const std::string& booster) {
        return !Things().HasBooster(booster) && !_boosterManager->IsInfiniteBoosterActive(booster);
    });
    return boosters;
}

// While "shovel" is endless it is reported as "shovel_inf", so that free uses can be told from
// paid ones.
std::string LevelController::ReportedName(const std::string& booster) const {
    return _boosterManager->IsInfiniteBoosterActive(booster) ? booster + "_inf" : booster;
}

void LevelController::AutoBoostEquippedHandler(const EquippedAutoBoostAppliedEvent& applied) {
    const std::string& booster = applied.booster.Name;
    if (_attempt.isLevelEnded || booster.empty()) return;
    // Reported and remembered even when nothing is to be spent; the return below only spares the
    // cost.
    _reporter->RegisterAppliedAutoBoosters({applied.booster});
    _attempt.spentAutoBoostersAtStart.push_back(booster);
    if (!applied.spend) return;
    // An endless booster takes nothing from the inventory, so none is noted for the unfinished
    // attempt.
    if (!_boosterManager->IsInfiniteBoosterActive(booster))
        UnfinishedAttempt::NoteBooster(_playerManager->Player()->PlayerDO(), booster);
    _boosterManager->SpendEquippedAutoBoosters(booster);
    _messages->TriggerEvent(BoosterSpentEvent{ReportedName(booster), _level->LevelUid(), "prelevel"});
}

// From now on the attempt costs a life, unless it is won. And it counts: the more often a level was tried, the more
// moves are offered for the same price, so to come and go must not be enough.
void LevelController::OnFirstMove() {
    // Starting is counted here and not in PrepareLevel, so a level that was only looked at does
    // not count as played.
    _level->IncrementNumPlayed();
    // Whoever came in by endless lives that have just run out may have none.
    const bool costsLife = !_livesManager->IsInfiniteLivesActive() && _livesManager->NumberOfLives() > 0;
    const auto isOfEvent = [](const LevelLoss& loss) { return !loss.EventUid.empty(); };
    // The note is written before the life goes and before the managers handle the first move. It
    // uses the same costsLife as the spending below, so the two cannot disagree.
    UnfinishedAttempt::Note(_playerManager->Player()->PlayerDO(), _level->LevelUid(),
                            {.life = costsLife, .events = std::ranges::any_of(_events->Losses(), isOfEvent)});
    _events->Tell(&IGameEventMatch3Manager::ProcessOnFirstMove);
    if (costsLife) {
        // Must be read before the life is spent: with 6 lives and a maximum of 5 this is true,
        // while after the spending 5 > 5 would be false.
        _attempt.mayHaveMoreThanMaxLives = _livesManager->NumberOfLives() > _livesManager->MaxLives();
        _livesManager->SpendLife(true);
        _attempt.hasSpentLife = true;
    }
    _events->Tell(&IGameEventMatch3Manager::MakeScoresPenalizable);
    _messages->TriggerEvent(LevelPlayStateChanged{});
}

// The moves that were paid for last are in use.
void LevelController::OnTurnPlayed(const GameSimulation& turn) {
    // Using an item is not a move, so the noted payment stays until a turn of another kind is
    // played.
    if (turn.Input.Type == PlayerInputType::Item) return;
    if (UnfinishedAttempt::ForgetPayment(_playerManager->Player()->PlayerDO()))
        _messages->TriggerEvent(LevelPlayStateChanged{});
}

}  // namespace Zelk
