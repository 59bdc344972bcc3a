/*
 * Checks the dialog tables by two rules. CheckDialogs looks at single rows: their references,
 * their phrases, and the pairing of level and case. CheckDialogsAreUsed collects the uids that
 * other tables play and compares the dialogs with them; what is left over is grouped by place and
 * reported as one warning for each place.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Dialogs.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "config/tables/Quests.h"

#include <fmt/format.h>

#include <cctype>
#include <map>
#include <set>

namespace Zelk {

static void CheckDialogs(TablesCheck& check) {
    check.Refers<NarrativeDialogConfig>(
        {{"Dialog.CharacterPrefab", Named::View}, {"Dialog.NameTag", Named::Text}, {"Dialog.Text", Named::Text}});
    check.Each<NarrativeDialogConfig>([](const NarrativeDialogConfig& dialog, RowCheck& row) {
        row.Need(!dialog.Dialog.empty(), "Dialog", "needs a phrase");
        row.NeedSet({"Dialog.CharacterPrefab"});
    });
    check.Refers<LevelNarrativeConfig>(
        {{"Dialog", Named::RowOf<NarrativeDialogConfig>}, {"LevelUid", Named::RowOf<ProgressionLevelConfig>}});
    check.Each<LevelNarrativeConfig>([](const LevelNarrativeConfig& story, RowCheck& row) {
        row.NeedOneOf(story.Case, "Case", {"Info", "VipEnd", "LevelStartMatch3", "LevelFinishedCityMap"});
        // A level may have one "Info" and one "VipEnd", but a second "Info" for the same level is
        // reported.
        row.NeedUnique(story.LevelUid + " " + story.Case, "Case");  // only the first would ever be told
    });
}
CONTENT_RULE(CheckDialogs);

// What levels, quests and events play; a city also has one when it is entered, and when it is finished.
static std::set<std::string> FindPlayedDialogs(const IConfig& tables) {
    std::set<std::string> played;
    for (const auto& [uid, story] : tables.Get<LevelNarrativeConfig>()) played.insert(story->Dialog);
    // For a place "rome" these are "rome_location_finished" and "intro_city_dialog_rome". Names
    // without a dialog do not matter here, as the set is only asked whether it contains an
    // existing dialog's uid.
    for (const auto& [uid, place] : tables.Get<LocationConfig>())
        played.insert({uid + "_location_finished", "intro_city_dialog_" + uid});
    for (const auto& [uid, event] : tables.Get<CompetitionGameEventConfig>()) played.insert(event->StartNarrativeId);
    for (const auto& [uid, event] : tables.Get<GameEventConfig>()) {
        played.insert({event->SuccessFinalNarrativeId, event->FailureFinalNarrativeId});
        for (const auto& milestone : event->MilestoneConfigs)
            played.insert({milestone.PrecedingNarrativeDialogId, milestone.FollowingNarrativeDialogId});
    }
    for (const auto& [uid, quest] : tables.Get<QuestConfig>()) {
        for (const auto& objective : quest->ObjectivesFb) {
            for (const auto& action : objective.Actions) {
                // Null if the action has no such parameter. A dialogUid counts only in a
                // "ShowDialog" action.
                const std::string* dialog = action.ActionParams.Find("dialogUid");
                if (dialog && action.ActionName == "ShowDialog") played.insert(*dialog);
            }
        }
    }
    return played;
}

// The first place whose name is a part of the dialog's.
static std::string PlaceOfDialog(const IConfig& tables, const std::string& dialog) {
    // Matches the name as written or all in capitals: "rome" is found in "rome_intro" and
    // "ROME_intro", not in "Rome_intro". If several places match, the table's order decides.
    for (const auto& [place, row] : tables.Get<LocationConfig>()) {
        std::string capitals = place;
        // The cast is needed because toupper is undefined for negative values, which a plain char
        // can have.
        for (char& sign : capitals) sign = char(std::toupper(uint8_t(sign)));
        if (dialog.find(place) != dialog.npos || dialog.find(capitals) != dialog.npos) return place;
    }
    return "missing_location";
}

static void CheckDialogsAreUsed(TablesCheck& check) {
    const std::set<std::string> played = FindPlayedDialogs(check.Tables());
    std::map<std::string, std::vector<std::string>> unused;
    for (const auto& [uid, dialog] : check.Tables().Get<NarrativeDialogConfig>())
        if (!played.contains(uid)) unused[PlaceOfDialog(check.Tables(), uid)].push_back(uid);
    check.Each<NarrativeDialogConfig>([&](const NarrativeDialogConfig& dialog, RowCheck& row) {
        // These tell of a new wonder, and so are always meant to be heard.
        row.Need(played.contains(dialog.Uid) || dialog.Uid.find("inaugurated") == std::string::npos, "",
                 "is played nowhere");
        for (const auto& [place, dialogs] : unused) {
            // Hangs the summary on the first unused dialog of its place, so three unused ones give
            // one warning that lists all three. A group exists only once a dialog was put in it,
            // so front() is valid.
            if (dialogs.front() != dialog.Uid) continue;
            row.Warn("",
                     fmt::format("Total number of unused dialogs for location {}: {}\nPart of them can be in use from "
                                 "unknown source or temporary disabled so be careful with removing\n\n{}",
                                 place, dialogs.size(), fmt::join(dialogs, "\n")));
        }
    });
}
CONTENT_RULE(CheckDialogsAreUsed);

}  // namespace Zelk
