/*
 * Plays the part of a finger and a keyboard on a demo page of choice widgets, then checks the
 * widgets' state and what their events told. The fixture loads the page anew for each test, and
 * its helpers turn a path on the page into a component or a point to touch. Movements run on
 * simulated time, so a check of a resting state comes after a Play long enough to finish them. The
 * test of line chains builds its own objects instead.
 */
#include "ui/WidgetStage.h"
#include "ui/widgets/choices/Dropdown.h"
#include "ui/widgets/choices/Toggle.h"
#include "ui/widgets/lines/UILineRendererAnimator.h"
#include "ui/widgets/lists/LoopScrollSnappedItemVisibilitySwitcher.h"
#include "ui/widgets/lists/PagedScroll.h"
#include "ui/widgets/lists/RankedList.h"

namespace Zelk {

using testing::ElementsAre;

class Choices : public WidgetStage {
protected:
    void SetUp() override {
        WidgetStage::SetUp();
        page = &Add("demo/Choices");
        Play(0.1);
    }
    template <class T>
    T& Part(const std::string& path) {
        return *page->Find(path)->GetComponent<T>();
    }
    engine::Vec2 PlaceOf(const engine::SceneObject& object) { return object.Rect()->WorldCentre().Xy(); }
    void Tap(const std::string& path) { Press(PlaceOf(*page->Find(path))); }
    // Moves evenly over frames, then holds still for framesOfRest before letting go, which decides
    // whether the release has speed. By -120 in 5 frames is 24 units a frame, a flick if there is
    // no rest; 20 frames of rest leave a mere displacement. frames must be above zero, as it
    // divides.
    void Drag(const std::string& path, float by, int frames, int framesOfRest) {
        const engine::Vec2 start = PlaceOf(*page->Find(path));
        engine::Touches::Press(0, start);
        for (int i = 0; i <= frames + framesOfRest; i++) {
            engine::Touches::Move(0, start + engine::Vec2{by * std::min(1.0f, float(i) / float(frames)), 0});
            scene.Step(1 / 60.0);
        }
        engine::Touches::Release(0, start + engine::Vec2{by, 0});
        Play(1);
    }

    base::Ref<engine::SceneObject> page;
};

TEST_F(Choices, PagesTurnByAFlickOrHalfAPageAndRestInTheMiddle) {
    auto& pages = Part<PagedScroll>("Pages");
    // The order counts, for each drag starts on the page where the last one ended: 0, 0, 1, 2, 2,
    // 1. At the last page a further pull springs back.
    const struct {
        const char* what;
        float by;
        int frames, rest, page;
    } drags[] = {{"a short, slow pull", -150, 20, 20, 0},
                 {"a flick", -120, 5, 0, 1},
                 {"more than half", -450, 20, 20, 2},
                 {"past the end", -200, 5, 0, 2},
                 {"a flick back", 120, 5, 0, 1}};
    for (const auto& drag : drags) {
        Drag("Pages", drag.by, drag.frames, drag.rest);
        EXPECT_EQ(pages.CurrentPage(), drag.page) << drag.what;
        EXPECT_NEAR(PlaceOf(*pages.Page(drag.page)).x, middle.x, 0.6) << drag.what;
        EXPECT_TRUE(pages.IsResting());
    }
    Tap("Pages/Next");
    Play(1);
    EXPECT_FALSE(page->Find("Pages/Next")->Active());
    pages.Page(2)->SetActive(false);
    Play(0.1);
    EXPECT_EQ(pages.CurrentPage(), 1) << "the page that it showed is gone";
    EXPECT_NEAR(PlaceOf(*pages.Page(1)).x, middle.x, 0.6);
}

TEST_F(Choices, TheOwnRowIsPinnedWhereItLeftAndAgainAfterAClimb) {
    auto& ranks = Part<RankedList>("Ranks");
    // Tells which edge holds the own row, or "" while the row itself is in sight. Ranks are one
    // above the index: row 24 reads 25, and after a climb to 10 it reads 11.
    const auto pinnedAt = [&](int row) {
        ranks.List().ScrollTo(row);
        Play(0.05);
        const auto *top = ranks.Pinned().TopSnappedItemInstance(), *bottom = ranks.Pinned().BottomSnappedItemInstance();
        return (top->IsActive() ? "top " + TextOf(*top, "Rank") : "") +
               (bottom->IsActive() ? "bottom " + TextOf(*bottom, "Rank") : "");
    };
    EXPECT_EQ(pinnedAt(24), "");
    EXPECT_EQ(pinnedAt(0), "bottom 25");
    EXPECT_EQ(pinnedAt(49), "top 25");
    const auto climb = ranks.ClimbTo(10);
    Play(5);
    EXPECT_TRUE(climb.Succeeded());
    EXPECT_EQ(pinnedAt(24), "top 11");

    // A copy taken before the next climb, so that Show gets rows in their proper order while the
    // list is still rearranging its own.
    auto rows = ranks.List().contentModel;
    ranks.ClimbTo(0);
    Play(0.6);
    ranks.Show(rows, 30);
    Play(5);
    EXPECT_EQ(pinnedAt(0), "bottom 31") << "new rows in the middle of a climb";
    EXPECT_EQ(std::any_cast<int>(ranks.List().contentModel[0].model), 0);
}

TEST_F(Choices, ADropdownIsSearchedAndOnlyThePlayersChoiceIsTold) {
    auto& country = Part<Dropdown>("Country");
    std::vector<std::string> told;
    country.Chosen.Add([&](int index) { told.push_back(country.Options()[size_t(index)]); });
    Part<Toggle>("Switch").Switched.Add([&](bool isOn) { told.push_back(isOn ? "on" : "off"); });
    country.Select(1);
    for (const bool byKey : {true, false}) {
        Tap("Country");
        Play(0.3);
        byKey ? engine::Application::BackPressed() : Tap("Switch");
        EXPECT_FALSE(country.IsOpen()) << "a tap beside it closes it, and does nothing else";
        Play(0.3);
    }

    Tap("Country");
    Play(0.3);
    Tap("Country/Popup/Panel/Search");
    engine::Keyboard::Type("n");
    Play(0.1);
    // Row 0 of the filtered list, yet the index told must refer to the full Options, or the
    // listener above would look up another country.
    Press(PlaceOf(Part<LoopScroll>("Country/Popup/Panel/List").ViewOf(0)->Owner()));
    Tap("Switch");
    EXPECT_THAT(told, ElementsAre("Norway", "off"));
}

TEST_F(Choices, LinesOfAChainUnfoldInTurnAndEndAsTheyWere) {
    std::vector<UILineRenderer*> lines;
    std::vector<UILineRendererAnimator*> chain;
    for (const float share : {0.25f, 0.0f, 0.75f}) {
        lines.push_back(&Add<UILineRenderer>(
            R"({"UILineRenderer": {"Points": [[0, 0], [100, 0]]}, "UILineRendererAnimator": {}})"));
        chain.push_back(lines.back()->GetComponent<UILineRendererAnimator>());
        chain.back()->Init(*lines.back(), share);
        // Links the previous animator to the new one, so playing the first runs the whole chain
        // and its result covers all three lines.
        if (chain.size() > 1) chain.end()[-2]->SetNext(*chain.back());
    }
    const auto all = chain[0]->Play();
    Play(2.1875);
    EXPECT_NEAR(lines[0]->Length(), 50, 10);
    EXPECT_TRUE(lines[2]->LineList);
    Play(2);
    EXPECT_TRUE(all.Succeeded());
    for (const auto* line : lines) {
        EXPECT_TRUE(line->Length() == 100 && line->LineThickness == 12 && !line->LineList);
        EXPECT_TRUE(line->Owner().Children().empty());
    }
}

}  // namespace Zelk
