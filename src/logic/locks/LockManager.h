/*
 * Declares the index behind ILockManager: item type, then item uid, then the locks of that item.
 * InitializeByContext has to run before any query, since it sets the context, the config and the
 * index. Private lookups return pointers and spans into the index, which a rebuild invalidates,
 * while the public methods hand out rows, text or flags.
 */
#pragma once

#include "config/IConfig.h"
#include "logic/locks/ILockManager.h"
#include "logic/locks/LockCondition.h"

#include <span>

namespace Zelk {

// Keeps the rows of the table by their items, since every button and marker of a map asks at each refresh.
class LockManager : public base::Service, public ILockManager, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    bool IsLocked(std::string_view uid, LockItemType type) const override;
    bool HasLockConfig(std::string_view uid, LockItemType type) const override;
    bool IsInterfaceLocked(std::string_view uid) const override;
    Row GetLockReasonFor(std::string_view uid, LockItemType type) const override;
    std::string LockedReasonText(std::string_view uid, LockItemType type, LockReasonTextType form) const override;
    std::string GetLocationUidOfLockingCondition(std::string_view uid, LockItemType type) const override;
    Row GetLockingConditionByType(std::string_view uid, LockItemType type, LockConditionType condition) const override;

private:
    // A row with its condition looked up ahead, so a query need not search the registry.
    struct Lock {
        Row row;
        // Also the order in which FindReason prefers reasons, lowest first.
        LockConditionType rank;
        const LockCondition* condition;
    };

    void BuildIndex();
    std::span<const Lock> LocksOf(std::string_view uid, LockItemType type) const;
    const Lock* FindReason(std::string_view uid, LockItemType type) const;
    bool IsSatisfied(const Lock& lock) const { return lock.condition->isSatisfied(*_context, *lock.row); }

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::OrderedMap<LockItemType, base::OrderedMap<std::string, std::vector<Lock>>> _itemsByUid;
};

}  // namespace Zelk
