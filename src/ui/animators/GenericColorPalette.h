#pragma once

#include "base/OrderedMap.h"
#include "engine/Math.h"
#include "engine/scene/Component.h"

namespace Zelk {

// Colours that a view gives its code to choose from: "GenericColorPalette": {"Colors": {"Go": "leaf-line"}}
class GenericColorPalette : public engine::Component {
public:
    DESCRIBED;
    base::OrderedMap<std::string, engine::Color> Colors;

    engine::Color GetColor(const std::string& name) const;  // an unknown one is logged, and white
};

}  // namespace Zelk
