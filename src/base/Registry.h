#pragma once

#include "base/Describe.h"
#include "base/Log.h"

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

namespace base {

// Tells of a registration that is wrong. Those are made before main(), where nobody could catch an exception.
void AddRegistryMistake(std::string text);
// Throws BadCall with all of them, if there are any. Every program calls this first.
void CheckRegistries();

// All that has registered itself as an Entry, wherever it stands. The type of the entries names the registry, so each
// kind of thing has a struct of its own, and mostly a macro:
//
//     struct Badge { int (*count)(IContext&); };
//     REGISTER(Badge, "tip jar", {CountJars}, 20);               // beside the feature's code
//     for (const auto& [key, order, badge] : Registry<Badge>::All()) …
template <class Entry>
class Registry {
public:
    struct Item {
        std::string key;
        int order;
        Entry entry;
    };

    // A key can be taken once.
    static bool Add(std::string key, Entry entry, int order = 0) {
        if (Find(key)) {
            AddRegistryMistake(TypeName(typeid(Entry)) + " '" + key + "' is registered twice");
            return false;
        }
        const auto place = std::find_if(Items().begin(), Items().end(), [&](const Item& item) {
            return std::tie(item.order, item.key) > std::tie(order, key);
        });
        Items().insert(place, Item{std::move(key), order, std::move(entry)});
        return true;
    }

    // Null if nothing has this key.
    static const Entry* Find(std::string_view key) {
        for (const Item& item : Items()) {
            if (item.key == key) return &item.entry;
        }
        return nullptr;
    }

    // By their order, then by their keys; never as they were linked.
    static const std::vector<Item>& All() { return Items(); }

private:
    static std::vector<Item>& Items() {
        static auto& items = *new std::vector<Item>;  // outlives whatever still asks while the program ends
        return items;
    }
};

// For entries that make something: {MakeShared<ModalsController, TipJarModal>}.
template <class Base, class Made>
std::shared_ptr<Base> MakeShared() {
    return std::make_shared<Made>();
}

}  // namespace base

// REGISTER(Entry, key, entry[, order]), outside of functions.
#define REGISTER(Entry, ...)                                                      \
    [[maybe_unused]] static const bool DESCRIBE_JOIN_(registered_, __COUNTER__) = \
        ::base::Registry<Entry>::Add(__VA_ARGS__)
