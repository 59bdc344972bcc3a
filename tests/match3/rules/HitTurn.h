/*
 * Lets a test drive one turn's own systems by hand, leaving out the step that makes tiles settle.
 * Hits queued with Add are worked off by Run, pass after pass, and the actions recorded on the way
 * are then replayed on a copy of the starting board, which must end up equal to the live one. The
 * turn works on the level held here, so a test may change the level first, but then has to renew
 * the snapshot in before.
 */
#pragma once

#include "match3/rules/BoardText.h"
#include "match3/rules/turn/TurnDriver.h"

#include <gtest/gtest.h>

namespace Zelk {

// A turn in which nothing falls: hits land, and what follows from them, until the board is at rest.
class HitTurn {
public:
    explicit HitTurn(std::string_view board, uint32_t seed = 1) : HitTurn(ReadBoard(board), seed) {}
    explicit HitTurn(const Grid& board, uint32_t seed = 1) {
        level.grid = board;
        level.random.Reset(seed);
        auto settings = std::make_shared<SimulationSettings>();
        settings->SlotMachineRewards = {{SlotMachineRewardType::Propeller, {1, 1}},
                                        {SlotMachineRewardType::LineBreaker, {2, 1}},
                                        {SlotMachineRewardType::Bomb, {1, 2}}};
        params.Settings = settings;
        params.UsedKinds = {TileKinds::Green, TileKinds::Yellow, TileKinds::Blue, TileKinds::Red};
        // The marks come before the snapshot, or the replayed board would start out different from
        // the live one.
        level.grid.RefreshMultiSizeMarks();
        before = level.grid;
    }

    void Add(Coords target, DamageSource source, TileKinds kind = TileKinds::None, int uid = Hit::NeverFiltered) {
        Hit hit = CellHit(target, source, 1);
        hit.SourceKind = kind;
        hit.HitSourceUid = uid;
        turn.queue.AppendHit(0, hit);
    }
    void Run() {
        // isQuiet starts false, so at least one pass runs. The loop ends after a pass that popped
        // nothing and left the queue empty, provided no reaction is still cached.
        for (bool isQuiet = false; !isQuiet || !turn.reactions.IsReactionCacheEmpty(); ++turn.currentTurn) {
            // A failed assertion returns from Run, so a board that never rests skips the replay
            // check.
            ASSERT_LT(turn.currentTurn, 500) << turn.queue.ToString();
            const bool isPopped = turn.pop.ProcessNewMatches(turn, {}, {});
            // isQuiet still tells of the previous pass here; this pass sets it at its end.
            turn.reactions.HandleScheduledReactions(turn, isQuiet);
            turn.reactions.HandleDelayedReactions(turn);
            turn.reactions.HandleIceBar(turn);
            turn.reactions.HandleMetalBar(turn);
            for (const Coords coords : turn.reactions.NewBusyCells) turn.queue.AddBusyCell(coords);
            // Cleared once queued, so that the next pass doesn't add the same cells again.
            turn.reactions.NewBusyCells.Clear();
            turn.queue.Shift(turn.grid);
            isQuiet = !isPopped && !turn.queue.HasSomething();
        }
        Grid applied = before;
        record.Apply(applied);
        EXPECT_EQ(applied.FirstDifference(turn.grid), "") << record.ToString();
    }
    // One blow and all that it brings.
    void Land(Coords target, DamageSource source, TileKinds kind = TileKinds::None) {
        // A fresh effect id marks the hit as a blow of its own, where Add alone defaults to
        // NeverFiltered.
        Add(target, source, kind, level.TakeEffectId());
        Run();
    }

    const Cell& At(int x, int y) { return *turn.grid.GetCell({x, y}); }
    int Param(int x, int y, TileParamEnum param) { return At(x, y).Tile.GetParam(param); }
    template <class Action>
    int CountActions() const {
        int count = 0;
        // As gives null for an action of another type, so each match adds one.
        for (int place = 0; place < record.Actions.Count(); ++place)
            count += record.Actions.As<Action>(place) != nullptr;
        return count;
    }

    LevelState level;
    Grid before;
    SimulationInputParams params;
    GameSimulation record;
    GravitySystem::Memory memory;
    // Has to stay last: its initialiser uses the members above, which are initialised in the order
    // they are declared.
    Turn turn{level,
              level.grid,
              level.goals,
              level.spawn,
              level.random,
              params,
              record,
              memory.queue,
              memory.hits,
              memory.pop,
              memory.reactions,
              memory.settle,
              memory.targeting,
              memory.assist,
              memory.lastSettled,
              memory.immuneTiles};
};

}  // namespace Zelk
