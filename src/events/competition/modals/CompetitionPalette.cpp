/*
 * Recolours a window's titles, frames and gradients from the palette in the event's settings, in
 * one call to Apply.
 */
#include "events/competition/modals/CompetitionPalette.h"

#include "events/competition/CompetitionArt.h"

namespace Zelk {

DESCRIBE(CompetitionPalette, BASE(engine::Component), FIELD(_titles), FIELD(_frameOutlines), FIELD(_frameBackgrounds),
         FIELD(_gradients));

void CompetitionPalette::Apply(const CompetitionArt& art) {
    const auto settings = art.Settings();
    // The title colour's alpha tells whether a palette has been filled in. At 0 the window keeps
    // the colours of its own layout.
    if (!settings || settings->EventGenericModalPaletteSettings.TitleColor.a <= 0) return;
    const EventGenericModalPaletteSettings& palette = settings->EventGenericModalPaletteSettings;
    for (const auto& title : _titles) {
        title->color = palette.TitleColor;
        // Title outlines share the frame's outline colour; the palette has none of their own here.
        title->outlineColor = palette.FrameOutlineColor;
    }
    for (const auto& outline : _frameOutlines) outline->color = palette.FrameOutlineColor;
    for (const auto& background : _frameBackgrounds) background->color = palette.FrameBackgroundBaseColor;
    for (const auto& graphic : _gradients) graphic->gradient = palette.FrameBackgroundGradient;
}

}  // namespace Zelk
