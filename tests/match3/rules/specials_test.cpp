/*
 * Checks which specials a match leaves, what they clear, what two of them do together and where
 * automatic boosters go. AfterMatches runs only the search and the pop, AfterHit lands a single
 * hit, and Swap plays a complete move through GravitySystem and keeps the record, from which
 * boards and actions are read. In board text = clears a row, | a column, * is a bomb, @ a colour
 * bomb and + a propeller. Rows are written from the top while y counts from the bottom.
 */
#include "match3/rules/HitTurn.h"
#include "match3/rules/search/AutoBoosterInputFactory.h"
#include "match3/rules/search/SearchMatchesSystem.h"
#include "match3/rules/turn/GravitySystem.h"

#include <gmock/gmock.h>

using namespace Zelk;
using testing::ElementsAre;

namespace {

// As typed in the tests, whatever the width of the columns.
std::string Tidy(std::string_view board) { return WriteBoard(ReadBoard(board)); }

// The board in the step in which all matches that stand on it pop, before anything falls.
std::string AfterMatches(std::string_view board, const CoordsList& preferred = {}) {
    HitTurn turn(board);
    SearchMatchesSystem::Matches matches;
    SearchMatchesSystem::FindAllMatches(turn.turn.grid, matches);
    // The preferred cells say where a new special should appear; without them the match chooses
    // the place itself.
    turn.turn.pop.ProcessNewMatches(turn.turn, matches, preferred);
    return WriteBoard(turn.turn.grid);
}

// The board when a special has gone off, with all that follows; nothing falls.
std::string AfterHit(std::string_view board, Coords target, DamageSource source = DamageSource::DTap) {
    HitTurn turn(board);
    turn.Land(target, source);
    return WriteBoard(turn.turn.grid);
}

// A swap as the player makes it.
struct Swap {
    Swap(std::string_view board, Coords first, Coords second) {
        level.grid = ReadBoard(board);
        // A fixed seed makes the run repeatable, so the tests can expect exact counts.
        level.random.Reset(5);
        params.Settings = std::make_shared<SimulationSettings>();
        params.UsedKinds = {TileKinds::Green, TileKinds::Yellow, TileKinds::Blue, TileKinds::Red};
        GoalState goals;
        // One swap cannot reach a score of a million, so the run is not cut short by a win.
        goals.AddNewGoal(GoalType::Score, 1000000);
        level.goals.RefreshForLevel(goals);
        // Has to be copied before the simulation, which changes the grid of the level. BoardAtOnce
        // needs the board as it was before the swap.
        before = level.grid;
        GravitySystem().CreateSimulation(level, PlayerInputSwap(first, second), params, record);
    }
    // The board in the step of the swap, before anything falls.
    std::string BoardAtOnce() const {
        // Replays the record on a copy and stops at the first action of a later step, which relies
        // on actions being stored in the order of their steps.
        Grid board = before;
        for (int place = 0; place < record.Actions.Count() && record.Actions.StepOf(place) == 0; ++place)
            record.ApplyAction(place, board);
        return WriteBoard(board);
    }
    template <class Action>
    std::vector<Action> All() const {
        // As gives null for an action of another type, so the result holds just the wanted ones,
        // in the order of the record.
        std::vector<Action> all;
        for (int place = 0; place < record.Actions.Count(); ++place)
            if (const auto* action = record.Actions.As<Action>(place)) all.push_back(*action);
        return all;
    }

    LevelState level;
    SimulationInputParams params;
    Grid before;
    GameSimulation record;
};

}  // namespace

TEST(Specials, ShapesOfMatches) {
    // A line of four leaves a breaker that works across it: four across make a column breaker,
    // four up a row breaker, both in the third cell from the left or from the bottom. Where lines
    // cross, the special takes the crossing, and for five in a row the arm that crosses is cleared
    // as well.
    const struct {
        const char* what;
        const char* board;
        const char* after;
    } cases[] = {
        {"three", "r r r b", ". . . b"},
        {"four across", "r r r r b", ". . | . b"},
        {"four up", "r\nr\nr\nr", ".\n=\n.\n."},
        {"five", "r r r r r", ". . @ . ."},
        {"six appear at the start", "r r r r r r", "@ . . . . ."},
        {"an L", "r b b\nr b y\nr r r", ". b b\n. b y\n* . ."},
        {"a T of four and three", "r r r r\nb r g b\ng r b g", ". * . .\nb . g b\ng . b g"},
        {"five take the line that crosses", "r r r r r\nb r b y g\ng r y b g", ". . @ . .\nb . b y g\ng . y b g"},
        {"two by two", "r r b\nr r g", ". . b\n+ . g"},
        {"a square takes its line along", "r r b\nr r r", ". . b\n+ . ."},
        {"no propeller beside a bomb", "r r b\nr r r\nr b g", ". . b\n* . .\n. b g"},
    };
    for (const auto& [what, board, after] : cases) EXPECT_EQ(AfterMatches(board), Tidy(after)) << what;
}

TEST(Specials, AppearWhereThePlayerMoved) {
    // Of the two swapped cells only {3, 0} belongs to the match, so the breaker appears there and
    // not at its usual place, {2, 0}.
    EXPECT_EQ(AfterMatches("r r r r b", {Coords(3, 0), Coords(4, 0)}), Tidy(". . . | b"));
    // A tile that survives its match makes room.
    EXPECT_EQ(AfterMatches("r r r(ChainLayerCount=2) r b"), Tidy(". . | . b"));
}

TEST(Specials, WhatTheyHit) {
    // The bomb at {2, 3} clears two cells each way, so x 0 to 4 and y 1 to 5, and the hole next to
    // it shields nothing. The colour bomb finds four blue tiles against two green and two red. In
    // the last case the row reaches the | at {3, 1}, which then clears its own column.
    const struct {
        const char* what;
        const char* board;
        Coords target;
        const char* after;
    } cases[] = {
        {"row, over a hole", "b g b g b\nr = - b g\nb g b g b", {1, 1}, "b g b g b\n. . - . .\nb g b g b"},
        {"column", "b g b\nr | b\nb g b", {1, 1}, "b . b\nr . b\nb . b"},
        {"bomb, also behind a hole",
         "b g b g b g\nr b r b r b\nb - * g b g\nr b r b r b\nb g b g b g\nr b r b r b",
         {2, 3},
         ". . . . . g\n. . . . . b\n. - . . . g\n. . . . . b\n. . . . . g\nr b r b r b"},
        {"colour bomb: the most frequent colour", "b g b\nr @ b\nb g r", {1, 1}, ". g .\nr . .\n. g r"},
        {"one sets off the other", "b g b g\nr = b |\nb g b g", {1, 1}, "b g b .\n. . . .\nb g b ."},
    };
    for (const auto& [what, board, target, after] : cases) EXPECT_EQ(AfterHit(board, target), Tidy(after)) << what;
}

// Two effects on one cell are two hits, however their numbers fell.
TEST(Specials, ARowAndItsBombBothClearGrass) {
    HitTurn turn("= b\" g\" b\" * b\" g\" b\"");
    // Grid and record are put back after each round but the rest of the turn runs on, so the hits
    // get other numbers every time.
    for (int i = 0; i < 3; ++i) {
        turn.Land({0, 0}, DamageSource::DTap);
        std::string layers;
        for (int x = 0; x < 8; ++x) layers += std::to_string(turn.At(x, 0).BackgroundCount);
        // All cells start with two layers of grass, except under the two specials. The row hits
        // each of them once and the bomb at x 4 reaches x 2 to 6, so only x 1 and 7, hit once,
        // keep a layer.
        EXPECT_EQ(layers, "01000001");
        turn.turn.grid = turn.before;
        turn.record.Clear({});
    }
}

TEST(Specials, PropellersHitTheirNeighboursAndOneMore) {
    HitTurn turn("b g b g b\nr y + y r\nb g b g b");
    turn.Land({2, 1}, DamageSource::AutoMatch);
    // From 15 tiles the propeller itself, its four neighbours and one target in the distance are
    // gone.
    EXPECT_EQ(turn.turn.grid.CountAllTiles([](const Tile&) { return true; }), 9);
    EXPECT_EQ(turn.CountActions<ActionPropellerExplosion>(), 1);
    for (int place = 0; place < turn.record.Actions.Count(); ++place)
        if (const auto* flight = turn.record.Actions.As<ActionPropellerFlight>(place)) {
            // The target is chosen at random, so the test asks only that it lies on the board.
            EXPECT_TRUE(turn.turn.grid.Contains(flight->TargetCoords));
        }
}

TEST(Specials, StrengthOfAColourBomb) {
    const auto left = [](float strength) {
        // Red leads with eight tiles against six blue ones, so the colour bomb goes for red.
        HitTurn turn("r r b r r\nb b y b b\n- - @ - -\nr r b r r");
        // The settings are changed in a copy, because the turn holds them as a shared object.
        auto settings = std::make_shared<SimulationSettings>(*turn.params.Settings);
        settings->SuperDiscoBall = strength;
        turn.params.Settings = settings;
        turn.Land({2, 1}, DamageSource::DTap);
        return turn.turn.grid.CountAllTiles([](const Tile& tile) { return tile.Kind == TileKinds::Red; });
    };
    EXPECT_EQ(left(1), 0);
    EXPECT_EQ(left(0.25f), 2) << "the first two of eight are spared";
}

TEST(Combinations, AreasThatAreClearedAtOnce) {
    // Two rows of 11 tiles, each 22 characters long with its line end. Five copies make a board of
    // 11 by 10 on which no three alike stand in line, so only the specials clear anything.
    constexpr std::string_view left = "g b g b g b g b g b g\ny r y r y r y r y r y\n";
    std::string rows;
    for (int i = 0; i < 5; ++i) rows += left;
    const auto at = [&](std::string specials) {
        // The middle row, with two specials side by side.
        std::string board = rows;
        // Skips five rows from the top, which leads to y 4, and ten characters, which leads to x
        // 5. The three characters replaced are the tiles at x 5 and 6 with the space between them.
        board.replace(5 * 22 + 10, 3, specials);
        return board;
    };
    const auto cleared = [&](const std::string& specials) {
        const Swap swap(at(specials), {5, 4}, {6, 4});
        const Grid after = ReadBoard(swap.BoardAtOnce());
        int count = 0;
        for (const Cell& cell : after.Cells()) count += !cell.HasTile();
        return count;
    };
    // Both lines share the cell where they cross, so it is taken off once: 20 cells. With three of
    // each the shared block is 3 by 3, which gives 54.
    EXPECT_EQ(cleared("= |"), 11 + 10 - 1) << "a row and a column";
    EXPECT_EQ(cleared("* |"), 3 * 11 + 3 * 10 - 9) << "three of each";
    // Four cells each way fit on the board around either of the swapped cells, so no edge cuts the
    // square and all 81 are cleared.
    EXPECT_EQ(cleared("* *"), 9 * 9) << "nine by nine";
    EXPECT_EQ(cleared("@ @"), 110) << "everything";
}

TEST(Combinations, AColourTurnsIntoTheOtherBooster) {
    const Swap swap("g b g b g\ny r y r y\ng b @ * g\ny b y b y\ng r g b g", {2, 2}, {3, 2});
    const auto bolts = swap.All<ActionSpawnLightningBoltsFromPoint>();
    ASSERT_EQ(bolts.size(), 1u);
    EXPECT_EQ(bolts[0].Kind, TileKinds::Green);
    // Green is the most frequent colour with eight tiles, against six yellow and six blue, so
    // eight bolts fly and eight bombs replace what they hit.
    EXPECT_EQ(bolts[0].CoordsList.Count(), 8);
    const auto added = swap.All<ActionAddTile>();
    ASSERT_EQ(added.size(), 8u);
    for (const ActionAddTile& bomb : added) EXPECT_EQ(bomb.Tile.Speciality, TileSpeciality::Bomb);
    // Every old tile waits for its own bolt.
    int link = bolts[0].FirstWaitLink;
    for (const ActionRemoveTile& removed : swap.All<ActionRemoveTile>())
        if (removed.Hit && removed.Hit->OptionalWaitLink == link) ++link;
    EXPECT_EQ(link, bolts[0].SpecialWaitLink + 1) << "and the bomb for the last";
}

TEST(Combinations, PropellersCarryAndMultiply) {
    constexpr std::string_view board = "g b g b g\ny r y r y\ng b + + g\ny b y b y\ng r g b g";
    std::vector<int> indices;
    // Flights outside the combination carry a negative index and are left out; the combination
    // itself must launch three.
    for (const ActionPropellerFlight& flight : Swap(board, {2, 2}, {3, 2}).All<ActionPropellerFlight>())
        if (flight.PropellerComboIndex >= 0) indices.push_back(flight.PropellerComboIndex);
    EXPECT_THAT(indices, ElementsAre(0, 1, 2));

    const Swap carrying("g b g b g\ny r y r y\ng b + | g\ny b y b y\ng r g b g", {2, 2}, {3, 2});
    const auto flights = carrying.All<ActionPropellerComboFlight>();
    ASSERT_EQ(flights.size(), 1u);
    const auto rockets = carrying.All<ActionLinebreakers>();
    ASSERT_FALSE(rockets.empty());
    // The carried breaker goes off where the flight lands, not where the swap was made, and still
    // works up and down.
    EXPECT_EQ(Coords(rockets[0].Coords), Coords(flights[0].TargetCoords));
    EXPECT_TRUE(HasAny(rockets[0].Distances[0].Direction, CardinalDirections::N_S));
}

// Nothing is left for the propellers, and yet new tiles come.
TEST(Combinations, AnEmptyBoardFillsAgain) {
    const Swap swap("+^ +^", {0, 0}, {1, 0});
    EXPECT_EQ(swap.level.grid.CountAllTiles([](const Tile&) { return true; }), 2);
}

TEST(AutoBoosters, TakeTheCellsThatSpoilLeast) {
    using namespace AutoBoosterInputFactory;
    SimulationSettings settings;
    // Gives the seven types the priorities 10 to 70, so no two of them are equal.
    for (int type = 1; type <= 7; ++type)
        settings.AutoBoosterPriorities[static_cast<AutoBoosterSettlePriorityType>(type)] = 10 * type;
    RandomSystem random(1), order(2);
    // One move: the red tile of the upper row comes down and makes four.
    const Grid board = ReadBoard("y b r g b\nr r b r g\n* g y b y");
    const auto cells = [&](bool useSpecialCheck, bool ordered) {
        return GetAppropriateCells(board, settings, order, useSpecialCheck, ordered);
    };
    // 15 cells without the one that already holds a bomb.
    EXPECT_EQ(cells(false, false).Count(), 14);
    // The check leaves out the cells of the possible move, so a booster placed in one of the
    // others cannot spoil it.
    const CoordsList free = cells(true, false);
    for (const Coords coords : {Coords(2, 2), Coords(0, 1), Coords(1, 1), Coords(2, 1), Coords(3, 1)})
        EXPECT_FALSE(free.Contains(coords)) << coords.ToString();
    const CoordsList ordered = cells(false, true);
    EXPECT_EQ(ordered.Count(), 14);
    // Ordering drops nothing but puts the cells of the move behind the free ones. The first after
    // them is the blue tile that has to leave the line anyway.
    EXPECT_EQ(Coords(ordered[free.Count()]), Coords(2, 1)) << "the stranger in the line";

    EXPECT_TRUE(CanPlaceAllExtraBoosters(board, 14));
    EXPECT_FALSE(CanPlaceAllExtraBoosters(board, 15));
    EXPECT_TRUE(CanPlaceAllExtraBoosters(ReadBoard("* ."), 0));

    // The board offers three plain tiles and one bomb. The boosters 0, 2 and 4 ask for no place
    // and use up the plain tiles, 3 asks for the cell of the bomb and gets it, and 5 finds nothing
    // left. Index in the result is the place in this list.
    const std::vector<PendingBooster> boosters{
        {.Item = BoosterItem::CreateBomb},        {.Item = BoosterItem::CreatePropeller, .Position = Coords(9, 9)},
        {.Item = BoosterItem::CreateLineBreaker}, {.Item = BoosterItem::CreateBomb, .Position = Coords(0, 0)},
        {.Item = BoosterItem::CreateBomb},        {.Item = BoosterItem::CreateBomb}};
    const AutoBoostInputs inputs =
        GetInputForAutoBoost(boosters, ReadBoard("r g b\n* - -"), settings, random, order, false, true);
    std::vector<int> placed;
    for (const AutoBoostPlayerInput& input : inputs) placed.push_back(input.Index);
    EXPECT_THAT(placed, ElementsAre(0, 2, 3, 4))
        << "one asks for a place off the board, and for the last there is none";
}
