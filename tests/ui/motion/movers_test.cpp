/*
 * Builds small widgets from JSON, starts their motions, plays a measured time and compares
 * positions, scales, colours or material values with what the given numbers demand. Several tests
 * also interrupt a motion, by a second call, by disabling or by destroying its object, and check
 * which callbacks still come. Expected values follow from the numbers in the JSON and the calls,
 * so the two must be changed together.
 */
#include "ui/WidgetStage.h"
#include "ui/motion/FigureControllers.h"
#include "ui/motion/GroupAlphaTweener.h"
#include "ui/motion/ImageLooks.h"
#include "ui/motion/MaskWipe.h"
#include "ui/motion/ParticleControllers.h"
#include "ui/motion/SmallMotions.h"
#include "ui/motion/UITargetRectTweener.h"

namespace Zelk {

using Movers = WidgetStage;

TEST_F(Movers, APanelSlidesByItsSizeFromWhereItIs) {
    auto& panel = Add<UITargetRectTweener>(R"({"rect": {"size": [300, 200]}, "UITargetRectTweener":
        {"_targetRectTransform": "@", "tweenDirection": "Up", "_helpHandsOffset": 20, "ease": "Linear"}})");
    const auto y = [&] { return panel.Owner().LocalPosition().y; };
    std::string heard;
    panel.OnForthStart([&] { heard += "forth "; }).OnForthEnd([&] { heard += "there "; }).OnBackEnd([&] {
        heard += "back ";
    });
    panel.MoveForth();
    // Ignored, since the panel is already on its way: "forth" is heard once. The distance is the
    // height of 200 plus the offset of 20.
    panel.MoveForth();
    Play(0.6);
    EXPECT_EQ(y(), 220);

    panel.MoveForth();
    Play(0.25);
    const float turned = y();
    // Turning back halfway drops the end callback of the way forth, so no second "there" is heard.
    // The way back is measured from where the panel turned, again 220.
    panel.MoveBack();
    Play(0.6);
    EXPECT_NEAR(y(), turned - 220, 0.01);
    EXPECT_EQ(heard, "forth there forth back ");

    panel.Owner().SetLocalPosition({0, -170});
    panel.MoveBackInstant();
    EXPECT_EQ(y(), -170) << "near enough";
    panel.MoveForthInstant();
    EXPECT_EQ(y(), 30);
}

TEST_F(Movers, TheShineComesAgainAfterItsPauseAndGoesWithItsComponent) {
    auto& shine = Add<ShineEffectController>(
        R"({"Image": {}, "ShineEffectController": {"_image": "@", "_shineTime": 0.4, "_pauseTime": 1}})");
    const auto band = [&] { return shine.GetComponent<engine::Image>()->material->GetFloat("_Shine"); };
    // The times add up to 0.3, 1.0 and 1.7 seconds. One cycle takes 0.4 + 1 = 1.4, so the second
    // look falls into the pause and the third is 0.3 into the next shine.
    for (const auto& [seconds, place] : {std::pair(0.3, 0.5), {0.7, 1.0}, {0.7, 0.5}}) {
        Play(seconds);
        EXPECT_NEAR(band(), place, 0.25);
    }
    shine.SetEnabled(false);
    Play(0.1);
    EXPECT_EQ(band(), 0);
}

TEST_F(Movers, ASharedMaterialIsNeverChanged) {
    auto& slider = Add<SetMaterialPropertySlider>(
        R"({"Image": {}, "SetMaterialPropertySlider": {"_target": "@", "_propertyName": "_Glow"}})");
    auto& image = *slider.GetComponent<engine::Image>();
    const auto shared = std::make_shared<engine::Material>("Shared", "Glow");
    image.material = shared;
    // Limited to 1. The image must get a material of its own before the value is written, or every
    // user of the shared one would change with it.
    slider.SetSliderValue(1.7f);
    Play(0.05);
    EXPECT_EQ(image.material->GetFloat("_Glow"), 1);
    EXPECT_EQ(shared->GetFloat("_Glow"), 0);
}

TEST_F(Movers, SmallMotionsGoWhereTheirNumbersSay) {
    auto& view = Add(R"({"rect": {}, "children": [
        {"name": "Bob", "YoyoAnimator": {"distance": 30, "duration": 1}}, {"name": "Hop", "rect": {}},
        {"name": "Drift", "rect": {"position": [5, 5]}, "MoveTweener": {"_deltaX": 40, "_deltaY": -10, "_duration": 0.5}},
        {"name": "Brief", "AutoDestroy": {"delay": 0.5}}, {"name": "Lid", "FallRotateAnimator": {}}]})");
    int landed = 0;
    // Falls by half of 800 times 0.5 squared, which is 100; the tolerance allows for the steps of
    // the frames. The angle is back at 0 once the motion is over.
    view.Find("Lid")->GetComponent<FallRotateAnimator>()->Run(
        {.speed = {100, 0}, .acceleration = -800, .rotationSpeed = 90, .lifeTime = 0.5f, .onDone = [&] { landed++; }});
    // The curve is 0 throughout, so x stays at 1 + 2 * 0 = 1, while the linear ease takes y to 1 +
    // 2 * 1 = 3.
    ScaleByCurves(*view.Find("Hop"), {3, 3}, 0.5f, engine::Curve({{0, 0}, {1, 0}}), engine::Ease::Linear);
    Play(1.02);
    EXPECT_NEAR(view.Find("Bob")->LocalPosition().y, -30, 0.2);
    EXPECT_THAT(view.Find("Drift")->LocalPosition(), IsAt(45, -5));
    EXPECT_THAT(view.Find("Hop")->LocalScale(), IsAt(1, 3));
    EXPECT_FALSE(view.Find("Brief"));
    EXPECT_NEAR(view.Find("Lid")->LocalPosition().y, -100, 8);
    EXPECT_EQ(view.Find("Lid")->LocalAngles().z, 0);
    EXPECT_EQ(landed, 1);
}

TEST_F(Movers, AFigureActsWithItsSoundAndIsIdleAgain) {
    // Equal limits make the random pause a fixed 0.2 seconds, so the occasional Wave is sure to be
    // running on track 1 after 0.4.
    auto& actor = Add<SkeletonGraphicController>(R"({"rect": {}, "Skeleton": {"motion": "Mascot", "animation": "Idle"},
        "SkeletonGraphicController": {"_animSoundMap": [["Wave", "Hello"]]},
        "OccasionalAnimation": {"AnimationName": "Wave", "RandomMin": 0.2, "RandomMax": 0.2}})");
    auto& figure = *actor.GetComponent<engine::Skeleton>();
    actor.PlayAnimation("Wave");
    // There is no such animation, and asking for it must not disturb the Wave that is playing.
    actor.PlayAnimation("Juggle");
    Play(0.4);
    EXPECT_EQ(figure.Playing(), "Wave");
    EXPECT_EQ(figure.Playing(1), "Wave");
    Play(figure.Duration("Wave"));
    EXPECT_EQ(figure.Playing(), "Idle");
    // While locked the figure takes no new animation, so the sound of Wave is heard just once in
    // all.
    actor.Lock(true);
    actor.PlayAnimation("Wave");
    EXPECT_THAT(sounds.played, testing::ElementsAre("Hello"));

    support::ExpectError("Animation Juggle not found");
    // A missing animation counts as finished at once, so nobody waits for an end that cannot come.
    EXPECT_TRUE(PlayToEnd(figure, "Juggle").IsDone());
    const auto waving = PlayToEnd(figure, "Wave");
    Play(figure.Duration("Wave") - 0.1);
    EXPECT_FALSE(waving.IsDone());
    Play(0.2);
    EXPECT_TRUE(waving.IsDone());
}

TEST_F(Movers, AGroupFadesAsOneAndAnEmptyOneCallsBackAtOnce) {
    SpriteGroupAlphaTweener group;
    int completed = 0;
    group.TweenAlphaTo(0, 1, [&] { completed++; });
    EXPECT_EQ(completed, 1);
    auto& sprite = engine::SceneObject::Create("Sprite").AddComponent<engine::SpriteRenderer>();
    group.Add(sprite);
    group.TweenAlphaTo(0, 1, [&] { completed += 10; });
    Play(0.2);
    // Replaces the running fade, whose callback must not come any more: the count is 1 + 1 = 2,
    // and would be 12 with it.
    group.TweenAlphaTo(0.5f, 0.2f, [&] { completed++; });
    Play(1);
    EXPECT_EQ(sprite.color.a, 0.5f);
    EXPECT_EQ(completed, 2);
}

TEST_F(Movers, ParticlesAreScaledFromTheirOwnStyleEachTime) {
    auto& scaler = Add<ParticleSystemEmitterSizeScaler>(R"({"rect": {},
        "ParticleSystemEmitterSizeScaler": {"_psSpheres": ["@Round"], "_psRectangles": ["@Square"]}, "children": [
        {"name": "Round", "Particles": {"motion": "starburst"}}, {"name": "Square", "Particles": {"motion": "starburst"}}]})");
    const engine::Asset<engine::ParticleStyle> style("starburst");
    scaler.SetParticlesEmitterSize(5, 5);
    // Starts again from the style, not from the result of the first call: the sphere gets 3 times
    // the burst and the rectangle 3 * 2 = 6 times.
    scaler.SetParticlesEmitterSize(3, 2);
    const auto both = scaler.GetComponentsInChildren<engine::Particles>();
    // With a burst of 0 the comparisons below would hold whatever the scaler does.
    ASSERT_GT(style->burst, 0);
    EXPECT_EQ(both[0]->motion->burst, style->burst * 3);
    EXPECT_EQ(both[1]->motion->burst, style->burst * 6);
}

TEST_F(Movers, AWipeRisesFromTheGroundAndEndsWithItsObject) {
    auto& wipe = Add<MaskWipe>(R"({"rect": {"size": [100, 200]}, "Mask": {}, "MaskWipe": {}})");
    auto& mask = *wipe.GetComponent<engine::Mask>();
    wipe.PlayIntro();
    EXPECT_EQ(mask.inset.w, 200);
    Play(1.6);
    EXPECT_EQ(mask.inset.w, -200);
    wipe.PlayOutro();
    EXPECT_EQ(mask.inset.y, -200);
    Play(0.5);
    EXPECT_FALSE(mask.Enabled());

    const auto cutShort = wipe.PlayIntro().Done();
    // Whoever awaits the wipe must be released even if its object goes away in the middle.
    wipe.Owner().DestroyNow();
    Play(0.1);
    EXPECT_TRUE(cutShort.IsDone());
}

}  // namespace Zelk
