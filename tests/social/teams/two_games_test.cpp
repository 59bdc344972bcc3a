/*
 * Plays team chat between two players through one server program that the games reach over
 * Transport::ServerAddress. In the first fixture one game runs at a time and changes device
 * folders, while AskAs sends bare requests for a player without a game. In the second, two games
 * run at once, the other in a child process, and answer each other in the chat. The address is
 * static, so it is set before a game starts and cleared once the game is gone.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/transport/Transport.h"
#include "base/File.h"
#include "core/device/IServerPictures.h"
#include "social/teams/TeamFixture.h"
#include "support/server/Requests.h"
#include "support/server/ServerProgram.h"

#include <fmt/format.h>

#include <future>
#include <thread>

namespace Zelk {
namespace {

// One game runs at a time, each on a device of its own.
class TeamOnTheProgram : public TeamFixture {
protected:
    TeamOnTheProgram() { Transport::ServerAddress = program.Address(); }
    // The game goes first, while the program still answers; members are destroyed only after this
    // body. The address would otherwise stay set for later tests in the same process.
    ~TeamOnTheProgram() override {
        launcher.reset();
        Transport::ServerAddress.clear();
    }

    // Ends the running game before the folder changes, so that nothing it still writes lands on
    // the other device.
    void UseDevice(const std::string& name) {
        launcher.reset();
        engine::Folders::SetWritable(folder / name);
    }
    // Starts from whatever the folder holds, so the name must have played before in this test.
    void ComeBackAs(const std::string& name) {
        UseDevice(name);
        Start();
        AwaitChat();
    }
    // For a player without a game, who acts while one is running.
    template <class Endpoint, class... Fields>
    auto AskAs(const std::string& session, const Endpoint& endpoint, Fields... fields) {
        return server::ResultOf(
            endpoint,
            support::HttpClient(program.Address()).Post(server::RequestFor(session, endpoint, fields...)).body);
    }

    support::ServerProgram program{folder / "shared.db"};
};

TEST_F(TeamOnTheProgram, TwoGamesFoundAndJoinATeamChatSendAPictureAndGiveALife) {
    UseDevice("anna");
    StartFrom(19, 1);
    ASSERT_TRUE(Finish(Social().CreateTeam({"Night Owls"})));
    // Read while her game runs; after the switch the service would give bert's id.
    const std::string anna = Service<BrainCloudManager>()->ProfileId();
    engine::Bitmap(6, 4).SavePng(folder / "photo.png");
    ASSERT_TRUE(Finish(Actions().SendAttachment({folder / "photo.png", PickedMedia::Kind::Image})));

    UseDevice("bert");
    StartFrom(19, 2);
    ASSERT_TRUE(Finish(Social().JoinTeam(Finish(Social().BrowseTeams()).teams.at(0).Id)));
    EXPECT_TRUE(Social().IsTeamMate(anna));
    const ChatMessage picture = AwaitMessage(MessageType::Attachment);
    EXPECT_EQ(picture.Sender.Id, anna);
    EXPECT_EQ(Finish(Service<IServerPictures>()->Fetch(*picture.Attachments.at(0).AssetUrl)).bytes,
              base::ReadFile(folder / "photo.png"));
    ASSERT_TRUE(Finish(Chat().SendMessage({MessageType::IceBreakerAnswer, "Grüße <size=900>"})));
    ASSERT_TRUE(Finish(Actions().AskForLives()));
    const int lives = Lives();

    ComeBackAs("anna");
    EXPECT_EQ(AwaitMessage(MessageType::IceBreakerAnswer).Text, "Grüße <size=900>");
    ASSERT_TRUE(Finish(Actions().Help(AwaitMessage(MessageType::AskForLives))));

    ComeBackAs("bert");
    EXPECT_THAT(AwaitMessage(MessageType::AskForLives).Helps, testing::Contains(anna));
    EXPECT_TRUE(WaitUntil([&] { return Lives() > lives; }));
}

TEST_F(TeamOnTheProgram, ARunningGameSeesAMateComeTypeWriteAndKickIt) {
    const BCAuthData owner = AskAs("", Backend::Authenticate, server::CredentialsOf("cleo"));
    const std::string team = AskAs(owner.sessionId, Backend::CreateGroup, "Early Birds", true).groupId;
    UseDevice("bert");
    StartFrom(19);
    ASSERT_TRUE(Finish(Social().JoinTeam(team)));
    ASSERT_TRUE(WaitUntil([&] { return !Chat().OnlineUsers().empty(); }));

    const std::string channel = Service<BrainCloudManager>()->GetChannelIdForTeam(team);
    AskAs(owner.sessionId, Backend::UpdateActivity, true);
    EXPECT_TRUE(WaitUntil([&] {
        return Chat().TypingUsers().contains(owner.profileId) && Chat().OnlineUsers().contains(owner.profileId);
    }));
    AskAs(owner.sessionId, Backend::PostChatMessage, channel, BCPostedContent{"Tea", {"IceBreakerAnswer"}});
    const ChatMessage answer = AwaitMessage(MessageType::IceBreakerAnswer);
    ASSERT_TRUE(Finish(Actions().React(answer, "wow")));
    // The copy in answer was taken before the reaction, so the message is looked up again by its
    // id.
    EXPECT_TRUE(WaitUntil([&] { return Chat().HasOwnReactionOnMessage(*Chat().Messages().Find(answer.Id), "wow"); }));
    AskAs(owner.sessionId, Backend::DeleteChatMessage, channel, answer.Id);
    EXPECT_TRUE(WaitUntil([&] { return !Chat().Messages().contains(answer.Id); }));

    AskAs(owner.sessionId, Backend::RemoveGroupMember, team, Service<BrainCloudManager>()->ProfileId());
    EXPECT_TRUE(WaitUntil([&] { return !Social().CurrentTeam(); }, 30));
}

// Frames take next to no time here, but another process does.
class GameBesideAnother : public TeamFixture {
protected:
    // Sleeps 2 ms a round, so 30,000 rounds wait at least 60 seconds. The test is asked once more
    // after the loop, so what the last step brought still counts.
    bool WaitForOther(const std::function<bool()>& test) {
        for (int i = 0; i < 30'000 && !test(); i++) {
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return test();
    }
    // Looks through the messages of both sides, old ones too, so a line that came before the call
    // is found. Each line of the talk therefore needs a text of its own.
    bool Hears(const std::string& text) {
        return WaitForOther([&] {
            return std::ranges::any_of(Chat().Messages(), [&](const auto& one) { return one.second.Text == text; });
        });
    }
    void Answer(const std::string& text) {
        ASSERT_TRUE(Finish(Chat().SendMessage({MessageType::IceBreakerAnswer, text})));
    }
};

// Only the test below starts it, in a process of its own.
TEST_F(GameBesideAnother, DISABLED_TheOtherOne) {
    Transport::ServerAddress = std::getenv("MOSSGATE_SERVER");
    StartFrom(19, 2);
    ASSERT_TRUE(Finish(Social().JoinTeam(std::getenv("MOSSGATE_TEAM"))));
    AwaitChat();
    Answer("Is anybody here?");
    ASSERT_TRUE(Hears("I am!"));
    Chat().SetIsTyping(true);
    Answer("So am I");
    EXPECT_TRUE(Hears("Good night"));
}

TEST_F(GameBesideAnother, TwoGamesThatRunAtOnceTalkToEachOther) {
    const support::ServerProgram program{folder / "shared.db"};
    Transport::ServerAddress = program.Address();
    StartInOwnTeam();
    // The shell's parent is this test process, so /proc/$PPID/exe starts the same binary again.
    // The shard variables are dropped because an inherited shard could leave out the one test that
    // the filter picks.
    const std::string command =
        fmt::format("env -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX MOSSGATE_SERVER={} MOSSGATE_TEAM={} "
                    "/proc/$PPID/exe --gtest_brief=1 "
                    "--gtest_also_run_disabled_tests --gtest_filter=GameBesideAnother.DISABLED_TheOtherOne",
                    program.Address(), *Social().CurrentTeam()->TeamUid);
    // A thread of its own waits for the child, so this one is free to step its game.
    auto other = std::async(std::launch::async, [command] { return std::system(command.c_str()); });

    EXPECT_TRUE(Hears("Is anybody here?"));
    // Taken before this game sends an answer of the same type, so that the sender is the guest.
    const std::string guest = AwaitMessage(MessageType::IceBreakerAnswer).Sender.Id;
    Answer("I am!");
    EXPECT_TRUE(Hears("So am I"));
    EXPECT_TRUE(WaitForOther([&] { return Chat().TypingUsers().contains(guest); }));
    Answer("Good night");
    EXPECT_EQ(other.get(), 0);
    // The program is a local here and dies before the fixture does, so the game has to end first.
    launcher.reset();
    Transport::ServerAddress.clear();
}

}  // namespace
}  // namespace Zelk
