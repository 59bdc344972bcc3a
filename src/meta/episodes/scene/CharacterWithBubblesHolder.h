#pragma once

#include "base/Enum.h"
#include "engine/motion/Skeleton.h"
#include "engine/ui/Button.h"
#include "ui/components/ViewUtilities.h"

namespace Zelk {

// Old Bram the gatekeeper, and Pip.
ENUM(Character, Dizor, Ruvedu);

struct CharacterWithBubble {
    DESCRIBED;
    Zelk::Character Character = Zelk::Character::Dizor;
    base::Ref<engine::Button> Button;
    base::Ref<EpisodeSpeechBubble> Bubble;
    base::Ref<engine::SceneObject> Text;  // in the bubble
    base::Ref<engine::Skeleton> Figure;

    double SilentFrom = 0;
};

// The two who stand in every scene, and what they say.
class CharacterWithBubblesHolder : public engine::Component {
public:
    DESCRIBED;
    base::Event<Character> Tapped;

    // By the ids of texts. Who has no line is passed over. Done when both have finished.
    base::Async<> ShowSpeechBubbles(std::string dizorSpeech, std::string ruveduSpeech);
    void ShowSpeechBubble(Character character, const std::string& speech);
    // Below their feet the bubbles leave in sight what has just been built; above their heads, the HUD. What is being
    // said goes there too.
    void PutBubblesBelow(bool isBelow);
    void Cheer();

protected:
    void OnCreate() override;

private:
    void PopUp(const CharacterWithBubble& entry) const;
    base::Async<> KeepBubbleUp(size_t index);

    std::vector<CharacterWithBubble> _charactersWithBubbles;
    bool _isBelow = false;
    float _aboveY = 250, _belowY = 0;
    float _bubbleShowDuration = 0.15f, _delayBetweenBubbles = 0.5f, _bubbleVisibleTime = 2.5f;
};

}  // namespace Zelk
