#pragma once

#include "config/tables/Collection.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// Tells what a whole set brings.
class SetRewardBubble : public GenericSpeechBubble {
public:
    DESCRIBED;
    void ShowReward(const CollectionSetConfig& set, const engine::SceneObject& about);

private:
    base::Ref<UIRewardComponent> _prizes;
};

}  // namespace Zelk
