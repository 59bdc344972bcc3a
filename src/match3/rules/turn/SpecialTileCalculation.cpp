/*
 * Plans the special tiles that a batch of matches forms. Rank sorts the matches by rising
 * priority, and Form takes them from the back, each with the lower ones that it may absorb.
 * MakeFormation creates the tile and notes which matches are immune to it, and Plan keeps one
 * special per cell. The board's cells stay as they are, but the turn's random numbers, its
 * immunity lists and the grid's tile count move on, so calculating twice is not the same as once.
 */
#include "match3/rules/turn/SpecialTileCalculation.h"

#include "match3/rules/TileFactory.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/TileRules.h"
#include "match3/rules/turn/Turn.h"

#include <algorithm>

namespace Zelk {

// The pointer leads into the candidate list, which the next calculation rebuilds.
const SpecialTileCalculationResult::Candidate* SpecialTileCalculationResult::Find(const Match& match) const {
    for (const Candidate& candidate : _candidates)
        if (candidate.Match == match) return &candidate;
    return nullptr;
}

// -1 means either that the match was not in the batch or that it got no immunity list.
int SpecialTileCalculationResult::GetImmuneTilesForMatch(const Match& match) const {
    const Candidate* candidate = Find(match);
    return candidate ? candidate->ImmuneTiles : -1;
}

bool SpecialTileCalculationResult::ContainsCornerMatch(const Match& match) const {
    const Candidate* candidate = Find(match);
    return candidate && candidate->IsCorner;
}

// If a cell feeds several specials, the one planned first gets its tile, which is the one of the
// higher-ranked match.
Coords SpecialTileCalculationResult::GetSourceCoordIfAny(Coords coords) const {
    for (const Formation& formation : _formations)
        if (formation.Sources.Contains(coords)) return formation.Coords;
    return coords;
}

static bool IsSquare(const Match& match) { return match.MatchType == MatchType::Square; }

void CalculateSpecialTilesSystem::CalculateSpecialTiles(SpecialTileCalculationResult& result, Turn& turn,
                                                        std::span<const Match> matches,
                                                        const CoordsList& preferredCoords) {
    result._formations.clear();
    result._formationCells = {};
    CalculateSpecialTilesSystem system(result, turn);
    system.Rank(matches);
    const std::span<Candidate> ranked = result._candidates;
    // With three candidates the places run 2, 1, 0, and each call sees only the 2, 1 or 0
    // candidates before it. Marks set on those take effect when their own turn comes.
    for (size_t place = ranked.size(); place-- > 0;) system.Form(ranked[place], ranked.first(place), preferredCoords);
}

// Lines that cross come before lone lines of four, lines of five before them. Equal ones keep their order.
void CalculateSpecialTilesSystem::Rank(std::span<const Match> matches) {
    static constexpr float CrossingPriority = 4.5f;
    const auto mayCross = [](const Match& match) { return match.Length != 5 && !IsSquare(match); };
    std::vector<Candidate>& ranked = _result._candidates;
    ranked.clear();
    for (const Match& match : matches) {
        const bool isCrossing = mayCross(match) && std::any_of(matches.begin(), matches.end(), [&](const Match& other) {
                                    return mayCross(other) && other != match && match.AnyOverlap(other);
                                });
        const Candidate candidate{match, isCrossing ? CrossingPriority : match.DefaultPriority()};
        // Inserting behind equals keeps the list sorted for the next search. As forming starts at
        // the back, the later of two equal matches forms first.
        const auto place =
            std::upper_bound(ranked.begin(), ranked.end(), candidate,
                             [](const Candidate& a, const Candidate& b) { return a.Priority < b.Priority; });
        ranked.insert(place, candidate);
    }
}

void CalculateSpecialTilesSystem::Form(Candidate& candidate, std::span<Candidate> below,
                                       const CoordsList& preferredCoords) {
    const Match& match = candidate.Match;
    // Drawn for every match, also for one that forms nothing.
    const Coords coords = match.GetSpawnCoord(preferredCoords, &_turn.lastSettled, _turn.grid, _turn.random);
    Candidate* const self[] = {&candidate};
    // Tested before absorption, so a line this long makes its colour bomb even if another match
    // has claimed it.
    if (match.Length >= 5) {
        Coords crossing;
        // Crossing lines of the same kind lose their own special, but their cells do not join the
        // sources: the formation is made from this match alone.
        for (Candidate& other : below)
            if (other.Match.Kind == match.Kind && match.EdgeIntersect(other.Match, crossing)) other.IsAbsorbed = true;
        Plan(MakeFormation(coords, TileSpeciality::ColorBomb, self));
    } else if (candidate.IsAbsorbed) {
        return;
    } else if (IsSquare(match)) {
        // A square that overlaps a line used in a bomb forms nothing.
        if (!TouchesBomb(match)) FormPropeller(candidate, below, coords);
    } else if (!FormBombs(candidate, below) && match.Length == 4) {
        // Reached only without a crossing. A line of three then forms nothing; a horizontal four
        // gives a column breaker, a vertical one a row breaker.
        const bool isHorizontal = match.GetSimplifiedDirections() == SimplifiedDirections::Horizontal;
        Plan(MakeFormation(coords, isHorizontal ? TileSpeciality::ColumnBreaker : TileSpeciality::RowBreaker, self));
    }
}

// Sees only bombs made so far, so the answer depends on the candidates being handled from the
// highest rank down.
bool CalculateSpecialTilesSystem::TouchesBomb(const Match& match) const {
    return std::any_of(_result._candidates.begin(), _result._candidates.end(),
                       [&](const Candidate& other) { return other.IsInBomb && other.Match.AnyOverlap(match); });
}

// The lines that lie on the square go with it.
void CalculateSpecialTilesSystem::FormPropeller(Candidate& square, std::span<Candidate> below, Coords coords) {
    FixedList<Candidate*, 2 * MaxDimensionX> parts;
    for (Candidate& other : below) {
        // Other squares are left alone and can still form their own propeller; lines absorbed
        // before are not taken twice.
        if (IsSquare(other.Match) || other.Match.Kind != square.Match.Kind || other.IsAbsorbed ||
            !square.Match.AnyOverlap(other.Match))
            continue;
        other.IsAbsorbed = true;
        parts.Add(&other);
    }
    parts.Add(&square);
    Plan(MakeFormation(coords, TileSpeciality::Propeller, {parts.begin(), parts.end()}));
}

// One for each line that it crosses; only the last of them appears.
bool CalculateSpecialTilesSystem::FormBombs(Candidate& line, std::span<Candidate> below) {
    // Starts without an existing tile, which tells after the loop whether any crossing was found.
    Result::Formation last;
    for (Candidate& other : below) {
        Coords crossing;
        if (IsSquare(other.Match) || other.Match.Kind != line.Match.Kind || other.IsAbsorbed ||
            !line.Match.EdgeIntersect(other.Match, crossing))
            continue;
        // The crossed line is used up and will form nothing later. Only the line that forms the
        // bomb is marked as a corner.
        other.IsAbsorbed = other.IsInBomb = line.IsInBomb = line.IsCorner = true;
        Candidate* const both[] = {&line, &other};
        // Each crossing on a free cell takes an id. A line that crosses two others may use ids 20
        // and 21 and is immune to both, yet only 21 is planned.
        last = MakeFormation(crossing, TileSpeciality::Bomb, both);
    }
    if (last.Tile.Exists()) Plan(last);
    return line.IsInBomb;
}

static TileAsset AssetOf(TileSpeciality speciality) {
    switch (speciality) {
    case TileSpeciality::RowBreaker:
        return TileAsset::RowBreaker;
    case TileSpeciality::ColumnBreaker:
        return TileAsset::ColumnBreaker;
    case TileSpeciality::Bomb:
        return TileAsset::Bomb;
    case TileSpeciality::ColorBomb:
        return TileAsset::ColorBomb;
    default:
        return TileAsset::Propeller;
    }
}

// Where a special is planned already, the new one only takes its matches along: it has the id of the next tile, but
// will never be one. A planned special of higher rank keeps them out.
CalculateSpecialTilesSystem::Result::Formation
CalculateSpecialTilesSystem::MakeFormation(Coords coords, TileSpeciality speciality,
                                           std::span<Candidate* const> matches) {
    const auto planned =
        std::find_if(_result._formations.begin(), _result._formations.end(),
                     [&](const Result::Formation& formation) { return Coords(formation.Coords) == coords; });
    const bool isTaken = planned != _result._formations.end();
    // The copy returned here has the same cell as the planned special, so Plan drops it, and the
    // matches get no immunity list from this call.
    if (isTaken && RulesOf(planned->Tile.Speciality).SpawnPriority > RulesOf(speciality).SpawnPriority) return *planned;

    Result::Formation formation{.Coords = coords};
    formation.Tile = TileFactory::CreateTileByAsset(_turn.grid.TilesSpawnedCount, AssetOf(speciality),
                                                    {Creator::Match, coords}, TileKinds::None);
    // On a taken cell the count stays, so the id just used goes to the next real tile. That is
    // also why it is kept out of the immunity lists below.
    if (!isTaken) ++_turn.grid.TilesSpawnedCount;
    for (Candidate* candidate : matches) {
        formation.Sources = formation.Sources | candidate->Match.GetCells();
        // A match gets one list and keeps it for further crossings. On a taken cell a new list
        // stays empty, so the match has a number but no immune tile from here.
        if (candidate->ImmuneTiles < 0) {
            candidate->ImmuneTiles = static_cast<int>(_turn.immuneTiles.size());
            _turn.immuneTiles.emplace_back();
        }
        if (!isTaken) _turn.immuneTiles[candidate->ImmuneTiles].AddOnce(formation.Tile.Id);
    }
    return formation;
}

// The first special planned for a cell stays. A later one is dropped with its sources, which then
// do not count as formation cells either.
void CalculateSpecialTilesSystem::Plan(const Result::Formation& formation) {
    for (const Result::Formation& planned : _result._formations)
        if (planned.Coords == formation.Coords) return;
    _result._formations.push_back(formation);
    _result._formationCells = _result._formationCells | formation.Sources;
}

}  // namespace Zelk
