/*
 * Gathers an attempt into two stores: _played with the counts for the final event, and _replay
 * with the actions in their order. LevelStarted clears both, sends the start event and opens a
 * funnel that holds the replay as text. The Register methods and the message listeners then add to
 * one store or the other, and StoreReplay puts the newer text in the funnel as actions are
 * recorded. ReportLevelEnded fills in the rest of _played, logs it and closes the funnel.
 * InitializeByContext has to run before all of this, as it finds the services used here.
 */
#include "level/reports/LevelAnalyticsReporter.h"

#include "core/analytics/metrics/LoadingTimeMetricsManager.h"
#include "core/log/BDebug.h"
#include "match3/rules/TileMapper.h"
#include "player/ILivesManager.h"
#include "player/IapPurchasedEvent.h"
#include "player/Inventory.h"
#include "player/Player.h"
#include "services/device/RedordingManager.h"

namespace Zelk {

namespace {

std::string EventList(const LevelEventsReport& events) {
    std::string list;
    for (const auto& event : events.multipliers) list += (list.empty() ? "" : ",") + event.key;
    return list;
}

// All ways to lose are 0; the others have the numbers of their outcomes.
int LevelResultOf(LevelOutcome outcome) {
    using enum LevelOutcome;
    return outcome == Win || outcome == Exit || outcome == ExitWithoutPlaying ? int(outcome) : 0;
}

// The code is the booster's place in the table: "bomb" gives 3, and an empty name 0. New names
// belong at the end, or the codes after them shift. An unknown name is logged and counts as 0,
// like no bonus.
int AdBonusCode(const std::string& booster) {
    static constexpr std::string_view codes[] = {"", "extra_move", "linecrush", "bomb", "lightningstrike"};
    const auto found = std::ranges::find(codes, booster);
    if (found != std::end(codes)) return int(found - codes);
    BDebug::LogError(LogCat::Match3, "Unhandled ad bonus: {}", booster);
    return 0;
}

// Takes the amount of the first entry and ignores its name and any further entries; an empty price
// costs 0.
int CoinsOf(const ILevelAnalyticsReporter::Price& price) { return price.empty() ? 0 : int(price.front().second); }

AnalyticsParameters RecordingProperties(const LevelPlayed& played, int streak) {
    return {{"level_uid", played.levelUid},
            {"difficulty", played.difficulty},
            {"number_times_played", played.numPlayed},
            {"version", played.levelVersion},
            {"layout_version", played.assetVersion},
            {"winstreak", streak}};
}

}  // namespace

void LevelAnalyticsReporter::InitializeByContext(IContext& context) {
    _context = &context;
    _game = context.Resolve<GameController>();
    _events = context.Resolve<GameEventMatch3ManagersCollection>();
    _playerManager = context.Resolve<IPlayerManager>();
    _messages = context.Resolve<MessageDispatcher>();
    _funnels = context.Resolve<FunnelTracker>();
    _messages->AddListener(this, &LevelAnalyticsReporter::OnSuperBoost);
    _messages->AddListener(this, &LevelAnalyticsReporter::OnSpin);
    _messages->AddListener<IapPurchasedEvent>(this,
                                              [this](const auto& iap) { _played.totalUsdSpent += iap.TotalUsdPrice; });
    _messages->AddListener<MovesWonEvent>(this,
                                          [this](const auto& won) { _played.movesWonFromWheelSpins += won.moves; });
}

// A level that is closed in good order has not crashed, whether it has ended or not.
void LevelAnalyticsReporter::ReleaseByContext(IContext&) {
    // The test of _messages covers a release without an initialization before it. Unsubscribing
    // matters because the listeners hold this object's address.
    if (_messages) _messages->Unsubscribe(this);
    EndReplay();
}

// --- The start ---

void LevelAnalyticsReporter::LevelStarted(const Level& level, const std::string& activeGameEvent) {
    _stuckReported = false;
    // Also drops what the listeners have added since the last attempt, such as a purchase made
    // between two levels.
    _played = {};
    _played.levelUid = level.LevelUid();
    _played.levelNum = level.GetNum();
    _played.city = level.LocationUid();
    _played.levelVersion = level.Config->Hash;
    _played.assetVersion = level.File.AssetHash;
    _played.difficulty = int(level.Stage()) + 1;
    _played.numPlayed = level.GetNumPlayed() + 1;  // with this time
    _played.initialMoves = level.TurnsLimit;
    // Comes after the fields above because ReportStart reads the uid, city, difficulty, count and
    // versions from _played.
    ReportStart(level);
    RedordingManager::SendLevelStartedEvent(level.LevelUid(), RecordingProperties(_played, PlayerStreak()));
    StartReplay(level, activeGameEvent);
}

void LevelAnalyticsReporter::ReportStart(const Level& level) const {
    using enum GameEventGameplayType;
    const LevelEventsReport events = _events->Report();
    const auto scoreOf = [&](GameEventGameplayType type) {
        return events.scores.contains(type) ? events.scores.at(type) : 0;
    };
    const auto& stats = *_playerManager->Player()->PlayerDO().Stats;
    Analytics::LogEvent(
        LevelStartedEvent({{"level_uid", _played.levelUid},
                           {"level_num", level.GetNum()},
                           {"city", _played.city},
                           {"difficulty", _played.difficulty},
                           {"event_list", EventList(events)},
                           {"event_score_multiplier", events.multipliers.ToJson()},
                           {"number_times_played", _played.numPlayed},
                           {"completion_event_score", scoreOf(Completion)},
                           {"competition_event_score", scoreOf(Competition)},
                           {"collection_event_score", scoreOf(Collection)},
                           {"sidemap_event_score", scoreOf(SideMap)},
                           {"end_of_content_event_score", scoreOf(EndOfContent)},
                           {"race_event_score", events.raceScore},
                           {"version", _played.levelVersion},
                           {"layout_version", _played.assetVersion},
                           {"winstreak", PlayerStreak()},
                           {"ruvedus_perks", events.butlerInitialStreak},
                           {"ruvedus_perks_win_streak", stats.ButlerWinStreak},
                           {"ruvedus_perks_longest_win_streak", stats.ButlerLongestWinStreak},
                           {"duration", _context->Resolve<LoadingTimeMetricsManager>()->GetLevelLoadingDuration()}}));
}

// One number for both streaks: 3 wins and no losses give 3, no wins and 2 losses give -2, and none
// of either gives 0. With equal counts the losses are taken.
int LevelAnalyticsReporter::PlayerStreak() const {
    const auto& stats = *_playerManager->Player()->PlayerDO().Stats;
    return stats.CurrentWinStreak > stats.GlobalLossStreak ? stats.CurrentWinStreak : -stats.GlobalLossStreak;
}

// Whole seconds since StartReplay set the start time, rounded down: 12.9 seconds give 12.
int LevelAnalyticsReporter::SecondsPlayed() const {
    return int(std::chrono::floor<std::chrono::seconds>(base::Clock::Now() - _replay.StartLevelUtc).count());
}

// --- The replay ---

void LevelAnalyticsReporter::StartReplay(const Level& level, const std::string& activeGameEvent) {
    // Closes the funnel of an attempt that was not reported as ended, before its replay is
    // cleared.
    EndReplay();
    _replay = {};
    _replay.RandomSeed = _game->Player().Level().random.Seed();
    _replay.LevelUId = level.LevelUid();
    _replay.LevelStage = int(level.Stage());
    _replay.ConfigHash = _context->Resolve<IConfig>()->GetHash<ProgressionLevelConfig>();
    _replay.LevelHash = level.File.AssetHash;
    _replay.StartLevelUtc = base::Clock::Now();
    _replay.GameEvent = activeGameEvent;
    _replay.GetOnAimToWinSkillModifier = _playerManager->GetOnAimToWinSkillModifier();
    _replay.GetOnAimToLoseSkillModifier = _playerManager->GetOnAimToLoseSkillModifier();
    _replay.AimAtWinningLevel = _game->Assist().OriginalAimAtWinningLevel();
    _replay.InitialSuperDiscoBall = _game->Player().Params().Settings->SuperDiscoBall;
    _isPlaying = true;
    // The fields above must be set by now, since this text is what remains if the game crashes
    // before the first recorded action.
    _funnels->StartFunnel(Funnel::Match3Level, GetReplayData());
}

// An attempt too long for the format must still be played to its end.
std::string LevelAnalyticsReporter::GetReplayData() const {
    try {
        // Only BadData is caught. The caller then gets an empty text, which StoreReplay puts in
        // the funnel in place of the earlier one.
        return _replay.GetReplayDataAsString();
    } catch (const base::BadData& error) {
        base::LogWarning("{}", error.what());
        return "";
    }
}

void LevelAnalyticsReporter::Record(ReplayLevelSystem::Record record) {
    _replay.Records.push_back(std::move(record));
    StoreReplay();
}

// Writes the whole replay anew, not just the latest record, so a call costs more as the attempt
// grows longer.
void LevelAnalyticsReporter::StoreReplay() const { _funnels->ReplaceFunnel(Funnel::Match3Level, GetReplayData()); }

void LevelAnalyticsReporter::EndReplay() {
    // The flag is cleared as it is read, so a second call does nothing: ReleaseByContext may
    // follow ReportLevelEnded without ending the funnel twice.
    if (std::exchange(_isPlaying, false) && _funnels) _funnels->EndFunnel(Funnel::Match3Level);
}

// --- What happens ---

void LevelAnalyticsReporter::RegisterPlayerMove(const RandomState& random, const PlayerInput& input) {
    _replay.RegisterPlayerMove(random, input);
    StoreReplay();
}

void LevelAnalyticsReporter::RegisterItemDestroyedOn(const Tile& tile) {
    _played.simpleTilesDestroyed += TileMapper::IsSimple(tile);
    _played.powerUpsUsed += tile.IsBoost();
}

void LevelAnalyticsReporter::BoostUsed(const std::string& booster) {
    const AnalyticsValue* before = _played.boostersUsed.Find(booster);
    // The first use has no entry yet and stores 1. Both branches have the type int64_t, so
    // As<int64_t> can read the number back next time. Using "bomb" twice and "linecrush" once
    // leaves 2 and 1 here, and 3 in countBoostersUsed.
    _played.boostersUsed.Set(booster, before ? *before->As<int64_t>() + 1 : 1);
    _played.countBoostersUsed++;
}

void LevelAnalyticsReporter::RegisterAppliedAutoBoosters(const std::vector<AutoBoostInstance>& boosters) {
    for (const auto& booster : boosters) {
        _replay.RegisterAppliedAutoBooster(booster.Name, booster.CellPos, booster.IsHorizontal == false);
    }
}

void LevelAnalyticsReporter::MovesBought(const Price& price) {
    _played.movesBoughtCount++;
    _played.coinsSpent += CoinsOf(price);
}

void LevelAnalyticsReporter::RegisterMovesAdded(const RandomState& random, int moves) {
    Record({.PlayerAction = PlayerAction::AddedMoves, .RandomState = random, .AddedMoves = moves});
}

void LevelAnalyticsReporter::RegisterSuperDiscoBallValueUpdate(const RandomState& random, float value) {
    Record({.PlayerAction = PlayerAction::SuperDiscoBall, .RandomState = random, .SuperDiscoBall = value});
}

void LevelAnalyticsReporter::OnSuperBoost(const SuperBoostInvokedEvent& boost) {
    // A boost without a target on the grid is left out of both the count and the replay.
    if (boost.target == Coords::OutOfGrid) return;
    _played.countSuperBoosts++;
    Record({PlayerAction::SuperBoost, boost.random, {boost.target}});
}

void LevelAnalyticsReporter::OnSpin(const GachaSpinPurchasedEvent& spin) {
    if (!spin.isPaid) return;
    _played.numberOfTimesWheelSpinsBought++;
    _played.coinsSpent += CoinsOf(spin.price);
}

void LevelAnalyticsReporter::ReportStuckEvent(const Level& level, const std::string& details) {
    // The flag lets one stuck event through for each attempt; LevelStarted clears it.
    if (!std::exchange(_stuckReported, true))
        Analytics::LogEvent(LevelStuckEvent(level.LevelUid(), details, GetReplayData()));
}

// --- The end ---

// Out of moves, it is the goal that was furthest away.
std::string LevelAnalyticsReporter::LossReason(LevelOutcome outcome) const {
    // These two come first because LevelResultOf gives 0 for them too, and they would otherwise be
    // explained by a goal.
    if (outcome == LevelOutcome::TickingBombExpired) return "TickingBomb";
    if (outcome == LevelOutcome::ShuffleFailed) return "ShuffleFailed";
    const auto goals = _game->Goals().GetGoalProgressValues();
    if (LevelResultOf(outcome) != 0 || goals.IsEmpty()) return "None";
    // The goal with the lowest progress value is named: of 0.7 and 0.2 it is the one with 0.2.
    // With equal values the first one is taken. min needs at least one element, hence the test for
    // empty goals above.
    return base::ToText(std::ranges::min(goals, {}, &GoalsSystem::GoalProgress::Value).Goal);
}

void LevelAnalyticsReporter::ReportLevelEnded(const Level& level, const LevelEnd& end) {
    const auto lives = _context->Resolve<ILivesManager>();
    const LevelEventsReport events = _events->Report();
    _played.levelResult = LevelResultOf(end.Outcome);
    _played.lossReason = LossReason(end.Outcome);
    for (const auto& [goal, count] : end.Original) {
        _played.goals.push_back({base::ToText(goal), float(count), end.ProgressAchieved.GetValue(goal)});
    }
    _played.timeSpent = SecondsPlayed();
    _played.movesLeft = _game->RemainingMoves();
    _played.movesAllowed = level.TurnsLimit + _game->ExtraMovesAdded();
    _played.shuffleCount = end.ShuffleCount;
    _played.inventoryPowerUps = end.InventoryPowerUps;
    // Reads the bonus booster and empties it in the inventory at once, so that it is reported for
    // this level and not again for the next.
    _played.adBonus = AdBonusCode(std::exchange(_playerManager->Player()->Inventory().BonusBooster, {}));
    _played.livesRemaining = lives->NumberOfLives();
    _played.replayData = GetReplayData();
    _played.gameEvents = EventList(events);
    _played.gameEventsMultiplier = events.multipliers;
    _played.playerStreak = PlayerStreak();
    _played.butlerStreak = events.butlerInitialStreak;
    const bool aimedAtWin = _played.originalAimAtWinningLevel = _game->Assist().OriginalAimAtWinningLevel();
    _played.assistOnLossStreak = _game->Assist().AssistOnLossStreak();
    _played.skillModifier =
        aimedAtWin ? _playerManager->GetOnAimToWinSkillModifier() : _playerManager->GetOnAimToLoseSkillModifier();
    Analytics::LogEvent(LevelPlayedEvent(_played));

    // A single loss is not a streak: 1 sends nothing, 2 does. Leaving without having played is
    // passed over as well.
    if (end.Outcome != LevelOutcome::ExitWithoutPlaying && lives->LossStreak() > 1) {
        Analytics::LogEventIntoSpecificService(AnalyticsSink::LiveOps, LostLevelStreakEvent(lives->LossStreak()));
    }
    // The funnel closes after the event is logged, so a crash before that point still leaves the
    // replay behind.
    EndReplay();
    RedordingManager::SendLevelEndedEvent(level.LevelUid(), RecordingProperties(_played, PlayerStreak()));
}

}  // namespace Zelk
