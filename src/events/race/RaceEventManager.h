#pragma once

#include "events/core/family/TimedEventManager.h"
#include "events/race/RaceEvent.h"
#include "hud/competition/GameEventDebugPanel.h"

namespace Zelk {

// Owns the races, and keeps them in step with the server. RaceFlows has their windows.
class RaceEventManager : public EventFamily<RaceEvent, RaceGameEventConfig>, public IGameEventDebugging {
public:
    void InitializeByContext(IContext& context) override;
    void FetchRemoteData() override;

    RaceEvent* GetRaceEvent(std::string_view uid) const { return GetOfferedEvent(uid); }
    // Lets the points of the last level fly to the races' icons.
    void ShowLastDeltaScores();
    void ClearLastDeltaScores();

    void IncrementScores(const std::string& eventUid, int score) override;
    void DebugSetScore(const std::string& eventUid, int score) override;
    void DebugReleaseEvent(const std::string& eventUid) override;

protected:
    std::shared_ptr<RaceEvent> MakeEvent(std::shared_ptr<const RaceGameEventConfig> row, RaceEvent* former,
                                         RebuildReason reason) override;
    void ReleaseGarbageStates(const ConfigDict<RaceGameEventConfig>& table) override;
    void ProcessStates() override;

private:
    void OnRebuilt();
    void RemoteRaceEventsDataUpdatedHandler(const std::vector<BCUserRaceData>& races);

    bool _hasReadLogin = false;
};

// In whatever state; null if it has left the tables.
RaceEvent* FindRace(const IContext& context, std::string_view uid);
// For a countdown, which outlives a rebuild.
std::function<double()> SecondsLeftOfRace(IContext& context, std::string uid);

}  // namespace Zelk
