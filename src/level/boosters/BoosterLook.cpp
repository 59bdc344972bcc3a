/*
 * Turns a booster's uid into what its button shows, and words the line that tells when a locked
 * one opens. Both queries ask the services again and store nothing, so an answer is out of date
 * once the inventory or the locks change.
 */
#include "level/boosters/BoosterLook.h"

#include "config/tables/Boosters.h"
#include "player/Player.h"

namespace Zelk {

BoosterLook::BoosterLook(IContext& context)
    : _config(context.Resolve<IConfig>()),
      _playerManager(context.Resolve<IPlayerManager>()),
      _boosterManager(context.Resolve<IBoosterManager>()),
      _locks(context.Resolve<ILockManager>()),
      _ordering(context.Resolve<LevelsOrderingManager>()),
      _localization(context.Resolve<ILocalizationManager>()) {}

BoosterViewData BoosterLook::Of(const std::string& uid, bool ownedIsOpen) const {
    using State = BoosterViewData::State;
    const auto row = _config->Get<BoosterConfig>(uid);
    const int amount = _playerManager->Player()->Inventory().GetBoosterAmount(uid);
    State state = _boosterManager->IsInfiniteBoosterActive(uid) ? State::Infinite
                  : amount > 0                                  ? State::NonEmpty
                                                                : State::Empty;
    // With 3 owned and ownedIsOpen true, the lock is not asked at all. With it false, a lock
    // outranks the 3 and a running infinite booster too, whose time left then goes out as 0.
    if ((state == State::Empty || !ownedIsOpen) && _locks->IsLocked(uid, LockItemType::Booster)) state = State::Locked;
    return {uid,    row ? row->Thumbnail : "",
            amount, state,
            false,  state == State::Infinite ? _boosterManager->GetTimeLeft(uid) : 0};
}

std::string BoosterLook::LockedText(const std::string& uid, const std::string& levelUid) const {
    // A difference of 0 gives 1 and picks the "next" text; 4 gives 5.
    const int levels =
        _ordering->GetLevelsDifference(_locks->GetLockingLevel(uid, LockItemType::Booster), levelUid) + 1;
    return _localization->getLocalizedTextWithArgs(levels == 1 ? "M3_BOOSTERS_LOCKED_NEXT" : "M3_BOOSTERS_LOCKED_TEXT",
                                                   {levels});
}

}  // namespace Zelk
