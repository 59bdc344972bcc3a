/*
 * Runs the bar of boosters below the board, from a tap on a button to the spent item. A tap leads
 * to Arm(), Disarm() or Buy(); Arm() puts a handler into _current, and the input that comes of
 * aiming it goes to Use(), which plays it as a turn and then settles the cost. Refresh() works out
 * what the buttons show from the inventory, the hand and the free uses. IsAvailable() reads that
 * shown state back, so a change has to be refreshed before arming.
 */
#include "level/boosters/BoostButtonsController.h"

#include "config/tables/Boosters.h"
#include "core/log/BDebug.h"
#include "engine/scene/Template.h"
#include "hud/tutorial/TutorialElementsHighlighter.h"
#include "level/modals/OutOfMovesBoosterOfferController.h"
#include "player/Player.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using State = BoosterViewData::State;

DESCRIBE(BoostButtonsController, BASE(engine::Component), FIELD(_buttons), FIELD(_boostItemPrefab),
         FIELD(_boostersSpeechBubble));

void BoostButtonsController::InitializeByContext(IContext& context) {
    _game = context.Resolve<GameController>();
    _board = context.Resolve<GridController>();
    _description = context.Resolve<BoostDescriptionPanel>();
    _config = context.Resolve<IConfig>();
    _playerManager = context.Resolve<IPlayerManager>();
    _localization = context.Resolve<ILocalizationManager>();
    _messages = context.Resolve<MessageDispatcher>();
    _services = &context;
    _reporter = context.Resolve<ILevelAnalyticsReporter>();
    // Find() instead of Resolve(), as there may be no tutorial; IsFree() then finds no presents.
    _tutorial = context.Find<ITutorialPlaybackController>();
    _look = BoosterLook(context);

    _messages->AddListener(this, &BoostButtonsController::OnBought);
    _messages->AddListener<InventoryBoosterUpdatedEvent>(this, [this](const auto&) { Refresh(); });
    _messages->AddListener<BoosterInputCancelled>(this, [this](const auto&) { Disarm(); });
    _game->ResultPredicted.Add(this, [this](LevelOutcome) { Disarm(); });
    _game->GoalsReached.Add(this, [this](const GoalsSystem&) { ShowTargets(); });  // the board has come to rest
}

void BoostButtonsController::ReleaseByContext(IContext&) {
    // Comes first, while the services are still in use: emptying the hand sends messages and
    // resets the board's highlights.
    Clear();
    if (_messages) _messages->Unsubscribe(this);
    if (!_game) return;
    _game->ResultPredicted.RemoveAll(this);
    _game->GoalsReached.RemoveAll(this);
}

// --- The bar ---

// As lessons call its button.
static const char* ElementTypeOf(BoosterItem booster) {
    switch (booster) {
    case BoosterItem::Shovel:
        return "Hammer";
    case BoosterItem::Vertical:
        return "Vertical";
    case BoosterItem::Horizontal:
        return "Horizontal";
    default:
        return "";
    }
}

void BoostButtonsController::Clear() {
    // Comes before the lists are emptied, because it redraws the buttons. _hadFree is emptied too,
    // so a present can be had again in the next level.
    Disarm();
    _boosts.clear();
    _hadFree.clear();
    if (_buttons) _buttons->DestroyChildren();
}

void BoostButtonsController::InitButtonsForLevel(const Level& level) {
    Clear();
    _levelUid = level.LevelUid();
    _paletteStage = level.PaletteStage();
    for (const std::string& uid : LevelConfigExtension::TrueEligibleBoosts(*level.Config)) AddButton(uid);
    Refresh();
}

// Each new one stands before the others.
void BoostButtonsController::AddButton(const std::string& uid) {
    // A repeated uid drops out here, before the limit, and so logs no error.
    if (ButtonOf(uid)) return;
    if (_boosts.size() == MaxButtons) {
        return BDebug::LogError(LogCat::Match3, "Can not use more then 4 boosts, {} is skipped", uid);
    }
    const auto row = _config->Get<BoosterConfig>(uid);
    if (!row) return BDebug::LogError(LogCat::Match3, "Boost {} not found in the config", uid);
    auto handler = BoostHandlerBase::MakeHandler(*row);
    if (!handler) return;
    auto& button = engine::Clone(*_boostItemPrefab, _buttons.Get());
    button.Owner().SetName("BoosterItem-" + uid);
    button.Owner().MoveToBack();
    button.Clicked.Add(this, &BoostButtonsController::OnButton);
    button.Owner().AddComponent<TutorialElementsHighlighter>().SetElementType(ElementTypeOf(handler->Type));
    _boosts.push_back({std::move(handler), &button});
}

void BoostButtonsController::Refresh() {
    for (const auto& [handler, button] : _boosts) {
        BoosterViewData booster = _look.Of(handler->Id, false);
        // Free replaces Empty too, so a taught booster can be used with none in stock; a locked
        // one stays locked.
        if (booster.ItsState != State::Locked && IsFree(handler->Id)) booster.ItsState = State::Free;
        booster.IsChosen = handler == _current;
        button->Show(booster);
    }
}

// The first one is a present, as long as its lesson is not passed.
bool BoostButtonsController::IsFree(const std::string& booster) const {
    const bool isTaught = _tutorial && !_tutorial->TutorialLevelUidByBooster(booster).empty();
    return isTaught && std::ranges::count(_hadFree, booster) == 0;
}

BoostButton* BoostButtonsController::ButtonOf(const std::string& booster) const {
    const auto found = std::ranges::find(_boosts, booster, [](const Boost& boost) { return boost.handler->Id; });
    return found == _boosts.end() ? nullptr : found->button.Get();
}

bool BoostButtonsController::IsAvailable(const std::string& booster) const {
    const BoostButton* button = ButtonOf(booster);
    // Goes by what Refresh() last showed, not by the inventory itself. Free, infinite and owned
    // boosters all pass.
    return button && button->Booster().ItsState != State::Locked && button->Booster().ItsState != State::Empty;
}

void BoostButtonsController::Hint(const std::string& booster, float cycleTime, int cyclesCount) {
    if (BoostButton* button = ButtonOf(booster)) button->Hint(cycleTime, cyclesCount);
}

void BoostButtonsController::StopHint() {
    for (const Boost& boost : _boosts) boost.button->StopHint();
}

void BoostButtonsController::OnButton(const BoosterViewData& booster) {
    const std::string uid = booster.Uid;
    // Asked before the input lock, so that a locked booster explains itself even while a turn
    // runs.
    if (booster.ItsState == State::Locked) {
        AudioProxy::PlaySound("GenericLockedButtonTap");
        return _boostersSpeechBubble->Say(_look.LockedText(uid, _levelUid), ButtonOf(uid)->Owner());
    }
    // The hand must not be changed from the bar while Use() waits for its turn.
    if (_game->IsInputLocked() || _isUsing) return;
    if (booster.ItsState == State::Empty) return void(Buy(uid));
    AudioProxy::PlaySound("ShovelStart");
    booster.IsChosen ? Disarm() : Arm(uid);
}

// --- Buying ---

base::Async<> BoostButtonsController::Buy(std::string uid) {
    // The uid is a parameter by value, since the caller's string may be gone by the time the offer
    // is answered.
    Disarm();
    AudioProxy::PlaySound("EnablingPowerup");
    auto offer = OfferBooster(*_services, {uid, _paletteStage, "level_hud"});
    const bool isBought = co_await offer;
    if (isBought) Arm(uid);
}

void BoostButtonsController::OnBought(const BoosterBoughtEvent& bought) {
    if (!ButtonOf(bought.booster)) return;
    // Before Arm(), which would refuse a booster that its button still shows as empty.
    Refresh();
    bought.isEnalbedAutoActivateBoosterMode ? Arm(bought.booster) : Disarm();
}

// --- In hand ---

void BoostButtonsController::Arm(const std::string& uid) {
    Disarm();
    if (_game->IsInputLocked() || !IsAvailable(uid)) return;
    for (const Boost& boost : _boosts) {
        if (boost.handler->Id == uid) _current = boost.handler;
    }
    // A handler is kept for the whole level, so an aim begun earlier, such as the first tap of
    // WindBoostHandler, must be cleared.
    _current->Reset();
    StopHint();
    _boostersSpeechBubble->HideSpeechBubble();
    const auto row = _config->Get<BoosterConfig>(uid);
    _description->Show(row->Thumbnail, _localization->getLocalizedText(row->Name),
                       _localization->getLocalizedText(row->Description));
    _messages->TriggerEvent(BoostDescriptionPanelEvent{true});
    Refresh();
    OnBoostEnabled(*_current);
    ShowTargets();
    _messages->TriggerEvent(BoostEnabledEvent{});
    _messages->TriggerEventNextFrame(BoostButtonPressedEvent{});
}

void BoostButtonsController::Disarm() {
    // Emptied first, so that Refresh() shows nothing as chosen and a listener that calls back in
    // finds nothing to do. With an empty hand the whole call does nothing, so callers need not
    // check.
    const auto handler = std::exchange(_current, nullptr);
    if (!handler || !_board) return;
    _description->Hide();
    _messages->TriggerEvent(BoostDescriptionPanelEvent{false});
    _board->Highlights().Reset();
    _board->Highlights().ResetHighlightCells();
    Refresh();
    OnBoostDisabled(*handler);
    _messages->TriggerEvent(BoostDisabledEvent{});
}

// What it could do nothing to lies in the dark.
void BoostButtonsController::ShowTargets() {
    if (!_current || _current->Type == BoosterItem::Reshuffle) return;
    _board->DimBoard(true);
    _board->Highlights().LeaveOnly(_game->Player().TargetsOf(_current->Type));
}

base::Async<> BoostButtonsController::Use(PlayerInput input) {
    if (!_current || _isUsing) co_return;
    const auto handler = _current;  // the turn may end the level, and so empty the hand
    // Input of type None plays no turn and counts as used at once.
    bool isUsed = input.Type == PlayerInputType::None;
    // Blocks a second Use() and the unlocked buttons until the turn has been played.
    _isUsing = true;
    if (!isUsed) isUsed = co_await _game->UseItem(input);
    _isUsing = false;
    handler->Reset();
    // The turn was refused: nothing is spent, and the booster can be aimed anew if it is still in
    // hand.
    if (!isUsed) co_return;
    if (IsFree(handler->Id)) {
        // A present costs nothing, and this note makes the next one in the level come from the
        // inventory.
        _hadFree.push_back(handler->Id);
    } else {
        _playerManager->Player()->Inventory().SpendBooster(handler->Id);
        _messages->TriggerEvent(BoosterSpentEvent{handler->Id, _levelUid, "level"});
        _messages->TriggerEvent(LevelPlayStateChanged{});
    }
    _reporter->BoostUsed(handler->Id);
    Disarm();
    // Needed on its own: if the predicted result has emptied the hand already, Disarm() returns
    // early and the button would go on showing the free use.
    Refresh();
}

}  // namespace Zelk
