/*
 * Carries what happens in a level over to the joined races. Setup notes their uids, the first move
 * books the attempt, turns feed the rush, and winning or losing settles and submits the scores.
 * Uids are kept instead of objects, so that a race rebuilt during the level is found again through
 * the manager. Setup has to come first, as the later steps work on its list.
 */
#include "core/text/TextUtility.h"
#include "events/race/RaceEventManager.h"
#include "level/GameController.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "match3/rules/GameSimulation.h"
#include "match3/rules/turn/SimulationInputParams.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

// The part of all joined races in a level.
class SimpleRaceEventMatch3Manager : public base::Service, public IGameEventMatch3Manager {
public:
    explicit SimpleRaceEventMatch3Manager(base::Ref<RaceEventManager> races) : _manager(std::move(races)) {}

    int SortOrder() const override { return -300; }
    void Init(IContext& level) override;
    void Setup(BoardSetup& board) override;
    void ProcessOnFirstMove() override;
    void MakeScoresPenalizable() override;
    void AddLosses(std::vector<LevelLoss>& losses) const override;
    void RestorePenalizableScore() override;
    void ProcessOnLevelWin() override;
    void ProcessOnLevelLose() override;
    void ProcessOnExit(bool wasStarted) override;
    std::optional<EventWinScore> WinScore() const override;
    void SubmitScore(int score, bool append) override;
    void Report(LevelEventsReport& report) const override;

private:
    std::vector<std::shared_ptr<RaceEvent>> Races() const;  // those joined when the attempt began, and still
    RaceEvent* Rush() const;
    void OnTurnPlayed(const GameSimulation& record);

    base::Ref<RaceEventManager> _manager;
    std::vector<std::string> _activeRaceEvents;
    int _collected = 0;  // for the rush, in this attempt
    bool _isStartedLevelPlay = false;
};

static void JoinLevelWithRaces(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers) {
    // On a screen where races are not shown, the level runs without this manager.
    if (!RaceEvent::CanShowInScreen(screen)) return;
    if (const auto races = context.Find<RaceEventManager>())
        managers.AddManager(std::make_shared<SimpleRaceEventMatch3Manager>(races));
}
LEVEL_HOOK("races", JoinLevelWithRaces);

std::vector<std::shared_ptr<RaceEvent>> SimpleRaceEventMatch3Manager::Races() const {
    return _manager->GetEvents(
        [this](const RaceEvent& race) { return race.Joined() && std::ranges::count(_activeRaceEvents, race.Uid()); });
}

RaceEvent* SimpleRaceEventMatch3Manager::Rush() const {
    for (const auto& race : Races()) {
        // The pointer is borrowed from the manager, which owns the race. Look it up again instead
        // of keeping it, as a rebuild may replace the object.
        if (race->Type() == RaceEventType::Collect && race->IsEventActive()) return race.get();
    }
    return nullptr;
}

void SimpleRaceEventMatch3Manager::Init(IContext& level) {
    level.Resolve<GameController>()->TurnPlayed.Add(this, &SimpleRaceEventMatch3Manager::OnTurnPlayed);
}

void SimpleRaceEventMatch3Manager::Setup(BoardSetup& board) {
    _isStartedLevelPlay = false;
    _collected = 0;
    _activeRaceEvents.clear();
    for (const auto& race : _manager->GetEvents(&RaceEvent::Joined)) _activeRaceEvents.push_back(race->Uid());
    // Rush searches the list filled above, so this must come after it.
    board.params.IsCollectRaceRunning = Rush() != nullptr;
}

// A rush keeps its points even if the level is lost.
void SimpleRaceEventMatch3Manager::OnTurnPlayed(const GameSimulation& record) {
    int points = 0;
    for (int place = 0; place < record.Actions.Count(); place++) {
        // As gives null for actions of another kind, and those are passed over.
        if (const auto* action = record.Actions.As<ActionSpawnDiscoRushCollect>(place)) points += action->Count;
    }
    RaceEvent* rush = points > 0 ? Rush() : nullptr;
    if (!rush) return;
    // With a multiplier of 3, 4 collected pieces make 12 points. The argument tells the streak
    // whether the first move has already booked this attempt.
    points *= rush->Streak().Multiplier(_isStartedLevelPlay);
    // Counts the multiplied points, even those that AddScore cuts off at the goal.
    _collected += points;
    rush->AddScore(points, false);
}

void SimpleRaceEventMatch3Manager::ProcessOnFirstMove() {
    // From here on the attempt counts as failed until a win takes that back, so a loss has nothing
    // more to book for the streak.
    _isStartedLevelPlay = true;
    for (const auto& race : Races()) race->Streak().IncrementFailedAttempt();
}

void SimpleRaceEventMatch3Manager::MakeScoresPenalizable() {
    // Asked of all the level's races, though only a streak race below its goal parks its score.
    for (const auto& race : Races()) race->CacheToPenalizableScore();
}

void SimpleRaceEventMatch3Manager::AddLosses(std::vector<LevelLoss>& losses) const {
    constexpr auto type = OutOfMovesContentTypes::RaceEvent;
    for (const auto& race : Races()) {
        const std::string sprite = CurrencyIcon(race->StageCurrency()).Name();
        // The parked score is part of the stake, so the warning is the same before and after
        // MakeScoresPenalizable.
        if (const int score = race->ScoreAtStake(); score > 0)
            losses.push_back({type, sprite, ToCurrency(score), race->Uid(), "RACE_OOM_WARNING_TEXT"});
        // A multiplier of 1 adds nothing and is no loss. A race may be listed twice, once for its
        // score and once for its streak.
        if (const int multiplier = race->Streak().Multiplier(_isStartedLevelPlay); multiplier > 1)
            losses.push_back(LevelLoss::Streak(type, sprite, multiplier, race->Uid()));
    }
}

void SimpleRaceEventMatch3Manager::RestorePenalizableScore() {
    for (const auto& race : Races()) race->RestorePenalizableScore();
}

void SimpleRaceEventMatch3Manager::ProcessOnLevelWin() {
    for (const auto& race : Races()) {
        // The failure booked by the first move is taken back before the multiplier is read below,
        // which then leaves out the current attempt.
        if (_isStartedLevelPlay) race->Streak().DecrementFailedAttempt();
        // The multiplier itself is the score of a win: a streak at 3 brings 3 points. A rush has
        // had its points turn by turn.
        if (race->Type() != RaceEventType::Collect) race->AddScore(race->Streak().Multiplier(false), false);
        race->SubmitScore();
    }
}

void SimpleRaceEventMatch3Manager::ProcessOnLevelLose() {
    _manager->ClearLastDeltaScores();
    for (const auto& race : Races()) {
        // ResetScore stands first because it also does the resetting. It returns false for a race
        // that is no streak, which then submits only what is still unsent, such as the points of a
        // rush.
        if (race->ResetScore() || race->ShouldSyncScore()) race->SubmitScore();
    }
}

void SimpleRaceEventMatch3Manager::ProcessOnExit(bool wasStarted) {
    if (!wasStarted) return;
    for (const auto& race : Races()) race->Streak().TakeBackAttempt();
}

std::optional<EventWinScore> SimpleRaceEventMatch3Manager::WinScore() const {
    const RaceEvent* rush = Rush();
    // Without collected points the win window has nothing to show for the rush.
    if (!rush || _collected < 1) return {};
    return EventWinScore{CurrencyIcon(rush->StageCurrency()).Name(), _collected, false, "double_race_event_currency"};
}

// The video doubles what the window shows, in which the streak has counted already.
void SimpleRaceEventMatch3Manager::SubmitScore(int score, bool append) {
    RaceEvent* rush = Rush();
    if (!rush) return;
    // The score comes in multiplied and is added as it is. If 12 were collected, doubling passes
    // another 12 and the total becomes 24.
    _collected += score;
    rush->AddScore(score, append);
    rush->SubmitScore();
}

void SimpleRaceEventMatch3Manager::Report(LevelEventsReport& report) const {
    for (const auto& race : Races()) {
        const MultiplierInfo streak = race->GetMultiplierInfo(_isStartedLevelPlay);
        // An inactive streak is reported as 0 rather than by its current multiplier.
        if (race->IsRacing()) report.multipliers.Set(race->Uid(), streak.isActive ? streak.current : 0);
    }
    // Taken from all the manager's events, not from the list noted in Setup.
    const RaceEvent* foremost = _manager->GetHighestPriorityEvent();
    if (foremost && foremost->IsRacing()) report.raceScore = foremost->CurrentScore();
}

}  // namespace Zelk
