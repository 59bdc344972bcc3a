#pragma once

#include "events/core/family/TimedEventManager.h"

namespace Zelk {

// Tells all managers of events of the moments in the game's life, in the order of their slots.
class EventFamilies : public base::Service {
public:
    void Add(TimedEventManager& family) { _families.emplace_back(&family); }
    const std::vector<base::Ref<TimedEventManager>>& All() const { return _families; }

    void Setup();
    void OnApplicationPause(bool paused);
    void FollowClock();

private:
    std::vector<base::Ref<TimedEventManager>> _families;
};

}  // namespace Zelk
