/*
 * Runs the account side of the server through real requests and checks what players, guests and
 * the operator get back. SignIn and Ask go through the same handling as a game's calls, RefusalOf
 * gives the reason code of a refusal, Operate runs an operator's words, and Do opens a Call for
 * looking straight into the database. The server and the clock `now` belong to the fixture: time
 * moves when a test moves it, and a test can replace the server to simulate a restart. Tests are
 * long because they replay histories, so each step depends on the accounts, saves and balances
 * left by those before it.
 */
#include "base/Record.h"
#include "config/ProtobufSerializer.h"
#include "core/formats/Base64.h"
#include "player/schema/PBPlayer.h"
#include "protocol/backend/Files.h"
#include "protocol/backend/Pushes.h"
#include "protocol/backend/Vip.h"
#include "server/accounts/Accounts.h"
#include "server/accounts/Pace.h"
#include "server/accounts/Saves.h"
#include "server/entities/Entities.h"
#include "server/pushes/Pushes.h"
#include "server/rpc/RpcHandlers.h"
#include "support/server/Serving.h"

#include <nlohmann/json.hpp>

#include <climits>

namespace Zelk::server {
namespace {

constexpr int sessionExpired = int(BrainCloudError::SessionExpired);

TEST_F(Serving, ASignInCreatesTheAccountOnceAndChecksPasswordAndKey) {
    const BCAuthData first = SignIn("anna"), second = SignIn("anna");
    // newUser is a text, so joining the two checks both at once: "true" for the first sign-in and
    // "false" for the second.
    EXPECT_EQ(first.newUser + second.newUser, "truefalse");
    EXPECT_EQ(first.profileId, second.profileId);
    EXPECT_NE(first.profileId, SignIn("bert").profileId);
    EXPECT_EQ(Ask(first, Backend::ReadServerTime).ServerTime, now.time_since_epoch().count());

    BCAuthInput guessed = CredentialsOf("anna"), foreign = CredentialsOf("anna"), unknown = CredentialsOf("carl");
    guessed.authenticationToken = "1234";
    foreign.secretKey = "other";
    unknown.forceCreate = false;
    // A wrong password, a wrong application key, and a name that has no account while forceCreate
    // is off.
    for (const BCAuthInput& input : {guessed, foreign, unknown})
        EXPECT_TRUE(RefusalOf({}, Backend::Authenticate, input));
}

TEST_F(Serving, NoCallButTheSignInIsAnsweredWithoutASession) {
    const BCAuthData player = SignIn("anna");
    Operate({"expire", "last"});
    // Goes through the registry instead of a list, so that an endpoint added later is tested too.
    for (const auto& [path, order, handler] : base::Registry<CallHandler>::All()) {
        if (handler.endpoint == &Backend::Authenticate) continue;
        HttpRequest request{.path = path, .body = "{}"};
        // No session and an ended session are told apart by their reason codes, 40304 here and
        // 40303 below.
        EXPECT_THAT(server->Handle(request, now).body, testing::HasSubstr("40304")) << path;
        request.headers[BrainCloudConstants::SessionHeader] = player.sessionId;
        EXPECT_THAT(server->Handle(request, now).body, testing::HasSubstr("40303")) << path;
    }
}

TEST_F(Serving, SigningOutEndsAllSessionsOfThatDeviceAlone) {
    // Signing in under an earlier session is what marks the new one as belonging to the same
    // device. With an empty BCAuthData it counts as another device.
    const auto signInWith = [this](const BCAuthData& before) {
        return Ask(before, Backend::Authenticate, CredentialsOf("anna"));
    };
    const BCAuthData first = signInWith({}), second = signInWith(first), third = signInWith(second);
    const BCAuthData elsewhere = signInWith({}), bert = SignIn("bert");
    Ask(second, Backend::ReadServerTime);  // may still be on its way
    Ask(third, Backend::SignOut);
    // The sign-out came from `third` alone, yet the sessions that preceded it on this device end
    // as well.
    for (const BCAuthData& ended : {first, second, third})
        EXPECT_EQ(RefusalOf(ended, Backend::SaveGame, SaveWith(9, now)), sessionExpired);
    for (const BCAuthData& other : {elsewhere, bert}) Ask(other, Backend::ReadServerTime);
}

TEST_F(Serving, ADeviceThatStartsOftenLeavesTheOthersSignedIn) {
    const BCAuthData tablet = SignIn("anna");
    BCAuthData phone = SignIn("anna");
    // Each start continues the phone's last session. If starts counted as new devices, fifty of
    // them could push the tablet out.
    for (int start = 0; start < 50; ++start) phone = Ask(phone, Backend::Authenticate, CredentialsOf("anna"));
    for (const BCAuthData& device : {tablet, phone}) Ask(device, Backend::ReadServerTime);
}

TEST_F(Serving, ProgressNeverGoesBackwards) {
    const BCAuthData ahead = SignIn("anna", 0, R"({"name":"Anna","avatar":"avatar_toad","new_trophies":7})");
    // SaveGame sends GameData back only if the server keeps its own save instead of the one
    // offered. Equal progress is accepted and replaces what is stored.
    EXPECT_FALSE(Ask(ahead, Backend::SaveGame, 7, "seven").GameData);
    EXPECT_FALSE(Ask(ahead, Backend::SaveGame, 7, "seven, later").GameData);

    // This device is behind with 2 against 7, so it receives the stored save, and its profile
    // changes neither name nor trophies.
    const BCAuthData behind = SignIn("anna", 2, R"({"name":"NewName","new_trophies":2})");
    EXPECT_EQ(behind.GameData, "seven, later");
    EXPECT_EQ(behind.playerName, "Anna");
    EXPECT_EQ(behind.summaryFriendData->Trophies, 7);
    EXPECT_EQ(Ask(behind, Backend::SaveGame, 6, "six").GameData, "seven, later");
    // An empty save is refused even though its progress of 9 is ahead.
    EXPECT_TRUE(RefusalOf(behind, Backend::SaveGame, 9, ""));
    // "seven, later" is no readable save. A whole one may therefore replace it although 6 is less
    // than 7.
    const BCPlayerProgressEntity whole = SaveWith(6, now);
    EXPECT_FALSE(Ask(behind, Backend::SaveGame, whole).GameData) << "the stored one is damaged";
    EXPECT_EQ(SignIn("anna").GameData, whole.GameData);
    // Refused as an HTTP request with 413, before the save itself is considered.
    EXPECT_EQ(server->Handle(RequestFor(behind.sessionId, Backend::SaveGame, 9, std::string(longestRequest, 'x')), now)
                  .status,
              413);

    // At equal progress the profile is taken over. The name has to come back letter for letter,
    // quote included, and a null avatar leaves the earlier one in place.
    const BCAuthData level = SignIn("anna", 7, R"({"name":"Robert'); DROP TABLE saves;--","avatar":null})");
    EXPECT_FALSE(level.GameData);
    EXPECT_EQ(level.playerName, "Robert'); DROP TABLE saves;--");
    EXPECT_EQ(level.pictureUrl, "avatar_toad");
    // Spaces, invisible characters and line breaks are trimmed from the ends, the break inside
    // becomes a space and the control character is dropped.
    EXPECT_FALSE(SignIn("bert").GameData);
    EXPECT_EQ(SignIn("eve", 0, R"({"name":" \u200bE\nv\u0007e\n\u2060\n"})").playerName, "E ve")
        << "a name is one line";
}

TEST_F(Serving, WhatAForgedSaveSaysStaysWithinBounds) {
    PBGame::PBPlayer forged;
    // An install date far in the future and two cities whose wins overflow an int when added. The
    // count must still be positive, and the starting time must not lie after `now`.
    forged.InstallDate = 1e15;
    for (const char* city : {"paris", "coast"})
        (forged.Locations[city] = std::make_shared<PBGame::PBLocation>())->TotalWins = INT_MAX;
    const BCAuthData eve = SignIn("eve");
    Ask(eve, Backend::SaveGame, 1, ToBase64(ProtobufSerializer::Compress(base::Encode(forged))));
    Do([&](Call& call) {
        const auto won = Saves::LevelsWonBy(call, eve.profileId);
        ASSERT_TRUE(won);
        EXPECT_GT(won->count, 0);
        EXPECT_LE(won->since, now);
    });
}

TEST_F(Serving, TheOperatorMeansAnIdRatherThanAName) {
    const BCAuthData anna = SignIn("anna", 0, R"({"name": "Sam"})");
    // Calls himself by Anna's profile id. The id has to win over the name, or gifts meant for her
    // would reach him.
    const BCAuthData thief = SignIn("bert", 0, R"({"name": ")" + anna.profileId + "\"}");
    const auto meant = [&](const std::string& word) {
        std::vector<std::string> players;
        Do([&](Call& call) { players = Accounts::MeantBy(call, word); });
        return players;
    };
    using testing::ElementsAre;
    EXPECT_THAT(meant(anna.profileId), ElementsAre(anna.profileId));
    EXPECT_THAT(meant("Sam"), ElementsAre(anna.profileId));
    EXPECT_THAT(meant("last"), ElementsAre(thief.profileId));
    EXPECT_THAT(meant("everybody"), ElementsAre(anna.profileId, thief.profileId));
    SignIn("carl", 0, R"({"name": "Sam"})");
    // Two players now bear this name, and the command fails instead of choosing one.
    EXPECT_THROW(meant("Sam"), base::BadData);
}

TEST_F(Serving, AResetKeepsTheAccountAndADeletionDoesNot) {
    const BCAuthData player = SignIn("anna");
    Ask(player, Backend::SaveGame, 7, "seven");
    Operate({"gift", "last", "regular", "500"});
    Operate({"gift", "everybody", "regular", "20"});
    Operate({"vip", player.profileId, "30"});
    // Gifts add up as totals: 500 for this player and 20 for everybody make 520.
    EXPECT_EQ(SignIn("anna").AdminGifts.at("regular"), 520);

    // Clears the save, the gifts and the VIP coins but keeps the profile id and the sessions, as
    // the save sent next shows.
    Ask(player, Backend::ResetProgression);
    const BCAuthData reset = SignIn("anna");
    EXPECT_EQ(reset.profileId, player.profileId);
    EXPECT_TRUE(!reset.GameData && reset.AdminGifts.empty() && reset.VipCoins == 0);

    Ask(player, Backend::SaveGame, 3, "three");
    Ask(player, Backend::DeleteAccount);
    // Deletion ends the player's other session too, not just the one that asked for it.
    EXPECT_EQ(RefusalOf(reset, Backend::ReadServerTime), sessionExpired);
    const BCAuthData again = SignIn("anna");
    EXPECT_NE(again.profileId, player.profileId);
    EXPECT_FALSE(again.GameData);
}

TEST_F(Serving, TheFileOutlivesTheServerAndHoldsNoSecret) {
    // The process id keeps test runs at the same time from sharing one file.
    const auto file = std::filesystem::temp_directory_path() / fmt::format("accounts-{}.db", getpid());
    server.emplace(ServerOptions{file, "build/data"});
    const BCAuthData player = SignIn("secretuser", 0, R"({"uid":"secretuser","email":"anna@example.org"})");
    // Takes the place of the running server and opens the same file. The session from before must
    // still be valid.
    server.emplace(ServerOptions{file, "build/data"});
    EXPECT_FALSE(RefusalOf(player, Backend::SaveGame, 1, "one"));
    // Closes the database before its bytes are read from disk.
    server.reset();
    const std::string bytes = base::ReadFile(file).value();
    for (const std::string& secret : {player.sessionId, std::string("secretuser"), std::string("anna@")}) {
        EXPECT_EQ(bytes.find(secret), bytes.npos) << secret;
    }
    std::filesystem::remove(file);
}

TEST_F(Serving, VipCoinsAreClaimedOnceAndSpentAtTheTablesPrice) {
    Operate(
        {"property", "VIPProductsMetaConfg", R"({"default": {"VipCoinsPerCity": 40,)", R"("VipCoinsPerWonder": 5}})"});
    Operate({"property", "VIPProductsConfg", R"({"mug": {"Price": 30}})"});
    Operate({"property", "MapPlaceableConfig", R"({"tower": {}})"});
    const BCAuthData player = SignIn("anna");
    EXPECT_EQ(player.GlobalProperties.at("VIPProductsConfg").Value, R"({"mug":{"Price":30}})");
    const auto balance = [&] { return SignIn("anna").VipCoins; };
    const auto question = [](const char* id) {
        return BCClaimVipProductData{{{"ProductUid", RawJson{R"("mug")"}}}, id};
    };
    const auto order = [&](const char* id) {
        BCClaimVipProductData data = question(id);
        data.message["Address1"] = RawJson{R"("1 Gate Road")"};
        return data;
    };

    EXPECT_FALSE(RefusalOf(player, Backend::ClaimVipForLocation, "paris"));
    // A city pays once; a second claim is refused with reason code 1 instead of being answered
    // quietly.
    EXPECT_EQ(RefusalOf(player, Backend::ClaimVipForLocation, "paris"), 1);
    EXPECT_TRUE(RefusalOf(player, Backend::ClaimVipForLocation, "atlantis"));
    EXPECT_FALSE(RefusalOf(player, Backend::ClaimVipForWonders, Words{"arch", "tower", "tower"}));
    EXPECT_TRUE(RefusalOf(player, Backend::ClaimVipForWonders, Words{"arch", ""}));
    // 40 for the city and 5 for one wonder. Three names were sent, but a repeated name does not
    // pay twice, and the list with an empty name was refused.
    EXPECT_EQ(balance(), 45);
    EXPECT_THAT(SignIn("anna").VipClaimedLocations, testing::ElementsAre("paris"));

    // Without an id the server could not recognise a repeated order, so it does not take one.
    EXPECT_TRUE(RefusalOf(player, Backend::ClaimVipProduct, order("")));
    EXPECT_TRUE(RefusalOf(player, Backend::ClaimVipProduct, question("first"))) << "nobody knows where to send it";
    EXPECT_FALSE(RefusalOf(player, Backend::ClaimVipProduct, order("first")));
    // The id marks this as the order already filled. It succeeds again without a second charge,
    // and for that no address is needed.
    EXPECT_FALSE(RefusalOf(player, Backend::ClaimVipProduct, order("first"))) << "its reply was lost";
    EXPECT_FALSE(RefusalOf(player, Backend::ClaimVipProduct, question("first"))) << "and so was the game";
    EXPECT_TRUE(RefusalOf(player, Backend::ClaimVipProduct, order("second")));
    // 45 less one price of 30. The order "second" was refused because the remaining 15 do not
    // cover another.
    EXPECT_EQ(balance(), 15);
}

TEST_F(Serving, AWonderPaysOnceInEachRunOfItsCitysEvent) {
    // Ties the city to an event that runs for one day each week; the placeable below makes the
    // temple part of that city.
    Operate({"property", "GameEventConfig",
             R"({"weekly_city": {"LevelsConfigName": "atlantis", "SchedulingType": "Weekday",)",
             R"("WeekdaysSchedule": "Monday", "DurationInDays": 1}})"});
    Operate({"property", "MapPlaceableConfig", R"({"temple": {"LocationUid": "atlantis"}})"});
    const auto claim = [&] {
        EXPECT_FALSE(RefusalOf(SignIn("anna"), Backend::ClaimVipForWonders, Words{"temple"}));
        return SignIn("anna").VipCoins;
    };
    const int once = claim();
    EXPECT_GT(once, 0);
    // Within the same run the claim still succeeds but pays nothing, so a game that repeats it
    // after a lost answer sees no error.
    EXPECT_EQ(claim(), once);
    // One week on, the next run of the event has begun and the wonder pays a second time.
    now += std::chrono::days(7);
    EXPECT_EQ(claim(), 2 * once);
}

TEST_F(Serving, EachItemOfTheSaveIsPaidForOnceHoweverOftenItIsOffered) {
    Operate({"property", "VIPProductsConfg", R"({"hat": {"Price": 30}})"});
    BCAuthData player = SignIn("anna");
    // Progress stays at 0, so each save is accepted as equal and the number of hats may go down as
    // well as up.
    const auto save = [&](int hats) {
        PBGame::PBPlayer record;
        record.Inventory.emplace().PlayerItems["hat"] = hats;
        Ask(player, Backend::SaveGame, 0, ToBase64(ProtobufSerializer::Compress(base::Encode(record))));
    };
    // Gives the balance after an accepted exchange and -1 after a refused one, so that "accepted
    // but unpaid" shows as an unchanged balance.
    const auto exchange = [&] {
        return RefusalOf(player, Backend::ExchangeItemForVipCoins, "hat") ? -1 : SignIn("anna").VipCoins;
    };
    EXPECT_EQ(exchange(), -1);
    save(1);
    EXPECT_EQ(exchange(), 30);
    save(1);  // the game has not heard the answer
    EXPECT_EQ(exchange(), 30);
    // The game has taken the hat away, so nothing is left to exchange. It also settles the count:
    // the two hats saved next are new and pay 30 each, giving 60 and then 90.
    save(0);
    EXPECT_EQ(exchange(), -1);

    save(2);
    EXPECT_EQ(exchange(), 60);
    EXPECT_EQ(exchange(), 90);
    // One of the two paid hats is still in the save, so it is taken as one whose removal is under
    // way and pays nothing.
    save(1);
    EXPECT_EQ(exchange(), 90);

    // Signs in with the guest's uid and takes over the 90 coins along with the knowledge of which
    // hats were paid for. Without the latter the same hat would pay again under the new account.
    player = SignIn("berta", 0, R"({"uid": "anna"})");
    save(1);
    EXPECT_FALSE(RefusalOf(player, Backend::ExchangeItemForVipCoins, "hat"));
    EXPECT_EQ(SignIn("berta").VipCoins, 90) << "the guest has been paid for it";
}

TEST_F(Serving, AGuestsVipCoinsAndGiftsGoWhereTheSaveGoes) {
    SignIn("bert");
    Operate({"gift", "last", "bomb", "1"});
    const BCAuthData guest = SignIn("guest");
    Operate({"vip", "last", "40"});
    Operate({"gift", "last", "bomb", "2"});
    const BCAuthData account = SignIn("anna", 0, R"({"uid": "guest"})");
    EXPECT_EQ(std::pair(account.VipCoins, account.AdminGifts.at("bomb")), std::pair(40, 2));
    // Repeating the sign-in must not add the guest's 40 coins a second time.
    EXPECT_EQ(SignIn("anna", 0, R"({"uid": "guest"})").VipCoins, 40);
    EXPECT_EQ(SignIn("bert", 0, R"({"uid": "guest"})").VipCoins, 0);
    EXPECT_EQ(SignIn("carl", 0, R"({"uid": ")" + guest.profileId + "\"}").VipCoins, 0) << "that id is public";
    for (int time = 0; time < 2; time++) {  // the first answer may be lost
        // Progress 12 puts the save on this device ahead of bert's account, so the guest's coins
        // now go to him, unlike in his sign-in at 0 above. His own bomb and the guest's 2 make 3,
        // on the repeated sign-in too.
        const BCAuthData bert = SignIn("bert", 12, R"({"uid": "guest"})");
        EXPECT_EQ(bert.VipCoins, 40) << "his account is behind";
        EXPECT_EQ(bert.AdminGifts.at("bomb"), 3) << "or the guest's save would take the next gift for one that it has";
    }
}

TEST_F(Serving, WhatAGuestLikesAndWhatWaitsForThemGoesAlongToo) {
    // Calls a form handler directly with its parameters. A Call made by Do has no sender yet, so
    // it is set here.
    const auto post = [&](const BCAuthData& player, const char* request, const char* parameters) {
        base::Json reply;
        Do([&](Call& call) {
            call.SetSender(player.profileId);
            reply = base::Registry<FormHandler>::Find(request)->answer(call, base::ParseJson(parameters));
        });
        return reply.dump();
    };
    const BCAuthData friendOfGuest = SignIn("bert"), guest = SignIn("guest");
    post(guest, "poi.storeLikeState", R"({"new_likes": ["photo"], "new_dislikes": []})");
    Do([&](Call& call) { Entities::Leave(call, guest.profileId, BCGiftEntityData{"HelpTypeLife", 1}); });
    const std::string invitation = R"({"friend_id": ")" + guest.profileId + "\"}";
    post(friendOfGuest, "social.addFriendRequest", invitation.c_str());
    // The report comes from outside the game and names the player as "guest", not by profile id,
    // and it arrives before the account exists.
    const std::string film = FormPost::WatchedVideoReport(SettingsOfGames(), "guest");
    server->Handle({.path = FormPost::WatchedVideoPath, .body = film}, now);

    const BCAuthData account = SignIn("anna", 0, R"({"uid": "guest"})");
    EXPECT_THAT(post(account, "poi.getAllLikeInfo", R"({"content_uids": ["photo"]})"),
                testing::HasSubstr(R"("like_info":["photo"])"));
    EXPECT_EQ(Ask(account, Backend::GetEntities, BCEntityTypes::Gift).size(), 1u);
    EXPECT_THAT(post(account, "social.getInbox", R"({"event_type": "INBOX"})"),
                testing::HasSubstr(friendOfGuest.profileId));
    // The answer uses up the report, so asking again gives false.
    EXPECT_EQ(post(account, "checkVideoWatched", "{}"), R"({"watched":true})");
    EXPECT_EQ(post(account, "checkVideoWatched", "{}"), R"({"watched":false})");
}

// The answer to a sign-in may be lost. Then he goes on as a guest, and perhaps tries again.
TEST_F(Serving, AGuestWhoComesBackFindsAllAsItWas) {
    const std::string profile = R"({"uid": "guest"})";
    const auto guest = [&] { return SignIn("guest", 0, profile); };
    const BCAuthData first = guest();
    Operate({"vip", "last", "40"});
    Operate({"gift", "last", "bomb", "2"});
    Ask(first, Backend::CreateGroup, "Night Owls", true);
    Do([&](Call& call) { Entities::Leave(call, first.profileId, BCGiftEntityData{"HelpTypeLife", 1}); });
    const auto expectAll = [&](const BCAuthData& player) {
        EXPECT_EQ(std::pair(player.VipCoins, player.TeamData.size()), std::pair(40, size_t(1)));
        EXPECT_EQ(player.AdminGifts.at("bomb"), 2);
        EXPECT_EQ(Ask(player, Backend::GetEntities, BCEntityTypes::Gift).size(), 1u);
    };
    SignIn("old", 0, R"({"name": "Marlene"})");
    // Tries a new account twice, then one that already exists, then the new one again, each time
    // bringing the guest along. The coins, gifts, team and life gift must be neither doubled nor
    // lost on the way.
    for (const char* account : {"new", "new", "old", "new"}) SignIn(account, 0, profile);
    // The guest can still return to everything, since nothing has shown so far that the game
    // received the account's answer.
    expectAll(guest());
    expectAll(SignIn("new", 0, profile));
    // A sign-in without the guest's uid shows that the account has reached the game. From then on
    // the guest no longer has the team.
    expectAll(SignIn("new"));
    EXPECT_TRUE(guest().TeamData.empty()) << "the account has been heard of";
    // Progress 9 brings the guest's save into the existing account, but the name that account
    // already had stays.
    EXPECT_EQ(SignIn("old", 9, R"({"uid": "guest", "name": "Fern"})").playerName, "Marlene")
        << "chosen for the account";
}

// Anywhere else somebody could learn who looks at it.
TEST_F(Serving, OthersAreShownAPictureOfTheGameOrOneThatThePlayerHasUploaded) {
    // An upload takes three steps: announcing the file and its size, sending the bytes under the
    // player's session, and finishing with the reply to that. The size 2 matches the two letters
    // sent.
    const auto upload = [&](const BCAuthData& player) {
        const std::string id = Ask(player, Backend::PrepareUpload, "avatar", "me.png", 2).fileDetails.uploadId;
        const HttpReply reply = server->Handle(
            {"PUT", ServerPaths::Uploads + id, "me", {{BrainCloudConstants::SessionHeader, player.sessionId}}}, now);
        return ResultOf(Backend::FinishUpload, reply.body).fileDetails.downloadUrl;
    };
    const BCAuthData anna = SignIn("anna"), bert = SignIn("bert");
    // Offers a picture as the player's avatar and returns what the account then holds, which is
    // empty if it was not accepted.
    const auto shown = [&](const std::string& avatar) {
        Ask(anna, Backend::UpdatePublicProfile, RawJson{R"({"avatar":")" + avatar + "\"}"});
        std::string picture;
        Do([&](Call& call) { picture = Accounts::Find(call, anna.profileId)->picture; });
        return picture;
    };
    const std::string own = upload(anna), other = upload(bert);
    for (const std::string& good : {own, std::string("avatar_toad")}) EXPECT_EQ(shown(good), good);
    // Splits the address before its last part, so that the variants below differ from the accepted
    // one by very little.
    const size_t id = own.rfind('/') + 1;
    // Another player's upload, the own one with a query, with an extra folder and without its file
    // name, a foreign host, and a picture that the game does not have.
    for (const std::string& bad : {other, own + "?a", own.substr(0, id) + "a/" + own.substr(id), own.substr(0, id),
                                   std::string("https://a.example/me.png"), std::string("avatar_nobody")})
        EXPECT_EQ(shown(bad), "") << bad;
    shown("avatar_toad");
    EXPECT_EQ(shown(""), "avatar_toad") << "what is left out stays";
}

TEST_F(Serving, EachTableSaysWhatBecomesOfAGuestsRows) {
    Do([](Call& call) {
        // Collects the columns that refer to an account, through a foreign key or by being called
        // profile_id. A new table appears here by itself and fails the test until a PlayersRows
        // entry says what happens to its rows.
        const auto columns = call.db.Rows(R"(
            SELECT tables.name || '.' || "from" FROM sqlite_master tables, pragma_foreign_key_list(tables.name)
                WHERE "table" = 'accounts'
            UNION SELECT tables.name || '.profile_id' FROM sqlite_master tables, pragma_table_info(tables.name) columns
                WHERE tables.type = 'table' AND tables.name <> 'accounts' AND columns.name = 'profile_id')");
        // Guards against a query that finds nothing, with which the loop below would pass without
        // checking.
        EXPECT_GT(columns.size(), 20u);
        for (const Row& column : columns)
            EXPECT_TRUE(base::Registry<PlayersRows>::Find(column.Text(0))) << column.Text(0);
    });
}

// It fills whole rows without naming their columns, and knows of gifts only the totals.
TEST_F(Serving, AnEarlierReleaseCanGoOnWithTheFile) {
    const BCAuthData player = SignIn("anna");
    Operate({"gift", "last", "regular", "500"});
    Operate({"gift", "last", "regular", "20"});
    Do([&](Call& call) {
        // An INSERT without column names needs exactly as many values as the table has columns, so
        // one more column would break the earlier release.
        const std::pair<const char*, int> columns[] = {
            {"saves", 3},      {"teams", 7},      {"team_members", 5},      {"team_event_scores", 4},
            {"races", 12},     {"mate_plans", 5}, {"team_event_closed", 2}, {"team_event_paces", 3},
            {"vip_ledger", 5}, {"inbox", 9},      {"competition_groups", 9}};
        for (const auto& [table, count] : columns)
            EXPECT_EQ(call.db.Number("SELECT count(*) FROM pragma_table_info(?)", table), count) << table;
        EXPECT_EQ(call.db.Number("SELECT total FROM admin_gifts WHERE profile_id = ?", player.profileId), 520);
        // Writes and deletes gifts the way the earlier release does, through totals alone. The
        // sign-in afterwards must follow these rows and give 2 bombs and no regular.
        call.db.Run("INSERT INTO admin_gifts (profile_id, name, total) SELECT profile_id, 'bomb', 2 FROM admin_gifts");
        call.db.Run("DELETE FROM admin_gifts WHERE name = 'regular'");
    });
    EXPECT_EQ(SignIn("anna").AdminGifts, (decltype(player.AdminGifts){{"bomb", 2}}));
}

TEST_F(Serving, ScriptsForDevelopersAreRefusedInProduction) {
    // Names vip twice; the balance must end at 9, not at 70 or 79.
    const BCDebugSetCurrencyData coins{{{"vip", 70, false}, {"vip", 9, true}, {"hard", 5, false}}};
    EXPECT_TRUE(RefusalOf(SignIn("anna"), Backend::DebugSetCurrency, coins));
    // The server used so far runs as production and refuses the script, so the rest needs one
    // started for development.
    server.emplace(ServerOptions{{}, "build/data", EnvType::Dev});
    const BCAuthData player = SignIn("anna");
    Ask(player, Backend::DebugSetCurrency, coins);
    Ask(player, Backend::InvalidateSession);
    EXPECT_EQ(RefusalOf(player, Backend::ReadServerTime), sessionExpired);
    EXPECT_EQ(SignIn("anna").VipCoins, 9);
}

TEST_F(Serving, EntitiesBelongToTheirPlayerAndEachIsNewerThanTheLast) {
    const BCAuthData anna = SignIn("anna"), bert = SignIn("bert");
    const auto help = [&] {
        Do([&](Call& call) { Entities::Leave(call, anna.profileId, BCGiftEntityData{"HelpTypeLife", 1}); });
    };
    help();
    const BCEntity first = Ask(anna, Backend::GetEntities, BCEntityTypes::Gift).at(0);
    EXPECT_EQ(first.Data.text, R"({"gift_type":"HelpTypeLife","amount":1})");
    // Knowing the id of an entity is not enough to delete it; Anna must still find it afterwards.
    EXPECT_TRUE(RefusalOf(bert, Backend::DeleteEntity, first.EntityId));
    EXPECT_EQ(Ask(anna, Backend::GetEntities, BCEntityTypes::Gift).size(), 1u);

    Ask(anna, Backend::DeleteEntity, first.EntityId);
    help();
    const auto left = Ask(anna, Backend::GetEntities, BCEntityTypes::Gift);
    ASSERT_EQ(left.size(), 1u);
    // The clock has not moved between the two gifts, so the time of creation must be pushed
    // forward for the later one to count as newer.
    EXPECT_GT(left[0].CreatedAt, first.CreatedAt);

    Do([&](Call& call) { Entities::Leave(call, anna.profileId, BCStealEntityData{bert.profileId, 25}); });
    // Updating the profile also hands over the waiting steals, here the one just left by Bert.
    EXPECT_EQ(Ask(anna, Backend::UpdatePublicProfile, "{}").size(), 1u);
}

TEST_F(Serving, PushesReachThoseWhoListenUntilTheyConfirmThem) {
    const BCAuthData anna = SignIn("anna");
    const auto push = [&](int number) {
        Do([&](Call& call) { Pushes::Send(call, anna.profileId, "chat", "INCOMING", number); });
    };
    push(1);
    // Returns the place from which to listen. The push sent before it is not delivered later.
    const BCPollInput start = Ask(anna, Backend::EnableRTT);
    push(2);
    Ask(anna, Backend::PollPushes, start);
    // Asking again from the same place repeats the push, because its answer may have been lost.
    // Passing the push's own id confirms it.
    const auto again = Ask(anna, Backend::PollPushes, start);
    ASSERT_EQ(again.size(), 1u);
    EXPECT_EQ(again[0].data.text, "2");

    // After a minute without a poll the player no longer counts as listening, so push 3 is not
    // kept for her.
    now += std::chrono::minutes(1);
    push(3);
    EXPECT_THAT(Ask(anna, Backend::PollPushes, again[0].id), testing::IsEmpty());
}

TEST_F(Serving, TheOperatorIsToldOfMistakes) {
    SignIn("anna", 0, R"({"name":"Twin"})");
    SignIn("bert", 0, R"({"name":"Twin"})");
    // Missing or unknown commands, amounts that are no numbers, names that fit nobody or two
    // players, and properties that are broken JSON, of the wrong shape or misspelled. Each must be
    // reported instead of being stored or ignored.
    const Words wrong[] = {{},
                           {"dance"},
                           {"gift", "last"},
                           {"gift", "last", "regular", "many"},
                           {"giftlink", "may", "coins:5"},
                           {"gift", "last", "coins", "1"},
                           {"gift", "nobody", "regular", "1"},
                           {"gift", "Twin", "regular", "1"},
                           {"property", "BoosterConfig", "{"},
                           {"property", "BoosterConfig", "[]"},
                           {"property", "BoosterConfig", R"({"bomb": {"Nmae": "Boom"}})"},
                           {"property", "BoosterConfig", R"({"bomb": {"Name": 3}})"},
                           {"property", "BoosterConfg", R"({"bomb": {"Name": "Boom"}})"}};
    for (const Words& words : wrong) EXPECT_THROW(Operate(words), base::BadData) << testing::PrintToString(words);
}

TEST_F(Serving, APlayersPaceIsThatOfTheLastWeek) {
    const base::Moment begun = now;
    const BCAuthData anna = SignIn("anna");
    // Moves the clock on, stores a save with that many levels won and signs in again before the
    // pace is read.
    const auto paceAfter = [&](int days, int wonLevels) {
        now += std::chrono::days(days);
        const BCPlayerProgressEntity save = SaveWith(wonLevels, begun);
        Ask(anna, Backend::SaveGame, save.PlayerProgress, save.GameData);
        SignIn("anna");
        double pace = 0;
        Do([&](Call& call) { pace = Pace::Of(call, anna.profileId); });
        return pace;
    };
    Do([&](Call& call) { EXPECT_EQ(Pace::Of(call, "nobody"), Pace::Usual); });
    // 20 levels in 2 days are 10 a day. The next week brings 90 - 20 = 70 in 7 days, again 10.
    EXPECT_NEAR(paceAfter(2, 20), 10, 0.1);
    EXPECT_NEAR(paceAfter(7, 90), 10, 0.1);
    // 300 - 90 = 210 levels in 7 days give 30, whereas an average over all 16 days would be about
    // 19.
    EXPECT_NEAR(paceAfter(7, 300), 30, 0.1);
    // 10 levels in 60 days would be about 0.17 a day; the pace does not fall below its lower
    // limit.
    EXPECT_EQ(paceAfter(60, 310), Pace::Slowest);
}

}  // namespace
}  // namespace Zelk::server
