#pragma once

#include "base/Registry.h"
#include "core/context/ContextBase.h"
#include "core/log/ClassName.h"

#include <functional>

// A service comes into the game by one line beside its code, which names its class and the interfaces that it answers
// for. Others can resolve it by any of these:
//
//     SERVICE(WalletManager, IWalletManager);
//     SERVICE(WalletAuditor).After("IWalletManager");
//     SERVICE(DbManager).MadeBy([](IContext& game) { return std::make_shared<DbManager>(FileOf(game)); });
//
// It is made and initialised in the slot of app/ServiceSlots.cpp that has one of its names. One that has no slot of its
// own says after which slot it comes.
#define SERVICE(...)                                                                                  \
    [[maybe_unused]] static const ::Zelk::ServiceRegistration DESCRIBE_JOIN_(service_, __COUNTER__) = \
        ::Zelk::ServiceLine<__VA_ARGS__>()

namespace Zelk {

struct ServiceEntry {
    std::vector<std::string> names;  // of its class, then of its interfaces
    std::string after;
    // `game` has the services of the earlier stages.
    std::function<void(ContextBase& context, IContext& game)> add;
};

template <class Made, class... Interfaces>
struct ServiceLine {
    ServiceEntry entry{{ClassName(typeid(Made)), ClassName(typeid(Interfaces))...}};

    ServiceLine() {
        if constexpr (std::is_default_constructible_v<Made>) MadeBy([](IContext&) { return std::make_shared<Made>(); });
    }
    ServiceLine& After(std::string slot) {
        entry.after = std::move(slot);
        return *this;
    }
    // `make` returns a std::shared_ptr, or a plain pointer to a component.
    template <class Make>
    ServiceLine& MadeBy(Make make) {
        entry.add = [make](ContextBase& context, IContext& game) {
            const auto service = make(game);
            (context.AddServiceToRegister<Interfaces>(service), ...);
            context.AddServiceToRegister<Made>(service);
        };
        return *this;
    }
};

struct ServiceRegistration {
    template <class... Types>
    ServiceRegistration(const ServiceLine<Types...>& line) {
        if (!line.entry.add) base::AddRegistryMistake("the service " + line.entry.names[0] + " needs MadeBy");
        base::Registry<ServiceEntry>::Add(line.entry.names[0], line.entry);
    }
};

// A service that is there already, for those that own it together with its context.
template <class T>
std::shared_ptr<T> Share(const IContext& context) {
    return std::static_pointer_cast<T>(context.Resolve<T>()->shared_from_this());
}

}  // namespace Zelk
