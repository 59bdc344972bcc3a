#pragma once

#include "base/Enum.h"
#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "engine/app/Device.h"

namespace Zelk {

ENUM(DeviceLevel, High = 1, Mid, Low);

// Asks no more of a device than it can give, by the table of grades.
class PerformanceManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _config = context.Resolve<IConfig>(); }

    void AdjustDeviceQualitySettings();

    // The first row whose minimums it has; what is not known of it is no obstacle.
    DeviceLevel Grade(const engine::Device::Hardware& hardware) const;

private:
    base::Ref<IConfig> _config;
};

}  // namespace Zelk
