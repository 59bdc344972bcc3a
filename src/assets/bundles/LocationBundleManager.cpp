/*
 * Downloads the bundles of one place after another and tells listeners when a place is queued,
 * finished or failed. TryLoadSingleLocationBundles puts a place in the queue and starts
 * WorkThroughQueue if it is not running, and that coroutine empties the queue through
 * AssetBundleManager. The questions about a place keep no state of their own: they filter the
 * engine's bundle names anew each time.
 */
#include "assets/bundles/LocationBundleManager.h"

#include "assets/bundles/AssetBundleManager.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/assets/Bundles.h"
#include "player/IPlayerManager.h"

#include <algorithm>

namespace Zelk {

SERVICE(LocationBundleManager);

static constexpr std::string_view locationsIncludedInBuild[] = {"airport", "paris"};

void LocationBundleManager::InitializeByContext(IContext& context) {
    _context = &context;
    _bundles = context.Resolve<AssetBundleManager>();
    _messages = context.Resolve<MessageDispatcher>();
}

std::vector<std::string> LocationBundleManager::GetBundleNamesListFor(const std::string& locationUid) {
    // The closing slash matters: without it "paris" would also match the bundles of a place called
    // "paris2".
    const std::string prefix = "downloadable/" + locationUid + "/";
    auto names = engine::Bundles::Names();
    std::erase_if(names, [&](const std::string& name) { return !name.starts_with(prefix); });
    return names;
}

bool LocationBundleManager::AreLocationBundlesLoaded(const std::string& locationUid) const {
    if (std::ranges::count(locationsIncludedInBuild, locationUid)) return true;
    // NeedsDownload is false for a place without bundles, so the list has to be tested for
    // emptiness as well, or such a place would count as loaded.
    return !GetBundleNamesListFor(locationUid).empty() && !NeedsDownload(locationUid);
}

bool LocationBundleManager::AreCurrentLocationBundlesLoaded(std::string& currentLocationUid) const {
    currentLocationUid = _context->Resolve<IPlayerManager>()->CurrentLocationUid();
    return AreLocationBundlesLoaded(currentLocationUid);
}

bool LocationBundleManager::NeedsDownload(const std::string& locationUid) const {
    return !std::ranges::all_of(GetBundleNamesListFor(locationUid),
                                [this](const std::string& name) { return _bundles->IsBundleLoadedAnywhere(name); });
}

float LocationBundleManager::GetLocationLoadingProgress(const std::string& locationUid) const {
    const auto names = GetBundleNamesListFor(locationUid);
    if (names.empty()) BDebug::LogError(LogCat::General, "Not bundles found for {}", locationUid);
    return _bundles->GetLoadingProgress(names);
}

bool LocationBundleManager::IsLocationBeingLoaded(const std::string& locationUid) const {
    return std::ranges::count(_queue, locationUid) > 0;
}

void LocationBundleManager::TryLoadSingleLocationBundles(const std::string& locationUid) {
    // A uid that is empty or only blanks is ignored, and so is one already in the queue, which
    // therefore gets no second LocationLoadStarted.
    if (locationUid.find_first_not_of(" \t") == locationUid.npos || IsLocationBeingLoaded(locationUid)) return;
    if (GetBundleNamesListFor(locationUid).empty())
        BDebug::LogError(LogCat::General, "LocationBundleManager: No bundles for {} to load.", locationUid);
    // This also ends the call for a place without bundles, after the error above.
    if (!NeedsDownload(locationUid)) return;
    _queue.push_back(locationUid);
    _messages->TriggerEventNextFrame(LocationLoadStarted{locationUid});
    // A worker that is still running, even in its last pause, finds the new entry when it tests
    // the queue again. So no two workers run at once.
    if (_working.IsDone()) _working = WorkThroughQueue(*this, this);
}

base::Async<> LocationBundleManager::WorkThroughQueue(base::Object&, LocationBundleManager* manager) {
    constexpr double pauseBetweenLocations = 1;
    while (!manager->_queue.empty()) {
        // A copy, because the events below need the uid after pop_front has destroyed the entry.
        const std::string uid = manager->_queue.front();
        const auto download =
            manager->_bundles->DownloadBundleInBackground(GetBundleNamesListFor(uid), AssetBundleManager::UsualRetries);
        while (!download.IsDone()) co_await base::NextFrame();
        // The entry stays in front during the download so that IsLocationBeingLoaded is true for
        // it. It leaves before the event goes out, so a listener to LocationLoadFailed can queue
        // the place again.
        manager->_queue.pop_front();
        if (download.Succeeded()) {
            manager->_messages->TriggerEventNextFrame(LocationLoadEnded{uid});
        } else {
            manager->_messages->TriggerEventNextFrame(LocationLoadFailed{uid});
        }
        co_await base::Seconds(pauseBetweenLocations);
    }
}

}  // namespace Zelk
