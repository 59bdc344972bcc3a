/*
 * Runs the end of a scene as one coroutine: the cheers open, the photograph is taken over them,
 * the reward flies to the counters, and the next scene is loaded or the end of the content
 * announced. Each wait also watches whether the player has closed the cheers, in which case the
 * remaining steps over them are skipped. The closing steps follow in either case.
 */
#include "meta/episodes/screen/SceneCompletion.h"

#include "base/Clock.h"
#include "config/tables/Map.h"
#include "hud/downloads/AwaitDownload.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/IUIWalletManager.h"
#include "meta/episodes/EpisodicScenesManager.h"
#include "meta/episodes/screen/SceneCompletionModalController.h"
#include "meta/journal/SnapshotTaskModalController.h"
#include "player/wallet/TransactionTag.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensBuilder.h"

namespace Zelk {

base::Async<> CelebrateScene(base::Object& owner, IContext* context, std::string sceneUid, std::string shutterSoundId) {
    constexpr double cheeringSeconds = 2.2;
    const auto scenes = context->Resolve<EpisodicScenesManager>();
    const auto modals = context->Resolve<IModalsBuilder>();
    const auto hud = context->Resolve<GenericHudManager>();
    const auto wallet = context->Resolve<IUIWalletManager>();
    // The save has moved on already, so a current scene that is still this one means that there is
    // no successor.
    const bool hasNewScene = scenes->CurrentScene() != sceneUid;
    const auto reward = scenes->RewardOf(sceneUid);
    scenes->ScreenMode = EpisodeScreenMode::SceneCompletion;
    // If the screen is left meanwhile, the counters catch up without a flight.
    const base::Hold counted([wallet] {
        if (wallet) wallet->TriggerTransactionsWithTag(TransactionTag::SceneComplete);
    });

    const base::Ref cheers(&modals->CreateModalView<SceneCompletionModalController>(ModalsType::SceneCompletionModal));
    const auto closed = modals->Open<SceneCompletionModalController>(
        [title = scenes->ConfigOf(sceneUid)->SubTitle, reward](auto& modal) { modal.Setup(title, reward); });
    // The cheers stand alone for 2.2 seconds, or less if they are closed sooner.
    const double photoTime = base::Clock::Time() + cheeringSeconds;
    while (!closed.IsDone() && base::Clock::Time() < photoTime) co_await base::NextFrame();

    if (!closed.IsDone()) {
        const auto showButton = [cheers, hasNewScene] {
            if (cheers) cheers->ShowNextEpisodeButton(hasNewScene);
        };
        const auto photographed = modals->Open<SnapshotTaskModalController>(
            [=](auto& photo) { photo.Setup({sceneUid, shutterSoundId, showButton}); });
        co_await photographed;
        // Covers a photograph that ended without calling showButton itself. If it did call it, the
        // button does not grow a second time.
        showButton();
    }
    // Asked again, because the cheers may have closed during the photograph. Past this point the
    // coins start from the reward in that window.
    if (!closed.IsDone()) {
        const base::Hold coins = hud->ShowAboveModals(TopBarWidgets::Coins);
        for (const auto& [id, amount] : reward)
            wallet->OverrideFlyingCurrencySourceTransform(id, cheers->RewardPlace());
        wallet->VisualizeAllTransactionsWithTag(TransactionTag::SceneComplete);
        co_await closed;
    }

    scenes->EndCelebration();
    scenes->ScreenMode = EpisodeScreenMode::Default;
    hud->RefreshFlowButtons();
    if (hasNewScene) {
        const auto arrival = AwaitLocation(owner, context, scenes->CurrentScene());
        const bool isThere = co_await arrival;
        // The screen is reloaded only if the next scene's location has arrived; otherwise the
        // finished scene stays.
        if (isThere) context->Resolve<IScreensBuilder>()->ReloadScreen();
    } else {
        modals->Open(ModalsType::EndOfContentInfo);
    }
}

}  // namespace Zelk
