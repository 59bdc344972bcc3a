/*
 * Opens a speech bubble about a set, and fills in the reward only if the bubble is really shown.
 */
#include "collection/album/SetRewardBubble.h"

namespace Zelk {

DESCRIBE(SetRewardBubble, BASE(GenericSpeechBubble), FIELD(_prizes));

void SetRewardBubble::ShowReward(const CollectionSetConfig& set, const engine::SceneObject& about) {
    ShowSpeechBubble("COLLECTION_SET_REWARD", about);
    if (IsShown()) _prizes->SetupReward(set.Reward);
}

}  // namespace Zelk
