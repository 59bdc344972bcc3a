#pragma once

#include "core/context/IContext.h"

namespace Zelk {

// For a map whose curtain has opened. Without a tune of its own it plays "Main"; who has just lost is not greeted.
void PlayMapMusicAndGreeting(IContext& context, const std::string& musicId);

}  // namespace Zelk
