#pragma once

#include "match3/rules/HitIdentifier.h"
#include "match3/rules/turn/Queue.h"
#include "match3/rules/turn/SpecialTileCalculation.h"

#include <deque>
#include <span>
#include <vector>

namespace Zelk {

struct Turn;

// Lands hits: on the layers of a cell, on a tile, and on what follows from its death.
class PopSystem {
public:
    // Forgets the last turn.
    void Clear();

    // Matches become hits, and everything that is due in this step lands. True when something was hit.
    bool ProcessNewMatches(Turn& turn, std::span<const Match> matches, const CoordsList& preferredCoords);

    // Lands the due hits of a queue, which also takes what follows from them.
    bool ApplyDamageToCells(Turn& turn, Queue& cellsToDamage, const SpecialTileCalculationResult* specials = nullptr);

    // A layer of the cell itself: true when the hit was for it.
    bool TryApplyCellStateHit(Turn& turn, Cell& cell, bool allowIvyHit, bool allowBackgroundHit,
                              const OptionalHit& hit);

    // Kills the tile of a cell at once, with all that its death brings.
    void KillTile(Turn& turn, Queue& cellsToDamage, Cell& cell, const OptionalHit& hit,
                  bool forceSkipDestroyAnim = false);
    bool DamageEndTileAndCell(Turn& turn);

    // A frame has lost its animal; it looks for another one after the hits of this step.
    void MarkAnimalReceivedDamage(Coords coords, int tileId, const HitWaitParams& hit);

private:
    static constexpr int BombRadius = 2;

    // Matches (PopSystem.cpp)
    void AddSimpleMatchesToQueue(Turn& turn, Queue& queue, std::span<const Match> matches,
                                 const SpecialTileCalculationResult& specials, bool inputMatches);
    int GetMatchHitSourceUid(Turn& turn, const Match& match);

    // Hits (PopSystem_hits.cpp)
    struct TargetPicks {
        int gondolas = 0, beehives = 0, magicHats = 0;
    };
    Cell* FindTarget(Turn& turn, const Hit& hit, TargetPicks& picks);
    Cell* SelectTarget(Turn& turn, const Hit& hit, TargetPicks& picks);
    bool LandHit(Turn& turn, Queue& cellsToDamage, Cell& cell, const Hit& hit,
                 const SpecialTileCalculationResult* specials);
    // False when the same source has hit the same thing before.
    bool PassesHitFilter(const Grid& grid, const Cell& cell, const Hit& hit);
    bool TryApplySingleCellDamage(Turn& turn, Queue& cellsToDamage, Cell& cell, const Hit& hit,
                                  const SpecialTileCalculationResult* specials);
    void ApplySingleDamageToTile(Turn& turn, Queue& cellsToDamage, Cell& mainCell, Cell& cell, const Hit& hit,
                                 const SpecialTileCalculationResult* specials);
    void ApplyTileDeath(Turn& turn, Queue& cellsToDamage, Cell& mainCell, const Hit& hit, bool isCollected,
                        const SpecialTileCalculationResult* specials);
    void HandleAdditionalHitEffects(Turn& turn, Queue& cellsToDamage, Cell& cell, const Hit& hit);
    void BlockLineBreaker(const Hit& hit);

    // Layers (PopSystem_layers.cpp)
    bool TryApplyDirectDamageToCell(Turn& turn, Cell& cell, const HitWaitParams& hit);
    void DamageWalls(Turn& turn, const Cell& cell, const OptionalHit& hit);

    // Death (PopSystem_death.cpp)
    void Fire(Turn& turn, Queue& followUp, Cell& cell, int immuneTiles, const OptionalHit& hit);
    void HandleTileDeath(Turn& turn, Queue& followUp, Cell& cell, int immuneTiles, int busyTime, const OptionalHit& hit,
                         bool forceSkipDestroyAnim);

    // Animals in frames (PopSystem_animals.cpp)
    struct HiddenAnimal {
        int tileId;
        SmallCoords coords;
        HitWaitParams hit;
    };
    void HandleAnimals(Turn& turn, Queue& cellsToDamage);
    bool TryToHideAnimalNear(Turn& turn, const HiddenAnimal& animal);
    bool TryToPutAnimalInRandomCellAround(Turn& turn, Coords from);
    bool TryToPutAnimalInCell(Turn& turn, Coords to, Coords from);
    void RemoveAllFrames(Turn& turn, Queue& cellsToDamage, const OptionalHit& hit);

    struct MatchUid {
        Match match;
        int uid;
    };

    SpecialTileCalculationResult _specials;
    std::vector<MatchUid> _matchUids;  // of the batch being popped
    int _matchesCounter = 0;           // batches in this turn
    int _skunksSprayed = 0;            // by other skunks
    std::vector<HitIdentifier> _hitFilter;
    struct StruckWall {
        int source;
        SmallCoords cell, beyond;

        friend bool operator==(const StruckWall& a, const StruckWall& b) {
            return a.source == b.source &&
                   ((a.cell == b.cell && a.beyond == b.beyond) || (a.cell == b.beyond && a.beyond == b.cell));
        }
    };
    std::vector<StruckWall> _struckWalls;
    std::vector<BoostInfo> _blockedLineBreakers;  // arrows that a tile has stopped
    std::vector<HiddenAnimal> _hiddenAnimals;
    std::vector<int> _lockIds;
    // Hits being landed. What a death sets off at once lands before the rest, so there is a list for each depth.
    std::deque<std::vector<Hit>> _landing;
    size_t _depth = 0;
};

// A dying tile of open colour gets one now.
void DefineTileKindOnDie(Turn& turn, Tile& tile);

}  // namespace Zelk
