/*
 * Gives the chat's views their game, calling LazyInit before Game() uses it.
 */
#include "social/chat/ChatPart.h"

namespace Zelk {

DESCRIBE(ChatPart, BASE(ContextedUiBehaviour));

bool ChatPart::HasGame() { return _game && _game->Find<ChatActions>(); }

IContext& ChatPart::Game() {
    LazyInit();
    return *_game;
}

}  // namespace Zelk
