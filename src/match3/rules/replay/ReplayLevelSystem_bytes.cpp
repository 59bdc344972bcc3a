/*
 * Packs a replay into a compact text and reads it back. ReplayWriter appends to a string and
 * ReplayReader takes from the front of a view; neither writes names or types, so
 * GetReplayDataAsString and SetFromBinaryData must go through the same fields in the same order
 * and with the same sizes, and so must WriteReplayRecord and ReadReplayRecord. The bytes are
 * compressed and then put into Base64; reading undoes this from the other end.
 */
#include "base/Error.h"
#include "core/formats/Base64.h"
#include "core/formats/Lzf.h"
#include "core/log/BDebug.h"
#include "match3/rules/replay/ReplayLevelSystem.h"

#include <bit>
#include <charconv>

// The binary form of a replay. Numbers are little-endian; texts and lists have their length before them.
namespace Zelk {

namespace {

constexpr uint8_t writtenVersion = 3;
constexpr size_t configHashBytes = 20, levelHashBytes = 16;
// A record takes at most 16 + 1 + 4 = 21 bytes, so 65535 of them take 1,376,235. 255 groups of 255
// boosters take 255 * (2 + 255 * 2) = 130,560, and everything else at most 579: together
// 1,507,374. A larger field or count needs a larger limit here.
constexpr size_t largestReplay = 1'510'000;  // with every list as long as its count allows

// A time is 100 ns ticks since the year 1, below two bits that say UTC.
constexpr int64_t ticksPerMillisecond = 10'000, ticksBefore1970 = 621'355'968'000'000'000;
constexpr uint64_t utcBit = 1ull << 62;

struct ReplayWriter {
    std::string bytes;

    void Number(uint64_t value, size_t size) {
        // What does not fit throws instead of being cut: 300 in one byte leaves 300 >> 8 = 1. A
        // negative number cast to uint64_t is huge and fails as well. Eight bytes are left out
        // because a shift by 64 is undefined.
        if (size < 8 && value >> 8 * size) throw base::BadData("a value is too large for a replay");
        for (size_t i = 0; i < size; i++) bytes += char(value >> 8 * i);
    }
    void Float(float value) { Number(std::bit_cast<uint32_t>(value), 4); }
    void Text(std::string_view text) {
        // The length has one byte, so a text of more than 255 bytes throws.
        Number(text.size(), 1);
        bytes += text;
    }
    // X goes in the upper half of the byte and Y in the lower: 3,4 becomes 3 * 16 + 4 = 52. Each
    // has four bits, which is room for 0 to 15.
    void Cell(Coords cell) { Number(unsigned(cell.X & 15) << 4 | unsigned(cell.Y & 15), 1); }
    void Hash(std::string_view digits, size_t size) {
        // Writes exactly size bytes whatever the text is, as no length goes before a hash. A pair
        // that is missing or does not begin with a hexadecimal digit becomes 0; digits beyond the
        // size are dropped.
        for (size_t at = 0; at < 2 * size; at += 2) {
            uint8_t byte = 0;
            if (at + 2 <= digits.size()) std::from_chars(&digits[at], &digits[at] + 2, byte, 16);
            Number(byte, 1);
        }
    }
};

struct ReplayReader {
    std::string_view rest;

    std::string_view Take(size_t size) {
        // Checked before anything is taken; every read comes through here, so a text cut short
        // ends in BadData.
        if (size > rest.size()) throw base::BadData("the replay ends too early");
        return std::exchange(rest, rest.substr(size)).substr(0, size);
    }
    template <class T>
    T Number() {
        uint64_t value = 0;
        int shift = 0;
        // The cast to uint8_t comes first, because a char may be signed and a byte from 128 up
        // would fill all higher bits with ones.
        for (const char byte : Take(sizeof(T))) value |= uint64_t(uint8_t(byte)) << std::exchange(shift, shift + 8);
        return T(value);
    }
    uint8_t Byte() { return Number<uint8_t>(); }
    float Float() { return std::bit_cast<float>(Number<uint32_t>()); }
    std::string Text() { return std::string(Take(Byte())); }
    Coords Cell() {
        const int byte = Byte();
        return {byte >> 4, byte & 15};
    }
    std::string Hash(size_t size) {
        std::string digits;
        for (const char byte : Take(size)) digits += fmt::format("{:02x}", uint8_t(byte));
        return digits;
    }
};

// The number of cells is not written but follows from the action. Writer and reader both ask here,
// so a change makes replays written before unreadable.
size_t CellCountOf(PlayerAction action) {
    if (action == PlayerAction::AddedMoves || action == PlayerAction::SuperDiscoBall) return 0;
    return action == PlayerAction::Swap ? 2 : 1;
}

void WriteReplayRecord(ReplayWriter& out, const ReplayLevelSystem::Record& record) {
    const auto& random = record.RandomState;
    for (const uint32_t word : {random.MX, random.MY, random.MZ, random.MW}) out.Number(word, 4);
    out.Number(uint8_t(record.PlayerAction), 1);
    for (size_t i = 0; i < CellCountOf(record.PlayerAction); i++) out.Cell(record.Positions.at(i));
    if (record.PlayerAction == PlayerAction::AddedMoves) out.Number(uint64_t(record.AddedMoves), 1);
    if (record.PlayerAction == PlayerAction::SuperDiscoBall) out.Float(record.SuperDiscoBall);
}

std::optional<ReplayLevelSystem::Record> ReadReplayRecord(ReplayReader& in) {
    ReplayLevelSystem::Record record;
    auto& random = record.RandomState;
    for (uint32_t* word : {&random.MX, &random.MY, &random.MZ, &random.MW}) *word = in.Number<uint32_t>();
    record.PlayerAction = PlayerAction(in.Byte());
    if (record.PlayerAction > PlayerAction::SuperDiscoBall) {
        BDebug::LogError(LogCat::Match3, "ReplayLevelSystem.Record.Deserialize: Got unknown Player Action: '{}'",
                         int(record.PlayerAction));
        return std::nullopt;
    }
    for (size_t i = 0; i < CellCountOf(record.PlayerAction); i++) record.Positions.push_back(in.Cell());
    if (record.PlayerAction == PlayerAction::AddedMoves) record.AddedMoves = in.Byte();
    if (record.PlayerAction == PlayerAction::SuperDiscoBall) record.SuperDiscoBall = in.Float();
    return record;
}

}  // namespace

std::string ReplayLevelSystem::GetReplayDataAsString() const {
    ReplayWriter out;
    out.Number(writtenVersion, 1);
    out.Number(0, 1);
    out.Number(RandomSeed, 4);
    out.Text(LevelUId);
    out.Number(uint64_t(LevelStage), 1);
    out.Hash(ConfigHash, configHashBytes);
    out.Hash(LevelHash, levelHashBytes);
    // Milliseconds become ticks, moved to begin at the year 1: the start of 1970 is written as
    // ticksBefore1970 itself, with the UTC bit above it.
    out.Number(uint64_t(StartLevelUtc.time_since_epoch().count() * ticksPerMillisecond + ticksBefore1970) | utcBit, 8);
    out.Text(GameEvent);
    out.Number(AutoBoosters.size(), 1);
    for (const auto& [key, boosters] : AutoBoosters) {
        // Key and count have one byte each, so boosters filed under a record beyond index 255 make
        // this throw.
        out.Number(uint64_t(key), 1);
        out.Number(boosters.size(), 1);
        for (const AutoBooster& booster : boosters) {
            out.Number(uint8_t(booster.Type), 1);
            out.Cell(booster.Pos);
        }
    }
    // Two bytes: more than 65535 records throw.
    out.Number(Records.size(), 2);
    for (const Record& record : Records) WriteReplayRecord(out, record);
    out.Float(GetOnAimToWinSkillModifier);
    out.Float(GetOnAimToLoseSkillModifier);
    out.Number(AimAtWinningLevel, 1);
    out.Float(InitialSuperDiscoBall);
    return ToBase64(Lzf::Compress(out.bytes));
}

// Every version is read with this one layout.
void ReplayLevelSystem::SetFromBinaryData(std::string_view base64Data) {
    const auto block = FromBase64(base64Data);
    if (!block) throw base::BadData("a replay is Base64");
    const std::string bytes = Lzf::Decompress(*block, largestReplay);
    // The reader only looks into bytes, which therefore has to live until the last field is read;
    // texts are copied out of it.
    ReplayReader in{bytes};
    // Everything is read into a replay of its own and moved over at the very end, so an exception
    // on the way leaves this one as it was.
    ReplayLevelSystem read;
    read.Version = in.Byte();
    read.HasDebugInfo = in.Byte() != 0;
    read.RandomSeed = in.Number<uint32_t>();
    read.LevelUId = in.Text();
    read.LevelStage = in.Byte();
    read.ConfigHash = in.Hash(configHashBytes);
    read.LevelHash = in.Hash(levelHashBytes);
    // Drops the two highest bits and keeps the ticks. The division below loses parts of a
    // millisecond: 15,000 ticks after 1970 began become 1 ms.
    const auto ticks = int64_t(in.Number<uint64_t>() & (utcBit - 1));
    read.StartLevelUtc = base::Moment(std::chrono::milliseconds((ticks - ticksBefore1970) / ticksPerMillisecond));
    read.GameEvent = in.Text();
    for (int groups = in.Byte(); groups > 0; groups--) {
        auto& boosters = read.AutoBoosters[in.Byte()];
        // Values in braces are evaluated from left to right, so the type is read before the cell,
        // as it was written. A plain function call would not promise that.
        for (int count = in.Byte(); count > 0; count--) boosters.push_back({AutoBoosterType(in.Byte()), in.Cell()});
    }
    for (int count = in.Number<uint16_t>(); count > 0; count--) {
        if (auto record = ReadReplayRecord(in)) read.Records.push_back(std::move(*record));
    }
    read.GetOnAimToWinSkillModifier = in.Float();
    read.GetOnAimToLoseSkillModifier = in.Float();
    read.AimAtWinningLevel = in.Byte() != 0;
    read.InitialSuperDiscoBall = in.Float();
    *this = std::move(read);
}

}  // namespace Zelk
