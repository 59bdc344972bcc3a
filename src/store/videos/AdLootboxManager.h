#pragma once

#include "base/Async.h"
#include "config/tables/Levels.h"
#include "core/context/IContext.h"
#include "player/wallet/CurrencyDictionary.h"

namespace Zelk {

// Every few levels it offers a surprise for a video. Its count of levels is not saved.
class AdLootboxManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    bool ShouldShowAnnouncement();
    base::Async<> ShowAnnouncement();
    int GetRemainingNumberOfLevelsToPass() const;  // below 0 when it is overdue

    // The row that a number from 0 to 1 stands for; the first one if none has a weight.
    static size_t RollWithWeight(const std::vector<PBConfig::AdGacha>& rows, float chance);

private:
    std::shared_ptr<const LevelAdsConfig> Settings() const;
    CurrencyDictionary RollReward() const;
    std::string PrizeText(const CurrencyDictionary& prize) const;

    base::Ref<IContext> _context;
    int _passedLevelsCounter = 0;
};

}  // namespace Zelk
