#pragma once

#include "app/Launcher.h"
#include "backend/transport/ITransport.h"
#include "base/Clock.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/app/App.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Graphics.h"
#include "engine/draw_fixture.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Screen.h"
#include "support/ExpectedErrors.h"
#include "ui/screens/ScreensManager.h"
#include "ui/views/ModalsType.h"

#include <gmock/gmock.h>
#include <unistd.h>

namespace Zelk {

class Inventory;

// The real game with its real content, in simulated time and with a new player. Levels tell no stories, nothing is
// taught until the step "tutorial on", no window opens by itself until "popups on" is played, and no icon waits behind
// others unless `unasked` says so.
class Playing : public testing::Test {
protected:
    Playing();
    ~Playing() override;

    // The program begins, or begins anew.
    void Launch(BuildFlags flags = {}) { launcher.emplace(flags, unasked); }
    // From the first picture to the home screen, for a player of that luck who has won nothing yet.
    void Start(int seed = 1);
    // As a real first start goes, and each restart after it: straight into the first level until that is won.
    void StartNew(int seed = 1);
    // The same for a player who has come as far as that level, and has seen and built what there was on the way.
    void StartFrom(int level, int seed = 1);
    // Steps as `mossgate --do` takes them; one that cannot be done fails the test.
    void Play(const std::string& steps);
    // Until the player can tap something; false if that takes more than so many seconds.
    bool Arrive(int seconds = 10);

    void Step(int frames = 1);
    void Wait(double seconds) { Step(int(seconds * 60)); }
    bool WaitUntil(const std::function<bool()>& test, double seconds = 60);

    // The button whose path ends so, once it is there and reacts.
    bool Tap(const std::string& path);
    void Touch(engine::Vec2 place, double seconds = 0.05);
    // What the label whose path ends so says, if it is to be seen.
    std::string TextOf(const std::string& path);
    bool IsShown(const std::string& path);
    bool IsModalOpen(ModalsType type);
    ScreensManager& Screens() { return *engine::Scene::Current().FindComponent<ScreensManager>(); }

    template <class T>
    base::Ref<T> Service() {
        return launcher->Game().WidestContext().Resolve<T>();
    }
    // All of that kind from now on.
    template <class Message>
    const std::vector<Message>& Hear() {
        auto heard = std::make_shared<std::vector<Message>>();
        const auto messages = Service<MessageDispatcher>();
        messages->template AddListener<Message>(messages.Get(), [heard](const Message& one) { heard->push_back(one); });
        return *heard;
    }

    Inventory& Things();
    int Lives();
    int64_t Coins();
    void SetCoins(int64_t coins);

    std::filesystem::path folder;
    engine::App app{engine::TestWindow()};
    engine::Scene& scene = engine::Scene::Current();
    std::shared_ptr<Unasked> unasked = Unasked::Nothing();
    std::optional<Launcher> launcher;
    std::vector<std::string> errors;

private:
    int _listener;
};

}  // namespace Zelk
