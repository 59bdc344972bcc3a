#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

struct FailedToLoadLocationBecauseOfNoConnection {
    std::string LocationUid;
};

// Leads into a city only when all of it is on the device.
namespace SafeMapOpener {

// Makes it the player's location, as far as it has levels; "special" is where he is. True at once if it is there. Else
// he watches it come, and it is true if he then goes on. Without a connection he is told so.
base::Async<bool> Prepare(IContext& context, std::string locationUid);
// Changes to that map, which then offers no level by itself.
void Show(IContext& context, ScreenType map, std::string source = "SafeMapOpener");

// Both.
base::Async<> OpenScreen(IContext& context, std::string locationUid, ScreenType map = ScreenType::EpisodeScreen);

}  // namespace SafeMapOpener

}  // namespace Zelk
