/*
 * Checks how saved location records, the city table and the unlocked places fit together, and how
 * small helpers keep their state. The location tests change the save record or swap the table in a
 * running game, then ask the managers what they report. The parameter stack and the state proxies
 * are tested alone, without a game. In the game tests order counts: a listener is added before the
 * table changes, and a save is forced before the game starts again.
 */
#include "config/Config.h"
#include "config/tables/Map.h"
#include "level/LevelFixture.h"
#include "meta/locations/LevelLocationManager.h"
#include "meta/locations/LocationManager.h"
#include "meta/locations/PoiParameterStack.h"
#include "player/LevelSelectionHelper.h"
#include "player/StateProxies.h"

namespace Zelk {

using testing::ElementsAre;

class LocationsTest : public LevelFixture {
protected:
    PBGame::PBPlayer& Record() { return Service<IPlayerManager>()->Player()->PlayerDO(); }
    // Rows are keyed by Uid, so a repeated Uid would leave the later city in place. The cast to
    // Config& throws if the service is of another type, and the trigger afterwards tells listeners
    // about the new table.
    void SetCities(std::vector<LocationConfig> cities) {
        ConfigDict<LocationConfig>::Rows rows;
        for (auto& city : cities) {
            city.CompletionReward = "regular=1";
            rows[city.Uid] = std::make_shared<LocationConfig>(city);
        }
        dynamic_cast<Config&>(*Service<IConfig>().Get()).SetRows<LocationConfig>(rows);
        Service<IConfig>()->TriggerOnConfigUpdated();
    }
};

TEST_F(LocationsTest, AnEarlySaveKeepsItsLevelsAndCountersAndGetsItsStars) {
    StartFrom(4);
    // The road's own record is copied under another uid and becomes the sole location in the save,
    // so what the restart finds under MainProgression must come from it.
    auto early = Road()->GetSource();
    early.UId = "level";
    early.TotalWins = 7;
    Record().Locations.clear();
    Record().Locations["level"] = std::make_shared<PBGame::PBLocation>(early);
    Record().CurrentLocationUid = "level";
    Record().EpisodeScenesProgress.clear();
    // Stars are spent down to zero before saving. The 3 found after the restart are therefore
    // granted anew, and match the three levels before level 4.
    Service<IPlayerManager>()->SpendStar(Service<IPlayerManager>()->StarCount());
    Service<IPlayerManager>()->ForceSave();
    Wait(0.5);

    Start();
    EXPECT_EQ(Road()->Uid(), "MainProgression");
    EXPECT_EQ(Road()->GetTotalWins(), 7);
    EXPECT_EQ(Service<IPlayerManager>()->StarCount(), 3);
    EXPECT_EQ(Road()->Flag(), "airport_FlagSprite");
    EXPECT_EQ(LevelSelectionHelper::GetHighestNonPassedLevel(*Road()), "level4");
    // One past the last level means that the whole road is passed, which is why no next level is
    // left below.
    PassLevelsBefore(Road()->TotalLevelNumber() + 1);
    EXPECT_EQ(Road()->GetHighestPassedLevelUid(), "level" + std::to_string(Road()->TotalLevelNumber()));
    EXPECT_FALSE(LevelSelectionHelper::GetNextLevelInEventFlow(*Road()));
}

TEST_F(LocationsTest, CitiesWithoutLevelsOpenAndNeverBecomeHome) {
    StartFrom(4);
    const auto locations = Service<LocationManager>();
    std::vector<std::string> announced;
    locations->LocationUnlocked.Add(locations.Get(), [&](const std::string& uid) { announced.push_back(uid); });
    SetCities({{.Uid = "one", .CityOrder = 1},
               {.Uid = "three", .CityOrder = 3},
               {.Uid = "two", .CityOrder = 2},
               {.Uid = "zero", .CityOrder = 0},
               {.Uid = "fair", .CityOrder = 9, .IsSideMapLocation = true}});
    EXPECT_EQ(locations->GetLastUnlockedLocation(), "three");
    // Announcements follow the order of the uids, not CityOrder. The side map city is not
    // announced, and despite its order of 9 it does not become the last unlocked one.
    EXPECT_THAT(announced, ElementsAre("one", "three", "two", "zero"));
    EXPECT_EQ(locations->GetUnlockedLocationsCount(false), 5);
    EXPECT_EQ(locations->GetUnclaimedLocationsCount(), 0);
    Service<IPlayerManager>()->SetCurrentLocation("two");
    EXPECT_EQ(Road()->Uid(), "MainProgression");

    std::vector<std::string> neighbours;
    for (const auto& row : Service<LevelLocationManager>()->GetNeighbourLocations("three"))
        neighbours.push_back(row->Uid);
    // Here CityOrder decides: one, two and three have 1, 2 and 3, while zero, further off, is left
    // out.
    EXPECT_THAT(neighbours, ElementsAre("one", "two", "three"));
    EXPECT_EQ(Service<LevelLocationManager>()->GetFinishPrevLocationText("zero"), "");

    auto record = std::make_shared<PBGame::PBLocation>();
    record->UId = "fair";
    const auto fair = std::make_shared<Location>(*Service<IConfig>(), *Service<ILevelsOrderingManager>(), record,
                                                 std::make_shared<PBGame::LevelStateList>());
    EXPECT_FALSE(locations->IsLocationUnlocked("fair"));
    // A side map location counts as unlocked while it is registered, whatever the table says;
    // unregistering closes it again.
    locations->RegisterLocation(fair);
    SetCities({{.Uid = "fair", .IsSideMapLocation = true}});
    EXPECT_TRUE(locations->IsLocationUnlocked("fair")) << "a new table must not close it under the player";
    locations->UnregisterLocation(fair);
    EXPECT_FALSE(locations->IsLocationUnlocked("fair"));
    // The listener refers to a local vector, so it is removed before that vector goes. The key is
    // the same pointer it was added with.
    locations->LocationUnlocked.RemoveAll(locations.Get());
}

TEST(PoiParameterStackTest, AnEmptyParameterHasItsPlaceToo) {
    PoiParameterStack stack;
    std::string announced;
    stack.EntityPushed.Add(&stack, [&](const std::string& uid) { announced += uid; });
    stack.PushTransition(POIScreenParameter{"paris", "tower"});
    // An empty parameter takes a place on the stack but announces no entity. The pops then give
    // empty, paris, and empty again, the last because nothing is left.
    stack.PushTransition(std::nullopt);
    EXPECT_EQ(announced, "tower");
    EXPECT_FALSE(stack.PopParameter());
    EXPECT_EQ(stack.PopParameter()->LocationUid, "paris");
    EXPECT_FALSE(stack.PopParameter());
}

TEST(StateProxiesTest, AStateIsMadeOnceAndGoesWithItsEvent) {
    PBGame::PBPlayer record;
    GenericEventStateProxy races(record.RaceEventStates);
    const auto first = races.CreateEventState("spring");
    races.CreateEventState("gone");
    support::ExpectError("already exist");
    // A second creation under a taken uid reports an error and returns nothing, leaving the first
    // state in place.
    EXPECT_FALSE(races.CreateEventState("spring"));
    auto rows = std::make_shared<ConfigDict<int>::Rows>();
    (*rows)["spring"] = std::make_shared<int>();
    // The table's keys decide what survives: spring has a row and stays the same object, gone has
    // none and is dropped.
    races.ReleaseGarbageGameEventStates(ConfigDict<int>(rows));
    EXPECT_EQ(races.GetEventState("spring"), first);
    EXPECT_EQ(record.RaceEventStates.size(), 1u);

    // A local struct is enough here, since the proxy takes the team by its members. The three
    // entries in Members become a LastTeamSize of 3.
    struct {
        std::string TeamUid = "7", Name = "Owls";
        std::vector<int> Members{1, 2, 3};
    } team;
    TeamDataCacheProxy cache(record.TeamDataCache);
    EXPECT_FALSE(cache.GetPrevTeamData());
    cache.UpdatePrevTeamData(team);
    EXPECT_EQ(cache.GetPrevTeamData()->LastTeamSize, 3);
}

}  // namespace Zelk
