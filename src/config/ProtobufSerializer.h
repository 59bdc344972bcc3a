#pragma once

#include "base/Error.h"

#include <string>
#include <string_view>

namespace Zelk {

// How the bytes of a record (base/Record.h) are packed for their way to a server: raw DEFLATE, without a wrapper.
class ProtobufSerializer {
public:
    static constexpr std::string_view GamesaveHeader = "QZ0000";
    // A save has 10 KB after a year of play, and a tenth of a KB more for each purchase. A few bytes from outside could
    // ask for any size, and keep whoever reads that busy for long.
    static constexpr size_t MaxDecompressed = 512 << 10;
    struct TooLarge : base::BadData {
        using BadData::BadData;
    };

    static std::string Compress(std::string_view data);
    // Throws TooLarge, or BadData for what is damaged or cut short.
    static std::string Decompress(std::string_view data);
    // The header and the compressed bytes as one text.
    static std::string SaveGameBytesToCompressedBase64(std::string_view bytes);
};

}  // namespace Zelk
