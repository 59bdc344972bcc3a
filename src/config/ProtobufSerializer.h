#pragma once

#include <string>
#include <string_view>

namespace Zelk {

// How the bytes of a record (base/Record.h) are packed for their way to a server: raw DEFLATE, without a wrapper.
class ProtobufSerializer {
public:
    static constexpr std::string_view GamesaveHeader = "QZ0000";
    // No save comes near this; a few bytes from outside could ask for any size.
    static constexpr size_t MaxDecompressed = 64 << 20;

    static std::string Compress(std::string_view data);
    // Throws BadData for what is damaged, cut short or too large.
    static std::string Decompress(std::string_view data);
    // The header and the compressed bytes as one text.
    static std::string SaveGameBytesToCompressedBase64(std::string_view bytes);
};

}  // namespace Zelk
