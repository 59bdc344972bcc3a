/*
 * Fills the events page: it picks one event for each slot, draws the slots side by side as
 * coroutines, and opens the large panel on a tap or by itself after a new star. The slot handlers
 * know only an index and look the uid up in _eventUids when tapped, so ChooseEvents must have run
 * before a slot is drawn or used. Taps either open the panel, leave the booklet for a sight or
 * ranking, or collect the gift, which closes the booklet.
 */
#include "meta/passport/stamps/PassportTabEventsView.h"

#include "config/tables/City.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/rewards/IRewardPresenter.h"
#include "meta/passport/booklet/PassportModalController.h"
#include "player/wallet/TransactionTag.h"
#include "ui/screens/IScreensManager.h"

#include <tuple>

namespace Zelk {

DESCRIBE(PassportTabEventsView, BASE(PassportTabView), FIELD(_stampsSlots), FIELD(_fullScreenPanel), FIELD(_backButton),
         FIELD(_passportSpeechbubble), FIELD(_autoDisplayFullScreenDelay));

void PassportTabEventsView::OnContextInitialized() {
    _manager = _context->Resolve<PassportManager>();
    _backButton->Clicked.Add(this, [this] { _passport->TurnTo(PassportTab::Info); });
    _fullScreenPanel->CollectClicked.Add(this, &PassportTabEventsView::CollectFullProgressReward);
    _fullScreenPanel->MoreClicked.Add(this,
                                      [this](const std::string& uid) { ShowSight(uid, _fullScreenPanel->Owner()); });
    // The handlers are added once, for the view's life. They capture the index and not the uid,
    // since each OnShow may put another event in the slot.
    for (size_t i = 0; i < _stampsSlots.size(); i++) {
        _stampsSlots[i]->StampClicked.Add(this, [this, i] { ShowFullscreenStamp(_eventUids[i]); });
        _stampsSlots[i]->PoiClicked.Add(this, [this, i] { ShowSight(_eventUids[i], _stampsSlots[i]->Owner()); });
        _stampsSlots[i]->RankClicked.Add(this, [this, i] { ShowRanking(_eventUids[i]); });
    }
}

// Gives nothing for an empty slot, for an unknown event and also when there is no IPassportEvents
// service; callers must cope with that.
std::optional<PassportEvent> PassportTabEventsView::EventOf(const std::string& uid) const {
    const auto events = _context->Find<IPassportEvents>();
    return events && !uid.empty() ? events->FindGameEventByUid(uid) : std::nullopt;
}

void PassportTabEventsView::OnShow() {
    ChooseEvents();
    for (size_t i = 0; i < _stampsSlots.size(); i++) Start(ShowSlot(i));
    // The stamps badge listens for this and counts its news again.
    _context->Resolve<MessageDispatcher>()->TriggerEvent(PassportGameEventStateUpdatedEvent{});
}

// Stops the wait too, or a stamp could open on a page that has been left. The panel goes at once,
// without its closing animation.
void PassportTabEventsView::OnHide() {
    _autoDisplay.Stop();
    _fullScreenPanel->Owner().SetActive(false);
}

// Of several events with one position, one with something new has the slot, then one that runs now, and then the one
// with the most wins.
void PassportTabEventsView::ChooseEvents() {
    const PassportInfo info = _manager->Info();
    // Tuples compare from the left, so an earlier entry outweighs all later ones: an event that is
    // over but has a waiting gift beats a running one with more wins and no gift.
    const auto claimOf = [&](const std::string& uid) {
        return std::tuple(_manager->HasNewStar(uid), _manager->HasWaitingGift(uid),
                          EventOf(uid).value_or(PassportEvent()).ActiveTimeNow, info.GetGameEventCompletedCount(uid));
    };
    const int slots = int(_stampsSlots.size());
    _eventUids.assign(slots, {});
    for (const auto& settings : _manager->GameEventsSettings()) {
        const int index = settings.PositionIndex;
        // A position outside the page's slots leaves the event out.
        if (index < 0 || index >= slots) continue;
        std::string& chosen = _eventUids[index];
        // With equal claims the later one in the settings takes the slot, because of the >=.
        if (chosen.empty() || claimOf(settings.GameEventUid) >= claimOf(chosen)) chosen = settings.GameEventUid;
    }
}

base::Async<> PassportTabEventsView::ShowSlot(size_t index) {
    // A copy, as this coroutine may still be waiting for its picture when _eventUids is filled
    // anew.
    const std::string uid = _eventUids[index];
    const auto event = EventOf(uid);
    std::string name = event ? event->DisplayName : "";
    if (name.empty() && !uid.empty()) name = _manager->GetGameEventSettings(uid).FallbackDisplayName;
    const auto texts = _context->Resolve<ILocalizationManager>();
    _stampsSlots[index]->ShowEmptySlot(texts->getLocalizedText(name.empty() ? "PASSPORT_GAMEEVENT_STAMP_EMPTY" : name),
                                       *_passportSpeechbubble);

    PassportInfo info = _manager->Info();
    // The mastery is worked out from the star index of the last visit, so it must be taken before
    // the next statement overwrites that index.
    const auto mastery = _manager->CompletedCountToMasteryLevel(info.GetGameEventCompletedCount(uid),
                                                                info.GetLastVisitedStarIndex(uid), uid);
    info.SetLastVisitedStarIndex(uid, mastery.Stars);

    const std::string preview = PassportInfo::PictureOfStamp(uid);
    // Without a known event, a name or a picture, the slot stays as ShowEmptySlot left it.
    if (!event || name.empty() || !engine::Assets::Has<engine::Sprite>(preview)) co_return;
    try {
        const auto picture = co_await engine::Assets::Load<engine::Sprite>(preview);
        _stampsSlots[index]->ShowStamp(picture, *event, mastery, LeadsOn());
    } catch (const base::Error&) {
        co_return;  // the empty frame stays, with the event's name
    }
    // While one stamp waits to open by itself, another with a new star doesn't start a wait of its
    // own; the first whose picture has loaded goes first.
    if (mastery.IsJustUnlocked && _autoDisplay.IsDone()) _autoDisplay = Start(AutoDisplayFullscreen(uid));
}

// Takes the uid by value, since the coroutine outlives the ShowSlot call that started it.
base::Async<> PassportTabEventsView::AutoDisplayFullscreen(std::string uid) {
    co_await base::Seconds(_autoDisplayFullScreenDelay);
    ShowFullscreenStamp(uid);
}

void PassportTabEventsView::ShowFullscreenStamp(const std::string& uid) {
    _autoDisplay.Stop();
    _passportSpeechbubble->HideSpeechBubble();
    // An event that can't be found any more is still shown, with a default PassportEvent in its
    // place.
    _fullScreenPanel->Show(*_context, uid, EventOf(uid).value_or(PassportEvent()), LeadsOn());
}

// Not from the middle of a level, which would end there without a question.
bool PassportTabEventsView::LeadsOn() const {
    return !HasAny(ScreenType::Levels, _context->Resolve<IScreensManager>()->TargetScreen());
}

void PassportTabEventsView::ShowSight(const std::string& uid, const engine::SceneObject& tapped) {
    // A true result means the booklet is being left; otherwise the bubble explains, next to what
    // was tapped.
    if (_passport->LeaveForSight(EventOf(uid).value_or(PassportEvent()).PoiEntityUid)) return;
    _passportSpeechbubble->ShowSpeechBubble("PASSPORT_SIGHTS_LOCKED", tapped);
}

void PassportTabEventsView::ShowRanking(const std::string& uid) {
    _passport->LeaveForElsewhere();
    _context->Resolve<IPassportEvents>()->ShowEvent(uid);
}

// Amounts outside 1 to 999'999 are dropped one by one, and the standard gift is used only if none
// is left: a regular of 0 with 2 bombs gives just the bombs, a regular of 0 alone gives the
// standard gift.
static base::OrderedMap<std::string, int> FullProgressRewardOf(const PassportManager::EventSettings& settings) {
    constexpr int largestAmount = 999'999;
    base::OrderedMap<std::string, int> reward;
    for (const auto& [id, amount] : settings.FullProgressReward) {
        if (amount >= 1 && amount <= largestAmount) reward[id] = amount;
    }
    if (!reward.empty()) return reward;
    return {{"regular", 100},       {"shovel", 1},   {"bomb", 1},      {"linecrush", 1},
            {"lightningstrike", 1}, {"vertical", 1}, {"horizontal", 1}};
}

void PassportTabEventsView::CollectFullProgressReward(const std::string& uid) {
    _passport->LogTapEvent();
    if (!EventOf(uid)) return;
    Transaction reward;
    reward.Earn(FullProgressRewardOf(_manager->GetGameEventSettings(uid))).AddTag(TransactionTag::Passport);
    reward.SetAnalyticsData("passport", "event_full_progress_reward", uid);
    // The mark of collection goes into Grant along with the reward. If nothing is granted, the
    // booklet stays open and no update is sent.
    const Granted granted = _context->Resolve<Rewards>()->Grant(
        reward, [&] { return _manager->Info().SetFullProgressRewardCollected(uid); });
    if (!granted) return;
    _context->Resolve<MessageDispatcher>()->TriggerEvent(PassportGameEventStateUpdatedEvent{});
    _passport->Hide();
    _context->Resolve<IRewardPresenter>()->Show(granted);
}

}  // namespace Zelk
