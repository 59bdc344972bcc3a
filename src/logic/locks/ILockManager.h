#pragma once

#include "base/Event.h"
#include "config/tables/LockTypes.h"

namespace Zelk {

struct LockItemConfig;

// A win has just opened that item. Sent once for each row that names the level.
struct LockItemUnlockedEvent {
    std::string Uid;
    Zelk::LockItemType LockItemType;
};

// What the player has not reached yet:  _locks->IsLocked("social", LockItemType::Social)
// The rows of LockItemConfig for one item are alternatives: any one opens it, and an item without rows is open.
class ILockManager {
public:
    using Row = std::shared_ptr<const LockItemConfig>;

    virtual ~ILockManager() = default;

    virtual bool IsLocked(std::string_view uid, LockItemType type) const = 0;
    virtual bool HasLockConfig(std::string_view uid, LockItemType type) const = 0;
    // For the features that are off unless the table names them.
    bool IsConfiguredAndOpen(std::string_view uid, LockItemType type) const {
        return HasLockConfig(uid, type) && !IsLocked(uid, type);
    }
    // For the parts of the map's interface, which need a row of type Other: "hud", "mapscroll", "wondersui" …
    virtual bool IsInterfaceLocked(std::string_view uid) const = 0;
    bool IsLevelMarkerUILocked() const { return IsInterfaceLocked("markersui"); }
    bool IsMapHudLocked() const { return IsInterfaceLocked("hud"); }

    // The row that explains the lock; null if none is unsatisfied.
    virtual Row GetLockReasonFor(std::string_view uid, LockItemType type) const = 0;
    // In the player's language; empty without a reason. The short form for a level is only the level's name.
    virtual std::string LockedReasonText(std::string_view uid, LockItemType type, LockReasonTextType form) const = 0;
    // Where the level lies that is the reason.
    virtual std::string GetLocationUidOfLockingCondition(std::string_view uid, LockItemType type) const = 0;

    // The item's first row of that kind, satisfied or not; null if it has none.
    virtual Row GetLockingConditionByType(std::string_view uid, LockItemType type,
                                          LockConditionType condition) const = 0;
    // The level that opens the item, passed or not; empty if there is none.
    std::string GetLockingLevel(std::string_view uid, LockItemType type) const;

    // What a row's condition is about; empty if it has no argument.
    static const std::string& GetFirstArg(const LockItemConfig& row);
    // The item that a row is about. Two words before it keep rows apart: "booster_match3level_shovel".
    static std::string_view CleanUid(std::string_view rowUid);

    base::Event<> OnConfigUpdated;  // another table of locks is in use
};

}  // namespace Zelk
