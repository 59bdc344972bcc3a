/*
 * Builds the interface in a temporary folder and steps it by hand, so that tests can run screens,
 * modals and motions on simulated time. Open writes an index of assets, opens it, registers the
 * services and then fetches the managers from the scene; it has to run before anything else is
 * used. Play, Arrive and Go move time on in steps of a sixtieth of a second. Errors in the log are
 * gathered in a list for the tests to look at. TearDown undoes what is shared by the whole
 * process, so that the next test starts afresh.
 */
#pragma once

#include "base/Clock.h"
#include "base/File.h"
#include "base/Json.h"
#include "config/Config.h"
#include "core/context/IncrementalContext.h"
#include "engine/app/Application.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Touches.h"
#include "support/ExpectedErrors.h"
#include "ui/Interface.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/GenericModalsBlocker.h"
#include "ui/modals/ModalsManager.h"
#include "ui/screens/ScreensController.h"
#include "ui/screens/ScreensManager.h"
#include "ui/views/ViewsResources.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>
#include <unistd.h>

namespace Zelk {

// The game's own canvases and managers without a window, with the real views and motions, and with views of the test's
// own beside them.
class Stage : public testing::Test {
protected:
    using Views = std::vector<std::pair<std::string, std::string>>;

    // A fixture with views of its own can override this and hand them to Open. Open belongs in a
    // test once: a second call would overwrite the listener's number, and TearDown could no longer
    // remove the first one.
    void SetUp() override { Open({}); }
    // The services are released while the scene still exists, and the scene is unloaded before the
    // assets are closed. The listener has to go because it captures this fixture.
    void TearDown() override {
        context.ReleaseContext();
        scene.Unload();
        base::Frame::Reset();
        engine::Assets::Close();
        engine::Application::BackPressed.Clear();
        engine::Touches::SetUiCompatibility(false);
        base::StopListening(listener);
        base::SetLogToConsole(true);
        std::filesystem::remove_all(folder);
    }

    void Open(const Views& views) {
        // Time starts from a fixed moment and no longer follows the real clock, so a run doesn't
        // depend on the speed of the machine.
        base::Clock::Simulate(base::Moment{});
        base::SetLogToConsole(false);
        support::AllowError("there is no sprite");
        support::AllowError("there is no text style");
        listener = base::ListenToLog([this](const base::LogLine& line) {
            // There are no pictures here.
            bool counts = line.level == base::LogLevel::Error && !line.text.starts_with("there is no sprite");
            if (counts) errors.emplace_back(line.text);
        });
        // The process number keeps tests that run side by side out of each other's folders:
        // process 412 works in ui-412.
        folder = std::filesystem::path(testing::TempDir()) / ("ui-" + std::to_string(getpid()));
        base::Json index{{"version", 1}};
        // Only what belongs to the frame of all screens and modals: the rest needs code from elsewhere.
        AddBlankViews(index["view"]);
        // Comes after the blank views and overwrites their entries, so modals/NoConnectionModal,
        // for one, is the real window and not the blank one. The paths start at the working
        // directory, so the tests must run from the one that holds content.
        for (std::string name :
             {"Mascot", "screens/Interface", "modals/ModalFrame", "modals/Locker", "modals/FloatingText",
              "modals/GenericModal", "modals/NoConnectionModal", "modals/GenericInteractableDialogModal"}) {
            index["view"][name]["file"] = std::filesystem::absolute("content/views/" + name + ".json");
        }
        for (auto* views : {"curtains", "widgets", "themes", "OverlayEffects"})
            AddFolder(index["view"], "content/views", views);
        for (std::string name : {"OverlayEffectSettings", "winter_theme_definition", "palettes/Festival"}) {
            index["settings"][name]["file"] = std::filesystem::absolute("content/settings/" + name + ".json");
        }
        AddFolder(index["motion"], "content/motion", "");
        base::WriteFile(folder / "settings/palette.json", base::ReadFile("content/art/palette.json").value());
        index["settings"]["palette"]["file"] = "settings/palette.json";
        index["font"]["text"]["file"] = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
        // Added last and as a whole entry, so a view of the test replaces one of the same name
        // from above.
        for (const auto& [name, text] : views) {
            base::WriteFile(folder / (name + ".json"), text);
            index["view"][name] = {{"file", name + ".json"}};
        }
        // The index is written once it is complete, and only then opened.
        base::WriteJson(folder / "assets.json", index);
        engine::Assets::Open(folder);

        // The config and the interface are announced before the context is registered. The
        // managers can be looked up only afterwards, when they are in the scene.
        context.AddServiceToRegister<IConfig>(config);
        Interface::AddTo(context);
        context.RegisterContext();
        screens = scene.FindComponent<ScreensManager>();
        modals = scene.FindComponent<ModalsManager>();
        blocker = context.Resolve<IGenericModalsBlocker>();
    }

    // For all screens and modals of the game.
    void AddBlankViews(base::Json& index) {
        // All screen types share this one file, and all modal types the next. Each has only a
        // button to leave by, which is enough to test moving between them.
        base::WriteFile(folder / "screen.json", R"({"rect": {"anchors": "stretch"},
            "BlankScreen": {"CloseButton": "@Safe/Back"}, "children": [{"name": "Safe", "rect": {"anchors": "stretch"},
            "children": [{"name": "Back", "template": "widgets/MainButton", "rect": {"anchors": "bottom", "position": [0, 220]}}]}]})");
        base::WriteFile(folder / "modal.json", R"({"template": "modals/ModalFrame",
            "ModalsViewPresenter": {"CloseButton": "@Panel/Close"}, "inside": {"Panel": {"rect": {"size": [900, 860]}}}})");
        for (ScreenType type : base::ValuesOf<ScreenType>())
            index["screens/" + ViewsResources::GetPrefabName(type).Or("")]["file"] = "screen.json";
        for (ModalsType type : base::ValuesOf<ModalsType>())
            index["modals/" + ViewsResources::GetPrefabName(type).Or("")]["file"] = "modal.json";
        // Types without a prefab name end up under the bare prefix, and None under its own name.
        // Neither stands for a view, so they are taken out again.
        for (const char* none : {"screens/", "screens/None", "modals/", "modals/None"}) index.erase(none);
    }

    // Enters each file below the folder under its path from top without the extension:
    // content/views/widgets/MainButton.json becomes widgets/MainButton. An empty folder name takes
    // in everything below top.
    static void AddFolder(base::Json& index, const std::string& top, const std::string& folder) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(top + "/" + folder)) {
            auto name = std::filesystem::relative(file.path(), top).replace_extension().string();
            if (file.is_regular_file()) index[name]["file"] = std::filesystem::absolute(file.path());
        }
    }

    // The loop relies on each step moving the simulated clock. The small amount taken off the end
    // absorbs rounding: one second is 60 steps, and without it a sum that falls just short would
    // cause a 61st.
    void Play(double seconds) {
        for (double end = base::Clock::Time() + seconds - 1e-6; base::Clock::Time() < end;) scene.Step(1 / 60.0);
    }
    // Until no screen is on its way.
    void Arrive() {
        // Gives up after 6000 steps, which are 100 simulated seconds, and returns without an
        // error, so a transition that hangs has to be noticed by the test.
        for (int i = 0; i < 6000 && screens->IsTransitionInProgress(); i++) scene.Step(1 / 60.0);
    }
    void Go(ScreenType type) {
        screens->ShowScreen(type);
        Arrive();
    }
    engine::SceneObject* View(const std::string& path) { return scene.Find("Interface/" + path); }
    // Needs the generic curtain to be in the scene, as the view is used without a check.
    bool IsCurtainUp() { return View("Curtains/Transition_Generic")->GetComponent<TransitionPrefab>()->IsVisible(); }

    engine::Scene scene;
    std::filesystem::path folder;
    std::shared_ptr<Config> config = std::make_shared<Config>();
    IncrementalContext context;
    base::Ref<ScreensManager> screens;
    base::Ref<ModalsManager> modals;
    base::Ref<IGenericModalsBlocker> blocker;
    // Holds the text of each error logged since Open, except those about missing sprites.
    std::vector<std::string> errors;
    int listener = 0;
};

}  // namespace Zelk
