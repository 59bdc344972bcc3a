/*
 * Finds the settings for how a race looks and draws its pictures by name. Both go by the event's
 * uid and the same asset key, and a stage's picture takes the end of the stage uid in front of its
 * name.
 */
#include "events/race/RaceEventVisualConfig.h"

namespace Zelk {

DESCRIBE(RaceEventVisualConfig, BASE(EventVisualConfig), FIELD(FinishLineColor), FIELD(ShowEventIcon));

engine::Asset<RaceEventVisualConfig> RaceEventVisualConfig::Of(const IContext& context, const std::string& eventUid) {
    return context.Resolve<GameEventResourceManager>()->GetGenericAsset<RaceEventVisualConfig>(eventUid, Key);
}

engine::SceneObject* ShowRacePicture(EventPictureRenderer& place, const std::string& eventUid,
                                     const std::string& name) {
    return place.RefreshFromConfig<RaceEventVisualConfig>(eventUid, name, RaceEventVisualConfig::Key);
}

void ShowStagePicture(EventPictureRenderer& place, const RaceEvent& race, const std::string& name,
                      const std::string& animation) {
    const std::string prefix = race.Stage().PicturePrefix();
    // Without a prefix the place is left as it is.
    if (prefix.empty()) return;
    ShowRacePicture(place, race.Uid(), prefix + "_" + name);
    if (!animation.empty()) place.SetSpineAnimClipIfCan(race.Uid(), prefix + "_" + name, animation);
}

}  // namespace Zelk
