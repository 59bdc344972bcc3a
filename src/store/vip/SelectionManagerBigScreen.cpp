/*
 * Lets the player choose a value on each axis of a product, through a single list that unfolds
 * over the tapped button. A tap starts a coroutine held in _motion, and until that is done further
 * taps are dropped, so two motions never drive the shared rows at once. A pick changes the axis,
 * the buttons and the listeners' view of the variant immediately, and only then does the list move
 * on. _currentAxis has a value just while the list counts as open. Tweens and waits both run in
 * real time, so their lengths can be matched.
 */
#include "store/vip/SelectionManagerBigScreen.h"

#include "engine/motion/Tween.h"
#include "engine/ui/RectTransform.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The button of one axis.
class AlternateVariantsDropdown : public engine::Component {
public:
    DESCRIBED;
    base::Ref<engine::Button> Button;
    base::Ref<LocalizedText> OptionText, OptionNameText;
};
DESCRIBE(AlternateVariantsDropdown, BASE(engine::Component), FIELD(Button), FIELD(OptionText), FIELD(OptionNameText));

// One value in the list. It unfolds and folds up.
class SelectorOptionBigScreen : public engine::Component {
public:
    DESCRIBED;
    base::Ref<engine::Button> Button;

    void Unfold(const std::string& textId, bool isChosen, float seconds, float delay) {
        Owner().SetActive(true);
        _optionNameText->SetTextId(textId);
        SetChosen(isChosen);
        // A tween left from an earlier fold-up would otherwise pull the row shut again.
        engine::Tween::KillAll(Owner());
        Owner().SetLocalScale({1, 0, 1});
        ScaleTo({1, 1, 1}, seconds, delay);
    }
    void SetChosen(bool isChosen) { _mark->SetActive(isChosen); }
    void Swell(float seconds) { ScaleTo({1.06f, 1.2f, 1}, seconds, 0); }
    void FoldUp(float seconds, float delay) { ScaleTo({1, 0, 1}, seconds, delay); }

private:
    void ScaleTo(engine::Vec3 scale, float seconds, float delay) {
        engine::Tween::Scale(Owner(), scale, seconds).SetEase(engine::Ease::OutCubic).SetDelay(delay).SetRealTime();
    }

    base::Ref<LocalizedText> _optionNameText;
    base::Ref<engine::SceneObject> _mark;
};
DESCRIBE(SelectorOptionBigScreen, BASE(engine::Component), FIELD(Button), FIELD(_optionNameText), FIELD(_mark));

DESCRIBE(SelectionManagerBigScreen, BASE(engine::Component), FIELD(_selectors), FIELD(_rows), FIELD(_list));

void SelectionManagerBigScreen::OnCreate() {
    for (size_t i = 0; i < _selectors.size(); i++)
        _selectors[i]->Button->Clicked.Add(this, [this, i] { OnSelector(i); });
    for (size_t i = 0; i < _rows.size(); i++) _rows[i]->Button->Clicked.Add(this, [this, i] { OnRow(i); });
    _list->GetComponent<engine::Button>()->Clicked.Add(this,
                                                       &SelectionManagerBigScreen::HideSelection);  // the back key
}

void SelectionManagerBigScreen::Init(const std::vector<PBConfig::ProductOptions>& axes) {
    // Must come before the axes are replaced: a running motion indexes into the old ones.
    CloseAtOnce();
    _axes.clear();
    for (PBConfig::ProductOptions axis : axes) {
        // This can only shorten the list. An axis without values is skipped below, so the selected
        // index 0 is valid for each axis that is kept.
        axis.Options.resize(std::min(axis.Options.size(), _rows.size()));
        if (!axis.Options.empty() && _axes.size() < _selectors.size()) _axes.push_back({std::move(axis)});
    }
    ShowSelectors();
}

ProductVariant SelectionManagerBigScreen::GetVariant() const {
    ProductVariant variant;
    for (const Axis& axis : _axes) variant.emplace_back(axis.options.Name, axis.options.Options[axis.selected]);
    return variant;
}

void SelectionManagerBigScreen::ShowSelectors() {
    const ProductVariant variant = GetVariant();
    // Buttons beyond the last axis are hidden.
    for (size_t i = 0; i < _selectors.size(); i++) {
        _selectors[i]->Owner().SetActive(i < variant.size());
        if (i >= variant.size()) continue;
        _selectors[i]->OptionNameText->SetTextId(variant[i].first);
        _selectors[i]->OptionText->SetTextId(variant[i].second);
    }
}

// --- Taps ---

void SelectionManagerBigScreen::OnSelector(size_t axis) {
    // A tap on the open axis closes the list. A tap on another one lays the list out anew over
    // that button, without folding it up first.
    if (_motion.IsDone()) _motion = _currentAxis == axis ? Close() : Entry(axis);
}

void SelectionManagerBigScreen::OnRow(size_t row) {
    // The second test guards the dereference of _currentAxis below.
    if (!_motion.IsDone() || !IsOpen()) return;
    _axes[*_currentAxis].selected = row;
    ShowSelectors();
    // Raised after the choice is stored, so that a listener who calls GetVariant gets the new
    // value.
    VariantChanged();
    for (size_t i = 0; i < _rows.size(); i++) _rows[i]->SetChosen(i == row);
    _motion = ExitToNext();
}

void SelectionManagerBigScreen::HideSelection() {
    if (_motion.IsDone() && IsOpen()) _motion = Close();
}

// --- The list's motions ---

engine::Vec2 SelectionManagerBigScreen::PlaceOver(size_t axis) const {
    const engine::Vec3 place = _selectors[axis]->Owner().LocalPosition();
    // Only x follows the button. The list keeps its own height and so slides sideways.
    return {place.x, _list->Rect()->AnchoredPosition().y};
}

// The chosen value comes first, the others one after the other. The last one stands next to the button.
base::Async<> SelectionManagerBigScreen::Entry(size_t axis) {
    _currentAxis = axis;
    _list->SetActive(true);
    _list->Rect()->SetAnchoredPosition(PlaceOver(axis));
    const std::vector<std::string>& values = _axes[axis].options.Options;
    float delay = 0;
    for (size_t i = 0; i < _rows.size(); i++) {
        if (i >= values.size()) {
            _rows[i]->Owner().SetActive(false);
            continue;
        }
        engine::RectTransform& rect = *_rows[i]->Owner().Rect();
        // Rows are stacked from the top down: three values with rows 40 high stand at 100, 60 and
        // 20.
        rect.SetAnchoredPosition({0, (float(values.size() - i) - 0.5f) * rect.Size().y});
        if (i == _axes[axis].selected) {
            _rows[i]->Unfold(values[i], true, 0.1f, 0);
        } else {
            _rows[i]->Unfold(values[i], false, 0.2f, delay);
            delay += 0.05f;
        }
    }
    // Ends with the last row's tween. With four values the three unchosen ones start at 0, 0.05
    // and 0.1 and take 0.2 seconds, so all is done at 0.3, which is 0.15 + 0.15.
    co_await base::RealSeconds(delay + 0.15f);
}

// The chosen value goes last. Tells when that begins.
float SelectionManagerBigScreen::Exit(float selectedRowsTime) {
    const Axis& axis = _axes[*_currentAxis];
    float delay = 0;
    for (size_t i = 0; i < axis.options.Options.size(); i++) {
        if (i == axis.selected) continue;
        _rows[i]->FoldUp(0.15f, delay);
        delay += 0.03f;
    }
    // With four values the others start at 0, 0.03 and 0.06, and the last of them is folded at
    // 0.21. The chosen one starts at 0.24.
    _rows[axis.selected]->FoldUp(selectedRowsTime, delay + 0.15f);
    return delay + 0.15f;
}

base::Async<> SelectionManagerBigScreen::ExitToNext() {
    constexpr float moveLength = 0.4f;
    const size_t next = *_currentAxis + 1;
    // The swelling takes 0.1 seconds and the fold-up of this row starts after 0.15 at the
    // earliest, so the two tweens do not overlap.
    _rows[_axes[*_currentAxis].selected]->Swell(0.1f);
    // The chosen row folds in 0.28 seconds, within the 0.4 of the slide that starts with it, so
    // the list arrives empty.
    const float delay = Exit(moveLength * 0.7f);
    if (next < _axes.size()) {
        engine::Tween slide = engine::Tween::MoveAnchored(*_list, PlaceOver(next), moveLength);
        slide.SetEase(engine::Ease::OutCubic).SetDelay(delay).SetRealTime();
    }
    co_await base::RealSeconds(delay + moveLength);
    // After the last axis there was no slide, and the list is simply hidden.
    if (next == _axes.size()) co_return HideList();
    co_await Entry(next);
}

base::Async<> SelectionManagerBigScreen::Close() {
    constexpr float seconds = 0.15f;
    co_await base::RealSeconds(Exit(seconds) + seconds);
    HideList();
}

void SelectionManagerBigScreen::HideList() {
    // Comes before the test of _list, so that the state is closed even when the list object is
    // gone.
    _currentAxis.reset();
    if (!_list) return;
    // Stops a slide under way, which would otherwise go on moving the list after the next Entry
    // has placed it.
    engine::Tween::KillAll(*_list);
    _list->SetActive(false);
}

void SelectionManagerBigScreen::CloseAtOnce() {
    // The motion has to stop first, or it could go on to open the next axis after the list was
    // hidden.
    _motion.Stop();
    HideList();
}

}  // namespace Zelk
