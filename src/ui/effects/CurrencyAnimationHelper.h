#pragma once

#include "base/OrderedMap.h"
#include "engine/scene/Camera.h"

namespace Zelk {

// What whoever shows gains has to know about currencies and where they come from. On the layer of the flights.
class CurrencyAnimationHelper : public engine::Component {
public:
    DESCRIBED;

    // Whether a gain of that origin flies to its counter.
    static bool ShouldUseNewSystem(std::string_view transactionTag);
    // Of several gains at once the highest flies first.
    float GetAnimSortOrder(const std::string& currencyUid) const;
    // Seconds for which the screen stays dim for that currency, beyond its flight.
    static float GetAdditionalScrimTime(std::string_view currencyUid);

    // Where on the screen something is; the middle for nothing. What is on no canvas needs its camera.
    static engine::Vec3 ConvertFromPositionTransformToVector(const engine::SceneObject* fromPosition,
                                                             const engine::Camera* camera);

private:
    base::OrderedMap<std::string, float> _sortingPriorities;
};

}  // namespace Zelk
