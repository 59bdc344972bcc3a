#pragma once

#include "engine/ui/RectTransform.h"
#include "social/chat/ChatPart.h"

namespace Zelk {

// One row of the chat, as high as its rectangle. The list switches it off while it is out of sight.
class MessageView : public ChatPart {
public:
    DESCRIBED;

    const ChatMessage& Message() const { return _message; }
    // Again whenever the message has changed.
    void Setup(const ChatMessage& message);
    float Height() const { return Owner().Rect()->SizeDelta().y; }
    base::Event<> Resized;
    base::Event<> UsedUp;  // its button has nothing left to do, so the list drops it

protected:
    virtual void Show(bool isUpdate) = 0;
    void SetHeight(float height);

private:
    ChatMessage _message;
    bool _isSetUp = false;
};

}  // namespace Zelk
