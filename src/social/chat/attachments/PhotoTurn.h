#pragma once

#include <string_view>

namespace Zelk {

// Phones save photographs as the sensor sees them, and note how they were held. By how many quarters clockwise that
// JPEG must be turned to stand upright; 0 if it does not tell. Mirrored ones are left as they are.
int QuarterTurnsOfPhoto(std::string_view jpeg);

}  // namespace Zelk
