/*
 * Packs bytes as raw DEFLATE with zlib and unpacks them again. Both directions set up a z_stream
 * of their own and hand it to Run, which feeds in the whole input, collects the output piece by
 * piece and ends the stream. Bad data comes out as BadData, a failed setup as bad_alloc.
 */
#include "config/ProtobufSerializer.h"

#include "core/formats/Base64.h"

#define ZLIB_CONST
#include <zlib.h>

#include <limits>
#include <memory>

namespace Zelk {

namespace {

// A negative window size makes zlib write and expect neither header nor checksum, so packing and
// unpacking must both use it.
constexpr int withoutWrapper = -MAX_WBITS;

// Runs all of the data through a stream that has been set up, and ends it.
std::string Run(z_stream& stream, int (*step)(z_streamp, int), int (*end)(z_streamp), std::string_view data,
                size_t limit) {
    // Frees zlib's state on every way out, the throws below included.
    const std::unique_ptr<z_stream, int (*)(z_streamp)> ending(&stream, end);
    if (data.size() > std::numeric_limits<uInt>::max()) throw base::BadData("larger than any record");
    stream.next_in = reinterpret_cast<const Bytef*>(data.data());
    stream.avail_in = uInt(data.size());
    std::string out;
    for (int result = Z_OK; result != Z_STREAM_END;) {
        char piece[16384];
        stream.next_out = reinterpret_cast<Bytef*>(piece);
        stream.avail_out = sizeof piece;
        result = step(&stream, Z_FINISH);
        // All input is given at once, so a full piece without the end only asks for another round:
        // deflate then says Z_OK, inflate Z_BUF_ERROR. If room is left and the end is not reached,
        // the input is broken or stops early.
        const bool needsRoom = stream.avail_out == 0 && (result == Z_OK || result == Z_BUF_ERROR);
        if (result != Z_STREAM_END && !needsRoom) throw base::BadData("damaged or cut short");
        out.append(piece, sizeof piece - stream.avail_out);
        // Checked after each piece, so the text outgrows the limit by at most 16384 bytes before
        // this throws. Exactly the limit still passes.
        if (out.size() > limit) throw ProtobufSerializer::TooLarge("larger than any record");
    }
    return out;
}

}  // namespace

std::string ProtobufSerializer::Compress(std::string_view data) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, withoutWrapper, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
        throw std::bad_alloc();
    }
    return Run(stream, deflate, deflateEnd, data, std::string::npos);
}

std::string ProtobufSerializer::Decompress(std::string_view data) {
    z_stream stream{};
    if (inflateInit2(&stream, withoutWrapper) != Z_OK) throw std::bad_alloc();
    return Run(stream, inflate, inflateEnd, data, MaxDecompressed);
}

std::string ProtobufSerializer::SaveGameBytesToCompressedBase64(std::string_view bytes) {
    // The header stays outside the compression, so a reader has to take it off before Decompress.
    return ToBase64(std::string(GamesaveHeader) + Compress(bytes));
}

}  // namespace Zelk
