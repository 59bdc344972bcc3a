/*
 * Packs the size and contents of large tiles into one int, and takes the sizes apart again. Size
 * uses decimal places, while tuk-tuks and colour lists use bit fields. Widths and heights are not
 * checked here, so callers keep them in range.
 */
#include "debug/editor/TileParameters.h"

#include "match3/rules/Tile.h"

#include <algorithm>
#include <sstream>

namespace Zelk::TileParameters {

namespace {

constexpr int singleMark = 10'000'000, bottles = 4, bitsOfColor = 3;

}  // namespace

int SerializeParamsToInt(const Size& size) {
    // A single tile 3 wide and 2 high with a count of 5 gives 3 + 200 + 50000 + 10000000 =
    // 10050203. A width or height above 99 would spill into the next place.
    return size.x + size.y * 100 + size.count * 10000 + (size.isSingle ? singleMark : 0);
}

Size DeserializeParamsFromInt(int number) {
    return {number % 100, number / 100 % 100, number % singleMark / 10000,
            number >= singleMark && number < 2 * singleMark};
}

int Serialize(const TukTuk& tukTuk) {
    const unsigned value = unsigned(tukTuk.x) << 24 | unsigned(tukTuk.y & 255) << 16 |
                           unsigned(std::clamp(tukTuk.count, 0, 255)) << 8 | unsigned(tukTuk.isMirror);
    return int(value);
}

TukTuk DeSerialize(int value) {
    const auto bits = unsigned(value);
    return {int(bits >> 24), int(bits >> 16 & 255), int(bits >> 8 & 255), (bits & 255) != 0};
}

int SodaColors(const std::string& typed) {
    std::istringstream parts(typed);
    int state = 0, color = int(TileKinds::Blue);
    for (int slot = 0; slot < bottles; slot++) {
        if (std::string part; std::getline(parts, part, ',')) {
            color = std::atoi(part.c_str());
            if (color < int(TileKinds::Green) || color == int(TileKinds::Orange) || color > int(TileKinds::White)) {
                color = int(TileKinds::Blue);
            }
        }
        // Slot 0 takes the lowest bits. If 2 and 6 are both accepted, "2,6" becomes 2 + 6 * 8 + 6
        // * 64 + 6 * 512 = 3506.
        state |= color << bitsOfColor * slot;
    }
    return state;
}

int DynamiteColors(const std::string& typed) {
    const int colors = SodaColors(typed);
    // The same 12 bits once more above the first 12, so 3506 becomes 3506 + 3506 * 4096 =
    // 14364082.
    return colors | colors << bottles * bitsOfColor;
}

}  // namespace Zelk::TileParameters
