#pragma once

#include "base/Object.h"
#include "base/Registry.h"
#include "engine/Math.h"

// Adds what a feature keeps on a city's map. It is called at each showing, and all that it adds ends with that showing:
//
//     static void AddWalkers(LocationController& map) {
//         for (const auto& area : AreasOf(map.LocationUid())) map.AddLoadable<SpawnerController>(map, area);
//     }
//     MAP_LOADABLES(AddWalkers, 40);
#define MAP_LOADABLES(Function, order) REGISTER(::Zelk::MapLoadables, #Function, {Function}, order)

namespace Zelk {

class LocationController;

// Something that comes and goes with the part of the map that is in view.
class MapLoadable : public base::Object {
public:
    // At first, and after each move of the camera, with what it sees when it is not zoomed in. In map units.
    virtual void TryLoad(const engine::Rect& view) = 0;
    // The curtain stays closed until all are.
    virtual bool IsReady() const { return true; }
};

struct MapLoadables {
    void (*add)(LocationController& map);
};

// Places in tables are in map units: the map is so wide, x counts from its middle and y from its foot.
inline constexpr float MapWidth = 2048;

engine::Vec2 ToVector2(const auto& point) { return point ? engine::Vec2{point->X, point->Y} : engine::Vec2{}; }

// Whether anything between those heights is in view; to touch its edge is enough.
inline bool IsInView(const engine::Rect& view, float lowest, float highest) {
    return highest >= view.y && lowest <= view.Max().y;
}

}  // namespace Zelk
