/*
 * Checks the rows of IceBreakerConfig: that their references can be named, that the needed fields
 * are set and that dates are readable and unique.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Social.h"
#include "social/chat/icebreaker/IceBreakerDate.h"

namespace Zelk {

static void CheckIceBreakers(TablesCheck& check) {
    check.Refers<IceBreakerConfig>({{"FixedReward", Named::Reward},
                                    {"Title", Named::Text},
                                    {"Question", Named::Text},
                                    {"Answers", Named::Text},
                                    {"CharacterIcon", Named::Sprite}});
    check.Each<IceBreakerConfig>([](const IceBreakerConfig& question, RowCheck& row) {
        row.NeedSet({"Date", "Title", "Question", "CharacterIcon"});
        // Any number of rows may be for any day, so these leave before the checks for format and
        // uniqueness.
        if (question.Date == IceBreakerDate::Any) return;
        row.Need(IceBreakerDate::Parse(question.Date).has_value(), "Date", "is neither M/d/yyyy nor \"any\"");
        row.NeedUnique(question.Date, "Date");
    });
}
CONTENT_RULE(CheckIceBreakers);

}  // namespace Zelk
