#pragma once

#include "base/Hold.h"
#include "events/core/family/TimedEventManager.h"
#include "events/team/TeamEvent.h"
#include "hud/competition/GameEventDebugPanel.h"

#include <algorithm>

namespace Zelk {

// Makes the team events from their table and keeps them going. TeamEventFlows opens their windows and pays.
class TeamEventManager : public EventFamily<TeamEvent, TeamCoopGameEventConfig>, public IGameEventDebugging {
public:
    base::Event<const std::string&> EpisodeChanged;  // of that event: it has begun or gone, or has a newer board

    void InitializeByContext(IContext& context) override;
    void FetchRemoteData() override;
    void ResetTeamEvents();  // forgets the stored boards

    // While its windows follow each other, no fetch ends an episode behind the player's back.
    base::Hold BeginVisit(const std::string& eventUid) { return _visits.Take(eventUid); }
    bool IsBeingVisited(const std::string& eventUid) const {
        return std::ranges::find(_visits.Reasons(), eventUid) != _visits.Reasons().end();
    }
    void OnEpisodeChanged(const TeamEvent& event);

    void IncrementScores(const std::string& eventUid, int score) override;
    void DebugSetScore(const std::string& eventUid, int score) override;
    void DebugReleaseEvent(const std::string& eventUid) override;

protected:
    std::shared_ptr<TeamEvent> MakeEvent(TeamEvent::Row row, TeamEvent* former, RebuildReason reason) override;
    void ReleaseGarbageStates(const ConfigDict<TeamCoopGameEventConfig>& table) override;
    void ProcessStates() override;

private:
    void HandleTeamChanged();

    base::Holds _visits;
};

}  // namespace Zelk
