#include "Stage.h"
#include "engine/scene/Template.h"
#include "ui/widgets/LoopScrollAnimaionController.h"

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
            const float place = item->Owner().Rect()->AnchoredPosition().y, half = item->listItemSize() / 2;
            EXPECT_FLOAT_EQ(place, list->GetListItemContentTargetAnchoredPosition(index).y);
            EXPECT_EQ(item->listIndex(), index);
            const int player = static_cast<NotingRow*>(item)->player;
            EXPECT_EQ(player, std::any_cast<int>(list->contentModel.at(size_t(index)).model));
            if (-place + half > top && -place - half < top + 200) seen[index] = player;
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
    EXPECT_FLOAT_EQ(list->GetListItemContentTargetAnchoredPosition(1).y, -125);
    EXPECT_FLOAT_EQ(list->GetListItemContentTargetAnchoredPosition(3).y, -200);
    EXPECT_THAT(Seen(), ElementsAre(0, 1, 3));
    list->Clear();
    list->Clear();
    EXPECT_THAT(Seen(), ElementsAre());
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
    mover.AnimatedRemoveItem(2);  // one thing at a time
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
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
