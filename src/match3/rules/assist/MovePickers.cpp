/*
 * Picks moves in three ways without changing the level. The first scores moves by the matches they
 * make and by the goal cells they reach, which GoalSearch estimates without playing. The second
 * takes an obviously strong move if there is one, and otherwise simulates the moves one by one and
 * compares the weight of board and goals before and after. The third gathers all equally good
 * moves for a hint, and falls back on the first when none is worth anything.
 */
#include "match3/rules/assist/MovePickers.h"

#include "base/Log.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/assist/GoalImpact.h"

#include <algorithm>

namespace Zelk {

using Moves = SearchMatchesSystem::Moves;

namespace {

// The specials of the two cells of a move.
struct Pair {
    TileSpeciality first, second;

    Pair(const Grid& grid, const PossibleMove& move)
        : first(grid.GetCell(move.FirstCell)->Tile.Speciality),
          second(grid.GetCell(move.SecondCell)->Tile.Speciality) {}

    bool Has(TileSpeciality one) const { return first == one || second == one; }
    // A TileSpeciality fits the template below equally well, and then the plain function wins:
    // AreBoth(Bomb) compares values, while AreBoth(IsLineBreaker) calls the function.
    bool AreBoth(TileSpeciality one) const { return first == one && second == one; }
    template <class Predicate>
    bool AreBoth(Predicate is) const {
        return is(first) && is(second);
    }
    template <class Predicate>
    bool Are(TileSpeciality one, Predicate other) const {
        return (first == one && other(second)) || (second == one && other(first));
    }
};

bool IsRegularBooster(TileSpeciality speciality) {
    return IsLineBreaker(speciality) || speciality == TileSpeciality::Bomb;
}

// Counts the cells that a move reaches and that matter for the open goals.
class GoalSearch {
public:
    // The order of the members matters: goalCoords is worked out from the grid once its large
    // tiles are marked, and _impact keeps a reference to _targeting. A copy of this object would
    // still refer to the targeting of the first, so it has to stay where it is built.
    GoalSearch(const LevelState& level, const SimulationInputParams& params)
        : random(level.random),
          grid(WithLargeTiles(level.grid)),
          goalCoords(level.goals.CalculateGoalRelatedCoords(grid)),
          _impact({grid, level.goals, random, *params.Settings}, _targeting, goalCoords) {
        _targeting.Init(grid, level.goals);
    }
    int CountReached(const PossibleMove& move) { return _impact.GetAffectedGoalCoords(move).Count(); }

    RandomSystem random;
    Grid grid;
    const CellSet goalCoords;

private:
    static Grid WithLargeTiles(Grid grid) {
        grid.RefreshMultiSizeMarks();
        return grid;
    }

    MechanicTargetingManager _targeting;
    GoalImpact _impact;
};

}  // namespace

namespace UsefulMovesPicker {

static int ScoreOf(const PossibleMove& move, const Grid& grid, const CellSet& goalCoords) {
    const auto isUseful = [&](const Match& match, TileSpeciality special) {
        return CanAffectGoalCoords(match, special, grid, goalCoords);
    };
    int score = 0;
    for (int place = 0; place < move.Matches.Count(); ++place) {
        const Match& match = move.Matches[place];
        if (match.MatchType == MatchType::Square) {
            score += 7;
            continue;
        }
        const bool isVertical = match.GetSimplifiedDirections() == SimplifiedDirections::Vertical;
        const TileSpeciality line = isVertical ? TileSpeciality::ColumnBreaker : TileSpeciality::RowBreaker;
        if (match.Length == 3) score += 1;
        if (match.Length == 4) score += isUseful(match, line) ? 15 : 10;
        if (match.Length > 4) score += isUseful(match, TileSpeciality::ColorBomb) ? 75 : 50;
        // Each overlap with an earlier match adds points, so a pair counts once: two crossing
        // threes give 1 + 1 + 20 = 22, or 32 when a bomb there could reach a goal. A match longer
        // than four takes no such bonus of its own.
        for (int before = 0; before < place && match.Length <= 4; ++before)
            if (match.AnyOverlap(move.Matches[before])) score += isUseful(match, TileSpeciality::Bomb) ? 30 : 20;
    }
    return score;
}

std::optional<PossibleMove> GetBestPossibleMove(const LevelState& level, const SimulationInputParams& params,
                                                bool selectRandomMove) {
    static constexpr int GoodScore = 40, BetterThanGoals = 50;
    GoalSearch search(level, params);
    Moves moves;
    SearchMatchesSystem::SearchForAllPossibleMoves(search.grid, moves);
    if (moves.empty()) return {};

    const PossibleMove* best = nullptr;
    const PossibleMove* bestForGoals = nullptr;
    int bestScore = 0, mostGoals = 0;
    for (const PossibleMove& move : moves) {
        // A move that sets a new record for goals is not scored. The others compete on score,
        // where >= lets the first one in even at 0 and hands ties to the later one.
        if (const int goals = search.CountReached(move); goals > mostGoals) {
            bestForGoals = &move;
            mostGoals = goals;
        } else if (const int score = ScoreOf(move, search.grid, search.goalCoords); score >= bestScore) {
            best = &move;
            bestScore = score;
        }
    }
    // A match of five far from the goals scores 50 and so beats the move for goals; a lone four,
    // with 15 at best, does not.
    if (bestForGoals && bestScore < BetterThanGoals) return *bestForGoals;
    // The random pick needs both that no move reaches a goal and that the best score is under 40:
    // with a goal in reach, getting here takes a score of 50 or more.
    if (bestScore < GoodScore && selectRandomMove) best = &moves[search.random.Next(static_cast<int>(moves.size()))];
    return best ? *best : moves.front();
}

}  // namespace UsefulMovesPicker

namespace OptimalMovePicker {

static constexpr int PlentyOfMoves = 55;
static constexpr float GoalWeight = 3000;

static float EvaluateGoals(const GoalsSystem& goals) {
    float weight = 0;
    // A goal at 0.25 still weighs 2250, a finished one nothing.
    for (const auto& [goal, progress] : goals.GetGoalProgressValues()) weight += (1 - progress) * GoalWeight;
    return weight;
}

// What is good on any board, the best first.
static const PossibleMove* FindObviousMove(const Grid& grid, const Moves& moves, bool isLastMove) {
    using enum TileSpeciality;
    const auto find = [&](auto isGood, bool isTap = false) -> const PossibleMove* {
        for (const PossibleMove& move : moves)
            if ((move.Type == PossibleMoveType::DoubleTap) == isTap && isGood(move, Pair(grid, move))) return &move;
        return nullptr;
    };
    const auto isRegularOrPropeller = [](TileSpeciality one) { return IsRegularBooster(one) || one == Propeller; };
    const PossibleMove* found = nullptr;
    // Once something is found the later calls do nothing, so the order of the calls below is the
    // ranking. Taps are looked at in just the one call that asks for them.
    const auto tryFind = [&](auto isGood, bool isTap = false) { return found || (found = find(isGood, isTap)); };
    using Move = const PossibleMove&;
    // On the last move there is no turn left to use a special that a match makes, so match lengths
    // are left out then.
    if (!isLastMove) tryFind([](Move move, Pair) { return move.GetLongestMatchLength() >= 5; });
    tryFind([](Move, Pair pair) { return pair.AreBoth(ColorBomb); });
    tryFind([&](Move, Pair pair) { return pair.Are(ColorBomb, isRegularOrPropeller); });
    if (!isLastMove) tryFind([](Move move, Pair) { return move.GetMaxEqualMatchesLength() >= 5; });
    tryFind([](Move, Pair pair) { return pair.AreBoth(Bomb); });
    tryFind([](Move, Pair pair) { return pair.AreBoth(Propeller); });
    tryFind([](Move, Pair pair) { return pair.Are(Propeller, IsRegularBooster); });
    tryFind([](Move, Pair pair) { return pair.AreBoth(IsLineBreaker); });
    // Equal pairs were taken above, so what is left here is a bomb with a line breaker.
    tryFind([](Move, Pair pair) { return pair.AreBoth(IsRegularBooster); });
    tryFind([](Move, Pair pair) { return pair.first == ColorBomb; }, true);
    if (!isLastMove) tryFind([](Move move, Pair) { return move.GetLongestMatchLength() >= 4; });
    return found;
}

std::optional<PossibleMove> GetBestPossibleMove(const LevelState& level, const SimulationInputParams& params,
                                                GravitySystem& gravity) {
    Moves moves;
    SearchMatchesSystem::SearchForAllPossibleMoves(level.grid, moves);
    if (moves.empty()) return {};
    if (const PossibleMove* obvious = FindObviousMove(level.grid, moves, level.remainingMoves <= 1)) return *obvious;

    // Trials must not know the colours that will really come.
    RandomSystem random = level.random.Aside();
    const float weightNow = EvaluateGridWeight(level.grid) + EvaluateGoals(level.goals);
    const PossibleMove* best = nullptr;
    float mostRemoved = 0;
    GameSimulation record;
    for (const PossibleMove& move : moves) {
        LevelState trial = level;
        trial.goals.RefreshForLevel(level.goals.OriginalGoals());
        trial.remainingMoves = PlentyOfMoves;
        trial.random = random;
        try {
            gravity.CreateSimulation(trial, SearchMatchesSystem::ToPlayerInput(move), params, record);
        } catch (const std::exception& error) {
            // A trial that throws is passed over and leaves random where it stood. If all of them
            // throw, a random move is returned at the end.
            base::LogError("Move Pick Exception {}", error.what());
            continue;
        }
        // The next trial draws on from here instead of repeating the same draws.
        random = trial.random;
        if (trial.goals.HasCompletedGoals()) return move;
        // From 9000 down to 8200 removes 800. The first trial that runs becomes the best whatever
        // it removes, even a negative amount, and a tie keeps the earlier move if that one has
        // matches.
        const float removed = weightNow - (EvaluateGridWeight(trial.grid) + EvaluateGoals(trial.goals));
        // A move that matches nothing gives way to the next.
        if (best && !best->Matches.IsEmpty() && removed <= mostRemoved) continue;
        best = &move;
        mostRemoved = removed;
    }
    return best ? *best : moves[random.Next(static_cast<int>(moves.size()))];
}

}  // namespace OptimalMovePicker

namespace HintSystemMovePicker {

// Two specials at once, or a match that leaves one.
static bool IsMoreThanPlain(const PossibleMove& move, Pair pair) {
    return (move.Type != PossibleMoveType::DoubleTap && pair.AreBoth(TileSpecialityHelper::IsRegularBoost)) ||
           move.GetMaxEqualMatchesLength() >= 4;
}

// What a special is worth beside the goals that the move itself reaches, in as many of them.
static int WorthOfSpecials(const PossibleMove& move, Pair pair) {
    if (!IsMoreThanPlain(move, pair)) return 0;
    const auto isSquare = [](const Match& match) { return match.MatchType == MatchType::Square; };
    // A four in a line is worth 1; a square, a longer match, or two specials swapped without a
    // four are worth 2.
    const bool isLine = move.GetMaxEqualMatchesLength() == 4 && std::ranges::none_of(move.Matches, isSquare);
    return isLine ? 1 : 2;
}

bool GetBestPossibleMoves(const LevelState& level, const SimulationInputParams& params, Moves& bestMoves,
                          bool& shouldHighlight) {
    using enum TileSpeciality;
    Moves moves;
    SearchMatchesSystem::SearchForAllPossibleMoves(level.grid, moves);
    shouldHighlight = !moves.empty();
    // The caller's list may already hold moves; just those after this mark are judged, dropped or
    // replaced.
    const size_t before = bestMoves.size();
    const auto addAll = [&](auto isGood) {
        if (bestMoves.size() > before) return;
        for (const PossibleMove& move : moves)
            if (move.Type != PossibleMoveType::DoubleTap && isGood(move, Pair(level.grid, move)))
                bestMoves.push_back(move);
    };
    using Move = const PossibleMove&;
    const bool isLastMove = level.remainingMoves < 2;
    if (!isLastMove) addAll([](Move move, Pair) { return move.GetLongestMatchLength() >= 5; });
    addAll([](Move, Pair pair) { return pair.AreBoth(ColorBomb); });
    addAll([](Move, Pair pair) { return pair.Are(ColorBomb, TileSpecialityHelper::IsRegularBoost); });
    if (bestMoves.size() > before) return true;

    // A four far from the goals is no good hint: whoever follows such ones has many specials in the end, and no win.
    GoalSearch search(level, params);
    // Starting at 1 keeps out moves worth 0. Worths of 1, 3, 2, 3 leave the second and the fourth:
    // the first 3 drops the 1, the 2 is passed over, and the last one ties.
    int best = 1;
    for (const PossibleMove& move : moves) {
        const int worth = search.CountReached(move) + (isLastMove ? 0 : WorthOfSpecials(move, Pair(level.grid, move)));
        if (worth > best) bestMoves.resize(before);
        best = std::max(best, worth);
        if (worth == best) bestMoves.push_back(move);
    }
    if (bestMoves.size() == before) {
        // This is reached when each move is worth 0 or when there is no move. In the second case
        // the picker returns nothing, and shouldHighlight is already false.
        const auto any = UsefulMovesPicker::GetBestPossibleMove(level, params, true);
        if (!any) return false;
        bestMoves.push_back(*any);
    }
    shouldHighlight = std::any_of(bestMoves.begin() + static_cast<ptrdiff_t>(before), bestMoves.end(),
                                  [&](Move move) { return IsMoreThanPlain(move, Pair(level.grid, move)); });
    return true;
}

}  // namespace HintSystemMovePicker

}  // namespace Zelk
