/*
 * Turns a name into a colour from the view's table; a miss is logged but does not stop the caller.
 */
#include "ui/animators/GenericColorPalette.h"

#include "base/Log.h"

namespace Zelk {

DESCRIBE(GenericColorPalette, BASE(engine::Component), FIELD(Colors));

engine::Color GenericColorPalette::GetColor(const std::string& name) const {
    if (const auto* color = Colors.Find(name)) return *color;
    base::LogError("Color {} not found", name);
    return engine::White;
}

}  // namespace Zelk
