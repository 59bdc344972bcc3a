/*
 * Gathers what the map shows of one point of interest from its config row, the localized texts,
 * the locks and, if present, the service of the sights.
 */
#include "meta/city/CitySight.h"

#include "config/IConfig.h"
#include "config/tables/Map.h"
#include "core/text/ILocalizationManager.h"
#include "logic/locks/ILockManager.h"

namespace Zelk {

std::optional<CitySight> CitySight::Find(const IContext& context, const std::string& entityUid) {
    const auto row = context.Resolve<IConfig>()->Get<POIEntityConfig>(entityUid);
    if (!row) return std::nullopt;
    // Asked for with Find, since this service may be absent; the null is tested below before it is
    // called.
    const auto sights = context.Find<ICitySights>();
    return CitySight{.Uid = entityUid,
                     .Name = context.Resolve<ILocalizationManager>()->getLocalizedText(row->Name),
                     .IconName = row->Icon,
                     .IsLocked = context.Resolve<ILockManager>()->IsLocked(entityUid, LockItemType::POI),
                     .WasVisited = sights && sights->WasVisited(entityUid)};
}

}  // namespace Zelk
