#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "social/chat/messages/MessageView.h"

namespace Zelk {

class AsyncAvatar;
class AttachmentPicture;
class LocalizedText;
class MessageReactionsView;

// What a member has written, attached or answered: a bubble as large as its contents, below the sender's name.
class BaseMessageView : public MessageView, public engine::ClickHandler {
public:
    DESCRIBED;

    // One that follows another of the same sender has no name, picture and time.
    void SetHeadless(bool isHeadless);
    const engine::RectTransform& Bubble() const { return *_bubble->Owner().Rect(); }
    base::Event<BaseMessageView&> Clicked;
    base::Event<const ChatMessage&> AttachmentClicked;

    void OnPointerClick(const engine::Pointer& pointer) override;

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void Show(bool isUpdate) override;

private:
    void SetupText();
    void SetupTimestamp();
    void ToggleTranslation();
    void Arrange();

    base::Ref<engine::SceneObject> _senderInfoHolder;
    base::Ref<engine::Label> _name, _timeStampText, _messageText;
    base::Ref<AsyncAvatar> _asyncAvatar;  // the player's own bubbles have neither this nor a name
    base::Ref<engine::Image> _bubble;
    engine::Asset<engine::Sprite> _answerBubble;
    base::Ref<engine::SceneObject> _answerSign;
    base::Ref<AttachmentPicture> _attachment;
    base::Ref<MessageReactionsView> _messageReactionsView;
    base::Ref<engine::Button> _translateButton;

    bool _isHeadless = false, _shouldUseTranslatedText = true;
    int64_t _shownAge = -1;  // minutes
};

}  // namespace Zelk
