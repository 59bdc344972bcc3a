/*
 * Plays the animations of a figure made of bones and draws its pictures. Load takes over the data
 * and skin currently set, and methods that change tracks go through it first. Every track holds
 * the current animation, the former one it fades from and a queue. Step moves the tracks on with
 * Play, which raises events and starts what is queued, and then Pose computes all bones anew from
 * the setup pose, the tracks and the swinging. Draw and BoneToWorld only read the result of the
 * last Pose. Event handlers may change tracks or data in the middle of this, hence the held data
 * and the entry numbers.
 */
#include "engine/motion/Skeleton.h"

#include "engine/motion/MotionKind.h"

#include <algorithm>

namespace engine {

DESCRIBE(Skeleton, BASE(Effect), FIELD(motion), FIELD(animation), FIELD(first), FIELD(skin), FIELD(mirrored),
         FIELD(speed), METHOD(Once), METHOD(SetSkin), METHOD(Restart));
DESCRIBE(FollowBone, BASE(Component), FIELD(skeleton), FIELD(bone), FIELD(turns));

// --- What plays ---

void Skeleton::Join() {
    Effect::Join();
    CheckMotion(motion, Owner().Path());
    // A figure that still has tracks goes on where it was when it joins again.
    if (_tracks.empty()) {
        Restart();
    } else {
        Pose();
    }
}

// False if there is no figure.
bool Skeleton::Load() {
    // Tracks point into the old data, and bones and pictures are numbered by it, so all of them go
    // together. Clearing _worn has a skin applied again.
    if (_data.get() != motion.Get()) {
        _data = motion.Share();
        _tracks.clear();
        _worn.clear();
        _pictures = _data ? _data->pictures : std::vector<Asset<Sprite>>();
        _bones.assign(_data ? _data->list.size() : 0, {});
        _swings.assign(_bones.size(), {});
    }
    if (_data && _worn != skin) {
        // Noted even if the skin is missing, so the log gets one line and not one a frame.
        _worn = skin;
        // Starts from the figure's own pictures, so nothing of the former skin remains. Those that
        // the new skin doesn't name stay as they are.
        _pictures = _data->pictures;
        const auto* replaced = _data->skins.Find(skin);
        if (!replaced && !skin.empty()) base::LogError("{} has no skin '{}'", motion.Name(), skin);
        for (auto& picture : _pictures) {
            const auto* other = replaced ? replaced->Find(picture.Name()) : nullptr;
            if (other) picture = Asset<Sprite>(*other);
        }
    }
    return _data != nullptr;
}

void Skeleton::Restart() {
    _tracks.clear();
    if (!Load()) return;
    if (!first.empty()) {
        Once(first);
    } else if (!animation.empty()) {
        Set(animation);
    }
    // Shows the new pose at once, without waiting for a Step.
    Pose();
}

void Skeleton::SetSkin(const std::string& name) {
    skin = name;
    // Bones hold only picture numbers, so the next Draw shows the skin without a new pose.
    Load();
}

Skeleton::Entry Skeleton::Find(const std::string& name, bool loop) const {
    const auto found = _data->animations.find(name);
    if (found == _data->animations.end()) {
        base::LogError("{}: {} has no animation '{}'", Owner().Path(), motion.Name(), name);
        return {};
    }
    // Both pointers lead into _data and are valid only as long as it is held.
    return {&found->second, &found->first, loop};
}

Skeleton::Track& Skeleton::TrackAt(int track) {
    if (track < 0) throw base::BadCall("tracks count from 0");
    // Asking for track 2 of an empty figure makes tracks 0 and 1 as well, which stay idle.
    if (_tracks.size() <= size_t(track)) _tracks.resize(size_t(track) + 1);
    return _tracks[size_t(track)];
}

void Skeleton::Set(const std::string& name, bool loop, int track) {
    if (!Load()) return;
    Entry entry = Find(name, loop);
    if (!entry.animation) return;
    TrackAt(track).next.clear();
    Start(track, entry);
}

void Skeleton::Add(const std::string& name, bool loop, float delay, int track) {
    if (!Load()) return;
    Entry entry = Find(name, loop);
    if (!entry.animation) return;
    entry.delay = delay;
    // On an idle track there is nothing to wait for, so it starts at once whatever its delay.
    if (TrackAt(track).now.animation) {
        _tracks[size_t(track)].next.push_back(entry);
    } else {
        Start(track, entry);
    }
}

void Skeleton::Once(const std::string& name) {
    Set(name, false);
    // Without an animation to return to, the figure stays in the last moment of this one.
    if (!animation.empty()) Add(animation);
}

void Skeleton::Clear(int track) {
    // A negative track becomes a huge number here and fails the check too.
    if (size_t(track) < _tracks.size()) _tracks[size_t(track)] = {};
}

void Skeleton::SetupPose() {
    if (!Load()) return;
    // The tracks are emptied but not removed, so a later Join doesn't take them for a fresh figure
    // and restart.
    for (auto& track : _tracks) track = {};
    Pose();
}

void Skeleton::Start(int index, Entry entry) {
    // A handler of Started may make the figure load other data; this keeps the name it is given
    // alive.
    const auto data = _data;
    Track& track = TrackAt(index);
    track.former = track.now;
    track.now = entry;
    // Fades in from 0 only if something played before and the data has a mixing time; otherwise it
    // counts in full at once.
    track.mixed = track.former.animation && _data->mix > 0 ? 0 : 1;
    // A new number for every start lets Play notice that a handler has replaced the animation,
    // even by the same one.
    track.entry = ++_entries;
    Started.Guarded(*entry.name);
}

// Asks the motion itself, so it answers before anything is loaded into the figure.
bool Skeleton::Has(std::string_view name) const { return motion.Get() && motion->animations.contains(name); }

float Skeleton::Duration(std::string_view name) const {
    const auto* found = motion.Get() ? motion->animations.Find(name) : nullptr;
    return found ? found->length : 0;
}

const std::string& Skeleton::Playing(int track) const {
    static const std::string none;
    return size_t(track) < _tracks.size() && _tracks[size_t(track)].now.name ? *_tracks[size_t(track)].now.name : none;
}

float Skeleton::Time(int track) const { return size_t(track) < _tracks.size() ? _tracks[size_t(track)].now.time : 0; }

// --- Each frame ---

void Skeleton::Step(float seconds) {
    if (!Load()) return;
    const auto data = _data;  // handlers may take it away
    // The number of tracks is read anew each time, as handlers may add or clear some. A negative
    // speed stands still.
    for (size_t i = 0; i < _tracks.size(); i++) Play(int(i), seconds * std::max(speed, 0.0f));
    // Only this Pose lets time pass for the springs; those from Join or Restart must not move
    // them. Speed is left out, so swinging keeps its pace when animations run faster.
    _passed = seconds;
    Pose();
    _passed = 0;
}

void Skeleton::Play(int index, float seconds) {
    // Handlers may set other animations; then this one is over.
    const auto isChanged = [this, index, before = _tracks[size_t(index)].entry] {
        // The size comes first, because loading other data removes all tracks.
        return size_t(index) >= _tracks.size() || _tracks[size_t(index)].entry != before;
    };
    Track& track = _tracks[size_t(index)];
    if (!track.now.animation) return;
    if (track.mixed < 1) {
        // With a mix of 0.2 and frames of 0.05 the fade takes four frames. The former animation
        // moves on meanwhile, but raises no events.
        track.mixed = std::min(1.0f, track.mixed + seconds / _data->mix);
        track.former.Go(seconds);
    }
    const float length = track.now.animation->length;
    const float from = track.now.time, to = from + seconds;
    track.now.total += seconds;
    track.now.time = std::min(to, length);
    // CallEvents leaves out the beginning of its window, so the first step begins at -1 to include
    // events at time 0.
    CallEvents(index, track.now.total <= seconds ? -1 : from, track.now.time);
    if (isChanged()) return;
    if (to >= length && !track.now.isDone) {
        // A loop completes in every round; any other only once, as isDone then bars the way.
        track.now.isDone = !track.now.loop || length <= 0;
        Completed.Guarded(*track.now.name);
        if (isChanged()) return;
        // A follower without delay takes over at the end, even of a loop, and gets the overshoot:
        // at length 1, a step from 0.98 to 1.03 starts it 0.03 late.
        if (!track.next.empty() && track.next.front().delay <= 0) return StartNext(index, to - length);
        if (!track.now.isDone) {
            track.now.time = std::fmod(to, length);
            CallEvents(index, -1, track.now.time);
            if (isChanged()) return;
        }
    }
    if (track.next.empty()) return;
    const float delay = track.next.front().delay;
    // A delay counts from the start of the current animation, through all its rounds. Without one,
    // this catches a follower that was queued after the end.
    if (delay > 0 ? track.now.total >= delay : track.now.isDone)
        StartNext(index, delay > 0 ? track.now.total - delay : 0);
}

void Skeleton::Entry::Go(float seconds) {
    time += seconds;
    if (loop && animation->length > 0) time = std::fmod(time, animation->length);
}

void Skeleton::StartNext(int index, float late) {
    auto& next = _tracks[size_t(index)].next;
    // Copied and taken out of the queue before Start, whose handlers may change the queue.
    Entry entry = next.front();
    next.erase(next.begin());
    entry.time = entry.total = late;
    Start(index, entry);
}

void Skeleton::CallEvents(int index, float from, float to) {
    const Data::Animation& animation = *_tracks[size_t(index)].now.animation;
    for (const auto& event : animation.Events()) {
        // Events go on to the end of the window even if a handler sets something else; Step holds
        // the data that they lie in.
        if (event.time > from && event.time <= to) Happened.Guarded(event);
    }
}

void Skeleton::Pose() {
    if (!_data) return;
    for (size_t i = 0; i < _bones.size(); i++) {
        _bones[i] = {};
        _bones[i].picture = _data->list[i]->visible ? _data->list[i]->picture : -1;
    }
    for (const Track& track : _tracks) {
        // The former is laid down in full and the present one blended over it, so a mixed of 0.25
        // gives a quarter of the new.
        if (track.mixed < 1) Apply(track.former, 1);
        if (track.now.animation) Apply(track.now, track.mixed);
    }
    // Parents have to come before their children in this order, since a child builds on its
    // parent's finished matrix and opacity.
    for (const int index : _data->order) {
        const Data::Bone& bone = *_data->list[size_t(index)];
        Posed& posed = _bones[size_t(index)];
        // Before the matrix is built, as it adds to the angle.
        if (bone.loose > 0 && bone.above >= 0) SwingBone(size_t(index), _bones[size_t(bone.above)].world);
        const float turn = Radians(posed.angle), c = std::cos(turn), s = std::sin(turn);
        const Vec2 size = posed.stretch * posed.scale, at = bone.place + posed.by;
        const Matrix local{{c * size.x, s * size.x, 0, 0, -s * size.y, c * size.y, 0, 0, 0, 0, 1, 0, at.x, at.y, 0, 1}};
        posed.world = bone.above < 0 ? local : _bones[size_t(bone.above)].world * local;
        if (bone.above >= 0) posed.alpha *= _bones[size_t(bone.above)].alpha;
    }
}

void Skeleton::SwingBone(size_t index, const Matrix& parent) {
    const Data::Bone& bone = *_data->list[index];
    Swing& swing = _swings[index];
    const Vec2 joint = parent.Point(bone.place).Xy(), along = parent.Direction({1, 0, 0}).Xy();
    const float around = Degrees(std::atan2(along.y, along.x));
    if (swing.isKnown && _passed > 0) {
        // The turn that would leave its tip where it was.
        const Vec2 tip = bone.tip.Rotated(around), moved = joint - swing.joint;
        const float lever = std::max(tip.LengthSquared(), 1.0f);
        // With the tip at (100, 0) and the joint moved up by 10, the turn is 10 / 100 radians,
        // about 5.7 degrees, and the bone lags behind by that times loose. The lower bound of
        // lever keeps a tip at the joint from dividing by 0.
        const float late = DeltaAngle(swing.around, around) + Degrees((tip.x * moved.y - tip.y * moved.x) / lever);
        swing.angle = std::clamp(swing.angle - late * bone.loose, -40.0f, 40.0f);
        // A spring with some friction, in steps that it can stand.
        constexpr float stiffness = 320, friction = 9;
        // At most 0.2 seconds are made up, in steps of up to 0.01, so one long frame can't throw
        // the spring out of bounds.
        for (float rest = std::min(_passed, 0.2f); rest > 0; rest -= 0.01f) {
            const float step = std::min(rest, 0.01f);
            swing.speed -= (swing.angle * stiffness + swing.speed * friction) * step;
            swing.angle += swing.speed * step;
        }
    }
    // Noted even when no time passes, so a jump followed by a bare Pose isn't taken for movement.
    // The first time there is nothing to compare with, and the bone hangs still.
    swing.around = around;
    swing.joint = joint;
    swing.isKnown = true;
    _bones[index].angle += swing.angle;
}

void Skeleton::Apply(const Entry& entry, float weight) {
    for (const auto& track : entry.animation->bound) {
        Posed& bone = _bones[size_t(track.bone)];
        if (track.part == Data::Part::Picture) {
            // Pictures can't be blended, so they change at half the weight.
            if (weight < 0.5f) continue;
            // The last key reached wins. The keys must be sorted by time, and before the first one
            // the picture stays.
            for (size_t i = 0; i < track.pictures.size() && track.pictures[i].first <= entry.time; i++) {
                bone.picture = track.pictures[i].second;
            }
            continue;
        }
        // The order must match the values of Data::Part, which serve as the index.
        float* const numbers[] = {&bone.by.x,      &bone.by.y,      &bone.angle, &bone.scale,
                                  &bone.stretch.x, &bone.stretch.y, &bone.alpha};
        float& number = *numbers[size_t(track.part)];
        number = Lerp(number, track.course->curve.At(entry.time), weight);
    }
}

// --- Drawing ---

void Skeleton::Draw(Renderer& renderer, DrawStyle style) {
    if (!_data) return;
    const Matrix world = mirrored ? Owner().ToWorld() * Matrix::Scaling({-1, 1, 1}) : Owner().ToWorld();
    // Drawn in the order of the list, later ones on top, which need not be the order of parents
    // and children.
    for (size_t i = 0; i < _bones.size(); i++) {
        const Posed& bone = _bones[i];
        const Sprite* picture = bone.picture < 0 ? nullptr : _pictures[size_t(bone.picture)].Get();
        if (!picture || bone.alpha <= 0) continue;
        style.color = color.WithAlpha(color.a * bone.alpha);
        // Other pictures of a bone were drawn in the same space, so they find their own place.
        const Vec2 off = Data::PivotOf(*picture) - _data->list[i]->at;
        renderer.Draw(*picture, world * bone.world * Matrix::Translation({off.x, -off.y}), style);
    }
}

Matrix Skeleton::BoneToWorld(std::string_view name) const {
    const int bone = _data ? _data->FindBone(name) : -1;
    const Matrix world = mirrored ? Owner().ToWorld() * Matrix::Scaling({-1, 1, 1}) : Owner().ToWorld();
    // An unknown bone gives the place of the figure itself.
    return bone < 0 ? world : world * _bones[size_t(bone)].world;
}

void FollowBone::OnLateUpdate() {
    const auto* followed = skeleton ? skeleton.Get() : GetComponentInParent<Skeleton>();
    if (!followed) return;
    const Matrix at = followed->BoneToWorld(bone);
    Owner().SetPosition(at.Position());
    if (!turns) return;
    const Vec3 ahead = at.Direction({1, 0, 0});
    const float angle = Degrees(std::atan2(ahead.y, ahead.x));
    // Mirroring turns the bone's x axis around: an unturned bone points to 180 degrees, and 180
    // more makes it upright again.
    Owner().SetRotation(Quaternion::AxisAngle({0, 0, 1}, followed->mirrored ? angle + 180 : angle));
}

}  // namespace engine
