/*
 * Creates the team events from their table and passes on to them what concerns them all: a changed
 * team, a finished login, a rebuilt table. Each event keeps its own state and board, while this
 * class loops over them. Changes of an episode come back through OnEpisodeChanged, which tells
 * listeners such as the HUD icon.
 */
#include "events/team/TeamEventManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "core/context/Services.h"
#include "core/device/ResetPlayer.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/team/TeamCoopEvent.h"
#include "events/team/TeamVsTeamEvent.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/database/DbManager.h"

namespace Zelk {

SERVICE(TeamEventManager);

void TeamEventManager::InitializeByContext(IContext& context) {
    EventFamily::InitializeByContext(context);
    Account().TeamChanged.Add(this, &TeamEventManager::HandleTeamChanged);
    context.Resolve<ResetPlayer>()->DeleteLocalData.Add(this, &TeamEventManager::ResetTeamEvents);
    context.Resolve<BrainCloudManager>()->OnAuthenticationFinished.Add(this, &TeamEventManager::FetchRemoteData);
    // Newly built events ask for their boards at once instead of waiting for the next login.
    Rebuilt.Add(this, &TeamEventManager::FetchRemoteData);
}

std::shared_ptr<TeamEvent> TeamEventManager::MakeEvent(TeamEvent::Row row, TeamEvent*, RebuildReason) {
    std::shared_ptr<TeamEvent> event;
    if (row->TeamEventType == "TeamVsTeam") {
        event = std::make_shared<TeamVsTeamEvent>(*this, row);
    } else {
        // Any type other than "TeamVsTeam" ends up here, an unknown one included.
        event = std::make_shared<TeamCoopEvent>(*this, row);
    }
    event->Resume();
    return event;
}

void TeamEventManager::ReleaseGarbageStates(const ConfigDict<TeamCoopGameEventConfig>& table) {
    // Taken by reference: the clearing must work on the player's own states, not on a copy.
    auto& states = Context().Resolve<IPlayerManager>()->Player()->PlayerDO().TeamEventStates;
    GenericEventStateProxy(states).ReleaseGarbageGameEventStates(table);
}

void TeamEventManager::ProcessStates() {
    // While the weekly stories are locked, no event moves on by this path.
    if (AreWeeklyStoriesLocked()) return;
    for (const auto& event : GetEvents()) event->ProcessState();
}

void TeamEventManager::HandleTeamChanged() {
    // The events learn of the new team first, because processing their states can let the player
    // join with it.
    for (const auto& event : GetEvents()) event->OnTeamChanged();
    ProcessEventStates();
}

void TeamEventManager::FetchRemoteData() {
    for (const auto& event : GetEvents()) event->FetchLeaderboardData(true);
}

void TeamEventManager::OnEpisodeChanged(const TeamEvent& event) {
    // Comes before the listeners are told, as they may want to show the new episode straight away.
    Resources().LoadWhatIsNeeded();
    EpisodeChanged.Guarded(event.Uid());
}

// Drops the stored replies of all team events; boards already in memory are not touched here.
void TeamEventManager::ResetTeamEvents() { Context().Resolve<DbManager>()->DropAllCollections<BCTeamEventData>(); }

void TeamEventManager::IncrementScores(const std::string& eventUid, int score) {
    // Adds to the present score, so 5 on top of 40 sets 45. A uid that is not found is ignored, as
    // in the two methods below.
    if (auto* event = FindGameEventByUid(eventUid)) event->DebugSetScore(event->CurrentOwnScore() + score);
}

void TeamEventManager::DebugSetScore(const std::string& eventUid, int score) {
    if (auto* event = FindGameEventByUid(eventUid)) event->DebugSetScore(score);
}

void TeamEventManager::DebugReleaseEvent(const std::string& eventUid) {
    if (auto* event = FindGameEventByUid(eventUid)) event->Release();
}

}  // namespace Zelk
