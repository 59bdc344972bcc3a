/*
 * Lets flights find their way by a uid. Holders enter the register when they are created and leave
 * it when they are destroyed, and each lookup goes to the holder that was added last. A holder
 * gives the positions of its markers, or those of a skeleton whose bone can be followed while its
 * animation plays. CardsRewardAnimation takes such skeletons in turn and stretches each from a
 * card's start to the collection.
 */
#include "ui/effects/TransformDrivenPaths.h"

namespace Zelk {

using engine::Vec3;
using Register = TransformDrivenPathsRegister;

DESCRIBE(ITransformDrivenPathHolder, BASE(engine::Component), FIELD(_transformDrivenPathUid));
DESCRIBE(TransformDrivenPathHolder, BASE(ITransformDrivenPathHolder), FIELD(_waypointTransforms));
DESCRIBE(StoryModalTransformDrivenPathHolder, BASE(TransformDrivenPathHolder));
DESCRIBE(SpineDrivenPathHolder, BASE(ITransformDrivenPathHolder), FIELD(_skeletonGraphic), FIELD(_targetBone),
         FIELD(_animationName), FIELD(_length));
DESCRIBE(CardsRewardAnimation, BASE(engine::Component), FIELD(_collectionPositionHolder),
         FIELD(_cardFlyPathCurveHolders));

void ITransformDrivenPathHolder::OnCreate() { Register::Add(*this); }
void ITransformDrivenPathHolder::OnDestroy() { Register::Remove(*this); }

// --- The register ---

void Register::Add(ITransformDrivenPathHolder& holder) {
    auto& holders = ContentDict[holder.PathUid()];
    // A holder added again moves to the end instead of standing there twice, and so becomes the
    // one that is found.
    std::erase(holders, &holder);
    holders.emplace_back(&holder);
}

void Register::Remove(const ITransformDrivenPathHolder& holder) {
    auto* holders = ContentDict.Find(holder.PathUid());
    const auto isIt = [&](auto& held) { return !held || held.Get() == &holder; };
    if (holders && std::ranges::any_of(*holders, isIt)) ContentDict.erase(holder.PathUid());
}

ITransformDrivenPathHolder* Register::GetPathHolder(const std::string& pathUid) {
    const auto* holders = ContentDict.Find(pathUid);
    // Add leaves at least one holder under a uid and Remove takes the entry away as a whole, so
    // neither leaves an empty list behind for back().
    if (holders && holders->back()) return holders->back().Get();
    base::LogError("TransformDrivenPathHolder was not found for {}", pathUid);
    return nullptr;
}

std::vector<Vec3> Register::GetPositions(const std::string& pathUid) {
    const auto* holder = GetPathHolder(pathUid);
    return holder ? holder->GetWaypointPositions() : std::vector<Vec3>();
}

std::optional<FollowingTransform> Register::GetFollowingTransform(const std::string& pathUid) {
    auto* holder = GetPathHolder(pathUid);
    return holder ? holder->GetFollowingTransform() : std::nullopt;
}

bool Register::IsBlocked(const std::string& pathUid) {
    const auto* holder = GetPathHolder(pathUid);
    // A uid that is not found counts as not blocked, though the lookup logs an error.
    return holder && holder->IsBlocked();
}

// --- Ways by markers ---

std::vector<Vec3> TransformDrivenPathHolder::GetWaypointPositions() const {
    std::vector<Vec3> positions;
    for (const auto& waypoint : _waypointTransforms) {
        // Markers that are empty are passed over, so the path can have fewer points than the list.
        if (waypoint) positions.push_back(waypoint->Position());
    }
    return positions;
}

void StoryModalTransformDrivenPathHolder::SetAsLastWayPoint(engine::SceneObject& end) {
    // The last marker is replaced, not followed by another; in an empty list the new one stands
    // alone.
    if (!_waypointTransforms.empty()) _waypointTransforms.pop_back();
    _waypointTransforms.emplace_back(&end);
}

// --- Ways that are animated ---

void SpineDrivenPathHolder::SetPositions(Vec3 start, Vec3 end) {
    auto& figure = _skeletonGraphic->Owner();
    // Angle and scale are set in the parent's space, so the way is converted into it first.
    const engine::Vec2 way = figure.Parent()->ToLocal().Direction(end - start).Xy();
    // A way of 600 with a length of 300 gives a scale of 2. The minimum of 1 keeps the scale above
    // zero when start and end are the same.
    const float scale = std::max(way.Length(), 1.0f) / _length;
    figure.SetPosition(start);
    figure.SetLocalAngle(engine::Degrees(std::atan2(way.y, way.x)));
    figure.SetLocalScale({scale, scale, 1});
    _targetBone->SetPosition(start);
}

std::vector<Vec3> SpineDrivenPathHolder::GetWaypointPositions() const {
    const engine::Matrix& figure = _skeletonGraphic->Owner().ToWorld();
    // The end is not stored: it lies _length along the figure's own x axis, which SetPositions has
    // turned and scaled to reach the target.
    return {figure.Position(), _targetBone->Position(), figure.Point({_length, 0})};
}

std::optional<FollowingTransform> SpineDrivenPathHolder::GetFollowingTransform() {
    return FollowingTransform{
        _targetBone, {this, &SpineDrivenPathHolder::StartFlight}, {this, &SpineDrivenPathHolder::EndFlight}};
}

void SpineDrivenPathHolder::StartFlight(float duration) {
    _skeletonGraphic->Owner().SetActive(true);
    // The pose is reset before the animation is set, so that nothing of an earlier flight remains
    // in it.
    _skeletonGraphic->SetupPose();
    _skeletonGraphic->Set(_animationName, false);
    // The animation is fitted to the flight: 1.5 seconds of it in a flight of 0.5 play at speed 3.
    // The lower limit prevents a division by zero.
    _skeletonGraphic->speed = _skeletonGraphic->Duration(_animationName) / std::max(duration, 0.01f);
    _skeletonGraphic->Completed.Add(this, &SpineDrivenPathHolder::Complete);
}

void SpineDrivenPathHolder::EndFlight() {
    _skeletonGraphic->Clear(0);
    _skeletonGraphic->Owner().SetActive(false);
}

SpineDrivenPathHolder& CardsRewardAnimation::GetCardPath(Vec3 start) {
    // With three holders, index 2 is followed by 0. At least one holder is needed, as index 0 is
    // read after the wrap.
    if (++_index >= _cardFlyPathCurveHolders.size()) _index = 0;
    SpineDrivenPathHolder& path = *_cardFlyPathCurveHolders.at(_index);
    // This aims the holder anew, so a path returned earlier changes once its turn comes round
    // again.
    path.SetPositions(start, _collectionPositionHolder->Position());
    return path;
}

}  // namespace Zelk
