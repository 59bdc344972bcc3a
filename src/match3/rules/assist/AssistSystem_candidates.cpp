/*
 * Colours new tiles by trying several sets of colours and keeping the one whose moves suit how far
 * the player is ahead or behind. DefineByAssistParams leads: it may first stage automatches, then
 * measures candidates on the copy _candidate and lets SelectGrid pick one. Swaps that the open
 * tiles cannot influence are measured once by MeasureFarSwaps, and Measure adds the rest for each
 * candidate. MeasureFarSwaps has to run first, because it fills _nearSwaps and thins out
 * _specialMoves. The cooldowns in turn.level.assist carry over from call to call.
 */
#include "match3/rules/assist/AssistSystem.h"
#include "match3/rules/turn/Turn.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

// Help with new tiles: several choices of colours are measured, and one is taken that suits how the level stands.
namespace Zelk {

float AssistParams::WinLossValueDiff() const {
    // A positive result means ahead. With WinValue 0.6 and LossValue 0.4, a modifier of 0.5 gives
    // 0.4, while a modifier of 0 and a skill of 1 give 0.2 / 2 = 0.1. Config is tested before
    // Aim() is called, since Aim() dereferences it.
    const float ahead = WinValue - LossValue;
    if (Config && Aim().WinLossModifier != 0) return ahead / Aim().WinLossModifier;
    return ahead / ((AimAtWinningLevel ? AimToWinSkillModifier : AimToLoseSkillModifier) + 1);
}

bool AssistParams::IsInGridHelpCoolDown(int coolDown) const {
    const float ahead = WinLossValueDiff();
    return Config && ahead < 0 && coolDown >= 1 &&
           (ahead < Config->SkipGridHelpCooldownThreshold || !AimAtWinningLevel);
}

std::string AssistParams::ToString() const {
    return fmt::format("AP WV={:.2f} LV={:.2f} SM={:.2f} DIFF={:.2f}", WinValue, LossValue,
                       AimAtWinningLevel ? AimToWinSkillModifier : AimToLoseSkillModifier, WinLossValueDiff());
}

std::string GenerateGridInfo::ToString() const {
    return fmt::format("[GRID: PPU={} PBMB={} PPLLR={} PLB={} PBLT={} UM={} EDMG={}]", PossiblePowerUpCount,
                       PossibleBombCount, PossiblePropellerCount, PossibleLineBreakerCount, PossibleDiscoBallCount,
                       UsefulMoves, EstimatedMoveDamage);
}

float GenerateGridInfo::Helpfulness() const {
    // A special that also reaches a goal counts twice: one useful bomb and 7 useful moves make
    // 2500 * 2 + 7 = 5007, just above a disco ball that reaches none, with 5000.
    return 2500 * static_cast<float>(PossibleBombCount + UsefulBombCount) +
           5000 * static_cast<float>(PossibleDiscoBallCount + UsefulDiscoBallCount) +
           1000 * static_cast<float>(PossibleLineBreakerCount + UsefulLineBreakerCount) +
           1000 * static_cast<float>(PossiblePropellerCount) + static_cast<float>(UsefulMoves);
}

void AssistSystem::DefineByAssistParams(Turn& turn, const AssistParams& params, int iteration) {
    // Has to come before AddAutoMatches, which reads the cooldown that is set here.
    if (turn.level.assist.ShouldResetCoolDowns)
        turn.level.assist = {params.Config->GridHelpCooldown, params.Aim().AutomatchHelpCooldown, false};
    // Staged before the definition is built, so that it meets these tiles with their colours
    // already set.
    const CellSet staged = iteration == 0 ? AddAutoMatches(turn, params) : CellSet();
    TileDefinition definition(turn.grid, turn.params.UsedKinds);
    definition.MinimumDefine(turn.random);
    KeepTnts(turn, definition);
    _specialMoves.clear();
    SearchMatchesSystem::SearchForSpecialMoves(turn.grid, _specialMoves);
    const bool hasSpecialMove = SearchMatchesSystem::HasSpecialMove(turn.grid, true);
    // The copy keeps the automatch colours while turn.grid gives them up below; after the choice
    // they are restored from here.
    _candidate = turn.grid;
    // Candidates are measured against the board as it was, on which no new tile serves a goal yet.
    for (const Coords coords : staged) turn.grid.GetCell(coords)->Tile.Kind = TileKinds::Undefined;
    const CellSet goalCoords = turn.goals.CalculateGoalRelatedCoords(turn.grid);

    const bool byDensity = params.WinLossValueDiff() >= params.Aim().UseDensityDefThreshold;
    const int count = std::min(params.Config->SimulationsToRun, SimulationsToRunCap);
    _allGrids.clear();
    GoalImpact impact({_candidate, turn.goals, turn.random, *turn.params.Settings}, _targeting, goalCoords);
    GenerateGridInfo common = MeasureFarSwaps(turn.grid, definition, goalCoords, impact);
    for (int i = 0; i < count; ++i) {
        // Candidate 0 keeps the colours of MinimumDefine, so byDensity matters from the second one
        // on.
        if (i > 0) definition.StandardDefine(turn.random, byDensity);
        // Candidates without a move are skipped, but if all before it were, the last is measured
        // anyway, so that SelectGrid has something to choose.
        const bool isLastHope = i == count - 1 && _allGrids.empty();
        if (!isLastHope && !hasSpecialMove &&
            !SearchMatchesSystem::HasMatchingSwap(_candidate, definition.Swaps(), true))
            continue;
        common.Tiles = definition.Open();
        // Each entry starts as a copy of the far results, and Measure raises it from there.
        Measure(turn, definition, goalCoords, impact, _allGrids.emplace_back(common));
    }
    // The list is sorted and perhaps shortened by this call, so the index fits it only afterwards.
    const int chosen = SelectGrid(_allGrids, params, turn.level.assist, turn.goals.HasCompletedGoals());
    for (const Coords coords : staged) turn.grid.GetCell(coords)->Tile.Kind = _candidate.GetCell(coords)->Tile.Kind;
    KeepTiles(turn, _allGrids[chosen].Tiles);
    if (turn.params.KeepAssistLog)
        turn.record.AssistLog.insert(turn.record.AssistLog.end(), {params.ToString(), _allGrids[chosen].ToString()});
}

CellSet AssistSystem::AddAutoMatches(Turn& turn, const AssistParams& params) {
    int& coolDown = turn.level.assist.AutoMatchesCoolDown;
    const float ahead = params.WinLossValueDiff();
    // The wait applies only while the player is not ahead. With a positive value the cooldown is
    // neither obeyed nor counted down.
    if (ahead <= 0 && coolDown >= 1) {
        --coolDown;
        return {};
    }
    if (coolDown < 1) coolDown = params.Aim().AutomatchHelpCooldown;
    // An ahead of 0.7 with a threshold of 0.3 gives 2.33, so 2 matches, unless MaxAutomatches is
    // lower. A player who is behind gets some only from a negative threshold: -0.5 / -0.2 gives 2.
    // A threshold of 0 yields infinity or NaN, which the next line turns into no matches.
    const float wanted = std::floor(ahead / params.Aim().AutomatchHelpThreshold);
    if (!std::isfinite(wanted) || wanted < 1) return {};
    return _automatches.Stage(turn,
                              static_cast<int>(std::min(wanted, static_cast<float>(params.Config->MaxAutomatches))));
}

// UsefulMoves is a sum over moves, all other counts are the maximum of a single move. Both can be
// continued, so measuring far and near swaps one after the other into the same info equals
// measuring them together.
static void MeasureMoves(const SearchMatchesSystem::Moves& moves, const Grid& grid, const CellSet& goalCoords,
                         GoalImpact& impact, GenerateGridInfo& info) {
    const auto isUseful = [&](const Match& match, TileSpeciality special) {
        return CanAffectGoalCoords(match, special, grid, goalCoords);
    };
    const auto raise = [](int& most, int count) { most = std::max(most, count); };
    for (const PossibleMove& move : moves) {
        const int damage = impact.GetAffectedGoalCoords(move).Count();
        info.UsefulMoves += damage > 0;
        raise(info.EstimatedMoveDamage, damage);
        int powerUps = 0, lines = 0, usefulLines = 0, propellers = 0, discoBalls = 0, usefulDiscoBalls = 0, bombs = 0,
            usefulBombs = 0;
        for (int place = 0; place < move.Matches.Count(); ++place) {
            const Match& match = move.Matches[place];
            const bool isSquare = match.MatchType == MatchType::Square;
            if (match.Length > 3) ++powerUps;
            if (isSquare) ++propellers;
            if (match.Length == 4 && !isSquare) {
                ++lines;
                const bool isVertical = match.GetSimplifiedDirections() == SimplifiedDirections::Vertical;
                usefulLines += isUseful(match, isVertical ? TileSpeciality::ColumnBreaker : TileSpeciality::RowBreaker);
            }
            if (match.Length > 4) {
                ++discoBalls;
                usefulDiscoBalls += isUseful(match, TileSpeciality::ColorBomb);
            }
            // A bomb is two matches that cross. Each match looks only at those before it, so a
            // pair counts once: two lines of three that share a tile give one bomb, found at the
            // second line.
            for (int before = 0; before < place && match.Length <= 4 && !isSquare; ++before)
                if (match.AnyOverlap(move.Matches[before])) {
                    ++bombs;
                    usefulBombs += isUseful(match, TileSpeciality::Bomb);
                }
        }
        raise(info.PossiblePowerUpCount, powerUps);
        raise(info.PossibleLineBreakerCount, lines);
        raise(info.UsefulLineBreakerCount, usefulLines);
        raise(info.PossiblePropellerCount, propellers);
        raise(info.PossibleDiscoBallCount, discoBalls);
        raise(info.UsefulDiscoBallCount, usefulDiscoBalls);
        raise(info.PossibleBombCount, bombs);
        raise(info.UsefulBombCount, usefulBombs);
    }
}

// Swaps that only match take no draws, so the order in which they are measured does not matter.
GenerateGridInfo AssistSystem::MeasureFarSwaps(const Grid& grid, TileDefinition& definition, const CellSet& goalCoords,
                                               GoalImpact& impact) {
    CellSet open;
    for (const auto& tile : definition.Open()) open.Add(tile.coords);
    // A new line of three through an open tile has its swapped tile at most two steps away, hence
    // two rings of neighbours.
    const CellSet beside = open | open.Neighbors(), near = beside | beside.Neighbors();
    _nearSwaps.clear();
    _farMoves.clear();
    for (const Cell& cell : grid.Cells())
        for (const Coords step : {Coords(0, 1), Coords(1, 0)}) {
            const Coords first = cell.Coords(), second = first + step;
            if (!grid.Contains(second)) continue;
            if (!near.Contains(first) && !near.Contains(second)) {
                if (!definition.Swaps().Matches(cell, *grid.GetCell(second), false)) continue;
                // A long line may still end at an open tile.
                const PossibleMove move = definition.Swaps().MakeMove(first, second);
                // With an open tile at (0, 0), a swap into (3, 0) that matches (1, 0) to (3, 0)
                // lies outside the rings, yet the right colour would lengthen the line to four. It
                // is therefore measured anew for each candidate.
                if ((move.GetAllMatchedCoords() & beside).IsEmpty()) {
                    _farMoves.push_back(move);
                    continue;
                }
            }
            _nearSwaps.emplace_back(first, second);
        }
    // Special moves already counted as far would otherwise be counted again for every candidate.
    std::erase_if(_specialMoves, [&](const PossibleMove& move) { return std::ranges::count(_farMoves, move) > 0; });
    GenerateGridInfo info;
    MeasureMoves(_farMoves, grid, goalCoords, impact, info);
    return info;
}

void AssistSystem::Measure(const Turn& turn, TileDefinition& definition, const CellSet& goalCoords, GoalImpact& impact,
                           GenerateGridInfo& info) {
    // Has to come first, as the near swaps are tested on the cells of _candidate.
    definition.Apply(_candidate);
    _moves.clear();
    for (const auto& [first, second] : _nearSwaps)
        if (definition.Swaps().Matches(*_candidate.GetCell(first), *_candidate.GetCell(second), false))
            _moves.push_back(definition.Swaps().MakeMove(first, second));
    for (const PossibleMove& special : _specialMoves)
        if (std::find(_moves.begin(), _moves.end(), special) == _moves.end()) _moves.push_back(special);
    if (!_specialMoves.empty()) _targeting.Init(_candidate, turn.goals);
    MeasureMoves(_moves, turn.grid, goalCoords, impact, info);
}

int AssistSystem::SelectGrid(std::vector<GenerateGridInfo>& grids, const AssistParams& params, AssistMemory& memory,
                             bool isWon) {
    if (grids.size() < 2) return 0;
    InsertionSort(grids.begin(), grids.end(), [](const GenerateGridInfo& a, const GenerateGridInfo& b) {
        return a.Helpfulness() < b.Helpfulness();
    });
    if (isWon) return 0;
    const AssistRules& rules = *params.Config;
    // The size is read at each call, so the place also fits after useless grids are erased.
    // Fractions are cut off: 0.5 among 6 grids is 2.5, so place 2.
    const auto at = [&](const HelpLevelValues& level) {
        const float last = static_cast<float>(grids.size() - 1);
        return static_cast<int>(std::clamp(level.GridIndex, 0.0f, 1.0f) * last);
    };
    const float ahead = params.WinLossValueDiff();
    // A slightly negative value waits out the cooldown. When aiming at a loss this ends the choice
    // with the first help level; when aiming at a win only the count goes down and the choice goes
    // on.
    if (ahead >= rules.SkipGridHelpCooldownThreshold && ahead <= 0 && memory.GridHelpCoolDown >= 1) {
        --memory.GridHelpCoolDown;
        if (!params.AimAtWinningLevel) return at(rules.HelpLevels[0]);
    }
    if (memory.GridHelpCoolDown < 1) memory.GridHelpCoolDown = rules.GridHelpCooldown;
    const auto isUseless = [](const GenerateGridInfo& grid) { return grid.UsefulMoves == 0; };
    // Erased only if some grid has a useful move, so the list cannot become empty. The order of
    // the others stays.
    if (params.LossValue > rules.UsefulMovesOnlyThreshold && !std::all_of(grids.begin(), grids.end(), isUseless))
        std::erase_if(grids, isUseless);
    // Thresholds have to fall along the list: with 0.5, 0 and -0.5 a value of 0.2 takes the second
    // level, while in rising order -0.5 would catch it first.
    for (const HelpLevelValues& level : rules.HelpLevels)
        if (level.Threshold <= ahead) return at(level);
    return at(rules.HelpLevels.back());
}

}  // namespace Zelk
