/*
 * Reports what a well formed table still lacks for the game to play with it. FaultsOf builds a
 * Checker, whose constructor makes one pass over the rows: it checks the Uid, then picks the Check
 * for the C++ type of the row. A failed check becomes a Fault through Need, which takes the place
 * from the row in hand. Values already taken, sums of chances and the count of grades carry over
 * from row to row, so a Checker serves a single table and the order of its rows matters.
 */
#include "content/tables/Faults.h"

#include "config/tables/Boosters.h"
#include "config/tables/Device.h"
#include "config/tables/Dialogs.h"
#include "config/tables/Levels.h"
#include "config/tables/Match3.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <set>

namespace content {

namespace {

using namespace Zelk;

// The tables that the game reads by their row "default".
const std::set<std::string_view> settings = {
    "AssistSystemConfig",   "CollectionConfig",        "DefaultNamesConfig", "FurryPalsMetaConfig",
    "GameEventMetaConfig",  "GoalScoreConfig",         "HintSystemConfig",   "LevelAdsConfig",
    "MiscConfig",           "NotificationsMetaConfig", "PlayerSkillConfig",  "SocialConfig",
    "StealsConfig",         "SuperBoostConfig",        "SystemConfig",       "ThemeMetaConfig",
    "VIPProductsMetaConfg", "WeeklyLeaderboardConfig"};

// NaN fails both comparisons and so is no share.
bool IsShare(float number) { return number >= 0 && number <= 1; }

// Goes through the rows of one table in their order.
class Checker {
public:
    // The keys of the rows must be std::string, and element->get leads from the stored element to
    // the row object itself. _uid is set before the checks run, since Need builds its places from
    // it.
    Checker(const ConfigTable& table, const void* rows) {
        bool hasDefault = false;
        table.rows->Each(rows, [&](const void* uid, const void* row) {
            _uid = *static_cast<const std::string*>(uid);
            hasDefault |= _uid == "default";
            const void* object = table.rows->element->get(row);
            CheckUid(*static_cast<const std::string*>(table.Row().described().Find("Uid")->At(object)));
            CheckAs<AssistSystemConfig, DeviceGradingConfig, LevelAdsConfig, LevelNarrativeConfig, LivesConfig,
                    Match3AwardsConfig, Match3SpecialVoiceoversConfig, NarrativeDialogConfig, PlayerSkillConfig,
                    ProgressionLevelConfig, SuperBoostProgressConfig>(table.Row(), object);
        });
        // A table without rows passes; one that has rows but no "default" does not. The place
        // stays empty, as there is no row to point at.
        if (!hasDefault && table.rows->count(rows) > 0 && settings.contains(table.Row().described().Name())) {
            faults.push_back({"", "the game reads the row 'default', and there is none"});
        }
    }

    std::vector<Fault> faults;

private:
    // Compares the type of the row with those in the list and casts only on a match. A new Check
    // overload does nothing until its type is added to the list in the constructor; rows of other
    // types get the Uid check alone.
    template <class... Rows>
    void CheckAs(const base::Type& type, const void* row) {
        ((*type.cpp == typeid(Rows) ? Check(*static_cast<const Rows*>(row)) : void()), ...);
    }

    // For row "7" and field "GoodTurns" the place is "7.GoodTurns", and the text begins with it
    // too. An empty field means that the row as a whole is at fault.
    void Need(bool holds, std::string_view field, std::string_view text) {
        const std::string place = field.empty() ? _uid : fmt::format("{}.{}", _uid, field);
        if (!holds) faults.push_back({place, fmt::format("{}: {}", place, text)});
    }
    void NeedOneOf(std::string_view value, std::string_view field, std::initializer_list<std::string_view> names) {
        Need(std::ranges::count(names, value) > 0, field, fmt::format("needs one of {}", fmt::join(names, ", ")));
    }
    // try_emplace keeps the first owner, so a third row with the same value is also told about the
    // first. The map knows no fields: a Check that tested two of them would have to keep their
    // values apart.
    void NeedUnique(const std::string& value, std::string_view field) {
        const auto [first, isNew] = _taken.try_emplace(value, _uid);
        Need(isNew, field, fmt::format("'{}' has the same", first->second));
    }

    // Files are sorted by the bytes of their keys, and readers agree on that order only for ASCII.
    void CheckUid(const std::string& own) {
        // The field in the object is compared with the key under which the row is stored.
        Need(own == _uid, "Uid", "differs from the name of the row");
        Need(std::ranges::all_of(_uid, [](char sign) { return sign >= ' ' && sign <= '~'; }), "", "is not plain ASCII");
    }

    void Check(const ProgressionLevelConfig& level) {
        NeedUnique(fmt::format("{}", level.SortOrder), "SortOrder");
        Need(level.GoodTurns > 0, "GoodTurns", "needs at least one move");
        Need(level.TargetWinRate >= 0 && level.TargetWinRate <= 100, "TargetWinRate", "needs a percentage");
    }

    void Check(const AssistSystemConfig& assist) {
        for (const auto& [name, aim] :
             {std::pair("AimingToWin", assist.AimingToWin), {"AimingToLose", assist.AimingToLose}}) {
            // aim is tested first, because an absent one has no fields to read. It gets the same
            // fault as a zero.
            Need(aim && aim->WinLossModifier != 0 && aim->AutomatchHelpThreshold != 0, name,
                 "needs a WinLossModifier and an AutomatchHelpThreshold to divide by");
        }
        Need(!assist.HelpLevels.empty(), "HelpLevels", "needs at least one");
        for (size_t i = 0; i < assist.HelpLevels.size(); i++) {
            Need(IsShare(assist.HelpLevels[i].GridIndex), fmt::format("HelpLevels[{}].GridIndex", i), "needs 0 to 1");
        }
        Need(assist.SimulationsToRun >= 1, "SimulationsToRun", "needs at least one");
    }

    void Check(const PlayerSkillConfig& skill) {
        // The size comes first, since cap[1] exists only when there are two values. Equal bounds
        // are accepted.
        const auto isRange = [](const std::vector<float>& cap) { return cap.size() == 2 && cap[0] <= cap[1]; };
        Need(isRange(skill.WinSkillModifierCap), "WinSkillModifierCap", "needs the lowest and the highest value");
        Need(isRange(skill.LoseSkillModifierCap), "LoseSkillModifierCap", "needs the lowest and the highest value");
    }

    void Check(const SuperBoostProgressConfig& pair) {
        Need(!pair.FirstSpeciality.empty() && !pair.SecondSpeciality.empty(), "", "needs both specialities");
        // The order counts: "A B" and "B A" are two different values here.
        NeedUnique(pair.FirstSpeciality + " " + pair.SecondSpeciality, "SecondSpeciality");
    }

    void Check(const LivesConfig& lives) {
        Need(lives.MaxLives > 0, "MaxLives", "needs at least one");
        Need(lives.LifeRefillDurationInSeconds > 0, "LifeRefillDurationInSeconds", "needs at least one");
    }

    void Check(const LevelAdsConfig& ads) {
        Need(!ads.BoostersGacha.empty(), "BoostersGacha", "needs something to draw");
        Need(!ads.CurrenciesGacha.empty(), "CurrenciesGacha", "needs something to draw");
    }

    void Check(const Match3AwardsConfig& award) {
        // The sum runs over the rows so far with the same count. With chances 0.5, 0.3 and 0.3 it
        // reaches 1.1 at the third row, and the fault falls on that row, not on the earlier ones.
        const float sum = _chances[award.MatchesComboCount] += award.ChanceToPlay;
        Need(IsShare(award.ChanceToPlay) && sum <= 1, "ChanceToPlay", "those of one count may add up to 1 at most");
    }

    void Check(const Match3SpecialVoiceoversConfig& voice) {
        NeedOneOf(_uid, "",
                  {"ThingsLookingUp", "LevelWon", "LevelWonNearLoss", "BoardCleanUp", "BoltBolt", "PowerUpCombine"});
        Need(!voice.SoundIds.empty(), "SoundIds", "needs at least one");
        // No texts at all is fine, and so are more texts than sounds.
        Need(voice.TextIds.empty() || voice.TextIds.size() >= voice.SoundIds.size(), "TextIds",
             "needs one for each sound");
    }

    void Check(const LevelNarrativeConfig& story) {
        NeedOneOf(story.Case, "Case", {"Info", "VipEnd", "LevelStartMatch3", "LevelFinishedCityMap"});
        NeedUnique(story.LevelUid + " " + story.Case, "Case");  // only the first would ever be told
    }

    void Check(const NarrativeDialogConfig& dialog) { Need(!dialog.Dialog.empty(), "Dialog", "needs a phrase"); }

    void Check(const DeviceGradingConfig&) {
        // Counts up before it compares, so the rows must come as "1", "2", "3". A fourth row named
        // "4" matches the count but fails the limit; if "1" is absent, "2" is compared with "1"
        // and fails.
        Need(_uid == std::to_string(++_grades) && _grades <= 3, "", "the grades are 1, 2 and 3, the strictest first");
    }

    std::string _uid;
    std::map<std::string, std::string> _taken;  // a value that no two rows may share → the row that has it
    // MatchesComboCount → the sum of ChanceToPlay in the rows seen so far.
    std::map<int, float> _chances;
    int _grades = 0;
};

}  // namespace

std::vector<Fault> FaultsOf(const ConfigTable& table, const void* rows) { return Checker(table, rows).faults; }

}  // namespace content
