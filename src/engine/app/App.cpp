/*
 * Holds the window and drives the frames. Run measures the time and calls Step, which lets
 * base::Frame do the work of a frame; its Draw event comes back to App::Draw, and Step then shows
 * the window. A simulated app neither reads window events nor shows its window, and it renders
 * only when Shot asks for a picture.
 */
#include "engine/app/App.h"

#include "base/Clock.h"
#include "engine/app/Application.h"
#include "engine/app/Device.h"
#include "engine/app/WindowEvents.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/assets/LatePictures.h"
#include "engine/audio/Audio.h"
#include "engine/draw/Graphics.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Screen.h"
#include "engine/text/TextBlock.h"
#include "engine/ui/Canvas.h"

#include <nlohmann/json.hpp>

#include <thread>

namespace engine {

using base::Clock;

App::App(const Options& options) : _simulated(options.simulated), _draws(!options.simulated) {
    Window::Options window;
    window.width = options.width;
    window.height = options.height;
    window.waitForDisplay = !_simulated;
    window.isHidden = options.isKept;
    _ownWindow = std::make_unique<Window>(window);
    _window = _ownWindow.get();
    if (!_simulated) base::Guard([&] { ShowIcon(); });
    if (options.isKept) _place.emplace(Folders::Writable() / "window.json").Open(*_window);
    // Asked of the window after its place is restored, since its pixels need not match the size in
    // the options.
    Screen::SetPixels(_window->PixelSize());
    Begin();
}

// The window stays the caller's and must outlive the app, which keeps only a pointer.
App::App(Window& window) : _simulated(true), _draws(false), _window(&window) { Begin(); }

void App::Begin() {
    Application::Begin();
    TextBlock::FindSprite = [](std::string_view name) -> std::shared_ptr<const Sprite> {
        // Has is asked first, so an asset is made only from a name that is known.
        const Asset<Sprite> sprite = Assets::Has<Sprite>(name) ? Asset<Sprite>(name) : nullptr;
        LatePictures::TextureOf(sprite);  // the text keeps it
        return sprite.Share();
    };
    // After the scene's own handler, which brings the layout up to date.
    base::Frame::Draw.Add(this, &App::Draw);
}

// The place is saved while the window still exists. The scene goes before audio and assets, since
// its objects may still use both.
App::~App() {
    if (_place) _place->Save(*_window);
    _scene.Unload();
    Audio::Close();
    Assets::Close();
}

void App::ShowIcon() {
    const base::Json* icon = Assets::Details("sprite", "window_icon");
    if (!icon) return;
    const base::Json& page = *Assets::Details("page", icon->at("page").get<std::string>());
    // The icon is the page's whole picture, not a part cut from it.
    _window->SetIcon(Bitmap::Load(Folders::Data() / page.at("file").get<std::string>()));
}

void App::Draw() {
    // Without drawing, too, the textures that nobody holds must go.
    _draws && _window->IsSeen() ? Render() : DeleteLetGo();
}

void App::Render() {
    // Made at the first picture, so an app that never renders needs no renderer.
    if (!_renderer) _renderer = std::make_unique<Renderer>();
    Drawing::Draw(*_renderer);
    _picture.Render(*_renderer, _window->PixelSize(), Device::MostLines);
}

void App::Step(double seconds) {
    if (!_simulated) ReadWindowEvents(*_window);
    if (_place) _place->Follow(*_window);
    // After the window events, so that the frame works with the newest input, and before Show, so
    // that the window gets this frame's picture.
    base::Frame::Step(seconds);
    if (!_simulated && _window->IsSeen()) _window->Show();
}

void App::Run() {
    LatePictures::AreAllowed = true;
    double last = Clock::Stopwatch();
    while (!Application::IsQuitting()) {
        double now = Clock::Stopwatch();
        // After a pause of ten seconds the game moves on by only a quarter of a second.
        Step(std::min(now - last, 0.25));
        // The start of this frame, so the sleep below counts towards the next step.
        last = now;
        // A window that nobody sees may come back from Show() at once.
        double spent = Clock::Stopwatch() - now;
        // A frame under 4 ms is stretched to 8, at most about 125 a second. A target rate replaces
        // this: 60 gives 15 ms, so a frame of 5 sleeps for 10.
        double shortest = spent < 0.004 ? 0.008 : 0;
        // A little less than a whole frame, so that the display's own beat is not missed.
        if (Device::TargetFrameRate > 0) shortest = 0.9 / Device::TargetFrameRate;
        // Comes last because it overrules both: about ten steps a second while nobody sees the
        // window.
        if (!_window->IsSeen()) shortest = 0.1;
        if (spent < shortest) std::this_thread::sleep_for(std::chrono::duration<double>(shortest - spent));
    }
}

void App::Resize(int width, int height) {
    _window->Resize(width, height);
    Screen::SetPixels(_window->PixelSize());
}

Bitmap App::Shot() {
    // Shot does not go through the frame's Draw event, so the layout must be brought up to date
    // here.
    Canvas::Layout();
    Render();
    return _window->Read();
}

}  // namespace engine
