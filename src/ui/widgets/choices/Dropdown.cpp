/*
 * Lets the player pick one text out of a list that opens at the head and can be narrowed by
 * typing. Open sizes and places the panel, fills the list through ShowMatches and scrolls to the
 * selection. A click on a row or a submitted search leads to Choose, which closes the list and
 * reports a changed choice. Rows carry the index of their option and not their place in the list,
 * so filtering does not disturb the selection.
 */
#include "ui/widgets/choices/Dropdown.h"

#include "core/text/PlainLetters.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"

namespace Zelk {

// One row of the open list; it reads its text and its mark from the dropdown each time it is given
// a model.
class DropdownRow : public LoopScrollListItem {
public:
    DESCRIBED;
    struct Model {
        base::Ref<Dropdown> dropdown;
        int option;
    };

    void OnInit(int index, const std::any& model) override {
        LoopScrollListItem::OnInit(index, model);
        _model = std::any_cast<Model>(model);
        _text->SetLiteral(_model.dropdown->Options()[size_t(_model.option)]);
        _mark->SetActive(_model.option == _model.dropdown->Selected());
    }

protected:
    void OnCreate() override {
        // Reads the model at the click and not here, so the one handler also serves when the row
        // gets another option.
        GetComponent<engine::Button>()->Clicked.Add(this, [this] { _model.dropdown->Choose(_model.option); });
    }

private:
    base::Ref<engine::Label> _text;
    base::Ref<engine::SceneObject> _mark;
    Model _model;
};
DESCRIBE(DropdownRow, BASE(LoopScrollListItem), FIELD(_text), FIELD(_mark));

DESCRIBE(Dropdown, BASE(engine::Component), FIELD(shownRows), FIELD(_caption), FIELD(_popup), FIELD(_panel),
         FIELD(_outside), FIELD(_search), FIELD(_list), FIELD(_rowTemplate));

void Dropdown::OnCreate() {
    _caption->GetComponentInParent<engine::Button>()->Clicked.Add(this, &Dropdown::Open);
    _outside->Clicked.Add(this, &Dropdown::Close);
    _search->Changed.Add(this, &Dropdown::ShowMatches);
    // Submitting takes the top match, and does nothing if there is none.
    _search->Submitted.Add(this, [this](const std::string&) {
        if (!_list->contentModel.empty())
            Choose(std::any_cast<DropdownRow::Model>(_list->contentModel[0].model).option);
    });
}

void Dropdown::SetOptions(std::vector<std::string> options, int selected) {
    // Open rows hold indexes into the old options, so they have to go before these are replaced.
    Close();
    _options = std::move(options);
    Select(selected);
}

void Dropdown::Select(int index) {
    // With three options 9 becomes 2 and -5 becomes 0. The upper bound is applied last, so that an
    // empty list gives -1.
    _selected = std::min(std::max(index, 0), int(_options.size()) - 1);
    _caption->SetLiteral(_selected < 0 ? "" : _options[size_t(_selected)]);
}

void Dropdown::Open() {
    if (_options.empty()) return;
    _popup->SetActive(true);
    Place();
    _search->SetText("");
    ShowMatches("");
    // Works with the option's index because an empty search matches everything at position 0 and
    // keeps the original order.
    _list->ScrollTo(_selected);
    // Place has just decided whether the field is there. For a short list the focus is taken away
    // from whatever had it.
    _search->Owner().Active() ? _search->Focus() : engine::Keyboard::Focus(nullptr);
    _panel->Owner().SetLocalScale({1, 0.7f, 1});
    engine::Tween::Scale(_panel->Owner(), 1, 0.18f).SetEase(engine::Ease::OutCubic).SetRealTime();
}

void Dropdown::Close() {
    if (!IsOpen()) return;
    _list->Clear();
    _popup->SetActive(false);
}

void Dropdown::Place() {
    const bool isLong = int(_options.size()) > shownRows;
    const float searchHeight = isLong ? _search->Owner().Rect()->Size().y + _list->padding : 0;
    // Ten options with 6 shown rows make a panel of 5.5 rows plus the search field; four options
    // make exactly 4 rows.
    const float rows =
        isLong ? float(shownRows) - 0.5f : float(_options.size());  // half a row tells that there are more
    const float height = rows * _rowTemplate->listItemSize() + 2 * _list->padding + searchHeight;
    _search->Owner().SetActive(isLong);
    _list->Owner().Rect()->SetInset({0, 0, 0, searchHeight});

    const engine::Rect head = engine::Canvas::ScreenRect(*Owner().Rect());
    // If there is less room below the head than the panel is high, say 200 for 300, the side is 1
    // and the pivot 0: the panel stands on the upper edge and grows upwards. Otherwise it hangs
    // from the lower edge.
    const float side = head.y >= height ? 0 : 1;  // of the head, at which the panel stands
    _panel->SetAnchors({{0, side}, {1, side}});
    _panel->SetPivot({0.5f, 1 - side});
    _panel->SetAnchoredPosition({});
    _panel->SetSizeDelta({0, height});
}

void Dropdown::ShowMatches(const std::string& typed) {
    _list->Clear();
    const std::string wanted = ToPlainLetters(typed);
    // Those that begin so come first.
    for (const bool atStart : {true, false}) {
        for (size_t i = 0; i < _options.size(); i++) {
            const size_t found = ToPlainLetters(_options[i]).find(wanted);
            // Each match belongs to just one of the two passes, so none is listed twice. For "an",
            // "anchor" comes before "banana" even if it stands later in the options.
            if (found == std::string::npos || (found == 0) != atStart) continue;
            _list->contentModel.push_back({DropdownRow::Model{this, int(i)}, _rowTemplate});
        }
    }
    _list->RefreshVisibleLayout();
}

void Dropdown::Choose(int index) {
    Close();
    if (index == _selected) return;
    // Before the event, so that a listener asking Selected already gets the new choice.
    Select(index);
    Chosen.Guarded(index);
}

}  // namespace Zelk
