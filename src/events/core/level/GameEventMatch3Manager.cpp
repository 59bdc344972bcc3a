/*
 * Joins running events to a level: it dresses tiles, counts points during play, and settles score
 * and win streak at the end. JoinLevelWithEvents makes at most one hook for each registered maker,
 * for the foremost fitting event. Dress comes before Setup, which relies on the tile kind chosen
 * there. The first move puts the streak aside, and a win or an exit restores it; without either it
 * stays broken. The hook keeps the event's uid, not a pointer, and finds the event again at each
 * step, so one that vanishes stops counting.
 */
#include "events/core/level/GameEventMatch3Manager.h"

#include "base/Random.h"
#include "core/text/StringHash.h"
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
    // Also null where the level may not gather for the event, so a check of the result covers that
    // too.
    auto* event = _manager && _canLabelsBeGathered ? _manager->FindGameEventByUid(_eventUid) : nullptr;
    return event && event->IsLaunched() ? event : nullptr;
}

void GameEventMatch3Manager::Init(IContext& level) {
    level.Resolve<GameController>()->TurnPlayed.Add(
        this, [this](const GameSimulation& record) { AddGameEventScore(ScoreOf(record.Destroyed)); });
}

int GameEventMatch3Manager::PrepareFor(const Level& level) {
    const auto counters = _manager->GetMatch3DataFor(level.LevelUid());
    const int* planned = counters.Find(_eventUid);
    // Two steps: FindEvent sees nothing while the flag is false, so the plan sets it first, and
    // then CanGatherOn can refuse the level.
    _canLabelsBeGathered = planned && _manager->CanLabelsBeGatheredAtLevel(level.LevelUid());
    _canLabelsBeGathered = FindEvent() && CanGatherOn(level);
    return planned ? *planned : 0;
}

void GameEventMatch3Manager::Dress(const Level& level, TileResourceSelector& looks) {
    // The planned score is drawn anew for the board, and to look on changes no luck.
    const base::Random untouched = base::Random::Shared();
    PrepareFor(level);
    base::Random::Shared() = untouched;
    const auto skin = FindEvent() ? ChooseSkin(level, looks) : std::nullopt;
    _reskinnedKind = skin ? skin->tileKind : TileKinds::None;
    if (!skin) return;
    if (const auto sprite = _manager->Resources().GetSprite(_eventUid, skin->sprite))
        looks.Reskins[skin->tileKind] = sprite.Name();
}

void GameEventMatch3Manager::Setup(BoardSetup& board) {
    Clear();
    _isStartedLevelPlay = false;
    _lastCollectedScores = 0;
    const int plannedScore = PrepareFor(board.level);
    const GameEventBase* event = FindEvent();
    if (!event) return;
    // Taken before the first move sets the saved streak to 0, and kept until Clear.
    _scoreMult = StreakMultiplier(*event);
    // A win may move the event on to another picture.
    const std::string spriteKey = event->GetScoreIconSpriteNameForCurrentMilestone();
    _scoreSprite = _manager->Resources().GetSprite(_eventUid, spriteKey).Name();
    if (_reskinnedKind != TileKinds::None) board.params.KindsCollectedByEvents.AddOnce(_reskinnedKind);
    SetupBoard(board, plannedScore);
}

std::optional<TileKindSpritePair> GameEventMatch3Manager::ChooseSkin(const Level& level,
                                                                     const TileResourceSelector& looks) const {
    const auto settings = _manager->Resources().GetSettings(_eventUid);
    if (!settings || level.Stage() > Stage::Best) return std::nullopt;
    std::vector<TileKindSpritePair> free = settings->normalTileReskin;
    // Drops kinds this level does not use and kinds that already have a skin, so that one event
    // does not overwrite another's.
    std::erase_if(free, [&](const TileKindSpritePair& skin) {
        return !level.DoesUseTileKind(skin.tileKind) || looks.Reskins.contains(skin.tileKind);
    });
    if (free.empty()) return std::nullopt;
    // The same level and the same free skins give the same choice: a hash of 10 with 4 skins takes
    // index 2.
    return free[uint32_t(StringHash(level.LevelUid())) % free.size()];
}

// Needs the sprite that Setup has fetched. A power-up is listed once for all events, but each
// event adds its own sprite for it.
void GameEventMatch3Manager::CollectPowerUps(BoardSetup& board, std::initializer_list<TileSpeciality> powerUps) const {
    for (const TileSpeciality powerUp : powerUps) {
        board.params.PowerUpsCollectedByEvents.AddOnce(powerUp);
        board.resources.EventPowerUps.emplace_back(powerUp, _scoreSprite);
    }
}

void GameEventMatch3Manager::AddGameEventScore(int score) {
    // Asked each time, so points stop as soon as the event takes no more score.
    if (Counts()) _collected += score;
}

bool GameEventMatch3Manager::Counts() const {
    const GameEventBase* event = FindEvent();
    return event && event->TakesScore();
}

void GameEventMatch3Manager::ProcessOnFirstMove() {
    _isStartedLevelPlay = true;
    // With a streak of 3, this caches 3, sets the streak to 0 and counts a failed attempt. A win
    // then makes both 4, an exit gives back 3, and closing the game leaves 0.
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
        // Without a first move nothing was put aside, so there is nothing to restore.
        if (_isStartedLevelPlay) event->Streak().DecrementFailedAttempt();
        SubmitScore(CollectedScores(), false);
    }
    // Comes after SubmitScore, since it empties the running count; the last score stays for
    // WinScore and Report.
    Clear();
}

void GameEventMatch3Manager::ProcessOnExit(bool wasStarted) {
    if (const auto* event = FindEvent(); event && wasStarted) event->Streak().TakeBackAttempt();
    Clear();
}

void GameEventMatch3Manager::SubmitScore(int score, bool append) {
    // Read once before AddScore, which may complete the event. With 10 submitted, appending 5
    // gives 15, while a new submission of 5 gives 5.
    const bool counts = Counts();
    _lastCollectedScores = (append ? _lastCollectedScores : 0) + (counts ? score : 0);
    if (counts) FindEvent()->AddScore(score, append);
}

std::optional<EventWinScore> GameEventMatch3Manager::WinScore() const {
    const GameEventBase* event = FindEvent();
    const bool counts = Counts();  // no longer, if this win has completed it or its time is up
    // An event completed by this win still shows its points, but with an empty doubling currency.
    if (!event || (!counts && _lastCollectedScores < 1)) return {};
    return EventWinScore{_scoreSprite, _lastCollectedScores, event->ShowCurrencyOnLevelSuccessPlayNextButton(),
                         counts ? GetDoubleEventCurrencyUid(_gameplayType) : ""};
}

void GameEventMatch3Manager::Report(LevelEventsReport& report) const {
    const GameEventBase* event = FindEvent();
    if (!event) return;
    // After the first move the streak itself is 0 until a win, so the cached one is read. A
    // reported 0 means that no streak is active.
    report.multipliers.Set(_eventUid, event->Streak().IsActive() ? event->Streak().Multiplier(_isStartedLevelPlay) : 0);
    // Setup zeroes the last score and Clear the running count, so the larger serves both during
    // play and after a win.
    report.scores[_gameplayType] = std::max(CollectedScores(), _lastCollectedScores);
}

void GameEventMatch3Manager::Clear() {
    _scoreMult = 1;
    _collected = 0;
}

}  // namespace Zelk
