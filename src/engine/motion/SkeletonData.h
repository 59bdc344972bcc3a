#pragma once

#include "engine/assets/Kinds.h"
#include "engine/motion/Clip.h"

namespace engine {

// A figure made of sprites that were drawn in one common space. Each bone holds one; its joint is the sprite's pivot,
// so that nothing needs to be placed by hand.
//
//     {"bones": {"body": {"sprite": "fox_body"}, "head": {"sprite": "fox_head", "parent": "body"}},
//      "animations": {"Nod": {"tracks": {"head:angle": "0:0 0.2:-8 0.5:0"}}}}
class SkeletonData {
public:
    struct Bone {
        DESCRIBED;
        std::string parent;
        Asset<Sprite> sprite;
        std::optional<Vec2> joint;  // in the figure's space, y down as in the drawings; none: the sprite's pivot
        bool visible = true;
        // 0 … 1: how far its tip stays behind when its parent moves, before it swings back: ears, tails, scarves.
        float loose = 0;

        int above = -1;  // the parent's index
        int picture = -1;
        Vec2 at;     // its joint in the figure's space
        Vec2 place;  // from the parent's joint, y up
        Vec2 tip;    // from its own joint, y up
    };

    // What a track changes. Places, angles and sizes count from those of the drawing.
    enum class Part : uint8_t { X, Y, Angle, Scale, ScaleX, ScaleY, Alpha, Picture };
    struct Track {
        int bone;
        Part part;
        const ClipTrack* course;
        std::vector<std::pair<float, int>> pictures;  // -1: none
    };
    struct Animation : Clip {
        DESCRIBED;
        std::vector<Track> bound;
    };

    DESCRIBED;
    Vec2 origin;                                // the point of the figure's space that stands on the object's place
    float mix = 0.15f;                          // seconds from one animation to the next
    base::OrderedMap<std::string, Bone> bones;  // from back to front
    base::OrderedMap<std::string, Animation> animations;
    // By name: which sprites take the place of others.
    base::OrderedMap<std::string, base::OrderedMap<std::string, std::string>> skins;

    void Prepare(const std::string& name);
    int FindBone(std::string_view name) const;  // -1 if there is none
    // A sprite's pivot in the figure's space.
    static Vec2 PivotOf(const Sprite& sprite) {
        return sprite.place + sprite.size * Vec2{sprite.pivot.x, 1 - sprite.pivot.y};
    }

    std::vector<Bone*> list;              // the bones, by index
    std::vector<int> order;               // parents before children
    std::vector<Asset<Sprite>> pictures;  // all that may show

private:
    void PlaceBones(const std::string& name);
    bool Bind(Animation& animation, const ClipTrack& course);
    int AddPicture(const Asset<Sprite>& sprite);
};

}  // namespace engine

ASSET_KIND(engine::SkeletonData);
