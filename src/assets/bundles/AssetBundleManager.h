#pragma once

#include "assets/IBundleDownloader.h"
#include "assets/bundles/RemoteLoadHandler.h"
#include "base/OrderedMap.h"

namespace Zelk {

class MessageDispatcher;
class Preferences;

// One of the two comes for each bundle of a background download, in the frame after its end.
struct BundleBgLoadedEvent {
    std::string BundleName;
};
struct BundleBgFailedEvent {
    std::string BundleName;
};

// Fetches the bundles that do not come with the game, each once however many ask for it.
class AssetBundleManager : public base::Service, public IBundleDownloader {
public:
    using Names = std::vector<std::string>;
    static constexpr const char* BackgroundDownloadBundlesListKey = "Background_Download";
    static constexpr int UsualRetries = 2;

    explicit AssetBundleManager(IContext& game);
    ~AssetBundleManager() override;

    // Done when they and all they depend on are installed, and tells its progress. A download that is under way is
    // joined, and hurried if need be. Failures are logged here, so it need not be awaited.
    base::Async<> Load(const Names& names, LoadPriority priority, int retries = UsualRetries);
    // The same at the lowest priority, and what is unfinished goes on in the next run of the game.
    base::Async<> DownloadBundleInBackground(Names names, int retries) override;
    void CheckRemainingBundleNeedToBeDownloaded();
    void SerializeBackgroundDownloadList();
    // Gives up all downloads. Those of the background stay in its list.
    void Restart();

    bool IsBackgroundLoading() const { return !_backgroundDownloadBundles.empty(); }
    // With all that it depends on. An unknown name is logged.
    bool IsBundleLoadedAnywhere(const std::string& name) const;
    float GetBundleLoadingProgress(const std::string& name) const;
    float GetLoadingProgress(const Names& names) const;  // their mean; 1 only when all are there

private:
    base::Async<> Fetch(const std::string& name, LoadPriority priority, int retries);
    void OnBackgroundEnd(const std::string& name, bool hasArrived);

    base::Ref<IContext> _game;
    base::Ref<Preferences> _preferences;
    base::Ref<MessageDispatcher> _messages;
    PriorityLoader _priorityLoader;
    base::OrderedMap<std::string, std::unique_ptr<RemoteLoadHandler>> _handlers;
    Names _backgroundDownloadBundles;
    bool _isGivingUp = false;
};

}  // namespace Zelk
