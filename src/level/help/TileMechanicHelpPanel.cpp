/*
 * Shows a card that explains a board tile and slides away again. Double taps, long holds and
 * failed swaps lead to TryShow, which finds the text by the tile's kind and hands over to
 * ShowPanel. A touch, the level's end, a booster description or the timer leads to Hide, whose
 * slide ends in HidePanelImmediate. _isShown turns false as soon as the card starts to leave.
 */
#include "level/help/TileMechanicHelpPanel.h"

#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(TileMechanicHelpListSettings::Info, FIELD(NameLocKey), FIELD(DescriptionLocKey), FIELD(TriggerTypes));
DESCRIBE(TileMechanicHelpListSettings, FIELD(Entries));
DESCRIBE(TileMechanicHelpPanel, BASE(engine::Component), FIELD(_card), FIELD(_nameText), FIELD(_descriptionText),
         FIELD(_preview), FIELD(_displayDuration), FIELD(_hiddenHeight));

void TileMechanicHelpPanel::InitializeByContext(IContext& context) {
    _game = context.Resolve<GameController>();
    _board = context.Resolve<GridController>();
    _localization = context.Resolve<ILocalizationManager>();
    _messages = context.Resolve<MessageDispatcher>();
    const auto input = context.Resolve<InputController>();
    input->OnTileDoubleTapEvent.Add(this, [this](Coords cell) { TryShow(cell, HelpTriggerType::DoubleTap); });
    input->OnTileLongHoldEvent.Add(this, [this](Coords cell) { TryShow(cell, HelpTriggerType::LongHold); });
    _game->GetComponent<SwapMachine>()->OnSwapAnimationEnded.Add(
        this, [this](Coords first, Coords second, bool isMove) {
            // Only a swap that did not count as a move asks for help. The second cell gets its
            // turn when the first has nothing to show.
            if (!isMove && !TryShow(first, HelpTriggerType::FailedMatchSwipe))
                TryShow(second, HelpTriggerType::FailedMatchSwipe);
        });
    engine::Touches::TouchStart.Add(this, [this](const engine::Gesture&) { Hide(); });
    _messages->AddListener<LevelEndedEvent>(this, [this](const auto&) { Hide(); });
    _messages->AddListener<BoostDescriptionPanelEvent>(this, [this](const auto& panel) {
        if (panel.isShown) Hide();
    });
    HidePanelImmediate();
}

void TileMechanicHelpPanel::ReleaseByContext(IContext&) {
    // TouchStart is shared by the whole game and would go on calling a panel that is gone.
    engine::Touches::TouchStart.RemoveAll(this);
    if (_messages) _messages->Unsubscribe(this);
}

// The player means what he sees, which may be behind the rules.
bool TileMechanicHelpPanel::TryShow(Coords coords, HelpTriggerType trigger) {
    const Grid& grid = _game->Player().ShownGrid();
    const Cell* cell = grid.GetCell(coords);
    if (!cell || _game->GameEnded()) return false;
    // A long hold skips this check, so help can still be had on tiles that may not be tapped.
    if (trigger != HelpTriggerType::LongHold && !_game->IsTileAllowedToTap(coords))
        return false;  // a lesson forbids it
    const engine::Asset<TileMechanicHelpListSettings> settings("TileMechanicHelp");
    const std::string kind = TilePreview::NameOf(*cell, grid);
    const auto* info = settings->Entries.Find(kind);
    // An entry that lists no triggers answers double taps and long holds only; a failed swipe has
    // to be named in the settings.
    if (!info || std::ranges::count(info->TriggerTypes, trigger) == 0) return false;

    _nameText->text = _localization->getLocalizedText(info->NameLocKey);
    _descriptionText->text = _localization->getLocalizedText(info->DescriptionLocKey);
    ShowPanel();
    _preview->Show(kind, _board->Tiles().Resources);
    return true;
}

void TileMechanicHelpPanel::ShowPanel() {
    // Only an inactive card starts from the hidden height. One still sliding out turns back from
    // where it is, without a jump.
    if (!_card->Active()) _card->Rect()->SetAnchoredPosition({0, _hiddenHeight});
    _card->SetActive(true);
    _isShown = true;
    AudioProxy::PlaySound("GenericPopupAppearing");
    // Stops a slide out that is still running, whose completion would switch the card off again.
    Tween::KillAll(*_card);
    Tween::MoveAnchored(*_card, {}, 0.35f).SetEase(engine::Ease::OutBack, 1);
    // A card shown again gets its full time: with 5 seconds set, a second showing after 3 lasts
    // until 8.
    _timer.Kill();
    _timer = Tween::Wait(_displayDuration).SetOwner(this).OnComplete(this, &TileMechanicHelpPanel::Hide);
}

void TileMechanicHelpPanel::Hide() {
    // Further calls during the slide out return here, so they do not restart it.
    if (!std::exchange(_isShown, false)) return;
    Tween::KillAll(*_card);
    Tween::MoveAnchored(*_card, {0, _hiddenHeight}, 0.2f)
        .SetEase(engine::Ease::InQuad)
        .OnComplete(this, &TileMechanicHelpPanel::HidePanelImmediate);
}

void TileMechanicHelpPanel::HidePanelImmediate() {
    _isShown = false;
    // Hide leaves the timer running. It ends here, or in ShowPanel if the card returns sooner, so
    // an old timer cannot cut a later showing short.
    _timer.Kill();
    Tween::KillAll(*_card);
    _card->SetActive(false);
}

}  // namespace Zelk
