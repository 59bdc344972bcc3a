/*
 * A sample page that fills the editor's popups, table and cell overlay with made-up data. On start
 * it builds a small context holding just a message dispatcher, initializes the popups with it and
 * then shows them. Choosing a level in the list opens the exception popup with that name, so one
 * tap exercises both.
 */
#include "core/context/IncrementalContext.h"
#include "core/messages/MessageDispatcher.h"
#include "debug/editor/EditorPopups.h"
#include "debug/editor/TableLayout.h"
#include "match3/rules/CardinalDirections.h"

#include <fmt/format.h>

namespace Zelk {

// What tools draw over a cell: the walls that players do not see, which spawner it has, and where it is.
class DebugCellOverlay : public engine::Component {
public:
    DESCRIBED;

    void UpdateWalls(CardinalDirections directions) {
        // The order must match that of _walls, as the index links the two. For N | W, entries 0
        // and 3 are switched on and 1 and 2 off. With fewer than four walls, at() throws.
        constexpr CardinalDirections sides[] = {CardinalDirections::N, CardinalDirections::E, CardinalDirections::S,
                                                CardinalDirections::W};
        for (size_t i = 0; i < std::size(sides); i++) _walls.at(i)->SetActive(HasAny(directions, sides[i]));
    }
    void SetSpawnerView(int spawnerIndex) { _spawner->text = fmt::to_string(spawnerIndex); }
    void SetCoords(Coords cell) { _coords->text = cell.ToString(); }

private:
    std::vector<base::Ref<engine::SceneObject>> _walls;  // N, E, S, W
    base::Ref<engine::Label> _spawner, _coords;
};
DESCRIBE(DebugCellOverlay, BASE(engine::Component), FIELD(_walls), FIELD(_spawner), FIELD(_coords));

// "debug/editor/Sheet": all of them side by side, and alive.
class EditorSheet : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnStart() override {
        // The dispatcher has to be registered before the popups are initialized, because the
        // progress popup resolves it there.
        _context.AddServiceToRegister<MessageDispatcher>(std::make_shared<MessageDispatcher>());
        _context.RegisterContext();
        _exception->InitializeByContext(_context);
        _selection->InitializeByContext(_context);
        // This hides the progress popup, so its bars can be shown only afterwards.
        _progress->InitializeByContext(_context);

        _cell->UpdateWalls(CardinalDirections::N | CardinalDirections::W);
        _cell->SetSpawnerView(2);
        _cell->SetCoords({3, 4});
        // The second row leaves out "Count" on purpose of show: an input of that name then reads
        // "Count not found".
        _table->SetData({{{"Goal", "Ice"}, {"Count", "12"}}, {{"Goal", "Bush"}}});
        _progress->SetProcessTitle("Playing the levels");
        _progress->ShowFirstBar("level12", 0.15f);
        // The bar takes a fraction, here 40 / 100 = 0.4.
        _progress->ShowSecondBar("Pass 40 of 100", 0.4f);
        // The callback runs after the list has closed itself.
        _selection->ShowLevelSelection({"level11", "level12", "level13"},
                                       [this](const std::string& level) { _exception->Show(level + " was chosen"); });
    }

private:
    IncrementalContext _context;
    base::Ref<M3EditorExceptionPopup> _exception;
    base::Ref<M3EditorLevelSelectionPopup> _selection;
    base::Ref<M3EditorProgressPopup> _progress;
    base::Ref<TableLayout> _table;
    base::Ref<DebugCellOverlay> _cell;
};
DESCRIBE(EditorSheet, BASE(engine::Component), FIELD(_exception), FIELD(_selection), FIELD(_progress), FIELD(_table),
         FIELD(_cell));

}  // namespace Zelk
