/*
 * Defines how each kind of lock condition is tested and, for some, how its reason is worded. Every
 * test takes a row of the table and reads the live state through the context; the registrations at
 * the end tie the functions to a LockConditionType. It also makes the check for a restored wonder
 * callable from expressions.
 */
#include "base/Log.h"
#include "config/IConfig.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "logic/bindings/BoundMember.h"
#include "logic/bindings/LuaManager.h"
#include "logic/locks/IBuilder.h"
#include "logic/locks/ILockManager.h"
#include "logic/locks/LockCondition.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

namespace Zelk {

namespace {

bool IsPredicateTrue(IContext& context, const LockItemConfig& row) {
    return context.Resolve<LuaManager>()->CachedEvaluateExpression(ILockManager::GetFirstArg(row));
}

// The expression itself is the id of the text.
std::string PredicateReason(IContext& context, const LockItemConfig& row, const std::string&) {
    return context.Resolve<ILocalizationManager>()->getLocalizedText(ILockManager::GetFirstArg(row), true);
}

bool IsLevelPassed(IContext& context, const LockItemConfig& row) {
    // Any stage above 0 counts as passed, so replaying for a higher stage does not matter to the
    // lock.
    return context.Resolve<ILocationManager>()->GetLevelStage(ILockManager::GetFirstArg(row)) > 0;
}

std::string LevelNameOf(const IConfig& config, const std::string& levelUid) {
    const auto level = config.Get<ProgressionLevelConfig>(levelUid);
    if (level && !level->Name.empty()) return level->Name;
    // Without a name the digits stand in for it: "level120" shows as "120". A missing level is
    // logged only if its uid has another form, as "boss7" would.
    std::string digits;
    std::ranges::copy_if(levelUid, std::back_inserter(digits), [](char sign) { return sign >= '0' && sign <= '9'; });
    // A lock may wait for a level that the main road has yet to reach.
    if (!level && levelUid != "level" + digits) base::LogError("Couldn't find {} in LevelConfig", levelUid);
    return digits;
}

std::string LevelReason(IContext& context, const LockItemConfig& row, const std::string& templateId) {
    const std::string& levelUid = ILockManager::GetFirstArg(row);
    // A blank argument names no level, so no reason is given and the template is not filled with
    // an empty name.
    if (levelUid.find_first_not_of(" \t\r\n") == levelUid.npos) return "";
    const std::string name = LevelNameOf(*context.Resolve<IConfig>(), levelUid);
    return context.Resolve<ILocalizationManager>()->getLocalizedTextWithArgs(templateId, {name});
}

bool IsPoiUnlocked(IContext& context, const LockItemConfig& row) {
    return context.Resolve<IPlayerManager>()->Player()->HasUnlockedPOI(ILockManager::GetFirstArg(row));
}

std::string ArgumentInTemplate(IContext& context, const LockItemConfig& row, const std::string& templateId) {
    return context.Resolve<ILocalizationManager>()->getLocalizedTextWithArgs(templateId,
                                                                             {ILockManager::GetFirstArg(row)});
}

bool IsWonderRestored(IContext& context, const LockItemConfig& row) {
    const std::string& wonder = ILockManager::GetFirstArg(row);
    if (wonder.empty()) {
        base::LogError("{} has missing placeable argument", row.Uid);
        return false;
    }
    // The builder may be absent from the context; the wonder then counts as not restored and the
    // row stays unsatisfied.
    const auto builder = context.Find<IBuilder>();
    return builder && builder->HasBuilding(wonder);
}

}  // namespace

LOCK_CONDITION(Predicate, IsPredicateTrue, PredicateReason);
LOCK_CONDITION(Match3Level, IsLevelPassed, LevelReason);
// Never satisfied, so such a row cannot open its item; only another row for the same item can. It
// has no reason text.
LOCK_CONDITION(Location, [](IContext&, const LockItemConfig&) { return false; });
// Satisfied at any time, and since rows are alternatives, one such row is enough to open its item.
LOCK_CONDITION(Building, [](IContext&, const LockItemConfig&) { return true; }, ArgumentInTemplate);
LOCK_CONDITION(POI, IsPoiUnlocked, ArgumentInTemplate);
LOCK_CONDITION(Placeable, IsWonderRestored);

BOUND_MEMBER("builder:HasBuilding", &IBuilder::HasBuilding);

}  // namespace Zelk
