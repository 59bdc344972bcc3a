/*
 * Checks the data tools behind the config editors: sheets of cells parted by semicolons, lists of
 * rows with unique keys, entries edited as a line of text, a quick look at JSON, and dumps of
 * tracked objects. No game is needed, since each case makes its own values, mostly of the small
 * described type SheetRow. Reading and editing report mistakes as logged errors, which are
 * announced first; only writing a bad cell throws.
 */
#include "debug/data/CSVSerializer.h"
#include "debug/data/ConfigViewUtil.h"
#include "debug/data/EditorInstanceTracker.h"
#include "debug/data/LocalConfigEntries.h"
#include "debug/data/LocalConfigObject.h"
#include "debug/device/CustomLoggerHandler.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace Zelk {

using testing::ElementsAre, testing::Field, testing::HasSubstr, testing::SizeIs;

struct SheetRow {
    DESCRIBED;
    std::string Uid, EditorItemName;
    bool Free = false;
    // Not zero by default, which tells a field left alone (7) from an empty cell that was read
    // (0).
    int64_t Price = 7;
    std::vector<float> Sizes;
    bool operator==(const SheetRow&) const = default;
};
DESCRIBE(SheetRow, FIELD(1, Uid), FIELD(2, EditorItemName), FIELD(3, Free), FIELD(4, Price), FIELD(5, Sizes));

TEST(Spreadsheets, RecordsComeBackAsTheyWereWritten) {
    const std::vector<SheetRow> rows{{"oak", "Old oak", true, 5000000000, {1.5f, 2}}, {"null"}};
    const std::string text = CSVSerializer().Serialize(rows);
    // Two header lines give the types and the names, and a semicolon follows every cell, the last
    // one too. EditorItemName is field 2 but goes to the last column. The price is too big for 32
    // bits, and the Uid "null" has to come back as plain text.
    EXPECT_EQ(text, "String;Bool;Number;Object;String;\nUid;Free;Price;Sizes;EditorItemName;\n"
                    "oak;1;5000000000;[1.5,2.0];Old oak;\nnull;0;7;[];;\n");
    EXPECT_EQ(CSVSerializer().Deserialize<SheetRow>(text), rows);
    // A semicolon inside a cell would split it in two on reading, so it is refused on writing.
    EXPECT_THROW(CSVSerializer().Serialize(std::vector<SheetRow>{{"a;b"}}), base::BadData);
}

TEST(Spreadsheets, AMistakeEndsTheReadingAndKeepsTheRowsBeforeIt) {
    const std::pair<const char*, const char*> mistakes[] = {
        {"b;true;1;", "Can't parse true"}, {"b;1;many;", "Can't parse many"}, {"b;1;1;;;", "more cells"}};
    // The row with "many" logs this error besides its own from the table.
    support::ExpectError("Failed to parse many");
    for (const auto& [row, error] : mistakes) {
        support::ExpectError(error);
        // The line of types is empty, line ends are mixed, one cell is quoted and a blank line is
        // skipped. Row c is correct but comes after the mistake, so only row a may be returned.
        const std::string text = std::string("\nUid;Free;Price;\r\n\"a\";1;;\r\n\n") + row + "\nc;1;1;\n";
        EXPECT_THAT(CSVSerializer().Deserialize<SheetRow>(text), ElementsAre(SheetRow{"a", "", true, 0})) << row;
    }
}

TEST(EditedRows, KeysAreUniqueAndAReplacedRowMovesToTheEnd) {
    LocalConfigObject<SheetRow> rows;
    for (const char* error :
         {"a already exists", "should not be null", "c not found on replace", "not found on remove"}) {
        support::ExpectError(error);
    }
    // The second "a" and the blank key are refused, which leaves a and b.
    for (const char* uid : {"a", "b", "a", " "}) rows.AddEntry({uid});
    rows.ReplaceEntry({"c"});
    rows.RemoveEntry("c");
    rows.ReplaceEntry({"a", "new"});
    EXPECT_THAT(rows.EntriesList, ElementsAre(SheetRow{"b"}, SheetRow{"a", "new"}));
    // Moving the first row up or the last one down changes nothing.
    rows.MoveUp(0);
    rows.MoveDown(1);
    EXPECT_EQ(rows.EntriesList[0].Uid, "b");
    rows.MoveDown(0);
    EXPECT_EQ(rows.EntriesList[0].Uid, "a");
}

TEST(EditedRows, AnEntryIsEditedAsOneLine) {
    using Entry = LocalConfigs::LevelConfigEntry;
    Entry entry, copy;
    entry.Uid = "level1";
    entry.Links = {{{1, 2}, {{3, 4}}}};
    const std::string line = ConfigViewUtil::ToViewString(base::TypeOf<Entry>(), &entry);
    ASSERT_TRUE(ConfigViewUtil::FromViewString(line, base::TypeOf<Entry>(), &copy));
    LocalConfigObject<Entry> levels;
    levels.AddEntry(copy);
    EXPECT_TRUE(levels.HasKey("level1"));
    EXPECT_EQ(copy.Links.at(0).Points, entry.Links[0].Points);
}

TEST(Inspecting, OnlyWholeObjectsAndListsAreValidJson) {
    EXPECT_TRUE(ConfigViewUtil::IsValidJson("  [1, 2] "));
    // A bare 12 is a JSON value, but neither an object nor a list.
    for (const char* text : {"{", "{]", "12", ""}) EXPECT_FALSE(ConfigViewUtil::IsValidJson(text)) << text;
    support::ExpectError("");
    EXPECT_FALSE(ConfigViewUtil::IsValidJson("{oak}"));
}

TEST(Inspecting, TrackedObjectsAreDumpedIntoTheSystemsLog) {
    std::vector<std::string> lines;
    const CustomLoggerHandler handler([&](int, const std::string& line) { lines.push_back(line); });
    const SheetRow rows[] = {{"oak"}, {"elm"}, {"ash"}};
    // Rows are taken out again by their address, so they must stay in place while they are
    // tracked.
    for (const SheetRow& row : rows) EditorInstanceTracker::AddInstance(row);
    EditorInstanceTracker::RemoveInstance(&rows[1]);
    EditorInstanceTracker::LogObjectsOfType("SheetRow");
    // The tracker outlives this test, so no row may stay in it.
    for (const SheetRow& row : rows) EditorInstanceTracker::RemoveInstance(&row);
    // Numbers are given over the rows that are left: without elm, ash is 1.
    EXPECT_THAT(lines, ElementsAre(HasSubstr("oak"), HasSubstr("Event dump: SheetRow 1 : {\n  \"Uid\": \"ash\"")));
}

}  // namespace Zelk
