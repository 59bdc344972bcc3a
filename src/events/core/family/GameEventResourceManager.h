#pragma once

#include "core/context/IContext.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Kinds.h"
#include "events/core/GameEventSettings.h"
#include "ui/screens/ISpecializedResourceManager.h"
#include "ui/themes/GameEventReplaceableGo.h"

namespace Zelk {

class GameEventResourcePack;
class TimedEventManager;

// Keeps the pictures and views of each event in memory while it runs. With its uid, less the digits, as ID:
//
//     bundles   downloadable/events/ID/…             content/bundles/FEATURE.json; local ones too
//     sprites   ID_KEY, in the atlas ID_spriteatlas  content/art/ID_spriteatlas/ID_KEY.svg
//     views     events/ID_KEY                        content/views/events/ID_KEY.json
//     settings  events/ID_KEY                        content/settings/events/ID_KEY.json
//
// An event that lacks bundle or atlas is never offered.
class GameEventResourceManager : public base::Service,
                                 public IContextInitializable,
                                 public ISpecializedResourceManager,
                                 public IEventDecorations {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    // Also from any other atlas that has ID_KEY. One that is nowhere is logged, and empty.
    engine::Asset<engine::Sprite> GetSprite(const std::string& eventUid, const std::string& key) const;
    engine::Asset<engine::Sprite> FindSprite(const std::string& eventUid, const std::string& key) const;  // silently
    // A view (engine::Template) or any record of settings; empty if the event has none, or is not loaded.
    template <class T>
    engine::Asset<T> GetGenericAsset(const std::string& eventUid, const std::string& key) const {
        const std::string name = NameOfGenericAsset(eventUid, key);
        return !name.empty() && engine::Assets::Has<T>(name) ? engine::Asset<T>(name) : nullptr;
    }
    engine::Asset<GameEventSettings> GetSettings(const std::string& eventUid) const;
    engine::Asset<engine::Template> GetDecoration(const std::string& eventUid, const std::string& name) override;

    bool AreEventBundlesLoadedFor(const std::string& eventUid) const;
    bool AllAssetsAvailable(const std::string& eventUid) const;

    // --- For the managers of events ---
    void SetupEvents(TimedEventManager& family);
    void Forget(const TimedEventManager& family);
    void LoadWhatIsNeeded();

    // Before a map is shown: lets go of what no event needs, and waits for the rest, but not for a download.
    base::Async<> TryReload(std::string screenName, ScreenType screen) override;
    bool IsRequired() const override { return false; }

private:
    GameEventResourcePack* FindPack(const std::string& eventUid) const;
    std::string NameOfGenericAsset(const std::string& eventUid, const std::string& key) const;

    base::Ref<IContext> _context;
    base::OrderedMap<std::string, std::shared_ptr<GameEventResourcePack>> _packs;
    bool _isKnownToScreens = false;
};

}  // namespace Zelk
