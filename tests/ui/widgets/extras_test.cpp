/*
 * Tries small widgets one by one: texts that fold, flip or count, tips, badges, layouts,
 * decorations and countdowns. A test builds its widget from a prefab or from inline JSON, drives
 * it by calls or taps, lets simulated time pass and reads back text, size, place or activity.
 * Where a widget asks another object for data or reports to it, a small fake inside the test
 * answers or records. Tables and services are supplied before the widget is expected to show them.
 */
#include "config/tables/System.h"
#include "ui/WidgetStage.h"
#include "ui/layout/RectCopies.h"
#include "ui/screens/NavigationViewPresenter.h"
#include "ui/themes/GameEventReplaceableGo.h"
#include "ui/widgets/amounts/DiscountBadge.h"
#include "ui/widgets/amounts/NumberChanges.h"
#include "ui/widgets/clocks/ClockCountdownTextInitializer.h"
#include "ui/widgets/texts/ExpandableTextController.h"
#include "ui/widgets/texts/FlipTextView.h"
#include "ui/widgets/texts/TipsViews.h"

namespace Zelk {

using Extras = WidgetStage;

TEST_F(Extras, ALongTextIsCutAfterAWholeWord) {
    // The cut is made on the raw text and counts characters, not bytes. Of the first case 20
    // characters reach into "five", so it goes back to the space before it. In the second, the
    // 11th character is "c"; that word is dropped, and only then do the runs of blanks and line
    // breaks shrink to one space, giving "a b". Japanese may be cut without a space.
    const std::tuple<const char*, int, const char*> cuts[] = {{"one two three four five six", 20, "one two three four"},
                                                              {"a\r\n\n  b   c d", 11, "a b"},
                                                              {"äö üß éè", 6, "äö üß"},
                                                              {"東京タワーに登りました", 5, "東京タワー"}};
    for (const auto& [text, letters, cut] : cuts)
        EXPECT_EQ(ExpandableTextController::CroppedString(text, letters), cut);
    support::ExpectError("Space is not found in string unbroken");
    // Five characters would end inside 2019, so the cut moves back to before the number. The word
    // "unbroken" offers no such place, which gives no result and the error announced above.
    EXPECT_EQ(ExpandableTextController::CroppedString("火災は2019年", 5), "火災は");
    EXPECT_FALSE(ExpandableTextController::CroppedString("unbroken", 5));
}

TEST_F(Extras, ALongTextUnfoldsOnATapAndIsForgottenWhenCleared) {
    struct Post : base::Object, IExpandableTextParent {
        void ChangeSize(float delta) override { changes.push_back(delta); }
        std::vector<float> changes;
    } post;
    auto& box = Add<ExpandableTextController>("ExpandableText");
    const auto height = [&] { return box.Owner().Rect()->Size().y; };
    const ExpandableTextParams sizes{.CharCountToCut = 12, .CollapsedSize = 100, .ExpandedSize = 300};
    const engine::Vec2 onBox = middle - engine::Vec2{0, 50};
    std::string story;
    for (int i = 0; i < 60; i++) story += "word ";

    box.Setup(&post, sizes, "Short.", "MORE");
    Press(onBox);
    EXPECT_FALSE(box.IsExpanded());

    box.Setup(&post, sizes, story, "MORE");
    EXPECT_THAT(TextOf(box, "Text"), testing::EndsWith(" ... <color=#1F78D1>MORE</color>"));
    Press(onBox);
    // Must be ignored: had it counted, the box would turn back and the list of changes would hold
    // more than one growth of 200 (300 - 100) and one shrinking.
    PressAtOnce(onBox);  // while it grows
    Play(0.5);
    EXPECT_EQ(height(), 300);
    Press(onBox);
    EXPECT_THAT(TextOf(box, "Text"), testing::HasSubstr(story)) << "until it has shrunk";
    EXPECT_THAT(post.changes, testing::ElementsAre(200, -200));

    // Sixty such broad letters need more room than the collapsed height of 100, so the text has to
    // be cut shorter than CharCountToCut allows.
    std::string wide;
    for (int i = 0; i < 40; i++) wide += "WWWW ";
    box.Setup(&post, {.CharCountToCut = 60, .CollapsedSize = 100, .ExpandedSize = 300}, wide, "MORE");
    const auto& label = *box.Owner().Find("Text")->GetComponent<engine::Label>();
    EXPECT_LE(label.PreferredSize(label.Owner().Rect()->Size().x).y, 100) << "the link must stay in sight";

    box.Clear();
    Play(0.5);
    // Neither of the sizes passed to Setup: clearing also gives up the height that they had set.
    EXPECT_EQ(height(), 120);
    EXPECT_EQ(TextOf(box, "Text"), "");
}

TEST_F(Extras, TheBoardFlipsToItsLastTextAndSaysSoOnce) {
    auto& board = Add<FlipTextView>("FlipText");
    int completed = 0;
    board.OnComplete.Add([&] { completed++; });
    board.Setup("LONDON", "SAN FRANCISCO");
    // Comes while the first pair is still flipping and replaces it. The abandoned run must not
    // report, so completed ends at 1 and not 2.
    Play(0.2);
    board.Setup("PARIS", "ROME");
    Play(0.5);
    EXPECT_EQ(completed, 0) << "from A to O are fourteen flips";
    Play(1.5);
    // The board pads to nine places, counted in characters: four letters and five blanks here, two
    // and seven for the Japanese text below.
    EXPECT_EQ(board.Shown(), "ROME     ");
    EXPECT_EQ(completed, 1);
    board.Setup("PARIS", "東京");
    Play(6);
    EXPECT_EQ(board.Shown(), "東京       ");
}

TEST_F(Extras, TipsChangeEveryFiveSeconds) {
    auto& view = Add(
        R"({"rect": {}, "ImageTipsView": {"_imageTipPrefabs": ["widgets/Star", "widgets/Badge"], "_imageTipHolder": "@Pictures"},
        "children": [{"name": "Tip", "Label": {}, "TextTipsView": {"_tipsText": "@."}}, {"name": "Pictures", "rect": {}},
                     {"name": "Motto", "Label": {}, "RandomText": {"_textKeys": ["MOTTO"]}}]})");
    auto& tips = *view.GetComponentInChildren<TextTipsView>();
    tips.Init(context);
    tips.SetTipsVisibility(true);
    EXPECT_FALSE(tips.IsActive()) << "there is no table yet";
    EXPECT_EQ(TextOf(tips, "../Motto"), "MOTTO");

    ConfigDict<TransitionTipsConfig>::Rows rows;
    for (const char* id : {"FIRST", "SECOND"}) {
        auto row = std::make_shared<TransitionTipsConfig>();
        row->TipLocalizedTextUid = id;
        rows[id] = row;
    }
    config->SetRows<TransitionTipsConfig>(rows);
    tips.SetTipsVisibility(true);
    view.GetComponent<ImageTipsView>()->SetTipsVisibility(true);
    std::vector<std::string> seen;
    // A round lasts 0.5 + 4.6 = 5.1 seconds, so the looks fall at 0.5, 5.6 and 10.7, each in a new
    // span of five seconds and after the fade. With two tips and two pictures, the third look
    // finds the first ones again.
    for (int round = 0; round < 3; round++) {
        Play(0.5);
        seen.push_back(TextOf(tips, "../Tip"));
        EXPECT_EQ(tips.GetComponent<engine::Label>()->color.a, 1);
        EXPECT_TRUE(view.Find("Pictures")->Children().at(size_t(round % 2))->Active());
        Play(4.6);
    }
    EXPECT_NE(seen[0], seen[1]);
    EXPECT_EQ(seen[0], seen[2]);
    EXPECT_EQ(view.Find("Pictures")->Children().size(), 2u);
}

// The texts come after the canvases, as in the game.
TEST_F(Extras, WhoeverWaitsForAScreenReadsATip) {
    ScreenConfig journal{.Uid = "PassportScreen", .Transition = "DefaultTransition", .TransitionPrefab = "Meadow"};
    config->SetRows<ScreenConfig>({{journal.Uid, std::make_shared<ScreenConfig>(journal)}});
    TransitionTipsConfig tip;
    tip.TipLocalizedTextUid = "TIP";
    config->SetRows<TransitionTipsConfig>({{"tip", std::make_shared<TransitionTipsConfig>(tip)}});
    config->TriggerOnConfigUpdated();
    Go(ScreenType::WorldCityScreen);
    // Holds the journey up for five seconds, so that the curtain is still closed when the tip is
    // read after four.
    screens->AddPreparation([]() -> base::Async<> { co_await base::RealSeconds(5); });
    screens->ShowScreen(ScreenType::PassportScreen);
    Play(4);
    EXPECT_TRUE(View("Curtains/Safe/Tips")->GetComponent<AnimatorShowable>()->IsVisible());
    EXPECT_EQ(View("Curtains/Safe/Tips/Text")->GetComponent<engine::Label>()->text, "TIP");
}

TEST_F(Extras, NumbersRollAndChangesShowOneAfterTheOther) {
    auto& page = Add("demo/Extras");
    Play(3);
    auto& score = *page.GetComponentInChildren<TextMeshNumberDeltaAnimation>();
    score.SetNumber(1000);
    score.AnimateDelta(500, 1);
    Play(0.5);
    // Arrives halfway through the first roll. That one jumps to its end, 1 500, and the new roll
    // starts there, so no part of either sum is lost.
    score.AnimateDelta(500, 1);
    EXPECT_EQ(TextOf(score, "../Score"), "1 500");
    Play(1.1);
    EXPECT_EQ(TextOf(score, "../Score"), "2 000");

    auto& change = *page.GetComponentInChildren<BalanceChangingAnimator>();
    // The zero is skipped, and the other two follow each other. Five thousand million does not fit
    // in 32 bits, so the amount must stay wider all the way to the text.
    const auto shown = change.ApplyDelta({{{}, 0}, {{}, 5'000'000'000}, {{}, -3}});
    EXPECT_EQ(TextOf(change, "Change/Number"), "+5 000 000 000");
    Play(1.5);
    EXPECT_EQ(TextOf(change, "Change/Number"), "-3");
    Play(1);
    EXPECT_TRUE(shown.IsDone());

    auto& badge = *page.GetComponentInChildren<DiscountBadge>();
    EXPECT_EQ(TextOf(badge, "Seal/Text"), "DISCOUNT_PERCENTAGE_OFF 30");
    badge.SetDiscount("", "MORE_COINS");
    EXPECT_FALSE(badge.IsActive());
    badge.SetDiscount("50", "MORE_COINS", false);
    EXPECT_EQ(TextOf(badge, "Seal/Text"), "MORE_COINS 50");
}

TEST_F(Extras, ChildrenStandOnAnArcOrAlongACurve) {
    // The inactive child takes no cell. The other three stand 15 degrees apart around the middle
    // of the 90: at 60, 45 and 30 degrees, so A is at 100 * (cos 60, sin 60) = (50, 86.6).
    auto& ring = Add(R"({"CircularLayout": {"radius": 100, "MaxAngle": 90, "cellAngle": 15}, "children": [
        {"name": "A", "rect": {}}, {"name": "Off", "rect": {}, "active": false}, {"name": "B", "rect": {}}, {"name": "C", "rect": {}}]})");
    // The points form a cubic Bezier curve. Its middle, where B stands, has the height (3 * 100 +
    // 3 * 100) / 8 = 75, and lies at the centre of the row's width, x = 0.
    auto& row = Add(R"({"rect": {"size": [300, 100]}, "BendedLayout": {"Points": [[0, 0], [0, 100], [1, 100], [1, 0]]},
        "children": [{"name": "A", "rect": {}}, {"name": "B", "rect": {}}, {"name": "C", "rect": {}}]})");
    Play(0.1);
    EXPECT_THAT(ring.Find("A")->LocalPosition(), IsAt(50, 86.6));
    EXPECT_THAT(ring.Find("C")->LocalPosition(), IsAt(86.6, 50));
    EXPECT_THAT(row.Find("B")->LocalPosition(), IsAt(0, 75));
}

TEST_F(Extras, ARectangleTakesAnothersPlace) {
    auto& view = Add(R"({"rect": {}, "children": [
        {"name": "Model", "rect": {"anchors": "topLeft", "pivot": [0, 0], "position": [30, 40], "size": [200, 60]}},
        {"name": "Aligned", "AlignRectTransformByTargetOnAwake": {"Target": "@Model"}}, {"name": "Copy", "rect": {}}]})");
    const engine::RectTransform& model = *view.Find("Model")->Rect();
    ApplyRectTransformData(*view.Find("Copy")->Rect(), CopyRectTransformData(model));
    for (const char* name : {"Aligned", "Copy"})
        EXPECT_EQ(view.Find(name)->Rect()->WorldRect(), model.WorldRect()) << name;
}

TEST_F(Extras, AMapLetsGoOfItsPlaceWhenItGoes) {
    struct Map : BaseNavigationViewPresenter {
        engine::Camera& ScreenCamera() const override { return *GetComponent<engine::Camera>(); }
        using BaseNavigationViewPresenter::_assetLoaded;
    };
    auto place = std::make_shared<engine::Template>(base::Json::object(), "Place");
    auto& map = engine::SceneObject::Create("Map").AddComponent<Map>();
    map._assetLoaded = place;
    map.Owner().DestroyNow();
    // One owner is left, the local variable above; a higher count would mean that the destroyed
    // map still holds its template.
    EXPECT_EQ(place.use_count(), 1);
}

TEST_F(Extras, AnEventsDecorationStaysUntilAnotherIsWanted) {
    struct Decorations : base::Object, IEventDecorations {
        engine::Asset<engine::Template> GetDecoration(const std::string& uid, const std::string& name) override {
            return engine::Asset<engine::Template>(uid == "plain" ? "" : "widgets/" + name);
        }
    } decorations;
    auto& holder = Add<GameEventReplaceableGo>(R"({"rect": {}, "GameEventReplaceableGo": {}})");
    holder.Init(&decorations);
    holder.Refresh("fair", "Star");
    // The reference turns false once its object is destroyed, so it tells a decoration that was
    // kept from an equal one built anew.
    const base::Ref first(holder.Owner().Children().at(0));
    holder.Refresh("fair", "Star");
    EXPECT_TRUE(first);
    holder.Refresh("fair", "Badge");
    EXPECT_FALSE(first);
    EXPECT_EQ(holder.Owner().Children().size(), 1u);
    holder.Refresh("plain", "Badge");
    EXPECT_FALSE(holder.IsActive());
}

TEST_F(Extras, ACountdownFollowsTheEventThatMattersMost) {
    struct Events : base::Service, ICountdownEvents {
        std::vector<CountdownEvent> ByPriority(ScreenType) override { return all; }
        std::vector<CountdownEvent> all;
    };
    using Phase = CountdownEvent::Phase;
    const auto events = std::make_shared<Events>();
    events->all = {{Phase::FailurePaid, false, [] { return 10; }},
                   {Phase::Active, false, [] { return 20; }},
                   {Phase::Ended, false, [] { return 30; }},
                   {Phase::Active, true, [] { return 40; }}};
    context.AddServiceToRegister<ICountdownEvents>(events);
    context.RegisterContext();
    auto& clock = Add<ClockCountdownTextInitializer>(
        R"({"Label": {}, "ClockCountdownText": {"_clockText": "@"}, "ClockCountdownTextInitializer": {}})");
    // Each round drops the last event. The flagged active one is shown at 40, then the ended one
    // at 30. The remaining two, a paid failure and an active event without the flag, yield the
    // finished text and not their 10 or 20 seconds.
    for (const char* shown : {"00:40", "00:30", "FINISHED_LOC"}) {
        Play(0.1);
        EXPECT_EQ(clock.GetComponent<engine::Label>()->text, shown);
        events->all.pop_back();
        clock.Refresh();
    }
}

}  // namespace Zelk
