#pragma once

#include "ui/views/ScreenType.h"

namespace Zelk {

struct ScreenTypeConstants {
    static constexpr ScreenType PrimaryMap = ScreenType::EpisodeScreen;  // where the player is at home
};

}  // namespace Zelk
