#pragma once

#include "base/Event.h"

#include <string>
#include <vector>

namespace Zelk {

// Boosters that are placed on the board when a level starts, and the times in which some of them cost nothing.
class IBoosterManager {
public:
    virtual ~IBoosterManager() = default;

    // Also for the rest of a level that was started while it was.
    virtual bool IsInfiniteBoosterActive(const std::string& booster) = 0;
    virtual int64_t GetTimeLeft(std::string_view booster) const = 0;  // in seconds
    virtual int64_t GetMinutesLeft(std::string_view item) const = 0;  // by the item that grants it: "bomb_inf"
    // Prolongs it. Taking minutes away is for developers.
    virtual void SetInfiniteBoosterTimePeriod(const std::string& booster, int minutes, bool allowNegative = false) = 0;
    virtual void EquipInfiniteBooster(const std::string& booster) = 0;  // if it is active

    virtual bool StartedLevelWithBoosters(const std::vector<std::string>& boosters) = 0;  // one of them is active
    virtual void SpendEquippedAutoBoosters(const std::string& booster) = 0;               // if it costs something
    virtual void RestoreEquippedAutoBooster(const std::string& booster) = 0;  // the level did not take place
    virtual void OnLevelEndCleanup() = 0;

    bool GameStarted = false;  // a level runs that was started with an active one
    base::Event<const std::string&> InfiniteBoosterStateChangeEvent;  // its time has ended, or runs again
};

// Sent when the time of a booster is over, after the manager has dealt with it.
struct InfiniteBoosterPeriodEndEvent {
    std::string booster;
};

// What the inventory tells, on the message bus.
struct InventoryBoosterUpdatedEvent {
    std::string booster;
};
struct InventoryBoosterSpentEvent {
    std::string booster;
};

}  // namespace Zelk
