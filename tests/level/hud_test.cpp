/*
 * Checks what stands around the board in a level: the goal panel with its score, the title, the
 * luggage, the moves counter and the guide. SetUp opens one plain board, and then the tests call
 * the views and helpers directly, without playing a turn. Goals go in through Fill and come off
 * through Collect; results are read from items, texts on the screen and the events that Hear
 * gathers. Landings and counting take time, so Step or Wait comes before such results are read.
 */
#include "engine/ui/Canvas.h"
#include "level/LevelFixture.h"
#include "level/LevelHelper.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "level/modals/Offers.h"

namespace Zelk {

using testing::ElementsAre;

// The panels of the real screen, told what no board has to bring about.
class HudTest : public LevelFixture {
protected:
    void SetUp() override {
        Start();
        GoToBoard(Plain);
        panel = LevelService<GoalResourcesPanel>();
    }
    static GoalState Goals(std::initializer_list<std::pair<GoalType, int>> counts) {
        GoalState goals;
        for (const auto& [goal, count] : counts) goals.AddNewGoal(goal, count);
        return goals;
    }
    void Fill(std::initializer_list<std::pair<GoalType, int>> counts) {
        panel->FillGoals(Goals(counts), Goals(counts));
    }
    // One call for each thing, all from the same point; a goal goes down only when its thing
    // lands, so the waiting is part of collecting.
    void Collect(GoalType goal, int count) {
        for (; count > 0; count--) panel->VisualizeGoalProgressIfNeeded(goal, {500, 500});
        Wait(1);
    }

    base::Ref<GoalResourcesPanel> panel;
};

// The goals go in mixed, and White, Red and Green must come out ahead of Stickers and Backgrounds,
// two in the first row and three in the second.
TEST_F(HudTest, FiveGoalsStandInTwoRowsWithinThePanelColoursFirst) {
    using enum GoalType;
    Fill({{Stickers, 1}, {Green, 1}, {Backgrounds, 1}, {White, 1}, {Red, 1}});
    Step(2);
    std::vector<std::pair<GoalType, std::string>> shown;
    const engine::Rect frame = engine::Canvas::ScreenRect(*panel->Owner().Rect());
    for (const auto& item : panel->AllItems()) {
        shown.emplace_back(item->GoalType(), item->Owner().Parent()->Name());
        const engine::Rect place = engine::Canvas::ScreenRect(*item->Owner().Rect());
        // Both rectangles are in screen coordinates, and with two opposite corners inside the
        // frame the whole item is inside.
        EXPECT_TRUE(frame.Contains(place.Min()) && frame.Contains(place.Max()));
    }
    using Place = std::pair<GoalType, std::string>;
    EXPECT_THAT(shown, ElementsAre(Place(White, "First"), Place(Red, "First"), Place(Green, "Second"),
                                   Place(Stickers, "Second"), Place(Backgrounds, "Second")));
}

TEST_F(HudTest, EveryGoalHasAPicture) {
    for (const auto* goals : {&GoalTypeExtensions::TileKindTypes(), &GoalTypeExtensions::GridBasedTypes()}) {
        for (const GoalType goal : *goals) {
            EXPECT_TRUE(engine::Assets::Has<engine::Sprite>(TileResourceSelector().GetGoalSprite(goal)))
                << base::ToText(goal);
        }
    }
}

TEST_F(HudTest, TheLuggageIsThatOfTheLevelOrOfItsSight) {
    // Everything but the uid and the sight is the same in each call, so only these two can change
    // the answer.
    const auto luggageOf = [&](const std::string& uid, const std::string& sight) {
        auto row = std::make_shared<ProgressionLevelConfig>();
        row->Uid = uid;
        LevelRemoteData data = LevelRemoteData::Fresh(row);
        auto marker = std::make_shared<LevelViewConfig>();
        marker->PoiEntityUid = sight;
        data.ViewConfig = marker;
        const Level level(ReadLevelText(Plain, "test")[0], data, {});
        return LevelHelper::LooksOf(LevelHand::Services(), level, GameEventMatch3ManagersCollection()).DropItem;
    };
    EXPECT_EQ(luggageOf("level12", ""), "suitcase");
    EXPECT_EQ(luggageOf("level12", "amsterdam_tower"), "amsterdam_CityGenericDropItemSprite");
    // The same sight as above, but level13 has a luggage of its own, which goes before that of the
    // sight.
    EXPECT_EQ(luggageOf("level13", "amsterdam_tower"), "backpack");
}

TEST_F(HudTest, TheTitleHasTheStarOfItsStage) {
    for (const auto& [difficulty, star] : {std::pair(0, "star"), {1, "star_hard"}, {2, "star_very_hard"}}) {
        auto row = std::make_shared<ProgressionLevelConfig>();
        row->Uid = "level50";
        row->Name = "7";
        row->Difficulty = difficulty;
        const Level level(ReadLevelText(Plain, "test")[0], LevelRemoteData::Fresh(row), {});
        EXPECT_EQ(TitleOf(*Service<ILocalizationManager>(), level),
                  fmt::format("<size=130%><sprite name={}></size> Level 7", star));
        EXPECT_TRUE(engine::Assets::Has<engine::Sprite>(star));
    }
}

TEST_F(HudTest, AGoalCountsDownAsThingsLandAndTheLastOpenOneIsLit) {
    const auto& filled = Hear<GoalUiItemFilled>();
    Fill({{GoalType::Red, 2}, {GoalType::DropItems, 5}});
    const GoalResourceItem &red = *panel->ItemOf(GoalType::Red), &drops = *panel->ItemOf(GoalType::DropItems);
    panel->VisualizeGoalProgressIfNeeded(GoalType::Red, {500, 500});
    EXPECT_EQ(red.Count(), 2) << "it is still in the air";
    // With the one above, five red things fly for a goal of two, and still only one event comes.
    Collect(GoalType::Red, 4);
    EXPECT_TRUE(red.IsCompleted());
    EXPECT_TRUE(drops.IsHighlighted());
    EXPECT_EQ(filled.size(), 1u);
    Collect(GoalType::DropItems, 2);
    EXPECT_EQ(filled.size(), 3u) << "each of these is told";

    // Three of the five drop items are still open, so finishing tells 3 more and makes 6; the
    // second time finds nothing open and adds none.
    for (int time = 0; time < 2; time++) {
        panel->SetAllGoalsFinished();
        Step(2);
        EXPECT_EQ(filled.size(), 6u);
    }
    EXPECT_FALSE(drops.IsHighlighted());
}

TEST_F(HudTest, GrassIsNotDoneWhileABushWillBringMore) {
    const auto& filled = Hear<GoalUiItemFilled>();
    Fill({{GoalType::Bush, 1}, {GoalType::Backgrounds, 1}});
    Collect(GoalType::Backgrounds, 1);
    const GoalResourceItem& grass = *panel->ItemOf(GoalType::Backgrounds);
    EXPECT_EQ(grass.Count(), 0);
    EXPECT_FALSE(grass.IsCompleted());
    EXPECT_TRUE(filled.empty());

    // Refresh may raise a count and add a goal that Fill did not have. The grass is read on
    // through the old reference, so its item has to outlive this call.
    panel->Refresh(Goals({{GoalType::Backgrounds, 8}, {GoalType::Bee, 2}}));
    EXPECT_EQ(grass.Count(), 8);
    EXPECT_EQ(panel->ItemOf(GoalType::Bee)->Count(), 2) << "it has come up during the level";
}

TEST_F(HudTest, TheScoreCountsUpToItsTargetAndNoneIsReachedAlready) {
    EXPECT_TRUE(panel->Score().IsCompleted());
    const auto& filled = Hear<GoalUiItemFilled>();
    Fill({{GoalType::Score, 5000}});
    panel->OnScoreChanged(4999);
    Wait(1.2);
    EXPECT_EQ(TextOf("Score/Bar/Text"), "4 999/<color=#FFCB7C>5 000</color>");
    // Changes are added up: 4999 + 300 + 100 is 5399, shown as the bare target, and passing it is
    // told once.
    panel->OnScoreChanged(300);
    panel->OnScoreChanged(100);
    Wait(1.2);
    EXPECT_EQ(TextOf("Score/Bar/Text"), "5 000");
    EXPECT_EQ(filled.size(), 1u);
}

TEST_F(HudTest, TheMovesBeatFromFiveToOneAndACountThatIsCutShortShowsItsEnd) {
    const auto moves = LevelService<TurnsPanelController>();
    for (const int left : {6, 5, 1, 0}) {
        moves->Setup(left);
        EXPECT_EQ(moves->IsBeating(), left == 5 || left == 1) << left;
    }
    moves->ReduceTextNumber();
    EXPECT_EQ(TextOf("Beat/Number"), "0");

    auto& number = *moves->GetComponentInChildren<AnimatableNumberText>();
    number._slashMaxFormat = true;
    number.SetMaxScore(100000);
    number.SetScoreAnimated(12345, 2);
    Wait(0.5);
    // Stopped after a quarter of its two seconds, the count must jump to 12 345 and not stay at a
    // number in between.
    number.KillIfNeeded();
    EXPECT_EQ(TextOf("Beat/Number"), "12 345/100 000");
}

TEST_F(HudTest, TheGuideHasEveryAnimationAndKeepsToOneWhileItIsLocked) {
    const auto guide = LevelService<Match3CharacterController>();
    // Goes through the enumeration itself, so a new animation is tested as soon as it has a value
    // there.
    for (const auto& animation : EnumerationOf(Match3CharacterAnim()).Items()) {
        guide->PlayAnimation(Match3CharacterAnim(animation.value));
        EXPECT_EQ(guide->Playing(), animation.name);
    }
    guide->PlayAnimation(Match3CharacterAnim::RainIntro);
    // By now the intro has gone over into RainIdle, and the lock then keeps that against
    // Celebration.
    Wait(3);
    guide->Lock(true);
    guide->PlayAnimation(Match3CharacterAnim::Celebration);
    EXPECT_EQ(guide->Playing(), "RainIdle");
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace Zelk
