#pragma once

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "base/Registry.h"
#include "hud/badges/Notifiers.h"

namespace Zelk {

// The badges that stand on the game's common buttons. Each is the node of that name.
// clang-format off
ENUM(NotifierType,
     MapScreenNotifier, POINotifier, AllLeaderboardsNotifier, TeamsLeaderboardsNotifier, PlayerLeaderboardsNotifier,
     WeeklyLeaderboardsNotifier, HudMenu, Store, FeaturedStore, CoinsStore, InstagramNotifier, FacebookNotifier,
     HelpDeskNotifier, PassportNotifier, SelfieNotifier, VizoNotifier, SettingsNotifier, CollectionNotifier,
     ZereruvorevNotifier, StoryNotifier, ScenesNotifier);
// clang-format on

// A node of the tree of badges, and the sums that it counts in. One that others count in is a sum, any other a leaf:
//
//     BADGE("TipJar", "Store", "CoinsStore");
//     _badges->Leaf("TipJar").SetNotifier(1);
//
// BadgeTree.cpp has those that are known.
struct BadgeNode {
    std::vector<std::string> countsIn;
};
#define BADGE(name, ...) REGISTER(::Zelk::BadgeNode, name, ::Zelk::BadgeNode{{__VA_ARGS__}})

// Keeps the tree of badges. Its nodes stay for as long as the game runs, so a widget binds once.
class GameNotificationManager : public base::Service {
public:
    GameNotificationManager();

    // A name that is not registered is logged, and gets a leaf that counts in nothing.
    INotifierStatus& Node(const std::string& name);
    BaseNotifier& Leaf(const std::string& name);
    BaseNotifier& Leaf(NotifierType type) { return Leaf(base::ToText(type)); }
    BaseNotifier& EventLeaf(const std::string& eventUid);  // of a race, a royale or a team event

    INotifierStatus& GetNotifierByType(NotifierType type) { return Node(base::ToText(type)); }
    BaseNotifier& GetNamedNotifier(const std::string& name);                    // as the tables of promotions name them
    INotifierStatus* GetNotifierByStoreCategory(std::string_view categoryUid);  // null for most

    void Reset();  // for another player

private:
    base::OrderedMap<std::string, std::unique_ptr<BaseNotifier>> _leaves, _eventLeaves;
    base::OrderedMap<std::string, std::unique_ptr<BaseNotifierAggregator>> _sums;
};

}  // namespace Zelk
