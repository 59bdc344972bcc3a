/*
 * Makes untrimmed sprites from whole textures or parts of them, and turns a sprite's pixel
 * rectangle into texture coordinates for drawing.
 */
#include "engine/draw/Sprite.h"

namespace engine {

Sprite Sprite::Of(std::shared_ptr<Texture> texture, float pixelsPerPoint) {
    // Must be read before `texture` is moved away.
    const Vec2 size = texture->Size();
    return Of(std::move(texture), {0, 0, size.x, size.y}, pixelsPerPoint);
}

Sprite Sprite::Of(std::shared_ptr<Texture> texture, const Rect& rect, float pixelsPerPoint) {
    Sprite sprite;
    sprite.texture = std::move(texture);
    sprite.rect = rect;
    // 100 pixels at 2 per point make 50 points.
    sprite.size = rect.Size() / pixelsPerPoint;
    sprite.trim = {0, 0, sprite.size.x, sprite.size.y};
    return sprite;
}

Rect Sprite::Uv() const {
    if (!texture) return {0, 0, 1, 1};
    const Vec2 all = texture->Size();
    return {rect.x / all.x, rect.y / all.y, rect.width / all.x, rect.height / all.y};
}

}  // namespace engine
