/*
 * Carries out what rules demand of a single row and adds each broken demand as a Finding to the
 * TablesCheck that walks the rows. Demands that take a list of paths go through EachAt, which
 * walks the row once per path; the others judge a value that the rule has already read. EachRow
 * sets the uid and the object before each callback, so a RowCheck speaks for a row only during
 * that call.
 */
#include "config/ConfigTable.h"
#include "config/rules/FieldWalk.h"
#include "config/rules/TablesCheck.h"
#include "config/tables/Boosters.h"
#include "config/tables/Shop.h"
#include "config/tables/System.h"
#include "core/formats/RewardsUtility.h"

#include <fmt/format.h>

namespace Zelk {

namespace {

void CheckRewardItem(RowCheck& row, const std::string& name, std::string_view field) {
    const bool isKnown =
        base::Registry<RewardName>::Find(name) || row.Exists<ResourcesConfig>(name) || row.Exists<BoosterConfig>(name);
    row.Need(isKnown, field, "'" + name + "' is no currency, booster or item");
}

void CheckRewardText(RowCheck& row, const std::string& text, std::string_view field) {
    const auto reward = RewardsUtility::RewardStringToDict(text);
    row.Need(reward.has_value(), field, "needs a reward such as \"regular=50, bomb=1\"");
    // A text that cannot be read has had its one fault above, and the loop then runs over an empty
    // dict.
    for (const auto& [name, amount] : reward.value_or(RewardDict())) {
        CheckRewardItem(row, name, field);
        const RewardName* item = base::Registry<RewardName>::Find(name);
        // Only a registered RewardName has an upper limit. If "cardpack" is registered with 9,
        // "cardpack=10" is a fault, while 10 of a booster pass. An amount of 0 is allowed.
        row.Need(amount >= 0 && (!item || amount <= item->most), field, fmt::format("cannot give {} {}", amount, name));
    }
}

// A number, a flag or a plain record never counts as unset, so NeedSet cannot fail on it. For an
// optional text both visits count: the optional must be filled, and the text in it must not be
// empty.
bool IsUnset(const WalkedField& field) {
    const base::Type& type = field.type;
    if (field.Text()) return field.Text()->empty();
    if (type.kind == base::Kind::List || type.kind == base::Kind::Map) return type.count(field.value) == 0;
    return (type.kind == base::Kind::Optional || type.kind == base::Kind::Pointer) && !type.get(field.value);
}

// Gives nothing for all other types, flags and optionals among them. The callers then put in a
// number that passes, so an absent optional number breaks no rule, while a filled one is judged
// when its content is visited.
std::optional<double> NumberOfField(const WalkedField& field) {
    if (field.type == base::TypeOf<int>()) return *static_cast<const int*>(field.value);
    if (field.type == base::TypeOf<int64_t>()) return double(*static_cast<const int64_t*>(field.value));
    if (field.type == base::TypeOf<float>()) return *static_cast<const float*>(field.value);
    if (field.type == base::TypeOf<double>()) return *static_cast<const double*>(field.value);
    return {};
}

}  // namespace

// constinit fills these before any dynamic initialization runs, so static objects in other files
// can use them whatever the order of linking.
constinit const Named Named::Text{.row = &typeid(TextConfig)}, Named::Sprite{"sprite"}, Named::Sound{"sound"},
    Named::View{"view"}, Named::Motion{"motion"}, Named::Settings{"settings"}, Named::Board{"level"};
constinit const Named Named::Reward{.rule = CheckRewardText}, Named::RewardItem{.rule = CheckRewardItem};
constinit const Named Named::Condition{.ofGame = "condition"}, Named::Formula{.ofGame = "formula"},
    Named::Statements{.ofGame = "statements"}, Named::Action{.ofGame = "action"};

std::string RowCheck::PlaceOf(std::string_view field) const {
    // An empty field stands for the row as a whole and gives the uid alone.
    return field.empty() ? _uid : fmt::format("{}.{}", _uid, field);
}

void RowCheck::Add(Finding::Kind kind, std::string_view field, std::string text, std::string namedAs) {
    _check._findings.push_back({&_row, PlaceOf(field), std::move(text), kind, std::move(namedAs), _uid});
}

bool RowCheck::Exists(const std::type_info& row, const std::string& uid) { return _check.HasRow(row, uid); }

void RowCheck::EachAt(std::initializer_list<std::string_view> paths,
                      const std::function<void(const WalkedField&)>& visit) {
    const base::Type& type = TablesCheck::TableWith(_row).Row();
    for (const std::string_view path : paths) {
        // A path that the type lacks throws here; without this it would match nothing and the
        // demand would seem to be met.
        TablesCheck::NeedField(type, path);
        WalkFields(type, _object, [&](const WalkedField& field) {
            // One path can match several times in a row: "Packs.Price" comes once for each pack,
            // and once more for each price that is there.
            if (field.path == path) visit(field);
        });
    }
}

void RowCheck::Need(bool holds, std::string_view field, std::string_view text) {
    if (!holds) Add(Finding::Kind::Fault, field, fmt::format("{}: {}", PlaceOf(field), text));
}

// "Price is not set for OfferConfig five", "Currencies are not set for Packs Price in IAPStoreVirtualItemPackConfig
// saw".
void RowCheck::NeedSet(std::initializer_list<std::string_view> fields) {
    const std::string_view table = TablesCheck::TableWith(_row).Row().described().Name();
    EachAt(fields, [&](const WalkedField& field) {
        const bool holdsMany = field.type.kind == base::Kind::List || field.type.kind == base::Kind::Map;
        // Cuts the last name off the path: "Packs.Price" leaves "Packs.", which becomes "Packs "
        // for the sentence. A field at the top leaves nothing.
        std::string owners = field.path.substr(0, field.path.size() - field.Name().size());
        std::ranges::replace(owners, '.', ' ');
        Demand(!IsUnset(field), field.place, "{1} {2} not set for {3}{4} {0}", field.Name(),
               holdsMany && field.Name().ends_with('s') ? "are" : "is", owners.empty() ? "" : owners + "in ", table);
    });
}

void RowCheck::NeedNotNegative(std::initializer_list<std::string_view> fields) {
    const std::string_view table = TablesCheck::TableWith(_row).Row().described().Name();
    EachAt(fields, [&](const WalkedField& field) {
        Demand(NumberOfField(field).value_or(0) >= 0, field.place,
               "{1} for {0} is below 0. {1} can't be negative in {2}", field.Name(), table);
    });
}

void RowCheck::NeedPositive(std::initializer_list<std::string_view> fields) {
    EachAt(fields, [&](const WalkedField& field) {
        Need(NumberOfField(field).value_or(1) > 0, field.place, "needs more than 0");
    });
}

void RowCheck::NeedOneOf(std::string_view value, std::string_view field,
                         std::initializer_list<std::string_view> names) {
    // Compares whole texts, and an empty value fails too unless it is in the list.
    Need(std::ranges::count(names, value) > 0, field, fmt::format("needs one of {}", fmt::join(names, ", ")));
}

void RowCheck::NeedUnique(const std::string& value, std::string_view field) {
    // try_emplace keeps the first owner. If rows a, b and c share a value, b and c are both
    // reported, each with a as the one that has it. Empty texts are compared like others.
    const auto [first, isNew] = _taken.try_emplace({std::string(field), value}, _uid);
    Need(isNew, field, fmt::format("'{}' has the same", first->second));
}

// Each member that is set in the kind is acted on, so one kind may ask for several checks. Assets
// and names for the game are only recorded here, without a judgement; the rule, the enum and the
// row are judged at once.
void RowCheck::Names(const Named& kind, const std::string& name, std::string_view field) {
    const auto lacks = [&](std::string_view whole) {
        Add(Finding::Kind::Fault, field, fmt::format("{} has no '{}'", whole, name));
    };
    if (name.empty()) return;
    if (kind.asset) Add(Finding::Kind::Asset, field, name, kind.asset);
    if (kind.ofGame) Add(Finding::Kind::OfGame, field, name, kind.ofGame);
    if (kind.rule) kind.rule(*this, name, field);
    if (kind.words) {
        Demand(kind.words().ValueOf(name).has_value(), field,
               "{1} is not defined for string {2} on {0}. The enum is string defined for {3}", kind.words().Name(),
               name, TablesCheck::TableWith(_row).Row().described().Name());
    }
    // A table that is missing or empty has no uids, so each name that should be found in it
    // becomes a fault.
    if (kind.row && !Exists(*kind.row, name)) lacks(TablesCheck::TableWith(*kind.row).name);
}

}  // namespace Zelk
