#pragma once

#include "base/Hold.h"

namespace Zelk {

// Nothing behind a closed curtain needs drawing. A view marks what may go dark then with "CanvasCulling": {} or
// "CameraCulling": {}, beside its canvas or camera.
struct CullingManager {
    // Switches off those that are on, and exactly those on again when the hold lets go.
    static base::Hold Start();
};

}  // namespace Zelk
