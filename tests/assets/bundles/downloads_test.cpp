#include "assets/bundles/AssetBundleManager.h"
#include "assets/bundles/LocationBundleManager.h"
#include "assets/files/AssetDownloadManager.h"
#include "base/File.h"
#include "base/Hash.h"
#include "core/device/Preferences.h"
#include "engine/WebServer.h"
#include "engine/assets/BundleFile.h"
#include "engine/assets/Bundles.h"
#include "engine/scene/Template.h"
#include "logic/bindings/LuaManager.h"
#include "player/IEpisodes.h"
#include "support/game/Playing.h"

namespace Zelk {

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

    const std::string mountains = "downloadable/mountains/scene", newyork = "downloadable/newyork/scene";
    const int levelInMountains = 32;
};

TEST_F(Downloads, ASceneIsFetchedAheadAndOpensOfflineAfterARestart) {
    StartFrom(16);
    ASSERT_TRUE(Arrives(mountains));
    Wait(0.2);
    EXPECT_FALSE(Bundles::IsPresent(newyork));
    EXPECT_EQ(StoredList(), "");
    Play("offline; from " + std::to_string(levelInMountains));
    EXPECT_TRUE(IsShown("Scene/mountains_scene"));
}

TEST_F(Downloads, WhoGetsThereFirstStaysInTheFormerSceneUntilItHasCome) {
    Network::IsOnline = false;
    StartFrom(levelInMountains);
    ASSERT_EQ(Service<IEpisodicScenesManager>()->CurrentScene(), "mountains");
    EXPECT_TRUE(IsShown("Scene/coast_scene"));
    ASSERT_TRUE(Tap("Story"));
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::NoConnectionModal); }, 5));
    Play("push Content/Ok; wait 1.5; online");

    ASSERT_TRUE(WaitUntil([] { return Connectivity::Reachable; }));
    Play("tap Story; wait 0.5");
    ASSERT_TRUE(IsModalOpen(ModalsType::AssetsLoadingModal));
    ASSERT_TRUE(WaitUntil([&] { return TextOf("Content/Bar/Text") == "100%"; }, 5));
    ASSERT_TRUE(Tap("Content/Go"));
    EXPECT_TRUE(WaitUntil([&] { return IsShown("Scene/mountains_scene"); }, 10));
}

TEST_F(Downloads, TheLoadingScreenWaitsForTheSceneAndAnAssetForItsBundle) {
    StartFrom(levelInMountains);
    EXPECT_TRUE(IsShown("Scene/mountains_scene"));
    const auto view = engine::Assets::Load<engine::Template>("places/newyork_scene");
    Wait(0.5);
    const std::string progress = "bundles:GetBundleLoadingProgress('" + newyork + "')";
    EXPECT_TRUE(Service<LuaManager>()->CachedEvaluateExpression(progress + " > 0 and " + progress + " < 1"));
    ASSERT_TRUE(Succeeds(view));
    EXPECT_TRUE(view.Get().IsFound());
}

TEST_F(Downloads, ACutOneIsRefusedThreeTimesAndThenTheNextPlaceComes) {
    support::ExpectError("is damaged");
    for (const char* ofOtherCalls : {"Json deserialization", "BC Manager failed"}) support::AllowError(ofOtherCalls);
    Start();
    const auto& failed = Hear<LocationLoadFailed>();
    const auto& ended = Hear<LocationLoadEnded>();
    const auto locations = Service<LocationBundleManager>();
    Network::Faulty.cuts = 1;
    for (const char* uid : {"newyork", "mountains", "newyork"}) locations->TryLoadSingleLocationBundles(uid);
    ASSERT_TRUE(WaitUntil([&] { return !failed.empty(); }, 20));
    EXPECT_THAT(errors, testing::Contains(testing::HasSubstr("Error downloading " + newyork)).Times(3));
    EXPECT_FALSE(std::filesystem::exists(Bundles::FolderOf(newyork)));

    // The first attempt is cut too, the second is whole.
    errors.clear();
    ASSERT_TRUE(WaitUntil([&] { return !errors.empty(); }, 20));
    Network::Faulty.cuts = 0;
    ASSERT_TRUE(WaitUntil([&] { return !ended.empty(); }, 20));
    EXPECT_TRUE(locations->AreLocationBundlesLoaded("mountains"));
    EXPECT_FALSE(locations->IsLocationBeingLoaded("newyork"));
    EXPECT_EQ(failed.size(), 1u);
}

TEST_F(Downloads, WhatARestartCutsShortGoesOnAfterTheLoginAndOldVersionsGo) {
    const auto stale = folder / "Bundles/downloadable/newyork/scene_0/bundle.json";
    Start();
    base::WriteFile(stale, "");
    Manager()->DownloadBundleInBackground({newyork, "downloadable/unknown"}, 2);
    Wait(0.3);
    EXPECT_EQ(StoredList(), "[\"" + newyork + "\"]");
    Play("from 2");
    EXPECT_FALSE(std::filesystem::exists(stale));
    ASSERT_TRUE(Arrives(newyork));
    EXPECT_TRUE(WaitUntil([&] { return StoredList().empty(); }, 1));
}

TEST_F(Downloads, OnlyARemoteRowThatDiffersAndHasAHarmlessNameHolds) {
    support::ExpectError("no folder may have");
    Start();
    const std::string hash = Bundles::Find(newyork)->hash, uiHash = Bundles::Find("art/ui")->hash;
    Play(fmt::format(R"(server publish BundleInfoConfig {{"{}":{{"Version":2,"Hash":"{}","BundleType":"remote"}},)"
                     R"("art/ui":{{"Version":1,"Hash":"{}","BundleType":"remote"}},"{}":{{"Hash":"1"}},)"
                     R"("../up":{{"Hash":"1","BundleType":"remote"}}}}; from 2)",
                     newyork, hash, uiHash, mountains));
    EXPECT_THAT(RemoteLoadHandler::GetRemoteUrl(*Bundles::Find(newyork)), testing::StartsWith("/bundles/v2/Linux/"));
    EXPECT_FALSE(Bundles::Find("art/ui")->isRemote);
    EXPECT_NE(Bundles::Find(mountains)->hash, "1");
    EXPECT_FALSE(Bundles::Find("../up"));
    EXPECT_TRUE(Succeeds(engine::Assets::Load<engine::Template>("places/newyork_scene")));
}

TEST_F(Downloads, ATierOfLevelsThatTheServerLacksDoesNotKeepThePlayerFromHome) {
    support::ExpectError("ab_l_1_7.bundle, status 404");
    Start();
    Play(R"(server publish BundleInfoConfig {"downloadable/main/levels/ab_l_1":{"Hash":"7","BundleType":"remote"}})");
    Play("from 2");
    EXPECT_TRUE(IsShown("Scene/airport_scene"));
}

TEST_F(Downloads, ABundleCannotWriteOutsideItsFolder) {
    const std::string list = R"({"files":{"../up":{"size":1,"hash":")" + base::Hash("x") + R"("}},"entries":{}})";
    EXPECT_THROW(engine::BundleFile::Unpack("b", base::Hash(list), list + "\nx", folder / "b"), base::BadData);
    EXPECT_FALSE(std::filesystem::exists(folder / "up"));
}

TEST_F(Downloads, ASingleFileIsLookedForOnTheDeviceFirst) {
    Start();
    const auto load = [&](const std::string& name) {
        return Service<AssetDownloadManager>()->LoadFileAsync(name, AssetDownloadManager::SaveMode::Cache,
                                                              AssetDownloadManager::Priority::NORMAL);
    };
    EXPECT_EQ(load("assets.json").Get(), engine::Folders::Data() / "assets.json");
    EXPECT_FALSE(Succeeds(load("../assets.json")));
    const auto missing = load("nowhere.png");
    EXPECT_EQ(load("nowhere.png").State().Get(), missing.State().Get());
    EXPECT_FALSE(Succeeds(missing));
}

TEST_F(Downloads, SingleFilesArriveByNameOrAddressUnlessCancelled) {
    using Files = AssetDownloadManager;
    Start();
    const auto files = Service<Files>();
    const auto cancelled = files->LoadFileAsync("liveops/shop.png", Files::SaveMode::Cache, Files::Priority::HIGH);
    const auto picture = files->LoadFileAsync("camera/still.png", Files::SaveMode::Persistent, Files::Priority::LOW);
    files->CancelFileDownload("liveops/shop.png");
    EXPECT_TRUE(cancelled.IsDone() && !cancelled.Succeeded());
    ASSERT_TRUE(Succeeds(picture)) << "one that was cancelled holds nobody up";
    EXPECT_TRUE(base::ReadFile(picture.Get()));

    engine::WebServer web([](const std::string&) { return engine::WebServer::Answer("oak"); });
    const auto page = files->LoadFileAsync(web.Address("/../tree"), Files::SaveMode::Persistent, Files::Priority::LOW);
    for (; !page.IsDone(); Step()) usleep(1000);
    EXPECT_EQ(page.Get().parent_path().filename(), "FileCache");
    EXPECT_EQ(base::ReadFile(page.Get()), "oak");
}

TEST(PriorityLoader, EachPriorityHasFivePlacesOfItsOwn) {
    PriorityLoader loader;
    std::vector<base::Hold> places;
    for (int i = 0; i < 6; i++) {
        for (auto priority : {LoadPriority::Immediate, LoadPriority::Low})
            places.push_back(loader.TryTakePlace(priority));
    }
    EXPECT_EQ(std::ranges::count_if(places, [](auto& place) { return bool(place); }), 11);
    EXPECT_TRUE(loader.TryTakePlace(LoadPriority::High));
    places[1].LetGo();
    EXPECT_TRUE(loader.TryTakePlace(LoadPriority::Low));
}

}  // namespace Zelk
