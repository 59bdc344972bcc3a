#pragma once

#include "base/OrderedMap.h"
#include "config/IConfig.h"
#include "meta/city/CitySight.h"
#include "meta/locations/PoiParameterStack.h"
#include "meta/sights/POIEntity.h"

namespace Zelk {

struct LockItemUnlockedEvent;

// Hands out the points of interest. Each is built when it is first asked for, and anew after its tables have changed.
class POIManager : public base::Service, public ICitySights, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;
    void SetupPlayerState() { _entitiesDict.clear(); }  // for each new player

    std::shared_ptr<POIEntity> GetEntity(const std::string& entityUid) const;  // null if there is none
    // One without a row of its own has no quote.
    POILocation GetLocation(const std::string& locationUid) const;

    bool IsPOIScreenMetaEnabled() const override;
    // The badge on the way to the sights: how many wins have unlocked since the player last went to see any.
    void ShowNewSights() const;
    void ForgetNewSights() const;
    bool AreAdsActive() const;  // whether a feed may show banners; none has any yet
    bool WasVisited(const std::string& entityUid) const override;
    void ShowSight(const std::string& entityUid) override { ShowScreen(POIScreenParameter{.PoiEntityUid = entityUid}); }
    void ShowGallery(const std::string& entityUid) {
        ShowScreen(POIScreenParameter{.LocationUid = "", .PoiEntityUid = entityUid, .AsGallery = true});
    }
    // Without a request it opens on the globe.
    void ShowScreen(std::optional<POIScreenParameter> request = {});

private:
    void OnUnlocked(const LockItemUnlockedEvent& unlocked);
    POIContentRows BuildRows(const POIEntityConfig& entity) const;

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    mutable base::OrderedMap<std::string, std::shared_ptr<POIEntity>> _entitiesDict;
};

}  // namespace Zelk
