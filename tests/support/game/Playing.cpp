/*
 * Sets up, drives and takes down one whole game for each test. The constructor prepares the
 * process-wide parts (screen, writable folder, clock, log, assets), Start() launches the game on
 * top of them, and the destructor undoes them in nearly the opposite order. Time moves only
 * through Step(), which the waits and touches here end in, so a test is not held up by real
 * seconds. Taps go by path through the current scene and come back as presses at a place, as a
 * finger would make them.
 */
#include "support/game/Playing.h"

#include "base/Random.h"
#include "engine/app/PlayScript.h"
#include "engine/assets/Bundles.h"
#include "engine/assets/Kinds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Touches.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/Journey.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "services/platform/StandIns.h"
#include "support/CalmFinger.h"
#include "ui/modals/ModalsManager.h"

namespace Zelk {

namespace {

// The last active one whose path ends so, and that passes the test.
engine::SceneObject* FindShown(const std::string& path, const std::function<bool(engine::SceneObject&)>& test) {
    engine::SceneObject* found = nullptr;
    engine::Scene::Current().Visit([&](engine::SceneObject& object) {
        // The slash makes the last name match as a whole: "Play" finds "Menu/Play" but not
        // "Menu/Replay". Each later match replaces the earlier one, so the last one visited wins.
        if (object.IsActive() && test(object) && object.Path().ends_with("/" + path)) found = &object;
    });
    return found;
}

// Reacting is not enough: at a world scale of one half or less, a button does not count yet, so
// Tap() goes on waiting for it.
bool CanBeTapped(engine::SceneObject& object) {
    const auto* button = object.GetComponent<engine::Button>();
    return button && button->Reacts() && object.WorldScale().x > 0.5f;
}

// Nobody sees these games, and reading their pictures would take three quarters of the time.
void LeaveOutPictures() {
    // This replaces the loader for the whole process, so each texture loaded from here on is a
    // single pixel. It has to come before the assets are opened and anything asks for a picture.
    engine::AssetKindOf<engine::Texture>().load = [](const engine::AssetEntry&) -> engine::AssetKind::Finish {
        return [] { return std::make_shared<engine::Texture>(engine::Bitmap(1, 1)); };
    };
}

}  // namespace

Playing::Playing() {
    engine::Screen::SetPixels({270, 480});
    std::string name = std::filesystem::temp_directory_path() / "game-XXXXXX";
    // mkdtemp writes the letters it picks over the X's, so it needs a string of our own that can
    // be changed. Each test gets a new folder and thus no save of another.
    folder = mkdtemp(name.data());
    engine::Folders::SetWritable(folder);
    base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
    base::SetLogToConsole(getenv("MOSSGATE_LOG") != nullptr);
    // The listener holds `this`, so the destructor has to stop it before `errors` is gone.
    _listener = base::ListenToLog([this](const base::LogLine& line) {
        if (line.level == base::LogLevel::Error) errors.emplace_back(line.text);
    });
    LeaveOutPictures();
    engine::Assets::Open(engine::Folders::Data());
    engine::Bundles::ReadInPlace();  // a test of downloads opens the assets once more
    support::AllowError(
        "Network Error: the server does not answer");  // pictures are fetched ahead when a test pulls the cable
}

Playing::~Playing() {
    // The game goes first, while the scene, the assets and the folder it works with are still
    // there. Connectivity, network, presets, clock and touches outlive the fixture, and the next
    // test would inherit whatever is not reset here.
    launcher.reset();
    StandIns::ForgetPresets();
    Connectivity::Reachable = true;
    Network::Reset();
    Step(5);  // what other threads still bring finds those who wait for it, and so does what they begin then
    scene.Unload();
    engine::Assets::Close();
    base::StopListening(_listener);
    base::SetLogToConsole(true);
    engine::Touches::Reset();  // the next game's clock begins anew, and its first tap is no second one
    base::Frame::Reset();
    base::Clock::Reset();
    std::filesystem::remove_all(folder);
}

void Playing::Start(int seed) {
    // The seed is set before the launch, so that whatever the game draws while starting depends on
    // it too.
    base::Random::Shared() = base::Random(seed);
    Launch();
    ASSERT_TRUE(Arrive());
}

void Playing::StartNew(int seed) {
    // `unasked` is handed over by Launch(), so this must be set first. It stays set for later
    // launches in the same test.
    unasked->startsInLevel = true;
    Start(seed);
}

void Playing::StartFrom(int level, int seed) {
    Journey::GoOnFrom(level);
    Start(seed);
}

void Playing::Play(const std::string& steps) {
    try {
        engine::PlayScript::Run(app, steps);
    } catch (const base::BadData& error) {
        // Only bad steps become a failure of the test; other exceptions pass through.
        FAIL() << error.what();
    }
}

bool Playing::Arrive(int seconds) {
    return WaitUntil([this] { return launcher->Game().HasStarted() && !Screens().IsTransitionInProgress(); }, seconds);
}

void Playing::Step(int frames) {
    for (; frames > 0; frames--) app.Step(1 / 60.0);
}

bool Playing::WaitUntil(const std::function<bool()>& test, double seconds) {
    // The test is asked before each frame and once more after the last. Two seconds allow up to
    // 120 frames, and zero seconds just ask once.
    for (int frames = int(seconds * 60); frames > 0 && !test(); frames--) Step();
    return test();
}

bool Playing::Tap(const std::string& path) {
    base::Ref<engine::SceneObject> button;
    if (!WaitUntil([&] { return bool(button = FindShown(path, CanBeTapped)); }, 20)) return false;
    Wait(0.6);  // what comes in has come in
    // The 0.6 seconds are 36 frames, in which the button may have been destroyed; the reference
    // shows that. True means that the touch was made, not that the button did anything.
    if (!button) return false;
    Touch(button->Rect()->WorldCentre().Xy());
    return true;
}

void Playing::Touch(engine::Vec2 place, double seconds) {
    support::LookFirst(place, [this] { Step(); });
    engine::Touches::Press(0, place);
    // By default the finger stays down for 0.05 seconds, which is 3 frames. The two frames after
    // the release let the game act on it before the caller looks.
    Wait(seconds);
    engine::Touches::Release(0, place);
    Step(2);
}

std::string Playing::TextOf(const std::string& path) {
    auto* found = FindShown(path, [](engine::SceneObject& object) { return object.GetComponent<engine::Label>(); });
    // An empty answer means either that no such label is shown or that it says nothing; IsShown()
    // tells them apart.
    return found ? found->GetComponent<engine::Label>()->text : "";
}

bool Playing::IsShown(const std::string& path) {
    return FindShown(path, [](engine::SceneObject&) { return true; });
}

bool Playing::IsModalOpen(ModalsType type) { return Service<IModalsManager>()->IsShowingModal(type); }

Inventory& Playing::Things() { return Service<IPlayerManager>()->PlayerInventory(); }
int Playing::Lives() { return Service<ILivesManager>()->NumberOfLives(); }
int64_t Playing::Coins() { return Service<IWalletManager>()->Balance().GetCurrencyDelta("regular"); }

void Playing::SetCoins(int64_t coins) {
    // The wallet takes changes, not totals, so the difference is booked: with 300 coins, a wish
    // for 1000 earns 700.
    Service<IWalletManager>()->MakeTransaction(
        Transaction().Earn("regular", coins - Coins()).AddTag(TransactionTag::Debug));
}

}  // namespace Zelk
