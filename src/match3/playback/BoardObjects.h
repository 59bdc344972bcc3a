#pragma once

#include "match3/rules/CellSet.h"
#include "match3/rules/HitWaitParams.h"

#include <vector>

namespace Zelk {

// What is on its way over the board: rockets, bombs, bolts, propellers. Each has the id that the turn gave it, by which
// its hits find it: a hit waits until the object has come to its cell. Until then the cell may be closed to falling
// tiles. How the object looks on its way is not known here.
class BoardObjects {
public:
    static constexpr float Unknown = 1e9f;

    // The turn has such an object; until it is launched, all its hits wait.
    void Announce(int id) { _announced.push_back(id); }
    void Launch(int id);
    // It will come to that cell, after so many seconds or when it is told.
    void Expect(int id, Coords cell, float seconds = Unknown, bool closesCell = true);
    // It has come to that cell, or to all.
    void Arrive(int id, Coords cell);
    void Arrive(int id);
    // Nothing enters the cell for so long.
    void Occupy(Coords cell, float seconds) { Expect(NoId, cell, seconds); }
    void Free(Coords cell) { Arrive(NoId, cell); }

    bool IsExpected(int id, Coords cell) const;
    bool IsExpected(int id) const;
    bool IsClosed(Coords cell) const { return _closed.Contains(cell); }

    void Step(float seconds);
    void Clear();

private:
    static constexpr int NoId = -1;
    struct Expected {
        int id;
        SmallCoords cell;
        float seconds;
        bool closesCell;
    };
    template <class Condition>
    void Remove(Condition condition);
    bool IsAnnounced(int id) const;

    std::vector<int> _announced;
    std::vector<Expected> _expected;
    CellSet _closed;
};

}  // namespace Zelk
