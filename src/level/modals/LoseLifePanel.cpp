/*
 * Asks for a confirmation before a level is left and shows the cost. Ask prepares the heart, the
 * message and the height of the panel. Staying only hides it, while Confirm first breaks the heart
 * if a life is lost, then hides the panel and raises Left. _losesLife and _isLeaving carry the
 * state between these steps, and Ask sets both anew.
 */
#include "level/modals/LoseLifePanel.h"

#include "engine/motion/Tween.h"
#include "level/modals/Offers.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Ease;
using engine::Tween;

DESCRIBE(LoseLifePanel, BASE(ModalsViewPresenter), FIELD(_panel), FIELD(_whole), FIELD(_leftHalf), FIELD(_rightHalf),
         FIELD(_shards), FIELD(_infinite), FIELD(_losses), FIELD(_message), FIELD(_livesCount), FIELD(_stay),
         FIELD(_okayButton), FIELD(_infLivesTimer), FIELD(_lossTemplate), FIELD(_height), FIELD(_heightWithLosses));

void LoseLifePanel::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _stay->Clicked.Add(this, [this] { OnCloseButton(); });
    _okayButton->Clicked.Add(this, [this] { Start(Confirm()); });
    _infLivesTimer->TimerExpired.Add(this, [this] { _infLivesTimer->Owner().SetActive(false); });
}

void LoseLifePanel::OnCloseButton() {
    // Once leaving is confirmed it cannot be called off: Left will follow, so closing is ignored
    // while the heart breaks.
    if (!_isLeaving) Hide();
}

// What would be too small to read in one row stands in two: tells how much room the second one takes.
static float ShowInRows(const RewardItem& look, engine::SceneObject& row,
                        const std::vector<ItemListPanelViewData>& items) {
    constexpr ptrdiff_t mostInARow = 5;
    // The first row gets the larger half: 5 items stay in one row, 7 are split into 4 and 3.
    const ptrdiff_t count = std::ssize(items), first = count > mostInARow ? (count + 1) / 2 : count;
    engine::SceneObject& second = *row.Parent()->Find("More");
    look.Fill(row, {items.begin(), items.begin() + first});
    look.Fill(second, {items.begin() + first, items.end()});
    second.SetActive(first < count);
    return first < count ? second.Rect()->Size().y : 0;
}

void LoseLifePanel::Ask(const Cost& cost) {
    _losesLife = cost.losesLife;
    _isLeaving = false;
    Show();
    AudioProxy::PlaySound(_losesLife ? "LevelFailPopupAppearing" : "GenericPopupAppearing");
    const char* withoutLife = cost.isUnplayed ? "LEVEL_LEAVE_UNPLAYED" : "LEVEL_LEAVE_INFINITE";
    _message->text = Localization->getLocalizedText(_losesLife ? "LEVEL_LEAVE_LIFE" : withoutLife);
    ShowHeart();
    // Has to follow ShowHeart, which switches the endless sign on whenever no life is lost. Before
    // the first move just the whole heart is left.
    if (cost.isUnplayed) _infinite->SetActive(false);

    _losses->Parent()->SetActive(!cost.losses.empty());
    // A second row adds its own height: with 1220 and a row of 150 the panel becomes 1370 high.
    const float height = _heightWithLosses + ShowInRows(*_lossTemplate, *_losses, PicturesOf(cost.losses));
    _panel->Rect()->SetSizeDelta({_panel->Rect()->SizeDelta().x, cost.losses.empty() ? _height : height});
}

// An attempt that began with endless lives costs no heart, even if they have run out since.
void LoseLifePanel::ShowHeart() {
    _whole->SetActive(true);
    _shards->SetActive(false);
    // The halves may still be moving from an earlier question.
    for (const auto& half : {_leftHalf, _rightHalf}) {
        Tween::KillAll(*half);
        half->SetActive(false);
    }
    _livesCount->text = "-1";
    _livesCount->Owner().SetActive(_losesLife);
    _infinite->SetActive(!_losesLife);
    // The clock runs only while endless lives last; if they have run out, the sign stands without
    // it.
    const int64_t endless = _losesLife ? 0 : _lives->TimeTillInfiniteLivesEnd();
    _infLivesTimer->Owner().SetActive(endless > 0);
    if (endless > 0) _infLivesTimer->SetupTime(endless);
}

base::Async<> LoseLifePanel::Confirm() {
    // A second tap ends here, since the flag stays set until the next Ask.
    if (std::exchange(_isLeaving, true)) co_return;
    if (_losesLife) co_await BreakHeart();
    Hide();
    Left();
}

base::Async<> LoseLifePanel::BreakHeart() {
    Tween::PunchAngles(*_whole, {0, 0, 9}, 0.3f);
    co_await base::Seconds(0.3);
    AudioProxy::PlaySound("LifeLost");
    _whole->SetActive(false);
    _shards->SetActive(true);
    for (const auto& [half, side] : {std::pair(_leftHalf, -1.0f), std::pair(_rightHalf, 1.0f)}) {
        half->SetActive(true);
        // The last break left the halves apart and tilted, so place and angle go back to zero
        // before they fall again.
        half->Rect()->SetAnchoredPosition({});
        Tween::Rotate(*half, 0, 0).Kill(true);
        Tween::MoveAnchored(*half, {side * 46, -26}, 0.6f).SetEase(Ease::OutBounce);
        Tween::Rotate(*half, -side * 16, 0.5f).SetEase(Ease::OutBack);
    }
    // This wait and the last one make 1.1 s, which lets the 0.6 s fall finish before Confirm hides
    // the panel.
    co_await base::Seconds(0.2);
    _livesCount->text = std::to_string(_lives->NumberOfLives());  // this one went with the first move
    Tween::PunchScale(_livesCount->Owner(), {0.4f, 0.4f, 0}, 0.3f, 4, 0.5f);
    co_await base::Seconds(0.9);
}

}  // namespace Zelk
