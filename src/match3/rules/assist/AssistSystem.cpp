/*
 * Chooses colours for open tiles and TNTs, and shuffles the board. Candidates are tried out in a
 * TileDefinition, and the turn's grid is written only once the tries are over. Colours then go in
 * through KeepTnts and KeepTiles, while a shuffle becomes one action that is recorded and applied
 * at once. Both draw on the turn's random source, so the number of tries affects later draws.
 */
#include "match3/rules/assist/AssistSystem.h"

#include "match3/rules/TileMapper.h"
#include "match3/rules/assist/TileDefinition.h"
#include "match3/rules/turn/Turn.h"

#include <algorithm>

namespace Zelk {

void AssistSystem::KeepTnts(Turn& turn, const TileDefinition& definition) {
    for (const auto& tnt : definition.Tnts()) {
        turn.grid.GetCell(tnt.coords)->TntKind = tnt.kind;
        turn.AddAction(ActionDefineTnt{tnt.coords, tnt.kind});
    }
}

void AssistSystem::KeepTiles(Turn& turn, const TileDefinition::OpenTiles& tiles) {
    for (const auto& [coords, isMatchable, kind] : tiles) {
        Tile& tile = turn.grid.GetCell(coords)->Tile;
        tile.Kind = kind;
        // The turn also learns the kind by tile id, apart from the tile on the grid.
        turn.OnTileKindDefined(tile.Id, kind);
    }
}

void AssistSystem::DefineTiles(Turn& turn, const AssistParams* params, int iteration) {
    // Once set, the flag is not cleared here by later loops.
    turn.level.assist.ShouldResetCoolDowns |= turn.isInitialLoop;
    // The initial loop is never assisted; it goes to BruteDefine, which then also asks for a
    // possible move.
    const bool isAssisted = params && params->Config && params->Config->SimulationsToRun > 0 &&
                            !params->Config->HelpLevels.empty() && !turn.isInitialLoop;
    if (isAssisted)
        DefineByAssistParams(turn, *params, iteration);
    else
        BruteDefine(turn, turn.isInitialLoop);
}

// Without three of a colour there is nothing to match.
static bool HasThreeOfAKind(const Grid& grid, const TileDefinition::OpenTiles& open) {
    KindCounts counts{};
    for (const Cell& cell : grid.Cells())
        if (cell.IsShuffable()) ++counts[static_cast<size_t>(cell.Tile.Kind)];
    // Open tiles count with the kind being tried, which the grid does not hold until KeepTiles.
    for (const auto& tile : open) {
        const Cell& cell = *grid.GetCell(tile.coords);
        if (cell.IsNoneOf(CellState::NotShuffable | CellState::Ivy) && !cell.HasMultiSizeCellReference() &&
            cell.Tile.IsNoneOf(TileState::NotShufflable))
            ++counts[static_cast<size_t>(tile.kind)];
    }
    return *std::max_element(counts.begin(), counts.end()) > 2;
}

void AssistSystem::BruteDefine(Turn& turn, bool possibleMovesRequired) {
    TileDefinition definition(turn.grid, turn.params.UsedKinds);
    if (definition.Open().IsEmpty() && definition.Tnts().IsEmpty()) return;
    // No colour helps a board that matches already. All tries are made all the same, for their draws.
    const bool isHopeless = definition.HasMatch();
    // The bound is inclusive, so there is one try more than BruteDefinitionAttempts. If none
    // passes, the last one is kept, so callers cannot rely on a board without matches.
    for (int attempt = 0; attempt <= BruteDefinitionAttempts; ++attempt) {
        definition.StandardDefine(turn.random, false);
        if (!isHopeless && !definition.HasMatch() && HasThreeOfAKind(turn.grid, definition.Open()) &&
            (!possibleMovesRequired || definition.HasPossibleMove(false)))
            break;
    }
    KeepTnts(turn, definition);
    KeepTiles(turn, definition.Open());
}

bool AssistSystem::Shuffle(Turn& turn, bool byBooster) {
    TileDefinition definition = TileDefinition::ForShuffle(turn.grid);
    for (int attempt = 0; attempt <= BruteDefinitionAttempts; ++attempt) {
        definition.ShuffleDefine(turn.random);
        // A shuffle must leave no ready match and at least one possible move.
        if (definition.HasMatch() || !definition.HasPossibleMove(true)) continue;
        // Tiles of one colour keep their order.
        ActionShuffle shuffle{.Moves = {}, .ByBooster = byBooster};
        KindCounts taken{};
        for (const auto& from : definition.Open()) {
            const Tile& tile = turn.grid.GetCell(from.coords)->Tile;
            int& skip = taken[static_cast<size_t>(tile.Kind)];
            // The number of tiles of this colour already placed. For the third red one it is 2:
            // the inner loop passes two red targets, takes the third, and then falls below 0, so
            // no further target is added. Targets of other colours do not lower it.
            int before = skip++;
            for (const auto& to : definition.Open())
                if (to.kind == tile.Kind && before-- == 0) shuffle.Moves.Add({tile.Id, to.coords});
        }
        // After all that is still on its way.
        turn.currentTurn = std::max(turn.currentTurn, turn.record.MaxTurn()) + 1;
        turn.AddAction(shuffle);
        // Recording comes first, then the grid is brought up to date here for what follows in the
        // turn.
        shuffle.Apply(turn.grid);
        // Whatever is recorded next comes after the shuffle.
        ++turn.currentTurn;
        return true;
    }
    // No try passed: the grid and the record are unchanged, though random draws have been used up.
    return false;
}

}  // namespace Zelk
