/*
 * Builds an editable table from templates: a header per column, and rows of inputs named after
 * their columns. Those names tie the parts together, as SetData looks up texts by them and GetData
 * uses them as keys. _rows holds the rows in the order they were added, and both the buttons and
 * SetData change it.
 */
#include "debug/editor/TableLayout.h"

namespace Zelk {

DESCRIBE(TableLayout, BASE(engine::Component), FIELD(_columnNames), FIELD(_defaultValues), FIELD(_headerHolder),
         FIELD(_headerTextTemplate), FIELD(_rowsHolder), FIELD(_rowTemplate), FIELD(_rowInputTemplate),
         FIELD(_addButton), FIELD(_removeButton));

void TableLayout::OnCreate() {
    for (const std::string& column : _columnNames) {
        engine::SceneObject& header = _headerTextTemplate->Clone(_headerHolder.Get());
        header.GetComponent<engine::Label>()->SetLiteral(column);
        header.SetActive(true);
    }
    _addButton->Clicked.Add(this, [this] {
        const auto inputs = AddRow().GetComponentsInChildren<engine::TextInput>();
        // Defaults go by position, not by name. With three columns and two defaults, the third
        // input keeps the template's text.
        for (size_t i = 0; i < std::min(inputs.size(), _defaultValues.size()); i++) {
            inputs[i]->SetText(_defaultValues[i]);
        }
    });
    _removeButton->Clicked.Add(this, [this] {
        // Rows leave from the end, and on an empty table the button does nothing.
        if (_rows.empty()) return;
        _rows.back()->Destroy();
        _rows.pop_back();
    });
}

engine::SceneObject& TableLayout::AddRow() {
    engine::SceneObject& row = _rowTemplate->Clone(_rowsHolder.Get());
    row.SetActive(true);
    for (const std::string& column : _columnNames) {
        engine::SceneObject& input = _rowInputTemplate->Clone(&row);
        // The name is the key by which SetData and GetData find the column again.
        input.SetName(column);
        input.SetActive(true);
    }
    _rows.emplace_back(&row);
    return row;
}

void TableLayout::SetData(const std::vector<Row>& rows) {
    // Replaces the whole table; the old rows are out of the list before new ones are added.
    for (const auto& row : std::exchange(_rows, {})) row->Destroy();
    for (const Row& data : rows) {
        for (auto* input : AddRow().GetComponentsInChildren<engine::TextInput>()) {
            const std::string* text = data.Find(input->Name());
            input->SetText(text ? *text : input->Name() + " not found");
        }
    }
}

std::vector<TableLayout::Row> TableLayout::GetData() const {
    std::vector<Row> data;
    for (const auto& row : _rows) {
        Row& texts = data.emplace_back();
        // Inputs of the same name in a row would share a key, the later one winning, so column
        // names must differ.
        for (auto* input : row->GetComponentsInChildren<engine::TextInput>()) texts[input->Name()] = input->Text();
    }
    return data;
}

}  // namespace Zelk
