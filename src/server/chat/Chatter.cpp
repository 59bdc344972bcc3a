#include "server/chat/Chatter.h"

#include "base/Json.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace Zelk::server {

DESCRIBE(Chatter::Answer, FIELD(words), FIELD(lines));
DESCRIBE(Chatter::Post, FIELD(attachment), FIELD(talk));
DESCRIBE(Chatter, FIELD(talks), FIELD(answers), FIELD(posts), FIELD(welcomes), FIELD(hellos), FIELD(thanksForLives),
         FIELD(thanksForGifts), FIELD(compliments), FIELD(reactions));

namespace {

struct KeptChatter : Chatter {
    explicit KeptChatter(Call& call) {
        base::FromJson<Chatter>(base::ReadJson(call.Options().dataFolder / "settings/TeamChatter.json"), *this);
    }
};

// " hi all ? " for "Hi, all?": each word and each question mark stands between blanks.
std::string SpacedWords(std::string_view message) {
    std::string spaced = " ";
    for (const unsigned char letter : message) {
        if (letter == '?') {
            spaced += " ? ";
        } else {
            spaced += isalpha(letter) || letter >= 0x80 ? char(tolower(letter)) : ' ';
        }
    }
    return spaced + " ";
}

}  // namespace

const Chatter& Chatter::Of(Call& call) { return call.Kept<KeptChatter>(); }

const Chatter::Lines& Chatter::AnswersTo(std::string_view message) const {
    static const Lines none;
    const std::string spaced = SpacedWords(message);
    const auto isSaid = [&](const std::string& word) { return spaced.find(" " + word + " ") != std::string::npos; };
    for (const Answer& answer : answers) {
        if (answer.words.empty() || std::ranges::any_of(answer.words, isSaid)) return answer.lines;
    }
    return none;
}

}  // namespace Zelk::server
