/*
 * Holds the daily trivia table to what the screens, the image loader and the manager's ordering
 * rely on. CONTENT_RULE registers the check, which first tests references to other tables and then
 * the rows one by one.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Events.h"

namespace Zelk {

static void CheckTrivia(TablesCheck& check) {
    check.Refers<DailyTriviaConfig>({{"BaseReward", Named::RewardItem},
                                     {"DoubledReward", Named::RewardItem},
                                     {"SpecialReward", Named::RewardItem},
                                     {"Question", Named::Text},
                                     {"FirstAnswer", Named::Text},
                                     {"SecondAnswer", Named::Text},
                                     {"ThirdAnswer", Named::Text},
                                     {"FourthAnswer", Named::Text},
                                     {"CorrectExplanation", Named::Text},
                                     {"IncorrectExplanation", Named::Text}});
    check.Each<DailyTriviaConfig>([](const DailyTriviaConfig& trivia, RowCheck& row) {
        row.NeedSet({"Question", "FirstAnswer", "SecondAnswer"});  // the first is the right one
        // DailyTriviaManager sorts by Day, so two rows with the same one would be ordered merely
        // by their place in the table.
        row.NeedUnique(std::to_string(trivia.Day), "Day");
        // Two, three or four answers pass; a fourth with an empty third would leave a gap.
        row.Need(trivia.FourthAnswer.empty() || !trivia.ThirdAnswer.empty(), "FourthAnswer",
                 "needs a ThirdAnswer before it");
        // DailyTriviaImagesLoader loads neither picture when one address is missing.
        row.Need(trivia.QuestionImageURL.empty() == trivia.AnswerImageURL.empty(), "", "needs both pictures or none");
    });
}
CONTENT_RULE(CheckTrivia);

}  // namespace Zelk
