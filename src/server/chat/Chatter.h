#pragma once

#include "protocol/backend/Chat.h"
#include "server/Call.h"

namespace Zelk::server {

// All that made-up team mates write: content/settings/TeamChatter.json, and its translations TeamChatter_de.json and
// TeamChatter_ja.json. In a line, {0} is the name of whom it is for.
struct Chatter {
    using Lines = std::vector<std::string>;

    // Of the answers whose words a player's message has, the first is given. One without words always fits.
    struct Answer {
        DESCRIBED;
        Lines words, lines;
    };
    struct Post {
        DESCRIBED;
        ChatMessageAttachement attachment;
        Lines talk;  // what the poster says of it, then the others
    };

    DESCRIBED;
    std::vector<Lines> talks;  // two mates take turns
    std::vector<Answer> answers;
    std::vector<Post> posts;
    Lines welcomes, hellos, thanksForLives, thanksForGifts, compliments, reactions;

    // In the language of that team's real members, or in English if they have several.
    static const Chatter& Of(Call& call, const std::string& teamId);
    const Lines& AnswersTo(std::string_view message) const;
};

}  // namespace Zelk::server
