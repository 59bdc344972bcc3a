#pragma once

#include "base/Async.h"
#include "engine/assets/Kinds.h"
#include "engine/scene/Template.h"

namespace Zelk {

class TimedEvent;
class TimedEventManager;

// The atlas and the views of all events whose uids differ only by digits.
class GameEventResourcePack : public base::Object {
public:
    GameEventResourcePack(std::string eventResourceId, TimedEventManager& family);

    bool BelongsTo(const TimedEventManager& family) const { return _family == &family; }
    bool ShouldKeepResourceLoaded() const;
    bool AreBundlesLoaded() const;  // never for an event without bundles
    bool AllAssetsLoaded() const;

    // Fetches and loads what is lacking. A load that is under way is shared.
    base::Async<> TryReload();
    void DisposeAll();

private:
    base::Async<> Load();
    std::vector<std::shared_ptr<TimedEvent>> Events() const;
    std::string LocationUid() const;

    std::string _id;
    base::Ref<TimedEventManager> _family;
    std::vector<std::string> _bundles;
    engine::Asset<engine::Atlas> _atlas;  // set last
    std::vector<engine::Asset<engine::Template>> _views;
    base::Async<> _loading;
};

}  // namespace Zelk
