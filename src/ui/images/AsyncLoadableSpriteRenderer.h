#pragma once

#include "ui/images/AsyncLoadable.h"

namespace Zelk {

// Shows a sprite on the SpriteRenderer beside it once that is loaded.
class AsyncLoadableSpriteRenderer : public AsyncLoadable {
public:
    DESCRIBED;

    AsyncLoadableSpriteRenderer() { _loadingIndicatorEnabled = false; }  // that is for canvases

    void Show(const std::string& spriteName);
};

}  // namespace Zelk
