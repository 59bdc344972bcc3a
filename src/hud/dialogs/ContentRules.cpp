#include "config/rules/TablesCheck.h"
#include "config/tables/Dialogs.h"
#include "config/tables/Levels.h"
#include "config/tables/Match3.h"

namespace Zelk {

static void CheckDialogs(TablesCheck& check) {
    check.Refers<NarrativeDialogConfig>(
        {{"Dialog.CharacterPrefab", Named::View}, {"Dialog.NameTag", Named::Text}, {"Dialog.Text", Named::Text}});
    check.Each<NarrativeDialogConfig>([](const NarrativeDialogConfig& dialog, RowCheck& row) {
        row.Need(!dialog.Dialog.empty(), "Dialog", "needs a phrase");
    });
    check.Refers<LevelNarrativeConfig>(
        {{"Dialog", Named::RowOf<NarrativeDialogConfig>}, {"LevelUid", Named::RowOf<ProgressionLevelConfig>}});
    check.Each<LevelNarrativeConfig>([](const LevelNarrativeConfig& story, RowCheck& row) {
        row.NeedOneOf(story.Case, "Case", {"Info", "VipEnd", "LevelStartMatch3", "LevelFinishedCityMap"});
        row.NeedUnique(story.LevelUid + " " + story.Case, "Case");  // only the first would ever be told
    });
}
CONTENT_RULE(CheckDialogs);

}  // namespace Zelk
