/*
 * Two kinds of calls meet here: those of the reporter interface, and the listeners OnSuperBoost
 * and OnSpin, reached through the message dispatcher. Counts go into _played and actions into
 * _replay, and the end of the attempt turns both into one event. The services come from
 * InitializeByContext, so that must precede LevelStarted, which in turn must precede the other
 * reports, since it resets both stores. An attempt left without ReportLevelEnded is closed by the
 * next start or by ReleaseByContext.
 */
#pragma once

#include "core/analytics/FunnelTracker.h"
#include "core/analytics/events/LevelEvents.h"
#include "level/GameController.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "match3/rules/replay/ReplayLevelSystem.h"
#include "player/IPlayerManager.h"

namespace Zelk {

// Counts what happens in an attempt, keeps its replay, and tells analytics of its start and its end. The replay is on
// the disk after each action, so that an attempt which ends in a crash is reported at the next start.
class LevelAnalyticsReporter : public base::Service,
                               public ILevelAnalyticsReporter,
                               public IContextInitializable,
                               public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;

    void LevelStarted(const Level& level, const std::string& activeGameEvent) override;
    void ReportLevelEnded(const Level& level, const LevelEnd& end) override;
    void ReportStuckEvent(const Level& level, const std::string& details) override;
    std::string GetReplayData() const override;

    void RegisterPlayerMove(const RandomState& random, const PlayerInput& input) override;
    // Overwritten at each call, so the caller must report the first move once. It needs the start
    // time that StartReplay sets.
    void RegisterFirstMove() override { _played.secondsUntilFirstMove = SecondsPlayed(); }
    void RegisterWastedMove() override { _played.numberOfWastedMove++; }
    void RegisterPowerUpCreatedDuringGame() override { _played.powerUpsCreated++; }
    void RegisterItemDestroyedOn(const Tile& tile) override;

    void BoostUsed(const std::string& booster) override;
    void RegisterAppliedAutoBoosters(const std::vector<AutoBoostInstance>& boosters) override;
    void MovesBought(const Price& price) override;
    void RegisterMovesAdded(const RandomState& random, int moves) override;
    void RegisterSuperDiscoBallValueUpdate(const RandomState& random, float value) override;

private:
    void ReportStart(const Level& level) const;
    void StartReplay(const Level& level, const std::string& activeGameEvent);
    // For actions that are put together here; player moves and automatic boosters go through
    // methods of the replay itself.
    void Record(ReplayLevelSystem::Record record);
    void StoreReplay() const;
    void EndReplay();
    void OnSuperBoost(const SuperBoostInvokedEvent& boost);
    void OnSpin(const GachaSpinPurchasedEvent& spin);
    int SecondsPlayed() const;
    int PlayerStreak() const;
    std::string LossReason(LevelOutcome outcome) const;

    base::Ref<IContext> _context;
    base::Ref<GameController> _game;
    base::Ref<GameEventMatch3ManagersCollection> _events;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<MessageDispatcher> _messages;
    base::Ref<FunnelTracker> _funnels;

    LevelPlayed _played;  // filled as the attempt goes on
    ReplayLevelSystem _replay;
    // _isPlaying is true while a funnel of this object is open, from StartReplay to EndReplay.
    bool _isPlaying = false, _stuckReported = false;
};

}  // namespace Zelk
