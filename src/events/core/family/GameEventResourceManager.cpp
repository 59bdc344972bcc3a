/*
 * Keeps the resource packs of events and hands out their assets. Packs are filed under an id
 * without digits, so events whose uids differ only in digits share one. SetupEvents creates packs
 * for a family and Forget drops them; in between, LoadWhatIsNeeded and TryReload load them, and
 * TryReload also disposes of those no longer needed. The lookups yield null or an empty name while
 * a pack's bundles are not loaded.
 */
#include "events/core/family/GameEventResourceManager.h"

#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/text/TextUtility.h"
#include "events/core/family/GameEventResourcePack.h"
#include "events/core/family/TimedEventManager.h"
#include "ui/screens/ScreensManager.h"

namespace Zelk {

SERVICE(GameEventResourceManager, IEventDecorations);

GameEventResourcePack* GameEventResourceManager::FindPack(const std::string& eventUid) const {
    // The pack is owned by _packs, so the pointer holds only until Forget erases the entry.
    const auto* pack = _packs.Find(RemoveDigits(eventUid));
    return pack ? pack->get() : nullptr;
}

engine::Asset<engine::Sprite> GameEventResourceManager::FindSprite(const std::string& eventUid,
                                                                   const std::string& key) const {
    const std::string name = RemoveDigits(eventUid) + "_" + key;
    const auto* pack = FindPack(eventUid);
    // A sprite that exists but has no pack is returned; only a pack with unloaded bundles holds it
    // back.
    if (!engine::Assets::Has<engine::Sprite>(name) || (pack && !pack->AreBundlesLoaded())) return nullptr;
    return engine::Asset<engine::Sprite>(name);
}

engine::Asset<engine::Sprite> GameEventResourceManager::GetSprite(const std::string& eventUid,
                                                                  const std::string& key) const {
    auto sprite = FindSprite(eventUid, key);
    if (!sprite) {
        BDebug::LogError(LogCat::Resources, "Couldn't find sprite {} for event {},\nIsEventBundleLoaded : {}", key,
                         eventUid, AreEventBundlesLoadedFor(eventUid));
    }
    return sprite;
}

std::string GameEventResourceManager::NameOfGenericAsset(const std::string& eventUid, const std::string& key) const {
    const std::string id = RemoveDigits(eventUid);
    const auto* pack = FindPack(id);
    if (!pack) BDebug::LogError(LogCat::Resources, "Resource pack for event {} not found while asking for {}", id, key);
    // For "race12" and "game_event_settings" this gives "events/race_game_event_settings". An
    // empty string stands for not available.
    return pack && pack->AreBundlesLoaded() ? "events/" + id + "_" + key : "";
}

engine::Asset<GameEventSettings> GameEventResourceManager::GetSettings(const std::string& eventUid) const {
    // An event without a pack is answered with null here, without the error that
    // NameOfGenericAsset logs in that case.
    return FindPack(eventUid) ? GetGenericAsset<GameEventSettings>(eventUid, "game_event_settings") : nullptr;
}

engine::Asset<engine::Template> GameEventResourceManager::GetDecoration(const std::string& eventUid,
                                                                        const std::string& name) {
    return FindPack(eventUid) ? GetGenericAsset<engine::Template>(eventUid, name) : nullptr;
}

bool GameEventResourceManager::AreEventBundlesLoadedFor(const std::string& eventUid) const {
    const auto* pack = FindPack(eventUid);
    return pack && pack->AreBundlesLoaded();
}

bool GameEventResourceManager::AllAssetsAvailable(const std::string& eventUid) const {
    const auto* pack = FindPack(eventUid);
    return pack && pack->AllAssetsLoaded();
}

void GameEventResourceManager::SetupEvents(TimedEventManager& family) {
    // The exchange makes the registration with ScreensManager happen once, with the first family
    // set up.
    if (!std::exchange(_isKnownToScreens, true)) family.Context().Resolve<ScreensManager>()->AddResourceManager(this);
    for (const auto& event : family.TimedEvents()) {
        const std::string& id = event->EventResourceId();
        // The first family to bring an id owns its pack, which decides what Forget removes.
        // FindPack searches by the uid without digits, so the id has to match that form to be
        // found.
        if (event->HasNoResources() || _packs.contains(id)) continue;
        _packs[id] = std::make_shared<GameEventResourcePack>(id, family);
    }
}

void GameEventResourceManager::Forget(const TimedEventManager& family) {
    // The loop runs over a copy, because erasing from _packs while iterating it would invalidate
    // the iteration. The copy also keeps id and pack alive through the erase.
    for (const auto& [id, pack] : decltype(_packs)(_packs)) {
        if (pack->BelongsTo(family)) _packs.erase(id);
    }
}

void GameEventResourceManager::LoadWhatIsNeeded() {
    for (const auto& [id, pack] : _packs) {
        // Starts loads without waiting for them and disposes of nothing.
        if (pack->ShouldKeepResourceLoaded()) pack->TryReload();
    }
}

base::Async<> GameEventResourceManager::TryReload(std::string, ScreenType screen) {
    if (screen != ScreenType::EpisodeScreen && screen != ScreenType::SideMapScreen) co_return;
    std::vector<base::Async<>> loads;
    for (const auto& [id, pack] : _packs) {
        if (!pack->ShouldKeepResourceLoaded()) {
            pack->DisposeAll();
        } else if (auto load = pack->TryReload(); !load.IsDone() && pack->AreBundlesLoaded()) {
            loads.push_back(load);
        }
    }
    // Waiting after the loop lets all loads run side by side, and _packs is not being iterated
    // while the coroutine is suspended.
    if (!loads.empty()) co_await base::All(loads);
}

}  // namespace Zelk
