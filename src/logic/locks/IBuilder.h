#pragma once

#include <string_view>

namespace Zelk {

// Answered by the wonders, for locks of the kind Placeable and for "builder" in expressions.
class IBuilder {
public:
    virtual ~IBuilder() = default;
    // Whether there is such a wonder, and it is restored.
    virtual bool HasBuilding(std::string_view buildingUid) const = 0;
};

}  // namespace Zelk
