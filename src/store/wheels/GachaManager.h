#pragma once

#include "core/context/IContext.h"
#include "store/wheels/Prize.h"

namespace Zelk {

class IConfig;
struct IapPurchasedEvent;
namespace PBGame {
struct PBGacha;
struct PBGiftCard;
}  // namespace PBGame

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

    // The next spin needs no wait and starts none. The save keeps that until it is taken.
    void ResetRoll(GachaType type, bool isBought = false);
    bool IsRollBought(GachaType type) const;
    // Records a spin and pays its prize in one save, before the wheel has begun to slow down. Moves are the caller's
    // to give.
    void Roll(GachaType type, const Prize& prize, const PrizeOrigin& origin);

    // --- The spins of the wheel after purchases: each is owed until it is taken or turned down ---
    std::string NextOwedSpin() const;  // the product that has brought it; empty if there is none
    bool IsSpinOwed(const std::string& iapUid) const;
    void OweSpin(const std::string& iapUid);
    void SettleSpin(const std::string& iapUid);

    // --- Gift cards: each waits until it is sent or turned down ---
    std::optional<Prize> NextGiftCard() const;
    void SettleGiftCard(const std::string& productUid);
    // When the player first tried to send it, in seconds: now, if this is that moment.
    std::string NoteSending(const std::string& productUid);

private:
    PBGame::PBGacha& Record() const;
    PBGame::PBGiftCard* GiftCard(const std::string& productUid) const;
    double SecondsToSavedTime(GachaType type) const;
    Prize WithOpenBooster(Prize prize) const;
    void OnPurchased(const IapPurchasedEvent& purchase);
    void ClaimPrize(const Prize& prize, const PrizeOrigin& origin);
    void ReportUnusualTimer(GachaType type, double secondsLeft);

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    bool _hasReportedUnusualTimer = false;
};

}  // namespace Zelk
