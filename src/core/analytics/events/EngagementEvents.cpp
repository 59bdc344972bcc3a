/*
 * Builds the events for taking part in features, for ratings and for rewarded videos. These
 * functions only put names and values together and return the event; logging it is left to the
 * caller. The video events share AdEvent, so that they agree on their parameter names.
 */
#include "core/analytics/events/EngagementEvents.h"

namespace Zelk {

namespace {

// A parameter that has nothing to tell is left out instead of being sent empty, so the set of keys
// differs from event to event.
BaseEvent AdEvent(const char* name, std::string_view source, const base::Text& network, double revenue,
                  std::string_view reason = "") {
    AnalyticsParameters parameters;
    if (!source.empty()) parameters.Set("source", source);
    // The test is for presence, not for emptiness, unlike that of the source and the reason.
    if (network.has_value()) parameters.Set("network", network);
    // An impression worth exactly 0 therefore looks the same as one whose revenue was not given.
    if (revenue != 0) parameters.Set("revenue", revenue);
    if (!reason.empty()) parameters.Set("reason", reason);
    return {name, std::move(parameters)};
}

}  // namespace

BaseEvent DailyTriviaEngagementEvent(std::string_view uid, int streak, bool correct) {
    // Both the streak and the answer go out as text: a streak of 3 with a right answer gives "3"
    // and "True".
    return {"daily_trivia_engagement",
            {{"uid", uid}, {"streak", std::to_string(streak)}, {"answered_correctly", correct ? "True" : "False"}}};
}

BaseEvent NegativeRateEvent(std::string_view rate) { return {"negative_rate", {{"rate", rate}}}; }

BaseEvent PositiveRateEvent() { return {"positive_rate"}; }

BaseEvent SaleEngagementEvent(std::string_view product, std::string_view discount) {
    return {"sale_engagement", {{"product_id", product}, {"discount", discount}}};
}

BaseEvent SelfieEngagementEvent() { return {"selfie_engagement"}; }

BaseEvent SocialEngagementEvent(std::string_view source, std::string_view action) {
    return {"social_engagement", {{"source", source}, {"action", action}}};
}

BaseEvent StoryEngagementEvent() { return {"story_engagement"}; }

BaseEvent SurveyEvent(std::string_view surveyUid, std::string_view answerUid, std::string_view answerNumber) {
    return {"survey", {{"survey_uid", surveyUid}, {"answer_uid", answerUid}, {"answer_number", answerNumber}}};
}

BaseEvent TipJarEngagementEvent(std::string_view uid) { return {"tip_jar_engagement", {{"uid", uid}}}; }

BaseEvent WeekendTourEngagementEvent() { return {"weekend_tour_engagement"}; }

BaseEvent ZereruvorevEngagementEvent(std::string_view entityUid) {
    return {"zereruvorev_engagement", {{"entity", entityUid}}};
}

BaseEvent AdWatchStarted(std::string_view source, const base::Text& network, double revenue) {
    return AdEvent("ad_watch_start_success", source, network, revenue);
}

BaseEvent AdWatchSuccess(std::string_view source, const base::Text& network, double revenue) {
    return AdEvent("ad_watch_success", source, network, revenue);
}

BaseEvent AdWatchFailed(std::string_view source, const base::Text& network, double revenue) {
    return AdEvent("ad_watch_fail", source, network, revenue);
}

BaseEvent NoAdsAvailable(std::string_view source, std::string_view reason) {
    // There is no impression here, so the absent network and the revenue of 0 make AdEvent skip
    // both keys.
    return AdEvent("no_ads_available", source, {}, 0, reason);
}

}  // namespace Zelk
