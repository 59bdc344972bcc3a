#pragma once

#include "base/Enum.h"

namespace Zelk {

// Every full screen, one bit each, and groups of them: HasAny(ScreenType::Levels, type). The names are data.
// clang-format off
ENUM(ScreenType,
     None = 0,
     LoadingScreen = 1,
     WorldCityScreen = 4,
     PassportScreen = 16,
     HelpingHands = 32,
     LevelScreen = 64,
     DebugScreen = 128,
     IAPStore = 512,
     VisitFriendScreen = 2048,
     SideMapLevelScreen = 8192,
     SideMapScreen = 16384,
     MayorScreen = 32768,
     MayorLevelScreen = 65536,
     PopupCityScreen = 131072,
     PopupCityLevelScreen = 262144,
     PopupCityHelpingHands = 524288,
     EpisodeScreen = 1048576,
     EarthScreen = 2097152,
     POIScreen = 4194304,

     SideMap = SideMapLevelScreen | SideMapScreen,
     Mayor = MayorScreen | MayorLevelScreen,
     PopupCity = PopupCityScreen | PopupCityLevelScreen | PopupCityHelpingHands,
     Map = SideMapScreen | MayorScreen | PopupCityScreen | EpisodeScreen,
     AlternateLevelScreen = SideMapLevelScreen | MayorLevelScreen | PopupCityLevelScreen | PopupCityHelpingHands,
     Levels = HelpingHands | LevelScreen | AlternateLevelScreen,
     AlternateMapScreen = SideMap | Mayor | PopupCity,
     FullHudScreen = SideMapScreen | MayorScreen | EpisodeScreen,
     All = -1);
// clang-format on
FLAGS(ScreenType);

}  // namespace Zelk
