#pragma once

#include "engine/motion/Skeleton.h"
#include "engine/ui/Image.h"

#include <set>

namespace Zelk {

// A picture on the map that is grey wherever no brush has passed.
class SpriteHolder : public engine::Component {
public:
    DESCRIBED;

    void SetBackground(engine::Asset<engine::Sprite> sprite);
    // Its red is 1 where the picture is grey.
    const std::shared_ptr<engine::Texture>& BrushMask() const { return _brushMask; }

private:
    void OnCreate() override { SetBackground(_backGround->sprite); }

    base::Ref<engine::Image> _backGround;
    std::shared_ptr<engine::Texture> _brushMask;
};

// On a figure that paints: the object that follows its brush brings colour to the picture under it. All turns grey
// again at the end of each round of the figure's animation.
class GrayBuildingController : public engine::Component {
public:
    DESCRIBED;

    // `at` is in pixels, and may lie near or beyond the edge.
    static void Paint(engine::Texture& mask, engine::Vec2 at, int radius);

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    SpriteHolder* GetOverlapedMapFragment(engine::Vec3 point) const;
    void ResetMasks(const std::string& animation);

    int _pathWidth = 3;
    base::Ref<engine::SceneObject> _pictures;  // below which the pictures are looked for

    base::Ref<engine::FollowBone> _boneLocator;
    std::set<std::shared_ptr<engine::Texture>> _painted;
};

}  // namespace Zelk
