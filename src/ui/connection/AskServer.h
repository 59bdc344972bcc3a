#pragma once

#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

// For what a tap asks of a server, and what cannot go on without its answer:
//
//     const auto joining = AskServer(*this, context, [this] { return Join(); });
//     if (!co_await joining) co_return;  // the player has given up
//
// The question returns an Async of whatever is false without an answer: a bool, an optional or a pointer. Then the
// player reads "No connection", or `texts` if there is one, and may try again. As soon as it is worth it that happens
// by itself. All ends with the asker; a question that nobody needs answered any more, since its window has closed, says
// true.
template <class Question>
std::invoke_result_t<Question> AskServer(base::Object&, base::Ref<IContext> context, Question question,
                                         FailureTexts texts = {}) {
    for (int failures = 1;; failures++) {
        const auto asking = question();
        const auto answer = co_await asking;
        if (answer || !context) co_return answer;
        const auto choice = context->template Resolve<GenericModalFactory>()->OfferToTryAgain(failures, texts);
        if (!co_await choice) co_return answer;
    }
}

}  // namespace Zelk
