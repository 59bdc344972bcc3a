/*
 * Leads one walker through a chain of behaviours, each a list of targets such as walking to a tag,
 * circling a loop or standing idle. Advance is called with the time passed and either walks along
 * _path or, when that is empty, idles. A finished target goes through CompleteTarget to the next
 * one, and after the last FollowLink picks the next behaviour or ends the chain by leaving
 * _behavior null. _wayPoint is where the next path search begins.
 */
#include "meta/walkers/BehaviorController.h"

#include "base/Error.h"
#include "core/collections/ListExtensions.h"

#include <limits>

namespace Zelk {

BehaviorController::BehaviorController(const IConfig& config, const WayPointGraph& graph, MapSpawn& spawn,
                                       const GraphWayPoint& start, const std::string& behaviorUid)
    : _config(config), _graph(graph), _spawn(spawn), _wayPoint(&start) {
    // The spawn needs its position first, because starting a target measures from it and sets an
    // animation.
    _spawn.Activate(start.Position);
    StartBehavior(behaviorUid);
}

void BehaviorController::Advance(float seconds) {
    if (IsCompleted()) return;
    const bool hasRoundEnded = _spawn.Animate(seconds);
    if (_path.empty()) return Idle(seconds, hasRoundEnded);
    if (hasRoundEnded) _spawn.SetAnimation(DrawAnimationType(true));
    Walk(_spawn.Velocity() * seconds);
}

// --- The chain ---

void BehaviorController::StartBehavior(const std::string& uid) {
    _behavior = _config.Get<BehaviorConfig>(uid);
    // An empty list is refused too, since StartTarget reads a target at once.
    if (!_behavior || _behavior->WalkTargets.empty())
        throw base::BadData("There is no behaviour " + uid + " to follow");
    _counter = 0;
    _jumpsMade.clear();
    StartTarget();
}

void BehaviorController::FollowLink() {
    // _behavior is cleared before the link is read, so a link that is neither a behaviour nor a
    // group ends the chain.
    const auto link = std::exchange(_behavior, nullptr)->NextBehavior.value_or(PBConfig::NextBehaviorData());
    const auto type = PBConfig::NextBehaviorType(link.Type);
    if (type == PBConfig::NextBehaviorType::Behavior) return StartBehavior(link.NextBehavior);
    if (type != PBConfig::NextBehaviorType::Group) return;

    std::vector<const BehaviorConfig*> group;
    for (const auto& [uid, row] : _config.Get<BehaviorConfig>()) {
        if (row->Group == link.NextGroup) group.push_back(&*row);
    }
    if (group.empty()) throw base::BadData("There is no behaviour in the group " + link.NextGroup);
    // The draw is by weight over the whole group, so the behaviour just finished may come again if
    // it belongs to it.
    StartBehavior((*GetRandomItemByWeight(group, [](const BehaviorConfig* row) { return row->Weight; }))->Uid);
}

void BehaviorController::StartTarget() {
    namespace Finder = WayPointPathFinder;
    // An empty path means standing, and StartWalking is what fills it again.
    _path.clear();
    _isLooping = false;
    switch (TargetType(Target().Type)) {
    case TargetType::ToNearestFinish:
        return StartWalking(Finder::FindPathToTag(_graph, *_wayPoint, SpawnConst::DESPAWN_TAG));
    case TargetType::ToRandomFinish:
        return StartWalking(Finder::FindPathToRandomFinish(_graph, *_wayPoint));
    case TargetType::MoveToTag:
        return StartWalking(Finder::FindPathToTag(_graph, *_wayPoint, Target().Tag));
    case TargetType::MoveByTag:
        return StartLoop(Finder::FindPathByTag(*_wayPoint, Target().Tag));
    case TargetType::MoveByTagAndDirection:
        return StartLoop(Finder::FindPathByTagAndDirection(_graph, *_wayPoint));
    case TargetType::IdleByAnimation:
        // _left changes its unit with the target: animation rounds here, seconds for IdleByTime
        // and distance for a loop.
        _left = Target().RepeatCount;
        return PlayIdle();
    case TargetType::IdleByTime:
        _left = Target().Duration;
        return PlayIdle();
    case TargetType::LogicJumpTo:
        return Jump();
    }
    throw base::BadData(fmt::format("{} has a target of the unknown type {}", _behavior->Uid, Target().Type));
}

void BehaviorController::CompleteTarget() {
    if (++_counter < _behavior->WalkTargets.size())
        StartTarget();
    else
        FollowLink();
}

// Back so many times, then on.
void BehaviorController::Jump() {
    const int offset = Target().JumpOffset;
    // The jump may reach back to the first target but no further, or _counter would wrap below
    // zero.
    if (offset < 1 || size_t(offset) > _counter) throw base::BadData(_behavior->Uid + " jumps to no earlier target");
    // With an offset of 2 and a count of 3 at index 2, targets 0 and 1 are played once and then
    // three times more. The fourth arrival goes on.
    if (_jumpsMade[_counter]++ < Target().JumpCount) {
        _counter -= size_t(offset);
        return StartTarget();
    }
    // Forgotten so that an outer jump which leads back over this one finds it with its full count.
    _jumpsMade.erase(_counter);
    CompleteTarget();
}

// --- Walking ---

void BehaviorController::StartWalking(WayPointPath path) {
    _path = std::move(path);
    // A walker already within one unit of the first point heads for the second. One who drifted
    // further while idling first returns to the way.
    const bool isOnFirstPoint = (_path.front()->Position - _spawn.CurrentPosition()).LengthSquared() <= 1;
    _next = isOnFirstPoint && _path.size() > 1 ? 1 : 0;
    TurnToNextPoint();
    _spawn.SetAnimation(DrawAnimationType(true));
}

// Parts of a round are allowed, and no rounds at all means for ever.
void BehaviorController::StartLoop(WayPointPath round) {
    float length = 0;
    for (size_t i = 0; i < round.size(); i++)
        length += (round[(i + 1) % round.size()]->Position - round[i]->Position).Length();
    // An empty round ends here as well. With no length at all, Walk would go round its loop
    // without using up any distance and never leave it.
    if (length < 1) throw base::BadData("The loop " + Target().Tag + " has no length");
    // Read before StartWalking replaces _wayPoint. The way to the round is not counted as part of
    // it: 5 units of approach and 2 rounds of 40 give 85.
    const float approach = (_wayPoint->Position - _spawn.CurrentPosition()).Length();
    _left =
        Target().RepeatCount > 0 ? approach + Target().RepeatCount * length : std::numeric_limits<float>::infinity();
    _isLooping = true;
    StartWalking(std::move(round));
}

// What is left of a step at a corner is walked beyond it, so that nobody strays from the way however long he walks.
void BehaviorController::Walk(float distance) {
    if (_isLooping) {
        distance = std::min(distance, _left);
        _left -= distance;
    }
    while (true) {
        const float toPoint = (_wayPoint->Position - _spawn.CurrentPosition()).Length();
        if (distance < toPoint) break;
        // With 7 units to go and the corner 3 away, the walker is set on the corner and walks 4
        // beyond it. At the end of a plain path the rest is dropped.
        distance -= toPoint;
        _spawn.MoveTo(_wayPoint->Position);
        if (++_next == _path.size() && !_isLooping) return CompleteTarget();
        _next %= _path.size();
        TurnToNextPoint();
    }
    _spawn.MoveTo(_spawn.CurrentPosition() + _spawn.Direction() * distance);
    // A loop ends by distance, perhaps between two points. _wayPoint is then the point ahead, from
    // which the next path starts.
    if (_isLooping && _left <= 0) CompleteTarget();
}

void BehaviorController::TurnToNextPoint() {
    _wayPoint = _path[_next];
    _spawn.SetTranslation((_wayPoint->Position - _spawn.CurrentPosition()).Normalized());
}

// --- Standing ---

void BehaviorController::Idle(float seconds, bool hasRoundEnded) {
    // Any velocity the spawn has while idling carries it along the diagonal drawn in PlayIdle.
    _spawn.MoveTo(_spawn.CurrentPosition() + _spawn.Direction() * (_spawn.Velocity() * seconds));
    const bool isTimed = TargetType(Target().Type) == TargetType::IdleByTime;
    // Time runs on each call, but rounds are counted just when one ends. A RepeatCount of 2 lets
    // two ends pass and stops at the third, so the animation plays three times.
    const bool isOver = isTimed ? (_left -= seconds) <= 0 : hasRoundEnded && _left-- <= 0;
    if (isOver)
        CompleteTarget();
    else if (hasRoundEnded)
        PlayIdle();
}

void BehaviorController::PlayIdle() {
    const auto eitherSide = [] { return base::Random::Shared().Chance(0.5f) ? 1.0f : -1.0f; };
    _spawn.SetAnimation(DrawAnimationType(false));
    _spawn.SetTranslation(engine::Vec2{eitherSide(), eitherSide()}.Normalized());
}

std::string BehaviorController::DrawAnimationType(bool ofWalking) const {
    // A copy, because the entries that do not fit are erased before the draw. An entry that is
    // neither a walk nor contains the idle prefix is left out both ways, and an empty rest falls
    // back to a default.
    auto types = _behavior->Animations;
    std::erase_if(types, [&](const PBConfig::AnimationTypeData& entry) {
        if (SpawnConst::IsWalkAnimation(entry.AnimationType)) return !ofWalking;
        return ofWalking || entry.AnimationType.find(SpawnConst::IDLE_PREFIX) == std::string::npos;
    });
    if (types.empty()) return ofWalking ? SpawnConst::WALK_DEFAULT : SpawnConst::IDLE_DEFAULT;
    return GetRandomItemByWeight(types, [](const auto& entry) { return entry.Weight; })->AnimationType;
}

}  // namespace Zelk
