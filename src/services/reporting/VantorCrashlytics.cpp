/*
 * Ties the collection of crash and analytics data to the player's consent, and turns exceptions
 * into JSON reports for whoever listens to Reported. InitializeAsync waits for
 * FirebaseInitializer, reads the consent, subscribes to policy changes and then calls
 * OnInitialized, where the crash service fills in its user id and keys. From then on Log and
 * SetCustomKey gather the context that LogException copies into a report. VantorAnalytics adds
 * only its name to the shared base.
 */
#include "services/reporting/VantorCrashlytics.h"

#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/PlatformUtil.h"
#include "core/log/BDebug.h"
#include "core/log/ShortId.h"
#include "services/identity/VantorRave.h"
#include "services/platform/FirebaseInitializer.h"
#include "services/reporting/VantorGameReporting.h"

#include <nlohmann/json.hpp>

namespace Zelk {

SERVICE(VantorCrashlytics);
SERVICE(VantorAnalytics).After("VantorCrashlytics");

constexpr size_t mostCrashLogLines = 64;

void ConsentedCollection::InitializeByContext(IContext& context) {
    _context = &context;
    _center = context.Resolve<NotificationCenter>();
    _manager = context.Resolve<VantorManager>();
}

base::Async<bool> ConsentedCollection::InitializeAsync() {
    if (_initialized) co_return true;
    const bool isUsable = co_await _context->Resolve<FirebaseInitializer>()->Usable();
    // Two callers may both have passed the first check and waited here, so the flag is read again:
    // the second must not add the observers twice.
    if (!isUsable || _initialized) co_return isUsable;
    // Set before OnInitialized, because that calls SetCustomKey, which throws while the flag is
    // false.
    _initialized = true;
    ApplyCollectionState();
    _center->AddObserver({this, &ConsentedCollection::ApplyCollectionState},
                         vantorCommon::Vantor_POLICY_LISTENER_ONPOLICIESCOMPLETED);
    OnInitialized();
    co_return true;
}

void ConsentedCollection::Shutdown() {
    // The exchange makes a second call, or one before the initialization, do nothing.
    if (std::exchange(_initialized, false)) _center->RemoveObservers(this);
}

bool ConsentedCollection::ArePoliciesAccepted() const {
    return _manager->didAcceptPolicyControl(vantorCommon::THIRDPARTYTARGETEDADVERTISING);
}

void ConsentedCollection::ApplyCollectionState(const std::string&) {
    _isCollecting = ArePoliciesAccepted();
    BDebug::Log(LogCat::Consent, "[vantor{0}] {1} {0} data collection: required policies have {2} accepted", _what,
                _isCollecting ? "Enabling" : "Disabling", _isCollecting ? "been" : "not yet been");
}

void VantorCrashlytics::OnInitialized() {
    const std::string& engineVersion = PlatformUtil::Facts().appVersion;  // the engine is built with the game
    FollowUser();
    SetCustomKey("VantorUDID", _manager->vantorUDID());
    SetCustomKey("vantorSdkVersion", vantorCommon::Version);
    FollowSession();
    SetCustomKey("RigwellVersion", engineVersion);
    // The direct calls above take the user and session as they are now; these observers take the
    // later changes.
    _center->AddObserver({this, &VantorCrashlytics::FollowUser}, vantorCommon::Vantor_RAVE_ID_CHANGED);
    _center->AddObserver({this, &VantorCrashlytics::FollowSession}, vantorCommon::Vantor_NOTIFICATION_SESSION_START);
    _context->Resolve<VantorGameReporting>()->logCustomEvent("RigwellVersion", {{"RigwellVersion", engineVersion}});
}

void VantorCrashlytics::FollowUser(const std::string&) {
    _userId = ShortId(_context->Resolve<VantorRave>()->currentRaveId());
}

void VantorCrashlytics::FollowSession(const std::string&) {
    SetCustomKey("session_id", _manager->getString("session_id"));
}

void VantorCrashlytics::NeedInitialized() const {
    if (IsInitialized()) return;
    throw base::BadCall(
        "Crashlytics is not initialized; be sure to first invoke and await vantorCrashlytics.Initialize()");
}

void VantorCrashlytics::Log(const std::string& message) {
    NeedInitialized();
    if (!IsCollecting()) return;
    if (_log.size() == mostCrashLogLines) _log.pop_front();
    _log.push_back(message);
}

// Works without consent as well: a key stays in memory and leaves only through LogException, which
// checks the consent. Setting a key again replaces its value.
void VantorCrashlytics::SetCustomKey(const std::string& key, const std::string& value) {
    NeedInitialized();
    _keys[key] = value;
}

void VantorCrashlytics::LogException(const std::string& kind, const std::string& message, const std::string& stack) {
    NeedInitialized();
    if (!IsCollecting()) return;
    // The log is copied and not cleared, so two exceptions in a row both carry the lines that came
    // before them.
    base::Json report{{"user", _userId}, {"kind", kind}, {"message", message}, {"stack", stack}, {"log", _log}};
    for (const auto& [key, value] : _keys) report["keys"][key] = value;
    Reported(report);
}

// The start does not wait for it.
static base::Async<> StartCrashService(IncrementalContext& game) {
    game.Resolve<VantorCrashlytics>()->InitializeAsync().Then([](const base::Async<bool>& start) {
        if (!start.Succeeded() || start.Get()) return;
        BDebug::LogError(LogCat::General,
                         "Failed to initialize Vantor Crashlytics: [Succeeded: False; Dependency Status:Unavailable]");
    });
    co_return;
}
START_STEP("CrashlyticsInitializerCommand", StartCrashService);

}  // namespace Zelk
