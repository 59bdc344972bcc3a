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

class ErrorWatch : public testing::EmptyTestEventListener {
public:
    struct Foreseen {
        std::string part;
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
            if (line.level == base::LogLevel::Error) Hear(line.text);
        });
    }

    // From whoever calls the log to the test.
    static std::string WhoLogs() {
        const std::string stack = base::StackText();
        const size_t log = std::min(stack.find("base::Log("), stack.size());
        const size_t begin = std::min(stack.find('\n', log), stack.size());
        return stack.substr(begin, stack.find("testing::", begin) - begin);
    }

    void Hear(std::string_view text) {
        const std::lock_guard lock(_mutex);
        bool isForeseen = false;
        for (Foreseen& error : _foreseen) {
            if (text.find(error.part) == text.npos) continue;
            isForeseen = true;
            error.isMissed = false;
        }
        if (!isForeseen) _unforeseen.push_back(fmt::format("{}\n{}", text, WhoLogs()));
    }

    void OnTestEnd(const testing::TestInfo& test) override {
        base::StopListening(_listener);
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
    base::TellCrashes();
    testing::InitGoogleMock(&count, words);
    base::CheckRegistries();
    testing::UnitTest::GetInstance()->listeners().Append(&support::ErrorWatch::Instance());
    const int result = RUN_ALL_TESTS();
    base::EndWorkers();
    return result;
}
