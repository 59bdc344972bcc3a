#pragma once

#include "core/context/IContext.h"

#include <functional>

namespace Zelk {

// A service that makes a new T whenever it is asked. The product belongs to whoever asked, and is initialised with the
// context that holds the factory:
//
//     level.AddServiceToRegister<Factory<IWalker, int>>(Factory<IWalker, int>::Of<Walker>());
//     std::shared_ptr<IWalker> walker = context.Resolve<Factory<IWalker, int>>()->Make(3);
template <class T, class... Args>
class Factory : public base::Service, public IContextInitializable {
public:
    explicit Factory(std::function<std::shared_ptr<T>(Args...)> make) : _make(std::move(make)) {}

    template <class Made = T>
    static std::shared_ptr<Factory> Of() {
        return std::make_shared<Factory>([](Args... args) { return std::make_shared<Made>(std::move(args)...); });
    }

    void InitializeByContext(IContext& context) override { _context = &context; }

    std::shared_ptr<T> Make(Args... args) const {
        auto product = _make(std::move(args)...);
        if constexpr (std::is_polymorphic_v<T>) {
            if (auto* wanting = dynamic_cast<IContextInitializable*>(product.get()))
                wanting->InitializeByContext(*_context);
        }
        return product;
    }

private:
    std::function<std::shared_ptr<T>(Args...)> _make;
    base::Ref<IContext> _context;
};

}  // namespace Zelk
