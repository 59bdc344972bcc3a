/*
 * Declares the badge tree as registry entries, from which GameNotificationManager builds the nodes
 * in its constructor. A name that appears as a parent becomes a sum, even if it has no entry of
 * its own.
 */
#include "hud/badges/GameNotificationManager.h"

namespace Zelk {

BADGE("BadgeQuest", "PassportNotifier");
BADGE("OthersQuest");  // on the passport's pages of cities, which no button opens
BADGE("CityExplored");

BADGE("TeamsWorld", "TeamsLeaderboardsNotifier");
BADGE("TeamsCountry", "TeamsLeaderboardsNotifier");
BADGE("PlayersWorld", "PlayerLeaderboardsNotifier");
BADGE("PlayersCountry", "PlayerLeaderboardsNotifier");
BADGE("PlayersWeekly", "WeeklyLeaderboardsNotifier");
BADGE("TeamsLeaderboardsNotifier", "AllLeaderboardsNotifier");
BADGE("PlayerLeaderboardsNotifier", "AllLeaderboardsNotifier");
BADGE("WeeklyLeaderboardsNotifier", "AllLeaderboardsNotifier");

// Here CoinsStore is a sum with no parent. TipJar at 1 therefore gives 1 in both Store and
// CoinsStore, and HudMenu gets it once, through Store.
BADGE("TipJar", "Store", "CoinsStore");
BADGE("DailyTrivia", "Store", "FeaturedStore");
BADGE("Basket", "Store", "FeaturedStore");

// What the menu has a line for.
BADGE("HelpDeskNotifier", "HudMenu");
BADGE("SelfieNotifier", "HudMenu");
BADGE("VizoNotifier", "HudMenu");
BADGE("SettingsNotifier", "HudMenu");
BADGE("Store", "HudMenu");

BADGE("MapScreenNotifier");
BADGE("InstagramNotifier");
BADGE("FacebookNotifier");
BADGE("CollectionNotifier");
BADGE("StoryNotifier");
BADGE("ScenesNotifier", "ZereruvorevNotifier");
BADGE("FurryPals");
BADGE("Chat");

}  // namespace Zelk
