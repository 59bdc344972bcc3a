/*
 * Keeps the counts of boosters and items in the player's save record and tells listeners about
 * changes. Both kinds are added up by one sum that cannot overflow, but they part ways when too
 * much is taken: a booster count stays as it was, an item count drops to 0. The record is written
 * before an event goes out, so a listener that reads or spends in turn works with the new count.
 * Nothing here asks for a save.
 */
#include "player/Inventory.h"

#include "core/log/BDebug.h"
#include "player/InventoryIds.h"

#include <algorithm>
#include <climits>

namespace Zelk {

namespace {

// Looks up without inserting, so asking for an id the player never had adds no zero entry to the
// save.
int Count(const base::OrderedMap<std::string, int>& counts, std::string_view id) {
    const int* count = counts.Find(id);
    return count ? *count : 0;
}

// Clamping the amount to the int range first keeps the 64-bit addition from overflowing. The
// result is capped at INT_MAX but may be negative, which the callers check: 5 and -8 give -3.
int64_t Sum(int count, int64_t amount) {
    return std::min<int64_t>(count + std::clamp<int64_t>(amount, INT_MIN, INT_MAX), INT_MAX);
}

}  // namespace

Inventory::Inventory(std::shared_ptr<PBGame::PBInventory> record) : _record(std::move(record)) {
    // What was chosen for a level belongs to the run of the game in which it was chosen.
    UnequipAllAutoBoosters();
}

// An empty id is ignored here, while AddBooster and AddItem would book it under the empty key.
void Inventory::AddBoosterOrItem(const std::string& id, int64_t amount) {
    if (id.empty()) return;
    if (InventoryBoosters::IsBooster(id)) {
        AddBooster(id, amount);
    } else {
        AddItem(id, amount);
    }
}

void Inventory::AddBoostersAndItems(const base::OrderedMap<std::string, int>& amounts) {
    for (const auto& [id, amount] : amounts) AddBoosterOrItem(id, amount);
}

int Inventory::GetBoosterAmount(std::string_view id) const { return Count(_record->Boosters, id); }

base::OrderedMap<std::string, int> Inventory::GetBoosterCounts(const std::vector<std::string>& ids) const {
    base::OrderedMap<std::string, int> counts;
    for (const std::string& id : ids) counts[id] = GetBoosterAmount(id);
    return counts;
}

// A returned 0 has two meanings: with 3 left, -3 stores 0 and sends the event, while -4 logs an
// error, leaves the 3 and sends nothing.
int Inventory::AddBooster(const std::string& id, int64_t amount) {
    int64_t count = Sum(GetBoosterAmount(id), amount);
    if (count < 0) {
        BDebug::LogError(LogCat::Player, "Trying to set negative value to boosters count for {}", id);
        return 0;
    }
    _record->Boosters[id] = int(count);
    OnAddedBoosterToInventoryEvent.Guarded(id);
    return int(count);
}

// After a successful spend, listeners hear two events: the one from AddBooster, which goes out for
// decreases too, and then this one.
void Inventory::SpendBooster(const std::string& id) {
    AddBooster(id, -1);
    OnBoosterSpentEvent.Guarded(id);
}

int Inventory::GetItemCount(std::string_view id) const { return Count(_record->PlayerItems, id); }

void Inventory::AddItem(const std::string& id, int64_t amount) {
    int64_t count = Sum(GetItemCount(id), amount);
    if (count < 0) BDebug::LogError(LogCat::Player, "Trying to set negative value to items count for {}", id);
    _record->PlayerItems[id] = int(std::max<int64_t>(count, 0));
    // Carries the amount asked for, not what was booked: with 2 there, -5 leaves 0 and still
    // reports -5.
    OnAddedItemToInventoryEvent.Guarded(id, amount);
}

bool Inventory::IsEquippedAutoBooster(std::string_view id) const {
    const auto& equipped = EquippedAutoBoosters();
    return std::find(equipped.begin(), equipped.end(), id) != equipped.end();
}

// Equipping only lists the id and leaves the count alone; the booster is taken by
// SpendEquippedAutoBooster.
void Inventory::EquipAutoBooster(const std::string& id) {
    if (!HasBooster(id)) {
        BDebug::LogError(LogCat::Player, "Can't equip {} because there is 0 of it in inventory", id);
    } else if (IsEquippedAutoBooster(id)) {
        BDebug::LogError(LogCat::Player, "Can't equip {} because it is already equipped", id);
    } else {
        Equip(id);
    }
}

void Inventory::EquipInfiniteAutoBooster(const std::string& id) {
    if (!IsEquippedAutoBooster(id)) Equip(id);
}

void Inventory::Equip(const std::string& id) {
    _record->EquippedAutoBoosters.push_back(id);
    OnEquippedAutoBoosterEvent.Guarded(id);
}

void Inventory::UnequipAutoBooster(std::string_view id) { std::erase(_record->EquippedAutoBoosters, id); }

bool Inventory::IsValid(std::string_view id) {
    static constexpr std::string_view shown[] = {"linecrush", "horizontal",      "shovel",        "plusone",
                                                 "vertical",  "lightningstrike", "extra_moves_5", "bomb"};
    return InventoryItems::IsInfinite(id) || std::find(std::begin(shown), std::end(shown), id) != std::end(shown);
}

}  // namespace Zelk
