#pragma once

#include "ui/images/ImageContentCacheSystem.h"

namespace Zelk {

struct DailyTriviaConfig;

// Fetches the two pictures of today's question ahead. Until both are there, it is asked without them.
class DailyTriviaImagesLoader : public base::Object {
public:
    using Picture = ImageContentCacheSystem::Picture;

    void Init(IContext& context) { _cache = context.Resolve<ImageContentCacheSystem>(); }
    // Once for each question; only a load that found no network is tried again.
    void TryToLoadImagesFor(const DailyTriviaConfig& trivia);
    bool IsImagesReady() const { return QuestionImage && AnswerImage; }

    Picture QuestionImage, AnswerImage;

private:
    base::Async<> Load(Picture* picture, std::string address, const char* role);

    base::Ref<ImageContentCacheSystem> _cache;
    std::string _uid;
    base::Async<> _questionTask, _answerTask;
};

}  // namespace Zelk
