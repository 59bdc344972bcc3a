/*
 * Plays the recorded actions of one turn on the screen, side by side where their cells allow it.
 * The constructor queues each action at its cells; Step then runs the calls that are due, starts
 * what has become free and watches for a standstill. A started action gets a HeldCells, and when
 * the last copy goes, its cells leave the queues and the next action there can begin. _played and
 * _waiting describe the same holds, so they must change together.
 */
#include "match3/playback/PlayedTurn.h"

#include "match3/playback/ActionViews.h"
#include "match3/view/GridController.h"

namespace Zelk {

HeldCells::~HeldCells() {
    if (_turn) _turn->LetGo(_place);
}
void HeldCells::Release(Coords cell) {
    CellSet cells;
    cells.Add(cell);
    Release(cells);
}
void HeldCells::Release(const CellSet& cells) {
    if (_turn) _turn->Release(_place, cells);
}
void HeldCells::HoldAll() {
    if (_turn) _turn->_played[_place].holdsAll = true;
}

void HeldCells::LetOthersPass() {
    if (_turn) _turn->_played[_place].holdsAll = false;
}

CellSet MatchedCoords(const ActionAnimateMatches& action) {
    CellSet cells = action.SimpleMatchCoords | action.FlyingCoords;
    for (const auto& converging : action.BoostConvergeEvents) cells.Add(converging.Source);
    return cells;
}

// What stands beside a match need not wait for it, nor the match for that.
static CellSet CellsOf(const GameSimulation& record, int place) {
    const auto* matches = record.Actions.As<ActionAnimateMatches>(place);
    return matches ? MatchedCoords(*matches) : record.AffectedCoords(place);
}

PlayedTurn::PlayedTurn(SharedTurn turn, int firstPlace, Grid& shown, GridController& board, BoardEvents& events)
    : _turn(std::move(turn)), _firstPlace(firstPlace), _shown(shown), _board(board), _events(events) {
    const int count = Record().Actions.Count();
    _played.resize(count);
    _matched.resize(Record().MatchIds.size());
    // Going backwards puts the earliest place at the end of each cell's list, where IsNext looks.
    // If places 0 and 3 share a cell, its list is {3, 0}, and 3 is next once 0 has been erased.
    for (int place = count - 1; place >= 0; place--) {
        Played& played = _played[place];
        played.cells = CellsOf(Record(), place);
        const auto* goal = Record().Actions.As<ActionCollectGoal>(place);
        if (goal && M3Settings::Get().IsGoalFlyingAllowed(goal->GoalType)) _flying.insert(goal->TileId);
        // Kept apart because the cells shrink as they are released: an action that has let go of
        // its last one must not pass for one that had none.
        played.hasCells = !played.cells.IsEmpty();
        for (const Coords cell : played.cells) _waiting[IndexOf(cell)].push_back(place);
    }
    for (int place = 0; place < count; place++) _pending.push_back(place);
    _board.Ticks().BuildFreeFallTargetPriority(Record(), firstPlace);
    for (int place = 0; place < count; place++) ActionViews(*this, place).Announce();
}

PlayedTurn::~PlayedTurn() {
    EndLife();  // held cells have nobody to go back to
}

void PlayedTurn::Step(float seconds, const CellSet* earlier) {
    constexpr float fastest = 6;  // the eye still follows
    if (_pace < fastest) _pace += _paceGain * seconds;
    RunLater(seconds);
    Walk(earlier);
    CheckProgress(earlier ? 0 : seconds / _pace);  // a fast turn is not given up sooner
}

CellSet PlayedTurn::PendingCells() const {
    CellSet cells;
    for (const int place : _pending) cells = cells | _played[place].cells;
    return cells;
}

void PlayedTurn::Finish() {
    _isFinished = true;
    // The exchange marks each action as started, so Skip reaches just those that had not begun,
    // and a second Finish reaches none.
    for (int place = 0; place < Record().Actions.Count(); place++)
        if (!std::exchange(_played[place].isStarted, true)) base::Guard([&] { ActionViews(*this, place).Skip(); });
    for (const auto& call : std::exchange(_finally, {})) base::Guard([&] { call(); });
}

void PlayedTurn::NoteSkin(const Tile& tile) {
    if (const auto skin = TileResourceSelector::SkinOf(tile)) _skins[tile.Id] = *skin;
}

void PlayedTurn::NoteMatches(const ActionAnimateMatches& action) {
    std::fill_n(_matched.begin() + action.FirstMatch, action.MatchCount, true);
}

void PlayedTurn::Merge(Coords target, float seconds) {
    if (IsMerging(target)) return;
    _merging.Add(target);
    After(seconds, [this, target] { _merging.Remove(target); });
}

void PlayedTurn::After(float seconds, std::function<void()> call) {
    if (seconds > 0)
        _later.push_back({seconds, std::move(call)});
    else
        call();
}

void PlayedTurn::RunLater(float seconds) {
    // Calls may add more.
    for (size_t i = 0, count = _later.size(); i < count; i++) {
        if (_isFinished || (_later[i].seconds -= seconds) > 0) continue;
        // Moved out first, since the call may add to _later and so move its elements. The empty
        // function left behind marks the entry for removal below, and what the call had captured
        // is let go at the end of this round.
        const auto call = std::exchange(_later[i].call, nullptr);
        base::Guard([&] { call(); });
    }
    std::erase_if(_later, [](const Later& later) { return !later.call; });
}

// Starts the pending actions that are free, in order. One that lets go within Start is done before
// the next is looked at, so a chain of instant actions can run in one step.
void PlayedTurn::Walk(const CellSet* earlier) {
    bool isFirst = !earlier;
    _isHeldUp = false;
    for (const int place : _pending) {
        Played& played = _played[place];
        if (!played.isStarted) {
            const ActionViews view(*this, place);
            if (!played.hasCells && !isFirst) {
                // What belongs to no cell comes when all before it is done, and what follows waits with it.
                if (view.LetsOthersPass()) continue;
                break;
            }
            const bool isFree = !earlier || (played.cells & *earlier).IsEmpty();
            const bool isNext = IsNext(place);
            _isHeldUp = _isHeldUp || (isNext && !isFree);
            if (isFree && isNext && !view.MustWait()) Start(place);
        }
        if (played.isStarted && played.isHeld && played.holdsAll) break;
        isFirst = isFirst && played.IsDone();
        // An action without cells that still has to wait keeps back everything after it, even when
        // it is the first.
        if (!played.isStarted && !played.hasCells) break;
    }
    std::erase_if(_pending, [this](int place) { return _played[place].IsDone(); });
}

// back() needs an entry: Release takes a cell off the action and off the list together, so a cell
// that is still held is still listed. Without cells the answer is true.
bool PlayedTurn::IsNext(int place) const {
    for (const Coords cell : _played[place].cells)
        if (_waiting[IndexOf(cell)].back() != place) return false;
    return true;
}

// The local pointer goes at the end. If Play keeps no copy, LetGo runs right here and the action
// is done at once.
void PlayedTurn::Start(int place) {
    _played[place].isStarted = _played[place].isHeld = true;
    _stillFor = 0;
    const auto cells = std::make_shared<HeldCells>(*this, place);
    base::Guard([&] { ActionViews(*this, place).Play(cells); });
}

void PlayedTurn::Release(int place, const CellSet& cells) {
    Played& played = _played[place];
    for (const Coords cell : played.cells& cells) std::erase(_waiting[IndexOf(cell)], place);
    played.cells = played.cells - cells;
}

void PlayedTurn::LetGo(int place) {
    Release(place, _played[place].cells);
    _played[place].isHeld = false;
    _stillFor = 0;
}

// Whatever an action waits for, the player does not wait for ever.
void PlayedTurn::CheckProgress(float seconds) {
    constexpr float longest = 7;
    // Start and LetGo set this to 0 as well. A turn behind another one passes 0 seconds, so
    // waiting for its turn does not count.
    _stillFor = _board.Ticks().AnyMoved() ? 0 : _stillFor + seconds;
    if (_stillFor < longest || _isGivenUp) return;
    std::string stuck;
    for (size_t i = 0; i < _pending.size() && i < 5; i++) {
        Record().Actions.Visit(_pending[i], [&](const auto& action) { stuck += " " + base::TypeName(typeid(action)); });
        for (const Coords cell : Record().AffectedCoords(_pending[i])) stuck += cell.ToString();
    }
    base::LogError("A turn has come to a stop at{}", stuck);
    // Cells held by these calls come back through LetGo here. With both lists empty IsDone is
    // true, and the flag keeps the standstill from being told twice.
    _later.clear();
    _pending.clear();
    _isGivenUp = true;
    _events.Stuck.Guarded(stuck);
}

}  // namespace Zelk
