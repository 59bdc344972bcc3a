#pragma once

#include "core/context/IContext.h"
#include "meta/sights/POIContent.h"
#include "meta/sights/POIEntityType.h"

namespace Zelk {

struct PoiEntityUnlockedEvent {
    std::string EntityUid;
};

// A point of interest: a sight, a person, a dish or a story. Its state lies in the player's record, which it asks
// each time.
class POIEntity {
public:
    POIEntity(std::shared_ptr<const POIEntityConfig> config, POIContentRows contents, IContext& context);
    // What an earlier run has met follows its lock: open and visited, or neither.
    void Setup();

    const std::string& Uid() const;
    const std::string& LocationUid() const;
    POIEntityType Type() const { return _type; }
    bool IsPerson() const { return _type == POIEntityType::People; }
    std::string Name() const;
    std::string SubName() const;
    std::string LocalizedType() const { return Localized(ToLocalizationKey(_type)); }
    std::string LocalizedTypeExplanation() const { return Localized(ToExplanationLocalizationKey(_type)); }
    std::string IconName() const;
    bool IsOffline() const { return Uid().ends_with("_offline"); }  // needs no network
    bool IsIsolated() const;                                        // stands on no city's page
    bool IsConnectedToLocation() const;

    const POIContentRows& ContentCollection() const { return _contentCollection; }
    std::vector<POIContent> AllContentInstances() const;
    std::vector<std::string> AllContentUids() const;

    bool IsLockedByLockManager() const;
    POIEntityLockState LockState() const;
    std::string GetLockReasonText() const;
    bool IsUnlocked() const;
    bool IsVisited() const;
    void Unlock();  // throws BadCall while its lock holds
    void Visit();

private:
    std::string Localized(const std::string& textId) const;

    std::shared_ptr<const POIEntityConfig> _sourceConfig;
    POIContentRows _contentCollection;
    POIEntityType _type;
    base::Ref<IContext> _context;
};

// A city as the sights show it.
struct POILocation {
    std::string Uid, Name;
    std::string Citation = {}, Author = {};
    std::vector<std::shared_ptr<POIEntity>> AllEntities = {};

    std::vector<std::string> AllUnlockedContentUids() const;
};

}  // namespace Zelk
