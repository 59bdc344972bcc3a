/*
 * Looks up what one theme puts in a place or uses for a curtain; the first match wins.
 */
#include "ui/themes/ThemeDefinition.h"

namespace Zelk {

DESCRIBE(ThemeMapping, FIELD(placementId), FIELD(obj), FIELD(additionalFilter));
DESCRIBE(TransitionMapping, FIELD(name), FIELD(themedPrefab));
DESCRIBE(ThemeDefinition, FIELD(themeMapping), FIELD(transitionMappings), FIELD(HSVAdjust));

std::string ThemeDefinition::GetThemedName(ThemePlacementId placementId, const std::string& additionalFilter) const {
    // A theme on trial replaces this list altogether, so a place it lacks stays empty. The filter
    // must be equal: an empty one finds only mappings without a filter.
    for (const auto& mapping : OnTrial ? OnTrial->themeMapping : themeMapping) {
        if (mapping.placementId == placementId && mapping.additionalFilter == additionalFilter) return mapping.obj;
    }
    return {};
}

std::string ThemeDefinition::GetTransitionPrefab(const std::string& name) const {
    const auto found = std::ranges::find(transitionMappings, name, &TransitionMapping::name);
    return found != transitionMappings.end() ? found->themedPrefab : "";
}

}  // namespace Zelk
