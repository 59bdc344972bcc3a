/*
 * Downloads asset bundles with what they depend on, and remembers background downloads across
 * starts. Requests pass through Load, which asks Fetch for each lacking bundle, and Fetch keeps
 * one running handler per bundle for all who want it. Background requests also put their names on
 * a list that is mirrored in the preferences. A name leaves the list when its download ends, so
 * what was cut short can be taken up by CheckRemainingBundleNeedToBeDownloaded.
 */
#include "assets/bundles/AssetBundleManager.h"

#include "base/JsonOrNull.h"
#include "core/device/Preferences.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/assets/Bundles.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace Zelk {

namespace {

// What cannot be read is no list.
std::vector<std::string> ReadStoredNames(const std::string& text) {
    const base::Json stored = base::ParseJsonOrNull(text);
    std::vector<std::string> names;
    if (!stored.is_array()) return names;
    for (const base::Json& name : stored) {
        // An entry that is no string is passed over, and the others still count.
        if (name.is_string()) names.push_back(name);
    }
    return names;
}

// Each failed attempt has been logged, so a failure that nobody awaits need not be once more.
base::Async<> AlreadyLogged(base::Async<> download) {
    // Asking for the error marks it as seen. The same download is handed back, so a caller who
    // does await it still learns of the failure.
    download.Then([](const base::Async<>& ended) { ended.Error(); });
    return download;
}

// The co_return is never reached, but it makes this a coroutine, so the exception ends up in the
// returned Async and is not thrown at the caller.
base::Async<> UnknownBundle(std::string name) {
    throw base::NotFound("there is no bundle '" + name + "'");
    co_return;
}

}  // namespace

AssetBundleManager::AssetBundleManager(IContext& game)
    : _game(&game),
      _preferences(game.Resolve<Preferences>()),
      _messages(game.Resolve<MessageDispatcher>()),
      _backgroundDownloadBundles(ReadStoredNames(_preferences->GetString(BackgroundDownloadBundlesListKey))) {}

AssetBundleManager::~AssetBundleManager() { Restart(); }

// Dropping the handlers may end their downloads as failed. The flag makes OnBackgroundEnd ignore
// that, so the names stay listed for another try. The exchange empties the member first, so that
// nothing called meanwhile finds a half-cleared map.
void AssetBundleManager::Restart() {
    _isGivingUp = true;
    std::exchange(_handlers, {}).clear();
    _isGivingUp = false;
}

// A bundle that lacks nothing adds no part, and an unknown one adds a part that has failed, so the
// whole fails with it.
base::Async<> AssetBundleManager::Load(const Names& names, LoadPriority priority, int retries) {
    std::vector<base::Async<>> parts;
    for (const std::string& name : names) {
        if (!engine::Bundles::Find(name)) {
            BDebug::LogError(LogCat::AssetBundle, "[CacheBundleInfoProvider] Can't find bundle info with name {}",
                             name);
            parts.push_back(AlreadyLogged(UnknownBundle(name)));
        }
        auto lacking = engine::Bundles::Lacking(name);
        std::ranges::reverse(lacking);  // what others depend on gets its place first
        for (const auto& bundle : lacking) parts.push_back(Fetch(bundle.name, priority, retries));
    }
    return AlreadyLogged(base::All(parts));
}

base::Async<> AssetBundleManager::Fetch(const std::string& name, LoadPriority priority, int retries) {
    auto& handler = _handlers[name];
    // A running download is joined, not started twice. One that has ended, well or badly, is
    // replaced, which lets a failed bundle be tried again.
    if (handler && !handler->GetHandle().IsDone()) {
        // Only the priority is passed on; the retries stay those of the first request.
        handler->Hurry(priority);
        return handler->GetHandle();
    }
    handler = std::make_unique<RemoteLoadHandler>(*_game, _priorityLoader, name, priority, retries);
    return AlreadyLogged(handler->GetHandle());
}

// The names must be a copy: CheckRemainingBundleNeedToBeDownloaded passes the very list that this
// loop adds to and erases from.
base::Async<> AssetBundleManager::DownloadBundleInBackground(Names names, int retries) {
    if (names.empty())
        BDebug::LogError(LogCat::AssetBundle,
                         "<color=orange>~~~BGD: Null or empty list of bundles passed to BGD</color>");
    std::vector<base::Async<>> parts;
    for (const std::string& name : names) {
        if (name.empty()) {
            BDebug::LogWarning(LogCat::AssetBundle, "<color=orange>~~~BGD: Bundle name is null or empty</color>");
            // An empty name may have come from the stored list and would otherwise return at each
            // start.
            std::erase(_backgroundDownloadBundles, name);
            continue;
        }
        if (std::ranges::count(_backgroundDownloadBundles, name) == 0) _backgroundDownloadBundles.push_back(name);
        const bool isKnown = engine::Bundles::Find(name).has_value();
        if (!isKnown)
            BDebug::LogWarning(LogCat::AssetBundle, "<color=orange>~~~BGD: Bundle info is null for {}</color>", name);
        // Load would log an unknown bundle as an error; here it is a warning. Its failed part
        // still reaches OnBackgroundEnd, which takes the name off the list.
        parts.push_back(isKnown ? Load({name}, LoadPriority::Low, retries) : AlreadyLogged(UnknownBundle(name)));
        parts.back().Then(this, [this, name](const base::Async<>& ended) { OnBackgroundEnd(name, ended.Succeeded()); });
    }
    SerializeBackgroundDownloadList();
    return AlreadyLogged(base::All(parts));
}

void AssetBundleManager::OnBackgroundEnd(const std::string& name, bool hasArrived) {
    // When a bundle was asked for twice, the first end removes the name and the second finds none,
    // so only one event goes out.
    if (_isGivingUp || std::erase(_backgroundDownloadBundles, name) == 0) return;
    if (hasArrived) {
        _messages->TriggerEventNextFrame(BundleBgLoadedEvent{name});
    } else {
        BDebug::LogWarning(LogCat::AssetBundle, "BGD: EXCEPTION FOR {}", name);
        _messages->TriggerEventNextFrame(BundleBgFailedEvent{name});
    }
    // A failure has taken the name off the list as well, so it is not tried again at the next
    // start.
    SerializeBackgroundDownloadList();
}

void AssetBundleManager::CheckRemainingBundleNeedToBeDownloaded() {
    if (IsBackgroundLoading()) DownloadBundleInBackground(_backgroundDownloadBundles, UsualRetries);
}

void AssetBundleManager::SerializeBackgroundDownloadList() {
    const std::string list = IsBackgroundLoading() ? base::Json(_backgroundDownloadBundles).dump() : "";
    // An unchanged list is not written again.
    if (list == _preferences->GetString(BackgroundDownloadBundlesListKey)) return;
    if (list.empty()) {
        _preferences->DeleteKey(BackgroundDownloadBundlesListKey);
    } else {
        _preferences->SetString(BackgroundDownloadBundlesListKey, list);
    }
    _preferences->Save();
}

bool AssetBundleManager::IsBundleLoadedAnywhere(const std::string& name) const {
    if (engine::Bundles::Find(name)) return engine::Bundles::Lacking(name).empty();
    BDebug::LogError(LogCat::General, "LocationBundleManager: bundle info not found for {}", name);
    // An unknown bundle counts as not loaded, so GetBundleLoadingProgress gives 0 for it.
    return false;
}

// Of the bundle and of those of its dependencies that had to be fetched, each counting alike.
float AssetBundleManager::GetBundleLoadingProgress(const std::string& name) const {
    if (IsBundleLoadedAnywhere(name)) return 1;
    const auto bundle = engine::Bundles::Find(name);
    if (!bundle) return 0;
    const auto progressOf = [this](const std::string& part) {
        const auto* handler = _handlers.Find(part);
        if (engine::Bundles::IsPresent(part)) return 1.0f;
        // A handler that has ended without its bundle being present counts as 0, like one that was
        // never started.
        return handler && !(*handler)->GetHandle().IsDone() ? (*handler)->GetHandle().GetProgress() : 0.0f;
    };
    float sum = progressOf(name), count = 1;
    for (const std::string& dependency : bundle->dependencies) {
        // Shipped dependencies stay out of both sum and count; otherwise the progress would start
        // well above 0.
        if (engine::Bundles::IsShipped(dependency)) continue;
        sum += progressOf(dependency);
        count++;
    }
    // With the bundle at 0, one dependency present and another at 0.5, this is 1.5 / 3 = 0.5. The
    // cap keeps 1 for the case in which nothing is lacking any more.
    return std::min(sum / count, 0.99f);
}

float AssetBundleManager::GetLoadingProgress(const Names& names) const {
    float sum = 0;
    for (const std::string& name : names) sum += GetBundleLoadingProgress(name);
    // Bundles count alike whatever their size: 1 and 0.5 give 0.75. An empty list counts as
    // loaded, which also avoids dividing by zero.
    return names.empty() ? 1 : sum / float(names.size());
}

}  // namespace Zelk
