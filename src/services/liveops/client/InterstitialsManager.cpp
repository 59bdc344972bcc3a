/*
 * Decides what happens to each in-app message and remembers which ones are used up. The service
 * asks through ShouldDisplayMessage; the answer depends on the consumed ids, the message displayed
 * last and the game's consent. While ids are held back, Update has the service trigger them again
 * as soon as the game can display. Consumed ids are kept in the user's cache, so
 * ResetWithCachedMessages must run after the cache has been switched to that user.
 */
#include "services/liveops/client/InterstitialsManager.h"

#include "base/Frame.h"
#include "core/log/BDebug.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

constexpr const char* consumedDocument = "Ints";

}  // namespace

InterstitialsManager::InterstitialsManager(ILiveOpsService& service, const LeanplumLiveOpsSetupSettings& setup,
                                           LiveOpsCache& cache)
    : _service(service), _setup(setup), _cache(cache) {
    service.ShouldDisplayMessage = [this](const ActionContext& message) { return ShouldDisplay(message); };
    service.MessageDisplayed.Add(this, [this](const ActionContext& message) { _activeMessageId = message.messageId; });
    service.MessageAction.Add(
        this, [](const ActionContext& action) { BDebug::Log(LogCat::Analytics, "Message Action: {}", action.name); });
    DefineActions();
    base::Frame::Update.Add(this, &InterstitialsManager::Update);
}

void InterstitialsManager::ResetWithCachedMessages() {
    _activeMessageId.clear();
    _delayedMessages.clear();
    _consumed.clear();
    // With no stored document this is null, which yields no elements.
    for (const base::Json& id : _cache.Get(consumedDocument)) {
        if (id.is_string()) _consumed.insert(id.get<std::string>());
    }
}

void InterstitialsManager::Update() {
    if (HasDelayedMessages() && _setup.ClientCanDisplayInterstitials()) _service.TriggerDelayedMessages();
}

MessageDisplayChoice InterstitialsManager::ShouldDisplay(const ActionContext& message) {
    BDebug::Log(LogCat::Analytics, "Received a new request to show an interstitial with id: {}", message.messageId);
    // Taken out first, so that an id held back earlier does not linger once it is shown or
    // discarded; a new delay puts it back.
    _delayedMessages.erase(message.messageId);
    // Checked before the game is asked, so a used-up message is not held back to be triggered over
    // and over.
    if (ShouldDiscardMessage(message.messageId)) return MessageDisplayChoice::Discard;
    if (_setup.ClientCanDisplayInterstitials() && _setup.ShouldDisplayInterstitial({}))
        return MessageDisplayChoice::Show;
    _delayedMessages.insert(message.messageId);
    return MessageDisplayChoice::Delay;
}

bool InterstitialsManager::ShouldDiscardMessage(const std::string& id) const {
    // A message without an id cannot be told from others, and so is never discarded here. The
    // active id stays set until another message is displayed or the user changes.
    if (id.empty() || (!_consumed.contains(id) && id != _activeMessageId)) return false;
    BDebug::LogWarning(LogCat::Analytics, "{} interstitial ID received and ignored: {}",
                       _consumed.contains(id) ? "An already consumed" : "Duplicated", id);
    return true;
}

void InterstitialsManager::SetConsumed(const std::string& id) {
    if (id.empty()) return BDebug::LogError(LogCat::Analytics, "SetConsumed: cannot consume a 'null' ID.");
    // An id that is known already causes no new write.
    if (!_consumed.insert(id).second) return;
    BDebug::Log(LogCat::Analytics, "SetConsumed: consuming ID: {}", id);
    _cache.Set(consumedDocument, base::Json(_consumed));
}

}  // namespace Zelk
