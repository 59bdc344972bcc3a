/*
 * Plays whole levels by tapping widgets and touching cells, and checks what becomes of boosters:
 * those on the bar, those taken along from the start window, and the super boost whose ring fills
 * up. A typical test stocks the inventory with Have, opens a board with GoToBoard, picks a booster
 * with Take, and then compares stock, hand, moves and errors. Hear is called ahead of the action
 * whose events are to be counted. Cells are given as column and row, and the last line of a board
 * text is row 0. The last two tests deal with touches and slides while no booster is in hand.
 */
#include "config/tables/Boosters.h"
#include "level/LevelFixture.h"
#include "level/modals/OutOfMovesBoosterOfferController.h"
#include "level/modals/StartLevelController.h"
#include "support/ExpectedErrors.h"

namespace Zelk {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class BoostersTest : public LevelFixture {
protected:
    void SetUp() override { Start(); }
    // Brings the stock to exactly count by adding the difference, which may be negative: with 3 in
    // stock and a count of 1 it adds -2. So a test does not depend on what the inventory held
    // before.
    void Have(const std::string& booster, int count) {
        Things().AddBooster(booster, count - Things().GetBoosterAmount(booster));
    }
    // Taps the booster's plate on the bar. A tap on another booster swaps the one in hand, and a
    // second tap on the same one lays it down.
    bool Take(const std::string& booster) { return Tap("BoosterItem-" + booster + "/Body/Plate"); }
    // An empty hand reads as an empty string, so tests can compare it without a null check.
    std::string InHand() {
        const auto boost = LevelService<BoostButtonsController>()->CurrentBoost();
        return boost ? boost->Id : "";
    }
    // The id follows one tile, not a place. Once tiles have fallen, the same cell holds another
    // tile, so only the id can tell that the old one is gone.
    int IdAt(Coords cell) { return Board().GetCell(cell)->Tile.Id; }
};

// --- The bar ---

TEST_F(BoostersTest, OneInHandCostsNoMoveButAHeartAndItself) {
    const auto& spent = Hear<BoosterSpentEvent>();
    const auto& firstMoves = Hear<FirstLevelMoveEvent>();
    GoToBoard(Plain);
    // Each booster comes with a cell that a touch on (3, 3) must clear: the shovel clears the
    // touched cell itself, the horizontal one reaches (0, 3) in the same row and the vertical one
    // (3, 0) in the same column.
    for (const auto& [booster, hit] :
         {std::pair("shovel", Coords(3, 3)), {"horizontal", {0, 3}}, {"vertical", {3, 0}}}) {
        SCOPED_TRACE(booster);
        // Two in stock, so that the 1 expected below shows that a single one was taken and not the
        // whole stock.
        Have(booster, 2);
        const int tile = IdAt(hit);
        ASSERT_TRUE(Take(booster));
        Touch(Coords(3, 3));
        ASSERT_TRUE(Rest());
        EXPECT_FALSE(Board().FindCellByTileId(tile));
        EXPECT_EQ(Things().GetBoosterAmount(booster), 1);
        EXPECT_EQ(spent.back().booster, booster);
        EXPECT_EQ(InHand(), "");
        EXPECT_EQ(Difference(), "");
    }
    // Three boosters have been used and all 20 moves are left. The level still counts as begun:
    // one heart is gone, and the first-move event came once, not once per booster.
    EXPECT_EQ(Game()->RemainingMoves(), 20);
    EXPECT_EQ(Lives(), 4);
    EXPECT_EQ(firstMoves.size(), 1u);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(BoostersTest, OneThatIsLaidDownOrFindsNothingIsKept) {
    Have("shovel", 1);
    // The added line becomes row 0. Its dashes leave holes in the board, which gives the touch on
    // (4, 0) a place inside the grid that has no cell.
    GoToBoard(std::string(Plain) + "Litter . - - - -\n");
    ASSERT_TRUE(Take("vertical"));
    // Taking the shovel while the vertical one is in hand exchanges them, and neither is spent.
    ASSERT_TRUE(Take("shovel"));
    EXPECT_EQ(InHand(), "shovel");
    Touch(Coords(4, 0));  // no cell
    EXPECT_EQ(InHand(), "shovel");
    // The second tap on the same booster lays it down.
    ASSERT_TRUE(Take("shovel"));
    EXPECT_EQ(InHand(), "");
    ASSERT_TRUE(Take("shovel"));
    Wait(0.3);
    // A touch well outside the board lays the booster down, unlike the hole at (4, 0), which left
    // it in hand.
    Touch(engine::Vec2{540, engine::Screen::Size().y - 100});
    EXPECT_EQ(InHand(), "");
    EXPECT_EQ(Things().GetBoosterAmount("shovel"), 1);
    // Taking, swapping and laying down boosters does not begin the level, so no heart is at stake
    // yet.
    EXPECT_FALSE(Game()->IsStarted());
}

TEST_F(BoostersTest, OneThatWouldChangeNothingIsRefusedInTheDark) {
    GoToBoard(std::string(Plain) + "./Water ./Water ./Water ./Water ./Water ./Water\n");
    // The six water cells of row 0 offer nothing to the shovel or to the horizontal booster, so
    // these leave 6 cells dark. A vertical one also reaches the tiles above the water in its
    // column, so no cell is dark for it.
    for (const auto& [booster, darkCells] : {std::pair("shovel", 6), {"horizontal", 6}, {"vertical", 0}}) {
        SCOPED_TRACE(booster);
        Have(booster, 1);
        ASSERT_TRUE(Take(booster));
        const CellSet& lit = Game()->GetComponent<GridController>()->Floor().glassBehind;
        // The set holds the lit cells, so the dark ones are the rest of the board.
        EXPECT_EQ(Board().CellCount() - lit.Count(), darkCells);
        // With no dark cell there is nowhere to try a refusal.
        if (darkCells == 0) continue;
        // (2, 0) is one of the dark cells: the touch must neither spend the booster nor take it
        // out of the hand.
        Touch(Coords(2, 0));
        Wait(0.5);
        EXPECT_EQ(Things().GetBoosterAmount(booster), 1);
        EXPECT_EQ(InHand(), booster);
    }
    EXPECT_FALSE(Game()->IsStarted());
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(BoostersTest, OneThatHasRunOutIsBoughtAndTakenInHand) {
    Have("shovel", 0);
    SetCoins(10);
    GoToBoard(Plain);
    // With none in stock the tap brings up an offer, not a booster in hand.
    ASSERT_TRUE(Take("shovel"));
    // Ten coins do not cover the price, so buying leads to the store.
    ASSERT_TRUE(Tap("Content/Buy"));
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::Store); }));
    // The coins arrive while the store is open. Closing it uncovers the same offer again, where
    // the second attempt to buy succeeds.
    SetCoins(1000);
    Service<IModalsManager>()->CurrentActiveModal()->Hide();
    Wait(0.5);
    ASSERT_TRUE(Tap("Content/Buy"));
    // 1000 - 800 makes a price of 200, and the stock grows from 0 to 3. The shovel goes into the
    // hand at once but stays counted until it is used.
    EXPECT_EQ(Coins(), 800);
    EXPECT_EQ(Things().GetBoosterAmount("shovel"), 3);
    EXPECT_EQ(InHand(), "shovel");
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(BoostersTest, AnOfferWithoutAPackAnswersItsCaller) {
    support::ExpectError("Missing config for: propeller_butler");
    const auto offer = OfferBooster(LevelHand::Services(), {"propeller_butler", Stage::Good, "level_hud"});
    // Whoever awaits the offer would hang if it never finished, so it has to end by itself even
    // though no window opens.
    EXPECT_TRUE(WaitUntil([&] { return offer.IsDone(); }, 3));
    EXPECT_FALSE(IsModalOpen(ModalsType::OutOfMovesBoosterOfferModal));
}

TEST_F(BoostersTest, ALockedOneSaysWhenItOpens) {
    GoToLevel(1);
    ASSERT_TRUE(Take("shovel"));
    EXPECT_EQ(InHand(), "");
    // The bubble counts from the current level 1: the shovel is three levels away and the super
    // boost four.
    EXPECT_EQ(TextOf("Bubble/Text"), "Opens in 3 levels");
    ASSERT_TRUE(Tap("SuperBoost/Locked"));
    EXPECT_EQ(TextOf("Bubble/Text"), "Opens in 4 levels");
}

TEST_F(BoostersTest, TheBarHasRoomForFourAndIsBuiltAnewForEachLevel) {
    support::ExpectError("Unsupported player input type");  // a replay has no action for a line breaker in hand
    support::ExpectError("is skipped");
    // Five boosters for a bar of four: the bomb, last in the list, is the one left out.
    GoToBoard(Plain, [](auto& row) { row.EligibleBoosts = {"shovel", "vertical", "horizontal", "linecrush", "bomb"}; });
    // Fetches the controller and its buttons anew on each call, because the bar of the next level
    // has other buttons.
    const auto names = [&] {
        std::vector<std::string> shown;
        for (auto* button : LevelService<BoostButtonsController>()->GetComponentsInChildren<BoostButton>()) {
            shown.push_back(button->Booster().Uid);
        }
        return shown;
    };
    EXPECT_THAT(names(), ElementsAre("linecrush", "horizontal", "vertical", "shovel"));
    EXPECT_THAT(errors, ElementsAre(HasSubstr("Can not use more then 4 boosts, bomb is skipped")));

    // A stroke says where the rocket points.
    Have("linecrush", 1);
    ASSERT_TRUE(Take("linecrush"));
    // A touch without a stroke gives no direction, so the booster stays in hand and is not spent.
    Touch(Coords(3, 3));
    EXPECT_EQ(InHand(), "linecrush");
    // The stroke runs along the column from (3, 3) to (3, 4), so the tile where it began becomes a
    // column breaker.
    hand.Swipe({3, 3}, {3, 4});
    ASSERT_TRUE(Rest());
    EXPECT_EQ(Board().GetCell({3, 3})->Tile.Speciality, TileSpeciality::ColumnBreaker);
    EXPECT_EQ(Things().GetBoosterAmount("linecrush"), 0);

    // Left with one in hand.
    ASSERT_TRUE(Take("shovel"));
    // The level is left with the shovel still in hand. The bar of the next level must begin with
    // an empty hand.
    Screens().ShowScreen(ScreenType::EpisodeScreen);
    ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }));
    Have("shovel", 7);
    GoToBoard(Plain);
    EXPECT_THAT(names(), ElementsAre("shovel", "horizontal", "vertical"));
    EXPECT_EQ(InHand(), "");
    // One error for the skipped bomb and one for the line breaker's input.
    EXPECT_EQ(errors.size(), 2u);
}

TEST_F(BoostersTest, TheWindTakesATapAndATouchAndTheShuffleAny) {
    support::ExpectError("Failed creating handler for  Spoon");
    GoToBoard(Plain);
    // Only EnumName is filled in, since the handler is chosen by that name.
    const auto make = [](const char* kind) {
        BoosterConfig row;
        row.EnumName = kind;
        return BoostHandlerBase::MakeHandler(row);
    };
    const auto wind = make("Wind");
    // The wind needs two cells. The first counts only when the finger is lifted on the cell it
    // touched, so (0, 0), which saw no OnUp, is forgotten, and (5, 5) becomes the start once OnUp
    // confirms it. Touching that cell again gives no move; (1, 2) then completes the pair.
    EXPECT_FALSE(wind->OnStart(Board(), {0, 0}));
    EXPECT_FALSE(wind->OnStart(Board(), {5, 5})) << "the finger had slid away";
    wind->OnUp({5, 5});
    EXPECT_FALSE(wind->OnStart(Board(), {5, 5}));
    EXPECT_EQ(wind->OnStart(Board(), {1, 2}), PlayerInputItemWind({5, 5}, {1, 2}));
    EXPECT_EQ(make("Reshuffle")->OnStart(Board(), {1, 2}), PlayerInputItemReshuffle());
    EXPECT_EQ(make("Balloon")->OnStart(Board(), {1, 2}), PlayerInputItemSingleCell(BoosterItem::Balloon, {1, 2}));
    // An unknown name logs the announced error and yields a null handler instead of throwing.
    EXPECT_EQ(make("Spoon"), nullptr);
}

// --- Taken along ---

TEST_F(BoostersTest, ThoseTakenAlongStandOnTheBoardAndComeBackIfItIsNotPlayed) {
    PassLevelsBefore(12);
    Have("linecrush", 1);
    // The line breaker is in stock but the bomb is not, so choosing the bomb leads through a
    // purchase first.
    Have("bomb", 0);
    auto& start = Service<IModalsBuilder>()->CreateModalView<StartLevelController>(ModalsType::LevelStart);
    start.SetupAsStartLevel("level12");
    start.ShowModal();
    // Waits for the start window and touches the middle of the booster's button, whose position is
    // read after the wait. A failed ASSERT leaves only this lambda, not the test.
    const auto choose = [&](const char* booster) {
        ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }));
        Wait(0.6);
        Touch(static_cast<StartLevelViewPresenter*>(start.GetView())
                  ->ButtonOf(booster)
                  ->Owner()
                  .Rect()
                  ->WorldCentre()
                  .Xy());
    };
    choose("linecrush");
    choose("bomb");
    ASSERT_TRUE(Tap("Content/Buy"));
    ASSERT_TRUE(Tap("Content/Play"));
    ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }) && Rest());
    EXPECT_EQ(CountSpecials(), 2);
    EXPECT_EQ(Things().GetBoosterAmount("linecrush"), 0);
    // The purchase brought 3 bombs and one stands on the board, which leaves 2. The line breaker
    // went from 1 to 0.
    EXPECT_EQ(Things().GetBoosterAmount("bomb"), 2);
    EXPECT_EQ(Difference(), "");

    ASSERT_TRUE(Tap("Bottom/Menu"));
    // No move was made, so leaving undoes the start: both boosters return to the stock, 0 + 1 and
    // 2 + 1, and no heart is lost.
    ASSERT_TRUE(Tap("Content/Leave"));
    EXPECT_EQ(Things().GetBoosterAmount("linecrush"), 1);
    EXPECT_EQ(Things().GetBoosterAmount("bomb"), 3);
    EXPECT_EQ(Lives(), 5);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(BoostersTest, ThoseTakenAlongOutliveAGameThatIsClosedBeforeTheFirstMove) {
    Have("bomb", 1);
    // The round without a move has to come first, because it returns the only bomb, which the
    // second round then equips again.
    for (const bool moves : {false, true}) {
        Things().EquipAutoBooster("bomb");
        GoToBoard(Plain);
        ASSERT_TRUE(Rest());
        ASSERT_EQ(Things().GetBoosterAmount("bomb"), 0);
        ASSERT_TRUE(!moves || hand.Move(LevelHand::Aim::Waste));
        // Starting the game afresh stands for closing it in the middle of a level. The bomb comes
        // back only if no move had been made.
        Start();
        EXPECT_EQ(Things().GetBoosterAmount("bomb"), moves ? 0 : 1);
    }
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(BoostersTest, ARecordedSuperBoostLandsOnItsCell) {
    GoToBoard(Plain);
    // The target cell is given, as a recording would give it, and not picked by the system. Input
    // stays closed until the boost has landed.
    LevelService<SuperBoostSystem>()->TriggerSupperBoostOnReplay({3, 2});
    EXPECT_FALSE(IsOpen());
    ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
    EXPECT_TRUE(Board().GetCell(Coords(3, 2))->Tile.IsBoost());
}

TEST_F(BoostersTest, AFullRingIsKeptIfTheLastSwapIsUnderWay) {
    // With a single move, the swap below is the last one, and the ring is filled before it begins.
    GoToBoard(Plain, [](auto& row) { row.GoodTurns = 1; });
    LevelService<SuperBoostSystem>()->AddProgress(1, {0, 0});
    hand.Swipe({2, 1}, {2, 0});
    ASSERT_TRUE(Game()->IsSwapping());
    // Called directly, so that the click falls while the swap is still running. It must not use up
    // the ring.
    LevelService<SuperBoostPanelController>()->Clicked();
    // The last move is gone by now, so the offer of more moves appears. After buying them the ring
    // is still full and usable.
    ASSERT_TRUE(Tap("Content/Buy"));
    EXPECT_TRUE(WaitUntil([&] { return IsOpen(); }));
    EXPECT_TRUE(LevelService<SuperBoostSystem>()->AllowedToUse());
}

TEST_F(BoostersTest, OneThatIsSpentAlreadyIsNotTakenAlongAgain) {
    Have("bomb", 1);
    Things().EquipAutoBooster("bomb");
    Have("bomb", 0);  // and then the game was closed
    GoToBoard(Plain);
    // Being equipped is not enough: with none left in stock, no special tile is placed.
    EXPECT_EQ(CountSpecials(), 0);
}

// A tutorial service whose answer a test flips through isTaught. It names no lesson level for a
// booster.
struct Lesson : base::Service, ITutorialPlaybackController {
    bool isTaught = false;
    bool IsLevelBusyWithTutorial(const std::string&, int) const override { return isTaught; }
    std::string TutorialLevelUidByBooster(const std::string&) const override { return {}; }
};

TEST_F(BoostersTest, ThoseWithoutRoomWaitForAMoveButNotForAnotherTry) {
    const auto lesson = std::make_shared<Lesson>();
    Provide<ITutorialPlaybackController>(lesson);
    GoToBoard(Plain);
    Have("bomb", 2);
    // Makes the level look like a lesson just while the bomb is being settled. The bomb finds no
    // room and is put off, and afterwards the board is free again.
    const auto postpone = [&] {
        lesson->isTaught = true;  // there is no room on the board of a lesson
        LevelService<ExtraBoostersHelper>()->SettleExtraBoosters({"bomb"}, true);
        lesson->isTaught = false;
    };
    const auto& applied = Hear<EquippedAutoBoostAppliedEvent>();
    postpone();
    // A bomb that waits is not spent yet.
    EXPECT_EQ(Things().GetBoosterAmount("bomb"), 2);
    // Two moves: matching the red ones uses the first and lets the waiting bomb land, the wasted
    // move uses the second and brings up the window for giving up.
    Game()->DebugSetMovesLeft(2);
    MatchTheRedOnes();
    ASSERT_EQ(applied.size(), 1u);
    EXPECT_EQ(Board().GetCell(*applied[0].booster.CellPos)->Tile.Speciality, TileSpeciality::Bomb);
    EXPECT_EQ(Things().GetBoosterAmount("bomb"), 1);

    ASSERT_TRUE(hand.Move(LevelHand::Aim::Waste));
    postpone();
    ASSERT_TRUE(Tap("Content/GiveUp"));
    ASSERT_TRUE(Tap("Content/Play"));
    ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
    MatchTheRedOnes();
    // The bomb put off for the second time was dropped with the lost try: a match in the new one
    // places nothing, and the stock stays at 1.
    EXPECT_EQ(applied.size(), 1u);
    EXPECT_EQ(Things().GetBoosterAmount("bomb"), 1);
}

// --- The super boost ---

TEST_F(BoostersTest, CombinationsFillTheRingAndAFullOneBringsAColourBomb) {
    std::string board = Plain;
    // Puts special tiles into the first two cells of row 3. The + 1 skips the newline that anchors
    // the search to the start of a row.
    GoToBoard(board.replace(board.find("\ny  g") + 1, 4, "*  *"));
    const auto meter = LevelService<SuperBoostSystem>();
    hand.Swipe({0, 3}, {1, 3});
    ASSERT_TRUE(Rest());
    EXPECT_FLOAT_EQ(meter->CurrentProgress(), 0.9f);
    // A ring that is not full only explains itself when tapped.
    ASSERT_TRUE(Tap("Meter/Plate"));
    EXPECT_THAT(TextOf("Bubble/Text"), HasSubstr("fill the ring"));

    // 0.9 + 0.09 makes 0.99, and that already has to count as full, so the ring need not reach 1
    // exactly.
    meter->AddProgress(0.09f, {0, 0});
    ASSERT_TRUE(WaitUntil([&] { return LevelService<SuperBoostPanelController>()->IsReady(); }, 2));
    const auto& invoked = Hear<SuperBoostInvokedEvent>();
    ASSERT_TRUE(Tap("Meter/Plate"));
    ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }) && Rest());
    ASSERT_EQ(invoked.size(), 1u);
    EXPECT_EQ(Board().GetCell(invoked[0].target)->Tile.Speciality, TileSpeciality::ColorBomb);
    EXPECT_EQ(meter->CurrentProgress(), 0);
    // Only the swipe that combined the two tiles cost a move; the super boost was free.
    EXPECT_EQ(Game()->RemainingMoves(), 19);
    EXPECT_EQ(Difference(), "");
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(BoostersTest, AFullRingGoesOffWhenTheLevelIsWon) {
    const auto& invoked = Hear<SuperBoostInvokedEvent>();
    // Three red tiles are the whole goal and there is one move, so the match below wins the level
    // with the ring full and untapped.
    GoToBoard(Plain, [](auto& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}, row.GoodTurns = 1; });
    LevelService<SuperBoostSystem>()->AddProgress(1, {0, 0});
    MatchTheRedOnes();
    EXPECT_EQ(invoked.size(), 1u);
    EXPECT_FALSE(LevelService<SuperBoostSystem>()->AllowedToUse());
    EXPECT_THAT(errors, IsEmpty());
}

// --- Fingers without a booster ---

TEST_F(BoostersTest, ATouchIsATapOrAHoldByHowLongItTakes) {
    std::string board = Plain;
    GoToBoard(board.replace(board.find("\ny  g") + 1, 1, "*"));
    int holds = 0, selections = 0;
    LevelService<InputController>()->OnTileLongHoldEvent.Add([&](Coords) { holds++; });
    LevelService<InputController>()->OnTileSelected.Add([&](Coords) { selections++; });
    // The expected numbers add up over the touches: 0.7 seconds is too long for a tap and too
    // short for a hold, 1.1 is a hold, and 0.4 is a tap that sets off the special tile and costs a
    // move. Each of the three still selects the tile.
    for (const auto& [seconds, held, moves] : {std::tuple(0.7, 0, 20), {1.1, 1, 20}, {0.4, 1, 19}}) {
        Touch(Coords(0, 3), seconds);
        ASSERT_TRUE(Rest());
        EXPECT_EQ(holds, held) << seconds;
        EXPECT_EQ(Game()->RemainingMoves(), moves) << seconds;
    }
    EXPECT_EQ(selections, 3);
}

TEST_F(BoostersTest, ASlideSwapsOnceWithTheNeighbourAndOnlyWhereATutorialAllows) {
    GoToBoard(Plain);
    std::vector<std::pair<Coords, Coords>> swaps;
    Game()->GetComponent<SwapMachine>()->OnSwapAnimationEnded.Add(
        [&](Coords a, Coords b, bool) { swaps.emplace_back(a, b); });
    const auto slide = [&](Coords from, Coords to) {
        hand.Swipe(from, to);
        Wait(0.8);
    };
    // Of these two slides, one diagonal and one three cells long, a single swap with the direct
    // neighbour (3, 2) comes out.
    slide({2, 2}, {4, 4});
    slide({2, 2}, {5, 2});
    // From here on only these two cells may move, so the slide in row 5 leaves no swap behind. The
    // permission covers moving, not tapping, as the last check shows.
    Game()->AllowedToMoveTiles = {{2, 1}, {2, 0}};
    slide({0, 5}, {1, 5});
    slide({2, 1}, {2, 0});
    using Swap = std::pair<Coords, Coords>;
    EXPECT_THAT(swaps, ElementsAre(Swap({2, 2}, {3, 2}), Swap({2, 1}, {2, 0})));
    EXPECT_FALSE(Game()->IsTileAllowedToTap({2, 1}));
}

}  // namespace Zelk
