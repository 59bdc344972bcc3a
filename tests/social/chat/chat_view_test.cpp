/*
 * Drives the team's chat page of a running game with scripted taps and typing, and checks the
 * rows, films, rewards and windows that result. Messages come in two ways: the scripts send them
 * as the player or a team mate would, and From builds them by hand to go straight into Chat().
 * Rows then reads back what the list has made of them. Films and the file chooser work outside the
 * game's clock, so those tests wait with WaitForWorkers and not with Wait. The last part hands
 * three chat rewards to PaidOnce as scripts with a condition.
 */
#include "base/File.h"
#include "core/time/TimeText.h"
#include "engine/film/FilmPlayer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Keyboard.h"
#include "social/chat/attachments/FileChooser.h"
#include "social/chat/icebreaker/IceBreakerDate.h"
#include "social/chat/icebreaker/IceBreakerManager.h"
#include "social/chat/messages/MessageList.h"
#include "social/teams/TeamFixture.h"
#include "support/game/PaidOnce.h"

#include <thread>

namespace Zelk {
namespace {

using testing::ElementsAre;

class ChatPage : public TeamFixture {
protected:
    // Returns once Write is there, so a test may type or send messages right after it.
    void Open() {
        StartInOwnTeam();
        Play("push Team; until Write");
    }
    // As if the server had sent it.
    static ChatMessage From(std::string sender, MessageType type, std::string id) {
        ChatMessage message;
        // Id and text are the same, so a row read back by its text also tells which message it
        // belongs to.
        message.Id = message.Text = std::move(id);
        message.Sender = {sender, sender, "avatar_toad"};
        message.CreatedAt = ServerSeconds();
        message.Type = base::ToText(type);
        return message;
    }
    // Their texts, each with a "+" if it has no sender above it.
    std::vector<std::string> Rows() {
        // Messages are handed to the chat, not to the list, so the rows get some frames to follow
        // before they are read.
        Wait(0.4);
        std::vector<std::string> rows;
        for (MessageView* view : scene.FindComponent<MessageList>()->GetComponentsInChildren<MessageView>(true)) {
            const engine::SceneObject* sender = view->Owner().Find("Sender");
            // Only a Sender that exists and is hidden earns the plus. A view that has no such
            // object is listed without one.
            rows.push_back((sender && !sender->Active() ? "+" : "") + view->Message().Text);
        }
        return rows;
    }
    // Workers take real time.
    bool WaitForWorkers(const std::function<bool()>& test) {
        // Up to 3000 frames with 2 ms of sleep after each give a worker at least six real seconds.
        // The test is asked once more at the end, so a success in the last frame counts, and it
        // must be harmless to ask it again after it was true.
        for (int frame = 0; frame < 3000 && !test(); frame++) {
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return test();
    }
    // Gives null if no film is playing. The visit does not stop at a match, so with several
    // playing the last one visited is returned.
    engine::FilmPlayer* PlayingFilm() {
        engine::FilmPlayer* playing = nullptr;
        scene.Visit([&](engine::SceneObject& object) {
            auto* player = object.GetComponent<engine::FilmPlayer>();
            if (player && player->IsPlaying()) playing = player;
        });
        return playing;
    }
};

TEST_F(ChatPage, ALineIsWrittenReactedToAndDeleted) {
    Open();
    Play("push Write; type <b>Hi; key Enter; until OwnMessage/Bubble; until Write");
    // Wrapping the opening bracket alone is enough: what follows it can no longer form a tag, and
    // the reader sees <b>Hi as it was typed.
    EXPECT_EQ(TextOf("OwnMessage/Bubble/Text"), "<noparse><</noparse>b>Hi");
    Play("push OwnMessage/Bubble; push love; until Bubble/Reactions/Reaction");
    EXPECT_TRUE(IsShown("love/Selected"));
    // One's own message offers Delete in this menu. Report is pushed further down, on a line of
    // the mate.
    EXPECT_FALSE(IsShown("Report"));
    // The second push on love takes the reaction back. The menu is still open after it, so Delete
    // needs no new tap on the bubble.
    Play("push love; gone Bubble/Reactions/Reaction; push Delete; gone OwnMessage; gone Menu/Away");

    Play("team say moss.example/tips; push OwnMessage/Bubble/Text; wait 0.3");
    EXPECT_FALSE(IsShown("Menu/Away")) << "that tap has opened the link";

    Play(
        "server mate last Join; server mate last Say Buy gold; push Message/Bubble; push Report; push Ok; until Write");
    engine::Keyboard::SetHeight(900);
    Play("push Write; wait 0.1");
    // With a keyboard of 900 the list has to begin at about 1044, so it makes way for the keyboard
    // and 144 more.
    EXPECT_NEAR(engine::Canvas::ScreenRect(*scene.FindComponent<MessageList>()->Owner().Rect()).y, 1044, 8);
    // The height is set by a static call and would outlast this test, so it is put back.
    engine::Keyboard::SetHeight(0);
}

TEST_F(ChatPage, OnlyWhatIsOfUseGetsARowAndASendersLinesStandTogether) {
    Open();
    ChatMessage full = From("ann", MessageType::AskForLives, "full"), old = From("bob", MessageType::IAPShared, "old");
    // Five helps fill the request, and a full one is expected to get no row.
    full.Helps = {"1", "2", "3", "4", "5"};
    // An hour is old enough for a shared purchase to be left out.
    old.CreatedAt -= 3600;
    const ChatMessage first = From("ann", MessageType::Regular, "a"), left = From("cy", MessageType::LeftTeam, "left");
    for (const ChatMessage& message :
         {first, From("ann", MessageType::IceBreakerAnswer, "b"), From("ann", MessageType::Regular, "c"), full,
          From("ann", MessageType::Regular, "d"), old, From("bob", MessageType::NudgeTeamVsTeamEvent, "for another"),
          From("bob", MessageType::Unknown, "?"), left}) {
        Chat().ChatMessageAdded(message);
    }
    // "Night Owls" is in the list before anything is added here. The full request has no row, yet
    // it parts the lines of ann: d names her again although c stands right above it.
    EXPECT_THAT(Rows(), ElementsAre("Night Owls", "a", "+b", "+c", "d", "left"));

    // Updating a message that has no row must not give it one.
    Chat().ChatMessageUpdated(full);
    // With a gone, b leads the group and has to show the name that a had shown for it. With left
    // gone, e follows d directly and needs no name.
    Chat().ChatMessageDeleted(first);
    Chat().ChatMessageDeleted(left);
    Chat().ChatMessageAdded(From("ann", MessageType::Regular, "e"));
    EXPECT_THAT(Rows(), ElementsAre("Night Owls", "b", "+c", "d", "+e"));

    for (int line = 0; line < 30; line++) Chat().ChatMessageAdded(From("bob", MessageType::Regular, "more"));
    Chat().ChatMessageAdded(From("ann", MessageType::Regular, "the newest"));
    Wait(0.5);
    EXPECT_EQ(TextOf("Message/Bubble/Text"), "the newest");
    EXPECT_FALSE(IsShown("Announcement")) << "it is out of sight";
}

TEST_F(ChatPage, OneGiftAfterTheOtherIsClaimedWhereItWasSeen) {
    StartInOwnTeam();
    Play("server mate last Join; server mate last SharePurchase; server mate last SharePurchase; push Team");
    Play("until Gift/Claim; wait 1");
    // Both places are noted before the first touch. The second gift is then touched where it stood
    // at that time, which works only if the list has not moved up when the first one was claimed.
    std::vector<engine::Vec2> places;
    scene.Visit([&](engine::SceneObject& object) {
        if (object.IsActive() && object.Path().ends_with("Gift/Claim"))
            places.push_back(object.Rect()->WorldCentre().Xy());
    });
    ASSERT_EQ(places.size(), 2u);
    for (const engine::Vec2 place : places) {
        Touch(place);
        Wait(1);
    }
    EXPECT_FALSE(IsShown("Gift/Claim"));
}

TEST_F(ChatPage, AGifPlaysInTheListAndAVideoOverTheWholeScreen) {
    Open();
    using namespace std::string_literals;
    // The suffix s keeps the zero bytes. As a plain C string the literal would end at the first of
    // them.
    const std::string frame = "\x21\xF9\x04\0\0\0\0\0\x2C\0\0\0\0\x01\0\x01\0\0\x02\x02\x44\x01\0"s;
    // The same frame is written twice, so two tenths of a second make the 0.2 expected below.
    base::WriteFile(folder / "dot.gif", "GIF89a\x01\0\x01\0\x80\0\0\xFF\0\0\0\0\xFF"s + frame + frame + ";");
    Play("pick " + (folder / "dot.gif").string() + "; push Attach");
    ASSERT_TRUE(WaitForWorkers([&] { return PlayingFilm(); }));
    EXPECT_NEAR(PlayingFilm()->Length(), 0.2, 0.01) << "a frame without a time lasts a tenth of a second";
    Play("push Attachment; push Viewer/Safe/Choices/Actions/Delete; gone OwnMessage");

    Play("pick " + (engine::Folders::Data() / "pictures/chat/balloons.mp4").string() + "; push Attach");
    ASSERT_TRUE(WaitForWorkers([&] { return IsShown("Attachment/Video"); }));
    EXPECT_EQ(AwaitMessage(MessageType::Attachment).Attachments.at(0).OriginalWidth, 640);
    // In the list a video is a still picture; it begins to play once the attachment is pushed.
    EXPECT_FALSE(PlayingFilm());
    Play("push Attachment");
    ASSERT_TRUE(WaitForWorkers([&] { return PlayingFilm(); }));
    // A push on the slider lands in its middle and pauses there: half of a film of five to six
    // seconds is 2.5 to 3, hence the two readings allowed for either label.
    Play("push Controls/Slider; until Controls/Play");
    EXPECT_THAT(TextOf("Controls/Length"), testing::AnyOf("00:05", "00:06"));
    EXPECT_THAT(TextOf("Controls/Time"), testing::AnyOf("00:02", "00:03"));
    // Back closes the viewer and ends the film, but the chat's own window below it stays open.
    Play("push Controls/Play; until Controls/Pause; back; gone Viewer");
    EXPECT_FALSE(PlayingFilm());
    EXPECT_TRUE(IsModalOpen(ModalsType::Social));
}

TEST_F(ChatPage, AVideoThatNamesAFileOfThisDeviceIsNotOpened) {
    Open();
    const std::string file = (engine::Folders::Data() / "pictures/chat/balloons.mp4").string();
    // The test above plays this same film when the player picks it, so the failure here comes from
    // how the message names it and not from the file.
    ChatMessage message = From("ann", MessageType::Attachment, "film");
    message.Attachments = {{"file://" + file, file, "video"}};
    Chat().ChatMessageAdded(message);
    Play("push Attachment; until Safe/Failure");
    EXPECT_FALSE(PlayingFilm());
}

TEST_F(ChatPage, TheQuestionOfTheDayIsAnsweredOnceAndChangesInTheEvening) {
    Open();
    const int64_t before = Coins();
    // Two attempts that must not pay: Answer with nothing chosen, then an own answer made of
    // blanks.
    Play("push Question; push Answering/Answer; push Own; type   ; push Answering/Answer; wait 0.5");
    EXPECT_EQ(Coins(), before);
    Play("type Tea ; key Enter");
    // The blank typed after Tea is cut off before the answer is sent.
    EXPECT_EQ(AwaitMessage(MessageType::IceBreakerAnswer).Text, "Tea");
    const auto questions = Service<IceBreakerManager>();
    const IceBreakerQuestion asked = questions->GetTodayQuestion().value();
    EXPECT_EQ(Coins(), before + *asked.Reward.Find("regular"));
    EXPECT_FALSE(questions->MarkAsAnswered(asked));
    const std::string shown = TextOf("Question/Text");
    Play("days 3");
    EXPECT_NE(TextOf("Question/Text"), shown) << "the page has stayed open";
    EXPECT_TRUE(questions->MarkAsAnswered(questions->GetTodayQuestion().value()));
    // The later question has been answered in the meantime, but going back must not make the
    // earlier one payable again.
    Play("days -3");
    EXPECT_FALSE(questions->MarkAsAnswered(questions->GetTodayQuestion().value())) << "a clock that turns pays no more";

    // Moves the clock on from where it stands, so the calls below add up.
    const auto questionAfter = [&](int64_t seconds) {
        Play("days " + std::to_string(double(seconds) / 86400));
        return questions->GetTodayQuestion().value();
    };
    // Leads to 19:58 of the next day, whatever the time is now. At 10:00, for example, 50400
    // seconds remain until midnight, and 72000 - 120 more end two minutes before 20:00.
    const IceBreakerQuestion afternoon = questionAfter(86400 - ServerSeconds() % 86400 + 20 * 3600 - 120);
    EXPECT_FALSE(questions->IsAnswered(afternoon));
    // Four minutes later it is 20:02, and the next question has taken over.
    EXPECT_NE(questionAfter(240).Question, afternoon.Question);
    // The step over 20:00 and these 29 days make thirty turns, after which the same question
    // returns under a new Uid.
    const IceBreakerQuestion nextTurn = questionAfter(29 * 86400);
    EXPECT_EQ(nextTurn.Question, afternoon.Question);
    EXPECT_NE(nextTurn.Uid, afternoon.Uid);

    EXPECT_EQ(IceBreakerDate::Parse("3/14/2027"), std::chrono::sys_days(std::chrono::year(2027) / 3 / 14));
    // The month comes first, so 14 is refused there, and so is a word after the year.
    for (const char* date : {"", "14/3/2027", "3/14/2027 noon"}) EXPECT_FALSE(IceBreakerDate::Parse(date));
}

TEST_F(ChatPage, TheDesktopsChooserTellsItsFileOrThatThereIsNone) {
    Start();
    // Copied into a string, because the pointer from getenv need not survive the setenv that
    // follows.
    const std::string searched = getenv("PATH");
    setenv("PATH", folder.c_str(), 1);
    auto missing = ChooseFile("*.png");
    base::WriteFile(folder / "kdialog", "#!/bin/sh\necho \"/my pictures/$3\"\n");
    std::filesystem::permissions(folder / "kdialog", std::filesystem::perms::owner_all);
    auto choosing = ChooseFile("$(exit).png");
    // Both choosers were started under the changed PATH. It is restored before the first check, so
    // a failed one cannot leave it behind.
    setenv("PATH", searched.c_str(), 1);

    // A missing program is not reported by the call itself but when the result is taken.
    EXPECT_THROW(missing.Take(), base::Unavailable);
    ASSERT_TRUE(WaitForWorkers([&] { return choosing.IsDone(); }));
    EXPECT_EQ(choosing.Take(), "/my pictures/$(exit).png");
}

PBGame::PBPlayer& ChatterIn(IContext& context) { return context.Resolve<IPlayerManager>()->Player()->PlayerDO(); }

// Ends with a separator so that each flow can append its own steps.
const std::string inTeamOfTwo = "from 19; team found Night Owls; wait 1; server mate last Join; ";

}  // namespace

// Each flow names the script that makes a reward ready, the taps that collect it, and a condition
// that reads the player's record. The condition looks at the mark left by collecting and not at
// the coins.
INSTANTIATE_TEST_SUITE_P(
    Chat, PaidOnce,
    testing::Values(
        RewardFlow{.name = "Help",
                   .setUp = inTeamOfTwo + "server mate last AskForLives; wait 1",
                   .steps = "push Team; push Request/Help; wait 2",
                   .isCollected = [](IContext& context) { return ChatterIn(context).HelpCount == 1; }},
        RewardFlow{.name = "SharedPurchase",
                   .setUp = inTeamOfTwo + "server mate last SharePurchase; wait 1",
                   .steps = "push Team; push Gift/Claim; gone Rows/Gift; wait 2",
                   .isCollected =
                       [](IContext& context) {
                           return ChatterIn(context).LastAppliedGiftEntity.contains(std::string(HelpTypeClaimed));
                       }},
        RewardFlow{
            .name = "QuestionOfTheDay",
            .setUp = inTeamOfTwo + "wait 1",
            .steps = "push Team; push Question; push Answers/B; push Answering/Answer; wait 2",
            .isCollected = [](IContext& context) { return !ChatterIn(context).LastClaimedIceBreaker.IsEmpty(); }}),
    PaidOnce::NameOf);

}  // namespace Zelk
