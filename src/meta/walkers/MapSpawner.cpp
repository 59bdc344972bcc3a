/*
 * Keeps the walkers of one area coming and going. Advance sends out whoever is due, moves each
 * walker by its controller and fades it in or, once its behaviours are done, out; then its
 * MapSpawn goes back to the pool for a later walker. Waves set how many may be about, and the
 * strategy of a wave how they enter. Show belongs after Advance, as it sorts and draws by the
 * positions reached there.
 */
#include "meta/walkers/MapSpawner.h"

#include "base/Error.h"
#include "core/collections/ListExtensions.h"
#include "engine/assets/Assets.h"

namespace Zelk {

static const std::string& DrawUid(const std::vector<PBConfig::ItemWithWeight>& items) {
    if (items.empty()) throw base::BadData("It needs kinds of walker and behaviours");
    return GetRandomItemByWeight(items, [](const auto& item) { return item.Weight; })->Uid;
}

// The initializers build on each other in the order the members are declared: the graph reads
// _area, and _entrances points into the graph.
MapSpawner::MapSpawner(const IConfig& config, std::shared_ptr<const SpawnDecorationConfig> area,
                       engine::SceneObject& layer, SpawnStrategy firstStrategy)
    : _config(config),
      _area(std::move(area)),
      _layer(&layer),
      _graph(_area->Path.value_or(PBConfig::WalkerPathData())),
      _entrances(_graph.GetWayPointsByTag(SpawnConst::SPAWN_TAG)) {
    if (_entrances.empty()) throw base::BadData("No point has the tag SPAWN");
    // Starts with the average number, rounded down: 4 and 9 give 6. SendOut makes more when the
    // pool runs dry.
    for (int i = 0; i < (_area->Min + _area->Max) / 2; i++) _pool.push_back(CreateSpawn());
    StartWave(firstStrategy);
}

void MapSpawner::Advance(float seconds) {
    constexpr float fadingTime = 0.4f;
    SendOutWhoIsDue(seconds);
    for (Walker& walker : _walkers) {
        walker.controller->Advance(seconds);
        const float change = walker.controller->IsCompleted() ? -seconds : seconds;
        // A step of 0.1 seconds changes the opacity by a quarter. A walker that has arrived stays
        // in the list until it reaches zero.
        walker.opacity = std::clamp(walker.opacity + change / fadingTime, 0.0f, 1.0f);
        if (!walker.controller->IsCompleted() || walker.opacity > 0) continue;
        walker.spawn->Disactivate();
        // The emptied pointer marks the entry for remove_if. Erasing it here would break the loop
        // over the list.
        _pool.push_back(std::move(walker.spawn));
    }
    _walkers.remove_if([](const Walker& walker) { return !walker.spawn; });
}

// Who is lower on the map stands in front.
void MapSpawner::Show(const engine::Rect& view) {
    // A list sorts stably, so walkers at the same height keep their order and don't swap places
    // from frame to frame.
    _walkers.sort(
        [](const Walker& a, const Walker& b) { return a.spawn->CurrentPosition().y > b.spawn->CurrentPosition().y; });
    int place = 0;
    for (Walker& walker : _walkers) {
        walker.spawn->Show(view, walker.opacity);
        walker.spawn->View().SetSiblingIndex(place++);
    }
}

std::vector<const MapSpawn*> MapSpawner::Walkers() const {
    std::vector<const MapSpawn*> all;
    for (const Walker& walker : _walkers) all.push_back(walker.spawn.get());
    return all;
}

// The quota is drawn from Min to Max, both included. With the timer at zero, the first walker can
// leave at the next step.
void MapSpawner::StartWave(SpawnStrategy strategy) {
    _strategy = strategy;
    _wave++;
    _quota = base::Random::Shared().Range(_area->Min, _area->Max + 1);
    _spawnsCount = 0;
    _timeToSpawn = 0;
    if (strategy == SpawnStrategy::Initialize) SendOutAllAtOnce();
}

// At most one walker, and one new wave, in a frame.
void MapSpawner::SendOutWhoIsDue(float seconds) {
    base::Random& random = base::Random::Shared();
    if ((_timeToSpawn -= seconds) > 0) return;
    if (_spawnsCount >= _quota) StartWave(SpawnStrategy::Default);
    // Frequency is in walkers a second. With 0.5 and a FrequencyRange of 1 the rate lies between
    // 0.5 and 1, so the wait is 1 to 2 seconds.
    _timeToSpawn = 1 / random.Range(_area->Frequency, _area->Frequency * (_area->FrequencyRange + 1));
    // Walkers of this wave and the last share the quota: with a quota of 5 and 3 still about from
    // before, only 2 can leave until someone is gone. The timer has been set by now, so the next
    // try comes after a full wait.
    if (std::ranges::count_if(_walkers, [&](const Walker& out) { return out.wave >= _wave - 1; }) >= _quota) return;

    Walker& walker = SendOut(*_entrances[size_t(random.Range(0, int(_entrances.size())))]);
    if (_strategy != SpawnStrategy::TickInitialize) return;
    constexpr int longestHeadStart = 200;  // in tenths of a second
    // Between 0.1 and 19.9 seconds. Only the controller gets them, so the walker still fades in
    // from nothing, wherever it has got to.
    for (int steps = random.Range(1, longestHeadStart); steps > 0; steps--) walker.controller->Advance(0.1f);
}

void MapSpawner::SendOutAllAtOnce() {
    // Works on a copy and strikes out each entrance it uses. With 3 entrances and a quota of 4,
    // three walkers are placed before this throws.
    for (WayPointPath free = _entrances; _spawnsCount < _quota;) {
        if (free.empty()) {
            throw base::BadData(
                fmt::format("Can't place this count {} of spawns, because graph has less points!", _entrances.size()));
        }
        const auto entrance = free.begin() + base::Random::Shared().Range(0, int(free.size()));
        SendOut(**entrance);
        free.erase(entrance);
    }
}

MapSpawner::Walker& MapSpawner::SendOut(const GraphWayPoint& entrance) {
    if (_pool.empty()) _pool.push_back(CreateSpawn());
    // The controller refers to the MapSpawn itself, which stays where it is when its pointer moves
    // into the list. Should the constructor throw, the walker is still in the pool.
    auto controller =
        std::make_unique<BehaviorController>(_config, _graph, *_pool.back(), entrance, DrawUid(_area->Behaviors));
    _walkers.push_back({.spawn = std::move(_pool.back()), .controller = std::move(controller), .wave = _wave});
    _pool.pop_back();
    _spawnsCount++;
    return _walkers.back();
}

std::unique_ptr<MapSpawn> MapSpawner::CreateSpawn() {
    const std::string& uid = DrawUid(_area->Spawns);
    const auto kind = _config.Get<SpawnConfig>(uid);
    if (!kind) throw base::BadData("There is no kind of walker " + uid);
    return std::make_unique<MapSpawn>(kind, engine::Asset<engine::Template>(kind->Prefab)->Instantiate(&*_layer));
}

}  // namespace Zelk
