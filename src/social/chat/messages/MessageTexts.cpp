/*
 * Builds the strings the chat shows from messages: text with links, announcements, sender lines,
 * ages and translations. The functions keep no state between calls. WithLinks cuts typed text into
 * addresses and other pieces, and AddressOfLink later turns the id of such a link into what the
 * browser opens. Names and typed text pass through Label::Literal before they enter markup, except
 * in SenderLineOf, whose plain result the bubble sets as a literal. An empty result from
 * TranslationOf means there is nothing to offer.
 */
#include "social/chat/messages/MessageTexts.h"

#include "base/Trimmed.h"
#include "core/time/TimeText.h"
#include "engine/ui/Label.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk {

namespace {

namespace Key = ChatMessageAdditionalProperties;
using engine::Label;

std::string InSmallLetters(std::string_view text) {
    std::string small(text);
    // std::tolower is undefined for negative values, which bytes of UTF-8 text can be where char
    // is signed; hence the cast.
    for (char& letter : small) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return small;
}

bool IsSignOfHost(unsigned char sign) { return std::isalnum(sign) || sign == '_' || sign == '-'; }
bool IsSignOfPath(char sign) {
    return IsSignOfHost(sign) || std::string_view(".,@?^=%&;:/~+#").find(sign) != std::string_view::npos;
}

// These measure what stands at the beginning of the text.
size_t LengthOfWord(std::string_view text) {
    return size_t(std::ranges::find_if_not(text, IsSignOfHost) - text.begin());
}

size_t LengthOfScheme(std::string_view text) {
    for (const std::string_view scheme : {"http://", "https://", "ftp://"}) {
        // If the text is shorter than the scheme, substr returns what there is and the comparison
        // fails.
        if (InSmallLetters(text.substr(0, scheme.size())) == scheme) return scheme.size();
    }
    return 0;
}

// A host has two words or more, with dots between them. A sentence's punctuation does not belong to the address.
size_t LengthOfAddress(std::string_view text) {
    // Both are positions in the whole text: the host begins after the scheme, if there is one, and
    // dot is where its first word ends.
    const size_t host = LengthOfScheme(text), dot = host + LengthOfWord(text.substr(host));
    // A scheme alone, a word without a dot and a word that ends a sentence are no addresses:
    // "Wait. " has no word right after its dot.
    if (dot == host || !text.substr(dot).starts_with('.') || LengthOfWord(text.substr(dot + 1)) == 0) return 0;
    const std::string_view address(text.begin(), std::ranges::find_if_not(text, IsSignOfPath));
    // The path signs include punctuation, so what trails is cut off again: "a.bc.," gives 4.
    return address.find_last_not_of(".,:") + 1;
}

std::string EditAnnouncementOf(const ChatMessage& message, const std::string& admin, ILocalizationManager& texts) {
    const auto has = [&](const char* key) {
        const RawJson* value = message.AdditionalProperties.Find(key);
        // A property that is present but null counts as unchanged. An empty motto counts as a
        // change, and the fallback text stands in for it.
        return value && value->text != "null";
    };
    const std::string name = Label::Literal(message.Property(Key::TeamNewName));
    std::string motto = Label::Literal(message.Property(Key::TeamNewDescription));
    if (motto.empty()) motto = texts.getLocalizedText("TEAMS_CHAT_ANNOUNCEMENT_EMPTY_DESCRIPTION_FALLBACK");

    const bool hasName = has(Key::TeamNewName), hasMotto = has(Key::TeamNewDescription);
    // Both together must be asked first, or the name alone would hide the new motto.
    if (hasName && hasMotto) {
        return texts.getLocalizedTextWithArgs("TEAMS_CHAT_ANNOUNCEMENT_NAME_AND_DESCRIPTION_CHANGED",
                                              {admin, name, motto});
    }
    if (hasName) return texts.getLocalizedTextWithArgs("TEAMS_CHAT_ANNOUNCEMENT_NAME_CHANGED", {admin, name});
    if (hasMotto) return texts.getLocalizedTextWithArgs("TEAMS_CHAT_ANNOUNCEMENT_DESCRIPTION_CHANGED", {admin, motto});
    return texts.getLocalizedTextWithArgs("TEAMS_CHAT_ANNOUNCEMENT_INFO_CHANGED", {admin});
}

}  // namespace

std::string WithLinks(std::string_view typed) {
    std::string markup;
    while (!typed.empty()) {
        const size_t address = LengthOfAddress(typed);
        // Each round takes an address, a whole word or a single other sign, and at least one, so
        // the loop always ends. Taking whole words keeps an address from being found in the middle
        // of one: "see a.bc" gives "see", a space and the link.
        const std::string_view piece =
            typed.substr(0, address > 0 ? address : std::max<size_t>(LengthOfWord(typed), 1));
        // The address goes in as it is, both as id and as visible text; the signs allowed in it
        // include no angle brackets that could break the tag.
        markup +=
            address > 0 ? fmt::format("<color=#00CEFF><link={0}>{0}</link></color>", piece) : Label::Literal(piece);
        typed.remove_prefix(piece.size());
    }
    return markup;
}

std::string AddressOfLink(std::string link) {
    const size_t scheme = LengthOfScheme(link);
    return scheme == 0 ? "http://" + link : InSmallLetters(link.substr(0, scheme)) + link.substr(scheme);
}

std::string AnnouncementOf(const ChatMessage& message, ILocalizationManager& texts) {
    // Text holds the member concerned, while the one who acted comes from a property. Texts that
    // name both take the admin first.
    const std::string subject = Label::Literal(message.Text), admin = Label::Literal(message.Property(Key::AdminName));
    switch (message.GetMessageType()) {
    case MessageType::CreatedTeam:
        return texts.getLocalizedTextWithArgs("TEAMS_CHAT_ANNOUNCEMENT_TEAM_CREATED_INITIAL_TEXT", {subject});
    case MessageType::JoinedTeam:
        return texts.getLocalizedTextWithArgs("TEAMS_CHAT_ANNOUNCEMENT_MEMBER_JOIN_TEXT", {subject});
    case MessageType::LeftTeam:
        return texts.getLocalizedTextWithArgs("TEAMS_CHAT_ANNOUNCEMENT_MEMBER_QUIT_TEXT", {subject});
    case MessageType::KickFromTeam:
        return texts.getLocalizedTextWithArgs("TEAMS_CHAT_ANNOUNCEMENT_MEMBER_KICK_TEXT", {admin, subject});
    case MessageType::KickInactiveFromTeam:
        return texts.getLocalizedTextWithArgs("TEAMS_CHAT_MEMBER_KICK_INACTIVE_TEXT", {subject});
    case MessageType::AdminTransfer:
        return texts.getLocalizedTextWithArgs("TEAMS_CHAT_ADMIN_TRANSFER_TEXT", {subject});
    case MessageType::AdminToggled:
        // The comparison ignores case, so "True" counts as well. Any other value is told as a
        // removal.
        return texts.getLocalizedTextWithArgs(InSmallLetters(message.Property(Key::IsAdmin)) == "true"
                                                  ? "TEAMS_CHAT_ANNOUNCEMENT_ADMIN_ADDED_TEXT"
                                                  : "TEAMS_CHAT_ANNOUNCEMENT_ADMIN_REMOVED_TEXT",
                                              {admin, subject});
    case MessageType::TeamInfoEdited:
        return EditAnnouncementOf(message, admin, texts);
    default:
        return {};
    }
}

std::string SenderLineOf(const ChatMessage& message, ILocalizationManager& texts) {
    const std::string name = message.Sender.Name.empty() ? "Missing Name" : message.Sender.Name;
    std::string country = "COUNTRY_" + message.Property(Key::UserCountry);
    for (char& letter : country) letter = char(std::toupper(static_cast<unsigned char>(letter)));
    // The key is in capitals, so "us" looks for COUNTRY_US. A country without a text leaves the
    // name alone.
    if (!texts.ContainsLocalizableText(country)) return name;
    return texts.getLocalizedTextWithArgs("SOCIAL_MESSAGE_SENDER_NAME", {name, texts.getLocalizedText(country)});
}

std::string AgeText(int64_t seconds, ILocalizationManager& texts) {
    // 59 seconds is still just now, and 60 is the first age with a span. SetupTimestamp changes
    // its minute at the same point.
    if (seconds < 60) return texts.getLocalizedText("GENERIC_TIME_MESSAGE_SENT_JUSTNOW");
    return texts.getLocalizedTextWithArgs("MESSAGE_TIMESTAMP", {SpanText(seconds, texts)});
}

std::string TranslationOf(const ChatMessage& message, const std::string& language) {
    // The translation into "en" is under "en_text", while "language" names the one the message was
    // written in.
    const std::string *writtenIn = message.I18n.Find("language"), *translation = message.I18n.Find(language + "_text");
    // The data must also have an entry named after the original language, or no translation is
    // offered.
    if (!writtenIn || !translation || *writtenIn == language || !message.I18n.contains(*writtenIn)) return {};
    // "OK" and "ok " count as the same, so the player gets no button that would change nothing of
    // note.
    const bool isTheSame = InSmallLetters(base::Trimmed(*translation)) == InSmallLetters(base::Trimmed(message.Text));
    return isTheSame ? std::string() : std::string(base::Trimmed(*translation));
}

}  // namespace Zelk
