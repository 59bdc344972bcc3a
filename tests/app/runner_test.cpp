/*
 * Runs short sequences of scripted commands through a ProgressCommandsManager and compares a log
 * of its reports with a string. Play queues the commands, starts the manager, steps the static
 * frame loop by hand and returns the log. Each Steps command ends after a set number of Execute
 * calls, or throws, so the frame of each report can be counted in advance.
 */
#include "app/ProgressCommandsManager.h"
#include "app/StartupChain.h"
#include "base/Clock.h"
#include "base/Frame.h"
#include "core/context/IncrementalContext.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace Zelk {

namespace {

class Steps : public CommandBase {
public:
    Steps(int steps, CommandStatus end) : _left(steps), _end(end) {}
    void Execute(IContext&) override {
        SetStatus(CommandStatus::Running);
        // Pending is no real end here but asks for a throw: made with 2 steps, the command throws
        // in its first Execute.
        if (_left == 2 && _end == CommandStatus::Pending) throw base::BadCall("it breaks");
        if (--_left == 0) SetStatus(_end);
    }

private:
    int _left;
    CommandStatus _end;
};

// The frames in which it reports, with what it reports; "!" at the end.
std::string Play(std::vector<std::shared_ptr<CommandBase>> commands) {
    IncrementalContext context;
    auto runner = std::make_shared<ProgressCommandsManager>();
    int frame = 1;
    std::string story;
    runner->Init(context);
    runner->OnProgressEvent.Add(&context, [&](float now) { story += fmt::format("{}:{} ", frame, now); });
    runner->OnCompletedEvent.Add(&context, [&] { story += "!"; });
    for (auto& command : commands) runner->AddCommand(command);
    runner->Start();
    // The number goes up before the step, so what Start reports is frame 1 and the first step is
    // frame 2.
    for (; frame < 10; base::Frame::Step(0.01)) frame++;
    runner->Start();  // says nothing twice
    base::Frame::Reset();
    return story;
}

TEST(ProgressCommandsManager, RunsOneAfterTheOtherWhateverHappens) {
    support::ExpectError("Steps: it breaks");
    auto command = [](int steps, CommandStatus end) { return std::make_shared<Steps>(steps, end); };
    // The first command ends within Start, 1 of 2. The second needs frames 2, 3 and 4, and its
    // failure still counts as done.
    EXPECT_EQ(Play({command(1, CommandStatus::Success), command(3, CommandStatus::Failure)}), "1:0.5 4:1 5:1 !");
    base::SetLogToConsole(false);
    EXPECT_EQ(Play({command(2, CommandStatus::Pending), command(1, CommandStatus::Success)}), "1:0 2:1 3:1 !");
    base::SetLogToConsole(true);
    // Without commands there is not even a "!".
    EXPECT_EQ(Play({}), "");
}

}  // namespace

}  // namespace Zelk
