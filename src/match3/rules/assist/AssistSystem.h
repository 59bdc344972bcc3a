#pragma once

#include "match3/rules/assist/Automatches.h"
#include "match3/rules/assist/GoalImpact.h"
#include "match3/rules/assist/TileDefinition.h"

#include <vector>

namespace Zelk {

struct Turn;

struct HelpLevelValues {
    float Threshold = 0;
    float GridIndex = 0;  // from 0, the least helpful colours, to 1
};

struct AimingValues {
    float WinLossModifier = 0;  // 0: the player's skill decides instead
    float UseDensityDefThreshold = 0;
    float AutomatchHelpThreshold = 0;
    int AutomatchHelpCooldown = 0;
};

// How strongly new tiles may help. All thresholds are about WinLossValueDiff.
struct AssistRules {
    AimingValues AimingToWin, AimingToLose;
    int GridHelpCooldown = 0;
    float SkipGridHelpCooldownThreshold = 0;
    std::vector<HelpLevelValues> HelpLevels;  // the first that is reached counts, else the last
    int MaxAutomatches = 0;
    float UsefulMovesOnlyThreshold = 0;
    int SimulationsToRun = 0;
    std::vector<float> LossValuePolynomial, WinValuePolynomial;
};

// One decision of the assist. Without a config, colours are chosen plainly.
struct AssistParams {
    const AssistRules* Config = nullptr;
    float WinValue = 0;
    float LossValue = 0;
    float AimToWinSkillModifier = 0;
    float AimToLoseSkillModifier = 0;
    bool AimAtWinningLevel = false;

    // How far the player is ahead of the moves that he has spent.
    float WinLossValueDiff() const;
    const AimingValues& Aim() const { return AimAtWinningLevel ? Config->AimingToWin : Config->AimingToLose; }
    bool IsInGridHelpCoolDown(int coolDown) const;
    std::string ToString() const;
};

// What the assist remembers from turn to turn of a level.
struct AssistMemory {
    int GridHelpCoolDown = 0;
    int AutoMatchesCoolDown = 0;
    bool ShouldResetCoolDowns = false;
};

// What one choice of colours offers the player: the most that any move does.
struct GenerateGridInfo {
    TileDefinition::OpenTiles Tiles;
    int PossibleBombCount = 0, UsefulBombCount = 0;
    int PossiblePropellerCount = 0;
    int PossibleLineBreakerCount = 0, UsefulLineBreakerCount = 0;
    int PossibleDiscoBallCount = 0, UsefulDiscoBallCount = 0;
    int UsefulMoves = 0;
    int PossiblePowerUpCount = 0, EstimatedMoveDamage = 0;  // only for the log

    float Helpfulness() const;
    std::string ToString() const;
};

// Chooses the colours of new tiles, and shuffles.
class AssistSystem {
public:
    // Without parameters the colours are plain: no match, and on a new board a move.
    void DefineTiles(Turn& turn, const AssistParams* params, int iteration);
    // False when no order of the tiles leaves a move and no match; the board is then as it was.
    bool Shuffle(Turn& turn, bool byBooster);

    // The place of the colours to take, sorted by how much they help.
    static int SelectGrid(std::vector<GenerateGridInfo>& grids, const AssistParams& params, AssistMemory& memory,
                          bool isWon = false);

private:
    static constexpr int BruteDefinitionAttempts = 100;  // beside the first one
    static constexpr int SimulationsToRunCap = 40;

    static void KeepTnts(Turn& turn, const TileDefinition& definition);
    static void KeepTiles(Turn& turn, const TileDefinition::OpenTiles& tiles);
    void BruteDefine(Turn& turn, bool possibleMovesRequired);

    // AssistSystem_candidates.cpp
    void DefineByAssistParams(Turn& turn, const AssistParams& params, int iteration);
    // The new tiles that have got their colours by it.
    CellSet AddAutoMatches(Turn& turn, const AssistParams& params);
    // Finds the swaps in which the colours of open tiles have a part, and measures all others, once for all candidates.
    GenerateGridInfo MeasureFarSwaps(const Grid& grid, TileDefinition& definition, const CellSet& goalCoords,
                                     GoalImpact& impact);
    void Measure(const Turn& turn, TileDefinition& definition, const CellSet& goalCoords, GoalImpact& impact,
                 GenerateGridInfo& info);

    Automatches _automatches;
    std::vector<GenerateGridInfo> _allGrids;
    SearchMatchesSystem::Moves _moves, _farMoves, _specialMoves;
    std::vector<std::pair<Coords, Coords>> _nearSwaps;
    MechanicTargetingManager _targeting;
    Grid _candidate;
};

}  // namespace Zelk
