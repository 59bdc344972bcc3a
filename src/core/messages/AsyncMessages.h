#pragma once

#include "base/Async.h"
#include "core/messages/MessageDispatcher.h"

// Messages whose sender waits until all listeners have done their part. They reach only those who listen this way.
namespace Zelk {

template <class M>
struct AwaitedMessage {
    const M& message;
    std::vector<base::Async<>>& parts;
};

// The listener takes the message by value, as coroutines do. It stops listening with MessageDispatcher::Unsubscribe.
template <class T, class M>
void AddAsyncListener(MessageDispatcher& messages, T* target, base::Async<> (T::*method)(M)) {
    messages.AddListener<AwaitedMessage<M>>(target, [target, method](const AwaitedMessage<M>& awaited) {
        awaited.parts.push_back((target->*method)(awaited.message));
    });
}

// All listeners begin within the call. It fails as the first of them does.
template <class M>
base::Async<> TriggerEventAsync(MessageDispatcher& messages, const M& message) {
    std::vector<base::Async<>> parts;
    messages.TriggerEvent(AwaitedMessage<M>{message, parts});
    return base::All(parts);
}

}  // namespace Zelk
