#pragma once

#include "match3/playback/BoardEvents.h"
#include "match3/rules/turn/Turn.h"

#include <functional>
#include <memory>

namespace Zelk {

class GridController;
class PlayedTurn;

// A turn as the rules have played it: what happened, and the level after it.
struct ComputedTurn {
    int follows = 0;  // so many turns and changes of the level
    GameSimulation record;
    LevelState after;
};
using SharedTurn = std::shared_ptr<const ComputedTurn>;

// The cells whose tiles match, without those beside them.
CellSet MatchedCoords(const ActionAnimateMatches& action);

// The cells that an action keeps from the actions after it. They go free when the last one lets go of this, so nothing
// that ends early, or never comes, holds up the turn.
class HeldCells {
public:
    HeldCells(PlayedTurn& turn, int place) : _turn(&turn), _place(place) {}
    HeldCells(const HeldCells&) = delete;
    ~HeldCells();

    void Release(Coords cell);
    void Release(const CellSet& cells);
    // Nothing after this action begins either, wherever it is, until all of this is let go, or others may pass.
    void HoldAll();
    void LetOthersPass();

private:
    base::Ref<PlayedTurn> _turn;
    int _place;
};
using Cells = std::shared_ptr<HeldCells>;

// One turn on its way over the screen. Each action begins when those before it have left its cells and what it waits
// for has come; the board that the player sees changes with it. Many run side by side, also with those of the turn
// before: that is as if the two were one.
class PlayedTurn : public base::Object {
public:
    // The first place is that of its first action among all since the board was last at rest.
    PlayedTurn(SharedTurn turn, int firstPlace, Grid& shown, GridController& board, BoardEvents& events);
    ~PlayedTurn() override;

    // Earlier turns still need those cells; null for the earliest.
    void Step(float seconds, const CellSet* earlier);
    CellSet PendingCells() const;
    // It could go on somewhere if there were no earlier turn.
    bool IsHeldUp() const { return _isHeldUp; }
    // All has begun and been let go. Tiles may still fall.
    bool IsDone() const { return _pending.empty() && _later.empty(); }

    // It has come to a stop, and will not go on by itself.
    bool IsGivenUp() const { return _isGivenUp; }
    // However far it has come: what must add up is told, and what it has changed around the board is put back.
    void Finish();
    float Pace() const { return _pace; }

    // --- For the views of actions ---
    const SharedTurn& Turn() const { return _turn; }
    const GameSimulation& Record() const { return _turn->record; }
    int FirstPlace() const { return _firstPlace; }
    Grid& Shown() { return _shown; }
    GridController& Board() { return _board; }
    BoardEvents& Events() { return _events; }
    // Whether that tile flies to the goals when it goes.
    bool Flies(int tileId) const { return _flying.contains(tileId); }
    // Of a tile that goes in this turn; below 0 if it has none.
    int SkinOf(int tileId) const { return _skins.contains(tileId) ? _skins.at(tileId) : -1; }
    void NoteSkin(const Tile& tile);
    // Whether the player has seen the tiles of that match go. What it hits waits for that.
    bool HasMatched(int match) const { return _matched[match]; }
    void NoteMatches(const ActionAnimateMatches& action);
    // Tiles run together there for so long; what they make comes after that.
    void Merge(Coords target, float seconds);
    bool IsMerging(Coords target) const { return _merging.Contains(target); }
    // The goals have that tile already, ahead of its turn. False if they had it before.
    bool NoteCollected(int tileId) { return _collected.insert(tileId).second; }
    bool IsCollected(int tileId) const { return _collected.contains(tileId); }
    // Never called once the turn is over or was cut short. Without a time: at once.
    void After(float seconds, std::function<void()> call);
    void Hold(const Cells& cells, float seconds) {
        After(seconds, [cells] {});
    }
    // The same, and nothing that follows in the turn begins meanwhile.
    void HoldAll(const Cells& cells, float seconds) {
        cells->HoldAll();
        Hold(cells, seconds);
    }
    // Called once when the turn ends, in whatever way.
    void Finally(std::function<void()> call) { _finally.push_back(std::move(call)); }
    // From here on the turn plays so many times as fast, and faster by `gain` with each second of it.
    void SetPace(float pace, float gain) {
        _pace = pace;
        _paceGain = gain;
    }

private:
    friend class HeldCells;
    struct Played {
        CellSet cells;  // that it still holds
        bool hasCells = false;
        bool isStarted = false, isHeld = false, holdsAll = false;
        bool IsDone() const { return isStarted && !isHeld && cells.IsEmpty(); }
    };
    struct Later {
        float seconds;
        std::function<void()> call;
    };

    void RunLater(float seconds);
    void Walk(const CellSet* earlier);
    bool IsNext(int place) const;
    void Start(int place);
    void Release(int place, const CellSet& cells);
    void LetGo(int place);
    void CheckProgress(float seconds);

    SharedTurn _turn;
    int _firstPlace;
    Grid& _shown;
    GridController& _board;
    BoardEvents& _events;
    std::vector<Played> _played;                        // by place in the record
    std::vector<int> _pending;                          // places of those that are not done, in order
    std::array<std::vector<int>, NoCell + 1> _waiting;  // places by cell, the next one last
    std::vector<Later> _later;
    std::vector<std::function<void()>> _finally;
    base::OrderedSet<int> _flying;
    base::OrderedMap<int, int> _skins;
    std::vector<bool> _matched;  // by the number of the match
    CellSet _merging;
    base::OrderedSet<int> _collected;
    float _pace = 1, _paceGain = 0;
    bool _isHeldUp = false, _isGivenUp = false, _isFinished = false;
    float _stillFor = 0;  // seconds in which nothing has gone on
};

}  // namespace Zelk
