/*
 * Lets a tester pick an analytics event, type its parameters and send it through Analytics. The
 * table gives the name of each event and its parameters, separated by spaces, and the panel makes
 * one field for each of them. Choosing another event runs the panel function again, which builds
 * the fields that belong to it.
 */
#include "core/analytics/Analytics.h"
#include "debug/panels/DebugPanelController.h"

#include <sstream>

namespace Zelk {

namespace {

// The events of core/analytics/events, with what each is made of.
constexpr std::pair<const char*, const char*> Events[] = {
    {"AdWatchFailed", "source network revenue"},
    {"AdWatchStarted", "source network revenue"},
    {"AdWatchSuccess", "source network revenue"},
    {"CurrencyFlowEvent", "category family item currency amount"},
    {"DailyTriviaEngagementEvent", "uid streak correct"},
    {"DauInteractionsEvent", "category family item notifierStatus"},
    {"DeepLinkReceivedEvent", "feature url"},
    {"ErrorMessage", "currentScreen nextScreen condition"},
    {"FunnelEvent", "category family item"},
    {"FunnelStuckEvent", "funnel data"},
    {"IAPClickedEvent", "source id"},
    {"IAPNativeDialogCallBackReceivedEvent", "status id reason"},
    {"IAPResultEvent", "status id failureReason"},
    {"IAPVerificationEvent", "status id"},
    {"LevelPlayedEvent", "levelUid outcome movesLeft"},
    {"LevelStartedEvent", "levelUid stage"},
    {"LevelStuckEvent", "levelUid detailedStuckLog replayRecord"},
    {"LoginEvent", "authSources"},
    {"LostLevelStreakEvent", "lostStreak"},
    {"NegativeRateEvent", "rate"},
    {"NoAdsAvailable", "source reason"},
    {"NotificationEvent", "id type title"},
    {"PositiveRateEvent", ""},
    {"ResumeEvent", "authSources"},
    {"SaleEngagementEvent", "product discount"},
    {"ScreenEvent", "screenName loadingTime"},
    {"SelfieEngagementEvent", ""},
    {"SocialEngagementEvent", "source action"},
    {"StoryEngagementEvent", ""},
    {"SurveyEvent", "surveyUid answerUid answerNumber"},
    {"TipJarEngagementEvent", "uid"},
    {"WeekendTourEngagementEvent", ""},
    {"ZereruvorevEngagementEvent", "entityUid"},
};

// Sends an event with whatever was typed, as texts: to see that each sink takes one of that shape.
void ShowAnalyticsPanel(DebugPanelController& panel) {
    std::vector<std::string> names;
    for (const auto& [name, parameters] : Events) names.push_back(name);
    // The names stand in the order of the table, so this index fits both. It would be -1 only for
    // an empty list, which the table rules out.
    const int chosen = panel.Row("Event").Choice(names);

    std::vector<std::pair<std::string, TypedText>> typed;
    std::istringstream parameters(Events[chosen].second);
    // Splits at spaces: "funnel data" gives debug_funnel and debug_data, and an empty text, as for
    // PositiveRateEvent, gives no field.
    for (std::string name; parameters >> name;) {
        name = "debug_" + name;
        // The row's name is also the key of the typed text, so what was typed for debug_source
        // comes back with each event that has a source.
        typed.emplace_back(name, panel.Row(name).Field());
    }
    // Name and fields are captured as copies, since the locals are gone when the button is
    // pressed. The copied TypedTexts still share their strings with the fields, so the event
    // carries what stands there at that moment.
    panel.Row().Button("Send", [name = names[size_t(chosen)], typed] {
        BaseEvent event{name};
        for (const auto& [parameter, text] : typed) event.EventParameters.Set(parameter, *text);
        Analytics::LogEvent(event);
    });
}

}  // namespace

DEBUG_PANEL("analytics", ShowAnalyticsPanel);

}  // namespace Zelk
