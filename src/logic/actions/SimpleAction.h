#pragma once

#include "base/Async.h"
#include "base/OrderedMap.h"
#include "base/Registry.h"
#include "core/context/IContext.h"

// Gives tables, dialogs, promotions and links something to do by name, by one line beside the feature's code:
//
//     static base::Async<> OpenTreasure(IContext& context, ActionParams params) { … params.Or("uid", "default") … }
//     NAMED_ACTION("open_treasure", OpenTreasure);
//     NAMED_ACTION("open_basket", OpenBasket, .CanBeExecuted = IsBasketOnSale);
//     NAMED_ACTION("give_reward", GiveReward, .NeverFromLinks = true);
#define NAMED_ACTION(name, Function, ...) REGISTER(::Zelk::SimpleAction, name, {.Execute = Function, __VA_ARGS__})

namespace Zelk {

struct ActionParams : base::OrderedMap<std::string, std::string> {
    using OrderedMap::OrderedMap;
    ActionParams(OrderedMap params) : OrderedMap(std::move(params)) {}

    std::string Or(std::string_view name, std::string_view otherwise = {}) const {
        const std::string* value = Find(name);
        return std::string(value ? *value : otherwise);
    }
    // Whether a modal is to open at once, and not in its turn.
    bool IsImmediate() const { return Or("immediate") == "true"; }
};

struct SimpleAction {
    // Ends when the action is over in its own sense: a list of actions goes on then. Must end on every path.
    std::function<base::Async<>(IContext& context, ActionParams params)> Execute;
    // Whether a link that opens a modal by this action can do so now. Without it, such links cannot name the action.
    std::function<bool(IContext& context, const ActionParams& params)> CanBeExecuted = nullptr;
    // For what gives things away: anybody can type a link.
    bool NeverFromLinks = false;
};

// Makes the action for a link that names a modal. A room that knows the modals registers it.
struct FallbackAction {
    SimpleAction (*make)(std::string name);
};

}  // namespace Zelk
