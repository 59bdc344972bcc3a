#pragma once

#include "match3/rules/search/SearchMatchesSystem.h"
#include "match3/rules/turn/GravitySystem.h"
#include "match3/rules/turn/SpecialTileSystem.h"

namespace Zelk {

// The systems of a turn with their memory, which stays for the next one.
struct GravitySystem::Memory {
    HitPool hits;
    Queue queue{hits};
    PopSystem pop;
    TileHitReactionHandler reactions;
    SettleTilesSystem settle;
    MechanicTargetingManager targeting;
    AssistSystem assist;
    LastSettledTiles lastSettled;
    std::vector<TileIds> immuneTiles;
    SpecialTileCalculationResult swapSpecials;
    SearchMatchesSystem::Matches matches;
    FallRoutes routes;
    GameSimulation trial;
};

// One turn while it is played.
class TurnDriver {
public:
    TurnDriver(GravitySystem::Memory& memory, LevelState& level, const SimulationInputParams& params,
               GameSimulation& record, const AssistParamsProvider* assist);

    void Play(const PlayerInput& input);
    // Goes no further than to the first change.
    bool WouldChange(const PlayerInput& input);

private:
    // What follows a won level, each until it is done.
    enum class EndGameAction : uint8_t { TellAboutVictory, TryUsingSuperBoost, ShowBonusTime, DestroyBoosts, Comets };

    void Begin(const PlayerInput& input);
    bool HasChanged() const;
    void IncrementCurrentTurn();
    bool ProcessNewMatches(const CoordsList& preferredCoords, bool filterUndefined);
    Coords TakeRandom(CoordsList& coords);
    void ReplaceTile(Cell& cell, TileAsset asset, Creator creator, bool isVisible);

    // Falling and matching until the board is at rest (TurnDriver.cpp). False when it never is.
    bool MainSimulationLoop();
    bool Cascade(int& iteration);
    void CountPass(int& iteration) const;
    std::string Describe() const;
    bool TryShuffle();
    void DefineTiles(int iteration);
    bool RunGravitySimulation();
    bool AlmostEmptyRemoveAllTiles();

    // The player's input (TurnDriver_input.cpp). False when it does nothing.
    bool ApplyInput(const PlayerInput& input);
    bool SwapTilesIfPossible(Coords first, Coords second);
    void AppendSwapHit(Coords target, Coords from);
    int GetTilesImmuneToSpecial(const CoordsList& swapped);
    void CombineSpecials(Queue& queue, int immuneTiles, Cell& first, Cell& second);
    void CombineWithColorBomb(Queue& queue, int immuneTiles, Cell& colorBomb, Cell& other);
    void CombineWithPropeller(Queue& queue, int immuneTiles, Cell& propeller, Cell& other, Cell& target);
    void CombinePropellers(Queue& queue, int immuneTiles, Cell& first, Cell& second);
    void Consume(Queue& queue, Cell& cell);
    void Celebrate(Match3CharacterAnim animation);
    bool TriggerBoosterAtCoordIfPossible(Coords coords);
    bool UseItem(const PlayerInput& input);
    bool CreateSpecialTile(const PlayerInput& input);
    bool UseShovel(Coords target);
    bool UseBalloon(Coords target);
    bool UseWind(Coords first, Coords second);
    void UseRain(float percent);
    bool UseDirectionalBooster(Coords target, CardinalDirections direction);

    // Before and after it (TurnDriver_end.cpp)
    void PreProcess();
    void MoveTornadoes();
    void DestroyByTornado(Cell& cell);
    void PostProcess();
    bool TickDown();
    void RestoreHealth();
    bool WasHit(int tileId) const;
    void PlacePendingBoosters();
    void PlacePendingBoosters(CoordsList& cells, bool isButler);
    void Win();
    bool Execute(EndGameAction action);
    void UseSuperBoost();
    static Hit EndGameHit(const Cell& cell);
    bool DestroyNextBoost();
    void SendComets();

    GravitySystem::Memory& _memory;
    Turn _turn;
    Grid& _grid;
    const AssistParamsProvider* _assist;
    const NetRandomGenerationValues _startWords;
    const int _firstNewTileId;
    const LevelState* _before = nullptr;  // of a trial
    bool _isWon = false;
    FixedList<EndGameAction, 8> _endGame;  // still to do
    bool _isDestroyingBoosts = false;
    CoordsList _boostsToDestroy;
    int _remainingMoves;
    int _almostEmptyCooldown = 3;
    int _tilesAtStart = 0;
};

}  // namespace Zelk
