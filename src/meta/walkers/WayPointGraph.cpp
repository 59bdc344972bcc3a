/*
 * Builds the graph walkers move on, from the rows of a path or from a plain line of positions, and
 * finds ways through it. Points and links refer to each other by address, so paths hold only while
 * their graph lives. The finders go through Search, which returns a usable path or throws; those
 * for loops bar one direct step, so that the shortest way left is the one around.
 */
#include "meta/walkers/WayPointGraph.h"

#include "base/Error.h"
#include "config/tables/Walkers.h"
#include "core/states/DijkstraPathFinder.h"
#include "meta/city/map/MapLoadable.h"

#include <algorithm>
#include <map>

namespace Zelk {

bool GraphWayPoint::Has(std::string_view tag) const { return std::ranges::count(Tags, tag) > 0; }

// Links one way only, and a repeated neighbour just once.
static void LinkWayPoints(GraphWayPoint& from, const GraphWayPoint& to) {
    if (std::ranges::count(from.Links, &to) == 0) from.Links.push_back(&to);
}

// Points come first and links second, so a vertex may name a point listed after it. Addresses are
// kept along the way, so _wayPoints must not move its elements as it grows. Links to unknown ids
// are dropped.
WayPointGraph::WayPointGraph(const PBConfig::WalkerPathData& path) {
    std::map<int, GraphWayPoint*> byId;
    for (const auto& [id, position] : path.Points) {
        GraphWayPoint& point = _wayPoints.emplace_back();
        point.Position = ToVector2(position);
        const auto vertex = std::ranges::find(path.Vertices, id, &PBConfig::PathVertexData::Owner);
        if (vertex != path.Vertices.end()) point.Tags = vertex->Tags;
        byId[id] = &point;
    }
    for (const auto& vertex : path.Vertices) {
        for (const int neighbour : vertex.Neigbours) {
            if (byId.contains(vertex.Owner) && byId.contains(neighbour))
                LinkWayPoints(*byId[vertex.Owner], *byId[neighbour]);
        }
    }
}

// A line that ends exactly where it began is a ring, tagged as entrance and round alike at each
// point. Any other line gets an entrance at its front and an exit at its back.
WayPointGraph::WayPointGraph(std::vector<engine::Vec2> line, float size) {
    if (line.size() < 2) throw base::BadData("A way needs two points");
    const bool isRing = line.front() == line.back();
    if (!isRing) {
        const auto beyond = [&](engine::Vec2 end, engine::Vec2 before) {
            return end + (end - before).Normalized() * (size / 2);
        };
        // Pushes the ends out by half of `size`: (0, 0) to (10, 0) with size 4 becomes (-2, 0) to
        // (12, 0). On a line of two points the second call sees the moved front, which leaves the
        // direction unchanged.
        line.front() = beyond(line.front(), line[1]);
        line.back() = beyond(line.back(), line[line.size() - 2]);
    }
    GraphWayPoint* previous = nullptr;
    for (const engine::Vec2 position : line) {
        // A position met again is the same point. This is what closes a ring: the line A, B, C, A
        // makes three points, and its last step links C with A.
        const auto known = std::ranges::find(_wayPoints, position, &GraphWayPoint::Position);
        GraphWayPoint& point = known != _wayPoints.end() ? *known : _wayPoints.emplace_back();
        point.Position = position;
        if (isRing)
            point.Tags = {SpawnConst::SPAWN_TAG, SpawnConst::CITY_WANDERING_TAG};
        else if (position == line.front())
            point.Tags = {SpawnConst::SPAWN_TAG};
        else if (position == line.back())
            point.Tags = {SpawnConst::DESPAWN_TAG};
        if (previous) {
            LinkWayPoints(*previous, point);
            LinkWayPoints(point, *previous);
        }
        previous = &point;
    }
}

WayPointPath WayPointGraph::GetWayPointsByTag(std::string_view tag) const {
    WayPointPath tagged;
    for (const GraphWayPoint& point : _wayPoints) {
        if (point.Has(tag)) tagged.push_back(&point);
    }
    return tagged;
}

// Goes by the order of storage: the last point must link to the first. Two points make no round.
bool WayPointGraph::IsClosed() const {
    return _wayPoints.size() >= 3 && std::ranges::count(_wayPoints.back().Links, &_wayPoints.front()) > 0;
}

namespace WayPointPathFinder {

using Finder = DijkstraPathFinder<const GraphWayPoint>;

static Path<const GraphWayPoint> Search(const GraphWayPoint& from, const GraphWayPoint& to,
                                        const Finder::Passable& isPassable = {}) {
    // The cost of a step is its length in whole units, the fraction cut off: from (0, 0) to (3, 4)
    // it is 5.
    Finder finder([](const auto& a, const auto& b) { return int64_t((a.Position - b.Position).Length()); });
    auto path = finder.FindPathToDestination(&from, &to, false, isPassable);
    if (!path.Useful()) {
        throw base::BadData(fmt::format("No way leads from {}, {} to {}, {}", from.Position.x, from.Position.y,
                                        to.Position.x, to.Position.y));
    }
    return path;
}

// Bars only the step straight from `from` to `to`. On a ring 1, 2, 3, 4 the way from 1 to 2
// becomes 1, 4, 3, 2.
static WayPointPath TheLongWayRound(const GraphWayPoint& from, const GraphWayPoint& to) {
    return Search(from, to, [&](const auto& a, const auto& b) { return &a != &from || &b != &to; }).Vertices();
}

// The points must not be empty.
static const GraphWayPoint& AnyOf(const WayPointPath& points) {
    return *points[size_t(base::Random::Shared().Range(0, int(points.size())))];
}

// The nearest tagged point wins, and on a tie the earlier one. Search throws for a point out of
// reach, so each point with the tag must be reachable, not just the nearest.
WayPointPath FindPathToTag(const WayPointGraph& graph, const GraphWayPoint& from, const std::string& tag) {
    std::optional<Path<const GraphWayPoint>> best;
    for (const GraphWayPoint* point : graph.GetWayPointsByTag(tag)) {
        auto path = Search(from, *point);
        if (!best || path.TotalCost() < best->TotalCost()) best = std::move(path);
    }
    if (!best) throw base::BadData("Can't find available pathes for tag: [" + tag + "]");
    return best->Vertices();
}

WayPointPath FindPathToRandomFinish(const WayPointGraph& graph, const GraphWayPoint& from) {
    WayPointPath exits = graph.GetWayPointsByTag(SpawnConst::DESPAWN_TAG);
    // A walker standing at an exit must go to another. Which one is left to chance, not distance.
    std::erase(exits, &from);
    if (exits.empty()) throw base::BadData("No valid despawn waypoints found.");
    return Search(from, AnyOf(exits)).Vertices();
}

// Needs exactly two tagged neighbours. The one drawn becomes the end and so settles the direction:
// on a ring 1, 2, 3 from 1, drawing 2 gives 1, 3, 2. The closing step back to the start is not in
// the path.
WayPointPath FindPathByTag(const GraphWayPoint& from, const std::string& tag) {
    WayPointPath ends = from.Links;
    std::erase_if(ends, [&](const GraphWayPoint* point) { return !point->Has(tag); });
    if (ends.size() == 1) throw base::BadData("Unclosed path didn't implement now");
    if (ends.size() != 2) throw base::BadData("Invalid path by tag: " + tag);
    return TheLongWayRound(from, AnyOf(ends));
}

// Runs in the order of storage by ending at the point before `from`: with A, B, C, D in a ring, B
// gives B, C, D, A. The first point has the last before it. `from` is looked up by address, so it
// must belong to this graph.
WayPointPath FindPathByTagAndDirection(const WayPointGraph& graph, const GraphWayPoint& from) {
    const auto& points = graph.WayPoints();
    const auto here = std::ranges::find_if(points, [&](const GraphWayPoint& point) { return &point == &from; });
    return TheLongWayRound(from, *std::prev(here == points.begin() ? points.end() : here));
}

}  // namespace WayPointPathFinder

}  // namespace Zelk
