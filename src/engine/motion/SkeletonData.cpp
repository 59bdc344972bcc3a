/*
 * Turns a figure as it was read into tables for play by index. Prepare numbers the bones in the
 * order of their map, lets PlaceBones work out joints and a parents-first order, then ties each
 * animation track to a bone and a part. That number serves in list, above, order and the bound
 * tracks, so the map of bones must not change afterwards. Names that lead nowhere are logged, and
 * the rest goes on.
 */
#include "engine/motion/SkeletonData.h"

#include "engine/motion/MotionKind.h"

#include <algorithm>

namespace engine {

using Bone = SkeletonData::Bone;
using Animation = SkeletonData::Animation;
DESCRIBE(Bone, FIELD(parent), FIELD(sprite), FIELD(joint), FIELD(visible), FIELD(loose));
DESCRIBE(Animation, BASE(Clip));
DESCRIBE(SkeletonData, FIELD(origin), FIELD(mix), FIELD(bones), FIELD(animations), FIELD(skins));

// Expects list and order to be empty, as both are only appended to.
void SkeletonData::Prepare(const std::string& name) {
    for (auto& [key, bone] : bones) {
        bone.picture = bone.sprite ? AddPicture(bone.sprite) : -1;
        list.push_back(&bone);
    }
    PlaceBones(name);
    for (auto& [key, animation] : animations) {
        animation.Prepare(name + "." + key);
        for (const auto& course : animation.Tracks()) {
            if (!Bind(animation, course)) {
                base::LogError("{}.{}: no track for '{}:{}'", name, key, course.path, course.target);
            }
        }
    }
}

void SkeletonData::PlaceBones(const std::string& name) {
    for (Bone* bone : list) {
        const Sprite* sprite = bone->sprite.Get();
        bone->at = bone->joint.value_or(sprite ? PivotOf(*sprite) : origin);
        const Vec2 middle = sprite ? sprite->place + sprite->size / 2 : bone->at;
        // Twice the way from joint to middle, turned to y up: with the joint at (120, 110) and the
        // middle at (120, 90) it is (0, 40). Without a sprite it is zero.
        bone->tip = Vec2{middle.x - bone->at.x, bone->at.y - middle.y} * 2;
        if (bone->parent.empty()) continue;
        bone->above = FindBone(bone->parent);
        if (bone->above < 0) base::LogError("{}: there is no bone '{}' to hang from", name, bone->parent);
    }
    // A second pass, as a parent may come later in the map than its child and its joint must be
    // known by now.
    for (Bone* bone : list) {
        const Vec2 from = bone->at - (bone->above < 0 ? origin : list[size_t(bone->above)]->at);
        bone->place = {from.x, -from.y};
    }
    // Each in turn whose parent is there already.
    std::vector<bool> isDone(list.size());
    // If head hangs from body but is listed first, round 0 takes body and round 1 head: order is
    // 1, 0. Unless bones form a ring, each round adds at least one.
    for (size_t round = 0; round < list.size() && order.size() < list.size(); round++) {
        for (size_t i = 0; i < list.size(); i++) {
            const int above = list[i]->above;
            if (isDone[i] || (above >= 0 && !isDone[size_t(above)])) continue;
            isDone[i] = true;
            order.push_back(int(i));
        }
    }
    // Those left are in a ring or hang from one; each becomes a root, so that order still holds
    // every bone once.
    for (size_t i = 0; i < list.size(); i++) {
        if (isDone[i]) continue;
        base::LogError("{}: a bone hangs from itself", name);
        list[i]->above = -1;
        order.push_back(int(i));
    }
}

bool SkeletonData::Bind(Animation& animation, const ClipTrack& course) {
    constexpr std::string_view parts[] = {"x", "y", "angle", "scale", "scaleX", "scaleY", "alpha", "sprite"};
    const auto part = std::ranges::find(parts, course.target);
    const int bone = FindBone(course.path);
    if (bone < 0 || part == std::end(parts)) return false;
    // The position in parts becomes the Part, so both must keep the same order: "angle" is 2,
    // Part::Angle.
    Track track{bone, Part(part - parts), &course, {}};
    if (track.part == Part::Picture) {
        for (const auto& [time, sprite] : course.steps) {
            track.pictures.emplace_back(time, sprite == "none" ? -1 : AddPicture(Asset<Sprite>(sprite)));
        }
    }
    if (track.part == Part::Picture ? track.pictures.empty() : !course.isCurve) return false;
    animation.bound.push_back(std::move(track));
    return true;
}

// Equal sprites share one index; entries are only added at the end, so earlier indices stay valid.
int SkeletonData::AddPicture(const Asset<Sprite>& sprite) {
    const auto known = std::ranges::find(pictures, sprite);
    if (known != pictures.end()) return int(known - pictures.begin());
    pictures.push_back(sprite);
    return int(pictures.size()) - 1;
}

int SkeletonData::FindBone(std::string_view name) const {
    int index = 0;
    for (const auto& [key, bone] : bones) {
        if (key == name) return index;
        index++;
    }
    return -1;
}

}  // namespace engine

DEFINE_ASSET_KIND(engine::SkeletonData, engine::MotionKind<engine::SkeletonData>({"bones"}))
