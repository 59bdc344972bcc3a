#pragma once

#include "base/Enum.h"
#include "config/tables/GameEventGameplayType.h"

namespace Zelk {

// The numbers are saved. Missing: the event has no saved state.
ENUM(GameEventStatus, Missing = -1, None, Active, Accomplished, Failed, AccomplishedZereruvorevViewed,
     AccomplishmentRewardCollected, FailureRewardCollected, Ended, EndRewardCollected,
     AccomplishedAndAllMiletonesCollected)

inline bool IsReadyToLaunch(GameEventStatus status) {
    return status == GameEventStatus::Missing || status == GameEventStatus::None;
}
inline bool ShouldUpdateRemoteData(GameEventStatus status) {
    return status == GameEventStatus::Active || status == GameEventStatus::Ended;
}
inline bool ShouldRunTimer(GameEventStatus status) {
    return status != GameEventStatus::Failed && status != GameEventStatus::FailureRewardCollected &&
           status != GameEventStatus::Ended && status != GameEventStatus::EndRewardCollected;
}

// Whether events of that kind are played on a map of their own.
inline bool IsSideMap(GameEventGameplayType type) {
    return type >= GameEventGameplayType::SideMap && type <= GameEventGameplayType::EndOfContent;
}
inline bool IsPopupCity(GameEventGameplayType type) {
    return type == GameEventGameplayType::PopupCity || type == GameEventGameplayType::NewPopupCity;
}

}  // namespace Zelk
