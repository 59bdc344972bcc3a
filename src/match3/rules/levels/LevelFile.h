#pragma once

#include "match3/rules/GoalState.h"
#include "match3/rules/turn/SimulationInputParams.h"

#include <string>
#include <string_view>
#include <vector>

namespace Zelk {

ENUM(LitterSkin, Green, GreenWithPattern, Purple, PurpleWithPattern, Yellow, YellowWithPattern)
ENUM(StickerSkin, Crate, Slate)
ENUM(AnimalSkin, Cat, Dog, Bird, Panda, Pig, Rabbit, Squirrel)
ENUM_OF(int16_t, TileSkins, Default, One, Two, Three, Four)

// One stage of a level as its file has it. Goals and moves come from the level table, spawners from their settings.
struct LevelFile {
    Zelk::Grid Grid;
    FixedList<TileKinds, 8> UsedKinds;
    Zelk::LitterSkin LitterSkin = LitterSkin::Green;
    Zelk::StickerSkin StickerSkin = StickerSkin::Crate;
    Zelk::AnimalSkin AnimalSkin = AnimalSkin::Cat;
    std::vector<TileSkins> TileSkinsMap = std::vector(7, TileSkins::Default);
    std::string AssetHash;  // 32 digits that tell the bytes of one file from those of another
};

namespace LevelBinarySerializer {

// Throws BadData for what cannot be a level.
LevelFile Deserialize(std::string_view bytes);
std::string Serialize(const LevelFile& level);

}  // namespace LevelBinarySerializer

// The form that people draw and read; docs/levels.md explains it. One level with its three stages: a stage that the
// text leaves out is like the one before. Errors name file and line.
std::vector<LevelFile> ReadLevelText(std::string_view text, const std::string& fileName);

struct LevelFault {
    std::string Text;                // one sentence
    GoalType Goal = GoalType::None;  // that it is about
};

// What the rules could not play; nothing for a good level. The goals are those of the level table, and 0 stands for all
// that lies on the board.
std::vector<LevelFault> FindFaults(const LevelFile& level, const base::OrderedMap<GoalType, int>& goals,
                                   std::span<const SpawnerSettings> spawners);

}  // namespace Zelk
