/*
 * Turns a batch of matches into hits, lands whatever is due and records what the player will hear
 * and see. ProcessNewMatches leads: it works out the specials, reports the matches to the goals,
 * queues hits for matched cells and their neighbours, and records sound and animation before
 * damage lands. Scared animals and new special tiles follow the damage. With no matches, it just
 * lands the queue and settles the animals. Counters and filters last for a turn until Clear, while
 * the match uids last for one batch.
 */
#include "match3/rules/turn/PopSystem.h"

#include "match3/rules/TileMapper.h"
#include "match3/rules/turn/Turn.h"

#include <algorithm>

namespace Zelk {

// The match uids are missing here because AddSimpleMatchesToQueue empties them after each batch.
void PopSystem::Clear() {
    _matchesCounter = 0;
    _skunksSprayed = 0;
    _hitFilter.clear();
    _struckWalls.clear();
    _blockedLineBreakers.clear();
    _hiddenAnimals.clear();
    _depth = 0;
}

static void RecordMatchesSound(Turn& turn, std::span<const Match> matches, const SpecialTileCalculationResult& specials,
                               int matchIndex) {
    ActionMatchesSound sound{.MatchIndex = matchIndex, .LongestMatchLength = 0, .LongestMatchCorner = false};
    // The strict comparison keeps the first of equally long matches: with lengths 3, 5 and 5, the
    // second match decides whether a corner is reported.
    for (const Match& match : matches)
        if (match.Length > sound.LongestMatchLength) {
            sound.LongestMatchLength = match.Length;
            sound.LongestMatchCorner = specials.ContainsCornerMatch(match);
        }
    turn.AddAction(sound);
}

// Splits the tiles of a match into those that somebody still collects and the rest.
static void AddMatchToAnimation(Turn& turn, ActionAnimateMatches& animation, const Match& match,
                                const CellSet& formations) {
    const int toCollect = turn.reactions.GetTilesLeftToCollect(turn.grid, match.Kind);
    const bool isCollectedByEvent = turn.goals.AreBeingCollectedByGameEvent(match.Kind, turn);
    // How many tiles may fly: the whole match for an event, otherwise the larger of what reactions
    // and the goal still want.
    const int limit =
        isCollectedByEvent ? match.Length : std::max(toCollect, turn.goals.GetLeftGoalCount(ToGoalType(match.Kind)));
    int count = 0;
    for (int i = 0; i < match.Length; ++i) {
        // When no reaction wants tiles, the match is walked from its far end. With length 5, no
        // formations and 2 left in the goal, tiles 4 and 3 fly and 2, 1 and 0 are simple. Tiles of
        // a formation are passed over without using up the limit.
        const Coords coords = match.GetCoords(toCollect < 1 ? match.Length - 1 - i : i);
        if (!formations.Contains(coords))
            (count++ < limit ? animation.FlyingCoords : animation.SimpleMatchCoords).Add(coords);
    }
    match.GetMatchAdjacentCoords(animation.AdjacentCoords);
}

static void RecordMatchesAnimation(Turn& turn, std::span<const Match> matches,
                                   const SpecialTileCalculationResult& specials, bool inputMatches) {
    const int count = static_cast<int>(matches.size());
    // Relies on AddSimpleMatchesToQueue having just added one id list for each match: with 5 lists
    // and 2 matches, the first is 3.
    ActionAnimateMatches animation{.InputMatches = inputMatches,
                                   .FirstMatch = static_cast<int>(turn.record.MatchIds.size()) - count,
                                   .MatchCount = count};
    CellSet formations;
    for (const auto& formation : specials) {
        const Coords target = formation.Coords;
        CoordsList sources;
        for (const Coords source : formation.Sources) sources.Add(source);
        // Nearest to the target first. Equal distances fall back to the order of coordinates, so
        // the sequence does not depend on how the sources were stored.
        std::sort(sources.begin(), sources.end(), [&](Coords a, Coords b) {
            const int distanceA = (a - target).SqrMagnitude(), distanceB = (b - target).SqrMagnitude();
            return distanceA != distanceB ? distanceA < distanceB : a < b;
        });
        for (const Coords source : sources) {
            animation.BoostConvergeEvents.Add({source, target});
            formations.Add(source);
        }
    }
    for (const Match& match : matches) AddMatchToAnimation(turn, animation, match, formations);
    turn.AddAction(animation);
}

bool PopSystem::ProcessNewMatches(Turn& turn, std::span<const Match> matches, const CoordsList& preferredCoords) {
    const bool inputMatches = !preferredCoords.IsEmpty();
    if (!matches.empty()) {
        // Comes before the queueing, which asks the specials for the immune tiles of each match.
        CalculateSpecialTilesSystem::CalculateSpecialTiles(_specials, turn, matches, preferredCoords);
        for (const Match& match : matches)
            turn.goals.OnGoalsReceived(
                GoalActionMatch(match.GetSpawnCoord(preferredCoords, &turn.lastSettled, turn.grid, turn.random), match),
                turn);
        Queue hits(turn.hits);
        AddSimpleMatchesToQueue(turn, hits, matches, _specials, inputMatches);
        turn.queue.Append(hits);
        // The counter is passed before it grows, so the first batch of a turn has index 0.
        RecordMatchesSound(turn, matches, _specials, _matchesCounter++);
        RecordMatchesAnimation(turn, matches, _specials, inputMatches);
    }
    // Without matches _specials still holds an earlier batch, so null is passed here and the test
    // below looks at the matches first.
    bool isPopped = ApplyDamageToCells(turn, turn.queue, matches.empty() ? nullptr : &_specials);
    // Landing hits is what scares animals, so they are settled once this step's damage is done.
    HandleAnimals(turn, turn.queue);
    // Last, so that the matched tiles have taken their hits before the specials arrive. The spawn
    // runs whatever isPopped already is, as |= does not short-circuit.
    if (!matches.empty() && !_specials.IsEmpty())
        isPopped |= turn.spawn.SpawnPendingSpecialTiles(turn, _specials, inputMatches);
    return isPopped;
}

void PopSystem::AddSimpleMatchesToQueue(Turn& turn, Queue& queue, std::span<const Match> matches,
                                        const SpecialTileCalculationResult& specials, bool inputMatches) {
    for (CellSet& cells : turn.sameTileMatches) cells = {};
    for (const Match& match : matches) {
        // The index is taken before the list is added, so it points at the new one. The hits of
        // the match and those beside it carry this index.
        const auto matchIds = static_cast<int16_t>(turn.record.MatchIds.size());
        turn.record.MatchIds.emplace_back();
        const int uid = GetMatchHitSourceUid(turn, match);
        const auto immuneTiles = static_cast<int16_t>(specials.GetImmuneTilesForMatch(match));
        for (int i = 0; i < match.Length; ++i) {
            const Coords coords = match.GetCoords(i);
            const Cell* cell = turn.grid.GetCell(coords);
            if (!cell) continue;
            const Tile& tile = cell->Tile;
            // Sorts the matched cells by colour for this batch, leaving out tiles that are still
            // under ice or chain.
            if (IsColored(tile.Kind) && tile.GetParam(TileParamEnum::IceLayerCount) < 1 &&
                tile.GetParam(TileParamEnum::ChainLayerCount) < 1)
                turn.sameTileMatches[static_cast<int>(tile.Kind)].Add(coords);

            Hit hit = CellHit(coords, inputMatches ? DamageSource::InputMatch : DamageSource::AutoMatch, 1);
            hit.SourceKind = tile.Kind;
            hit.ImmuneTiles = immuneTiles;
            hit.MatchIds = matchIds;
            hit.HasMatchSet = true;
            queue.AppendHit(0, hit);
            for (Hit& adjacent : GetAdjacentHits(hit, tile, turn.grid, match.GetMatchAdjacentShape(coords), uid)) {
                adjacent.MatchIds = matchIds;
                queue.AppendHit(0, adjacent);
            }
            if (tile.Exists() && tile.IsNoneOf(TileState::ZeroGravity)) turn.record.MatchIds.back().Add(tile.Id);
        }
    }
    _matchUids.clear();
}

// Matches that cross are one source for the cells beside them.
int PopSystem::GetMatchHitSourceUid(Turn& turn, const Match& match) {
    // A match that crosses a stored one borrows its uid and is not stored itself: if a row was
    // given 7, a column crossing it gets 7 too. An identical match does not count as crossing.
    for (const MatchUid& known : _matchUids)
        if (known.match != match && known.match.AnyOverlap(match)) return known.uid;
    _matchUids.push_back({match, turn.level.TakeEffectId()});
    return _matchUids.back().uid;
}

}  // namespace Zelk
