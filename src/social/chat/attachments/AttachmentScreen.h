#pragma once

#include "engine/ui/Slider.h"
#include "social/chat/attachments/AttachmentPicture.h"
#include "social/chat/reactions/Reactions.h"

namespace Zelk {

// An attachment over the whole screen. A video starts by itself, and the game's music is silent meanwhile.
class AttachmentScreen : public ChatPart {
public:
    DESCRIBED;

    void Show(const ChatMessage& message);
    void Hide();
    bool IsAbout(const ChatMessage& message) const { return _interactions->IsAbout(message); }
    void UpdateMessage(const ChatMessage& message);

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    base::Async<> PlayVideo();
    void ValueChangedListener(float value);

    base::Ref<AttachmentPicture> _picture;
    base::Ref<MessageInteractions> _interactions;
    base::Ref<engine::Button> _closeButton, _playVideoButton, _pauseVideoButton;
    base::Ref<engine::SceneObject> _videoHolder, _failure;
    base::Ref<engine::Label> _sender, _progressTimeText, _durationText;
    base::Ref<engine::Slider> _timeProgressSlider;

    bool _mutesMusic = false;
    bool _isShowingTime = false;  // the slider moves, but not by the player
};

}  // namespace Zelk
