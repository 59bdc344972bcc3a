#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"

#include <set>
#include <string>
#include <vector>

namespace Zelk {

class MessageDispatcher;
class Preferences;

// Plays slow downloads without a server, for a tool that shows what waits for them. It fetches nothing, so the game
// itself never makes one.
class EditorLocationBundleLoadingSimulator : public base::Object {
public:
    explicit EditorLocationBundleLoadingSimulator(IContext& context);

    // Whether the developer has asked for it on this device.
    static bool EditorSimulationModeEnabled(const Preferences& preferences);

    bool IsBundleLoaded(const std::string& name) const { return _loadedBundles.contains(name); }
    // Ten seconds later each counts as loaded, and BundleBgLoadedEvent says so.
    void DownloadBundleInBackground(const std::vector<std::string>& names);

private:
    base::Async<> Download(std::string name);

    base::Ref<MessageDispatcher> _messages;
    std::set<std::string> _loadedBundles, _bundlesBeingLoadedNow;
};

}  // namespace Zelk
