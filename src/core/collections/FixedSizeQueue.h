#pragma once

#include "base/Event.h"

#include <deque>

namespace Zelk {

// The last so many of something, the oldest first.
template <class T>
class FixedSizeQueue {
public:
    explicit FixedSizeQueue(int fixedSize) : _fixedSize(fixedSize) {}

    base::Delegate<const T&> OnElementDequeued;  // for each one that a newer one pushes out

    void Enqueue(T element) {
        _queue.push_back(std::move(element));
        if (std::ssize(_queue) <= _fixedSize) return;
        const T oldest = std::move(_queue.front());
        _queue.pop_front();
        OnElementDequeued(oldest);
    }
    const T& Peek() const {
        if (_queue.empty()) throw base::BadCall("the queue is empty");
        return _queue.front();
    }
    bool IsFull() const { return std::ssize(_queue) >= _fixedSize; }
    void Clear() { _queue.clear(); }
    void ChangeSizeAndClear(int newSize) {
        _fixedSize = newSize;
        Clear();
    }

    auto begin() const { return _queue.begin(); }
    auto end() const { return _queue.end(); }

private:
    std::deque<T> _queue;
    int _fixedSize;
};

}  // namespace Zelk
