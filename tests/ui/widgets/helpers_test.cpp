/*
 * Covers the helpers that hang on views: popup buttons and the back key, animated letters and
 * lines, subtitles, scalers, switches, tooltips, drag and click catchers, and palettes. Scenes are
 * mostly written as inline JSON, where "@Name" ties a component's field to another object, and
 * callbacks record into local variables that are compared at the end. Touches are sent in small
 * moves with time between them, because several helpers judge a gesture by how it unfolds. The
 * stage supplies screens, modals, config and the clock.
 */
#include "engine/ui/LayoutGroup.h"
#include "ui/WidgetStage.h"
#include "ui/helpers/AsyncLoadableSkeletonAnimation.h"
#include "ui/helpers/Fingers.h"
#include "ui/helpers/HelpingHandsAnimationSettings.h"
#include "ui/helpers/Placers.h"
#include "ui/helpers/Switches.h"
#include "ui/layout/Scalers.h"
#include "ui/popups/GenericPopupController.h"
#include "ui/themes/PaletteEffects.h"
#include "ui/widgets/lines/TestLineAnimator.h"
#include "ui/widgets/lists/HorizontalScrollCardsAnimator.h"
#include "ui/widgets/texts/SpeechBubbleController.h"
#include "ui/widgets/texts/SubtitleController.h"
#include "ui/widgets/texts/VexaVertexAttributeModifier.h"

#include <set>

namespace Zelk {

using HelpersTest = WidgetStage;

TEST_F(HelpersTest, TheBackKeyPressesTheButtonThatCancels) {
    // Pairs of the cancelling index and the index that the back key should report. There are two
    // buttons, so 2 names none of them, and pressed keeps its -1. The row is destroyed after each
    // round so that it cannot answer the next key press.
    for (const auto& [cancel, expected] : {std::pair{0, 0}, {1, 1}, {2, -1}}) {
        int pressed = -1;
        auto& row = PopupButtonController::CreateDual(
            *View("Screens"), "NO", "YES", cancel, [&pressed](int index) { pressed = index; }, cancel == 1);
        Play(0.6);
        engine::Application::BackPressed();
        EXPECT_EQ(pressed, expected);
        row.Owner().DestroyNow();
    }
    // Of the two prices the regular one is zero, so the label has to show the premium one.
    auto& pay = PopupButtonController::CreatePay(*View("Screens"), "BUY", {{"regular", 0}, {"premium", 5}}, {});
    EXPECT_EQ(TextOf(pay, "Price"), "5");
}

TEST_F(HelpersTest, TheBackKeyStopsAtASheetWhateverOpensUnderIt) {
    auto& sheet = written
                      .emplace_back(base::Json::parse(R"({"Canvas": {"sortingLayer": "Overlay"},
                                        "InvokeButtonClickOnBackButtonPress": {"_ignoreClicks": true}})"),
                                    "Sheet")
                      .Instantiate();
    int pressed = 0;
    // Created after the sheet, yet the sheet lies on the Overlay layer and still gets the key
    // first; it swallows it because it ignores clicks.
    PopupButtonController::CreateDual(*View("Screens"), "NO", "YES", 0, [&pressed](int) { pressed++; });
    Play(0.6);
    engine::Application::BackPressed();
    EXPECT_EQ(pressed, 0);
    sheet.DestroyNow();
    // Pressed right after the sheet has gone, with no time in between. The buttons beneath must
    // let this one pass and answer again only after a pause, or a hasty double press would cancel
    // the dialog too.
    engine::Application::BackPressed();
    EXPECT_EQ(pressed, 0) << "whoever pressed it twice meant the sheet";
    Play(0.6);
    engine::Application::BackPressed();
    EXPECT_EQ(pressed, 1);
}

TEST_F(HelpersTest, LettersMoveInEveryModeWhateverBecomesOfTheirText) {
    auto& letters = Add<VexaVertexAttributeModifier>(
        R"({"rect": {"size": [600, 100]}, "Label": {}, "VexaVertexAttributeModifier": {"CurveScale": 20}})");
    auto& label = *letters.GetComponent<engine::Label>();
    // Takes the second letter's first corner and its opacity, enough to notice a shift or a fade.
    // It needs a text of at least two glyphs and is therefore called only while the label reads
    // "Mossgate".
    const auto look = [&] {
        const engine::TextGlyph& glyph = label.Block().Glyphs().at(1);
        return std::tuple(glyph.corners[0].x, glyph.corners[0].y, glyph.colors[0].a);
    };
    for (int mode = 0; mode < 8; mode++) {
        label.text = "Mossgate";
        // Ends what the previous mode left running on the last text, so that plain is the letter
        // at rest.
        letters.Stop();
        const auto plain = look();
        letters.PlayAnimation(TextAnimationMode(mode));
        Play(0.16);
        // Without a window a letter is only a point, which no turn about itself can move.
        const bool onlyTurns =
            std::set{TextAnimationMode::Dangling, TextAnimationMode::Reveal, TextAnimationMode::Warp}.contains(
                TextAnimationMode(mode));
        EXPECT_TRUE(onlyTurns || look() != plain) << mode;
        letters.Stop();
        // Stopping must put back the exact position and opacity, not leave the letter where the
        // last frame had it.
        EXPECT_EQ(look(), plain) << mode;

        letters.PlayAnimation(TextAnimationMode(mode));
        // The text changes under a running animation: to far more letters, to blanks alone and to
        // nothing. Anything the modifier remembers per letter has to be renewed with each change.
        for (const std::string& text : {std::string(1100, 'x'), std::string("   "), std::string()}) {
            label.text = text;
            Play(0.12);
        }
    }
}

TEST_F(HelpersTest, SubtitlesKeepTheirTimesUntilTheyAreStopped) {
    // A controller without phrases, label or animator must bear being started.
    Add<SubtitleController>(R"({"SubtitleController": {}})").StartSubtitles();
    auto& subtitles = Add<SubtitleController>(R"({"Animator": {"motion": "Panel"}, "Label": {}, "LocalizedText": {},
        "SubtitleController": {"_localizedText": "@", "_subtitleAnimator": "@", "_subtitles": [
            {"PhraseLocalizedUid": "A", "Duration": 1.5}, {"PhraseLocalizedUid": "B", "TimeSinceBeginning": 2, "Duration": 1},
            {"PhraseLocalizedUid": "C", "TimeSinceBeginning": 3}]}})");
    const auto& label = *subtitles.GetComponent<engine::Label>();
    subtitles.StartSubtitles();
    // A ends at 1.5 and B begins at 2, so 1.7 lies in the gap: the animator has hidden the panel,
    // but the label keeps the words of A until the next phrase.
    Play(1.7);
    EXPECT_EQ(label.text, "A");
    EXPECT_EQ(subtitles.GetComponent<engine::Animator>()->State(), "Hide");
    Play(0.5);
    // Stopped at 2.2 seconds, during B. One second later it would be 3.2 and C, due at 3, would
    // have come, so B still standing there shows that the stop holds.
    subtitles.StopSubtitles();
    Play(1);
    EXPECT_EQ(label.text, "B");
}

TEST_F(HelpersTest, AnArcStaysOnItsSphereEvenWithTooFewSteps) {
    // Steps asked for and points expected. A line needs two ends, so a single step is raised to
    // two points.
    for (const auto& [steps, points] : {std::pair{5, 5u}, {1, 2u}}) {
        auto& arc = Add<TestLineAnimator>(R"({"UILineRenderer": {}, "children": [{"name": "Tip"}],
            "TestLineAnimator": {"_line": "@", "_arrowTip": "@Tip", "_numOfSteps": )" +
                                          std::to_string(steps) + "}}");
        bool isDone = false;
        // The start lies 100 from the origin and sets the radius. The target at 300 gives only the
        // direction, so the arc ends at (0, 100) and each point keeps the distance of 100.
        arc.GenerateLine({100, 0, 0}, {0, 300, 0}, [&isDone] { isDone = true; });
        Play(0.7);
        const auto& line = arc.GetComponent<UILineRenderer>()->Points;
        ASSERT_EQ(line.size(), points);
        for (const auto point : line) EXPECT_NEAR(point.Length(), 100, 0.01);
        EXPECT_THAT(line.back(), IsAt(0, 100));
        EXPECT_TRUE(isDone);
    }
}

TEST_F(HelpersTest, CardsAreDealtAndAnIntroStopsAnOutro) {
    auto& cards =
        Add<HorizontalScrollCardsAnimator>(R"({"rect": {"size": [1000, 400]}, "ScrollView": {"horizontal": true},
        "PagedScroll": {}, "HorizontalScrollCardsAnimator": {"_itemsRoot": "@Cards", "_itemScrollRect": "@", "_pages": "@"},
        "children": [{"name": "Cards", "rect": {}, "children": [{"name": "A", "rect": {}}, {"name": "B", "rect": {}}]}]})");
    std::string heard;
    cards.ShowOutroAnimation([&heard] { heard += "out"; });
    Play(0.1);
    // Begins 0.1 seconds into the outro and takes over: the outro's callback is dropped, both
    // cards are announced as they are dealt, and "in" comes last.
    cards.ShowIntroAnimation([&heard] { heard += "in"; }, [&heard](int card) { heard += std::to_string(card); });
    Play(1);
    EXPECT_EQ(heard, "01in");
    EXPECT_NEAR(cards.Owner().Find("Cards/B")->Position().x - cards.Owner().Find("Cards/A")->Position().x, 650, 0.1);
}

TEST_F(HelpersTest, ScalersFollowParentAndScreen) {
    // Set before the view is built. Width over height is 1080 / 2400 = 0.45, below the first entry
    // of Grow's table, 0.5:3, so Grow takes that entry's scale of 3.
    engine::Screen::SetPixels({1080, 2400});
    auto& view = Add(R"({"rect": {"size": [1140, 100]}, "children": [
        {"name": "Fit", "ScaleBasedFitter": {}},
        {"name": "Tall", "ResolutionScaler": {"_maximumScaleFactor": 2}},
        {"name": "Grow", "ScaleCorrection": {"_transformToCorrect": "@.", "_aspectRatioToScaleCorrection": "0.5:3 1:1"}},
        {"name": "Words", "Label": {"text": "Far too many words for this"}, "LayoutMaxSize": {"_label": "@.", "maxWidth": 200}},
        {"name": "Tip", "SpeechBubbleTipOrientation": {"_rotatedTip": ["@./Wide"]}, "children": [{"name": "Wide"}]}]})");
    view.GetComponentInChildren<ScaleCorrection>()->StartCorrection();
    Play(0.5);
    EXPECT_FLOAT_EQ(view.Find("Fit")->LocalScale().x, 2);
    EXPECT_FLOAT_EQ(view.Find("Tall")->LocalScale().x, 1.25f);
    EXPECT_FLOAT_EQ(view.Find("Grow")->LocalScale().x, 3);
    EXPECT_EQ(view.Find("Words")->GetComponent<engine::LayoutSize>()->preferred.x, 200);
    EXPECT_FALSE(view.Find("Tip/Wide")->Active());
}

TEST_F(HelpersTest, ViewsSwitchAndPlaceTheirOwnParts) {
    auto& view = Add(R"({"rect": {}, "HideIfPopup": {"_objectToHide": "@Shy"},
        "QuestCategorySetter": {"_state": "LP", "_objects": [{"Object": "@A", "Mask": 12}, {"Object": "@B", "Mask": 2}]},
        "SetGlobalPosition": {"_localTarget": "@A", "_globalTarget": "@Once"}, "children": [
        {"name": "A", "position": [30, 40, 0]}, {"name": "B"}, {"name": "Shy"}, {"name": "Once", "DisableOnDisable": {}},
        {"name": "Copy", "CopyCoordsComponent": {"_target": "@A", "_copyY": true}}]})");
    // Puts Once where A stands, at (30, 40). Copy takes just the height of the same A and keeps
    // its own x of 0.
    view.GetComponent<SetGlobalPosition>()->SetGlobalWaypoint();
    // Switching the view off makes Once disable itself, and it must stay so when the view returns,
    // whereas A and Shy come back. B is off for another reason: its mask of 2 does not admit the
    // state LP, as A's mask of 12 does.
    view.SetActive(false);
    view.SetActive(true);
    Play(0.1);
    EXPECT_TRUE(view.Find("A")->Active() && view.Find("Shy")->Active());
    EXPECT_FALSE(view.Find("B")->Active() || view.Find("Once")->Active());
    EXPECT_THAT(view.Find("Copy")->LocalPosition(), IsAt(0, 40));
    EXPECT_THAT(view.Find("Once")->LocalPosition(), IsAt(30, 40));
    modals->Open(ModalsType::GenericModal);
    Play(0.5);
    EXPECT_FALSE(view.Find("Shy")->Active());
}

TEST_F(HelpersTest, AFingerMovesAPanelAndClosesATooltip) {
    auto& panel =
        Add(R"({"rect": {"size": [300, 300]}, "Image": {}, "DraggablePanelComponent": {"_draggedObject": "@"}})");
    auto& bubble = Add<GenericSpeechBubble>("SpeechBubble");
    bubble.Owner().AddComponent<SpeechBubbleController>().Show(panel, "Drag me", false);
    Play(0.1);
    EXPECT_LT(bubble.Owner().Find("Bubble")->Position().y, panel.Position().y) << "it hangs below";
    engine::Touches::Press(0, middle);
    // Two moves with time between them, so that the panel sees a drag on its way. The bubble
    // outlasts the drag and closes when the finger is lifted.
    for (const float way : {50.0f, 100.0f}) {
        Play(0.05);
        engine::Touches::Move(0, middle + engine::Vec2{way, 0});
    }
    Play(0.05);
    EXPECT_TRUE(bubble.IsShown());
    engine::Touches::Release(0, middle + engine::Vec2{100, 0});
    Play(0.05);
    EXPECT_THAT(panel.LocalPosition(), IsAt(100, 0));
    EXPECT_FALSE(bubble.IsShown());
}

TEST_F(HelpersTest, AFigureComesByName) {
    auto& loader = Add<AsyncLoadableSkeletonAnimation>(
        R"({"rect": {}, "AsyncLoadableSkeletonAnimation": {"_timeScale": 2, "_loadingIndicatorEnabled": false}})");
    const auto kept = engine::Assets::LoadAtOnce<engine::Template>("Mascot");
    loader.Show("Mascot", "Gold", "Wave", true);
    // The figure arrives some frames later, so this waits for it, up to 6000 * 0.01 = 60 simulated
    // seconds. The lines below need it to be there.
    for (int frames = 0; frames < 6000 && !loader.GetComponentInChildren<engine::Skeleton>(); frames++) Play(0.01);
    const base::Ref figure(loader.GetComponentInChildren<engine::Skeleton>());
    EXPECT_EQ(figure->Playing(), "Wave");
    EXPECT_EQ(figure->speed, 2);
}

TEST_F(HelpersTest, APopupTakesItsPartsAndReportsItsButtons) {
    auto& popup = Add<GenericPopupController>("popups/GenericPopup");
    std::vector<int> pressed;
    popup.setTitle("TITLE");
    // No translation is loaded, so a text shows as its key followed by its arguments: "WORDS 3".
    popup.setContentText("WORDS", {3});
    popup.setupWindowButton([&pressed](int code) { pressed.push_back(code); }, 7);
    popup.setHeaderIcon("widgets/Nothing");
    // A second icon takes over from the first, and its bubble is what the search below finds.
    popup.setHeaderIcon("widgets/SpeechBubble");
    PopupButtonController::CreateSingle(popup.ButtonsAnchor(), "OK",
                                        [&pressed](int index) { pressed.push_back(index); });
    Play(0.6);
    std::vector<std::string> texts;
    popup.Owner().Visit([&texts](engine::SceneObject& part) {
        if (const auto* label = part.GetComponent<engine::Label>()) texts.push_back(label->text);
    });
    EXPECT_THAT(texts, testing::IsSupersetOf({"TITLE", "WORDS 3", "OK"}));
    EXPECT_TRUE(popup.GetComponentInChildren<GenericSpeechBubble>());
    // The back key reaches the single button, which reports its index 0; the window's own button
    // reports the code 7 it was given.
    engine::Application::BackPressed();
    popup.WindowButtonPressed();
    EXPECT_THAT(pressed, testing::ElementsAre(0, 7));
}

TEST_F(HelpersTest, ButtonsLaunchATooltipAndSwitchPartsOff) {
    auto& view = Add(R"({"rect": {"size": [300, 300]}, "Image": {}, "Animator": {"motion": "Panel"},
        "SpeechBubbleLauncher": {"_speechBubbleController": "@Bubble"}, "DisableAnimatorOnTrigger": {"_animator": "@"},
        "Button": {"onClick": [{"target": "@", "method": "OnClick"}, {"target": "@", "method": "DisableAnimator"},
                               {"target": "@Once", "method": "Disable"}]},
        "children": [{"name": "Once", "GameObjectDisabler": {}},
                     {"name": "Bubble", "template": "widgets/SpeechBubble", "SpeechBubbleController": {}}]})");
    // One click runs the three handlers in the JSON: the bubble opens, the animator stops and Once
    // goes off.
    view.GetComponent<engine::Button>()->Click();
    Play(0.1);
    EXPECT_TRUE(view.GetComponentInChildren<GenericSpeechBubble>()->IsShown());
    EXPECT_FALSE(view.GetComponent<engine::Animator>()->Enabled());
    EXPECT_FALSE(view.Find("Once")->Active());
}

TEST_F(HelpersTest, AHandleScrollsAnotherViewAndTellsATapFromADrag) {
    auto& handle = Add<ScrollHelper>(R"({"rect": {}, "children": [
        {"name": "List", "rect": {"position": [400, 0], "size": [100, 400]}, "ScrollView": {},
         "children": [{"name": "Rows", "rect": {"size": [100, 4000]}}]},
        {"name": "Handle", "rect": {"size": [400, 600]}, "Image": {}, "ScrollHelper": {"_anotherRect": "@List"}}]})");
    auto& list = *handle.Owner().Parent()->GetComponentInChildren<engine::ScrollView>();
    int taps = 0;
    handle.OnClick.Add(&handle, [&taps](engine::Vec2) { taps++; });
    Play(0.05);
    const float before = list.VerticalPosition();
    engine::Touches::Press(0, middle);
    // Pulls 200 upward in four steps, so that the list gets a speed to keep on release. It can
    // scroll 4000 - 400 = 3600, which makes the pull about 0.056 of its range, well over the 0.02
    // asked for below.
    for (const float way : {50.0f, 100.0f, 150.0f, 200.0f}) {
        Play(0.02);
        engine::Touches::Move(0, middle + engine::Vec2{0, way});
    }
    Play(0.02);
    engine::Touches::Release(0, middle + engine::Vec2{0, 200});
    Play(0.02);
    EXPECT_LT(list.VerticalPosition(), before - 0.02f);
    EXPECT_NE(list.Velocity().y, 0);
    EXPECT_EQ(taps, 0);
    // A press without movement counts as a tap and also halts the list, which is still gliding
    // from the drag.
    Press(middle);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(list.Velocity().y, 0);
}

TEST_F(HelpersTest, APressInTheWorldCountsOnlyOnTheShapeAndNotThroughACanvas) {
    // Built apart from the canvases, with a camera of its own at a very low depth, so that the
    // capsule is met in the world behind the interface.
    engine::SceneObject& world = written
                                     .emplace_back(base::Json::parse(R"({"children": [
        {"name": "Eye", "position": [0, 0, -10], "Camera": {"depth": -1000}},
        {"name": "Thing", "Capsule": {"size": [200, 100]}, "MouseClickCatcher": {}}]})"),
                                                   "World")
                                     .Instantiate();
    auto& catcher = *world.GetComponentInChildren<MouseClickCatcher>();
    int clicks = 0;
    catcher.Clicked.Add(&catcher, [&clicks] { clicks++; });
    Press(middle);
    EXPECT_EQ(clicks, 1);
    // Beyond the capsule, which is at most 200 in size around the middle, so it must not count.
    Press(middle + engine::Vec2{0, 300});
    // Covers the middle with an image. The same press as the first now ends on the canvas, and
    // clicks stays at 1.
    Add(R"({"rect": {"size": [300, 300]}, "Image": {}})");
    Press(middle);
    EXPECT_EQ(clicks, 1);
    world.DestroyNow();
}

TEST_F(HelpersTest, APaletteGivesMaterialsAndGradients) {
    struct Sunset : PaletteSettings {
        // Gives each target a source that can be told apart. The sky takes GetGradient, pure red,
        // so its green is 0 where the yellow of the other gradient would give 1. The letters take
        // GetGradientConfig: yellow without blue at one end and full blue at the other.
        engine::Asset<engine::Material> GetMaterial1() const override { return glow; }
        engine::Gradient GetGradient() const override { return engine::Color{1, 0, 0, 1}; }
        engine::Gradient GetGradientConfig() const override {
            return engine::Gradient({{0, {1, 1, 0, 1}}, {1, {0, 0, 1, 1}}});
        }
        std::shared_ptr<engine::Material> glow = std::make_shared<engine::Material>("Sunset", "Glow");
    } sunset;
    auto& view = Add(R"({"rect": {}, "Image": {}, "PaletteApplier": {},
        "PaletteEffects": {"materials": ["@"], "texts": ["@Title"], "gradients": ["@Sky"]},
        "children": [{"name": "Title", "Label": {"style": "button"}}, {"name": "Sky", "GradientGraphic": {}}]})");
    view.GetComponent<PaletteApplier>()->Apply(&sunset);
    EXPECT_EQ(view.GetComponent<engine::Image>()->material.Get(), sunset.glow.get());
    EXPECT_EQ(view.GetComponentInChildren<GradientGraphic>()->gradient.At(0).g, 0);
    const engine::Material& letters = *view.GetComponentInChildren<engine::Label>()->material;
    EXPECT_EQ(letters.GetColor("_FaceColor").b, 0);
    EXPECT_EQ(letters.GetColor("_FaceColor2").b, 1);
}

TEST_F(HelpersTest, AHelpingHandsBoardMovesAwayFromWhereItStands) {
    auto& board = Add(R"({"position": [30, 40, 0]})");
    // The settings are a temporary that is gone after this statement, so the movement has to run
    // on without them. It is relative: 100 up from the board's own place, from (30, 40) to (30,
    // 140).
    HelpingHandsAnimationSettings().MoveAway(board);
    Play(5.1);
    EXPECT_THAT(board.LocalPosition(), IsAt(30, 140));
}

}  // namespace Zelk
