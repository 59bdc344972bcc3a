#pragma once

#include "events/core/family/TimedEventManager.h"
#include "events/royale/RoyaleEvent.h"

namespace Zelk {

struct GachaSpinPurchasedEvent;
struct InventoryBoosterSpentEvent;
struct MoreMovesAddedEvent;

// Owns the royales, and tells them what the player spends. RoyaleFlows has their windows.
class RoyaleEventManager : public EventFamily<RoyaleEvent, RoyaleGameEventConfig> {
public:
    // With its uid, when one may have been launched, released, or looked at.
    base::Event<const std::string&> RoyaleChanged;

    void InitializeByContext(IContext& context) override;
    RoyaleEvent* GetRoyaleEvent(std::string_view uid) const { return GetOfferedEvent(uid); }
    void Process(RoyaleEvent& royale);

protected:
    std::shared_ptr<RoyaleEvent> MakeEvent(std::shared_ptr<const RoyaleGameEventConfig> row, RoyaleEvent* former,
                                           RebuildReason reason) override;
    void ReleaseGarbageStates(const ConfigDict<RoyaleGameEventConfig>& table) override;
    void ProcessStates() override;
    void FetchRemoteData() override;  // nothing, but a new instance may begin while the player stands at home

private:
    void OnBoosterSpent(const InventoryBoosterSpentEvent& spent);
    void OnMoreMovesAdded(const MoreMovesAddedEvent& moves);
    void OnGachaSpinPurchased(const GachaSpinPurchasedEvent& spin);
    void RegisterSpent(const std::string& itemId, const std::vector<std::pair<std::string, int64_t>>& price);
};

// In whatever state; null if it has left the tables.
RoyaleEvent* FindRoyale(const IContext& context, std::string_view uid);
// For a countdown, which outlives a rebuild: the seconds of the cooldown, or else of the instance.
std::function<double()> SecondsLeftOfRoyale(IContext& context, const RoyaleEvent& royale);

}  // namespace Zelk
