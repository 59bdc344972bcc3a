/*
 * Checks the binary form of described records byte by byte: values are filled from JSON, encoded,
 * compared with hex text, and decoded again. Fields follow the Protocol Buffers wire format, each
 * with a tag of number times 8 plus wire type; subclasses travel as numbered records inside their
 * base. `Bytes` and `Hex` translate between text and binary, and `Again` decodes and encodes once
 * more, which shows how foreign input is normalised. The last tests feed oversized and randomly
 * damaged input, where `BadData` is the one accepted failure.
 */
#include "base/Record.h"

#include "base/Json.h"
#include "base/Random.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include <cmath>

namespace records {

using base::OrderedMap;
using base::Text;

struct Point {
    DESCRIBED;
    float X = 0, Y = 0;
};
DESCRIBE(Point, FIELD(1, X), FIELD(2, Y));

ENUM(Colour, Red, Green, Blue)

// One field of each form.
struct Everything {
    DESCRIBED;
    Text text;
    int number = 0;
    std::optional<Point> point;
    double real = 0;
    std::vector<int> numbers;
    bool flag = false;
    int64_t large = 0;
    uint16_t small = 0;
    Colour colour = Colour::Red;
    std::vector<Text> texts;
    // The same type in two forms. For the entry `{"": 0}`, `counts` leaves out the empty key and
    // the zero and writes `5A 00`, while `pairs` writes both as `62 04 0A 00 10 00`.
    OrderedMap<std::string, int> counts, pairs;
    std::vector<uint8_t> bytes;
    OrderedMap<std::string, std::vector<Point>> lists;
    OrderedMap<int, OrderedMap<std::string, int64_t>> maps;
    // An optional number tells 0 from nothing: 0 is written as `80 01 00`, whereas a plain
    // `number` of 0 is left out.
    std::optional<int> maybe;
    std::unique_ptr<Everything> inner;
    std::vector<float> reals;
};
// The numbers go into the encoded tags, so changing one makes existing data unreadable. Field 1 as
// text has the tag 1 * 8 + 2 = `0A`; from field 16 on, a tag takes two bytes.
DESCRIBE(Everything, FIELD(1, text), FIELD(2, number), FIELD(3, point), FIELD(4, real), FIELD(5, numbers),
         FIELD(6, flag), FIELD(7, large), FIELD(8, small), FIELD(9, colour), FIELD(10, texts), FIELD(11, counts),
         FIELD(12, pairs).Pairs(), FIELD(13, bytes), FIELD(14, lists), FIELD(15, maps), FIELD(16, maybe),
         FIELD(17, inner), FIELD(18, reals));

struct Row {
    DESCRIBED;
    virtual ~Row() = default;
    virtual Text Uid() const = 0;
};
DESCRIBE(Row);

struct TextRow : Row {
    DESCRIBED;
    Text uid, text;
    Text Uid() const override { return uid; }
};
DESCRIBE(TextRow, BASE(Row, 103), FIELD(1, uid), FIELD(2, text));

struct Building : Row {
    DESCRIBED;
    Text uid;
    Text Uid() const override { return uid; }
};
DESCRIBE(Building, BASE(Row, 172), FIELD(1, uid));

struct House : Building {
    DESCRIBED;
    int rooms = 0;
};
// 104 is a number within `Building`, which has the number 172 within `Row`, so a house is written
// as a record in a record.
DESCRIBE(House, BASE(Building, 104), FIELD(1, rooms));

struct Ruin : Building {
    DESCRIBED;
};
// Without a number the base cannot name this class, so encoding a `Ruin` throws.
DESCRIBE(Ruin, BASE(Building));

struct Reward {
    DESCRIBED;
    virtual ~Reward() = default;
    int type = 0;
    Text name;
};
DESCRIBE(Reward, FIELD(1, type), FIELD(2, name));

struct CardReward : Reward {
    DESCRIBED;
    int quantity = 0;
};
DESCRIBE(CardReward, BASE(Reward, 100), FIELD(1, quantity));

struct BoxReward : Reward {
    DESCRIBED;
};
DESCRIBE(BoxReward, BASE(Reward, 101));

using Texts = OrderedMap<std::string, std::shared_ptr<const TextRow>>;
using Rows = OrderedMap<std::string, std::shared_ptr<Row>>;

}  // namespace records

namespace {

using namespace records;
using base::Decode;
using base::Encode;

// Reads two hex digits per byte and skips blanks. The digits must come in pairs, as the loop steps
// over the second one unseen.
std::string Bytes(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i++) {
        if (hex[i] == ' ') continue;
        bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
        i++;
    }
    return bytes;
}

std::string Hex(std::string_view bytes) {
    std::string hex;
    for (unsigned char byte : bytes) hex += fmt::format("{}{:02X}", hex.empty() ? "" : " ", byte);
    return hex;
}

TEST(Record, WritesAndReadsEachForm) {
    // Plain zero, false and even -0.0 are left out, but zeros and empty texts inside a list are
    // written, or the list would lose items. A negative `int` is extended to 64 bits and takes ten
    // bytes.
    struct {
        const char *json, *hex;
    } cases[] = {
        {R"({})", ""},
        {R"({"text": ""})", "0A 00"},
        {R"({"number": -1})", "10 FF FF FF FF FF FF FF FF FF 01"},
        {R"({"point": {}})", "1A 00"},
        {R"({"point": {"X": 1.5}})", "1A 05 0D 00 00 C0 3F"},
        {R"({"real": -0.0, "flag": false, "number": 0})", ""},
        {R"({"real": 2.0})", "21 00 00 00 00 00 00 00 40"},
        {R"({"numbers": [0, 5]})", "28 00 28 05"},
        {R"({"flag": true, "large": -2, "small": 65535})", "30 01 38 FE FF FF FF FF FF FF FF FF 01 40 FF FF 03"},
        {R"({"colour": "Blue"})", "48 02"},
        {R"({"texts": ["", "a"]})", "52 00 52 01 61"},
        {R"({"counts": {"": 0}})", "5A 00"},
        {R"({"pairs": {"": 0}})", "62 04 0A 00 10 00"},
        {R"({"bytes": [1, 0]})", "6A 02 01 00"},
        {R"({"lists": {"a": [{}, {}], "b": []}})", "72 07 0A 01 61 12 00 12 00 72 03 0A 01 62"},
        {R"({"maps": {"0": {"": 0}}})", "7A 08 08 00 12 04 0A 00 10 00"},
        {R"({"maybe": 0})", "80 01 00"},
        {R"({"inner": {"number": 1}})", "8A 01 02 10 01"},
    };
    for (auto& [json, hex] : cases) {
        Everything value;
        base::FromJson(base::ParseJson(json), value);
        EXPECT_EQ(Hex(Encode(value)), hex) << json;
        // Decoding and encoding again must give the same bytes, so a field that is lost in reading
        // shows up too.
        EXPECT_EQ(Hex(Encode(Decode<Everything>(Bytes(hex)))), hex) << json;
    }
    Everything value;
    // NaN is unlike 0 and so has to be written; as it does not equal itself, it is checked with
    // `isnan`.
    value.real = NAN;
    EXPECT_TRUE(std::isnan(Decode<Everything>(Encode(value)).real));
    value.text = std::string(300, 'x');  // a length of two bytes
    value.inner = std::make_unique<Everything>();
    value.inner->text = value.text;
    EXPECT_EQ(Decode<Everything>(Encode(value)).inner->text, value.text);
}

// What is read, written again.
template <class T>
std::string Again(std::string_view hex) {
    return Hex(Encode(Decode<T>(Bytes(hex))));
}

TEST(Record, ReadsWhatOthersMayWrite) {
    // "!" marks input that must be refused. Otherwise `again` is the normal form: fields in the
    // order of their numbers, lists not packed, and parts of one record joined. `15 05 00 00 00`,
    // for example, is field 2 as four fixed bytes and comes back as `10 05`.
    struct {
        const char *hex, *again;
    } cases[] = {
        {"2A 02 00 05 28 07", "28 00 28 05 28 07"},                                   // packed, then not
        {"28 01 10 02 28 03", "10 02 28 01 28 03"},                                   // in two runs
        {"92 01 04 00 00 80 3F", "95 01 00 00 80 3F"},                                // packed reals
        {"15 05 00 00 00", "10 05"},                                                  // an integer of fixed width
        {"25 00 00 80 3F", "21 00 00 00 00 00 00 F0 3F"},                             // a narrower real
        {"1A 05 0D 00 00 80 3F 1A 05 15 00 00 80 3F",                                 // a record in two parts
         "1A 0A 0D 00 00 80 3F 15 00 00 80 3F"},                                      //
        {"1B 0D 00 00 80 3F 1C", "1A 05 0D 00 00 80 3F"},                             // … and as a group
        {"5A 04 0A 01 61 10 01 5A 05 0A 01 61 10 02", "!"},                           // cut short
        {"5A 05 0A 01 61 10 01 5A 05 0A 01 61 10 02", "5A 05 0A 01 61 10 02"},        // the later value
        {"62 05 0A 01 61 10 01 62 05 0A 01 61 10 02", "!"},                           // … but not for pairs,
        {"62 02 10 01", "!"},                                                         // whose keys must be there
        {"6A 01 01 6A 01 02", "6A 02 01 02"},                                         // bytes are joined
        {"F2 07 01 00 F8 07 01 F3 07 08 01 F4 07 FD 07 00 00 00 00 10 01", "10 01"},  // unknown fields
        {"30 02", "!"},                                                               // neither true nor false
        {"40 80 80 04", "!"},                                                         // 65536
        {"11 00 00 00 80 00 00 00 00", "!"},                                          // 2147483648
        {"0D 00 00 00 00", "!"},                                                      // a number for a text
        {"12 01 00", "!"},                                                            // a text for a number
        {"0A 05 61", "!"},
        {"1A 02 0D 00", "!"},
        {"00 00", "!"},
        {"10 FF FF FF FF FF FF FF FF FF FF 01", "!"},
    };
    for (auto& [hex, again] : cases) {
        if (*again == '!') {
            EXPECT_THROW(Again<Everything>(hex), base::BadData) << hex;
        } else {
            EXPECT_EQ(Again<Everything>(hex), again) << hex;
        }
    }
}

TEST(Record, CarriesSubclassesInTheirBase) {
    TextRow text;
    text.uid = "a";
    text.text = "b";
    // 103 * 8 + 2 = 826 gives the two tag bytes `BA 06`; the six bytes after the length are the
    // fields of `TextRow` itself.
    EXPECT_EQ(Hex(Encode(text)), "BA 06 06 0A 01 61 12 01 62");
    House house;
    house.uid = "h";
    house.rooms = 3;
    // From the outside in: `E2 0A` is 172 in `Row`, with 8 bytes for the building; in it `C2 06`
    // is 104, with 2 bytes for the rooms, followed by the building's own uid.
    EXPECT_EQ(Hex(Encode(house)), "E2 0A 08 C2 06 02 08 03 0A 01 68");
    // The class of the object decides, not that of the reference.
    EXPECT_EQ(Hex(Encode(static_cast<Row&>(house))), Hex(Encode(house)));
    auto row = Decode<std::shared_ptr<Row>>(Encode(house));
    EXPECT_EQ(dynamic_cast<House&>(*row).rooms, 3);
    EXPECT_EQ(row->Uid(), "h");

    std::shared_ptr<Building> ruin = std::make_shared<Ruin>();
    EXPECT_THROW(Encode(ruin), base::BadCall);  // its base does not know it

    using Rewards = std::vector<std::unique_ptr<Reward>>;
    // The function in each row chooses the type to read as, because the same bytes can be right
    // for one and wrong for another: `A2 06 00` makes a card behind a pointer, but a plain
    // `Reward` cannot turn into one. Two different subclasses in one record are refused.
    struct {
        std::string (*read)(std::string_view);
        const char *hex, *again;
    } cases[] = {
        {Again<CardReward>, "08 05 A2 06 00", "A2 06 00 08 05"},  // the base first
        {Again<std::unique_ptr<Reward>>, "08 05 A2 06 00", "A2 06 00 08 05"},
        {Again<std::unique_ptr<Reward>>, "08 05", "08 05"},
        {Again<std::unique_ptr<Reward>>, "", ""},
        {Again<std::unique_ptr<Reward>>, "A2 06 00 AA 06 00", "!"},
        {Again<CardReward>, "08 05", "!"},
        {Again<Reward>, "A2 06 00", "!"},
        {Again<Rewards>, "0A 02 08 05 0A 03 A2 06 00", "0A 02 08 05 0A 03 A2 06 00"},
        {Again<TextRow>, "BA 06 03 0A 01 61 08 01 80 0A 01 BA 06 03 12 01 62", "BA 06 06 0A 01 61 12 01 62"},
        {Again<Texts>, "0A 09 0A 01 6B 12 04 BA 06 01 08", "!"},
        {Again<Texts>, "0A 07 0A 01 6B 12 02 08 01", "!"},  // the first field must name the class
        {Again<Texts>, "0A 05 0A 01 6B 12 00", "!"},
        {Again<Texts>, "0A 08 0A 01 6B 12 03 E2 0A 00", "!"},  // a building among texts
        {Again<Texts>, "0A 08 0A 01 6B 12 03 BA 06 00", "0A 08 0A 01 6B 12 03 BA 06 00"},
        {Again<Texts>, "0A 03 0A 01 6B", "0A 03 0A 01 6B"},  // a key without a row
        {Again<Rows>, "0A 08 0A 01 6B 12 03 E2 0A 00 0A 08 0A 01 6B 12 03 BA 06 00", "!"},
    };
    for (auto& [read, hex, again] : cases) {
        if (*again == '!') {
            EXPECT_THROW(read(hex), base::BadData) << hex;
        } else {
            EXPECT_EQ(read(hex), again) << hex;
        }
    }
    try {
        Again<Texts>("0A 07 0A 01 6B 12 02 08 01");
    } catch (const base::BadData& error) {
        EXPECT_STREQ(error.what(), "No parameterless constructor found for records.Row");
    }
    std::unique_ptr<Reward> joined;
    Decode(Bytes("08 05"), joined);
    // Decoding into a filled pointer adds to what is there: the plain reward is replaced by a
    // card, yet its type 5 is kept beside the new quantity 7.
    Decode(Bytes("A2 06 02 08 07"), joined);  // turns out to be a card
    EXPECT_EQ(Hex(Encode(joined)), "A2 06 02 08 07 08 05");
}

TEST(Record, RefusesWhatAsksForTooMuch) {
    std::string deep;
    // Wraps the record built so far into field 17, whose tag is `8A 01`, 200 times over. From 128
    // bytes on, the length takes two bytes: the low seven bits with the top bit set, then the
    // rest. 200 levels stay far below the 16,384 bytes at which a third would be needed.
    for (int i = 0; i < 200; i++) {
        std::string inner = std::move(deep);
        deep = "\x8a\x01";
        if (inner.size() > 127) deep += char(0x80 | (inner.size() & 0x7f));
        deep += char(inner.size() > 127 ? inner.size() >> 7 : inner.size());
        deep += inner;
    }
    EXPECT_THROW(Decode<Everything>(deep), base::BadData);
    std::string groups = std::string(200, '\xfb') + std::string(200, '\xfc');  // of a field that nobody knows
    EXPECT_THROW(Decode<Everything>(groups), base::BadData);

    std::string many;  // two bytes each for an object of some hundred
    // Each item is well formed, so the list can be refused just for the memory that its half
    // million records would take.
    for (int i = 0; i < 500'000; i++) many += std::string("\x0a\0", 2);
    EXPECT_THROW(Decode<std::vector<Everything>>(many), base::BadData);
}

// Damaged records are refused or read, and nothing else happens.
TEST(Record, SurvivesDamage) {
    Everything value;
    base::FromJson(base::ParseJson(R"({"text": "t", "number": 5, "point": [1, 2], "numbers": [1, 2], "texts": ["a"],
        "counts": {"a": 1}, "pairs": {"b": 2}, "bytes": [1, 2], "lists": {"c": [[1, 1]]}, "maps": {"1": {"d": 3}},
        "inner": {"inner": {"reals": [1, 2]}}})"),
                   value);
    CardReward card;
    // Two cards joined still make one readable record, so damage also hits the joining of repeated
    // parts.
    std::string whole = Encode(value), cards = Encode(card) + Encode(card);
    base::Random random(7);
    // The fixed seed repeats the same damage in each run; setting the environment variable makes
    // the run a hundred times longer.
    for (int i = 0, end = std::getenv("MOSSGATE_LONG") ? 2'000'000 : 20'000; i < end; i++) {
        std::string bytes = i % 4 ? whole : cards;
        for (int changes = random.Range(1, 5); changes > 0; changes--) {
            size_t at = size_t(random.Range(0, int(bytes.size())));
            if (random.Range(0, 4) == 0) {
                bytes.erase(at, size_t(random.Range(1, 4)));
            } else {
                // `erase` accepts a position at the very end, but an index does not, hence the
                // `min`. An empty string would make `size() - 1` wrap around, so the loop stops as
                // soon as nothing is left.
                bytes[std::min(at, bytes.size() - 1)] = char(random.Range(0, 256));
            }
            if (bytes.empty()) break;
        }
        try {
            if (i % 4) {
                // Encoding walks through whatever was decoded, so a record that is broken inside
                // has a chance to show it. An exception other than `BadData` leaves the test and
                // fails it.
                Encode(Decode<Everything>(bytes));
            } else {
                Encode(Decode<std::unique_ptr<Reward>>(bytes));
            }
        } catch (const base::BadData&) {
        }
    }
}

}  // namespace
