/*
 * Draws small scenes into a hidden window and compares single pixels with colours worked out by
 * hand. A test begins a camera, queues its drawing and calls Finish, which ends the frame, renders
 * it and reads the window back. Units are pixels and y grows upwards, unless a test changes the
 * camera. Nothing reaches the window before Finish, so several tests change or release things in
 * between to see that the queue kept what it needs. Others bring textures from worker threads or
 * draw whole scenes of canvases and buttons.
 */
#include "draw_fixture.h"
#include "engine/draw/Uploads.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

#include <atomic>
#include <mutex>
#include <thread>

namespace engine {

namespace {

// The same frames must come out whether or not textures share draw calls.
class DrawRenderer : public DrawTest, public testing::WithParamInterface<int> {
protected:
    // The parameter is the number of textures that may share a draw call. One forces a new call at
    // a change of texture, eight lets these small scenes share.
    DrawRenderer() : DrawTest(GetParam()) {}
};
INSTANTIATE_TEST_SUITE_P(Textures, DrawRenderer, testing::Values(1, 8));

TEST_P(DrawRenderer, DrawsInOrderWithBlendingAndGrey) {
    const Sprite red = Sprite::Of(Plain(Red)), green = Sprite::Of(Plain(Green));
    renderer.Begin(camera);
    renderer.Draw(red, {0, 0, 40, 40}, Matrix());
    // Half of green over red gives 0.5 of each. Further right the same rectangle lies on black,
    // leaving 0.5 green, and the additive red above it makes (1, 0.5, 0).
    renderer.Draw(green, {20, 0, 40, 40}, Matrix(), {.color = {1, 1, 1, 0.5f}});
    renderer.Draw(red, {20, 20, 40, 20}, Matrix(), {.blend = Blend::Additive});
    renderer.Draw(green, {80, 0, 20, 20}, Matrix(), {.grey = 1});
    renderer.DrawRect({100, 0, 20, 20}, Matrix(), {.color = Blue, .opacity = 0.5f});
    const Bitmap image = Finish();
    ExpectColor(image, 10, 10, Red);
    ExpectColor(image, 30, 10, {0.5f, 0.5f, 0, 1});
    ExpectColor(image, 50, 10, {0, 0.5f, 0, 1});
    ExpectColor(image, 50, 30, {1, 0.5f, 0, 1});
    // Grey follows how bright a colour looks, and green counts for 0.59 of that.
    ExpectColor(image, 90, 10, {0.59f, 0.59f, 0.59f, 1});
    ExpectColor(image, 110, 10, {0, 0, 0.5f, 1});
    ExpectColor(image, 150, 50, Black);
    // With room for eight textures everything has to fit into one call, although blending, grey
    // and plain rectangles are mixed.
    EXPECT_LE(renderer.LastFrame().drawCalls, GetParam() == 1 ? 5 : 1);
}

TEST_P(DrawRenderer, MasksAndClipsNest) {
    // Covers the whole window, so only the masks and clips decide where a colour shows.
    const auto fill = [&](const Color& color) { renderer.DrawRect({0, 0, Width, Height}, Matrix(), {.color = color}); };
    renderer.Begin(camera);
    // What is drawn between BeginMask and UseMask is the shape and does not show itself. It limits
    // all that follows until EndMask.
    renderer.BeginMask();
    renderer.DrawRect({20, 20, 60, 60}, Matrix());
    renderer.UseMask();
    fill(Red);
    renderer.BeginMask();
    renderer.DrawRect({40, 40, 20, 20}, Matrix());
    // False turns the shape around: drawing goes on outside the small square, but still only
    // inside the large one.
    renderer.UseMask(false);
    fill(Green);
    // A clip works together with the masks, so blue appears only below y = 30, within the large
    // square and outside the small one.
    renderer.PushClip({0, 0, 100, 30}, Matrix());
    fill(Blue);
    renderer.PopClip();
    renderer.EndMask();
    renderer.EndMask();
    // The first masks' traces are gone.
    renderer.BeginMask();
    renderer.DrawRect({100, 20, 20, 20}, Matrix());
    renderer.UseMask();
    fill(White);
    renderer.EndMask();
    const Bitmap image = Finish();
    ExpectColor(image, 10, 50, Black);
    // The small square's hole keeps the red from before. Above the clip the green stays, and below
    // it blue covers the green.
    ExpectColor(image, 50, 50, Red);
    ExpectColor(image, 30, 70, Green);
    ExpectColor(image, 30, 25, Blue);
    ExpectColor(image, 110, 30, White);
    ExpectColor(image, 130, 30, Black);
}

TEST_P(DrawRenderer, MasksBeyondTheEighthHideNothing) {
    renderer.Begin(camera);
    for (int i = 0; i < 9; ++i) {
        renderer.BeginMask();
        // Mask i reaches from 10 * i to 10 * i + 100, so the first eight have 70 to 100 in common.
        // The ninth would start at 80 and cut off the point at 75, which must still be green.
        renderer.DrawRect({float(i) * 10, 0, 100, 100}, Matrix(), {.color = Red});
        renderer.UseMask();
    }
    renderer.DrawRect({0, 0, Width, Height}, Matrix(), {.color = Green});
    const Bitmap image = Finish();  // which closes them
    ExpectColor(image, 65, 50, Black);
    ExpectColor(image, 75, 50, Green);
    ExpectColor(image, 95, 50, Green);
    ExpectColor(image, 105, 50, Black);
}

TEST_P(DrawRenderer, MaterialsKeepTheValuesThatTheyHadWhenDrawn) {
    const Sprite red = Sprite::Of(Plain(Red)), white = Sprite::Of(Plain(White));
    Material hue("", "Hue");
    // The first value turns the hue by a part of the full circle: a third takes red to green, two
    // thirds take it to blue.
    hue.Set("_HSVAAdjust", Vec4{1.0f / 3, 0, 0, 0});
    Material mask("", "Mask");
    Bitmap half(2, 1, White);
    half.Set(1, 0, Transparent);
    auto halfTexture = std::make_shared<Texture>(half);
    // Without smoothing, the border between the white and the transparent half stays sharp.
    halfTexture->SetFilter(Texture::Filter::Pixels);
    mask.Set("_MaskTex", halfTexture);
    renderer.Begin(camera);
    renderer.Draw(red, {0, 0, 20, 20}, Matrix(), {.material = &hue});
    // The first rectangle is already queued and must stay green, so a draw takes a copy of the
    // material's values.
    hue.Set("_HSVAAdjust", Vec4{2.0f / 3, 0, 0, 0});
    renderer.Draw(red, {20, 0, 20, 20}, Matrix(), {.material = &hue});
    renderer.Draw(white, {40, 0, 20, 20}, Matrix(), {.material = &mask});
    renderer.Draw(white, {60, 0, 20, 20}, Matrix(), {.material = &mask, .grey = 1});
    // Before anything is rendered, the material is replaced and the test lets go of the mask's
    // texture. The queue has to hold both the old values and the texture until the frame is done.
    hue = Material("", "Grey");
    mask.Set("_MaskTex", std::shared_ptr<Texture>());
    halfTexture.reset();
    const Bitmap image = Finish();
    ExpectColor(image, 10, 10, Green);
    ExpectColor(image, 30, 10, Blue);
    ExpectColor(image, 45, 10, White);
    ExpectColor(image, 55, 10, Black);
    ExpectColor(image, 65, 10, White);
}

}  // namespace

TEST_F(DrawTest, NineSlicesKeepTheirEdgesAndTrimmedPicturesTheirPlace) {
    // Green with a red square in the middle, and a border of 10 that matches the green exactly.
    Bitmap image(30, 30, Green);
    for (int y = 10; y < 20; ++y) {
        for (int x = 10; x < 20; ++x) image.Set(x, y, Red);
    }
    Sprite frame = Sprite::Of(std::make_shared<Texture>(image));
    frame.texture->SetFilter(Texture::Filter::Pixels);
    frame.border = {10, 10, 10, 10};
    Sprite trimmed = Sprite::Of(Plain(Blue, 10, 10));
    trimmed.size = {40, 20};
    // The picture is the 10 x 10 part that was left of a 40 x 20 original, at 30, 10. Drawn at
    // double size from x = 100, it covers 160 to 180 across and 20 to 40 upwards, and the rest of
    // the rectangle stays empty.
    trimmed.trim = {30, 10, 10, 10};
    renderer.Begin(camera);
    renderer.DrawSliced(frame, {0, 0, 100, 60}, Matrix());
    renderer.Draw(trimmed, {100, 0, 80, 40}, Matrix());
    renderer.DrawFilled(frame, {100, 60, 40, 40}, {.method = Fill::Method::Radial360, .amount = 0.25f}, Matrix());
    // Origin 1 fills from the top, so a quarter of 40 covers only y = 90 to 100.
    renderer.DrawFilled(frame, {150, 60, 40, 40}, {.method = Fill::Method::Vertical, .origin = 1, .amount = 0.25f},
                        Matrix());
    const Bitmap result = Finish();
    ExpectColor(result, 8, 30, Green);
    // Plain stretching would still show green here, as 12 of 100 falls on column 3 of 30. Red
    // shows that the edge kept its width of 10.
    ExpectColor(result, 12, 12, Red);
    ExpectColor(result, 88, 48, Red);
    ExpectColor(result, 92, 30, Green);
    ExpectColor(result, 150, 30, Black);
    ExpectColor(result, 170, 30, Blue);
    // A quarter turn clockwise from the bottom covers the lower left.
    ExpectColor(result, 105, 65, Green);
    ExpectColor(result, 135, 65, Black);
    ExpectColor(result, 105, 95, Black);
    ExpectColor(result, 170, 95, Green);
    ExpectColor(result, 170, 85, Black);
}

TEST_F(DrawTest, EdgesOfNineSlicesCloseOverASliverOfTheMiddle) {
    Bitmap image(60, 60, Green);
    for (int y = 10; y < 50; ++y) {
        for (int x = 0; x < 60; ++x) image.Set(x, y, Red);
    }
    Sprite frame = Sprite::Of(std::make_shared<Texture>(image));
    frame.border = {10, 10, 10, 10};
    renderer.Begin(camera);
    // At a height of 22 the two edges of 10 leave only 2 for the 40 red rows between them. At 40,
    // in the second drawing, 20 are left and red has to show.
    renderer.DrawSliced(frame, {0, 0, 60, 22}, Matrix());
    renderer.DrawSliced(frame, {100, 0, 60, 40}, Matrix());
    const Bitmap result = Finish();
    ExpectColor(result, 5, 5, Green);
    ExpectColor(result, 5, 17, Green);
    ExpectColor(result, 130, 20, Red);
}

TEST_F(DrawTest, CamerasHaveViewportsAndDrawIntoTextures) {
    RenderTarget target(20, 10);
    CameraView inner{.projection = Matrix::Orthographic({0, 0, 20, 10}), .clear = Transparent, .target = &target};
    renderer.Begin(inner);
    renderer.DrawRect({0, 0, 10, 5}, Matrix(), {.color = Red});
    // This first pass clears the whole window to black. The camera is changed only afterwards, so
    // the left half must stay black, while the second pass clears just the right half to blue.
    renderer.Begin(camera);
    camera.viewport = {0.5f, 0, 0.5f, 1};
    camera.clear = Blue;
    renderer.Begin(camera);
    renderer.Draw(Sprite::Of(target.Picture()), {0, 0, 200, 100}, Matrix());
    const Bitmap image = Finish();
    ExpectColor(image, 50, 50, Black);
    // The viewport squeezes 200 units into 100 pixels, so pixel 120 is unit 40. That falls into
    // the red quarter of the target, and higher up its transparent part lets the blue through.
    ExpectColor(image, 120, 20, Red);
    ExpectColor(image, 120, 80, Blue);
    const Bitmap inside = target.Read();
    ExpectColor(inside, 5, 2, Red);
    ExpectColor(inside, 15, 8, Transparent);
}

TEST_F(DrawTest, ATextureTakesOverTheMemoryOfOneThatWasLetGoOf) {
    const auto show = [&](const std::shared_ptr<Texture>& texture) {
        renderer.Begin(camera);
        renderer.Draw(Sprite::Of(texture), {0, 0, 40, 40}, Matrix());
        return Finish();
    };
    // Memory is taken over by a texture of the same size, and no other test in this file uses 17 x
    // 9.
    auto old = Plain(Red, 17, 9);
    const unsigned id = old->Id();
    ExpectColor(show(old), 20, 20, Red);
    old.reset();
    const auto early = Plain(Green, 17, 9);
    // The red texture was let go of, but no frame has been finished since, so its memory may not
    // be written yet. Showing the green one finishes a frame, and the next texture of this size
    // gets the old id.
    EXPECT_NE(early->Id(), id) << "the frame may still draw it";
    show(early);
    const auto next = Plain(Blue, 17, 9);
    EXPECT_EQ(next->Id(), id);
    ExpectColor(show(next), 20, 20, Blue);
    // Both are shown again to prove that the two live textures do not share memory.
    ExpectColor(show(early), 20, 20, Green);
}

// Four at a time, while the main thread draws; and one that is never wanted.
TEST_F(DrawTest, OtherThreadsBringPicturesToTheGraphicsCard) {
    const Color colors[] = {Red, Green, Blue, White};
    std::function<std::shared_ptr<Texture>()> uploads[4];
    {
        // The threads join where this block ends, so all four uploads are filled in before they
        // are read below. Each worker writes only its own place and needs no lock.
        std::vector<std::jthread> workers;
        for (int i = 0; i < 4; i++) {
            workers.emplace_back([&, i] { uploads[i] = Uploads::Begin(Bitmap(300 + i, 200, colors[i])); });
        }
        // The returned function is thrown away, so this picture is never turned into a texture and
        // must not disturb the others.
        workers.emplace_back([] { Uploads::Begin(Bitmap(64, 64, Red)); });
        renderer.Begin(camera);
        renderer.Draw(Sprite::Of(Plain(Green)), {0, 0, 40, 40}, Matrix());
        ExpectColor(Finish(), 20, 20, Green);
    }
    renderer.Begin(camera);
    // Calling the function hands over the finished texture, here on the thread that draws.
    for (int i = 0; i < 4; i++) renderer.Draw(Sprite::Of(uploads[i]()), {40.0f * float(i), 0, 40, 40}, Matrix());
    const Bitmap image = Finish();
    for (int i = 0; i < 4; i++) ExpectColor(image, 40 * i + 20, 20, colors[i]);
}

// The more pictures a frame draws, the more a driver goes through before it changes one.
TEST_F(DrawTest, PicturesComeAtAnyMomentOfAFrame) {
    std::vector<std::shared_ptr<Texture>> others(300);
    for (auto& texture : others) texture = Plain(Green);
    // Only this flag is shared while both threads run. The upload itself is a plain variable,
    // which the main thread may read only after the join.
    std::atomic<bool> isOver = false;
    std::function<std::shared_ptr<Texture>()> upload;
    std::thread worker([&] {
        Bitmap picture(64, 64, Red);
        picture.Reduce();
        // Each new upload replaces the one before, so 1999 of them are dropped without being asked
        // for while frames are being drawn. Only the last is shown.
        for (int i = 0; i < 2000; i++) upload = Uploads::Begin(picture);
        isOver = true;
    });
    while (!isOver) {
        renderer.Begin(camera);
        for (const auto& texture : others) renderer.Draw(Sprite::Of(texture), {0, 0, 4, 4}, Matrix());
        renderer.End();
        renderer.Render(window.PixelSize());
    }
    worker.join();
    renderer.Begin(camera);
    renderer.Draw(Sprite::Of(upload()), {40, 0, 40, 40}, Matrix());
    ExpectColor(Finish(), 60, 20, Red);
}

TEST_F(DrawTest, AGroupThatFadesAsOneHidesWhatIsBehind) {
    Scene scene;
    Screen::SetPixels({Width, Height});  // so wide that both sides stay empty
    auto& canvas = SceneObject::Create("canvas").AddComponent<Canvas>().Owner();
    const auto add = [](SceneObject& parent, const Color& color) -> SceneObject& {
        auto& image = SceneObject::Create("image", &parent).AddComponent<Image>();
        image.color = color;
        image.Owner().Rect()->SetSize({1000, 1000});
        return image.Owner();
    };
    SceneObject& back = add(canvas, Red);
    add(back, Green);
    auto& group = back.AddComponent<CanvasGroup>();
    group.alpha = 0.5f;
    const auto draw = [&] {
        renderer.Begin(camera);
        scene.Step(0.016);
        Drawing::Draw(renderer);
        return Finish();
    };
    // Each image fades by itself here: red at half over black gives 0.5, and green at half over
    // that leaves 0.25 red and 0.5 green.
    ExpectColor(draw(), Width / 2, Height / 2, {0.25f, 0.5f, 0, 1});
    group.fadesAsOne = true;
    Bitmap image = draw();
    // Now the green first covers the red completely, and only the finished group is faded. No red
    // may shine through.
    ExpectColor(image, Width / 2, Height / 2, {0, 0.5f, 0, 1});
    ExpectColor(image, Width / 2, 3, Black);
    // The next one fades over it, in the same second screen.
    auto& over = add(canvas, Blue).AddComponent<CanvasGroup>();
    over.alpha = 0.5f;
    over.fadesAsOne = true;
    image = draw();
    // Blue at half over (0, 0.5, 0) leaves 0.25 green and adds 0.5 blue.
    ExpectColor(image, Width / 2, Height / 2, {0, 0.25f, 0.5f, 1});
    // The screen's size outlives the scene, so it is put back for the tests that follow.
    Screen::SetPixels({1080, 1920});
}

// Whoever moves or scales a button meanwhile is not disturbed, so however often one taps it keeps its size.
TEST_F(DrawTest, APressedButtonIsDrawnSmallerAndKeepsItsOwnSize) {
    Scene scene;
    Screen::SetPixels({Width, Height});
    SceneObject& canvas = SceneObject::Create("canvas").AddComponent<Canvas>().Owner();
    SceneObject& object = SceneObject::Create("button", &canvas);
    auto& button = object.AddComponent<Button>();
    object.AddComponent<Image>();
    object.Rect()->SetSize(Screen::Size());
    SceneObject& inside = SceneObject::Create("inside", &object);
    // The green image is as large as the button, but this mask of half the size cuts it. That way
    // the test also sees whether a mask shrinks along with the button.
    inside.AddComponent<Mask>();
    SceneObject::Create("green", &inside).AddComponent<Image>().color = Green;
    inside.Rect()->SetSize(Screen::Size() / 2);
    inside.Children()[0]->Rect()->SetSize(Screen::Size());
    button.pressedScale = 0.5f;
    button.pressedColor = White;
    const auto widths = [&] {
        renderer.Begin(camera);
        renderer.End();
        Drawing::Draw(renderer);
        const Bitmap image = Finish();
        int white = 0, green = 0;
        for (int x = 0; x < Width; x++) {
            const Color seen = image.Get(x, Height / 2);
            // White and green both have a high green part, so the first number is the width of the
            // whole button. The second leaves out what is also red and so measures the masked
            // inside alone.
            white += seen.g > 0.5f;
            green += seen.g > 0.5f && seen.r < 0.5f;
        }
        return std::pair(white, green);
    };
    scene.Step(0.016);
    const auto [wide, narrow] = widths();
    EXPECT_NEAR(narrow, wide / 2, 1);
    for (int tap = 0; tap < 5; tap++) {
        // Something else scales the button between taps. The scale set here must be the one read
        // back after the tap, which shows that pressing changes only what is drawn.
        object.SetLocalScale({1 + 0.1f * float(tap), 1, 1});
        button.OnPointerDown({});
        // Eight steps are 0.128 seconds, time enough to shrink fully to half.
        for (int i = 0; i < 8; i++) scene.Step(0.016);
        // Only the first tap has a scale of 1, so only there can the widths be compared with those
        // at rest.
        if (tap == 0) {
            const auto [pressedWide, pressedNarrow] = widths();
            EXPECT_NEAR(pressedWide, wide / 2, 1);
            EXPECT_NEAR(pressedNarrow, wide / 4, 1);
        }
        button.OnPointerUp({});
        scene.Step(0.016);
        EXPECT_EQ(object.LocalScale(), Vec3(1 + 0.1f * float(tap), 1, 1));
    }
    object.SetLocalScale({1, 1, 1});
    // About half a second, for the button to grow back.
    for (int i = 0; i < 30; i++) scene.Step(0.016);
    EXPECT_EQ(widths(), std::pair(wide, narrow));

    // Also one that is switched off under the finger.
    button.greyWhenOff = false;
    button.OnPointerDown({});
    for (int i = 0; i < 8; i++) scene.Step(0.016);
    // The release comes when the button no longer reacts, and it must return to full size all the
    // same. Greying is off, because the widths are measured by colour.
    button.interactable = false;
    button.OnPointerUp({});
    for (int i = 0; i < 30; i++) scene.Step(0.016);
    EXPECT_EQ(widths(), std::pair(wide, narrow));
    Screen::SetPixels({1080, 1920});
}

TEST_F(DrawTest, PerspectiveShrinksWithDistanceAndHidesBacks) {
    // At 90 degrees and a distance of 2, the view is 4 units high, so a unit is 25 pixels. The
    // square from -1 to 1 covers y = 25 to 75: 70 is inside, 80 is not.
    camera.projection = Matrix::Perspective(90, 2, 0.1f, 100);
    renderer.Begin(camera);
    const DrawStyle style{.color = Red, .cullBack = true};
    renderer.DrawRect({-1, -1, 2, 2}, Matrix::Translation({0, 0, 2}), style);
    // Half a turn shows the back of this square, which would appear around x = 150 if it were not
    // left out.
    renderer.DrawRect({-1, -1, 2, 2}, Matrix::Transform({2, 0, 2}, Quaternion::Euler({0, 180, 0}), {1, 1, 1}), style);
    const Bitmap image = Finish();
    ExpectColor(image, 100, 50, Red);
    ExpectColor(image, 100, 70, Red);
    ExpectColor(image, 100, 80, Black);
    ExpectColor(image, 150, 50, Black);
}

TEST_F(DrawTest, TexturesOutliveTheirLastUseInAFrameAndCanBePainted) {
    auto texture = std::make_shared<Texture>(8, 8, Texture::Format::Single);
    texture->SetFilter(Texture::Filter::Pixels);
    texture->Fill(Red);
    texture->SetPixel(3, 3, texture->GetPixel(3, 3) * 0.5f);
    // This point lies outside the 8 x 8 texture and must be ignored.
    texture->SetPixel(-1, 9, White);
    // Painting changes the texture's own copy of the pixels, and Apply brings them to the graphics
    // card.
    texture->Apply();
    EXPECT_EQ(texture->GetPixel(0, 0), Red);
    EXPECT_NEAR(texture->GetPixel(3, 3).r, 0.5f, 0.01f);
    renderer.Begin(camera);
    renderer.Draw(Sprite::Of(texture), {0, 0, 80, 80}, Matrix());
    // The last reference goes before the frame is rendered, so the queue has to keep the texture
    // alive.
    texture.reset();
    const Bitmap image = Finish();
    ExpectColor(image, 5, 5, Red);
    // Each point is drawn 10 pixels wide, so the one at 3, 3 covers 30 to 40.
    ExpectColor(image, 35, 35, {0.5f, 0, 0, 1});
}

}  // namespace engine
