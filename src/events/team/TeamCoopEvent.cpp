/*
 * Runs the chests of a team event in which the members add up their scores. The server's board
 * arrives in ProcessNewData, which turns the team's total into a state for each chest; the
 * collecting methods then read those states and mark them. The states live in the saved State next
 * to a copy of what was last shown, and they are carried over when the player changes teams.
 * Marking a chest does not save, so that is left to the caller.
 */
#include "events/team/TeamCoopEvent.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "core/log/BDebug.h"
#include "events/team/TeamEventManager.h"
#include "hud/badges/Notifiers.h"
#include "player/IPlayerManager.h"

#include <span>

namespace Zelk {

// TeamEvent keeps a reference to this, so it has to outlive the events. Its static storage ensures
// that.
static constexpr TeamEventKind coopKind{TeamEventType::TeamCoop,
                                        ModalsType::TeamCoopEventIntroModal,
                                        ModalsType::TeamCoopEventMainModal,
                                        "TEAM_COOP_IN_TEAM_DESC",
                                        "TEAM_COOP_NOT_IN_TEAM_DESC",
                                        "TEAM_COOP_IN_TEAM_INFO_DESC",
                                        "TEAM_COOP_CONTRIBUTION_REWARD_TITLE"};

TeamCoopEvent::TeamCoopEvent(TeamEventManager& manager, Row row) : TeamEvent(manager, std::move(row), coopKind) {
    // Later code counts on this: GetMilestoneScore subtracts 1 from the size, which would wrap
    // around if there were no chests.
    if (EventConfig->MilestoneConfigs.size() != 3)
        throw base::BadData("Team event " + Uid() + " needs three milestones");
}

void TeamCoopEvent::CreateNewTeamEventState() {
    TeamEvent::CreateNewTeamEventState();
    // The base call has replaced State, so the chests can only be filled after it. Both lists
    // start equal, so no chest differs from what was last shown.
    State->MilestoneStates.assign(EventConfig->MilestoneConfigs.size(), PBGame::MilestoneState::ToBeReached);
    State->PrevShownMilestoneStates = State->MilestoneStates;
}

// A chest that is open stays so, or changing teams would pay it again. One that was only ready is lost.
void TeamCoopEvent::LoseEpisode() {
    // These two are copies because Drop and CreateNewTeamEventState discard the old state. They
    // are written back before Save, so the save never holds the new episode without them.
    MilestoneStates kept = State->MilestoneStates;
    std::ranges::replace(kept, PBGame::MilestoneState::ReachedAndReadyToCollect, PBGame::MilestoneState::ToBeReached);
    const bool wasPlacePaid = State->ContributionRewardCollected;
    Drop();
    CreateNewTeamEventState();
    State->MilestoneStates = State->PrevShownMilestoneStates = kept;
    State->ContributionRewardCollected = wasPlacePaid;
    Notifier().ResetNotifier();
    PlayerManager().Save();
    Manager.OnEpisodeChanged(*this);
}

const char* TeamCoopEvent::GetFinalizedText() const {
    if (!Finalized()) return nullptr;
    return Completed() ? "TEAM_COOP_COMPLETED_FINALIZED_LOC" : "TEAM_COOP_FINISHED_FINALIZED_LOC";
}

base::Async<BCTeamEventData> TeamCoopEvent::FetchTeamEvent(BrainCloudManager& backend) const {
    return backend.Send(Backend::FetchTeamCoopEvent, Uid(), LocalLeaderboardVersion(), PeriodVersion());
}

base::Async<BCTeamEventData> TeamCoopEvent::SubmitTeamEventScore(BrainCloudManager& backend) const {
    // Sends the whole own score, not the latest gain.
    return backend.Send(Backend::SubmitTeamCoopEventScore, Uid(), CurrentOwnScore(), PeriodVersion());
}

// --- The chests ---

void TeamCoopEvent::ProcessNewData(const TeamCoopLeaderboardData& data) {
    MilestoneStates& states = State->MilestoneStates;
    // The loops below index the chests by the saved states, so a save with another number of
    // chests is left untouched.
    if (states.size() != EventConfig->MilestoneConfigs.size())
        return BDebug::LogError(LogCat::Events, "TeamCoopEvent: milestone configs are not found in ProcessNewData");
    const bool hasContributed = data.OwnScore >= (State->PrevShownTeamScore == 0 ? 2 : 1);
    // A clock that ran ahead has shown what the mates might reach. Without the player that takes their points alone.
    for (size_t i = 0; i < states.size(); i++) {
        // Say a chest at 250 is ReachedWithoutYou, the total is 300 and 60 of it is the player's.
        // The others have 240, so the chest goes back to ToBeReached, and the next loop judges it
        // anew against the full 300. Collected chests are never set back.
        const bool isWithoutPlayer = states[i] == PBGame::MilestoneState::ReachedWithoutYou;
        const int score = data.TeamTotalScore - (isWithoutPlayer ? data.OwnScore : 0);
        if (score < GetMilestoneScore(int(i)) && states[i] != PBGame::MilestoneState::Collected)
            states[i] = PBGame::MilestoneState::ToBeReached;
    }
    // The count of reached chests serves as the length of a prefix, which holds because Scores
    // rise. Only chests still ToBeReached change here, so a repeated reply does not alter one that
    // is ready or collected.
    for (auto& state : std::span(states).first(size_t(GetMilestoneIndexForScore(data.TeamTotalScore)))) {
        if (state != PBGame::MilestoneState::ToBeReached) continue;
        state = hasContributed ? PBGame::MilestoneState::ReachedAndReadyToCollect
                               : PBGame::MilestoneState::ReachedWithoutYou;
        if (hasContributed) Notifier().SetNotifier(1);
    }
}

int TeamCoopEvent::GetMilestoneIndexForScore(int score) const {
    // With chests at 100, 250 and 500, a score of 99 gives 0, 250 gives 2 and 500 gives 3. That 3
    // is one past the last chest, so it must not be used as an index unchecked.
    return int(std::ranges::count_if(EventConfig->MilestoneConfigs,
                                     [score](const auto& chest) { return chest.Scores <= score; }));
}

int TeamCoopEvent::GetMilestoneScore(int index) const {
    const auto& chests = EventConfig->MilestoneConfigs;
    // Index 3, which a full score yields, is cut to 2 and gives the last threshold again.
    return index < 0 ? 0 : chests[std::min(size_t(index), chests.size() - 1)].Scores;
}

bool TeamCoopEvent::HasMilestoneProgress() const {
    return GetMilestoneIndexForScore(CurrentTeamTotalScore()) > GetMilestoneIndexForScore(PrevShownTeamTotalScore());
}

RewardDict TeamCoopEvent::GetMilestoneRewards(int index) const {
    // An index out of range throws, AllMilestones included. Rewards that cannot be parsed give an
    // empty dictionary.
    return RewardsUtility::RewardStringToDict(EventConfig->MilestoneConfigs.at(size_t(index)).Rewards)
        .value_or(RewardDict());
}

std::vector<int> TeamCoopEvent::GetReadyToCollectMilestones(int index) const {
    const MilestoneStates states = CurrentMilestoneStates();
    std::vector<int> ready;
    // Without a State the list of states is empty, so nothing is ready. The smaller size guards
    // against a save whose chest count differs from the config.
    for (int i = 0; i < std::min(std::ssize(states), std::ssize(EventConfig->MilestoneConfigs)); i++) {
        const bool isAskedFor = index == AllMilestones || index == i;
        if (isAskedFor && states[size_t(i)] == PBGame::MilestoneState::ReachedAndReadyToCollect) ready.push_back(i);
    }
    return ready;
}

bool TeamCoopEvent::MarkMilestoneCollected(int index) {
    // Takes the index of one chest, not AllMilestones, which would pass this test and then throw
    // below. A second call for the same chest returns false, so its reward is granted once.
    if (!HasMilestoneRewardsToCollect(index)) return false;
    State->MilestoneStates.at(size_t(index)) = PBGame::MilestoneState::Collected;
    return true;
}

}  // namespace Zelk
