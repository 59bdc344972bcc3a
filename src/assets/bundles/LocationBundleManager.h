#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"

#include <deque>
#include <string>

namespace Zelk {

class AssetBundleManager;
class MessageDispatcher;

struct LocationLoadStarted {  // it is in line
    std::string LocationUid;
};
struct LocationLoadEnded {
    std::string LocationUid;
};
struct LocationLoadFailed {
    std::string LocationUid;
};

// Fetches places, which are cities and scenes, one after the other. The bundles of a place are all whose names begin
// with "downloadable/<uid>/".
class LocationBundleManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    static std::vector<std::string> GetBundleNamesListFor(const std::string& locationUid);
    // Never true for a city without bundles, unless it is one of the two that come with the game.
    bool AreLocationBundlesLoaded(const std::string& locationUid) const;
    bool AreCurrentLocationBundlesLoaded(std::string& currentLocationUid) const;
    // It has bundles, and not all of them are here.
    bool NeedsDownload(const std::string& locationUid) const;
    float GetLocationLoadingProgress(const std::string& locationUid) const;

    void TryLoadSingleLocationBundles(const std::string& locationUid);
    bool IsLocationBeingLoaded(const std::string& locationUid) const;

private:
    static base::Async<> WorkThroughQueue(base::Object& owner, LocationBundleManager* manager);

    base::Ref<IContext> _context;
    base::Ref<AssetBundleManager> _bundles;
    base::Ref<MessageDispatcher> _messages;
    std::deque<std::string> _queue;  // the first is being fetched
    base::Async<> _working;
};

}  // namespace Zelk
