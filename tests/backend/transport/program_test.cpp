#include "base/Random.h"
#include "support/server/Requests.h"
#include "support/server/ServerProgram.h"

#include <gtest/gtest.h>

#include <thread>

namespace Zelk::server {
namespace {

class ServerProgramTest : public testing::Test {
protected:
    ~ServerProgramTest() override { std::filesystem::remove_all(folder); }

    static BCAuthData SignIn(support::HttpClient& client) {
        return ResultOf(Backend::Authenticate,
                        client.Post(RequestFor("", Backend::Authenticate, CredentialsOf("anna"))).body);
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("program-{}", getpid());
};

TEST_F(ServerProgramTest, KilledAtAnyMomentItLosesNothingThatItHasAcknowledged) {
    const auto saveOf = [](int level) { return std::to_string(level) + std::string(20'000, char('a' + level % 26)); };
    base::Random dice(1);
    int acknowledged = 0;
    for (int kills = getenv("MOSSGATE_LONG") ? 200 : 6; kills >= 0; kills--) {
        support::ServerProgram program(folder / "server.db");
        support::HttpClient client(program.Address());
        const BCAuthData player = SignIn(client);
        const int stored = player.GameData ? std::stoi(*player.GameData) : 0;
        ASSERT_GE(stored, acknowledged);
        ASSERT_TRUE(stored == 0 || *player.GameData == saveOf(stored));

        const auto save = [&](int level) {
            return client.Post(RequestFor(player.sessionId, Backend::SaveGame, level, saveOf(level))).Succeeded();
        };
        ASSERT_TRUE(save(acknowledged = stored + 1));
        std::jthread killer([&program, delay = dice.Range(0, 30'000)] {
            std::this_thread::sleep_for(std::chrono::microseconds(delay));
            program.Kill();
        });
        while (save(acknowledged + 1)) acknowledged++;
    }
}

TEST_F(ServerProgramTest, AHugeRequestIsRefusedAndChangesNothing) {
    support::ServerProgram program(folder / "server.db");
    support::HttpClient client(program.Address());
    HttpRequest request = RequestFor(SignIn(client).sessionId, Backend::SaveGame, 9, "nine");
    request.body.resize(100 << 20, ' ');
    EXPECT_EQ(client.Post(request).status, 413);
    request.headers["transfer-encoding"] = "chunked";
    EXPECT_FALSE(client.Post(request).Succeeded());

    support::HttpClient next(program.Address());
    EXPECT_FALSE(SignIn(next).GameData);
}

TEST_F(ServerProgramTest, WithoutASessionOrWithAnothersIdNothingChanges) {
    support::ServerProgram program(folder / "server.db");
    support::HttpClient client(program.Address());
    const BCAuthData anna = SignIn(client);
    ASSERT_TRUE(client.Post(RequestFor(anna.sessionId, Backend::SaveGame, 9, "nine")).Succeeded());

    // The number changes whenever another connection has written to the file.
    Database file(folder / "server.db");
    const int64_t before = file.Number("PRAGMA data_version");
    for (const std::string& session : {std::string(), anna.profileId, std::string("anna")}) {
        EXPECT_EQ(client.Post(RequestFor(session, Backend::SaveGame, 99, "forged")).status, 403);
        EXPECT_EQ(client.Post(RequestFor(session, Backend::ResetProgression)).status, 403);
        EXPECT_EQ(client.Post(RequestFor(session, Backend::DeleteAccount)).status, 403);
    }
    BCAuthInput guess = CredentialsOf("anna");
    guess.authenticationToken = anna.profileId;
    EXPECT_EQ(client.Post(RequestFor("", Backend::Authenticate, guess)).status, 403);
    EXPECT_EQ(file.Number("PRAGMA data_version"), before);

    const BCAuthData bert =
        ResultOf(Backend::Authenticate, client.Post(RequestFor("", Backend::Authenticate, CredentialsOf("bert"))).body);
    EXPECT_NE(file.Number("PRAGMA data_version"), before);
    const RawJson forged{fmt::format(R"({{"uid": "anna", "profileId": "{}", "name": "Forged"}})", anna.profileId)};
    EXPECT_TRUE(client.Post(RequestFor(bert.sessionId, Backend::UpdatePublicProfile, forged)).Succeeded());
    const BCAuthData after = SignIn(client);
    EXPECT_EQ(after.GameData.Or("") + after.playerName.Or(""), "nine");
}

}  // namespace
}  // namespace Zelk::server
