#pragma once

#include <array>

namespace Zelk {

namespace M3Constants {

inline constexpr int DefaultBombRadius = 2;
inline constexpr int ExtendedBombRadius = 4;
inline constexpr int TeleportationsAllowedInOneTurn = 8;
inline constexpr int MinMatchLength = 3;
inline constexpr int LoopDetectorValue = 1000;
inline constexpr int BusyTime = 1;

// The order in which a flower pot and a bush cover the cells around them, which are walked column by column.
inline constexpr std::array FlowerPotSpreadPositions{0, 1, 2, 3, 4, 5, 6, 7, 8};
inline constexpr std::array BushSpreadPositions{8, 6, 5, 11, 12, 3, 0, 15, 14, 1, 2, 13, 9, 7, 4, 10};

}  // namespace M3Constants

// When a board is taken for almost empty and cleared.
namespace Match3AssistSettings {

inline constexpr int AlmostEmptyRemoveAllTilesCooldownMax = 10;
inline constexpr float AlmostEmptyRemoveAllTilesLeft = 0.1f;
inline constexpr int AlmostEmptyMinimalStartingTilesCount = 30;

}  // namespace Match3AssistSettings

}  // namespace Zelk
