#pragma once

#include "engine/Math.h"

#include <deque>
#include <string>
#include <vector>

namespace Zelk {

namespace PBConfig {
struct WalkerPathData;
}

namespace SpawnConst {
inline constexpr const char *WALK_PREFIX = "WALK_", *IDLE_PREFIX = "IDLE_";
inline constexpr const char *WALK_DEFAULT = "WALK_DEFAULT", *IDLE_DEFAULT = "IDLE_DEFAULT";
inline constexpr const char *SPAWN_TAG = "SPAWN", *DESPAWN_TAG = "DESPAWN", *CITY_WANDERING_TAG = "CITY_WANDERING";

inline bool IsWalkAnimation(std::string_view type) { return type.find(WALK_PREFIX) != std::string_view::npos; }
}  // namespace SpawnConst

struct GraphWayPoint {
    engine::Vec2 Position;
    std::vector<std::string> Tags;
    std::vector<const GraphWayPoint*> Links;  // one-way

    const std::vector<const GraphWayPoint*>& Neighbors() const { return Links; }
    bool Has(std::string_view tag) const;
};

using WayPointPath = std::vector<const GraphWayPoint*>;

// The ways of one area. Its points never move in memory, so walkers keep pointers to them.
class WayPointGraph {
public:
    explicit WayPointGraph(const PBConfig::WalkerPathData& path);
    // A line that can be walked both ways. An open one is lengthened by half of `size` at each end, where walkers come
    // and go; one that ends where it begins is a ring to wander on.
    WayPointGraph(std::vector<engine::Vec2> line, float size);
    WayPointGraph(const WayPointGraph&) = delete;

    const std::deque<GraphWayPoint>& WayPoints() const { return _wayPoints; }
    WayPointPath GetWayPointsByTag(std::string_view tag) const;
    bool IsClosed() const;

private:
    std::deque<GraphWayPoint> _wayPoints;
};

// Each path begins with the point it is asked from. Ways that the graph does not have are a base::BadData.
namespace WayPointPathFinder {

WayPointPath FindPathToTag(const WayPointGraph& graph, const GraphWayPoint& from, const std::string& tag);
WayPointPath FindPathToRandomFinish(const WayPointGraph& graph, const GraphWayPoint& from);
// Once round a loop, up to the point before `from`: either way round, or in the order of the graph's points.
WayPointPath FindPathByTag(const GraphWayPoint& from, const std::string& tag);
WayPointPath FindPathByTagAndDirection(const WayPointGraph& graph, const GraphWayPoint& from);

}  // namespace WayPointPathFinder

}  // namespace Zelk
