/*
 * Turns one input into changes of the board and hits in the queue, which the falling afterwards
 * works through. ApplyInput picks the handler. A refused input has to leave the board as it was,
 * because the caller then drops the record but does not restore the level. A swap is therefore
 * made first and taken back if it achieves nothing; otherwise its two tiles may combine into one
 * larger effect, collected in a queue of its own. Taps and items check their cells before they
 * record actions and queue hits.
 */
#include "base/Error.h"
#include "match3/rules/M3Constants.h"
#include "match3/rules/TileFactory.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/turn/TurnDriver.h"

#include <algorithm>
#include <cmath>

// What the player does to the board before it falls.
namespace Zelk {

using enum CardinalDirections;

// Immune lists are named by their index, so 0 is a real one and only a negative number can mean
// none.
static constexpr int NoImmuneTiles = -1;

bool TurnDriver::ApplyInput(const PlayerInput& input) {
    switch (input.Type) {
    case PlayerInputType::None:
        return true;
    case PlayerInputType::Swap:
        return SwapTilesIfPossible(input.First, input.Second);
    case PlayerInputType::Tap:
    case PlayerInputType::DTap:
        return TriggerBoosterAtCoordIfPossible(input.First);
    case PlayerInputType::Item:
        return UseItem(input);
    }
    throw base::BadCall("No such input: " + base::ToText(input.Type));
}

bool TurnDriver::UseItem(const PlayerInput& input) {
    switch (input.Item) {
    case BoosterItem::Reshuffle:
        return _turn.assist.Shuffle(_turn, true);
    case BoosterItem::Shovel:
        return UseShovel(input.First);
    case BoosterItem::Balloon:
        return UseBalloon(input.First);
    case BoosterItem::Wind:
        return UseWind(input.First, input.Second);
    case BoosterItem::Rain:
        // Accepted even if the rain strikes no cell.
        UseRain(input.Percent);
        return true;
    case BoosterItem::Vertical:
        return UseDirectionalBooster(input.First, N);
    case BoosterItem::Horizontal:
        return UseDirectionalBooster(input.First, E);
    case BoosterItem::None:
        throw base::BadCall("[GravitySystem] Used None item type!!!");
    case BoosterItem::ExtraMove:
    case BoosterItem::All:
        throw base::BadCall(base::ToText(input.Item) + " is nothing that one uses on a board");
    default:
        return CreateSpecialTile(input);
    }
}

// Swaps

bool TurnDriver::SwapTilesIfPossible(Coords first, Coords second) {
    Cell* a = _grid.GetCell(first);
    Cell* b = _grid.GetCell(second);
    if (!a || !b || a == b || !a->CanSwapWith(*b)) return false;
    // Copies from before the swap: afterwards firstTile lies in the second cell and secondTile in
    // the first.
    const Tile firstTile = a->Tile, secondTile = b->Tile;
    // The matches are searched on the board itself, so the swap has to be made before it is known
    // to be allowed, and undone if it is not.
    a->SwapTileWith(*b);
    SearchMatchesSystem::Matches& matches = _memory.matches;
    matches.clear();
    SearchMatchesSystem::FindMatchesForCells(_grid, first, second, matches);
    PossibleMoveType type;
    if (matches.empty() && !SearchMatchesSystem::CheckForSpecialMove(firstTile, secondTile, type)) {
        a->SwapTileWith(*b);
        return false;
    }
    _turn.AddAction(ActionSwapBoth{first, second});
    _turn.AddAction(
        ActionTryIncrementSuperBoost{ActionTryIncrementSuperBoost::UsedIn(a), ActionTryIncrementSuperBoost::UsedIn(b)});

    const CoordsList swapped{first, second};
    // Has to come before the combination and before ProcessNewMatches: the first may clear tiles,
    // and the second refills _memory.matches, which is read here.
    const int immuneTiles = GetTilesImmuneToSpecial(swapped);
    // A queue of its own shows whether the pair combined at all. If not, a tile that triggers by
    // tap goes off alone in the cell it was moved to. Only one of the two gets this hit, and the
    // first tile is asked first.
    Queue combination(_turn.hits);
    CombineSpecials(combination, immuneTiles, *a, *b);
    if (combination.HasSomething())
        _turn.queue.Append(combination);
    else if (firstTile.IsAnyOf(TileState::TriggerByDTap))
        AppendSwapHit(second, first);
    else if (secondTile.IsAnyOf(TileState::TriggerByDTap))
        AppendSwapHit(first, second);
    const bool isPopped = ProcessNewMatches(swapped, false);
    // Where nothing popped and both cells held tiles, the step stays the same, so what happens
    // next is recorded together with the swap.
    if (isPopped || !firstTile.Exists() || !secondTile.Exists()) IncrementCurrentTurn();
    return true;
}

// CellHit is made for the target; only Coords is changed afterwards, to the cell that the tile
// came from.
void TurnDriver::AppendSwapHit(Coords target, Coords from) {
    Hit hit = CellHit(target, DamageSource::Swap, M3Constants::BusyTime);
    hit.Coords = from;
    _turn.queue.AppendHit(0, hit);
}

// The matches of the swap may form specials. What the swap sets off spares them and the tiles they are made of.
int TurnDriver::GetTilesImmuneToSpecial(const CoordsList& swapped) {
    // Returns the index of a new list in _turn.immuneTiles, for the hits of this swap to carry. If
    // two lists exist already, as numbers 0 and 1, the new one is 2.
    SpecialTileCalculationResult& specials = _memory.swapSpecials;
    CalculateSpecialTilesSystem::CalculateSpecialTiles(specials, _turn, _memory.matches, swapped);
    TileIds immune;
    for (const Match& match : _memory.matches) {
        // Negative for a match that forms no special; its tiles are not spared on its account.
        const int made = specials.GetImmuneTilesForMatch(match);
        if (made < 0) continue;
        for (const Coords coords : match.GetCells())
            if (const Cell* cell = _grid.GetCell(coords); cell && cell->HasTile()) immune.AddOnce(cell->Tile.Id);
        for (const int tileId : _turn.immuneTiles[made]) immune.AddOnce(tileId);
    }
    if (immune.IsEmpty()) return NoImmuneTiles;
    _turn.immuneTiles.push_back(immune);
    return static_cast<int>(_turn.immuneTiles.size()) - 1;
}

// Two specials that were swapped go off together. The second cell is where the player moved the first tile to.
void TurnDriver::CombineSpecials(Queue& queue, int immuneTiles, Cell& first, Cell& second) {
    using enum TileSpeciality;
    if (!first.HasTile() || !second.HasTile()) return;
    // Ranks the pair so that each combination is written once: a bomb with a line breaker, in
    // either order, is handled under Bomb, while the line cases turn it away. The ranking leaves
    // first and second as they are, and these still tell where the move ended.
    const bool isFirst = TileSpecialityHelper::TileSpecialityComparison(first.Tile.Speciality, second.Tile.Speciality);
    Cell& primary = isFirst ? first : second;
    Cell& secondary = isFirst ? second : first;
    const TileSpeciality with = secondary.Tile.Speciality;
    const bool isWithLine = with == RowBreaker || with == ColumnBreaker;

    switch (primary.Tile.Speciality) {
    case RowBreaker:
    case ColumnBreaker:
        // The queue stays empty, which tells the swap that nothing combined, and it falls back to
        // a hit on a single tile.
        if (!isWithLine) return;
        Celebrate(Match3CharacterAnim::Celebration_03);
        SpecialTileSystem::PopCross(_turn, queue, immuneTiles, second, first);
        return;
    case Bomb:
        if (isWithLine) {
            Celebrate(Match3CharacterAnim::Celebration_06);
            _turn.AddAction(ActionPowerUpVoiceover{});
            SpecialTileSystem::PopTripleCross(_turn, queue, immuneTiles, second, first);
        } else if (with == Bomb) {
            Celebrate(Match3CharacterAnim::Celebration_04);
            _turn.AddAction(ActionPowerUpVoiceover{});
            _turn.AddAction(ActionBombBombCombine{second.Coords(), first.Coords()});
            SpecialTileSystem::PopSquareClearer(_turn, queue, second, &first, M3Constants::ExtendedBombRadius, {});
            Consume(queue, first);
            Consume(queue, second);
        }
        return;
    case ColorBomb:
        CombineWithColorBomb(queue, immuneTiles, primary, secondary);
        return;
    case Propeller:
        if (with == Propeller)
            CombinePropellers(queue, immuneTiles, primary, secondary);
        else if (isWithLine || with == Bomb)
            CombineWithPropeller(queue, immuneTiles, primary, secondary, second);
        return;
    default:
        return;
    }
}

void TurnDriver::CombineWithColorBomb(Queue& queue, int immuneTiles, Cell& colorBomb, Cell& other) {
    const TileSpeciality with = other.Tile.Speciality;
    if (with == TileSpeciality::None) {
        // The colour of the swapped tile comes first, then the top kinds without repeating it:
        // kind A with top kinds B, A, C gives A, B, C.
        FixedList<TileKinds, 8> kinds{other.Tile.Kind};
        for (const TileKinds kind : _grid.GetTopTileKinds(true)) kinds.AddOnce(kind);
        SpecialTileSystem::RemoveAllColorTiles(_turn, queue, immuneTiles, colorBomb, kinds);
    } else if (with == TileSpeciality::ColorBomb) {
        Celebrate(Match3CharacterAnim::Celebration_05);
        _turn.AddAction(ActionBoltBoltCombine{colorBomb.Coords(), other.Coords()});
        _turn.AddAction(ActionPowerUpVoiceover{});
        SpecialTileSystem::WhirlpoolAllTiles(_turn, queue, colorBomb, other);
    } else if (TileSpecialityHelper::IsBoost(with)) {
        const bool isLine = with == TileSpeciality::RowBreaker || with == TileSpeciality::ColumnBreaker;
        Celebrate(isLine ? Match3CharacterAnim::Celebration_07 : Match3CharacterAnim::Celebration_08);
        SpecialTileSystem::ChangeAllColorTilesIntoAndHit(_turn, queue, immuneTiles, colorBomb, other, with);
    }
}

// The propeller carries the other special to a target of its own choice.
void TurnDriver::CombineWithPropeller(Queue& queue, int immuneTiles, Cell& propeller, Cell& other, Cell& target) {
    const TileSpeciality carried = other.Tile.Speciality;
    Consume(queue, propeller);
    Consume(queue, other);
    SpecialTileSystem::PopSmallCross(_turn, queue, immuneTiles, target, false, {});
    // Chosen after both tiles are consumed and the small cross is popped, so the search sees the
    // board as they leave it.
    Cell* goal = _turn.targeting.SelectComboTarget(_turn.TargetSearch(), DamageSource::PropellerCombo, carried,
                                                   {propeller.Coords(), other.Coords()});
    SpecialTileSystem::AttackWithPropellerCombo(_turn, queue, propeller.Coords(), other.Coords(), goal, carried);
}

void TurnDriver::CombinePropellers(Queue& queue, int immuneTiles, Cell& first, Cell& second) {
    // The index is not reset between the cells: the first attacks as number 0, the second as 1 and
    // 2, three attacks in all. The tile id is read before Consume clears the cell.
    int index = 0;
    for (Cell* cell : {&first, &second}) {
        const int tileId = cell->Tile.Id;
        SpecialTileSystem::PopSmallCross(_turn, queue, immuneTiles, *cell, false, {});
        Consume(queue, *cell);
        for (const int last = cell == &first ? 0 : 2; index <= last; ++index)
            SpecialTileSystem::RemoveWithPropellerAttack(_turn, queue, immuneTiles, tileId, cell->Coords(), {}, index);
    }
}

void TurnDriver::Consume(Queue& queue, Cell& cell) {
    SpecialTileSystem::ClearAndBusyCell(_turn, queue, cell, {}, M3Constants::BusyTime, false);
}

void TurnDriver::Celebrate(Match3CharacterAnim animation) { _turn.AddAction(ActionCharacterAnimationPlay{animation}); }

// Taps

bool TurnDriver::TriggerBoosterAtCoordIfPossible(Coords coords) {
    Cell* cell = _grid.GetCell(coords);
    // Ivy on the cell or armour on the tile keeps a tap from setting it off.
    if (!cell || !cell->HasTile() || cell->Is(CellState::Ivy) || cell->Tile.IsNoneOf(TileState::TriggerByDTap) ||
        cell->Tile.IsAnyOf(TileState::ArmorMod))
        return false;
    if (cell->Tile.Speciality != TileSpeciality::ColorBomb) {
        _turn.queue.AppendHit(0, CellHit(coords, DamageSource::DTap, M3Constants::BusyTime));
        IncrementCurrentTurn();
        return true;
    }
    const FixedList<TileKinds, 8> kinds = _grid.GetTopTileKinds(true);
    // Without any colour to remove, the tap is refused before anything was recorded or queued.
    if (kinds.IsEmpty()) return false;
    _turn.AddAction(
        ActionTryIncrementSuperBoost{.First = ActionTryIncrementSuperBoost::UsedIn(cell),
                                     .Hit = HitWaitParams{.Coords = coords, .DamageSource = DamageSource::DTap}});
    SpecialTileSystem::RemoveAllColorTiles(_turn, _turn.queue, NoImmuneTiles, *cell, kinds);
    return true;
}

// Items

static TileAsset AssetOf(const PlayerInput& input) {
    // The butler items make the same tiles as the plain ones. A line breaker is a column breaker
    // unless the direction is Horizontal.
    switch (input.Item) {
    case BoosterItem::CreateLineBreaker:
    case BoosterItem::CreateLineBreakerButler:
        return input.Direction == SimplifiedDirections::Horizontal ? TileAsset::RowBreaker : TileAsset::ColumnBreaker;
    case BoosterItem::CreateBomb:
    case BoosterItem::CreateBombButler:
        return TileAsset::Bomb;
    case BoosterItem::CreateColorBomb:
    case BoosterItem::CreateColorBombButler:
        return TileAsset::ColorBomb;
    case BoosterItem::CreatePropeller:
    case BoosterItem::CreatePropellerButler:
        return TileAsset::Propeller;
    default:
        throw base::BadCall("No such item: " + base::ToText(input.Item));
    }
}

bool TurnDriver::CreateSpecialTile(const PlayerInput& input) {
    const TileAsset asset = AssetOf(input);
    Cell* cell = _grid.GetCell(input.First);
    if (!cell || !cell->HasTile() || !cell->Tile.CheckApplicability(input.Item, *cell, _grid)) return false;
    // A large object would be gone without counting for its goal.
    if (_grid.HasMultiSizeCellReferenceWithMultiSizeTile(*cell)) return false;
    ReplaceTile(*cell, asset, Creator::Item, false);
    IncrementCurrentTurn();
    return true;
}

void TurnDriver::ReplaceTile(Cell& cell, TileAsset asset, Creator creator, bool isVisible) {
    // The counter gives the id and moves on: at 80 the new tile is 80 and the next one 81. Ids
    // from _firstNewTileId upwards thus belong to this turn.
    const Tile tile =
        TileFactory::CreateTileByAsset(_grid.TilesSpawnedCount++, asset, {creator, cell.Coords()}, TileKinds::None);
    cell.ReplaceTile(tile);
    _turn.AddAction(ActionReplace{.Start = cell.Coords(), .Tile = tile, .IsVisible = isVisible});
}

bool TurnDriver::UseShovel(Coords target) {
    // An empty cell is accepted too, as long as it belongs to the grid.
    if (!_grid.Contains(target)) return false;
    _turn.AddAction(ActionItemShovel{target});
    _turn.queue.AppendHit(0, CellHit(target, DamageSource::UsableBoost, M3Constants::BusyTime));
    IncrementCurrentTurn();
    return true;
}

bool TurnDriver::UseBalloon(Coords target) {
    static constexpr int MoreCells = 4, TargetBusyTime = 4;
    const Cell* cell = _grid.GetCell(target);
    if (!cell || !cell->HasTile() || !cell->Tile.CheckApplicability(BoosterItem::Balloon, *cell, _grid)) return false;

    CoordsList candidates;
    for (const Cell& other : _grid.Cells())
        if (other.HasTile() && other.Tile.Speciality != TileSpeciality::ColorBomb) candidates.Add(other.Coords());
    FixedList<Coords, MoreCells> picks;
    while (!picks.IsFull() && !candidates.IsEmpty()) picks.Add(TakeRandom(candidates));
    // Nearest to the target first: with the target at (3, 3), a pick at (3, 4) has the squared
    // distance 1 and goes ahead of (5, 3) with 4. The sort is stable, so equal distances keep the
    // order of the draw.
    std::stable_sort(picks.begin(), picks.end(),
                     [&](Coords a, Coords b) { return (a - target).SqrMagnitude() < (b - target).SqrMagnitude(); });

    ActionItemBalloon action;
    action.CoordsList.Add(target);
    _turn.queue.AppendHit(0, CellHit(target, DamageSource::UsableBoost, TargetBusyTime));
    for (const Coords coords : picks) {
        _turn.queue.AppendHit(0, CellHit(coords, DamageSource::UsableBoost, 0));
        action.CoordsList.Add(coords);
    }
    _turn.AddAction(action);
    IncrementCurrentTurn();
    return true;
}

// The list must not be empty, which the callers check. Removing the pick makes repeated calls draw
// without repetition.
Coords TurnDriver::TakeRandom(CoordsList& coords) {
    const int place = _turn.random.Next(coords.Count());
    const Coords taken = coords[place];
    coords.RemoveAt(place);
    return taken;
}

bool TurnDriver::UseWind(Coords first, Coords second) {
    Cell* a = _grid.GetCell(first);
    Cell* b = _grid.GetCell(second);
    // Something that covers several cells has no room elsewhere.
    for (const Cell* cell : {a, b})
        if (!cell || !cell->HasTile() || cell->HasMultiSizeCellReference() ||
            !cell->Tile.CheckApplicability(BoosterItem::Wind, *cell, _grid))
            return false;
    // Unlike a swap, this needs no match and is not undone.
    a->SwapTileWith(*b);
    _turn.AddAction(ActionSwapBoth{first, second});
    _turn.AddAction(ActionSwapElegant{first, second});
    IncrementCurrentTurn();
    return true;
}

void TurnDriver::UseRain(float percent) {
    CoordsList candidates;
    for (const Cell& cell : _grid.Cells())
        if (cell.IsSuperBoostable()) candidates.Add(cell.Coords());
    // Rounds up, so that a small share still strikes: 0.1 of 45 cells is 4.5 and gives 5.
    const float wanted = std::ceil(percent * static_cast<float>(candidates.Count()));
    // Written as a negated range so that NaN is turned away as well; the upper limit keeps the
    // cast to int within range.
    if (!(wanted >= 1 && wanted <= static_cast<float>(INT16_MAX))) return;
    const int count = static_cast<int>(wanted);

    CoordsList& struck = _turn.record.HitPositions;
    while (struck.Count() < count && !candidates.IsEmpty()) struck.Add(TakeRandom(candidates));
    IncrementCurrentTurn();
    _turn.AddAction(ActionSuperBoostTitle{});
    _turn.AddAction(ActionStartRain{});
    IncrementCurrentTurn();
    // Strike i is queued with delay i and busy time count - i, so the sum is the same for each:
    // three strikes have the delays 0, 1, 2 and the busy times 3, 2, 1.
    for (int i = 0; i < struck.Count(); ++i) {
        _turn.AddActionWithDelay(ActionLightning{struck[i], _grid.GetCell(struck[i])->Tile.Kind, i}, i);
        _turn.queue.AppendHit(i, CellHit(struck[i], DamageSource::SuperBoost, count - i));
    }
    IncrementCurrentTurn();
    // One increment has passed since the strikes were recorded: with three of them at steps 2, 3
    // and 4, the rain ends at step 3 + 3 = 6.
    _turn.AddActionWithDelay(ActionEndRain{}, struck.Count());
}

bool TurnDriver::UseDirectionalBooster(Coords target, CardinalDirections direction) {
    if (!_grid.Contains(target)) return false;
    const int id = _turn.level.TakeEffectId();
    // The sweep starts at the edge, so only the target's column counts for N and only its row for
    // E.
    const Coords start = direction == N ? Coords(target.X, 0) : Coords(0, target.Y);
    ActionMoveDirectionalBooster action{.Coords = start, .Direction = direction, .BoosterId = id};
    for (Coords coords = start; !_grid.IsOutsideGridBounds(coords.X, coords.Y);
         coords = CardinalDirectionsHelper::GoSingleCardinalDirection(coords, direction)) {
        // A gap inside the bounds is skipped, and the sweep goes on behind it.
        if (!_grid.Contains(coords)) continue;
        Hit hit = CellHit(coords, DamageSource::UsableBoost, M3Constants::BusyTime);
        // The hits of one sweep and its recorded action share the id, which ties them together.
        hit.BoostInfo = DirectionalBoosterInfo(id, direction);
        hit.HitSourceUid = id;
        _turn.queue.AppendHit(1, hit);
        action.AllCoords.Add(coords);
    }
    _turn.AddAction(action);
    IncrementCurrentTurn();
    return true;
}

}  // namespace Zelk
