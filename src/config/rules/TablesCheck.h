#pragma once

#include "base/Format.h"
#include "base/Registry.h"
#include "config/IConfig.h"

#include <climits>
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

class RowCheck;
struct ConfigTable;
struct WalkedField;

// The kind of thing that a field names.
struct Named {
    const char* asset = nullptr;
    const std::type_info* row = nullptr;
    const base::Enumeration& (*words)() = nullptr;
    void (*rule)(RowCheck& row, const std::string& name, std::string_view field) = nullptr;
    const char* ofGame = nullptr;  // what only the whole game can judge: `mossgate --check` asks its NAME_CHECK

    static const Named Text, Sprite, Sound, View, Motion, Settings, Board;
    static const Named Reward, RewardItem;                      // "regular=50, bomb=1", and one name of such a text
    static const Named Condition, Formula, Statements, Action;  // Statements are divided by ";"
    template <class Row>
    static const Named RowOf;
    template <class Enum>
    static const Named OneOf;
};
template <class Row>
constinit const Named Named::RowOf{.row = &typeid(Row)};
template <class Enum>
constinit const Named Named::OneOf{.words = []() -> const base::Enumeration& { return EnumerationOf(Enum{}); }};

// Lets rewards name what is neither a resource nor a booster:  REGISTER(RewardName, "cardpack", {9});
struct RewardName {
    int most = INT_MAX;
};

struct Finding {
    // A Warning stops nothing. The last two are no faults: they tell that something is named which others must know.
    enum class Kind { Fault, Warning, Asset, OfGame };

    const std::type_info* row;
    std::string place;  // "bomb.Thumbnail"; empty for the whole table
    std::string text;   // what is wrong, or what is named
    Kind kind = Kind::Fault;
    std::string namedAs = {};  // "sprite", "condition"
    std::string uid = {};      // of the row
};

class TablesCheck;

class RowCheck {
public:
    void Need(bool holds, std::string_view field, std::string_view text);
    // The same with a sentence of its own, in which {0} is the row's Uid and the arguments follow.
    template <class... Args>
    void Demand(bool holds, std::string_view field, std::string_view sentence, const Args&... args) {
        if (!holds) Add(Finding::Kind::Fault, field, base::Format(sentence, _uid, args...));
    }
    void Warn(std::string_view field, std::string text) { Add(Finding::Kind::Warning, field, std::move(text)); }
    // Fields by their paths. Texts, lists and maps must not be empty, and records not absent.
    void NeedSet(std::initializer_list<std::string_view> fields);
    void NeedNotNegative(std::initializer_list<std::string_view> fields);
    void NeedPositive(std::initializer_list<std::string_view> fields);
    void NeedOneOf(std::string_view value, std::string_view field, std::initializer_list<std::string_view> names);
    // No two rows of this walk may have the same value for that field.
    void NeedUnique(const std::string& value, std::string_view field);
    // An empty name is none.
    void Names(const Named& kind, const std::string& name, std::string_view field);
    template <class Row>
    bool Exists(const std::string& uid) {
        return Exists(typeid(Row), uid);
    }

private:
    friend class TablesCheck;
    RowCheck(TablesCheck& check, const std::type_info& row) : _check(check), _row(row) {}
    std::string PlaceOf(std::string_view field) const;
    void Add(Finding::Kind kind, std::string_view field, std::string text, std::string namedAs = {});
    bool Exists(const std::type_info& row, const std::string& uid);
    void EachAt(std::initializer_list<std::string_view> paths, const std::function<void(const WalkedField&)>& visit);

    TablesCheck& _check;
    const std::type_info& _row;
    const void* _object = nullptr;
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
    friend class ConfigChecker;
    explicit TablesCheck(const IConfig& tables) : _tables(tables) {}
    static ConfigTable TableWith(const std::type_info& row);
    static void NeedField(const base::Type& row, std::string_view path);  // a rule must not misspell it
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
