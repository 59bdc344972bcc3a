/*
 * Maps a league to the sprite names and text ids that stand for it, and steps from one league to
 * its neighbour. The name functions go through ByLeague, so a new set of names needs just one more
 * call with three values.
 */
#pragma once

#include "hud/competition/League.h"

#include <string>

// The pictures and texts of a league. The pictures are keys for CompetitionArt.
namespace Zelk {

// Fire and Golden are tested by name, and whatever else comes in gets the silver value.
inline const char* ByLeague(League league, const char* silver, const char* golden, const char* fire) {
    return league == League::Fire ? fire : league == League::Golden ? golden : silver;
}

inline const char* ToBoxSpriteName(League league) { return ByLeague(league, "box_silver", "box_gold", "box_fire"); }
inline const char* ToBadgeSpriteName(League league) {
    return ByLeague(league, "SilverBadge", "GoldBadge", "FireBadge");
}
inline const char* ToHeaderSpriteName(League league) {
    return ByLeague(league, "SilverHeader", "GoldHeader", "FireHeader");
}
inline const char* ToHudIconName(League league) { return ByLeague(league, "SilverHud", "GoldHud", "FireHud"); }
inline const char* ToSpriteName(League league) {
    return ByLeague(league, "Silver_League_Icon", "Golden_League_Icon", "Fire_League_Icon");
}
// Joined at run time, hence a string by value where the others return literals.
inline std::string ToMultiplierSpriteName(League league) { return std::string("Multiplier_") + ToSpriteName(league); }

inline const char* ToNameLoc(League league) {
    return ByLeague(league, "SILVER_LEAGUE_LOC", "GOLDEN_LEAGUE_LOC", "FIRE_LEAGUE_LOC");
}
inline const char* ToShortNameLoc(League league) {
    return ByLeague(league, "SILVER_LEAGUE_SHORT_LOC", "GOLDEN_LEAGUE_SHORT_LOC", "FIRE_LEAGUE_SHORT_LOC");
}

// The steps stop at the ends: after Fire comes Fire again, and before Silver comes Silver.
inline League GetNextLeague(League league) { return league == League::Silver ? League::Golden : League::Fire; }
inline League GetPreviousLeague(League league) { return league == League::Fire ? League::Golden : League::Silver; }

}  // namespace Zelk
