#pragma once

#include "core/text/ILocalizationManager.h"
#include "social/chat/ChatActions.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// The base of the chat's views: what each of them needs of the game.
class ChatPart : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void InitWithContextInternal(IContext& context) override { _game = &context; }

    bool HasGame();  // false for a view that is looked at by itself
    IContext& Game();
    BrainCloudChatManager& Chat() { return *Game().Resolve<BrainCloudChatManager>(); }
    ChatActions& Actions() { return *Game().Resolve<ChatActions>(); }
    ILocalizationManager& Texts() { return *Game().Resolve<ILocalizationManager>(); }
    bool IsOwn(const ChatMessage& message) { return Chat().IsLocalUser(message.Sender.Id); }

private:
    base::Ref<IContext> _game;
};

}  // namespace Zelk
