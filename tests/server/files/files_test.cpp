/*
 * Checks which files a server hands out, how long it keeps bundles and uploads, and what becomes
 * of its database over restarts. Requests go straight to `server->Handle` with the test's clock.
 * `server.emplace(options)` acts as a restart, since it destroys the running server before it
 * builds the next one on the same options. Tests that write files use a temporary folder with the
 * process id in its name, so that runs side by side do not share one, and remove it at the end.
 */
#include "core/device/IServerPictures.h"
#include "protocol/backend/Files.h"
#include "server/files/KeptBundles.h"
#include "server/tables/GameTables.h"
#include "support/ExpectedErrors.h"
#include "support/server/ServingTeams.h"

#include <set>

namespace Zelk::server {
namespace {

TEST_F(Serving, FilesComeOnlyFromTheirOwnFolders) {
    const auto data = std::filesystem::temp_directory_path() / fmt::format("served-{}", getpid());
    base::WriteFile(data / "settings/Game.json", "{}");
    base::WriteFile(data / "remote/downloadable/rome/art_3fa9.bundle", "bundle");
    base::WriteFile(data / "pictures/trivia/louvre.png", "picture");
    server.emplace(ServerOptions{.dataFolder = data});
    const auto get = [&](const std::string& path) { return server->Handle({"GET", path}, now); };

    EXPECT_EQ(server->Handle({"HEAD", ServerPaths::Probe}, now).status, ServerPaths::ProbeStatus);
    // The folder `remote` appears below /bundles/v7/Linux/ and `pictures` below /pictures/, where
    // a query after the question mark plays no part in finding the file.
    EXPECT_EQ(get("/bundles/v7/Linux/downloadable/rome/art_3fa9.bundle").body, "bundle");
    EXPECT_EQ(get("/pictures/trivia/louvre.png?size=2").body, "picture");
    // Game.json exists, so a 404 means that it was withheld and not merely absent. It is tried by
    // way of dots, as an absolute path, which would replace the folder in front if the two were
    // joined with std::filesystem's slash, and directly. The other paths name no file at all.
    const std::string others[] = {"/pictures/../settings/Game.json",
                                  "/bundles/v7/Linux/../settings/Game.json",
                                  "/pictures/" + (data / "settings/Game.json").string(),
                                  "/pictures/trivia",
                                  "/pictures/",
                                  "/bundles/v7",
                                  "/settings/Game.json"};
    for (const std::string& path : others) EXPECT_EQ(get(path).status, 404) << path;
    std::filesystem::remove_all(data);
}

TEST_F(Serving, FriendsWithAnEarlierBuildStillGetItsBundles) {
    const auto folder = std::filesystem::temp_directory_path() / fmt::format("bundles-{}", getpid());
    const ServerOptions options{.file = folder / "server.db", .dataFolder = folder / "data"};
    base::WriteFile(options.dataFolder / "settings/Game.json", "{}");
    const auto build = [&](const std::string& version) {
        // With `remote` emptied first, each build holds just its own bundle, whose content is its
        // version. An earlier bundle can then only come from the copies that KeptBundles::Add has
        // made.
        std::filesystem::remove_all(options.dataFolder / "remote");
        base::WriteFile(options.dataFolder / ("remote/rome/art_" + version + ".bundle"), version);
        base::WriteFile(options.dataFolder / "remote/tables/BundleInfoConfig.json", version);
        // The bundles are 3, 3 and 4 bytes long: old and new together take 6 of the 8 allowed
        // here, next would make it 10, and dropping old brings it down to 7.
        KeptBundles::Add(options, 8);
        server.emplace(options);
    };
    const auto get = [&](const std::string& version) {
        return server->Handle({"GET", "/bundles/v7/Linux/rome/art_" + version + ".bundle"}, now).body;
    };
    const auto isPublished = [&](const std::string& table) {
        bool is = false;
        Do([&](Call& call) {
            GameTables::Of(call);
            is = call.db.First("SELECT 1 FROM published_tables WHERE name = ?", table).has_value();
        });
        return is;
    };

    build("old");
    // This table is stored as FBBundleInfoConfig, whereas LivesConfig keeps its name, hence the
    // different names in the checks.
    Operate({"publish", "BundleInfoConfig", "{}"});
    Operate({"publish", "LivesConfig", "{}"});
    EXPECT_TRUE(isPublished("FBBundleInfoConfig"));
    build("new");
    // A call that loads the tables twice and then fails comes first, and the checks below have to
    // hold in spite of it.
    EXPECT_ANY_THROW(Do([](Call& call) {
        for (int time = 0; time < 2; time++) GameTables::Of(call);
        throw base::BadData("refused");
    }));
    now += std::chrono::seconds(1);
    EXPECT_EQ(get("new"), "new");
    EXPECT_EQ(get("old"), "old");
    EXPECT_FALSE(isPublished("FBBundleInfoConfig")) << "it would keep new games from their bundles";
    EXPECT_TRUE(isPublished("LivesConfig")) << "the owner has chosen these prices";
    build("next");
    EXPECT_EQ(get("new"), "new");
    EXPECT_NE(get("old"), "old") << "the oldest make room";

    // The players' saves need the room.
    KeptBundles::Add(options, 8, std::filesystem::space(folder).capacity);
    // The call above asks for as much free space as the disk can hold in total, which cannot be
    // met, so all kept bundles go. The folder itself has to remain, because is_empty throws for a
    // missing path.
    EXPECT_TRUE(std::filesystem::is_empty(KeptBundles::FolderOf(options) / "rome"));
    std::filesystem::remove_all(folder);
}

TEST_F(Serving, AnUploadIsKeptUnderAnIdOfTheServer) {
    const BCAuthData anna = SignIn("anna"), bert = SignIn("bert");
    // The length is given because a string made from the literal alone would end at the leading
    // zero byte and be empty.
    const std::string bytes("\0\xFF\0", 3);
    // An upload takes three steps: PrepareUpload announces a length and yields the id, a PUT with
    // the same player's session brings the bytes, and the reply to that PUT is read as the result
    // of FinishUpload, with the address for downloads.
    const std::string id = Ask(anna, Backend::PrepareUpload, "chat", "../../evil.png", 3).fileDetails.uploadId;
    const auto put = [&](const BCAuthData& player, const std::string& body) {
        return server->Handle(
            {"PUT", ServerPaths::Uploads + id, body, {{BrainCloudConstants::SessionHeader, player.sessionId}}}, now);
    };
    EXPECT_FALSE(put(bert, bytes).Succeeded());
    // Two bytes were sent where three had been announced. The failed attempts do not use up the
    // id, since Anna's complete PUT still works.
    EXPECT_FALSE(put(anna, "cu").Succeeded());
    const std::string address = ResultOf(Backend::FinishUpload, put(anna, bytes).body).fileDetails.downloadUrl;
    // This body has the announced length too, but the upload is already finished, so the picture
    // must keep its first bytes.
    put(anna, "new");

    EXPECT_THAT(address, testing::Not(testing::HasSubstr("evil")));
    EXPECT_EQ(server->Handle({"GET", ServerPaths::Pictures + address.substr(IServerPictures::Host.size())}, now).body,
              bytes);
    EXPECT_EQ(server->Handle({"GET", ServerPaths::Pictures + ("uploads/a/" + id)}, now).status, 404);
}

TEST_F(Serving, AnUploadMayBeLongerThanOtherRequestsAndTheOldestMakeRoom) {
    const BCAuthData anna = SignIn("anna");
    const std::string film(longestRequest + 1, 'x');
    const std::string id = Ask(anna, Backend::PrepareUpload, "chat", "film", int64_t(film.size())).fileDetails.uploadId;
    const HttpRequest put{
        "PUT", ServerPaths::Uploads + id, film, {{BrainCloudConstants::SessionHeader, anna.sessionId}}};
    const HttpRequest get{"GET", ServerPaths::Pictures + ("uploads/" + id)};
    EXPECT_TRUE(server->Handle(put, now).Succeeded());
    // The length is refused when it is announced, before a single byte has been sent.
    EXPECT_TRUE(RefusalOf(anna, Backend::PrepareUpload, "chat", "film", int64_t(longestUpload + 1)));

    // Preparing an upload claims its full length even if nothing follows. The film is still there
    // after seven such claims and gone after the eighth.
    for (int more = 0; more < 8; more++) {
        EXPECT_EQ(server->Handle(get, now).body.size(), film.size());
        Ask(anna, Backend::PrepareUpload, "chat", "film", int64_t(longestUpload));
    }
    EXPECT_EQ(server->Handle(get, now).status, 404);
}

TEST_F(ServingTeams, APhotoGoesWithTheLastMessageThatShowsIt) {
    const BCAuthData bert = Member("Bert");
    const auto upload = [&] {
        const std::string id = Ask(anna, Backend::PrepareUpload, "chat", "photo", 5).fileDetails.uploadId;
        server->Handle(
            {"PUT", ServerPaths::Uploads + id, "photo", {{BrainCloudConstants::SessionHeader, anna.sessionId}}}, now);
        return id;
    };
    const auto show = [&](const std::string& id) {
        const std::string address = std::string(IServerPictures::Uploads) + id;
        Ask(anna, Backend::PostChatMessage, ChannelOf(team),
            BCPostedContent{"", {"Attachment", {{{address, address, "image"}}}}});
        // The message just posted is the last in the history, and its msgId is what `remove` needs
        // later.
        return History(anna).back();
    };
    const auto isThere = [&](const std::string& id) {
        return server->Handle({"GET", ServerPaths::Pictures + ("uploads/" + id)}, now).Succeeded();
    };
    const auto remove = [&](const BCMessageData& message) {
        Ask(anna, Backend::DeleteChatMessage, ChannelOf(team), message.msgId);
    };
    // Four photos with different fates: one in two messages, one in a reported message, one whose
    // message stays until the team is left, and one that no message shows.
    const std::string shownTwice = upload(), reported = upload(), inTeam = upload(), never = upload();
    const auto first = show(shownTwice), second = show(shownTwice), third = show(reported);
    show(inTeam);
    // The report has to come before the message is deleted, and from then on it keeps the photo by
    // itself.
    Ask(bert, Backend::FlagMessage, CopyOf(third));
    remove(first);
    remove(third);
    EXPECT_TRUE(isThere(shownTwice));
    remove(second);
    EXPECT_FALSE(isThere(shownTwice));
    EXPECT_TRUE(isThere(reported)) << "for the operator";
    EXPECT_TRUE(isThere(never)) << "its message may be on the way";
    // Uploads that no message shows make room for newer ones, so `never` is pushed out while
    // `inTeam`, prepared just before it, stays.
    for (int i = 0; i < 20; i++) upload();
    EXPECT_FALSE(isThere(never));
    EXPECT_TRUE(isThere(inTeam));
    for (const auto& player : {bert, anna}) Ask(player, Backend::LeaveGroup, team);
    EXPECT_FALSE(isThere(inTeam));
}

// Games keep what a server has decided, and which gifts it has given, under these ids.
TEST_F(Serving, CopiesOfAnOlderFileBecomeOneServer) {
    const auto folder = std::filesystem::temp_directory_path() / fmt::format("copies-{}", getpid());
    const ServerOptions options{.file = folder / "server.db", .dataFolder = "build/data"};
    server.emplace(options);
    SignIn("anna");
    // Takes the database back to an older form, with gifts in a plain table and no server id. The
    // two names are struck from created_tables so that the next start runs these steps again.
    Do([](Call& call) {
        call.db.RunAll(R"(
            DROP VIEW admin_gifts;
            CREATE TABLE admin_gifts (profile_id TEXT, name TEXT, total INTEGER);
            INSERT INTO admin_gifts (profile_id, name, total) SELECT profile_id, 'regular', 1000 FROM accounts;
            DROP TABLE operator_gifts;
            DROP TABLE server_id;
            DELETE FROM created_tables WHERE name IN ('server id', 'saves 3');
        )");
    });
    // The server is closed before its file is read, so that the copy holds all it has written. The
    // loop closes it again before the file is overwritten.
    server.reset();
    const std::string older = base::ReadFile(options.file).value();
    std::set<std::string> ids;
    for (int copy = 0; copy < 2; copy++) {
        base::WriteFile(options.file, older);
        server.emplace(options);
        const BCAuthData anna = SignIn("anna");
        ASSERT_EQ(anna.AdminGiftList.size(), 1u);
        // Both starts begin with the same bytes, so the ids must follow from the file's content.
        // Ids drawn at random would give two entries in the set.
        ids.insert(anna.ServerId + anna.AdminGiftList[0].Id);
        server.reset();
    }
    EXPECT_EQ(ids.size(), 1u);
    std::filesystem::remove_all(folder);
}

TEST_F(Serving, ADamagedDatabaseGivesWayToANewOne) {
    support::ExpectError("the server's database");
    const auto folder = std::filesystem::temp_directory_path() / fmt::format("damaged-{}", getpid());
    const ServerOptions options{.file = folder / "server.db", .dataFolder = "build/data"};
    server.emplace(options);
    Ask(SignIn("anna"), Backend::SaveGame, 7, "seven");
    server.reset();
    std::string bytes = base::ReadFile(options.file).value();
    // The first and last 5000 bytes stay, so the file still begins like a database and the damage
    // lies further in. The file must be longer than 10000 bytes, or the range would run backwards.
    std::fill(bytes.begin() + 5000, bytes.end() - 5000, 'x');
    base::WriteFile(options.file, bytes);

    // The first start finds the damage and begins anew, so the stored level is 0. The second finds
    // the save made in between, 1 * 7 = 7, which shows that the new database is kept.
    for (int start = 0; start < 2; start++) {
        server.emplace(options);
        const BCAuthData anna = SignIn("anna", 7);
        EXPECT_EQ(anna.StoredMaxLevel, start * 7) << "by which her game knows that it must send its save";
        Ask(anna, Backend::SaveGame, 7, "seven");
    }
    // The damaged file is set aside byte for byte, and the second start has not overwritten it.
    EXPECT_EQ(base::ReadFile(options.file.string() + ".damaged"), bytes);
    server.reset();
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Zelk::server
