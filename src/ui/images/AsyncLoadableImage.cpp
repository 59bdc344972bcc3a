/*
 * Hides the Image, loads a sprite by name and shows it on the Image and its secondary ones. A
 * sprite at hand goes on directly.
 */
#include "ui/images/AsyncLoadableImage.h"

namespace Zelk {

using engine::Asset, engine::Sprite;

DESCRIBE(AsyncLoadableImage, BASE(AsyncLoadable), FIELD(_secondaryImages));

void AsyncLoadableImage::Show(const std::string& spriteName) {
    if (spriteName == LoadedName()) return;
    Image().SetEnabled(false);
    Load<Sprite>(spriteName, [this](Asset<Sprite> sprite) { SetSprite(sprite); });
}

void AsyncLoadableImage::Show(const Asset<Sprite>& sprite) {
    // Stops a load under way, which would otherwise replace this sprite, and forgets the name, so
    // that it can be shown again.
    Release();
    SetSprite(sprite);
}

void AsyncLoadableImage::Hide() {
    Release();
    Image().sprite = {};
    Image().SetEnabled(false);
}

void AsyncLoadableImage::SetSprite(const Asset<Sprite>& sprite) {
    Image().sprite = sprite;
    Image().SetEnabled(bool(sprite));
    for (const auto& image : _secondaryImages) {
        if (image) image->sprite = sprite;
    }
}

}  // namespace Zelk
