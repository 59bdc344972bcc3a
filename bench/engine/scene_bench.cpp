/*
 * Measures whole scene frames and the copying of a template into a scene. FullScene builds the
 * objects, tweens and state machines once; each frame then moves some images, steps the scene and
 * records the drawing, in that order. Rendering is done between frames, outside both the time and
 * the allocation count. Instantiate opens no window and makes no renderer, and it destroys each
 * copy before making the next.
 */
#include "Allocations.h"
#include "engine/draw/Graphics.h"
#include "engine/draw/Window.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Screen.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

using namespace engine;

namespace {

Asset<Sprite> MakeSprite() {
    // Built on the first call and shared by all sprites and images, so 1,800 objects need just
    // one.
    static Asset<Sprite> sprite = [] {
        auto made = std::make_shared<Sprite>();
        made->size = {100, 100};
        made->rect = made->trim = {0, 0, 100, 100};
        return Asset<Sprite>(made);
    }();
    return sprite;
}

// A game in full swing: all sprites move in each frame, and so does a tenth of the canvas.
struct FullScene {
    FullScene() {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        // A window that is already open is used as it is, and this member then stays null.
        if (CurrentWindow() == 0) window = std::make_unique<Window>(Window::Options{"bench", 108, 192});
        renderer = std::make_unique<Renderer>();
        scene = std::make_unique<Scene>();
        SceneObject::Create("eye").AddComponent<Camera>();
        const char* layers[] = {"Default", "Overlay", "Effects"};
        for (int i = 0; i < 1500; i++) {
            // Each tenth object has no parent and is remembered; the nine after it become its
            // children. So 1,500 objects give 150 entries in sprites: number 20 is a parent, 21 to
            // 29 are its children.
            auto& object = SceneObject::Create("sprite", i % 10 ? sprites.back() : nullptr);
            if (i % 10 == 0) sprites.push_back(&object);
            auto& drawn = object.AddComponent<SpriteRenderer>();
            drawn.sprite = MakeSprite();
            drawn.sortingLayer = SortingLayer(layers[i % 3]);
        }
        auto& canvas = SceneObject::Create("canvas").AddComponent<Canvas>().Owner();
        for (int i = 0; i < 300; i++) {
            auto& object = SceneObject::Create("image", i % 10 ? images.back() : &canvas);
            if (i % 10 == 0) images.push_back(&object);
            object.AddComponent<Image>().sprite = MakeSprite();
        }
        AddMotion();
    }
    // The body runs before the members are destroyed, so the tweens are dropped while the scene
    // they work on still exists.
    ~FullScene() { Tween::Reset(); }

    // A tween moves ten sprites, a state machine one of them.
    void AddMotion() {
        for (size_t i = 0; i < 150; i++) {
            Tween tween = i % 3 == 0   ? Tween::MoveLocal(*sprites[i], {100, 100}, 1)
                          : i % 3 == 1 ? Tween::Scale(*sprites[i], 1.2f, 0.7f)
                                       : Tween::Rotate(*sprites[i], 90, 0.9f);
            // -1 repeats without end, so the tweens still run however many frames are measured.
            tween.SetLoops(-1, Tween::Loop::Yoyo);
        }
        auto machine = std::make_shared<StateMachine>();
        base::FromJson(base::ParseJson(R"({"states": {
            "A": {"then": "B", "tracks": {"scale": "0:1 0.3:1.2 0.6:1", "angle": "0:0 0.6:10", "y": "0:0 0.5:20"}},
            "B": {"then": "A", "tracks": {"scale": "0:1 0.3:0.8 0.6:1", "x": "0:0 0.6:10", "y": "0:20 0.5:0"}}}})"),
                       *machine);
        machine->Prepare("bench");
        // The last child gets the animator, not the parent, so the state machine and the parent's
        // tween drive different objects.
        for (size_t i = 0; i < 50; i++) sprites[i]->Children().back()->AddComponent<Animator>().motion = machine;
    }
    void Move() {
        float x = float(++frame % 100);
        // The list holds 30 parents with nine children each. Stepping by 10 moves numbers 0, 10
        // and 20, which with their children are 30 of the 300 images.
        for (size_t i = 0; i < images.size(); i += 10) images[i]->Rect()->SetAnchoredPosition({x, 0});
    }

    // Members are destroyed in reverse order: the scene goes first, then the renderer, and the
    // window last.
    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;
    std::unique_ptr<Scene> scene;
    std::vector<SceneObject*> sprites, images;
    int frame = 0;
};

// All that the main thread does for a frame of 1,500 sprites on three layers, 300 images, 150 tweens and 50 state
// machines, but for the pixels.
void SceneFrame(benchmark::State& state) {
    FullScene full;
    auto frame = [&] {
        full.Move();
        full.scene->Step(0.016);
        Drawing::Draw(*full.renderer);
    };
    for (int i = 0; i < 100; i++) {
        frame();
        full.renderer->Render({108, 192});
    }
    long made = 0, frames = 0;
    for (auto _ : state) {
        long before = Allocations();
        frame();
        made += Allocations() - before;
        frames++;
        state.PauseTiming();
        full.renderer->Render({108, 192});
        state.ResumeTiming();
    }
    state.counters["allocations"] = double(made) / double(frames);
    state.SetLabel("goal: 1000 us, no allocations");
}
BENCHMARK(SceneFrame)->Unit(benchmark::kMicrosecond);

void Instantiate(benchmark::State& state) {
    Scene scene;
    base::Json json{{"rect", {{"anchors", "stretch"}}}};
    // 33 rows of three objects each, and the root, make the 100 of the label.
    for (int i = 0; i < 33; i++) {
        json["children"].push_back(
            {{"name", "Row"},
             {"Image", {{"color", "#ff8800"}}},
             {"children",
              {{{"name", "Icon"}, {"Image", {{"preserveAspect", true}}}, {"rect", {{"size", {90, 90}}}}},
               {{"name", "Text"}, {"Label", {{"text", "Coins"}}}}}}});
    }
    Template made(json, "Rows");
    auto& canvas = SceneObject::Create("canvas").AddComponent<Canvas>().Owner();
    for (auto _ : state) {
        SceneObject& copy = made.Instantiate(&canvas);
        state.PauseTiming();
        copy.Destroy();
        scene.Step(0.016);
        state.ResumeTiming();
    }
    state.SetLabel("100 objects; goal: 200 us");
}
BENCHMARK(Instantiate)->Unit(benchmark::kMicrosecond);

}  // namespace
