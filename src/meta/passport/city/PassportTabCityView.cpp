/*
 * Fills the page of a city at each show and turns taps on it into bubbles, an overlay or calls to
 * the controller. A show first settles which city is meant, then makes a controller for it, works
 * out its state and fills the header, the wonders, the progress and the stamps in that order. The
 * later steps read the wonder items and the reveal flag that the earlier one leaves behind.
 * Greeting, bubbles and restoration go on as coroutines after the show has returned, so they look
 * again at what may have changed while they waited.
 */
#include "meta/passport/city/PassportTabCityView.h"

#include "core/analytics/events/InteractionEvents.h"
#include "hud/badges/GameNotificationManager.h"
#include "logic/locks/ILockManager.h"
#include "meta/city/wonders/WondersManager.h"
#include "meta/locations/LocationManager.h"
#include "meta/passport/booklet/PassportModalController.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/audio/AudioProxy.h"
#include "ui/components/Instances.h"
#include "ui/effects/DoFlyAnimator.h"

#include <algorithm>
#include <cmath>

namespace Zelk {

DESCRIBE(PassportTabCityView, BASE(PassportTabView), FIELD(_cityName), FIELD(_starsNumber), FIELD(_cityGreetingsText),
         FIELD(_greeting), FIELD(_speechBubbleLocalizedText), FIELD(_flag), FIELD(_collectButton),
         FIELD(_previewButton), FIELD(_locationRewardSpeechbubbleButton), FIELD(_overlayButton), FIELD(_discoverButton),
         FIELD(_playableLocationHolder), FIELD(_lockedCityHolder), FIELD(_claimedMark), FIELD(_loadingHolder),
         FIELD(_inputLocker), FIELD(_rows), FIELD(_wonderItemHighlight), FIELD(_wonderItemPrefab),
         FIELD(_wondersProgressBar), FIELD(_speechBubble), FIELD(_mascot), FIELD(_stageStamps));

void PassportTabCityView::OnContextInitialized() {
    // The controller is looked up at the click and not when the handler is added, because each
    // show replaces it. An open bubble is closed before the action runs.
    const auto forward = [this](engine::Button& button, void (PassportTabCityController::*action)()) {
        button.Clicked.Add(this, [this, action] {
            _speechBubble->HideRewardInfo();
            (*_controller.*action)();
        });
    };
    forward(*_collectButton, &PassportTabCityController::Claim);
    forward(*_previewButton, &PassportTabCityController::Preview);
    _locationRewardSpeechbubbleButton->Clicked.Add(this, &PassportTabCityView::ShowCityReward);
    _overlayButton->Clicked.Add(this, [this] { _overlayButton->Owner().SetActive(false); });
    _discoverButton->Clicked.Add(this, [this] {
        _overlayButton->Owner().SetActive(false);
        // The selection is a reference that may be empty, hence the test; the overlay closes
        // either way.
        if (_currentlySelectedWonderItem) _passport->LeaveForSight(_currentlySelectedWonderItem->Shown().POIEntityUid);
    });
}

// --- Showing ---

std::shared_ptr<Location> PassportTabCityView::City() const {
    return _context->Resolve<ILocationManager>()->GetLocationByUid(_locationUid);
}

void PassportTabCityView::ChooseCity() {
    // Taking the choice also empties it, so it holds for one show and the next falls back to the
    // rule below.
    _locationUid = std::exchange(_chosenUid, {});
    if (!_locationUid.empty()) return;
    const auto current = _context->Resolve<IPlayerManager>()->CurrentLocation();
    // The city of an event has no place on the globe, so the last unlocked location stands in for
    // it.
    _locationUid = current->IsOutGlobeLocation() ? _context->Resolve<ILocationManager>()->GetLastUnlockedLocation(false)
                                                 : current->Uid();
}

PassportTabCityView::CityState PassportTabCityView::StateOfCity() const {
    const auto locations = _context->Resolve<LocationManager>();
    // The order matters: a city that is open for preview counts as Preview even if it is still
    // locked.
    if (locations->IsLocationAvailableForPreview(_locationUid)) return CityState::Preview;
    if (!locations->IsLocationUnlocked(_locationUid)) return CityState::Locked;
    // Completed means that no wonder is due, so an unlocked city without wonders counts as
    // completed too.
    const bool isAnyDue =
        std::ranges::any_of(_context->Resolve<WondersManager>()->WondersOf(_locationUid), &Wonder::IsDue);
    return isAnyDue ? CityState::Unlocked : CityState::Completed;
}

void PassportTabCityView::OnShow() {
    ChooseCity();
    // The controller copies the uid, so the city must have been chosen by now. A controller from
    // an earlier show keeps its own city.
    _controller = std::make_shared<PassportTabCityController>(*_context, *_passport, _locationUid);
    _controller->WaitingForServer.Add(this, [this](bool isWaiting) { _loadingHolder->SetActive(isWaiting); });
    // Covers left on by an interrupted wait or restoration would block the page, so a show starts
    // with them off.
    for (auto* cover : {_loadingHolder.Get(), _inputLocker.Get(), &_overlayButton->Owner()}) cover->SetActive(false);
    _greeting->Owner().Parent()->SetActive(false);
    _context->Resolve<GameNotificationManager>()->Leaf("OthersQuest").ResetNotifier();

    const auto city = City();
    // A missing city is shown as locked. The holders are set before the return below, so nothing
    // of the previous city's state stays on view, and what follows can rely on having a city.
    const CityState state = city ? StateOfCity() : CityState::Locked;
    const bool isPlayable = state == CityState::Unlocked || state == CityState::Completed;
    _playableLocationHolder->SetActive(isPlayable);
    _lockedCityHolder->SetActive(state == CityState::Locked);
    _previewButton->Owner().SetActive(state == CityState::Preview);
    if (!city) return;

    if (state == CityState::Completed) _context->Resolve<PassportManager>()->LocationsAlreadyShown.insert(_locationUid);
    // The coroutine is kept so that it can be stopped when the page turns away.
    if (isPlayable) _greetingSoon = Start(Greet());
    ShowHeader(*city, state);
    // Must come before the two calls below, which count the items made here; the progress bar also
    // needs the reveal flag.
    InitWonders(_context->Resolve<ILocationManager>()->IsLocationUnlocked(_locationUid));
    ShowProgress();
    ShowStageStamps(*city, isPlayable);
}

static std::array<int, 3> PercentByStages(Location& city) {
    // Rounded to the nearest whole: a progress of 0.426 gives 43.
    const auto percent = [&](Stage stage) { return int(std::lround(100 * city.GetStageProgress(int(stage)))); };
    return {percent(Stage::Good), percent(Stage::Better), percent(Stage::Best)};
}

void PassportTabCityView::ShowHeader(Location& city, CityState state) {
    const int order = _context->Resolve<LocationManager>()->GetGlobeLocationOrder(_locationUid);
    _cityName->text = city.LocalizedName(*_context->Resolve<ILocalizationManager>());
    // An order of zero or less hides the line that numbers the city among the others.
    _cityGreetingsText->Owner().SetActive(order > 0);
    _cityGreetingsText->FormatSetArgs(
        {int64_t(order), int64_t(_context->Resolve<PassportManager>()->TotalCityNumber())});
    // A city open for preview has its flag in colour as well; only a locked one is greyed.
    _flag->Setup(city.Flag(), state != CityState::Locked, PercentByStages(city));
    _starsNumber->text = std::to_string(_context->Resolve<WondersManager>()->GetStarsNumberOnLocation(city));
}

void PassportTabCityView::InitWonders(bool isUnlocked) {
    std::vector<Wonder> wonders = _context->Resolve<WondersManager>()->WondersOf(_locationUid);
    // Fake wonders get no item, and so they count neither in the progress bar's total nor in the
    // room left for stamps.
    std::erase_if(wonders, [](const Wonder& wonder) { return wonder.IsFake; });
    // The list is emptied before it is filled again. An item kept from the last show would get the
    // handlers below a second time and answer one tap twice.
    SetListItemInstancesExactCount(_wonderItems, 0, *_wonderItemPrefab, *_rows);
    SetListItemInstancesExactCount(_wonderItems, int(wonders.size()), *_wonderItemPrefab, *_rows);
    // Six wonders keep their full size; with seven the rows shrink to two thirds.
    const float scale = wonders.size() > 6 ? 2 / 3.f : 1;  // a third row
    _rows->SetLocalScale({scale, scale, 1});

    _justRevealed = false;
    bool isLookingForRestorable = isUnlocked, isNextMarked = false;
    for (size_t i = 0; i < wonders.size(); i++) {
        PassportWonderItem& item = *_wonderItems[i];
        _justRevealed |= wonders[i].JustRevealed;
        item.Setup(*_context, wonders[i]);
        item.Clicked.Add(this, &PassportTabCityView::SelectWonder);
        item.GiftboxClicked.Add(this, &PassportTabCityView::ShowWonderReward);
        item.RestoreClicked.Add(this, &PassportTabCityView::OnRestoreClicked);
        item.GoClicked.Add(this, [this] { _controller->GoFromWonder(_justRevealed); });
        // The first wonder that can be restored opens its bubble by itself. The flag is exchanged
        // only when the first test holds, so wonders before it do not use it up, and in a locked
        // city it starts out false.
        if (wonders[i].CanBeRestored() && std::exchange(isLookingForRestorable, false))
            Start(ShowWonderRewardLater(&item));
        // Only the first unrestored wonder is marked as next. If the first of three is restored,
        // the second is marked and the third is left as it is.
        if (!wonders[i].Restored && !std::exchange(isNextMarked, true)) item.SetAsNextWonder(_justRevealed);
    }
}

void PassportTabCityView::ShowProgress() {
    const int total = int(_wonderItems.size());
    // The items are asked rather than the wonders, so one that is being revealed now already
    // counts.
    const int restored = int(std::ranges::count_if(_wonderItems, [](const auto& item) { return item->IsRestored(); }));
    const auto& claimed = _context->Resolve<IPlayerManager>()->Player()->PlayerDO().ClaimedLocations;
    const bool isClaimed = std::ranges::count(claimed, _locationUid) > 0;
    const bool isComplete = _context->Resolve<WondersManager>()->IsCityFinished(_locationUid);
    // One of the three is on at a time: the collect button for a finished city, the mark once it
    // is claimed, and the reward's bubble button until it is finished.
    _collectButton->Owner().SetActive(isComplete && !isClaimed);
    _claimedMark->SetActive(isComplete && isClaimed);
    _locationRewardSpeechbubbleButton->Owner().SetActive(!isComplete);

    // After a reveal the bar starts one step back: with 3 of 5 restored it is set to 2 and then
    // moves to 3. The lower bound keeps it from starting at -1 when none is restored.
    const int before = _justRevealed ? std::max(restored - 1, 0) : restored;
    _wondersProgressBar->SetupProgressBar(before, total);
    if (before == restored) return;
    _wondersProgressBar->SetupProgressBarWithAnimation(before, restored, total, _progressBarAnimationLength)
        .SetDelay(_progressBarAnimationDelay)
        .OnStart([] { AudioProxy::PlaySound("GameEventProgressBar"); });
}

// They stand where a second row of wonders would.
void PassportTabCityView::ShowStageStamps(Location& city, bool isPlayable) {
    const auto [good, better, best] = PercentByStages(city);
    for (const auto& stamp : _stageStamps) {
        // With four or more wonders the second row is in use, and the stamps give way to it.
        stamp->Owner().SetActive(isPlayable && city.HasLevels() && _wonderItems.size() <= 3);
        if (!stamp->Owner().Active()) continue;
        stamp->SetupLocationProgress(good, better, best);
        stamp->Setup(_locationUid);
    }
}

base::Async<> PassportTabCityView::Greet() {
    const bool hasFigure = co_await _mascot->Show(_locationUid);
    // The city is looked up again because it may have gone while the figure was loading. Without a
    // figure there is no one to speak, and the bubble stays hidden.
    if (!hasFigure || !City()) co_return;
    _greeting->SetTextId(City()->Greetings());
    co_await base::Seconds(_speechBubbleDelay);
    _greeting->Owner().Parent()->SetActive(true);
}

void PassportTabCityView::PrepareForHideFlipping() {
    _speechBubble->HideRewardInfo();
    // The greeting is stopped before its bubble is hidden; otherwise its delay could run out
    // afterwards and bring the bubble back on a page that is turning. Leaving the page calls this
    // again, so the steps must bear being repeated.
    _greetingSoon.Stop();
    _greeting->Owner().Parent()->SetActive(false);
    _mascot->Hide();
}

// --- Bubbles and the overlay ---

void PassportTabCityView::ShowCityReward() {
    const auto city = City();
    if (!city) return;
    // The text is set only while the bubble is closed, so an open one keeps its words.
    if (!_speechBubble->IsShown()) _speechBubbleLocalizedText->SetTextId("PASSPORT_CITY_PROGRESS_TEXT");
    _speechBubble->ShowHideRewardButtonPressed(city->CompletionReward(),
                                               _locationRewardSpeechbubbleButton->Owner().Position());
}

void PassportTabCityView::ShowWonderReward(PassportWonderItem& item) {
    const auto city = City();
    if (!city) return;
    // With a target of 30 and 22 levels passed, 8 are missing. At 35 passed the difference is held
    // at 0, and the text for a wonder that is ready is chosen.
    const int64_t missing = std::max(item.Shown().TargetStars - city->BronzeLevelsPassedNumber(), 0);
    if (!_speechBubble->IsShown()) {
        missing > 0 ? _speechBubbleLocalizedText->SetTextId("WONDER_PROGRESS_BAR_REMAINING", {missing})
                    : _speechBubbleLocalizedText->SetTextId("PASSPORT_WONDER_READY");
    }
    _speechBubble->ShowHideRewardButtonPressed(item.Shown().Reward, item.Owner().Position());
}

base::Async<> PassportTabCityView::ShowWonderRewardLater(base::Ref<PassportWonderItem> item) {
    co_await base::Seconds(_autoShowSpeechBubbleDelay);
    // During the delay the item may have gone, the player may have opened a bubble himself, or a
    // restoration may have locked the page. In each case the bubble is not forced on him.
    if (item && !_speechBubble->IsShown() && !_inputLocker->Active()) ShowWonderReward(*item);
}

void PassportTabCityView::SelectWonder(PassportWonderItem& item) {
    if (!_context->Resolve<ILockManager>()->IsConfiguredAndOpen("zereruvorevmeta", LockItemType::Other)) return;
    // Kept for the discover button, which lies on the overlay and has no item of its own.
    _currentlySelectedWonderItem = &item;
    _overlayButton->Owner().SetActive(true);
    _wonderItemHighlight->SetPosition(item.Owner().Position());
}

// --- Restoring ---

void PassportTabCityView::OnRestoreClicked() {
    _speechBubble->HideRewardInfo();
    LogInteraction("tap_on_hud", "passport", "restore_button");
    const std::string uid = _controller->WonderToRestore();
    const auto item = std::ranges::find(_wonderItems, uid, [](const auto& each) { return each->Shown().Uid; });
    // Nothing starts if the controller's answer matches no item here, as when the city is locked
    // or has nothing left to restore.
    if (item == _wonderItems.end()) return;
    // A wonder that cannot be restored yet skips the flight of stars, so that none seem to be
    // spent, and goes straight to the controller.
    if (!(*item)->Shown().CanBeRestored()) return _controller->StartCrossScreenRestorationFlow(uid);
    Start(Restore((*item)->Shown(), *item));
}

// The wonder is copied, since its uid is needed after the wait, when the item may no longer exist.
base::Async<> PassportTabCityView::Restore(Wonder wonder, base::Ref<PassportWonderItem> item) {
    _inputLocker->SetActive(true);
    DoFlySettings stars{.icon = engine::Asset<engine::Sprite>("star"),
                        .fromPos = DoFlyAnimator::PlaceOf(_starsNumber->Owner()),
                        .toPos = DoFlyAnimator::PlaceOf(item->Owner()),
                        .stepsCount = wonder.StarsPrice,
                        .startDelay = _restoreAnimationDelay};
    stars.onStartCallback = [] { AudioProxy::PlaySound("QuestHud_Fly"); };
    // The stars may land after the item has gone; the sound still plays, but the item is tested
    // before it is animated.
    stars.onTargetReachedCallback = [item](int) {
        AudioProxy::PlaySound("QuestHud_Settle");
        if (item) engine::Tween::Play(item->Owner(), "land");
    };
    DoFlyAnimator::Instance().Launch(stars);

    const auto city = City();
    // Only the label counts down here. With 12 stars held and a price of 5 it runs from 12 to 7,
    // starting after 0.2 + 0.5 = 0.7 seconds and ending at 1.4, well within the 2.5 seconds of the
    // wait below.
    const float held = city ? float(_context->Resolve<WondersManager>()->GetStarsNumberOnLocation(*city)) : 0;
    const auto count = [this](float left) { _starsNumber->text = std::to_string(std::lrint(left)); };
    engine::Tween::Value(this, held, held - float(wonder.StarsPrice), _balanceUpdateAnimationLength, count)
        .SetDelay(_restoreAnimationDelay + _delayBeforeBalanceUpdateAnimation);

    co_await base::Seconds(_restoreAnimationLength);
    _inputLocker->SetActive(false);
    // The restoration itself is asked for only now, after the animation, because it closes the
    // booklet and with it this page.
    _controller->StartCrossScreenRestorationFlow(wonder.Uid);
}

}  // namespace Zelk
