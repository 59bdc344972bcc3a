/*
 * Answers questions about money, episodes and scenes by asking the managers found at
 * initialisation; it keeps no copy of the values. That initialisation also starts a coroutine that
 * loads the themes and gives them a way to ask what is locked. It has to come first, since the
 * answers use the stored references unchecked.
 */
#include "app/PlayerFacts.h"

#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "level/LevelMessages.h"
#include "logic/locks/ILockManager.h"
#include "player/IEpisodes.h"
#include "player/Player.h"
#include "player/RewardsAmountStringFormatDefinitions.h"
#include "ui/themes/ThemeManager.h"

namespace Zelk {

SERVICE(PlayerFacts, IPlayerFacts);

void PlayerFacts::InitializeByContext(IContext& context) {
    _context = &context;
    _players = context.Resolve<IPlayerManager>();
    _wallet = context.Resolve<IWalletManager>();
    _localization = context.Resolve<ILocalizationManager>();
    SetupThemes(&context);
}

// Only now the game knows the server's date, by which themes run.
base::Async<> PlayerFacts::SetupThemes(base::Ref<IContext> context) {
    const auto themes = context->Resolve<ThemeManager>();
    // A level that was not won leaves the saved lock status as it is.
    context->Resolve<MessageDispatcher>()->AddListener<LevelFinishedEvent>(themes.Get(), [themes](const auto& level) {
        if (level.isWin()) themes->SaveLockStatusLocally();
    });
    co_await themes->Initialize();
    co_await base::NextFrame();  // the locks know the player by then
    // Either can be gone after the two waits above, so both are tested before they are used again.
    if (!context || !themes) co_return;
    const auto locks = context->Resolve<ILockManager>();
    // Asked anew at each call. With no lock manager left, each uid counts as locked.
    themes->Setup([locks](const std::string& uid) { return !locks || locks->IsLocked(uid, LockItemType::Other); },
                  context->Find<IEventLooks>().Get());
}

int64_t PlayerFacts::Balance(const std::string& currencyUid) const {
    return _wallet->Balance().GetCurrencyDelta(currencyUid);
}

std::string PlayerFacts::RewardText(const std::string& currencyUid, int64_t amount) const {
    return RewardsAmountStringFormatDefinitions::LocalizeCurrencyCount(currencyUid, std::to_string(amount),
                                                                       *_localization, true, true);
}

std::string PlayerFacts::CurrentEpisodeScene() const {
    // Empty if the record names no current scene.
    return _players->Player()->PlayerDO().CurrentEpisodeScene.Or("");
}

bool PlayerFacts::HasVisitedNewScene() const {
    return _context->Resolve<IEpisodicScenesManager>()->IsVisited(CurrentEpisodeScene());
}

std::vector<std::string> PlayerFacts::OpenedEpisodeScenes() const {
    return _players->Player()->PlayerDO().OpenedEpisodeScenes;
}

}  // namespace Zelk
