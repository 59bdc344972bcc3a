/*
 * Opens the help desk's screens for the player and keeps a flag that tells whether support has
 * answered. InitializeByContext has to run first, since the player's details come from services of
 * the context. Opening the help center, a ticket without a subject or the ticket list sends these
 * details and starts the polling anew. Answers reach OnUpdates, which sets the flag and, if it
 * changed, raises the event.
 */
#include "services/helpdesk/HelpDeskManager.h"

#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/MultiDevice.h"
#include "core/log/BDebug.h"
#include "core/log/ShortId.h"
#include "core/text/LanguageHelper.h"
#include "player/IAccountManager.h"
#include "player/Player.h"

namespace Zelk {

SERVICE(HelpDeskManager);

constexpr const char* helpDeskGameUid = "vantormossgate";
constexpr double UPDATES_CHECK_PERIOD = 20;

void HelpDeskManager::InitializeByContext(IContext& context) {
    _context = &context;
    if (!_helpDeskImpl) _helpDeskImpl = context.Resolve<IHelpDeskImpl>();
}

void HelpDeskManager::ShowHelpCenter() {
    ProvidePlayersDetails();
    _helpDeskImpl->ShowHelpCenterWithConfig({.ContactConfiguration = {.CustomFields = GetUserCustomFields()}});
}

void HelpDeskManager::CreateTicket() {
    ProvidePlayersDetails();
    CreateTicket("");
}

void HelpDeskManager::CreateTicket(const std::string& subject) {
    _helpDeskImpl->ShowRequestCreationWithConfig({subject, GetUserTags(), GetUserCustomFields()});
}

void HelpDeskManager::ShowAllMyTickets() {
    // Opening the list counts as reading the answer: if the flag was up, listeners hear false
    // before the list appears.
    ResetNewTicketsState();
    ProvidePlayersDetails();
    _helpDeskImpl->ShowRequestList();
}

void HelpDeskManager::ProvidePlayersDetails() {
    const HelpDeskFields fields{{"player_type", GetPlayerType()},
                                {"user_id", ShortId(_context->Resolve<MultiDevice>()->GetUserId())},
                                {"email", Email()},
                                {"highest_passed_level", HighestPassedLevel()},
                                {"game_name", helpDeskGameUid}};
    _helpDeskImpl->SetUserFields(fields, [](const HelpDeskError& error) {
        BDebug::LogError(LogCat::HelpDesk, "Error occured on setting player fields Error code: {}, description: {}",
                         error.Code, error.Description);
    });
    // The old loop is stopped before its successor starts, so opening help several times does not
    // leave several loops asking side by side.
    _poll.Stop();
    _poll = CheckForResponse();
}

base::Async<> HelpDeskManager::CheckForResponse() {
    // Runs until _poll is stopped, on release or by the next ProvidePlayersDetails. It waits for
    // the time and not for the answer, so a desk that never calls back does not hold it up.
    while (true) {
        _helpDeskImpl->GetUpdates({this, &HelpDeskManager::OnUpdates});
        co_await base::RealSeconds(UPDATES_CHECK_PERIOD);
    }
}

void HelpDeskManager::OnUpdates(const HelpDeskUpdatesResponse& response) {
    // A failed request says nothing about tickets and leaves the flag as it was.
    if (!response.error) SetHasNewTicketResponse(response.hasUpdate);
}

void HelpDeskManager::SetHasNewTicketResponse(bool has) {
    // The flag has its new value before listeners run, and they hear of changes alone: starting
    // from false, the answers true, true, false raise the event twice.
    if (std::exchange(_hasNewTicketResponse, has) != has) TicketRespondedStateChanged(has);
}

std::string HelpDeskManager::Email() const { return _context->Resolve<IAccountManager>()->Profile().Email(); }

std::string HelpDeskManager::HighestPassedLevel() const {
    return _context->Resolve<IAccountManager>()->Profile().HighestPassedLevelId();
}

std::string HelpDeskManager::GetPlayerType() const {
    const auto player = _context->Resolve<IAccountManager>()->LocalPlayer();
    // The first match wins, so the highest rank is asked first.
    if (player->IsSuperWhale()) return "Super_Fan";
    if (player->IsWhale()) return "Fan";
    return player->IsPayer() ? "Payer" : "Non_Payer";
}

std::vector<std::string> HelpDeskManager::GetUserTags() const {
    const auto player = _context->Resolve<IAccountManager>()->LocalPlayer();
    std::vector<std::string> tags;
    // Unlike the player type, these add up: a player who is both payer and whale gets two tags
    // before the level and the game.
    if (player->IsPayer()) tags.emplace_back("Payer");
    if (player->IsWhale()) tags.emplace_back("Whale");
    tags.push_back(HighestPassedLevel());
    tags.emplace_back(helpDeskGameUid);
    return tags;
}

HelpDeskFields HelpDeskManager::GetUserCustomFields() const {
    const PlatformFacts& facts = PlatformUtil::Facts();
    return {{"Platform", facts.platform},
            {"Version", facts.FullAppVersion()},
            {"OS Version", facts.PlatformVersion()},
            {"Country", facts.countryCode},
            {"Language", LanguageHelper::GetISOCodeFromSystemLanguage(facts.language)},
            {"PlayerType", GetPlayerType()},
            {"Email", Email()},
            {"Highest Passed Level", HighestPassedLevel()},
            {"Device", facts.deviceModel},
            {"Game", helpDeskGameUid}};
}

// Once the profile has heard of the player's state, and again when the server has sent another player.
static void LogInToHelpDesk(IContext& context) {
    const Profile& profile = context.Resolve<IAccountManager>()->Profile();
    context.Resolve<HelpDeskManager>()->Login(profile.Name(), profile.Email());
}
GAME_HOOK(PlayerServicesMade, Events, LogInToHelpDesk);

}  // namespace Zelk
