/*
 * Keeps hits and lock removals in order of the step at which they fall due. HitPool owns the
 * entries and links them by index into chains, and every Queue on a pool shares its clock, its
 * free list and its hit ids. Hits are added with a delay and taken once their step has come, and
 * Shift then moves the clock on. Append moves entries from one queue to another without copying
 * them, which works only between queues of the same pool.
 */
#include "match3/rules/turn/Queue.h"

#include <algorithm>

namespace Zelk {

int HitPool::Take(int step) {
    // Hit ids start again from 0 whenever the pool was empty, so they give an order only among
    // entries that live at the same time.
    if (_used++ == 0) _nextHitId = 0;
    int entry = _free;
    if (entry == None) {
        entry = static_cast<int>(_entries.size());
        _entries.emplace_back();
    } else {
        _free = _entries[entry].next;
    }
    // A reused entry keeps its old hit and lock id, so the caller has to fill in what it needs.
    _entries[entry].next = None;
    _entries[entry].step = step;
    return entry;
}

void HitPool::Release(int entry) {
    _entries[entry].next = _free;
    _free = entry;
    --_used;
}

void HitPool::Release(Chain& chain) {
    while (!chain.IsEmpty()) Release(Unlink(chain));
}

// Keeps the chain sorted by step, with equal steps in order of arrival. Inserting 5 into 2, 5, 5,
// 8 puts it after the second 5.
void HitPool::Insert(Chain& chain, int entry) {
    const int step = _entries[entry].step;
    if (chain.IsEmpty()) {
        chain.first = chain.last = entry;
    } else if (_entries[chain.last].step <= step) {
        _entries[chain.last].next = entry;
        chain.last = entry;
    } else if (_entries[chain.first].step > step) {
        _entries[entry].next = chain.first;
        chain.first = entry;
    } else {
        // The walk needs no check for the end, because the last entry is known to have a later
        // step.
        int before = chain.first;
        while (_entries[_entries[before].next].step <= step) before = _entries[before].next;
        _entries[entry].next = _entries[before].next;
        _entries[before].next = entry;
    }
}

void HitPool::Merge(Chain& chain, Chain& other) {
    // An empty chain simply takes over the other one. Otherwise entries move singly and go behind
    // those of the same step. The two must be different chains, or the loop would never end.
    if (chain.IsEmpty()) {
        std::swap(chain, other);
        return;
    }
    while (!other.IsEmpty()) Insert(chain, Unlink(other));
}

// The chain must not be empty. The entry still counts as used until it is released or inserted
// again.
int HitPool::Unlink(Chain& chain) {
    const int entry = chain.first;
    chain.first = _entries[entry].next;
    if (chain.first == None) chain.last = None;
    _entries[entry].next = None;
    return entry;
}

bool Queue::IsDue(const HitPool::Chain& chain) const {
    // The chain is sorted, so its first entry answers for all. Overdue entries count as due.
    return !chain.IsEmpty() && _pool._entries[chain.first].step <= _pool._now;
}

bool Queue::Contains(const HitPool::Chain& chain, int step, const Hit& hit) const {
    for (int entry = chain.first; entry != HitPool::None; entry = _pool._entries[entry].next)
        if (_pool._entries[entry].step == step && _pool._entries[entry].hit == hit) return true;
    return false;
}

void Queue::AddHit(HitPool::Chain& chain, int step, const Hit& hit) {
    const int entry = _pool.Take(step);
    _pool._entries[entry].hit = hit;
    // The id is drawn after Take, which may have reset the counter, and it replaces the one that
    // came with the hit.
    _pool._entries[entry].hit.HitId = _pool._nextHitId++;
    _pool.Insert(chain, entry);
}

void Queue::AppendHit(int delay, const Hit& hit) {
    // The delay becomes a fixed step: at step 10 a delay of 3 gives 13. An equal hit for that step
    // is dropped, but one for another step is kept.
    const int step = _pool._now + delay;
    if (!Contains(_hits, step, hit)) AddHit(_hits, step, hit);
}

void Queue::AddFreezeLockRemoval(int delay, int lockId) {
    const int entry = _pool.Take(_pool._now + delay);
    _pool._entries[entry].lockId = lockId;
    _pool.Insert(_lockRemovals, entry);
}

void Queue::AppendSingleHitForEndTiles(const Hit& hit) {
    // End hits do not follow the clock. They all use step 0, so they stay in order of arrival
    // until TakeEndHit asks for them.
    if (!Contains(_endTiles, 0, hit)) AddHit(_endTiles, 0, hit);
}

void Queue::AddHitForEndCell(const Hit& hit) { AddHit(_endCells, 0, hit); }

void Queue::Append(Queue& other) {
    _pool.Merge(_hits, other._hits);
    _pool.Merge(_lockRemovals, other._lockRemovals);
    _pool.Merge(_endTiles, other._endTiles);
    _pool.Merge(_endCells, other._endCells);
    _busyCells = _busyCells | other._busyCells;
    other._busyCells = {};
}

// Who waits for the others of the same step.
static int GetRank(DamageSource source) {
    // Higher ranks land later. Propellers and skunks may choose their target on landing, so they
    // see what the other hits have left.
    if (HasAny(source, DamageSource::Gondola)) return 4;
    if (HasAny(source, DamageSource::Propeller)) return 3;
    if (HasAny(source, DamageSource::Skunk)) return 2;
    return HasAny(source, DamageSource::TapOrSwap) ? 1 : 0;
}

static void SortForLanding(std::vector<Hit>& hits, std::vector<Hit>& arrows) {
    const auto landsBefore = [](const Hit& a, const Hit& b) {
        const int rankA = GetRank(a.DamageSource), rankB = GetRank(b.DamageSource);
        return rankA != rankB ? rankA < rankB : a.HitId < b.HitId;
    };
    if (!std::is_sorted(hits.begin(), hits.end(), landsBefore)) std::sort(hits.begin(), hits.end(), landsBefore);

    // Arrows change places only with arrows.
    const auto isArrow = [](const Hit& hit) { return HasAny(hit.DamageSource, DamageSource::LineBreakerArrow); };
    arrows.clear();
    std::copy_if(hits.begin(), hits.end(), std::back_inserter(arrows), isArrow);
    // Nearer arrows go first, so that a blocker can stop those behind it. Arrow at distance 5,
    // bomb, arrow at distance 2 becomes arrow 2, bomb, arrow 5.
    std::sort(arrows.begin(), arrows.end(), [](const Hit& a, const Hit& b) {
        return a.HitDistance != b.HitDistance ? a.HitDistance < b.HitDistance : a.HitId < b.HitId;
    });
    auto arrow = arrows.begin();
    for (Hit& hit : hits)
        if (isArrow(hit)) hit = *arrow++;
}

void Queue::TakeCurrentHits(std::vector<Hit>& hits) {
    hits.clear();
    while (IsDue(_hits)) {
        const int entry = _pool.Unlink(_hits);
        hits.push_back(_pool._entries[entry].hit);
        // The hit has been copied out, so its entry can be used again by hits that are queued
        // during the landing.
        _pool.Release(entry);
    }
    SortForLanding(hits, _pool._arrows);
}

void Queue::TakeCurrentFreezeLockRemovals(std::vector<int>& lockIds) {
    lockIds.clear();
    while (IsDue(_lockRemovals)) {
        const int entry = _pool.Unlink(_lockRemovals);
        lockIds.push_back(_pool._entries[entry].lockId);
        _pool.Release(entry);
    }
}

bool Queue::TakeEndHit(const Grid& grid, Hit& hit) {
    // Tiles come before cells. An entry that fails the check below is already released and does
    // not come back.
    for (HitPool::Chain* chain : {&_endTiles, &_endCells}) {
        if (chain->IsEmpty()) continue;
        const int entry = _pool.Unlink(*chain);
        hit = _pool._entries[entry].hit;
        _pool.Release(entry);
        if (chain == &_endTiles ? grid.FindCellByTileId(hit.TargetTileId) != nullptr
                                : hit.HasTarget() || HasAny(hit.DamageSource, DamageSource::Skunk))
            return true;
    }
    return false;
}

void Queue::Shift(Grid& grid) {
    while (IsDue(_hits)) _pool.Release(_pool.Unlink(_hits));
    ++_pool._now;
    for (const Coords coords : _busyCells) {
        Cell* cell = grid.GetCell(coords);
        // The lower bound keeps a count of 0 at 0, while 3 becomes 2.
        if (cell) cell->IsBusy = std::max<int16_t>(cell->IsBusy, 1) - 1;
        if (cell && cell->IsBusy > 0) continue;
        _busyCells.Remove(coords);
        if (cell && cell->Is(CellState::InvinvibleWhileBusy)) cell->Remove(CellState::InvinvibleWhileBusy);
    }
}

// The entries go back to the pool for other queues. The cells keep their IsBusy counts, but this
// queue no longer counts them down.
void Queue::Clear() {
    for (HitPool::Chain* chain : {&_hits, &_lockRemovals, &_endTiles, &_endCells}) _pool.Release(*chain);
    _busyCells = {};
}

std::string Queue::ToString() const {
    std::string text = "Hits:";
    for (int entry = _hits.first; entry != HitPool::None; entry = _pool._entries[entry].next) {
        // Steps are shown relative to now, so a hit that is due reads 0.
        const Hit& hit = _pool._entries[entry].hit;
        text += " " + std::to_string(_pool._entries[entry].step - _pool._now) + ":" + base::ToText(hit.DamageSource) +
                Coords(hit.Target).ToString();
    }
    text += HasEndTilesToBlow() ? "\nEnd hits wait" : "\nNo end hits";
    text += "\nBusy cells:";
    for (const Coords coords : _busyCells) text += " " + coords.ToString();
    return text + "\n";
}

}  // namespace Zelk
