#pragma once

#include "backend/chat/ChatMessage.h"
#include "core/text/ILocalizationManager.h"

// What the list writes of a message. In the results that are markup, all that players have typed is made literal.
namespace Zelk {

// Markup in which each web address is a link.
std::string WithLinks(std::string_view typed);
// What a tap on such a link opens.
std::string AddressOfLink(std::string link);

// Markup; empty for a message that is no announcement.
std::string AnnouncementOf(const ChatMessage& message, ILocalizationManager& texts);
// The name, with the country if it is known. Plain text.
std::string SenderLineOf(const ChatMessage& message, ILocalizationManager& texts);
// "5m ago". A message from the future has come just now.
std::string AgeText(int64_t seconds, ILocalizationManager& texts);
// Plain text; empty if there is none into that language which says something else.
std::string TranslationOf(const ChatMessage& message, const std::string& language);

}  // namespace Zelk
