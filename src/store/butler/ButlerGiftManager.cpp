/*
 * Tells how long the player's streak is, which gifts it brings and whether the perks apply to a
 * level. It holds no streak of its own: the save and the gift table are read at each call, so a
 * change counts at once. InitializeByContext has to run first, since the other methods find their
 * services through _context. The end of the file ties the info window to its lock and to a named
 * action.
 */
#include "store/butler/ButlerGiftManager.h"

#include "config/IConfig.h"
#include "config/tables/Social.h"
#include "core/context/Services.h"
#include "engine/app/PlayScript.h"
#include "hud/frame/WindowDoor.h"
#include "level/Level.h"
#include "logic/actions/SimpleAction.h"
#include "logic/locks/ILockManager.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "player/Player.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

SERVICE(ButlerGiftManager);

void ButlerGiftManager::InitializeByContext(IContext& context) {
    _context = &context;
    engine::PlayScript::Add("streak", [services = _context](engine::App&, const std::string& wins) {
        auto& stats = *services->Resolve<IPlayerManager>()->Player()->PlayerDO().Stats;
        // Both streaks get the same number; text that is not a number gives 0.
        stats.ButlerStreak = stats.ButlerWinStreak = std::atoi(wins.c_str());
    });
}

int ButlerGiftManager::CurrentStreak() const {
    // With five tiers a saved 6 reads as 5. An empty table makes the upper bound 0, and so the
    // streak as well.
    return std::clamp(_context->Resolve<IPlayerManager>()->Player()->PlayerDO().Stats->ButlerStreak, 0, MaxStreak());
}

int ButlerGiftManager::ButlerWinStreak() const {
    return _context->Resolve<IPlayerManager>()->Player()->PlayerDO().Stats->ButlerWinStreak;
}

int ButlerGiftManager::MaxStreak() const {
    // The uids are streak lengths written as text. They are compared as numbers, because as text
    // "10" would come before "9".
    int longest = 0;
    for (const auto& [uid, row] : _context->Resolve<IConfig>()->Get<ButlerGiftConfig>())
        longest = std::max(longest, std::atoi(uid.c_str()));
    return longest;
}

RewardDict ButlerGiftManager::GiftsOf(int streak) const {
    RewardDict gifts;
    // No row for streak 0 is normal and gives no gifts. For a higher streak it is an error in the
    // table, which is logged, and the level starts without gifts.
    if (const auto row = _context->Resolve<IConfig>()->Get<ButlerGiftConfig>(std::to_string(streak))) {
        for (const auto& [gift, amount] : row->Gifts) gifts[gift] = amount;
    } else if (streak > 0) {
        base::LogError("Ruvedu's Perks gift is NULL");
    }
    return gifts;
}

bool ButlerGiftManager::IsUnlocked() const {
    return _context->Resolve<ILockManager>()->IsConfiguredAndOpen(LockButlerGiftUid, LockItemType::Other);
}

bool ButlerGiftManager::IsUnlockedAndAvailable(const Level& level, ScreenType screen) const {
    return !HasAny(ScreenType::PopupCity | ScreenType::Mayor, screen) &&
           !Location::IsLevelStageToReplayOnly(level.State->Stage) && IsUnlocked();
}

base::Async<> ButlerGiftManager::ShowInfoModal(ShowMode mode) {
    co_await _context->Resolve<IModalsBuilder>()->Open(ModalsType::ButlerGiftInfoModal, mode);
}

std::string ButlerGlobeSprite(int streak) {
    constexpr int pictures = 3;
    // A streak of 0 gives picture 1, and one of 7 gives picture 3.
    return "butler_globe_" + std::to_string(std::clamp(streak, 1, pictures));
}

static std::string PerksLockReason(IContext& context) {
    return context.Resolve<ButlerGiftManager>()->IsUnlocked() ? "" : WindowDoor::OpensLater;
}
WINDOW_DOOR(ButlerGiftInfoModal, {.lockReason = PerksLockReason});

static base::Async<> OpenRuveduPerksInfoModal(IContext& context, ActionParams) {
    EnterWindow(context, ModalsType::ButlerGiftInfoModal);
    co_return;
}
NAMED_ACTION("open_ruvedu_perks_info_modal", OpenRuveduPerksInfoModal);

}  // namespace Zelk
