#pragma once

#include <algorithm>
#include <cassert>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <type_traits>

namespace Zelk {

// Stable, and without the buffer that std::stable_sort allocates: for short lists.
template <class Iterator, class Less>
void InsertionSort(Iterator begin, Iterator end, Less less) {
    for (Iterator next = begin; next != end; ++next)
        std::rotate(std::upper_bound(begin, next, *next, less), next, next + 1);
}

// A list of at most N plain values that lives inside its owner: boards, hits and recorded actions are copied as bytes.
template <class T, int N>
class FixedList {
    static_assert(std::is_trivially_copyable_v<T>);

public:
    using value_type = T;
    using iterator = T*;
    using const_iterator = const T*;

    FixedList() = default;
    FixedList(std::initializer_list<T> items) {
        for (const T& item : items) Add(item);
    }

    int Count() const { return _count; }
    size_t size() const { return _count; }
    bool IsEmpty() const { return _count == 0; }
    bool IsFull() const { return _count == N; }

    // A full list drops what comes after: callers size N by the board, so this is a bug in debug builds only.
    void Add(const T& item) {
        assert(_count < N);
        if (_count < N) begin()[_count++] = item;
    }
    // Keeps one of each, in order of first insertion.
    bool AddOnce(const T& item) {
        if (Contains(item)) return false;
        Add(item);
        return true;
    }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    int IndexOf(const T& item) const {
        for (int i = 0; i < _count; ++i)
            if (begin()[i] == item) return i;
        return -1;
    }
    void RemoveAt(int index) {
        for (int i = index + 1; i < _count; ++i) begin()[i - 1] = begin()[i];
        --_count;
    }
    void Clear() { _count = 0; }

    T& operator[](int index) { return begin()[index]; }
    const T& operator[](int index) const { return begin()[index]; }
    T* begin() { return reinterpret_cast<T*>(_bytes); }
    T* end() { return begin() + _count; }
    const T* begin() const { return reinterpret_cast<const T*>(_bytes); }
    const T* end() const { return begin() + _count; }

    friend bool operator==(const FixedList& a, const FixedList& b) {
        if (a._count != b._count) return false;
        for (int i = 0; i < a._count; ++i)
            if (!(a[i] == b[i])) return false;
        return true;
    }

private:
    int _count = 0;
    alignas(T) std::byte _bytes[sizeof(T) * N];
};

}  // namespace Zelk
