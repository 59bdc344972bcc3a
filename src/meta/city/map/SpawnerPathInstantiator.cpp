/*
 * Draws lines between path points, as objects instantiated into one decoration layer of the map.
 * Both public functions end in DrawLine, which puts the given points into a fresh copy of a line
 * template. While ShowPathLinks is set, the function registered at the end does this for the areas
 * of the shown location and adds a numbered label where each area's first line starts.
 */
#include "meta/city/map/SpawnerPathInstantiator.h"

#include "config/IConfig.h"
#include "config/tables/Walkers.h"
#include "engine/ui/Label.h"
#include "meta/city/map/LocationController.h"
#include "ui/widgets/lines/UILineRenderer.h"

#include <set>

namespace Zelk::SpawnerPathInstantiator {

static constexpr int depthOfPaths = 2;

static engine::SceneObject& Draw(LocationController& map, const char* look) {
    return engine::Asset<engine::Template>(look)->Instantiate(&map.Decorations(depthOfPaths));
}

static UILineRenderer& DrawLine(LocationController& map, const char* look, std::vector<engine::Vec2> points) {
    UILineRenderer& line = *Draw(map, look).GetComponent<UILineRenderer>();
    line.Points = std::move(points);
    return line;
}

std::vector<UILineRenderer*> InstantiateMapLinks(LocationController& map, const SpawnDecorationConfig& area) {
    std::vector<UILineRenderer*> lines;
    if (!area.Path) return lines;
    std::set<std::pair<int, int>> drawn;
    for (const auto& vertex : area.Path->Vertices) {
        for (const int neighbour : vertex.Neigbours) {
            const auto *from = area.Path->Points.Find(vertex.Owner), *to = area.Path->Points.Find(neighbour);
            // A pair keeps its direction: a neighbour listed twice gives one line, but 1 to 2 and
            // 2 to 1 give two.
            if (!from || !to || !drawn.emplace(vertex.Owner, neighbour).second) continue;
            lines.push_back(&DrawLine(map, "city/levellink_editor", {ToVector2(*from), ToVector2(*to)}));
        }
    }
    return lines;
}

UILineRenderer& InstantiateMapLinks(LocationController& map, std::vector<engine::Vec2> path) {
    return DrawLine(map, "city/levellink_editor_path", std::move(path));
}

static void AddPathLinks(LocationController& map) {
    if (!ShowPathLinks) return;
    int number = 0;
    for (const auto& [uid, area] : map.Context().Resolve<IConfig>()->Get<SpawnDecorationConfig>()) {
        if (area->LocationUid != map.LocationUid()) continue;
        const auto lines = InstantiateMapLinks(map, *area);
        // Skips areas without a drawable link, so front() below has a line to read and the numbers
        // on the labels run on without gaps.
        if (lines.empty()) continue;
        engine::SceneObject& label = Draw(map, "city/city_mesh_text");
        label.SetLocalPosition(lines.front()->Points.front());
        label.GetComponent<engine::Label>()->text = fmt::format("{} {}", number++, uid);
    }
}
MAP_LOADABLES(AddPathLinks, 90);

}  // namespace Zelk::SpawnerPathInstantiator
