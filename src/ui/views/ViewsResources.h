#pragma once

#include "base/Text.h"
#include "ui/views/ModalsType.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

// Which view template belongs to a screen or modal. Some share one. Absent for groups of screens; empty for the few
// types that have no view.
struct ViewsResources {
    static base::Text GetPrefabName(ScreenType type);
    static base::Text GetPrefabName(ModalsType type);
};

}  // namespace Zelk
