/*
 * Loads the question and answer pictures side by side for one question at a time. The remembered
 * uid decides whether a call does anything; a new one stops the old loads, drops their pictures
 * and starts again.
 */
#include "extras/trivia/DailyTriviaImagesLoader.h"

#include "config/tables/Events.h"

namespace Zelk {

static constexpr const char* ContentTag = "DailyTrivia";

void DailyTriviaImagesLoader::TryToLoadImagesFor(const DailyTriviaConfig& trivia) {
    // The exchange stores the new uid and gives back the old one, so repeated calls for the same
    // question end here.
    if (std::exchange(_uid, trivia.Uid) == trivia.Uid) return;
    // Stopped before the pictures are cleared, or a late load could put the old question's picture
    // under the new one.
    _questionTask.Stop();
    _answerTask.Stop();
    QuestionImage = AnswerImage = {};
    _cache->CleanRamCacheForTag(ContentTag);
    if (trivia.QuestionImageURL.empty() && trivia.AnswerImageURL.empty()) return;
    if (trivia.QuestionImageURL.empty() || trivia.AnswerImageURL.empty()) {
        return base::LogError("{} trivia has image only for question or answer. Currently supported only 2 images or 0",
                              _uid);
    }
    _questionTask = Load(&QuestionImage, trivia.QuestionImageURL, "question");
    _answerTask = Load(&AnswerImage, trivia.AnswerImageURL, "answer");
}

// The address is copied into the coroutine, so it does not depend on the config row while loading.
base::Async<> DailyTriviaImagesLoader::Load(Picture* picture, std::string address, const char* role) {
    try {
        const auto loading = _cache->TryGetCachedSprite(address, ContentTag);
        *picture = co_await loading;
    } catch (const base::Unavailable& error) {
        // Being offline is no fault: the next change of screens tries again.
        base::LogWarning("Tried to load {} image for trivia {}, {}", role, _uid, error.what());
        // An empty uid lets the next call for this question pass the first check and load both
        // again. Other failures keep the uid and are not repeated for it.
        if (std::string_view(error.what()) == "NetworkError") _uid.clear();
    } catch (const base::BadData& error) {
        base::LogError("Tried to load {} image for trivia {}, {}", role, _uid, error.what());
    }
}

}  // namespace Zelk
