#pragma once

#include "base/Event.h"
#include "core/time/DueList.h"

#include <memory>
#include <memory_resource>

namespace Zelk {

// Tells the whole game what happens in it. A message is any small struct:
//
//     struct RemainingMovesChanged { int moves; };
//     void MovesPanel::OnMovesChanged(const RemainingMovesChanged& message) { … }
//
//     _messages->AddListener(this, &MovesPanel::OnMovesChanged);
//     _messages->TriggerEvent(RemainingMovesChanged{12});
//
// Listeners are called in the order in which they came, and are forgotten together with their object. What one of them
// throws reaches the sender. Main thread only.
class MessageDispatcher : public base::Service {
public:
    MessageDispatcher();

    template <class T, class C, class M>
    void AddListener(T* target, void (C::*method)(const M&)) {
        Channel<M>().Add(target, method);
    }
    template <class M, class F>
    void AddListener(const base::Object* owner, F lambda) {
        Channel<M>().Add(owner, std::move(lambda));
    }
    template <class T, class C, class M>
    void RemoveListener(T* target, void (C::*method)(const M&)) {
        Channel<M>().Remove(target, method);
    }
    // All listeners of that object.
    void Unsubscribe(const base::Object* target);

    // Delivers it before it returns.
    template <class M>
    void TriggerEvent(const M& message) {
        Channel<M>()(message);
    }
    template <class M>
    void TriggerEventNextFrame(M message) {
        TriggerEventWithDelay(std::move(message), 0);
    }
    // In seconds of game time. With a sender it can be cancelled.
    template <class M>
    void TriggerEventWithDelay(M message, double seconds, const base::Object* sender = nullptr) {
        std::pmr::polymorphic_allocator<> pool(&_pool);
        _delayed.Add(seconds, std::allocate_shared<DelayedMessage<M>>(pool, sender, std::move(message)));
    }
    // All messages of that type that this sender has on the way.
    template <class M>
    void CancelDelayedEvent(const base::Object* sender) {
        _delayed.RemoveIf([&](auto& delayed) {
            return delayed->sender == sender && sender && dynamic_cast<DelayedMessage<M>*>(delayed.get());
        });
    }

private:
    struct ChannelBase {
        virtual ~ChannelBase() = default;
        virtual void RemoveAll(const base::Object* target) = 0;
    };
    template <class M>
    struct ChannelOf : ChannelBase {
        void RemoveAll(const base::Object* target) override { listeners.RemoveAll(target); }
        base::Event<const M&> listeners;
    };
    struct Delayed {
        explicit Delayed(const base::Object* sender) : sender(sender) {}
        virtual ~Delayed() = default;
        virtual void Deliver(MessageDispatcher& dispatcher) = 0;
        base::Ref<const base::Object> sender;
    };
    template <class M>
    struct DelayedMessage : Delayed {
        DelayedMessage(const base::Object* sender, M message) : Delayed(sender), message(std::move(message)) {}
        void Deliver(MessageDispatcher& dispatcher) override { dispatcher.TriggerEvent(message); }
        M message;
    };

    template <class M>
    base::Event<const M&>& Channel() {
        static const size_t number = _channelCount++;  // the same in every dispatcher
        if (number >= _channels.size()) _channels.resize(number + 1);
        auto& channel = _channels[number];
        if (!channel) channel = std::make_unique<ChannelOf<M>>();
        return static_cast<ChannelOf<M>&>(*channel).listeners;
    }
    void DeliverDelayed();

    static inline size_t _channelCount = 0;
    std::vector<std::unique_ptr<ChannelBase>> _channels;
    std::pmr::unsynchronized_pool_resource _pool;  // a message on its way costs no new memory
    DueList<std::shared_ptr<Delayed>> _delayed;
};

}  // namespace Zelk
