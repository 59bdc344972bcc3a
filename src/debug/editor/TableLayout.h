#pragma once

#include "base/OrderedMap.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"

namespace Zelk {

// Rows of texts to edit, under the names of their columns.
class TableLayout : public engine::Component {
public:
    DESCRIBED;
    using Row = base::OrderedMap<std::string, std::string>;  // by the columns' names

    void SetData(const std::vector<Row>& rows);
    std::vector<Row> GetData() const;

protected:
    void OnCreate() override;

private:
    engine::SceneObject& AddRow();

    std::vector<std::string> _columnNames, _defaultValues;
    base::Ref<engine::SceneObject> _headerHolder, _headerTextTemplate, _rowsHolder, _rowTemplate, _rowInputTemplate;
    base::Ref<engine::Button> _addButton, _removeButton;
    std::vector<base::Ref<engine::SceneObject>> _rows;
};

}  // namespace Zelk
