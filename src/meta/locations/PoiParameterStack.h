#pragma once

#include "base/Event.h"

#include <optional>
#include <string>
#include <vector>

namespace Zelk {

struct POIScreenParameter {
    std::string LocationUid, PoiEntityUid;
    bool HideEntityText = false;
    bool AsGallery = false;  // for developers: the sight's posts side by side, visited or not
};

// What the next screen of sights is to show: pushed before the change of screens, popped after it.
class PoiParameterStack : public base::Service {
public:
    // With the sight's uid, so that its likes can be fetched behind the curtain.
    base::Event<const std::string&> EntityPushed;

    void PushTransition(std::optional<POIScreenParameter> parameter);
    std::optional<POIScreenParameter> PopParameter();

private:
    std::vector<std::optional<POIScreenParameter>> _transitions;
};

}  // namespace Zelk
