#pragma once

#include "engine/ui/Image.h"
#include "ui/images/AsyncLoadable.h"

namespace Zelk {

// Shows a sprite on the Image beside it once that is loaded.
class AsyncLoadableImage : public AsyncLoadable {
public:
    DESCRIBED;

    void Show(const std::string& spriteName);
    void Show(const engine::Asset<engine::Sprite>& sprite);
    void Hide();

    engine::Image& Image() { return Owner().GetOrAddComponent<engine::Image>(); }

private:
    void SetSprite(const engine::Asset<engine::Sprite>& sprite);

    std::vector<base::Ref<engine::Image>> _secondaryImages;  // a shadow, a glow: they get the same sprite
};

}  // namespace Zelk
