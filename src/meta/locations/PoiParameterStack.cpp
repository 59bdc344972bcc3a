/*
 * Hands parameters from one screen to the next, last in, first out.
 */
#include "meta/locations/PoiParameterStack.h"

#include "core/context/Services.h"

namespace Zelk {

SERVICE(PoiParameterStack);

void PoiParameterStack::PushTransition(std::optional<POIScreenParameter> parameter) {
    // An empty parameter is stored too, so each push has its pop. The event follows once the entry
    // is in place.
    _transitions.push_back(parameter);
    if (parameter && !parameter->PoiEntityUid.empty()) EntityPushed(parameter->PoiEntityUid);
}

std::optional<POIScreenParameter> PoiParameterStack::PopParameter() {
    if (_transitions.empty()) return std::nullopt;
    auto parameter = std::move(_transitions.back());
    _transitions.pop_back();
    return parameter;
}

}  // namespace Zelk
