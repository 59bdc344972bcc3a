#include "events/competition/CompetitionGameEventMatch3Manager.h"

#include "events/competition/CompetitionArt.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/competition/LeagueExtensions.h"
#include "events/core/GameEventManager.h"

namespace Zelk {

GAME_EVENT_HOOK(Competition, CompetitionGameEventMatch3Manager);

void CompetitionGameEventMatch3Manager::SetupBoard(BoardSetup& board, int plannedScore) {
    using enum TileSpeciality;
    GameEventMatch3Manager::SetupBoard(board, plannedScore);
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

bool CompetitionGameEventMatch3Manager::WillCompetitionProgressBeLost() const {
    const auto* event = ActiveGameEvent<CompetitionGameEvent>();
    return event && event->IntroductionAlreadyShown() && event->ScoreThatWouldBeLost() > 0;
}

int CompetitionGameEventMatch3Manager::ScoresThatWouldBeLost() const {
    const auto* event = ActiveGameEvent<CompetitionGameEvent>();
    if (!event) return 0;
    return CollectedScores() + (event->IntroductionAlreadyShown() ? event->ScoreThatWouldBeLost() : 0);
}

void CompetitionGameEventMatch3Manager::AddLosses(OutOfMovesContentData& losses) const {
    const auto* event = ActiveGameEvent<CompetitionGameEvent>();
    if (!event) return;
    losses.CompetitionStreakLost = RunningScoreMultiplier();
    if (WillCompetitionProgressBeLost()) losses.CompetitionScoreLost = ScoresThatWouldBeLost();
    // A run is so many points. A streak wears the badge of the league in which it counts.
    const std::string key = losses.CompetitionScoreLost > 0 ? "score_icon" : ToBadgeSpriteName(event->CachedLeague());
    losses.EventSprites[OutOfMovesContentTypes::CompetitionEvent] =
        CompetitionArt(Manager().Context(), event->Uid()).Sprite(key).Name();
    losses.EventUids[OutOfMovesContentTypes::CompetitionEvent] = event->Uid();
}

void CompetitionGameEventMatch3Manager::ProcessOnLevelWin() {
    RestorePenalizableScore();
    GameEventMatch3Manager::ProcessOnLevelWin();
}

void CompetitionGameEventMatch3Manager::SubmitScore(int score, bool append) {
    GameEventMatch3Manager::SubmitScore(score, append);
    const auto* event = ActiveGameEvent<CompetitionGameEvent>();
    if (event && score > 0 && event->IsActive() && event->ShouldAutoSubmit())
        event->EventLeaderboard().SubmitCurrentScore();
}

void CompetitionGameEventMatch3Manager::ProcessOnLevelLose() {
    RestorePenalizableScore();
    if (auto* event = ActiveGameEvent<CompetitionGameEvent>(); event && event->IsActive()) {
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
