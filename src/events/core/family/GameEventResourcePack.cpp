/*
 * Loads, shares and frees the atlas, views and bundles of the events that have one resource id.
 * TryReload starts Load when nothing is loaded or under way, and hands the same coroutine to
 * whoever asks meanwhile. Load goes from bundles to views to atlas and sets _atlas at its end, so
 * a set atlas stands for a finished pack in the other methods. The events themselves are looked up
 * in the family at each question, because a rebuild replaces their objects.
 */
#include "events/core/family/GameEventResourcePack.h"

#include "assets/bundles/AssetBundleManager.h"
#include "assets/bundles/LocationBundleManager.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundles.h"
#include "engine/assets/ReadView.h"
#include "events/core/family/TimedEventManager.h"

namespace Zelk {

GameEventResourcePack::GameEventResourcePack(std::string eventResourceId, TimedEventManager& family)
    : _id(std::move(eventResourceId)), _family(&family), _bundles(engine::Bundles::Names()) {
    // The closing slash keeps out ids that merely begin alike: for "race", a bundle under
    // downloadable/events/racers/ does not match.
    const std::string folder = "downloadable/events/" + _id + "/";
    std::erase_if(_bundles, [&](const std::string& name) { return !name.starts_with(folder); });
}

std::vector<std::shared_ptr<TimedEvent>> GameEventResourcePack::Events() const {
    // With no family there is no event and so no city, and AllAssetsLoaded answers before it would
    // reach for _family.
    if (!_family) return {};
    auto events = _family->TimedEvents();
    std::erase_if(events, [this](const auto& event) { return event->EventResourceId() != _id; });
    return events;
}

bool GameEventResourcePack::ShouldKeepResourceLoaded() const {
    return std::ranges::any_of(Events(), &TimedEvent::ShouldKeepResourceLoaded);
}

std::string GameEventResourcePack::LocationUid() const {
    for (const auto& event : Events()) {
        // The first launched event that names a city decides for the whole pack.
        if (event->IsLaunched() && !event->RequiredLocationUid().empty()) return event->RequiredLocationUid();
    }
    return {};
}

bool GameEventResourcePack::AreBundlesLoaded() const {
    const auto isThere = [](const std::string& name) { return engine::Bundles::Lacking(name).empty(); };
    // all_of is true for an empty list, hence the separate test.
    return !_bundles.empty() && std::ranges::all_of(_bundles, isThere);
}

bool GameEventResourcePack::AllAssetsLoaded() const {
    if (!_atlas) return false;
    const std::string city = LocationUid();
    return city.empty() || !_family->Context().Resolve<LocationBundleManager>()->NeedsDownload(city);
}

base::Async<> GameEventResourcePack::TryReload() {
    if (const std::string city = LocationUid(); !city.empty() && Connectivity::Reachable) {
        const auto locations = _family->Context().Resolve<LocationBundleManager>();
        // This download is not awaited: the coroutine returned below covers the pack alone, and
        // AllAssetsLoaded stays false until the city is there.
        if (locations->NeedsDownload(city)) locations->TryLoadSingleLocationBundles(city);
    }
    // Offline, a load makes sense only if it can skip the download.
    const bool canLoad = !_bundles.empty() && (Connectivity::Reachable || AreBundlesLoaded());
    if (!_atlas && _loading.IsDone() && canLoad) _loading = Load();
    return _loading;
}

base::Async<> GameEventResourcePack::Load() {
    try {
        if (!AreBundlesLoaded()) {
            auto download = _family->Context().Resolve<AssetBundleManager>()->Load(_bundles, LoadPriority::High);
            co_await download;
        }
        // These loads are only started here and run beside that of the atlas; they are awaited
        // together further down.
        std::vector<base::Async<engine::Asset<engine::Template>>> views;
        for (const std::string& name : engine::Assets::Names<engine::Template>()) {
            if (!name.starts_with("events/" + _id + "_")) continue;
            // Its icon is seen at once. The pictures of the others come when a window shows them.
            views.push_back(name.ends_with("_hud_icon") ? engine::Assets::Load<engine::Template>(name)
                                                        : engine::ReadView(name));
        }
        const std::string atlasName = _id + "_spriteatlas";
        const auto atlas = co_await engine::Assets::Load<engine::Atlas>(atlasName);
        // Caught below like other failures: it is logged, _atlas stays null, and a later TryReload
        // starts afresh.
        if (!atlas) throw base::NotFound("Resource " + atlasName + " not found");
        co_await base::All(views);
        for (const auto& view : views) _views.push_back(view.Get());
        _atlas = atlas;
    } catch (const base::Cancelled&) {
        co_return;
    } catch (const std::exception& error) {
        BDebug::LogError(LogCat::Resources, "Exception in GameEventResourceManager when loading {}: {}", _id,
                         error.what());
        co_return;
    }
    // Reached only after success. The events are asked for now, not before the waits, so objects
    // rebuilt in the meantime get the news.
    for (const auto& event : Events()) _family->ResourcesArrived.Guarded(*event);
}

void GameEventResourcePack::DisposeAll() {
    // Stopped first, or a load under way could set _atlas again after it was cleared.
    _loading.Stop();
    if (!std::exchange(_atlas, nullptr)) return;
    _views.clear();
    for (const std::string& bundle : _bundles) engine::Bundles::Unload(bundle);
    BDebug::LogWarning(LogCat::Resources, "Game Event Resources: Atlas is disposed for {}", _id);
}

}  // namespace Zelk
