#pragma once

#include "core/context/IContext.h"
#include "hud/social/ISocialManager.h"

namespace Zelk {

// Whom a player without hearts could ask. Without a team, its window lets him find one.
inline bool HasTeam(const IContext& context) {
    const auto social = context.Find<ISocialManager>();
    return social && social->CurrentTeam();
}
inline const char* AskTeamTextId(const IContext& context) {
    return HasTeam(context) ? "NO_LIVES_ASK" : "NO_LIVES_FIND_TEAM";
}

}  // namespace Zelk
