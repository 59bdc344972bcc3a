#include "content/tables/References.h"

#include "match3/rules/GoalType.h"
#include "match3/rules/TileVocabulary.h"
#include "match3/rules/turn/GoalsSystem.h"

#include <map>

namespace content {

DESCRIBE(Need, FIELD(kind), FIELD(table), FIELD(name), FIELD(place));

namespace {

struct Target {
    const char* kind;
    const char* table = "";
    const base::Enumeration& (*names)() = nullptr;
};
template <class E>
constexpr Target OneOf{"name", "", []() -> const base::Enumeration& { return EnumerationOf(E{}); }};
constexpr Target text{"table", "FBTextConfig-EN"}, sprite{"sprite"}, sound{"sound"};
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
    {"GoalScoreConfig.DamageSourceBonusScores", OneOf<Zelk::DamageSource>},
    {"GoalScoreConfig.SpecialScores", OneOf<Zelk::GoalActionType>},
    {"GoalScoreConfig.TileSpecAdjacentDamage", OneOf<Zelk::TileSpeciality>},
    {"GoalScoreConfig.TileSpecDestroyScores", OneOf<Zelk::TileSpeciality>},
    {"GoalScoreConfig.TileStateDestroyScores.State", OneOf<Zelk::TileState>},
    {"GoalScoreConfig.TileStateHpDecreaseScores.State", OneOf<Zelk::TileState>},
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
    {"Match3SpecialVoiceoversConfig.SoundIds", sound},
    {"Match3SpecialVoiceoversConfig.TextIds", text},
    {"MechanicTargetingConfig.Uid", OneOf<Zelk::DamageSource>},
    {"NarrativeDialogConfig.Dialog.NameTag", text},
    {"NarrativeDialogConfig.Dialog.Text", text},
    {"ProgressionLevelConfig.AssistSystemUid", assist},
    {"ProgressionLevelConfig.BestTileKindGoalsFb", OneOf<Zelk::GoalType>},
    {"ProgressionLevelConfig.BetterTileKindGoalsFb", OneOf<Zelk::GoalType>},
    {"ProgressionLevelConfig.EligibleBoosts", booster},
    {"ProgressionLevelConfig.GoodTileKindGoalsFb", OneOf<Zelk::GoalType>},
    {"ProgressionLevelConfig.LocationUid", location},
    {"ProgressionLevelConfig.StartupBoosts", booster},
    {"SlotMachineOutcomeConfig.Uid", OneOf<Zelk::SlotMachineRewardType>},
    {"SuperBoostProgressConfig.FirstSpeciality", OneOf<Zelk::TileSpeciality>},
    {"SuperBoostProgressConfig.SecondSpeciality", OneOf<Zelk::TileSpeciality>},
    {"SystemConfig.AssistUidAfterIap.AssistUid", assist},
    {"TransitionTipsConfig.TipLocalizedTextUid", text},
};

class Finder {
public:
    std::vector<Need> needs;

    void Walk(const base::Type& type, const void* value, const std::string& field, const std::string& place) {
        switch (type.kind) {
        case base::Kind::String:
            return Add(*static_cast<const std::string*>(value), field, place);
        case base::Kind::Optional:
        case base::Kind::Pointer:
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
            return type.Each(value, [&](const void*, const void* element) {
                Walk(*type.element, element, field, place + "[" + std::to_string(i++) + "]");
            });
        }
        case base::Kind::Map:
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
    void Add(const std::string& name, const std::string& field, const std::string& place) {
        const auto found = references.find(field);
        if (found == references.end() || name.empty()) return;
        const Target& target = found->second;
        if (!target.names) {
            needs.push_back({target.kind, target.table, name, place});
        } else if (!target.names().ValueOf(name)) {
            needs.push_back({target.kind, std::string(target.names().Name()), name, place});
        }
    }
};

}  // namespace

std::vector<Need> NeedsOf(const Zelk::ConfigTable& table, const void* rows) {
    Finder finder;
    const std::string name(table.Row().described().Name());
    table.rows->Each(rows, [&](const void* uid, const void* row) {
        finder.Walk(*table.rows->element, row, name, *static_cast<const std::string*>(uid));
    });
    return std::move(finder.needs);
}

}  // namespace content
