/*
 * Lets the player choose a booster and then tap the cell on which it is played. Choosing locks the
 * input of the game and shows a help text; a tap on a settled cell hands both to Use, which waits
 * for the turn and pays only if it was played. InitButtonsForLevel sets the boosters of a level,
 * and Refresh draws their buttons from the current inventory.
 */
#include "level/BoostButtonsController.h"

#include "config/tables/Boosters.h"
#include "engine/scene/Template.h"
#include "level/LevelMessages.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(BoostButtonsController, BASE(ContextedUiBehaviour), FIELD(_game), FIELD(_board), FIELD(_buttons), FIELD(_help),
         FIELD(_helpText), FIELD(_buttonTemplate));

void BoostButtonsController::OnCreate() {
    ContextedUiBehaviour::OnCreate();
    _board->Tapped.Add(this, &BoostButtonsController::OnCell);
    _game->ResultPredicted.Add(this, [this](LevelOutcome) { Unselect(); });
}

void BoostButtonsController::InitWithContextInternal(IContext& context) {
    _config = context.Resolve<IConfig>();
    _playerManager = context.Resolve<IPlayerManager>();
    _boosterManager = context.Resolve<IBoosterManager>();
    _localization = context.Resolve<ILocalizationManager>();
    _messages = context.Resolve<MessageDispatcher>();
    _texts = context.Resolve<IFloatingTextManager>();
}

void BoostButtonsController::InitButtonsForLevel(const Level& level) {
    LazyInit();
    _levelUid = level.LevelUid();
    _uids = LevelConfigExtension::TrueEligibleBoosts(*level.Config);
    if (_uids.size() > MaxButtons) {
        base::LogError("Can not use more then 4 boosts, {} is skipped", _uids[MaxButtons]);
        _uids.resize(MaxButtons);
    }
    _selected.clear();
    _help->SetActive(false);
    _buttons->DestroyChildren();
    // This goes together with DestroyChildren, since the list refers to those same buttons.
    // Refresh then clones new ones.
    _all.clear();
    Refresh();
}

void BoostButtonsController::Refresh() {
    auto boosters = LookUpBoosters(_uids, *_config, _playerManager->Player()->Inventory(), *_boosterManager);
    // Only missing buttons are cloned, so a further call uses the old ones again and each button
    // gets its click handler once.
    while (_all.size() < boosters.size()) {
        _all.emplace_back(&engine::Clone(*_buttonTemplate, _buttons.Get()));
        _all.back()->Clicked.Add(this, &BoostButtonsController::OnButton);
    }
    for (size_t i = 0; i < boosters.size(); i++) {
        boosters[i].IsChosen = boosters[i].Uid == _selected;
        _all[i]->Show(boosters[i]);
    }
}

void BoostButtonsController::Unselect() {
    // The exchange drops the choice and tells whether there was one. Without a choice the input
    // lock must stay as it is, for it was not set here.
    if (std::exchange(_selected, "").empty()) return;
    _help->SetActive(false);
    // After the end the lock belongs to the game, which sets it before it announces the result.
    if (!_game->GameEnded()) _game->LockInput(false);
    Refresh();
}

void BoostButtonsController::OnButton(const BoosterViewData& booster) {
    // A copy, so the uid does not depend on the button's data while Refresh shows the buttons
    // anew.
    const std::string uid = booster.Uid;
    if (_game->GameEnded() || booster.ItsState == BoosterViewData::State::Locked) return;
    if (_selected == uid) return Unselect();
    if (booster.ItsState == BoosterViewData::State::Empty) {
        AudioProxy::PlaySound("GenericLockedButtonTap");
        _texts->ShowFloatingText(_buttons.Get(), "BOOSTER_NONE_LEFT");
        return;
    }
    AudioProxy::PlaySound("EnablingPowerup");
    _selected = uid;
    _game->LockInput(true);
    _helpText->text = _localization->getLocalizedText(_config->Get<BoosterConfig>(uid)->Description);
    _help->SetActive(true);
    Refresh();
}

void BoostButtonsController::OnCell(Coords cell) {
    if (!_selected.empty() && _game->Player().IsSettled(cell)) Use(_selected, cell);
}

// It is spent once it has done something, and not before.
base::Async<> BoostButtonsController::Use(std::string uid, Coords cell) {
    const auto item = base::Parse<BoosterItem>(_config->Get<BoosterConfig>(uid)->EnumName);
    if (!item) co_return;
    // This empties _selected and lifts the lock before the turn is asked for. The uid was taken by
    // value and outlives both this and the wait.
    Unselect();
    const bool isUsed = co_await _game->UseItem(PlayerInputItemSingleCell(*item, cell));
    if (!isUsed) co_return;
    // Asked only after the turn, so what counts is whether the booster is infinite at the time of
    // paying. A free use of "bomb" is told as "bomb_inf" and leaves the inventory alone.
    const bool isFree = _boosterManager->IsInfiniteBoosterActive(uid);
    if (!isFree) _playerManager->Player()->Inventory().SpendBooster(uid);
    _messages->TriggerEvent(BoosterSpentEvent{isFree ? uid + "_inf" : uid, _levelUid, "level"});
    _playerManager->Save();
    Refresh();
}

}  // namespace Zelk
