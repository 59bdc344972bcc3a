#pragma once

#include "config/IConfig.h"
#include "meta/walkers/MapSpawn.h"
#include "meta/walkers/WayPointGraph.h"

#include <map>

namespace Zelk {

// Leads one walker through a chain of behaviours, target by target. It is told how much time passes and keeps no clock,
// so a walker that should be well on its way is simply given a lot of it. Broken rows are a base::BadData.
class BehaviorController {
public:
    BehaviorController(const IConfig& config, const WayPointGraph& graph, MapSpawn& spawn, const GraphWayPoint& start,
                       const std::string& behaviorUid);

    void Advance(float seconds);
    bool IsCompleted() const { return !_behavior; }

private:
    using TargetType = PBConfig::WalkTargetType;
    const PBConfig::WalkTargetData& Target() const { return _behavior->WalkTargets[_counter]; }

    void StartBehavior(const std::string& uid);
    void FollowLink();
    void StartTarget();
    void CompleteTarget();
    void Jump();

    void StartWalking(WayPointPath path);
    void StartLoop(WayPointPath round);
    void Walk(float distance);
    void TurnToNextPoint();
    void Idle(float seconds, bool hasRoundEnded);
    void PlayIdle();
    std::string DrawAnimationType(bool ofWalking) const;

    const IConfig& _config;
    const WayPointGraph& _graph;
    MapSpawn& _spawn;

    std::shared_ptr<const BehaviorConfig> _behavior;
    size_t _counter = 0;
    std::map<size_t, int> _jumpsMade;  // by target

    const GraphWayPoint* _wayPoint;  // where the walker stands, or is heading
    WayPointPath _path;              // empty while it stands
    size_t _next = 0;
    bool _isLooping = false;
    float _left = 0;  // of the target: the way round a loop, seconds, or rounds of an animation
};

}  // namespace Zelk
