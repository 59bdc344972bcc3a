/*
 * Registers the flat tables of news, names, leaderboards and gifts, with FB before each name.
 */
#include "config/tables/Social.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Flat, NewsConfig);
CONFIG_TABLE(Flat, DefaultNamesConfig);
CONFIG_TABLE(Flat, SocialConfig);
CONFIG_TABLE(Flat, IceBreakerConfig);
CONFIG_TABLE(Flat, WeeklyLeaderboardConfig);
CONFIG_TABLE(Flat, ButlerGiftConfig);

}  // namespace Zelk
