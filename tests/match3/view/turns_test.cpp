/*
 * Plays whole turns on a simulated screen and checks that what is shown agrees with what the rules
 * have computed. Most tests show a board, play an input, step frames and then ask Difference
 * whether screen and rules match. In between they disturb the turn: they complete it early, begin
 * another over it, throw from listeners or block a cell. Causes watches the shown grid frame by
 * frame to find effects that come before what set them off.
 */
#include "match3/view/BoardFixture.h"
#include "support/ExpectedErrors.h"

namespace Zelk {

struct Turns : BoardFixture {};

// Whatever happens on whatever board, the screen ends up with the board of the rules: watched to the end, cut short, or
// with the next turn begun meanwhile.
TEST_F(Turns, EndWithTheBoardOfTheRules) {
    // The variable's presence alone selects the long run; its value is not looked at.
    const bool isLong = std::getenv("MOSSGATE_LONG");
    const uint32_t levels = isLong ? 3000 : 60;
    if (isLong) {
        // Among so many there are boards without a move.
        support::ExpectError("failed shuffle");
        support::ExpectError("restart attempt");
    }
    // Rare ones: sand spreads while tiles of the next turn wait for its cell; tiles go round and round in a teleport.
    std::vector<uint32_t> seeds{308, 2618};
    for (uint32_t seed = 1; seed <= levels; seed++) seeds.push_back(seed);
    for (const uint32_t seed : seeds) {
        RandomLevel level(seed, seed % 3 == 0);
        // Inputs and interruptions come from a generator with the level's seed, so the seed in a
        // failure message is enough to repeat it.
        RandomSystem random;
        random.Reset(seed);
        player->RunInitializeBoardProcess(level.state, level.params);
        // The board must already be right before any turn, or later differences would be blamed on
        // the turns.
        ASSERT_EQ(Difference(), "") << "seed " << seed;
        for (int turn = 0; turn < 8; turn++) {
            SCOPED_TRACE("seed " + std::to_string(seed) + " turn " + std::to_string(turn));
            // The next input is drawn for the board as the player's level has it after the turns
            // so far, even if the screen still lags behind.
            level.state.grid = player->Level().grid;
            const SharedTurn computed = player->SimulateSync(level.AnyInput(random));
            // An input that does nothing leaves no turn to show.
            if (!computed->record.IsNotEmpty()) continue;
            errors.clear();
            player->Play(computed);
            // With 0 the turn is watched to its end, and with 1 it is completed after some frames.
            // Higher values leave it unfinished, so that the next one begins over it.
            const int choice = random.Next(0, 4);
            if (choice > 0)
                for (int frames = random.Next(0, 90); frames > 0; frames--) Frame();
            // The last turn has no successor, so it is played out and compared whatever was drawn.
            if (choice > 1 && turn < 7) continue;
            if (choice == 1) player->Complete();
            PlayToEnd();
            ASSERT_EQ(errors, "");
            ASSERT_EQ(Difference(), "");
        }
    }
}

TEST_F(Turns, FallingTilesKeepTheirDistance) {
    PlayRandom(std::getenv("MOSSGATE_LONG") ? 600 : 20, 6, true, [this] {
        for (; player->IsPlaying(); Frame())
            for (const TileView* upper : board->Tiles().GetAllTileViews())
                for (const TileView* lower : board->Tiles().GetAllTileViews()) {
                    const engine::Vec2 gap = upper->Motion.Position() - lower->Motion.Position();
                    // What remains are pairs in exactly the same column whose upper tile is
                    // falling and is not below the other.
                    if (upper == lower || !upper->Motion.IsFalling() || gap.x != 0 || gap.y < 0) continue;
                    // Tiles may come slightly closer than one cell, but they must not run into
                    // each other.
                    ASSERT_GT(gap.y, 0.95f) << "at " << upper->Motion.CurrentlyOnCoords().ToString();
                }
    });
}

// The frame in which each tile of a turn is seen to go, by its id, and what has set off what.
struct Causes {
    // A copy, so that TooEarly can still read it once the turn is over.
    GameSimulation record;
    // The tiles that were on the screen at the last look.
    std::set<int> there;
    // Tile ids with the frame in which they were first missed.
    std::map<int, int> gone;
    std::map<int, int> launchers;  // tiles by the id of what they have launched
    int frame = 0;

    // Has to run before the first Look of a turn, because the tiles shown at this moment are what
    // later looks are compared with.
    void Begin(const GameSimulation& turn, const Grid& shown) {
        record = turn;
        gone.clear();
        launchers.clear();
        frame = 0;
        there = TilesOn(shown);
        // Combinations launch more, from cells beside them.
        const auto note = [&](int id, Coords from, int place) {
            // The tile that launched a rocket or bomb is taken from the action right after the
            // launch, provided that this removes a tile from the same cell. Otherwise the launcher
            // stays unknown and its hits are not judged.
            const auto* removal =
                place + 1 < turn.Actions.Count() ? turn.Actions.As<ActionRemoveTile>(place + 1) : nullptr;
            if (removal && Coords(removal->Target) == from) launchers.emplace(id, removal->TileId);
        };
        for (int place = 0; place < turn.Actions.Count(); place++) {
            if (auto* rocket = turn.Actions.As<ActionLinebreakers>(place))
                note(rocket->RocketId, rocket->Coords, place);
            if (auto* bomb = turn.Actions.As<ActionBomb>(place)) note(bomb->BombId, bomb->Coords, place);
            // Flights carry the id of their source tile, so the neighbouring action need not be
            // asked.
            if (auto* flight = turn.Actions.As<ActionPropellerFlight>(place))
                launchers.emplace(flight->PropellerId, flight->SourceTileId);
            if (auto* flight = turn.Actions.As<ActionFireWorksFlight>(place))
                launchers.emplace(flight->FireWorksId, flight->SourceTileId);
        }
    }
    static std::set<int> TilesOn(const Grid& grid) {
        std::set<int> tiles;
        for (const Cell& cell : grid.Cells())
            if (cell.HasTile()) tiles.insert(cell.Tile.Id);
        return tiles;
    }
    void Look(const Grid& shown) {
        std::set<int> now = TilesOn(shown);
        // A tile that was there at the last look and is missing now went in this frame. As emplace
        // keeps the first entry, one that returns and goes again keeps its earlier frame.
        for (const int tile : there)
            if (!now.contains(tile)) gone.emplace(tile, frame);
        there = std::move(now);
        // Counted after the comparison, so the first look after Begin belongs to frame 0.
        frame++;
    }
    // What went before that which has hit it.
    std::string TooEarly() const {
        // Stays empty when nothing went too early, so a failed assertion prints the list of
        // offenders.
        std::string text;
        for (int place = 0; place < record.Actions.Count(); place++) {
            const auto* removal = record.Actions.As<ActionRemoveTile>(place);
            // Removals without a hit have no cause to wait for, and tiles that were not seen to go
            // have no frame.
            if (!removal || !removal->Hit || !gone.contains(removal->TileId)) continue;
            int cause = INT_MAX;
            // For a match the cause is the first of its tiles to go. If they go in frames 12 and
            // 14, a crate may go from 12 on.
            if (const int match = removal->Hit->MatchIds; match >= 0) {
                for (const int tile : record.MatchIds[match])
                    if (gone.contains(tile)) cause = std::min(cause, gone.at(tile));
            } else if (const auto launcher = launchers.find(removal->Hit->BoostInfo.Id);
                       launcher != launchers.end() && gone.contains(launcher->second)) {
                cause = gone.at(launcher->second);
            }
            // A cause still at INT_MAX was not found and is passed over. With the cause in frame
            // 12 and the tile gone in 9, the report says 3 frames early; the same frame is
            // allowed.
            if (const int frames = cause - gone.at(removal->TileId); cause < INT_MAX && frames > 0)
                text += "the tile at " + Coords(removal->Target).ToString() + " goes " + std::to_string(frames) +
                        " frames early\n";
        }
        return text;
    }
};

// A crate stays until the match beside it is seen, and whatever a rocket hits until that is on its way.
TEST_F(Turns, NoEffectBeginsBeforeItsCause) {
    const bool isLong = std::getenv("MOSSGATE_LONG");
    if (isLong) {
        support::ExpectError("failed shuffle");
        support::ExpectError("restart attempt");
    }
    Causes causes;
    // The baseline is taken from the grid on the screen, not from that of the rules, since the
    // screen is what is being judged.
    player->SimulationStarted.Add([&](const ComputedTurn& turn) { causes.Begin(turn.record, player->ShownGrid()); });
    int seen = 0;
    PlayRandom(isLong ? 1500 : 60, 6, false, [&] {
        // One look comes before the first frame and one after each, so the tiles that go in the
        // last frame are seen too.
        for (causes.Look(player->ShownGrid()); player->IsPlaying(); causes.Look(player->ShownGrid())) Frame();
        ASSERT_EQ(causes.TooEarly(), "");
        seen += static_cast<int>(causes.gone.size());
    });
    // Guards against passing for want of anything to look at.
    EXPECT_GT(seen, 1000);
}

TEST_F(Turns, TakeAsLongOnASlowMachine) {
    // Plays the same swap on the same board with steps of a given length and returns the game time
    // it took.
    const auto secondsAt = [this](int pictures) {
        Show(TwoMoves, GoalType::Green, 3, 6);
        Play(PlayerInputSwap({2, 1}, {2, 0}));
        double seconds = 0;
        // The limit keeps a turn that does not end from hanging the test.
        for (; player->IsPlaying() && seconds < 100; seconds += 1.0 / pictures) scene.Step(1.0 / pictures);
        return seconds;
    };
    const double fast = secondsAt(60);
    // At 5 pictures a second one step is 0.2 s, so the tolerance allows two of the longest steps.
    for (const int pictures : {30, 10, 5}) EXPECT_NEAR(secondsAt(pictures), fast, 0.4) << pictures;
}

// Whoever listens may throw, or cut the turn short in the middle of an action.
TEST_F(Turns, SurviveTheirListeners) {
    support::ExpectError("no");
    for (const bool throws : {true, false}) {
        base::Object listener;
        // Generic parameters let one function listen to events of different signatures. It either
        // throws or completes the turn from within the event.
        const auto disturb = [&](auto&&...) { throws ? throw std::runtime_error("no") : player->Complete(); };
        player->Events.GoalCollected.Add(&listener, disturb);
        player->Events.ScoreGained.Add(&listener, disturb);
        player->Events.TileCreated.Add(&listener, disturb);
        player->Events.Haptic.Add(&listener, disturb);
        player->Events.QueuedHaptic.Add(&listener, disturb);
        PlayRandom(15, 5, false, [this] {
            // PlayToEnd returns the seconds it took, and a turn that is stuck would reach the
            // limit.
            ASSERT_LT(PlayToEnd(), 100);
            ASSERT_EQ(Difference(), "");
        });
    }
}

TEST_F(Turns, EachEndsOnceAlsoWhenTheNextBeginsInTheSameFrame) {
    int ended = 0;
    player->SimulationEnded.Add([&](const ComputedTurn&) { ended++; });
    Show(TwoMoves);
    Play(PlayerInputSwap({2, 1}, {2, 0}));
    // The first turn gets one frame, is completed, and the second begins before another frame
    // passes.
    Frame();
    player->Complete();
    Play(PlayerInputItemSingleCell(BoosterItem::Shovel, {0, 3}));
    Wait(0.2f);
    // The end of the first must be told once, and the second must not be taken for ended along
    // with it.
    EXPECT_EQ(ended, 1);
    PlayToEnd();
    EXPECT_EQ(ended, 2);

    // One that comes to a board that is switched off ends at once; of a level that is left nobody hears.
    player->Owner().SetActive(false);
    Play(PlayerInputItemSingleCell(BoosterItem::Shovel, {0, 3}));
    // No frame has passed since Play, so the end must have been told within the call.
    EXPECT_EQ(ended, 3);
    player->Owner().SetActive(true);
    Play(PlayerInputItemSingleCell(BoosterItem::Shovel, {0, 3}));
    // Hiding the player drops the running turn without an end, which is why the count stays at 3.
    player->Hide();
    Wait(1);
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(ended, 3);
    EXPECT_EQ(Difference(), "");
    EXPECT_EQ(errors, "");
}

TEST_F(Turns, EachCometIsToldOnceWhereverBonusTimeIsCutShort) {
    int comets = 0;
    player->Events.CometStarted.Add([&](Coords) { comets++; });
    // Cuts the turn after the given time and returns how many comets were told, including those
    // told on completion or in the second after it.
    const auto bonusTime = [&](float seconds) {
        comets = 0;
        Show(TwoMoves, GoalType::Green, 3, 6);
        Play(PlayerInputSwap({2, 1}, {2, 0}));
        for (; seconds > 0 && player->IsPlaying(); seconds -= 1 / 60.0f) Frame();
        player->Complete();
        Wait(1);
        return comets;
    };
    const int all = bonusTime(100);
    // Without a minimum the comparisons below would also hold if no comet were ever told.
    EXPECT_GE(all, 5);
    // The cuts fall from before the first frame up to almost 7 s, so they meet the turn in many
    // different phases.
    for (float seconds = 0; seconds < 7; seconds += 0.35f) EXPECT_EQ(bonusTime(seconds), all) << seconds;
}

TEST_F(Turns, OneThatStandsStillSaysSoOnceAndEnds) {
    support::ExpectError("A turn has come to a stop");
    int reports = 0;
    player->Events.Stuck.Add([&](const std::string&) { reports++; });
    Show(TwoMoves);
    Play(PlayerInputSwap({2, 1}, {2, 0}));
    // A cell that stays occupied for 1000 s holds the turn up far longer than the test would wait.
    board->Ticks().Objects.Occupy({0, 1}, 1000);
    const float seconds = PlayToEnd();
    // The player must give up by itself, not at once and not only when the cell comes free.
    EXPECT_TRUE(seconds > 7 && seconds < 10) << seconds;
    EXPECT_EQ(reports, 1);
    EXPECT_EQ(Difference(), "");
}

TEST_F(Turns, BoardWithoutAnyMoveBeginsAllTheSameAndSaysSo) {
    support::ExpectError("failed shuffle");
    support::ExpectError("restart attempt");
    // Two different tiles side by side offer no match, whichever way they are swapped.
    Show("r g");
    EXPECT_EQ(std::ranges::count(errors, '\n'), 12);
    EXPECT_NE(errors.find("Level is not playable"), std::string::npos);
    EXPECT_EQ(Difference(), "");
}

}  // namespace Zelk
