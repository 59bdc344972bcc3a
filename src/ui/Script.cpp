#include "core/context/IncrementalContext.h"
#include "core/time/UpdateTickSystem.h"
#include "engine/app/PlayScript.h"
#include "engine/scene/Scene.h"
#include "ui/Interface.h"
#include "ui/effects/FloatingTextManager.h"
#include "ui/layout/OrientationTracker.h"
#include "ui/modals/GenericModalController.h"
#include "ui/modals/ModalsManager.h"
#include "ui/screens/ScreensManager.h"

// More steps for PlayScript: "screen EarthScreen", "modal LevelStart", "say TEXT", and "slow SECONDS" for screens
// that take that much longer. Where the game itself is not running, as over a single view, they bring what screens and
// modals need. "message TEXT" and "noconnection TEXT" open the generic modals, "turn LandscapeLeft" turns the device,
// and "longtexts" makes all words that are there now half as long again, as some languages do.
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

void Lengthen(engine::SceneObject& object) {
    auto* label = object.GetComponent<engine::Label>();
    const auto isLetter = [](unsigned char sign) { return std::isalpha(sign); };
    if (!label || !std::ranges::any_of(label->text, isLetter)) return;
    std::string more = label->text.substr(0, label->text.size() / 2);
    std::erase_if(more, [](unsigned char sign) { return sign < ' ' || sign > '~' || sign == '<'; });
    label->text += " " + more;
}

void ShowMessage(ModalsType type, GenericMessage message) {
    auto& modal = Manager<ModalsManager>().CreateModalView<GenericModalController>(type);
    modal.SetupMessage(std::move(message));
    modal.ShowModal();
}

[[maybe_unused]] const bool added = [] {
    engine::PlayScript::Add("message", [](engine::App&, const std::string& text) {
        ShowMessage(ModalsType::GenericModal, {.title = "Message", .message = text, .hasClose = true});
    });
    engine::PlayScript::Add("noconnection", [](engine::App&, const std::string& text) {
        ShowMessage(ModalsType::NoConnectionModal, {.message = text});
    });
    engine::PlayScript::Add("turn", [](engine::App&, const std::string& name) {
        OrientationTracker::Sensor = Read<DeviceOrientation>(name);
    });
    engine::PlayScript::Add("longtexts",
                            [](engine::App&, const std::string&) { engine::Scene::Current().Visit(Lengthen); });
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
