#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "base/Event.h"
#include "core/context/IContext.h"
#include "core/formats/RewardsUtility.h"
#include "player/wallet/Rewards.h"

namespace Zelk {

struct IapPurchasedEvent;
struct RewardViewOverride;

ENUM(VisualType, None, Wood, Blue, Red, Gold, Purple);

// One step of a chain: a free reward, or else a product.
struct EndlessTreasure {
    std::string EndlessTreasureUid;  // of its chain
    std::string Uid;
    int SortOrder = 0, Discount = 0;
    Zelk::VisualType VisualType = Zelk::VisualType::None;  // its chest
    std::optional<RewardDict> Reward;
    std::string StoreItemUid;  // empty for a free one
};

// Chains of offers that are taken strictly in order. A step for money counts as taken whenever its product is paid
// while it is the next one, whoever has sold that.
class EndlessTreasureManager : public base::Service, public IContextInitializable {
public:
    static constexpr int NumberOfTreasuresAtATime = 3;
    using Chain = std::vector<EndlessTreasure>;

    void InitializeByContext(IContext& context) override;

    bool CanBeShown(const std::string& chainUid) const;  // it is known, and has steps left
    bool IsCompleted(const std::string& chainUid) const;
    std::string GetLastClaimed(const std::string& chainUid) const;
    std::optional<EndlessTreasure> GetCurrentEndlessTreasureItem(const std::string& chainUid) const;
    // The next few steps; before them the last one taken, if that is wanted.
    Chain GetWindow(const std::string& chainUid, bool withLastTaken) const;
    void Reset(const std::string& chainUid);
    bool Sells(std::string_view productUid) const;                       // as a step of any chain
    std::function<bool()> WhileNext(const EndlessTreasure& step) const;  // for IapPurchaseParams::IsOffered

    base::Event<> MovedOn;  // by a purchase

    // Pays a free step and moves its chain on. Nothing unless it is the next one.
    Granted TakeFree(const EndlessTreasure& step);
    // The window gives way to each chest and purchase and comes back, until it is closed or the chain is at its end.
    base::Async<> ShowModal(std::string chainUid);

private:
    void BuildChains();
    base::OrderedMap<std::string, std::string>& Progress() const;
    size_t StepsTaken(const Chain& chain) const;
    void OnPurchased(const IapPurchasedEvent& purchase);
    base::Async<> Take(EndlessTreasure step, RewardViewOverride chest);

    base::Ref<IContext> _context;
    base::OrderedMap<std::string, Chain> _endlessTreasures;
    std::string _lastShownChain;
};

}  // namespace Zelk
