/*
 * Turns the build's own ZELK_LOG and ZELK_DEBUG into a value.
 */
#include "core/device/BuildFlags.h"

namespace Zelk {

BuildFlags BuildFlags::OfThisBuild() { return {.ZelkLog = ZELK_LOG, .ZelkDebug = ZELK_DEBUG}; }

}  // namespace Zelk
