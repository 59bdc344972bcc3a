#pragma once

#include "base/Registry.h"
#include "events/core/GameEventBase.h"
#include "events/core/GameEventSettings.h"
#include "level/hooks/IGameEventMatch3Manager.h"
#include "match3/rules/GameSimulation.h"

// Gives the foremost running event of that kind a part in each level on whose screen it can show.
#define GAME_EVENT_HOOK(Type, Class)                                                          \
    REGISTER(::Zelk::GameEventHookMaker, ::base::ToText(::Zelk::GameEventGameplayType::Type), \
             {::Zelk::GameEventGameplayType::Type, ::base::MakeShared<::Zelk::GameEventMatch3Manager, Class>})

namespace Zelk {

// One event's part in a level: it counts on the board, keeps the streak, and hands count times multiplier to its event
// when the level is won. A kind says what counts, and overrides what else it needs.
class GameEventMatch3Manager : public base::Object, public IGameEventMatch3Manager {
public:
    void Serve(GameEventManager& manager, const GameEventBase& event);

    std::string ActiveGameEventUid() const override { return _canLabelsBeGathered ? _eventUid : ""; }
    GameEventGameplayType GetGameplayType() const override { return _gameplayType; }
    bool IsAlternateMapScreen() const override { return IsSideMap(_gameplayType); }

    void Init(IContext& level) override;
    void Dress(const Level& level, TileResourceSelector& looks) override;
    void Setup(BoardSetup& board) override;
    void ProcessOnFirstMove() override;
    void AddLosses(std::vector<LevelLoss>& losses) const override;
    int CollectedScores() const override { return Counts() ? _scoreMult * _collected : 0; }
    void ProcessOnLevelWin() override;
    void ProcessOnLevelLose() override { Clear(); }
    void ProcessOnExit(bool wasStarted) override;
    std::optional<EventWinScore> WinScore() const override;
    void SubmitScore(int score, bool append) override;
    void Report(LevelEventsReport& report) const override;

protected:
    // What a turn brings. By default the plain tiles of the colour that wears the event's skin.
    virtual int ScoreOf(const DestroyedTiles& destroyed) const { return destroyed.PlainOf(ReskinnedKind()); }
    // --- Only for a level that serves the event ---
    // The colour that wears its skin. By default one of its settings' normalTileReskin that the level has, and that no
    // other event has taken.
    virtual std::optional<TileKindSpritePair> ChooseSkin(const Level& level, const TileResourceSelector& looks) const;
    virtual void SetupBoard(BoardSetup&, int /*plannedScore*/) {}  // its GenerateScore
    virtual bool CanGatherOn(const Level&) const { return true; }
    // Of an attempt that is about to begin.
    virtual int StreakMultiplier(const GameEventBase& event) const { return event.Streak().Multiplier(false); }

    virtual int PointsAtStake() const { return CollectedScores(); }  // a lost level takes so many
    virtual std::string StreakSprite() const { return _scoreSprite; }

    // Null if the event is gone, or this level brings it nothing.
    template <class T = GameEventBase>
    T* ActiveGameEvent() const {
        return dynamic_cast<T*>(FindEvent());
    }
    GameEventManager& Manager() const { return *_manager; }
    void AddGameEventScore(int score);
    int CollectedCount() const { return _collected; }  // without the multiplier
    int LastCollectedScores() const { return _lastCollectedScores; }
    bool IsStartedLevelPlay() const { return _isStartedLevelPlay; }
    void Clear();

    // The event's score rises from each that goes off.
    void CollectPowerUps(BoardSetup& board, std::initializer_list<TileSpeciality> powerUps) const;
    TileKinds ReskinnedKind() const { return _reskinnedKind; }

private:
    GameEventBase* FindEvent() const;
    int PrepareFor(const Level& level);  // the planned score
    bool Counts() const;                 // the event takes what the level brings

    base::Ref<GameEventManager> _manager;
    std::string _eventUid, _scoreSprite;
    GameEventGameplayType _gameplayType = GameEventGameplayType::None;
    TileKinds _reskinnedKind = TileKinds::None;
    int _scoreMult = 1, _collected = 0, _lastCollectedScores = 0;
    bool _canLabelsBeGathered = true, _isStartedLevelPlay = false;
};

struct GameEventHookMaker {
    GameEventGameplayType type;
    std::shared_ptr<GameEventMatch3Manager> (*make)();
};

}  // namespace Zelk
