/*
 * Crossfades two stacked images when the city changes, and looks up a city's pictures by its uid.
 */
#include "meta/sights/screen/POIBackdrop.h"

#include "engine/motion/Tween.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(POICityPictures, FIELD(Uid), FIELD(Background), FIELD(Panorama));
DESCRIBE(POIBackdrop, BASE(engine::Component), FIELD(_cities), FIELD(_front), FIELD(_back));

const POICityPictures& POIBackdrop::PicturesOf(const std::string& locationUid) const {
    const auto own = std::ranges::find(_cities, locationUid, &POICityPictures::Uid);
    // Needs at least one entry in `_cities`, since back() of an empty vector is undefined.
    return own == _cities.end() ? _cities.back() : *own;
}

void POIBackdrop::Show(const std::string& locationUid) {
    const auto& picture = PicturesOf(locationUid).Background;
    if (picture == _front->sprite) return;
    // The first picture has no predecessor, so it also goes behind itself.
    _back->sprite = _front->sprite ? _front->sprite : picture;
    _front->sprite = picture;
    _front->color.a = 0;
    engine::Tween::KillAll(_front->Owner());
    engine::Tween::Fade(*_front, 1, 0.35f);
}

}  // namespace Zelk
