#include "level/hooks/LevelAdditions.h"

namespace Zelk {

bool FillLevelSlot(LevelSlot slot, const LevelSlotVisit& visit) {
    const bool takesAll = slot == LevelSlot::StartBadges || slot == LevelSlot::SuccessBadges || slot == LevelSlot::Hud;
    visit.holder.DestroyChildren();
    visit.holder.SetActive(true);  // so that what is put into it is created at once
    bool isFilled = false;
    for (const auto& addition : base::Registry<LevelAddition>::All()) {
        if (addition.entry.slot != slot || (isFilled && !takesAll)) continue;
        base::Guard([&] { isFilled = addition.entry.fill(visit) || isFilled; });
    }
    visit.holder.SetActive(isFilled);
    return isFilled;
}

}  // namespace Zelk
