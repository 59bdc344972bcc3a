/*
 * Loads a sprite by name for the world's renderer, and does nothing if that name is already loaded
 * or loading.
 */
#include "ui/images/AsyncLoadableSpriteRenderer.h"

#include "engine/scene/Drawable.h"

namespace Zelk {

using namespace engine;

DESCRIBE(AsyncLoadableSpriteRenderer, BASE(AsyncLoadable));

void AsyncLoadableSpriteRenderer::Show(const std::string& spriteName) {
    if (spriteName == LoadedName()) return;
    base::Ref renderer = &Owner().GetOrAddComponent<SpriteRenderer>();
    // Off until the sprite arrives, and still off if the load fails.
    renderer->SetEnabled(false);
    Load<Sprite>(spriteName, [renderer](Asset<Sprite> sprite) {
        renderer->sprite = std::move(sprite);
        renderer->SetEnabled(true);
    });
}

}  // namespace Zelk
