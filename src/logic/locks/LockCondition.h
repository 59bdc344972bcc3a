#pragma once

#include "base/Registry.h"
#include "config/tables/LockTypes.h"
#include "core/context/IContext.h"

// Says what the rows of one LockConditionType wait for:  LOCK_CONDITION(POI, IsPoiUnlocked, ArgumentInTemplate);
#define LOCK_CONDITION(Type, ...) \
    REGISTER(::Zelk::LockCondition, ::base::ToText(::Zelk::LockConditionType::Type), {__VA_ARGS__})

namespace Zelk {

struct LockItemConfig;

struct LockCondition {
    bool (*isSatisfied)(IContext& context, const LockItemConfig& row);
    // `templateId` names the text for this kind of condition in the form that was asked for. Null: it tells no reason.
    std::string (*reason)(IContext& context, const LockItemConfig& row, const std::string& templateId) = nullptr;
};

}  // namespace Zelk
