/*
 * Turns what happens in a level into points of the active competition and keeps the run in step
 * with how the level ends. Points come from the reskinned tile kind if there is one, else from
 * power-ups. Win, loss and exit each restore the parked part of the run before anything else, then
 * leave the rest to the base class. Where the event submits by itself, a positive score and a loss
 * are both passed on to the leaderboard.
 */
#include "events/competition/CompetitionGameEventMatch3Manager.h"

#include "events/competition/CompetitionArt.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/competition/LeagueExtensions.h"
#include "events/core/GameEventManager.h"

namespace Zelk {

GAME_EVENT_HOOK(Competition, CompetitionGameEventMatch3Manager);

void CompetitionGameEventMatch3Manager::SetupBoard(BoardSetup& board, int) {
    using enum TileSpeciality;
    // The same question decides in ScoreOf what counts, so the two must change together, or the
    // board would collect one thing and score another.
    if (ReskinnedKind() == TileKinds::None)
        CollectPowerUps(board, {RowBreaker, ColumnBreaker, Bomb, ColorBomb, Propeller});
}

int CompetitionGameEventMatch3Manager::ScoreOf(const DestroyedTiles& destroyed) const {
    return ReskinnedKind() == TileKinds::None ? destroyed.Boosters() : GameEventMatch3Manager::ScoreOf(destroyed);
}

void CompetitionGameEventMatch3Manager::MakeScoresPenalizable() {
    if (auto* event = ActiveGameEvent<CompetitionGameEvent>()) event->CachePenalizablePart();
}

void CompetitionGameEventMatch3Manager::RestorePenalizableScore() {
    if (auto* event = ActiveGameEvent<CompetitionGameEvent>()) event->RestorePenalizablePart();
}

int CompetitionGameEventMatch3Manager::RunAtStake() const {
    const auto* event = ActiveGameEvent<CompetitionGameEvent>();
    // Until the introduction has been shown the run counts as 0, so no loss warning speaks of it.
    return event && event->IntroductionAlreadyShown() ? event->ScoreThatWouldBeLost() : 0;
}

// The badge of the league in which it counts.
std::string CompetitionGameEventMatch3Manager::StreakSprite() const {
    const auto* event = ActiveGameEvent<CompetitionGameEvent>();
    return CompetitionArt(Manager().Context(), event->Uid()).Sprite(ToBadgeSpriteName(event->CachedLeague())).Name();
}

void CompetitionGameEventMatch3Manager::AddLosses(std::vector<LevelLoss>& losses) const {
    // Remembers where the base class starts to add. With 2 losses already in the list, its first
    // one lands at index 2, and that one gets the warning about the run. If it adds nothing, the
    // size is still 2 and the index must not be touched.
    const size_t points = losses.size();
    GameEventMatch3Manager::AddLosses(losses);
    if (losses.size() > points && RunAtStake() > 0) losses[points].WarningTextId = "COMPETITION_OOM_RUN_WARNING_TEXT";
}

void CompetitionGameEventMatch3Manager::ProcessOnLevelWin() {
    RestorePenalizableScore();
    GameEventMatch3Manager::ProcessOnLevelWin();
}

void CompetitionGameEventMatch3Manager::SubmitScore(int score, bool append) {
    GameEventMatch3Manager::SubmitScore(score, append);
    const auto* event = ActiveGameEvent<CompetitionGameEvent>();
    // Asked after the base class has taken the score, so that the leaderboard is sent the new
    // total. A score of 0 sends nothing.
    if (event && score > 0 && event->TakesScore() && event->ShouldAutoSubmit())
        event->EventLeaderboard().SubmitCurrentScore();
}

void CompetitionGameEventMatch3Manager::ProcessOnLevelLose() {
    // Restored first, so that ResetScore works on the whole run and not on one with a part still
    // parked. The leaderboard then gets the score after the reset.
    RestorePenalizableScore();
    if (auto* event = ActiveGameEvent<CompetitionGameEvent>(); event && event->TakesScore()) {
        event->ResetScore();
        if (event->ShouldAutoSubmit()) event->EventLeaderboard().SubmitCurrentScore();
    }
    GameEventMatch3Manager::ProcessOnLevelLose();
}

// The player has not lost, so nothing is wiped.
void CompetitionGameEventMatch3Manager::ProcessOnExit(bool wasStarted) {
    RestorePenalizableScore();
    GameEventMatch3Manager::ProcessOnExit(wasStarted);
}

}  // namespace Zelk
