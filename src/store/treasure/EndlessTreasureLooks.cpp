/*
 * Finds the chests, card colours and discount badge for the treasure window, preferring the
 * current theme's views to the usual ones. Each InUse goes through the same lookup and returns the
 * component on the view's model itself, not a copy, so the caller clones what it wants to place in
 * the scene, as EndlessTreasureItem does with the badge.
 */
#include "store/treasure/EndlessTreasureLooks.h"

#include "engine/scene/Template.h"
#include "ui/themes/IThemeManager.h"

namespace Zelk {

DESCRIBE(TreasureChest, FIELD(VisualType), FIELD(Sprite), FIELD(OpenSprite));
DESCRIBE(EndlessTreasureVisualConfig, BASE(engine::Component), FIELD(_chests));
DESCRIBE(EndlessTreasureColorsConfig, BASE(engine::Component), FIELD(ColorSets));
DESCRIBE(EndlessTreasureItemDiscountBadge, BASE(engine::Component), FIELD(_badgeDiscountText));

// From the theme's view for that place, or else from the usual one.
template <class Look>
static Look& ThemedTreasureLook(IContext& context, ThemePlacementId place, const char* usualView) {
    const auto themed = context.Resolve<IThemeManager>()->GetThemedObject<engine::Template>(place);
    // The usual view serves both when the theme has no view for the place and when its view lacks
    // this component.
    if (Look* look = themed ? themed->Model().template GetComponent<Look>() : nullptr) return *look;
    // There is no further fallback, so the usual view must carry the component on its model.
    return *engine::Asset<engine::Template>(usualView)->Model().GetComponent<Look>();
}

EndlessTreasureVisualConfig& EndlessTreasureVisualConfig::InUse(IContext& context) {
    return ThemedTreasureLook<EndlessTreasureVisualConfig>(context, ThemePlacementId::EndlessTreasure_VisualConfig,
                                                           "treasure/Chests");
}

EndlessTreasureColorsConfig& EndlessTreasureColorsConfig::InUse(IContext& context) {
    return ThemedTreasureLook<EndlessTreasureColorsConfig>(context, ThemePlacementId::EndlessTreasure_ColorsConfig,
                                                           "treasure/Colors");
}

EndlessTreasureItemDiscountBadge& EndlessTreasureItemDiscountBadge::InUse(IContext& context) {
    return ThemedTreasureLook<EndlessTreasureItemDiscountBadge>(context, ThemePlacementId::EndlessTreasure_Item_Badge,
                                                                "treasure/Badge");
}

TreasureChest EndlessTreasureVisualConfig::ChestOf(VisualType type) const {
    const auto found = std::ranges::find(_chests, type, &TreasureChest::VisualType);
    if (found != _chests.end()) return *found;
    base::LogError("Missing sprite configuration for {}", base::ToText(type));
    // A missing Purple falls back to None. If None is missing too, the second call returns an
    // empty chest, which ends the recursion.
    return type == VisualType::None ? TreasureChest() : ChestOf(VisualType::None);
}

engine::Asset<engine::Sprite> EndlessTreasureColorsConfig::GetColorSetByIndex(int place) const {
    const int count = int(ColorSets.size());
    // In C++ the remainder keeps the sign of the place, hence the second step: with 3 colours, -1
    // gives -1, then 2, the last one; 4 gives 1.
    return count > 0 ? ColorSets[size_t((place % count + count) % count)] : engine::Asset<engine::Sprite>();
}

}  // namespace Zelk
