#pragma once

#include "ui/images/AsyncLoadableImage.h"
#include "ui/images/AsyncLoadablePrefab.h"

namespace Zelk {

// "store/Picture": what is sold, as its view if it has one, else as its sprite.
class ProductPicture : public engine::Component {
public:
    DESCRIBED;

    void Show(const std::string& icon, const std::string& iconPrefab);

private:
    base::Ref<AsyncLoadableImage> _icon;
    base::Ref<AsyncLoadablePrefab> _iconPrefab;
};

}  // namespace Zelk
