#pragma once

namespace Zelk::BrainCloudConstants {

// Stands at a save and at a sign-in whose device has done nothing since a save that the server knows: the hash of that
// one's GameData. If the stored save is a newer one, the device takes it.
inline constexpr const char* UntouchedSaveHeader = "x-untouched-save";

}  // namespace Zelk::BrainCloudConstants
