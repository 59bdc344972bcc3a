/*
 * Waits for asset bundles and answers whether the player goes on. AwaitLocation starts a
 * location's download if needed and hands its bundle names to AwaitBundles, which runs
 * ShowThemCome through AskServer. If the bundles are here already no window opens; otherwise the
 * loading window stays until it is closed or the download gets stuck.
 */
#include "hud/downloads/AwaitDownload.h"

#include "assets/bundles/AssetBundleManager.h"
#include "assets/bundles/LocationBundleManager.h"
#include "core/device/Connectivity.h"
#include "hud/downloads/AssetsLoadingModalController.h"
#include "ui/connection/AskServer.h"

namespace Zelk {

// Whether the player goes on; nothing if they cannot come now.
static base::Async<std::optional<bool>> ShowThemCome(base::Object&, base::Ref<IContext> context,
                                                     std::vector<std::string> names) {
    const auto bundles = context->Resolve<AssetBundleManager>();
    if (bundles->GetLoadingProgress(names) >= 1) co_return true;
    const auto download = bundles->Load(names, LoadPriority::High);
    bundles->DownloadBundleInBackground(names, AssetBundleManager::UsualRetries);
    // A download that has succeeded is not stuck, even offline; one that failed is, and so is one
    // under way without a connection.
    const auto isStuck = [&] { return !download.Succeeded() && (download.IsDone() || !Connectivity::Reachable); };

    if (!isStuck()) {
        const auto modals = context->Resolve<IModalsBuilder>();
        const base::Ref window(&modals->CreateModalView<AssetsLoadingModalController>(ModalsType::AssetsLoadingModal));
        // Shared, because the window's callback sets it and this coroutine reads it after the
        // close.
        const auto goesOn = std::make_shared<bool>(false);
        const auto closed = modals->Open<AssetsLoadingModalController>([bundles, names, goesOn](auto& modal) {
            modal.Setup([bundles, names] { return bundles->GetLoadingProgress(names); }, [goesOn] { *goesOn = true; });
        });
        while (!closed.IsDone() && !(window->IsVisible() && isStuck())) co_await base::NextFrame();
        // The callback runs only for a complete download, so leaving the window early gives false.
        if (closed.IsDone()) co_return (*goesOn && closed.Get() == ModalEnd::Closed);
        // The loop gives up only on a window that is already visible. Its end is awaited so that
        // it has closed before the answer is given.
        window->Hide();
        co_await closed;
    }
    co_return std::nullopt;
}

base::Async<bool> AwaitBundles(base::Object& owner, base::Ref<IContext> context, std::vector<std::string> names) {
    const auto arrival =
        AskServer(owner, context, [&owner, context, names] { return ShowThemCome(owner, context, names); });
    const std::optional<bool> goesOn = co_await arrival;
    // No answer counts as not going on.
    co_return goesOn.value_or(false);
}

base::Async<bool> AwaitLocation(base::Object& owner, base::Ref<IContext> context, const std::string& locationUid) {
    const auto locations = context->Resolve<LocationBundleManager>();
    if (locations->NeedsDownload(locationUid)) locations->TryLoadSingleLocationBundles(locationUid);
    return AwaitBundles(owner, context, LocationBundleManager::GetBundleNamesListFor(locationUid));
}

}  // namespace Zelk
