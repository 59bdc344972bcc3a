/*
 * Plays the game on a device without remote bundles and checks when they are fetched, what the
 * player sees meanwhile and what a restart keeps or repairs. A start at some level makes the game
 * ask for a scene; the tests then wait for its folder, its view or an event, and look at the disk
 * and the stored list. The switches in Network are shared by all calls, so they are set just
 * before the step they are meant for. Unpacking and the places of PriorityLoader are also tried
 * directly, without a running game.
 */
#include "assets/bundles/Downloads.h"
#include "assets/bundles/LocationBundleManager.h"
#include "base/File.h"
#include "base/Hash.h"
#include "engine/assets/BundleFile.h"
#include "engine/scene/Template.h"
#include "logic/bindings/LuaManager.h"
#include "player/IEpisodes.h"
#include "player/Journey.h"

namespace Zelk {

TEST_F(Downloads, ASceneIsFetchedAheadAndOpensOfflineAfterARestart) {
    // Level 16 is sixteen levels short of the mountains at 32. That is near enough for their
    // bundle to be fetched, while the one for newyork must still be absent.
    StartFrom(16);
    ASSERT_TRUE(Arrives(mountains));
    Wait(0.2);
    EXPECT_FALSE(Bundles::IsPresent(newyork));
    EXPECT_EQ(StoredList(), "");
    // The script goes offline before it restarts at 32, so the scene can come from nowhere but the
    // disk.
    Play("offline; from " + std::to_string(levelInMountains));
    EXPECT_TRUE(IsShown("Scene/mountains_scene"));
}

TEST_F(Downloads, WhoGetsThereFirstStaysInTheFormerSceneUntilItHasCome) {
    // Offline before the start, so the bundle has no chance to come. The scenes manager already
    // names the mountains as current while the coast is still on the screen.
    Network::IsOnline = false;
    StartFrom(levelInMountains);
    ASSERT_EQ(Service<IEpisodicScenesManager>()->CurrentScene(), "mountains");
    EXPECT_TRUE(IsShown("Scene/coast_scene"));
    ASSERT_TRUE(Tap("Story"));
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::NoConnectionModal); }, 5));
    Play("push Panel/Close; wait 1.5; online");

    // The return of the line is noticed with a delay. A tap before that could meet the connection
    // modal again instead of the loading one.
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
    // Nobody has asked for this bundle by name: loading a view out of it is what starts the
    // download, and the view is done when the bundle is there.
    const auto view = engine::Assets::Load<engine::Template>("places/newyork_scene");
    Wait(0.5);
    // Joined twice into one Lua expression, so that the progress must lie strictly between 0 and 1
    // half a second after the request.
    const std::string progress = "bundles:GetBundleLoadingProgress('" + newyork + "')";
    EXPECT_TRUE(Service<LuaManager>()->CachedEvaluateExpression(progress + " > 0 and " + progress + " < 1"));
    ASSERT_TRUE(Succeeds(view));
    EXPECT_TRUE(view.Get().IsFound());
}

TEST_F(Downloads, ACutOneIsRefusedThreeTimesAndThenTheNextPlaceComes) {
    support::ExpectError("is damaged");
    // The cuts hit backend calls as well as bundles, so the errors of those calls are tolerated.
    for (const char* ofOtherCalls : {"Json deserialization", "BC Manager failed"}) support::AllowError(ofOtherCalls);
    Start();
    // Both lists are references that fill up as events come, and they must be listening before the
    // first location is asked for.
    const auto& failed = Hear<LocationLoadFailed>();
    const auto& ended = Hear<LocationLoadEnded>();
    const auto locations = Service<LocationBundleManager>();
    Network::Faulty.cuts = 1;
    // newyork is asked for twice, yet the test ends with a single failure event: the repeated
    // request does not start a second round of three attempts.
    for (const char* uid : {"newyork", "mountains", "newyork"}) locations->TryLoadSingleLocationBundles(uid);
    ASSERT_TRUE(WaitUntil([&] { return !failed.empty(); }, 20));
    EXPECT_THAT(errors, testing::Contains(testing::HasSubstr("Error downloading " + newyork)).Times(3));
    EXPECT_FALSE(std::filesystem::exists(Bundles::FolderOf(newyork)));

    // The first attempt is cut too, the second is whole.
    errors.clear();
    // The first new error shows that an attempt for the next location was cut. Ending the cuts any
    // earlier would let that attempt through, and the retry would go untested.
    ASSERT_TRUE(WaitUntil([&] { return !errors.empty(); }, 20));
    Network::Faulty.cuts = 0;
    ASSERT_TRUE(WaitUntil([&] { return !ended.empty(); }, 20));
    EXPECT_TRUE(locations->AreLocationBundlesLoaded("mountains"));
    EXPECT_FALSE(locations->IsLocationBeingLoaded("newyork"));
    EXPECT_EQ(failed.size(), 1u);
}

TEST_F(Downloads, WhatARestartCutsShortGoesOnAfterTheLoginAndOldVersionsGo) {
    // An installed version lives in a folder named after the bundle and its hash, here with the
    // made-up hash 0, which the index does not list.
    const auto stale = folder / "Bundles/downloadable/newyork/scene_0/bundle.json";
    Start();
    base::WriteFile(stale, "");
    Manager()->DownloadBundleInBackground({newyork, "downloadable/unknown"}, 2);
    Wait(0.3);
    // The download is still under way after 0.3 seconds, so its name is stored for the next start.
    // The unknown bundle has been left out of the list.
    EXPECT_EQ(StoredList(), "[\"" + newyork + "\"]");
    Play("from 2");
    EXPECT_FALSE(std::filesystem::exists(stale));
    ASSERT_TRUE(Arrives(newyork));
    // The name leaves the list a moment after the files are in place, hence the short wait.
    EXPECT_TRUE(WaitUntil([&] { return StoredList().empty(); }, 1));
}

TEST_F(Downloads, OnlyARemoteRowThatDiffersAndHasAHarmlessNameHolds) {
    support::ExpectError("no folder may have");
    Start();
    const std::string hash = Bundles::Find(newyork)->hash, uiHash = Bundles::Find("art/ui")->hash;
    // Four rows, of which one holds: newyork has a new version. The row for art/ui repeats the
    // known hash, the one for the mountains lacks the remote type, and the last has a name that
    // would lead out of the folder. Doubled braces are how fmt writes a single one.
    Play(fmt::format(R"(server publish BundleInfoConfig {{"{}":{{"Version":2,"Hash":"{}","BundleType":"remote"}},)"
                     R"("art/ui":{{"Version":1,"Hash":"{}","BundleType":"remote"}},"{}":{{"Hash":"1"}},)"
                     R"("../up":{{"Hash":"1","BundleType":"remote"}}}}; from 2)",
                     newyork, hash, uiHash, mountains));
    EXPECT_THAT(RemoteLoadHandler::GetRemoteUrl(*Bundles::Find(newyork)), testing::StartsWith("/bundles/v2/Linux/"));
    EXPECT_FALSE(Bundles::Find("art/ui")->isRemote);
    EXPECT_NE(Bundles::Find(mountains)->hash, "1");
    EXPECT_FALSE(Bundles::Find("../up"));
    // The published hash is the one the index already had, so the server has a file for it and the
    // bundle can still be loaded.
    EXPECT_TRUE(Succeeds(engine::Assets::Load<engine::Template>("places/newyork_scene")));
}

TEST_F(Downloads, ATierOfLevelsThatTheServerLacksDoesNotKeepThePlayerFromHome) {
    support::ExpectError("ab_l_1_7.bundle, status 404");
    Start();
    // Hash 7 belongs to no bundle on the server, so the request for ab_l_1_7.bundle ends in a 404.
    // The start must report that and go on.
    Play(R"(server publish BundleInfoConfig {"downloadable/main/levels/ab_l_1":{"Hash":"7","BundleType":"remote"}})");
    Play("from 2");
    EXPECT_TRUE(IsShown("Scene/airport_scene"));
}

TEST_F(Downloads, ABundleCannotWriteOutsideItsFolder) {
    // Size and hash of the file are right, and so is the hash of the list, which leaves the path
    // as the one reason to refuse.
    const std::string list = R"({"files":{"../up":{"size":1,"hash":")" + base::Hash("x") + R"("}},"entries":{}})";
    EXPECT_THROW(engine::BundleFile::Unpack("b", base::Hash(list), list + "\nx", folder / "b"), base::BadData);
    EXPECT_FALSE(std::filesystem::exists(folder / "up"));
}

TEST_F(Downloads, WhatTheDiskHasNotKeptIsFetchedAgainAtTheNextStart) {
    namespace fs = std::filesystem;
    using Harm = void (*)(const fs::path&);
    // Each harm is done to one installed file. The zeroed music keeps its size, so a comparison of
    // sizes would miss it and its content has to be checked.
    const std::pair<const char*, Harm> harms[] = {
        {"views/places/mountains_scene.json", [](const fs::path& file) { fs::remove(file); }},
        {"music/Mountains.ogg",
         [](const fs::path& file) { base::WriteFile(file, std::string(fs::file_size(file), 0)); }},
        {"bundle.json", [](const fs::path& file) { fs::resize_file(file, 10); }},
        {"bundle.json", [](const fs::path& file) { fs::remove(file); }},  // as a kill while unpacking leaves it
    };
    StartFrom(levelInMountains);
    for (const auto& [name, harm] : harms) {
        // The game is closed before the file is harmed, so that the damage is met by a fresh start
        // and not by a game that has the bundle loaded.
        Quit();
        const fs::path file = Bundles::FolderOf(mountains) / name;
        const auto sound = base::ReadFile(file);
        // Also proves that the round before has repaired the folder, since all rounds work on the
        // same one.
        ASSERT_TRUE(sound) << name;
        harm(file);
        Start();
        EXPECT_TRUE(IsShown("Scene/mountains_scene")) << name;
        EXPECT_TRUE(base::ReadFile(file) == sound) << name;
    }

    Quit();
    // With no line the damaged bundle cannot be replaced, and the player gets the former scene
    // instead of a broken one.
    fs::resize_file(Bundles::FolderOf(mountains) / "art/mountains-0.tex", 100);
    Network::IsOnline = false;
    Start();
    EXPECT_TRUE(IsShown("Scene/coast_scene"));
}

TEST_F(Downloads, ADeveloperWhoChangesTheServerFetchesItsBundlesAnew) {
    const auto mark = Bundles::FolderOf(mountains) / "of the first server";
    // The mark is a foreign file in the bundle's folder, which a new download wipes out. The first
    // round finds none, the second stays on Dev and keeps it, and the third changes to Staging and
    // loses it.
    for (const auto& [server, isKept] : {std::pair("Dev", false), {"Dev", true}, {"Staging", false}}) {
        Quit();
        Journey::GoOnFrom(levelInMountains);
        Launch(BuildFlags{.ZelkDebug = true});
        ASSERT_TRUE(Tap(server) && Arrive());
        EXPECT_TRUE(WaitUntil([&] { return IsShown("Scene/mountains_scene"); }, 10)) << server;
        EXPECT_EQ(std::filesystem::exists(mark), isKept) << server;
        base::WriteFile(mark, "");
    }
}

TEST_F(Downloads, WhoGivesUpLeavesTheDownloadAloneAndAQueuedOneCanBeHurried) {
    Start();
    auto view = engine::Assets::Load<engine::Template>("places/newyork_scene");
    Wait(0.3);
    view.Stop();
    EXPECT_TRUE(Arrives(newyork));

    PriorityLoader loader;
    // Takes Low places until one is refused. The vector holds on to them, so the handler below has
    // to queue with its progress at 0 until it is hurried to another priority.
    std::vector<base::Hold> places;
    while (auto place = loader.TryTakePlace(LoadPriority::Low)) places.push_back(std::move(place));
    RemoteLoadHandler queued(launcher->Game().WidestContext(), loader, mountains, LoadPriority::Low, 0);
    Wait(0.3);
    EXPECT_EQ(queued.GetHandle().GetProgress(), 0);
    queued.Hurry(LoadPriority::Immediate);
    EXPECT_TRUE(Succeeds(queued.GetHandle()));
}

TEST(PriorityLoader, EachPriorityHasFivePlacesOfItsOwn) {
    PriorityLoader loader;
    std::vector<base::Hold> places;
    for (int i = 0; i < 6; i++) {
        for (auto priority : {LoadPriority::Immediate, LoadPriority::Low})
            places.push_back(loader.TryTakePlace(priority));
    }
    // Twelve places are asked for and one is refused. High still gets its own afterwards.
    EXPECT_EQ(std::ranges::count_if(places, [](auto& place) { return bool(place); }), 11);
    EXPECT_TRUE(loader.TryTakePlace(LoadPriority::High));
    // The places alternate between Immediate and Low, so index 1 is the first Low one. Once given
    // back, it can be taken again.
    places[1].LetGo();
    EXPECT_TRUE(loader.TryTakePlace(LoadPriority::Low));
}

}  // namespace Zelk
