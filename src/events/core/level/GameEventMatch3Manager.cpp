#include "events/core/level/GameEventMatch3Manager.h"

#include "base/Random.h"
#include "core/text/TextUtility.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/GameEventResourceManager.h"
#include "level/GameController.h"
#include "level/Level.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "match3/view/looks/TileResourceSelector.h"

namespace Zelk {

static void JoinLevelWithEvents(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers) {
    const auto events = context.Find<GameEventManager>();
    if (!events) return;
    for (const auto& maker : base::Registry<GameEventHookMaker>::All()) {
        const GameEventBase* served = events->GetHighestPriorityEvent([&](const GameEventBase& event) {
            return event.GameplayType() == maker.entry.type && event.IsActive() && event.CanShowInScreen(screen);
        });
        if (!served) continue;
        const auto hook = maker.entry.make();
        hook->Serve(*events, *served);
        managers.AddManager(hook);
    }
}
LEVEL_HOOK("game events", JoinLevelWithEvents);

static std::string GetDoubleEventCurrencyUid(GameEventGameplayType type) {
    if (type == GameEventGameplayType::Competition) return "double_competition_event_currency";
    return IsPopupCity(type) ? "double_popup_city_event_currency" : "";
}

void GameEventMatch3Manager::Serve(GameEventManager& manager, const GameEventBase& event) {
    _manager = &manager;
    _eventUid = event.Uid();
    _gameplayType = event.GameplayType();
}

GameEventBase* GameEventMatch3Manager::FindEvent() const {
    auto* event = _manager && _canLabelsBeGathered ? _manager->FindGameEventByUid(_eventUid) : nullptr;
    return event && event->IsLaunched() ? event : nullptr;
}

void GameEventMatch3Manager::Init(IContext& level) {
    level.Resolve<GameController>()->TurnPlayed.Add(
        this, [this](const GameSimulation& record) { AddGameEventScore(ScoreOf(record.Destroyed)); });
}

void GameEventMatch3Manager::Setup(BoardSetup& board) {
    Clear();
    _isStartedLevelPlay = false;
    _lastCollectedScores = 0;
    _reskinnedKind = TileKinds::None;
    const auto counters = _manager->GetMatch3DataFor(board.level.LevelUid());
    const int* planned = counters.Find(_eventUid);
    _canLabelsBeGathered = planned && _manager->CanLabelsBeGatheredAtLevel(board.level.LevelUid());
    _canLabelsBeGathered = FindEvent() && CanGatherOn(board.level);
    const GameEventBase* event = FindEvent();
    if (!event) return;
    if (event->Streak().IsActive()) _scoreMult = StreakMultiplier(*event);
    // A win may move the event on to another picture.
    const std::string spriteKey = event->GetScoreIconSpriteNameForCurrentMilestone();
    _scoreSprite = _manager->Resources().GetSprite(_eventUid, spriteKey).Name();
    SetupBoard(board, *planned);
}

void GameEventMatch3Manager::ChooseReskin(BoardSetup& board) {
    const auto settings = _manager->Resources().GetSettings(_eventUid);
    if (!settings || board.level.Stage() > Stage::Best) return;
    std::vector<TileKindSpritePair> free = settings->normalTileReskin;
    std::erase_if(free, [&](const TileKindSpritePair& skin) {
        return !board.level.DoesUseTileKind(skin.tileKind) ||
               board.params.KindsCollectedByEvents.Contains(skin.tileKind);
    });
    // Where there is a choice, the goals look as they did in the level's window.
    const auto isGoal = [&](const TileKindSpritePair& skin) {
        return board.level.Goals.DoesGoalExist(ToGoalType(skin.tileKind));
    };
    if (settings->normalTileReskin.size() > 1 && !std::ranges::all_of(free, isGoal)) std::erase_if(free, isGoal);
    if (free.empty()) return;
    const TileKindSpritePair& chosen = free[base::Random::Shared().Range(0, int(free.size()))];
    Reskin(board, chosen.tileKind, chosen.sprite);
}

void GameEventMatch3Manager::Reskin(BoardSetup& board, TileKinds kind, const std::string& spriteKey) {
    _reskinnedKind = kind;
    board.params.KindsCollectedByEvents.AddOnce(kind);
    const auto sprite = _manager->Resources().GetSprite(_eventUid, spriteKey);
    if (sprite) board.resources.Reskins[kind] = sprite.Name();
}

void GameEventMatch3Manager::CollectPowerUps(BoardSetup& board, std::initializer_list<TileSpeciality> powerUps) const {
    for (const TileSpeciality powerUp : powerUps) {
        board.params.PowerUpsCollectedByEvents.AddOnce(powerUp);
        board.resources.EventPowerUps.emplace_back(powerUp, _scoreSprite);
    }
}

void GameEventMatch3Manager::AddGameEventScore(int score) {
    if (Counts()) _collected += score;
}

bool GameEventMatch3Manager::Counts() const {
    const GameEventBase* event = FindEvent();
    return event && event->TakesScore();
}

void GameEventMatch3Manager::ProcessOnFirstMove() {
    _isStartedLevelPlay = true;
    if (const auto* event = FindEvent()) event->Streak().IncrementFailedAttempt();
}

static OutOfMovesContentTypes LossTypeOf(GameEventGameplayType type) {
    if (type == GameEventGameplayType::Collection) return OutOfMovesContentTypes::CollectionEvent;
    if (type == GameEventGameplayType::Completion) return OutOfMovesContentTypes::CompletionEvent;
    if (type == GameEventGameplayType::Competition) return OutOfMovesContentTypes::CompetitionEvent;
    return OutOfMovesContentTypes::SideMapEvent;
}

void GameEventMatch3Manager::AddLosses(std::vector<LevelLoss>& losses) const {
    if (!Counts()) return;
    const auto type = LossTypeOf(_gameplayType);
    if (const int points = PointsAtStake(); points > 0)
        losses.push_back({type, _scoreSprite, ToCurrency(points), _eventUid, "OOM_LOSE_ALL_EVENT_REWARDS"});
    if (_scoreMult > 1) losses.push_back(LevelLoss::Streak(type, StreakSprite(), _scoreMult, _eventUid));
}

void GameEventMatch3Manager::ProcessOnLevelWin() {
    if (const auto* event = FindEvent()) {
        if (_isStartedLevelPlay) event->Streak().DecrementFailedAttempt();
        SubmitScore(CollectedScores(), false);
    }
    Clear();
}

void GameEventMatch3Manager::ProcessOnExit(bool wasStarted) {
    if (const auto* event = FindEvent(); event && wasStarted) event->Streak().TakeBackAttempt();
    Clear();
}

void GameEventMatch3Manager::SubmitScore(int score, bool append) {
    const bool counts = Counts();
    _lastCollectedScores = (append ? _lastCollectedScores : 0) + (counts ? score : 0);
    if (counts) FindEvent()->AddScore(score, append);
}

std::optional<EventWinScore> GameEventMatch3Manager::WinScore() const {
    const GameEventBase* event = FindEvent();
    const bool counts = Counts();  // no longer, if this win has completed it or its time is up
    if (!event || (!counts && _lastCollectedScores < 1)) return {};
    return EventWinScore{_scoreSprite, _lastCollectedScores, event->ShowCurrencyOnLevelSuccessPlayNextButton(),
                         counts ? GetDoubleEventCurrencyUid(_gameplayType) : ""};
}

void GameEventMatch3Manager::Report(LevelEventsReport& report) const {
    const GameEventBase* event = FindEvent();
    if (!event) return;
    report.multipliers.Set(_eventUid, event->Streak().IsActive() ? event->Streak().Multiplier(_isStartedLevelPlay) : 0);
    report.scores[_gameplayType] = std::max(CollectedScores(), _lastCollectedScores);
}

void GameEventMatch3Manager::Clear() {
    _scoreMult = 1;
    _collected = 0;
}

}  // namespace Zelk
