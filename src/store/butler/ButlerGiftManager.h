#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "core/formats/RewardsUtility.h"
#include "ui/modals/IModalsManager.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class Level;

// Pip's packed lunch: levels won in a row let the next one start with boosters and moves, as the row of that streak in
// ButlerGiftConfig says. ButlerGiftInLevel.cpp raises and breaks the streak.
class ButlerGiftManager : public base::Service, public IContextInitializable {
public:
    static constexpr const char* LockButlerGiftUid = "butlergift";

    void InitializeByContext(IContext& context) override;

    // What the next level starts with. From a level's first move to its result it is 0.
    int CurrentStreak() const;
    int MaxStreak() const;
    int ButlerWinStreak() const;  // not capped by MaxStreak
    // In the order of its row; empty without one. Only the amount of "extra_move_butler" counts.
    RewardDict GiftsOf(int streak) const;

    bool IsUnlocked() const;
    // Not in a level that is passed already, nor in the pop-up city or with the mayor.
    bool IsUnlockedAndAvailable(const Level& level, ScreenType screen) const;

    base::Async<> ShowInfoModal(ShowMode mode);  // done when it has closed

private:
    base::Ref<IContext> _context;
};

// The closed globe in the metal of that streak: that of the first for none, that of the last for all beyond it.
std::string ButlerGlobeSprite(int streak);

}  // namespace Zelk
