/*
 * Keeps a list of waits, each with an id, a cell and a countdown, and answers from it what is
 * still to come and which cells are closed. A wait ends when Step runs its time out or Arrive
 * names it. An announced id counts as expected at every cell until it is launched.
 */
#include "match3/playback/BoardObjects.h"

#include <algorithm>

namespace Zelk {

void BoardObjects::Launch(int id) { std::erase(_announced, id); }

void BoardObjects::Expect(int id, Coords cell, float seconds, bool closesCell) {
    if (seconds <= 0) return;
    _expected.push_back({id, cell, seconds, closesCell});
    if (closesCell) _closed.Add(cell);
}

template <class Condition>
void BoardObjects::Remove(Condition condition) {
    if (std::erase_if(_expected, condition) == 0) return;
    // Built anew from what is left, because two waits may close the same cell, and it must stay
    // closed until both are gone.
    _closed = {};
    for (const Expected& expected : _expected)
        if (expected.closesCell) _closed.Add(expected.cell);
}

void BoardObjects::Arrive(int id, Coords cell) {
    Remove([&](const Expected& expected) { return expected.id == id && Coords(expected.cell) == cell; });
}

void BoardObjects::Arrive(int id) {
    Launch(id);
    Remove([&](const Expected& expected) { return expected.id == id; });
}

bool BoardObjects::IsAnnounced(int id) const {
    return std::find(_announced.begin(), _announced.end(), id) != _announced.end();
}

bool BoardObjects::IsExpected(int id, Coords cell) const {
    return IsAnnounced(id) || std::any_of(_expected.begin(), _expected.end(), [&](const Expected& expected) {
               return expected.id == id && Coords(expected.cell) == cell;
           });
}

bool BoardObjects::IsExpected(int id) const {
    return IsAnnounced(id) ||
           std::any_of(_expected.begin(), _expected.end(), [&](const Expected& expected) { return expected.id == id; });
}

void BoardObjects::Step(float seconds) {
    bool anyCame = false;
    // The |= does not stop at the first that came, so the others are counted down too.
    for (Expected& expected : _expected) anyCame |= (expected.seconds -= seconds) <= 0;
    if (anyCame) Remove([](const Expected& expected) { return expected.seconds <= 0; });
}

void BoardObjects::Clear() {
    _announced.clear();
    _expected.clear();
    _closed = {};
}

}  // namespace Zelk
