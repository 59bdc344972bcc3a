/*
 * Loads single files through AssetDownloadManager and checks where each ends up, in what order
 * requests are served and what cancelling does. A name is looked for on the device first and
 * fetched into Files if it is missing; a full address goes to the cache under its digest. The
 * fixture starts a game for each test, and its Succeeds drives a request to its end while real
 * time passes. Where a test calls Get without waiting, it relies on the file being there already.
 */
#include "assets/files/AssetDownloadManager.h"
#include "base/File.h"
#include "core/device/IServerPictures.h"
#include "engine/WebServer.h"
#include "support/game/Playing.h"
#include "support/server/ServerProgram.h"

#include <thread>

namespace Zelk {

class SingleFiles : public Playing {
protected:
    using Priority = AssetDownloadManager::Priority;
    using SaveMode = AssetDownloadManager::SaveMode;
    using Request = base::Async<std::filesystem::path>;

    void SetUp() override { Start(); }

    Request Load(const std::string& name, Priority priority = Priority::NORMAL, SaveMode mode = SaveMode::Persistent) {
        return Service<AssetDownloadManager>()->LoadFileAsync(name, mode, priority);
    }
    // The web answers in real time.
    template <class T>
    bool Succeeds(const base::Async<T>& request) {
        // Sleeps two real milliseconds before each look. Without that the steps of the game could
        // use up the waiting time before a real server has answered.
        const auto isDone = [&] { return std::this_thread::sleep_for(std::chrono::milliseconds(2)), request.IsDone(); };
        // Being done is not enough, as a cancelled request is done too without having succeeded.
        return WaitUntil(isDone) && !request.Error() && request.Succeeded();
    }
    bool IsThePicture(const std::filesystem::path& file) {
        return base::ReadFile(file) == base::ReadFile(engine::Folders::Data() / "pictures" / picture);
    }

    const std::string picture = "camera/still.png";
};

TEST_F(SingleFiles, OneIsFetchedOnlyIfTheDeviceLacksIt) {
    EXPECT_EQ(Load("assets.json").Get(), engine::Folders::Data() / "assets.json");
    // A path that climbs out of the folder is refused, though the file it leads to may exist.
    EXPECT_FALSE(Succeeds(Load("../assets.json")));
    EXPECT_FALSE(Succeeds(Load("nowhere.png")));

    const auto first = Load(picture);
    ASSERT_TRUE(Succeeds(first));
    EXPECT_EQ(first.Get(), folder / "Files" / picture);
    EXPECT_TRUE(IsThePicture(first.Get()));
    Network::IsOnline = false;
    // Offline and without a wait, so the answer comes from the disk. The copy in Files serves even
    // a request that names the cache.
    EXPECT_EQ(Load(picture, Priority::LOW, SaveMode::Cache).Get(), first.Get());
}

TEST_F(SingleFiles, AFullAddressGoesToTheCacheUnderItsDigest) {
    EXPECT_EQ(AssetDownloadManager::GetCachePath("http://example.com").filename(), "A9B9F04336CE0181A08E774E01113B31");
    const support::ServerProgram program(folder / "other.db");
    // The same picture from a program of the test's own and from the host the game uses for its
    // pictures: both must take the same way into the cache.
    for (const std::string& host : {"http://" + program.Address() + "/pictures/", std::string(IServerPictures::Host)}) {
        const auto request = Load(host + picture);
        ASSERT_TRUE(Succeeds(request)) << host;
        EXPECT_EQ(request.Get(), AssetDownloadManager::GetCachePath(host + picture));
        EXPECT_TRUE(IsThePicture(request.Get()));
        EXPECT_FALSE(Succeeds(Load(host + "nowhere.png")));
    }
}

TEST_F(SingleFiles, TheUrgentComeFirstAndAWaitingOneCanBeHurried) {
    Network::Latency = 0.4;
    std::string ended;
    const auto ask = [&](char name, Priority priority) {
        // None of these files exists, so the callbacks also show that a failed request is heard.
        Load({name}, priority).Then([&ended, name](const Request& missing) { missing.Error(), ended += name; });
    };
    for (const char name : {'a', 'b', 'c', 'd', 'e'}) ask(name, Priority::LOW);
    // Lets a and b go out, so that the two requests below meet a queue of c, d and e.
    Wait(0.1);
    ask('f', Priority::NORMAL);
    ask('e', Priority::HIGHEST);  // takes the third lane while a and b are on the line
    ASSERT_TRUE(WaitUntil([&] { return ended.size() == 7; }));
    // Seven callbacks are heard, since e was asked for twice. The order within the pair a, b and
    // within the pair c, f is open, so both pairs are sorted; what counts is that e overtakes c,
    // and f overtakes d.
    std::sort(ended.begin(), ended.begin() + 2);
    std::sort(ended.begin() + 4, ended.begin() + 6);
    EXPECT_EQ(ended, "abeecfd");
}

TEST_F(SingleFiles, WhoCancelsHearsNoMoreAndTheTransferGoesOn) {
    auto leaving = Load(picture);
    const auto staying = Load(picture);
    // Both requests are for one file, and stopping the first must not take the transfer from the
    // second.
    leaving.Stop();
    EXPECT_TRUE(Succeeds(staying));

    const std::string other = "liveops/shop.png";
    const auto cancelled = Load(other);
    Service<AssetDownloadManager>()->CancelFileDownload(other);
    // The request ends at once, but the file still arrives on the disk a little later.
    EXPECT_TRUE(cancelled.IsDone() && !cancelled.Succeeded());
    EXPECT_TRUE(WaitUntil([&] { return std::filesystem::exists(folder / "Files" / other); }));
}

TEST_F(SingleFiles, APredownloadFillsTheCacheAndNeverFails) {
    // Even a file the server lacks counts as a success here, so nobody has to handle the failure
    // of a predownload.
    EXPECT_TRUE(Succeeds(Service<AssetDownloadManager>()->PredownloadFile("nowhere.png")));
    EXPECT_TRUE(Succeeds(Service<AssetDownloadManager>()->PredownloadFile(picture)));
    EXPECT_TRUE(IsThePicture(Load(picture).Get()));
}

TEST_F(SingleFiles, ArriveByNameOrAddressUnlessCancelled) {
    using Files = AssetDownloadManager;
    const auto files = Service<Files>();
    const auto cancelled = files->LoadFileAsync("liveops/shop.png", Files::SaveMode::Cache, Files::Priority::HIGH);
    // This is the request and hides the fixture's member of the same name, which is the path.
    const auto picture = files->LoadFileAsync("camera/still.png", Files::SaveMode::Persistent, Files::Priority::LOW);
    files->CancelFileDownload("liveops/shop.png");
    EXPECT_TRUE(cancelled.IsDone() && !cancelled.Succeeded());
    ASSERT_TRUE(Succeeds(picture)) << "one that was cancelled holds nobody up";
    EXPECT_TRUE(base::ReadFile(picture.Get()));

    engine::WebServer web([](const std::string&) { return engine::WebServer::Answer("oak"); });
    // The address has dots in its path and asks for Persistent, yet the page lands in the cache
    // folder.
    const auto page = files->LoadFileAsync(web.Address("/../tree"), Files::SaveMode::Persistent, Files::Priority::LOW);
    for (; !page.IsDone(); Step()) usleep(1000);
    EXPECT_EQ(page.Get().parent_path().filename(), "FileCache");
    EXPECT_EQ(base::ReadFile(page.Get()), "oak");
}

}  // namespace Zelk
