#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"

namespace Zelk {

// Asks its layout for the height at which the picture beside it keeps its shape, once that has given it its width.
class ImageSizeFitter : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnEnable() override { Start(Fit()); }

private:
    base::Async<> Fit();
};

}  // namespace Zelk
