/*
 * Copies a competition's present state into one value for the leaderboard window, joining the
 * event's own figures with those of its leaderboard.
 */
#include "events/competition/leaderboard/EventLeaderboardViewModel.h"

#include "events/competition/CompetitionGameEvent.h"

namespace Zelk {

EventLeaderboardViewModel EventLeaderboardViewModel::CreateViewModel(const IContext& context,
                                                                     const CompetitionGameEvent& event) {
    const CompetitionEventLeaderboard& leaderboard = event.EventLeaderboard();
    const EventLeaderboardItems* items = event.CachedOpponents();
    // Standings cached before the end are held back until the final ones are there, so an ended
    // event looks as if it were still loading instead of showing places that may change.
    if (event.IsEnded() && !leaderboard.HasFinalStandings()) items = nullptr;
    // Designated initializers must keep the order in which the header declares the fields. Items
    // is copied whole, and stays empty when there is no cached list.
    return {.EventUid = event.Uid(),
            .EventName = event.NameText(),
            .EventDescription = event.DescriptionText(),
            .Art = CompetitionArt(context, event.Uid()),
            .League = event.CachedLeague(),
            .TimeLeftGetter = SecondsLeftOf(context, event.Uid()),
            .IsEnded = event.IsEnded(),
            .IsWon = event.IsWon(),
            .SubmitsByItself = event.ShouldAutoSubmit(),
            .AmIinPromotionZone = event.MeInPromotionZone(),
            .AmIinDemotionZone = event.MeInDemotionZone(),
            .ScoreToSubmit = event.CurrentScore(),
            .SubmittedScore = leaderboard.GetSubmittedScore(),
            .OwnPlace = leaderboard.GetOwnPlace(),
            .PrizeCount = event.GetPrizePlaceCount(),
            .LastScoreShown = event.GetLastScoreShownInCurrentLeague(),
            .OwnReward = leaderboard.GetOwnEndReward(),
            .Items = items ? std::optional(*items) : std::nullopt};
}

}  // namespace Zelk
