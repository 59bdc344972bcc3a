/*
 * Binds the state and the commands of the bundle downloads to names that expressions can use. Six
 * go straight to AssetBundleManager, while the two lambdas take the manager only as the bound type
 * and ask engine::Bundles instead.
 */
#include "assets/bundles/AssetBundleManager.h"
#include "engine/assets/Bundles.h"
#include "logic/bindings/BoundMember.h"

// What the expressions in tables can ask of "bundles".
namespace Zelk {

// An asset is named as in the server's index: "view/shop/Shop".
static bool ContainsAsset(const std::string& asset) {
    const size_t slash = asset.find('/');
    // Only the first slash splits, so "view/shop/Shop" is looked up as kind "view" and name
    // "shop/Shop". A name without a slash is answered with false.
    return slash != asset.npos && !engine::Bundles::Of(asset.substr(0, slash), asset.substr(slash + 1)).empty();
}

BOUND_MEMBER("bundles:IsBundleLoadedAnywhere", &AssetBundleManager::IsBundleLoadedAnywhere);
BOUND_MEMBER("bundles:IsLoadedToRam",
             [](AssetBundleManager&, const std::string& name) { return engine::Bundles::IsInMemory(name); });
BOUND_MEMBER("bundles:ContainsAsset",
             [](AssetBundleManager&, const std::string& asset) { return ContainsAsset(asset); });
BOUND_MEMBER("bundles:GetBundleLoadingProgress", &AssetBundleManager::GetBundleLoadingProgress);
BOUND_MEMBER("bundles.IsBackgroundLoading", &AssetBundleManager::IsBackgroundLoading);
BOUND_MEMBER("bundles:CheckRemainingBundleNeedToBeDownloaded",
             &AssetBundleManager::CheckRemainingBundleNeedToBeDownloaded);
BOUND_MEMBER("bundles:SerializeBackgroundDownloadList", &AssetBundleManager::SerializeBackgroundDownloadList);
BOUND_MEMBER("bundles:Restart", &AssetBundleManager::Restart);

}  // namespace Zelk
