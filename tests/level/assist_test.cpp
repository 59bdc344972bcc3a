/*
 * Checks how an attempt is steered towards a win or a loss, first by calculation alone and then in
 * the running game. The first half builds small config tables and a level, asks AttemptAssist for
 * its values and compares them with results worked out by hand. The second half changes the tables
 * of a started game, plays moves by hand and reads the assist's log, the player's streaks and the
 * sounds that were asked for. Tables are mostly set before the board is opened, because an attempt
 * keeps the ones it began with.
 */
#include "config/Config.h"
#include "config/tables/Boosters.h"
#include "config/tables/Levels.h"
#include "config/tables/System.h"
#include "level/AttemptAssist.h"
#include "level/LevelFixture.h"
#include "level/Match3SpecialVoiceoversPlayer.h"
#include "support/ExpectedErrors.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using testing::AllOf;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Builds a new table from these rows alone, keyed by their Uid, so a later row with the same Uid
// would replace an earlier one.
template <class T>
void SetRows(Config& config, std::initializer_list<T> rows) {
    typename ConfigDict<T>::Rows table;
    for (const T& row : rows) table[row.Uid] = std::make_shared<const T>(row);
    config.SetRows<T>(std::move(table));
}

// --- The decision and its values ---

class AttemptAssistTest : public testing::Test {
protected:
    // Two sets of rules: the default one leaves the measured values as they are, and "kind" bends
    // them by polynomials whose coefficients start with the constant. The system row names "kind"
    // as the rules to use after a purchase.
    AttemptAssistTest() {
        AssistSystemConfig usual, kind;
        usual.Uid = "default";
        usual.TasLoseRateModifier = 1;
        kind.Uid = "kind";
        kind.TasLoseRateModifier = 1;
        kind.LossValuePolynomial = {0, 2};
        kind.WinValuePolynomial = {-0.25f, 0, 4};
        SetRows(config, {usual, kind});
        SystemConfig system;
        system.Uid = "default";
        system.AssistUidAfterIap = {.Levels = 3, .AssistUid = "kind"};
        system.AssistWinRateAfterIap = {.Increase = 10, .Levels = 3};
        SetRows(config, {system});
        row->Uid = "level1";
        row->GoodTurns = 20;
        row->TargetWinRate = 70;
        row->GoodReward = "regular=1";
        row->GoodTileKindGoalsFb = {{"Red", 200}, {"Blue", 200}};
    }
    Level MakeLevel() const {
        return Level(ReadLevelText("colors r b g\n?^ ?^ ?^", "test")[0], LevelRemoteData::Fresh(row), {});
    }
    // With so many of the red ones collected, and none of the blue.
    static AssistParams Ask(const AttemptAssist& assist, const Level& level, int movesLeft, int red) {
        GoalState left = level.Goals;
        left.SetGoalValue(GoalType::Red, 200 - red);
        const AssistState start(level.Goals, level.File.Grid);
        return assist(movesLeft, start - AssistState(left, level.File.Grid), start);
    }

    Config config;
    std::shared_ptr<ProgressionLevelConfig> row = std::make_shared<ProgressionLevelConfig>();
};

TEST_F(AttemptAssistTest, AimsAtAWinAsOftenAsWantedAndAfterLossesAndPurchases) {
    const struct {
        int lossStreak;
        AssistedPlayer player;
        int percent;
        bool isAfterIap = false;
        std::optional<bool> forced = {};
    } cases[] = {
        {0, {}, 70},
        {3, {}, 70},
        {4, {}, 100},
        {4, {}, 0, false, false},
        {0, {}, 100, false, true},
        {0, {.WinAfterIapLevels = 1}, 100, true},
        {0, {.AssistUidAfterIapLevels = 1}, 70, true},
        {2, {.WinRateAfterIapLevels = 1}, 80, true},
        {3, {.WinRateAfterIapLevels = 1}, 100, true},  // at a higher rate fewer losses are borne
    };
    const Level level = MakeLevel();
    for (const auto& [lossStreak, player, percent, isAfterIap, forced] : cases) {
        // The level is const but its state is reached through a pointer, so the streak can differ
        // from case to case. It is set before the assist is made.
        level.State->LossStreak = lossStreak;
        AttemptAssist assist(config, level, player);
        // The fixed seed makes the count of wins the same in each run.
        RandomSystem random(7);
        int wins = 0;
        for (int i = 0; i < 2000; i++) {
            assist.DecideAim(random, forced);
            wins += Ask(assist, level, 20, 0).AimAtWinningLevel;
        }
        // Of 2000 draws, wins / 20 is the percentage. Chance moves a rate of 70 by about one
        // point, so 3 are allowed, while 0 and 100 must be met exactly.
        EXPECT_NEAR(wins / 20.0, percent, percent % 100 ? 3 : 0) << "after " << lossStreak << " losses";
        EXPECT_EQ(assist.UsingAssistAfterIap(), isAfterIap);
    }
}

TEST_F(AttemptAssistTest, MeasuresMovesAndGoalsByTheTables) {
    const struct {
        const char* rules;
        int movesLeft, red;
        float loss, win;
    } cases[] = {
        {"", 20, 0, 0.05f, 0},     {"unknown", 0, 100, 1.05f, 0.25f},
        {"", 25, 2, -0.2f, 0},  // moves were brought along; a two-hundredth is nothing
        {"kind", 20, 40, 0.1f, 0}, {"kind", 11, 200, 1, 0.75f},
    };
    // Loss is (20 - moves left + 1) / 20: 20 left give 0.05 and 0 left give 1.05. Win is the mean
    // share of both goals: 100 of 200 red and no blue give 0.25. Under "kind" a loss of 0.5 is
    // doubled to 1, and a share of 0.5 gives -0.25 + 4 * 0.25 = 0.75. With 40 red the sum would be
    // -0.21, which is held at 0.
    for (const auto& [rules, movesLeft, red, loss, win] : cases) {
        row->AssistSystemUid = rules;
        const Level level = MakeLevel();
        const AssistParams params = Ask(AttemptAssist(config, level), level, movesLeft, red);
        EXPECT_FLOAT_EQ(params.LossValue, loss) << rules << movesLeft;
        EXPECT_FLOAT_EQ(params.WinValue, win) << rules << movesLeft;
    }

    row->AssistSystemUid = "";
    Level level = MakeLevel();
    const AttemptAssist before(config, level);
    LevelAssistWeightsConfig weights;
    weights.Uid = row->Uid;
    weights.GoalAssistWeights = {{"Red", 3}, {"Blue", 1}};
    SetRows(config, {weights});
    EXPECT_FLOAT_EQ(Ask(before, level, 20, 200).WinValue, 0.5f) << "an attempt keeps the tables of its start";
    // Red weighs 3 of 4 now, so all of the red alone makes 0.75 instead of 0.5.
    EXPECT_FLOAT_EQ(Ask(AttemptAssist(config, level), level, 20, 200).WinValue, 0.75f);
    // The purchase brings in "kind": -0.25 + 4 * 0.5625 is 2, which is held at 1.
    EXPECT_FLOAT_EQ(Ask(AttemptAssist(config, level, {.AssistUidAfterIapLevels = 1}), level, 20, 200).WinValue, 1);
    // Without a limit of turns there is nothing to divide by, and the loss is 0.
    level.TurnsLimit = 0;
    EXPECT_EQ(Ask(AttemptAssist(config, level), level, 0, 0).LossValue, 0);
}

// --- In the running game ---

class AssistedGameTest : public LevelFixture {
protected:
    void SetUp() override { Start(); }
    // The cast is to a reference, so it throws if the service is of another kind.
    Config& Tables() { return dynamic_cast<Config&>(*Service<IConfig>()); }
    auto& Record() { return Service<IPlayerManager>()->Player()->PlayerDO(); }

    // What the assist was given in the turns from now on.
    void ListenToTheAssist() {
        Game()->Player().Params().KeepAssistLog = true;
        Game()->Player().SimulationStarted.Add(Game(), [this](const ComputedTurn& turn) {
            for (const std::string& line : turn.record.AssistLog)
                if (line.starts_with("AP ")) asked.push_back(line);
        });
    }
    std::vector<std::string> asked;
};

TEST_F(AssistedGameTest, TurnsAreSteeredToALossUntilMovesAreBought) {
    Service<IPlayerManager>()->SetOnAimToWinSkillModifier(0.1f);
    Service<IPlayerManager>()->SetOnAimToLoseSkillModifier(-0.2f);
    // A wanted win rate of 1 percent makes the aim a loss nearly for certain, and the single move
    // brings the offer of more moves right after it.
    GoToBoard(Plain, [](auto& row) { row.TargetWinRate = row.GoodTurns = 1; });
    ListenToTheAssist();
    MatchTheRedOnes();
    // LV is 2.00 because the one move is spent: (1 - 0 + 1) / 1. The modifier is the one set for a
    // loss.
    EXPECT_THAT(asked, AllOf(Not(IsEmpty()), Each(HasSubstr("LV=2.00 SM=-0.20"))));

    ASSERT_TRUE(Tap("Content/Buy"));
    // Forgets the turns before the purchase, so that what follows must carry the modifier for a
    // win.
    asked.clear();
    // With one move left the wasted one ends the attempt again and brings back the window with
    // GiveUp.
    Game()->DebugSetMovesLeft(1);
    ASSERT_TRUE(hand.Move(LevelHand::Aim::Waste));
    EXPECT_THAT(asked, AllOf(Not(IsEmpty()), Each(HasSubstr("SM=0.10"))));

    ASSERT_TRUE(Tap("Content/GiveUp"));
    EXPECT_EQ(Record().LevelOutcomeStreaks->NotNearLoss, 1) << "the skill hears of the first aim";
    EXPECT_EQ(Record().LevelOutcomeStreaks->LoseWhenAimingToWin, 0);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(AssistedGameTest, ThePlayerLearnsHowCloseItWasAndUsesUpWhatAPurchaseBrought) {
    PlayerSkillConfig skill = *Tables().GetDefault<PlayerSkillConfig>();
    // Three red ones of 90 are a share of about 0.033, which is above this 0.02 and so counts as a
    // near loss.
    skill.WinValueForNearLoss = 0.02f;
    SetRows(Tables(), {skill});
    // Starts at 1 so that its return to 0 can be seen.
    Record().LevelOutcomeStreaks->NotNearLoss = 1;
    Record().AssistUidAfterIapLevels = 2;
    GoToBoard(Plain, [](auto& row) {
        row.TargetWinRate = row.GoodTurns = 1;
        row.GoodTileKindGoalsFb = {{"Red", 90}};
    });
    MatchTheRedOnes();
    ASSERT_TRUE(Tap("Content/GiveUp"));
    EXPECT_EQ(Record().LevelOutcomeStreaks->NotNearLoss, 0);
    EXPECT_EQ(Record().LevelOutcomeStreaks->LoseWhenAimingToWin, 0);
    // One of the two levels is used up, although the attempt was given up.
    EXPECT_EQ(Record().AssistUidAfterIapLevels, 1);
}

TEST_F(AssistedGameTest, BadPairsOfTheSuperBoostAreToldAndSkipped) {
    support::ExpectError("is skipped");
    const auto pair = [](const char* uid, const char* second) {
        SuperBoostProgressConfig row;
        row.Uid = uid;
        row.FirstSpeciality = "Bomb";
        row.SecondSpeciality = second;
        return row;
    };
    // The second row names a speciality that does not exist and the third repeats the pair of the
    // first. Both are reported when the level starts, in the order of the rows.
    SetRows(Tables(), {pair("good", "Bomb"), pair("misspelt", "Bmob"), pair("again", "Bomb")});
    GoToBoard(Plain);
    EXPECT_THAT(errors, ElementsAre(HasSubstr("misspelt is skipped"), HasSubstr("again is skipped")));
}

// --- Voice-overs ---

class VoiceoversTest : public AssistedGameTest {
protected:
    // Stands in for the sound player and notes the ids given to PlaySound. Random sounds are let
    // go unheard, so they cannot disturb the counts.
    struct NotedSounds : base::Object, ISoundsPlayer {
        void PlaySound(const std::string& soundId, bool, bool) override { played.push_back(soundId); }
        void PlayRandomSound(const std::string&, bool) override {}
        void StopSound(const std::string&) override {}
        void StopAllSounds() override {}
        std::vector<std::string> played;
    } sounds;

    // Each one sounds like its name.
    void SetLine(const char* uid, std::vector<std::string> texts = {}) {
        Match3SpecialVoiceoversConfig row;
        row.Uid = uid;
        // Two sounds of the same name, so whichever is drawn is counted alike, and a single text
        // is one too few for them.
        row.SoundIds = {uid, uid};
        row.TextIds = std::move(texts);
        row.ChanceToPlay = 1;
        SetRows(Tables(), {row});
        AudioProxy::SetInstances(nullptr, nullptr, &sounds);
    }
    int Heard(const char* sound) const { return int(std::ranges::count(sounds.played, sound)); }
};

TEST_F(VoiceoversTest, ANarrowWinIsSaidSo) {
    // The first swap brings the three red ones, so the level is won with one of its two moves
    // left.
    GoToBoard(Plain, [](auto& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}, row.GoodTurns = 2; });
    hand.Swipe({2, 1}, {2, 0});
    EXPECT_TRUE(WaitUntil([&] { return IsShown("VictoryBanner"); }, 10));
    EXPECT_THAT(TextOf("Place/Ribbon/Text"), testing::AnyOf("Just in time!", "Phew! That was close!"));
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(VoiceoversTest, TwoColourBombsAreHeardAlsoWithTooFewTexts) {
    GoToBoard("g^ b^ y^ g^\nb y g b\n@ @ b y\n");
    SetLine("BoltBolt", {"VOICE_BOOM"});
    hand.Swipe({0, 0}, {1, 0});
    ASSERT_TRUE(Rest());
    EXPECT_EQ(Heard("BoltBolt"), 1);
    for (int i = 0; i < 20; i++) {
        LevelService<Match3SpecialVoiceoversPlayer>()->Play(M3SpecialVoiceovers::BoltBolt);
        Wait(0.15);
    }
    // One from the match and twenty asked for directly: a sound without a text of its own must be
    // heard too.
    EXPECT_EQ(Heard("BoltBolt"), 21);
}

TEST_F(VoiceoversTest, AnAwardIsNeverGivenTwiceInARow) {
    // A combo of 20 earns Award5, but right after an Award5 the next lower one is given instead,
    // and then Award5 is free again. The notes are cleared each time so that one round is counted.
    const auto expect = [&](const char* sound) {
        sounds.played.clear();
        LevelService<AwardRenderer>()->RenderAwardForCombo(20);
        Wait(1.2);
        EXPECT_EQ(Heard(sound), 1);
    };
    GoToBoard(Plain);
    SetLine("BoltBolt");
    for (const char* sound : {"Award5", "Award4", "Award5"}) expect(sound);
    // Going back to the map ends this level, so the next board gets services of its own.
    Screens().ShowScreen(ScreenType::EpisodeScreen);
    ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }));
    GoToBoard(Plain);
    expect("Award5");  // another level knows nothing of it
}

TEST_F(VoiceoversTest, TheLastGoalIsCheeredOnceWhenItIsNearlyDone) {
    GoToBoard(Plain, [](auto& row) { row.GoodTileKindGoalsFb = {{"Red", 1000}, {"Blue", 1}}; });
    SetLine("ThingsLookingUp");
    // Lowers the goal directly in the state of the level, then plays a real move so that the game
    // takes notice of it.
    const auto collect = [&](GoalType goal, int count) {
        Game()->Player().Change([&](LevelState& level) {
            for (int i = 0; i < count; i++) level.goals.TryReduceGoalIfNeeded(goal);
        });
        ASSERT_TRUE(hand.Move(LevelHand::Aim::Waste) && Rest());
    };
    // With the blue goal done, red is the last one left, but none of its 1000 is near done yet.
    collect(GoalType::Blue, 1);
    Wait(3);
    // Brings red past four fifths of its goal, which is near enough for the cheer.
    collect(GoalType::Red, 820);
    EXPECT_EQ(Heard("ThingsLookingUp"), 0) << "it waits two seconds";
    Wait(3);
    EXPECT_EQ(Heard("ThingsLookingUp"), 1);
    // Still nearer to the end, yet the cheer has been given and must not come again.
    collect(GoalType::Red, 50);
    Wait(3);
    EXPECT_EQ(Heard("ThingsLookingUp"), 1);
}

}  // namespace

}  // namespace Zelk
