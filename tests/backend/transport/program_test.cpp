/*
 * Starts the server as a process of its own and talks to it over real sockets, to check what
 * survives signals and how it treats requests that are huge, slow, meant for another host or
 * without a session. HttpClient sends the well-formed requests, and SlowSender sends raw bytes
 * piece by piece. Each test keeps its database in a folder that the fixture deletes afterwards.
 * Some tests also open that file themselves, to see what was really stored.
 */
#include "base/Random.h"
#include "support/server/Requests.h"
#include "support/server/ServerProgram.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>

#include <thread>

namespace Zelk::server {
namespace {

// Somebody who sends the beginning of a request and then takes his time.
class SlowSender {
public:
    SlowSender(const std::string& port, const std::string& beginning) : _socket(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(uint16_t(std::stoi(port)));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        // Limits each recv to five seconds, so a server that stays silent fails the test instead
        // of hanging it.
        const timeval longestWait{.tv_sec = 5};
        setsockopt(_socket, SOL_SOCKET, SO_RCVTIMEO, &longestWait, sizeof longestWait);
        connect(_socket, reinterpret_cast<sockaddr*>(&address), sizeof address);
        Send(beginning);
    }
    // Lets a vector move its senders when it grows. The source is left with -1, so its destructor
    // does not close the socket that the new owner uses.
    SlowSender(SlowSender&& other) noexcept : _socket(std::exchange(other._socket, -1)) {}
    ~SlowSender() { close(_socket); }

    // Without MSG_NOSIGNAL, writing to a connection that the server has closed would raise SIGPIPE
    // and end the test program.
    void Send(const std::string& bytes) const { send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    // Returns what a single recv brings, at most 100 bytes, which is plenty for the 12 characters
    // of the status line that the tests compare. On a timeout or an error recv gives -1, which
    // becomes 0 and so an empty string.
    std::string Answer() const {
        char bytes[100];
        return {bytes, size_t(std::max<ssize_t>(recv(_socket, bytes, sizeof bytes, 0), 0))};
    }

private:
    int _socket;
};

class ServerProgramTest : public testing::Test {
protected:
    ~ServerProgramTest() override { std::filesystem::remove_all(folder); }

    static BCAuthData SignIn(support::HttpClient& client) {
        return ResultOf(Backend::Authenticate,
                        client.Post(RequestFor("", Backend::Authenticate, CredentialsOf("anna"))).body);
    }

    // The process id keeps test programs that run at the same time out of each other's folders.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("program-{}", getpid());
};

TEST_F(ServerProgramTest, KilledAtAnyMomentItLosesNothingThatItHasAcknowledged) {
    // The long tail makes a half-written save show. Level 3 is the digit 3 followed by 20,000
    // times the letter d, and std::stoi gets the level back because it stops at the first letter.
    const auto saveOf = [](int level) { return std::to_string(level) + std::string(20'000, char('a' + level % 26)); };
    base::Random dice(1);
    int acknowledged = 0;
    // Counts down to 0 inclusive, so 6 makes seven rounds. Each round after the first checks what
    // the kill before it has left.
    for (int kills = getenv("MOSSGATE_LONG") ? 200 : 6; kills >= 0; kills--) {
        support::ServerProgram program(folder / "server.db");
        support::HttpClient client(program.Address());
        const BCAuthData player = SignIn(client);
        const int stored = player.GameData ? std::stoi(*player.GameData) : 0;
        // More than acknowledged is allowed: the program may have stored a save and been killed
        // before its answer got out. Less would mean that an acknowledged save is lost. The next
        // save therefore continues from stored.
        ASSERT_GE(stored, acknowledged);
        ASSERT_TRUE(stored == 0 || *player.GameData == saveOf(stored));

        const auto save = [&](int level) {
            return client.Post(RequestFor(player.sessionId, Backend::SaveGame, level, saveOf(level))).Succeeded();
        };
        ASSERT_TRUE(save(acknowledged = stored + 1));
        // Kills the program up to 30 milliseconds later, while the loop below is saving. The
        // thread refers to program, which outlives it: killer is declared later, so it is
        // destroyed and joined first.
        std::jthread killer([&program, delay = dice.Range(0, 30'000)] {
            std::this_thread::sleep_for(std::chrono::microseconds(delay));
            program.Kill();
        });
        while (save(acknowledged + 1)) acknowledged++;
    }
}

TEST_F(ServerProgramTest, ItsFileIsWholeOnceItHasEndedAndACopyAtAnyTime) {
    const std::filesystem::path file = folder / "server.db", copy = folder / "copy.db";
    // The database is open for this one query only, so the check does not hold on to the file.
    const auto levelIn = [](const std::filesystem::path& kept) {
        Database database(kept);
        return database.Number("SELECT max_level FROM saves");
    };
    int level = 0;
    // The file and the level carry over from round to round. With two wins in each, the rounds end
    // at levels 2, 4 and 6.
    for (const int signal : {SIGTERM, SIGINT, SIGKILL}) {
        support::ServerProgram program(file);
        support::HttpClient client(program.Address());
        const std::string session = SignIn(client).sessionId;
        const auto win = [&] {
            return client.Post(RequestFor(session, Backend::SaveGame, ++level, "save")).Succeeded();
        };
        ASSERT_TRUE(win());
        // Copied between the two wins while the program runs, so the copy must hold the first of
        // them: level 1 in the first round, when the file ends at 2.
        Database::Copy(file, copy);
        ASSERT_TRUE(win());
        EXPECT_EQ(levelIn(copy), level - 1);
        program.End(signal);
        // SIGKILL cannot be caught, so the program has no chance to merge its write-ahead log.
        // Opening the file for a copy does that instead, and the checks below hold for all three
        // signals.
        if (signal == SIGKILL) Database::Copy(file, file.string() + ".copy");
        EXPECT_FALSE(std::filesystem::exists(file.string() + "-wal"));
        EXPECT_EQ(levelIn(file), level);
    }
    // A copy onto itself and a copy of a missing file both throw. The second must not touch its
    // target either, which still holds level 5.
    EXPECT_THROW(Database::Copy(file, file), base::BadData);
    EXPECT_THROW(Database::Copy(folder / "nothing.db", copy), base::BadData);
    EXPECT_EQ(levelIn(copy), level - 1);
}

TEST_F(ServerProgramTest, AHugeRequestIsRefusedAndChangesNothing) {
    support::ServerProgram program(folder / "server.db");
    support::HttpClient client(program.Address());
    HttpRequest request = RequestFor(SignIn(client).sessionId, Backend::SaveGame, 9, "nine");
    // Spaces after the JSON leave it valid, so it is the size of 100 MiB that gets the request
    // refused and not its content.
    request.body.resize(100 << 20, ' ');
    EXPECT_EQ(client.Post(request).status, 413);
    // A chunked body does not announce its length, so its size shows only while it is being read.
    // Any kind of failure will do here.
    request.headers["transfer-encoding"] = "chunked";
    EXPECT_FALSE(client.Post(request).Succeeded());

    // Uses a new connection, whatever has become of the old one. Missing GameData shows that
    // neither save was stored.
    support::HttpClient next(program.Address());
    EXPECT_FALSE(SignIn(next).GameData);
}

TEST_F(ServerProgramTest, SlowSendersKeepNobodyWaiting) {
    support::ServerProgram program(folder / "server.db");
    support::HttpClient before(program.Address());
    const BCAuthData anna = SignIn(before);
    const std::string save = RequestFor(anna.sessionId, Backend::SaveGame, 8, "eight").body;
    // Announces the whole save but sends only its first nine characters. The rest follows at the
    // end, so a valid request stays half open during the whole flood.
    const SlowSender phone(program.Port(),
                           fmt::format("POST {} HTTP/1.1\r\nHost: localhost\r\nX-Session-Id: {}\r\n"
                                       "Content-Length: {}\r\n\r\n{}",
                                       Backend::SaveGame.Path(), anna.sessionId, save.size(), save.substr(0, 9)));

    std::vector<SlowSender> slow;
    // Every fourth sender, 200 in all, stops in the middle of the request line. The other 600 send
    // complete headers with an invented session and never the 99 bytes they announce.
    for (int i = 0; i < 800; i++) {
        const std::string invented = "POST /x HTTP/1.1\r\nHost: localhost\r\nContent-Length: 99\r\n"
                                     "Expect: 100-continue\r\nX-Session-Id: " +
                                     std::to_string(i) + "\r\n\r\n";
        slow.emplace_back(program.Port(), i % 4 ? invented : "GET /pro");
        if (i % 4) slow.back().Answer();  // so that the server has read it
    }
    // The clock starts once all the slow senders are connected, so it measures just a sign-in on a
    // new connection and a save on an old one.
    const auto start = std::chrono::steady_clock::now();
    support::HttpClient after(program.Address());
    EXPECT_EQ(SignIn(after).profileId, anna.profileId);
    EXPECT_TRUE(before.Post(RequestFor(anna.sessionId, Backend::SaveGame, 9, "nine")).Succeeded());
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));
    phone.Send(save.substr(9));
    EXPECT_EQ(phone.Answer().substr(0, 12), "HTTP/1.1 200") << "nobody has a session but anna";
    slow.clear();

    // Nobody waits for 50 MB that he has not been told of.
    const SlowSender unannounced(program.Port(), "PUT /uploads/a HTTP/1.1\r\nHost: localhost\r\nX-Session-Id: " +
                                                     anna.sessionId + "\r\nContent-Length: 50000000\r\n\r\n");
    // The answer has to come although not one byte of the body was sent.
    EXPECT_EQ(unannounced.Answer().substr(0, 12), "HTTP/1.1 404");
}

TEST_F(ServerProgramTest, NoRouteAnswersAWebPage) {
    support::ServerProgram program(folder / "server.db");
    // Each call opens a connection of its own. The temporary sender lives until the end of the
    // full expression, so its socket is still open while the answer is read.
    const auto answerTo = [&](const std::string& route, const std::string& headers) {
        return SlowSender(program.Port(), route + " HTTP/1.1\r\n" + headers + "\r\n\r\n").Answer().substr(0, 12);
    };
    // Goes through the registry, so a newly registered route is tested without a change here.
    for (const auto& [route, order, handler] : base::Registry<Route>::All()) {
        // Refused are a foreign host, a name that merely begins with localhost, an empty host, and
        // an Origin header in either spelling even when the host is right.
        for (const char* headers :
             {"Host: mossgate.example", "Host: localhost.example:8420", "Host:", "Host: 127.0.0.1:8420\r\nOrigin: null",
              "Host: localhost\r\norigin: http://localhost"})
            EXPECT_EQ(answerTo(route, headers), "HTTP/1.1 403") << route << " " << headers;
    }
    // The port in Host plays no part: 1 is accepted as well as none.
    for (const char* headers : {"Host: localhost", "Host: 127.0.0.1:1"})
        EXPECT_EQ(answerTo("HEAD /probe", headers), "HTTP/1.1 204");
}

TEST_F(ServerProgramTest, WithoutASessionOrWithAnothersIdNothingChanges) {
    support::ServerProgram program(folder / "server.db");
    support::HttpClient client(program.Address());
    const BCAuthData anna = SignIn(client);
    ASSERT_TRUE(client.Post(RequestFor(anna.sessionId, Backend::SaveGame, 9, "nine")).Succeeded());

    // The number changes whenever another connection has written to the file.
    Database file(folder / "server.db");
    // The same connection is asked again below, because SQLite's values can be compared only
    // within one connection.
    const int64_t before = file.Number("PRAGMA data_version");
    // Neither anna's profile id nor her name may serve as a session.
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
    // The counterpart to the check above: a sign-in that creates an account does move the number,
    // so a refused request that wrote something would have been noticed.
    EXPECT_NE(file.Number("PRAGMA data_version"), before);
    // The body names anna's ids but travels with bert's session, and it is the session that
    // decides whose profile changes. Doubled braces are fmt's way to write single ones.
    const RawJson forged{fmt::format(R"({{"uid": "anna", "profileId": "{}", "name": "Forged"}})", anna.profileId)};
    EXPECT_TRUE(client.Post(RequestFor(bert.sessionId, Backend::UpdatePublicProfile, forged)).Succeeded());
    const BCAuthData after = SignIn(client);
    // Joined to check both at once: her save is still nine and her name still empty.
    EXPECT_EQ(after.GameData.Or("") + after.playerName.Or(""), "nine");
}

}  // namespace
}  // namespace Zelk::server
