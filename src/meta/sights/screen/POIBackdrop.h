#pragma once

#include "engine/ui/Image.h"

namespace Zelk {

struct POICityPictures {
    DESCRIBED;
    std::string Uid;
    engine::Asset<engine::Sprite> Background, Panorama;
};

// The picture behind all tabs, which fades from one city's to the next.
class POIBackdrop : public engine::Component {
public:
    DESCRIBED;
    // A city without pictures of its own has the last ones.
    const POICityPictures& PicturesOf(const std::string& locationUid) const;
    void Show(const std::string& locationUid);

private:
    std::vector<POICityPictures> _cities;
    base::Ref<engine::Image> _front, _back;
};

}  // namespace Zelk
