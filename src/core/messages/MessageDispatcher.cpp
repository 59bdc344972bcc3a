#include "core/messages/MessageDispatcher.h"

#include "base/Frame.h"

namespace Zelk {

MessageDispatcher::MessageDispatcher() { base::Frame::Messages.Add(this, &MessageDispatcher::DeliverDelayed); }

void MessageDispatcher::Unsubscribe(const base::Object* target) {
    for (auto& channel : _channels) {
        if (channel) channel->RemoveAll(target);
    }
}

void MessageDispatcher::DeliverDelayed() {
    auto held = weak_from_this().lock();  // a message may end the game, and this with it
    std::shared_ptr<Delayed> delayed;
    while (_delayed.Take(delayed)) base::Guard([&] { delayed->Deliver(*this); });
}

}  // namespace Zelk
