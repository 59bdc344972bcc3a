#pragma once

#include "engine/scene/Template.h"
#include "meta/walkers/BehaviorController.h"

#include <list>

namespace Zelk {

// How the walkers of one wave come onto the map.
enum class SpawnStrategy {
    Default,         // one by one, at any entrance
    Initialize,      // all at once, each at an entrance of his own
    TickInitialize,  // one by one, and somewhere along their way
};

// One area of a map. It sends out wave after wave; those of the last wave who are still about count against the next.
class MapSpawner {
public:
    // The views of its kinds of walker must be loaded. They become children of `layer`.
    MapSpawner(const IConfig& config, std::shared_ptr<const SpawnDecorationConfig> area, engine::SceneObject& layer,
               SpawnStrategy firstStrategy = SpawnStrategy::Default);

    void Advance(float seconds);
    void Show(const engine::Rect& view);
    std::vector<const MapSpawn*> Walkers() const;

private:
    struct Walker {
        std::unique_ptr<MapSpawn> spawn;
        std::unique_ptr<BehaviorController> controller;
        int wave = 0;
        float opacity = 0;  // they come out of doors, and go into them
    };

    void StartWave(SpawnStrategy strategy);
    void SendOutWhoIsDue(float seconds);
    void SendOutAllAtOnce();
    Walker& SendOut(const GraphWayPoint& entrance);
    std::unique_ptr<MapSpawn> CreateSpawn();

    const IConfig& _config;
    std::shared_ptr<const SpawnDecorationConfig> _area;
    base::Ref<engine::SceneObject> _layer;
    WayPointGraph _graph;
    WayPointPath _entrances;
    std::vector<std::unique_ptr<MapSpawn>> _pool;
    std::list<Walker> _walkers;

    SpawnStrategy _strategy = SpawnStrategy::Default;
    int _wave = 0, _quota = 0, _spawnsCount = 0;
    float _timeToSpawn = 0;
};

}  // namespace Zelk
