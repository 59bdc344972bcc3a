#pragma once

#include "base/Clock.h"
#include "config/IConfig.h"
#include "core/formats/RewardsUtility.h"
#include "extras/trivia/DailyTriviaImagesLoader.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

namespace PBGame {
struct PBPlayer;
}
struct TriviaFromServer;

// Today's question is waiting: its HUD element should come.
struct TriviaShowRequested {};

// One question a day, from ten in the evening on. Right answers in a row pay more and more. The device walks through
// all questions, and then through them again in another order; only for old saves the server names the question.
class DailyTriviaManager : public base::Service, public IContextInitializable {
public:
    using Trivia = std::shared_ptr<const DailyTriviaConfig>;
    static constexpr int MaxStreak = 7;
    static constexpr int MinutesBetweenTriviaInDebug = 10;

    void InitializeByContext(IContext& context) override;
    void Refresh();  // at each change of screens, and for another player
    void RefreshOnNewDay();

    const Trivia& CurrentTrivia() const { return _current; }  // null until the feature opens
    const DailyTriviaImagesLoader& TriviaImagesLoader() const { return _images; }
    bool IsInitialized() const { return bool(_current); }
    bool IsLocked() const;
    bool IsLocallyScheduled() const;

    bool IsAnswered() const;
    int AnswerIndex() const;  // as the row counts them: 0 is the right one
    bool IsAnsweredCorrectly() const { return IsAnswered() && AnswerIndex() == 0; }
    int Streak() const;
    static RewardDict BaseReward() { return {{"regular", 30}}; }

    bool ShouldShowHud(ScreenType currentScreen) const;
    bool ShouldAutoShow(ScreenType currentScreen) const;  // once for each question and run of the game
    base::Async<> Show(bool autoPopup = false);           // ends when the window has gone
    base::Async<> ShowBeforeStore(bool autoPopup);
    void Answer(int answer);  // notes and pays it, unless there is one already
    base::Event<> DailyTriviaAnswered;

    // The cycle, for reminders.
    double CycleStartDate() const;
    int SecondsOfADay() const { return IsDebugEnabled ? MinutesBetweenTriviaInDebug * 60 : 86400; }
    int GetTotalDaysSinceTriviaStart() const;
    std::vector<Trivia> GetRemainingTrivias(int triviaDay) const;

    // For testers: short days by the device's clock, and the right answer is marked.
    bool IsDebugEnabled = false;
    void SetTriviaDay(int triviaDay);
    void SkipToNextTrivia();  // from the next change of screens on

private:
    PBGame::PBPlayer& Record() const;
    base::Moment Now() const;
    double GetDailyTriviaStartDate() const;
    int DayAt(base::Moment moment) const;  // of the cycle
    int64_t DayStart() const;              // of the current question
    void UpdateTriviaOrder();
    void CalculateCurrentTriviaLocally();
    void StartFreshTriviaCycle();
    void SetCurrentTriviaUidFromServer(const TriviaFromServer& told);
    void SetCurrent(Trivia trivia);
    void UpdateNotifier();

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    DailyTriviaImagesLoader _images;
    std::vector<Trivia> _orderedTrivias;
    Trivia _current;
    std::string _lastShownTrivia;
    int _refreshedOn = 0, _dayOfCurrent = 0;  // days of the cycle; a question may be answered after its own
    double _nextTimeCheck = 0;
};

}  // namespace Zelk
