#pragma once

#include "base/Event.h"
#include "player/schema/InventoryRecords.h"

namespace Zelk {

// The player's boosters and items, over their part of the save. Amounts that come with a payment or a reward arrive
// through transactions; a level spends what it uses here. No count is ever below 0.
//
// The events come after the change. Whoever hears one may spend in turn, so they can come one inside the other.
class Inventory : public base::Object {
public:
    explicit Inventory(std::shared_ptr<PBGame::PBInventory> record);

    // By its id, as one of InventoryBoosters or else as an item. Amounts may be negative.
    void AddBoosterOrItem(const std::string& id, int64_t amount);
    void AddBoostersAndItems(const base::OrderedMap<std::string, int>& amounts);

    int GetBoosterAmount(std::string_view id) const;
    bool HasBooster(std::string_view id) const { return GetBoosterAmount(id) > 0; }
    base::OrderedMap<std::string, int> GetBoosterCounts(const std::vector<std::string>& ids) const;
    // Returns the new count. More than there are cannot be taken: that changes nothing and returns 0.
    int AddBooster(const std::string& id, int64_t amount);
    void SpendBooster(const std::string& id);

    int GetItemCount(std::string_view id) const;
    bool HasItem(std::string_view id) const { return GetItemCount(id) > 0; }
    void AddItem(const std::string& id, int64_t amount);  // taking too many leaves 0
    void SpendItem(const std::string& id, int64_t amount) { AddItem(id, -amount); }

    // What is placed on the board when the next level starts, in the order in which it was chosen.
    const std::vector<std::string>& EquippedAutoBoosters() const { return _record->EquippedAutoBoosters; }
    bool IsEquippedAutoBooster(std::string_view id) const;
    void EquipAutoBooster(const std::string& id);          // one that the player has
    void EquipInfiniteAutoBooster(const std::string& id);  // one that costs nothing
    void UnequipAutoBooster(std::string_view id);
    void UnequipAllAutoBoosters() { _record->EquippedAutoBoosters.clear(); }
    void SpendEquippedAutoBooster(const std::string& id) { SpendBooster(id); }
    void RestoreEquippedAutoBooster(const std::string& id) { AddBooster(id, 1); }  // the level did not take place

    // When each booster's unlimited period ends; see BoostersManager.
    base::OrderedMap<std::string, int64_t>& InfiniteBoostersTimeStamps() const {
        return _record->InfiniteBoostersTimeStamps;
    }
    // Whether the top bar may show it as something from here.
    static bool IsValid(std::string_view id);

    base::Event<const std::string&> OnEquippedAutoBoosterEvent;
    base::Event<const std::string&, int64_t> OnAddedItemToInventoryEvent;  // with the change, not the new count
    base::Event<const std::string&> OnAddedBoosterToInventoryEvent;
    base::Event<const std::string&> OnBoosterSpentEvent;  // also when there was none left

    std::string SuggestedBoosterUidThisSession;
    std::string BonusBooster;  // a gift for the coming level

private:
    void Equip(const std::string& id);
    std::shared_ptr<PBGame::PBInventory> _record;
};

}  // namespace Zelk
