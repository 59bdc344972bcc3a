/*
 * Tells the subclass's Show whether the row is being filled again, and raises Resized only when
 * the height really changes.
 */
#include "social/chat/messages/MessageView.h"

namespace Zelk {

DESCRIBE(MessageView, BASE(ChatPart));

void MessageView::Setup(const ChatMessage& message) {
    _message = message;
    Show(std::exchange(_isSetUp, true));
}

void MessageView::SetHeight(float height) {
    if (height == Height()) return;
    Owner().Rect()->SetSizeDelta({Owner().Rect()->SizeDelta().x, height});
    Resized();
}

}  // namespace Zelk
