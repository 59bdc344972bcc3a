#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"

namespace Zelk {

// Knows whether a physical prize waits to be dealt with, and opens its window. The prizes themselves lie in the
// inventory, and the address in the profile.
class RewardsContactDataManager : public base::Service, public IContextInitializable {
public:
    static constexpr const char *TShirt = "tshirt", *Hat = "hat", *Portrait = "portrait";

    void InitializeByContext(IContext& context) override { _context = &context; }

    bool HasMissingContactData() const;  // for a portrait
    bool HasNotClaimedSpecialReward() const { return Has(TShirt) || Has(Hat); }
    bool ShouldHudBeShown() const;
    // Of several a portrait comes first, then a hat.
    std::string NextPrize() const;

private:
    bool Has(const char* item) const;

    base::Ref<IContext> _context;
};

}  // namespace Zelk
