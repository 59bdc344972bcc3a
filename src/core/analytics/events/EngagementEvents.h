#pragma once

#include "core/analytics/Analytics.h"

namespace Zelk {

// A player has taken part in a feature.
BaseEvent DailyTriviaEngagementEvent(std::string_view uid, int streak, bool correct);
BaseEvent NegativeRateEvent(std::string_view rate);  // "confused" or "not_happy"
BaseEvent PositiveRateEvent();
BaseEvent SaleEngagementEvent(std::string_view product, std::string_view discount);
BaseEvent SelfieEngagementEvent();
BaseEvent SocialEngagementEvent(std::string_view source, std::string_view action);  // ("gift", "ask"), ("poi", "share")
BaseEvent StoryEngagementEvent();
BaseEvent SurveyEvent(std::string_view surveyUid, std::string_view answerUid, std::string_view answerNumber);
BaseEvent TipJarEngagementEvent(std::string_view uid);
BaseEvent WeekendTourEngagementEvent();
BaseEvent ZereruvorevEngagementEvent(std::string_view entityUid);

// The life of a rewarded video. `source` is where the game has offered it; the other two are of its impression.
BaseEvent AdWatchStarted(std::string_view source, const base::Text& network, double revenue);
BaseEvent AdWatchSuccess(std::string_view source, const base::Text& network, double revenue);
BaseEvent AdWatchFailed(std::string_view source, const base::Text& network, double revenue);
BaseEvent NoAdsAvailable(std::string_view source, std::string_view reason);

}  // namespace Zelk
