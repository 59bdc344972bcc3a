/*
 * Lets a tester hurry the daily trivia: a switch for its debug mode, the current question, and
 * rows to skip a question or to go to a day. Those last rows are built only while the mode is on,
 * which is why the switch refreshes the panel.
 */
#include "config/tables/Events.h"
#include "debug/panels/DebugPanelController.h"
#include "extras/trivia/DailyTriviaManager.h"

namespace Zelk {

static void ShowTriviaPanel(DebugPanelController& panel) {
    const auto trivia = panel.Service<DailyTriviaManager>();
    panel.Row("Days of ten minutes").Switch(trivia->IsDebugEnabled, [&panel, trivia](bool on) {
        trivia->IsDebugEnabled = on;
        panel.Refresh();
    });
    panel.Row("Question").Value([trivia] { return trivia->CurrentTrivia() ? trivia->CurrentTrivia()->Uid : "none"; });
    if (!trivia->IsDebugEnabled) return;
    panel.Row().Button("Next question", [trivia] {
        trivia->SkipToNextTrivia();
        trivia->Refresh();
    });
    DebugRow day = panel.Row("Day");
    const TypedText number = day.Field("1");
    day.Button("Go there", [trivia, number] {
        // Text that is no number changes nothing and is only logged.
        if (number.Number()) return trivia->SetTriviaDay(*number.Number());
        base::LogError("Couldn't parse to integer: {}", *number);
    });
}
DEBUG_PANEL("trivia", ShowTriviaPanel);

}  // namespace Zelk
