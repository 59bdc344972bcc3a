#pragma once

// Sent only so that the player is saved.
namespace Zelk {

struct UnlockedNewSetOfLevels {};
struct TutorialForceSaveEvent {};  // without waiting for further changes

}  // namespace Zelk
