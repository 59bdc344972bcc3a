#pragma once

#include "base/Log.h"
#include "core/collections/FixedSizeQueue.h"

namespace Zelk {

// What waits for a service that is not ready. That may never change, so the oldest give way to the newest.
template <class T>
class SinkQueue {
public:
    void Add(T item) { _items.Enqueue(std::move(item)); }
    bool IsEmpty() const { return _items.begin() == _items.end(); }

    // Hands over all, in their order. One that fails is logged and stops no other.
    template <class Send>
    void Replay(Send send) {
        for (const T& item : std::exchange(_items, FixedSizeQueue<T>(mostItems))) base::Guard([&] { send(item); });
    }

private:
    static constexpr int mostItems = 1000;
    FixedSizeQueue<T> _items{mostItems};
};

}  // namespace Zelk
