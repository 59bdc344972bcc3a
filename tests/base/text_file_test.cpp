/*
 * Checks placeholder filling, number patterns and file writing in base. The format tests compare
 * finished text, including what happens to placeholders that have no argument. The file test works
 * in its own temporary folder, which it clears before and after, so an earlier broken run cannot
 * change the count of files.
 */
#include "base/File.h"
#include "base/Format.h"

#include <gtest/gtest.h>

#include "base/Error.h"

namespace {

using base::Format;

TEST(Format, FillsAndTolerates) {
    EXPECT_EQ(Format("{0} of {1}", 3, "ten"), "3 of ten");
    EXPECT_EQ(Format("{1}{0}{1}", std::string("a"), 'b' - 'a'), "1a1");
    EXPECT_EQ(Format("{0} {7} {x} {", 1), "1 {7} {x} {");
    EXPECT_EQ(Format("{{{0}}}", 1), "{1}");
    EXPECT_EQ(Format("{0:00}:{1:00}", 7, 125), "07:125");
}

// Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4, and likewise 1.25 gives 1.2. A
// value that rounds to zero loses its sign, as -0.01 does.
TEST(Format, Numbers) {
    struct {
        double value;
        const char *pattern, *text;
    } cases[] = {
        {1.25, "0.#", "1.2"},    {1.0, "0.#", "1"},
        {0.5, "#.##", ".5"},     {1234567, "#,##0", "1,234,567"},
        {1234.5, "N0", "1,234"}, {-1234.5, "N1", "-1,234.5"},
        {7, "D3", "007"},        {0.256, "P0", "26%"},
        {-0.01, "0.#", "0"},     {2.5, "0", "2"},
        {3.5, "0", "4"},         {12, "0 km", "12 km"},
        {255, "X", "FF"},        {1.5, "", "1.5"},
        {9.999, "F2", "10.00"},
    };
    for (auto& [value, pattern, text] : cases) EXPECT_EQ(base::FormatNumber(value, pattern), text) << pattern;
}

TEST(File, WritesWholeOrNotAtAll) {
    auto folder = std::filesystem::path(testing::TempDir()) / "mossgate_file_test";
    std::filesystem::remove_all(folder);
    EXPECT_FALSE(base::ReadFile(folder / "none"));
    EXPECT_FALSE(base::ReadFile(testing::TempDir()));
    // The explicit length 3 keeps the zero byte; without it the string would end after "a".
    std::string bytes("a\0b", 3);
    base::WriteFile(folder / "deep/file", bytes);
    EXPECT_EQ(base::ReadFile(folder / "deep/file"), bytes);
    EXPECT_THROW(base::WriteFile("/dev/full/x", "x"), base::Unavailable);
    EXPECT_THROW(base::WriteFile(folder / "deep", "x"), base::Unavailable);            // a folder stands there
    std::filesystem::copy_file(folder / "deep/file", folder / "deep/file.123-0.new");  // as a killed write leaves it
    base::ClearUnfinishedWrites(folder);
    int files = 0;
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) files += entry.is_regular_file();
    // Only deep/file is left: the ".new" copy is cleared and the finished file beside it is not
    // touched.
    EXPECT_EQ(files, 1);
    std::filesystem::remove_all(folder);
}

}  // namespace
