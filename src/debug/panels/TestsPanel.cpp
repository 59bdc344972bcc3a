/*
 * Builds a panel of checks that a tester starts by hand: a run over the config tables, a timed
 * build of the tile sheet, a steady filling of memory, a log of the loaded assets and a restart.
 * The first three write their outcome into one shared string, which the top row reads back, so the
 * latest writer wins. That string, the flag and the textures live in an object that the panel
 * keeps, and the button callbacks hold references to it.
 */
#include "base/Clock.h"
#include "core/device/IRestartable.h"
#include "debug/panels/DebugPanelController.h"
#include "debug/validator/ConfigTester.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Kinds.h"
#include "engine/audio/AudioClip.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Template.h"

#include <fmt/format.h>

namespace Zelk {

namespace {

template <class T>
void AddLoaded(std::string& lines) {
    engine::AssetKind& kind = engine::AssetKindOf<T>();
    for (const std::string& name : engine::Assets::Names<T>()) {
        if (engine::FindAsset(kind, name)->state != engine::AssetSlot::State::Loaded) continue;
        lines += fmt::format("\n{} : {}", name, kind.name);
    }
}

void DumpLoadedAssets() {
    std::string lines;
    AddLoaded<engine::Template>(lines);
    AddLoaded<engine::Sprite>(lines);
    AddLoaded<engine::AudioClip>(lines);
    base::LogInfo("These assets are loaded:{}", lines);
}

struct Tests : base::Object {
    base::Async<> TestConfigs(IContext& context) {
        // Raised before the tables are tested and lowered after the await; the button reads it, so
        // that a second press during a run starts nothing.
        isTesting = true;
        result = "0%";
        auto testing = ConfigTester::Test(context, ConfigTester::TestType::Asynchronous,
                                          {this, [this](float share, const std::string& table) {
                                               // The share runs from 0 to 1, so 0.42 at a table
                                               // named Map reads "42% Map".
                                               result = fmt::format("{:.0f}% {}", share * 100, table);
                                           }});
        const bool success = co_await testing;
        isTesting = false;
        result = fmt::format("Test success:{}", success ? "True" : "False");
        base::LogInfo("{}", result);
    }

    // The whole sheet of tiles, as it is made when a level needs it.
    void TestM3Resources() {
        const double begun = base::Clock::Stopwatch();
        // Loading, instantiating and destroying all happen inside the measured span. The stopwatch
        // counts seconds, so a difference of 0.25 is shown as 250 ms.
        engine::Assets::LoadAtOnce<engine::Template>("TileSheet")->Instantiate().DestroyNow();
        result = fmt::format("TilesResources: {:.0f} ms", (base::Clock::Stopwatch() - begun) * 1000);
    }

    // Four megabytes a frame, until the panel is closed.
    base::Async<> OverflowMemory() {
        constexpr int side = 1024;
        for (;; co_await base::NextFrame()) {
            // The list owns the textures and nothing here takes one out, so the memory stays in
            // use as long as this object lives.
            textures.push_back(std::make_unique<engine::Texture>(side, side));
            result = fmt::format("{} textures", textures.size());
        }
    }

    std::string result;
    bool isTesting = false;
    std::vector<std::unique_ptr<engine::Texture>> textures;
};

void ShowTestsPanel(DebugPanelController& panel) {
    IContext& context = panel.Services();
    auto& tests = panel.Keep<Tests>();
    panel.Row().Value([&tests] { return tests.result; });
    panel.Row()
        .Button("Tables",
                [&context, &tests] {
                    if (!tests.isTesting) tests.TestConfigs(context);
                })
        .Button("Tiles", [&tests] { tests.TestM3Resources(); })
        .Button("Fill the memory", [&tests] {
            // The loop adds its first texture before its first wait, so a list that is not empty
            // means that it was already started.
            if (tests.textures.empty()) tests.OverflowMemory();
        });
    panel.Row().Button("List loaded assets", DumpLoadedAssets).Button("Restart without them", [&context] {
        engine::Assets::FreeUnused();
        context.Resolve<IRestartable>()->Restart();
    });
}

}  // namespace

DEBUG_PANEL("tests", ShowTestsPanel);

}  // namespace Zelk
