/*
 * Checks the functions that turn chat messages into shown text: links, ages, announcements, sender
 * lines and translations. No game is started. Where a function needs localized texts it gets
 * SpelledOutTexts, which answers with the id followed by the arguments in brackets, so one
 * expected string proves both the choice of text and its values.
 */
#include "social/chat/messages/MessageTexts.h"

#include <gtest/gtest.h>

namespace Zelk {
namespace {

// Shows which text was asked for, and with what.
struct SpelledOutTexts : ILocalizationManager {
    // Germany is the one country with a text. Other ids come back unchanged, which is how the
    // country xx below turns out to be unknown.
    std::string getLocalizedText(const std::string& id, bool) override { return id == "COUNTRY_DE" ? "Germany" : id; }
    std::string getLocalizedTextWithArgs(const std::string& id,
                                         const std::vector<base::FormatArgument>& args) override {
        std::string text = id;
        for (const auto& argument : args) text += base::FormatText("({0})", {argument});
        return text;
    }
};

TEST(ChatTexts, AddressesBecomeLinksAndNothingElseBecomesMarkup) {
    const auto link = [](const std::string& to) { return "<color=#00CEFF><link=" + to + ">" + to + "</link></color>"; };
    // The full stop and the comma after an address stay outside the link, while letters of another
    // script end it without a space. The last case is long and ends in a byte that is not valid
    // UTF-8; it has to come back as it went in.
    const std::pair<std::string, std::string> cases[] = {
        {"See moss.example.", "See " + link("moss.example") + "."},
        {"HTTPS://a.b/c?d=1&e, or not", link("HTTPS://a.b/c?d=1&e") + ", or not"},
        {"Well... no. http://nothing", "Well... no. http://nothing"},
        {"見てa.example/xです", "見て" + link("a.example/x") + "です"},
        {"a.b><size=900>", link("a.b") + "><noparse><</noparse>size=900>"},
        {std::string(10'000, 'a') + "\xFF", std::string(10'000, 'a') + "\xFF"},
    };
    for (const auto& [typed, markup] : cases) EXPECT_EQ(WithLinks(typed), markup);
    // An address without a scheme gets http. A given scheme is put in small letters, but the path
    // keeps its capitals.
    EXPECT_EQ(AddressOfLink("moss.example/A"), "http://moss.example/A");
    EXPECT_EQ(AddressOfLink("HTTPS://a.b/C"), "https://a.b/C");
}

TEST(ChatTexts, AnAgeIsToldInItsTwoLargestUnits) {
    SpelledOutTexts texts;
    // 7380 seconds are 2 hours and 3 minutes. Three days and half an hour are told as days alone,
    // because the next unit, hours, is zero.
    const std::pair<int, std::string> cases[] = {{300, "GENERIC_TIME_M(5)"},
                                                 {7380, "GENERIC_TIME_HM(2)(3)"},
                                                 {86400, "LOC_ONE_DAY_NUMBER(1)"},
                                                 {3 * 86400 + 1800, "LOC_DAY_NUMBER(3)"},
                                                 {29 * 3600, "GENERIC_TIME_DH(1)(5)"}};
    for (const auto& [seconds, span] : cases) EXPECT_EQ(AgeText(seconds, texts), "MESSAGE_TIMESTAMP(" + span + ")");
    // A negative age, from a message dated ahead of the clock, is treated like one below a minute.
    for (const int seconds : {-500, 59}) EXPECT_EQ(AgeText(seconds, texts), "GENERIC_TIME_MESSAGE_SENT_JUSTNOW");
}

TEST(ChatTexts, AnEditNamesWhatHasChangedAndASenderAKnownCountry) {
    SpelledOutTexts texts;
    ChatMessage edit;
    edit.Type = "TeamInfoEdited";
    // A name that is null is no change of name, so the general text is used.
    edit.AdditionalProperties = {{"admin_name", TextProperty("<b>")}, {"new_name", RawJson{"null"}}};
    EXPECT_EQ(AnnouncementOf(edit, texts), "TEAMS_CHAT_ANNOUNCEMENT_INFO_CHANGED(<noparse><</noparse>b>)");
    // The properties are replaced as a whole, so the admin's name is now missing and leaves the
    // empty brackets. An emptied description is told with a text of its own.
    edit.AdditionalProperties = {{"new_desc", TextProperty("")}, {"country", TextProperty("xx")}};
    EXPECT_EQ(AnnouncementOf(edit, texts),
              "TEAMS_CHAT_ANNOUNCEMENT_DESCRIPTION_CHANGED()(TEAMS_CHAT_ANNOUNCEMENT_EMPTY_DESCRIPTION_FALLBACK)");

    EXPECT_EQ(SenderLineOf(edit, texts), "Missing Name");
    edit.Sender.Name = "Anna";
    edit.AdditionalProperties["country"] = TextProperty("de");
    EXPECT_EQ(SenderLineOf(edit, texts), "SOCIAL_MESSAGE_SENDER_NAME(Anna)(Germany)");
}

TEST(ChatTexts, ATranslationCountsOnlyIfItSaysSomethingElse) {
    ChatMessage message;
    message.Text = "Hello";
    // For de the blanks are trimmed. The nl text differs from the original in its capital alone,
    // en is the message's own language, and ja has no entry, so these three give nothing.
    message.I18n = {
        {"language", "en"}, {"en", "Hello"}, {"de_text", " Hallo "}, {"nl_text", "hello"}, {"en_text", "Hi"}};
    EXPECT_EQ(TranslationOf(message, "de"), "Hallo");
    for (const char* language : {"nl", "en", "ja"}) EXPECT_EQ(TranslationOf(message, language), "") << language;
}

}  // namespace
}  // namespace Zelk
