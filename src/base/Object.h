#pragma once

#include "base/Error.h"

#include <atomic>
#include <memory>
#include <type_traits>
#include <utility>

namespace base {

class Object;
class AsyncState;

// The small block that outlives an object, so that others can ask whether it is still there.
class Life {
public:
    explicit Life(Object* object) : _object(object) {}
    Object* Get() const { return _object.load(std::memory_order_acquire); }
    void Hold() { _holders.fetch_add(1, std::memory_order_relaxed); }
    void Release() {
        if (_holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
    }

private:
    friend class Object;
    friend class AsyncState;
    std::atomic<Object*> _object;
    std::atomic<int> _holders{1};
    AsyncState* _coroutines = nullptr;  // those that end with the object; main thread only
};

// What others may refer to without owning it: a Ref, an Event and a coroutine all notice when it goes.
// A copy is an object of its own.
class Object {
public:
    Object() = default;
    Object(const Object&) {}
    Object& operator=(const Object&) { return *this; }
    virtual ~Object() { EndLife(); }

    Life& GetLife() const;

protected:
    // Empties all references and drops the object's coroutines now. An owner that destroys a whole family calls this
    // on each first, while their members still stand.
    void EndLife();

private:
    mutable std::atomic<Life*> _life = nullptr;
};

// A service is owned by std::shared_ptr. Its coroutines keep it alive until they end.
class Service : public Object, public std::enable_shared_from_this<Service> {};

template <class T>
const Object* ObjectOf(const T* pointer) {
    if constexpr (std::is_base_of_v<Object, T>) {
        return pointer;
    } else {
        static_assert(std::is_polymorphic_v<T>, "a Ref points to a base::Object, or to an interface of one");
        return dynamic_cast<const Object*>(pointer);
    }
}

// Refers to an object without keeping it alive: empty once the object is gone. T may be any interface of it.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* pointer) : _pointer(pointer) {
        if (!pointer) return;
        const Object* object = ObjectOf(pointer);
        if (!object) throw BadCall("a Ref needs an object");
        _life = &object->GetLife();
        _life->Hold();
    }
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}
    Ref(const Ref& other) : _life(other._life), _pointer(other._pointer) {
        if (_life) _life->Hold();
    }
    Ref(Ref&& other) noexcept
        : _life(std::exchange(other._life, nullptr)), _pointer(std::exchange(other._pointer, nullptr)) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(_life, other._life);
        std::swap(_pointer, other._pointer);
        return *this;
    }
    ~Ref() {
        if (_life) _life->Release();
    }

    T* Get() const { return _life && _life->Get() ? _pointer : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* pointer = Get()) return *pointer;
        throw BadCall(_life ? "the object is gone" : "the reference is empty");
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a.Get(); }

private:
    Life* _life = nullptr;
    T* _pointer = nullptr;
};

}  // namespace base
