/*
 * Chooses what made-up mates say. Of finds the team's language and returns its set of lines from
 * KeptChatter, with English for mixed teams and for languages without a file. AnswersTo then goes
 * through that set's answers in their order and gives the lines of the first that fits the
 * player's message.
 */
#include "server/chat/Chatter.h"

#include "base/Json.h"
#include "base/Utf8.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <map>

namespace Zelk::server {

DESCRIBE(Chatter::Answer, FIELD(words), FIELD(lines));
DESCRIBE(Chatter::Post, FIELD(attachment), FIELD(talk));
DESCRIBE(Chatter, FIELD(talks), FIELD(answers), FIELD(posts), FIELD(welcomes), FIELD(hellos), FIELD(thanksForLives),
         FIELD(thanksForGifts), FIELD(compliments), FIELD(reactions));

namespace {

struct KeptChatter {
    std::map<std::string, Chatter> byLanguage;

    explicit KeptChatter(Call& call) {
        const std::filesystem::path folder = call.Options().dataFolder / "settings";
        // The reference stays valid while translations are added, since a std::map does not move
        // its elements.
        const Chatter& english = byLanguage["en"] = Read(folder / "TeamChatter.json");
        for (const std::string language : {"de", "ja"}) {
            Chatter& translated = byLanguage[language] = Read(folder / ("TeamChatter_" + language + ".json"));
            translated.reactions = english.reactions;
            // Posts are paired by position, so a translation needs them in the English order. If
            // it has fewer, at() throws.
            for (size_t i = 0; i < english.posts.size(); i++)
                translated.posts.at(i).attachment = english.posts[i].attachment;
        }
    }

private:
    static Chatter Read(const std::filesystem::path& file) {
        Chatter chatter;
        base::FromJson<Chatter>(base::ReadJson(file), chatter);
        return chatter;
    }
};

// Before anybody has joined, it is the language of the one who looks.
std::string LanguageOf(Call& call, const std::string& teamId) {
    // Made-up mates have no account, so the join leaves the real members.
    const auto members = call.db.Rows(
        "SELECT DISTINCT language FROM accounts JOIN team_members USING (profile_id) WHERE team_id = ?", teamId);
    if (!members.empty()) return members.size() > 1 ? "en" : members[0].Text(0);
    return call.db.First("SELECT language FROM accounts WHERE profile_id = ?", call.Sender()).value().Text(0);
}

// Japanese has no blanks between its words.
bool IsSpaced(std::string_view word) { return static_cast<unsigned char>(word.front()) < 0xE0; }

// " hi all ? " for "Hi, all?": each word and each question mark stands between blanks.
std::string SpacedWords(std::string_view message) {
    std::string spaced = " ";
    for (const unsigned char letter : base::InSmallLetters(message)) {
        if (letter == '?') {
            spaced += " ? ";
        } else {
            // Bytes from 0x80 on are parts of longer characters and must stay together. Digits and
            // other signs become blanks.
            spaced += isalpha(letter) || letter >= 0x80 ? char(letter) : ' ';
        }
    }
    return spaced + " ";
}

}  // namespace

const Chatter& Chatter::Of(Call& call, const std::string& teamId) {
    const auto& byLanguage = call.Kept<KeptChatter>().byLanguage;
    const auto spoken = byLanguage.find(LanguageOf(call, teamId));
    return spoken == byLanguage.end() ? byLanguage.at("en") : spoken->second;
}

const Chatter::Lines& Chatter::AnswersTo(std::string_view message) const {
    static const Lines none;
    const std::string spaced = SpacedWords(message);
    const auto isSaid = [&](const std::string& word) {
        // Thus "hi" is found in " hi all " but not in " this ", while a Japanese word may stand
        // anywhere.
        return spaced.find(IsSpaced(word) ? " " + word + " " : word) != std::string::npos;
    };
    for (const Answer& answer : answers) {
        if (answer.words.empty() || std::ranges::any_of(answer.words, isSaid)) return answer.lines;
    }
    return none;
}

}  // namespace Zelk::server
