/*
 * Checks how tile parameters are packed into integers and lists of colours, and how the parts of
 * an editor sheet react to taps. The packing cases are plain calls; the sheet is put into a
 * running game and read back through its table and texts.
 */
#include "debug/editor/TableLayout.h"
#include "debug/editor/TileParameters.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "support/game/Playing.h"

namespace Zelk {

TEST(TileParameters, AreReadAsTheyWereWritten) {
    using namespace TileParameters;
    // In decimal: 1 + 11 * 100 + 3 * 10'000, and 10'000'000 for the flag.
    EXPECT_EQ(SerializeParamsToInt({1, 11, 3, true}), 10'031'101);
    EXPECT_EQ(DeserializeParamsFromInt(10'031'101), (Size{1, 11, 3, true}));
    EXPECT_EQ(Serialize({1, 2, 4, true}), 0x01020401);
    EXPECT_EQ(DeSerialize(0x01020401), (TukTuk{1, 2, 4, true}));
    EXPECT_EQ(DeSerialize(Serialize({2, 1, 300, false})).count, 255);  // it has one byte
    EXPECT_EQ(SodaColors("2,6"), 02 | 03 << 3 | 03 << 6 | 03 << 9);    // nothing is orange
    EXPECT_EQ(SodaColors(""), 03333);
    // Three bits a colour, the first one lowest, and the list is repeated to fill eight places.
    EXPECT_EQ(DynamiteColors("1,2,4,5"), 054215421);
}

class EditorParts : public Playing {};

TEST_F(EditorParts, ReactToTheirButtons) {
    Start();
    auto& sheet = engine::Asset<engine::Template>("debug/editor/Sheet")->Instantiate(scene.Find("Interface/Modals"));
    Step(2);
    ASSERT_TRUE(Tap("Table/Add") && Tap("Table/Add") && Tap("Table/Remove"));
    const auto rows = sheet.GetComponentInChildren<TableLayout>()->GetData();
    ASSERT_EQ(rows.size(), 3u);
    // A cell without a value is reported in its place, and the row is kept.
    EXPECT_EQ(rows[1], (TableLayout::Row{{"Goal", "Bush"}, {"Count", "Count not found"}}));
    EXPECT_EQ(rows[2], (TableLayout::Row{{"Goal", "Crate"}, {"Count", "1"}}));

    ASSERT_TRUE(Tap("Progress/Cancel"));
    EXPECT_FALSE(sheet.Find("Progress/Cancel")->GetComponent<engine::Button>()->Reacts());
    ASSERT_TRUE(Tap("Levels/level12"));
    EXPECT_EQ(TextOf("Exception/Text"), "level12 was chosen");
    EXPECT_FALSE(IsShown("Selection"));
}

}  // namespace Zelk
