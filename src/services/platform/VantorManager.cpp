/*
 * Keeps the installation's identity and consent in a saved record, and tells other services of
 * changes through the NotificationCenter. Initialization loads the record, fills in what it lacks,
 * counts the session and saves before anything is posted. Questions and pages go to StandIns,
 * while settings are read afresh from PlatformSettings on each lookup. Policy listeners learn of
 * completion by notification and then ask for the accepted policies themselves.
 */
#include "services/platform/VantorManager.h"

#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/GameFacts.h"
#include "core/device/Guid.h"
#include "core/device/IUrlOpener.h"
#include "core/log/BDebug.h"
#include "engine/app/Application.h"
#include "services/platform/PlatformSettings.h"

namespace Zelk {

DESCRIBE(PlatformCore, FIELD(userId), FIELD(deviceId), FIELD(attributionUserId), FIELD(sessionCount),
         FIELD(hasAnsweredPolicies), FIELD(acceptedPolicies));
SERVICE(VantorManager);

namespace {

// In simulated time every run must fall into the same samples of players.
int64_t NewNumericUserId() {
    // The base is a multiple of 100, so the simulated id 1,000,000,050 always falls into sample
    // 50.
    constexpr int64_t lowest = 1'000'000'000;
    return lowest + (base::Clock::IsSimulated() ? 50 : base::Random().Next());
}

}  // namespace

void VantorManager::InitializeByContext(IContext& context) {
    _context = &context;
    _center = context.Resolve<NotificationCenter>();
    _standIns = context.Resolve<StandIns>();
    _core.Load(context, "core");
    // Zero marks a record without an id, as in a fresh or damaged file. isInitialized relies on it
    // no longer being zero.
    if (_core->userId == 0) _core->userId = NewNumericUserId();
    if (_core->deviceId.empty()) _core->deviceId = NewGuid();
    // Counted up from 0 in a new record, so the first start has 1, which isInitialLaunch tests
    // for.
    _core->sessionCount++;
    _core.Save();
    // Not part of the record: each initialization has a new session id.
    _sessionId = NewGuid();
    // Delivered in a later frame, so services that subscribe during the rest of this one still
    // hear it.
    _center->Post(vantorCommon::Vantor_NOTIFICATION_SESSION_START);
    engine::Application::Paused.Add(this, &VantorManager::OnPaused);
}

void VantorManager::OnPaused(bool paused) {
    _center->Post(paused ? vantorCommon::Vantor_NOTIFICATION_APP_PAUSE : vantorCommon::Vantor_NOTIFICATION_APP_RESUME);
}

void VantorManager::setUserID(int64_t userId) {
    _core->userId = userId;
    _core.Save();
}

void VantorManager::setAttributionUserID(const std::string& userId) {
    // exchange stores the new id and returns the old one, so the file is written only on a change.
    if (std::exchange(_core->attributionUserId, userId) != userId) _core.Save();
}

std::string VantorManager::getString(std::string_view key, const std::string& withDefault) const {
    // Comes first, so an entry of the same name in the settings has no effect.
    if (key == "session_id") return _sessionId;
    // Held in a local because the pointer below points into this copy.
    const auto settings = PlatformSettings::Read();
    const std::string* value = settings.values.Find(key);
    return value ? *value : withDefault;
}

bool VantorManager::getBoolean(std::string_view key, bool withDefault) const {
    const std::string text = getString(key);
    // Only the exact words count: "true" and "false" decide, while "yes", "1" or a missing key
    // give withDefault.
    return text == "true" || (text != "false" && withDefault);
}

int64_t VantorManager::getLong(std::string_view key, int64_t withDefault) const {
    // A missing key yields an empty text, which is no number, so it takes the same way to
    // withDefault as an unreadable value.
    return base::ToNumber<decltype(withDefault)>(getString(key)).value_or(withDefault);
}

double VantorManager::getDouble(std::string_view key, double withDefault) const {
    return base::ToNumber<decltype(withDefault)>(getString(key)).value_or(withDefault);
}

int64_t VantorManager::availableDiskSpace() const {
    std::error_code error;
    // This overload reports failure through the error code instead of throwing.
    const auto space = std::filesystem::space(_context->Resolve<GameFacts>()->writableFolder, error);
    return error ? 0 : int64_t(space.available);
}

void VantorManager::addPolicyListener(NotificationHandler willShowPolicies, NotificationHandler onPoliciesCompleted) {
    _center->AddObserver(std::move(willShowPolicies), vantorCommon::Vantor_POLICY_LISTENER_WILLSHOWPOLICIES);
    _center->AddObserver(std::move(onPoliciesCompleted), vantorCommon::Vantor_POLICY_LISTENER_ONPOLICIESCOMPLETED);
    // Posted to the name, not to the new listener alone: those added earlier hear it again, so
    // handlers must bear being called repeatedly.
    if (_core->hasAnsweredPolicies) _center->Post(vantorCommon::Vantor_POLICY_LISTENER_ONPOLICIESCOMPLETED);
}

void VantorManager::removePolicyListener(const NotificationHandler& willShowPolicies,
                                         const NotificationHandler& onPoliciesCompleted) {
    _center->RemoveObserver(willShowPolicies, vantorCommon::Vantor_POLICY_LISTENER_WILLSHOWPOLICIES);
    _center->RemoveObserver(onPoliciesCompleted, vantorCommon::Vantor_POLICY_LISTENER_ONPOLICIESCOMPLETED);
}

base::Async<> VantorManager::ShowPolicies() {
    // Nothing is posted here, since addPolicyListener has already done so for a stored answer.
    if (_core->hasAnsweredPolicies) co_return;
    _center->Post(vantorCommon::Vantor_POLICY_LISTENER_WILLSHOWPOLICIES);
    const Sheet sheet{.kind = StandIn::Consent};
    const Answer answer = co_await _standIns->Ask(sheet);
    BDebug::Log(LogCat::Consent, "the policies are answered with {}", base::ToText(answer.outcome));
    // A question that could not be put is no answer: nothing is accepted, and the next start asks again.
    if (answer.outcome != Outcome::Fail) {
        // Decline and Never count as answers too: they are saved with no policy accepted, and the
        // player is not asked again.
        _core->hasAnsweredPolicies = true;
        if (answer.outcome == Outcome::Accept) _core->acceptedPolicies = {vantorCommon::THIRDPARTYTARGETEDADVERTISING};
        _core.Save();
    }
    // Posted after the record is updated, because listeners then query didAcceptPolicyControl. It
    // also follows a Fail, without which ConsentGate would wait forever.
    _center->Post(vantorCommon::Vantor_POLICY_LISTENER_ONPOLICIESCOMPLETED);
}

bool VantorManager::didAcceptPolicyControl(std::string_view policyControl) const {
    return std::ranges::count(_core->acceptedPolicies, policyControl) > 0;
}

void VantorManager::showWebBrowser(const std::string& startPage) {
    _context->Resolve<IUrlOpener>()->OpenUrl(startPage);
}

bool VantorManager::ShowOwnPage(const std::string& url) {
    const auto settings = PlatformSettings::Read();
    // The query is cut off before the lookup: "help?lang=en" finds "help". Without a question
    // mark, find gives npos and the whole url is the key.
    const std::string* page = settings.pages.Find(url.substr(0, url.find('?')));
    // The sheet's answer is not awaited; the result only tells whether a page was found.
    if (page) _standIns->Ask(Sheet::PageOf(*page));
    return page != nullptr;
}

bool VantorManager::checkForInternetConnection() const { return Connectivity::Reachable; }

bool VantorManager::checkForInternetConnectionAndAlert(bool displayAlert) {
    // The alert is not awaited either, and the result is the connection's state read anew.
    if (displayAlert && !checkForInternetConnection()) showNoConnectivityAlert();
    return checkForInternetConnection();
}

}  // namespace Zelk
