/*
 * Answers whether an item is locked, and why, from the rows of LockItemConfig. BuildIndex groups
 * the rows by item type and uid and pairs each with a condition from the registry, and the queries
 * read that index through LocksOf instead of walking the table. The rows of one item are
 * alternatives: one satisfied condition opens it. An update that carries LockItemConfig rebuilds
 * the index before OnConfigUpdated fires, so those who listen to it can already ask about the new
 * rows.
 */
#include "logic/locks/LockManager.h"

#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "core/context/Services.h"
#include "core/formats/EnumText.h"
#include "core/log/BDebug.h"

namespace Zelk {

SERVICE(LockManager, ILockManager);

const std::string& ILockManager::GetFirstArg(const LockItemConfig& row) {
    static const std::string none;
    return row.Args.empty() ? none : row.Args[0];
}

std::string_view ILockManager::CleanUid(std::string_view rowUid) {
    // Each pass drops the text through the next underscore, so "a_b_louvre_gate" becomes
    // "louvre_gate". Without an underscore, find gives npos, and npos + 1 wraps to 0, so that pass
    // removes nothing: "a_b" becomes "b".
    for (int word = 0; word < 2; word++) rowUid.remove_prefix(rowUid.find('_') + 1);
    return rowUid;
}

std::string ILockManager::GetLockingLevel(std::string_view uid, LockItemType type) const {
    const Row row = GetLockingConditionByType(uid, type, LockConditionType::Match3Level);
    return row ? GetFirstArg(*row) : "";
}

void LockManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        if (update.Has<LockItemConfig>()) BuildIndex();
    });
    BuildIndex();
}

void LockManager::BuildIndex() {
    const auto rows = _config->Get<LockItemConfig>();
    // Returns before the clear, so an empty table leaves the former index standing and tells no
    // listener.
    if (rows.empty()) return base::LogError("Missing LockConfig!");
    _itemsByUid.clear();
    for (const auto& [rowUid, row] : rows) {
        const auto type = TryParseToEnum<LockItemType>(row->ItemType);
        const std::string item(CleanUid(rowUid));
        // A row left out here locks nothing: an item with no other row reads as open.
        if (type == LockItemType::None || item.empty()) continue;
        // A condition that this build does not know waits for a level.
        const LockCondition* condition = base::Registry<LockCondition>::Find(row->ConditionType);
        if (!condition) condition = base::Registry<LockCondition>::Find("Match3Level");
        _itemsByUid[type][item].push_back(
            {row, TryParseToEnum<LockConditionType>(row->ConditionType, true), condition});
    }
    OnConfigUpdated();
}

// The span points into the index and is good only until the next BuildIndex. Both lookups use
// Find, so asking about an unknown item adds no entry.
std::span<const LockManager::Lock> LockManager::LocksOf(std::string_view uid, LockItemType type) const {
    const auto* items = _itemsByUid.Find(type);
    const auto* locks = items ? items->Find(uid) : nullptr;
    return locks ? *locks : std::span<const Lock>();
}

bool LockManager::HasLockConfig(std::string_view uid, LockItemType type) const { return !LocksOf(uid, type).empty(); }

bool LockManager::IsLocked(std::string_view uid, LockItemType type) const {
    const auto locks = LocksOf(uid, type);
    // An item without rows is open, which none_of alone would get wrong, as it is true for an
    // empty list.
    return !locks.empty() && std::ranges::none_of(locks, [this](const Lock& lock) { return IsSatisfied(lock); });
}

bool LockManager::IsInterfaceLocked(std::string_view uid) const {
    // This only logs; an item without an entry still reads as open below.
    if (!HasLockConfig(uid, LockItemType::Other)) {
        BDebug::LogError(LogCat::Config, "{} lock item config entry is missing", uid);
    }
    return IsLocked(uid, LockItemType::Other);
}

const LockManager::Lock* LockManager::FindReason(std::string_view uid, LockItemType type) const {
    const Lock* reason = nullptr;
    for (const Lock& lock : LocksOf(uid, type)) {
        // Among the unmet rows the lowest rank wins, and the earlier row on a tie. Satisfied rows
        // are passed over without opening the item here, so a reason may come back even where
        // IsLocked says false.
        if ((!reason || lock.rank < reason->rank) && !IsSatisfied(lock)) reason = &lock;
    }
    return reason;
}

ILockManager::Row LockManager::GetLockReasonFor(std::string_view uid, LockItemType type) const {
    const Lock* reason = FindReason(uid, type);
    return reason ? reason->row : nullptr;
}

std::string LockManager::LockedReasonText(std::string_view uid, LockItemType type, LockReasonTextType form) const {
    const Lock* reason = FindReason(uid, type);
    if (!reason || !reason->condition->reason) return "";
    // An unknown ConditionType takes the text of Match3Level, just as BuildIndex gives it that
    // condition.
    const auto condition = base::Parse<LockConditionType>(reason->row->ConditionType);
    std::string templateId = "LOCKTYPE_" + base::ToText(condition.value_or(LockConditionType::Match3Level));
    if (form != LockReasonTextType::Long) templateId += "_" + base::ToText(form);
    // The parameter is unsigned char because toupper is undefined for negative values other than
    // EOF.
    std::ranges::transform(templateId, templateId.begin(), [](unsigned char sign) { return std::toupper(sign); });
    return reason->condition->reason(*_context, *reason->row, templateId);
}

std::string LockManager::GetLocationUidOfLockingCondition(std::string_view uid, LockItemType type) const {
    const Lock* reason = FindReason(uid, type);
    if (!reason) return "";
    // Only a level leads to a place: the first argument of its row is the uid of a level, whose
    // own row names the location.
    if (reason->rank != LockConditionType::Match3Level) {
        base::LogError("Location defining is not specified for lock condition type: {}", base::NameOf(reason->rank));
        return "";
    }
    const auto level = _config->Get<ProgressionLevelConfig>(GetFirstArg(*reason->row));
    return level ? level->LocationUid : "";
}

ILockManager::Row LockManager::GetLockingConditionByType(std::string_view uid, LockItemType type,
                                                         LockConditionType condition) const {
    const auto locks = LocksOf(uid, type);
    // Takes the first row of that rank, whether its condition is met or not.
    const auto found = std::ranges::find(locks, condition, &Lock::rank);
    return found == locks.end() ? nullptr : found->row;
}

}  // namespace Zelk
