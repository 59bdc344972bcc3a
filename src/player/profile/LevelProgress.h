#pragma once

#include <optional>

// The player's list of levels: "level1", "level2", …, passed up to some level and not beyond.
namespace Zelk {

class IConfig;
class Player;

// For a record that comes from the disk or the server. Older games kept the levels by location and knew no stars: such
// a record gets the one list, and a star for each passed level.
void MigratePlayerProgress(Player& player, const IConfig& config);

// Drops what stands twice, names the levels by their places, and closes gaps, so that none costs what lies behind it.
void UpdateMetagameProgression(Player& player);

// How many levels are passed, those that the game no longer has included. Nothing before the first level was seen.
std::optional<int> TryGetPlayerProgress(const Player& player);

}  // namespace Zelk
