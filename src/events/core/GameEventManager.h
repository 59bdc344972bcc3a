#pragma once

#include "core/time/ITickSystem.h"
#include "events/core/GameEventBase.h"
#include "events/core/family/TimedEventManager.h"
#include "hud/competition/GameEventDebugPanel.h"

namespace Zelk {

// Owns the events of GameEventConfig, and moves them from launch to release. It opens no window: see GameEventFlows.
class GameEventManager : public EventFamily<GameEventBase, GameEventConfig>,
                         public ITickable,
                         public IGameEventDebugging {
public:
    base::Event<GameEventBase&> OnGameEventLaunched;  // once more when its pictures have arrived
    base::Event<GameEventBase&> OnGameEventExpired, OnGameEventClaimedAfterAccomplish;

    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;
    void Tick() override;
    void LookForDueEvents();  // the tick does so once a second, on the maps
    void FetchRemoteData() override;

    // --- Lookups, besides those of every family ---
    GameEventBase* GetHighestPriorityEventByStatus(GameEventStatus status) const;
    GameEventBase* GetCurrentSideMapEvent() const;  // on whose screen the player is, or is about to be
    // Not on an event's map; but the lounge is home to those who have won all levels.
    bool AreOthersWelcome() const;
    void ChooseSideMap(const GameEventBase& event) { _chosenSideMap = event.Uid(); }  // before its screen is shown
    GameEventBase* GetAvailableSideMapEvent() const;                                  // where he could go
    bool IsActiveSideMap(ScreenType screen) const;
    static ScreenType ScreensOfKind(GameEventGameplayType type);  // of the map that such an event has

    // --- Levels ---
    // How much each running event is meant to get from that level, drawn anew. Nothing while offline.
    base::OrderedMap<std::string, int> GetMatch3DataFor(const std::string& levelUid) const;
    bool CanLabelsBeGatheredAtLevel(const std::string& levelUid) const;

    // Once in a run of the game.
    base::Async<> TryParticipateInLottery(std::string eventUid);

    // --- For testers ---
    base::Event<const std::string&> OnChangedByTester;
    void IncrementScores(const std::string& eventUid, int score) override;
    void DebugSetScore(const std::string& eventUid, int score) override;
    void DebugReleaseEvent(const std::string& eventUid) override;
    std::string GetOverrideGameEvent() const;
    void SetOverrideGameEvent(std::string eventUid);

    // --- What the events tell of themselves ---
    void OnLaunch(GameEventBase& event);
    void OnRelease(GameEventBase& event);
    void OnAccomplishClaim(GameEventBase& event) { OnGameEventClaimedAfterAccomplish.Guarded(event); }

private:
    std::shared_ptr<GameEventBase> MakeEvent(std::shared_ptr<const GameEventConfig> row, GameEventBase* former,
                                             RebuildReason) override;
    void ReleaseGarbageStates(const ConfigDict<GameEventConfig>& table) override;
    bool EventLookupFilter(const GameEventBase& event) const override { return !event.ExcludeFromLookup(); }
    bool ShouldFetchOn(ScreenType screen) const override { return HasAny(ScreenType::Map, screen); }
    void ProcessStates() override;
    void OnScreenChangingStarted() override;

    void ApplyRemoteData(const BCUserGameEventData& data);
    static base::Async<> RenewAfterRelease(base::Object& owner, GameEventManager* manager, std::string eventUid);
    GameEventBase* GetSideMapEventOn(ScreenType screen) const;
    GameEventBase* FindOrComplain(const std::string& eventUid) const;

    base::Ref<ITickSystem> _ticks;
    std::string _chosenSideMap;
    double _lastTimeTicked = 0;
    bool _allLevelsOfLocationAreComplete = false, _participatedInLottery = false;
};

}  // namespace Zelk
