#pragma once

#include "base/Registry.h"
#include "config/IConfig.h"

#include <functional>
#include <map>
#include <set>

// What a feature demands of its tables stands beside it, in a file called ContentRules.cpp. The content compiler is
// built with these files and without the game, so they use only config and the rules of the match.
//
//     static void CheckLives(TablesCheck& check) {
//         check.Refers<LivesConfig>({{"Icon", Named::Sprite}, {"Offer", Named::RowOf<OfferConfig>}});
//         check.Each<LivesConfig>([](const LivesConfig& lives, RowCheck& row) {
//             row.Need(lives.MaxLives > 0, "MaxLives", "needs at least one");
//         });
//     }
//     CONTENT_RULE(CheckLives);
//
// An empty table breaks no rule.
#define CONTENT_RULE(Function) REGISTER(::Zelk::ContentRule, #Function, {Function})

namespace Zelk {

// The kind of thing that a field names.
struct Named {
    const char* asset = nullptr;
    const std::type_info* row = nullptr;
    const base::Enumeration& (*words)() = nullptr;

    static const Named Text, Sprite, Sound, View, Motion, Settings, Board;
    template <class Row>
    static const Named RowOf;
    template <class Enum>
    static const Named OneOf;
};
template <class Row>
constinit const Named Named::RowOf{.row = &typeid(Row)};
template <class Enum>
constinit const Named Named::OneOf{.words = []() -> const base::Enumeration& { return EnumerationOf(Enum{}); }};

struct Finding {
    const std::type_info* row;
    std::string place;  // "bomb.Thumbnail"; empty for the whole table
    std::string text;   // what is wrong, or the name of the asset
    std::string asset;  // not empty: this is no fault, but tells that an asset of that kind is used
};

class TablesCheck;

class RowCheck {
public:
    void Need(bool holds, std::string_view field, std::string_view text);
    void NeedOneOf(std::string_view value, std::string_view field, std::initializer_list<std::string_view> names);
    // No two rows of this walk may have the same value for that field.
    void NeedUnique(const std::string& value, std::string_view field);
    // An empty name is none.
    void Names(const Named& kind, const std::string& name, std::string_view field);

private:
    friend class TablesCheck;
    RowCheck(TablesCheck& check, const std::type_info& row) : _check(check), _row(row) {}
    std::string PlaceOf(std::string_view field) const;

    TablesCheck& _check;
    const std::type_info& _row;
    std::string _uid;
    std::map<std::pair<std::string, std::string>, std::string> _taken;  // field and value → the row that has it
};

class TablesCheck {
public:
    // All that the registered rules find.
    static std::vector<Finding> Run(const IConfig& tables);

    const IConfig& Tables() const { return _tables; }

    template <class Row>
    void Each(const std::function<void(const Row&, RowCheck&)>& checkRow) {
        EachRow(typeid(Row), [&](const void* row, RowCheck& check) { checkRow(*static_cast<const Row*>(row), check); });
    }

    // Fields that name something, by their paths: "Price.Currencies". Lists are walked; of a map it is the keys.
    using References = std::map<std::string, Named>;
    template <class Row>
    void Refers(const References& fields) {
        Refers(typeid(Row), fields);
    }

private:
    friend class RowCheck;
    explicit TablesCheck(const IConfig& tables) : _tables(tables) {}
    bool HasRow(const std::type_info& row, const std::string& uid);
    void EachRow(const std::type_info& row, const std::function<void(const void*, RowCheck&)>& checkRow);
    void Refers(const std::type_info& row, const References& fields);
    void CheckEveryTable();

    const IConfig& _tables;
    std::map<std::type_index, std::set<std::string>> _uids;
    std::vector<Finding> _findings;
};

struct ContentRule {
    void (*check)(TablesCheck& check);
};

}  // namespace Zelk
