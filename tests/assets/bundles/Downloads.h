#pragma once

#include "assets/bundles/AssetBundleManager.h"
#include "core/device/Preferences.h"
#include "engine/assets/Bundles.h"
#include "support/game/Playing.h"

namespace Zelk {

// The game on a device that has none of the remote bundles yet.
class Downloads : public Playing {
protected:
    using Bundles = engine::Bundles;
    Downloads() { engine::Assets::Open(engine::Folders::Data()); }

    base::Ref<AssetBundleManager> Manager() { return Service<AssetBundleManager>(); }
    std::string StoredList() {
        return Service<Preferences>()->GetString(AssetBundleManager::BackgroundDownloadBundlesListKey);
    }
    bool Arrives(const std::string& name) {
        return WaitUntil([&] { return Bundles::IsPresent(name); }, 20);
    }
    template <class T>
    bool Succeeds(const base::Async<T>& work) {
        return WaitUntil([&] { return work.IsDone(); }, 10) && !work.Error();
    }
    // Of the process nothing is left but what is on the disk.
    void Quit() {
        launcher.reset();
        Step();
        engine::Assets::Open(engine::Folders::Data());
    }

    const std::string mountains = "downloadable/mountains/scene", newyork = "downloadable/newyork/scene";
    const int levelInMountains = 32;
};

}  // namespace Zelk
