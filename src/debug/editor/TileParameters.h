#pragma once

#include <string>

// The one number in which the editor's files keep the size and the contents of a large tile.
namespace Zelk::TileParameters {

// Ice and metal bars, TNT and squids: two digits for each size, then the count, then whether it is a single one.
struct Size {
    int x = 1, y = 1, count = 1;
    bool isSingle = false;
    bool operator==(const Size&) const = default;
};
int SerializeParamsToInt(const Size& size);
Size DeserializeParamsFromInt(int number);

// Tuk-tuks: a byte each for the sizes, the count and whether it is mirrored.
struct TukTuk {
    int x = 1, y = 1, count = 0;
    bool isMirror = false;
    bool operator==(const TukTuk&) const = default;
};
int Serialize(const TukTuk& tukTuk);
TukTuk DeSerialize(int value);

// "2,6": the colours of four bottles, three bits each. What is missing repeats the last one, and a colour that no
// bottle has becomes blue. A dynamite box has each of them twice.
int SodaColors(const std::string& typed);
int DynamiteColors(const std::string& typed);

}  // namespace Zelk::TileParameters
