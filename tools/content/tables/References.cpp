/*
 * Collects what the rows of a table name elsewhere, so that a caller can look whether it exists.
 * NeedsOf hands each row to a Finder, which descends through the described types and carries two
 * paths along. The field path has no indices or keys and is looked up in the references; the place
 * has them and goes into the Need for the reader. Words of an enumeration are judged on the spot
 * and yield a Need only if unknown, whereas the other targets always yield one. A progression
 * level needs its board besides, whose path is worked out from the row.
 */
#include "content/tables/References.h"

#include "config/tables/Match3.h"
#include "match3/rules/GoalType.h"
#include "match3/rules/TileVocabulary.h"
#include "match3/rules/turn/CellLayerAnalyzer.h"
#include "match3/rules/turn/GoalsSystem.h"

#include <fmt/format.h>

#include <map>

namespace content {

DESCRIBE(Need, FIELD(kind), FIELD(table), FIELD(name), FIELD(place));

namespace {

// Where names is set, the word can be checked right here. Where it is null, kind and table go into
// the Need for others to resolve.
struct Target {
    const char* kind;
    const char* table = "";
    const base::Enumeration& (*names)() = nullptr;
};
// A lambda without captures turns into a plain function pointer, which keeps the Target constexpr.
// The enumeration itself is fetched only when a name is checked.
template <class E>
constexpr Target OneOf{"name", "", []() -> const base::Enumeration& { return EnumerationOf(E{}); }};
constexpr Target text{"table", "FBTextConfig-EN"}, sprite{"sprite"}, sound{"sound"}, view{"view"};
constexpr Target booster{"table", "BoosterConfig"}, level{"table", "FBProgressionLevelConfig"};
constexpr Target assist{"table", "FBAssistSystemConfig"}, dialog{"table", "NarrativeDialogConfig"};
constexpr Target resource{"table", "ResourcesConfig"}, location{"table", "FBLocationConfig"};

// Fields that name something. Of a map it is the keys.
const std::map<std::string, Target> references = {
    {"BoosterConfig.EnumName", OneOf<Zelk::BoosterItem>},
    {"BoosterConfig.Name", text},
    {"BoosterConfig.Description", text},
    {"BoosterConfig.Thumbnail", sprite},
    {"BoosterOfferConfig.BoosterUid", booster},
    {"BoosterOfferConfig.Price.Currencies", resource},
    {"BoosterOfferConfig.Thumbnail", sprite},
    {"GameUpdateConfig.ForceUpdateMessage", text},
    {"GameUpdateConfig.SimpleUpdateMessage", text},
    {"GoalScoreConfig.DamageSourceBonusScores", OneOf<Zelk::DamageSource>},
    {"GoalScoreConfig.SpecialScores", OneOf<Zelk::GoalActionType>},
    {"GoalScoreConfig.TileSpecAdjacentDamage", OneOf<Zelk::TileSpeciality>},
    {"GoalScoreConfig.TileSpecDestroyScores", OneOf<Zelk::TileSpeciality>},
    {"GoalScoreConfig.TileStateDestroyScores.State", OneOf<Zelk::TileState>},
    {"GoalScoreConfig.TileStateHpDecreaseScores.State", OneOf<Zelk::TileState>},
    {"HelpingHandsConfig.DropItemOverrideSpriteName", sprite},
    {"HelpingHandsConfig.FactoidMessage", text},
    {"HelpingHandsConfig.GrandpaMessage", text},
    {"HelpingHandsConfig.SpriteName", sprite},
    {"HintSystemConfig.PowerUpHintTimes", booster},
    {"HintSystemConfig.PowerUpHintMovesLeft", booster},
    {"LeadLevelConfig.Uid", level},
    {"LeadLevelConfig.DropItemSprite", sprite},
    {"LevelAdsConfig.BoostersGacha", booster},
    {"LevelAdsConfig.CurrenciesGacha.CurrencyUid", resource},
    {"LevelAssistWeightsConfig.GoalAssistWeights", OneOf<Zelk::GoalType>},
    {"LevelAssistWeightsConfig.Uid", level},
    {"LevelBundleConfig.Uid", level},
    {"LevelNarrativeConfig.Dialog", dialog},
    {"LevelNarrativeConfig.LevelUid", level},
    {"LevelViewConfig.Uid", level},
    {"LocalNotificationsConfig.Message", text},
    {"LocalNotificationsConfig.Title", text},
    {"LocationConfig.LocationName", text},
    {"Match3SpecialVoiceoversConfig.SoundIds", sound},
    {"Match3SpecialVoiceoversConfig.TextIds", text},
    {"MechanicTargetingConfig.GoalWeightTable", OneOf<Zelk::GoalType>},
    {"MechanicTargetingConfig.Uid", OneOf<Zelk::DamageSource>},
    {"MechanicTargetingConfig.WeightTable", OneOf<Zelk::GeneralizedLayer>},
    {"NarrativeDialogConfig.Dialog.CharacterPrefab", view},
    {"NarrativeDialogConfig.Dialog.NameTag", text},
    {"NarrativeDialogConfig.Dialog.Text", text},
    {"OfferConfig.Price.Currencies", resource},
    {"OfferConfig.Thumbnail", sprite},
    {"ProgressionLevelConfig.AssistSystemUid", assist},
    {"ProgressionLevelConfig.BestExtraGoals", OneOf<Zelk::GoalType>},
    {"ProgressionLevelConfig.BestTileKindGoalsFb", OneOf<Zelk::GoalType>},
    {"ProgressionLevelConfig.BetterExtraGoals", OneOf<Zelk::GoalType>},
    {"ProgressionLevelConfig.BetterTileKindGoalsFb", OneOf<Zelk::GoalType>},
    {"ProgressionLevelConfig.EligibleBoosts", booster},
    {"ProgressionLevelConfig.GoodExtraGoals", OneOf<Zelk::GoalType>},
    {"ProgressionLevelConfig.GoodTileKindGoalsFb", OneOf<Zelk::GoalType>},
    {"ProgressionLevelConfig.LocationUid", location},
    {"ProgressionLevelConfig.StartupBoosts", booster},
    {"ResourcesConfig.Icon", sprite},
    {"ResourcesConfig.Name", text},
    {"SlotMachineOutcomeConfig.Uid", OneOf<Zelk::SlotMachineRewardType>},
    {"SuperBoostProgressConfig.FirstSpeciality", OneOf<Zelk::TileSpeciality>},
    {"SuperBoostProgressConfig.SecondSpeciality", OneOf<Zelk::TileSpeciality>},
    {"SystemConfig.AssistUidAfterIap.AssistUid", assist},
    {"TransitionTipsConfig.TipLocalizedTextUid", text},
};

class Finder {
public:
    std::vector<Need> needs;

    // In the third phrase of dialog "intro", the text has the field
    // "NarrativeDialogConfig.Dialog.Text" and the place "intro.Dialog[2].Text". One entry in the
    // references thus covers the whole list.
    void Walk(const base::Type& type, const void* value, const std::string& field, const std::string& place) {
        switch (type.kind) {
        case base::Kind::String:
            return Add(*static_cast<const std::string*>(value), field, place);
        case base::Kind::Optional:
        case base::Kind::Pointer:
            // An empty optional or a null pointer names nothing. A filled one adds no step to
            // either path, so references are written as if the value stood there directly.
            if (const void* held = type.get(value)) Walk(*type.element, held, field, place);
            return;
        case base::Kind::Class:
            for (const base::Member& member : type.described().Members()) {
                if (member.what != base::Member::What::Field) continue;
                Walk(*member.type, member.At(value), field + "." + member.name, place + "." + member.name);
            }
            return;
        case base::Kind::List: {
            int i = 0;
            // Only the place gets the index, counted from 0; with an index in the field the lookup
            // would fail.
            return type.Each(value, [&](const void*, const void* element) {
                Walk(*type.element, element, field, place + "[" + std::to_string(i++) + "]");
            });
        }
        case base::Kind::Map:
            // The values of a map are not walked, so a name inside one is not found. Keys that are
            // not strings are passed over.
            return type.Each(value, [&](const void* key, const void*) {
                if (type.key->kind != base::Kind::String) return;
                const auto& name = *static_cast<const std::string*>(key);
                Add(name, field, place + "." + name);
            });
        default:
            return;
        }
    }

private:
    // Fields without an entry in the references are ignored, and an empty name counts as a field
    // left out, not as a missing target.
    void Add(const std::string& name, const std::string& field, const std::string& place) {
        const auto found = references.find(field);
        if (found == references.end() || name.empty()) return;
        const Target& target = found->second;
        if (!target.names) {
            needs.push_back({target.kind, target.table, name, place});
        } else if (!target.names().ValueOf(name)) {
            // Here the table holds the name of the enumeration that lacks the word.
            needs.push_back({target.kind, std::string(target.names().Name()), name, place});
        }
    }
};

// The first stage of a level, as the game asks for it. Those of the main road stand in folders of fifty.
std::string BoardOf(const Zelk::ProgressionLevelConfig& row) {
    // On the main road, level 50 gives 49 / 50 * 50 + 1 = 1 and level 51 gives 50 / 50 * 50 + 1 =
    // 51, so the folders are main_1, main_51 and so on. Integer division does the rounding, and a
    // fraction in SortOrder is cut off before it.
    const bool isMain = row.LocationUid.empty();
    const std::string folder =
        isMain ? fmt::format("main_{}", (int(row.SortOrder) - 1) / 50 * 50 + 1) : row.LocationUid;
    // A file name in the row replaces the computed one, but the folder stays the same.
    if (!row.FileNames.empty()) return folder + "/" + row.FileNames.front();
    // Elsewhere the number is what follows the location in the Uid: "park7" in "park" gives "7"
    // and so "park/level_07_01.M3L". The min keeps the start within the Uid, as substr throws
    // beyond its end.
    const std::string number =
        isMain ? fmt::format("{}", row.SortOrder) : row.Uid.substr(std::min(row.LocationUid.size(), row.Uid.size()));
    return fmt::format("{}/level_{:0>2}_01.M3L", folder, number);
}

}  // namespace

std::vector<Need> NeedsOf(const Zelk::ConfigTable& table, const void* rows) {
    Finder finder;
    const std::string name(table.Row().described().Name());
    table.rows->Each(rows, [&](const void* uid, const void* row) {
        const auto& place = *static_cast<const std::string*>(uid);
        // The field path starts with the name of the row type, which is not always the name of the
        // table: references say "ProgressionLevelConfig" where the table has an "FB" in front.
        finder.Walk(*table.rows->element, row, name, place);
        // The cast below holds only for this type.
        if (*table.Row().cpp != typeid(Zelk::ProgressionLevelConfig)) return;
        const auto* played = static_cast<const Zelk::ProgressionLevelConfig*>(table.rows->element->get(row));
        finder.needs.push_back({"level", "", BoardOf(*played), place});
    });
    // A member of a local object is not moved by a plain return; without std::move the list would
    // be copied.
    return std::move(finder.needs);
}

}  // namespace content
