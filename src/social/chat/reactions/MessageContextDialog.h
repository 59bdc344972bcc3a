#pragma once

#include "social/chat/messages/MessageList.h"
#include "social/chat/reactions/Reactions.h"

namespace Zelk {

// Opens at a tap on a bubble: the reactions above it, delete or report below. A tap anywhere else closes it.
class MessageContextDialog : public engine::Component {
public:
    DESCRIBED;

    void Show(BaseMessageView& view);
    void Hide();
    bool IsAbout(const ChatMessage& message) const { return _interactions->IsAbout(message); }
    void UpdateMessage(const ChatMessage& message);

protected:
    void OnCreate() override;
    void OnLateUpdate() override { RefreshPosition(); }

private:
    void AnimatedHide();
    void RefreshPosition();

    base::Ref<MessageList> _list;
    base::Ref<MessageInteractions> _interactions;
    base::Ref<engine::Button> _closeButton;
    base::Ref<engine::RectTransform> _above, _below;

    base::Ref<BaseMessageView> _messageView;
    engine::Tween _fade;
};

}  // namespace Zelk
