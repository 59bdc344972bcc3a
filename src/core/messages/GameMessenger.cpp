/*
 * Delivers messages by their dynamic class, at once or from a queue that a tick empties in order.
 */
#include "core/messages/GameMessenger.h"

namespace Zelk {

void GameMessenger::TriggerMessage(const IGameMessage& message) {
    if (!message.IsValid()) return;
    if (auto* listeners = _listeners.Find(std::type_index(typeid(message)))) listeners->Guarded(message);
}

void GameMessenger::QueueMessage(std::unique_ptr<const IGameMessage> message) {
    if (message) _messages.push_back(std::move(message));
}

void GameMessenger::Tick() {
    // Also what is queued meanwhile.
    while (!_messages.empty()) {
        // Taken out of the queue first, since a listener may queue more while this message is
        // read.
        auto message = std::move(_messages.front());
        _messages.pop_front();
        TriggerMessage(*message);
    }
}

}  // namespace Zelk
