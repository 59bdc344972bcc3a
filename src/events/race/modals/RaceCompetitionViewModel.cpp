/*
 * Builds the list of runners for a race and works out from where each of them starts to move.
 * Create joins the player and the cached opponents into one list, sorted by place. ContinueFrom
 * then replaces the starting scores by those of standings already on display and tells whether a
 * new transition is worthwhile.
 */
#include "events/race/modals/RaceCompetitionViewModel.h"

#include "events/race/RaceEvent.h"
#include "hud/social/ISocialManager.h"
#include "player/IAccountManager.h"

namespace Zelk {

// As RaceRemoteData::CalculatePlace has it.
bool PlayerRowViewData::IsAheadOf(const PlayerRowViewData& other) const {
    // The higher score leads, and at equal scores the one who reached it earlier.
    if (CurrentScore != other.CurrentScore) return CurrentScore > other.CurrentScore;
    if (CurrentScoreTimestamp != other.CurrentScoreTimestamp)
        return CurrentScoreTimestamp < other.CurrentScoreTimestamp;
    // In a full tie the player leads the rivals with a score above 0, and stands behind them at 0.
    // Two rivals count as equal, so the stable sort in Create keeps them in the order of the
    // remote data.
    return IsOwn != other.IsOwn && IsOwn == (CurrentScore > 0);
}

RaceCompetitionViewModel RaceCompetitionViewModel::Create(const IContext& context, const RaceEvent& race) {
    RaceCompetitionViewModel standings{.RaceEventUid = race.Uid(),
                                       .StageCurrency = race.StageCurrency(),
                                       .ScoreGoal = race.Stage().ScoreGoal(),
                                       .PrizeCount = race.Stage().RewardsCount(),
                                       .IsTimeUp = race.Type() != RaceEventType::Collect && race.GetTimeLeft() <= 0,
                                       .FlagActive = !race.IsOver() || race.IsWon()};
    const auto& me = context.Resolve<IAccountManager>()->Profile();
    // The smaller of the two scores, so that the own runner never moves backwards: seen at 12 but
    // now at 5, it starts at 5.
    standings.PlayersList.push_back({me.Uid(), me.Name(), me.Avatar(), me.Country(), race.CurrentScore(),
                                     std::min(race.CurrentScore(), race.GetLastScoreSeenFor(me.Uid())),
                                     race.GetOwnScoreTimestamp(), true});
    const auto team = context.Find<ISocialManager>();
    for (const BCOpponentData& rival : race.CachedRemoteData().OpponentStates) {
        standings.PlayersList.push_back({rival.uid, rival.name, rival.avatarUrl, rival.country, rival.score,
                                         race.GetLastScoreSeenFor(rival.uid), rival.scoreTimestamp, false,
                                         team && team->IsTeamMate(rival.profileId)});
    }
    std::ranges::stable_sort(standings.PlayersList, &PlayerRowViewData::IsAheadOf);
    return standings;
}

bool RaceCompetitionViewModel::ContinueFrom(const RaceCompetitionViewModel& shown) {
    // The end of the time counts as a change even with equal scores, because HasPrizeFor depends
    // on it.
    bool hasMoved = IsTimeUp != shown.IsTimeUp;
    for (PlayerRowViewData& row : PlayersList) {
        const auto before = std::ranges::find(shown.PlayersList, row.Uid, &PlayerRowViewData::Uid);
        // If 10 was shown and the score is now 14, the row runs from 10 to 14. Whoever was not in
        // the list before keeps the start that Create gave.
        if (before != shown.PlayersList.end()) row.LastScore = before->CurrentScore;
        hasMoved |= row.LastScore != row.CurrentScore;
    }
    return hasMoved;
}

}  // namespace Zelk
