/*
 * Finds the themed view of a royale for a given placement. An asset pack that is not there yet
 * yields null quietly, while a loaded theme without that view is logged, as that is a matter of
 * content.
 */
#include "events/royale/RoyaleEventVisualConfig.h"

#include "core/log/BDebug.h"

namespace Zelk {

DESCRIBE(RoyaleEventVisualConfig, BASE(EventVisualConfig), FIELD(Theme));

engine::Asset<engine::Template>
RoyaleEventVisualConfig::ThemedView(const IContext& context, const std::string& eventUid, ThemePlacementId placement) {
    const auto look =
        context.Resolve<GameEventResourceManager>()->GetGenericAsset<RoyaleEventVisualConfig>(eventUid, Key);
    if (!look) return nullptr;
    const std::string view = look->Theme.GetThemedName(placement, "");
    if (!view.empty()) return engine::Asset<engine::Template>(view);
    BDebug::LogError(LogCat::General, "{} not found for {}", base::ToText(placement), eventUid);
    return nullptr;
}

}  // namespace Zelk
