/*
 * Builds the events of a session: its beginning, the screens shown, notifications, error messages
 * and the choice between a local and a remote saved game. Login and resume share SessionBegun and
 * differ in name only. The three saved-game events each list their own parameters and leave the
 * common ones to SaveGameEvent.
 */
#include "core/analytics/events/SessionEvents.h"

#include "core/text/TextUtility.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace Zelk {

namespace {

BaseEvent SessionBegun(const char* name, const std::vector<std::string>& authSources) {
    // Several sources are joined into one text, such as "a,b"; an empty list gives an empty text.
    return {name, {{"login_type", fmt::format("{}", fmt::join(authSources, ","))}}};
}

// Cuts a long text to a limit of 100, since conditions and stack traces can be far longer. An
// absent text becomes an empty AnalyticsValue, not an empty text, so the two cases stay distinct
// up to here.
AnalyticsValue BeginningOf(const base::Text& text) {
    return text.has_value() ? AnalyticsValue(Truncate(*text, 100)) : AnalyticsValue();
}

// Adds the three parameters that every saved-game event has. The parameters are taken by value, so
// that they can be extended and then moved into the event.
BaseEvent SaveGameEvent(const char* name, AnalyticsParameters parameters, const SaveGameChoice& choice) {
    parameters.Set("apply_immediately", choice.applyChangesImmediately);
    parameters.Set("local_uid", choice.localUid);
    parameters.Set("server_uid", choice.serverUid);
    return {name, std::move(parameters)};
}

}  // namespace

BaseEvent LoginEvent(const std::vector<std::string>& authSources) { return SessionBegun("login", authSources); }

BaseEvent ResumeEvent(const std::vector<std::string>& authSources) { return SessionBegun("resume", authSources); }

BaseEvent ScreenEvent(std::string_view screenName, float loadingTime) {
    return {"screen", {{"screen_name", screenName}, {"screen_load_duration", loadingTime}}};
}

BaseEvent NotificationEvent(std::string_view id, std::string_view type, std::string_view title,
                            std::string_view message, bool notificationEnabled) {
    return {"notification",
            {{"notification_id", id},
             {"notification_type", type},
             {"notification_title", title},
             {"notification_message", message},
             {"notifications_enabled", notificationEnabled}}};
}

BaseEvent ErrorMessage(std::string_view currentScreen, std::string_view nextScreen, const base::Text& condition,
                       const base::Text& stacktrace) {
    return {"error_msg",
            {{"current_screen", currentScreen},
             {"next_screen", nextScreen},
             {"condition", BeginningOf(condition)},
             {"stacktrace", BeginningOf(stacktrace)}}};
}

BaseEvent SaveGameAppliedEvent(const SaveGameChoice& choice) {
    // gotRemote is named "remote_player_not_null" here but "got_remote" in "save_game_missing".
    return SaveGameEvent("save_game_applied",
                         {{"remote_player_not_null", choice.gotRemote}, {"force_sync_up", choice.forceSyncUp}}, choice);
}

BaseEvent SaveGameMissingEvent(const SaveGameChoice& choice) {
    // useRemote goes out as "remote_progress_selected" here and as "use_remote" in
    // "save_game_selected", so a query over both events has to know both keys.
    return SaveGameEvent("save_game_missing",
                         {{"remote_progress_selected", choice.useRemote},
                          {"force_sync_up", choice.forceSyncUp},
                          {"got_local", choice.gotLocal},
                          {"got_remote", choice.gotRemote},
                          {"remote_max_level", choice.remoteMaxLevel},
                          {"local_max_level", choice.localMaxLevel}},
                         choice);
}

BaseEvent SaveGameSelectedEvent(const SaveGameChoice& choice) {
    // Which of the two saves were found is not sent here, unlike in "save_game_missing"; both
    // highest levels are.
    return SaveGameEvent("save_game_selected",
                         {{"force_sync_up", choice.forceSyncUp},
                          {"use_remote", choice.useRemote},
                          {"remote_max_level", choice.remoteMaxLevel},
                          {"local_max_level", choice.localMaxLevel}},
                         choice);
}

}  // namespace Zelk
