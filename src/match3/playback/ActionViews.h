#pragma once

#include "match3/playback/PlayedTurn.h"
#include "match3/view/GridController.h"

namespace Zelk {

// What the screen does with each recorded action. Most only change the board: their cells then show what is new there.
// One that does more has a Show here; one that waits for more than its cells and its hit has a Waits. An action that
// nobody has thought of still plays.
class ActionViews {
public:
    ActionViews(PlayedTurn& turn, int place) : _turn(turn), _place(place) {}

    // Before the turn begins: effects whose hits must wait for them.
    void Announce() const;
    bool MustWait() const;
    // For those without cells: what comes after them need not wait.
    bool LetsOthersPass() const;
    void Play(const Cells& cells) const;
    // Instead, for one that a turn cut short never came to.
    void Skip() const;

private:
    // --- Waiting ---
    template <class Action>
    bool Waits(const Action& action) const;
    bool Waits(const ActionMove& action) const;
    bool Waits(const ActionAnimateMatches& action) const;
    bool Waits(const ActionSpawn& action) const;
    bool Waits(const ActionSpawnFromSpawner& action) const;
    bool Waits(const ActionSpawnTileFromAnotherTile& action) const;
    bool Waits(const ActionPerformTileMovement& action) const;
    bool Waits(const ActionEndTurnCheckpoint& action) const;
    bool Waits(const ActionShuffle& action) const;
    bool Waits(const ActionVictory& action) const;
    bool Waits(const ActionSmallCrossExplosion& action) const;
    bool Waits(const ActionPropellerExplosion& action) const;
    bool Waits(const ActionFireWorksExplosion& action) const;
    bool Waits(const ActionReduceTntCount& action) const;
    bool WaitsForRemovalAt(Coords source) const;
    bool WaitsForHit(const OptionalHit& hit, int tileId) const;
    bool IsOnItsWay(int tileId) const;

    // --- Showing ---
    template <class Action>
    void Show(const Action&, const Cells&) const {}
    void UpdateTiles(const CellSet& cells) const;

    // --- _tiles.cpp ---
    void Show(const ActionVisualizeTileDestroy& action, const Cells& cells) const;
    void Show(const ActionRemoveTile& action, const Cells& cells) const;
    void Show(const ActionSpawnFromSpawner& action, const Cells& cells) const;
    void Show(const ActionSpawn& action, const Cells& cells) const;
    void Show(const ActionAddTile& action, const Cells& cells) const;
    void Show(const ActionSpawnTileFromAnotherTile& action, const Cells& cells) const;
    void Show(const ActionReplace& action, const Cells& cells) const;
    void Show(const ActionButlerGiftIntro& action, const Cells& cells) const;
    void Show(const ActionPerformTileMovement& action, const Cells& cells) const;
    void Show(const ActionSwapBoth& action, const Cells& cells) const;
    void Show(const ActionSwapElegant& action, const Cells& cells) const;
    void Show(const ActionShuffle& action, const Cells& cells) const;
    void Show(const ActionMoveTornadoTiles& action, const Cells& cells) const;
    void Show(const ActionMoveGondola& action, const Cells& cells) const;
    void Pop(TileView& view, const TileDestroySettings& settings, FxType burst) const;
    void PopByHit(int tileId, Coords cell, const OptionalHit& hit) const;
    void Form(TileView& booster) const;
    // How a booster that the game puts down appears, and after what time.
    std::pair<const BoostersRevealSettings&, float> RevealOf(const ActionReplace& action) const;
    void KeepOldTileInSight(const ActionReplace& action) const;
    // The tile of that cell stands there now. Its view and where that was, seen from there; null if it was there.
    std::pair<TileView*, engine::Vec2> BringTileTo(Coords cell) const;

    // --- _layers.cpp ---
    void Show(const ActionRemoveHp& action, const Cells& cells) const;
    void Show(const ActionRemoveState& action, const Cells& cells) const;
    void Show(const ActionAddModifier& action, const Cells& cells) const;
    void Show(const ActionOpenBowling& action, const Cells& cells) const;
    void Show(const ActionAddBarTileOccupier& action, const Cells& cells) const;
    void Show(const ActionShelfMug& action, const Cells& cells) const;
    void Show(const ActionRemoveBackgroundHp& action, const Cells& cells) const;
    void Show(const ActionRemoveDestructibleWall& action, const Cells& cells) const;
    void Show(const ActionSpawnInCells& action, const Cells& cells) const;

    // --- _counters.cpp ---
    void Show(const ActionReduceTntCount& action, const Cells& cells) const;
    void Show(const ActionReduceTukTukCount& action, const Cells& cells) const;
    void Show(const ActionReduceTicking& action, const Cells& cells) const;
    void BlowUp(const ActionReduceTntCount& action, const Cells& cells) const;
    // Seconds until the icon is there.
    float FlyToCounter(TileAsset counter, const std::string& picture, engine::Vec2 from, engine::Vec2 to) const;

    // --- _matches.cpp ---
    void Show(const ActionAnimateMatches& action, const Cells& cells) const;
    void Show(const ActionPlayTileAnim& action, const Cells& cells) const;
    void Show(const ActionPauseForCoord& action, const Cells& cells) const;
    void Show(const ActionCollectGoal& action, const Cells& cells) const;
    void Show(const ActionScoreText& action, const Cells& cells) const;
    void Show(const ActionVizoScore& action, const Cells& cells) const;
    void Show(const ActionAward& action, const Cells& cells) const;
    void Show(const ActionTryIncrementSuperBoost& action, const Cells& cells) const;
    void Show(const ActionSpawnDiscoRushCollect& action, const Cells& cells) const;
    void PopMatches(const ActionAnimateMatches& action, const Cells& cells) const;
    void CollectAhead(const Tile& tile, Coords from) const;
    // Where the tile stood that an action counts, the first of its kind or the next one, at the cell of a merger.
    template <class Action>
    engine::Vec2 SourceOf(const Action& action) const;
    void Twitch(const CellSet& matched) const;
    void PlayMatchSound() const;

    // --- _specials.cpp ---
    void Show(const ActionLinebreakers& action, const Cells& cells) const;
    void Show(const ActionTripleCross& action, const Cells& cells) const;
    void Show(const ActionMoveTukTuk& action, const Cells& cells) const;
    void Show(const ActionMoveDirectionalBooster& action, const Cells& cells) const;
    void Show(const ActionSmallCrossExplosion& action, const Cells& cells) const;
    void Show(const ActionBomb& action, const Cells& cells) const;
    void Show(const ActionBombBombCombine& action, const Cells& cells) const;
    void Show(const ActionWhirlpool& action, const Cells& cells) const;
    void Show(const ActionDynamiteBlast& action, const Cells& cells) const;
    void Show(const ActionBoltBoltCombine& action, const Cells& cells) const;
    void Show(const ActionCombineBoltRegularTile& action, const Cells& cells) const;
    void Show(const ActionSpawnBoltBoosterCombo& action, const Cells& cells) const;
    void Show(const ActionSpawnLightningBoltsChain& action, const Cells& cells) const;
    void Show(const ActionSpawnLightningBoltsFromPoint& action, const Cells& cells) const;
    // Something that runs along a line and hits each cell as it comes by.
    struct Runner {
        FxType effect;
        const RunnerSettings& settings;
        int id;
        std::string_view picture = {};
        bool isTurned = true;
    };
    void Run(const Runner& runner, Coords from, CardinalDirections direction) const;
    void LaunchRockets(const ActionLinebreakers& action) const;
    // Seconds until it has reached the last cell.
    float Flood(int id, engine::Vec2 middle, const CellSet& cells, float delay) const;
    void ChargeColorBomb(FxType effect, Coords cell, TileKinds kind, float seconds) const;
    void Strike(Coords from, Coords target, const BoltBoosterComboAnimSettings& settings, float lifetime) const;
    void HideTileAt(Coords cell) const;

    // --- _flights.cpp ---
    void Show(const ActionPropellerFlight& action, const Cells& cells) const;
    void Show(const ActionPropellerComboFlight& action, const Cells& cells) const;
    void Show(const ActionPropellerExplosion& action, const Cells& cells) const;
    void Show(const ActionFireWorksFlight& action, const Cells& cells) const;
    void Show(const ActionFireWorksExplosion& action, const Cells& cells) const;
    void Show(const ActionPlaySkunkHit& action, const Cells& cells) const;
    struct Flight {
        FxType effect;
        const FlightSettings& settings;
        int id;
        engine::Vec2 from;
        Coords target;
        int index;  // among those that start together
        std::string_view picture = {};
    };
    // Seconds until it is there.
    float FlyTo(const Flight& flight) const;
    void Land(FxType effect, Coords target, const char* sound) const;

    // --- _board.cpp ---
    void Show(const ActionItemShovel& action, const Cells& cells) const;
    void Show(const ActionItemBalloon& action, const Cells& cells) const;
    void Show(const ActionSuperBoostTitle& action, const Cells& cells) const;
    void Show(const ActionStartRain& action, const Cells& cells) const;
    void Show(const ActionLightning& action, const Cells& cells) const;
    void Show(const ActionEndRain& action, const Cells& cells) const;
    void Show(const ActionUseSuperBoost& action, const Cells& cells) const;
    void Show(const ActionComet& action, const Cells& cells) const;
    void Show(const ActionVictory& action, const Cells& cells) const;
    void Show(const ActionBonusTimeTitle& action, const Cells& cells) const;
    void Show(const ActionStarWave& action, const Cells& cells) const;
    void Show(const ActionDimBoard& action, const Cells& cells) const;
    void Show(const ActionRealtimePause& action, const Cells& cells) const;
    void Show(const ActionTweenShakeBoard& action, const Cells& cells) const;
    void Show(const ActionPureHapticFeedback& action, const Cells& cells) const;
    void Show(const ActionPowerUpVoiceover& action, const Cells& cells) const;
    void Show(const ActionCharacterAnimationPlay& action, const Cells& cells) const;
    void Celebrate(const ActionVictory& action) const;
    void SendComet(Coords target, const Cells& cells) const;

    // --- For all of them ---
    // The first such action of the turn from that place on; null if there is none.
    template <class Action, class Test>
    const Action* Find(Test test, int from = 0) const {
        const auto& actions = _turn.Record().Actions;
        for (int place = from; place < actions.Count(); place++)
            if (const Action* action = actions.As<Action>(place); action && test(*action)) return action;
        return nullptr;
    }
    // Where the player has brought two boosters together.
    engine::Vec2 ComboPlace(Coords otherwise) const;
    // Of all that a square tile covers; else of the cell.
    engine::Vec2 MiddleOfTileAt(Coords cell) const;
    void Shake(ShakeSettingsType type) const;
    // Until the end of the turn at the latest.
    void Dim(bool isDim) const;
    void Collect(GoalType goal, Coords from, const OptionalHit& hit) const;
    void Tell(ActionCollectGoal collected) const;

    static engine::Vec2 PointOf(Coords cell) { return TileMotionController::ToPoint(cell); }
    static const M3Settings& Settings() { return M3Settings::Get(); }
    GridController& Board() const { return _turn.Board(); }
    TileTickPlayer& Ticks() const { return Board().Ticks(); }
    TileController& Tiles() const { return Board().Tiles(); }
    FxRenderer& Fx() const { return Board().Fx(); }
    BoardEvents& Events() const { return _turn.Events(); }

    PlayedTurn& _turn;
    int _place;
};

}  // namespace Zelk
