#include "core/IncrementalContext.h"
#include "core/UpdateTickSystem.h"
#include "engine/app/PlayScript.h"
#include "engine/scene/Scene.h"
#include "ui/Interface.h"
#include "ui/effects/FloatingTextManager.h"
#include "ui/modals/ModalsManager.h"
#include "ui/screens/ScreensManager.h"

// More steps for PlayScript: "screen WorldCityScreen", "modal LevelStart", "say TEXT", and "slow SECONDS" for screens
// that take that much longer. Where the game itself is not running, as over a single view, they bring what screens and
// modals need.
namespace Zelk {

namespace {

template <class TManager>
TManager& Manager() {
    auto& scene = engine::Scene::Current();
    if (auto* found = scene.FindComponent<TManager>()) return *found;
    static IncrementalContext context;
    context.AddServiceToRegister<ITickSystem>(std::make_shared<UpdateTickSystem>());
    Interface::AddTo(context);
    context.RegisterContext();
    return *scene.FindComponent<TManager>();
}

template <class T>
T Read(const std::string& name) {
    if (auto type = base::Parse<T>(name)) return *type;
    throw base::BadData("there is no '" + name + "'");
}

base::Async<> Linger(double seconds) { co_await base::RealSeconds(seconds); }

[[maybe_unused]] const bool added = [] {
    engine::PlayScript::Add("screen", [](engine::App&, const std::string& name) {
        Manager<ScreensManager>().ShowScreen(Read<ScreenType>(name));
    });
    engine::PlayScript::Add("modal", [](engine::App&, const std::string& name) {
        Manager<ModalsManager>().CreateModalView(Read<ModalsType>(name)).ShowModal();
    });
    engine::PlayScript::Add("slow", [](engine::App&, const std::string& seconds) {
        Manager<ScreensManager>().AddPreparation([seconds] { return Linger(std::atof(seconds.c_str())); });
    });
    engine::PlayScript::Add(
        "say", [](engine::App&, const std::string& text) { Manager<FloatingTextManager>().ShowFloatingText(text); });
    return true;
}();

}  // namespace

}  // namespace Zelk
