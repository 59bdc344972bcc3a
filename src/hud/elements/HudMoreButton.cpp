/*
 * Shows while elements are folded away or laid out, and a tap switches between the two.
 * HudSlotsManager keeps that state and calls Refresh at each rearrangement.
 */
#include "hud/elements/HudMoreButton.h"

#include "engine/ui/Label.h"
#include "hud/elements/HudSlotsManager.h"

namespace Zelk {

DESCRIBE(HudMoreButton, BASE(GenericHudDrivenHudComponent), FIELD(_count), FIELD(_lessSign));

bool HudMoreButton::ShouldBeShown() {
    const auto slots = _context->Resolve<HudSlotsManager>();
    // Once laid out, nothing is folded, yet the button must stay to undo it.
    return slots->FoldedCount() > 0 || slots->IsUnfolded();
}

void HudMoreButton::Refresh() {
    RefreshVisibility();
    const auto slots = _context->Resolve<HudSlotsManager>();
    _lessSign->SetActive(slots->IsUnfolded());
    _count->text = slots->IsUnfolded() ? "" : fmt::format("+{}", slots->FoldedCount());
}

void HudMoreButton::ButtonAction() {
    const auto slots = _context->Resolve<HudSlotsManager>();
    slots->SetUnfolded(!slots->IsUnfolded());
}

}  // namespace Zelk
