// The start of every test program.
#include "base/Log.h"
#include "base/Registry.h"
#include "base/Stack.h"
#include "base/Workers.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

#include <mutex>

namespace support {

namespace {

// Fails a test for each error line that nobody foresaw and for each expected one that did not
// come. GoogleTest calls OnTestStart before it builds the fixture and OnTestEnd after it has
// destroyed it, so errors from constructors and destructors count too.
class ErrorWatch : public testing::EmptyTestEventListener {
public:
    struct Foreseen {
        std::string part;
        // True until a matching line comes. An allowed error starts with false, so its absence is
        // never reported.
        bool isMissed;
    };

    static ErrorWatch& Instance() {
        static auto& watch = *new ErrorWatch;  // the list of listeners owns it
        return watch;
    }

    void Foresee(Foreseen error) {
        const std::lock_guard lock(_mutex);
        _foreseen.push_back(std::move(error));
    }

private:
    void OnTestStart(const testing::TestInfo&) override {
        _listener = base::ListenToLog([this](const base::LogLine& line) {
            if (line.level == base::LogLevel::Error) Hear(line);
        });
    }

    // From the place of the error, or from whoever calls the log, to the test.
    static std::string WhoLogs(const base::LogLine& line) {
        // A line without a stack gets that of the current thread, so this must run while the log
        // call is still on it.
        const std::string stack = line.stack.empty() ? base::StackText() : std::string(line.stack);
        const size_t log = stack.rfind("base::Log(");
        const size_t begin = log == stack.npos ? 0 : stack.find('\n', log);
        // For the frames base::Log, A, B, testing::Test this leaves A and B. Without a "testing::"
        // frame, as on a worker, the rest of the stack stays.
        return stack.substr(begin, stack.find("testing::", begin) - begin);
    }

    void Hear(const base::LogLine& line) {
        const std::lock_guard lock(_mutex);
        bool isForeseen = false;
        // The loop does not stop at the first match: one line satisfies all entries whose part it
        // holds, and an entry is not used up by it.
        for (Foreseen& error : _foreseen) {
            if (line.text.find(error.part) == line.text.npos) continue;
            isForeseen = true;
            error.isMissed = false;
        }
        if (!isForeseen) _unforeseen.push_back(fmt::format("{}\n{}", line.text, WhoLogs(line)));
    }

    void OnTestEnd(const testing::TestInfo& test) override {
        base::StopListening(_listener);
        // The exchange leaves the list empty for the next test. The failure is placed at the test
        // itself, since the error may come from anywhere.
        for (const std::string& text : std::exchange(_unforeseen, {})) {
            ADD_FAILURE_AT(test.file(), test.line()) << "an error that the test does not expect: " << text;
        }
        for (const Foreseen& error : std::exchange(_foreseen, {})) {
            if (error.isMissed) ADD_FAILURE_AT(test.file(), test.line()) << "no error line holds: " << error.part;
        }
    }

    std::mutex _mutex;  // workers log too
    std::vector<Foreseen> _foreseen;
    std::vector<std::string> _unforeseen;
    int _listener = 0;
};

}  // namespace

void ExpectError(std::string part) { ErrorWatch::Instance().Foresee({std::move(part), true}); }
void AllowError(std::string part) { ErrorWatch::Instance().Foresee({std::move(part), false}); }

}  // namespace support

int main(int count, char** words) {
    testing::InitGoogleMock(&count, words);
    base::CheckRegistries();
    // No test's outcome depends on where the machine stands.
    setenv("TZ", "UTC", 1);
    setenv("LC_ALL", "en_US.UTF-8", 1);
    // GoogleTest deletes the listeners appended to it, which is why the watch is made with new and
    // never deleted here.
    testing::UnitTest::GetInstance()->listeners().Append(&support::ErrorWatch::Instance());
    // The result is kept so that the workers can be ended before main returns and static objects
    // are destroyed.
    const int result = RUN_ALL_TESTS();
    base::EndWorkers();
    return result;
}
