#include "Stage.h"
#include "engine/scene/Template.h"
#include "ui/widgets/lists/LoopScrollAnimaionController.h"
#include "ui/widgets/lists/LoopScrollRectAdvanced.h"

using namespace Zelk;
using testing::ElementsAre;

namespace {

// A row that notes what it was given.
class NotingRow : public LoopScrollListItem {
public:
    DESCRIBED;
    void OnInit(int index, const std::any& model) override {
        LoopScrollListItem::OnInit(index, model);
        player = std::any_cast<int>(model);
    }
    int player = -1;
};
DESCRIBE(NotingRow, BASE(LoopScrollListItem));

class WidgetsListTest : public Stage {
protected:
    void SetUp() override {
        Open({{"High", R"({"rect": {"size": [300, 100]}, "NotingRow": {}})"},
              {"Cell", R"({"rect": {"size": [100, 100]}, "LoopScrollListItem": {}})"},
              {"Low", R"({"rect": {"size": [300, 50]}, "NotingRow": {}})"}});
        auto& object = engine::Asset<engine::Template>("widgets/List")->Instantiate(View("Screens"));
        object.Rect()->SetSize({400, 200});
        list = object.GetComponent<LoopScroll>();
        list->spacing = list->padding = 0;
        high = engine::Asset<engine::Template>("High")->Model().GetComponent<NotingRow>();
        low = engine::Asset<engine::Template>("Low")->Model().GetComponent<NotingRow>();
    }
    void Fill(int count) {
        for (int i = 0; i < count; i++) list->contentModel.push_back({i, high});
        list->RefreshVisibleLayout();
    }
    // Who is seen, from the top down. Each must show what the model says and stand where it belongs.
    std::vector<int> Seen() {
        std::map<int, int> seen;
        const float top = list->Content().AnchoredPosition().y;
        for (const auto& [index, item] : list->VisibleItems()) {
            const float place = item->Owner().Rect()->AnchoredPosition().y, height = item->listItemSize();
            EXPECT_FLOAT_EQ(place, list->GetListItemContentTargetAnchoredPosition(index).y);
            EXPECT_EQ(item->listIndex(), index);
            const int player = static_cast<NotingRow*>(item)->player;
            EXPECT_EQ(player, std::any_cast<int>(list->contentModel.at(size_t(index)).model));
            if (-place + height > top && -place < top + 200) seen[index] = player;
        }
        std::vector<int> players;
        for (auto& [index, player] : seen) players.push_back(player);
        return players;
    }

    base::Ref<LoopScroll> list;
    base::Ref<NotingRow> high, low;
};

TEST_F(WidgetsListTest, RowsStandBelowEachOther) {
    list->contentModel = {{0, high}, {1, low}, {2, {}}, {3, high}};
    list->RefreshVisibleLayout();
    EXPECT_FLOAT_EQ(list->ContentHeight(), 250);
    EXPECT_FLOAT_EQ(list->GetListItemContentTargetAnchoredPosition(1).y, -100);
    EXPECT_FLOAT_EQ(list->GetListItemContentTargetAnchoredPosition(3).y, -150);
    EXPECT_THAT(Seen(), ElementsAre(0, 1, 3));
    list->Clear();
    Fill(4);
    EXPECT_FLOAT_EQ(list->CalcNormalizedItemPosition(1), 0.25f);
    list->Clear();
    list->Clear();
    EXPECT_THAT(Seen(), ElementsAre());
}

TEST_F(WidgetsListTest, WholeRowsFillTheWindow) {
    list->padding = 10;
    list->wholeRows = true;
    for (int i = 0; i < 20; i++) list->contentModel.push_back({i, low});
    list->ScrollTo(9);
    EXPECT_THAT(Seen(), ElementsAre(8, 9, 10));
    EXPECT_FLOAT_EQ(-list->GetListItemContentTargetAnchoredPosition(8).y, list->Content().AnchoredPosition().y + 10);
    EXPECT_FLOAT_EQ(-list->GetListItemContentTargetAnchoredPosition(10).y, list->Content().AnchoredPosition().y + 140);
    list->ScrollTo(19);
    EXPECT_THAT(Seen(), ElementsAre(17, 18, 19));
}

TEST_F(WidgetsListTest, FewViewsShowManyRows) {
    Fill(10000);
    EXPECT_THAT(Seen(), ElementsAre(0, 1));
    for (float at : {50.0f, 333.0f, 999'800.0f, 500'020.0f, 500'000.0f}) {
        list->Content().SetAnchoredPosition({0, at});
        scene.Step(1 / 60.0);
        const int first = int(at / 100);
        EXPECT_EQ(Seen().at(0), first);
        EXPECT_EQ(Seen().size(), at == std::floor(at / 100) * 100 ? 2u : 3u);
    }
    EXPECT_LT(list->Content().Owner().Children().size(), 12u);
    list->ScrollTo(5000);
    EXPECT_FLOAT_EQ(list->Content().AnchoredPosition().y, 499'950);

    // The model gets shorter than where the list stands.
    list->contentModel.resize(3);
    Play(2);
    EXPECT_THAT(Seen(), ElementsAre(1, 2));
}

TEST_F(WidgetsListTest, RowsClimbAndGo) {
    Fill(40);
    auto& mover = *list->GetComponent<LoopScrollAnimaionController>();
    mover.AnimatedMoveItemHighlightedWithAutofocus(30, 1);
    EXPECT_TRUE(mover.IsPlayingAnimation());

    Play(3);
    EXPECT_FALSE(mover.IsPlayingAnimation());
    EXPECT_THAT(Seen(), ElementsAre(0, 30, 1));
    mover.AnimatedRemoveItem(1);
    Play(3);
    EXPECT_THAT(Seen(), ElementsAre(0, 1, 2));

    // Hidden on the way it is at its end all the same.
    mover.AnimatedMoveItemHighlightedWithAutofocus(0, 20);
    Play(0.5);
    list->Owner().SetActive(false);
    Play(3);
    list->Owner().SetActive(true);
    Play(0.1);
    EXPECT_FALSE(mover.IsPlayingAnimation());
    EXPECT_EQ(std::any_cast<int>(list->contentModel[20].model), 0);
    Seen();
    EXPECT_TRUE(list->onItemSpawnedEvent.IsEmpty());
    EXPECT_TRUE(list->Scroll().scrollable);

    list->ScrollTo(0);
    mover.AnimatedMoveItemToPosition(0, 1);
    Play(2);
    EXPECT_THAT(Seen(), ElementsAre(2, 1));
    mover.AnimatedMoveItemToPosition(0, 30);
    mover.AnimatedMoveItemToPosition(35, 1);
    Play(3);
    EXPECT_THAT(Seen(), ElementsAre(1, 36));
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(WidgetsListTest, TwoRowsChangePlaces) {
    Fill(5);
    list->Owner().Rect()->SetSize({400, 1000});
    Play(0.1);
    auto& mover = *list->GetComponent<LoopScrollAnimaionController>();
    mover.AnimatedSwapTwoListItems(0, 3);
    Play(2);
    EXPECT_THAT(Seen(), ElementsAre(3, 1));
    mover.AnimatedSwapTwoListItems(3, 1);
    mover.AnimatedSwapTwoListItems(0, 9);
    Play(2);
    EXPECT_THAT(Seen(), ElementsAre(3, 0));
}

TEST_F(WidgetsListTest, CellsFillAGridOrAStripWithoutEnd) {
    auto& object = engine::Asset<engine::Template>("widgets/Cells")->Instantiate(View("Screens"));
    object.Rect()->SetSize({336, 236});
    auto& cells = *object.GetComponentInChildren<LoopScrollRectAdvanced>();
    auto& scroll = *cells.GetComponent<engine::ScrollView>();
    const auto spawned = [&] { return std::pair(cells.SpawnedItemStartIndex(), cells.SpawnedItemEndIndex()); };
    const auto inWindow = [&](int index) {
        return cells.ViewOf(index)->Owner().Rect()->AnchoredPosition() + scroll.content->AnchoredPosition();
    };
    cells.PrefabsList = {{engine::Asset<engine::Template>("Cell")->Model().GetComponent<LoopScrollListItem>()}};
    cells.spacing = 0;
    cells.constraintCount = 3;
    cells.totalCount = 100;
    cells.RefillCells();
    EXPECT_EQ(spawned(), std::pair(0, 6));
    EXPECT_EQ(inWindow(5), engine::Vec2(200, -100));
    cells.RefillCellsFromEnd();
    EXPECT_EQ(spawned(), std::pair(96, 100));
    cells.totalCount = 10;
    cells.RefreshCells();
    EXPECT_EQ(spawned(), std::pair(6, 10));

    scroll.horizontal = true;
    scroll.vertical = false;
    cells.constraintCount = 1;
    cells.totalCount = -1;
    cells.RefillCells();
    for (int step = 0; step < 20; step++) {
        scroll.content->SetAnchoredPosition(scroll.content->AnchoredPosition() + engine::Vec2(5000, 0));
        scene.Step(1 / 60.0);
    }
    EXPECT_EQ(spawned(), std::pair(-1000, -997));
    cells.RefreshCells();
    EXPECT_EQ(inWindow(-999), engine::Vec2(100, 0));
    cells.ClearCells();
    EXPECT_THAT(scroll.content->Owner().Children(), testing::IsEmpty());
}

TEST_F(WidgetsListTest, AClimbTellsItsMoments) {
    Fill(10);
    list->Owner().Rect()->SetSize({400, 1000});
    std::string story;
    const auto note = [&](const char* what) {
        return [&story, what](LoopScrollListItem& row) {
            story += what + std::to_string(static_cast<NotingRow&>(row).player) + " ";
        };
    };
    list->GetComponent<LoopScrollAnimaionController>()->AnimatedMoveItemHighlightedWithAutofocus(
        5, 3, {note("up"), note("back"), note("passed"), [&] { story += "done "; }});
    Play(3);
    EXPECT_EQ(story, "up5 back5 passed4 done passed3 ");
}

TEST_F(WidgetsListTest, ARowPlaysItsMotionsInTurnUntilItLeaves) {
    Fill(100);
    auto& mover = *list->GetComponent<LoopScrollAnimaionController>();
    std::string story;
    const auto move = [&](LoopScrollListItem* row, int to) {
        mover.PlayAnimationForItemInQueue(row, ScrollAnimatedMotionType::MoveSmooth, to, 0,
                                          [&story, to] { story += std::to_string(to); });
    };
    move(nullptr, 9);
    for (const int to : {1, 2, 3}) move(list->ViewOf(0), to);
    Play(0.7);
    EXPECT_EQ(story, "91");
    list->ScrollTo(50);
    Play(2);
    EXPECT_EQ(story, "912");
    EXPECT_FALSE(mover.IsPlayingAnimation());
    EXPECT_THAT(Seen(), ElementsAre(49, 50, 51));
}

TEST_F(WidgetsListTest, TellsOfFingersAndOfItsSize) {
    std::vector<float> heights;
    int drags = 0, rests = 0;
    list->onContentSizeChangedEvent.Add([&](float height) { heights.push_back(height); });
    list->onDragStarted.Add([&] { drags++; });
    list->onScrollEnded.Add([&] { rests++; });
    Fill(9);
    list->RefreshVisibleLayout();
    list->InsertListItemToModel(0, {77, low});
    list->RefreshVisibleLayout();
    EXPECT_THAT(heights, ElementsAre(900, 950));
    EXPECT_THAT(Seen(), ElementsAre(77, 0, 1));

    Play(0.05);
    engine::Touches::Press(0, {540, 900});
    for (int i = 1; i < 10; i++) {
        if (i == 5) rests = 0;
        engine::Touches::Move(0, {540, 900 + 20.0f * float(i)});
        Play(0.02);
    }
    engine::Touches::Release(0, {540, 1080});
    EXPECT_EQ(drags, 1);
    EXPECT_EQ(rests, 0);
    Play(5);
    EXPECT_GT(rests, 0);
    EXPECT_GT(Seen().at(0), 0);
}

}  // namespace
