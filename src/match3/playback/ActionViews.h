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

    // Something that runs along cells, ever faster, and hits each as it comes by.
    struct Runner {
        const char* view;
        float speed, acceleration;
        float TimeTo(float distance) const;
    };

private:
    // --- Waiting ---
    template <class Action>
    bool Waits(const Action& action) const;
    bool Waits(const ActionMove& action) const;
    bool Waits(const ActionAnimateMatches& action) const;
    bool Waits(const ActionSpawnFromSpawner& action) const;
    bool Waits(const ActionSpawnTileFromAnotherTile& action) const;
    bool Waits(const ActionPerformTileMovement& action) const;
    bool Waits(const ActionEndTurnCheckpoint& action) const;
    bool Waits(const ActionShuffle& action) const;
    bool Waits(const ActionSmallCrossExplosion& action) const;
    bool Waits(const ActionPropellerExplosion& action) const;
    bool Waits(const ActionFireWorksExplosion& action) const;
    bool WaitsForHit(const OptionalHit& hit, int tileId) const;
    bool IsOnItsWay(int tileId) const;

    // --- Showing ---
    template <class Action>
    void Show(const Action&, const Cells&) const {}
    void Show(const ActionRemoveHp& action, const Cells& cells) const;
    void Show(const ActionRemoveState& action, const Cells& cells) const;
    void Show(const ActionReplace& action, const Cells& cells) const;
    void Show(const ActionRemoveTile& action, const Cells& cells) const;
    void Show(const ActionVisualizeTileDestroy& action, const Cells& cells) const;
    void Show(const ActionSwapBoth& action, const Cells& cells) const;
    void Show(const ActionPerformTileMovement& action, const Cells& cells) const;
    void Show(const ActionSpawnFromSpawner& action, const Cells& cells) const;
    void Show(const ActionSpawn& action, const Cells& cells) const;
    void Show(const ActionSpawnTileFromAnotherTile& action, const Cells& cells) const;
    void Show(const ActionShuffle& action, const Cells& cells) const;
    void Show(const ActionAnimateMatches& action, const Cells& cells) const;
    void Show(const ActionRemoveBackgroundHp& action, const Cells& cells) const;
    void Show(const ActionCollectGoal& action, const Cells& cells) const;
    void Show(const ActionPauseForCoord& action, const Cells& cells) const;
    void Show(const ActionAddTile& action, const Cells& cells) const;
    void Show(const ActionPlayTileAnim& action, const Cells& cells) const;
    void Show(const ActionMoveTornadoTiles& action, const Cells& cells) const;
    void Show(const ActionMoveGondola& action, const Cells& cells) const;
    void Show(const ActionMoveTukTuk& action, const Cells& cells) const;
    void Show(const ActionMoveDirectionalBooster& action, const Cells& cells) const;
    void Show(const ActionLinebreakers& action, const Cells& cells) const;
    void Show(const ActionTripleCross& action, const Cells& cells) const;
    void Show(const ActionSmallCrossExplosion& action, const Cells& cells) const;
    void Show(const ActionBomb& action, const Cells& cells) const;
    void Show(const ActionBombBombCombine& action, const Cells& cells) const;
    void Show(const ActionDynamiteBlast& action, const Cells& cells) const;
    void Show(const ActionWhirlpool& action, const Cells& cells) const;
    void Show(const ActionBoltBoltCombine& action, const Cells& cells) const;
    void Show(const ActionCombineBoltRegularTile& action, const Cells& cells) const;
    void Show(const ActionSpawnBoltBoosterCombo& action, const Cells& cells) const;
    void Show(const ActionSpawnLightningBoltsChain& action, const Cells& cells) const;
    void Show(const ActionSpawnLightningBoltsFromPoint& action, const Cells& cells) const;
    void Show(const ActionPropellerFlight& action, const Cells& cells) const;
    void Show(const ActionPropellerComboFlight& action, const Cells& cells) const;
    void Show(const ActionPropellerExplosion& action, const Cells& cells) const;
    void Show(const ActionFireWorksFlight& action, const Cells& cells) const;
    void Show(const ActionFireWorksExplosion& action, const Cells& cells) const;
    void Show(const ActionPlaySkunkHit& action, const Cells& cells) const;
    void Show(const ActionLightning& action, const Cells& cells) const;
    void Show(const ActionItemShovel& action, const Cells& cells) const;
    void Show(const ActionItemBalloon& action, const Cells& cells) const;
    void Show(const ActionStartRain& action, const Cells& cells) const;
    void Show(const ActionComet& action, const Cells& cells) const;
    void Show(const ActionAward& action, const Cells& cells) const;
    void Show(const ActionVictory& action, const Cells& cells) const;
    void Show(const ActionBonusTimeTitle& action, const Cells& cells) const;
    void Show(const ActionStarWave& action, const Cells& cells) const;
    void Show(const ActionDimBoard& action, const Cells& cells) const;
    void Show(const ActionRealtimePause& action, const Cells& cells) const;
    void Show(const ActionTweenShakeBoard& action, const Cells& cells) const;
    void Show(const ActionPureHapticFeedback& action, const Cells& cells) const;
    void Show(const ActionCharacterAnimationPlay& action, const Cells& cells) const;

    void UpdateTiles(const CellSet& cells) const;
    // The tile of that cell stands there now; its picture hurries after it.
    void BringTileTo(Coords cell) const;
    // The new tile that a later action puts down; nothing if there is none.
    const Tile* FindNewTile(int tileId) const;
    void Pop(TileView& view, float seconds, float charge = 0) const;
    void Knock(int tileId) const;
    void Run(const Runner& runner, int id, Coords from, Coords step, int distance) const;
    // To a target, in an arc; its hits wait until it is there.
    void FlyTo(const char* view, int id, Coords from, Coords target, float delay = 0) const;
    void PopMatches(const ActionAnimateMatches& action, const Cells& cells) const;
    void PlayMatchSound() const;

    GridController& Board() const { return _turn.Board(); }
    TileTickPlayer& Ticks() const { return _turn.Board().Ticks(); }
    TileController& Tiles() const { return _turn.Board().Tiles(); }

    PlayedTurn& _turn;
    int _place;
};

}  // namespace Zelk
