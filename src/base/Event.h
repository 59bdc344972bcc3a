#pragma once

#include "base/Log.h"
#include "base/Object.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

namespace base {

// Something to call: a method of an object, a lambda that belongs to an object, or a lambda on its own.
// It can be compared, so it can be removed again, and it does nothing once its target is gone.
template <class... Args>
class Delegate {
public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}

    template <class T, class C, class R, class... P>
    Delegate(T* target, R (C::*method)(P...)) : Delegate(target, method, 0) {}
    template <class T, class C, class R, class... P>
    Delegate(const T* target, R (C::*method)(P...) const) : Delegate(const_cast<T*>(target), method, 0) {}

    template <class F>
        requires std::is_invocable_v<F&, Args...>
    Delegate(const Object* owner, F function) : _owner(const_cast<Object*>(owner)), _owned(owner != nullptr) {
        _function = std::make_shared<Function>(std::move(function));
        // Compared by their bytes. One that holds more than pointers and whole numbers, or has gaps between them, is
        // the same as its copies only.
        if constexpr (std::is_empty_v<F> || std::has_unique_object_representations_v<F>) {
            _isSame = [](const Function& one, const Function& other) {
                const F* others = other.template target<F>();
                return others && (std::is_empty_v<F> || std::memcmp(one.template target<F>(), others, sizeof(F)) == 0);
            };
        }
    }
    template <class F>
        requires(std::is_invocable_v<F&, Args...> && !std::is_same_v<std::remove_cvref_t<F>, Delegate>)
    Delegate(F function) : Delegate(nullptr, std::move(function)) {}

    explicit operator bool() const { return (_call || _function) && !IsGone(); }
    // It had a target, and that was destroyed.
    bool IsGone() const { return _owned && !_owner; }
    const Object* Target() const { return _owner.Get(); }

    // Nothing of it is read after the call, which may well destroy it.
    void operator()(Args... args) const {
        if (!*this) return;
        if (_call) return _call(*this, args...);
        auto held = _function;  // it may be removed while it runs
        (*held)(args...);
    }

    bool operator==(std::nullptr_t) const { return !_call && !_function; }
    bool operator==(const Delegate& other) const {
        return _call == other._call && _target == other._target && IsSameFunction(other) &&
               std::memcmp(_method, other._method, sizeof _method) == 0;
    }

private:
    using Function = std::function<void(Args...)>;

    // Two lambdas from one place that hold the same pointers and numbers do the same.
    bool IsSameFunction(const Delegate& other) const {
        if (_function == other._function) return true;
        return _function && other._function && _isSame && _isSame == other._isSame && _owned == other._owned &&
               Target() == other.Target() && _isSame(*_function, *other._function);
    }

    template <class T, class M>
    Delegate(T* target, M method, int) : _target(target) {
        static_assert(std::is_invocable_v<M, T&, Args...>, "the method does not take what this event hands over");
        static_assert(sizeof method <= sizeof _method);
        if (!target) throw BadCall("a handler needs a target");
        _owner = Ref<Object>(const_cast<Object*>(ObjectOf(target)));
        _owned = true;
        std::memcpy(_method, &method, sizeof method);
        _call = [](const Delegate& self, Args... args) {
            M method;
            std::memcpy(&method, self._method, sizeof method);
            (static_cast<T*>(self._target)->*method)(args...);
        };
    }

    Ref<Object> _owner;
    bool _owned = false;
    void* _target = nullptr;
    void (*_call)(const Delegate&, Args...) = nullptr;
    unsigned char _method[2 * sizeof(void*)] = {};
    std::shared_ptr<Function> _function;
    bool (*_isSame)(const Function&, const Function&) = nullptr;
};

// Tells whoever wants to know:  score.Add(this, &Hud::OnScore);  …  score(120);
// The same handler is held once, however often it is added. Raising walks the handlers of that moment: one added
// meanwhile waits for the next time, one removed meanwhile is no longer called.
template <class... Args>
class Event {
    using Handler = Delegate<Args...>;

public:
    template <class T, class M>
    void Add(T* target, M methodOrLambda) {
        Add(Handler(target, std::move(methodOrLambda)));
    }
    void Add(Handler handler) {
        if (!handler) return;
        if (!_list) _list = std::make_shared<List>();
        // Those whose targets are gone leave when somebody comes.
        RemoveIf([](const Handler& held) { return !held; });
        auto& handlers = _list->handlers;
        if (std::find(handlers.begin(), handlers.end(), handler) == handlers.end())
            handlers.push_back(std::move(handler));
    }

    template <class T, class M>
    void Remove(T* target, M method) {
        Remove(Handler(target, method));
    }
    void Remove(const Handler& handler) {
        RemoveIf([&](const Handler& held) { return held == handler; });
    }
    // All handlers of that object.
    void RemoveAll(const Object* target) {
        RemoveIf([&](const Handler& held) { return held.Target() == target; });
    }
    void Clear() {
        RemoveIf([](const Handler&) { return true; });
    }

    bool IsEmpty() const {
        if (!_list) return true;
        return std::none_of(_list->handlers.begin(), _list->handlers.end(), [](auto& held) { return bool(held); });
    }

    void operator()(Args... args) const {
        Walk([&](const Handler& handler) { handler(args...); });
    }
    // A handler that throws is logged, and the others still hear of it.
    void Guarded(Args... args) const {
        Walk([&](const Handler& handler) { Guard([&] { handler(args...); }); });
    }

private:
    struct List {
        std::vector<Handler> handlers;
        int walks = 0;  // while it is walked, places are emptied but stay
    };

    template <class Call>
    void Walk(Call call) const {
        if (!_list) return;
        struct Walking {
            std::shared_ptr<List> list;  // a handler may destroy this event
            ~Walking() {
                if (--list->walks == 0) std::erase(list->handlers, nullptr);
            }
        } walking{_list};
        auto& handlers = walking.list->handlers;
        walking.list->walks++;
        for (size_t i = 0, count = handlers.size(); i < count; i++) call(handlers[i]);
    }
    template <class Test>
    void RemoveIf(Test test) {
        if (!_list) return;
        if (_list->walks == 0) {
            std::erase_if(_list->handlers, test);
        } else {
            for (auto& handler : _list->handlers) {
                if (test(handler)) handler = nullptr;
            }
        }
    }

    std::shared_ptr<List> _list;
};

}  // namespace base
