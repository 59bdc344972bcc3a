/*
 * Packs bytes into an LZF block and unpacks them. Compress looks up where the next three bytes
 * were last seen; a real match becomes a copy, and what has gathered since the last copy is
 * written before it as literals. Decompress reads the control bytes in turn and copies out of its
 * own output, checking the distance and the size as it goes.
 */
#include "core/formats/Lzf.h"

#include "base/Error.h"

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

// A control byte below 32 announces so many literal bytes and one more. Any other is a copy of earlier output: three
// bits of length (7: a further byte adds to it), then thirteen bits of distance.
namespace Zelk::Lzf {

// The limits follow from the format: 2 + 7 + 255 is the longest copy, and thirteen bits of
// distance reach 8192 back.
static constexpr size_t longestRun = 32, shortestCopy = 3, longestCopy = 264, farthestCopy = 8192;

static void AppendLiterals(std::string& block, std::string_view literals) {
    for (size_t at = 0; at < literals.size(); at += longestRun) {
        const std::string_view run = literals.substr(at, longestRun);
        block += char(run.size() - 1);
        block += run;
    }
}

static void AppendCopy(std::string& block, size_t distance, size_t length) {
    // A copy of 3 has length code 1, so its control byte is at least 32 and can't be taken for a
    // literal run.
    const size_t lengthCode = length - 2, offset = distance - 1;
    block += char(std::min<size_t>(lengthCode, 7) << 5 | offset >> 8);
    if (lengthCode >= 7) block += char(lengthCode - 7);
    block += char(offset & 0xFF);
}

std::string Compress(std::string_view bytes) {
    std::vector<size_t> lastSeen(1024, bytes.npos);  // by the hash of three bytes
    std::string block;
    size_t written = 0;
    for (size_t at = 0; at + shortestCopy <= bytes.size();) {
        const uint32_t three = uint8_t(bytes[at]) << 16 | uint8_t(bytes[at + 1]) << 8 | uint8_t(bytes[at + 2]);
        // The product wraps at 32 bits, and its upper ten are the index into the 1024 entries.
        const size_t earlier = std::exchange(lastSeen[three * 2654435761u >> 22], at);
        const size_t most =
            earlier != bytes.npos && at - earlier <= farthestCopy ? std::min(longestCopy, bytes.size() - at) : 0;
        size_t length = 0;
        while (length < most && bytes[earlier + length] == bytes[at + length]) length++;
        // Different bytes can share a hash, so only the comparison above decides whether this is a
        // copy.
        if (length < shortestCopy) {
            at++;
            continue;
        }
        AppendLiterals(block, bytes.substr(written, at - written));
        AppendCopy(block, at - earlier, length);
        // Positions inside the copy are not entered in lastSeen.
        written = at += length;
    }
    AppendLiterals(block, bytes.substr(written));
    return block;
}

std::string Decompress(std::string_view block, size_t mostBytes) {
    std::string bytes;
    size_t at = 0;
    const auto next = [&]() -> size_t {
        if (at == block.size()) throw base::BadData("the LZF block ends too early");
        return uint8_t(block[at++]);
    };
    while (at < block.size()) {
        const size_t control = next();
        if (control < longestRun) {
            for (size_t i = 0; i <= control; i++) bytes += char(next());
        } else {
            // The further length byte comes before the low byte of the distance, so this must be
            // read first.
            const size_t length = 2 + (control >> 5) + (control >> 5 == 7 ? next() : 0);
            const size_t distance = 1 + ((control & 31) << 8 | next());
            if (distance > bytes.size()) throw base::BadData("the LZF block copies from before its start");
            // Byte by byte, because a copy may overlap what it writes: distance 1 and length 5
            // after "a" give five more.
            for (size_t i = 0; i < length; i++) bytes += bytes[bytes.size() - distance];
        }
        // One step adds 264 bytes at most, so the output can't grow far beyond the limit before
        // this stops it.
        if (bytes.size() > mostBytes) throw base::BadData("the LZF block holds too much");
    }
    return bytes;
}

}  // namespace Zelk::Lzf
