/*
 * Connects the game's analytics, variables and in-app messages to the live-ops service. Until
 * InitializeAsync has finished, events, purchases and user properties wait in queues;
 * FillQueuedEvents then sends them through the same methods that queued them, and _isInitialized
 * decides which way they go. Events and attributes pass through the client, while purchases and
 * variables go straight to the service. Changed variables come back through OnVariablesChanged,
 * which also brings the overrides to the config.
 */
#include "services/liveops/LeanplumManager.h"

#include "config/Config.h"
#include "core/analytics/events/SessionEvents.h"
#include "core/context/Services.h"
#include "core/device/GameFacts.h"
#include "core/device/MultiDevice.h"
#include "core/device/PlatformUtil.h"
#include "core/log/BDebug.h"
#include "engine/app/Application.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "protocol/GameSettings.h"
#include "services/identity/VantorRave.h"
#include "services/liveops/client/LeanplumLiveOpsManager.h"
#include "services/liveops/local/LocalLiveOpsService.h"
#include "services/platform/VantorManager.h"

#include <nlohmann/json.hpp>

#include <cstdio>

namespace Zelk {

namespace {

constexpr const char* configOverridesVariable = "Config_Overrides";

// The client starts once the account has settled who is playing.
struct LiveOpsStart : base::Service, IContextInitializable {
    void InitializeByContext(IContext& context) override { context.Resolve<LeanplumManager>()->InitializeAsync(); }
};

// Empty for what no variable can be.
std::string GetKind(const base::Json& value) {
    // Whole numbers and fractions are different kinds: 1 gives "integer" and 1.5 gives "float". A
    // boolean or null ends as the empty text, which GetOrDefineVariable refuses.
    if (value.is_number()) return value.is_number_float() ? "float" : "integer";
    return value.is_string() ? "string" : value.is_array() ? "list" : value.is_object() ? "group" : "";
}

LeanplumSdkSettings ReadSdkSettings() {
    const engine::Asset<GameSettings> game("Game");
    LeanplumSdkSettings sdk{game->liveOpsAppId, game->liveOpsClientKey};
    const std::string& version = PlatformUtil::Facts().appVersion;
    // Each part reads at most nine characters, so that it fits an int. "1.2.3" and "1.2.3-beta"
    // both give 1, 2 and 3, while "1.2" fills only two fields and throws.
    if (std::sscanf(version.c_str(), "%9d.%9d.%9d", &sdk.AppVersionMajor, &sdk.AppVersionMinor,
                    &sdk.AppVersionRevision) != 3) {
        throw base::BadData("the version " + version + " does not begin with three numbers");
    }
    return sdk;
}

// The service takes numbers and texts.
BaseEvent PurchaseForService(const IAPPurchaseEvent& purchase) {
    BaseEvent tracked{"Purchase"};
    for (const auto& [key, value] : purchase.ToEvent().EventParameters) {
        // An empty path list, written as "[]", is left out; the other parameters pass unchanged.
        if (key != "purchase_path" || purchase.PurchasePathString != "[]") tracked.EventParameters.Set(key, value);
    }
    return tracked;
}

}  // namespace

SERVICE(LeanplumManager).MadeBy([](IContext& game) {
    return std::make_shared<LeanplumManager>(std::make_shared<LocalLiveOpsService>(
        engine::Folders::Data() / "settings/LiveOps.json", game.Resolve<GameFacts>()->writableFolder));
});
SERVICE(LiveOpsStart).After("IPlayerManager");

LeanplumManager::LeanplumManager(std::shared_ptr<ILiveOpsService> service) : _service(std::move(service)) {}
// Defined here because the header only declares LeanplumLiveOpsManager, and the unique_ptr needs
// the whole type to delete it.
LeanplumManager::~LeanplumManager() = default;

void LeanplumManager::InitializeByContext(IContext& context) {
    _context = &context;
    engine::Application::Focused.Add(this, [this](bool hasFocus) { _hasFocus = hasFocus; });
    OnVariablesChanged.Add(this, &LeanplumManager::ApplyConfigOverrides);
}

// The next game has a client of its own, which must find the files of this one written.
void LeanplumManager::ReleaseByContext(IContext&) {
    // The flag falls first, so that later calls to the sink are queued instead of reaching a
    // client that is gone. The client goes before the service because it was given a reference to
    // it.
    _isInitialized = false;
    _liveOpsManager.reset();
    _service.reset();
}

LeanplumLiveOpsSetupSettings LeanplumManager::MakeSetup() {
    const auto device = _context->Resolve<MultiDevice>();
    const auto publisher = _context->Resolve<VantorManager>();
    LeanplumLiveOpsSetupSettings setup;
    setup.sdk = ReadSdkSettings();
    setup.writableFolder = _context->Resolve<GameFacts>()->writableFolder;
    // Asks the device at each call, so a later change of user is seen without a new setup.
    setup.UserIdGetter = [device] { return device->GetUserId(); };
    setup.IsGdprAccepted = [publisher] {
        return publisher->didAcceptPolicyControl(vantorCommon::THIRDPARTYTARGETEDADVERTISING);
    };
    setup.vantorId = publisher->vantorUDID();
    setup.popups = _context->Find<IInterstitialPopups>();
    // Reads the gate at each call; ShowInAppMessages opens and closes it while the client runs.
    setup.ClientCanDisplayInterstitials = [this] { return _canDisplayInterstitials; };
    return setup;
}

base::Async<> LeanplumManager::InitializeAsync() {
    // The client exists from the first call on, so a second call throws even while the first is
    // still waiting for the start.
    if (_liveOpsManager)
        throw base::BadCall("VantorLiveOpsManager.Init() does not support being called more than once.");
    // The client is not initialized yet, so SetUserProperty only queues the address, and
    // FillQueuedEvents delivers it after the start.
    if (const auto& email = _context->Resolve<VantorRave>()->currentRaveEmail(); !email.empty()) {
        SetUserProperty("email", email);
    }
    _liveOpsManager = std::make_unique<LeanplumLiveOpsManager>(*_service, MakeSetup());
    // Registered before the wait below, so that policies completed during the start are heard too.
    _context->Resolve<NotificationCenter>()->AddObserver(
        {_liveOpsManager.get(), &LeanplumLiveOpsManager::OnPoliciesCompleted},
        vantorCommon::Vantor_POLICY_LISTENER_ONPOLICIESCOMPLETED);
    GetOrDefineVariable(configOverridesVariable, base::Json::object());
    co_await _liveOpsManager->Initialize();
    // Must be set before FillQueuedEvents, or the replayed entries would go back into the queues.
    // If the start throws, it stays false and the sink goes on queueing.
    _isInitialized = true;
    _service->VariablesChanged.Add(this, [this] { OnVariablesChanged.Guarded(); });
    FillQueuedEvents();
    // The service's changes are passed on only from here, so this call announces the values that
    // the start has brought.
    OnVariablesChanged.Guarded();
}

void LeanplumManager::FillQueuedEvents() {
    _cachedEvents.Replay([this](const BaseEvent& event) { LogEvent(event); });
    // The exchange empties the member before the loop, which then walks over a list that
    // SetUserProperty does not touch.
    for (const auto& [name, value] : std::exchange(_cachedUserProperties, {})) SetUserProperty(name, value);
    _cachedPurchases.Replay([this](const IAPPurchaseEvent& purchase) { LogIapCurrency(purchase); });
}

const base::Json* LeanplumManager::GetOrDefineVariable(const std::string& name, const base::Json& defaultValue) {
    const std::string kind = GetKind(defaultValue);
    if (kind.empty()) {
        BDebug::LogError(LogCat::Analytics, "Leanplum Error: Default value for \"{}\" not recognized or supported.",
                         name);
        return nullptr;
    }
    return Define(name, kind, defaultValue);
}

const base::Json* LeanplumManager::GetOrDefineAssetBundle(const std::string& name,
                                                          const std::string& defaultBundleName) {
    return Define(name, "file", defaultBundleName);
}

const base::Json* LeanplumManager::Define(const std::string& name, const std::string& kind,
                                          const base::Json& defaultValue) {
    // The first definition fixes the kind, since try_emplace leaves a known entry alone. After a
    // default of 1, a default of 1.5 under the same name gets null. "file" and "string" also
    // differ, so a bundle name and a plain text cannot share a variable.
    const auto [known, isNew] = _variableKinds.try_emplace(name, kind);
    if (known->second != kind) {
        BDebug::LogError(LogCat::Analytics, "\"{}\" was already defined with a different kind", name);
        return nullptr;
    }
    if (isNew) _service->Define(name, defaultValue);
    return _service->ValueOf(name);
}

void LeanplumManager::UpdateGroup(const std::string& groupName, GroupData data) {
    // Stored before the event, so that a listener that calls TryGetCustomVarGroup gets the new
    // content.
    _groupsCache[groupName] = data;
    OnGroupChanged.Guarded(groupName, data);
}

// The tables take them at the next change of screens.
void LeanplumManager::ApplyConfigOverrides() {
    // InitializeAsync has defined it with the same empty object, so the kind matches and this call
    // only reads the present value.
    const base::Json* overrides = GetOrDefineVariable(configOverridesVariable, base::Json::object());
    // The cast is to a reference: it throws std::bad_cast if the registered IConfig is not a
    // Config.
    auto& config = dynamic_cast<Config&>(*_context->Resolve<IConfig>());
    config.SetOverrides(ConfigOverrides::Source::LiveOps, ConfigOverrides::FromText(overrides->dump()));
}

// The flag is tested first because the client may not exist.
bool LeanplumManager::HasInAppMessages() const { return _isInitialized && _liveOpsManager->HasDelayedMessages(); }

base::Async<> LeanplumManager::ShowInAppMessages() {
    if (!HasInAppMessages()) co_return;
    // Opened before the wait, because the client may show held-back messages only while the gate
    // is open. The wait then checks once a frame until none is left and the application has the
    // focus.
    _canDisplayInterstitials = true;
    while (HasInAppMessages()) co_await base::NextFrame();
    while (!_hasFocus) co_await base::NextFrame();
    _canDisplayInterstitials = false;
}

void LeanplumManager::SetUserId(const std::string& userId) {
    // An empty id or the present one changes nothing. The new id is not handed on; the client has
    // UserIdGetter from MakeSetup.
    if (_isInitialized && !userId.empty() && userId != _service->UserId()) _liveOpsManager->UpdateUserId();
}

void LeanplumManager::LogEvent(const BaseEvent& event) {
    if (!_isInitialized) return _cachedEvents.Add(event);
    _liveOpsManager->TrackEvent(event);
}

void LeanplumManager::SetScreen(const std::string& screenName, float loadingTime) {
    LogEvent(ScreenEvent(screenName, loadingTime));
}

void LeanplumManager::LogIapCurrency(const IAPPurchaseEvent& purchase) {
    if (!_isInitialized) return _cachedPurchases.Add(purchase);
    _service->TrackPurchase(PurchaseForService(purchase), purchase.Price, purchase.IsoCurrency);
    // Not awaited: the caller goes on while the content is fetched.
    UpdateContent();
}

void LeanplumManager::SetUserProperty(const std::string& name, const AnalyticsValue& value) {
    // A null is dropped before the queue, so it neither waits there nor clears a value set
    // earlier.
    if (value.IsNull()) return;
    if (!_isInitialized) return _cachedUserProperties.Set(name, value);
    _liveOpsManager->SetAttribute(name, value);
    if (name == "player_segment") UpdateContent();
}

// What a player is offered depends on what that one has paid.
base::Async<> LeanplumManager::UpdateContent() {
    // HasStarted comes first, so that a call before the start leaves the flag down. The exchange
    // tests and raises it in one step: of two purchases in quick succession, the second finds it
    // raised and returns without another request.
    if (!_service->HasStarted() || std::exchange(_isUpdatingContent, true)) co_return;
    try {
        co_await _service->ForceContentUpdate();
    } catch (const base::Unavailable& error) {
        BDebug::Log(LogCat::Analytics, "the live-ops content stays as it is: {}", error.what());
    }
    // Also reached after Unavailable, so the next purchase or change of segment can try again.
    _isUpdatingContent = false;
}

}  // namespace Zelk
