/*
 * Checks how commands run, end and combine. A command is driven by repeated calls to Execute and
 * goes on until its status is final, be it through its own steps, a coroutine it waits for or its
 * time limit; Reset makes it ready for another run. Batches and sequences pass the calls on to
 * their children and gather one status from them. The fixture's Run moves the simulated clock by
 * half a second before each call, so a count of calls is also a time.
 */
#include "base/Clock.h"
#include "base/Frame.h"
#include "core/commands/CommandsBatch.h"
#include "core/commands/CommandsSequence.h"
#include "core/commands/CustomActionCommand.h"
#include "core/context/IncrementalContext.h"
#include "core/device/Connectivity.h"
#include "core/log/ILoadingProcessTracker.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace {

using namespace Zelk;
using testing::ElementsAre;
using testing::StartsWith;

// Ends in its n-th step.
class StepsCommand : public CommandBase {
public:
    explicit StepsCommand(int steps, bool fails = false, float limit = 20)
        : _steps(steps), _left(steps), _fails(fails) {
        MaxExecutionTimeInternal = limit;
    }
    void Execute(IContext& context) override {
        CommandBase::Execute(context);
        // The base call may just have ended the command by its time limit, and that status must
        // not be overwritten; an ended command also counts no further steps.
        if (IsFinished() || --_left > 0) return;
        SetStatus(_fails ? CommandStatus::Failure : CommandStatus::Success, _fails ? "broken" : "");
    }

    void Reset() override {
        CommandBase::Reset();
        _left = _steps;
    }

private:
    int _steps, _left;
    bool _fails;
};

class CommandTest : public testing::Test {
protected:
    CommandTest() { base::Clock::Simulate({}); }
    ~CommandTest() override { base::Clock::Reset(); }

    // How many calls it takes.
    int Run(CommandBase& command) {
        int calls = 0;
        while (!command.IsFinished() && calls < 1000) {
            base::Frame::Step(0.5);
            command.Execute(context);
            calls++;
        }
        return calls;
    }
    static std::shared_ptr<StepsCommand> Steps(int steps, bool fails = false, float limit = 20) {
        return std::make_shared<StepsCommand>(steps, fails, limit);
    }

    IncrementalContext context;
};

TEST_F(CommandTest, TellsItsStartAndItsEndOnce) {
    StepsCommand command(1);
    std::vector<std::string> heard;
    command.CommandStartedEvent.Add(&context,
                                    [&](CommandCode code) { heard.push_back("start " + base::ToText(code)); });
    command.CommandDoneEvent.Add(&context,
                                 [&](CommandStatus status, CommandCode) { heard.push_back(base::ToText(status)); });
    for (int i = 0; i < 3; i++) command.Execute(context);
    EXPECT_THAT(heard, ElementsAre("start None", "Success"));
}

TEST_F(CommandTest, RunsOutOfGameTime) {
    support::ExpectError("Command StepsCommand failed to execute by timer");
    StepsCommand command(1000);
    std::vector<std::string> log;
    int listener = base::ListenToLog([&](const base::LogLine& line) { log.emplace_back(line.text); });
    CommandStatus told = CommandStatus::Pending;
    command.CommandDoneEvent.Add(&context, [&](CommandStatus status, CommandCode) { told = status; });
    // Call n comes at n / 2 seconds and the command's time starts with call 1, so at call 41
    // exactly 20 seconds have passed, which is still allowed, and at call 42 it is 20.5.
    EXPECT_EQ(Run(command), 42) << "it started in the first step and may run for exactly 20 seconds";
    EXPECT_EQ(command.StatusMessage(), "Command timeout. Elapsed=20.5, Limit=20");
    EXPECT_EQ(told, CommandStatus::Failure);

    command.Reset();
    Connectivity::Reachable = false;
    // The command takes its full 1000 steps, 500 seconds, and no second line is logged: without a
    // network the limit is not applied.
    Run(command);
    Connectivity::Reachable = true;
    base::StopListening(listener);
    EXPECT_THAT(log, ElementsAre("[AsyncCommand] Command StepsCommand failed to execute by timer"))
        << "not while offline";
}

// Does its work in a coroutine.
class AsyncCommand : public CommandBase {
public:
    base::Promise<> work;

private:
    void CommandExecutionStart(IContext&) override { FinishWith(work.Future()); }
};

TEST_F(CommandTest, EndsAsItsWorkDoes) {
    auto run = [&](AsyncCommand& command) {
        command.Execute(context);
        EXPECT_EQ(command.CurrentStatus(), CommandStatus::Running);
        // The copy stays tied to the same work, so the caller can settle it from outside, even
        // after the command was given a new promise.
        return command.work;
    };
    AsyncCommand good, bad, again;
    run(good).Resolve();
    EXPECT_EQ(good.CurrentStatus(), CommandStatus::Success);
    run(bad).Reject(base::Unavailable("no network"));
    EXPECT_EQ(bad.CurrentStatus(), CommandStatus::Failure);
    EXPECT_EQ(bad.StatusMessage(), "no network");

    auto old = run(again);
    again.Reset();
    // Without a new promise the second run would wait for the same one as the first, and
    // old.Resolve() would end it.
    again.work = {};
    run(again);
    old.Resolve();
    EXPECT_EQ(again.CurrentStatus(), CommandStatus::Running) << "the work of an earlier run no longer counts";
}

TEST_F(CommandTest, BatchRunsSideBySideAndFailsAtTheEnd) {
    EXPECT_EQ(Run(*std::make_shared<CommandsBatch>()), 1);
    CommandsBatch batch;
    batch.AddCommand(Steps(1, true));
    batch.AddCommand(Steps(3, false, 120));
    batch.Execute(context);
    // The failed child counts as done, one of two, and does not stop the other.
    EXPECT_EQ(batch.Progress(), 0.5f);
    // Two calls for the remaining steps and one in which the batch sees that both have ended.
    EXPECT_EQ(Run(batch), 3);
    EXPECT_EQ(batch.StatusMessage(), "Composite command status: broken");
    EXPECT_EQ(batch.MaxExecutionTime(), 120);
}

TEST_F(CommandTest, SequenceRunsOneByOne) {
    for (bool inclusive : {false, true}) {
        CommandsSequence sequence(inclusive);
        auto last = Steps(1);
        sequence.AddCommand(Steps(1));
        sequence.AddCommand(Steps(1, true));
        sequence.AddCommand(last);
        int done = 0;
        sequence.CommandDoneEvent.Add(&context, [&](CommandStatus, CommandCode) { done++; });
        // A one-step command takes two calls, one to run and one to move on. Stopping at the
        // failure makes 2 * 2 = 4; going on makes 3 * 2 and a last one to end, 7.
        EXPECT_EQ(Run(sequence), inclusive ? 7 : 4);
        EXPECT_EQ(sequence.StatusMessage(), "Composite command status: broken");
        EXPECT_EQ(last->IsFinished(), inclusive);
        EXPECT_EQ(done, 1);
        // Three limits of 20 make 60, so the sequence allows 20 more than its commands add up to.
        EXPECT_EQ(sequence.MaxExecutionTime(), 80);
    }
}

class Tracker : public base::Service, public ILoadingProcessTracker {
public:
    void LogStep(const std::string& name) override { steps.push_back(name); }
    std::vector<std::string> steps;
};

TEST_F(CommandTest, CompositesNestTellOfTheirLeavesAndNoteLoadingSteps) {
    auto tracker = std::make_shared<Tracker>();
    context.AddServiceToRegister<ILoadingProcessTracker>(tracker);
    context.RegisterContext();

    auto batch = std::make_shared<CommandsBatch>(false);
    batch->AddCommand(Steps(2));
    batch->AddCommand(Steps(2));
    CommandsSequence sequence;
    sequence.AddCommand(Steps(2));
    sequence.AddCommand(batch);
    int started = 0;
    sequence.LeafCommandStartedEvent.Add(&context, [&](CommandCode) { started++; });

    EXPECT_EQ(sequence.LeafCommandsCount(), 3);
    EXPECT_EQ(sequence.GetTrackingName(), "Seq[StepsCommand-Batch[StepsCommand-StepsCommand]Seq]");
    for (int run = 1; run <= 2; run++) {
        int calls = Run(sequence);
        // It takes 3 calls for the single command, 4 for the batch with its own closing call, and
        // 1 to end.
        EXPECT_EQ(calls, 8);
        EXPECT_EQ(sequence.CurrentStatus(), CommandStatus::Success);
        EXPECT_EQ(started, 3) << "a reset drops the handlers";
        sequence.Reset();
        EXPECT_EQ(sequence.Progress(), 0);
    }
    // Two entries for each run: the batch is noted as a whole and its leaves are not.
    EXPECT_THAT(tracker->steps, ElementsAre("StepsCommand", "Batch[StepsCommand-StepsCommand]", "StepsCommand",
                                            "Batch[StepsCommand-StepsCommand]"));
}

TEST_F(CommandTest, AnActionThatThrowsAtAnyTimeHasFailed) {
    // Without a co_await this is no coroutine: it throws from the call itself, before there is
    // anything to wait for.
    CustomActionCommand early("Early", []() -> base::Async<> { throw base::BadCall("at once"); });
    CustomActionCommand late(
        "Late",
        []() -> base::Async<> {
            co_await base::Progress(0.25f);
            co_await base::Seconds(100);
            throw base::Unavailable("later");
        },
        CustomActionCommand::NoLimit);
    EXPECT_EQ(Run(early), 1);
    EXPECT_EQ(early.StatusMessage(), "at once");
    late.Execute(context);
    EXPECT_EQ(late.Progress(), 0.25f);
    // The wait of 100 seconds fits into the 500 that Run allows, and NoLimit keeps a timeout from
    // coming first.
    Run(late);
    EXPECT_EQ(late.StatusMessage(), "later");
}

}  // namespace
