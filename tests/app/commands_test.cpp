/*
 * Checks in which frame queued commands run, and when the inbox is fetched. Commands write letters
 * into one shared string and each simulated frame adds a dot, so that an expected string is a
 * whole timetable. The command managers and the message dispatcher are the real ones, while the
 * screens and the inbox are small replacements that a test can set and count. The clock is
 * simulated and moves on with the frames that Play steps through.
 */
#include "app/commands/AsyncCommandGenerator.h"
#include "app/commands/AsyncCommandManager.h"
#include "app/commands/GetAllMessagesCommand.h"
#include "base/Frame.h"
#include "core/commands/ScreenCommandManager.h"
#include "core/context/IncrementalContext.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/app/Application.h"
#include "support/ExpectedErrors.h"
#include "ui/screens/ScreensManager.h"

#include <gmock/gmock.h>

namespace Zelk {

namespace {

// Shared by all letters, so the fixture clears it first. Play hands it over and leaves it empty.
std::string story;

// Writes its letter in each of its steps; without steps it throws.
class Letter : public CommandBase {
public:
    Letter(char letter, int steps) : _letter(letter), _steps(steps) {}
    void Execute(IContext&) override {
        story += _letter;
        // Thrown after the letter is written, so the story shows that the command had its turn
        // before it was dropped.
        if (_steps == 0) throw base::BadCall("it breaks");
        // Counts down before it compares: with two steps the first run leaves 1 and is Running,
        // the second leaves 0 and is Success.
        SetStatus(--_steps > 0 ? CommandStatus::Running : CommandStatus::Success);
    }

private:
    char _letter;
    int _steps;
};

struct Screens : ScreensManager {
    ScreenType TargetScreen() const override { return type; }
    ScreenType type = ScreenType::EpisodeScreen;
};

struct Inbox : base::Service, IInbox {
    bool IsAllowedUpdateInboxFromServer() const override { return isAllowed; }
    base::Async<> GetAllMessages() override {
        looks++;
        co_return;
    }
    bool isAllowed = true;
    int looks = 0;
};

class CommandManagersTest : public testing::Test {
protected:
    CommandManagersTest() {
        story.clear();
        base::Clock::Simulate({});
        base::SetLogToConsole(false);
        context.AddServiceToRegister<IScreensManager>(&screens);
        context.AddServiceToRegister<IInbox>(inbox);
        context.AddServiceToRegister<IAsyncCommandManager>(background);
        context.AddServiceToRegister<ScreenCommandManager>(std::make_shared<ScreenCommandManager>());
        context.AddServiceToRegister<MessageDispatcher>(std::make_shared<MessageDispatcher>());
        context.RegisterContext();
        background->Launch(context);
    }
    // Connectivity, log, frames and clock belong to the whole process, so they are put back even
    // when a test has failed halfway.
    ~CommandManagersTest() override {
        Connectivity::Reachable = true;
        base::SetLogToConsole(true);
        base::Frame::Reset();
        base::Clock::Reset();
    }
    // Each frame ends with a dot.
    static std::string Play(int frames, double seconds = 0.25) {
        // Four frames of 0.25 make a second, which the inbox test reckons with.
        for (; frames > 0; frames--) {
            base::Frame::Step(seconds);
            story += '.';
        }
        return std::exchange(story, "");
    }
    static std::shared_ptr<Letter> Make(char letter, int steps = 1) { return std::make_shared<Letter>(letter, steps); }

    // Declared before the context, which is given its bare address, so that it is destroyed after
    // it.
    Screens screens;
    IncrementalContext context;
    std::shared_ptr<Inbox> inbox = std::make_shared<Inbox>();
    std::shared_ptr<AsyncCommandManager> background = std::make_shared<AsyncCommandManager>();
};

TEST_F(CommandManagersTest, BackgroundCommandsTakeTurnsPauseAndGiveWayToALevel) {
    support::ExpectError("Letter: it breaks");
    for (auto& command : {Make('a', 2), Make('x', 0), Make('b', 2)}) background->PushCmd(command);
    // One step a frame: a twice, x once, since it throws, then b, whose second step is still to
    // come.
    EXPECT_EQ(Play(4), "a.a.x.b.");
    background->Pause();
    // Pushed during a pause without the flag, it never appears. The c with the flag waits for
    // Resume, while b, already begun, may finish.
    background->PushCmd(Make('-'));
    background->PushCmd(Make('c'), true);
    EXPECT_EQ(Play(3), "b...");
    background->Resume();
    background->PushCmd(Make('d'));
    screens.type = ScreenType::LevelScreen;
    // In a level only every second frame is given away: c comes in the second, d in the fourth.
    EXPECT_EQ(Play(5), ".c..d..");
    for (int i = 0; i < 3; i++) background->PushCmd(std::make_shared<GetAllMessagesCommand>());
    Play(10);
    EXPECT_EQ(inbox->looks, 1);
}

TEST_F(CommandManagersTest, AScreenCommandThatThrowsIsDropped) {
    support::ExpectError("Letter: it breaks");
    auto manager = context.Resolve<ScreenCommandManager>();
    for (auto& command : {Make('a', 2), Make('x', 0), Make('b')}) manager->PushCmd(command);
    // Here the push itself runs the first step, hence two letters before the first dot. The c
    // below is likewise written without a frame.
    EXPECT_EQ(Play(4), "aa.x.b..");
    manager->PushCmd(Make('c'));
    EXPECT_EQ(story, "c");
}

TEST_F(CommandManagersTest, TheInboxIsFetchedEveryTwoMinutesAndOnReturn) {
    auto generator = std::make_shared<AsyncCommandGenerator>();
    generator->Init(context);
    auto looksAfter = [&](int seconds) {
        Play(seconds * 4);
        return inbox->looks;
    };
    EXPECT_EQ(looksAfter(119), 0);
    EXPECT_EQ(looksAfter(3), 1);
    // Five seconds away fetch nothing on return, six do.
    for (auto [away, looks] : {std::pair(5, 1), {6, 2}}) {
        engine::Application::Focused(false);
        looksAfter(away);
        engine::Application::Focused(true);
        EXPECT_EQ(looksAfter(1), looks);
    }
    // The request made now has to outlast both hindrances. The line alone is not enough; once the
    // inbox is allowed as well, it is fetched within a second, without another event.
    inbox->isAllowed = Connectivity::Reachable = false;
    context.Resolve<MessageDispatcher>()->TriggerEvent(GetAllMessagesTimerResetEvent{});
    EXPECT_EQ(looksAfter(5), 2);
    Connectivity::Reachable = true;
    EXPECT_EQ(looksAfter(5), 2);
    inbox->isAllowed = true;
    EXPECT_EQ(looksAfter(1), 3);
}

}  // namespace

}  // namespace Zelk
