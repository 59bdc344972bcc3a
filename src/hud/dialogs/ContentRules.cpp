#include "config/rules/TablesCheck.h"
#include "config/tables/Dialogs.h"
#include "config/tables/Levels.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "config/tables/Quests.h"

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

// Only a warning: code and events may play a dialog as well.
static void CheckDialogsAreUsed(TablesCheck& check) {
    std::set<std::string> used;
    for (const auto& [uid, story] : check.Tables().Get<LevelNarrativeConfig>()) used.insert(story->Dialog);
    for (const auto& [uid, place] : check.Tables().Get<LocationConfig>()) {
        used.insert({uid + "_location_finished", "intro_city_dialog_" + uid});
    }
    for (const auto& [uid, quest] : check.Tables().Get<QuestConfig>()) {
        for (const auto& objective : quest->ObjectivesFb) {
            for (const auto& action : objective.Actions) {
                const std::string* dialog = action.ActionParams.Find("dialogUid");
                if (dialog && action.ActionName == "ShowDialog") used.insert(*dialog);
            }
        }
    }
    check.Each<NarrativeDialogConfig>([&](const NarrativeDialogConfig& dialog, RowCheck& row) {
        if (!used.contains(dialog.Uid)) row.Warn("", "no level, location or quest plays the dialog " + dialog.Uid);
    });
}
CONTENT_RULE(CheckDialogsAreUsed);

}  // namespace Zelk
