#pragma once

#include "base/Event.h"

namespace Zelk {

struct LivesData {
    int Count = 1;
    bool Hidden = false;                 // nothing is shown
    bool IsIgnoreCap = false;            // may go a little beyond the maximum
    std::string Category, Family, Item;  // for analytics
    std::string OverridenTransactionTag;
};

// Playing a level costs a life when it is lost. Missing lives come back one after the other, also while the game is
// closed. Lives are the wallet's currency "life".
class ILivesManager {
public:
    virtual ~ILivesManager() = default;

    virtual int NumberOfLives() const = 0;
    virtual int MaxLives() const = 0;
    static constexpr int MaxLivesExtraCap = 10;
    int MaxLivesWithCap() const { return MaxLives() + MaxLivesExtraCap; }  // what gifts may fill up to
    bool HasMaxLives() const { return NumberOfLives() >= MaxLives(); }
    virtual bool IsInfiniteLivesActive() const = 0;
    bool CanPlayLevel() const { return NumberOfLives() > 0 || IsInfiniteLivesActive(); }

    // In seconds; 0 when there is nothing to wait for.
    virtual int64_t TimeTillLifeRefill() const = 0;
    virtual int64_t TimeTillAllLivesRefill() const = 0;
    virtual int64_t TimeTillInfiniteLivesEnd() const = 0;

    virtual void AddLife(const LivesData& livesData) = 0;
    virtual void SpendLife(bool hidden) = 0;

    // Levels lost in a row.
    virtual int LossStreak() const = 0;
    bool HasNonZeroLossStreak() const { return LossStreak() > 0; }
    virtual void AddLossToStreak() = 0;
    virtual void ResetLossStreak() = 0;
    bool CanShowBoosterOffer() const { return false; }  // no streak is long enough for one

    // A purchase that raises the maximum for good, and fills up.
    virtual bool LifeLifterApplied() const = 0;
    virtual void ApplyLifeLifter() = 0;

    // With whether the change is hidden.
    base::Event<bool> LifeCountChangeEvent;
    base::Event<bool> LifeRefillScheduledEvent;
    base::Event<bool> LivesFullyRefilledEvent;
};

}  // namespace Zelk
