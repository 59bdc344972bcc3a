#pragma once

#include "services/ads/Ads.h"

namespace Zelk {

// For the debug panel: placements that show nothing, go through the notices of a film, and tell the servers that it
// was watched. They never report a reward themselves.
class FakeAdsService : public IAdsService {
public:
    explicit FakeAdsService(IContext& context) : _context(&context) {}

    std::unique_ptr<IAdsPlacement> CreatePlacement(const AdsPlacementParams& params) override;
    bool IsReady() const override { return true; }

private:
    base::Ref<IContext> _context;
};

}  // namespace Zelk
