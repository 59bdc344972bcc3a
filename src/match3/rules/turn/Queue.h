#pragma once

#include "match3/rules/Hit.h"

#include <string>
#include <vector>

namespace Zelk {

// The hits of one turn, each in its place until it has landed. All queues of the turn chain them by number, so a
// follow-up queue costs nothing and joins another without copying.
class HitPool {
public:
    // Ordered by step, and within a step as they came.
    struct Chain {
        int first = None, last = None;
        bool IsEmpty() const { return first == None; }
    };

private:
    friend class Queue;

    static constexpr int None = -1;
    struct Entry {
        int next;
        int step;
        int lockId;  // of a freeze lock that ends; a chain holds either hits or these
        Hit hit;
    };

    int Take(int step);
    void Release(int entry);
    void Release(Chain& chain);
    void Insert(Chain& chain, int entry);
    void Merge(Chain& chain, Chain& other);
    int Unlink(Chain& chain);  // the first entry

    std::vector<Entry> _entries;
    int _free = None;
    int _used = 0;
    int _now = 0;  // the step in which all queues are
    int _nextHitId = 0;
    std::vector<Hit> _arrows;  // of the hits being sorted
};

// Damage that waits: hits by delay in steps (0: now), what has to happen before them, hits for the quiet end of the
// turn, and the cells that are busy. Hits still at 0 when the queue shifts are gone.
class Queue {
public:
    explicit Queue(HitPool& pool) : _pool(pool) {}
    ~Queue() { Clear(); }
    Queue(const Queue&) = delete;
    Queue& operator=(const Queue&) = delete;

    bool HasCellsToDamage() const { return !_hits.IsEmpty(); }
    bool HasEndTilesToBlow() const { return !_endTiles.IsEmpty() || !_endCells.IsEmpty(); }
    // End hits do not count.
    bool HasSomething() const { return !_hits.IsEmpty() || !_lockRemovals.IsEmpty() || !_busyCells.IsEmpty(); }

    // Not again when an equal hit waits for the same step.
    void AppendHit(int delay, const Hit& hit);
    void AddFreezeLockRemoval(int delay, int lockId);
    void AppendSingleHitForEndTiles(const Hit& hit);
    void AddHitForEndCell(const Hit& hit);
    void AddBusyCell(Coords cell) { _busyCells.Add(cell); }
    // Takes over everything; the other one is empty then.
    void Append(Queue& other);

    // The hits that are due, in the order in which they land: others, swaps and taps, skunks, propellers, gondolas;
    // arrows among themselves by distance. The list is the caller's.
    void TakeCurrentHits(std::vector<Hit>& hits);
    void TakeCurrentFreezeLockRemovals(std::vector<int>& lockIds);
    // The next one whose target is still there. What it passes over is gone.
    bool TakeEndHit(const Grid& grid, Hit& hit);
    // One step on, for all queues of the turn.
    void Shift(Grid& grid);
    void Clear();
    std::string ToString() const;

private:
    bool IsDue(const HitPool::Chain& chain) const;
    bool Contains(const HitPool::Chain& chain, int step, const Hit& hit) const;
    void AddHit(HitPool::Chain& chain, int step, const Hit& hit);

    HitPool& _pool;
    HitPool::Chain _hits;
    HitPool::Chain _lockRemovals;
    HitPool::Chain _endTiles;
    HitPool::Chain _endCells;
    CellSet _busyCells;
};

}  // namespace Zelk
