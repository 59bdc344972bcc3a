/*
 * Lets an animated figure colour grey pictures with its brush. Each SpriteHolder gives its picture
 * a mask and a material of its own; on every update the controller finds the picture under the
 * brush and darkens that mask around the point. The masks touched are remembered, so that the end
 * of the animation has to refill only those.
 */
#include "meta/city/map/GrayBuildingController.h"

#include "engine/ui/RectTransform.h"

namespace Zelk {

DESCRIBE(SpriteHolder, BASE(engine::Component), FIELD(_backGround));
DESCRIBE(GrayBuildingController, BASE(engine::Component), FIELD(_pathWidth), FIELD(_pictures));

static constexpr engine::Color unpainted{1, 0, 0, 1};

void SpriteHolder::SetBackground(engine::Asset<engine::Sprite> sprite) {
    constexpr int maskSize = 256;
    _backGround->sprite = std::move(sprite);
    _brushMask = std::make_shared<engine::Texture>(maskSize, maskSize, engine::Texture::Format::Single);
    _brushMask->Fill(unpainted);
    _brushMask->Apply();
    _backGround->material = std::make_shared<engine::Material>("Sprites-GrayscaleWithMask", "Brush");
    _backGround->material->Set("_BrushMaskTex", _brushMask);
}

void GrayBuildingController::OnEnable() {
    _boneLocator = GetComponentInChildren<engine::FollowBone>();
    if (auto* figure = GetComponent<engine::Skeleton>())
        figure->Completed.Add(this, &GrayBuildingController::ResetMasks);
}

SpriteHolder* GrayBuildingController::GetOverlapedMapFragment(engine::Vec3 point) const {
    for (auto* picture : _pictures->GetComponentsInChildren<SpriteHolder>()) {
        // A picture whose mask has not been made yet is passed over, since there is nothing to
        // paint on.
        if (picture->BrushMask() && picture->Owner().Rect()->Contains(point)) return picture;
    }
    return nullptr;
}

void GrayBuildingController::OnUpdate() {
    if (!_boneLocator) return;
    const engine::Vec3 point = _boneLocator->Owner().Position();
    const SpriteHolder* picture = GetOverlapedMapFragment(point);
    if (!picture) return;
    const engine::Rect bounds = picture->Owner().Rect()->WorldRect();
    // Inserting a mask that is already in the set yields the one that is there, so each is reset
    // once however long it was painted.
    engine::Texture& mask = **_painted.insert(picture->BrushMask()).first;
    // The point becomes a share of the picture and then a pixel: a quarter of the way across a
    // mask 256 wide is pixel 64.
    Paint(mask, (point.Xy() - bounds.Min()) / bounds.Size() * mask.Size(), _pathWidth);
}

// The stroke is strongest along its middle, and grows stronger where the brush rests.
void GrayBuildingController::Paint(engine::Texture& mask, engine::Vec2 at, int radius) {
    for (int y = std::max(0, int(at.y) - radius); y < std::min(mask.Height(), int(at.y) + radius); y++) {
        for (int x = std::max(0, int(at.x) - radius); x < std::min(mask.Width(), int(at.x) + radius); x++) {
            const engine::Vec2 away = engine::Vec2{float(x), float(y)} - at;
            if (away.Length() > float(radius)) continue;
            // The factor is 0 in the middle and grows outwards: with radius 4, a pixel 2 to the
            // side keeps 2 / 8 = 0.25 of its red. It stays below 1 within the circle, so repeated
            // passes keep lowering what is left.
            mask.SetPixel(x, y, mask.GetPixel(x, y) * ((std::abs(away.x) + std::abs(away.y)) / float(2 * radius)));
        }
    }
    mask.Apply();
}

void GrayBuildingController::ResetMasks(const std::string&) {
    for (const auto& mask : std::exchange(_painted, {})) {
        mask->Fill(unpainted);
        mask->Apply();
    }
}

}  // namespace Zelk
