#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/themes/PaletteEffects.h"

namespace Zelk {

class CompetitionArt;

// Beside a window's presenter: gives it the colours of the event's settings, if these have any.
class CompetitionPalette : public engine::Component {
public:
    DESCRIBED;
    void Apply(const CompetitionArt& art);

private:
    std::vector<base::Ref<engine::Label>> _titles;
    std::vector<base::Ref<engine::Image>> _frameOutlines, _frameBackgrounds;
    std::vector<base::Ref<GradientGraphic>> _gradients;
};

}  // namespace Zelk
