/*
 * Pretends to download bundles: a name waits in one set for a fixed time, then moves to the loaded
 * set and is announced by an event.
 */
#include "debug/device/EditorLocationBundleLoadingSimulator.h"

#include "assets/bundles/AssetBundleManager.h"
#include "core/device/Preferences.h"
#include "core/messages/MessageDispatcher.h"

namespace Zelk {

using BundleSimulator = EditorLocationBundleLoadingSimulator;

static constexpr const char* bundleSimulatorKey = "ENABLE_CITY_BUNDLE_SIMULATOR";
static constexpr double simulatedDownloadSeconds = 10;

BundleSimulator::EditorLocationBundleLoadingSimulator(IContext& context)
    : _messages(context.Resolve<MessageDispatcher>()) {}

bool BundleSimulator::EditorSimulationModeEnabled(const Preferences& preferences) {
    return preferences.GetInt(bundleSimulatorKey) == 1;
}

void BundleSimulator::DownloadBundleInBackground(const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        // The insert fails for a name already under way, so asking twice starts one wait and sends
        // one event.
        if (!IsBundleLoaded(name) && _bundlesBeingLoadedNow.insert(name).second) Download(name);
    }
}

// Takes the name by value, because the coroutine outlives the caller's list.
base::Async<> BundleSimulator::Download(std::string name) {
    co_await base::Seconds(simulatedDownloadSeconds);
    _bundlesBeingLoadedNow.erase(name);
    _loadedBundles.insert(name);
    // Sent after both sets are updated, so a listener finds the bundle loaded.
    _messages->TriggerEventNextFrame(BundleBgLoadedEvent{name});
}

}  // namespace Zelk
