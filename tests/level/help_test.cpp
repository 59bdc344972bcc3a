/*
 * Checks what the game tells the player about the board: the help card for a held tile, the texts
 * and samples behind it, the goal and event labels, and a few separate widgets. Board tests go
 * through GoToBoard and read the labels on screen. Widget tests use Make to hang a template under
 * the shown screen and call it directly. Most checks wait before they read, because cards and
 * labels come and go with time.
 */
#include "level/LevelFixture.h"
#include "level/boosters/BoosterOffers.h"
#include "level/hud/LevelMarker.h"
#include "level/panels/StartLevelModalTierView.h"
#include "ui/components/ActivityDimmer.h"
#include "ui/components/ScrollToAction.h"
#include "ui/components/StatusSwitchers.h"

#include <nlohmann/json.hpp>

namespace Zelk {

class HelpTest : public LevelFixture {
protected:
    void SetUp() override { StartFrom(2); }
    // The comma operator waits first, so that a card can come or go, and then reads its title. No
    // card reads as an empty string.
    std::string Explained() { return Wait(0.4), TextOf("Help/Card/Name"); }
    template <class T>
    T& Make(const char* view) {
        return *engine::Asset<engine::Template>(view)
                    ->Instantiate(&Screens().ShownController()->GetView()->Owner())
                    .GetComponent<T>();
    }
};

TEST_F(HelpTest, AHoldOrADoubleTapExplainsUntilTheNextTouch) {
    // The last line is row 0, so (3, 0) is the Sticker, whose card says "Crate", and (3, 1) is the
    // egg.
    GoToBoard("g^ b^ y^ g^\nb y g b\ny g r Egg(EggLayerCount=2)\nr r b Sticker\n");
    Touch(Coords(3, 0));
    EXPECT_EQ(Explained(), "");
    // Separates the single touch from the next two, which would otherwise form a double tap with
    // it.
    Wait(1);
    Touch(Coords(3, 0));
    Touch(Coords(3, 0));
    EXPECT_EQ(Explained(), "Crate");
    Touch(Coords(3, 1), 1.1);
    EXPECT_EQ(Explained(), "Egg");
    Touch(Coords(0, 2), 1.1);
    EXPECT_EQ(Explained(), "") << "a plain tile needs no words";
    Game()->LockInput(true);
    Touch(Coords(3, 1), 1.1);
    EXPECT_EQ(Explained(), "Egg") << "also on a locked board";
    // Without another touch the card goes away by itself.
    Wait(5);
    EXPECT_EQ(Explained(), "");
}

TEST_F(HelpTest, AllThatStandsOnTheBoardsOfTheGameHasWordsAndAPreview) {
    const engine::Asset<TileMechanicHelpListSettings> help("TileMechanicHelp");
    const engine::Asset<TileSamples> samples("TileSamples");
    const auto texts = Service<ILocalizationManager>();
    // From the help to the samples: each entry needs a sample to show, and a text that comes back
    // equal to its key has no translation.
    for (const auto& [kind, info] : help->Entries) {
        EXPECT_TRUE(samples->States.contains(kind)) << kind;
        EXPECT_NE(texts->getLocalizedText(info.NameLocKey), info.NameLocKey);
        EXPECT_NE(texts->getLocalizedText(info.DescriptionLocKey), info.DescriptionLocKey);
    }
    // And from the samples back to the help: what stands in a sample's first state needs an entry,
    // unless its name is empty, which marks a cell that needs no words.
    for (const auto& [name, states] : samples->States) {
        Grid grid = TileSamples::Read(states.front()).Grid;
        // Tiles larger than one cell get their marks here, before NameOf looks at the cells of the
        // grid one by one.
        grid.RefreshMultiSizeMarks();
        for (const Cell& cell : grid.Cells()) {
            const std::string kind = TilePreview::NameOf(cell, grid);
            EXPECT_TRUE(kind.empty() || help->Entries.contains(kind)) << kind;
        }
    }
}

TEST_F(HelpTest, AGiantPinataCountsAsTheSmallOnesInIt) {
    // The giant has its corner at (3, 0) and measures 2 by 2; the three dots around it keep its
    // other cells free. It counts as 2 * 2 = 4 small ones.
    GoToBoard("g^ b^ y^ g^ b^\nb y g b y\ny g r . .\nr r b GiantPinata(SizeX=2,SizeY=2,AdjacentHp=1) .\n",
              [](auto& row) { row.GoodExtraGoals = {"GiantPinata"}; });
    const GoalResourceItem* goal = LevelService<GoalResourcesPanel>()->ItemOf(GoalType::Pinata);
    ASSERT_TRUE(goal);
    EXPECT_EQ(goal->Count(), 4);
    Game()->UseItem(PlayerInputItemSingleCell(BoosterItem::Shovel, {3, 0}));
    // Checked in each of the 200 frames, so that the label cannot flicker while the giant gives
    // way to the small ones.
    for (int frame = 0; frame < 200; frame++, Step()) ASSERT_EQ(goal->Count(), 4);
    // The goal for the giant itself is met, although the label still asks for four.
    EXPECT_EQ(Game()->Goals().GetLeftGoalCount(GoalType::GiantPinata), 0);
}

TEST_F(HelpTest, LabelsCountWhatEventsCollect) {
    GoToBoard(Plain);
    const auto board = LevelService<GridController>();
    board->Tiles().Resources.EventIcon = "star";
    // Three tiles of a group of four report in, and the label adds up the reports, not
    // SameTileCount.
    for (const Coords cell : {Coords(0, 0), Coords(1, 0), Coords(2, 0)}) {
        Game()->Player().Events.GoalCollected({.GoalType = GoalType::GameEventScore, .From = cell, .SameTileCount = 4});
    }
    Wait(0.2);
    EXPECT_EQ(TextOf("Sign/Amount"), "+ 3") << "the fourth has stayed";
    // The same power-up is listed twice with different icons, so the search must not stop at the
    // first match.
    board->Tiles().Resources.EventPowerUps = {{TileSpeciality::Bomb, "star"}, {TileSpeciality::Bomb, "event_label"}};
    Game()->Player().Events.GoalCollected(
        {.GoalType = GoalType::GameEventScore, .From = Coords(4, 1), .PowerUp = TileSpeciality::Bomb});
    Wait(0.5);
    EXPECT_EQ(board->Fx().CountOf(FxType::CollectEventTile), 3) << "one for each event";

    LevelService<OverlaysRenderer>()->ShowDiscoRushCollect({100, 100}, 0.5f, 12);
    Wait(0.6);
    EXPECT_EQ(TextOf("DiscoRushCollect"), "12");
    Wait(1);
    EXPECT_FALSE(IsShown("DiscoRushCollect"));
}

TEST_F(HelpTest, TheLoosePiecesDoWhatTheySay) {
    Things().AddBooster("bomb", 1);
    const auto suggestion = std::make_shared<UseBoostModalController>();
    // The controller is given its services and its view by hand, in this order, before it is
    // shown.
    suggestion->Init(LevelHand::Services());
    ASSERT_TRUE(suggestion->SetView(&Make<UseBoostViewPresenter>("level/UseBoost").Owner()));
    suggestion->Show();
    ASSERT_TRUE(Tap("Content/Use"));
    EXPECT_EQ(Things().EquippedAutoBoosters().size(), 1u);
    // The only bomb is equipped now, so the inventory gives no reason to suggest it again.
    EXPECT_FALSE(UseBoostModalController::IsCanShowModalForInventory(Things(), *Service<ILockManager>()));

    BoosterOfferConfig offer;
    offer.Thumbnail = "booster_bomb";
    offer.Discount = 20;
    Make<BuyBoostOfferItem>("level/BoostOffer").Init(*Service<ILocalizationManager>(), offer, false);
    EXPECT_EQ(TextOf("BoostOffer/Discount"), "Save 20%");

    auto& card = Make<IAPBoostOfferView>("level/NinePack");
    card.Setup(*Service<ILocalizationManager>(), *Service<IConfig>()->Get<IAPStoreVirtualItemPackConfig>("bomb"));
    EXPECT_THAT(TextOf("NinePack/Name"), testing::EndsWith(" x9"));
    // The same card set up with an empty pack hides itself instead of showing blank fields.
    card.Setup(*Service<ILocalizationManager>(), IAPStoreVirtualItemPackConfig());
    EXPECT_FALSE(card.Owner().Active());

    auto& tier = Make<StartLevelModalTierView>("level/Tier");
    tier.Setup({{"star", "70"}}, StartLevelModalTierView::State::Locked, ItemListPanelViewData{"star", "1"});
    EXPECT_EQ(tier.Owner().Find("Row")->Children().size(), 1u) << "no star";
    EXPECT_EQ(tier.GetComponent<engine::CanvasGroup>()->alpha, 0.4f);
    tier.Setup({{"star", "70"}}, StartLevelModalTierView::State::Passed, ItemListPanelViewData{"star", "1"});
    // Lets one frame pass after the second Setup on the same tier, before its children are
    // counted.
    Step();
    EXPECT_EQ(tier.Owner().Find("Row")->Children().size(), 2u) << "the star and the check mark";
    EXPECT_TRUE(IsShown("Tier/Outline"));

    auto& marker = Make<LevelScreenPOIMarker>("level/Marker");
    marker.Setup(7, false, 5);
    EXPECT_TRUE(IsShown("Marker/Plate/3") && !IsShown("Marker/Plate/2"));

    // A viewport 400 high holds Rows, which the switcher turns on for state 6, and a row 100 high
    // that lies at -900.
    const engine::Template list(base::Json::parse(R"({"rect": {"size": [100, 400]},
        "GenericStatusButtonSwitcher": {"_objectByStates": [{"stateValue": 6, "gameObject": "@Rows"}]},
        "children": [{"name": "Rows", "rect": {}, "children": [{"name": "Row", "rect": {"position": [0, -900], "size": [100, 100]}}]}]})"),
                                "List");
    engine::SceneObject &viewport = list.Instantiate(&marker.Owner()), &rows = *viewport.Children()[0];
    EXPECT_FALSE(rows.Active());
    viewport.GetComponent<GenericStatusButtonSwitcher>()->SetCurrentState(GenericStatusButtonTypes::ButtonTypeClose);
    EXPECT_TRUE(rows.Active());
    ScrollToAction scroll(viewport, rows);
    const auto scrolling = scroll.DoScrollVertical(nullptr, rows.Children()[0]);
    ActivityDimmer::Show();
    Wait(6);
    // 900 cancels the row's own offset, and 150 is half of the height the row leaves free, (400 -
    // 100) / 2.
    EXPECT_EQ(rows.Rect()->AnchoredPosition().y, 1050);
    // A second Show begins the time anew: the dimmer is still there 12 after the first call and
    // gone 10.2 after the second.
    ActivityDimmer::Show();
    Wait(6);
    EXPECT_TRUE(ActivityDimmer::IsShown());
    Wait(4.2);
    EXPECT_FALSE(ActivityDimmer::IsShown());
}

}  // namespace Zelk
