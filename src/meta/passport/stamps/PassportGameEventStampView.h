#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "meta/passport/PassportManager.h"
#include "meta/passport/PassportSeams.h"
#include "ui/widgets/texts/SpeechBubbleTriggerButton.h"

namespace Zelk {

// One of the events page's places: an empty frame with a title, or an event's stamp with its stars.
class PassportGameEventStampView : public engine::Component {
public:
    DESCRIBED;
    static constexpr int MAX_RANK_TO_DISPLAY = 10;
    base::Event<> StampClicked, PoiClicked, RankClicked;

    void ShowEmptySlot(const std::string& title, GenericSpeechBubble& speechBubble);
    // After ShowEmptySlot, once the picture is there. `leadsOn`: to the event's ranking or its sight.
    void ShowStamp(engine::Asset<engine::Sprite> picture, const PassportEvent& event, PassportEventMasteryState mastery,
                   bool leadsOn);

protected:
    void OnCreate() override;

private:
    void PlayStarSpinAndSettleSound();

    base::Ref<engine::SceneObject> _emptySlot, _stamp, _lockedCover;
    base::Ref<engine::Label> _titleText, _competitionEventRankText;
    base::Ref<engine::Image> _background, _mainImage;
    base::Ref<engine::Button> _stampButton, _completionEventPoiButton, _competitionEventRankButton;
    std::vector<base::Ref<engine::SceneObject>> _masteryStarObjects;
    std::vector<engine::Color> _masteryBackgroundColor{{0.5f, 0.5f, 0.5f}, {1, 1, 1}, {1, 235 / 255.f, 4 / 255.f}};
    base::Ref<engine::Animator> _anim;
};

}  // namespace Zelk
