/*
 * Keeps the view and sounds of the player's place in one pack for each kind of screen. TryReload
 * picks the pack for the coming screen and loads it only if it holds another place;
 * GetGenericAsset then hands out the loaded views, while GetSprite looks its sprites up by name.
 * Until Init has set the context, TryReload does nothing.
 */
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"
#include "level/ICityAssetsProvider.h"
#include "player/IEpisodes.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "ui/audio/AudioContextSettings.h"
#include "ui/audio/AudioProxy.h"
#include "ui/images/ImageContentCacheSystem.h"
#include "ui/screens/ISpecializedResourceManager.h"
#include "ui/screens/ScreensManager.h"

namespace Zelk {

// Loads what a screen needs of the player's place, which is a scene or a city: the view "places/<uid>_<key>", and the
// lists of sounds "<uid>/<name>" if the place has any of its own.
class CityResourceManager : public base::Service, public ICityAssetsProvider, public ISpecializedResourceManager {
public:
    // May be called again with a new context. The manager is registered with the screens only the
    // first time, while the context is replaced each time.
    void Init(IContext& playerContext) {
        if (!_context) playerContext.Resolve<ScreensManager>()->AddResourceManager(this);
        _context = &playerContext;
    }

    base::Async<> TryReload(std::string screenName, ScreenType screen) override;
    bool IsRequired() const override { return true; }
    engine::Asset<engine::Template> GetGenericAsset(const std::string& key) override;
    engine::Asset<engine::Sprite> GetSprite(const std::string& key) override;

private:
    // The first two fields are fixed by the members below, and the rest changes with each load. An
    // empty viewKey means that the pack has sounds but no view.
    struct Pack {
        std::string viewKey;
        std::vector<std::string> audioContextNames;

        // Empty until a load has gone through completely.
        std::string loadedPlace = {};
        engine::Asset<engine::Template> view = {};
        std::vector<engine::Asset<AudioContextSettings>> audioContexts = {};
    };
    Pack* PackOf(ScreenType screen);
    std::string Place() const;
    base::Async<> Load(Pack* pack, std::string place);
    void ForgetPicturesOfOtherLocation();

    base::Ref<IContext> _context;
    Pack _scene{"scene", {"CityMusicContextSettings", "CityVoiceoverContextSettings"}};
    Pack _popupCity{"", {"CityMusicContextSettings", "CityVoiceoverContextSettings"}};
    Pack _level{"LevelBackgroundPrefab", {"Match3MusicContextSettings"}};
    std::string _lastLocationUid;
};
SERVICE(CityResourceManager, ICityAssetsProvider);

static void JoinCityResources(IContext& context) { context.Resolve<CityResourceManager>()->Init(context); }
GAME_HOOK(PlayerServicesMade, Resources, JoinCityResources);

// Gives null for a screen that needs nothing of the place, and TryReload then loads nothing.
CityResourceManager::Pack* CityResourceManager::PackOf(ScreenType screen) {
    if (screen == ScreenType::EpisodeScreen) return &_scene;
    if (screen == ScreenType::PopupCityScreen) return &_popupCity;
    return HasAny(ScreenType::Levels, screen) ? &_level : nullptr;
}

// A city's uid is itself the place. The main progression has no resources under its own name, so
// the scene to load stands in for it.
std::string CityResourceManager::Place() const {
    const std::string location = _context->Resolve<IPlayerManager>()->CurrentLocationUid();
    if (location != LocationConstants::MainProgression) return location;
    return _context->Resolve<IEpisodicScenesManager>()->SceneToLoad();
}

base::Async<> CityResourceManager::TryReload(std::string, ScreenType screen) {
    if (!_context || screen == ScreenType::LoadingScreen) co_return;
    ForgetPicturesOfOtherLocation();
    Pack* pack = PackOf(screen);
    // The episode screen shows a scene even while the player's location is a city, so its pack
    // doesn't go by Place.
    const std::string place = pack == &_scene ? _context->Resolve<IEpisodicScenesManager>()->SceneToLoad() : Place();
    if (pack && pack->loadedPlace != place) co_await Load(pack, place);
}

base::Async<> CityResourceManager::Load(Pack* pack, std::string place) {
    // The exchanged list lives until the loop ends, so each context leaves AudioProxy while its
    // asset is still held.
    for (const auto& sounds : std::exchange(pack->audioContexts, {})) AudioProxy::RemoveContext(*sounds);
    pack->view = nullptr;
    pack->loadedPlace.clear();  // also if the load fails, or the former place would never be loaded again

    if (!pack->viewKey.empty()) {
        const std::string name = "places/" + place + "_" + pack->viewKey;
        pack->view = co_await engine::Assets::Load<engine::Template>(name);
        // A missing view stops the load, and loadedPlace stays empty, so the next TryReload tries
        // again. Missing sounds are merely passed over below.
        if (!pack->view) throw base::NotFound("Resource " + name + " not found");
    }
    for (const std::string& name : pack->audioContextNames) {
        const auto sounds = co_await engine::Assets::Load<AudioContextSettings>(place + "/" + name);
        // Stored as it is registered, so that the next Load can remove exactly the contexts added
        // here.
        if (sounds) AudioProxy::AddContext(*pack->audioContexts.emplace_back(sounds));
    }
    pack->loadedPlace = place;
}

// The pictures that were fetched for one city's sights are of no use in the next.
void CityResourceManager::ForgetPicturesOfOtherLocation() {
    const std::string location = _context->Resolve<IPlayerManager>()->CurrentLocationUid();
    // The first call has no former location and only remembers the present one. Going from one
    // city to the same keeps the cache, and going to another clears it.
    const std::string former = std::exchange(_lastLocationUid, location);
    if (!former.empty() && former != location) _context->Resolve<ImageContentCacheSystem>()->CleanPersistantCache();
}

// Searches by the view's key alone, whatever screen is showing. The popup city's pack is left out,
// as its key is empty and it never loads a view.
engine::Asset<engine::Template> CityResourceManager::GetGenericAsset(const std::string& key) {
    for (const Pack* pack : {&_scene, &_level}) {
        if (pack->viewKey == key && pack->view) return pack->view;
    }
    BDebug::LogError(LogCat::Resources, "Episode resource {} is not found for location {}", key, Place());
    return nullptr;
}

engine::Asset<engine::Sprite> CityResourceManager::GetSprite(const std::string& key) {
    // Sprites carry no "places/" in front: key "map" in place "rome" is looked up as "rome_map".
    const std::string name = Place() + "_" + key;
    if (engine::Assets::Has<engine::Sprite>(name)) return engine::Asset<engine::Sprite>(name);
    BDebug::LogError(LogCat::Resources, "Sprite {} is not found for location {}", key, Place());
    return nullptr;
}

}  // namespace Zelk
