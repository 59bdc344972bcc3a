/*
 * Keeps the player's and the team's score of an episode and works out what they have earned. A won
 * level raises the own score in the state, and SubmitScore sends it on. Submitting and fetching
 * both end, when they succeed, in TakeNewData, which brings the state in line with the fetched
 * board, saves the player and tells the manager. The contribution reward needs that board as well
 * as a decided episode.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "config/tables/Match3.h"
#include "core/log/BDebug.h"
#include "events/team/TeamEvent.h"
#include "events/team/TeamEventManager.h"
#include "hud/badges/Notifiers.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"

#include <climits>

namespace Zelk {

int TeamEvent::GetScoreValue(const std::string& levelUid) const {
    const auto level = Config().Get<ProgressionLevelConfig>(levelUid);
    if (!level) BDebug::LogError(LogCat::Events, "TeamCoopEvent: {} not found", levelUid);
    const std::vector<int>& scores = EventConfig->ScoreForLevelDifficulty;
    if (scores.empty()) BDebug::LogError(LogCat::Events, "TeamCoopEvent: difficulty score map not found for {}", Uid());
    // The empty list has to be ruled out before the clamp, whose upper bound would otherwise be
    // -1. With three scores, a difficulty of 5 takes the last one and a difficulty of -1 the
    // first.
    if (!level || scores.empty()) return 0;
    return scores[size_t(std::clamp(level->Difficulty, 0, int(scores.size()) - 1))];
}

// False means that nothing was added, so there is nothing to submit. The total grows by the value,
// while the delta to show is replaced by it.
bool TeamEvent::AddScore(const std::string& levelUid) {
    const int value = CanSendScore() ? GetScoreValue(levelUid) : 0;
    if (value < 1) return false;
    State->CurrentOwnScore += value;
    State->LastAddedScoreDeltaToShow = value;
    return true;
}

void TeamEvent::DebugSetScore(int score) {
    if (!IsLaunched()) return BDebug::LogError(LogCat::Events, "Event is not launched");
    State->CurrentOwnScore = score;
    SubmitScore();
}

void TeamEvent::SetSubmittedScore(int score) {
    if (State) State->CurrentSubmittedOwnScore = score;
}

// Relies on the milestones being in ascending order, as the last one is taken for the highest.
// Without milestones no real score reaches the limit.
int TeamEvent::MaxScore() const {
    return EventConfig->MilestoneConfigs.empty() ? INT_MAX : EventConfig->MilestoneConfigs.back().Scores;
}

bool TeamEvent::Completed() const {
    // Until a board has been fetched, the team score that was last shown has to do. TakeNewData
    // caps the current one at MaxScore, so a total of 1200 with a last milestone of 1000 is stored
    // as 1000 and still passes.
    return IsLaunched() && (LeaderboardData() ? State->CurrentTeamScore : State->PrevShownTeamScore) >= MaxScore();
}

int TeamEvent::GetCurrentScore(TeamEventLeaderboardType board) const {
    return board == TeamEventLeaderboardType::MyTeam ? CurrentOwnScore() : CurrentTeamTotalScore();
}

int TeamEvent::GetPrevShownOwnScore(TeamEventLeaderboardType board) const {
    if (!IsLaunched()) return 0;
    return board == TeamEventLeaderboardType::MyTeam ? State->PrevShownOwnScore : State->PrevShownTeamScore;
}

// Returns a reference into the state, so that reading and writing the index choose the field by
// the same rule.
static int& ShownIndexIn(PBGame::PBTeamCoopEventState& state, TeamEventLeaderboardType board) {
    const bool isOfMembers = board == TeamEventLeaderboardType::MyTeam;
    return isOfMembers ? state.PrevShownOwnLeaderboardIndex : state.PrevShownOwnTeamLeaderboardIndex;
}

int TeamEvent::PrevShownOwnIndex(TeamEventLeaderboardType board) const {
    return State ? ShownIndexIn(*State, board) : 0;
}

void TeamEvent::SetLastShownIndex(int index, TeamEventLeaderboardType board) {
    if (State) ShownIndexIn(*State, board) = index;
}

// --- The boards ---

const TeamCoopLeaderboardEntryData* TeamEvent::GetOwnEntry() const {
    const auto* data = LeaderboardData();
    return data ? data->FindMember(Context().Resolve<BrainCloudManager>()->ProfileId()) : nullptr;
}

const TeamVsTeamLeaderboardEntryData* TeamEvent::GetOwnTeamDetails() const {
    return LeaderboardData() ? LeaderboardData()->FindTeam(LeaderboardData()->OwnTeamUid) : nullptr;
}

base::Async<> TeamEvent::SubmitScore() {
    // The server would count it for whichever episode runs now.
    if (!CanSendScore()) co_return;
    const auto submitted = _leaderboard.SubmitScore();
    if (co_await submitted) TakeNewData();
}

// True if new data came and, for a finished event, the final board is among it. An interim board
// of a finished event is still taken over, though the answer is false.
base::Async<bool> TeamEvent::FetchData() {
    if (!IsLaunched()) co_return false;
    const auto fetched = _leaderboard.FetchData();
    if (!co_await fetched) co_return false;
    TakeNewData();
    co_return !Finished() || _leaderboard.HasFinalBoard();
}

base::Async<> TeamEvent::FetchLeaderboardData(bool silent) {
    // Who has left the team may still fetch after the end if a score of his was submitted, since a
    // reward may be waiting.
    const bool isKnownInTeam = IsInTeam() || (Finished() && CurrentSubmittedOwnScore() > 0);
    if (!Joined() || !isKnownInTeam || (silent && _leaderboard.FetchingDataNow())) co_return;
    const auto fetched = FetchData();
    co_await fetched;
    if (HasAnyRewardsToCollect()) Notifier().SetNotifier(1, 1);
    // While the player is visiting the event, the manager is told and the episode is neither
    // finalized nor released here. The result of the fetch is not asked for, so the steps below
    // also run after a failed one.
    if (Manager.IsBeingVisited(Uid())) co_return Manager.OnEpisodeChanged(*this);
    if (!HasResultToTell()) TryFinalize();
    TryLeaveAndRelease();
}

void TeamEvent::TakeNewData() {
    const TeamCoopLeaderboardData* data = LeaderboardData();
    if (!IsLaunched() || !data) return;
    // What has never reached the server no longer counts. Who comes back to a team goes on from what he had won for it.
    if (IsDecided() || State->CurrentOwnScore < State->CurrentSubmittedOwnScore)
        State->CurrentOwnScore = State->CurrentSubmittedOwnScore;
    State->CurrentTeamScore = std::min(data->TeamTotalScore, MaxScore());
    State->LocalLeaderboardVersion = data->LocalLeaderboardVersion;
    State->LocalLeaderboardId = data->LocalLeaderboardId;
    ProcessNewData(*data);
    // Saving comes after ProcessNewData, so that whatever it changes in the state is saved too,
    // and before the manager hears of the change.
    PlayerManager().Save();
    Manager.OnEpisodeChanged(*this);
}

// --- Rewards ---

RewardDict TeamEvent::RewardAt(const std::vector<std::string>& rewards, int index) {
    // A place without a prize is an ordinary case: with three rewards, index 3 gives an empty
    // dictionary. So does a reward string that cannot be read.
    if (index < 0 || index >= std::ssize(rewards)) return {};
    return RewardsUtility::RewardStringToDict(rewards[size_t(index)]).value_or(RewardDict());
}

bool TeamEvent::HasAnyRewardsToCollect() const {
    return HasMilestoneRewardsToCollect() || HasContributionRewardToCollect() || HasTeamVsTeamRewardToCollect();
}

RewardDict TeamEvent::GetContributionReward() const {
    // Without a board, a decided episode or an uncollected reward there is no entry to look at,
    // and the result is empty.
    const auto* own = IsDecided() && !State->ContributionRewardCollected ? GetOwnEntry() : nullptr;
    // Ranks count from 1 and the reward list from 0, so rank 1 takes index 0. A member without
    // points gets nothing, whatever the rank.
    return own && own->Score >= 1 ? GetContributionRewardBasedOnRankIndex(own->Rank - 1) : RewardDict();
}

int TeamEvent::PrizePlacesOn(TeamEventLeaderboardType board) const {
    const bool isOfMembers = board == TeamEventLeaderboardType::MyTeam;
    return int((isOfMembers ? EventConfig->TopPlayersRewards : EventConfig->TopTeamsRewards).size());
}

RewardDict TeamEvent::GetContributionRewardBasedOnRankIndex(int rankIndex) const {
    return RewardAt(EventConfig->TopPlayersRewards, rankIndex);
}

}  // namespace Zelk
