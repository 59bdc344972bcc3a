/*
 * Checks the people on a city's map, from the graph they walk on to whole crowds. The tests of the
 * graph build small ones from a few points and need no game, while the Walkers fixture opens a
 * city for its map and tables. Most of its tests then create a spawner or a single walker's
 * controller on a layer of their own and advance it by hand, so minutes of walking take no real
 * waiting.
 */
#include "engine/motion/Skeleton.h"
#include "meta/city/CityFixture.h"
#include "meta/walkers/MapSpawner.h"

namespace Zelk {

namespace {

using engine::Vec2;

TEST(WayPoints, AWalkerShowsHisBackGoingUpAndIsMirroredOnTheOtherDiagonal) {
    // The first flag is the view from behind and the second the mirroring. Standing still gives
    // the plain front view, and {1, -1}, which points along both diagonals, is settled as front
    // and mirrored.
    const std::pair<Vec2, SpawnState> cases[] = {{{0, 0}, {false, false}},  {{-1, 0}, {false, false}},
                                                 {{0, -1}, {false, false}}, {{1, -1}, {false, true}},
                                                 {{1, 0}, {true, false}},   {{0, 1}, {true, true}}};
    for (const auto& [direction, pose] : cases)
        EXPECT_EQ(SpawnState::DefineForMap(direction), pose) << direction.x << ", " << direction.y;
}

TEST(WayPoints, ALoopIsWalkedTheLongWayRoundAndALineIsNoLoop) {
    // The last point repeats the first, which closes the ring, so it has four way points and not
    // five.
    const WayPointGraph ring({{0, 0}, {100, 0}, {100, 100}, {0, 100}, {0, 0}}, 10);
    const auto& at = ring.WayPoints();
    EXPECT_TRUE(ring.IsClosed());
    // Paths hold pointers to the graph's own points, so the graph has to outlive them. From the
    // third point the walk goes 2, 3, 0, 1 and passes each point once.
    EXPECT_EQ(WayPointPathFinder::FindPathByTagAndDirection(ring, at[2]),
              (WayPointPath{&at[2], &at[3], &at[0], &at[1]}));
    EXPECT_EQ(WayPointPathFinder::FindPathByTag(at[0], SpawnConst::CITY_WANDERING_TAG).size(), 4u);
    // A ring has no end to walk to, so asking for a finish throws.
    EXPECT_THROW(WayPointPathFinder::FindPathToRandomFinish(ring, at[0]), base::BadData);

    const WayPointGraph line({{0, 0}, {100, 0}}, 10);
    const GraphWayPoint &entrance = line.WayPoints()[0], &exit = line.WayPoints()[1];
    // The end lies 5 beyond the 100 given, so it is not at the point from which the graph was
    // built.
    EXPECT_EQ(exit.Position, (Vec2{105, 0}));
    EXPECT_FALSE(line.IsClosed());
    EXPECT_EQ(WayPointPathFinder::FindPathToRandomFinish(line, entrance).back(), &exit);
    // A walker already at the exit has nowhere further to go. The finder throws in such a case and
    // does not return an empty path.
    EXPECT_THROW(WayPointPathFinder::FindPathToRandomFinish(line, exit), base::BadData);
    EXPECT_THROW(WayPointPathFinder::FindPathByTag(entrance, SpawnConst::DESPAWN_TAG), base::BadData);
}

class Walkers : public CityFixture {
protected:
    void SetUp() override {
        CityFixture::SetUp();
        OpenCity(0);
        // A failed entry is fatal here, and googletest then skips the body of the test.
        ASSERT_TRUE(EnterCity());
    }
    const IConfig& Tables() { return *Service<IConfig>(); }
    std::shared_ptr<SpawnDecorationConfig> Town() {
        // A copy, so that tests can change the numbers of walkers without touching the shared
        // tables.
        return std::make_shared<SpawnDecorationConfig>(*Tables().Get<SpawnDecorationConfig>("amsterdam_town"));
    }
    // Makes a new layer at every call, so the figures of one spawner are not counted with those of
    // another.
    engine::SceneObject& Layer() { return engine::SceneObject::Create("test", &Map().Decorations(0)); }
    bool IsSomebodyInSight() {
        const auto figures = Map().Decorations(0).GetComponentsInChildren<engine::Skeleton>();
        // The prefix matches both Walk and Walk_Back, while figures that stand idle do not count.
        return std::ranges::any_of(figures, [](const auto& figure) { return figure->Playing().starts_with("Walk"); });
    }
    // Projects the position onto every link and keeps the shortest distance. For a link from {0,
    // 0} to {100, 0} and the position {50, 3} the share is 5000 / 10000 = 0.5 and the distance 3.
    // The clamp holds the nearest point on the link when the position lies past an end. Linked
    // points must not coincide, since their squared distance is the divisor.
    static float DistanceFromWays(const WayPointGraph& graph, Vec2 position) {
        float nearest = 1e9f;
        for (const GraphWayPoint& from : graph.WayPoints()) {
            for (const GraphWayPoint* to : from.Links) {
                const Vec2 way = to->Position - from.Position;
                const float share = std::clamp((position - from.Position).Dot(way) / way.LengthSquared(), 0.0f, 1.0f);
                nearest = std::min(nearest, (from.Position + way * share - position).Length());
            }
        }
        return nearest;
    }
};

TEST_F(Walkers, ComeOntoTheMapAtEachShowing) {
    EXPECT_TRUE(WaitUntil([&] { return IsSomebodyInSight(); }, 30));
    Play("push Skip");
    ASSERT_TRUE(MapRests());
    // Leaving and entering again must bring walkers anew, not only at the first showing.
    Service<PopupCity>()->Leave();
    ASSERT_TRUE(IsAt(ScreenType::EpisodeScreen) && EnterCity());
    EXPECT_TRUE(WaitUntil([&] { return IsSomebodyInSight(); }, 30));
}

TEST_F(Walkers, AfterTenMinutesTheyAreOnTheirWaysAndNoMoreThanAtFirst) {
    const auto town = Town();
    const WayPointGraph graph(*town->Path);
    engine::SceneObject& layer = Layer();
    MapSpawner spawner(Tables(), town, layer, SpawnStrategy::TickInitialize);
    std::set<std::string> played;
    // 2000 steps of 0.3 seconds make the ten minutes.
    for (int step = 0; step < 2000; step++) {
        spawner.Advance(0.3f);
        for (const MapSpawn* walker : spawner.Walkers()) {
            played.insert(walker->AnimationName());
            // Animations are noted at every step so that short ones are not missed, while the
            // costlier distance is checked at every twentieth, once in 6 seconds.
            if (step % 20 > 0) continue;
            ASSERT_LT(DistanceFromWays(graph, walker->CurrentPosition()), 1) << "at step " << step;
        }
    }
    for (const char* animation : {"Walk", "Walk_Back", "Idle", "Idle_Back"})
        EXPECT_TRUE(played.contains(animation)) << animation;
    EXPECT_GE(std::ssize(spawner.Walkers()), town->Min / 2);
    // Counts the objects on the layer and not the spawner's list, so figures that have left but
    // were not removed would show up here.
    EXPECT_LE(std::ssize(layer.Children()), town->Max * 3 / 2);
}

TEST_F(Walkers, ALingererStandsTwiceAtTheViewAndTwiceAtTheStallAndThenLeaves) {
    const WayPointGraph graph(*Town()->Path);
    const auto kind = Tables().Get<SpawnConfig>("goose");
    MapSpawn goose(kind, engine::Asset<engine::Template>(kind->Prefab)->Instantiate(&Layer()));
    BehaviorController controller(Tables(), graph, goose, graph.WayPoints().front(), "linger");
    // Finds the way point by its exact position, so it may be called only while the goose stands
    // on one; in between the search would find nothing to read.
    const auto tagsHere = [&] {
        return std::ranges::find(graph.WayPoints(), goose.CurrentPosition(), &GraphWayPoint::Position)->Tags;
    };
    std::vector<std::string> stops;
    // The limit of 1000 seconds keeps a walker that does not finish from hanging the test.
    for (int step = 0; step < 10000 && !controller.IsCompleted(); step++) {
        const bool walked = goose.Velocity() > 0;
        controller.Advance(0.1f);
        // A stop is noted only at the step where movement turns to rest, so standing for many
        // steps gives one entry.
        if (walked && goose.Velocity() == 0) stops.push_back(tagsHere().back());
    }
    EXPECT_EQ(stops, (std::vector<std::string>{"VIEW", "STALL", "VIEW", "STALL"}));
    ASSERT_TRUE(controller.IsCompleted());
    EXPECT_EQ(tagsHere().back(), SpawnConst::DESPAWN_TAG);
}

TEST_F(Walkers, AWaveOfNobodyEndsAndOneThatComesAtOnceNeedsAnEntranceForEach) {
    const auto town = Town();
    // With both limits equal the number of walkers is not left to chance.
    town->Min = town->Max = 0;
    MapSpawner nobody(Tables(), town, Layer());
    nobody.Advance(1);
    EXPECT_TRUE(nobody.Walkers().empty());

    town->Min = town->Max = 6;
    const MapSpawner six(Tables(), town, Layer(), SpawnStrategy::Initialize);
    std::set<std::pair<float, float>> places;
    for (const MapSpawn* walker : six.Walkers())
        places.emplace(walker->CurrentPosition().x, walker->CurrentPosition().y);
    // Equal places would merge in the set, so six entries mean that no two walkers share an
    // entrance.
    EXPECT_EQ(places.size(), 6u);

    // One more than the town can place at once, so the constructor itself throws.
    town->Min = town->Max = 7;
    EXPECT_THROW(MapSpawner(Tables(), town, Layer(), SpawnStrategy::Initialize), base::BadData);
}

}  // namespace

}  // namespace Zelk
