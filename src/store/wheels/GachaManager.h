#pragma once

#include "core/context/IContext.h"
#include "store/wheels/Prize.h"

#include <map>
#include <memory>

namespace Zelk {

class IConfig;

// For analytics, and the tag by which the prize's flight is played.
struct PrizeOrigin {
    std::string family, item, transactionTag;
};

// Both wheels: what lies in their slots, when they are free, what a spin costs, and paying what was drawn.
class GachaManager : public base::Service, public IContextInitializable {
public:
    static constexpr int SlotCount = 8;
    using Price = base::OrderedMap<std::string, int64_t>;

    void InitializeByContext(IContext& context) override;

    // Amounts and random boosters are drawn anew each time. Empty, and logged, if the table cannot fill the wheel.
    PrizeList GetPrizes(GachaType type, int quantity = SlotCount, bool paid = false) const;
    std::string GetPrizeNameLocalizedId(const Prize& prize) const;

    // In seconds; 0 when the spin is free.
    double GetTimeLeftUntilFreeRoll(GachaType type);
    int GetTimeUntilFreeRollForNotification(GachaType type) const;
    int GetFreeRollTimer(GachaType type) const;
    // It falls with the wait. None while the spin is free.
    std::optional<Price> GetRollPrice(GachaType type);

    // The next spin needs no wait and starts none. That lasts until the game ends.
    void ResetRoll(GachaType type, bool isBought = false) { _gachaTypesToReset[type] = isBought; }
    bool IsRollBought(GachaType type) const;
    // Records a spin and pays its prize in one save, before the wheel has begun to slow down. Moves are the caller's
    // to give.
    void Roll(GachaType type, const Prize& prize, const PrizeOrigin& origin);

private:
    double SecondsToSavedTime(GachaType type) const;
    std::string RandomBooster() const;
    void ClaimPrize(const Prize& prize, const PrizeOrigin& origin);
    void ReportUnusualTimer(GachaType type, double secondsLeft);

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    std::map<GachaType, bool> _gachaTypesToReset;  // with whether it was bought
    bool _hasReportedUnusualTimer = false;
};

}  // namespace Zelk
