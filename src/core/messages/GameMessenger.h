#pragma once

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "core/time/ITickSystem.h"

#include <deque>
#include <memory>
#include <typeindex>

namespace Zelk {

// A message from the server side to one of the long-lived services, mostly with a command to carry out there.
class IGameMessage {
public:
    virtual ~IGameMessage() = default;
    virtual bool IsValid() const { return true; }  // otherwise nobody gets it
};

class IGameMessageListener {
public:
    virtual ~IGameMessageListener() = default;
    virtual void OnMessage(const IGameMessage& message) = 0;
};

// Hands each message to those who asked for exactly its class. A listener that throws is logged, and the sender never
// hears of it.
class GameMessenger : public base::Service, public ITickable {
public:
    template <class M>
    void Subscribe(IGameMessageListener* listener) {
        _listeners[std::type_index(typeid(M))].Add(listener, &IGameMessageListener::OnMessage);
    }
    template <class M>
    void Unsubscribe(IGameMessageListener* listener) {
        _listeners[std::type_index(typeid(M))].Remove(listener, &IGameMessageListener::OnMessage);
    }

    void TriggerMessage(const IGameMessage& message);                // at once
    void QueueMessage(std::unique_ptr<const IGameMessage> message);  // with the next tick
    void Tick() override;

private:
    base::OrderedMap<std::type_index, base::Event<const IGameMessage&>> _listeners;
    std::deque<std::unique_ptr<const IGameMessage>> _messages;
};

}  // namespace Zelk
